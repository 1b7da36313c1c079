#pragma once

#include "host/net/kdownloadparams.h"

#include <QByteArray>
#include <QObject>
#include <QPointer>

class KDownloadMgr;
class Transfer;

// One download or upload. After `cancel` or deletion it says nothing more; both are allowed inside its own signals.
class KDownloadTask : public QObject
{
    Q_OBJECT
public:
    explicit KDownloadTask(QObject* parent = nullptr);
    ~KDownloadTask() override;

    void attach(TASKID id, KDownloadMgr* manager);
    TASKID id() const { return m_id; }
    DownloadStatus status() const { return m_status; }

    void run();
    void cancel();
    // A request that cannot be sent twice runs on instead.
    void pause();
    void resume();

    QByteArray data() const { return m_data; } // the body, where it is the result

signals:
    void onStatus(TASKID id, DownloadStatus before, DownloadStatus now);
    void onProgress(TASKID id, qint64 total, qint64 received);
    void onSuccess(TASKID id, const QString& pathOrText);
    void onError(TASKID id, KDownloadErrorInfo error);

private:
    bool setStatus(DownloadStatus status);
    void drop();
    void succeed();
    void fail(const KDownloadErrorInfo& error);

    TASKID m_id = 0;
    QPointer<KDownloadMgr> m_manager;
    QPointer<Transfer> m_transfer;
    DownloadStatus m_status = DownloadStatus::Waiting;
    QByteArray m_data;
};
