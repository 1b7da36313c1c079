// How a slide remembers its animation, and the decorations that animations add to it: shapes of the subtype "f".
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"
#include "host/document/shaperange.h"

#include <QString>

class _Slide;

QString slideAnimationId(_Slide* slide);   // "-1" for none
QString slideAnimationType(_Slide* slide); // the structure code; empty for none
void setSlideAnimationTags(_Slide* slide, const QString& id, const QString& type);
void removeSlideAnimationTags(_Slide* slide);
// Before units of the slide move otherwise, or no more: then it doesn't have its animation as a whole. What letters and
// the like need stays.
void forgetSlideAnimationOf(_Slide* slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);
HRESULT removeDynamicNumAnimTags(_Slide* slide);

// The shape becomes item n of its diagram. E_FAIL for shapes that are no part of an item.
HRESULT writeUnitIdTag(drawing::AbstractShape* shape, int number);
HRESULT writeUnitIndexTag(drawing::AbstractShape* shape, int number);

bool isDecorationShape(drawing::AbstractShape* shape);
// Animations of whole slides decorate titles and subtitles; shadows and the like may stand at anything.
bool hasDecoratedTitles(_Slide* slide);
// The decorations of these shapes, and those among them, go. keepListed: the latter stay.
HRESULT deleteDecorationShapes(_Slide* slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes, bool clearDecorateId,
                               bool keepListed);
HRESULT deleteSlideDecorationShapes(_Slide* slide, bool clearDecorateId); // all of the slide

ShapeRange selectAllSlideShapes(_Slide* slide); // from the back; selects nothing
