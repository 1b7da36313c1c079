/*
 * Checks the chaining of futures: the order of steps, the way of a failure and the end of
 * abandoned work. Steps are posted to the application object, so the tests wait for their effects
 * instead of expecting them right after the call.
 */
#include "host/base/future.h"

#include "host/testing/hostfixture.h"

namespace
{

class Futures : public HostFixture
{
};

} // namespace

TEST_F(Futures, stepsRunInLaterTurnsAndAFurtherFutureIsWaitedFor)
{
    QStringList order;
    Promise<int> first;
    first.future()
        .then(qApp, [&](int value) {
            order.append(QString::number(value));
            // Returns a future, so the second step gets the text "42" rather than the future
            // itself.
            return runOnWorker([value] { return QString::number(value * 2); });
        })
        .then(qApp, [&](const QString& text) { order.append(text); });
    first.resolve(21);
    first.resolve(5); // only the first counts
    EXPECT_TRUE(order.isEmpty());
    ASSERT_TRUE(waitUntil([&] { return order.size() == 2; }));
    EXPECT_EQ(order, (QStringList{"21", "42"}));
}

TEST_F(Futures, aFailureReachesTheNextStepThatTakesIt)
{
    std::optional<FutureError> seen;
    bool wentOn = false;
    Future<int>::rejected({7, "gone"})
        .then(qApp, [&](int) { wentOn = true; })
        .finally(qApp, [&](const Settled<Nothing>& settled) { seen = settled.error(); });
    ASSERT_TRUE(waitUntil([&] { return seen.has_value(); }));
    EXPECT_EQ(seen->code, 7u);
    EXPECT_EQ(seen->message, "gone");
    EXPECT_FALSE(wentOn);
}

TEST_F(Futures, whatNobodyCanEndIsTerminated)
{
    int terminated = 0;
    const auto count = [&](const auto& settled) {
        terminated += !settled.isOk() && settled.error().code == FutureError::Terminated;
    };
    {
        const Promise<int> dropped;
        dropped.future().finally(qApp, count);
    }
    auto asker = std::make_unique<QObject>();
    Future<int>::resolved(1).then(asker.get(), [](int value) { return value; }).finally(qApp, count);
    // The step is already posted but hasn't run. With its object gone it is dropped, and the
    // `finally` behind it hears Terminated.
    asker.reset();
    EXPECT_TRUE(waitUntil([&] { return terminated == 2; }));
}
