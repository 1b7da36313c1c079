// Tests of requests against the real local service, whose next answers can be bent.
#pragma once

#include "host/base/openwork.h"
#include "host/net/kpomranetwork.h"
#include "host/testing/hostfixture.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

class ServiceTest : public HostFixture
{
protected:
    static QString base() { return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), {}); }

    static QJsonObject ask(const QString& path, int method = KPomraNetWork::Get, const QJsonObject& body = {})
    {
        QJsonObject answer;
        bool hasEnded = false;
        KPomraNetWork::instance()->request(
            base() + path, {{"data", QJsonDocument(body).toJson()}}, method, {}, {},
            [&](const QByteArray& reply) {
                answer = QJsonDocument::fromJson(reply).object();
                hasEnded = true;
            },
            [&](const auto&) { hasEnded = true; }, 5000);
        EXPECT_TRUE(waitUntil([&] { return hasEnded; }));
        return answer;
    }

    // "status", "delay", "cutAfter", "wrongMd5", "body"
    static void bendNext(const QString& path, QJsonObject wish)
    {
        wish.insert(QStringLiteral("path"), path);
        ask(QStringLiteral("/standin/next"), KPomraNetWork::Post, wish);
    }

    // The requests that the service has got, those of the tests left out.
    static QJsonArray seen(const QString& part = {})
    {
        QJsonArray requests;
        for (const QJsonValue request : ask(QStringLiteral("/standin/seen"))["requests"].toArray())
            if (request["path"].toString().contains(part))
                requests.append(request);
        return requests;
    }
};
