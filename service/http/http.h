// A small HTTP/1.1 server for the requests of one machine.
#pragma once

#include <QByteArray>
#include <QHash>
#include <QJsonObject>
#include <QString>
#include <QTcpServer>
#include <QUrlQuery>

#include <functional>
#include <memory>

struct HttpRequest {
    QByteArray method;
    QString path;
    QUrlQuery query;
    QHash<QByteArray, QByteArray> headers; // names in lower case
    QByteArray body;

    QByteArray header(const QByteArray& lowerCaseName) const { return headers.value(lowerCaseName); }
    // The body as an object; empty when it is none.
    QJsonObject json() const;
};

// The open end of a reply that is written piece by piece. It may outlive its connection.
class ReplyStream
{
public:
    virtual ~ReplyStream() = default;
    virtual bool write(const QByteArray& bytes) = 0; // false when the client has gone
    virtual void end() = 0;
};

struct HttpReply;
using ReplyLater = std::function<void(const HttpReply&)>; // called once, in a later turn of the event loop

struct HttpReply {
    int status = 200;
    QByteArray type = "application/json";
    QByteArray body;
    QHash<QByteArray, QByteArray> headers;
    int delay = 0;                         // milliseconds before the first byte
    qint64 cutAfter = -1;                  // the connection breaks after so many bytes of the body; -1: never
    std::function<void(ReplyLater)> later; // when set, the reply is the one that it is called back with
    std::function<void(std::shared_ptr<ReplyStream>)> stream; // when set, it writes the body, now or later
};

// Answers each request with what the handler returns. Listens on 127.0.0.1 only.
class HttpServer : public QTcpServer
{
public:
    using Handler = std::function<HttpReply(const HttpRequest&)>;

    explicit HttpServer(Handler handler);

    bool start(quint16 port = 0); // 0, or a port that is taken: any free one

protected:
    void incomingConnection(qintptr descriptor) override;

private:
    Handler m_handler;
};
