#pragma once

#include <QByteArray>
#include <QMetaType>
#include <QString>

namespace ovpomraresnetwork
{
// Why a request or download of the template service failed.
struct DownloadFailInfo {
    int errorCode = 0;      // a QNetworkReply::NetworkError, or -1 for what was wrong with a good answer
    int httpStatusCode = 0; // 0 without an answer
    int sdkErrorCode = 0;   // a KDownloadErrorInfo::Code, of downloads
    QString description;
    bool bMd5Err = false;
    bool bUnzipErr = false;
    QString errorMsg;
    QByteArray content; // the body of the error answer
};
} // namespace ovpomraresnetwork
Q_DECLARE_METATYPE(ovpomraresnetwork::DownloadFailInfo)
