// From the page's parameters to the changed slides, and back into the user's presentation.
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"

#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"
#include "zenpando/beautify/apply/deck/krepeatedshapegroups.h"
#include "zenpando/fulltext/engine/fullbeautifyrequests.h"
#include "zenpando/fulltext/engine/ifullbeautifypage.h"
#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"
#include "zenpando/fulltext/engine/kxonlinetemplatedownloadservice.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/web/utils/telemetry.h"

#include <QBuffer>
#include <QPointer>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// How much of the whole each phase is.
constexpr double downloadWeight = 0.2;
constexpr double slidesWeight = 0.4;
constexpr double writingWeight = 0.2;
constexpr int done = 100;

// Multiplies before dividing, so 5 of 8 gives 500 / 8 = 62 and not 0. 4 of 4 is held at 99: the
// caller sends done itself once the phase has really ended. A whole of zero or less counts as
// finished and gives 100.
int percentOf(qint64 part, qint64 whole) // a phase that goes on never says that it is done
{
    return whole <= 0 ? done : int(std::min<qint64>(part * 100 / whole, done - 1));
}

} // namespace

// S_OK only says that the pass has started or that its end is queued. Results come later through
// onSlideFinished and onSlideAllfinished. There are three ways on from the setup: no slides to
// change, a first look for repeated shapes, or recognition of the wanted slides straight away.
HRESULT KxFullBeautifyController::apply(const QVariantMap& parameters)
{
    const QString method = parameters.value(QStringLiteral("method")).toString();
    const int kind = KxFullTextBeautifyCommand::typeFromName(method);
    // Tested before the task list is cleared, so a refused call leaves the tasks of an earlier
    // pass running.
    if (kind == KxFullTextBeautifyCommand::None || !setPageSizeParams(parameters) || !presentation() || !m_workingCopy)
        return E_FAIL;
    if (m_templateService)
        m_templateService->cancelBulkRequest();
    // Tasks of the earlier pass must go before the slide lists and instances that they work with
    // are replaced.
    clearTaskList();
    m_method = method;
    m_undoText = KxFullTextBeautifyCommand::undoTextOfType(kind);
    // Comes before the setup below, which reads m_needBeautify.
    setSlideIndexes(readSortedIntList(parameters, QStringLiteral("beautifyDoneIndexs")),
                    readSortedIntList(parameters, QStringLiteral("needBeautifyIndexs")));

    ensureMatcher(parameters);
    createSlideInstances(m_needBeautify);
    prepareMatchers(m_needBeautify);
    // restoreSlide passes an empty list when it resets everything, so a pass without slides must
    // not make the same call.
    if (!m_needBeautify.empty())
        m_requests->forgetSlides(m_needBeautify);
    const bool viewMore = parameters.value(QStringLiteral("view_more")).toBool();
    distributePlanParameters(kind, parameters, m_needBeautify, viewMore);
    if (kind == KxFullTextBeautifyCommand::ChangeSkin || kind == KxFullTextBeautifyCommand::ChangeColor)
        m_colors.computeMasterColors(*m_presentation);
    // With view_more the copies stay known, so applyCopyDesign can find the design copied earlier
    // instead of duplicating it again.
    if (!viewMore)
        forgetDesignCopies();

    if (m_needBeautify.empty()) {
        // Queued, so the page hears of the end after apply has returned. The method is captured by
        // value, as m_method may belong to another pass by then.
        QMetaObject::invokeMethod(this, [this, method] { onSlideAllfinished(method); }, Qt::QueuedConnection);
        return S_OK;
    }
    // The wanted slides wait here. extractRepeatedShapes calls recognizeAndRun for them once the
    // sample is known.
    if (std::vector<int> sample; needsRepeatShapePass(&sample)) {
        startRepeatShapePass(sample);
        return S_OK;
    }
    return recognizeAndRun(m_needBeautify);
}

// Without viewMore the parameters go into the common plan and into the plan of each listed slide
// that has an instance. With viewMore those instances take over m_plan as it stands, and kind and
// parameters are not read.
void KxFullBeautifyController::distributePlanParameters(int kind, const QVariantMap& parameters,
                                                        const std::vector<int>& slides, bool viewMore)
{
    if (!viewMore)
        m_plan.setPlanParameters(kind, parameters);
    for (const int slide : slides)
        if (KxFullTextSlideInstance* instance = slideInstance(slide)) {
            if (viewMore)
                instance->plan() = m_plan;
            else
                instance->plan().setPlanParameters(kind, parameters);
        }
}

// --- slides that are done ---

void KxFullBeautifyController::onSlideFinished(int slideIndex, int status)
{
    if (m_isInterrupted || m_instances.empty())
        return;
    // In apply mode the page gets a percentage: 2 finished slides of 5 give 40. Otherwise it gets
    // the picture of the slide itself.
    if (m_isApplyMode)
        updateProgress(slidesWeight, percentOf(countFinishedSlides(m_needBeautify), qint64(m_needBeautify.size())));
    else
        reportSlideResult(slideIndex, status);
    // Released after reportSlideResult, which still reads the page type from the instance.
    releaseSlideInstance(slideIndex);
    scheduleTasks();
    if (!allSlidesFinished(m_needBeautify))
        return;
    // A template download ends in writing even outside apply mode, because the downloaded slides
    // have to go into the presentation. A plain preview just tells the page that it is over.
    if (m_isApplyMode || m_isTemplateDownloading)
        onSlideBeautifyAllFinished();
    else
        onSlideAllfinished(m_method);
}

