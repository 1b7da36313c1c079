// Web addresses that are shown in the user's browser.
#pragma once

#include <QString>

void openUrlInBrowser(const QString& url); // nothing for an address that is no web address

// The source tells where in the module the user asked: "beautify single", "changeTheme" ...
void openFeedbackPage(const QString& source);
