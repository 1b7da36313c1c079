#include "zenpando/convert/slide/uploadaspptx.h"

#include "zenpando/document/base/temporary_files.h"
#include "zenpando/online/uploads/kxtokenservice.h"

namespace slide_convert
{

UploadAsPptx::UploadAsPptx()
    : m_objectKey(BEAUTIFYDOCUMENT::makeTempPptxObjectKey())
{
    connect(this, &Kzr4AssistantBase::uploadFileSucceeded, this,
            [this](const QString&, const QString&, const QString& url) { emit uploadFileFinished(true, url); });
    connect(this, &Kzr4AssistantBase::uploadFileFailed, this, [this] { emit uploadFileFinished(false, {}); });
}

void UploadAsPptx::upload(const QByteArray& file)
{
    startUpload({}, file, m_objectKey);
}

KxTokenService* UploadAsPptx::createTokenService(const QString& localFilePath, const QByteArray& data,
                                                 const QString& key)
{
    return new ZenLayoutZr4TokenService(this, localFilePath, data, key, clientName(), "multibeautify", false);
}

} // namespace slide_convert
