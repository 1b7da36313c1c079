#include "zenpando/web/pomra/kpomracommonhttpaccess.h"

#include <QDateTime>

#include <zlib.h>

#include <memory>

namespace
{
constexpr int ChunkSize = 40960;
constexpr int LargestBody = 64 * 1024 * 1024;

void setInput(z_stream& stream, const QByteArray& data)
{
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(data.constData()));
    stream.avail_in = uInt(data.size());
}

// Starts again with a header of our own before the body, which then is taken as bare data.
bool restartWithHeader(z_stream& stream)
{
    static const QByteArray header("\x78\x01", 2);
    setInput(stream, header);
    return inflateReset(&stream) == Z_OK && inflate(&stream, Z_NO_FLUSH) == Z_OK;
}
} // namespace

std::optional<QByteArray> inflateBody(const QByteArray& body)
{
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK)
        return {};
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, &inflateEnd);
    setInput(stream, body);

    QByteArray text;
    QByteArray chunk(ChunkSize, '\0');
    bool hasHeader = true;
    while (text.size() <= LargestBody) {
        stream.next_out = reinterpret_cast<Bytef*>(chunk.data());
        stream.avail_out = ChunkSize;
        const int code = inflate(&stream, Z_NO_FLUSH);
        const int count = ChunkSize - int(stream.avail_out);
        if (code == Z_DATA_ERROR && hasHeader) {
            hasHeader = false;
            text.clear();
            if (!restartWithHeader(stream))
                return {};
            setInput(stream, body);
            continue;
        }
        if (code == Z_BUF_ERROR && stream.avail_in == 0 && count == 0)
            return text; // the end is missing, and with bare data always is
        if (code != Z_OK && code != Z_STREAM_END)
            return {};
        text.append(chunk.constData(), count);
        if (code == Z_STREAM_END)
            return text;
    }
    return {};
}

KPomraCommonHttpAccess::KPomraCommonHttpAccess(QNetworkReply* reply, const QString& callback, const QString& type,
                                               int ms)
    : m_reply(reply)
    , m_callback(callback)
    , m_type(type)
{
    m_timer.setSingleShot(true);
    m_timer.setInterval(ms);
    if (reply) {
        connect(reply, &QNetworkReply::finished, this, &KPomraCommonHttpAccess::onDone);
        connect(reply, &QNetworkReply::errorOccurred, this, &KPomraCommonHttpAccess::onError);
    }
    m_startTime = QDateTime::currentMSecsSinceEpoch();
}

KPomraCommonHttpAccess::~KPomraCommonHttpAccess()
{
    if (!m_reply)
        return;
    m_reply->disconnect(this);
    if (!m_isError) // a failed one is ending already
        m_reply->abort();
    m_reply->deleteLater();
}

void KPomraCommonHttpAccess::start()
{
    if (m_isFinished)
        return;
    m_work.emplace(m_reply ? m_reply->url().toString(QUrl::RemoveQuery) : QString());
    connect(&m_timer, &QTimer::timeout, this, &KPomraCommonHttpAccess::onTimeout, Qt::UniqueConnection);
    m_timer.start();
}

void KPomraCommonHttpAccess::onDone()
{
    detach();
    m_body = m_reply->readAll();
    const QByteArray encoding = m_reply->rawHeader("content-encoding");
    if (encoding.compare("deflate", Qt::CaseInsensitive) == 0)
        m_body = inflateBody(m_body).value_or(m_body);
    finish();
}

void KPomraCommonHttpAccess::onError(QNetworkReply::NetworkError code)
{
    detach();
    m_isError = true;
    m_networkError = code;
    if (m_reply->isOpen())
        m_body = m_reply->readAll();
    finish();
}

void KPomraCommonHttpAccess::onTimeout()
{
    detach();
    m_isTimedOut = true;
    m_networkError = QNetworkReply::TimeoutError;
    finish();
}

void KPomraCommonHttpAccess::detach()
{
    m_timer.disconnect(this);
    if (m_reply)
        m_reply->disconnect(this);
}

void KPomraCommonHttpAccess::finish()
{
    if (std::exchange(m_isFinished, true))
        return;
    m_elapsed = QDateTime::currentMSecsSinceEpoch() - m_startTime;
    if (m_reply)
        m_url = m_reply->url().toString();
    m_work.reset();
    emit done(this);
}