void KxFullBeautifyController::reportSlideResult(int slideIndex, int status)
{
    const IFullBeautifyPage* page = this->page();
    if (!page || m_pageSize.isEmpty())
        return;
    QBuffer png;
    png.open(QIODevice::WriteOnly);
    // The picture decides about success: for a failed slide, a missing copy or an export that
    // writes nothing, png stays empty. The message then carries Failed, whatever status came in,
    // and has no "img".
    if (status != KxFullTextSlideInstance::Failed)
        exportSlideImage(m_workingCopy->existingDirtySlide(slideIndex), m_pageSize, png);
    const KxFullTextSlideInstance* instance = slideInstance(slideIndex);
    QJsonObject message{{"slideIndex", slideIndex},
                        {"status", png.data().isEmpty() ? int(KxFullTextSlideInstance::Failed) : status},
                        {"slideType", instance ? instance->pageType() : QString()}};
    if (!png.data().isEmpty())
        message.insert("img", QString::fromLatin1(png.data().toBase64()));
    pushPageMessage(message, page->callbackName(), true); // before any further work
}

HRESULT KxFullBeautifyController::exportSlideImage(_Slide* slide, const QSize& size, QIODevice& png)
{
    return slide ? drawing::exportSlide(*slide, png, "png", size) : E_FAIL;
}

// Ends a preview for the page and changes nothing in the presentation. An empty method is left out
// of the message.
void KxFullBeautifyController::onSlideAllfinished(const QString& method)
{
    const IFullBeautifyPage* page = this->page();
    if (!presentation() || !page)
        return;
    QJsonObject message{{"isFinished", true}};
    if (!method.isEmpty())
        message.insert("method", method);
    pushPageMessage(message, page->callbackName()); // behind the slides' pictures
}

// --- writing back ---

HRESULT KxFullBeautifyController::startOnWorkingCopy()
{
    // Slides made during the preview are reused, and just those in m_needBeautify are made now.
    // Without a finished slide to keep, the call is refused.
    if (!m_workingCopy || m_beautifyDone.empty())
        return E_FAIL;
    clearTaskList(); // a preview may still run
    if (const HRESULT code = m_workingCopy->keepDirtySlides(m_beautifyDone); failed(code))
        return code;
    if (m_needBeautify.empty()) {
        onSlideBeautifyAllFinished();
        return S_OK;
    }
    createSlideInstances(m_needBeautify);
    prepareMatchers(m_needBeautify);
    // The last argument makes each instance take m_plan, so the None and the empty map are never
    // read.
    distributePlanParameters(KxFullTextBeautifyCommand::None, {}, m_needBeautify, true);
    return recognizeAndRun(m_needBeautify);
}

void KxFullBeautifyController::onSlideBeautifyAllFinished()
{
    updateProgress(slidesWeight, done);
    if (!m_isTemplateDownloading || !m_isApplyMode)
        updateProgress(slidesWeight, done);
    // From here until endApplyStep, stopIfNotApplying refuses. Set before the page is told, so a
    // stop that it sends in answer is refused too.
    m_isApplying = true;
    if (IFullBeautifyPage* page = this->page())
        page->notifyBeginApplyTemplate();
    // Opens the step that endApplyStep commits or drops. Both the working copy's slides and the
    // downloaded ones are written inside it.
    beginApplyStep(m_undoText);
    HRESULT code = S_OK;
    // Outside apply mode there is nothing to write from the working copy, and code stays S_OK so
    // that the downloaded slides can follow.
    if (m_isApplyMode)
        code = m_workingCopy && presentation() ? m_workingCopy->applyAllSlides() : E_FAIL;
    updateProgress(writingWeight, done);
    // The step stays open here. The service's applyTemplteFinish signal leads to
    // onEndApplyTemplate, which closes it.
    if (succeeded(code) && m_isTemplateDownloading)
        return m_templateService->requestApply();
    // A run that applied no slide ends as not ok, so nothing is committed.
    onEndApplyTemplate(succeeded(code) && !m_workingCopy->appliedSlideIndexes().empty());
}

void KxFullBeautifyController::onEndApplyTemplate(bool ok)
{
    if (m_isTemplateDownloading)
        updateProgress(writingWeight, done);
    // The page gets the result after the commit, so a commit that fails is reported as a failure.
    ok = endApplyStep(ok);
    if (IFullBeautifyPage* page = this->page())
        page->notifyApplyTemplateFinished(ok);
}

bool KxFullBeautifyController::endApplyStep(bool ok)
{
    // With ok false the commit is not tried at all, while the pending step is ended either way.
    ok = ok && succeeded(commitApplyStep());
    endPendingStep(); // a failure leaves nothing behind
    m_isApplying = false;
    return ok;
}

