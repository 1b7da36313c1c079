// The controller's life: which slide it works for, what ends that, and the slide's upload.
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/net/networkmanager.h"
#include "host/shell/ikview.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "zenpando/beautify/pane/controller/kxrunnercontrolleradapter.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/online/matching/kxmasterinforunner.h"
#include "zenpando/online/matching/kxmatchrunner.h"
#include "zenpando/online/matching/kxrecognizerunner.h"
#include "zenpando/online/matching/kxtopicvectorrecognizerunner.h"
#include "zenpando/online/pictures/kximagerecognizerunner.h"

#include <QTimer>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// As a new slide has them: empty ones, and its date, number and footer.
bool hasOnlyIdlePlaceholders(_Slide& slide)
{
    const ShapeRange shapes = slide.shapes().range();
    return std::all_of(shapes.begin(), shapes.end(), [](Shape* shape) {
        // A placeholder without a text body is not empty in this sense, so it counts as content
        // unless its host value is in range.
        const bool isEmpty = getShapeTextBody(getDrawingShape(shape)) && !shapeHasText(shape);
        return shape->isPlaceholder() && (isEmpty || KPandoBeautifyUnit(shape).isHostValueInRange());
    });
}

} // namespace

KxRunnerController::KxRunnerController(QObject* parent, KxRunnerControllerAdapter& owner, KxView& view,
                                       const RecognitionSnapshot* snapshot)
    : QObject(parent)
    , m_owner(owner)
    , m_presentation(view.presentation())
    , m_coreView(view.coreView())
    , m_network(new NetworkManager(this))
{
    // Left at 0, the slide index would make the first checkSlideSwitched see a change and throw
    // away the snapshot loaded next.
    readSlideState();
    loadSnapshot(snapshot);
    adviseTransactionSink();
    connect(ZenPandoManager::instance()->getSmartBeautifyService(), &KxSmartBeautifyService::denyCropChanged, this,
            &KxRunnerController::_onDenyCropChanged);
    connect(&m_logoColors, &KxGetSlidesColors::getColorsFinished, this,
            [this] { deliverLogoColors(m_logoColors.results()); });
}

KxRunnerController::~KxRunnerController()
{
    // Brings back applies that are still undone and unlocks the application. It may advise the
    // sink again, so the sink is taken off only afterwards.
    endOwnEdit();
    unadviseTransactionSink();
}

void KxRunnerController::loadSnapshot(const RecognitionSnapshot* snapshot)
{
    if (!snapshot)
        return;
    restoreCache(snapshot->keys);
    m_feature = snapshot->feature;
    m_pageIndex = snapshot->pageIndex;
    m_extParams = snapshot->extParams;
    m_known.store = snapshot->store;
    m_known.matchParams = snapshot->matchParams;
    // Has to follow the assignment above, which would otherwise drop the key.
    m_known.matchParams.insert("structObjKey", snapshot->keys.structureKey);
    m_known.replaceInfo = snapshot->replaceInfo;
    m_known.slideType = snapshot->slideType;
    // With a state set the recognition is no longer due, so canRecognize says no until a reset.
    // The masters stay due if the snapshot has no state for them.
    m_recognition.end(RunnerResult::Success);
    m_masterInfo.end(snapshot->masterInfoState);
}

KxView* KxRunnerController::view() const
{
    return m_coreView ? &m_coreView->view() : nullptr;
}

IKView* KxRunnerController::coreView() const
{
    return m_coreView;
}

_Presentation* KxRunnerController::currentPresentation()
{
    return m_presentation.isClosed() ? nullptr : &m_presentation;
}

_Slide* KxRunnerController::currentSlide()
{
    return m_coreView ? querySlideInterface(m_coreView->page()) : nullptr;
}

QString KxRunnerController::pathId()
{
    return m_owner.pathId();
}

QString KxRunnerController::runnerName()
{
    return m_owner.entrance();
}

QString KxRunnerController::buildReplaceInfo(int slideId)
{
    // The first id stays until the knowledge is reset or replaced: a call with 256 and then one
    // with 300 both give 256.
    if (!m_known.replaceInfo.contains("oldSlideID"))
        m_known.replaceInfo.insert("oldSlideID", slideId);
    return QString::fromUtf8(QJsonDocument(m_known.replaceInfo).toJson(QJsonDocument::Compact));
}

