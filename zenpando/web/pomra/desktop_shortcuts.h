// Shortcuts on the user's desktop that a page asks for. They start this application and nothing else.
#pragma once

#include <QString>

#include <functional>

class QObject;

struct DesktopShortcutRequest {
    QString name; // a plain file name without ending
    QString argument;
    QString iconFileName; // a plain file name; empty: that of the icon's address
    QString iconFolder;   // inside the folder for icons; empty: that folder
    QString description;
};

struct DesktopShortcutTarget {
    QString error;
    QString target;
    QString argument;
    QString iconPath;
    int iconIndex = 0;
};

namespace KPomraUtils
{
using ShortcutDone = std::function<void(bool success, const QString& message)>;

// `done` runs once: at once for a request that can't be met, else when the icon is there or can't be had; never when
// the requester has gone by then.
void createDesktopShortcut(QObject* requester, const QString& iconUrl, const DesktopShortcutRequest& request,
                           ShortcutDone done);
bool deleteDesktopShortcut(const QString& name, QString& error);
bool resolveDesktopShortcut(const QString& name, DesktopShortcutTarget& target);
} // namespace KPomraUtils
