// Runs tasks in the order of their coming, one in each turn of the event loop, so that the window stays alive.
#pragma once

#include "host/base/openwork.h"

#include <QObject>

#include <functional>
#include <list>
#include <memory>
#include <optional>

class KxTaskBase;

namespace slide_theme
{

class TaskQueue : public QObject
{
    Q_OBJECT
public:
    void push(std::shared_ptr<KxTaskBase> task, bool atFront = false); // a task may push others, and delete the queue
    void clear();
    void removeIf(const std::function<bool(const KxTaskBase&)>& goes);

    // Asked before each task, and free to delete the queue. After a no the tasks wait for the next push or resume().
    void setGate(std::function<bool()> mayRun) { m_mayRun = std::move(mayRun); }
    void resume() { schedule(); }

private slots:
    void runTask();

private:
    void schedule();

    std::list<std::shared_ptr<KxTaskBase>> m_tasks;
    std::function<bool()> m_mayRun;
    std::optional<OpenWork> m_work; // while a turn is due
};

} // namespace slide_theme
