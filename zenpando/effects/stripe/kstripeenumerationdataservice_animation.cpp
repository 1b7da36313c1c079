/*
 * Puts the animation of a template file on the items of a stripe diagram, recolours what such an
 * animation lights up and takes animations off again. Both ways of applying read the first slide
 * of the template, turn its type into an animation class and choose a route from that. Inside one
 * step the old effects and groups then go, the items are grouped if need be, the effects are
 * applied and the id is written last. What later calls need is kept in the document: the highlight
 * colour as a tag of the slide, the animation id as a tag of the top-level shapes.
 */
#include "zenpando/effects/stripe/kstripeenumerationdataservice.h"

#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/effects/animation/engine/diagram_animation.h"
#include "zenpando/effects/animation/items/item_groups.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/stripe/item_order.h"
#include "zenpando/effects/stripe/stripe_item_animation.h"
#include "zenpando/effects/stripe/stripediagram.h"
#include "zenpando/effects/stripe/stripehighlight.h"

#include "host/base/openwork.h"
#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kxapplication.h"

#include <QTimer>

#include <algorithm>
#include <memory>
#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Belongs to the slide, not to a diagram: adjustStripeColor writes it, and applyStripeTemplate
// gives it to the next highlight on that slide.
const QString stripeColorTag = QStringLiteral("OVO_VQ_SLIDE_STRIPE_ENUM_COLOR");

// WholeItems hands plain target shapes to applyDiagramAnimationClass; Parts hands the items and a
// highlight to applyStripeItemAnimation; None makes the callers fail before they open a step.
enum class Route { None, WholeItems, Parts };

// Rests on the numeric order of the animation classes. A class put between the limits of a range
// takes the route of that range without further notice, so check both ranges when the enumeration
// changes.
Route stripeAnimationRoute(AnimationClass animationClass)
{
    using namespace animation_class;
    if (animationClass >= LightUpInTurn && animationClass <= ComeInTurn)
        return Route::Parts;
    // AllWithOneClick gets no route, even where it lies between these two limits.
    const bool isForItems = animationClass >= WithShadow && animationClass <= GrowOnClicks;
    return isForItems && animationClass != AllWithOneClick ? Route::WholeItems : Route::None;
}

// These play only when their shapes are clicked, or dim the slide at once.
bool showsOnlyInShow(AnimationClass animationClass)
{
    using namespace animation_class;
    return animationClass == AnswerToClicks || animationClass == GrowOnClicks || animationClass == LightUpAmongDimmed;
}

QString animateStep()
{
    return ovrt::kCachedTr("zenpando_translate", "apply stripe enumeration", "ZenPando_ApplyStripeEnumeration");
}

// Flattens the items in their order. Releasing and tagging need just the shapes, while grouping
// still needs the list of items.
DrawingShapes joined(const std::vector<DrawingShapes>& items)
{
    DrawingShapes all;
    for (const DrawingShapes& item : items)
        all.insert(all.end(), item.begin(), item.end());
    return all;
}

// Keeps the order of the list; the linear search is there because the order would be lost in a
// set.
void addOnce(DrawingShapes& shapes, drawing::AbstractShape* shape)
{
    if (std::ranges::find(shapes, shape) == shapes.end())
        shapes.push_back(shape);
}

// Shapes in no group and without any animation. An earlier one may have grouped the items; other groups stay.
HRESULT releaseShapes(_Slide& slide, const DrawingShapes& shapes)
{
    // Effects may sit on the group rather than on its members, so the top-level shapes are cleaned
    // together with the shapes themselves.
    DrawingShapes all = shapes;
    for (drawing::AbstractShape* whole : toTopLevelShapes(shapes))
        addOnce(all, whole);
    // Effects and decorations go while the groups still exist. After the ungrouping below, the
    // groups in this list must not be used any more.
    HRESULT code = removeShapesEffectsFromSlide(&slide, all);
    if (succeeded(code))
        code = deleteDecorationShapes(&slide, all, true, true);
    // The parent is read anew for each shape: once the first member has had its group dissolved,
    // the other members find none and are passed over. After a failure no further group is
    // touched.
    for (drawing::AbstractShape* shape : shapes)
        if (Shape* group = getApiShape(shape)->parentGroup(); group && succeeded(code))
            code = ungroupWithAncestors(group);
    return code;
}

