/*
 * Runs single downloads, groups of them and two services built for resources and requests against
 * a test server, and checks what they signal, what they leave on disk and what they ask for. A
 * test sets server.answers or server.decide, describes a request with fetch, turns it into an id
 * with create and attaches a task or group to that id. Listeners are connected before run, as the
 * events arrive while waitUntil or runEvents turns the event loop. The list server.asked shows
 * which requests were made, and so also which were spared.
 */
#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/net/kmultidownloadtasks.h"
#include "host/net/kpomranetwork.h"
#include "host/net/kpomraresnetworksdk.h"
#include "host/testing/httpresponder.h"
#include "host/testing/testruntime.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFileInfo>
#include <QNetworkReply>

#include <gtest/gtest.h>

using Status = DownloadStatus;

namespace
{
class Downloads : public testing::Test
{
protected:
    // Without a file the save path stays empty, and the task then gives the body as its result.
    // The case is kept apart because filePath of an empty name would give the folder itself.
    KDownloadParams fetch(const QString& path, const QString& file = {})
    {
        KDownloadParams params;
        params.setUrl(server.url(path));
        params.setSavePath(file.isEmpty() ? QString() : folder.filePath(file));
        return params;
    }

    TASKID create(const KDownloadParams& params) { return KDownloadMgr::defaultInstance()->createTask(params); }

    // Declared first, so it is built before the server and the folder and destroyed after them.
    TestRuntime runtime;
    HttpResponder server;
    QTemporaryDir folder;
};

// What a task says, in order.
struct Heard {
    // Listens by lambdas that hold this, so the object must stay where it is as long as the task
    // can signal. Success and error both count in ends, which shows a task that ends twice or in
    // both ways.
    explicit Heard(KDownloadTask& task)
    {
        QObject::connect(&task, &KDownloadTask::onStatus,
                         [this](TASKID, Status, Status now) { states.push_back(now); });
        QObject::connect(&task, &KDownloadTask::onSuccess, [this](TASKID, const QString& text) {
            result = text;
            ++ends;
        });
        QObject::connect(&task, &KDownloadTask::onError, [this](TASKID, const KDownloadErrorInfo& info) {
            error = info;
            ++ends;
        });
    }
    // True only for exactly one end. After the first one the events run for another 20 ms, so that
    // a wrong second one has time to come.
    bool wait() const
    {
        const bool hasEnded = waitUntil([this] { return ends > 0; });
        runEvents(20);
        return hasEnded && ends == 1;
    }

    std::vector<Status> states;
    // The path of the file if the task saved one, otherwise the body as text.
    QString result;
    KDownloadErrorInfo error;
    int ends = 0;
};
} // namespace

