// Uploads in one request each, signed here, without asking for permission beforehand.
#pragma once

#include "zenpando/online/uploads/kzr4assistantbase.h"

#include <utility>
#include <vector>

// Tells the end of a batch: of all uploads that were begun until the last of them has ended. Beside it only successes
// are told one by one.
class ZenLayoutZr4Assistant : public Kzr4AssistantBase
{
    Q_OBJECT
public:
    explicit ZenLayoutZr4Assistant(const QString& entrance);

    void startUpload(const QString& localFilePath, const QByteArray& data, const QString& key) override;
    void cancelUpload() override;

signals:
    // The keys of the stored objects, as they were stored. The code is that of the last failure.
    void uploadFileFinished(bool failed, const QStringList& objectKeys, int errorCode);

protected:
    struct Batch {
        std::vector<std::pair<TASKID, QString>> ended; // with the object's key, empty for a failure
        bool failed = false;
        int errorCode = 0;
    };
    virtual QStringList keysOf(const Batch& batch) const;

    KxTokenService* createTokenService(const QString& localFilePath, const QByteArray& data,
                                       const QString& key) override;
    void onUploadSuccess(TASKID id, const KxTokenService& upload, const QByteArray& reply) override;
    void onUploadFailed(TASKID id, const KxTokenService& upload, int code) override;

private:
    QVariantMap headers(const QString& localFilePath, const QByteArray& data, const QString& key) const;
    void finishBatch();

    QString m_entrance;
    Batch m_batch;
};

// The keys come in the order in which the uploads were begun, with an empty one for each failure.
class ZenRecognizeZr4Assistant : public ZenLayoutZr4Assistant
{
    Q_OBJECT
public:
    using ZenLayoutZr4Assistant::ZenLayoutZr4Assistant;

protected:
    QStringList keysOf(const Batch& batch) const override;
};
