#include "zenpando/web/pomra/kpomracommonhttpaccess.h"

#include "host/net/networkmanager.h"
#include "host/testing/httpresponder.h"
#include "host/testing/testruntime.h"
#include "zenpando/web/pomra/khttpaccesssseventsaccess.h"

#include <gtest/gtest.h>

namespace
{
const QByteArray content = QByteArray("{\"slides\": \"") + QByteArray(100000, 'x') + "\"}";

// As servers send it: with the header and the checksum of zlib.
QByteArray packed()
{
    return qCompress(content).mid(4);
}

class HttpAccess : public testing::Test
{
protected:
    QNetworkReply* get(const HttpAnswer& answer)
    {
        server.answers["/a"] = answer;
        QNetworkRequest request(QUrl(server.url("/a")));
        request.setRawHeader("Accept-Encoding", "deflate");
        return manager.get(request);
    }

    // How often it says that it is done, some time after the first.
    static int countDone(KPomraCommonHttpAccess& access)
    {
        int count = 0;
        QObject::connect(&access, &KPomraCommonHttpAccess::done, [&count] { ++count; });
        access.start();
        waitUntil([&] { return count > 0; });
        runEvents(60);
        access.disconnect();
        return count;
    }

    TestRuntime runtime;
    HttpResponder server;
    NetworkManager manager;
};
} // namespace

TEST_F(HttpAccess, unpacksWhatCameAsDeflate)
{
    const QByteArray whole = packed();
    const struct {
        const char* name;
        const char* encoding;
        QByteArray sent;
        QByteArray body;
    } cases[] = {
        {"with header", "deflate", whole, content},
        {"capital letters", "DEFLATE", whole, content},
        {"bare data", "deflate", whole.mid(2).chopped(4), content},
        {"without checksum", "deflate", whole.chopped(4), content},
        {"no packed data", "deflate", "{\"plain\": true}", "{\"plain\": true}"},
        {"nothing", "deflate", "", ""},
        {"other encoding", "gzip", whole, whole},
        {"several encodings", "deflate, gzip", whole, whole},
        {"none", "identity", content, content},
    };
    for (const auto& one : cases) {
        KPomraCommonHttpAccess access(get({200, one.sent, {{"Content-Encoding", one.encoding}}}), "callback", "json",
                                      3000);
        EXPECT_EQ(countDone(access), 1) << one.name;
        EXPECT_EQ(access.body(), one.body) << one.name;
        EXPECT_FALSE(access.isError()) << one.name;
    }
}

TEST_F(HttpAccess, smallBodiesDontGrowWithoutLimit)
{
    EXPECT_FALSE(inflateBody(qCompress(QByteArray(65 * 1024 * 1024, 'x')).mid(4)));
}

TEST_F(HttpAccess, endsOnce)
{
    const struct {
        const char* name;
        HttpAnswer answer;
        int ms;
        bool isError;
        bool isTimedOut;
        QNetworkReply::NetworkError code;
        const char* body;
    } cases[] = {
        {"good", {200, "fine"}, 3000, false, false, QNetworkReply::NoError, "fine"},
        {"error with a body", {500, "why"}, 3000, true, false, QNetworkReply::InternalServerError, "why"},
        {"too late", {200, "late", {}, 50}, 10, false, true, QNetworkReply::TimeoutError, ""},
        {"no time", {200, "late", {}, 50}, 0, false, true, QNetworkReply::TimeoutError, ""},
    };
    for (const auto& one : cases) {
        KPomraCommonHttpAccess access(get(one.answer), "callback", "json", one.ms);
        EXPECT_EQ(countDone(access), 1) << one.name;
        EXPECT_EQ(access.isError(), one.isError) << one.name;
        EXPECT_EQ(access.isTimedOut(), one.isTimedOut) << one.name;
        EXPECT_EQ(access.networkError(), one.code) << one.name;
        EXPECT_EQ(access.body(), one.body) << one.name;
        EXPECT_EQ(access.url(), server.url("/a")) << one.name;
    }
    KPomraCommonHttpAccess withoutReply(nullptr, {}, {}, 10);
    EXPECT_EQ(countDone(withoutReply), 1);
    EXPECT_TRUE(withoutReply.isTimedOut());
}

TEST_F(HttpAccess, deletingItEndsTheRequest)
{
    const QPointer<QNetworkReply> reply = get({200, "late", {}, 2000});
    auto access = std::make_unique<KPomraCommonHttpAccess>(reply, QString(), QString(), 3000);
    access->start();
    access.reset();
    EXPECT_TRUE(waitUntil([&] { return !reply; }, 1000));
}

TEST_F(HttpAccess, tellsTheEventsOfAStream)
{
    HttpAnswer answer;
    answer.body = "event: news\ndata: one\n\nid: 7\ndata:two\n\n";
    QStringList all;
    KHttpAccessSSEventsAccess access(get(answer), {}, "json", 5000, &all);
    QStringList told;
    QObject::connect(&access, &KHttpAccessSSEventsAccess::ssEvent, [&](const QStringList& events) { told += events; });
    EXPECT_EQ(countDone(access), 1);
    EXPECT_EQ(told, (QStringList{" one\n", "two\n"}));
    EXPECT_EQ(all, told);
}
