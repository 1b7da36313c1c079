/*
 * Prepares template slides for the parts of a feature result and moves their finished shapes into
 * the copy of the layout. The prepare functions insert each template beside the user's slide, fill
 * it under an ApplyState of its own and keep the shapes in the main state together with a record
 * of the content they used. That record joins state.taken only once the shapes have their place.
 * The other steps add placeholders, crop pictures and icons. releaseFeatureResultSlides has to
 * come after the shapes are placed, since it removes the slides they stand on.
 */
#include "zenpando/beautify/apply/layout/feature_steps.h"

#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/text/textframe.h"
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/beautify/apply/layout/placed_objects.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/layout/template_copy.h"
#include "zenpando/beautify/apply/layout/unit_matching.h"
#include "zenpando/beautify/apply/layout/unit_objects.h"
#include "zenpando/beautify/apply/layout/unit_pairs.h"
#include "zenpando/beautify/apply/visuals/icons.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/animation_copies.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/web/utils/signing.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Null when the file can't be had.
HRESULT insertPreparedSlide(ApplyState& state, const QString& path, const QString& password, bool takesDesign,
                            _Slide*& slide)
{
    // Set first, because the callers use the pointer even when this returns S_FALSE.
    slide = nullptr;
    // S_FALSE lets the caller skip this entry and go on with the next, while a failure code ends
    // the whole preparation.
    if (!isInTemplateCache(path))
        return S_FALSE;
    // The source presentation comes from this scope, so the copy has to be made before it ends.
    const KEditTransactionScope file(path, password);
    _Presentation* source = file.presentation();
    // The source is brought to the size of the user's slides before the copy, so its shapes arrive
    // in the right scale.
    if (!source || source->slides().count() == 0 ||
        failed(adaptSlideSize(source, &state.userSlide.presentation(), false)))
        return S_FALSE;
    slide = insertTemplateCopy(state.userSlide, *source->slides().item(1), takesDesign);
    if (!slide)
        return E_FAIL;
    // Listed as soon as it exists, so the slide is removed at release even when filling it fails.
    state.preparedSlides.push_back(slide);
    return S_OK;
}

// With a state of its own: nothing counts as taken before the part has its place.
HRESULT fillPart(ApplyState& part, const KBeautifySlide& user, KBeautifySlide& prepared, const UnitPairs& pairs)
{
    prepared.buildUnits();
    const Units units = topLevelUnits(user);
    const HRESULT code = units.empty() ? S_FALSE : applyUnitsByPairs(part, units, prepared, pairs);
    // Walks all units rather than the top-level ones, so a nested unit named in the pairs is noted
    // as well.
    for (const KPandoBeautifyUnit* unit : user.units())
        if (findPair(pairs, unit->fullUnitId()) >= 0)
            part.taken.notePlaced(unit->fullUnitId());
    prepared.buildUnits(); // objects have taken the places of its shapes
    return code;
}

bool isInGroup(const FeatureResult& features, const QString& key, int slideId)
{
    // The groups' pairs have to be brought to the keys of this slide first, or no user unit would
    // match.
    return std::any_of(features.titleContents.begin(), features.titleContents.end(),
                       [&](const auto& group) { return findPair(rekeyedPairs(group.pairs, slideId), key) >= 0; });
}

// Shapes that a group or a title takes, wholly or in part.
QSet<const Shape*> shapesWithPlace(const ApplyState& state, const KBeautifySlide& user, const UnitPairs& pairs)
{
    QSet<const Shape*> shapes;
    for (KPandoBeautifyUnit* unit : user.units()) {
        const QString key = unit->fullUnitId();
        // A title without a pair has no place yet, so it is not counted here and stays available
        // for the rest.
        if (isInGroup(*state.features, key, state.userSlide.id()) ||
            (isTitleOrSubTitleUnitType(unit->unitType()) && findPair(pairs, key) >= 0))
            for (drawing::AbstractShape* shape : collectUnitTree({unit}))
                shapes.insert(&getTopLevelShape(shape)->api());
    }
    return shapes;
}

