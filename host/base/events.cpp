/*
 * Passes events up the chain of parent widgets and sends a deferred event to registered members in
 * batches. wake marks a batch as due, schedule starts the timer unless a hold is open, and send
 * delivers and then schedules again for a wake that came meanwhile. LongOperation holds the
 * registry for its lifetime, so batches wait until the last nested hold is released.
 */
#include "host/base/events.h"

#include <QCoreApplication>
#include <QWidget>

#include <algorithm>
#include <memory>

namespace
{
constexpr int ShortestPause = 50; // ms between two deferred events

bool offerUpwards(QWidget* widget, QEvent& event)
{
    for (QPointer<QWidget> current = widget; current;) {
        const QPointer<QWidget> parent = current->parentWidget(); // the receiver may delete itself
        event.ignore(); // the answer of sendEvent says nothing: the toolkit counts every custom event as handled
        QCoreApplication::sendEvent(current, &event);
        if (event.isAccepted())
            return true;
        current = parent;
    }
    return false;
}
} // namespace

// With queued set, the event belongs to this function from the call on, even without a widget;
// otherwise the caller keeps it. False for a queued event means only that the answer isn't known
// yet.
bool sendPropagatedEvent(QWidget* widget, QEvent* event, bool queued)
{
    if (!event)
        return false;
    if (!queued)
        return offerUpwards(widget, *event);

    const std::shared_ptr<QEvent> kept(event);
    if (widget)
        QTimer::singleShot(0, widget, [widget, kept] { offerUpwards(widget, *kept); });
    return false;
}

KDeferredEventRegistry::KDeferredEventRegistry(QObject* parent)
    : QObject(parent)
{
    m_timer.setSingleShot(true);
    connect(&m_timer, &QTimer::timeout, this, &KDeferredEventRegistry::send);
}

void KDeferredEventRegistry::add(QObject* member, int)
{
    if (member && std::find(m_members.begin(), m_members.end(), member) == m_members.end())
        m_members.emplace_back(member);
}

void KDeferredEventRegistry::remove(QObject* member)
{
    std::erase_if(m_members, [member](const QPointer<QObject>& kept) { return !kept || kept == member; });
}

void KDeferredEventRegistry::wake()
{
    m_due = true;
    schedule();
}

void KDeferredEventRegistry::schedule()
{
    if (!m_due || m_holds > 0 || m_timer.isActive())
        return;
    const qint64 passed = m_sinceLast.isValid() ? m_sinceLast.elapsed() : ShortestPause;
    // If the last batch ended 20 ms ago, the next waits 30 ms; after 80 ms, or before the first
    // one, it goes out with the next turn of the loop.
    m_timer.start(static_cast<int>(std::clamp<qint64>(ShortestPause - passed, 0, ShortestPause)));
}

void KDeferredEventRegistry::sendNow()
{
    if (m_holds > 0 || m_sending > 0)
        return wake();
    send();
}

void KDeferredEventRegistry::send()
{
    m_timer.stop();
    m_due = false;
    ++m_sending;

    const QPointer<KDeferredEventRegistry> self(this);
    // A copy, because receivers may add or remove members while it is walked; those removed
    // meanwhile are skipped by the check against the live list.
    const std::vector<QPointer<QObject>> members = m_members;
    for (const QPointer<QObject>& member : members) {
        if (!member || std::find(m_members.begin(), m_members.end(), member) == m_members.end())
            continue;
        QEvent event(DeferredEventType);
        QCoreApplication::sendEvent(member, &event);
        if (!self)
            return;
    }

    --m_sending;
    m_sinceLast.start();
    schedule();
}

void KDeferredEventRegistry::hold()
{
    ++m_holds;
    m_timer.stop();
}

void KDeferredEventRegistry::release()
{
    if (m_holds > 0 && --m_holds == 0)
        schedule();
}

LongOperation::LongOperation(KNotifySource* core, KDeferredEventRegistry* events)
    : m_core(core)
    , m_events(events)
{
    if (m_events)
        m_events->hold();
    if (KNotifySource* source = m_core.get())
        source->sendNotify(NotifyLongOperationBegins);
}

LongOperation::~LongOperation()
{
    if (KNotifySource* source = m_core.get())
        source->sendNotify(NotifyLongOperationEnds);
    if (m_events)
        m_events->release();
}
