/*
 * Fills a template's copy with the user's content, then swaps shapes on the user's slide. The
 * state records which content was taken, and the later steps read it: old shapes lose what was
 * taken, the design follows, and the copy's shapes come over below what stayed. The order matters,
 * since the removal relies on a finished matching and the restacking on the old shapes being gone.
 * A failure returns at once and leaves the slide half changed, for the caller's step to take back.
 */
#include "zenpando/beautify/apply/layout/content_transfer.h"

#include "host/document/design.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/layout/feature_steps.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/layout/unit_matching.h"
#include "zenpando/beautify/apply/layout/unit_pairs.h"
#include "zenpando/beautify/apply/layout/users_drawings.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/unit_tags.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Headers and footers don't count, as they stay on the slide whatever the template has.
bool hasContentLeft(const ApplyState& state)
{
    const ShapeRange shapes = state.userSlide.shapes().range();
    return std::any_of(shapes.begin(), shapes.end(),
                       [&](Shape* shape) { return !isHeaderOrFooter(*shape) && state.taken.holdsContent(*shape); });
}

// Pairs that were made for a reading which holds no more miss the units that the slide has now.
bool missTaggedUnits(const UnitPairs& pairs, const KBeautifySlide& user)
{
    // One unit with words of the user's, without a state in its extInfo and missing from the pairs
    // is enough to call the pairs outdated. Number visuals and graphics are passed over.
    const Units units = user.units();
    return std::any_of(units.begin(), units.end(), [&](const KPandoBeautifyUnit* unit) {
        return !unit->isTypeHOrGraphic() && unit->extInfoState() == ExtInfoState::None && !unit->isNumVisual() &&
               !unit->unitText().isEmpty() && unit->hasUserContent(false, false) &&
               findPair(pairs, unit->fullUnitId()) < 0;
    });
}

// A section's number counts although nobody typed it; shapes that others lie on stay with them.
void keepUnitsWithoutContent(ApplyState& state, const Units& units, const UnitPairs& pairs)
{
    const bool hasOverlying = state.features && !state.features->overlyingUids.isEmpty();
    for (const KPandoBeautifyUnit* unit : units) {
        const bool isLoneNumber = unit->unitType() == QLatin1String("e") && findPair(pairs, unit->fullUnitId()) < 0;
        if (unit->shape() && !pairs.isEmpty() && (isLoneNumber || (hasOverlying && unit->isUnitTypeI())))
            state.taken.keep(*unit->shape());
    }
}

HRESULT applyMatchedUnits(ApplyState& state, _Slide& copy, UnitPairs pairs)
{
    KBeautifySlide user(&state.userSlide);
    KBeautifySlide places(&copy);
    user.refreshUnits();
    places.buildUnits();
    // Emptied pairs lead to matching by type below. With features the pairs stay, even if units
    // are missing from them.
    if (!state.features && missTaggedUnits(pairs, user))
        pairs.clear();

    HRESULT code = addPicturePlaceholders(state, pairs, user);
    if (succeeded(code))
        code = applyCropPictures(state, places);
    if (succeeded(code))
        code = placeTitleContentShapes(state, places);
    if (failed(code))
        return code;

    // Read after pictures and titles are placed. No units is a success on a slide without content,
    // and a failure when something is left that would find no place.
    const Units units = topLevelUnits(user);
    if (units.empty())
        return hasContentLeft(state) ? state.fail(SlideWithoutUnits) : S_OK;
    keepUnitsWithoutContent(state, units, pairs);
    code = pairs.isEmpty() ? applyUnitsByMatching(state, units, places, topLevelUnits(places))
                           : applyUnitsByPairs(state, units, places, pairs);
    return failed(code) ? code : applyFeatureEntries(state, places);
}

