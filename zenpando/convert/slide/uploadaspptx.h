// Brings one presentation file to the object storage. Deleting it is a cancel.
#pragma once

#include "zenpando/online/uploads/kzr4assistantbase.h"

namespace slide_convert
{

class UploadAsPptx : public Kzr4AssistantBase
{
    Q_OBJECT

public:
    UploadAsPptx();

    void upload(const QByteArray& file);

signals:
    void uploadFileFinished(bool isUploaded, const QString& url); // once for each upload, in a later turn

protected:
    KxTokenService* createTokenService(const QString& localFilePath, const QByteArray& data,
                                       const QString& key) override;

private:
    const QString m_objectKey;
};

} // namespace slide_convert