// The content that is left, with the logos and ornaments that lie among it; without any, all of those.
HRESULT collectTitleContentRest(ApplyState& state, const KBeautifySlide& user, const UnitPairs& pairs)
{
    constexpr double shareInside = 0.3;
    // The rest is kept under the key {}. It is gathered only if the result has such an entry and
    // the hints give it a place.
    if (!state.features->titleContents.contains({}) || findPair(state.features->pairHints, {}) < 0)
        return S_OK;

    QSet<const Shape*> sideShapes;
    // The length is checked too, because contains() would also accept "ij" as a part of "ijk".
    for (const KPandoBeautifyUnit* unit : user.units())
        if (unit->unitType().size() == 1 && QStringLiteral("ijk").contains(unit->unitType()))
            sideShapes.insert(unit->shape());
    const QSet<const Shape*> placed = shapesWithPlace(state, user, pairs);
    std::vector<Shape*> content;
    std::vector<Shape*> side;
    // Left out are shapes that have a place, headers and footers, animation copies and
    // placeholders without text. What remains is split into content and side shapes, and a shape
    // that holds no content counts as a side shape whatever its unit type.
    for (Shape* shape : state.userSlide.shapes().range())
        if (!placed.contains(shape) && !isHeaderOrFooter(*shape) && !isAnimationCopy(*shape) &&
            !(shape->isPlaceholder() && isTextlessShape(shape)))
            (sideShapes.contains(shape) || !TakenContent().holdsContent(*shape) ? side : content).push_back(shape);

    const bool takesAll = content.empty();
    // Measured once, before any side shape joins, so that an ornament can't widen the block and
    // draw in others.
    const QRectF block = ShapeRange(content).outerRectangle();
    std::copy_if(side.begin(), side.end(), std::back_inserter(content), [&](Shape* shape) {
        return takesAll || rectCoverageExceeds(block, getShapeOutRect(shape), shareInside);
    });

    PreparedPart rest{ShapeRange(content), {}};
    for (Shape* shape : content) {
        // These are the user's own shapes, not copies. Their text is set to shrink because the
        // place they move to may be smaller.
        rest.taken.take(*shape);
        if (const HRESULT code = shapeHasText(shape) ? setTextFitMode(&shape->drawing(), FitShrinkText) : S_OK;
            failed(code))
            return code;
    }
    // A unit counts as placed when the top-level shape of any of its parts was taken above.
    for (KPandoBeautifyUnit* unit : user.units())
        for (drawing::AbstractShape* shape : collectUnitTree({unit}))
            if (rest.taken.isTouched(getTopLevelShape(shape)->api()))
                rest.taken.notePlaced(unit->fullUnitId());
    if (!content.empty())
        state.preparedGroups.insert({}, rest);
    return S_OK;
}

// An anchor outside the table gives 0, so no alignment flag is set.
int alignmentOf(const QString& anchor)
{
    static const QMap<QString, int> alignments{{"lm", AlignPictureLeft},
                                               {"rm", AlignPictureRight},
                                               {"ct", AlignPictureTop},
                                               {"lt", AlignPictureLeft | AlignPictureTop},
                                               {"rt", AlignPictureRight | AlignPictureTop},
                                               {"cb", AlignPictureBottom},
                                               {"lb", AlignPictureLeft | AlignPictureBottom},
                                               {"rb", AlignPictureRight | AlignPictureBottom}};
    return alignments.value(anchor);
}

} // namespace

