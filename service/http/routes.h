// Who answers which path.
#pragma once

#include "service/http/http.h"

#include <QHash>
#include <QVector>

class Routes
{
public:
    void on(const QByteArray& method, const QString& path, HttpServer::Handler handler);
    // Every path that begins so. Exact paths win.
    void below(const QByteArray& method, const QString& start, HttpServer::Handler handler);

    HttpReply answer(const HttpRequest& request) const;

private:
    struct Route {
        QByteArray method;
        QString path;
        HttpServer::Handler handler;
    };
    QHash<QString, QVector<Route>> m_exact;
    QVector<Route> m_starts;
};
