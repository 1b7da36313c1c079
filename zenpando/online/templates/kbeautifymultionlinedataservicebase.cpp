#include "zenpando/online/templates/kbeautifymultionlinedataservicebase.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kmultidownloadtasks.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/settings.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/telemetry.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QJsonArray>

#include <algorithm>

namespace
{
constexpr int HttpOk = 200;
} // namespace

KMatchTemplateInfo& KBeautifyMultiOnlineDataServiceBase::addTemplateInfo()
{
    m_templateInfoList.push_back(createTemplateInfo());
    return *m_templateInfoList.back();
}

KBeautifyOnlineDataServiceBase::Records KBeautifyMultiOnlineDataServiceBase::templateInfos()
{
    if (m_templateInfoList.empty())
        return {&templateInfo()};
    Records records;
    for (const auto& info : m_templateInfoList)
        records.push_back(info.get());
    return records;
}

KBeautifyOnlineDataServiceBase::Records KBeautifyMultiOnlineDataServiceBase::templateInfosById(const QString& id)
{
    Records records;
    for (const auto& info : m_templateInfoList)
        if (info->sid == id)
            records.push_back(info.get());
    if (records.empty() && templateInfo().tid == id)
        records.push_back(&templateInfo());
    return records;
}

bool KBeautifyMultiOnlineDataServiceBase::downloadOrBulkFetch(const QVariantMap& lists, const QStringList& ids)
{
    if (lists.isEmpty()) {
        bulkFetchDownloadInfo(ids);
        return !ids.isEmpty();
    }
    if (!parseDownloadLists(lists))
        return false;
    queueDownload();
    return true;
}

bool KBeautifyMultiOnlineDataServiceBase::downloadOrFetchTemplateInfo(const QVariantMap& lists, const QString& id)
{
    if (!lists.isEmpty())
        return downloadOrBulkFetch(lists, {});
    return downloadOrFetchFileInfo({}, id);
}

bool KBeautifyMultiOnlineDataServiceBase::parseDownloadLists(const QVariantMap& lists)
{
    for (const QVariant& entry : lists.value(QStringLiteral("lists")).toList()) {
        const QVariantMap file = entry.toMap();
        const QVariantMap extra = file.value(QStringLiteral("extra")).toMap();
        for (KMatchTemplateInfo* info : templateInfosById(extra.value(QStringLiteral("id")).toString()))
            setFile(*info, file.value(QStringLiteral("storage_url")).toString(),
                    file.value(QStringLiteral("file_size")).toString(), file.value(QStringLiteral("md5")).toString(),
                    extra.value(QStringLiteral("file_key")).toString());
    }
    return true;
}

void KBeautifyMultiOnlineDataServiceBase::bulkFetchDownloadInfo(const QStringList& ids)
{
    if (ids.isEmpty() || isCancelled())
        return;
    m_fetchAgain = [this, ids] { bulkFetchDownloadInfo(ids); };
    QList<QVariantMap> bodies;
    for (int first = 0; first < ids.size(); first += MostIds)
        bodies.append(bulkBody(ids.mid(first, MostIds)));

    cancelDownload();
    if (bodies.contains(QVariantMap()))
        return queueFailure();
    m_multiDownloadTasks = postBulkRequest(bulkAddress(), bodies, QStringLiteral("bulkFetchDownloadInfo"));
    connect(m_multiDownloadTasks, &KMultiDownloadTasks::onSuccess, this,
            &KBeautifyMultiOnlineDataServiceBase::onMultiDownloadRequestSuccess);
    connect(m_multiDownloadTasks, &KMultiDownloadTasks::onError, this,
            &KBeautifyMultiOnlineDataServiceBase::onMultiDownloadRequestError);
    m_multiDownloadTasks->run();
    if (m_showsDownloadWindow)
        KDownloadWindow::showPage(*this, KDownloadWindow::Page::Start);
}

