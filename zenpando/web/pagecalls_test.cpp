// Pages of the module in the real browser, calling the real slots.
#include "host/runtime/settings.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/hostfixture.h"
#include "host/testing/httpresponder.h"
#include "host/web/kxcommonwebwidget.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/web/kpomracommonwebwidget.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/kxwebviewjsapibase.h"
#include "zenpando/web/pagescripts_test.h"

#include <QNetworkReply>
#include <QPointer>

namespace {

// The page calls these slots by name through host.call. Each one shows one way a slot can treat
// its context: answer it, leave it unanswered, keep it for later, or destroy the page while the
// call is still running.
class TestApi : public KxWebViewJsApiBase
{
    Q_OBJECT

public:
    using KxWebViewJsApiBase::KxWebViewJsApiBase;

    QStringList heard;
    // A copy of the context of the last call to later(), so that a test can answer after the slot
    // has returned.
    KxWebViewJSContext kept;

public slots:
    void echo(KxWebViewJSContext& context) { setResult(context, parseContextArgs(context)); }
    // Sets no answer, which the page sees as null. A call without "text" still adds an entry, an
    // empty one.
    void say(KxWebViewJSContext& context) { heard.append(context.getValue(QStringLiteral("text")).toString()); }
    void later(KxWebViewJSContext& context) { kept = context; }
    // The page is gone after the delete, so nothing may follow it here; the context is left
    // untouched.
    void closeInside(KxWebViewJSContext&) { delete GetHostWidget(); }
    void checkUserLogin(KxWebViewJSContext& context) { setResult(context, QVariant("of the derived class")); }
    // Has the wrong parameter type for a call from the page. The page must get the same error as
    // for an unknown name, and "never" must not turn up in heard.
    void wrongSignature(int) { heard.append(QStringLiteral("never")); }
};

class TestPage : public KPomraCommonWebWidget
{
public:
    TestPage()
        : KPomraCommonWebWidget(nullptr, QStringLiteral("test"))
    {
        resize(320, 200);
        // While this constructor runs, virtual calls go no further than TestPage. Overrides in a
        // class derived from it, such as Broken below, take effect only for calls made later.
        init(localWebPageUrl(PageLoading), getServerAppId());
    }

    // Null until createJsApi has run, which is why the fixture checks it before it asks whether
    // scripts are ready.
    TestApi* api = nullptr;

protected:
    ovolite::KxCommonJsApi* createJsApi() override { return api = new TestApi(webViewContainer(), this); }
};

} // namespace

class PageCalls : public HostFixture
{
protected:
    PageCalls()
        : page(new TestPage)
    {
        page->show();
        // A constructor cannot use ASSERT_TRUE, so the outcome is stored and the tests that use
        // this page assert it first.
        ready = waitUntil([this] { return page && page->api && page->webViewContainer()->isScriptReady(); }, 20000);
    }
    // Some tests delete the page themselves. The QPointer is null by then, and deleting null does
    // nothing.
    ~PageCalls() override { delete page; }

    QVariant run(const QString& script) { return runInPage(*page->webViewContainer(), script); }
    // Waits for the promise and gives its value as JSON text, so a string comes back with its
    // quotes and no answer comes back as null. run() above gives the value of the script itself.
    QString call(const QString& expression) { return awaitInPage(*page->webViewContainer(), expression); }

    QPointer<TestPage> page;
    bool ready = false;
};

TEST_F(PageCalls, answerWhatTheSlotSets)
{
    ASSERT_TRUE(ready);
    const struct {
        const char* call;
        const char* answer;
    } cases[] = {
        {"host.call('echo', {a: 1, b: \"it's \\\"quoted\\\"\\n</script>\"})", "{\"a\":1,\"b\":\"it's \\\"quoted\\\"\\n</script>\"}"},
        {"host.call('echo')", "{}"},
        {"host.call('say', {text: 'hello'})", "null"},
        {"host.call('say')", "null"},
        {"host.call('nothing')", "{\"callstatus\":\"error\",\"errormsg\":\"empty interface\"}"},
        {"host.call('wrongSignature', {})", "{\"callstatus\":\"error\",\"errormsg\":\"empty interface\"}"},
        {"host.call('util.isFileExist', {path: '/'})", "true"},
        {"host.call('checkUserLogin')", "\"of the derived class\""},
    };
    // The first case carries quotes, a line break and a closing script tag, which must all survive
    // the way to the slot and back. An unknown name and a slot with the wrong signature give the
    // same error.
    for (const auto& one : cases)
        EXPECT_EQ(call(one.call), QString::fromUtf8(one.answer)) << one.call;
    // The empty entry is from the call of say without arguments. Nothing was added by
    // wrongSignature.
    EXPECT_EQ(page->api->heard, (QStringList{"hello", ""}));

    call("host.call('registPushUIEventHandler', {handler: 'pushed'})");
    // A registration without a handler must not wipe out the one before it.
    call("host.call('registPushUIEventHandler', {})");
    EXPECT_EQ(page->api->eventHandler(), "pushed");
}

