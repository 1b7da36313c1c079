/*
 * Serves HTTP/1.1 from the event loop, with one Connection object per socket. Arriving bytes
 * collect in a buffer, from which a head and then its body are taken; the handler's reply goes out
 * at once, after a delay, when it is called back, or piece by piece through a ConnectionStream.
 * While m_answering is set no further request is taken, which keeps replies in the order of the
 * requests. A connection deletes itself when its socket disconnects.
 */
#include "service/http/http.h"

#include <QJsonDocument>
#include <QPointer>
#include <QRandomGenerator>
#include <QTcpSocket>
#include <QTimer>
#include <QUrl>

#include <optional>

namespace
{

constexpr int headLimit = 64 * 1024;
constexpr qint64 bodyLimit = 64 * 1024 * 1024;
constexpr qint64 readAtOnce = 1024 * 1024;

QByteArray reason(int status)
{
    switch (status) {
    case 200:
        return "OK";
    case 204:
        return "No Content";
    case 400:
        return "Bad Request";
    case 403:
        return "Forbidden";
    case 404:
        return "Not Found";
    case 405:
        return "Method Not Allowed";
    case 411:
        return "Length Required";
    case 413:
        return "Payload Too Large";
    case 500:
        return "Internal Server Error";
    case 503:
        return "Service Unavailable";
    default:
        return "Status";
    }
}

// Method, address and headers; nothing when the text is no request.
std::optional<HttpRequest> parseHead(const QByteArray& head)
{
    const QList<QByteArray> lines = head.split('\n');
    const QList<QByteArray> first = lines.first().trimmed().split(' ');
    if (first.size() != 3 || !first[2].startsWith("HTTP/1."))
        return {};

    // The host is only there to make a whole address for QUrl. "/a%20b?x=1" gives the path "/a b"
    // and the query x=1.
    const QUrl url = QUrl::fromEncoded("http://localhost" + first[1]);
    if (!first[1].startsWith('/') || !url.isValid())
        return {};

    HttpRequest request;
    request.method = first[0];
    request.path = url.path(QUrl::FullyDecoded);
    request.query = QUrlQuery(url);
    for (int i = 1; i < lines.size(); ++i) {
        const int colon = lines[i].indexOf(':');
        // A header that comes twice keeps its last value; lines without a name are passed over.
        if (colon > 0)
            request.headers.insert(lines[i].left(colon).trimmed().toLower(), lines[i].mid(colon + 1).trimmed());
    }
    return request;
}

// Cuts the body off where the reply says so.
class ConnectionStream : public ReplyStream
{
public:
    ConnectionStream(QTcpSocket& socket, qint64 cutAfter)
        : m_socket(&socket)
        , m_left(cutAfter)
    {
    }
    // Dropping the last reference to the stream closes the connection too, so a writer that gives
    // up doesn't leave the client waiting.
    ~ConnectionStream() override { end(); }

    bool write(const QByteArray& bytes) override
    {
        if (!m_socket || m_socket->state() != QAbstractSocket::ConnectedState)
            return false;
        // With 10 bytes left, a first piece of 6 goes out whole and a second is cut to 4. The
        // count then falls below zero, which would mean no limit, but end() has already let go of
        // the socket, so later writes return false.
        const bool cut = m_left >= 0 && m_left < bytes.size();
        m_socket->write(cut ? bytes.left(int(m_left)) : bytes);
        m_socket->flush();
        m_left -= m_left >= 0 ? bytes.size() : 0;
        if (cut)
            end();
        return !cut;
    }

    void end() override
    {
        // The pointer is cleared first, so a second call does nothing.
        if (QTcpSocket* socket = std::exchange(m_socket, nullptr))
            socket->disconnectFromHost();
    }

private:
    QPointer<QTcpSocket> m_socket;
    qint64 m_left; // bytes; negative: no limit
};

// One connection: reads a request, answers it, and only then looks at the next one.
class Connection : public QObject
{
public:
    Connection(qintptr descriptor, const HttpServer::Handler& handler, QObject* parent)
        : QObject(parent)
        , m_handler(handler)
    {
        connect(&m_socket, &QTcpSocket::readyRead, this, [this] { read(); });
        connect(&m_socket, &QTcpSocket::disconnected, this, &QObject::deleteLater);
        // Bytes not yet read are held back at this size, so that a sender can't fill the memory
        // while a reply is pending.
        m_socket.setReadBufferSize(readAtOnce);
        if (!m_socket.setSocketDescriptor(descriptor))
            deleteLater();
    }

private:
    // While a request is being answered, what comes after it waits with the sender.
    void read()
    {
        if (m_answering)
            return;
        m_buffer += m_socket.readAll();
        // A reply sent at once leaves m_answering false, and the loop goes on with a request that
        // is already in the buffer. A later reply ends the loop, and answer() calls read() again
        // afterwards.
        while (!m_answering && takeRequest())
            ;
    }

    // False when more bytes are needed first, or the connection ends.
    bool takeRequest()
    {
        if (!m_request && !takeHead())
            return false;
        if (m_buffer.size() < m_length)
            return false;
        // Emptied here, so that the next call starts with a new head. Until the body is complete,
        // the head and m_length are kept from one call to the next.
        HttpRequest request = *std::exchange(m_request, std::nullopt);
        request.body = m_buffer.left(static_cast<int>(m_length));
        m_buffer.remove(0, static_cast<int>(m_length));
        answer(request);
        return true;
    }

