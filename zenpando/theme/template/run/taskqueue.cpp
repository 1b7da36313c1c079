#include "zenpando/theme/template/run/taskqueue.h"

#include "zenpando/theme/template/kxtaskbase.h"

#include <QPointer>

namespace slide_theme
{

void TaskQueue::push(std::shared_ptr<KxTaskBase> task)
{
    if (task)
        m_tasks.push_back(std::move(task));
    schedule();
}

void TaskQueue::clear()
{
    m_tasks.clear();
}

void TaskQueue::schedule()
{
    if (m_isScheduled || m_tasks.empty())
        return;
    m_isScheduled = true;
    QMetaObject::invokeMethod(this, &TaskQueue::runTask, Qt::QueuedConnection);
}

void TaskQueue::runTask()
{
    const QPointer self(this);
    if (!m_tasks.empty()) {
        const std::shared_ptr<KxTaskBase> task = std::move(m_tasks.front());
        m_tasks.pop_front();
        task->run();
    }
    if (!self)
        return;
    m_isScheduled = false;
    schedule();
}

} // namespace slide_theme
