// Work beside the UI thread. Results come back only as queued signals; no task touches a live document object.
#pragma once

#include <QMutex>
#include <QObject>
#include <QRunnable>
#include <QThreadPool>

#include <functional>

// A piece of work that can emit signals. The pool deletes it when it has run.
class KRunnable : public QObject, public QRunnable
{
    Q_OBJECT
public:
    KRunnable() { setAutoDelete(true); }
};

namespace ovolite
{
class KTask : public QRunnable
{
public:
    explicit KTask(std::function<void()> work);
    void run() override;

private:
    std::function<void()> m_work;
};

class KThreadPool
{
public:
    static KThreadPool* globalInstance();

    KThreadPool();
    ~KThreadPool();

    // Takes the task over in any case. False after `stop`: it will never run.
    bool queue(QRunnable* task);
    bool queue(std::function<void()> work) { return queue(new KTask(std::move(work))); }

    // Refuses new work, drops what waits and waits for what runs, at most `ms`. Answers whether all has ended.
    // A second call doesn't wait again.
    bool stop(int ms = 5000);
    // Takes work again: for a runtime that starts anew in the same process.
    void start();

private:
    QThreadPool m_pool;
    QMutex m_lock; // so that nothing slips in behind `stop`
    bool m_stopped = false;
};
} // namespace ovolite
