#pragma once

#include <QString>

// Shortcuts on the user's desktop that start this application. They start nothing else, and only they can be read
// and deleted here. A name is a plain file name without ending.
class KDesktopShortcut
{
public:
    struct Target {
        QString program;
        QString argument;
        QString icon;
        int iconIndex = 0;
    };

    // `file` is a path in the desktop folder, its ending is replaced by that of this system. False with a reason.
    static bool createDesktopShortCut(const QString& program, const QString& argument, const QString& workingFolder,
                                      const QString& icon, const QString& description, const QString& file,
                                      int iconIndex, QString& error);
    static bool resolveDesktopShortcut(const QString& name, Target& target, QString& error);
    static bool deleteDesktopShortcut(const QString& name);
};
