// The local service as tests talk to it, beside the requests that they test.
#pragma once

#include "host/net/networkmanager.h"
#include "host/testing/testruntime.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkReply>

inline QByteArray fetchFromStandIn(const QString& url, const QJsonObject* body = nullptr)
{
    NetworkManager network;
    QNetworkRequest request{QUrl(url)};
    request.setHeader(QNetworkRequest::ContentTypeHeader, "application/json");
    QNetworkReply* reply = body ? network.post(request, QJsonDocument(*body).toJson()) : network.get(request);
    waitUntil([&] { return reply->isFinished(); });
    return reply->readAll();
}

// The next answer to a path comes so: "status", "delay", "cutAfter", "wrongMd5", "body".
inline void bend(const QString& path, QJsonObject how)
{
    how["path"] = path;
    fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", "/standin/next"), &how);
}

// For requests that are stopped, or given up: whoever is slow would find others answered already.
inline const QJsonObject Silent{{"delay", 3600000}};

// What the service was asked below a path, in order: "headers", "body" ...
inline QList<QJsonObject> seen(const QString& path)
{
    const QString question = QStringLiteral("/standin/seen?path=") + QUrl::toPercentEncoding(path);
    const QByteArray answer = fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", question));
    QList<QJsonObject> requests;
    for (const QJsonValue request : QJsonDocument::fromJson(answer)["requests"].toArray())
        requests.append(request.toObject());
    return requests;
}

// Does something and waits until the service has been asked for a path by it. Who stops a request earlier can't know
// whether it still arrives, and takes the answer that was bent for the next one.
inline bool isAskedFor(const QString& path, const std::function<void()>& act)
{
    constexpr int Long = 60000; // ms
    const int before = seen(path).size();
    act();
    return waitUntil([&] { return seen(path).size() > before; }, Long);
}

// Where the server keeps a template's file.
inline QString fileOf(const QJsonValue& id)
{
    const QJsonObject question{{"ids", QJsonArray{id}}};
    const QString path = "/proxy/easy/pandov3/fetch/fileurls";
    const QByteArray answer = fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", path), &question);
    return QUrl(QJsonDocument::fromJson(answer)["data"]["fetchResults"][0]["mb_url"].toString()).path();
}

// The service reads its list of designs at a test's first question for one, which then takes longer than some requests
// wait on a busy machine. When a person asks it has been read.
inline void awaitDesigns()
{
    fileOf(1000);
}

// The body of the last request to a path.
inline QJsonObject lastBody(const QString& path)
{
    const QList<QJsonObject> requests = seen(path);
    return requests.isEmpty() ? QJsonObject()
                              : QJsonDocument::fromJson(requests.last()["body"].toString().toUtf8()).object();
}