TEST_F(Downloads, aFileIsWholeOrNotThere)
{
    // Long enough that the answer cut off after 200000 bytes has already delivered a good part of
    // the file.
    const QByteArray content(300000, 'x');
    // In capitals here and in small letters in the test of the resources, so both ways of writing
    // have to match.
    const QString md5 = QCryptographicHash::hash(content, QCryptographicHash::Md5).toHex().toUpper();
    struct Case {
        const char* name;
        HttpAnswer answer;
        qint64 size;
        QString md5;
        int code;
        int status;
    };
    // The last numbers are the expected error and server status. The status is 200 where an answer
    // came but its content was bad, and 0 where the connection dropped before one. In "wrong size"
    // 5 stands against 300000 bytes that arrive in full.
    const Case cases[] = {
        {"whole", {200, content}, content.size(), md5, KDownloadErrorInfo::NoError, 0},
        {"cut off", {200, content, {}, 0, 200000}, 0, {}, KDownloadErrorInfo::Incomplete, 200},
        {"wrong size", {200, content}, 5, {}, KDownloadErrorInfo::WrongContent, 200},
        {"wrong checksum", {200, "other"}, 0, md5, KDownloadErrorInfo::WrongContent, 200},
        {"absent", {404, "a page about it"}, 0, {}, KDownloadErrorInfo::Network, 404},
        {"dropped", {200, "", {}, 0, -1, true}, 0, {}, KDownloadErrorInfo::Network, 0},
    };
    for (const Case& each : cases) {
        server.answers["/a"] = each.answer;
        // Each case runs without and with an older file, because a failure must neither leave a
        // piece nor harm what was there.
        for (const bool isThereBefore : {false, true}) {
            // In the very first round the folder "new" doesn't exist yet, so the download has to
            // create it.
            const QString file = folder.filePath("new/a.pptx");
            QFile::remove(file);
            if (isThereBefore)
                writeFile(file, "old");
            KDownloadParams params = fetch("/a", "new/a.pptx");
            params.setExpectedSize(each.size);
            params.setExpectedMd5(each.md5);
            KDownloadTask task;
            Heard heard(task);
            task.attach(create(params), KDownloadMgr::defaultInstance());
            task.run();
            // The end may not be signalled from within run; callers can rely on run returning
            // first.
            EXPECT_EQ(heard.ends, 0);
            ASSERT_TRUE(heard.wait()) << each.name;

            EXPECT_EQ(heard.error.downloadCode, each.code) << each.name << heard.error.message.toStdString();
            EXPECT_EQ(heard.error.serverStatus, each.status) << each.name;
            const bool isGood = each.code == KDownloadErrorInfo::NoError;
            // Good gives the new content, failure the old one or, where nothing was there, the
            // empty result of a file that doesn't exist.
            EXPECT_EQ(readFile(file), isGood ? content : isThereBefore ? QByteArray("old") : QByteArray()) << each.name;
            // Counts the files to find a temporary one left beside the target.
            EXPECT_EQ(QDir(folder.filePath("new")).entryList(QDir::Files).size(), isGood || isThereBefore ? 1 : 0);
            EXPECT_EQ(heard.states, (std::vector{Status::Running, isGood ? Status::Done : Status::Failed}))
                << each.name;
            EXPECT_EQ(heard.result, isGood ? file : QString());
        }
    }
    // A compressed answer would have another length than the file, so the request has to refuse
    // one.
    EXPECT_EQ(server.asked.first().headers["accept-encoding"], "identity");
}

TEST_F(Downloads, requestsAndUploadsAnswerTheirBody)
{
    // Echoes method and body, so the expected texts show both what was sent and how.
    server.decide = [](const HttpAsked& asked) { return HttpAnswer{200, asked.method + ":" + asked.body}; };
    writeFile(folder.filePath("up.bin"), "from file");
    // The save path is set on purpose: a post still gives its body as the result, not a path.
    KDownloadParams post = fetch("/a", "ignored");
    post.setOperation(3);
    post.setUploadData("{}");
    post.setHeader("Content-Type", "application/json");
    KDownloadParams put = fetch("/b");
    put.setOperation(4);
    put.setUploadFilePath(folder.filePath("up.bin"));
    put.setHeader("Content-Type", "");
    // Copied from put, so only the upload file differs.
    KDownloadParams missing = put;
    missing.setUploadFilePath(folder.filePath("missing"));
    const std::pair<KDownloadParams, QString> cases[] = {
        {fetch("/text"), "GET:"}, {post, "POST:{}"}, {put, "PUT:from file"}, {missing, ""}};
    for (const auto& [params, expected] : cases) {
        KDownloadTask task;
        Heard heard(task);
        task.attach(create(params), KDownloadMgr::defaultInstance());
        task.run();
        // Holds for the missing file too, since wait counts an error as an end; its result simply
        // stays empty.
        ASSERT_TRUE(heard.wait());
        EXPECT_EQ(heard.result, expected);
        EXPECT_EQ(task.data(), expected.toUtf8());
    }
    // Three requests for four tasks: the one without its upload file fails before it reaches the
    // server.
    EXPECT_EQ(server.asked.size(), 3);
}

