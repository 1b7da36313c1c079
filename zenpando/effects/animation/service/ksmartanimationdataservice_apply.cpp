/*
 * Carries the animation of a downloaded template over to the shapes that were noted when it was
 * chosen. The target is found again by its ids, the template's first slide tells the class of
 * animation, and one step then clears the old effects, groups the items of diagrams, applies the
 * new animation and tags the shapes. Views and messages come after the step, and messages wait for
 * a later turn.
 */
#include "zenpando/effects/animation/service/ksmartanimationdataservice.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"
#include "zenpando/effects/animation/engine/diagram_animation.h"
#include "zenpando/effects/animation/items/item_groups.h"
#include "zenpando/effects/animation/service/marking_tags.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "host/base/openwork.h"
#include "host/document/application.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"

#include <QDateTime>
#include <QTimer>

#include <algorithm>
#include <memory>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr float longestCount = 999; // seconds that a person would watch

// All or nothing: if one shape is gone or has been put into a group since, the list comes back
// empty and the caller gives up, instead of animating a part of the selection.
DrawingShapes shapesWithIds(_Slide& slide, const QVector<int>& ids)
{
    DrawingShapes shapes;
    for (const int id : ids) {
        Shape* shape = slide.shapes().findById(id);
        if (!shape || shape->parentGroup())
            return {};
        shapes.push_back(&shape->drawing());
    }
    return shapes;
}

// Selected together with its shape, a decoration isn't meant itself: it goes, as always.
DrawingShapes withoutOwnDecorations(const DrawingShapes& shapes)
{
    const auto isListed = [&](drawing::AbstractShape* shape) {
        return std::ranges::find(shapes, shape) != shapes.end();
    };
    DrawingShapes chosen;
    // With a shape and its decoration selected, only the shape stays in the list. A decoration
    // selected without any of its targets is kept and animated like other shapes.
    for (drawing::AbstractShape* shape : shapes)
        if (!isDecorationShape(shape) || std::ranges::none_of(decorationTargets(shape), isListed))
            chosen.push_back(shape);
    return chosen;
}

void endTyping(const _Presentation& presentation)
{
    KxView* view = kxApp->coreApplication()->activeView();
    // Only when the target is the active presentation; typing in another document goes on
    // undisturbed.
    if (view && getActivePresentation() == &presentation)
        view->endInPlaceEditing();
}

} // namespace

bool KSmartAnimationDataService::applyTemplate()
{
    emit beginApplySmartAnimation();
    const HRESULT code = applySmartAnimationFile(templateInfo().localPath);
    // Done after failures too, before the messages.
    refreshActivePresentation();
    if (failed(code)) { // the popup with the page has closed
        tell(code == noRoomForAnimation ? tr("There is too little room for this animation. Your slide is as it was.")
                                        : tr("The animation can't be applied here. Your slide is as it was."));
        return false;
    }
    emit applySmartAnimationFinish();
    return true;
}

// The user may have gone on meanwhile; the animation goes to what was selected when it was chosen.
HRESULT KSmartAnimationDataService::applySmartAnimationFile(const QString& path)
{
    _Presentation* presentation = m_target.document();
    if (presentation)
        endTyping(*presentation);
    _Slide* slide = presentation ? presentation->findSlideById(m_target.slide) : nullptr;
    const DrawingShapes shapes = slide ? shapesWithIds(*slide, m_target.shapes) : DrawingShapes();
    // The test for empty shapes must stay first: shapes are found only with a presentation, so it
    // also keeps the null pointer from being used in the tests after it.
    if (shapes.empty() || presentation->editFlag() == 0 || !presentation->transactionTool().readyForUser())
        return E_FAIL;

    // The template slide belongs to the presentation that this helper opened, so the helper has to
    // live until the step is over.
    const OpenFreePresentationFileHelper file(path, templateInfo().fileKeyDigest);
    _Slide* templateSlide = getSlideByIndex(file.GetPresentation(), 1);
    const AnimationClass animationClass = animationClassOfStructureCode(slideAnimationType(templateSlide));
    if (!templateSlide || animationClass == noAnimationClass)
        return E_FAIL;

    const QString step = ovrt::kCachedTr("zenpando_translate", "smart animation", "ZenPando_SmartAnimation");
    const HRESULT code =
        inStep(*presentation, step, [&] { return animate(*slide, *templateSlide, animationClass, shapes); });
    if (succeeded(code))
        showResult(*slide, animationClass, int(shapes.size()));
    return code;
}

