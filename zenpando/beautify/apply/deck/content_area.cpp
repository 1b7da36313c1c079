// Only the content of a slide takes a template's arrangement, inside a rectangle. The rest of the slide stays.
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/deck/section_numbers.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/layout/template_copy.h"
#include "zenpando/beautify/apply/layout/unit_matching.h"
#include "zenpando/beautify/apply/layout/unit_pairs.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/document/units/unit_tags.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Shrinks first and moves afterwards: only an area no larger than the page leaves a free span that
// isn't negative. On a page 960 wide, an area at 900 with a width of 100 moves to 860, and one
// 1200 wide becomes 960 at 0.
QRectF keptOnPage(QRectF area, const QSizeF& page)
{
    area.setSize(area.size().boundedTo(page));
    area.moveLeft(std::max(0.0, std::min(area.left(), page.width() - area.width())));
    area.moveTop(std::max(0.0, std::min(area.top(), page.height() - area.height())));
    return area;
}

// Compares sizes only, not places, since the shapes are centred in the room afterwards. No shapes
// at all fit.
bool fitsInto(const QRectF& room, const ShapeRange& shapes)
{
    QRectF taken;
    for (const Shape* shape : shapes)
        taken |= shape->frame();
    return taken.width() <= room.width() && taken.height() <= room.height();
}

// What only arranged the old content.
bool isOrnamentIn(const QRectF& area, Shape& shape, const TakenContent& taken)
{
    // A shape over this much of the slide is its ground and stays, even though it has no text.
    constexpr double groundShare = 0.65;
    // Share of the shape's own frame that has to lie in the area, so a small card inside a large
    // area qualifies.
    constexpr double shareInside = 0.7;
    const QString type = readUnitTypeAndTextSubtype(&shape, recognitionStore().get(), true).type;
    // A shape with a known type goes by the ending of that type; only one without a type is judged
    // by its lack of text.
    const bool isOrnament = type.isEmpty() ? isTextlessShape(&shape) : type.endsWith(QLatin1Char('i'));
    return isOrnament && !isHeaderOrFooter(shape) && !taken.holdsContent(shape) &&
           !shapeCoversSlide(&shape.drawing(), groundShare) && rectCoverageExceeds(area, shape.frame(), shareInside);
}

// E_FAIL when nothing went into the template.
HRESULT removeContentAreaShapes(const ApplyState& state, const QRectF& area)
{
    const ShapeRange shapes = state.userSlide.shapes().range();
    // Checked before anything is removed, so this failure leaves the user's shapes in place.
    if (std::none_of(shapes.begin(), shapes.end(), [&](Shape* shape) { return state.taken.isTouched(*shape); }))
        return E_FAIL;
    for (Shape* shape : shapes)
        if (const HRESULT code = state.taken.isTouched(*shape) ? state.taken.removeFrom(*shape) : S_OK; failed(code))
            return code;

    // Collected only after the content has gone, so that no removed shape is in the list.
    DrawingShapes ornaments = collectSlideShapes(state.userSlide.shapes(), Collect::TopLevel);
    std::erase_if(ornaments, [&](auto* shape) { return !isOrnamentIn(area, shape->api(), state.taken); });
    return makeShapeRange(ornaments, false).remove();
}

// Fills the copy with the user's content, clears the old content from the slide, then brings the
// filled shapes over. The old shapes must stay until applyUnitsByPairs has read them. The first
// failure is carried along in code and skips the steps that follow.
HRESULT replaceContent(ApplyState& state, _Slide& copy, const UnitPairs& pairs, const QRectF& area)
{
    HRESULT code = dissolveUnitGroups(state.userSlide);
    if (succeeded(code))
        code = dissolveUnitGroups(copy);
    KBeautifySlide user(&state.userSlide);
    KBeautifySlide places(&copy);
    user.refreshUnits();
    places.buildUnits();
    if (succeeded(code))
        code = applyUnitsByPairs(state, topLevelUnits(user), places, pairs);
    if (succeeded(code))
        code = removeContentAreaShapes(state, area);
    if (failed(code))
        return code;

    // The places have been filled since the first build, so their units are built anew before
    // their shapes are collected.
    places.buildUnits();
    const QRectF room = keptOnPage(area, state.userSlide.size());
    ShapeRange added;
    code = copyShapesToSlide(state.userSlide, makeShapeRange(collectUnitTree(topLevelUnits(places)), true), state.look,
                             &added);
    // Too large a result is no failure: code is S_OK then and only the centring is left out.
    if (failed(code) || !fitsInto(room, added)) // then it stands where its template has it
        return code;
    return centerShapesInRect(rectPointsToTwips(room), added);
}

} // namespace

// Gives E_FAIL for a freed slide, no pairs, an empty area or a source without slides. The slide
// sizes are matched last, so the source isn't touched when one of the cheaper checks fails.
HRESULT KBeautifyOperations::tidyContentArea(_Slide& slide, _Presentation& source, const UnitPairs& pairs,
                                             const QRectF& area, bool takesDesign, FeatureResult& features)
{
    if (slide.isFree() || pairs.isEmpty() || area.isEmpty() || source.slides().count() == 0 ||
        failed(matchPresentationSlideSize(&source, &slide.presentation(), false)))
        return E_FAIL;

    return inStep(slide.presentation(), Step::BeautifyDocument, [&] {
        // Has to be in force before the shapes are judged, because isOrnamentIn takes their types
        // from the current store.
        const KRecognitionStoreScope reading(recognitionFor(slide, slide));
        // The copy of the source's first slide is a slide of its own and only a workplace: it is
        // filled, its shapes are copied out, and it is removed at the end.
        _Slide* copy = insertTemplateCopy(slide, *source.slides().item(1), takesDesign);
        if (!copy)
            return E_FAIL;
        ApplyState state(slide, &features);
        state.look = takesDesign ? ShapeRange::KeepLook : ShapeRange::TargetLook;
        HRESULT code = replaceContent(state, *copy, pairs, area);
        // The count is known only once the content has been applied, and zero means there is
        // nothing to record.
        if (succeeded(code) && features.itemCount > 0)
            code = applyPresetTextCount(slide, features.itemCount, true);
        return failed(code) ? code : copy->remove();
    });
}
