/*
 * Hands each group of placed objects to the routine for its feature: collage, carousel, creative
 * crop or table look. The group's entry is its index into the matching list of the service's
 * answer, so both must come from the same state. Only collages report failure to the caller; the
 * other routines drop their results, and the apply goes on. Each routine first sorts out what it
 * can't use, and does nothing if no slide or usable shape is left.
 */
#include "zenpando/beautify/apply/layout/placed_pictures.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/effects/flashpicture/frames/template_carousel.h"
#include "zenpando/picture/collage/template_collage.h"
#include "zenpando/picture/creativecrop/creativecropalgorithm.h"
#include "zenpando/table/skin/table_postprocessor.h"

#include <algorithm>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// In the order that the entry names them.
std::vector<Shape*> picturesOf(const PlacedObjects& objects, const FeatureResult::CollageInfo& collage)
{
    // If the pairs name B and then A, and the shapes are A, B and C, the result is B, A, C. A user
    // unit without a shape gives null and is skipped, and no picture comes twice.
    std::vector<Shape*> pictures;
    const auto add = [&](Shape* shape) {
        if (shape && !shape->isFree() && shape->drawing().isPicture() &&
            std::find(pictures.begin(), pictures.end(), shape) == pictures.end())
            pictures.push_back(shape);
    };
    for (const auto& [user, place] : collage.pairs)
        add(objects.byUserUnit.value(user));
    for (Shape* shape : objects.shapes)
        add(shape);
    return pictures;
}

HRESULT arrangeCollage(const PlacedObjects& objects, const FeatureResult::CollageInfo& collage)
{
    std::vector<Shape*> pictures = picturesOf(objects, collage);
    // A collage takes at least two pictures. With fewer the answer is S_FALSE, which is no
    // failure, and the pictures stay as placed.
    _Slide* slide = pictures.size() > 1 ? querySlideInterface(pictures.front()) : nullptr;
    if (!slide)
        return S_FALSE;
    // The values are matched to the fields by position, so their order here has to be that of the
    // struct.
    CollageTemplate design{collage.mode == FeatureResult::CollageInfo::Full,
                           collage.schemeCode,
                           objects.place,
                           collage.canvas,
                           collage.frames,
                           collage.frameIndexes,
                           true};
    // An order for another number of pictures can't be used. Three indexes for four pictures are
    // replaced as a whole by 0, 1, 2, 3.
    if (size_t(design.order.size()) != pictures.size()) {
        design.order.resize(int(pictures.size()));
        std::iota(design.order.begin(), design.order.end(), 0);
    }
    return applyPlacingFromTemplate(*slide, design, pictures);
}

// A template that doesn't work leaves the pictures as they were placed.
void makeCarousel(const PlacedObjects& objects, const FeatureResult& features)
{
    const FeatureResult::CarouselInfo& carousel = features.carousels[objects.entry];
    DrawingShapes pictures;
    // Anything but pictures is left out here, and a shape is asked whether it is free before its
    // drawing is touched.
    for (Shape* shape : objects.shapes)
        if (!shape->isFree() && shape->drawing().isPicture())
            pictures.push_back(&shape->drawing());
    _Slide* slide = pictures.empty() ? nullptr : querySlideInterface(&pictures.front()->api());
    // The template has to be in the cache by now; nothing here fetches it.
    if (!slide || !isInTemplateCache(carousel.path))
        return;
    CarouselDesign design;
    design.layout = flashLayoutOf(carousel.type);
    // A type without a known layout still gets a carousel, as a stack.
    if (design.layout == FlashLayout::Unknown)
        design.layout = FlashLayout::Stack;
    design.area = objects.place;
    // Grounds are blurred just when the answer brings a fill category, so the two fields go
    // together.
    design.blursGrounds = features.fillCategory.has_value();
    design.fillCategory = features.fillCategory;
    // The result isn't passed on, so a carousel that fails doesn't end the apply.
    slide->presentation().transactionTool().change(
        [&] { return applyTemplateFlashPicture(*slide, design, carousel.path, pictures); });
}

void cropCreatively(const PlacedObjects& objects, const FeatureResult::CreativeCropInfo& crop)
{
    // The first shape only serves to find the slide. Without shapes nothing is cropped, even if
    // the answer names a picture.
    _Slide* slide = objects.shapes.empty() ? nullptr : querySlideInterface(objects.shapes.front());
    if (!slide || !isInTemplateCache(crop.path))
        return;
    // A named picture is searched for by its tag on the whole slide and cropped within its own
    // frame. If it isn't found, the other shapes aren't cropped in its stead.
    if (Shape* named =
            crop.picId.isEmpty() ? nullptr : findShapeByTagValue(slide, TagKey::creativeCropPictureId, crop.picId))
        CreativeCropAlgorithm::run(*slide, *named, named->frame(), crop.path);
    // Several share the place.
    for (Shape* shape : crop.picId.isEmpty() ? objects.shapes : std::vector<Shape*>())
        CreativeCropAlgorithm::run(*slide, *shape, objects.shapes.size() == 1 ? objects.place : shape->frame(),
                                   crop.path);
}

// A table that the design can't take stays as it is.
void dressTables(const PlacedObjects& objects, const FeatureResult::TableBeautifyInfo& look, bool keepsDeckColors)
{
    const FeatureResult::TableAdjustInfo& size = look.adjustments[objects.entry];
    for (Shape* shape : objects.shapes) {
        if (shape->isFree() || !shape->table())
            continue;
        TablePostProcessContext context;
        // A table that is alone fills the place. Several keep the frames they have, or they would
        // all be laid over each other.
        context.targetRect = objects.shapes.size() == 1 ? objects.place : shape->frame();
        context.skinIndex = look.skinIdx;
        context.schemeColors = look.colors;
        context.keepsDeckColors = keepsDeckColors;
        context.colorIndex = look.colorIdx;
        context.referenceSize = {size.adjustW, size.adjustH};
        context.kind = look.caller;
        context.mode = look.strategy;
        // Each table is a change of its own with its result dropped, so one that fails doesn't
        // keep the next from its turn.
        shape->presentation().transactionTool().change([&] { return runTablePostProcessor(*shape, context); });
    }
}

} // namespace

HRESULT arrangePlacedObjects(const ApplyState& state)
{
    HRESULT code = S_OK;
    for (const PlacedObjects& objects : state.placedObjects) {
        // After a failed collage the later ones are skipped, while carousels, crops and tables are
        // still arranged. The first failure is the one that is returned.
        if (succeeded(code) && objects.feature == ObjectFeature::Collage)
            code = arrangeCollage(objects, state.features->collages[objects.entry]);
        else if (objects.feature == ObjectFeature::Carousel)
            makeCarousel(objects, *state.features);
        else if (objects.feature == ObjectFeature::CreativeCrop)
            cropCreatively(objects, *state.features->creativeCrop);
        else if (objects.feature == ObjectFeature::Table)
            dressTables(objects, *state.features->tableBeautify, state.look == ShapeRange::TargetLook);
    }
    // Turns the S_FALSE of a collage that had nothing to do into S_OK.
    return failed(code) ? code : S_OK;
}
