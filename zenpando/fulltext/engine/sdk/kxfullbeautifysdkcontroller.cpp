/*
 * Takes a presentation to the service and writes the result back into it as one undo step. The
 * upload notes the slide ids and the pictures left out, and replacing slides later depends on
 * both. An apply fetches the result file, then the chosen pages, and both ways meet in
 * insertTemplate, which opens the step; onEndApplyTemplate closes it. m_work exists from the
 * accepted request to its end, and late signals that find it gone do nothing. m_step exists only
 * while the document is being written.
 */
#include "zenpando/fulltext/engine/sdk/kxfullbeautifysdkcontroller.h"

#include "host/base/openwork.h"
#include "host/document/presentation.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/language.h"
#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/fulltext/engine/download/kxfulltextdownloadfile.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/kxonlinetemplatedownloadservice.h"
#include "zenpando/fulltext/engine/upload/kxfulltextuploadfile.h"
#include "zenpando/fulltext/survey/kxuserfeedbackcontroller.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/colorsfonts/colors/colordialogs.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/signing.h"
#include "zenpando/web/utils/telemetry.h"

#include <QWidget>

#include <algorithm>

namespace
{

const QString LogTag = QStringLiteral("zenpando full");

// The page has shown the way up to here before it asks for an apply; each stage adds the same share.
constexpr int ProgressAtStart = 40;
// A share is 15 points. With pages to add there are four stages, which lead from 40 to 100.
constexpr double StageWeight = 0.15;
constexpr int ResultDocument = 3; // as the survey's service numbers the documents it is told of
constexpr int UploadedObject = 1;

// Slide indexes, sorted and each once.
std::vector<int> readApplySlideIndexes(const QVariantMap& arguments)
{
    // Negative numbers and values that aren't numbers are dropped: 3, "1", 3, -2, "x" gives 1, 3.
    // The sort has to come first, as unique only removes equal neighbours.
    std::vector<int> indexes;
    for (const QVariant& value : arguments.value("applySlideIndexs").toList()) {
        bool isNumber = false;
        if (const int index = value.toInt(&isNumber); isNumber && index >= 0)
            indexes.push_back(index);
    }
    std::ranges::sort(indexes);
    const auto repeated = std::ranges::unique(indexes);
    indexes.erase(repeated.begin(), repeated.end());
    return indexes;
}

} // namespace

kxFullBeautifySdkController::kxFullBeautifySdkController(QWidget* dialog)
    : QObject(dialog)
    , m_mark(std::make_unique<FullBeautifyMark>())
    , m_dialog(dialog)
{
}

// Defined here, where the types that the header only declares are complete; the unique_ptr members
// need that to delete them.
kxFullBeautifySdkController::~kxFullBeautifySdkController() = default;

void kxFullBeautifySdkController::initialize()
{
    // The id is also the object key under which the upload is stored, so it has to be set before
    // uploadDocument.
    m_beautifyId = BEAUTIFYDOCUMENT::makeTempPptxObjectKey();
    m_presentation = getActivePresentation();
    // Without an active presentation the life stays empty, and so counts as expired.
    m_presentationLife.reset();
    if (m_presentation)
        m_presentationLife = m_presentation->transactionTool().life();
}

_Presentation* kxFullBeautifySdkController::presentation() const
{
    // The life is tested first, because the plain pointer may not be touched once the presentation
    // is gone. Before initialize the life is empty, which gives null too.
    return m_presentationLife.expired() || m_presentation->isClosed() ? nullptr : m_presentation;
}

void kxFullBeautifySdkController::startFeedback()
{
    m_survey = ZenPandoManager::instance()->getUserFeedBackController();
    if (m_survey)
        m_survey->startConfigRequest();
}

// --- The document on its way out ---