TEST_F(PageCalls, requestsOfThePage)
{
    ASSERT_TRUE(ready);
    HttpResponder server;
    server.decide = [](const HttpAsked& asked) {
        // The delay of 2000 is far beyond the timeout of 50 that the page asks for, so this
        // request has to end as a timeout.
        if (asked.path == "/late")
            return HttpAnswer{200, "late", {}, 2000};
        // Sends back what arrived, so the answers in the table show the method, the headers and
        // the body the browser side really sent.
        const QByteArray text = asked.method + ' ' + asked.headers["content-type"] + ' ' + asked.headers["accept-encoding"] + ' ' + asked.body;
        // qCompress puts four bytes of length in front of the zlib stream. Without them the rest
        // is what HTTP calls deflate, and the page must receive it unpacked.
        return HttpAnswer{asked.path == "/bad" ? 500 : 200, qCompress(text).mid(4), {{"Content-Encoding", "deflate"}}};
    };
    const struct {
        const char* call;
        const char* answer; // result, error, timeout
    } cases[] = {
        {"httpGet', {url: '%1/a'}", "GET  deflate |false|false"},
        {"httpPost', {url: '%1/a', data: {n: [1, 'ü']}}", "POST application/json deflate {\"n\":[1,\"ü\"]}|false|false"},
        {"httpPost', {url: '%1/a', data: 'a=1'}", "POST application/x-www-form-urlencoded deflate a=1|false|false"},
        {"httpDelete', {url: '%1/a'}", "DELETE  deflate |false|false"},
        {"httpGet', {url: '%1/late', timeout: 50}", "|false|true"},
        {"httpGet', {url: 'http://elsewhere.example/a'}", "undefined|undefined|undefined"},
        {"httpGet', {url: 'file:///etc/passwd'}", "undefined|undefined|undefined"},
        {"httpGet', {}", "undefined|undefined|undefined"},
    };
    for (const auto& one : cases) {
        const QString request = QStringLiteral("host.call('") + QString::fromUtf8(one.call).replace("%1", server.url("")) + ')';
        // join() would turn undefined into an empty text. Converting each value first keeps a
        // refused request, "undefined|undefined|undefined", apart from a timeout, "|false|true".
        EXPECT_EQ(call(request + ".then(function (a) { return [String(a.result), a.error + '', a.timeout + ''].join('|'); })"),
                  '"' + QString::fromUtf8(one.answer).replace('"', "\\\"") + '"')
            << one.call;
    }
    // Four requests for /a and one for /late; the last three cases must not reach the server.
    EXPECT_EQ(server.asked.size(), 5);

    run("window.answered = function (text) { window.heard = JSON.parse(text).errorCode; }");
    call("host.call('httpGet', {url: '" + server.url("/bad") + "', callback: 'answered'})");
    // The callback is waited for separately, as the answer to the call may come before it. An HTTP
    // status of 500 is reported as Qt's error code, not as the number 500.
    EXPECT_TRUE(waitUntil([this] { return run("window.heard").toInt() == QNetworkReply::InternalServerError; }));
}

