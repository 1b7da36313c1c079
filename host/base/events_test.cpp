/*
 * Checks how deferred events are joined and held back, how a common event climbs through parent
 * widgets, and when short memory is told. Member and Window count the events they get and can act
 * or refuse inside the call. Deferred and queued events need a turn of the event loop, so counts
 * are compared before and after runEvents.
 */
#include "host/base/events.h"

#include "host/base/memorywatch.h"
#include "host/testing/testruntime.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QWidget>

#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>

namespace
{
class Member : public QObject
{
public:
    bool event(QEvent* event) override
    {
        if (event->type() != DeferredEventType)
            return QObject::event(event);
        ++count;
        if (action)
            action();
        return true;
    }
    int count = 0;
    std::function<void()> action;
};

class Window : public QWidget
{
public:
    using QWidget::QWidget;
    bool event(QEvent* event) override
    {
        if (event->type() != CommonEventType)
            return QWidget::event(event);
        ++count;
        // The answer below is true either way, so the accept flag alone tells the sender whether
        // to go on to the parent.
        event->setAccepted(takes);
        return true;
    }
    int count = 0;
    bool takes = true;
};

class Events : public testing::Test
{
protected:
    static void SetUpTestSuite() { testApplication(); }
};
} // namespace

TEST_F(Events, manyCausesGiveOneDeferredEvent)
{
    KDeferredEventRegistry registry;
    Member stays, leaves;
    auto dies = std::make_unique<Member>();
    // Runs inside the first sending: one member leaves and another dies before their turn, and
    // neither may be called.
    stays.action = [&] {
        registry.remove(&leaves);
        dies.reset();
    };
    registry.add(&stays, 0);
    // Added twice on purpose: the count of 1 below shows that a member gets the event once.
    registry.add(&stays, 0);
    registry.add(&leaves, 0);
    registry.add(dies.get(), 0);

    for (int i = 0; i < 100; ++i)
        registry.wake();
    EXPECT_EQ(stays.count, 0); // never inside the call
    runEvents(120);
    EXPECT_EQ(stays.count, 1);
    EXPECT_EQ(leaves.count, 0);

    QElapsedTimer timer;
    timer.start();
    for (int i = 0; i < 20; ++i) {
        registry.wake();
        runEvents(10);
    }
    EXPECT_GE(stays.count, 3);
    // At most one event per 50 ms, plus the one counted before the timer started and one that may
    // go out at once: 200 ms allow 200 / 50 + 2 = 6.
    EXPECT_LE(stays.count, timer.elapsed() / 50 + 2);
}

TEST_F(Events, aLongOperationIsPairedAndHoldsDeferredEvents)
{
    struct : IKCoreNotifyFilter {
        int notify(const ovoNotify& notice) override
        {
            heard.push_back(notice.id);
            return 1;
        }
        std::vector<unsigned> heard;
    } filter;
    KNotifySource core;
    core.addNotifyFilter(&filter);
    KDeferredEventRegistry registry;
    Member member;
    registry.add(&member, 0);

    try {
        LongOperation open(&core, &registry);
        registry.wake();
        registry.sendNow();
        runEvents(80);
        EXPECT_EQ(member.count, 0);
        // Leaves the block by an exception, so the end notice and the release must come from the
        // destructor of the operation.
        throw std::runtime_error("damaged file");
    } catch (const std::runtime_error&) {
    }
    EXPECT_EQ(filter.heard, (std::vector<unsigned>{NotifyLongOperationBegins, NotifyLongOperationEnds}));
    runEvents(80);
    // The wake and the sendNow held back above come out as one event.
    EXPECT_EQ(member.count, 1);
}

TEST_F(Events, aCommonEventClimbsUntilItIsTaken)
{
    Window top;
    Window middle(&top);
    QWidget leaf(&middle);

    KCommonEvent event;
    EXPECT_TRUE(sendPropagatedEvent(&leaf, &event, false));
    EXPECT_EQ(middle.count, 1);
    EXPECT_EQ(top.count, 0);

    middle.takes = false;
    // Queued, the event is taken over and therefore allocated; the direct call above left it with
    // the caller, so it could stand on the stack.
    EXPECT_FALSE(sendPropagatedEvent(&leaf, new KCommonEvent, true));
    EXPECT_EQ(top.count, 0);
    runEvents(10);
    EXPECT_EQ(top.count, 1);
}

TEST_F(Events, shortMemoryIsToldOnceEachTime)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("memory");
    MemoryWatch watch(nullptr, path);
    int told = 0;
    QObject::connect(&watch, &MemoryWatch::memoryIsShort, [&told] { ++told; });
    const auto tells = [&](const QByteArray& available) {
        // The limit is 5 % of 16000000, that is 800000 kB. MemFree lies far below it throughout
        // and must not count.
        writeFile(path, "MemTotal: 16000000 kB\nMemFree: 100 kB\nMemAvailable:   " + available + " kB\n");
        const int before = told;
        watch.look();
        return told > before;
    };
    EXPECT_FALSE(tells("8000000"));
    EXPECT_TRUE(tells("300000"));
    EXPECT_FALSE(tells("200000"));
    // Enough memory again tells nothing, but it lets the next shortage be told.
    EXPECT_FALSE(tells("8000000"));
    EXPECT_TRUE(tells("300000"));
    writeFile(path, "");
    EXPECT_NO_THROW(watch.look());
}
