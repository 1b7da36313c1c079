// The service as its clients meet it: the program runs, and the tests talk to it over sockets.
#pragma once

#include <gtest/gtest.h>

#include <QCryptographicHash>
#include <QEventLoop>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QProcess>
#include <QTemporaryDir>

#include <openssl/evp.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

#include <memory>

// One finished exchange, copied out of the reply so that it outlives it. A status of 0 means that
// no HTTP status came, and error then tells why.
struct Answer {
    int status = 0;
    QByteArray body;
    QNetworkReply::NetworkError error = QNetworkReply::NoError;
    QByteArray requestId;

    // Parses anew at each call. A body that isn't a JSON object gives an empty one, so a lookup
    // yields an undefined value instead of failing.
    QJsonObject json() const { return QJsonDocument::fromJson(body).object(); }
    QJsonObject data() const { return json()["data"].toObject(); }
};

class RunningService
{
public:
    explicit RunningService(const QString& folder)
    {
        // Standard error goes to the test's own output, which leaves standard output free for the
        // line with the port.
        m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        m_process.start("bin/pando-service", {"--data", folder});
        // The line may come in pieces, so this goes on until it is whole. It also ends when the
        // process dies or stays silent for Long, and the port is then 0.
        while (!m_process.canReadLine() && m_process.waitForReadyRead(Long))
            ;
        m_port = QJsonDocument::fromJson(m_process.readLine()).object()["port"].toInt();
    }

    // Ends by itself when its input closes.
    ~RunningService()
    {
        m_process.closeWriteChannel();
        // A service that hangs or ends with another code than 0 fails the test that used it.
        EXPECT_TRUE(m_process.waitForFinished(Long));
        EXPECT_EQ(m_process.exitCode(), 0);
    }

    int port() const { return m_port; }
    QString base() const { return "http://127.0.0.1:" + QString::number(m_port); }

