// Where things lie. Answers from the running Runtime; before it starts, from the environment's defaults.
#pragma once

#include <QString>

namespace ovrt
{
// The file name of an add-on library: no prefix, so that its base name is the add-on's name.
QString getLibFileName(const QString& name);

namespace dirs
{
QString zavuriInstallRoot(); // holds the program and "frameworks"
QString frameworks();        // add-on libraries lie in "addons/(name)/" below it
QString zavuriData();        // the user's data folder of this application
QString zavuriHome();        // "home" inside it
QString compactLaunchExePath();
QString separator();

// The versioned folder "addons/(name)/(a.b.c.d)" of an add-on. `address` may be any address inside its library
// and tells several installed versions apart; without it the newest counts. Empty when nothing is installed.
QString resources(const QString& name, const void* address = nullptr);

// One folder for each process, emptied at start and quit.
QString temporary();
} // namespace dirs

void setInstallRoot(const QString& folder); // empty: the program's own folder
void setUserData(const QString& folder);    // empty: PANDO_HOME, else the user's general data folder
void setTemporary(const QString& folder);
} // namespace ovrt

QString _ovo_GetUserDirInfo(int kind); // 1: "user" inside the user's data folder; others are empty
// The user's general data folder; the application's own where that was chosen, so that nothing lies outside of it.
QString _XGetOSUserAppDataPath();

// Makes the folder with its parents; mode 0700.
bool makePrivateFolder(const QString& path);
