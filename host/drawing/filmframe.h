#pragma once

#include <QByteArray>
#include <QImage>

namespace drawing
{

// What a film begins with. A program of its own reads it, with little time and memory, and nothing but these bytes:
// lists of other films, and files that only lead to one, give a null image like damaged ones. Blocks for up to ten
// seconds.
QImage firstFrameOf(const QByteArray& film);

} // namespace drawing