TEST_F(Downloads, retriesOnlyBeforeTheFirstByte)
{
    int left = 2;
    server.decide = [&](const HttpAsked&) {
        // left goes 2, 1, 0: two connections drop and the third request is answered.
        return left-- > 0 ? HttpAnswer{200, "", {}, 0, -1, true} : HttpAnswer{200, "fine"};
    };
    KDownloadParams params = fetch("/a");
    params.setEnableRetry(true);
    KDownloadTask task;
    Heard heard(task);
    task.attach(create(params), KDownloadMgr::defaultInstance());
    task.run();
    ASSERT_TRUE(heard.wait());
    EXPECT_EQ(heard.result, "fine");

    server.asked.clear();
    // Sends 3 of the 7 bytes. The parameters still allow a retry, but after the first byte there
    // may be none, so the server must see a single request.
    server.decide = [](const HttpAsked&) { return HttpAnswer{200, "content", {}, 0, 3}; };
    KDownloadTask cut;
    Heard heardCut(cut);
    cut.attach(create(params), KDownloadMgr::defaultInstance());
    cut.run();
    ASSERT_TRUE(heardCut.wait());
    EXPECT_NE(heardCut.error.downloadCode, 0);
    EXPECT_EQ(server.asked.size(), 1);
}

TEST_F(Downloads, aRedirectWithinTheServiceKeepsTheLogin)
{
    // The relative address keeps the redirect on the same host, which is the condition for sending
    // the cookie along.
    server.answers["/a"] = {302, "", {{"Location", "/b"}}};
    server.answers["/b"] = {200, "fine"};
    KDownloadParams params = fetch("/a");
    params.setCookie("sid=1");
    KDownloadTask task;
    Heard heard(task);
    task.attach(create(params), KDownloadMgr::defaultInstance());
    task.run();
    ASSERT_TRUE(heard.wait());
    EXPECT_EQ(heard.result, "fine");
    // The last request is the one that followed to /b.
    EXPECT_EQ(server.asked.last().headers["cookie"], "sid=1");
}

TEST_F(Downloads, twoTasksForOneFile)
{
    // The delay keeps the first download under way while the other two are started.
    server.answers["/a"] = {200, "first", {}, 50};
    server.answers["/b"] = {200, "second"};
    KDownloadTask first, twin, other;
    Heard heardFirst(first), heardTwin(twin), heardOther(other);
    // The twin wants the same address in the same file and shares the running request. The other
    // wants a different address for that file, so it has to wait its turn.
    for (auto& [task, path] : {std::pair{&first, "/a"}, {&twin, "/a"}, {&other, "/b"}}) {
        task->attach(create(fetch(path, "same")), KDownloadMgr::defaultInstance());
        task->run();
    }
    ASSERT_TRUE(heardOther.wait());
    // Not waited for: since the other comes last, both must have ended by now.
    EXPECT_EQ(heardFirst.ends, 1);
    EXPECT_EQ(heardTwin.ends, 1);
    EXPECT_EQ(heardTwin.result, folder.filePath("same"));
    // One request for /a on behalf of two tasks, and one for /b.
    EXPECT_EQ(server.asked.size(), 2);
    EXPECT_EQ(readFile(folder.filePath("same")), "second");
}

TEST_F(Downloads, aFileThatCameForAnotherIsCheckedToo)
{
    server.answers["/a"] = {200, "first", {}, 50};
    KDownloadTask first, strict;
    Heard heardFirst(first), heardStrict(strict);
    KDownloadParams params = fetch("/a", "same");
    first.attach(create(params), KDownloadMgr::defaultInstance());
    // Changed after the first id was created, so only the second task demands a checksum, one that
    // "first" doesn't have.
    params.setExpectedMd5(QString(32, '0'));
    strict.attach(create(params), KDownloadMgr::defaultInstance());
    first.run();
    strict.run();
    ASSERT_TRUE(heardStrict.wait());
    EXPECT_EQ(heardFirst.error.downloadCode, KDownloadErrorInfo::NoError);
    EXPECT_EQ(heardStrict.error.downloadCode, KDownloadErrorInfo::WrongContent);
    // The failed check concerns the strict task alone and may not take away the file that the
    // first one got.
    EXPECT_EQ(readFile(folder.filePath("same")), "first");
}

TEST_F(Downloads, anUnknownTaskFailsOnceUnlessCancelled)
{
    for (const bool isCancelled : {false, true}) {
        KDownloadTask task;
        Heard heard(task);
        // No task has the id 0. The failure is signalled later from the event loop, which leaves
        // time for a second run and for the cancel.
        task.attach(0, KDownloadMgr::defaultInstance());
        task.run();
        task.run();
        if (isCancelled)
            task.cancel();
        // wait can't be used here because the cancelled task has no end to wait for.
        runEvents(30);
        EXPECT_EQ(heard.ends, isCancelled ? 0 : 1);
    }
}

