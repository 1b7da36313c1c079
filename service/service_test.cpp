// The service as its clients meet it: the program runs, and the tests talk to it over sockets.
#include "service/reading/slidecontent.h"
#include "service/secrets/codec.h"
#include "service/store/designs.h"

#include <gtest/gtest.h>

#include <QCryptographicHash>
#include <QDir>
#include <QEventLoop>
#include <QFile>
#include <QFileInfo>
#include <QGuiApplication>
#include <QImage>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QProcess>
#include <QTcpSocket>
#include <QTemporaryDir>

#include <openssl/evp.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

#include <memory>

namespace
{

QByteArray md5(const QByteArray& data)
{
    return QCryptographicHash::hash(data, QCryptographicHash::Md5).toHex();
}

QByteArray sixBit(const QByteArray& data)
{
    static const char alphabet[] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz-_";
    QByteArray text;
    for (int bit = 0; bit < data.size() * 8; bit += 6) {
        int value = 0;
        for (int i = 0; i < 6 && bit + i < data.size() * 8; ++i)
            value |= (data[(bit + i) / 8] >> ((bit + i) % 8) & 1) << i;
        text += alphabet[value];
    }
    return text;
}

// A description as clients send it: encrypted with a key of its own, and that with the service's public key.
QByteArray seal(const QByteArray& payload, const QByteArray& publicKey)
{
    const QByteArray key(32, 'k');
    const QByteArray iv(16, '\0');
    const auto bytes = [](const QByteArray& data) { return reinterpret_cast<const unsigned char*>(data.constData()); };

    QByteArray info(payload.size() + 32, '\0');
    auto* out = reinterpret_cast<unsigned char*>(info.data());
    int length = 0, last = 0;
    EVP_CIPHER_CTX* cipher = EVP_CIPHER_CTX_new();
    EVP_EncryptInit_ex(cipher, EVP_aes_256_cbc(), nullptr, bytes(key), bytes(iv));
    EVP_EncryptUpdate(cipher, out, &length, bytes(payload), payload.size());
    EVP_EncryptFinal_ex(cipher, out + length, &last);
    EVP_CIPHER_CTX_free(cipher);
    info.truncate(length + last);

    const unsigned char* der = bytes(publicKey);
    EVP_PKEY* rsa = d2i_PUBKEY(nullptr, &der, publicKey.size());
    EVP_PKEY_CTX* context = EVP_PKEY_CTX_new(rsa, nullptr);
    EVP_PKEY_encrypt_init(context);
    EVP_PKEY_CTX_set_rsa_padding(context, RSA_PKCS1_OAEP_PADDING);
    QByteArray wrapped(EVP_PKEY_size(rsa), '\0');
    std::size_t size = wrapped.size();
    EVP_PKEY_encrypt(context, reinterpret_cast<unsigned char*>(wrapped.data()), &size, bytes(key), key.size());
    EVP_PKEY_CTX_free(context);
    EVP_PKEY_free(rsa);
    return sixBit("guid=1\r\nkv=20160113\r\nsk=" + wrapped.toBase64() + "\r\ninfo=" + info.toBase64());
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
        while (!m_process.canReadLine() && m_process.waitForReadyRead(Long))
            ;
        m_port = QJsonDocument::fromJson(m_process.readLine()).object()["port"].toInt();
    }

    // Ends by itself when its input closes.
    ~RunningService()
    {
        m_process.closeWriteChannel();
        EXPECT_TRUE(m_process.waitForFinished(Long));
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
    static constexpr int Long = 60000; // ms, on a busy machine

    QProcess m_process;
    QNetworkAccessManager m_network;
    int m_port = 0;
};

struct Home : QTemporaryDir {
    Home() { QFile::copy("bin/testing/secrets.json", filePath("secrets.json")); }
};

class Service : public testing::Test
{
protected:
    Home folder;
    RunningService service{folder.path()};

    QJsonValue secrets(const QString& name) const
    {
        QFile file(folder.filePath("secrets.json"));
        EXPECT_TRUE(file.open(QIODevice::ReadOnly));
        return QJsonDocument::fromJson(file.readAll()).object()[name];
    }
    QByteArray secret(const QString& name) const { return secrets(name).toString().toLatin1(); }

    Answer recognise(const QJsonObject& description)
    {
        const QByteArray key = QByteArray::fromBase64(secrets("rsa.20160113")["public"].toString().toLatin1());
        return service.send("POST", "/proxy/orvik/api/recognition/api/recognition/upinfo",
                            seal(QJsonDocument(description).toJson(), key));
    }

