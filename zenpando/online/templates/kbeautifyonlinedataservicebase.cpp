#include "zenpando/online/templates/kbeautifyonlinedataservicebase.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kmultidownloadtasks.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/online/requests/client_body.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/web/pomra/kpomracommonhttpaccess.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QDateTime>
#include <QJsonArray>
#include <QJsonDocument>

#include <algorithm>

namespace
{
constexpr int NoFileNamed = 299; // reported when a good answer has no file for a template
const QString infoCallback = QStringLiteral("downloadTemplateInfo");

QString textOf(const QJsonObject& record, const char* key)
{
    return JsonHelper::convertJsonValueToString(record[QLatin1String(key)]);
}
} // namespace

KBeautifyOnlineDataServiceBase::KBeautifyOnlineDataServiceBase(QObject* parent)
    : QObject(parent)
{
    m_next.setSingleShot(true);
    connect(&m_next, &QTimer::timeout, this, [this] { (this->*m_nextStep)(); });
    connect(this, &KBeautifyOnlineDataServiceBase::applyTemplteFinish, this,
            &KBeautifyOnlineDataServiceBase::onApplyTemplateFinish);
    if (ZenPandoManager* module = ZenPandoManager::instance())
        connect(module, &ZenPandoManager::quitBegins, this, &KBeautifyOnlineDataServiceBase::onCancelTemplateDownload);
}

KBeautifyOnlineDataServiceBase::~KBeautifyOnlineDataServiceBase() = default; // what runs are its children

void KBeautifyOnlineDataServiceBase::beginRequest(bool showDownloadWindow, QObject* asker)
{
    stop();
    KDownloadWindow::closeDownloadWindow(*this);
    disconnect(m_askerGone);
    m_stage = Stage::Open;
    m_fetchAgain = nullptr;
    m_showsDownloadWindow = showDownloadWindow;
    m_asker = asker;
    if (asker)
        m_askerGone =
            connect(asker, &QObject::destroyed, this, &KBeautifyOnlineDataServiceBase::onCancelTemplateDownload);
}

void KBeautifyOnlineDataServiceBase::later(Step step)
{
    m_nextStep = step;
    m_next.start(0);
}

void KBeautifyOnlineDataServiceBase::stop()
{
    m_next.stop();
    onCancelHttpAccess();
    cancelDownload();
}

void KBeautifyOnlineDataServiceBase::onCancelTemplateDownload()
{
    if (m_stage == Stage::Applying) // its listeners were told, so it ends as one that did nothing
        m_stage = Stage::ApplyCancelled;
    if (m_stage == Stage::ApplyCancelled || m_stage == Stage::Applied)
        return;
    m_stage = Stage::Cancelled;
    stop();
    KDownloadWindow::closeDownloadWindow(*this);
    emit requestCancelled();
}

void KBeautifyOnlineDataServiceBase::onRetryDownloadTemplate()
{
    // Every page that ever used the service can ask, also when the failure was another service's.
    if (m_stage != Stage::Failed)
        return;
    m_stage = Stage::Open;
    if (const auto fetchAgain = m_fetchAgain)
        return fetchAgain();
    if (!templateInfos().front()->url.isEmpty())
        return queueDownload();
    if (const QString id = currentTemplateId(); !id.isEmpty())
        return loadTemplateInfoFromServer(id);
    notifyDownloadFailed();
}

KMatchTemplateInfo& KBeautifyOnlineDataServiceBase::templateInfo()
{
    if (!m_templateInfo)
        m_templateInfo = createTemplateInfo();
    return *m_templateInfo;
}

KBeautifyOnlineDataServiceBase::Records KBeautifyOnlineDataServiceBase::templateInfos()
{
    return {&templateInfo()};
}

std::unique_ptr<KMatchTemplateInfo> KBeautifyOnlineDataServiceBase::createTemplateInfo()
{
    return std::make_unique<KMatchTemplateInfo>();
}

bool KBeautifyOnlineDataServiceBase::parseTemplateInfo(const QVariantMap& map)
{
    return readTemplateRecord(templateInfo(), map, m_screenType);
}

bool KBeautifyOnlineDataServiceBase::parseFileInfo(const QVariantList& files)
{
    const QVariantMap file = files.value(0).toMap();
    if (file.isEmpty())
        return false;
    const auto text = [&](const char* key) { return file.value(QLatin1String(key)).toString(); };
    setFile(templateInfo(), text("mb_url"), text("file_size"), text("md_5"), text("file_key"));
    return true;
}

bool KBeautifyOnlineDataServiceBase::downloadOrFetchFileInfo(const QVariantList& files, const QString& id)
{
    if (files.isEmpty()) {
        loadTemplateInfoFromServer(id);
        return !id.isEmpty();
    }
    if (!parseFileInfo(files))
        return false;
    queueDownload();
    return true;
}

