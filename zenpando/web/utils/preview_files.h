#pragma once

#include <QString>

// Where the large picture of an online template is kept: under its id, with the suffix of the address. The folder is
// made when it is missing. Empty for an id that is no plain name.
QString onlinePreviewFilePath(const QString& url, const QString& id);