// Where parts of diagrams are selected, their items are what moves; everything else keeps the animation that it has.
HRESULT KSmartAnimationDataService::animate(_Slide& slide, _Slide& templateSlide, AnimationClass animationClass,
                                            const DrawingShapes& selected)
{
    // Read before anything is removed; the comparison further down shows whether the last
    // decorated title went with the old animation.
    const bool wasDecorated = hasDecoratedTitles(&slide);
    const DrawingShapes shapes = withoutOwnDecorations(selected);
    // Without items the whole selection is animated. With items, only their shapes are: for items
    // of two and three shapes and a loose title, animated holds five shapes, and the title keeps
    // what it has.
    const std::vector<DrawingShapes> items = shapesByItems(shapes);
    DrawingShapes animated = items.empty() ? shapes : DrawingShapes();
    for (const DrawingShapes& item : items)
        animated.insert(animated.end(), item.begin(), item.end());

    // Everything old goes before the new animation comes. Later, the same calls would hit the new
    // effects on these shapes.
    forgetSlideAnimationOf(&slide, animated);
    HRESULT code = removeShapesEffectsFromSlide(&slide, animated);
    if (succeeded(code))
        code = deleteDecorationShapes(&slide, animated, true, true);
    // The slide's own animation went with them. What comes now may be decorated as well.
    if (succeeded(code) && wasDecorated && !hasDecoratedTitles(&slide))
        removeSlideAnimationTags(&slide);
    // The engine gets one shape for each item, so grouping stands between clearing the single
    // shapes and applying. In the example above, targets holds two shapes while animated still
    // holds five.
    DrawingShapes targets = items.empty() ? animated : DrawingShapes();
    if (succeeded(code) && !items.empty())
        code = groupItems(items, &targets);
    if (succeeded(code))
        code = applyDiagramAnimationClass(&slide, &templateSlide, animationClass, targets);
    // The tags go to the single shapes, not to the groups that were animated.
    return failed(code) ? code : tagAnimatedShapes(animated, animationClass);
}

HRESULT KSmartAnimationDataService::tagAnimatedShapes(const DrawingShapes& shapes, AnimationClass animationClass)
{
    const bool isNumber = animationClass == animation_class::CountSeconds || animationClass == animation_class::CountUp;
    for (drawing::AbstractShape* shape : shapes) {
        Shape* api = getApiShape(shape);
        if (!api || api->isFree()) // its text or picture has gone into new shapes
            continue;
        // Animations other than pictures in turn and numbers clear the marks, so that a shape
        // doesn't go on counting as what it was before. S_FALSE, for a shape that was left alone,
        // is no failure, and the loop goes on.
        const HRESULT code =
            animationClass == animation_class::TakeTurns ? markFlashPicture(*api)
            : isNumber ? markDynamicNumber(*api, newDynamicNumberIndex(), animationClass == animation_class::CountUp)
                       : clearAnimationMarks(*api);
        if (failed(code))
            return code;
    }
    return S_OK;
}

// Two numbers never have the same.
QString KSmartAnimationDataService::newDynamicNumberIndex()
{
    // The clock alone could give the same value twice within a millisecond. With 1000 as the last
    // index and the clock still at 1000, the next one is 1001; once the clock shows 5000, it is
    // 5000.
    m_lastIndex = std::max(m_lastIndex + 1, QDateTime::currentMSecsSinceEpoch());
    return QString::number(m_lastIndex) + QStringLiteral("_1_1");
}

void KSmartAnimationDataService::showResult(_Slide& slide, AnimationClass animationClass, int shapeCount)
{
    // These effects wait for clicks, so refreshing the view wouldn't show them; the user is told
    // to play the slides instead.
    if (animationClass == animation_class::AnswerToClicks || animationClass == animation_class::GrowOnClicks)
        return tell(tr("You need to play slides to see the effect"));
    if (getCurrentSlide() == &slide) // else the user has gone on
        refreshActiveView();
    if (animationClass == animation_class::CountSeconds && shapeCount == 1)
        checkDynamicNumberDuration(slide);
}

// The number itself says how long it counts.
void KSmartAnimationDataService::checkDynamicNumberDuration(_Slide& slide)
{
    const AnimationSequence sequence = getOrCreateSlideAnimationRoot(&slide);
    const AnimationEffect* last = sequence.item(sequence.count() - 1);
    // Exactly 999 seconds pass without a message. The animation stays as applied in either case.
    if (last && last->duration() > longestCount)
        tell(tr("The current number has exceeded the maximum animation time of 999s,Please modify it"));
}

void KSmartAnimationDataService::tell(const QString& text)
{
    const auto work = std::make_shared<OpenWork>(QStringLiteral("note on an animation"));
    // The target is copied, because a new request may replace m_target before the message appears.
    // The captured work object lives as long as the callback does. Nothing is shown when another
    // presentation is active by then.
    QTimer::singleShot(0, this, [target = m_target, text, work] {
        if (target.document() && target.document() == getActivePresentation())
            kxApp->messageBox(text);
    });
}
