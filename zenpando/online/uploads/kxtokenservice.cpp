#include "zenpando/online/uploads/kxtokenservice.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkReply>
#include <QNetworkRequest>

namespace
{
constexpr int ImageTimeout = 10000; // ms
constexpr int DocumentTimeout = 60000;
constexpr int LongestKey = 256;
constexpr int PrivateUrlLifetime = 10800; // seconds

// What the upload will say about the object; its request must carry the same.
const QString objectHeaders = QStringLiteral("x-zrs-acl:private\nx-zrs-server-side-encryption:AES256");

QString tokenUrl()
{
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"),
                                QStringLiteral("/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token"));
}

// Two pictures of one name may come in the same millisecond, so their content counts too.
QString makeImageKey(const QString& path, const QByteArray& data)
{
    const QString text = KQUARXUserInfo::userId() + QString::number(QDateTime::currentMSecsSinceEpoch()) + path;
    const QString suffix = QFileInfo(path).suffix();
    const QByteArray digest = QCryptographicHash::hash(text.toUtf8() + data, QCryptographicHash::Sha1).toHex();
    return (QString::fromLatin1(digest) + (suffix.isEmpty() ? QString() : QLatin1Char('.') + suffix)).left(LongestKey);
}
} // namespace

KxTokenService::KxTokenService(QObject* parent, const QString& localFilePath, const QByteArray& fileData,
                               const QString& resourceKey, const QString& clientName)
    : QObject(parent)
    , m_resourceKey(resourceKey)
    , m_localFilePath(localFilePath)
    , m_fileData(fileData)
    , m_clientName(clientName)
{
}

void KxTokenService::ask(const Question& question)
{
    m_authorization.clear();
    m_date.clear();

    QVariantMap body = question.body;
    for (QVariant& value : body)
        if (value.isNull())
            value = QString(QLatin1String("")); // it is sent like this, so it is signed like this
    const QString signature = makeRequestSig(body, signingConstant(question.constant));
    body.insert(QStringLiteral("sig"), signature);

    QNetworkRequest request;
    if (!signature.isEmpty())
        request.setUrl(tokenUrl());
    request.setRawHeader("Content-Type", question.contentType);
    setZqClientHeaders(request, question.entrance);

    if (!m_request) {
        m_request = new LatestRequest(this);
        connect(m_request, &LatestRequest::finished, this, &KxTokenService::finish);
    }
    m_request->post(request, QJsonDocument(QJsonObject::fromVariantMap(body)).toJson(QJsonDocument::Compact),
                    question.timeoutMs);
}

void KxTokenService::cancelRequest()
{
    if (m_request)
        m_request->cancel();
}

void KxTokenService::finish(int error, const QByteArray& body)
{
    if (error != QNetworkReply::NoError || body.isEmpty())
        onFailure(error, tokenUrl());
    const QJsonObject answer = QJsonDocument::fromJson(body).object();
    if (error == QNetworkReply::NoError && answer[QLatin1String("result")] == QLatin1String("ok") &&
        answer[QLatin1String("data")].isObject())
        readAnswer(answer[QLatin1String("data")].toObject());
    emit requestFinished();
}

void KxTokenService::readAnswer(const QJsonObject& data)
{
    m_authorization = data[QLatin1String("authorization")].toString().toUtf8();
    m_date = data[QLatin1String("date")].toString().toUtf8();
    m_objectKey = data[QLatin1String("object_key")].toString().toUtf8();
    m_domain = data[QLatin1String("domain")].toString().toUtf8();
}

void KxTokenService::onFailure(int, const QString&) {}

Kzr4ImageTokenService::Kzr4ImageTokenService(QObject* parent, const QString& localFilePath, const QByteArray& fileData,
                                             const QString& clientName, const QString& entrance,
                                             const QString& functionName)
    : KxTokenService(parent, localFilePath, fileData, makeImageKey(localFilePath, fileData), clientName)
    , m_entrance(entrance)
    , m_functionName(functionName)
{
}

void Kzr4ImageTokenService::requestToken()
{
    ask({{{"bucket", "sample-collect"},
          {"app_id", tokenClientName()},
          {"key", resourceKey()},
          {"method", "PUT"},
          {"temp", 1},
          {"with_private_url", true},
          {"func_name", m_functionName},
          {"content_md5", ""},
          {"content_type", ""},
          {"headers", objectHeaders}},
         SigningConstant::Sample,
         m_entrance,
         "application/x-www-form-urlencoded", // it is JSON all the same
         ImageTimeout});
}

void Kzr4ImageTokenService::readAnswer(const QJsonObject& data)
{
    KxTokenService::readAnswer(data);
    m_bucket = data[QLatin1String("bucket")].toString().toUtf8();
    m_objectUrl = data[QLatin1String("object_url")].toString();
}

ZenLayoutZr4TokenService::ZenLayoutZr4TokenService(QObject* parent, const QString& localFilePath,
                                                   const QByteArray& fileData, const QString& resourceKey,
                                                   const QString& clientName, const QString& entrance,
                                                   bool withPrivateUrl)
    : KxTokenService(parent, localFilePath, fileData, resourceKey, clientName)
    , m_entrance(entrance)
    , m_withPrivateUrl(withPrivateUrl)
{
    m_bucket = "lumeo-service";
}

void ZenLayoutZr4TokenService::requestToken()
{
    QVariantMap body{{"bucket", QString::fromUtf8(bucket())},
                     {"app_id", "xa_gvdqgzy"},
                     {"filename", QFileInfo(localFilePath()).fileName()},
                     {"method", "PUT"},
                     {"content_md5", ""},
                     {"content_type", ""},
                     {"headers", objectHeaders}};
    if (m_withPrivateUrl) {
        body.insert("with_private_url", true);
        body.insert("with_private_expire", QDateTime::currentSecsSinceEpoch() + PrivateUrlLifetime);
    }
    if (!resourceKey().isEmpty())
        body.insert("resource", resourceKey());
    ask({body, SigningConstant::Storage, m_entrance, "application/json", DocumentTimeout});
}

void ZenLayoutZr4TokenService::readAnswer(const QJsonObject& data)
{
    KxTokenService::readAnswer(data);
    if (m_withPrivateUrl)
        m_objectUrl = data[QLatin1String("object_url")].toString();
}

void ZenLayoutZr4TokenService::onFailure(int error, const QString& url)
{
    const QString what = error == QNetworkReply::TimeoutError ? QStringLiteral("timeout")
                         : error != QNetworkReply::NoError    ? QStringLiteral("networkError")
                                                              : QStringLiteral("error : rawResult().isEmpty");
    KxLoggerLite::writeError(QStringLiteral("zenpando"),
                             QStringLiteral("ZenLayoutZr4TokenService %1, url : %2").arg(what, url));
}