QVariantMap KBeautifyMultiOnlineDataServiceBase::bulkBody(const QStringList& ids)
{
    QVariantMap channels;
    if (!m_channel.isEmpty())
        channels.insert(QStringLiteral("channel"), m_channel);
    if (!m_subChannel.isEmpty())
        channels.insert(QStringLiteral("sub_channel"), m_subChannel);
    return fileUrlsBody(ids, channels);
}

KMultiDownloadTasks* KBeautifyMultiOnlineDataServiceBase::postBulkRequest(const QString& url,
                                                                          const QList<QVariantMap>& bodies,
                                                                          const QString& tag)
{
    const KPomraAccount* account = getPomraAccount();
    auto* tasks = new KMultiDownloadTasks(tag, this);
    for (const QVariantMap& body : bodies) {
        KDownloadParams request;
        request.setUrl(url);
        request.setOperation(KDownloadParams::Post);
        request.setPriority(4);
        request.setTag(tag);
        request.setHeader(QStringLiteral("Content-Type"), QStringLiteral("application/json"));
        request.setUploadData(JsonHelper::variantMapSerialize(body).toUtf8());
        setPomraLoginHeaders(request, account ? account->cookieText() : QString(), QUrl(url));
        tasks->append(KDownloadMgr::defaultInstance()->createTask(request));
    }
    return tasks;
}

void KBeautifyMultiOnlineDataServiceBase::onMultiDownloadRequestSuccess(TASKID, const QString&, const QByteArray& reply)
{
    const TemplateAnswer answer = getDataValueByParseJson(reply);
    if (answer.isRefused())
        return refuse(answer);
    parseBulkDownloadInfo(answer.data);
    if (isAllTaskDone())
        queueDownload();
}

void KBeautifyMultiOnlineDataServiceBase::parseBulkDownloadInfo(const QJsonValue& data)
{
    for (const QJsonValue entry : data[QLatin1String("fetchResults")].toArray())
        for (KMatchTemplateInfo* info : templateInfosById(JsonHelper::convertJsonValueToString(entry["id"])))
            readFileRecord(*info, entry.toObject());
}

void KBeautifyMultiOnlineDataServiceBase::onMultiDownloadRequestError(TASKID, const KDownloadErrorInfo& error)
{
    removeLocalStorageCache();
    m_deleteCacheKey.clear();
    if (error.serverStatus != HttpOk || error.message.isEmpty())
        return notifyDownloadFailed();
    TemplateAnswer answer;
    answer.result = QStringLiteral("error");
    answer.message = error.message;
    refuse(answer);
}

void KBeautifyMultiOnlineDataServiceBase::onMultiTemplateFileDownloadSuccess(TASKID id)
{
    if (isAllTaskDone())
        postDownloadEvents(nullptr);
    KBeautifyOnlineDataServiceBase::onMultiTemplateFileDownloadSuccess(id);
}

void KBeautifyMultiOnlineDataServiceBase::onMultiTemplateFileDownloadError(TASKID, const KDownloadErrorInfo& error)
{
    postDownloadEvents(&error);
    notifyDownloadFailed();
}

QString KBeautifyMultiOnlineDataServiceBase::moduleName() const
{
    return QCoreApplication::applicationName();
}

void KBeautifyMultiOnlineDataServiceBase::postDownloadEvents(const KDownloadErrorInfo* error)
{
    const QString duration = QString::number(QDateTime::currentMSecsSinceEpoch() - m_downloadStartTime);
    for (const auto& info : m_templateInfoList) {
        EventArgs event{{QStringLiteral("mod_name"), moduleName()},
                        {QStringLiteral("app_id"), QString::fromLatin1(getModuleAppTag())},
                        {QStringLiteral("app_ver"), getPluginVersion()},
                        {QStringLiteral("uri"), error ? error->url : info->url},
                        {QStringLiteral("try_count"), QStringLiteral("1")},
                        {QStringLiteral("down_result"), error ? QStringLiteral("error") : QStringLiteral("ok")},
                        {QStringLiteral("down_error_code"), error ? QString::number(error->downloadCode) : QString()},
                        {QStringLiteral("down_error_msg"), error ? error->message : QString()},
                        {QStringLiteral("apply_code"), error ? QString::number(error->serverStatus) : QString()},
                        {QStringLiteral("duration"), duration},
                        {QStringLiteral("res_type"), info->mobanType},
                        {QStringLiteral("res_id"), info->sid.isEmpty() ? info->tid : info->sid},
                        {QStringLiteral("res_size"), QString::number(m_totalBytes)},
                        {QStringLiteral("time_stamp"), QString::number(m_downloadStartTime)},
                        {QStringLiteral("version"), QStringLiteral("1.0")}};
        postTelemetryEvent(QStringLiteral("pomra_common_res_download"), event);
    }
}