// On what moves; the shapes inside of groups have none.
HRESULT setStripeAnimationId(const DrawingShapes& shapes, const QString& id)
{
    // Old ids are taken from exactly the shapes given, new ones go to their top-level shapes. Call
    // this after grouping, or the id lands on members instead of the new group. An empty id only
    // clears.
    for (drawing::AbstractShape* shape : shapes)
        if (const HRESULT code = getApiShape(shape)->tags().remove(TagKey::slideAnimationId); failed(code))
            return code;
    for (drawing::AbstractShape* whole : id.isEmpty() ? DrawingShapes() : toTopLevelShapes(shapes))
        if (const HRESULT code = getApiShape(whole)->tags().add(TagKey::slideAnimationId, id); failed(code))
            return code;
    return S_OK;
}

// The whole items to which the shapes belong; others stand for themselves.
std::vector<DrawingShapes> itemsOf(_Slide& slide, const QString& diagramKey, const QVector<int>& shapeIds)
{
    const std::vector<DrawingShapes> items = StripeDiagram(&slide, diagramKey).collectStripeItems();
    std::set<size_t> taken;
    std::vector<DrawingShapes> found;
    // Items come in the order of selection. A single id that is no longer on the slide gives an
    // empty list, on which the caller fails, rather than an animation of half the selection.
    for (const int id : shapeIds) {
        Shape* selected = slide.shapes().findById(id);
        if (!selected)
            return {};
        // Comparing top-level shapes lets a selected group and a selected member of it find the
        // same item. If several items share one outer group, a single selected part therefore
        // takes them all.
        const auto isSelected = [&](drawing::AbstractShape* part) {
            return getTopLevelShape(part) == getTopLevelShape(&selected->drawing());
        };
        bool isPart = false;
        for (size_t item = 0; item < items.size(); ++item) {
            if (std::ranges::none_of(items[item], isSelected))
                continue;
            isPart = true;
            // With two selected shapes of item 0, the first insertion succeeds and adds the item;
            // the second finds 0 already taken and adds nothing.
            if (taken.insert(item).second)
                found.push_back(items[item]);
        }
        if (!isPart)
            found.push_back({&selected->drawing()});
    }
    return found;
}

} // namespace

// Works on the slide and shapes remembered in m_target, not on the selection of now, and takes
// only templates whose class goes to whole items. The groups made here become the targets of the
// effects.
HRESULT KStripeEnumerationDataService::applyStripeSmartAnimation()
{
    _Slide* slide = m_target.slide.slide();
    if (!slide)
        return E_FAIL;
    settlePendingEdits(*slide);
    // The template slide belongs to the presentation that this object opened, so it has to stay in
    // scope until the effects have been applied from it.
    const OpenFreePresentationFileHelper file(templateInfo().localPath, templateInfo().fileKeyDigest);
    _Slide* templateSlide = getSlideByIndex(file.GetPresentation(), 1);
    const AnimationClass animationClass = animationClassOfStructureCode(slideAnimationType(templateSlide));
    if (!templateSlide || stripeAnimationRoute(animationClass) != Route::WholeItems)
        return E_FAIL;

    // Set up before the step, so that it is still in force when the step ends.
    const KSceneEventBlocker ownSteps(KSceneEvent::BlockCommit);
    const HRESULT code = inStep(slide->presentation(), animateStep(), [&]() -> HRESULT {
        keepFoundDiagrams(*slide);
        // Null pointers never get this far: itemsOf has looked up each selected id on the slide
        // and gives nothing if one is missing.
        std::vector<DrawingShapes> items = itemsOf(*slide, m_target.diagramKey, m_target.shapes);
        if (items.empty())
            return E_FAIL;
        const DrawingShapes shapes = joined(items);
        DrawingShapes targets;
        HRESULT done = releaseShapes(*slide, shapes);
        // Has to come before groupItems, which builds the targets from the list as it then stands;
        // selection order alone would otherwise decide.
        orderItemGroups(items);
        if (succeeded(done))
            done = groupItems(items, &targets);
        if (succeeded(done))
            done = applyDiagramAnimationClass(slide, templateSlide, animationClass, targets);
        // The shapes are those from before grouping; their top-level shapes are now the new
        // groups, and these get the id.
        return failed(done) ? done : setStripeAnimationId(shapes, templateInfo().tid);
    });
    if (succeeded(code))
        showResult(*slide, animationClass);
    return code;
}

