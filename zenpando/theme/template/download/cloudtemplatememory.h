// A template that is fetched into memory, unless the cache of recent ones has it.
#pragma once

#include "host/net/kcommonhttpaccess.h"
#include "zenpando/online/requests/kxrunnertimercontrol.h"
#include "zenpando/theme/template/download/icloudtemplate.h"

namespace slide_theme
{

// One address, once. It gives up after ten seconds of silence, and ends without a word when it is deleted.
class CloudTemplateMemoryDownloader : public QObject, public KxRunnerTimerControl
{
    Q_OBJECT

public:
    ~CloudTemplateMemoryDownloader() override;

    bool start(const QString& url, int fileSize);

    bool stopTimer() override;
    void startTimer() override;

signals:
    void progress(qlonglong total, qlonglong received);
    void success(const QByteArray& bytes);
    void failure();

private:
    void onProgress(qint64 received, qint64 total);
    void onDone();

    QByteArray m_buffer;
    QPointer<QNetworkReply> m_reply;
    std::unique_ptr<KCommonHttpAccess> m_access; // watches it
};

class CloudTemplateMemory : public ICloudTemplate
{
private:
    void start() override;
    void abandon() override;
    TemplataData open() const override;
    void keep() override;
    void discard() override;

    bool takeFromCache();

    std::unique_ptr<CloudTemplateMemoryDownloader> m_downloader;
    QByteArray m_bytes;
};

} // namespace slide_theme
