// The toolkit's reader lets the library print every flaw of a picture on the error stream. This one is silent.
#pragma once

#include <QByteArray>
#include <QImage>

namespace ovpt
{

// Premultiplied. Null when it is damaged or has too many pixels. What follows the last row isn't looked at.
QImage readPng(const QByteArray& bytes);

} // namespace ovpt
