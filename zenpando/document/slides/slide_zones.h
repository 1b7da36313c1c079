// Free room beside something on a slide: how far a rectangle around it can grow until it meets other shapes or the
// slide's edge. Growing the sides in another order gives another zone; zones of one size are told once. Whole points.
#pragma once

#include "host/base/result.h"

#include <QRect>
#include <QVector>

class KBeautifySlide;
class Shape;

namespace BEAUTIFYDOCUMENT
{

// These append to the zones.
HRESULT getSlideZoneInfos(Shape* shape, QVector<QRect>* zones);
// Around a unit with its whole tree. A key that names none has an empty rectangle in the slide's corner.
HRESULT getUnitZoneInfos(const QString& key, const KBeautifySlide& units, QRect* unitRect, QVector<QRect>* zones);
HRESULT getCurrentSlideZoneInfos(const QString& key, QRect* unitRect, QVector<QRect>* zones);

} // namespace BEAUTIFYDOCUMENT