TEST_F(Downloads, aSilentServerIsGivenUp)
{
    // The answer would take 60 seconds, while the tasks put up with 100 ms of silence. Each kind
    // of operation is tried because the limit has to hold for all three.
    server.answers["/a"] = {200, "late", {}, 60000};
    for (const int operation : {KDownloadParams::Post, KDownloadParams::Store, KDownloadParams::Fetch}) {
        KDownloadParams params = fetch("/a", "late");
        params.setOperation(operation);
        params.setUploadData("x");
        params.setLongestSilence(100);
        KDownloadTask task;
        Heard heard(task);
        task.attach(create(params), KDownloadMgr::defaultInstance());
        task.run();
        ASSERT_TRUE(heard.wait()) << operation;
        EXPECT_EQ(heard.error.downloadCode, KDownloadErrorInfo::Network) << operation;
    }
}

TEST_F(Downloads, sixAtATimeTheHigherPriorityFirst)
{
    int running = 0;
    int most = 0;
    server.decide = [&](const HttpAsked&) {
        most = std::max(most, ++running);
        // Counts down after 10 ms although the answer takes 20. So a request is off the count
        // before its client can send the next, and most can't come out too high.
        QTimer::singleShot(10, &server, [&] { --running; });
        return HttpAnswer{200, "fine", {}, 20};
    };
    KMultiDownloadTasks group("group");
    for (int i = 0; i < 20; ++i) {
        KDownloadParams params = fetch(QString("/%1").arg(i));
        // The last one appended has the highest priority. Only if the queue goes by priority can
        // it be among the first.
        params.setPriority(i == 19 ? 5 : 3);
        group.append(create(params));
    }
    group.run();
    ASSERT_TRUE(waitUntil([&] { return group.bAllTaskDone(); }));
    EXPECT_LE(most, 6);
    bool isEarly = false;
    // Looks through all six, since requests sent at the same time may arrive in any order.
    for (int i = 0; i < 6; ++i)
        isEarly |= server.asked[i].path == "/19";
    EXPECT_TRUE(isEarly);
}

TEST_F(Downloads, aGroupRunsAgainAndIsSilentAfterCancel)
{
    server.answers["/a"] = {200, "a"};
    server.answers["/b"] = {200, "b"};
    // Held by pointer because the last round deletes the group from within its own signal.
    auto group = std::make_unique<KMultiDownloadTasks>("group");
    QByteArray heard;
    QObject::connect(group.get(), &KMultiDownloadTasks::onSuccess, [&](TASKID, const QString&, const QByteArray& data) {
        // The mark "!" shows that the group already counts as done while its last signal is being
        // handled.
        heard += data + (group->bAllTaskDone() ? "!" : "");
    });
    QObject::connect(group.get(), &KMultiDownloadTasks::onError, [&] { heard += group->bAllTaskDone() ? "E!" : "E"; });

    group->append(create(fetch("/a")));
    group->run();
    ASSERT_TRUE(waitUntil([&] { return heard == "a!"; }));
    // The server has no answer for this path, so the task fails. The group had finished before,
    // and must take new tasks and run again.
    group->append(create(fetch("/absent")));
    group->run();
    ASSERT_TRUE(waitUntil([&] { return heard == "a!E!"; }));

    // Cancelled, then deleted, inside the first signal.
    for (const bool isDeleted : {false, true}) {
        heard.clear();
        // Connected after the listener above and so called after it: the first "b" is noted before
        // the group is cancelled or deleted.
        const auto connection = QObject::connect(group.get(), &KMultiDownloadTasks::onSuccess, [&] {
            if (isDeleted)
                group.reset();
            else
                group->cancel();
        });
        for (int i = 0; i < 5; ++i)
            group->append(create(fetch("/b")));
        group->run();
        ASSERT_TRUE(waitUntil([&] { return !heard.isEmpty(); }));
        // Leaves the other four tasks time to signal wrongly. The "b" has no mark because they
        // were still open.
        runEvents(50);
        EXPECT_EQ(heard, "b");
        // Otherwise the cancelling listener would still be there in the next round.
        QObject::disconnect(connection);
    }
}

