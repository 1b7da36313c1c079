// What tags, and else a recognition, say of shapes and slides. Null is allowed for all.
#pragma once

#include "host/base/result.h"

#include <QRectF>
#include <QString>

class Shape;
class SlideRecContext;
class _Slide;

namespace slide_theme
{

// Do titles get a treatment of their own? The server says, until somebody sets it.
bool isTitleUnit();
void setTitleUnit(bool on);

} // namespace slide_theme

// True when a type was found; a recognition may know the shape and have none for it.
bool readShapeUnitType(Shape* shape, QString& type, const SlideRecContext* store);
bool readShapeUnitTypeFromStore(Shape* shape, QString& type, const SlideRecContext* store);
bool readShapeUnitTypeTag(Shape* shape, QString& type);
bool readSlideType(_Slide* slide, QString* type = nullptr);

HRESULT getSlideType(_Slide* slide, QString* type);  // empty without the tag
HRESULT getPlaceholderType(Shape* shape, int* type); // E_FAIL, and the type as it was, for other shapes

QRectF shapeFrameRect(const Shape* shape); // points