HRESULT kxFullBeautifySdkController::uploadDocument()
{
    _Presentation* document = presentation();
    if (!document)
        return E_FAIL;
    // Ids are kept because positions may shift while the service works. The page's indexes refer
    // to the order at this moment.
    m_uploadedSlides.clear();
    for (const _Slide* slide : document->slides().all())
        m_uploadedSlides.push_back(slide->id());
    // Shared with the upload, which fills it, and kept here until replaceSlides puts the pictures
    // back.
    m_mapping = std::make_shared<KSlideMappingData>();
    m_upload = std::make_unique<kxFullTextUploadFile>();
    m_upload->setMappingData(m_mapping);
    m_upload->setObjectKey(m_beautifyId);
    connect(m_upload.get(), &kxFullTextUploadFile::uploadFileFinished, this,
            &kxFullBeautifySdkController::onUploadDocFinished);
    connect(m_upload.get(), &kxFullTextUploadFile::uploadFileProgress, this,
            &kxFullBeautifySdkController::uploadFileProgress);
    return m_upload->uploadPresentation(*document);
}

void kxFullBeautifySdkController::stopUpload()
{
    if (m_upload)
        m_upload->setStopped(true);
}

void kxFullBeautifySdkController::onUploadDocFinished(const QString& key)
{
    // The answer is stored before the signal goes out, so a listener can already read it through
    // uploadResult.
    m_uploadResult = {{"is_ok", !key.isEmpty()}};
    if (!key.isEmpty()) {
        m_uploadResult.insert("slideObjKey", key);
        if (m_survey)
            m_survey->setFileId(key, UploadedObject);
    }
    emit uploadFileFinished(key);
}

// --- The result on its way in ---

HRESULT kxFullBeautifySdkController::downloadDocument(const QVariantMap& arguments)
{
    // An apply is still under way.
    if (m_work)
        return E_FAIL;
    m_downloadedPath.clear();
    m_progressBase = ProgressAtStart;
    m_downloadInfo = arguments.value("dlInfo").toString();
    m_onlineSlideIds = arguments.value("instertSlideIds").toStringList();
    m_slidesToReplace = readApplySlideIndexes(arguments);
    // An address without ticked slides, or ticked slides without an address, doesn't count as a
    // result. Pages alone are enough to go on.
    const bool hasResult = !m_downloadInfo.isEmpty() && !m_slidesToReplace.empty();
    if (!hasResult && m_onlineSlideIds.isEmpty())
        return E_FAIL;

    m_work = std::make_unique<OpenWork>(QStringLiteral("beautifying the document"));
    // With nothing but pages to add, the stage of the result file counts as done at once. A
    // failure from here on comes as a signal, since the call itself returns S_OK.
    if (!hasResult) {
        updateProgress(StageWeight, 100);
        downloadTemplates();
        return S_OK;
    }
    m_download = std::make_unique<kxFullTextDownloadFile>();
    connect(m_download.get(), &kxFullTextDownloadFile::downloadFileFinished, this,
            [this](int, const QString& path) { onDownloadDocFinished(path); });
    connect(m_download.get(), &kxFullTextDownloadFile::onProgress, this,
            &kxFullBeautifySdkController::onDownloadProgress);
    const HRESULT code = m_download->downloadUrl(m_downloadInfo);
    // Otherwise the next request would be refused as a second one.
    if (failed(code))
        m_work.reset();
    return code;
}

void kxFullBeautifySdkController::stopDownload()
{
    // Once the step is open the document is being changed, and only onEndApplyTemplate may close
    // it.
    if (m_step)
        return;
    if (m_download) {
        // This may be called from one of the download's own signals, so it is cut off now and
        // deleted in a later turn.
        m_download->disconnect(this);
        m_download.release()->deleteLater(); // it may be the sender
    }
    if (m_templates)
        m_templates->cancelBulkRequest();
    // A signal of the templates that still arrives finds no work and is ignored.
    m_work.reset();
}

void kxFullBeautifySdkController::onDownloadProgress(qlonglong received, qlonglong total)
{
    constexpr int most = 99;
    // Held at 99, because 100 would close the stage and move the base; the handler of the finished
    // download does that. An unknown total shows 99 as well.
    updateProgress(StageWeight, total != 0 ? int(std::min<qlonglong>(received * 100 / total, most)) : most);
}

