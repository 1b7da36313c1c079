// Uploads to the object storage of the online services. Each upload ends once, with success or failure, never inside
// the call that starts it. Deleting the assistant is a cancel, and allowed in all its signals.
#pragma once

#include "host/net/kdownloadparams.h"

#include <QList>
#include <QObject>
#include <QPointer>
#include <QStringList>
#include <QVariantMap>

#include <map>

class KMultiDownloadTasks;
class KxTokenService;

// "scheme://bucket.domain/key"; a domain without scheme is followed by the bucket. What is empty is left out.
QString makeObjectUrl(const QString& bucket, const QString& key, const QString& domain);

class Kzr4AssistantBase : public QObject
{
    Q_OBJECT
public:
    Kzr4AssistantBase();
    ~Kzr4AssistantBase() override;

    // One upload for each file, or without files for each block of data. Shorter lists are filled up with nothing.
    void buildUploadRequests(const QStringList& files, const QStringList& keys, const QList<QByteArray>& datas);
    // The data, or without any the file at the path. The key is a wish; not every storage follows it.
    virtual void startUpload(const QString& localFilePath, const QByteArray& data, const QString& key);

    virtual void cancelUpload(); // without a word, and nothing is sent afterwards
    void pauseUpload();
    void resumeUpload();

signals:
    void uploadFileSucceeded(const QString& localFilePath, const QString& objectKey, const QString& url);
    // The storage's HTTP status, 0 when none came, or -1 when it gave no permission.
    void uploadFileFailed(const QString& localFilePath, int code);
    void uploadFileProgress(qlonglong total, qlonglong sent); // of any of the files

protected:
    virtual KxTokenService* createTokenService(const QString& localFilePath, const QByteArray& data,
                                               const QString& key) = 0; // a child of the assistant
    QString clientName() const;

    virtual void onRequestTokenFinish(KxTokenService* upload); // hands it to the storage, or tells the failure
    void uploadToStorage(KxTokenService* upload, const QString& url, const QVariantMap& headers);
    bool isUploading() const { return !m_uploads.empty(); }

    // The upload lives until the next turn. Its id grows with the order in which uploads were begun; without
    // permission it has none.
    virtual void onUploadSuccess(TASKID id, const KxTokenService& upload, const QByteArray& reply);
    virtual void onUploadFailed(TASKID id, const KxTokenService& upload, int code);

private:
    KxTokenService* take(TASKID id);

    std::map<TASKID, KxTokenService*> m_uploads; // those that have been handed to the storage
    QPointer<KMultiDownloadTasks> m_tasks;
};

// For pictures of one function of a feature.
class KCoverZr4Assistant : public Kzr4AssistantBase
{
    Q_OBJECT
public:
    KCoverZr4Assistant(const QString& functionName, const QString& entrance);

protected:
    KxTokenService* createTokenService(const QString& localFilePath, const QByteArray& data,
                                       const QString& key) override;

private:
    QString m_functionName;
    QString m_entrance;
};
