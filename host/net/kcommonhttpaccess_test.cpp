#include "host/net/kcommonhttpaccess.h"

#include "host/net/kxproxysetting.h"
#include "host/net/networkmanager.h"
#include "host/testing/httpresponder.h"
#include "host/testing/testruntime.h"

#include <QNetworkCookie>
#include <QNetworkCookieJar>

#include <gtest/gtest.h>

namespace
{
class Network : public testing::Test
{
protected:
    QNetworkReply* get(const QString& path) { return manager.get(QNetworkRequest(QUrl(server.url(path)))); }

    // Counts how often the access object says that it is done.
    int countDone(KCommonHttpAccess& access)
    {
        int count = 0;
        QObject::connect(&access, &KCommonHttpAccess::done, [&count] { ++count; });
        access.go();
        EXPECT_EQ(count, 0); // never inside the call
        waitUntil([&] { return count > 0; });
        runEvents(30);
        access.disconnect();
        return count;
    }

    TestRuntime runtime;
    HttpResponder server;
    NetworkManager manager;
};
} // namespace

TEST_F(Network, aWatchedReplyHasOneEnd)
{
    struct Case {
        const char* name;
        HttpAnswer answer;
        int ms;
        bool isTimeout;
        bool isError;
        QByteArray body;
    };
    const Case cases[] = {
        {"finished", {200, "fine"}, 3000, false, false, "fine"},
        {"error with a body", {500, R"({"msg": "why"})"}, 3000, false, true, R"({"msg": "why"})"},
        {"too late", {200, "late", {}, 500}, 30, true, false, ""},
        {"no time-out", {200, "late", {}, 60}, 0, false, false, "late"},
        {"dropped", {200, "", {}, 0, -1, true}, 3000, false, true, ""},
    };
    for (const Case& each : cases) {
        server.answers["/a"] = each.answer;
        KCommonHttpAccess access(get("/a"), "callbackName", each.ms);
        EXPECT_EQ(countDone(access), 1) << each.name;
        EXPECT_EQ(access.isTimeout(), each.isTimeout) << each.name;
        EXPECT_EQ(access.isNetworkError(), each.isError) << each.name;
        EXPECT_EQ(access.rawResult(), each.body) << each.name;
        EXPECT_EQ(access.callback(), "callbackName");
    }
}

TEST_F(Network, aFinishedOrMissingReplyAlsoEnds)
{
    server.answers["/a"] = {200, "fine"};
    QNetworkReply* reply = get("/a");
    ASSERT_TRUE(waitUntil([&] { return reply->isFinished(); }));
    KCommonHttpAccess late(reply, {}, 3000);
    EXPECT_EQ(countDone(late), 1);
    EXPECT_EQ(late.rawResult(), "fine");

    KCommonHttpAccess none(nullptr, {}, 3000);
    EXPECT_EQ(countDone(none), 1);
    EXPECT_TRUE(none.isNetworkError());
}

TEST_F(Network, deletingAnAccessObjectIsSilent)
{
    server.answers["/a"] = {200, "fine", {}, 50};
    int count = 0;
    const QPointer<QNetworkReply> reply = get("/a");
    auto access = std::make_unique<KCommonHttpAccess>(reply, QString(), 3000);
    QObject::connect(access.get(), &KCommonHttpAccess::done, [&] { ++count; });
    access->go();
    runEvents(10);
    access.reset();
    runEvents(100);
    EXPECT_EQ(count, 0);
    EXPECT_FALSE(reply);

    auto* inside = new KCommonHttpAccess(get("/a"), QString(), 3000);
    QObject::connect(inside, &KCommonHttpAccess::done, [&](KCommonHttpAccess* done) {
        ++count;
        delete done;
    });
    inside->go();
    EXPECT_TRUE(waitUntil([&] { return count == 1; }));
    runEvents(30);
}

TEST_F(Network, theTimerStopsAndStartsAnew)
{
    server.answers["/a"] = {200, "fine", {}, 500};
    KCommonHttpAccess access(get("/a"), {}, 350);
    EXPECT_FALSE(access.stopTimer());
    access.go();
    runEvents(50);
    EXPECT_TRUE(access.stopTimer());
    EXPECT_FALSE(access.stopTimer());
    runEvents(350);
    EXPECT_FALSE(access.isTimeout());
    access.startTimer(); // 350 more, the answer comes after 100
    int count = 0;
    QObject::connect(&access, &KCommonHttpAccess::done, [&] { ++count; });
    EXPECT_TRUE(waitUntil([&] { return count == 1; }));
    EXPECT_EQ(access.rawResult(), "fine");
}