void kxFullBeautifySdkController::onDownloadDocFinished(const QString& path)
{
    // An empty path means that the download failed.
    if (path.isEmpty())
        return onDownloadTemplateFailed();
    m_downloadedPath = path;
    updateProgress(StageWeight, 100);
    if (!m_onlineSlideIds.isEmpty())
        return downloadTemplates();
    // No pages to fetch, so their stage counts as done.
    updateProgress(StageWeight, 100);
    insertTemplate();
}

void kxFullBeautifySdkController::downloadTemplates()
{
    // The service is kept for later applies. Connecting again each time would run the handlers
    // more than once.
    if (!m_templates) {
        m_templates = std::make_unique<KxOnlineTemplateDownloadService>(presentation());
        const KxOnlineTemplateDownloadService* service = m_templates.get();
        connect(service, &KxOnlineTemplateDownloadService::updateTemplateDownloadProgress, this,
                &kxFullBeautifySdkController::onDownloadProgress);
        connect(service, &KxOnlineTemplateDownloadService::updateInsertSlidesProgress, this,
                &kxFullBeautifySdkController::onDownloadProgress);
        connect(service, &KxOnlineTemplateDownloadService::downloadTemplateFailed, this,
                &kxFullBeautifySdkController::onDownloadTemplateFailed);
        connect(service, &KxOnlineTemplateDownloadService::downloadTemplateSuccessed, this, [this] {
            updateProgress(StageWeight, 100);
            insertTemplate();
        });
        connect(service, &KxOnlineTemplateDownloadService::applyTemplteFinish, this,
                &kxFullBeautifySdkController::onEndApplyTemplate);
    }
    if (failed(m_templates->downloadTemplates(m_onlineSlideIds)))
        onDownloadTemplateFailed();
}

void kxFullBeautifySdkController::onDownloadTemplateFailed()
{
    // A failure is told once: the first call clears the work, and a further one or one after a
    // stop ends here.
    if (!m_work)
        return;
    KxLoggerLite::writeError(LogTag, QStringLiteral("downloadAndApplyDoc:"));
    m_work.reset();
    emit downloadTemplateFailed();
}

void kxFullBeautifySdkController::insertTemplate()
{
    if (!m_work)
        return;
    KxLoggerLite::writeInfo(LogTag, QStringLiteral("beginInsertTemplate:Begin"));
    emit beginApplyTemplate();
    // Asked for only now, since the user may have closed the document during the download.
    _Presentation* document = presentation();
    if (!document)
        return onEndApplyTemplate(false);
    // Opened before the first change and kept as a member, because the pages may be written after
    // this method has returned.
    m_step = std::make_unique<KUndoTransactionGuard>(
        document->transactionTool(), ovrt::kCachedTr("zenpando_translate", "full beautify", "ZenPando_FullBeautify"));
    // An empty path means that only pages were asked for.
    const HRESULT code = m_downloadedPath.isEmpty() ? S_OK : replaceSlides();
    if (failed(code))
        return onEndApplyTemplate(false);
    updateProgress(StageWeight, 100);
    if (m_onlineSlideIds.isEmpty())
        return onEndApplyTemplate(true);
    // The end comes through applyTemplteFinish, and the step stays open until then.
    m_templates->requestApply();
}

// The pictures that the upload went without come back first: then the designs are equal to the user's, and are his.
HRESULT kxFullBeautifySdkController::replaceSlides()
{
    _Presentation* document = presentation();
    const std::unique_ptr<_Presentation> result = _Presentation::open(m_downloadedPath);
    if (!result || !m_mapping)
        return E_FAIL;
    m_mapping->restoreSlidePictures(*result);
    // All pairs are found before anything is written, so one slide that is missing ends the call
    // with the document unchanged.
    std::vector<_Slide*> slides, replacements;
    for (const int index : m_slidesToReplace) {
        // Indexes count from 0 and item() from 1: index 0 is the first uploaded id and item(1) of
        // the result.
        _Slide* slide =
            index < int(m_uploadedSlides.size()) ? document->findSlideById(m_uploadedSlides[index]) : nullptr;
        _Slide* replacement = result->slides().item(index + 1);
        if (!slide || !replacement)
            return E_FAIL;
        slides.push_back(slide);
        replacements.push_back(replacement);
    }
    return SlideRange(slides).replaceWith(SlideRange(replacements));
}