void KBeautifyOnlineDataServiceBase::setFile(KMatchTemplateInfo& info, const QString& url, const QString& size,
                                             const QString& md5, const QString& key)
{
    info.url = url;
    info.localPath = url.isEmpty() ? QString() : onlineTemplateLocalPath(url);
    info.fileSize = size;
    info.md5 = md5.toLower();
    info.fileKey = key;
    info.fileKeyDigest = makeKeyedDigest(key);
}

void KBeautifyOnlineDataServiceBase::readFileRecord(KMatchTemplateInfo& info, const QJsonObject& record)
{
    setFile(info, textOf(record, "mb_url"), textOf(record, "filesize"), textOf(record, "md5"),
            textOf(record, "filekey"));
}

QString KBeautifyOnlineDataServiceBase::fileUrlsAddress()
{
    return makeApiUrl(useSignedRequest() ? ApiPath::SignedFileUrls : ApiPath::FileUrls, ApiProxy::Easy);
}

QVariantMap KBeautifyOnlineDataServiceBase::fileUrlsBody(const QStringList& ids, const QVariantMap& extra)
{
    QVariantList numbers;
    for (const QString& id : ids)
        numbers.append(id.toInt());
    QVariantMap body = clientBody();
    body.insert(QStringLiteral("ids"), numbers);
    if (!useSignedRequest()) {
        for (auto it = extra.begin(); it != extra.end(); ++it)
            body.insert(it.key(), it.value());
        return body;
    }
    body.insert(QStringLiteral("app_id"), QStringLiteral("mb_quarx_client"));
    const QString signature = makeRequestSig(body, signingConstant(SigningConstant::Template));
    if (signature.isEmpty())
        return {};
    body.insert(QStringLiteral("sig"), signature);
    return body;
}

void KBeautifyOnlineDataServiceBase::loadTemplateInfoFromServer(const QString& id)
{
    reportTemplateInfo(operationCode(), templateInfo());
    if (id.isEmpty())
        return;
    const QVariantMap body = fileUrlsBody({id}, m_isTrial ? QVariantMap{{QStringLiteral("try"), true}} : QVariantMap());
    if (body.isEmpty())
        return queueFailure();
    httpPost(fileUrlsAddress(), body, infoCallback);
    if (m_showsDownloadWindow)
        KDownloadWindow::showPage(*this, KDownloadWindow::Page::Start);
}

QVariantMap KBeautifyOnlineDataServiceBase::jsonHeaders()
{
    return {{QStringLiteral("Content-Type"), QStringLiteral("application/json")}};
}

void KBeautifyOnlineDataServiceBase::httpPost(const QString& url, const QVariantMap& body, const QString& callback,
                                              const QVariantMap& headers, int timeoutMs)
{
    QNetworkRequest request{QUrl(url)};
    for (auto it = headers.begin(); it != headers.end(); ++it)
        request.setRawHeader(it.key().toUtf8(), it.value().toString().toUtf8());
    KxNetworkManager* network = KxNetworkManager::instance();
    applyPomraLoginCookies(request, network ? network->networkAccessManager() : nullptr);

    // The texts hold signatures and what the user works on.
    const QByteArray text = JsonHelper::variantMapSerialize(body).toUtf8();
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"),
                            QStringLiteral("post %1, %2 bytes").arg(request.url().path()).arg(text.size()));

    auto* access =
        new KPomraCommonHttpAccess(network ? network->post(request, text) : nullptr, callback, QString(), timeoutMs);
    access->setParent(this);
    connect(access, &KPomraCommonHttpAccess::done, this, &KBeautifyOnlineDataServiceBase::onHttpAccessDone);
    access->start();
}

void KBeautifyOnlineDataServiceBase::onHttpAccessDone(KPomraCommonHttpAccess* access)
{
    access->deleteLater();
    if (access->isError() || access->isTimedOut())
        onHttpAccessError(*access);
    else
        onHttpAccessSuccess(*access);
}

void KBeautifyOnlineDataServiceBase::onHttpAccessSuccess(const KPomraCommonHttpAccess& access)
{
    if (access.callback() == infoCallback)
        parseDownloadInfo(access.body());
}

void KBeautifyOnlineDataServiceBase::onHttpAccessError(const KPomraCommonHttpAccess& access)
{
    if (access.callback() == infoCallback)
        failDownload(access.networkError());
}

void KBeautifyOnlineDataServiceBase::onCancelHttpAccess()
{
    for (KPomraCommonHttpAccess* access :
         findChildren<KPomraCommonHttpAccess*>(QString(), Qt::FindDirectChildrenOnly)) {
        access->disconnect(this);
        access->deleteLater(); // one of them may be the sender
    }
}

TemplateAnswer KBeautifyOnlineDataServiceBase::getDataValueByParseJson(const QByteArray& reply)
{
    const QJsonObject root = QJsonDocument::fromJson(reply).object();
    TemplateAnswer answer;
    answer.result = textOf(root, "result");
    answer.message = textOf(root, "msg");
    answer.data = root[QLatin1String("data")];
    answer.downState = answer.data[QLatin1String("downState")].toInt();
    answer.waitTime = answer.data[QLatin1String("waitTime")].toInt();
    if (answer.result == QLatin1String("ok"))
        m_deleteCacheKey.clear();
    else if (!root.isEmpty() && answer.message != QLatin1String("belimited"))
        removeLocalStorageCache();
    return answer;
}

