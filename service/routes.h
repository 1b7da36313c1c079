// Who answers which path.
#pragma once

#include "service/http.h"

#include <QHash>
#include <QVector>

class Routes
{
public:
    void on(const QByteArray& method, const QString& path, HttpServer::Handler handler);
    // Everything below a folder, which ends in "/". Exact paths win.
    void below(const QByteArray& method, const QString& folder, HttpServer::Handler handler);

    HttpReply answer(const HttpRequest& request) const;

private:
    struct Route {
        QByteArray method;
        QString path;
        HttpServer::Handler handler;
    };
    QHash<QString, QVector<Route>> m_exact;
    QVector<Route> m_folders;
};
