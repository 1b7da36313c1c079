/*
 * Swaps the content of a slide for the first slide of a file, in one undo step. Pending typing is
 * settled first, then the checks run, and only then is the user's document changed: the file's
 * slide is copied in, its content is taken over and the copy is removed. An exit before setSuccess
 * leaves the step unsuccessful, on which the promise of an unchanged document rests.
 */
#include "zenpando/beautify/pageapi/slide_replacement.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/slides.h"
#include "host/document/transactiontool.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "host/shell/useredit.h"
#include "zenpando/beautify/apply/slide_insertion.h"
#include "zenpando/beautify/pageapi/upload/kxsmartbeautifyadapter.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/recognition/recognition_store.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Null when the presentation has no such view, so callers must test it.
KxView* slideViewOf(_Presentation& presentation)
{
    return qobject_cast<KxView*>(findFrameWidgetById(IKView::SlideFrame, &presentation));
}

HRESULT takePlaceOf(_Slide& slide, _Presentation& file, const SlideReplacement& replacement)
{
    NewSlidesChoice choice;
    choice.category = replacement.category;
    choice.rebuilds = replacement.useSourceFormat;
    SlideRange inserted;
    HRESULT code = copySlidesIn(slide.presentation(), slide.index(), file, choice, inserted);
    // Each step runs only if the one before succeeded, and the first failure is what the caller
    // gets.
    if (succeeded(code))
        code = slide.replaceWith(*inserted.item(1));
    if (succeeded(code))
        code = inserted.remove();
    return failed(code) ? code : slide.select();
}

} // namespace

void settlePendingEdits(_Slide& slide)
{
    if (KxView* view = slideViewOf(slide.presentation()))
        view->finishInput();
    if (TransactionTool& tool = slide.presentation().transactionTool(); tool.isPreviewing())
        tool.readyForUser();
}

HRESULT replaceSlideFromFile(_Slide& slide, const SlideReplacement& replacement, KxSmartBeautifyAdapter& uploads)
{
    _Presentation& presentation = slide.presentation();
    const OpenFreePresentationFileHelper file(replacement.filePath);
    _Slide* fileSlide = file.GetPresentation() ? file.GetPresentation()->slides().item(1) : nullptr;
    if (!fileSlide)
        return E_INVALIDARG;
    if (slide.isFree())
        return E_FAIL;
    // Must precede fitsUpload: text still being typed would otherwise be missing from the
    // comparison, and an outdated design could pass.
    settlePendingEdits(slide);
    if (!isFreeForEdits(presentation))
        return E_FAIL;
    if (!uploads.fitsUpload(slide, *fileSlide))
        return E_ABORT;
    if (KxView* view = slideViewOf(presentation))
        view->endInPlaceEditing();
    // Before the copy: only with its own pictures is the file's design known as the user's.
    uploads.restoreBlipsInDocument(*fileSlide);

    // Opened only now, since restoring the pictures changes the file's slide and not the user's
    // document.
    KUndoTransactionGuard step(presentation.transactionTool(), replacement.stepName,
                               replacement.joinsPreviousStep ? KUndoTransactionGuard::JoinPrevious
                                                             : KUndoTransactionGuard::OwnStep);
    if (const HRESULT code = takePlaceOf(slide, *file.GetPresentation(), replacement); failed(code))
        return code;
    // The slide stays the same object, so the store would still seem to match although its shapes
    // are gone.
    if (currentRecognition().slide() == &slide)
        swapRecognitionStore(nullptr);
    step.setSuccess();
    if (const HRESULT code = step.finish(); failed(code))
        return code;
    // Without this the next design for the same upload would be refused, as the slide no longer
    // looks as it was sent.
    uploads.acceptOwnChange(slide);
    return S_OK;
}
