/*
 * Fetches a file in one step from an address, or in two from a voucher, which is exchanged for an
 * address first. Both ways run through download() and end in finish(), where an empty path means
 * failure. The paths that arrived are collected, and the destructor deletes their files.
 */
#include "zenpando/fulltext/engine/download/kxfulltextdownloadfile.h"

#include "host/net/networkmanager.h"
#include "zenpando/online/downloads/kxtemplatedownloadrunner.h"
#include "zenpando/online/matching/kxfetchrunners.h"

#include <QFile>

#include <utility>

using BEAUTIFYDOCUMENT::RunnerResult;

kxFullTextDownloadFile::kxFullTextDownloadFile(QObject* parent)
    : QObject(parent)
    , m_network(new NetworkManager(this))
    , m_download(new KxTemplateDownloadRunner(this))
{
    connect(m_download, &KxTemplateDownloadRunner::progress, this, &kxFullTextDownloadFile::onProgress);
    connect(m_download, &KxTemplateDownloadRunner::success, this, [this](int, const QString& path) {
        m_files.insert(path);
        finish(path);
    });
    connect(m_download, &KxTemplateDownloadRunner::failure, this, [this] { finish({}); });
}

kxFullTextDownloadFile::~kxFullTextDownloadFile()
{
    dropRequest();
    m_download->cancel();
    for (const QString& path : std::as_const(m_files))
        QFile::remove(path);
}

HRESULT kxFullTextDownloadFile::requestByDlInfo(const QString& voucher)
{
    if (voucher.isEmpty())
        return E_FAIL;
    dropRequest();
    // An earlier download must not end while the new voucher is still being exchanged, since its
    // end would be taken for the new one's.
    m_download->cancel();
    m_request = new KxFeatureDownloadRunner(this);
    connect(m_request, &KxRunnerBase::done, this, [this](RunnerResult result, const QJsonDocument& answer) {
        constexpr int timeoutMs = 10000;
        // Before finish(), so that a listener who asks for the next file from within the signal
        // doesn't get that new request dropped.
        dropRequest();
        const bool isGood = result == RunnerResult::Success && answer["result"] == "ok";
        const QString url = isGood ? answer["data"]["url"].toString() : QString();
        if (url.isEmpty())
            return finish({});
        download(url, timeoutMs);
    });
    m_request->request(m_network, voucher, 0, QStringLiteral("multibeautify"));
    return S_OK;
}

HRESULT kxFullTextDownloadFile::downloadUrl(const QString& url)
{
    // A plain address gets 60 seconds; the file behind a voucher gets 10.
    constexpr int timeoutMs = 60000;
    if (url.isEmpty())
        return E_FAIL;
    dropRequest();
    download(url, timeoutMs);
    return S_OK;
}

void kxFullTextDownloadFile::download(const QString& url, int timeoutMs)
{
    m_download->download(0, url, {}, timeoutMs, true);
}

void kxFullTextDownloadFile::dropRequest()
{
    if (!m_request)
        return;
    // Cut off first, so that the runner can't report to this object any more once it is let go.
    m_request->disconnect(this);
    std::exchange(m_request, nullptr)->release();
}

void kxFullTextDownloadFile::finish(const QString& path)
{
    emit downloadFileFinished(m_index, path);
}
