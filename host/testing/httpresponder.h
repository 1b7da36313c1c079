// A little server for tests. Each path has one answer, which may be late, cut off or silent.
#pragma once

#include "host/runtime/hostconfig.h"

#include <QHostAddress>
#include <QMap>
#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>

#include <functional>

struct HttpAnswer {
    int status = 200;
    QByteArray body;
    QMap<QByteArray, QByteArray> headers;
    int delay = 0;     // ms
    // The header still announces the whole length, so the client sees a body that stops short:
    // with 10 bytes of body and 4 here, it is promised 10 and gets 4. With 0 the connection ends
    // after the headers.
    int cutAfter = -1; // bytes of the body, then the connection ends
    bool drop = false; // ends the connection without a word
};

struct HttpAsked {
    QByteArray method;
    QByteArray path;
    QMap<QByteArray, QByteArray> headers; // lower case
    QByteArray body;
};

class HttpResponder : public QTcpServer
{
public:
    HttpResponder()
    {
        listen(QHostAddress::LocalHost);
        // Has to come after listen(), because serverPort() is 0 until the server listens.
        HostConfig::instance().setStandInAddress(url(""));
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket* socket = nextPendingConnection();
            connect(socket, &QTcpSocket::readyRead, this, [this, socket] { read(socket); });
            connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
        });
    }

    QString url(const QString& path, const QString& host = "127.0.0.1") const
    {
        return QStringLiteral("http://%1:%2%3").arg(host).arg(serverPort()).arg(path);
    }

    QMap<QByteArray, HttpAnswer> answers;
    std::function<HttpAnswer(const HttpAsked&)> decide; // instead of `answers`
    // Complete requests in the order they were read, also those whose connection is then dropped.
    QList<HttpAsked> asked;

private:
    void read(QTcpSocket* socket)
    {
        // A request may come in several pieces, so the bytes gathered so far stay in a property of
        // the socket until head and body are whole.
        QByteArray text = socket->property("text").toByteArray() + socket->readAll();
        socket->setProperty("text", text);
        const int end = text.indexOf("\r\n\r\n");
        if (end < 0)
            return;
        const QList<QByteArray> lines = text.left(end).split('\n');
        HttpAsked request{lines[0].split(' ')[0], lines[0].split(' ')[1], {}, {}};
        // trimmed() also takes off the carriage return that splitting at the line feed leaves.
        for (const QByteArray& line : lines.mid(1))
            request.headers[line.left(line.indexOf(':')).toLower()] = line.mid(line.indexOf(':') + 1).trimmed();
        const int length = request.headers["content-length"].toInt();
        // The 4 is the blank line after the head: with the head ending at 100 and a body of 20,
        // nothing happens before 124 bytes are there.
        if (text.size() < end + 4 + length)
            return;
        request.body = text.mid(end + 4, length);
        socket->setProperty("text", text.mid(end + 4 + length));
        asked.append(request);

        const HttpAnswer answer = decide ? decide(request) : answers.value(request.path, HttpAnswer{404, "absent"});
        // With the socket as context, a late answer is dropped when the socket has been deleted in
        // the meantime.
        QTimer::singleShot(answer.delay, socket, [socket, answer] { send(socket, answer); });
    }

    static void send(QTcpSocket* socket, const HttpAnswer& answer)
    {
        if (answer.drop)
            return socket->abort();
        QByteArray text = "HTTP/1.1 " + QByteArray::number(answer.status) + " Text\r\n";
        for (auto it = answer.headers.begin(); it != answer.headers.end(); ++it)
            text += it.key() + ": " + it.value() + "\r\n";
        text += "Content-Length: " + QByteArray::number(answer.body.size()) + "\r\n\r\n";
        text += answer.cutAfter < 0 ? answer.body : answer.body.left(answer.cutAfter);
        socket->write(text);
        // Closes only once the written bytes are out, unlike abort() above, which throws away what
        // is waiting.
        if (answer.cutAfter >= 0)
            socket->disconnectFromHost();
    }
};
