// Where the frames of a carousel stand when it gets one more or loses one. A strip grows in turn behind its last frame
// and before its first, so that its middle stays; the frames of a stack share one place. What belongs to the pictures
// makes room, too.
#pragma once

#include "zenpando/effects/animation/timeline/property_animations.h"
#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"

#include "host/document/shaperange.h"

enum class FlashShapeKind : int {
    Other = 0,
    FramedShape = 1, // one colour, or an outline
    PictureFilledShape = 2,
    Picture = 3,
    TextBox = 4,
    Freeform = 5
};
FlashShapeKind flashShapeKind(const drawing::AbstractShape& shape);
constexpr bool showsFramePicture(FlashShapeKind kind) // a small copy of the frame's picture
{
    return kind == FlashShapeKind::PictureFilledShape || kind == FlashShapeKind::Picture;
}

// The same related shape of each frame, from the first to the last.
ShapeGeometries layoutRelatedShapesForNewFrame(ShapeGeometries row, GeometryAlignment alignment, FlashShapeKind kind);
ShapeGeometries shrinkRelatedBoxesByOneFrame(ShapeGeometries row, GeometryAlignment alignment, FlashShapeKind kind);

// The last frame of the list is new and has no place yet.
HRESULT applyFrameLayout(const Carousel& carousel);
// It is about to go, and the others close up: their related shapes, and their pictures.
HRESULT relayoutRelatedShapesAfterDelete(const Carousel& carousel);
HRESULT compactPictureGeometry(const Carousel& carousel);

HRESULT writeGeometriesToShapeRange(const ShapeRange& range, const ShapeGeometries& geometries); // one for each
