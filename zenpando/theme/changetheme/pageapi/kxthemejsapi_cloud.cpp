// The user's own themes: records of the template service, whose files lie on the user's drive.
#include "zenpando/theme/changetheme/pageapi/kxthemejsapi.h"

#include "host/net/networkmanager.h"
#include "host/runtime/configvalues.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/klitecontentdlg.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/convert/theme/kxdoctothemescheduledialog.h"
#include "zenpando/online/requests/kxrunnerbase.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/pomra_requests.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonArray>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

constexpr int Timeout = 10000; // ms
const QString AutoSaveKey = QStringLiteral("vivezadavez/plugins/zenpando/autosavetemplate");

// Every request of this class goes out in the user's name, as set once in the constructor.
class DriveRequest : public KxRunnerBase
{
public:
    explicit DriveRequest(QObject* parent)
        : KxRunnerBase(parent)
    {
        sendAsUser();
    }
};

} // namespace

void KxThemeJsApi::convertSelectPres(KxWebViewJSContext&)
{
    KMainWindow* window = mainWindowOf(webViewContainer()); // the page may go now
    const QString entrance = property("entrance").toString();
    emit closeModalWidget();
    doc_to_theme::KxDocToThemeScheduleDialog::showStyleClone(window, entrance);
}

// Documents of the drive open in an integrated shell, which this application doesn't have.
void KxThemeJsApi::openCloudDoc(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"is_ok", false}});
}

void KxThemeJsApi::uploadCloud(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"uploadCloud", ovrt::zev::flushRead(AutoSaveKey, false).toBool()}});
}

void KxThemeJsApi::setUploadCloud(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        ovrt::zev::flushWrite(AutoSaveKey, context.getValue("uploadCloud").toBool());
}

// Deletes in two steps: first the record at the template service, then the file on the drive. If
// the service refuses, the file isn't touched and pages hear "fail".
void KxThemeJsApi::deleteCloudDoc(KxWebViewJSContext& context)
{
    const QVariantMap args = context.arguments();
    const QString id = args.value("id").toString();
    // The dialog runs its own event loop, in which the page or the dialog's parent window can be
    // destroyed. Both pointers turn null in that case, and deleting a null dialog does nothing.
    const QPointer self(this);
    const QPointer dialog(new KLiteContentDlg(mainWindowOf(webViewContainer())));
    dialog->setTitle(tr("Hint"));
    dialog->setContent(tr("The custom theme template will be deleted. Please confirm"));
    dialog->setButtonTexts(tr("Confirm delete"), tr("Cancel"));
    const int answer = dialog->exec();
    delete dialog;
    if (!self)
        return;
    // Cancelling is reported too, as "finished", so pages can tell it from "success" and "fail".
    if (answer != KLiteContentDlg::FirstButton)
        return reportDeleteFinish(id, "finished");

    // The reply may arrive after the page has gone, so self is tested again. The arguments are
    // captured by copy, since this method has returned by then.
    sendPomraRequest("/user/cloud/theme/v1/del", {{"ids", QJsonArray{id}}}, PomraMethod::Post, [=](bool isAccepted) {
        if (self && isAccepted)
            self->deleteCloudFile(id, args.value("groupId").toLongLong(), args.value("fileId").toLongLong());
        else if (self)
            self->reportDeleteFinish(id, "fail");
    });
}

void KxThemeJsApi::deleteCloudFile(const QString& id, qint64 groupId, qint64 fileId)
{
    auto* request = new DriveRequest(this);
    connect(request, &KxRunnerBase::done, this, [=, this](RunnerResult result, const QJsonDocument& reply) {
        request->release();
        // A request that went through isn't enough; the reply itself must also say "ok".
        const bool isDeleted = result == RunnerResult::Success && reply["result"] == QLatin1String("ok");
        // A file that no longer exists counts as deleted. If the message contains "fileNotExists",
        // isDeleted is false and wasGone true, so pages hear "success" with noFile set. Any other
        // error gives "fail".
        const bool wasGone = !isDeleted && reply["msg"].toString().contains(QLatin1String("fileNotExists"));
        reportDeleteFinish(id, isDeleted || wasGone ? "success" : "fail", wasGone);
    });
    // The reply handler is connected before the request starts, so no outcome can be missed.
    request->init({}, new NetworkManager(request),
                  getDomainUrlWithPath("pomraapiquarx", "/proxy/tools/api/cloud/v1/delete_file"), Timeout,
                  QJsonObject{{"group_id", groupId}, {"file_id", fileId}}, {});
}

void KxThemeJsApi::reportDeleteFinish(const QString& id, const QString& status, bool noFile)
{
    // The null sender makes the broadcast reach the asking page as well, so all open pages can
    // update their lists. Once the store is gone, nothing is sent.
    if (m_store)
        m_store->broadcast(nullptr, "deleteFinish",
                           formatResult(QVariantMap{{"status", status}, {"id", id}, {"noFile", noFile}}));
}