// --- online slides that come in with them ---

HRESULT KxFullBeautifyController::downloadTemplates(const QStringList& ids, const QVariantMap& lists)
{
    if (ids.isEmpty() || !presentation())
        return E_FAIL;
    // Made at the first download and kept. The connections stand inside this block so that a later
    // download does not connect the slots a second time.
    if (!m_templateService) {
        using Service = KxOnlineTemplateDownloadService;
        m_templateService = std::make_unique<Service>(m_presentation);
        Service* service = m_templateService.get();
        connect(service, &Service::updateTemplateDownloadProgress, this,
                &KxFullBeautifyController::onUpdateTemplateDownloadProgress);
        connect(service, &Service::downloadTemplateFailed, this, &KxFullBeautifyController::onDownloadTemplateFailed);
        connect(service, &Service::downloadTemplateSuccessed, this,
                &KxFullBeautifyController::onDownloadTemplateSuccessed);
        connect(service, &Service::applyTemplteFinish, this, &KxFullBeautifyController::onEndApplyTemplate);
        connect(service, &Service::updateInsertSlidesProgress, this,
                &KxFullBeautifyController::onUpdateInsertSlidesProgress);
    }
    // Set before the request, so slots called during it already find it. onSlideFinished and
    // onSlideBeautifyAllFinished choose their way by it.
    m_isTemplateDownloading = true;
    return m_templateService->downloadTemplates(ids, lists);
}

void KxFullBeautifyController::onUpdateTemplateDownloadProgress(qlonglong received, qlonglong total)
{
    updateProgress(downloadWeight, percentOf(received, total));
}

void KxFullBeautifyController::onDownloadTemplateSuccessed()
{
    if (m_isInterrupted)
        return;
    updateProgress(downloadWeight, done);
    // In apply mode the wanted slides are still to be made. If that cannot start, no slide would
    // ever report back, so the end is sent from here.
    if (!m_isApplyMode)
        onSlideBeautifyAllFinished();
    else if (failed(startOnWorkingCopy()))
        onEndApplyTemplate(false);
}

void KxFullBeautifyController::onDownloadTemplateFailed()
{
    if (IFullBeautifyPage* page = this->page())
        page->notifyDownloadTemplateFailed();
}

void KxFullBeautifyController::onUpdateInsertSlidesProgress(int inserted, int total)
{
    updateProgress(writingWeight, percentOf(inserted, total));
}

// --- designs ---

HRESULT KxFullBeautifyController::applyCopyDesign(_Slide& slide)
{
    // Moves the slide to a copy of its design, shared by slides of the same design. Suppose master
    // 7 was copied to 12: another slide on 7 gets 12, and a slide already on 12 returns S_FALSE.
    Design* design = slide.design();
    if (!design)
        return E_FAIL;
    const auto idOf = [](const Design& one) { return one.master().id(); };
    if (m_designCopies.values().contains(idOf(*design)))
        return S_FALSE;
    // The copy is looked up among the masters that exist now. If it has been deleted meanwhile,
    // the loop finds nothing and a new copy replaces the old entry.
    for (const _Master* master : slide.presentation().designs().masters())
        if (master->id() == m_designCopies.value(idOf(*design), -1))
            return slide.setDesign(*master->design());

    Design* copy = design->duplicate();
    if (!copy)
        return E_FAIL;
    if (const HRESULT code = copy->setPreserved(false); failed(code))
        return code;
    if (m_workingCopy)
        m_workingCopy->noteMasterCopy(idOf(*design), idOf(*copy));
    // Noted before the original is preserved, so if that fails, the next call finds this copy and
    // makes no second one.
    m_designCopies.insert(idOf(*design), idOf(*copy));
    if (const HRESULT code = design->setPreserved(true); failed(code)) // later slides look for it
        return code;
    return slide.setDesign(*copy);
}

void markFullTextBeautified(_Presentation& presentation)
{
    presentation.tags().add(QStringLiteral("FULLTEXTBEAUTIFYED"), QStringLiteral("1"));
}

// --- reports ---

void KxFullBeautifyController::postPageEvents(const QString& event, const QString& total,
                                              const std::vector<int>& slides) const
{
    // First the type as pageTypeOf gives it, then the key in the event.
    static const std::pair<const char*, const char*> pageTypes[] = {{"title", "title"},
                                                                    {"contents", "content"},
                                                                    {"sectionTitle", "section_title"},
                                                                    {"text", "text"},
                                                                    {"endPage", "end_page"}};
    EventArgs args{{QStringLiteral("path_id"), m_documentKey}};
    qint64 sum = 0;
    for (const auto& [type, key] : pageTypes) {
        const qint64 count = std::ranges::count_if(
            slides, [&, type = type](int slide) { return pageTypeOf(slide) == QLatin1String(type); });
        args.insert(QLatin1String(key), QString::number(count));
        sum += count;
    }
    // Slides of other or unknown type are in no count, so the total can be below slides.size(): 1
    // title, 7 text and 2 unknown slides give 8.
    args.insert(total, QString::number(sum));
    postTelemetryEvent(event, args);
}
