/*
 * Gets a permission for an upload, sends the upload to the storage and reports its end by signals.
 * startUpload has createTokenService make the upload object and asks for the permission;
 * onRequestTokenFinish turns the answer into an address and headers for uploadToStorage, or into a
 * failure. From there m_uploads maps the task's id to the upload, and take removes the entry
 * before the end is told. The uploads are children of the assistant, which is how cancelUpload
 * also finds those that have no task yet.
 */
#include "zenpando/online/uploads/kzr4assistantbase.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kmultidownloadtasks.h"
#include "zenpando/online/uploads/kxtokenservice.h"
#include "zenpando/web/utils/feature_switches.h"

#include <QJsonDocument>
#include <QJsonObject>

namespace
{
constexpr int UploadPriority = 4;
constexpr int NotPermitted = -1;

QString urlOf(const KxTokenService& upload)
{
    return makeObjectUrl(QString::fromUtf8(upload.bucket()), QString::fromUtf8(upload.objectKey()),
                         QString::fromUtf8(upload.domain()));
}
} // namespace

QString makeObjectUrl(const QString& bucket, const QString& key, const QString& domain)
{
    const QLatin1String separator("://");
    QString url = domain;
    if (const int scheme = domain.indexOf(separator); !bucket.isEmpty() && scheme >= 0)
        url.insert(scheme + separator.size(), bucket + QLatin1Char('.'));
    else if (!bucket.isEmpty())
        url += QLatin1Char('/') + bucket;
    return key.isEmpty() ? url : url + QLatin1Char('/') + key;
}

Kzr4AssistantBase::Kzr4AssistantBase() = default;

Kzr4AssistantBase::~Kzr4AssistantBase() = default; // uploads and tasks are children

QString Kzr4AssistantBase::clientName() const
{
    return QStringLiteral("quarx_pc");
}

void Kzr4AssistantBase::buildUploadRequests(const QStringList& files, const QStringList& keys,
                                            const QList<QByteArray>& datas)
{
    const int count = files.isEmpty() ? datas.size() : files.size();
    for (int i = 0; i < count; ++i)
        startUpload(files.value(i), datas.value(i), keys.value(i));
}

void Kzr4AssistantBase::startUpload(const QString& localFilePath, const QByteArray& data, const QString& key)
{
    KxTokenService* upload = createTokenService(localFilePath, data, key);
    // Connected before the request so that no answer is missed. With this as the context,
    // cancelUpload can cut the connection by disconnecting the upload from this.
    connect(upload, &KxTokenService::requestFinished, this, [this, upload] { onRequestTokenFinish(upload); });
    upload->requestToken();
}

void Kzr4AssistantBase::onRequestTokenFinish(KxTokenService* upload)
{
    if (upload->authorization().isEmpty()) {
        // deleteLater leaves the upload readable during the callback. A listener may delete the
        // assistant there, and the upload with it, so neither may be touched afterwards.
        upload->deleteLater();
        onUploadFailed(0, *upload, NotPermitted);
        return;
    }
    // Those with empty values are left out, also where the network stack has a default.
    uploadToStorage(upload, urlOf(*upload),
                    {{"x-zrs-acl", upload->isPublicRead() ? "public-read" : "private"},
                     {"x-zrs-server-side-encryption", "AES256"},
                     {"Date", QString::fromUtf8(upload->date())},
                     {"Authorization", QString::fromUtf8(upload->authorization())},
                     {"Transfer-Encoding", ""},
                     {"Expect", ""},
                     {"Accept", ""},
                     {"Accept-Encoding", ""},
                     {"Content-Type", ""}});
}

