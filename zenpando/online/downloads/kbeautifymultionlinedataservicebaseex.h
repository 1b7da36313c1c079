// Downloads several files, each to a path and under an index that the caller chooses. Files can be added at any time.
#pragma once

#include "host/net/kdownloadparams.h"

#include <QMap>
#include <QObject>
#include <QPointer>

class KMultiDownloadTasks;

class KBeautifyMultiOnlineDataServiceBaseEx : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    void downloadFile(int index, const QString& url, const QString& savePath, const QString& tag,
                      const QString& md5 = {});
    void resetDownloads(); // forgets all files, without a word

signals:
    void dataSuccess(int index);
    void dataError(int index);      // the others go on
    void dataProgress(int percent); // of all together; only grows
    void updateTemplateDownloadProgress(qlonglong received, qlonglong total);

private:
    void onMultiDownloadRequestProgress(TASKID id, qint64 total, qint64 received);
    void finishTask(bool ok, TASKID id);
    void resetProgress();

    QPointer<KMultiDownloadTasks> m_multiDownloadTasks;
    QMap<TASKID, int> m_taskIndexes;
    QMap<TASKID, qint64> m_taskReceived;
    qint64 m_totalBytes = 0;
    int m_lastPercent = -1;
};