void KBeautifyOnlineDataServiceBase::parseDownloadInfo(const QByteArray& reply)
{
    const TemplateAnswer answer = getDataValueByParseJson(reply);
    if (answer.isRefused())
        return refuse(answer);
    const QJsonObject record = answer.data[QLatin1String("fetchResults")][0].toObject();
    if (record.isEmpty() || textOf(record, "id") != currentTemplateId())
        return failDownload(NoFileNamed);
    readFileRecord(templateInfo(), record);
    queueDownload();
    emit downloadFailedWithMessage(answer.result, answer.message, answer.downState, answer.waitTime);
}

void KBeautifyOnlineDataServiceBase::queueDownload()
{
    later(&KBeautifyOnlineDataServiceBase::onDownloadTemplateData);
}

void KBeautifyOnlineDataServiceBase::onDownloadTemplateData()
{
    downloadBeautifyTemplate(templateInfos());
}

void KBeautifyOnlineDataServiceBase::downloadBeautifyTemplate(const Records& records)
{
    cancelDownload();
    Records missing;
    for (KMatchTemplateInfo* info : records) {
        if (isTemplateCached(info->localPath, info->md5, info->fileSize.toLongLong()))
            continue;
        if (info->url.isEmpty())
            return failDownload(NoFileNamed);
        const auto isSame = [info](const KMatchTemplateInfo* other) { return other->url == info->url; };
        if (std::none_of(missing.begin(), missing.end(), isSame))
            missing.push_back(info);
    }
    if (missing.empty())
        return doApplyTemplateCommand();

    m_totalBytes = 0;
    for (const KMatchTemplateInfo* info : missing)
        m_totalBytes += info->fileSize.toLongLong();
    m_fileBytes.clear();
    m_downloadStartTime = QDateTime::currentMSecsSinceEpoch();

    m_multiDownloadTasks = createMultiDownloadTasks(missing, QStringLiteral("downloadBeautifyTemplate"));
    connect(m_multiDownloadTasks, &KMultiDownloadTasks::onProgress, this,
            &KBeautifyOnlineDataServiceBase::onMultiTemplateFileDownloadProgress);
    connect(m_multiDownloadTasks, &KMultiDownloadTasks::onSuccess, this,
            [this](TASKID id) { onMultiTemplateFileDownloadSuccess(id); });
    connect(m_multiDownloadTasks, &KMultiDownloadTasks::onError, this,
            &KBeautifyOnlineDataServiceBase::onMultiTemplateFileDownloadError);
    m_multiDownloadTasks->run();

    if (m_showsDownloadWindow)
        KDownloadWindow::showPage(*this, KDownloadWindow::Page::Download);
    if (!KDownloadWindow::isShownFor(*this))
        emit beginDownloadTemplate();
}

KMultiDownloadTasks* KBeautifyOnlineDataServiceBase::createMultiDownloadTasks(const Records& files, const QString& tag)
{
    auto* tasks = new KMultiDownloadTasks(tag, this);
    for (const KMatchTemplateInfo* file : files)
        tasks->append(KDownloadMgr::defaultInstance()->createTask(
            templateDownload(file->url, file->localPath, tag, file->md5, file->fileSize.toLongLong())));
    return tasks;
}

void KBeautifyOnlineDataServiceBase::cancelDownload()
{
    if (!m_multiDownloadTasks)
        return;
    m_multiDownloadTasks->cancel();
    m_multiDownloadTasks->deleteLater(); // it may be the sender
    m_multiDownloadTasks.clear();
}

bool KBeautifyOnlineDataServiceBase::isAllTaskDone()
{
    return !m_multiDownloadTasks || m_multiDownloadTasks->bAllTaskDone();
}

void KBeautifyOnlineDataServiceBase::onMultiTemplateFileDownloadProgress(TASKID id, qint64 total, qint64 received)
{
    m_fileBytes[id] = {total, received};
    qint64 sum = 0;
    qint64 known = 0; // the service may not have told the sizes
    for (const auto& [fileTotal, fileReceived] : m_fileBytes) {
        known += fileTotal;
        sum += fileReceived;
    }
    const qint64 all = std::max(m_totalBytes, known);
    KDownloadWindow::updateDownloadPercent(*this, sum, all);
    emit updateTemplateDownloadProgress(sum, all);
}

void KBeautifyOnlineDataServiceBase::onMultiTemplateFileDownloadSuccess(TASKID)
{
    if (!isAllTaskDone())
        return;
    later(&KBeautifyOnlineDataServiceBase::doApplyTemplateCommand);
    emit downloadTemplateSuccessed();
}

void KBeautifyOnlineDataServiceBase::onMultiTemplateFileDownloadError(TASKID, const KDownloadErrorInfo& error)
{
    reportDownloadStatus(3, error.downloadCode);
    notifyDownloadFailed();
}