    // Blocks the caller but runs a local event loop, because the network manager needs one to make
    // progress. Answers with an error status come back like others.
    Answer send(const QByteArray& method, const QString& address, const QByteArray& body = {},
                const QList<QPair<QByteArray, QByteArray>>& headers = {})
    {
        // A path goes to this service, anything else is taken as a full address.
        QNetworkRequest request(address.startsWith('/') ? base() + address : address);
        // Set before the caller's headers, so a Content-Type among those replaces it.
        request.setHeader(QNetworkRequest::ContentTypeHeader, "application/json");
        for (const auto& [name, value] : headers)
            request.setRawHeader(name, value);
        // Qt leaves the reply to its caller. It is deleted on return, after the loop has left the
        // finished signal.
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

// The secrets are in place once the constructor ends, so a service started afterwards finds them.
// The folder goes with the object.
struct Home : QTemporaryDir {
    Home() { QFile::copy("bin/testing/secrets.json", filePath("secrets.json")); }
};

class OnlineService : public testing::Test
{
protected:
    static QByteArray md5(const QByteArray& data)
    {
        return QCryptographicHash::hash(data, QCryptographicHash::Md5).toHex();
    }

    // Reads each byte from its lowest bit and fills each digit from its lowest bit too. The byte
    // 0x41 gives the six bits 100000, value 1, then 10, value 1 again: "11". Three bytes make four
    // digits.
    static QByteArray sixBit(const QByteArray& data)
    {
        static const char alphabet[] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz-_";
        QByteArray text;
        for (int bit = 0; bit < data.size() * 8; bit += 6) {
            int value = 0;
            // The second condition leaves the last digit's spare bits at zero instead of reading
            // behind the data.
            for (int i = 0; i < 6 && bit + i < data.size() * 8; ++i)
                value |= (data[(bit + i) / 8] >> ((bit + i) % 8) & 1) << i;
            text += alphabet[value];
        }
        return text;
    }

    // A description as clients send it: encrypted with a key of its own, and that with the service's public key.
    static QByteArray seal(const QByteArray& payload, const QByteArray& publicKey)
    {
        const QByteArray key(32, 'k');
        const QByteArray iv(16, '\0');
        const auto bytes = [](const QByteArray& data) {
            return reinterpret_cast<const unsigned char*>(data.constData());
        };

        // CBC padding adds 1 to 16 bytes, so 32 spare ones are enough: 100 bytes of payload become
        // 112.
        QByteArray info(payload.size() + 32, '\0');
        auto* out = reinterpret_cast<unsigned char*>(info.data());
        int length = 0, last = 0;
        EVP_CIPHER_CTX* cipher = EVP_CIPHER_CTX_new();
        EVP_EncryptInit_ex(cipher, EVP_aes_256_cbc(), nullptr, bytes(key), bytes(iv));
        EVP_EncryptUpdate(cipher, out, &length, bytes(payload), payload.size());
        // The padded last block goes behind what the update wrote, and the sum of both lengths is
        // the true size.
        EVP_EncryptFinal_ex(cipher, out + length, &last);
        EVP_CIPHER_CTX_free(cipher);
        info.truncate(length + last);

        // d2i_PUBKEY moves the pointer it gets, hence one of its own.
        const unsigned char* der = bytes(publicKey);
        EVP_PKEY* rsa = d2i_PUBKEY(nullptr, &der, publicKey.size());
        EVP_PKEY_CTX* context = EVP_PKEY_CTX_new(rsa, nullptr);
        EVP_PKEY_encrypt_init(context);
        EVP_PKEY_CTX_set_rsa_padding(context, RSA_PKCS1_OAEP_PADDING);
        QByteArray wrapped(EVP_PKEY_size(rsa), '\0');
        // Goes in as the room available and comes out as the length written.
        std::size_t size = wrapped.size();
        EVP_PKEY_encrypt(context, reinterpret_cast<unsigned char*>(wrapped.data()), &size, bytes(key), key.size());
        EVP_PKEY_CTX_free(context);
        EVP_PKEY_free(rsa);
        return sixBit("guid=1\r\nkv=20160113\r\nsk=" + wrapped.toBase64() + "\r\ninfo=" + info.toBase64());
    }

    static QJsonObject textShape(int id, double top, const QStringList& lines, int placeholder = 0)
    {
        QJsonArray text;
        for (const QString& line : lines)
            text.append(QJsonObject{{"charCount", line.size()}, {"data", line}, {"outLine", 0}});
        QJsonObject shape{{"shapeID", id}, {"shapeType", 17}, {"left", 60},
                          {"top", top},    {"width", 800},    {"height", 60}};
        shape["text"] = text;
        // With 0 the field is left out altogether, not sent as 0.
        if (placeholder)
            shape["placeholderType"] = placeholder;
        return shape;
    }

    static QJsonObject slideOf(const QJsonArray& shapes)
    {
        return {
            {"slideCount", 5},
            {"slide",
             QJsonObject{{"slideID", 257}, {"slideIndex", 3}, {"width", 960}, {"height", 540}, {"shapes", shapes}}}};
    }

    // Must stay above the service: it is made first and removed last, after the process has ended.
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
        // The public key comes from the same file that the service has in its data folder, as
        // base64 of its DER form.
        const QByteArray key = QByteArray::fromBase64(secrets("rsa.20160113")["public"].toString().toLatin1());
        return service.send("POST", "/proxy/orvik/api/recognition/api/recognition/upinfo",
                            seal(QJsonDocument(description).toJson(), key));
    }

    // Gives the first design of each group. The structure replaces a structObjKey in the extra
    // fields, and an answer without results gives an empty array.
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
        // Signed are the names and values of the two headers, joined without separators, then the
        // secret. They must match the headers sent below letter for letter.
        const QByteArray text = "zq-zr4-content-md5=" + digest + "zq-zr4-filename=slide.pptx" + secret("sign.storage");
        const Answer answer =
            service.send("PUT", "/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload", file,
                         {{"zq-zr4-content-md5", digest},
                          {"zq-zr4-filename", "slide.pptx"},
                          {"zq-zr4-sig", QCryptographicHash::hash(text, QCryptographicHash::Sha256).toHex()}});
        return answer.data()["objectKey"].toString();
    }
};
