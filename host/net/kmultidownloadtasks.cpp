#include "host/net/kmultidownloadtasks.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"

KMultiDownloadTasks::KMultiDownloadTasks(const QString& name, QObject* parent, KDownloadMgr* manager)
    : QObject(parent)
    , m_name(name)
    , m_manager(manager ? manager : KDownloadMgr::defaultInstance())
{
}

KMultiDownloadTasks::~KMultiDownloadTasks() = default; // its tasks are its children

void KMultiDownloadTasks::append(TASKID id)
{
    auto* task = new KDownloadTask(this);
    task->attach(id, m_manager);
    m_tasks.push_back(task);
    connect(task, &KDownloadTask::onProgress, this, &KMultiDownloadTasks::onProgress);
    connect(task, &KDownloadTask::onSuccess, this, [this, task](TASKID id, const QString& path) {
        const QByteArray data = task->data();
        finish(task);
        emit onSuccess(id, path, data);
    });
    connect(task, &KDownloadTask::onError, this, [this, task](TASKID id, const KDownloadErrorInfo& error) {
        finish(task);
        emit onError(id, error);
    });
}

void KMultiDownloadTasks::finish(KDownloadTask* task)
{
    std::erase(m_tasks, task);
    task->deleteLater();
}

void KMultiDownloadTasks::run()
{
    for (KDownloadTask* task : m_tasks)
        task->run();
}

void KMultiDownloadTasks::cancel()
{
    const std::vector<KDownloadTask*> tasks = std::exchange(m_tasks, {});
    for (KDownloadTask* task : tasks) {
        task->cancel();
        task->deleteLater();
    }
}

void KMultiDownloadTasks::pause()
{
    for (KDownloadTask* task : m_tasks)
        task->pause();
}

void KMultiDownloadTasks::resume()
{
    for (KDownloadTask* task : m_tasks)
        task->resume();
}

bool KMultiDownloadTasks::bAllTaskDone() const
{
    return m_tasks.empty();
}