TEST_F(PageCalls, whatThePageMayKeepAndKnow)
{
    ASSERT_TRUE(ready);
    EXPECT_EQ(call("host.call('isPreviewIdVisible')"), "false");
    call("host.call('setPreviewIdVisible', {visible: true})");
    EXPECT_EQ(call("host.call('isPreviewIdVisible')"), "true");
    // The first answer is only "_". The real value is there after idle(), and its JSON text,
    // quotes included, is then longer than 8 characters.
    EXPECT_EQ(call("host.call('getProfession')"), "\"_\"");
    idle();
    EXPECT_GT(call("host.call('getProfession')").size(), 8);

    for (const auto& [device, isTrying] : {std::pair("a", "true"), {"b", "false"}}) {
        // The value is changed between two calls on the same page, so the answer must be worked
        // out afresh and not remembered.
        KHostRegistry().setValue("hdid", device);
        EXPECT_EQ(call("host.call('devabtest')"), isTrying) << device;
    }
}

TEST_F(PageCalls, lateAnswersAndEventsReachThePage)
{
    ASSERT_TRUE(ready);
    run(QStringLiteral("window.late = []; host.call('later').then(function (v) { late.push(v); });"
                       "host.on('news', function (text) { late.push(text); });"));
    // The outcome is not checked: this call has no arguments, so kept.arguments() stays empty and
    // cannot show that the call has arrived.
    waitUntil([this] { return page->api->kept.isAnswered() || !page->api->kept.arguments().isEmpty(); }, 100);
    page->api->callbackToJS(QStringLiteral("news"), QStringLiteral("it's </script> \"here\""));
    page->api->publishResult(page->api->kept, 7);
    // A context takes one answer. The 8 must be dropped, which leaves the event and the 7 in the
    // list.
    page->api->publishResult(page->api->kept, 8);
    EXPECT_TRUE(waitUntil([this] { return run(QStringLiteral("late.length")).toInt() == 2; }));
    EXPECT_EQ(run(QStringLiteral("JSON.stringify(late)")).toString(), QStringLiteral("[\"it's </script> \\\"here\\\"\",7]"));
}

TEST_F(PageCalls, answersForAClosedPageGoNowhere)
{
    ASSERT_TRUE(ready);
    // void throws away the promise, which nobody answers yet. The argument is there so that the
    // wait below can see the call arrive.
    run(QStringLiteral("void host.call('later', {a: 1})"));
    ASSERT_TRUE(waitUntil([this] { return !page->api->kept.arguments().isEmpty(); }));
    // Copied before the delete, because kept can no longer be reached through page afterwards.
    KxWebViewJSContext call = page->api->kept;
    delete page;
    // The answer has nowhere to go. It must do no harm and still mark the context as answered.
    call.setResult(7);
    turn(2);
    EXPECT_TRUE(call.isAnswered());
}

TEST_F(PageCalls, pageMayBeClosedInsideItsOwnCall)
{
    ASSERT_TRUE(ready);
    run(QStringLiteral("void host.call('closeInside')"));
    EXPECT_TRUE(waitUntil([this] { return !page; }));
}

TEST_F(PageCalls, failedLoadShowsTheErrorPageAndRetryLoadsAgain)
{
    ASSERT_TRUE(ready);
    const auto reports = [this] { return events.count(QStringLiteral("pomra_common_webpage_perf")); };
    EXPECT_TRUE(waitUntil([&] { return reports() == 1; }));
    // The first load has made one report. Each round adds two, one for the failure and one for the
    // page that is seen again, so the count goes from 1 to 3 to 5.
    int told = 1;
    // One address fails because the file does not exist, the other because of its scheme.
    for (const QString& address : {localWebPageUrl(PageLoading) + ".missing", QString("ftp://example.com/")}) {
        page->reload(address, {});
        ASSERT_TRUE(waitUntil([this] { return page->isErrorPageShown() && page->webViewContainer()->isScriptReady(); }, 15000));
        EXPECT_TRUE(page->webViewContainer()->getMainFrameLoadedUrl().contains(QStringLiteral("error-net.html")));
        page->reload(localWebPageUrl(PageLoading), {});
        EXPECT_TRUE(waitUntil([this] { return !page->isErrorPageShown() && page->webViewContainer()->isScriptReady(); }, 20000));
        told += 2; // failed, seen again
        EXPECT_TRUE(waitUntil([&] { return reports() == told; })) << address.toStdString();
    }
}

