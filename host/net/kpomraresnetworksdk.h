#pragma once

#include "host/net/downloadfailinfo.h"

#include <QObject>
#include <QString>
#include <QStringList>
#include <QVariantMap>

#include <functional>
#include <map>

class KDownloadTask;

namespace ovpomraresnetwork
{
struct DownloadArgs {
    QString resourceKind;
    QString moduleName; // this and the next four are kept and have no effect
    QString moduleVersion;
    QString templateId;
    QString resourceId;
    QString cacheFile;
    QString md5;             // hex; checked when given
    qint64 size = 0;         // bytes; checked when given
    QStringList urls;        // tried one after the other
    QString destinationFile; // without one the bytes come in the extra entry "fileByteArray"
};

struct DownloadSuccessInfo {
    QString filePath;
    QVariantMap extra;
};
} // namespace ovpomraresnetwork

// Downloads of resources: pictures, fonts, files of designs. A file that is there already and has the right checksum is
// not asked for again. No callback comes before the call has returned, and none after `cancelDownload`.
class KPomraResNetworkSDK : public QObject
{
    Q_OBJECT
public:
    using Success = std::function<void(const QString& id, const ovpomraresnetwork::DownloadSuccessInfo& result)>;
    using Progress = std::function<void(const QString& id, int percent)>;
    using Failure = std::function<void(const QString& id, const ovpomraresnetwork::DownloadFailInfo& reason)>;

    static KPomraResNetworkSDK* getInstance(); // null when no Runtime runs

    QString startDownload(const ovpomraresnetwork::DownloadArgs& args, Success success, Progress progress,
                          Failure failure);
    void cancelDownload(const QString& id);

private:
    struct Download {
        ovpomraresnetwork::DownloadArgs args;
        Success success;
        Progress progress;
        Failure failure;
        int nextUrl = 0;
        KDownloadTask* task = nullptr;
    };

    void begin(const QString& id);
    void tryNext(const QString& id, const ovpomraresnetwork::DownloadFailInfo& lastReason);
    void succeed(const QString& id, const QByteArray& bytes);
    Download take(const QString& id);

    std::map<QString, Download> m_downloads;
};
