// Small things that single builders of animations look up or work out.
#pragma once

#include "zenpando/effects/animation/timeline/property_animations.h"

struct TitleAndPicture {
    Shape* title = nullptr; // or the subtitle; the last one of the slide
    Shape* picture = nullptr;
};
TitleAndPicture findTitleAndPicture(_Slide* slide);

QRectF textAwareBoundingRect(const BEAUTIFYDOCUMENT::DrawingShapes& shapes); // points; of texts only what they take

// A place for one more item in the rhythm of the others: in turn behind the last and before the first.
HRESULT appendGhostItemGeometry(GeometryAlignment alignment, ShapeGeometries& places);