// Takes all items of the diagram, on either route. What the caller leaves open, by an empty id or
// by AsTemplate, is filled in from the service's current template.
HRESULT KStripeEnumerationDataService::applyStripeTemplate(_Slide& slide, const QString& diagramKey,
                                                           const QString& path, const QString& password,
                                                           StripeKind kind, const QString& animationId)
{
    settlePendingEdits(slide);
    const OpenFreePresentationFileHelper file(path, password);
    _Slide* templateSlide = getSlideByIndex(file.GetPresentation(), 1);
    const AnimationClass animationClass = animationClassOfStructureCode(slideAnimationType(templateSlide));
    const Route route = templateSlide ? stripeAnimationRoute(animationClass) : Route::None;
    if (route == Route::None)
        return E_FAIL;
    const QString id = animationId.isEmpty() ? templateInfo().tid : animationId;
    const StripeKind wanted = kind == StripeKind::AsTemplate ? m_stripeKind : kind;

    const KSceneEventBlocker ownSteps(KSceneEvent::BlockCommit);
    const HRESULT code = inStep(slide.presentation(), animateStep(), [&]() -> HRESULT {
        keepFoundDiagrams(slide);
        // Collected inside the step, after keepFoundDiagrams, so that a diagram found among plain
        // shapes is looked up in its marked state.
        const std::vector<DrawingShapes> items = StripeDiagram(&slide, diagramKey).collectStripeItems();
        if (items.empty())
            return E_FAIL;
        const DrawingShapes shapes = joined(items);
        HRESULT done = releaseShapes(slide, shapes);
        if (failed(done))
            return done;
        if (route == Route::Parts) {
            // The id chooses the variant of the highlight and the slide's tag its colour, so a
            // colour chosen earlier carries over to a newly applied animation.
            const StripeHighlight highlight(slide, diagramKey, StripeHighlight::stripeAnimationVariant(id),
                                            slide.tags().value(stripeColorTag));
            done = applyStripeItemAnimation(&slide, templateSlide, animationClass, items, highlight);
        } else {
            DrawingShapes targets;
            // Only WholeItems groups. Otherwise the targets stay empty and all shapes are taken
            // singly: three items of two shapes each then give six targets.
            done = wanted == StripeKind::WholeItems ? groupItems(items, &targets) : S_OK;
            if (targets.empty())
                targets = shapes;
            if (succeeded(done))
                done = applyDiagramAnimationClass(&slide, templateSlide, animationClass, targets);
        }
        return failed(done) ? done : setStripeAnimationId(shapes, id);
    });
    if (failed(code))
        return code;
    // The selection is made only once the step has succeeded.
    if (getCurrentSlide() == &slide) // else the user has gone on
        selectInView(diagramKey);
    showResult(slide, animationClass);
    return code;
}

// Runs after a successful step. An animation that can be watched here refreshes the active view;
// one that shows only in a slide show leads to a note instead.
void KStripeEnumerationDataService::showResult(_Slide& slide, AnimationClass animationClass)
{
    refreshCurrentSlide();
    if (getCurrentSlide() != &slide)
        return;
    if (!showsOnlyInShow(animationClass)) {
        refreshActiveView();
        return;
    }
    // The box opens after the step, over the document that it is about.
    const auto work = std::make_shared<OpenWork>(QStringLiteral("note on an animation"));
    // The slide may be deleted or another document activated before the event loop gets here, so
    // the reference is resolved again and no raw pointer is kept. Capturing work keeps it alive
    // until the box is closed, and with this as context the call lapses if the service is
    // destroyed.
    QTimer::singleShot(0, this, [slide = SlideReference(&slide), work] {
        if (slide.slide() && getActivePresentation() == &slide.slide()->presentation())
            kxApp->messageBox(tr("You need to play slides to see the effect"));
    });
}

QString KStripeEnumerationDataService::currentStripeColor() const
{
    _Slide* slide = getCurrentSlide();
    const QString color = slide ? slide->tags().value(stripeColorTag) : QString();
    // A tag that stripeColor can't read counts as no colour.
    return stripeColor(color) ? color : QString();
}

// Looks where setStripeAnimationId writes, on the top-level shapes, and returns the first id whose
// shape still has effects in the timeline. The tag alone proves nothing.
QString KStripeEnumerationDataService::stripeAnimationId(const QString& diagramKey) const
{
    _Slide* slide = getCurrentSlide();
    for (drawing::AbstractShape* whole : toTopLevelShapes(StripeDiagram(slide, diagramKey).shapes())) {
        Shape* shape = getApiShape(whole);
        const QString id = shape->tags().value(TagKey::slideAnimationId);
        if (!id.isEmpty() && slide->timeline().animates(shape->id())) // it may have been taken off elsewhere
            return id;
    }
    return {};
}

