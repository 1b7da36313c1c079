/*
 * Feeds the config replies of chosen status and body from a test HTTP server. The requests go to
 * one config in turn, so an expected value rests on the replies before it as well as on its own.
 */
#include "zenpando/picture/common/kgetslidetojsonconfig.h"

#include "host/testing/httpresponder.h"
#include "host/testing/testruntime.h"

#include <QEventLoop>
#include <QNetworkAccessManager>
#include <QNetworkReply>

#include <gtest/gtest.h>

TEST(GetSlideToJson, isSetByGoodRepliesOnly)
{
    testApplication();
    HttpResponder server;
    QNetworkAccessManager access;
    KGetSlideToJsonConfig config;
    const auto answered = [&](int status, const QByteArray& body) {
        server.answers["/config"] = {status, body};
        QNetworkReply* reply = access.get(QNetworkRequest(QUrl(server.url("/config"))));
        QEventLoop wait;
        QObject::connect(reply, &QNetworkReply::finished, [&] { config.onConfigReplyFinished(reply); });
        QObject::connect(reply, &QObject::destroyed, &wait, &QEventLoop::quit); // it is released in any case
        // Returns only after the reply is destroyed, so a reply that isn't released would hang the
        // test.
        wait.exec();
        return config.isEnabled();
    };
    EXPECT_FALSE(answered(500, R"({"e":1})"));
    EXPECT_FALSE(answered(200, R"({"e":"1"})"));
    EXPECT_TRUE(answered(200, R"({"e":1})"));
    // True is left over from the good reply above: unusable answers don't switch it off.
    EXPECT_TRUE(answered(200, "text"));
    EXPECT_TRUE(answered(200, "[0]"));
    EXPECT_TRUE(answered(404, R"({"e":0})"));
    EXPECT_FALSE(answered(200, R"({"e":0})"));
    config.onConfigReplyFinished(nullptr);
}
