/*
 * Sends an upload as one signed request and gathers the results into a batch. startUpload builds
 * the headers with their signature and passes them to the base's uploadToStorage; the object from
 * createTokenService just carries path, data and key, since no permission is requested. The two
 * handlers add each ended upload to m_batch, and finishBatch tells the batch once no upload is
 * running. The caller's key serves both as the resource and as the request id.
 */
#include "zenpando/online/uploads/zenlayoutzr4assistant.h"

#include "zenpando/online/uploads/kxtokenservice.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/local_folders.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include <QDateTime>
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkRequest>

#include <algorithm>

namespace
{
constexpr int NoKeyInAnswer = -1;

const QString path = QStringLiteral("proxy/orvik/api/zr4/api/nimbra/zr4/object/upload");
const QString signature = QStringLiteral("zq-zr4-sig");

// Empty when the file can't be read; the upload then fails by itself.
QString contentMd5(const QString& localFilePath, const QByteArray& data)
{
    // Prefers the data to the file as uploadToStorage does, so the digest is that of the bytes to
    // be sent.
    return data.isEmpty() ? fileMd5(localFilePath) : QString::fromLatin1(md5Hex(data));
}
} // namespace

ZenLayoutZr4Assistant::ZenLayoutZr4Assistant(const QString& entrance)
    : m_entrance(entrance)
{
}

KxTokenService* ZenLayoutZr4Assistant::createTokenService(const QString& localFilePath, const QByteArray& data,
                                                          const QString& key)
{
    return new KxTokenService(this, localFilePath, data, key, clientName());
}

void ZenLayoutZr4Assistant::startUpload(const QString& localFilePath, const QByteArray& data, const QString& key)
{
    const QVariantMap signedHeaders = headers(localFilePath, data, key);
    QString url; // without a signature nothing leaves the machine
    if (signedHeaders.contains(signature))
        url = isSpecialEdition() ? getDomainUrlWithPath(QStringLiteral("ppt_beautify"), path)
                                 : getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), QLatin1Char('/') + path);
    // Handed over even with an empty address, so that the failure comes back through the tasks and
    // is counted in the batch.
    uploadToStorage(createTokenService(localFilePath, data, key), url, signedHeaders);
}

QVariantMap ZenLayoutZr4Assistant::headers(const QString& localFilePath, const QByteArray& data,
                                           const QString& key) const
{
    QVariantMap headers;
    // A header without value does not travel, so it must not be signed.
    const auto add = [&headers](const QString& name, const QString& value) {
        if (!value.isEmpty())
            headers.insert(name, value);
    };
    const bool signsRequestId = isSpecialEdition();
    if (signsRequestId)
        add("X-Request-Id", key);
    add("zq-zr4-appid", "xa_gvdqgzy");
    add("zq-zr4-bucket", "lumeo-service");
    add("zq-zr4-resource", key);
    add("zq-zr4-filename", QFileInfo(localFilePath).fileName());
    add("zq-zr4-acl", "private");
    add("zq-zr4-content-md5", contentMd5(localFilePath, data));
    add("zq-zr4-timestamp", QString::number(QDateTime::currentSecsSinceEpoch()));
    // Covers what has been added so far, and not itself. The order therefore decides what is
    // signed: the request id in the special edition but not otherwise, and the client headers
    // below in neither.
    add(signature, makeRequestSig(headers, signingConstant(SigningConstant::Storage), SignatureMode::Sha256));
    if (!signsRequestId)
        add("X-Request-Id", key);

    // This request is not sent; it serves to collect the client headers as names and values.
    QNetworkRequest client;
    setZqClientHeaders(client, isSpecialEdition() ? QStringLiteral("single beautify") : m_entrance);
    for (const QByteArray& name : client.rawHeaderList())
        add(QString::fromLatin1(name), QString::fromUtf8(client.rawHeader(name)));
    return headers;
}

void ZenLayoutZr4Assistant::onUploadSuccess(TASKID id, const KxTokenService& upload, const QByteArray& reply)
{
    const QJsonValue data = QJsonDocument::fromJson(reply)[QLatin1String("data")];
    // The way through QVariant also accepts a key given as a number, so 5 becomes "5".
    const QString key = data[QLatin1String("objectKey")].toVariant().toString();
    if (key.isEmpty())
        return onUploadFailed(id, upload, NoKeyInAnswer);

    // Noted before the signal, with finishBatch after it: an upload begun by the listener keeps
    // the batch open. If the listener deletes the assistant, self is null and nothing more is
    // touched.
    m_batch.ended.emplace_back(id, key);
    const QString url = isSpecialEdition() ? data[QLatin1String("objectUrl")].toString() : QString();
    const QPointer<ZenLayoutZr4Assistant> self(this);
    emit uploadFileSucceeded(upload.localFilePath(), key, url);
    if (self)
        finishBatch();
}

// Doesn't call the base, so uploadFileFailed is not emitted here.
void ZenLayoutZr4Assistant::onUploadFailed(TASKID id, const KxTokenService&, int code)
{
    m_batch.ended.emplace_back(id, QString());
    m_batch.failed = true;
    m_batch.errorCode = code;
    finishBatch();
}

void ZenLayoutZr4Assistant::finishBatch()
{
    // take has already removed the ended upload, so of three uploads the last one to end gets past
    // this. Nothing has ended when a listener cancelled inside uploadFileSucceeded; then no batch
    // is told.
    if (isUploading() || m_batch.ended.empty())
        return;
    const Batch batch = std::exchange(m_batch, {}); // the listener may begin the next one
    emit uploadFileFinished(batch.failed, keysOf(batch), batch.errorCode);
}

void ZenLayoutZr4Assistant::cancelUpload()
{
    Kzr4AssistantBase::cancelUpload();
    m_batch = {};
}

QStringList ZenLayoutZr4Assistant::keysOf(const Batch& batch) const
{
    QStringList keys;
    for (const auto& [id, key] : batch.ended)
        if (!key.isEmpty())
            keys.append(key);
    return keys;
}

QStringList ZenRecognizeZr4Assistant::keysOf(const Batch& batch) const
{
    // Sorted by id in a copy, since the batch is const. Ends (3, "c"), (1, "a"), (2, "") become
    // "a", "", "c".
    auto ended = batch.ended;
    std::sort(ended.begin(), ended.end());
    QStringList keys;
    for (const auto& [id, key] : ended)
        keys.append(key);
    return keys;
}
