#include "zenpando/fulltext/engine/upload/kxfulltextuploadfileassistant.h"

#include "zenpando/online/uploads/kxtokenservice.h"

#include <QDir>
#include <QFileInfo>

#include <utility>

kxFullTextUploadFileAssistant::kxFullTextUploadFileAssistant(const QString& folder)
    : m_folder(folder)
{
}

KxTokenService* kxFullTextUploadFileAssistant::createTokenService(const QString& localFilePath, const QByteArray& data,
                                                                  const QString& key)
{
    return new ZenLayoutZr4TokenService(this, localFilePath, data, key, clientName(), QStringLiteral("multibeautify"),
                                        false);
}

void kxFullTextUploadFileAssistant::startUpload(const QString& localFilePath, const QByteArray& data,
                                                const QString& key)
{
    if (KxTokenService* early = m_early.value(localFilePath)) {
        if (!early->authorization().isEmpty())
            onRequestTokenFinish(early);
        return; // else the permission is still on its way
    }
    KxTokenService* upload = createTokenService(localFilePath, data, key);
    connect(upload, &KxTokenService::requestFinished, this, [this, upload] { onRequestTokenFinish(upload); });
    if (data.isEmpty() && !QFileInfo::exists(localFilePath))
        m_early.insert(localFilePath, upload);
    else
        ++m_started;
    upload->requestToken();
}

void kxFullTextUploadFileAssistant::onRequestTokenFinish(KxTokenService* upload)
{
    if (m_early.value(upload->localFilePath()) == upload) {
        if (!upload->authorization().isEmpty() && !QFileInfo::exists(upload->localFilePath()))
            return;
        m_early.remove(upload->localFilePath());
        ++m_started;
    }
    Kzr4AssistantBase::onRequestTokenFinish(upload);
}

void kxFullTextUploadFileAssistant::onUploadSuccess(TASKID, const KxTokenService& upload, const QByteArray&)
{
    m_keys.append(QString::fromUtf8(upload.objectKey()));
    endFile(upload.localFilePath());
}

void kxFullTextUploadFileAssistant::onUploadFailed(TASKID, const KxTokenService& upload, int)
{
    m_failed = true;
    endFile(upload.localFilePath());
}

void kxFullTextUploadFileAssistant::endFile(const QString& localFilePath)
{
    if (!m_folder.isEmpty() && !localFilePath.isEmpty())
        QDir(m_folder).remove(localFilePath);
    if (--m_started == 0)
        emit uploadFileFinished(std::exchange(m_failed, false), std::exchange(m_keys, {}));
}

void kxFullTextUploadFileAssistant::cancelUpload()
{
    m_early.clear();
    m_keys.clear();
    m_started = 0;
    m_failed = false;
    Kzr4AssistantBase::cancelUpload();
}
