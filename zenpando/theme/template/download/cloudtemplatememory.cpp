#include "zenpando/theme/template/download/cloudtemplatememory.h"

#include "host/runtime/kxloggerlite.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/signing.h"

#include <QNetworkReply>

#include <algorithm>

namespace slide_theme
{

namespace
{

constexpr int silenceMs = 10000;
constexpr int mostReservedBytes = 32 << 20; // the announced size comes from outside

bool hasSum(const QByteArray& bytes, const QString& md5)
{
    return md5.compare(QLatin1String(md5Hex(bytes)), Qt::CaseInsensitive) == 0;
}

void logError(const QString& text)
{
    KxLoggerLite::writeError(QStringLiteral("zenpando"), text);
}

} // namespace

CloudTemplateMemoryDownloader::CloudTemplateMemoryDownloader()
{
    m_timer.setSingleShot(true);
    m_timer.setInterval(silenceMs);
    connect(&m_timer, &QTimer::timeout, this, &CloudTemplateMemoryDownloader::onTimeout);
}

CloudTemplateMemoryDownloader::~CloudTemplateMemoryDownloader()
{
    if (!m_reply)
        return;
    m_reply->disconnect(this);
    m_reply->abort();
}

bool CloudTemplateMemoryDownloader::start(const QString& url, int fileSize)
{
    KxNetworkManager* network = KxNetworkManager::instance();
    m_reply = network ? network->get(QNetworkRequest(QUrl(url))) : nullptr;
    if (!m_reply)
        return false;
    m_buffer.reserve(std::clamp(fileSize, 0, mostReservedBytes));
    connect(m_reply, &QNetworkReply::downloadProgress, this, &CloudTemplateMemoryDownloader::onProgress);
    connect(m_reply, &QNetworkReply::finished, this, &CloudTemplateMemoryDownloader::onFinished);
    m_timer.start();
    return true;
}

bool CloudTemplateMemoryDownloader::stopTimer()
{
    const bool wasRunning = m_timer.isActive();
    m_timer.stop();
    return wasRunning;
}

void CloudTemplateMemoryDownloader::startTimer()
{
    if (m_reply)
        m_timer.start();
}

void CloudTemplateMemoryDownloader::onProgress(qint64 received, qint64 total)
{
    if (!m_reply || !m_reply->isOpen())
        return;
    m_timer.start();
    m_buffer += m_reply->readAll();
    emit progress(total, received);
}

void CloudTemplateMemoryDownloader::onFinished()
{
    QNetworkReply* reply = std::exchange(m_reply, nullptr);
    if (!reply)
        return;
    m_timer.stop();
    if (reply->error() == QNetworkReply::NoError)
        return emit success(m_buffer + reply->readAll());
    logError(QStringLiteral("CloudTemplateMemoryDownloader downloadError, networkError: %1, url : %2")
                 .arg(QString::number(reply->error()), reply->url().toString()));
    emit failure();
}

void CloudTemplateMemoryDownloader::onTimeout()
{
    if (!m_reply)
        return emit failure();
    logError("CloudTemplateMemoryDownloader timeout, url : " + m_reply->url().toString());
    m_reply->abort();
}

void CloudTemplateMemory::start()
{
    m_bytes.clear();
    if (takeFromCache())
        return tellEnd(true);

    m_downloader = std::make_unique<CloudTemplateMemoryDownloader>();
    connect(m_downloader.get(), &CloudTemplateMemoryDownloader::success, this, [this](const QByteArray& bytes) {
        m_bytes = bytes;
        tellEnd(m_source.md5.isEmpty() || hasSum(bytes, m_source.md5));
    });
    connect(m_downloader.get(), &CloudTemplateMemoryDownloader::failure, this, [this] { tellEnd(false); });
    connect(m_downloader.get(), &CloudTemplateMemoryDownloader::progress, this, &CloudTemplateMemory::tellProgress);
    if (!m_downloader->start(m_source.url, m_source.fileSize))
        tellEnd(false);
}

bool CloudTemplateMemory::takeFromCache()
{
    cache::ICloudTemplateCache& recent = cache::CloudTemplateCache::instance();
    bool isFound = false;
    const cache::CloudTemplateCacheEntry entry = recent.find(m_source.key, &isFound);
    if (!isFound || !hasSum(entry.data, m_source.md5)) {
        recent.remove(m_source.key);
        return false;
    }
    m_bytes = entry.data;
    m_source.fileKey = entry.fileKey;
    return true;
}

void CloudTemplateMemory::abandon()
{
    m_downloader.reset();
}

TemplataData CloudTemplateMemory::open() const
{
    TemplataData data;
    data.setFileData(m_bytes, m_source.fileKey);
    return data;
}

void CloudTemplateMemory::keep()
{
    if (!m_source.isCustom)
        cache::CloudTemplateCache::instance().insert(m_source.key, {m_bytes, m_source.fileKey});
}

void CloudTemplateMemory::discard()
{
    m_bytes.clear();
}

} // namespace slide_theme