    bool takeHead()
    {
        const int end = m_buffer.indexOf("\r\n\r\n");
        // refuse() returns false as well, so the result is false either way: wait for more, or
        // end.
        if (end < 0)
            return m_buffer.size() > headLimit && refuse(413);
        m_request = parseHead(m_buffer.left(end));
        m_buffer.remove(0, end + 4);
        if (!m_request)
            return refuse(400);
        // Only bodies with a stated length can be read.
        if (m_request->headers.contains("transfer-encoding"))
            return refuse(411);
        // Without the header this is 0, and the request has an empty body.
        m_length = m_request->header("content-length").toLongLong();
        if (m_length < 0)
            return refuse(400);
        if (m_length > bodyLimit)
            return refuse(413);
        // The client holds its body back until it gets this, so it comes after the limits are
        // checked.
        if (m_request->header("expect").toLower() == "100-continue")
            m_socket.write("HTTP/1.1 100 Continue\r\n\r\n");
        return true;
    }

    void answer(const HttpRequest& request)
    {
        m_answering = true;
        const bool keep = request.header("connection").toLower() != "close";
        const bool withBody = request.method != "HEAD";
        const HttpReply reply = m_handler(request);
        // The connection may be gone before the reply comes, hence the guard. read() fetches what
        // arrived meanwhile, for which readyRead won't be signalled again.
        const ReplyLater finish = [guard = QPointer(this), keep, withBody](const HttpReply& late) {
            if (!guard)
                return;
            guard->send(late, withBody, keep);
            guard->read();
        };
        if (reply.later)
            reply.later(finish);
        else if (reply.delay > 0)
            QTimer::singleShot(reply.delay, this, [=] { finish(reply); });
        else
            send(reply, withBody, keep);
    }

    // Nothing that follows on this connection can be trusted to start a request.
    bool refuse(int status)
    {
        // Stops the reading, but also takes away the connection that deletes this object, which is
        // therefore made again.
        m_socket.disconnect(this);
        connect(&m_socket, &QTcpSocket::disconnected, this, &QObject::deleteLater);
        HttpReply reply;
        reply.status = status;
        send(reply, true, false);
        return false;
    }

    void send(const HttpReply& reply, bool withBody, bool keep)
    {
        QByteArray head = "HTTP/1.1 " + QByteArray::number(reply.status) + ' ' + reason(reply.status) + "\r\n";
        if (reply.status != 204) {
            head += "Content-Type: " + reply.type + "\r\n";
            if (!reply.stream)
                head += "Content-Length: " + QByteArray::number(reply.body.size()) + "\r\n";
        }
        for (auto it = reply.headers.begin(); it != reply.headers.end(); ++it)
            head += it.key() + ": " + it.value() + "\r\n";
        keep = keep && !reply.stream; // its end tells that the body is complete
        head += keep ? "Connection: keep-alive\r\n\r\n" : "Connection: close\r\n\r\n";

        m_socket.write(head);
        // m_answering stays true here: the stream has the connection to itself until it ends.
        if (reply.stream && withBody)
            return reply.stream(std::make_shared<ConnectionStream>(m_socket, reply.cutAfter));
        // The head has already promised the full length, so a body of 100 bytes with cutAfter 10
        // looks broken to the client. A limit equal to the size cuts nothing.
        const bool cut = reply.cutAfter >= 0 && reply.cutAfter < reply.body.size();
        if (withBody)
            m_socket.write(cut ? reply.body.left(static_cast<int>(reply.cutAfter)) : reply.body);
        m_answering = false;
        if (cut || !keep)
            m_socket.disconnectFromHost();
    }

    QTcpSocket m_socket;
    HttpServer::Handler m_handler;
    QByteArray m_buffer;
    std::optional<HttpRequest> m_request; // its head is read, its body not yet
    qint64 m_length = 0;
    bool m_answering = false;
};

} // namespace

QJsonObject HttpRequest::json() const
{
    return QJsonDocument::fromJson(body).object();
}

HttpServer::HttpServer(Handler handler)
    : m_handler(std::move(handler))
{
}

// The system gives ports above these to any client, perhaps while this server is being started again: then its pages,
// which know only the address that they came from, would never reach it.
bool HttpServer::start(quint16 port)
{
    constexpr int firstPort = 20000;
    constexpr int lastPort = 32000;
    constexpr int mostTries = 100;
    // The wanted port is tried once; after that port is 0, and random ones from 20000 to 31999
    // follow. If all the tries fail, the system chooses.
    for (int tries = 0; tries < mostTries; ++tries, port = 0)
        if (listen(QHostAddress::LocalHost,
                   port != 0 ? port : quint16(QRandomGenerator::global()->bounded(firstPort, lastPort))))
            return true;
    return listen(QHostAddress::LocalHost);
}

void HttpServer::incomingConnection(qintptr descriptor)
{
    // The server is the parent and deletes the connections that are still open when it goes.
    new Connection(descriptor, m_handler, this);
}
