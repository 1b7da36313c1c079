// Tells contents apart: pictures of the same bytes, shapes of the same pixels.
#pragma once

#include <QByteArray>

namespace drawing
{

// 16 bytes. Not the toolkit's own hash, which takes half as long as unpacking a photo does.
QByteArray digestOf(const QByteArray& bytes);

} // namespace drawing
