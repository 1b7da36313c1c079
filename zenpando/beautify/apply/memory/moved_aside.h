// Things of the user's that had to make room on a slide, until the next look has room for them where they stood.
#pragma once

#include "host/base/result.h"

#include <QRectF>

#include <optional>

class Shape;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// Where the user had it; none if he has moved it since.
std::optional<QRectF> placeBeforeLook(Shape& shape);
HRESULT moveAside(Shape& shape, const QRectF& frame);
// Unless the user has moved them since.
void bringLeftoversBack(_Slide& slide);

} // namespace BEAUTIFYDOCUMENT
