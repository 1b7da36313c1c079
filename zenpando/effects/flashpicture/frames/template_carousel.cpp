/*
 * Replaces pictures on a slide by copies of a template's shapes that show them.
 * applyTemplateFlashPicture() opens the template, insets the area and calls placeCarousel(), which
 * measures and scales the layout, copies the shapes with their effects and fills the frames. The
 * template's shapes, their boxes and their copies are matched by index, so the three must keep one
 * order. The original pictures are removed near the end, and only if everything before succeeded.
 */
#include "zenpando/effects/flashpicture/frames/template_carousel.h"

#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/pictures/filters/blurred_ground.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/shape_identity.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/flashpicture/frames/carousel_show.h"
#include "zenpando/effects/flashpicture/frames/flash_tags.h"
#include "zenpando/effects/flashpicture/frames/frame_boxes.h"
#include "zenpando/effects/flashpicture/frames/frame_edits.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QSet>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double widestColumn = 510.24; // points
constexpr double highestRow = 368.5;
constexpr double margin = 17; // inside the place that a design has for a carousel

// What lay over the pictures lies over the carousel.
HRESULT putBehind(const ShapeRange& shapes, const DrawingShapes& pictures)
{
    const auto areaOf = [](const drawing::AbstractShape* shape) {
        return shape->api().width() * shape->api().height();
    };
    // Needs at least one picture, which placeCarousel() makes sure of.
    const auto largest =
        std::max_element(pictures.begin(), pictures.end(), [&](auto* a, auto* b) { return areaOf(a) < areaOf(b); });
    // The copies go upwards from the place of the largest picture and keep their own order: from 4
    // they get 4, 5 and 6.
    int position = (*largest)->api().zOrderPosition();
    for (Shape* shape : shapes)
        if (const HRESULT code = shape->setZOrderPosition(position++); failed(code))
            return code;
    return S_OK;
}

// Copied shapes bring their effects shape by shape; a show needs them in its own order.
HRESULT takeShow(_Slide& slide, _Slide& templateSlide, const ShapeRange& model, const ShapeRange& copies)
{
    // The effects that came along are dropped, then those of the template are copied in the order
    // of its sequence.
    const HRESULT code = removeShapesEffectsFromSlide(&slide, collectRangeShapes(copies, Collect::TopLevel));
    AnimationSequence sequence = getOrCreateSlideAnimationRoot(&slide);
    for (const AnimationEffect* effect : getOrCreateSlideAnimationRoot(&templateSlide).effects()) {
        // The index of the target in the model is also that of its copy. Effects on shapes outside
        // the model are passed over.
        const auto source = std::find(model.begin(), model.end(), effect->target());
        if (source != model.end() && !sequence.copyEffect(*effect, *copies.shapes()[size_t(source - model.begin())]))
            return E_FAIL;
    }
    return code;
}

// Pictures that are shown whole in their frames stand before a blurred ground.
HRESULT blurGrounds(const Carousel& carousel, const CarouselDesign& design)
{
    for (drawing::AbstractShape* picture : carousel.pictures()) {
        // Without a category the fit and alignment are the defaults of ChipFill.
        const ChipFill fill = design.fillCategory
                                  ? readChipFillAreaRule(*design.fillCategory, KBeautifyShapeUnit(&picture->api()))
                                  : ChipFill();
        if (const HRESULT code = blurPictureImage(picture, picture->frame().rectangle(), fill.fit, fill.alignment);
            failed(code))
            return code;
    }
    return S_OK;
}

QRectF inset(FlashLayout layout, QRectF area)
{
    // Rows lose the margin above and below, columns at the sides, stacks on all four: 400 by 300
    // becomes 366 by 266. A stack that is 34 points wide or less is left whole in both directions.
    const bool isWide = area.width() > 2 * margin;
    if (layout != FlashLayout::Row && isWide)
        area.adjust(margin, 0, -margin, 0);
    if (layout != FlashLayout::Column && (layout == FlashLayout::Row || isWide) && area.height() > 2 * margin)
        area.adjust(0, margin, 0, -margin);
    return area;
}

} // namespace

