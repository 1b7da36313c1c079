/*
 * Runs a change of scheme on a working copy, either as a preview of the active slide or as an
 * apply to a list of slides. startPreview and startApply both go through startRun, which schedules
 * the tasks; onSlideFinished reports each slide, and after the last one an apply is written back
 * into the document. m_work is filled for both, m_isBusy for an apply but not for a preview, and
 * by these the methods tell which one they are ending.
 */
#include "zenpando/theme/colorsfonts/schemecontroller.h"

#include "host/document/slide_numbers.h"
#include "host/runtime/language.h"
#include "host/shell/widgets/klitecontentdlg.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"
#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

#include <QBuffer>

#include <numeric>

using namespace BEAUTIFYDOCUMENT;

SchemeController::SchemeController(QObject* parent)
    : KxFullBeautifyController(parent)
{
    connect(this, &KxFullBeautifyController::interrupted, this, &SchemeController::onInterrupted);
}

SchemeController::~SchemeController() = default;

void SchemeController::init()
{
    refreshDocumentKey();
    attachActivePresentation();
    createDirtyDocuments();
}

void SchemeController::resetIfIdle()
{
    // During an apply this does nothing, so cancelApply and endApply have to clear m_isBusy before
    // they call it.
    if (m_isBusy)
        return;
    m_work.reset();
    resetState();
}

void SchemeController::cancelApply()
{
    // Testing clears the flag as well, so a second cancel finds nothing to do and applyCancelled
    // isn't repeated.
    if (!std::exchange(m_isBusy, false))
        return;
    resetIfIdle();
    emit applyCancelled();
}

void SchemeController::onInterrupted()
{
    // An apply ends through cancelApply, a preview with a null image. With neither under way an
    // interruption passes in silence.
    if (m_isBusy)
        return cancelApply();
    if (!m_work)
        return;
    m_work.reset();
    emit previewFinished({});
}

HRESULT SchemeController::startPreview(const QVariantMap& parameters, bool recognizes)
{
    const _Slide* slide = getActiveViewSlide();
    // The user may have turned to another presentation since init, so the active slide must belong
    // to the one attached there.
    if (m_isBusy || !slide || &slide->presentation() != presentation() || m_pictureSize.isEmpty())
        return E_FAIL;
    m_work.emplace("preview of a scheme");
    // Slides count from 1, the run's indexes from 0: the third slide is index 2.
    const HRESULT code = startRun(parameters, {slide->index() - 1}, recognizes);
    if (failed(code))
        m_work.reset();
    return code;
}

void SchemeController::setBusy(const QString& work)
{
    m_isBusy = true;
    m_work.emplace(work);
}

HRESULT SchemeController::startApply(const QVariantMap& parameters, const std::vector<int>& slides, bool recognizes)
{
    setBusy("applying a scheme");
    m_changedSlides = 0;
    // Kept for endApply, which selects these slides again after a success.
    m_selectedSlides = getSelectedSlideIndexes();
    const HRESULT code = startRun(parameters, slides, recognizes);
    // A start that fails sends no applyFailed; the caller learns of it from the code.
    if (failed(code)) {
        m_isBusy = false;
        resetIfIdle();
    }
    return code;
}

HRESULT SchemeController::startRun(const QVariantMap& parameters, const std::vector<int>& slides, bool recognizes)
{
    const int kind = KxFullTextBeautifyCommand::typeFromName(parameters.value("method").toString());
    if (!presentation() || slides.empty() || kind == KxFullTextBeautifyCommand::None)
        return E_FAIL;
    // Gives the run a number of its own, by which onSlideFinished and the queued write-back notice
    // that theirs is over.
    ++m_run;
    clearRunFlags();
    clearTaskList();
    setUndoText(KxFullTextBeautifyCommand::undoTextOfType(kind));
    setSlideIndexes({}, slides);
    if (kind == KxFullTextBeautifyCommand::ChangeColor)
        colors().computeMasterColors(*presentation());
    createSlideInstances(slides);
    distributePlanParameters(kind, parameters, slides, false);
    // A failure returns before any task is pushed.
    if (const HRESULT code = recognizes ? startMultiRecognize(slides) : skipRecognition(slides); failed(code))
        return code;
    pushSlideInstanceTasks(slides);
    scheduleTasks();
    return S_OK;
}

