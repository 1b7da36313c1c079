/*
 * Makes a carousel out of the pictures that were placed for one entry of a design. makeCarousel
 * gathers the pictures, describes the carousel from the entry's features and has the cached
 * template applied inside a change of the presentation's transaction tool. The arranger at the end
 * ties it to the carousel feature.
 */
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/beautify/apply/layout/placed_objects.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/effects/flashpicture/frames/template_carousel.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A template that doesn't work leaves the pictures as they were placed.
HRESULT makeCarousel(const PlacedObjects& objects, const FeatureResult& features, ShapeRange::Look)
{
    const FeatureResult::CarouselInfo& carousel = features.carousels[objects.entry];
    DrawingShapes pictures;
    for (Shape* shape : objects.shapes)
        if (!shape->isFree() && shape->drawing().isPicture())
            pictures.push_back(&shape->drawing());
    _Slide* slide = pictures.empty() ? nullptr : querySlideInterface(&pictures.front()->api());
    // Nothing has been touched yet, so S_FALSE means that the pictures stay as they are.
    if (!slide || !isInTemplateCache(carousel.path))
        return S_FALSE;
    CarouselDesign design;
    design.layout = flashLayoutOf(carousel.type);
    // scaleLayoutIntoArea() finds no scale for an unknown layout, and the whole template would
    // fail.
    if (design.layout == FlashLayout::Unknown)
        design.layout = FlashLayout::Stack;
    design.area = objects.place;
    design.blursGrounds = features.fillCategory.has_value();
    design.fillCategory = features.fillCategory;
    slide->presentation().transactionTool().change(
        [&] { return applyTemplateFlashPicture(*slide, design, carousel.path, pictures); });
    return S_OK;
}

const PlacedObjectsArranger arranger(ArrangingFeature::Carousel, makeCarousel);

} // namespace
