#include "zenpando/theme/template/download/directorypagefetchurl.h"

#include "host/net/networkmanager.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonArray>
#include <QNetworkRequest>
#include <QUrlQuery>

using BEAUTIFYDOCUMENT::RunnerResult;

void KxChangeThemeFetchFileurlsRunner::request(QNetworkAccessManager* manager, const QString& resourceId)
{
    constexpr int timeoutMs = 10000;
    if (!manager)
        return;
    const QString rmsp = QStringLiteral("pc_theme_web_%1_%2_%3")
                             .arg(KDcInfoCDetail::getVersion(), KDcInfoCDetail::getMC(), KDcInfoCDetail::getHdid());
    QUrl url(getDomainUrlWithPath("pomraapiquarx", "/proxy/newpando/api/theme_mb/v1/cententsmb"));
    url.setQuery(QUrlQuery{{"rmsp", rmsp}, {"rid", resourceId}});
    sendAsUser();
    get(manager, url.toString(QUrl::FullyEncoded), timeoutMs);
}

void KxChangeThemeFetchFileurlsRunner::prepareRequest(QNetworkRequest& request)
{
    request.setRawHeader("Content-Type", "application/json; charset=utf8");
}

namespace slide_theme
{

void DirectoryPageFetchUrl::fetch(const QString& templateId)
{
    m_contents = {};
    m_contents.templateId = templateId;
    m_result = RunnerResult::NetworkError;
    if (m_runner) {
        m_runner->disconnect(this);
        m_runner->release(); // it may be the sender of the running signal
    }
    m_runner = new KxChangeThemeFetchFileurlsRunner(this);
    connect(m_runner, &KxRunnerBase::done, this, &DirectoryPageFetchUrl::onDone);
    m_runner->request(new NetworkManager(m_runner), templateId);
}

void DirectoryPageFetchUrl::onDone(RunnerResult result, const QJsonDocument& answer)
{
    const KxRunnerTimerPauseGuard pause;
    m_result = result;
    m_contents.replyText = QString::fromUtf8(answer.toJson());
    if (result == RunnerResult::Success && answer["result"] == "ok")
        for (const QJsonValue entry : answer["data"].toArray())
            addFile(entry.toObject());
    emit finish();
}

void DirectoryPageFetchUrl::addFile(const QJsonObject& entry)
{
    bool isNumber = false;
    ThemeTemplateParam file;
    file.itemCount = entry["item_cnt"].toString().toInt(&isNumber);
    file.storageUrl = entry["storage_url"].toString();
    file.md5 = entry["md5"].toString();
    file.fileSize = entry["filesize"].toInt();
    file.templateId = m_contents.templateId.toInt();
    if (isNumber && !file.storageUrl.isEmpty() && !file.md5.isEmpty() && !m_contents.params.contains(file.itemCount))
        m_contents.params.insert(file.itemCount, std::make_shared<ThemeTemplateParam>(file));
}

} // namespace slide_theme
