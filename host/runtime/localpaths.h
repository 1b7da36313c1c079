// The guards for names and paths that come from a page, a server, a tag or an archive.
#pragma once

#include <QString>

namespace LocalPaths
{
// Is the text one plain file name? Not so: empty, ".", "..", any separator, control characters, over 255 bytes.
bool plainName(const QString& text);

// Does the path lie below the folder, with all links followed? It need not exist yet.
bool inside(const QString& folder, const QString& path);
} // namespace LocalPaths
