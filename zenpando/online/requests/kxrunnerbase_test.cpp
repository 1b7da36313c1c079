#include "zenpando/online/requests/kxrunnerbase.h"

#include "host/testing/hostfixture.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include <QNetworkAccessManager>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

const QString path = "/standin/signin";
const QByteArray person = R"({"user":"Ada"})";

struct Runner : KxRunnerBase {
    Runner()
    {
        connect(this, &KxRunnerBase::done, [this](RunnerResult result, const QJsonDocument& document) {
            results.push_back(result);
            answer = document.object();
        });
    }

    void ask(int ms = 5000, const QByteArray& body = person, const QString& where = path)
    {
        init("changelayout", KxNetworkManager::instance()->networkAccessManager(),
             getDomainUrlWithPath("pomraapiquarx", where), ms, body, "r1");
    }

    RunnerResult next()
    {
        EXPECT_TRUE(waitUntil([&] { return !results.empty(); }));
        const RunnerResult first = results.empty() ? RunnerResult::Success : results.front();
        results.clear();
        return first;
    }

    std::vector<RunnerResult> results;
    QJsonObject answer;
};

void bend(const QJsonObject& how)
{
    bend(path, how);
}

} // namespace

using Runners = HostFixture;

TEST_F(Runners, eachAnswerHasItsResult)
{
    const struct {
        const char* name;
        QJsonObject how;
        RunnerResult result;
    } cases[] = {
        {"answered", {}, RunnerResult::Success},
        {"refused", {{"status", 503}}, RunnerResult::NetworkError},
        {"cut off", {{"cutAfter", 5}}, RunnerResult::NetworkError},
        {"a list", {{"body", "[1]"}}, RunnerResult::InvalidAnswer},
        {"empty", {{"body", ""}}, RunnerResult::InvalidAnswer},
        {"no JSON", {{"body", "{\"a\":"}}, RunnerResult::InvalidAnswer},
        {"too late", {{"delay", 2000}}, RunnerResult::Timeout}, // the last: it may be given up before it has arrived
    };
    Runner runner;
    EXPECT_EQ(runner.elapsedMs(), 0);
    for (const auto& one : cases) {
        bend(one.how);
        runner.ask(one.result == RunnerResult::Timeout ? 100 : 5000);
        EXPECT_TRUE(runner.results.empty()) << one.name;
        EXPECT_EQ(runner.next(), one.result) << one.name;
        EXPECT_FALSE(runner.answer["cookie"].toString().isEmpty()) << one.name; // of the last success
    }
    runner.ask();
    EXPECT_EQ(runner.next(), RunnerResult::Success);

    const QJsonObject request = seen(path).last();
    EXPECT_EQ(request["body"].toString().toUtf8(), person);
    const QJsonObject headers = request["headers"].toObject();
    EXPECT_EQ(headers["x-request-id"], "r1");
    EXPECT_EQ(headers["x-requested-with"], "XMLHttpRequest");
    EXPECT_EQ(headers["zq-client-entrance"], "changelayout");
    EXPECT_EQ(headers["content-type"], "application/json; charset=utf8");
}

TEST_F(Runners, aRequestIsRepeatedThreeTimes)
{
    Runner runner;
    int answers = 0;
    QObject::connect(&runner, &KxRunnerBase::done, [&] {
        ++answers;
        runner.retry();
    });
    for (int i = 0; i < 3; ++i)
        bend({{"status", 503}});
    runner.ask();
    ASSERT_TRUE(waitUntil([&] { return answers == 4; }));
    runEvents(50);
    EXPECT_EQ(runner.results, (std::vector{RunnerResult::NetworkError, RunnerResult::NetworkError,
                                           RunnerResult::NetworkError, RunnerResult::Success}));
    EXPECT_FALSE(runner.canRetry());
}

TEST_F(Runners, withoutBodyOrManagerNothingIsSent)
{
    Runner runner;
    runner.ask(5000, "");
    EXPECT_EQ(runner.results, std::vector{RunnerResult::NothingToSend});
    runner.results.clear();
    runner.ask();
    runner.ask(5000, ""); // nor does the answer to the former question come
    idle();
    runEvents(50);
    EXPECT_EQ(runner.results, std::vector{RunnerResult::NothingToSend});

    auto manager = std::make_unique<QNetworkAccessManager>();
    Runner orphan;
    orphan.init({}, manager.get(), getDomainUrlWithPath("pomraapiquarx", path), 5000, person, {});
    orphan.next();
    manager.reset();
    orphan.retry();
    EXPECT_EQ(orphan.results, std::vector{RunnerResult::NothingToSend});
}

TEST_F(Runners, aFailureLeavesOtherRequestsAlone)
{
    bend({{"delay", 400}});
    Runner slow;
    ASSERT_TRUE(isAskedFor(path, [&] { slow.ask(); }));
    bend({{"status", 503}});
    Runner refused;
    refused.ask();
    EXPECT_EQ(refused.next(), RunnerResult::NetworkError);
    EXPECT_EQ(slow.next(), RunnerResult::Success);
}

TEST_F(Runners, deletingOneEndsItsRequestSilently)
{
    int answers = 0;
    auto runner = std::make_unique<Runner>();
    QObject::connect(runner.get(), &KxRunnerBase::done, [&] { ++answers; });
    runner->ask();
    runner.reset();
    runEvents(100);
    EXPECT_EQ(answers, 0);

    auto* inside = new Runner;
    QObject::connect(inside, &KxRunnerBase::done, [&] {
        ++answers;
        delete inside;
    });
    inside->ask();
    EXPECT_TRUE(waitUntil([&] { return answers == 1; }));
}

TEST_F(Runners, timeOutsStandStillWhilePaused)
{
    bend({{"delay", 4000}});
    Runner runner;
    runner.ask(3000);
    runEvents(50);
    KxRunnerTimerControl::resumeAll(); // without a pause
    {
        const KxRunnerTimerPauseGuard idle(false);
        const KxRunnerTimerPauseGuard outer;
        {
            const KxRunnerTimerPauseGuard inner;
        }
        runEvents(3050);
        EXPECT_TRUE(runner.results.empty());
    }
    EXPECT_EQ(runner.next(), RunnerResult::Success); // 3000 more, the answer comes before

    bend({{"delay", 3000}});
    runner.ask(100);
    {
        const KxRunnerTimerPauseGuard pause;
    }
    EXPECT_EQ(runner.next(), RunnerResult::Timeout);
}
