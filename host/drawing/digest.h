// Tells contents apart: pictures of the same bytes, shapes of the same pixels.
#pragma once

#include <QByteArray>

namespace drawing
{

// The first bytes of SHA-256. Not by the toolkit's own hash, which takes half as long as unpacking a photo does.
QByteArray digestOf(const QByteArray& bytes, int length = 16);

} // namespace drawing