    QJsonArray match(const QString& structure, const QJsonObject& more = {})
    {
        QJsonObject body = more;
        body["structObjKey"] = structure;
        QJsonArray designs;
        for (const QJsonValue result :
             service.post("/proxy/orvik/api/easy/pandov3/match/features/v2", body).data()["fetchResults"].toArray())
            designs.append(result["group"].toArray().first());
        return designs;
    }

    QString upload(const QByteArray& file)
    {
        const QByteArray digest = md5(file);
        const QByteArray text = "zq-zr4-content-md5=" + digest + "zq-zr4-filename=slide.pptx" + secret("sign.storage");
        const Answer answer =
            service.send("PUT", "/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload", file,
                         {{"zq-zr4-content-md5", digest},
                          {"zq-zr4-filename", "slide.pptx"},
                          {"zq-zr4-sig", QCryptographicHash::hash(text, QCryptographicHash::Sha256).toHex()}});
        return answer.data()["objectKey"].toString();
    }
};

QJsonObject textShape(int id, double top, const QStringList& lines, int placeholder = 0)
{
    QJsonArray text;
    for (const QString& line : lines)
        text.append(QJsonObject{{"charCount", line.size()}, {"data", line}, {"outLine", 0}});
    QJsonObject shape{{"shapeID", id}, {"shapeType", 17}, {"left", 60}, {"top", top}, {"width", 800}, {"height", 60}};
    shape["text"] = text;
    if (placeholder)
        shape["placeholderType"] = placeholder;
    return shape;
}

QJsonObject slideOf(const QJsonArray& shapes)
{
    return {{"slideCount", 5},
            {"slide",
             QJsonObject{{"slideID", 257}, {"slideIndex", 3}, {"width", 960}, {"height", 540}, {"shapes", shapes}}}};
}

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

TEST_F(Service, offersDiagramsWhoseShapesAllBelongToThem)
{
    for (const QString screen : {"16:9", "4:3"}) {
        QHash<int, int> itemsOf;
        QHash<int, int> stylesFor;
        QJsonArray ids;
        for (const QJsonValue diagram :
             service.post("/proxy/zqsuitmb/quibo/v1/diagram/list", {{"screen", screen}}).data()["diagrams"].toArray()) {
            const int items = diagram["items"].toInt();
            ids.append(diagram["templateInfo"]["id"].toString());
            itemsOf.insert(ids.last().toString().toInt(), items);
            ++stylesFor[items];
        }
        for (int items = 2; items <= 6; ++items)
            EXPECT_GE(stylesFor[items], 5) << screen.toStdString() << items;

        const QJsonArray records = service.post("/proxy/zqsuitmb/quibo/v1/diagram/fileurls", {{"ids", ids}, {"app", 3}})
                                       .data()["fetchResults"]
                                       .toArray();
        ASSERT_EQ(records.size(), ids.size());
        for (const QJsonValue record : records) {
            const std::optional<SlideFile> file = SlideFile::open(service.get(record["mb_url"].toString()).body);
            ASSERT_TRUE(file);
            int headings = 0;
            for (const SlideShape& shape : readSlide(*file).shapes) {
                EXPECT_TRUE(shape.unitType.contains('_')) << record["mb_url"].toString().toStdString();
                headings += shape.unitType.endsWith("_h_a");
            }
            EXPECT_EQ(headings, itemsOf[record["id"].toInt()]);
        }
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

TEST_F(Service, refusesPagesOfOthers)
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

TEST_F(Service, offersDesignsThatFitTheSlide)
{
    struct Case {
        QJsonArray shapes;
        QString type;
        int items;
    };
    const QString line = "A sentence that is long enough to be no heading at all";
    const Case cases[] = {
        {{textShape(2, 30, {"Plans"}, 1), textShape(3, 130, {line, line, line}, 2)}, "text", 3},
        {{textShape(2, 30, {"Contents"}, 1), textShape(3, 130, {"One", "Two", "Three", "Four"}, 2)}, "contents", 4},
        {{textShape(2, 200, {"Second part"}, 1)}, "sectionTitle", 0},
        {{textShape(2, 30, {"Plans"}, 1), textShape(3, 130, {QString(line + ", and ").repeated(4)}, 2)}, "text", 0},
        {{textShape(2, 30, {"Plans"}, 1), textShape(3, 130, {line, line, line, line, line, line, line}, 2)}, "text", 7},
    };
    for (const Case& one : cases) {
        const QJsonObject reading = recognise(slideOf(one.shapes)).json();
        EXPECT_EQ(reading["data"][0]["label"]["OVO_VQ_SLIDE_TYPE"].toString(), one.type);

        const QJsonArray designs = match(reading["cache_key"].toString());
        EXPECT_GE(designs.size(), 8);
        EXPECT_NE(designs.first(), designs.last());
        for (const QJsonValue design : designs) {
            const std::optional<SlideFile> file = SlideFile::open(service.get(design["url"].toString()).body);
            ASSERT_TRUE(file);
            QSet<QString> items; // none where one place takes the whole list
            for (const SlideShape& shape : readSlide(*file).shapes)
                if (shape.unitType == "l_h_f" || shape.unitType == "l_t")
                    items.insert(shape.unitIndex);
            EXPECT_TRUE(items.isEmpty() || items.size() == one.items) << design["url"].toString().toStdString();
        }
    }
}

TEST_F(Service, refusesADescriptionSealedForAnotherKey)
{
    const QByteArray key = QByteArray::fromBase64(secrets("rsa.page")["public"].toString().toLatin1());
    const Answer answer = service.send("POST", "/proxy/orvik/api/recognition/api/recognition/upinfo", seal("{}", key));
    EXPECT_NE(answer.json()["code"], "2000");
}

TEST_F(Service, carriesWordsEmphasisAndPicturesIntoADesign)
{
    // The slide to beautify: one of the designs, written on by the user.
    const QJsonObject picture{{"shapeID", 4}, {"shapeType", 13}, {"left", 500},
                              {"top", 220},   {"width", 360},    {"height", 270}};
    const QString structure =
        recognise(slideOf({textShape(2, 30, {"Year"}, 1),
                           textShape(3, 130,
                                     {"Spring: we sow all that the seed bank has", "Summer: we water the beds in turns",
                                      "Autumn: we reap and share the harvest"},
                                     2),
                           picture}))
            .json()["cache_key"]
            .toString();
    const QJsonArray all = match(structure, {{"pageNum", 100}});
    const auto headed = std::find_if(all.begin(), all.end(), [](const QJsonValue& design) {
        return design["arrangement"].toString().endsWith("-picture");
    });
    ASSERT_NE(headed, all.end());
    const QJsonValue first = *headed;
    std::optional<SlideFile> slide = SlideFile::open(service.get(first["url"].toString()).body);
    ASSERT_TRUE(slide);
    QStringList written;
    for (const SlideShape& shape : readSlide(*slide).shapes) {
        if (shape.unitType != "a" && shape.unitType != "l_h_a" && shape.unitType != "l_h_f")
            continue;
        written += "Words & more " + QString::number(written.size());
        pugi::xml_node run = shape.node.child("p:txBody").child("a:p").child("a:r");
        run.child("a:t").text() = written.last().toUtf8().constData();
        run.child("a:rPr").append_attribute("i") = "1";
    }
    ASSERT_EQ(written.size(), 7);

    const QString key = upload(slide->save());
    const QJsonArray designs = match(key, {{"pageNum", 8}});
    ASSERT_GE(designs.size(), 8);
    for (const QJsonValue design : designs) {
        const QJsonObject task{{"templateInfo", design}, {"userSlideObjectKey", key}, {"genFile", true}};
        const QJsonObject done =
            service.post("/proxy/orvik/api/service/task/applysmartlayout", {{"data", task}}).data();
        const QString url = service
                                .post("/proxy/quibo-beautify/beautify/v1/download/pomra_simpleeasy",
                                      {{"dlVoucher", done["dl_voucher"]}})
                                .data()["url"]
                                .toString();
        const std::optional<SlideFile> result = SlideFile::open(service.get(url).body);
        ASSERT_TRUE(result);

        QStringList slanted;
        int pictures = 0;
        for (const SlideShape& shape : readSlide(*result).shapes) {
            pictures += shape.kind == SlideShape::Kind::Picture;
            for (const SlideLine& line : shape.lines)
                if (line.paragraph.child("a:r").child("a:rPr").attribute("i").as_bool())
                    slanted += line.text;
        }
        slanted.sort();
        EXPECT_EQ(slanted, written);
        EXPECT_EQ(pictures, 1);
    }
}

TEST_F(Service, splitsOneTextIntoItems)
{
    const auto split = [&](const QStringList& lines) {
        const QByteArray key = QByteArray::fromBase64(secrets("rsa.20160113")["public"].toString().toLatin1());
        return service.send("POST", "/proxy/biz/api/recognition/split_text_diagram",
                            seal(QJsonDocument(textShape(7, 130, lines)).toJson(), key));
    };
    const QJsonArray units =
        split({"We sow in March. We water in June. We reap in August."}).data()["shapes"].toArray();
    ASSERT_EQ(units.size(), 3);
    EXPECT_EQ(units[1]["shape_id"], QJsonArray{7});
    EXPECT_EQ(units[1]["text_range"][0][0][0], 17);
    EXPECT_NE(split({"One word"}).json()["code"], "2000");

    // Every word has a place in a diagram, also what leads to the points.
    const QJsonArray led = split({"The common issues are:", "Leave", "Pay", "Hours"}).data()["shapes"].toArray();
    ASSERT_EQ(led.size(), 4);
    QJsonArray ids;
    for (const QJsonValue one : led)
        ids.append("1*" + one["label"]["OVO_VQ_UNIT_TYPE"].toString() + '*' +
                   one["label"]["OVO_VQ_UNIT_INDEX"].toString());
    EXPECT_EQ(ids, (QJsonArray{"1*l_h_a*1_1_1", "1*l_h_f*1_2_1", "1*l_h_f*1_3_1", "1*l_h_f*1_4_1"}));
    const QJsonObject info{{"units", QJsonObject{{"uid", ids}, {"cCnt", QJsonArray{22, 5, 3, 5}}}}};
    const QJsonArray offers =
        service.post("/proxy/quibo-beautify/diagram/v1/match/diag/by_cat_name", {{"diagramInfo", info}})
            .data()["fetchResults"]
            .toArray();
    ASSERT_FALSE(offers.isEmpty());
    for (const QJsonValue offer : offers)
        EXPECT_EQ(offer["structure"], "centre");
}

TEST_F(Service, readsTheTextOfABoxForStyles)
{
    const QByteArray key = QByteArray::fromBase64(secrets("rsa.20160113")["public"].toString().toLatin1());
    const QJsonObject reading = service
                                    .send("POST", "/proxy/biz/api/recognition/quick_text",
                                          seal(QJsonDocument(textShape(7, 130, {"1. Sow", "2. Water"})).toJson(), key))
                                    .json();
    EXPECT_EQ(reading["code"], "2000");
    EXPECT_EQ(reading["data"]["shape_id"], 7);
    EXPECT_EQ(reading["data"]["type"], "MultPara");
    EXPECT_EQ(service.send("POST", "/proxy/biz/api/recognition/quick_text", "x").json()["code"], "4000");
}

TEST_F(Service, offersStylesForEachKindOfText)
{
    QSet<int> types;
    for (const QString kind : {"CoverTitle", "BottomTitle", "TextTitle", "OtherTitle", "SmallTextTitle", "OtherText",
                               "MultPara", "MultOutline", "MultPara_icon", "MultOutline_icon"}) {
        SCOPED_TRACE(kind.toStdString());
        const QJsonArray styles =
            service.post("/beautify/textbox/v1/styles", {{"textboxType", kind}}).json()["data"].toArray();
        EXPECT_GE(styles.size(), 8);
        EXPECT_EQ(styles[0]["type"].toInt() >= 8, kind.endsWith("_icon")) << "marks come first, and only for points";
        for (const QJsonValue style : styles)
            types.insert(style["type"].toInt());
    }
    EXPECT_EQ(types.size(), 11);
    EXPECT_EQ(service.post("/beautify/textbox/v1/styles", {{"textboxType", "Poem"}}).json()["result"], "fail");

    const QJsonValue style =
        service.post("/beautify/textbox/v1/styles", {{"textboxType", "MultPara_icon"}}).json().value("data")[0];
    const QJsonValue file = service.post("/proxy/easy/pandov3/fetch/fileurls", {{"ids", QJsonArray{style["id"]}}})
                                .data()
                                .value("fetchResults")[0];
    EXPECT_TRUE(SlideFile::open(service.get(file["mb_url"].toString()).body));
    EXPECT_EQ(service.get(style["thumbUrl"].toString()).status, 200);
}

TEST_F(Service, tellsARefusalFromAFailure)
{
    QJsonArray designs;
    for (const QJsonValue design :
         match(recognise(slideOf({textShape(2, 200, {"Part two"}, 1)})).json()["cache_key"].toString()))
        if (design["look"] != "own")
            designs.append(design);
    std::optional<SlideFile> slide = SlideFile::open(service.get(designs.first()["url"].toString()).body);
    const auto apply = [&](const QString& title, const QString& wrongKey = {}) {
        for (const SlideShape& shape : readSlide(*slide).shapes)
            if (shape.unitType == "a")
                shape.node.child("p:txBody").child("a:p").child("a:r").child("a:t").text() = qPrintable(title);
        const QJsonObject task{{"templateInfo", designs[1]}, {"userSlideObjectKey", upload(slide->save()) + wrongKey}};
        return service.post("/proxy/orvik/api/service/task/applysmartlayout", {{"data", task}});
    };
    EXPECT_EQ(apply("Part two").json()["result"], "ok");
    EXPECT_EQ(apply(QString("Far too long. ").repeated(200)).json()["refused"], true);
    const QJsonObject failure = apply("Part two", "x").json();
    EXPECT_EQ(failure["result"], "fail");
    EXPECT_FALSE(failure.contains("refused"));

    service.post("/standin/next", {{"path", "/proxy/orvik/api/service/task/applysmartlayout"}, {"status", 503}});
    EXPECT_EQ(apply("Part two").status, 503);
}

TEST_F(Service, showsTheUsersSlideInEachDesign)
{
    const QString structure = recognise(slideOf({textShape(2, 200, {"Part two"}, 1)})).json()["cache_key"].toString();
    const QJsonObject design = match(structure).first().toObject();
    const QString key = upload(service.get(design["url"].toString()).body);
    EXPECT_EQ(QImage::fromData(service.get(design["thumbUrl"].toString()).body, "JPG").width(), 480);
    for (const QSize size : {QSize(320, 180), QSize(200, 200)}) {
        const QString address = QString("/%1/%2X%3.jpg").arg(key).arg(size.width()).arg(size.height());
        EXPECT_EQ(QImage::fromData(service.get(address).body, "JPG").size(), size);
    }
}

TEST_F(Service, tellsWhichSetsCanDressAWholeDeck)
{
    const QJsonArray sets = service.post("/proxy/easy/pandov3/feature/stylembs", {}).data()["slides"].toArray();
    EXPECT_GT(sets.size(), 1);
    for (const QJsonValue set : sets)
        EXPECT_EQ(set["hasLook"].toBool(), set["name"] != "Plain") << set["name"].toString().toStdString();
}

TEST_F(Service, paintsSamplesInTheLanguageOfWhoeverAsks)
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

TEST_F(Service, keepsEachUsersSchemesForGood)
{
    const QString path = "/user/my_resource/v1/color_scheme/";
    QJsonObject scheme{{"name", "Mine"}, {"back_ground", 4}};
    for (int number = 1; number <= 12; ++number)
        scheme[QString("color%1").arg(number)] = "#00ff7f";
    const auto with = [&](const QString& key, const QJsonValue& value) {
        QJsonObject changed = scheme;
        changed[key] = value;
        return changed;
    };
    for (const QJsonObject& bad : {with("name", " "), with("back_ground", 5), with("color12", "red")})
        EXPECT_NE(service.post(path + "add", bad).json()["code"], 0);
    EXPECT_NE(service.post("/user/font_group/v1/create", {{"group_name", "No fonts"}}).json()["code"], 0);
    EXPECT_NE(service.send("DELETE", "/user/font_group/v1/del/1").json()["code"], 0);

    const QJsonValue first = service.post(path + "add", scheme).data()["id"];
    const QJsonValue gone = service.post(path + "add", scheme).data()["id"];
    EXPECT_NE(service.post(path + "del", {{"ids", QJsonArray{first, "77"}}}).json()["code"], 0);
    EXPECT_EQ(service.post(path + "del", {{"ids", QJsonArray{gone}}}).json()["code"], 0);
    EXPECT_NE(service.post(path + "update", with("id", gone)).json()["code"], 0);
    service.send("POST", path + "add", QJsonDocument(scheme).toJson(), {{"X-Pop-Token", "ada"}});

    RunningService restarted(folder.path());
    const QJsonValue next = restarted.post(path + "add", scheme).data()["id"];
    EXPECT_NE(next, gone);
    EXPECT_EQ(restarted.get(path + "list").json()["data"], (QJsonArray{with("id", next), with("id", first)}));
    EXPECT_EQ(restarted.send("GET", path + "list", {}, {{"Cookie", "a=b; sid=ada"}}).json()["data"].toArray().size(),
              1);
}

TEST_F(Service, findsColoursAndFontsByWords)
{
    const QString path = "/proxy/smart-color/api/search/v1/random";
    const std::pair<const char*, const char*> words[] = {{"red", "红色"},   {"orange", "橙色"}, {"yellow", "黄色"},
                                                         {"green", "绿色"}, {"blue", "蓝色"},   {"purple", "紫色"}};
    for (const auto& [english, chinese] : words)
        for (const char* word : {english, chinese}) {
            const QJsonArray records =
                service.post(path, {{"color_tags", QJsonArray{QString::fromUtf8(word)}}}).data()["records"].toArray();
            ASSERT_EQ(records.size(), 12);
            EXPECT_EQ(records[0]["color_tags"][0], english) << word;
        }
    const QJsonArray greens = service.post(path, {{"color_tags", QJsonArray{"green"}}}).data()["records"].toArray();
    for (int accent = 4; accent < 7; ++accent) {
        const QColor color('#' + greens[0]["colors"][accent].toString());
        EXPECT_GT(color.green(), color.red()) << accent;
        EXPECT_GE(color.green(), color.blue()) << accent;
    }
    EXPECT_EQ(service.post(path, {{"color_tags", QJsonArray{"shiny"}}}).data()["records"].toArray().size(), 12);
    const QJsonObject first = service.post(path, {}).data()["records"].toArray()[0].toObject();
    EXPECT_TRUE(service.get(QString("/storage/svg/20230626/%1.svg").arg(first["id"].toInt())).body.contains("<svg"));

    const QJsonArray fonts =
        service.post("/proxy/smart-font/api//search/v1/random", {{"keyword", "cartoon "}}).data()["records"].toArray();
    EXPECT_EQ(fonts[0]["tags"][0], "cartoon");

    // "Another one, please"
    const std::pair<QString, const char*> lists[] = {{path, "records"},
                                                     {"/proxy/smart-font/api//search/v1/random", "records"},
                                                     {"/proxy/orvik/api/easy/v3/stylembs/aiExpSource", "slides"}};
    for (const auto& [any, list] : lists) {
        const auto first = [&, any = any, list = list] {
            return service.post(any, {}).data()[QLatin1String(list)].toArray()[0].toObject();
        };
        EXPECT_TRUE(first() != first()) << any.toStdString();
    }
}

TEST_F(Service, offersLightLooksWithLightCovers)
{
    const QJsonObject wish{{"filter", QJsonObject{{"colorTags", QJsonArray{"white"}}}}};
    const QJsonArray looks =
        service.post("/proxy/orvik/api/easy/v3/stylembs/aiExpSource", wish).data()["slides"].toArray();
    Designs designs;
    ASSERT_TRUE(designs.load("bin/service-data"));
    for (int card = 0; card < 4; ++card) {
        const int look = looks[card]["tdx"].toInt();
        QJsonArray units;
        for (const char* unit : {"256*a*1", "256*b*1", "256*d*1"})
            units.append(unit);
        const QJsonObject group{{"uid", units}, {"cCnt", QJsonArray{20, 20, 0}}, {"pCnt", QJsonArray{1, 1, 0}}};
        const QJsonObject slide{{"regType", "normal"}, {"regIndex", 0}, {"units", QJsonArray{group}}};
        const QJsonArray fitting = service
                                       .post("/proxy/orvik/api/easy/pandov3/match/supporting",
                                             {{"tdx", look}, {"stp", "title"}, {"slideInfos", QJsonArray{slide}}})
                                       .data()["fetchResults"]
                                       .toArray();
        const Design* cover = designs.byFile(fitting[0]["dlInfo"].toString());
        ASSERT_TRUE(cover) << look;
        EXPECT_EQ(cover->takes, "picture");
        EXPECT_TRUE(cover->place("title")->ink.startsWith("tx")) << look;

        // Where none fits the slide, clients take one of these.
        const QJsonObject pages{{"catTdxs", QJsonArray{looks[card]}}, {"stps", QJsonArray{"title"}}};
        const QJsonArray others =
            service.post("/proxy/orvik/api/easy/pandov3/sm/fetch/supporting", pages).data()["slides"].toArray();
        EXPECT_FALSE(others.isEmpty());
        for (const QJsonValue other : others)
            EXPECT_TRUE(designs.byId(other["id"].toInt())->place("title")->ink.startsWith("tx")) << look;
    }
}

TEST_F(Service, offersColorsAndFontsForADeck)
{
    const QString colors = "/proxy/smart-color/api/search/v1/";
    const QJsonArray schemes =
        service.post(colors + "list", {{"colors", QJsonArray{"#1b2a41"}}}).data()["records"].toArray();
    ASSERT_GT(schemes.size(), 48);
    EXPECT_EQ(schemes[0]["colors"].toArray().size(), 12);
    EXPECT_EQ(service.post(colors + "generate", {{"colors", QJsonArray{"#ffffff"}}}).data()["records"].toArray().size(),
              8);
    EXPECT_EQ(service.post(colors + "generate", {{"colors", QJsonArray{"no colour"}}}).json()["result"], "fail");

    const QString used = "/user/lateuse/v1/smart_color";
    for (int at : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 3})
        EXPECT_EQ(service.post(used, {{"moban_id", schemes[at]["id"]}}).json()["code"], 0);
    EXPECT_EQ(service.post(used, {{"moban_id", 5}}).json()["code"], 1);
    const QJsonArray last = service.get(used).data()["records"].toArray();
    ASSERT_EQ(last.size(), 12);
    EXPECT_EQ(last[0]["id"], schemes[3]["id"]);
    EXPECT_EQ(last[11]["id"], schemes[1]["id"]);

    const QJsonArray pairs = service.post("/proxy/smart-font/api/search/v1/list", {}).data()["records"].toArray();
    ASSERT_GE(pairs.size(), 12);
    const auto files = [&](const QString& resource, const QJsonValue& id) {
        const QJsonObject body{{"ids", QJsonArray{QJsonObject{{"id", id}}}}};
        return service.post("/download/v2/adapter/" + resource, body).data()["lists"].toArray();
    };
    int fetched = 0;
    for (const QJsonValue pair : pairs) {
        EXPECT_EQ(service.get(pair["thumb_medium_url"].toString()).status, 200);
        const QJsonArray group = files("font_scheme/0", pair["id"]).first().toObject()["rely_file_list"].toArray();
        ASSERT_EQ(group.size(), 4);
        for (int use = 0; use < 4; ++use) {
            const QJsonValue font = pair["fonts"][use];
            EXPECT_EQ(font["use_type"], use + 1);
            EXPECT_EQ(group[use]["resource_name"], font["name"]);
            if (font["font_type"] != 1)
                continue;
            ++fetched;
            const QJsonValue file = files("cloudfont/2", font["id"]).first();
            EXPECT_EQ(md5(service.get(file["storage_url"].toString()).body), file["md5"].toString().toLatin1());
        }
    }
    EXPECT_EQ(fetched, 4);
    EXPECT_TRUE(files("cloudfont/2", 7).isEmpty());
    EXPECT_TRUE(files("font_scheme/0", 7).isEmpty());
}

TEST_F(Service, tellsEachStepOfMakingATheme)
{
    const QString path = "/beautify/service/task/convertthemetemplate";
    EXPECT_TRUE(service.post(path, {{"user_pptx_object_key", "none"}}).body.contains("40412"));
    EXPECT_TRUE(service.post(path, {{"user_pptx_object_key", upload("no presentation")}}).body.contains("40414"));

    const QString drive = folder.filePath("drive/7/42.pptx");
    QDir().mkpath(QFileInfo(drive).path());
    ASSERT_TRUE(QFile::copy("bin/service-data/house-style.pptx", drive));
    const Answer stream = service.post(path, {{"cloud_file_id", 42}, {"cloud_file_group_id", 7}});
    QStringList types;
    QString address;
    for (const QByteArray& line : stream.body.split('\n')) {
        const QJsonObject event = QJsonDocument::fromJson(line.mid(5)).object();
        if (event.isEmpty())
            continue;
        EXPECT_EQ(event["msg"], "success");
        types.append(event["type"].toString());
        if (const QString url = event["data"].toObject()["file_url"].toString(); !url.isEmpty())
            address = url;
    }
    EXPECT_EQ(types.size(), 13);
    EXPECT_EQ(types.value(12), "finish");
    EXPECT_GT(service.get(address).body.size(), 10000);

    EXPECT_EQ(service.get("/api/v5/files/42/metadata").json()["fileinfo"].toObject()["fsha"].toString().size(), 40);
    const QString remove = "/proxy/tools/api/cloud/v1/delete_file";
    EXPECT_EQ(service.post(remove, {{"group_id", 7}, {"file_id", 42}}).json()["result"], "ok");
    EXPECT_EQ(service.post(remove, {{"group_id", 7}, {"file_id", 42}}).json()["msg"], "fileNotExists");
    EXPECT_EQ(service.get("/api/v5/files/42/metadata").status, 404);
}

TEST_F(Service, takesOnlyChoicesForWholeDecksThatThereAre)
{
    QFile talk("bin/samples/talk-en-16x9.pptx");
    ASSERT_TRUE(talk.open(QIODevice::ReadOnly));
    const QString key = upload(talk.readAll());
    const QString path = "/proxy/orvik/api/easy/pandov3/multi/deck/";
    const QJsonObject offers = service.post(path + "options", {{"objectKey", key}}).data();
    EXPECT_EQ(offers["slides"].toArray().size(), 14);
    EXPECT_EQ(offers["looks"].toArray().size(), 8);
    const QJsonArray plans =
        service.post(path + "options", {{"objectKey", key}, {"slide", 3}}).data()["designs"].toArray();
    ASSERT_GE(plans.size(), 4);

    QJsonObject choice{{"objectKey", key}};
    choice["slides"] = QJsonArray{QJsonObject{{"index", 3}, {"sid", plans[1]["sid"]}}};
    const QJsonObject result = service.post(path + "apply", choice).data();
    ASSERT_EQ(result["slides"].toArray().size(), 1);
    EXPECT_EQ(result["slides"][0]["index"].toInt(-1), 3);
    EXPECT_FALSE(QImage::fromData(service.get(result["slides"][0]["picture"].toString()).body).isNull());

    const QJsonObject wrong[] = {{{"objectKey", "none"}},
                                 {{"objectKey", key}, {"skin", "None"}},
                                 {{"objectKey", key}, {"layout", "none"}},
                                 {{"objectKey", key}, {"color", QJsonArray{"#102030"}}},
                                 {{"objectKey", key}, {"slides", QJsonArray{QJsonObject{{"index", 99}}}}}};
    for (const QJsonObject& body : wrong)
        EXPECT_EQ(service.post(path + "apply", body).json()["result"], "fail")
            << QJsonDocument(body).toJson().constData();
}

TEST_F(Service, findsAnIconForEachPoint)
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

TEST_F(Service, translatesForThoseWhoSign)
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

TEST_F(Service, makesADiagramOfTextsThatOnlyItCanRead)
{
    const auto pair = secrets("rsa.ai").toObject();
    const auto key = makeRandomText(32);
    const QByteArray wrapped =
        encryptRsa(QByteArray::fromBase64(pair["public"].toString().toLatin1()), key).value().toBase64();
    const QByteArray texts = R"({"data_version":1,"text_list":[{"content":"Open it"},{"content":"Clean it"}]})";
    const QByteArray sealed = encryptAesCbc(key, QByteArray(16, '\0'), texts).value().toBase64();
    const QString recognise = "/beautify/structppt/s/pomra/generate/diagram/recognize/v2";
    const QList<QByteArray> lines =
        service.post(recognise, {{"encrypted_text", sealed.data()}, {"encrypted_aes_key", wrapped.data()}})
            .body.trimmed()
            .split('\n');
    const QJsonObject found = QJsonDocument::fromJson(lines.last())["data"].toObject();
    ASSERT_EQ(found["diagram_item_cnt"], 2);

    const QJsonObject line{{"left", 60}, {"top", 100}, {"width", 380}, {"height", 30}};
    const QJsonObject inLine{{"encrypted_diagram", found["encrypted_diagram"]},
                             {"encrypted_aes_key", found["encrypted_aes_key"]},
                             {"area", line}};
    EXPECT_EQ(service.post("/proxy/orvik/api/structppt/s/pomra/generate/diagram", inLine).json()["code"], 10600)
        << "too low for any";

    const QJsonObject offers = service
                                   .post("/deliver/meta/v1/rec", {{"position", "WBZTS1001"},
                                                                  {"token", found["encrypted_aes_key"]},
                                                                  {"encrypt_data", found["encrypted_diagram"]}})
                                   .data();
    const QJsonObject offer = offers["items"][0].toObject();
    EXPECT_EQ(service.get(offer["thumb_url"].toString()).status, 200);

    QJsonObject wish = found;
    wish["diagram_id"] = offer["id"];
    const QByteArray order = QJsonDocument(QJsonObject{{"beauty_business", wish}}).toJson(QJsonDocument::Compact);
    const auto token = [&](const QByteArray& text) {
        return encryptAesEcb(secret("ecb"), text).value_or(QByteArray()).toBase64();
    };
    const QString path = "/download/pre/v2/token/beauty/diagram_slide";
    EXPECT_NE(service.send("POST", path, order, {{"caller", "pc_windows"}, {"token", token("{}")}}).json()["code"], 0);
    const QJsonObject answer =
        service.send("POST", path, order, {{"caller", "pc_windows"}, {"token", token(order)}}).data();
    const QString url = QJsonDocument::fromJson(answer["dl_voucher"].toString().toUtf8())["url"].toString();
    const std::optional<SlideFile> file = SlideFile::open(service.get(url).body);
    ASSERT_TRUE(file);
    QStringList said;
    for (const SlideShape& shape : readSlide(*file).shapes)
        said += shape.text();
    EXPECT_TRUE(said.contains("Open it") && said.contains("Clean it"));
}

TEST_F(Service, asksEachUserOnceHowHeLikedIt)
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