void KBeautifyMultiOnlineDataServiceBase::addRecentTemplate(const KMatchTemplateInfo& info)
{
    const auto isSame = [&](const auto& other) { return other->sid == info.sid; };
    const auto known = std::find_if(m_recentTemplates.begin(), m_recentTemplates.end(), isSame);
    if (known != m_recentTemplates.end()) {
        std::rotate(known, known + 1, m_recentTemplates.end());
        return;
    }
    if (int(m_recentTemplates.size()) >= recentListMaxCount())
        m_recentTemplates.erase(m_recentTemplates.begin());
    appendRecentTemplate(info);
}

void KBeautifyMultiOnlineDataServiceBase::appendRecentTemplate(const KMatchTemplateInfo& info)
{
    m_recentTemplates.push_back(createTemplateInfo());
    KMatchTemplateInfo& newest = *m_recentTemplates.back();
    newest.screenType = info.screenType;
    newest.category = info.category;
    newest.tdx = info.tdx;
    newest.sid = info.sid;
}

void KBeautifyMultiOnlineDataServiceBase::recordRecentTemplates()
{
    for (const auto& info : m_templateInfoList)
        addRecentTemplate(*info);
    saveRecentTemplates();
}

void KBeautifyMultiOnlineDataServiceBase::saveRecentTemplates()
{
    const QString group = m_recentTemplates.empty() ? QString() : recentGroupName(m_recentTemplates[0]->screenType);
    if (group.isEmpty())
        return;
    ovrt::KPluginsSettings settings;
    settings.beginGroup(QString::fromLatin1(getModuleAppTag()));
    settings.remove(group);
    settings.beginGroup(group);
    const int count = int(m_recentTemplates.size());
    const int first = std::max(0, count - recentListMaxCount());
    for (int i = first; i < count; ++i) {
        const KMatchTemplateInfo& info = *m_recentTemplates[i];
        settings.beginGroup(QString::number(i - first));
        settings.setValue(QStringLiteral("screenType"), int(info.screenType));
        settings.setValue(QStringLiteral("cat"), info.category);
        settings.setValue(QStringLiteral("tdx"), info.tdx);
        settings.setValue(QStringLiteral("sid"), info.sid);
        settings.endGroup();
    }
}

void KBeautifyMultiOnlineDataServiceBase::loadRecentTemplates(int screenType)
{
    m_recentTemplates.clear();
    const QString group = recentGroupName(screenType);
    if (group.isEmpty())
        return;
    ovrt::KPluginsSettings settings;
    settings.beginGroup(QString::fromLatin1(getModuleAppTag()));
    settings.beginGroup(group);
    QMap<int, QString> entries;
    for (const QString& name : settings.childGroups())
        if (!entries.contains(name.toInt()))
            entries.insert(name.toInt(), name);
    for (const QString& name : entries) {
        m_recentTemplates.push_back(createTemplateInfo());
        KMatchTemplateInfo& info = *m_recentTemplates.back();
        info.screenType = static_cast<char>(settings.value(name + QStringLiteral("/screenType")).toInt());
        info.category = settings.value(name + QStringLiteral("/cat")).toString();
        info.tdx = settings.value(name + QStringLiteral("/tdx")).toString();
        info.sid = settings.value(name + QStringLiteral("/sid")).toString();
    }
}