TEST_F(PageCalls, aPageComesToTheFrontWhenItMayBeSeen)
{
    class Hidden : public KPomraCommonWebWidget
    {
    public:
        // init() belongs in the body: m_isFull and waiting are set up by then, and the overrides
        // below use both.
        Hidden(const QString& url, bool isFull)
            : KPomraCommonWebWidget(nullptr)
            , m_isFull(isFull)
        {
            init(url, getServerAppId());
            show();
        }
        QPointer<QWidget> waiting;

    protected:
        QWidget* createWaitingWidget() override { return waiting = new QWidget; }
        // Decides what the page can say: the full API has showView, which the test calls to end
        // the waiting.
        ovolite::KxCommonJsApi* createJsApi() override
        {
            return m_isFull ? new KxWebViewJsApiBase(webViewContainer(), this)
                            : new ovolite::KxCommonJsApi(webViewContainer());
        }

    private:
        bool m_isFull;
    };
    HttpResponder server;
    // An empty page that never calls showView by itself.
    server.answers["/silent"] = {200, "<html></html>", {{"Content-Type", "text/html"}}};

    Hidden plain(server.url("/silent"), false); // nobody could tell when it may be seen
    EXPECT_TRUE(plain.waiting->isVisible());
    EXPECT_TRUE(waitUntil([&] { return !plain.waiting->isVisible(); }, 15000));

    Hidden full(server.url("/silent"), true);
    ASSERT_TRUE(waitUntil([&] { return full.webViewContainer()->isScriptReady(); }, 15000));
    // Scripts being ready is not enough for the full API. These turns give a waiting widget that
    // is hidden too early the chance to show it.
    turn(3);
    EXPECT_TRUE(full.waiting->isVisible());
    runInPage(*full.webViewContainer(), "void host.call('showView')");
    EXPECT_TRUE(waitUntil([&] { return !full.waiting->isVisible(); }));
}

TEST_F(PageCalls, anotherPageApiTakesOverAndTheFormerOneGoes)
{
    KxBeautifyWebWidget widget(nullptr, 0, true, localWebPageUrl(PageLoading));
    widget.show();
    // The browser must exist before the API is exchanged, so that this test covers a page that is
    // already there.
    ASSERT_TRUE(waitUntil([&] { return widget.webViewContainer()->hasBrowser(); }, 20000));
    QPointer<TestApi> former;
    for (int round = 0; round < 2; ++round) {
        auto* api = new TestApi(widget.webViewContainer(), &widget);
        widget.setJsApi(api);
        EXPECT_EQ(widget.jsApi(), api);
        // In the first round former is null and only the scripts count. In the second the API of
        // the first round must have been destroyed.
        ASSERT_TRUE(waitUntil([&] { return widget.webViewContainer()->isScriptReady() && !former; }, 20000));
        EXPECT_EQ(awaitInPage(*widget.webViewContainer(), "host.call('say', {text: 'hello'})"), "null");
        EXPECT_EQ(api->heard, QStringList("hello"));
        former = api;
    }
    runInPage(*widget.webViewContainer(), "void host.call('closeWindow')");
    EXPECT_TRUE(waitUntil([&] { return !widget.isVisible(); }));
}

TEST_F(PageCalls, aPageInTheMainWindowClosesOnlyItself)
{
    ASSERT_TRUE(ready);
    page->setParent(&window());
    // setParent() hides a widget, so it has to be shown again before closing it can prove
    // anything.
    page->show();
    run("void host.call('closeWindow')");
    EXPECT_TRUE(waitUntil([this] { return page->isHidden(); }));
    EXPECT_TRUE(window().isVisible());
}

TEST_F(PageCalls, callsMadeBeforeThePageIsReadyArriveInOrder)
{
    ASSERT_TRUE(ready);
    page->reload(localWebPageUrl(PageNotFound), {});
    // Nothing waits for the page after reload(), so this script and the three events below must be
    // held back and then run in the order they were given.
    page->webViewContainer()->executeJavaScript(
        QStringLiteral("window.order = []; host.on('news', function (text) { order.push(text); })"));
    for (const char* text : {"1", "2", "3"})
        page->invokeJs(QStringLiteral("news"), QLatin1String(text));
    // Until the held script has run there is no window.order, and the first half of the expression
    // avoids an error.
    EXPECT_TRUE(waitUntil([this] { return run(QStringLiteral("window.order && order.join()")).toString() == "1,2,3"; }, 20000));
}