TEST_F(Downloads, pausedTasksGoOn)
{
    server.answers["/a"] = {200, "fine", {}, 300};
    KDownloadTask task;
    Heard heard(task);
    task.attach(create(fetch("/a", "file")), KDownloadMgr::defaultInstance());
    task.run();
    runEvents(20);
    task.pause();
    // Together with the 20 ms before it this is longer than the 300 ms of the server, so an
    // unpaused task would have ended by now.
    runEvents(350);
    EXPECT_EQ(heard.ends, 0);
    EXPECT_EQ(task.status(), Status::Paused);
    task.resume();
    ASSERT_TRUE(heard.wait());
    EXPECT_EQ(readFile(folder.filePath("file")), "fine");
}

TEST_F(Downloads, theEndOfTheLibraryStopsThem)
{
    // Slow enough that the answer is still to come when the library ends.
    server.answers["/a"] = {200, "fine", {}, 500};
    KDownloadTask running, waiting;
    Heard heard(running), heardWaiting(waiting);
    // Both want the same file from the same address, so the second depends on the first; each must
    // still be told of the stop.
    for (KDownloadTask* task : {&running, &waiting}) {
        task->attach(create(fetch("/a", "file")), KDownloadMgr::defaultInstance());
        task->run();
    }
    runEvents(20);
    runtime.restart();
    // No events run between the restart and this line: the state must have been reported before
    // restart returned. A stop is neither success nor error, so ends stays 0.
    EXPECT_EQ(heard.states.back(), Status::Stopped);
    EXPECT_EQ(heardWaiting.states.back(), Status::Stopped);
    EXPECT_EQ(heard.ends + heardWaiting.ends, 0);
    EXPECT_FALSE(QFileInfo::exists(folder.filePath("file")));
}

TEST_F(Downloads, resourcesAreCheckedAndKept)
{
    server.answers["/font"] = {200, "font"};
    server.answers["/bad"] = {200, "bad"};
    KPomraResNetworkSDK& service = *KPomraResNetworkSDK::getInstance();
    ovpomraresnetwork::DownloadArgs args;
    args.md5 = QCryptographicHash::hash("font", QCryptographicHash::Md5).toHex();
    // The first address delivers content with the wrong checksum, which must lead on to the second
    // instead of ending in failure. That makes the 2 requests counted below.
    args.urls = QStringList{server.url("/bad"), server.url("/font")};
    args.destinationFile = folder.filePath("a.ttf");

    int succeeded = 0;
    int failed = 0;
    QVariantMap extra;
    QString heardId;
    const auto success = [&](const QString& id, const ovpomraresnetwork::DownloadSuccessInfo& info) {
        heardId = id;
        extra = info.extra;
        ++succeeded;
    };
    ovpomraresnetwork::DownloadFailInfo reason;
    const auto failure = [&](const QString&, const ovpomraresnetwork::DownloadFailInfo& info) {
        reason = info;
        ++failed;
    };

    const QString id = service.startDownload(args, success, {}, failure);
    // The callbacks come later, so the caller has the id before it hears of it.
    EXPECT_EQ(succeeded, 0);
    ASSERT_TRUE(waitUntil([&] { return succeeded == 1; }));
    EXPECT_EQ(heardId, id);
    EXPECT_EQ(readFile(args.destinationFile), "font");
    EXPECT_EQ(server.asked.size(), 2);

    service.startDownload(args, success, {}, failure); // there already
    ASSERT_TRUE(waitUntil([&] { return succeeded == 2; }));
    // Still 2: a file with the right checksum is taken as it is, without asking the server.
    EXPECT_EQ(server.asked.size(), 2);
    writeFile(args.destinationFile, "damaged");
    // The file exists but its checksum is wrong, so it has to be fetched again and replaced.
    service.startDownload(args, success, {}, failure);
    ASSERT_TRUE(waitUntil([&] { return succeeded == 3; }));
    EXPECT_EQ(readFile(args.destinationFile), "font");

    // Without a destination the bytes are handed over in the extra values instead.
    args.destinationFile.clear();
    service.startDownload(args, success, {}, failure);
    ASSERT_TRUE(waitUntil([&] { return succeeded == 4; }));
    EXPECT_EQ(extra["fileByteArray"].toByteArray(), "font");

    args.urls = QStringList(server.url("/bad"));
    service.startDownload(args, success, {}, failure);
    ASSERT_TRUE(waitUntil([&] { return failed == 1; }));
    EXPECT_TRUE(reason.bMd5Err);
    // With no address there is nothing to try, and the failure must still be reported.
    args.urls.clear();
    service.startDownload(args, success, {}, failure);
    ASSERT_TRUE(waitUntil([&] { return failed == 2; }));

    args.urls = QStringList(server.url("/font"));
    service.cancelDownload(service.startDownload(args, success, {}, failure));
    runEvents(50);
    // Four successes and two failures from before; the cancelled download adds nothing to either.
    EXPECT_EQ(succeeded + failed, 6);
}