HRESULT prepareDiagramSlides(ApplyState& state, bool takesDesign)
{
    if (!state.features || state.features->textToDiagrams.isEmpty())
        return S_OK;
    KBeautifySlide user(&state.userSlide);
    user.refreshUnits();
    const auto& entries = state.features->textToDiagrams;
    for (auto entry = entries.cbegin(); entry != entries.cend(); ++entry) {
        _Slide* slide = nullptr;
        // The password is derived from the entry's file key; the title content slides are opened
        // without one.
        HRESULT code = insertPreparedSlide(state, entry->path, makeKeyedDigest(entry->fileKey), takesDesign, slide);
        KBeautifySlide prepared(slide);
        ApplyState part(state.userSlide, state.features);
        if (code == S_OK)
            code = fillPart(part, user, prepared, entry->pairs);
        KPandoBeautifyUnit* diagram =
            prepared.findUnitByGroupCode(entry->diagGroupCode, entry->unitType, entry->unitIndex, false);
        // Tests for S_OK, not just success: after S_FALSE there is no filled slide, and the entry
        // is dropped without an error.
        if (code == S_OK && diagram) {
            code = diagram->setUseSourceFormatApply(takesDesign);
            // The content used is stored with the shapes and not yet added to state.taken.
            state.preparedDiagrams.insert(entry.key(), {makeShapeRange(collectUnitTree({diagram}), true), part.taken});
        }
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT prepareTitleContentSlides(ApplyState& state, bool takesDesign, const UnitPairs& pairs)
{
    if (!state.features || state.features->titleContents.isEmpty())
        return S_OK;
    // Comes before the units are read, since dissolving groups changes the shapes that the units
    // stand for.
    if (const HRESULT code = dissolveUnitGroups(state.userSlide); failed(code))
        return code;
    KBeautifySlide user(&state.userSlide);
    user.refreshUnits();

    const int slideId = state.userSlide.id();
    const auto& entries = state.features->titleContents;
    for (auto entry = entries.cbegin(); entry != entries.cend(); ++entry) {
        if (entry->pairs.isEmpty() || !entry->nested)
            continue;
        // A copy, because its collage keys are rewritten below while the feature result stays as
        // it is. The part's state keeps a pointer to it, so it has to be declared before that
        // state and outlive it.
        FeatureResult nested = *entry->nested;
        nested.textUnitReferenceFile = state.features->textUnitReferenceFile;
        for (FeatureResult::CollageInfo& collage : nested.collages)
            collage.pairs = rekeyedPairs(collage.pairs, slideId);

        _Slide* slide = nullptr;
        HRESULT code = insertPreparedSlide(state, entry->path, {}, takesDesign, slide);
        KBeautifySlide prepared(slide);
        ApplyState part(state.userSlide, &nested);
        // Has to precede fillPart, which builds the units from the tags that are left.
        if (code == S_OK)
            code = clearBackgroundUnitTags(slide);
        if (code == S_OK)
            code = fillPart(part, user, prepared, rekeyedPairs(entry->pairs, slideId));
        // Uses the nested result, so this slide gets its own icons before its shapes are
        // collected.
        if (code == S_OK)
            code = applyFeatureEntries(part, prepared);
        if (failed(code))
            return code;
        if (code == S_OK)
            state.preparedGroups.insert(entry.key(), {slide->shapes().range(), part.taken});
    }
    // Runs last and with the units read above; whatever a group or a paired title claims is left
    // out there.
    return collectTitleContentRest(state, user, pairs);
}

HRESULT releaseFeatureResultSlides(ApplyState& state)
{
    // The ranges refer to shapes on the slides removed below, so they are dropped first.
    // std::exchange empties the list as well, so a second call finds nothing to remove and returns
    // S_OK.
    state.preparedDiagrams.clear();
    state.preparedGroups.clear();
    return state.preparedSlides.empty() ? S_OK : SlideRange(std::exchange(state.preparedSlides, {})).remove();
}

// Gives each picture place without user content a grey picture of its own. The new unit's key is
// written into the pair, so later matching treats the place like one with a user's picture.
HRESULT addPicturePlaceholders(ApplyState& state, UnitPairs& pairs, KBeautifySlide& units)
{
    for (auto& [user, place] : pairs) {
        // A place such as "diagram7*ε_h_x*1_1_1" splits into three parts, the middle one being the
        // type path. Only types d and j get a picture, so this one would be passed over.
        const QStringList parts = place.split(QLatin1Char('*'));
        if (!state.features || !user.isEmpty() || parts.size() < 3 || !isUnitTypeDOrJ(lastPathPart(parts[1])))
            continue;
        Shape* picture = insertCollagePlaceholder(&state.userSlide);
        if (!picture || failed(picture->tags().add(greyPictureTag, QStringLiteral("1"))))
            return E_FAIL;
        state.taken.take(*picture); // it goes also when it finds no place
        // Finds the first free number: with units d 1 and d 2 on the slide, the new one becomes 3.
        int index = 1;
        while (units.findUnit(QStringLiteral("d"), QString::number(index)))
            ++index;
        user = units.createUnitForShape(picture, {QStringLiteral("d"), QString::number(index)}).fullUnitId();
    }
    return S_OK;
}

HRESULT applyCropPictures(ApplyState& state, KBeautifySlide& copy)
{
    if (!state.features)
        return S_OK;
    for (const FeatureResult::PictureReplaceInfo& entry : qAsConst(state.features->pictureReplacements)) {
        const KPandoBeautifyUnit* unit = findUnitOfKey(copy, entry.sipUid);
        // An entry without a unit, a shape, a cached file or a readable image is skipped, and the
        // template's picture stays.
        if (!unit || !unit->shape() || !isInTemplateCache(entry.path))
            continue;
        const drawing::PictureAtomPtr atom = drawing::PictureAtom::fromFile(entry.path);
        if (!atom || atom->image().isNull())
            continue;
        drawing::AbstractShape& shape = unit->shape()->drawing();
        HRESULT code = shape.setPicture(drawing::Fill::picture(atom));
        // The crop depends on the size of the picture, so it has to follow the exchange.
        if (succeeded(code))
            code = cropPictureToRect(&shape, shape.frame().rectangle(), PictureFit::Fill, alignmentOf(entry.keyPos));
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT placeTitleContentShapes(ApplyState& state, KBeautifySlide& copy)
{
    for (auto group = state.preparedGroups.cbegin(); group != state.preparedGroups.cend(); ++group) {
        // state.features is read without a check, since groups are only ever stored when there are
        // features.
        KPandoBeautifyUnit* place = findUnitOfKey(copy, findPairedKey(state.features->pairHints, group.key()));
        const ShapeRange targets = place ? makeShapeRange(collectUnitTree({place}), true) : ShapeRange();
        // An earlier replacement may have removed the target, and a removed shape must not be
        // replaced again.
        if (targets.count() == 0 || targets.item(1)->isFree() || group->shapes.count() == 0)
            continue;
        if (const HRESULT code = replaceShapesWith(group->shapes, targets, state.look); failed(code))
            return code;
        // Reached only after a successful replacement. The content of a group without a place
        // stays untaken.
        state.taken.add(group->taken);
    }
    return S_OK;
}

HRESULT applyFeatureEntries(ApplyState& state, KBeautifySlide& copy)
{
    // Comes before the check for features, because placed objects need arranging without them too.
    if (const HRESULT code = arrangePlacedObjects(state); failed(code))
        return code;
    if (!state.features || !state.features->replaceContents || state.features->replaceContents->count == 0)
        return S_OK;
    // Arranging may have changed the shapes, so the units are built again before icons are matched
    // to them.
    copy.buildUnits();
    // Where an icon can't be had, the template keeps all of its own.
    state.userSlide.presentation().transactionTool().change(
        [&] { return applyUnitIcons(topLevelUnits(copy), *state.features->replaceContents); });
    return S_OK;
}