TEST_F(PageCalls, pageOfTheServiceAsksAnswersAndSurvivesAReload)
{
    ASSERT_TRUE(ready);
    for (int round = 0; round < 2; ++round) {
        page->reload(KWebResourceLocator::pageUrlWithLanguage(PageSmartBeautifyPane), {});
        ASSERT_TRUE(waitUntil([this] { return page->webViewContainer()->isScriptReady(); }, 20000));
        EXPECT_EQ(call("host.call('echo', {round: 1})"), "{\"round\":1}");
        // A load discards the script state of the page before it, so the listener is registered
        // again in each round.
        run(QStringLiteral("window.heard = ''; host.on('news', function (text) { heard = text; })"));
        page->api->callbackToJS(QStringLiteral("news"), QStringLiteral("yes"));
        EXPECT_TRUE(waitUntil([this] { return run(QStringLiteral("heard")).toString() == "yes"; }));
    }
}

TEST_F(PageCalls, pageThatTakesTooLongEndsInTheErrorPage)
{
    ASSERT_TRUE(ready);
    // Must be set before the reload whose loading time it limits.
    ovrt::KPluginsSettings().setValue(QStringLiteral("webwidget/timeout"), 1);
    page->reload(KWebResourceLocator::pageUrl(PageSmartBeautifyPane), {});
    EXPECT_TRUE(waitUntil([this] { return page->isErrorPageShown() && page->webViewContainer()->isScriptReady(); }, 20000));
}

TEST_F(PageCalls, errorPageThatFailsIsNotLoadedAgain)
{
    class Broken : public TestPage
    {
    protected:
        QString getErrorPage() const override { return localWebPageUrl(PageLoading) + QStringLiteral(".gone"); }
    };
    Broken broken;
    ASSERT_TRUE(waitUntil([&] { return broken.api && broken.webViewContainer()->isScriptReady(); }, 20000));
    int loads = 0;
    // Connected after the first page is ready, so the count starts with the missing page. Its
    // error page, missing as well, makes 2.
    QObject::connect(broken.webViewContainer(), &KxWebViewContainer::loadStart, [&loads] { ++loads; });
    broken.reload(localWebPageUrl(PageLoading) + QStringLiteral(".missing"), {});
    waitUntil([&] { return loads >= 2; }, 20000);
    // The wait above may end at the second load. This leaves time for a third one, which would
    // mean the error page is loaded over and over.
    runEvents(500);
    EXPECT_LE(loads, 2);
}

TEST_F(PageCalls, dialogOfAPageAnswersShowsTheErrorPageAndClosesFromInside)
{
    ASSERT_TRUE(ready);
    const QString address = KWebResourceLocator::pageUrl(PageSmartBeautifyPane);
    // The dialog goes away when its page closes it, and the QPointer shows that at the end. The
    // reference inside must not be used after that.
    const QPointer<ovolite::KxCommonWebDialog> dialog(
        page->api->openNewUrlDialog({{"url", address}, {"width", 300}, {"height", 200}}, false));
    ASSERT_TRUE(dialog);
    KxWebViewContainer& inside = *dialog->webWidget()->webViewContainer();
    ASSERT_TRUE(waitUntil([&] { return inside.isScriptReady(); }, 20000));
    EXPECT_TRUE(awaitInPage(inside, "host.call('getAppInfo')").contains("\"appName\":\"pando\""));
    // The empty text at the end becomes the value of the script, in place of whatever host.on
    // returns.
    run("window.told = []; host.on('chosen', function (text) { told.push(text); }); ''");
    // An object reaches the listener as JSON text and a string as it is, without quotes.
    runInPage(inside, "host.call('returnNewWidgetResult', {name: 'chosen', result: {a: 1}});"
                      "void host.call('returnNewWidgetResult', {name: 'chosen', result: 'red'})");
    EXPECT_TRUE(waitUntil([this] { return run("told.join()").toString() == "{\"a\":1},red"; }));

    // The error page is loaded into the same container, so inside stays valid, and closeWindow has
    // to work from there too.
    dialog->webWidget()->reload(localWebPageUrl(PageLoading) + ".missing", {});
    EXPECT_TRUE(waitUntil([&] { return inside.isScriptReady() && inside.getMainFrameLoadedUrl().contains("error-net.html"); }, 20000));
    runInPage(inside, "void host.call('closeWindow')");
    EXPECT_TRUE(waitUntil([&] { return !dialog; }));
}

#include "pagecalls_test.moc"