void Kzr4AssistantBase::uploadToStorage(KxTokenService* upload, const QString& url, const QVariantMap& headers)
{
    if (!m_tasks) {
        m_tasks = new KMultiDownloadTasks(QString(), this);
        connect(m_tasks, &KMultiDownloadTasks::onProgress, this,
                [this](TASKID, qint64 total, qint64 sent) { emit uploadFileProgress(total, sent); });
        connect(m_tasks, &KMultiDownloadTasks::onSuccess, this,
                [this](TASKID id, const QString&, const QByteArray& reply) {
                    if (const KxTokenService* ended = take(id))
                        onUploadSuccess(id, *ended, reply);
                });
        connect(m_tasks, &KMultiDownloadTasks::onError, this, [this](TASKID id, const KDownloadErrorInfo& error) {
            if (const KxTokenService* ended = take(id))
                onUploadFailed(id, *ended, error.serverStatus);
        });
    }

    KDownloadParams params;
    params.setUrl(url);
    params.setOperation(KDownloadParams::Store);
    params.setPriority(UploadPriority);
    // An empty block counts as no data, so empty content can come only from a file.
    if (upload->fileData().isEmpty())
        params.setUploadFilePath(upload->localFilePath());
    else
        params.setUploadData(upload->fileData());
    for (auto header = headers.begin(); header != headers.end(); ++header)
        params.setHeader(header.key(), header->toString());

    const TASKID id = KDownloadMgr::defaultInstance()->createTask(params);
    // The entry has to exist before the task runs: take finds the upload by its id, and an end
    // without an entry would be dropped without a signal.
    m_uploads.emplace(id, upload);
    m_tasks->append(id);
    m_tasks->run();
}

KxTokenService* Kzr4AssistantBase::take(TASKID id)
{
    // Extracting here means that isUploading no longer counts this upload when its end is handled,
    // and that a second end for the same id yields null.
    const auto entry = m_uploads.extract(id);
    if (entry.empty())
        return nullptr;
    entry.mapped()->deleteLater();
    return entry.mapped();
}

void Kzr4AssistantBase::onUploadSuccess(TASKID, const KxTokenService& upload, const QByteArray& reply)
{
    QString url = upload.objectUrl().isEmpty() ? urlOf(upload) : upload.objectUrl();
    // In the special edition the address in the reply replaces the one known from the permission;
    // it is empty when the reply has none.
    if (isSpecialEdition())
        url = QJsonDocument::fromJson(reply)[QLatin1String("data")][QLatin1String("objectUrl")].toString();
    emit uploadFileSucceeded(upload.localFilePath(), QString::fromUtf8(upload.objectKey()), url);
}

void Kzr4AssistantBase::onUploadFailed(TASKID, const KxTokenService& upload, int code)
{
    emit uploadFileFailed(upload.localFilePath(), code);
}

void Kzr4AssistantBase::cancelUpload()
{
    if (m_tasks) {
        m_tasks->cancel();
        m_tasks->deleteLater(); // it may be the sender
        m_tasks = nullptr;
    }
    // Forgets the ids alone; the objects are deleted below. An end that still arrives from the old
    // tasks then finds no entry and is not told.
    m_uploads.clear();
    // Those that still wait for their permission are among them.
    for (KxTokenService* upload : findChildren<KxTokenService*>(QString(), Qt::FindDirectChildrenOnly)) {
        // Cut off first, so that an answer to the cancelled request can't reach
        // onRequestTokenFinish.
        upload->disconnect(this);
        upload->cancelRequest();
        upload->deleteLater();
    }
}

void Kzr4AssistantBase::pauseUpload()
{
    if (m_tasks)
        m_tasks->pause();
}

void Kzr4AssistantBase::resumeUpload()
{
    if (m_tasks)
        m_tasks->resume();
}

KCoverZr4Assistant::KCoverZr4Assistant(const QString& functionName, const QString& entrance)
    : m_functionName(functionName)
    , m_entrance(entrance)
{
}

// The wished key is dropped here. The assistant is passed as the parent, which cancelUpload relies
// on to find the upload.
KxTokenService* KCoverZr4Assistant::createTokenService(const QString& localFilePath, const QByteArray& data,
                                                       const QString&)
{
    return new Kzr4ImageTokenService(this, localFilePath, data, clientName(), m_entrance, m_functionName);
}