// What stays leaves its placeholder: another layout would move it, and the template's texts need the places. Only the
// slide's title goes on being that when neither happens.
HRESULT removeOldShapes(const ApplyState& state, _Slide& copy, TakenDesign design, const UsersDrawings& drawings)
{
    const ShapeRange made = copy.shapes().range();
    // Only when no layout is taken and the copy brings no title does the old title keep its
    // placeholder.
    const bool keepsTitle = design == TakenDesign::Nothing && std::ranges::none_of(made, &Shape::isTitle);
    for (Shape* shape : state.userSlide.shapes().range()) {
        // Untouched headers and footers stay whole; one whose content was taken is treated like
        // other shapes.
        if ((isHeaderOrFooter(*shape) && !state.taken.isTouched(*shape)) || drawings.stays(*shape))
            continue;
        HRESULT code = state.taken.removeFrom(*shape);
        // Removing the taken content may have removed the shape itself, so isFree has to be asked
        // before the placeholder.
        if (succeeded(code) && !shape->isFree() && shape->isPlaceholder() && !(keepsTitle && shape->isTitle()))
            code = shape->detachPlaceholder();
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT takeDesign(_Slide& slide, _Slide& copy, TakenDesign design)
{
    // A copy without a layout has no design to give, so this succeeds with nothing changed.
    if (design == TakenDesign::Nothing || !copy.layout())
        return S_OK;
    HRESULT code = slide.layout() == copy.layout() ? S_OK : slide.setLayoutOnly(*copy.layout());
    if (failed(code) || design == TakenDesign::Layout)
        return code;

    // The slide's own colours go first, then the copy's mapping is set or the old one dropped, so
    // that nothing of the former look shows through the new layout.
    code = slide.dropColorScheme();
    if (succeeded(code))
        code = copy.hasOwnColorMapping() ? slide.setColorMapping(copy.colorMapping()) : slide.dropColorMapping();
    if (succeeded(code))
        code = slide.setDisplayMasterShapes(copy.displayMasterShapes());
    if (succeeded(code))
        code = slide.setFollowMasterBackground(copy.followMasterBackground());
    // A ground that follows the master came with the layout. Just an own one has to be copied.
    if (failed(code) || copy.followMasterBackground())
        return code;
    return slide.background().item(1)->setFill(copy.background().item(1)->fill());
}

// Below what stayed on the slide, but for its ground and what is drawn on that.
HRESULT moveTemplateShapes(const ApplyState& state, _Slide& copy, const QSet<Shape*>& leftOut,
                           const UsersDrawings& drawings)
{
    constexpr double groundShare = 0.65;
    // Taken before the copying, so that the loop below brings the user's shapes to the front and
    // not the new ones. Going through them from first to last keeps their order among themselves.
    // Pictures that cover at least 0.65 of the slide serve as its ground and stay below.
    const ShapeRange stayed = state.userSlide.shapes().range();
    std::vector<Shape*> shapes = copy.shapes().range().shapes();
    std::erase_if(shapes, [&](Shape* shape) { return isHeaderOrFooter(*shape) || leftOut.contains(shape); });
    HRESULT code = copyShapesToSlide(state.userSlide, ShapeRange(shapes), state.look);
    for (auto shape = stayed.begin(); succeeded(code) && shape != stayed.end(); ++shape)
        if (!drawings.stays(**shape) &&
            ((*shape)->picture().isNull() || !shapeCoversSlide(getDrawingShape(*shape), groundShare)))
            code = (*shape)->zOrder(Shape::ToFront);
    return code;
}

} // namespace

HRESULT applyTemplateSlideContent(ApplyState& state, _Slide& copy, UnitPairs pairs, TakenDesign design)
{
    // Collected before the groups are dissolved and used just when the shapes move over: the
    // matching still sees them in the copy.
    QSet<Shape*> highlights; // of the template's own tables; they don't fit the user's
    for (Shape* shape : copy.shapes().range())
        if (state.features && hasTableEmphasis(shape))
            highlights.insert(shape);

    HRESULT code = dissolveUnitGroups(state.userSlide);
    if (succeeded(code))
        code = dissolveUnitGroups(copy);
    if (succeeded(code))
        code = applyMatchedUnits(state, copy, std::move(pairs));
    if (failed(code))
        return code;

    // Has to follow the matching, as it judges by what was taken, and come before the removal:
    // drawings that would be torn apart stop the change while the old shapes still stand.
    const UsersDrawings drawings = state.keepsDrawings ? UsersDrawings(state) : UsersDrawings();
    if (drawings.wouldBeTorn())
        return state.fail(OldShapesNotDeleted);
    if (code = removeOldShapes(state, copy, design, drawings); failed(code))
        return state.fail(OldShapesNotDeleted, code);
    if (code = takeDesign(state.userSlide, copy, design); failed(code))
        return code;
    if (code = moveTemplateShapes(state, copy, highlights, drawings); failed(code))
        return state.fail(NewShapesNotCopied, code);
    return copySlideTags(&state.userSlide, &copy, true);
}
