// Folders and files that the module keeps for the user.
#pragma once

#include <QString>
#include <QStringList>

namespace ovolite
{
class KxLocalStorage;
}

// Both end with a separator. They are made when missing, readable by the user alone.
QString getOnlineTemplateCacheDir();
QString getMediaCoverButtonDir();

QString commonSettingsFile(); // flags that are set once; an ini file

// What the module's pages keep between sessions: one storage for all of them. Null once the module is unloaded.
ovolite::KxLocalStorage* webLocalStorage();
bool initWebLocalStorage(); // opens it; false when that fails

QString fileMd5(const QString& path); // lower-case hex; empty for a file that can't be read
// A file that can't be read, or has another digest than the lower-case hex text, is deleted.
bool verifyFileMd5(const QString& path, const QString& md5);
// Makes the path free: deletes the file, or gives it another name in its folder.
bool removeOrRenameAside(const QString& path);

// False without the library that unpacks, and for archives that would write elsewhere.
bool pomraUnzip(const QString& file, const QString& folder, QStringList* files = nullptr);
