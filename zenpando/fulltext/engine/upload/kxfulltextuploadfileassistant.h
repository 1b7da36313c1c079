// Brings the files of the full-text beautify service to the object storage. Each file is the upload's own: it is
// deleted once its transfer has ended.
#pragma once

#include "zenpando/online/uploads/kzr4assistantbase.h"

class kxFullTextUploadFileAssistant : public Kzr4AssistantBase
{
    Q_OBJECT
public:
    explicit kxFullTextUploadFileAssistant(const QString& folder); // of the files, for those with a relative path

    // The permission can be asked for before there is a file; it is kept until a start that finds one.
    void startUpload(const QString& localFilePath, const QByteArray& data, const QString& key) override;
    void cancelUpload() override;

signals:
    // Once, when the last file that was started has ended: the keys of the stored objects in the order of their ends.
    void uploadFileFinished(bool failed, const QStringList& objectKeys);

protected:
    KxTokenService* createTokenService(const QString& localFilePath, const QByteArray& data,
                                       const QString& key) override;
    void onRequestTokenFinish(KxTokenService* upload) override;
    void onUploadSuccess(TASKID id, const KxTokenService& upload, const QByteArray& reply) override;
    void onUploadFailed(TASKID id, const KxTokenService& upload, int code) override;

private:
    void endFile(const QString& localFilePath);

    QString m_folder;
    QMap<QString, KxTokenService*> m_early; // asked for without a file, by its path
    QStringList m_keys;
    int m_started = 0; // files on their way
    bool m_failed = false;
};
