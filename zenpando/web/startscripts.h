// Values that a page finds on "window" before its own scripts run.
#pragma once

#include <QString>
#include <QVariant>

class KxWebViewContainer;

// With each load from now on: (name) = value. A former value of that name is forgotten. The loaded page keeps its own.
void addStartScript(KxWebViewContainer* container, const QString& name, const QVariant& value);

// "window.appInfo", "window.version", "window.entrance" and "window.clientEntrance", unless the user's settings forbid
// it.
void addClientScripts(KxWebViewContainer* container, const QString& entrance);
void changeEntrance(KxWebViewContainer* container, const QString& entrance); // of the loaded page, too
