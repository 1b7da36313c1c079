#pragma once

#include <QByteArray>

namespace ovpt
{

// The drawing without anything that leads outside of it: pictures by address, style sheets, document types.
// Null when it is too large, or built to keep the painter busy without end.
QByteArray safeSvg(const QByteArray& svg);

} // namespace ovpt