bool scaleLayoutIntoArea(FlashLayout layout, const QRectF& layoutBounds, const QRectF& area, ShapeGeometries& boxes)
{
    if (layoutBounds.isEmpty() || area.isEmpty())
        return false;
    const double across = layoutBounds.width() / area.width();
    const double down = layoutBounds.height() / area.height();
    // Above 1 it shrinks the layout. A stack has to fit both ways: 800 by 400 in 400 by 300 gives
    // 2 and 1.33, so 2 counts. A row has to fit in height alone and a column in width alone, each
    // with its upper limit, so their length may go beyond the area.
    double divisor = 0;
    if (layout == FlashLayout::Stack)
        divisor = std::max(across, down);
    else if (layout == FlashLayout::Row)
        divisor = std::max(down, layoutBounds.height() / highestRow);
    else if (layout == FlashLayout::Column)
        divisor = std::max(across, layoutBounds.width() / widestColumn);
    // Other layouts have no rule and stay at 0, which must not become a divisor.
    if (divisor <= 0)
        return false;
    for (ShapeGeometry& box : boxes) {
        // The size comes first, since the edges below need the scaled one. An offset of 100 with
        // divisor 2, a middle at 300 and a scaled width of 80 gives a left edge of 50 + 300 - 40 =
        // 310.
        box.width = float(box.width / divisor);
        box.height = float(box.height / divisor);
        box.left = float(box.left / divisor + area.center().x() - box.width / 2);
        box.top = float(box.top / divisor + area.center().y() - box.height / 2);
        box.derive();
    }
    return true;
}

HRESULT placeCarousel(_Slide& slide, const CarouselDesign& design, const DrawingShapes& pictures)
{
    if (!design.templateSlide || pictures.empty())
        return E_FAIL;
    const ShapeRange model = design.templateSlide->shapes().range();
    QRectF bounds;
    ShapeGeometries boxes;
    ShapeRange copies;
    // Measured before anything is copied, so a template that can't be scaled leaves the slide
    // unchanged.
    HRESULT code = readRangeGeometries(model, &bounds, &boxes, false);
    if (failed(code) || !scaleLayoutIntoArea(design.layout, bounds, design.area, boxes))
        return E_FAIL;
    code = model.copyTo(slide, ShapeRange::TargetLook, &copies);
    if (succeeded(code))
        code = takeShow(slide, *design.templateSlide, model, copies);
    if (succeeded(code))
        code = writeGeometriesToShapeRange(copies, boxes);
    if (succeeded(code))
        code = putBehind(copies, pictures);
    for (Shape* copy : copies)
        if (succeeded(code))
            code = copyZOrderFlagTag(&pictures.front()->api(), copy);
    if (failed(code))
        return code;

    // The frames are looked for among the copies alone, so other shapes of the slide can't become
    // part of the carousel. A failure from here on leaves the copies to the caller's step.
    Carousel carousel = collectFlashPictureFrames(slide, collectRangeShapes(copies, Collect::TopLevel), design.layout);
    if (carousel.isEmpty())
        return E_FAIL;
    code = fillFramesWithPictures(carousel, pictures);
    if (succeeded(code))
        code = setFrameRateTags(carousel, FlashSettings::usualRate);
    if (succeeded(code))
        code = applyFlashSettings(carousel, {});
    // Comes after the filling, because it works on the pictures that the frames now hold.
    if (succeeded(code) && design.blursGrounds)
        code = blurGrounds(carousel, design);
    // The originals have served as the source for the frames and the z-order until now.
    for (drawing::AbstractShape* picture : pictures)
        if (succeeded(code))
            code = picture->api().remove();
    return failed(code) ? code : slide.tags().add(FlashTag::layout, QString::number(int(carousel.layout)));
}

HRESULT applyTemplateFlashPicture(_Slide& slide, CarouselDesign design, const QString& templatePath,
                                  const DrawingShapes& pictures)
{
    // Has to live until placeCarousel() returns, since templateSlide belongs to its presentation.
    const KEditTransactionScope file(templatePath);
    design.templateSlide = getSlideByIndex(file.presentation(), 1);
    design.area = inset(design.layout, design.area);
    return design.templateSlide ? placeCarousel(slide, design, pictures) : E_FAIL;
}