void kxFullBeautifySdkController::onEndApplyTemplate(bool ok)
{
    // Entered from insertTemplate as well as from the service's signal; only the first call of an
    // apply gets through.
    if (!m_work)
        return;
    if (!m_onlineSlideIds.isEmpty())
        updateProgress(StageWeight, 100);
    if (m_step) {
        m_step->setSuccess(ok);
        // finish() stands on the left so that it runs after a failure too. If it fails itself, the
        // whole apply counts as failed.
        ok = succeeded(m_step->finish()) && ok;
        m_step.reset();
    }
    // The survey hears only of applies that succeeded, and of a result file only if one was used.
    if (ok && m_survey) {
        if (!m_downloadedPath.isEmpty())
            m_survey->setBeaFileId(m_downloadInfo, ResultDocument);
        m_survey->setApplied(true);
    }
    // Cleared before the signal, so a listener may start the next apply at once.
    m_work.reset();
    emit applyTemplateFinished(ok);
    KxLoggerLite::writeInfo(LogTag, ok ? QStringLiteral("beginInsertTemplate:Success")
                                       : QStringLiteral("beginInsertTemplate:"));
}

void kxFullBeautifySdkController::updateProgress(double weight, int percent)
{
    const int stage = int(weight * 100);
    // From a base of 40, 50 percent of a stage gives int(7.5) = 7 and shows 47. At 100 percent it
    // shows 55, and 55 becomes the base for the next stage.
    const int shown = std::clamp(m_progressBase + std::min(stage, int(percent * weight)), 0, 100);
    if (percent == 100)
        m_progressBase += stage;
    emit downloadPercentChanged(shown);
}

// --- What the page asks, and what follows it ---

void kxFullBeautifySdkController::getDocInfo(QVariantMap& info) const
{
    const _Presentation* document = presentation();
    KxSmartBeautifyService* service = ZenPandoManager::instance()->getSmartBeautifyService();
    // The name leaves only in encrypted form, and is empty without a document.
    info.insert("docName", document ? aesEncryptWithBuiltInKey(document->name()) : QString());
    info.insert("docID", service ? service->documentId(document) : QString());
    info.insert("beautifyId", m_beautifyId);
}

void kxFullBeautifySdkController::sendInfoCollect(const QVariantMap& arguments) const
{
    EventArgs values;
    const QVariantMap properties = arguments.value("props").toMap();
    for (auto property = properties.begin(); property != properties.end(); ++property)
        values.insert(property.key(), property.value().toString());
    // Ties the event to the id that the upload uses.
    if (!m_beautifyId.isEmpty())
        values.insert("path_id", m_beautifyId);
    postTelemetryEvent(arguments.value("eventName").toString(), values);
}

void kxFullBeautifySdkController::closeDialog(const QVariantMap& arguments)
{
    if (m_dialog)
        m_dialog->close(); // this object goes with it, in a later turn
    m_dialog.clear();
    // Only one thing follows the dialog: the colours, else the side pane, else perhaps the survey.
    if (!m_pendingColors.isEmpty())
        return showMoreThemeColorWidget(m_pendingColors);
    if (!m_pendingPane.isEmpty())
        return showChangeThemeSideWidget(currentMainWindow(), m_pendingPane);
    showSurveyIfDue(arguments);
}

void kxFullBeautifySdkController::showSurveyIfDue(const QVariantMap& arguments)
{
    if (!m_survey)
        return;
    m_survey->setUseFunc(arguments.value("useFunc").toString());
    // After an apply that succeeded, the rule for finishing decides. Otherwise there have to be
    // changed slides and the rule for quitting has to allow it.
    const bool isDue = m_survey->isApplied()
                           ? m_survey->canShowAfterFinish()
                           : arguments.value("hasDirtySlide").toBool() && m_survey->canShowAfterQuit();
    if (isDue)
        m_survey->showSurvey();
}
