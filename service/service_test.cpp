#include "service/service_test.h"

#include "service/reading/slidecontent.h"
#include "service/secrets/codec.h"
#include "service/store/designs.h"

#include <QFileInfo>
#include <QGuiApplication>
#include <QImage>
#include <QTcpSocket>

TEST_F(OnlineService, handsOutFilesThatMatchTheirDescription)
{
    const QJsonArray records = service.post("/proxy/easy/pandov3/fetch/fileurls", {{"ids", QJsonArray{1000, 1001}}})
                                   .data()["fetchResults"]
                                   .toArray();

    ASSERT_EQ(records.size(), 2);
    for (const QJsonValue record : records) {
        const Answer file = service.get(record["mb_url"].toString());
        EXPECT_EQ(file.status, 200);
        EXPECT_EQ(QString::fromLatin1(md5(file.body)), record["md5"].toString());
        EXPECT_EQ(QString::number(file.body.size()), record["filesize"].toString());
    }
}

TEST_F(OnlineService, refusesPathsThatLeaveTheFolder)
{
    QTcpSocket socket;
    socket.connectToHost("127.0.0.1", static_cast<quint16>(service.port()));
    ASSERT_TRUE(socket.waitForConnected());
    socket.write("GET /files/../../../../../../etc/passwd HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n");
    while (socket.waitForReadyRead(2000))
        ;
    EXPECT_TRUE(socket.readAll().startsWith("HTTP/1.1 404"));
}

TEST_F(OnlineService, refusesPagesOfOthers)
{
    const QByteArray port = QByteArray::number(service.port());
    const QPair<QByteArray, int> cases[] = {{"http://127.0.0.1:" + port, 200}, {"http://pages.localhost:" + port, 200},
                                            {"http://127.0.0.1:1", 403},       {"https://example.com:" + port, 403},
                                            {"https://example.com", 403},      {"null", 403}};
    for (const auto& [origin, status] : cases)
        EXPECT_EQ(service.send("POST", "/standin/signin", R"({"user": "Ada"})", {{"Origin", origin}}).status, status)
            << origin.toStdString();
}

TEST(ServiceKeys, areMadeOnceAndReadableByTheUserAlone)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("secrets.json");
    QByteArray first;
    for (int start = 0; start < 2; ++start) {
        RunningService service(folder.path());
        EXPECT_GT(service.port(), 0);
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        const QByteArray text = file.readAll();
        if (start == 0)
            first = text;
        EXPECT_EQ(text, first);
    }
    EXPECT_EQ(QFileInfo(path).permissions() & (QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther), 0);

    const QJsonObject secrets = QJsonDocument::fromJson(first).object();
    EXPECT_EQ(secrets["aes"].toString().size(), 32);
    EXPECT_EQ(secrets["picture.iv"].toString().size(), 16);
    EXPECT_FALSE(secrets["rsa.page"].toObject()["public"].toString().isEmpty());
}

TEST_F(OnlineService, storesAnUploadOnlyWithItsPermission)
{
    QJsonObject body{{"bucket", "lumeo-service"}, {"filename", "slide.pptx"}, {"method", "PUT"}};
    const QString address = "/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token";
    EXPECT_NE(service.post(address, body).json()["result"], "ok");

    body["sig"] =
        QString::fromLatin1(md5("bucket=lumeo-servicefilename=slide.pptxmethod=PUT" + secret("sign.storage")));
    const QJsonObject token = service.post(address, body).data();
    const QString target = service.base() + '/' + token["object_key"].toString();
    const QByteArray date = token["date"].toString().toLatin1();

    EXPECT_EQ(service.send("PUT", target, "slide", {{"Date", date}, {"Authorization", "guess"}}).status, 403);
    const QByteArray permission = token["authorization"].toString().toLatin1();
    EXPECT_EQ(service.send("PUT", target, "slide", {{"Date", date}, {"Authorization", permission}}).status, 200);
    EXPECT_EQ(service.get(token["object_url"].toString()).body, "slide");
}

TEST_F(OnlineService, bendsTheNextAnswerOnly)
{
    const QString path = "/standin/signin";
    const QJsonObject person{{"user", "Ada"}};
    const QByteArray usual = service.post(path, person).body;

    service.post("/standin/next", {{"path", path}, {"status", 503}});
    service.post("/standin/next", {{"path", path}, {"cutAfter", 5}});
    EXPECT_EQ(service.post(path, person).status, 503);
    EXPECT_NE(service.post(path, person).error, QNetworkReply::NoError);
    EXPECT_EQ(service.post(path, person).body, usual);

    const QJsonArray seen = service.get("/standin/seen").json()["requests"].toArray();
    EXPECT_EQ(seen.size(), 4);
    EXPECT_EQ(seen.last()["path"], path);
    EXPECT_EQ(service.get("/standin/seen?path=/standin/signin").json()["requests"], seen);
    EXPECT_EQ(service.get("/standin/seen?path=/standin/other").json()["requests"], QJsonArray());
}

TEST(ServiceOfUsers, keepsNoRequests)
{
    qunsetenv("PANDO_TEST_SERVICE");
    const Home folder;
    RunningService service(folder.path());
    qputenv("PANDO_TEST_SERVICE", "1");
    EXPECT_EQ(service.post("/standin/signin", {{"user", "Ada"}}).status, 200);
    EXPECT_EQ(service.get("/standin/seen").status, 404);
    EXPECT_EQ(service.post("/standin/next", {{"path", "/standin/signin"}, {"status", 503}}).status, 404);
    EXPECT_EQ(service.post("/standin/signin", {{"user", "Ada"}}).status, 200);
}