void KxRunnerController::reportFailure(const char* type, RunnerResult result)
{
    reportUnusualError(QLatin1String(type), int(result), pathId());
}

void KxRunnerController::readSlideState()
{
    const CurrentSlideState state = getCurrentSlideState(m_coreView, false);
    m_slideIndex = state.index;
    // The count is tested first: an empty slide would pass as having only idle placeholders, and
    // the slide is dereferenced only when it has shapes.
    m_hasSlideContent = state.shapeCount > 0 && !hasOnlyIdlePlaceholders(*state.slide);
    m_hasUserText = state.hasContent;
}

bool KxRunnerController::checkSlideSwitched()
{
    const _Slide* slide = currentSlide();
    // No slide counts as index 0, so going from slide 3 to none is a switch as well.
    const bool hasSwitched = (slide ? slide->index() : 0) != m_slideIndex;
    if (hasSwitched)
        resetAll();
    // Follows resetAll, which clears the content flags, and precedes slideSwitched, as the owner
    // may start new requests from there.
    readSlideState();
    if (hasSwitched)
        m_owner.slideSwitched();
    return hasSwitched;
}

// After a switch the answer is null even though a slide is shown, because the caller was asking
// for the previous one. The owner hears slideSwitched in that case and also when there is no
// slide.
_Slide* KxRunnerController::slideToAskFor()
{
    if (checkSlideSwitched())
        return nullptr;
    if (!currentSlide())
        m_owner.slideSwitched();
    return currentSlide();
}

bool KxRunnerController::canRecognize() const
{
    return m_recognition.isDue() && m_hasSlideContent;
}

// All is forgotten before anybody hears of it, since listeners may ask anew.
void KxRunnerController::resetAll()
{
    // Applies return before the counters are cleared, since the redo relies on the number of steps
    // noted for the own edit.
    endOwnEdit();
    const bool wasRecognizing = m_recognition.end({});
    const bool wasAskingMasters = m_masterInfo.end({});
    // Added rather than joined with ||, which would stop at the first running request and leave
    // the later ones connected.
    const int others = m_match.end({}) + m_topic.end({}) + m_imageRecognition.end({}) + m_cutout.end({});
    cancelMatch();
    m_logoColors.stop();
    m_known = {};
    m_extParams = {};
    m_hasSlideContent = m_hasUserText = false;
    m_applySteps = m_maxApplySteps = 0;
    resetUploadAndCache();

    // Forced, so that a caller still waiting for keys gets an answer instead of being forgotten.
    isUploadReady(true);
    // One result stands for all requests that were ended, however many were running.
    if (wasRecognizing || wasAskingMasters || others > 0)
        emit matchResult(RunnerResult::SlideChanged, {});
    if (wasRecognizing)
        emit requestRecFinished(RunnerResult::SlideChanged);
    if (wasAskingMasters)
        emit requestMasterInfoFinished(RunnerResult::SlideChanged);
    m_owner.resetDone();
}

void KxRunnerController::adviseTransactionSink()
{
    m_presentation.transactionTool().advise(this);
}

void KxRunnerController::unadviseTransactionSink()
{
    m_presentation.transactionTool().unadvise(this);
}

// What was undone for an own edit can't be redone on top of somebody else's step.
void KxRunnerController::resetAfterUserEdit()
{
    // Zero rather than none: the own edit still counts as open, so endOwnEdit unlocks the
    // application but skips the redo.
    if (m_ownEditSteps)
        m_ownEditSteps = 0;
    clearObjKeyCache();
    resetAll();
}

// The controller's own applies run with the sink off, so a step that starts here counts as the
// user's.
void KxRunnerController::start()
{
    resetAfterUserEdit();
    m_owner.editStarted();
}

