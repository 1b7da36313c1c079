#pragma once

#include "host/net/kdownloadparams.h"

#include <QByteArray>
#include <QObject>
#include <QPointer>

#include <vector>

class KDownloadMgr;
class KDownloadTask;

// Several tasks under one name. A finished group takes further ones and runs again. `cancel` and deletion are silent
// and allowed inside its own signals.
class KMultiDownloadTasks : public QObject
{
    Q_OBJECT
public:
    // Without a manager the default one is asked.
    explicit KMultiDownloadTasks(const QString& name, QObject* parent = nullptr, KDownloadMgr* manager = nullptr);
    ~KMultiDownloadTasks() override;

    QString name() const { return m_name; }
    void append(TASKID id);
    void run();
    void cancel();
    void pause();
    void resume();
    bool bAllTaskDone() const; // already true inside the last task's signal

signals:
    void onProgress(TASKID id, qint64 total, qint64 received);
    void onSuccess(TASKID id, const QString& path, const QByteArray& data);
    void onError(TASKID id, KDownloadErrorInfo error);

private:
    void finish(KDownloadTask* task);

    QString m_name;
    QPointer<KDownloadMgr> m_manager;
    std::vector<KDownloadTask*> m_tasks; // not finished yet
};
