/*
 * Runs tasks one by one, each in its own turn of the event loop. m_work is set while a turn is
 * pending or running, so a push in that time starts no second one.
 */
#include "zenpando/theme/template/run/taskqueue.h"

#include "zenpando/theme/template/kxtaskbase.h"

#include <QPointer>

namespace slide_theme
{

void TaskQueue::push(std::shared_ptr<KxTaskBase> task, bool atFront)
{
    if (task)
        m_tasks.insert(atFront ? m_tasks.begin() : m_tasks.end(), std::move(task));
    schedule();
}

void TaskQueue::clear()
{
    m_tasks.clear();
}

void TaskQueue::removeIf(const std::function<bool(const KxTaskBase&)>& goes)
{
    m_tasks.remove_if([&](const std::shared_ptr<KxTaskBase>& task) { return goes(*task); });
}

void TaskQueue::schedule()
{
    if (m_work || m_tasks.empty())
        return;
    m_work.emplace(QStringLiteral("tasks for slides"));
    QMetaObject::invokeMethod(this, &TaskQueue::runTask, Qt::QueuedConnection);
}

void TaskQueue::runTask()
{
    const QPointer self(this);
    const std::function<bool()> mayRun = m_mayRun;
    const bool runs = !mayRun || mayRun();
    if (!self)
        return;
    if (runs && !m_tasks.empty()) {
        // Taken out before it runs, since it may change or delete the queue; the local pointer
        // keeps it alive.
        const std::shared_ptr<KxTaskBase> task = std::move(m_tasks.front());
        m_tasks.pop_front();
        task->run();
    }
    if (!self)
        return;
    m_work.reset();
    // When running isn't allowed, tasks stay listed without another turn.
    if (runs)
        schedule();
}

} // namespace slide_theme
