// Where template files of the online services are kept, and when a kept file may be used. Whoever downloads templates
// goes through these functions, so that all share the files.
#pragma once

#include "host/net/kdownloadparams.h"

#include <QString>

// The file that belongs to an address, whose query doesn't count. Its folder is made when missing.
QString onlineTemplateLocalPath(const QString& url);

// Is the file there, whole and unchanged, as far as length and checksum are known? A damaged one is deleted.
bool isTemplateCached(const QString& path, const QString& md5, qint64 size = 0);

// A download that leaves a file only when the whole has come and is right.
KDownloadParams templateDownload(const QString& url, const QString& path, const QString& tag, const QString& md5 = {},
                                 qint64 size = 0);
