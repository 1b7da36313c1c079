#include "zenpando/online/templates/kbeautifyonlinedataservicebase.h"

#include "host/runtime/addresses.h"
#include "host/runtime/kxlocalstorage.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/web/kxcommonwebwidget.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/online/requests/client_body.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/local_folders.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonDocument>

void KBeautifyOnlineDataServiceBase::failDownload(int errorCode)
{
    reportDownloadStatus(2, errorCode);
    notifyDownloadFailed();
}

void KBeautifyOnlineDataServiceBase::notifyDownloadFailed()
{
    cancelDownload();
    if (isCancelled())
        return;
    m_stage = Stage::Failed;
    if (m_showsDownloadWindow)
        KDownloadWindow::showPage(*this, KDownloadWindow::Page::Failed);
    emit downloadTemplateFailed();
}

void KBeautifyOnlineDataServiceBase::queueFailure()
{
    later(&KBeautifyOnlineDataServiceBase::notifyDownloadFailed);
}

void KBeautifyOnlineDataServiceBase::refuse(const TemplateAnswer& answer)
{
    cancelDownload();
    m_stage = Stage::Failed;
    onDownloadFailedWithMessage(answer.result, answer.message, answer.downState, answer.waitTime);
    emit downloadFailedWithMessage(answer.result, answer.message, answer.downState, answer.waitTime);
}

void KBeautifyOnlineDataServiceBase::onDownloadFailedWithMessage(const QString& result, const QString& message,
                                                                 int downState, int waitTime)
{
    const QVariantMap preview = std::exchange(m_previewData, {});
    if (isUsageLimitExceeded(message) && showLimitPage(preview, message))
        return;
    if (!m_showsDownloadWindow && pageHandlesDownloadFailure())
        return;
    if (!m_showsDownloadWindow && isNoRecordMessage(message)) {
        emit downloadErrorWithMessage(result, message, downState, waitTime);
        return;
    }
    m_showsDownloadWindow = true;
    const QJsonObject reason{{QStringLiteral("result"), result},
                             {QStringLiteral("msg"), message},
                             {QStringLiteral("downState"), downState},
                             {QStringLiteral("waitTime"), waitTime}};
    KDownloadWindow::showPage(*this, KDownloadWindow::Page::FailedWithMessage, reason);
}

bool KBeautifyOnlineDataServiceBase::showLimitPage(const QVariantMap& preview, const QString& message)
{
    const QUrl url(preview.value(QStringLiteral("url")).toString());
    QVariantMap info = preview.value(QStringLiteral("info")).toMap();
    if (info.isEmpty() || (!isModulePage(url) && !secureUrl(url)))
        return false;
    KDownloadWindow::closeDownloadWindow(*this);
    if (isPandoPlaying(m_asker))
        return true;
    info.insert(QStringLiteral("errorMsg"), message);
    ovolite::KxCommonWebDialog* dialog = createPreviewDialog(
        preview.value(QStringLiteral("width")).toInt(), preview.value(QStringLiteral("height")).toInt(),
        preview.value(QStringLiteral("bModal")).toBool(), preview.value(QStringLiteral("closeBtn")).toBool());
    if (!dialog)
        return false;
    dialog->init(url.toString(), info, QStringLiteral("kbeautify_online_data_service_base"), false);
    dialog->showWindow();
    return true;
}

void KBeautifyOnlineDataServiceBase::removeLocalStorageCache()
{
    if (!m_deleteCacheKey.isEmpty() && initWebLocalStorage())
        webLocalStorage()->webStorageDel(m_deleteCacheKey);
}

void KBeautifyOnlineDataServiceBase::doApplyTemplateCommand()
{
    KDownloadWindow::updateDownloadPercent(*this, 1, 1);
    resetCancelState();
    later(&KBeautifyOnlineDataServiceBase::onApplyTemplateExec);
    emit updateTemplateDownloadProgress(1, 1);
}

void KBeautifyOnlineDataServiceBase::resetCancelState()
{
    m_stage = Stage::Open;
    if (KDownloadWindow::isShownFor(*this))
        KDownloadWindow::showPage(*this, KDownloadWindow::Page::Busy);
}

void KBeautifyOnlineDataServiceBase::onApplyTemplateExec()
{
    disconnect(m_askerGone); // from here on the apply ends by itself
    m_stage = Stage::Applying;
    later(&KBeautifyOnlineDataServiceBase::onApplyTemplate);
    emit beginApplyTemplate();
}

void KBeautifyOnlineDataServiceBase::onApplyTemplate()
{
    if (!isCancelled())
        runApplyCommand();
    const Stage reached = std::exchange(m_stage, isCancelled() ? Stage::Cancelled : Stage::Open);
    emit applyTemplteFinish(reached == Stage::Applied);
}

void KBeautifyOnlineDataServiceBase::runApplyCommand()
{
    const KMainWindow* window = currentMainWindow();
    IActionTarget* target = window ? getActionTarget(window) : nullptr;
    const OvoCommandId command = kxApp->findOvoCmd(kxApp->getAppType(), QStringLiteral("Beautify"));
    if (target && !command.isNull())
        target->execute(command.id, command.parameter, {}, this);
}

HRESULT KBeautifyOnlineDataServiceBase::execute(int, int, const QVariant&, IActionTarget*)
{
    if (applyTemplate())
        m_stage = Stage::Applied;
    return S_OK;
}

void KBeautifyOnlineDataServiceBase::onApplyTemplateFinish(bool)
{
    KDownloadWindow::closeDownloadWindow(*this);
}

void KBeautifyOnlineDataServiceBase::reportTemplateInfo(int operation, const KMatchTemplateInfo& info)
{
    const QVariantMap record{{QStringLiteral("category"), info.category},
                             {QStringLiteral("tdx"), info.tdx.toInt()},
                             {QStringLiteral("sdx"), info.sdx}};
    QVariantMap body = clientBody();
    body.insert(QStringLiteral("operation"), operationName(operation));
    body.insert(QStringLiteral("recordInfo"), record);
    httpPost(makeApiUrl(ApiPath::RecordUse, ApiProxy::Easy), body, QStringLiteral("reportTemplateInfo"));
}

void KBeautifyOnlineDataServiceBase::reportDownloadStatus(int status, int errorCode)
{
    sendDownloadStatusRecord({{QStringLiteral("operate"), operationCode()},
                              {QStringLiteral("id"), currentTemplateId()},
                              {QStringLiteral("status"), QString::number(status)},
                              {QStringLiteral("errCode"), QString::number(errorCode)}});
}
