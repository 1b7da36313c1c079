// Events the host sends to widgets and services beside the toolkit's own.
#pragma once

#include "host/base/notify.h"

#include <QElapsedTimer>
#include <QEvent>
#include <QObject>
#include <QPointer>
#include <QTimer>

#include <vector>

class QWidget;

inline constexpr QEvent::Type CommonEventType = static_cast<QEvent::Type>(32769);
inline constexpr QEvent::Type CommandEventType = static_cast<QEvent::Type>(49152); // a command runs its built-in action
inline constexpr QEvent::Type DeferredEventType = static_cast<QEvent::Type>(32770);

// Sent by page APIs to the window they stand in: a popup takes it and closes, a main window redraws its view.
class KCommonEvent : public QEvent
{
public:
    KCommonEvent()
        : QEvent(CommonEventType)
    {
    }
};

// Offers the event to the widget and its parents until one calls accept(); answers whether one did.
// Queued: takes the event over, offers it in a later turn and answers false. Else the caller keeps it.
bool sendPropagatedEvent(QWidget* widget, QEvent* event, bool queued);

// Sends one deferred event (32770) to its members after user actions, commits, scrolls, view switches and `wake`.
// Several causes are joined to one event, at most 20 a second, never inside painting or a long operation.
class KDeferredEventRegistry : public QObject
{
public:
    explicit KDeferredEventRegistry(QObject* parent = nullptr);

    // The second argument has no effect. A member that dies drops out.
    void add(QObject* member, int = 0);
    void remove(QObject* member);

    void wake();
    // Sends the event in this very call, for `forceIdle`; held back like any other.
    void sendNow();

    // Counted. What is due meanwhile goes out after the last release.
    void hold();
    void release();

private:
    void schedule();
    void send();

    std::vector<QPointer<QObject>> m_members;
    QTimer m_timer;
    QElapsedTimer m_sinceLast;
    int m_holds = 0;
    bool m_due = false;
    int m_sending = 0; // more than 1 when a member runs an event loop of its own
};

// Stands around open, save, export and every run that lets events pass: tells the filters of `core` that it
// begins and ends, and holds deferred events back meanwhile. Either may be null or die inside.
class LongOperation
{
public:
    explicit LongOperation(KNotifySource* core, KDeferredEventRegistry* events = nullptr);
    ~LongOperation();
    LongOperation(const LongOperation&) = delete;
    LongOperation& operator=(const LongOperation&) = delete;

private:
    NotifySourcePointer m_core;
    QPointer<KDeferredEventRegistry> m_events;
};
