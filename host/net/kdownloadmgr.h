#pragma once

#include "host/net/kdownloadparams.h"

#include <QNetworkProxy>
#include <QObject>

#include <map>

class NetworkManager;
class Transfer;

// Where tasks are written down before they run. Tasks of all managers wait in one line.
class KDownloadMgr : public QObject
{
    Q_OBJECT
public:
    enum Option { Proxy = 0 };

    static KDownloadMgr* defaultInstance(); // null when no Runtime runs

    explicit KDownloadMgr(QObject* parent = nullptr);
    ~KDownloadMgr() override;

    TASKID createTask(const KDownloadParams& params);
    void setOption(int option, const QNetworkProxy& proxy);

private:
    friend class KDownloadTask;
    // Null for an unknown id, and once the task has been taken. The caller owns it.
    std::unique_ptr<Transfer> takeTask(TASKID id);

    NetworkManager* m_network;
    std::map<TASKID, KDownloadParams> m_tasks;
};
