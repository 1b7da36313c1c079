// Runs tasks in the order of their coming, one in each turn of the event loop, so that the window stays alive.
#pragma once

#include <QObject>

#include <list>
#include <memory>

class KxTaskBase;

namespace slide_theme
{

class TaskQueue : public QObject
{
    Q_OBJECT
public:
    void push(std::shared_ptr<KxTaskBase> task); // a task may push others, and may delete the queue
    void clear();

private slots:
    void runTask();

private:
    void schedule();

    std::list<std::shared_ptr<KxTaskBase>> m_tasks;
    bool m_isScheduled = false;
};

} // namespace slide_theme
