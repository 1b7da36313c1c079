#include "host/net/kpomraresnetworksdk.h"

#include "host/base/guard.h"
#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/runtime/runtime.h"

#include <QCryptographicHash>
#include <QFile>
#include <QTimer>
#include <QUuid>

using namespace ovpomraresnetwork;

namespace
{
const QString bytesEntry = QStringLiteral("fileByteArray");

// Is the file there already, and whole? Without a checksum nobody can tell.
bool isPresent(const DownloadArgs& args)
{
    QFile file(args.destinationFile);
    if (args.md5.isEmpty() || args.destinationFile.isEmpty() || !file.open(QIODevice::ReadOnly))
        return false;
    QCryptographicHash hash(QCryptographicHash::Md5);
    return (args.size <= 0 || file.size() == args.size) && hash.addData(&file) &&
           args.md5.compare(QLatin1String(hash.result().toHex()), Qt::CaseInsensitive) == 0;
}

DownloadFailInfo reasonOf(const KDownloadErrorInfo& error)
{
    DownloadFailInfo reason;
    reason.errorCode = -1;
    reason.httpStatusCode = error.serverStatus;
    reason.sdkErrorCode = error.downloadCode;
    reason.description = error.message;
    reason.errorMsg = error.message;
    reason.bMd5Err = error.downloadCode == KDownloadErrorInfo::WrongContent;
    return reason;
}
} // namespace

KPomraResNetworkSDK* KPomraResNetworkSDK::getInstance()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<KPomraResNetworkSDK>() : nullptr;
}

QString KPomraResNetworkSDK::startDownload(const DownloadArgs& args, Success success, Progress progress,
                                           Failure failure)
{
    const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
    m_downloads[id] = {args, std::move(success), std::move(progress), std::move(failure)};
    QTimer::singleShot(0, this, [this, id] { begin(id); });
    return id;
}

void KPomraResNetworkSDK::cancelDownload(const QString& id)
{
    take(id);
}

KPomraResNetworkSDK::Download KPomraResNetworkSDK::take(const QString& id)
{
    const auto found = m_downloads.find(id);
    if (found == m_downloads.end())
        return {};
    Download download = std::move(found->second);
    m_downloads.erase(found);
    if (download.task) {
        download.task->cancel();
        download.task->deleteLater();
    }
    return download;
}

void KPomraResNetworkSDK::begin(const QString& id)
{
    const auto found = m_downloads.find(id);
    if (found == m_downloads.end())
        return;
    if (isPresent(found->second.args))
        return succeed(id, {});
    DownloadFailInfo reason;
    reason.errorCode = -1;
    reason.description = reason.errorMsg = QStringLiteral("no address is given");
    tryNext(id, reason);
}

void KPomraResNetworkSDK::tryNext(const QString& id, const DownloadFailInfo& lastReason)
{
    Download& download = m_downloads.at(id);
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    if (download.nextUrl == download.args.urls.size() || !manager) {
        const Failure failure = take(id).failure;
        if (failure)
            callGuarded("failure of a download", [&] { failure(id, lastReason); });
        return;
    }

    KDownloadParams params;
    params.setUrl(download.args.urls[download.nextUrl++]);
    params.setSavePath(download.args.destinationFile);
    params.setExpectedMd5(download.args.md5);
    params.setExpectedSize(download.args.size);
    if (download.task)
        download.task->deleteLater();
    download.task = new KDownloadTask(this);
    download.task->attach(manager->createTask(params), manager);
    KDownloadTask* task = download.task;
    connect(task, &KDownloadTask::onProgress, this, [this, id](TASKID, qint64 total, qint64 received) {
        const Progress progress = m_downloads.at(id).progress;
        if (progress && total > 0)
            callGuarded("progress of a download", [&] { progress(id, static_cast<int>(received * 100 / total)); });
    });
    connect(task, &KDownloadTask::onSuccess, this, [this, id, task] { succeed(id, task->data()); });
    connect(task, &KDownloadTask::onError, this,
            [this, id](TASKID, const KDownloadErrorInfo& error) { tryNext(id, reasonOf(error)); });
    task->run();
}

void KPomraResNetworkSDK::succeed(const QString& id, const QByteArray& bytes)
{
    const Download download = take(id);
    DownloadSuccessInfo result{download.args.destinationFile, {}};
    if (download.args.destinationFile.isEmpty())
        result.extra.insert(bytesEntry, bytes);
    if (download.success)
        callGuarded("end of a download", [&] { download.success(id, result); });
}