std::vector<int> SchemeController::allSlides() const
{
    std::vector<int> slides(getSlideCount(presentation()));
    std::iota(slides.begin(), slides.end(), 0);
    return slides;
}

QImage SchemeController::pictureOf(int slideIndex) const
{
    QBuffer png;
    png.open(QIODevice::ReadWrite);
    _Slide* slide = workingCopy() ? workingCopy()->existingDirtySlide(slideIndex) : nullptr;
    // A slide shown as 7 that stands second in the working copy needs 7 + 1 - 2 = 6 as first
    // number, and so shows 7 again.
    if (const _Slide* own = slide ? workingCopy()->sourceSlide(slideIndex) : nullptr)
        setFirstNumber(slide->presentation(), shownNumber(*own) + 1 - slide->index()); // it stands among fewer slides
    return slide && !failed(exportSlideImage(slide, m_pictureSize, png)) ? QImage::fromData(png.data()) : QImage();
}

// Whoever listens may end the run, or delete this.
void SchemeController::onSlideFinished(int slideIndex, int status)
{
    if (isInterrupted() || !slideInstance(slideIndex))
        return;
    const QPointer<SchemeController> self = this;
    const int run = m_run;
    const bool isChanged = status == KxFullTextSlideInstance::Applied;
    if (m_isBusy) {
        m_changedSlides += isChanged;
        emit slidesProcessed(countFinishedSlides(needBeautify()), int(needBeautify().size()));
    } else {
        emit previewFinished(isChanged ? pictureOf(slideIndex) : QImage());
    }
    // self comes first, as the other tests read members. If a listener has started a new run, its
    // slide instances mustn't be released from here.
    if (!self || run != m_run || isInterrupted())
        return;
    releaseSlideInstance(slideIndex);
    if (allSlidesFinished(needBeautify()))
        onSlideBeautifyAllFinished();
    else
        scheduleTasks();
}

void SchemeController::onSlideBeautifyAllFinished()
{
    if (!m_isBusy)
        return m_work.reset();
    emit writingBack();
    // Runs from the event loop, after the callers have returned. By then the apply may be
    // cancelled or replaced, hence both tests; if this is deleted first, Qt drops the call.
    QMetaObject::invokeMethod(
        this,
        [this, run = m_run] {
            if (m_isBusy && run == m_run)
                writeBack();
        },
        Qt::QueuedConnection);
}

HRESULT SchemeController::copyBack()
{
    // An apply that changed no slide counts as failed, and opens no undo step.
    if (!presentation() || !workingCopy() || m_changedSlides == 0)
        return E_FAIL;
    beginApplyStep(undoText());
    HRESULT code = workingCopy()->applyAllSlides();
    if (!failed(code))
        code = changeDesigns();
    if (!failed(code))
        return commitApplyStep();
    // The step opened above is ended here when the slides or the designs fail; otherwise
    // commitApplyStep ends it.
    endPendingStep();
    return code;
}

void SchemeController::writeBack()
{
    const QPointer<SchemeController> self = this;
    emit beginApplyTemplate();
    // A listener may have cancelled the apply or deleted this during the signal.
    if (self && m_isBusy)
        endApply(!failed(copyBack()));
}

void SchemeController::endApply(bool isDone)
{
    // Asked before the reset, after which presentation() may answer differently.
    const bool isInFront = presentation() && presentation() == getActivePresentation();
    m_isBusy = false;
    resetIfIdle();
    if (isDone && isInFront)
        selectSlidesByIndexes(m_selectedSlides);
    // The signals come last, with the controller idle again, so a listener may start the next run
    // or delete this.
    if (isDone)
        emit applySucceeded();
    else
        emit applyFailed();
}

bool asksForRetry(QWidget* parent)
{
    // While isPandoPlaying() holds, no box appears and the answer is no.
    if (isPandoPlaying())
        return false;
    KLiteContentDlg box(parent);
    box.setTitle(ovrt::kCachedTr("SchemeController", "Apply Failure"));
    box.setContent(ovrt::kCachedTr("SchemeController", "Apply failure, please retry."));
    box.setButtonTexts(ovrt::kCachedTr("SchemeController", "Retry"), ovrt::kCachedTr("SchemeController", "Cancel"));
    return box.exec() == KLiteContentDlg::FirstButton;
}
