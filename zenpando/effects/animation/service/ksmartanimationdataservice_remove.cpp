/*
 * Takes smart animations off the selected shapes or, when none are selected, off the selected
 * slides. The user is asked first, the state is tested again, and one step then removes effects,
 * decorations and tags. For shapes, decorations that are shared with others have to be kept and
 * linked anew, while a slide is cleared as a whole. The refresh, the telemetry event and the toast
 * follow only when the step has succeeded.
 */
#include "zenpando/effects/animation/service/ksmartanimationdataservice.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"
#include "zenpando/effects/animation/service/marking_tags.h"
#include "zenpando/effects/animation/service/selected_shapes.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/animation/ui/kxpandodeleteanimationtoastwidget.h"
#include "zenpando/scene/diagrampages/kbarcontainermanager.h"
#include "zenpando/scene/diagrampages/kxvirtualdiagramhelpbarcontainer.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// These values are sent with the telemetry event, so new numbers would change the meaning of what
// is counted.
enum class Scene : int { Shapes = 1, OneSlide = 2, SeveralSlides = 3, Nothing = 4 };
constexpr int YesNo = 0x34;
constexpr int Yes = 6;

// Keeps the order of first appearance. Decorations may share targets and shapes may share
// decorations, and without this test a decoration could be removed twice.
void addOnce(DrawingShapes& shapes, const DrawingShapes& more)
{
    for (drawing::AbstractShape* shape : more)
        if (std::find(shapes.begin(), shapes.end(), shape) == shapes.end())
            shapes.push_back(shape);
}

// The decoration goes on with the shapes that are left to it. True when there are none.
bool unlinkDecorationShape(drawing::AbstractShape* decoration, const DrawingShapes& released)
{
    // For a decoration on the shapes 4, 7 and 9, releasing 7 writes "4;9" as its new targets and
    // gives false. Releasing all three writes nothing, and the caller deletes it.
    QStringList left;
    for (drawing::AbstractShape* target : decorationTargets(decoration))
        if (std::find(released.begin(), released.end(), target) == released.end())
            left.append(QString::number(getApiShape(target)->id()));
    if (left.isEmpty())
        return true;
    getApiShape(decoration)->tags().add(TagKey::decorationTargets, left.join(QLatin1Char(';')));
    return false;
}

// A marked shape counts as a diagram, whose bar goes with the marks.
HRESULT clearMarks(Shape& shape)
{
    const HRESULT code = clearAnimationMarks(shape);
    // S_FALSE means that the shape had no marks; the bar then belongs to something else and stays.
    KBarContainerManager* bars = code == S_OK ? ZenPandoManager::instance()->getBarContainerManager() : nullptr;
    if (KxVirtualDiagramHelpBarContainer* bar = bars ? bars->container() : nullptr)
        bar->releaseTarget();
    return code;
}

bool hasEffects(_Slide* slide)
{
    const std::vector<AnimationSequence> sequences = allSequences(slide);
    return std::any_of(sequences.begin(), sequences.end(), [](const auto& sequence) { return sequence.count() > 0; });
}

} // namespace

// Masters have no animation, and behind them stands a slide that nobody sees.
bool KSmartAnimationDataService::canRemoveAnimation()
{
    return activePresentationAllowsEditing() && !isViewModeSixOrSeven();
}

