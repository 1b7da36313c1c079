// Work that ends later, chained step by step:
//
//     runOnWorker([image] { return saved(image); })
//         .then(this, [this](const QString& path) { return upload(path); }) // a value, nothing, or a further future
//         .finally(this, [this](const Settled<Answer>& answer) { ... });
//
// A step runs on the UI thread, in a later turn. A failure skips the steps of "then" and reaches the next "finally".
// What nobody can end any more (the promise is dropped, or the object of a step is gone) ends as terminated.
#pragma once

#include "host/base/threadpool.h"

#include <QCoreApplication>
#include <QPointer>
#include <QString>

#include <memory>
#include <mutex>
#include <optional>
#include <type_traits>
#include <variant>
#include <vector>

struct FutureError {
    enum Code : quint32 { TimedOut = 0xFF338002, Cancelled = 0xFF338003, Terminated = 0xFF338005 };

    // Terminated by default, which is what a dropped promise relies on. It is a plain number, so
    // codes outside the enum pass through as well.
    quint32 code = Terminated;
    QString message;
};

struct Nothing { // the value of work that has none
};

// Holds either a value (index 0) or an error (index 1). Ask isOk() first: value() and error()
// throw std::bad_variant_access when the other one is held.
template<class T>
class Settled
{
public:
    Settled(T value) : m_result(std::move(value)) {}
    Settled(FutureError error) : m_result(std::move(error)) {}

    bool isOk() const { return m_result.index() == 0; }
    const T& value() const { return std::get<0>(m_result); }
    const FutureError& error() const { return std::get<1>(m_result); }
    T valueOr(T otherwise) const { return isOk() ? value() : std::move(otherwise); }

private:
    std::variant<T, FutureError> m_result;
};

template<class T>
class Future;

namespace futures
{

// The meeting point of promises and futures, which may be used from different threads. The lock
// covers the result and the list of listeners; once set, the result never changes and is read
// without it.
template<class T>
class State
{
public:
    using Listener = std::function<void(const Settled<T>&)>;

    void settle(Settled<T> result) // the first counts
    {
        std::vector<Listener> listeners;
        {
            const std::lock_guard lock(m_lock);
            if (m_result)
                return;
            m_result = std::move(result);
            // Listeners are taken out and called after the lock is released, so one of them may
            // call settle or listen on this same state without a deadlock.
            listeners.swap(m_listeners);
        }
        for (const Listener& listener : listeners)
            listener(*m_result);
    }

    // Calls the listener at once, in the caller's thread, when the result is there; otherwise
    // settle calls it later in its own thread. Each listener is called once at most.
    void listen(Listener listener)
    {
        {
            const std::lock_guard lock(m_lock);
            if (!m_result) {
                m_listeners.push_back(std::move(listener));
                return;
            }
        }
        listener(*m_result);
    }

private:
    std::mutex m_lock;
    std::optional<Settled<T>> m_result;
    std::vector<Listener> m_listeners;
};

// Finds the value type of the next future from what a step returns: QString stays QString,
// Future<QString> gives QString too, and void gives Nothing, as a variant can't hold void.
template<class T>
struct Plain {
    using Type = T;
};
template<>
struct Plain<void> {
    using Type = Nothing;
};
template<class T>
struct Plain<Future<T>> {
    using Type = T;
};

} // namespace futures

// Whoever has a copy can end it. The last copy that goes ends it as terminated.
template<class T>
class Promise
{
public:
    Promise() : m_end(std::make_shared<End>()) {}

    void resolve(T value) const { m_end->state->settle(std::move(value)); }
    void reject(FutureError error) const { m_end->state->settle(std::move(error)); }
    void settle(const Settled<T>& result) const { m_end->state->settle(result); }
    // The future shares the state but not the End, so keeping a future doesn't keep the promise
    // from ending as terminated.
    Future<T> future() const { return Future<T>(m_end->state); }

private:
    struct End {
        std::shared_ptr<futures::State<T>> state = std::make_shared<futures::State<T>>();
        // Has no effect after a resolve or reject, as the first result counts.
        ~End() { state->settle(FutureError()); }
    };
    std::shared_ptr<End> m_end;
};

template<class T>
class Future
{
public:
    explicit Future(std::shared_ptr<futures::State<T>> state) : m_state(std::move(state)) {}

    static Future resolved(T value)
    {
        const Promise<T> promise;
        promise.resolve(std::move(value));
        return promise.future();
    }
    static Future rejected(FutureError error)
    {
        const Promise<T> promise;
        promise.reject(std::move(error));
        return promise.future();
    }

    // On failure the step is skipped and the same code and message go to the next future. The step
    // is copied and called as const, so it can't be a mutable lambda or capture something that
    // can't be copied.
    template<class Step>
    auto then(QObject* context, Step step) const
    {
        using Result = typename futures::Plain<std::invoke_result_t<Step, const T&>>::Type;
        return chain<Result>(context, [step](const Settled<T>& settled, const Promise<Result>& next) {
            if (settled.isOk())
                run(step, settled.value(), next);
            else
                next.reject(settled.error());
        });
    }

    // Takes both outcomes, and the next future gets what the step returns. A failure therefore
    // ends here unless the step returns a rejected future.
    template<class Step>
    auto finally(QObject* context, Step step) const
    {
        using Result = typename futures::Plain<std::invoke_result_t<Step, const Settled<T>&>>::Type;
        return chain<Result>(context, [step](const Settled<T>& settled, const Promise<Result>& next) {
            run(step, settled, next);
        });
    }

private:
    template<class U>
    friend class Future;

    // The listener holds a copy of `next`, which keeps the following future open until the step
    // has run. When the step can't run, that last copy goes and the future ends as terminated; a
    // null context has the same effect.
    template<class Result, class Work>
    Future<Result> chain(QObject* context, Work work) const
    {
        const Promise<Result> next;
        m_state->listen([work, next, object = QPointer<QObject>(context)](const Settled<T>& settled) {
            // Everything is captured by copy, as the call comes in a later turn. The object is
            // checked only then, so it may die while the call waits; it should live on the UI
            // thread, where the check and the step run.
            const auto onUiThread = [work, next, object, settled] {
                if (object)
                    work(settled, next);
            };
            if (qApp)
                QMetaObject::invokeMethod(qApp, onUiThread, Qt::QueuedConnection);
        });
        return next.future();
    }

    template<class Step, class Argument, class Result>
    static void run(const Step& step, const Argument& argument, const Promise<Result>& next)
    {
        using Returned = std::invoke_result_t<Step, const Argument&>;
        if constexpr (std::is_void_v<Returned>) {
            step(argument);
            next.resolve({});
        } else if constexpr (std::is_same_v<Returned, Future<Result>>) {
            // The step's own future passes its result on directly whenever it settles, success or
            // failure; until then `next` stays open and the following steps wait.
            step(argument).m_state->listen([next](const Settled<Result>& settled) { next.settle(settled); });
        } else {
            next.resolve(step(argument));
        }
    }

    std::shared_ptr<futures::State<T>> m_state;
};

// The work runs and settles the promise on a pool thread; steps chained to the future still get
// posted to the UI thread. The work must return a value, as there is no Promise<void>.
template<class Work>
auto runOnWorker(Work work)
{
    const Promise<std::invoke_result_t<Work>> promise;
    ovolite::KThreadPool::globalInstance()->queue([promise, work] { promise.resolve(work()); });
    return promise.future();
}
