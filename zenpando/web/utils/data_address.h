// Pictures for pages, which may not open files of this machine.
#pragma once

#include <QString>

// The picture in a file as an address that holds it all; empty when it can't be read. The second form is for files that
// were made for this page: the file is gone then.
QString pictureDataAddress(const QString& path);
QString takePictureAsDataAddress(const QString& path);