TEST_F(Network, onlySecureAddressesAreAsked)
{
    server.answers["/a"] = {200, "fine"};
    server.answers["/to a"] = {302, "", {{"Location", "/a"}}};
    server.answers["/out"] = {302, "", {{"Location", "http://example.com/"}}};
    server.answers["/file"] = {302, "", {{"Location", "file:///etc/passwd"}}};
    server.answers["/port"] = {307, "", {{"Location", "http://127.0.0.1:1/"}}};
    const std::pair<QString, bool> cases[] = {
        {server.url("/a"), true},
        {server.url("/a", "localhost"), true},
        {server.url("/a", "bucket.localhost"), true},
        {"http://127.0.0.1:1/", false},
        {"http://example.com/", false},
        {"file:///etc/passwd", false},
        {server.url("/out"), false},
        {server.url("/file"), false},
        {server.url("/port"), false},
    };
    for (const auto& [url, isFine] : cases) {
        KCommonHttpAccess access(manager.get(QNetworkRequest(QUrl(url))), {}, 3000);
        EXPECT_EQ(countDone(access), 1) << url.toStdString();
        EXPECT_EQ(access.rawResult(), isFine ? "fine" : "") << url.toStdString();
        EXPECT_EQ(access.isNetworkError(), !isFine) << url.toStdString();
    }
    // The name it was asked under reaches the server.
    const auto byName = std::find_if(server.asked.begin(), server.asked.end(), [](const HttpAsked& asked) {
        return asked.headers["host"].startsWith("bucket.localhost:");
    });
    EXPECT_NE(byName, server.asked.end());
}

TEST_F(Network, aRedirectIsFollowed)
{
    server.answers["/a"] = {200, "fine"};
    server.answers["/to"] = {302, "", {{"Location", "/a"}}};
    KCommonHttpAccess access(get("/to"), {}, 3000);
    EXPECT_EQ(countDone(access), 1);
    EXPECT_EQ(access.rawResult(), "fine");
}

TEST_F(Network, emptyHeadersAreLeftOut)
{
    server.answers["/a"] = {200, ""};
    QNetworkRequest request(QUrl(server.url("/a")));
    for (const char* name : {"Content-Type", "Expect", "Accept", "Accept-Encoding", "Transfer-Encoding"})
        request.setRawHeader(name, "");
    for (const QByteArray verb : {"PUT", "POST"}) {
        KCommonHttpAccess access(verb == "PUT" ? manager.put(request, "data") : manager.post(request, "data"), {},
                                 3000);
        countDone(access);
        const HttpAsked asked = server.asked.last();
        EXPECT_EQ(asked.method, verb);
        EXPECT_EQ(asked.body, "data");
        for (const char* name : {"content-type", "expect", "accept", "transfer-encoding"})
            EXPECT_FALSE(asked.headers.contains(name)) << name;
        EXPECT_EQ(asked.headers["accept-encoding"], "identity");
    }
}

TEST_F(Network, loginsGoToConfiguredServicesOnly)
{
    HostConfig::instance().set(HostConfig::Section::Domains, "pomraapiquarx", "https://api.example");
    HostConfig::instance().set(HostConfig::Section::Domains, "*", "https://other.example");
    struct Spy : NetworkManager {
        using NetworkManager::createRequest;
    } spy;
    const std::pair<const char*, bool> cases[] = {{"https://api.example/x", true},
                                                  {"https://elsewhere.example/x", false}};
    for (const auto& [url, isKept] : cases) {
        QNetworkRequest request{QUrl(url)};
        request.setRawHeader("Cookie", "sid=1");
        request.setRawHeader("X-Pop-Token", "t");
        request.setRawHeader("X-Other", "o");
        QNetworkReply* reply = spy.createRequest(QNetworkAccessManager::GetOperation, request, nullptr);
        EXPECT_EQ(reply->request().hasRawHeader("Cookie"), isKept) << url;
        EXPECT_EQ(reply->request().hasRawHeader("X-Pop-Token"), isKept) << url;
        EXPECT_TRUE(reply->request().hasRawHeader("X-Other"));
        reply->abort();
        delete reply;
    }
}

TEST_F(Network, aBodyThatIsTooLargeIsAnError)
{
    manager.setLargestBody(1000);
    server.answers["/a"] = {200, QByteArray(1001, 'x')};
    KCommonHttpAccess access(get("/a"), {}, 3000);
    EXPECT_EQ(countDone(access), 1);
    EXPECT_TRUE(access.isNetworkError());
}

TEST_F(Network, theProxyNeverStandsBeforeThisMachine)
{
    KxProxySetting& setting = *KxProxySetting::instance();
    int heard = 0;
    const auto connection = QObject::connect(&setting, &KxProxySetting::proxyChange, [&] { ++heard; });
    setting.setProxyInfo({KxProxyInfo::Http, 1, "127.0.0.1", {}, {}});
    EXPECT_EQ(heard, 1);
    server.answers["/a"] = {200, "fine"};
    manager.setProxy(QNetworkProxy(KxProxySetting::adaptQtNetworkProxyType(KxProxyInfo::Http), "127.0.0.1", 1));
    KCommonHttpAccess access(get("/a"), {}, 3000);
    countDone(access);
    EXPECT_EQ(access.rawResult(), "fine");

    const QList<QNetworkProxy> outside =
        QNetworkProxyFactory::proxyForQuery(QNetworkProxyQuery(QUrl("https://example.com")));
    EXPECT_EQ(outside.first().type(), QNetworkProxy::HttpProxy);
    setting.setProxyInfo({});
    QObject::disconnect(connection);
}
