// The window in which a copy of the whole document is beautified while the user watches.
#pragma once

#include <QString>

// Returns when the window is closed. The source names the place that was clicked.
void openAiFullTextBeautifyWindow(const QString& source);
