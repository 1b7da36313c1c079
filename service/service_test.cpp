// The service as its clients meet it: the program runs, and the tests talk to it over sockets.
#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QEventLoop>
#include <QFile>
#include <QFileInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QProcess>
#include <QTcpSocket>
#include <QTemporaryDir>

#include <memory>

namespace
{

QByteArray md5(const QByteArray& data)
{
    return QCryptographicHash::hash(data, QCryptographicHash::Md5).toHex();
}

struct Answer {
    int status = 0;
    QByteArray body;
    QNetworkReply::NetworkError error = QNetworkReply::NoError;
    QByteArray requestId;

    QJsonObject json() const { return QJsonDocument::fromJson(body).object(); }
    QJsonObject data() const { return json()["data"].toObject(); }
};

class RunningService
{
public:
    explicit RunningService(const QString& folder)
    {
        m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        m_process.start("bin/pando-service", {"--data", folder});
        while (!m_process.canReadLine() && m_process.waitForReadyRead(10000))
            ;
        m_port = QJsonDocument::fromJson(m_process.readLine()).object()["port"].toInt();
    }

    // Ends by itself when its input closes.
    ~RunningService()
    {
        m_process.closeWriteChannel();
        EXPECT_TRUE(m_process.waitForFinished(5000));
        EXPECT_EQ(m_process.exitCode(), 0);
    }

    int port() const { return m_port; }
    QString base() const { return "http://127.0.0.1:" + QString::number(m_port); }

    Answer send(const QByteArray& method, const QString& address, const QByteArray& body = {},
                const QList<QPair<QByteArray, QByteArray>>& headers = {})
    {
        QNetworkRequest request(address.startsWith('/') ? base() + address : address);
        request.setHeader(QNetworkRequest::ContentTypeHeader, "application/json");
        for (const auto& [name, value] : headers)
            request.setRawHeader(name, value);
        const std::unique_ptr<QNetworkReply> reply(m_network.sendCustomRequest(request, method, body));
        QEventLoop loop;
        QObject::connect(reply.get(), &QNetworkReply::finished, &loop, &QEventLoop::quit);
        loop.exec();
        return {reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt(), reply->readAll(), reply->error(),
                reply->rawHeader("X-Request-Id")};
    }

    Answer get(const QString& address) { return send("GET", address); }
    Answer post(const QString& address, const QJsonObject& body)
    {
        return send("POST", address, QJsonDocument(body).toJson());
    }

private:
    QProcess m_process;
    QNetworkAccessManager m_network;
    int m_port = 0;
};

class Service : public testing::Test
{
protected:
    QTemporaryDir folder;
    RunningService service{folder.path()};

    QByteArray secret(const QString& name) const
    {
        QFile file(folder.filePath("secrets.json"));
        EXPECT_TRUE(file.open(QIODevice::ReadOnly));
        return QJsonDocument::fromJson(file.readAll()).object()[name].toString().toLatin1();
    }
};

} // namespace

TEST_F(Service, handsOutFilesThatMatchTheirDescription)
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

TEST_F(Service, refusesPathsThatLeaveTheFolder)
{
    QTcpSocket socket;
    socket.connectToHost("127.0.0.1", static_cast<quint16>(service.port()));
    ASSERT_TRUE(socket.waitForConnected());
    socket.write("GET /files/../../../../../../etc/passwd HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n");
    while (socket.waitForReadyRead(2000))
        ;
    EXPECT_TRUE(socket.readAll().startsWith("HTTP/1.1 404"));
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

TEST_F(Service, storesAnUploadOnlyWithItsPermission)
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

TEST_F(Service, bendsTheNextAnswerOnly)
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
}

int main(int argc, char** argv)
{
    QCoreApplication application(argc, argv);
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