TEST_F(Downloads, theTemplateServiceAnswersOnce)
{
    // Answers with method, token and body in one piece, so a single comparison covers the verb,
    // the header and the data.
    server.decide = [](const HttpAsked& asked) {
        if (asked.path == "/bad")
            return HttpAnswer{403, "no"};
        return HttpAnswer{200, asked.method + asked.headers["token"] + asked.body, {}, asked.path == "/late" ? 300 : 0};
    };
    KPomraNetWork& network = *KPomraNetWork::instance();
    QByteArray heard;
    ovpomraresnetwork::DownloadFailInfo reason;
    const auto success = [&](const QByteArray& body) { heard = body; };
    const auto failure = [&](const ovpomraresnetwork::DownloadFailInfo& info) {
        reason = info;
        heard = "failed";
    };
    const QByteArray data = "{\"b\": 1,  \"a\":2}"; // as it is, blanks and order included
    const QVariantMap options{{"header", QVariantMap{{"token", "T"}}}, {"data", data}};
    // Makes one request and returns the last thing heard. Nothing may arrive before request
    // returns, and the further 20 ms let a late failure overwrite a success and so be noticed.
    const auto ask = [&](const QString& path, int method, int ms = 3000) {
        heard.clear();
        network.request(server.url(path), options, method, "zenpando", "1.0.0.0", success, failure, ms, 0, true);
        EXPECT_TRUE(heard.isEmpty());
        waitUntil([&] { return !heard.isEmpty(); });
        runEvents(20);
        return heard;
    };
    EXPECT_EQ(ask("/a", KPomraNetWork::Post), "POSTT" + data);
    // The same options as for the post, but a get sends no body.
    EXPECT_EQ(ask("/a", KPomraNetWork::Get), "GETT");
    EXPECT_EQ(ask("/a", KPomraNetWork::Delete), "DELETET" + data);
    EXPECT_EQ(ask("/bad", KPomraNetWork::Post), "failed");
    EXPECT_EQ(reason.httpStatusCode, 403);
    EXPECT_EQ(reason.content, "no");
    // The server takes 300 ms and the request allows 30, so the time limit has to end it.
    EXPECT_EQ(ask("/late", KPomraNetWork::Post, 30), "failed");
    EXPECT_EQ(reason.errorCode, QNetworkReply::TimeoutError);

    heard.clear();
    network.cancel(network.request(server.url("/a"), options, 2, {}, {}, success, failure, 3000));
    runEvents(50);
    EXPECT_EQ(heard, "");
}

TEST_F(Downloads, preparingAnAddonEndsOnce)
{
    KPomraNetWork& network = *KPomraNetWork::instance();
    QString heard;
    const auto done = [&](bool isReady) { heard += isReady ? "y" : "n"; };
    const auto progress = [&](double part) { heard += QString::number(part); };
    // No loader is set yet, so the answer is no; it too comes only after the call has returned.
    network.preparePlugin("unknown", done, progress);
    EXPECT_EQ(heard, "");
    ASSERT_TRUE(waitUntil([&] { return heard == "n"; }));

    heard.clear();
    // This loader misbehaves on purpose: it reports progress and a second end after the first.
    // Only what came up to the first end may get through, which is "0.5" and "y".
    network.setPluginLoader([](const QString&, const auto& done, const auto& progress) {
        progress(0.5);
        done(true);
        progress(1);
        done(false);
    });
    network.preparePlugin("known", done, progress);
    ASSERT_TRUE(waitUntil([&] { return !heard.isEmpty(); }));
    EXPECT_EQ(heard, "0.5y");
}
