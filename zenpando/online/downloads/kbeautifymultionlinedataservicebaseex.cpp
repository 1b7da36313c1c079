/*
 * Gathers all downloads in one task group, made by the first of them, and translates its task ids
 * back into the callers' indexes. Progress is the sum over all tasks, and each file's end is
 * reported by itself. A reset drops the group, so the next download makes a new one.
 */
#include "zenpando/online/downloads/kbeautifymultionlinedataservicebaseex.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kmultidownloadtasks.h"
#include "zenpando/online/downloads/template_cache.h"

#include <numeric>

void KBeautifyMultiOnlineDataServiceBaseEx::downloadFile(int index, const QString& url, const QString& savePath,
                                                         const QString& tag, const QString& md5)
{
    if (!m_multiDownloadTasks) {
        resetProgress();
        m_multiDownloadTasks = new KMultiDownloadTasks(tag, this);
        connect(m_multiDownloadTasks, &KMultiDownloadTasks::onProgress, this,
                &KBeautifyMultiOnlineDataServiceBaseEx::onMultiDownloadRequestProgress);
        connect(m_multiDownloadTasks, &KMultiDownloadTasks::onSuccess, this,
                [this](TASKID id) { finishTask(true, id); });
        connect(m_multiDownloadTasks, &KMultiDownloadTasks::onError, this,
                [this](TASKID id) { finishTask(false, id); });
    }
    const TASKID id = KDownloadMgr::defaultInstance()->createTask(templateDownload(url, savePath, tag, md5));
    m_taskIndexes.insert(id, index);
    m_multiDownloadTasks->append(id);
    m_multiDownloadTasks->run();
}

void KBeautifyMultiOnlineDataServiceBaseEx::resetDownloads()
{
    m_taskIndexes.clear();
    if (!m_multiDownloadTasks)
        return;
    m_multiDownloadTasks->cancel();
    m_multiDownloadTasks->deleteLater(); // it may be the sender
    m_multiDownloadTasks.clear();
}

void KBeautifyMultiOnlineDataServiceBaseEx::resetProgress()
{
    m_taskReceived.clear();
    m_totalBytes = 0;
    m_lastPercent = -1;
}

void KBeautifyMultiOnlineDataServiceBaseEx::onMultiDownloadRequestProgress(TASKID id, qint64 total, qint64 received)
{
    // The first report of a task adds its size and counts no bytes. If 50 of 100 bytes are there
    // and a second file of 100 joins, 50 of 200 make 25 percent; nothing is emitted until the sum
    // reaches 102, which makes 51.
    const auto task = m_taskReceived.find(id);
    if (task == m_taskReceived.end()) {
        m_taskReceived.insert(id, 0);
        m_totalBytes += total;
    } else {
        *task = received;
    }
    if (m_totalBytes == 0)
        return;
    const qint64 sum = std::accumulate(m_taskReceived.cbegin(), m_taskReceived.cend(), qint64(0));
    const int percent = int(sum * 100 / m_totalBytes);
    if (percent <= m_lastPercent)
        return;
    m_lastPercent = percent;
    // Copied before the first signal, as a listener may reset the totals.
    const qint64 all = m_totalBytes;
    emit dataProgress(percent);
    emit updateTemplateDownloadProgress(sum, all);
}

void KBeautifyMultiOnlineDataServiceBaseEx::finishTask(bool ok, TASKID id)
{
    // Reset before the end is told, so that a download started by a listener keeps its own
    // progress.
    if (m_multiDownloadTasks && m_multiDownloadTasks->bAllTaskDone())
        resetProgress();
    const int index = m_taskIndexes.take(id);
    if (ok)
        emit dataSuccess(index);
    else
        emit dataError(index);
}