HRESULT KSmartAnimationDataService::removeSmartAnimation(QObject* anchor)
{
    _Presentation* presentation = getActivePresentation();
    if (!canRemoveAnimation())
        return E_FAIL;
    // All questions come before the step: whatever arrives meanwhile must not become part of it.
    const bool fromShapes = hasSelectedShapes();
    // The count serves the question and the telemetry. The step reads the selection itself again.
    const int slideCount = getSelectionSlideRange().count();
    QWidget* window = kxApp->findRelativeMainWindowX(anchor);
    const QString question =
        fromShapes ? tr("delete current selected shape's animation?") : tr("delete seleted slide's animation?");
    // With nothing selected no question appears, and the step has no slides to go through. An
    // answer other than yes ends with S_OK, since declining is no failure.
    if ((fromShapes || slideCount > 0) && kxApp->messageBox(question, YesNo, window) != Yes)
        return S_OK;
    // The message box lets other events through, so the presentation may have been closed or
    // changed. The old pointer is compared before it is used again.
    if (presentation != getActivePresentation() || !presentation->transactionTool().readyForUser())
        return E_FAIL;

    const QString step =
        ovrt::kCachedTr("zenpando_translate", "remove smart animation", "ZenPando_RemoveSmartAnimation");
    const HRESULT code = inStep(*presentation, step, [&]() -> HRESULT {
        if (fromShapes) {
            DrawingShapes shapes;
            _Slide* slide = getCurrentSlide();
            const HRESULT found = slide ? selectedDrawingShapes(&shapes) : E_FAIL;
            return failed(found) ? found : removeShapesAnimation(*slide, shapes);
        }
        for (_Slide* slide : getSelectionSlideRange())
            if (const HRESULT removed = removeFromSlide(*slide); failed(removed))
                return removed;
        return S_OK;
    });
    if (failed(code))
        return code;
    refreshCurrentSlide();

    const Scene scene = fromShapes       ? Scene::Shapes
                        : slideCount > 1 ? Scene::SeveralSlides
                        : slideCount > 0 ? Scene::OneSlide
                                         : Scene::Nothing;
    EventArgs event{{QStringLiteral("scene"), QString::number(int(scene))}};
    postTelemetryEvent(QStringLiteral("zq_smartanimation_delete_click"), event);
    if (window)
        (new KxPandoDeleteAnimationToastWidget(tr("had deleted animations"), window))->show();
    return S_OK;
}

HRESULT KSmartAnimationDataService::removeShapesAnimation(_Slide& slide, const DrawingShapes& shapes)
{
    // Has to be known before the links of the targets are removed below.
    const bool wasDecorated = hasDecoratedTitles(&slide);
    // A decoration stands for the shapes that it decorates, and these bring all others that they have.
    DrawingShapes targets;
    // Selecting only a decoration that belongs to two shapes therefore releases both of them.
    for (drawing::AbstractShape* shape : shapes)
        addOnce(targets, isDecorationShape(shape) ? decorationTargets(shape) : DrawingShapes{shape});
    DrawingShapes decorations;
    for (drawing::AbstractShape* shape : shapes)
        if (isDecorationShape(shape))
            decorations.push_back(shape);
    // Decorations that weren't selected come along through their targets; those already in the
    // list aren't added again.
    for (drawing::AbstractShape* target : targets)
        addOnce(decorations, findDecorations(&slide, target));

    forgetSlideAnimationOf(&slide, targets);
    if (const HRESULT code = removeShapesEffectsFromSlide(&slide, targets); failed(code))
        return code;
    // Every target loses its link and its marks, also one that was reached only through a
    // decoration.
    for (drawing::AbstractShape* target : targets) {
        Shape* api = getApiShape(target);
        HRESULT code = api->tags().remove(TagKey::decorateShapeId);
        if (succeeded(code))
            code = clearMarks(*api);
        if (failed(code))
            return code;
    }
    // A decoration that still has targets outside this list lives on with them.
    for (drawing::AbstractShape* decoration : decorations)
        if (unlinkDecorationShape(decoration, targets))
            if (const HRESULT code = getApiShape(decoration)->remove(); failed(code))
                return code;
    // As long as other shapes have effects, the slide keeps its tags, unless the last decorated
    // title has just gone.
    if (!hasEffects(&slide) || (wasDecorated && !hasDecoratedTitles(&slide)))
        removeSlideAnimationTags(&slide);
    return S_OK;
}

HRESULT KSmartAnimationDataService::removeFromSlide(_Slide& slide)
{
    // Each call runs only if the former ones succeeded, so the first failure is what the caller
    // gets.
    HRESULT code = clearSlideTimeline(&slide);
    if (succeeded(code))
        code = removeDynamicNumAnimTags(&slide);
    if (succeeded(code))
        code = deleteSlideDecorationShapes(&slide, true);
    removeSlideAnimationTags(&slide);
    // After a failure the loop runs on without doing anything. An unmarked last shape makes the
    // result S_FALSE, which the caller takes as success.
    for (Shape* shape : slide.shapes().range())
        if (succeeded(code))
            code = clearMarks(*shape);
    return code;
}