void KxRunnerController::undo(int steps)
{
    clearObjKeyCache();
    // A redo comes with negative steps. With 3 applies, undoing 2 leaves 1 and redoing 2 gives 3
    // again; one more redo makes 4, above the maximum, and so belongs to somebody else.
    m_applySteps -= steps;
    const bool isBeyondApplies = m_applySteps < 0 || m_applySteps > m_maxApplySteps || isInOwnEdit();
    if (isBeyondApplies)
        resetAfterUserEdit();
    m_owner.undoRedo(isBeyondApplies, steps);
}

void KxRunnerController::beginOwnEdit()
{
    if (isInOwnEdit() || m_applySteps < 1)
        return;
    // The undo would otherwise arrive in undo() and be counted as the user's.
    unadviseTransactionSink();
    if (m_presentation.transactionTool().undo(m_applySteps) == S_OK) {
        // Set only if the undo worked; after a failure there is nothing to redo and no lock to
        // release. m_applySteps stays, because the applies are coming back.
        m_ownEditSteps = m_applySteps;
        kxApp->lock(true);
    }
    adviseTransactionSink();
}

void KxRunnerController::endOwnEdit()
{
    if (!isInOwnEdit())
        return;
    // Cleared before the redo, so a nested call finds no own edit and returns.
    const int steps = *std::exchange(m_ownEditSteps, std::nullopt);
    if (steps > 0 && !m_presentation.isClosed()) {
        // A redo shows its slide, and the user may have gone to another.
        Selection& selection = m_presentation.selection();
        const SelectionState shown = selection.state();
        const _Slide* shownSlide = selection.currentSlide();
        unadviseTransactionSink();
        m_presentation.transactionTool().redo(steps);
        adviseTransactionSink();
        // Restored only if the redo moved the view, which leaves the user's selection alone
        // otherwise.
        if (selection.currentSlide() != shownSlide)
            selection.restore(shown);
    }
    kxApp->lock(false);
    QTimer::singleShot(0, this, [] { kxApp->forceIdle(); });
}

void KxRunnerController::requestRecCache(const QString& callback)
{
    setPendingCallback(callback);
    // An upload that finished without a key has failed. It is reset to be tried again, or the old
    // failure would answer the new request.
    if (const UploaderState upload = uploaderState(); upload.status == UploadFinished && upload.slideObjKey.isEmpty())
        resetUploader();
    // With no recognition or match to hope for, the callback is answered at once as failed rather
    // than left waiting.
    const bool isHopeless = m_recognition.hasFailed() || m_match.hasFailed() || !m_hasSlideContent;
    if (!isUploadReady(isHopeless))
        uploadForRecCache();
}

void KxRunnerController::uploadForRecCache()
{
    // slideToAskFor stands last because it may reset everything and call the owner, which should
    // happen only if an upload is really wanted.
    if (!needsUpload() || !m_hasSlideContent || m_recognition.hasFailed() || m_match.hasFailed() ||
        m_owner.isAnimating() || !slideToAskFor())
        return;
    m_owner.stopHttpAccessTimer();
    // Document steps made during the upload must not be heard as user edits, which would reset the
    // very state being uploaded.
    unadviseTransactionSink();
    uploadFile();
    adviseTransactionSink();
    m_owner.startHttpAccessTimer();
}

// The structure key is the recognition's own, so nothing is left with the service a second time.
bool KxRunnerController::isUploadReady(bool force)
{
    const UploaderState upload = uploaderState();
    // Unforced, both the finished upload and the structure key are needed, whichever comes last.
    // Forced, the answer goes out now and counts as failed if either key is empty.
    if (!force && (upload.status != UploadFinished || structureKey().isEmpty()))
        return false;
    if (upload.slideObjKey.isEmpty() || structureKey().isEmpty())
        onUploadRequestFinished(true, pendingCallback(), {}, {});
    else
        onUploadRequestFinished(false, pendingCallback(), structureKey(), upload.slideObjKey);
    return true;
}

void KxRunnerController::onUploadRequestFinished(bool failed, const QString& callback, const QString& structureKey,
                                                 const QString& slideObjKey)
{
    // Cleared before the owner hears, so that a request made from within recCacheResult keeps its
    // new callback.
    setPendingCallback({});
    m_owner.recCacheResult(failed, callback, structureKey, slideObjKey);
}
