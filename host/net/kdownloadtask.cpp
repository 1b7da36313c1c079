#include "host/net/kdownloadtask.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/transfer.h"

#include <QTimer>

KDownloadTask::KDownloadTask(QObject* parent)
    : QObject(parent)
{
}

KDownloadTask::~KDownloadTask()
{
    drop();
}

void KDownloadTask::attach(TASKID id, KDownloadMgr* manager)
{
    drop();
    m_id = id;
    m_manager = manager;
    m_status = DownloadStatus::Waiting;
}

void KDownloadTask::run()
{
    if (m_transfer || m_status != DownloadStatus::Waiting)
        return;
    TransferQueue* queue = TransferQueue::instance();
    m_transfer = m_manager && queue ? m_manager->takeTask(m_id).release() : nullptr;
    if (!m_transfer) {
        const KDownloadErrorInfo unknown{KDownloadErrorInfo::Refused, 0, QStringLiteral("there is no such task"), {}};
        QTimer::singleShot(0, this, [this, unknown] {
            if (m_status == DownloadStatus::Waiting) // not cancelled, nor told already
                fail(unknown);
        });
        return;
    }
    connect(m_transfer, &Transfer::started, this, [this] { setStatus(DownloadStatus::Running); });
    connect(m_transfer, &Transfer::progress, this,
            [this](qint64 total, qint64 done) { emit onProgress(m_id, total, done); });
    connect(m_transfer, &Transfer::succeeded, this, &KDownloadTask::succeed);
    connect(m_transfer, &Transfer::failed, this, [this] { fail(m_transfer->error()); });
    connect(m_transfer, &Transfer::stopped, this, [this] {
        drop();
        setStatus(DownloadStatus::Stopped);
    });
    queue->add(m_transfer);
}

void KDownloadTask::cancel()
{
    drop();
    if (m_status < DownloadStatus::Done)
        m_status = DownloadStatus::Cancelled;
}

void KDownloadTask::pause()
{
    if (!m_transfer || m_status == DownloadStatus::Paused)
        return;
    if (m_status == DownloadStatus::Running && !m_transfer->canStartAgain())
        return;
    if (TransferQueue* queue = TransferQueue::instance())
        queue->remove(m_transfer);
    m_transfer->interrupt();
    setStatus(DownloadStatus::Paused);
}

void KDownloadTask::resume()
{
    if (!m_transfer || m_status != DownloadStatus::Paused)
        return;
    if (TransferQueue* queue = TransferQueue::instance())
        queue->add(m_transfer);
    setStatus(DownloadStatus::Waiting);
}

// False when a listener has deleted this object or cancelled the task.
bool KDownloadTask::setStatus(DownloadStatus status)
{
    const DownloadStatus before = m_status;
    m_status = status;
    const QPointer<KDownloadTask> self(this);
    emit onStatus(m_id, before, status);
    return self && m_status == status;
}

void KDownloadTask::drop()
{
    if (!m_transfer)
        return;
    m_transfer->disconnect(this);
    if (TransferQueue* queue = TransferQueue::instance())
        queue->remove(m_transfer);
    m_transfer->interrupt();
    m_transfer->deleteLater(); // it may be the sender
    m_transfer = nullptr;
}

void KDownloadTask::succeed()
{
    m_data = m_transfer->body();
    const QString target = m_transfer->target();
    const QString result = target.isEmpty() ? QString::fromUtf8(m_data) : m_transfer->params().savePath();
    drop();
    if (setStatus(DownloadStatus::Done))
        emit onSuccess(m_id, result);
}

void KDownloadTask::fail(const KDownloadErrorInfo& error)
{
    const KDownloadErrorInfo kept = error; // it lies in the transfer
    drop();
    if (setStatus(DownloadStatus::Failed))
        emit onError(m_id, kept);
}
