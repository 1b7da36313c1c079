/*
 * Runs work on a thread pool that can be shut and opened again. Both queue and stop use one lock
 * and one stopped flag, so a task is either in the pool before stop clears it or refused. The wait
 * comes after the lock is freed, so a running task that queues more is refused instead of
 * blocking.
 */
#include "host/base/threadpool.h"

#include "host/base/guard.h"

namespace ovolite
{
KTask::KTask(std::function<void()> work)
    : m_work(std::move(work))
{
    setAutoDelete(true);
}

void KTask::run()
{
    callGuarded("pool task", m_work);
}

KThreadPool* KThreadPool::globalInstance()
{
    // Never destroyed: a task that hangs must not keep the process from ending.
    static KThreadPool* const pool = new KThreadPool;
    return pool;
}

KThreadPool::KThreadPool() = default;

KThreadPool::~KThreadPool()
{
    stop();
}

bool KThreadPool::queue(QRunnable* task)
{
    if (!task)
        return false;
    const QMutexLocker lock(&m_lock);
    if (m_stopped) {
        if (task->autoDelete())
            delete task;
        return false;
    }
    m_pool.start(task);
    return true;
}

bool KThreadPool::stop(int ms)
{
    bool hasWaited = false;
    {
        const QMutexLocker lock(&m_lock);
        hasWaited = std::exchange(m_stopped, true);
        m_pool.clear();
    }
    // With 0, waitForDone only reports whether the pool is idle now.
    return m_pool.waitForDone(hasWaited ? 0 : ms);
}

void KThreadPool::start()
{
    const QMutexLocker lock(&m_lock);
    m_stopped = false;
}
} // namespace ovolite
