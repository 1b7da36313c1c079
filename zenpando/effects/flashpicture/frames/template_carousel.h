// Pictures become a carousel of a template: its shapes are copied into an area of the slide and take the pictures, and
// the user's own shapes go. Inside the caller's step.
#pragma once

#include "zenpando/effects/animation/timeline/shape_geometries.h"
#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"

#include <QRectF>

#include <optional>

struct CarouselDesign {
    _Slide* templateSlide = nullptr;
    FlashLayout layout = FlashLayout::Stack;
    QRectF area;                     // points
    bool blursGrounds = false;       // of pictures that are shown whole
    std::optional<int> fillCategory; // see readChipFillAreaRule()
};

// In the order in which they are to be shown. E_FAIL for a template without frames.
HRESULT placeCarousel(_Slide& slide, const CarouselDesign& design, const BEAUTIFYDOCUMENT::DrawingShapes& pictures);

// Records as offsets from the middle of the layout (readRangeGeometries) become boxes in the area. False when one of
// them has no extent.
bool scaleLayoutIntoArea(FlashLayout layout, const QRectF& layoutBounds, const QRectF& area, ShapeGeometries& boxes);

// The same for one part of a design that is being applied. The template lies in the cache.
HRESULT applyTemplateFlashPicture(_Slide& slide, CarouselDesign design, const QString& templatePath,
                                  const BEAUTIFYDOCUMENT::DrawingShapes& pictures);
