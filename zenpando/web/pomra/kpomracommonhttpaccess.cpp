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
    : m_access(reply, callback, ms == 0 ? 1 : ms) // where 0 is no time-out
    , m_reply(reply)
    , m_type(type)
    , m_startTime(QDateTime::currentMSecsSinceEpoch())
{
    connect(&m_access, &KCommonHttpAccess::done, this, &KPomraCommonHttpAccess::onDone);
}

void KPomraCommonHttpAccess::onDone()
{
    m_elapsed = QDateTime::currentMSecsSinceEpoch() - m_startTime;
    m_isTimedOut = m_access.isTimeout() || !m_reply; // nothing will come without one
    m_networkError = m_isTimedOut ? QNetworkReply::TimeoutError : m_access.networkError();
    m_body = m_access.rawResult();
    if (m_reply) {
        m_url = m_reply->url().toString();
        const QByteArray encoding = m_reply->rawHeader("content-encoding");
        if (m_networkError == QNetworkReply::NoError && encoding.compare("deflate", Qt::CaseInsensitive) == 0)
            m_body = inflateBody(m_body).value_or(m_body);
    }
    emit done(this);
}
