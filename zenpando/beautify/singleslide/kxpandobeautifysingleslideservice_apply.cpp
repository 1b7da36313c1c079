// From the address of a design's file to the new slide in the document.
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslideservice.h"

#include "host/document/application.h"
#include "host/net/kpomraresnetworksdk.h"
#include "host/shell/useredit.h"
#include "host/text/privatefonts.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/beautify/singleslide/beautifydownloadfont.h"
#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/beautify/singleslide/design_insertion.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/feature_parameters.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/web/utils/resource_report.h"

#include <QTimer>

using namespace BEAUTIFYDOCUMENT;

using Service = KxPandoBeautifySingleSlideService;

static const QString resourceKind = QStringLiteral("beautify_singleslide");

bool Service::isApplyInsertSlide()
{
    return jsonBool(48309, QStringLiteral("apply_insert_slide"), true);
}

void Service::applyFile(const QString& fileUrl, const QVariantList& relyFileList, bool followUserLayout)
{
    dropApply();
    logSingleSlideInfo("single slide beautify apply begin");
    if (isSlideShowRunning() || !currentSlide())
        return failRequest(Request::Apply);
    m_run = std::make_unique<ApplyRun>();
    m_run->slide = m_slide;
    m_run->entry = m_entry;
    m_run->followsUserLayout = followUserLayout;
    downloadTemplate(fileUrl);
    downloadFonts(relyFileList);
}

void Service::downloadTemplate(const QString& url)
{
    KPomraResNetworkSDK* network = KPomraResNetworkSDK::getInstance();
    if (!network)
        return later([this] { onDesign({}); });
    ovpomraresnetwork::DownloadArgs args;
    args.resourceKind = resourceKind;
    args.urls = QStringList(url);
    m_run->downloadId = network->startDownload(
        args,
        [this](const QString&, const ovpomraresnetwork::DownloadSuccessInfo& result) {
            onDesign(result.extra.value("fileByteArray").toByteArray());
        },
        {},
        [this](const QString&, const ovpomraresnetwork::DownloadFailInfo& reason) {
            logSingleSlideInfo(QStringLiteral("code: %1").arg(reason.errorCode), "downloadTemplate error");
            onDesign({});
        });
}

void Service::onDesign(const QByteArray& file)
{
    if (!m_run)
        return;
    m_run->downloadId.clear();
    m_run->hasDesign = true;
    m_run->design = file;
    finishApply();
}

void Service::downloadFonts(const QVariantList& relyFileList)
{
    QVector<FontDownloadItem> missing;
    if (!m_isWholeDocument) // that brings its fonts itself
        missing = BeautifyDownloadFont::parseFontInfos(relyFileList);
    missing.erase(std::remove_if(missing.begin(), missing.end(),
                                 [](const FontDownloadItem& font) {
                                     return KxOnlineFontController::indexOfFont(font.fontName) >= 0 ||
                                            BeautifyDownloadFont::applyOnlineFont(font.fontName, font.fontId);
                                 }),
                  missing.end());
    m_run->fonts = new BeautifyDownloadFont(this);
    connect(m_run->fonts, &BeautifyDownloadFont::sigDownlaodFinish, this, [this](const QStringList& fonts) {
        BeautifyDownloadFont::installFonts(fonts);
        m_run->hasFonts = true;
        finishApply();
    });
    m_run->fonts->beginDownloadFont(missing);
}

// The design waits for its fonts, or its texts would be fitted with others. Fonts that can't be had are no reason to
// fail.
void Service::finishApply()
{
    if (!m_run->hasDesign || !m_run->hasFonts)
        return;
    const bool hasDesign = !m_run->design.isEmpty();
    const bool isApplied = hasDesign && applyTemplateData(m_run->design);
    reportResourceApply(resourceKind, isApplied   ? ResourceApply::Applied
                                      : hasDesign ? ResourceApply::ApplyFailed
                                                  : ResourceApply::DownloadFailed);
    logSingleSlideInfo(isApplied ? "beautify single slide apply success" : "beautify single slide apply fail");
    m_run->fonts->deleteLater(); // it may be the sender
    m_run.reset();
    emit applyFinish(isApplied ? StatusCode::Success : StatusCode::Failure);
}

void Service::dropApply()
{
    if (!m_run)
        return;
    if (KPomraResNetworkSDK* network = KPomraResNetworkSDK::getInstance())
        network->cancelDownload(m_run->downloadId);
    m_run->fonts->disconnect(this); // its end may be on the way already
    m_run->fonts->cancelFontDownload();
    m_run->fonts->deleteLater();
    m_run.reset();
    reportResourceApply(resourceKind, ResourceApply::Ignored);
}

void Service::onCancelDownload()
{
    ++m_epoch;
    m_pendingRequest = m_sentRequest = Request::None;
    m_isApplySent = false;
    m_request.cancel();
    m_applyRequest.cancel();
    dropApply();
    rollbackTrans();
}

// --- the document ---

bool Service::applyTemplateData(const QByteArray& file)
{
    _Slide* slide = m_run->slide.slide();
    if (!slide || isSlideShowRunning())
        return false;
    _Presentation& presentation = slide->presentation();
    settlePendingEdits(*slide);
    if (!m_isInsideOwnersStep && !m_transaction && !isFreeForEdits(presentation))
        return false;
    if (!m_transaction)
        m_transaction = std::make_unique<KUndoTransactionGuard>(presentation.transactionTool(),
                                                                stepName(Step::BeautifySingleSlide));
    if (failed(insertDesign(*slide, file, m_run->entry.get(), {!isApplyInsertSlide(), m_run->followsUserLayout}))) {
        rollbackTrans();
        return false;
    }
    return m_holdsTransaction || commit();
}

bool Service::commit()
{
    m_transaction->setSuccess();
    const HRESULT code = m_transaction->finish();
    m_transaction.reset();
    return succeeded(code);
}

void Service::commitTrans()
{
    if (m_transaction)
        commit();
}

void Service::rollbackTrans()
{
    m_transaction.reset();
}