TEST(DesignList, isReadNoFurtherWhenTheProgramEnds)
{
    Designs designs;
    ASSERT_TRUE(designs.load("bin/service-data"));
    designs.stopReading();
    EXPECT_TRUE(designs.all().isEmpty());
}

TEST(DesignFiles, haveListsWhoseLevelsAreSeen)
{
    Designs designs;
    ASSERT_TRUE(designs.load("bin/service-data"));
    const SlideFile file = SlideFile::open(designs.contentOf(designs.all().first())).value();
    const pugi::xml_node styles = file.root(file.master()).child("p:txStyles").child("p:bodyStyle");
    const pugi::xml_node point = styles.child("a:lvl1pPr"), below = styles.child("a:lvl2pPr");
    const auto markOf = [](const pugi::xml_node& level) {
        return level.attribute("marL").as_int() + level.attribute("indent").as_int();
    };
    const auto spaceAbove = [](const pugi::xml_node& level) {
        return level.child("a:spcBef").child("a:spcPts").attribute("val").as_int();
    };
    EXPECT_GT(markOf(below), point.attribute("marL").as_int());
    EXPECT_LT(spaceAbove(below), spaceAbove(point));
}

TEST_F(OnlineService, paintsSamplesInTheLanguageOfWhoeverAsks)
{
    const auto picture = [&](const QByteArray& language) {
        const QJsonValue set =
            service.send("POST", "/proxy/easy/pandov3/feature/stylembs", "{}", {{"Accept-Language", language}})
                .data()
                .value("slides")[0];
        return QImage::fromData(service.get(set["sids"][0]["thumbUrl"].toString()).body, "JPG");
    };
    const QImage chinese = picture("zh-CN,en");
    EXPECT_EQ(chinese.width(), 480);
    EXPECT_NE(chinese, picture("en-US,zh"));
}

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    testing::InitGoogleTest(&argc, argv);
    qputenv("PANDO_TEST_SERVICE", "1");
    return RUN_ALL_TESTS();
}

TEST_F(OnlineService, findsAnIconForEachPoint)
{
    const QByteArray key = makeRandomText(32);
    const QByteArray publicKey = QByteArray::fromBase64(secrets("rsa.20160113")["public"].toString().toLatin1());
    const auto sealed = [&](const char* text) {
        return QString::fromLatin1(sixBit(encryptAesCbc(key, QByteArray(16, '\0'), text).value().toBase64()));
    };
    const auto ask = [&](const QJsonObject& content) {
        return service.post("/proxy/easy/pandov3/fetch/aiicon",
                            {{"content", content},
                             {"kv", "20160113"},
                             {"sk", QString::fromLatin1(sixBit(encryptRsa(publicKey, key).value().toBase64()))}});
    };
    const QJsonArray icons = ask({{"10", sealed("Team")}, {"2", sealed("预算")}})
                                 .data()["fetchResults"]
                                 .toArray(); // by number: 2 comes first
    ASSERT_EQ(icons.size(), 2);
    EXPECT_TRUE(icons[0]["mb_url"].toString().contains("icon-calculator-"));
    EXPECT_TRUE(icons[1]["mb_url"].toString().contains("icon-people-"));
    const std::optional<SlideFile> file = SlideFile::open(service.get(icons[0]["mb_url"].toString()).body);
    ASSERT_TRUE(file);
    EXPECT_EQ(readSlide(*file).shapes.size(), 1);
    EXPECT_EQ(ask({{"0", "x"}}).json()["result"], "fail");
}

TEST_F(OnlineService, translatesForThoseWhoSign)
{
    const auto ask = [&](const QString& content, const QByteArray& signingKey) {
        const QByteArray told = signingKey + "=content" + content.toUtf8() + "fromautotoen1700000000";
        const QJsonObject body{{"content", content},
                               {"from", "auto"},
                               {"to", "en"},
                               {"timestamp", "1700000000"},
                               {"sign", QString(QCryptographicHash::hash(told, QCryptographicHash::Md5).toHex())}};
        return service
            .send("POST", "/v1/translate", QJsonDocument(body).toJson(), {{"appkey", secret("translate.app")}})
            .json();
    };
    EXPECT_EQ(ask("项目背景", secret("translate.sign")).value("data")["content"], "Project Background");
    EXPECT_NE(ask("项目背景", "x")["code"], 200);
}

TEST_F(OnlineService, asksEachUserOnceHowHeLikedIt)
{
    const QString path = "/proxy/orvik/api/easy/pandov3/multi/";
    for (const QJsonObject& wrong : {QJsonObject{{"score", 6}, {"source", 1}},
                                     {{"score", 3}, {"source", 7}},
                                     {{"score", 3}, {"source", 1}, {"msg", QString(801, 'x')}}})
        EXPECT_EQ(service.post(path + "feedback/add", wrong).json()["result"], "fail");
    EXPECT_FALSE(service.post(path + "distribute/limit", {}).data()["finish_exceed"].toBool(true));
    EXPECT_EQ(service.post(path + "feedback/add", {{"score", 4}, {"source", 1}}).json()["result"], "ok");
    const QJsonObject limits = service.post(path + "distribute/limit", {}).data();
    EXPECT_TRUE(limits["finish_exceed"].toBool());
    EXPECT_FALSE(limits["quit_exceed"].toBool(true));
}