// The variant comes from stripeAnimationId, which looks at the current slide; slide must therefore
// be the current one, as it is for both callers. With the variant AsTemplate there is nothing to
// recolour, and that counts as success.
HRESULT KStripeEnumerationDataService::recolorHighlight(_Slide& slide, const QString& diagramKey, const QString& color)
{
    const StripeHighlight::Variant variant = StripeHighlight::stripeAnimationVariant(stripeAnimationId(diagramKey));
    if (variant == StripeHighlight::AsTemplate)
        return S_OK;
    return recolorStripeEffects(&slide, StripeDiagram(&slide, diagramKey).collectStripeItems(),
                                StripeHighlight(slide, diagramKey, variant, color));
}

HRESULT KStripeEnumerationDataService::adjustStripeColor(const QString& diagramKey, const QString& color)
{
    _Slide* slide = getCurrentSlide();
    if (!slide || !stripeColor(color))
        return E_FAIL;
    // An unchanged colour makes no step. The texts are compared as they are, so "FF0000" and
    // "ff0000" count as different.
    if (slide->tags().value(stripeColorTag) == color)
        return S_OK;
    const KSceneEventBlocker ownSteps(KSceneEvent::BlockCommit);
    const QString step = ovrt::kCachedTr("zenpando_translate", "change diagram color", "ZenPando_ChangeDiagramColor");
    // The tag is written only after the effects have taken the colour, so that it doesn't name one
    // they failed to get.
    const HRESULT code = inStep(slide->presentation(), step, [&] {
        const HRESULT done = recolorHighlight(*slide, diagramKey, color);
        return failed(done) ? done : slide->tags().add(stripeColorTag, color);
    });
    if (succeeded(code)) {
        refreshCurrentSlide();
        refreshActiveView();
    }
    return code;
}

namespace
{

// Shapes that an animation has added. Their subtype may say more before that letter.
bool isDecorationSubtype(Shape& shape)
{
    return shape.tags().value(TagKey::unitSubType).endsWith(QLatin1Char('f'), Qt::CaseInsensitive);
}

// Collects the targets as it removes the effects, since an effect can't be asked for its shape
// afterwards. Calls to media stay, and their shapes are not collected through them.
HRESULT clearSequenceEffects(AnimationSequence sequence, std::vector<Shape*>& targets)
{
    for (AnimationEffect* effect : sequence.effects()) {
        if (effect->isMediaCall()) // starts or stops a film
            continue;
        if (Shape* target = effect->target(); target && std::ranges::find(targets, target) == targets.end())
            targets.push_back(target);
        if (const HRESULT code = sequence.remove(*effect); failed(code))
            return code;
    }
    return S_OK;
}

// Each shape must be in the list once: a decoration is deleted here, and a second entry would
// point to a shape that is gone. Other shapes stay and lose only the tags that tie them to
// decorations.
HRESULT clearTargets(const std::vector<Shape*>& targets)
{
    for (Shape* target : targets) {
        HRESULT code = S_OK;
        if (isDecorationSubtype(*target)) {
            code = target->remove();
        } else {
            code = target->tags().remove(TagKey::decorationTargets);
            if (succeeded(code))
                code = target->tags().remove(TagKey::decorateShapeId);
        }
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

// Clears the effects of the whole slide; the key only decides which shapes lose their animation
// id.
HRESULT KStripeEnumerationDataService::clearSmartAnimation(const QString& diagramKey)
{
    _Slide* slide = getCurrentSlide();
    if (!slide)
        return E_FAIL;
    const KSceneEventBlocker ownSteps(KSceneEvent::BlockCommit);
    const QString step =
        ovrt::kCachedTr("zenpando_translate", "remove smart animation", "ZenPando_RemoveSmartAnimation");
    const HRESULT code = inStep(slide->presentation(), step, [&] {
        // Filled across all sequences before a shape is deleted, because one shape may be the
        // target in several of them.
        std::vector<Shape*> targets;
        HRESULT done = S_OK;
        for (const AnimationSequence& sequence : allSequences(slide))
            if (succeeded(done))
                done = clearSequenceEffects(sequence, targets);
        if (succeeded(done))
            done = clearTargets(targets);
        removeSlideAnimationTags(slide);
        // Collected after the decorations were deleted, so the list holds none of them. Where the
        // key finds no shapes, all groups and leaves of the slide are cleared of ids.
        DrawingShapes marked = StripeDiagram(slide, diagramKey).shapes();
        if (marked.empty())
            marked = collectSlideShapes(slide->shapes(), Collect::GroupsAndLeaves);
        // The ids sit on top-level shapes, but setStripeAnimationId removes them only from shapes
        // it is given, so the outer groups have to be added.
        for (drawing::AbstractShape* whole : toTopLevelShapes(marked))
            addOnce(marked, whole);
        return failed(done) ? done : setStripeAnimationId(marked, {});
    });
    refreshCurrentSlide();
    return code;
}
