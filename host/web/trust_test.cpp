// What pages reach by their address, and what happens when the service that they come from fails.
#include "host/base/openwork.h"
#include "host/document/application.h"
#include "host/document/shape.h"
#include "host/net/kpomranetwork.h"
#include "host/runtime/kdomainmgr.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/testing/hostfixture.h"
#include "host/testing/httpresponder.h"
#include "host/web/kxcommonjsapi.h"
#include "host/web/kxwebviewcontainer.h"
#include "host/web/pagedrag.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QMouseEvent>
#include <QRegularExpression>
#include <QWebEnginePage>
#include <QWebEngineView>

#include <csignal>

namespace
{

// Answers only after a dialog that it opens is done.
class AskingApi : public ovolite::KxCommonJsApi
{
    Q_OBJECT

public:
    using KxCommonJsApi::KxCommonJsApi;
    QStringList order;

public slots:
    // Stays unfinished until the other slot has run, so the page's second call must get through
    // while the first one waits. The list records in which order the steps happened.
    void ask(KxWebViewJSContext& context)
    {
        order.append("ask");
        waitUntil([this] { return order.contains("other"); });
        order.append("asked");
        setResult(context, QVariant(true));
    }
    void other(KxWebViewJSContext&) { order.append("other"); }
};

} // namespace

class Pages : public HostFixture
{
protected:
    Pages()
    {
        container.resize(300, 200);
        container.show();
        container.createBrowser();
        waitUntil([this] { return container.hasBrowser(); });
        api = new AskingApi(&container, &container);
        api->jsConnect();
        // Keeps every end of a load, not just the latest, so that tests can count them.
        QObject::connect(&container, &KxWebViewContainer::loadFinished, [this](bool ok) { loads.append(ok); });
    }

    QString service(const QString& path) const { return KDomainMgr::instance()->getDomainUrl("pomraclientweb") + path; }
    // True only if the address was accepted and the first end after that was a success. The list
    // is emptied first, so that an earlier load can't answer for this one. A refused address
    // returns at once, without waiting.
    bool load(const QString& url)
    {
        loads.clear();
        return container.loadURL(url) && waitUntil([this] { return !loads.isEmpty(); }, 20000) && loads.first();
    }
    QVariant run(const QString& script)
    {
        QVariant result;
        // A flag of its own, because a script without a value gives an invalid QVariant, which
        // would look like no answer yet.
        bool done = false;
        container.getWebView()->page()->runJavaScript(script, [&](const QVariant& value) {
            result = value;
            done = true;
        });
        waitUntil([&] { return done; });
        return result;
    }
    // Tells the test service how to treat the next request for this path. Either callback ends the
    // wait, so the order is settled before the test sends the request that it is meant for.
    void bendNext(const QString& path, QJsonObject how)
    {
        how["path"] = path;
        bool done = false;
        KPomraNetWork::instance()->post(
            service("/standin/next"), {{"data", QJsonDocument(how).toJson()}}, KPomraNetWork::Post, "test", "1",
            [&](const QByteArray&) { done = true; }, [&](const auto&) { done = true; }, 5000);
        waitUntil([&] { return done; });
    }

    KxWebViewContainer container;
    AskingApi* api;
    QList<bool> loads;
};

TEST_F(Pages, onlyPagesOfTheAddOnReachTheApplication)
{
    const QString page = "/beautifypando/smartmenu/index.html";
    const QString inside = service(page);
    const QString outside = QString(inside).replace("127.0.0.1", "localhost"); // the same server by another name
    HttpResponder otherPort;                                                   // enters itself as the service
    otherPort.answers["/page"].body = "<title>another</title>";
    // Without the page's path, scheme, host and port are left. Setting them undoes the entry that
    // the responder above made for itself, so that its own page counts as a foreign one.
    HostConfig::instance().setStandInAddress(inside.left(inside.size() - page.size()));
    // The inside page comes a second time after a foreign one, to show that access is given back
    // as well as taken away. Where a page doesn't open, the last column isn't looked at.
    const struct {
        QString url;
        bool opens;
        bool reaches;
    } cases[] = {
        {inside, true, true},
        {outside, true, false},
        {inside, true, true},
        {otherPort.url("/page"), true, false},
        {"file:///etc/hostname", false, false},
        {"javascript:alert(1)", false, false},
        {QString(inside).replace("://", "://user:word@"), false, false},
        {"", false, false},
    };
    for (const auto& one : cases) {
        ASSERT_EQ(load(one.url), one.opens) << one.url.toStdString();
        if (one.opens)
            EXPECT_EQ(run("typeof window.host === 'object' && typeof window.host.call === 'function'").toBool(),
                      one.reaches)
                << one.url.toStdString();
    }
}

TEST_F(Pages, aLoadIsOpenWorkFromTheMomentItIsAskedFor)
{
    const QString page = service("/beautifypando/smartmenu/index.html");
    ASSERT_TRUE(load(page));
    // The list has to be empty here, or the entry found below could stem from the first load.
    ASSERT_TRUE(waitUntil([] { return OpenWork::all().isEmpty(); }));
    container.loadURL(page + "?again");
    // Checked without waiting in between: the entry must be there when loadURL returns. It names
    // the page without its query.
    EXPECT_EQ(OpenWork::all(), QStringList{page});
    EXPECT_TRUE(waitUntil([] { return OpenWork::all().isEmpty(); }));
    EXPECT_TRUE(container.isScriptReady());
}

TEST_F(Pages, aSecondCallIsServedWhileADialogIsOpen)
{
    ASSERT_TRUE(load(service("/beautifypando/smartmenu/index.html")));
    ASSERT_TRUE(waitUntil([this] { return container.isScriptReady(); }));
    // Both calls leave in one script, before either has an answer. The void drops what they
    // return, so the script's own value depends on neither.
    run("void host.call('ask'); void host.call('other')");
    EXPECT_TRUE(waitUntil([this] { return api->order.size() == 3; }));
    EXPECT_EQ(api->order, (QStringList{"ask", "other", "asked"}));
}

TEST_F(Pages, faultsOfTheServiceEndOnceAndLeaveTheApplicationUsable)
{
    const QString path = "/standin/signin";
    // The delay of 3000 is far beyond the 800 that the request below is given. The last case bends
    // nothing and changes the address instead.
    const struct {
        const char* name;
        QJsonObject bent;
    } cases[] = {
        {"refused", {{"status", 503}}}, {"cut off", {{"cutAfter", 5}}}, {"late", {{"delay", 3000}}}, {"gone", {}}};
    for (const auto& one : cases) {
        QString address = service(path);
        // The pattern wants digits between colon and slash, so it finds the port and not the colon
        // after the scheme.
        if (one.bent.isEmpty())
            address.replace(QRegularExpression(":\\d+/"), ":1/");
        else
            bendNext(path, one.bent);
        int answers = 0;
        QString why;
        KPomraNetWork::instance()->post(
            address, {{"data", QByteArray("{\"user\": \"Ada\"}")}}, KPomraNetWork::Post, "test", "1",
            [&](const QByteArray&) { answers += 10; },
            [&](const ovpomraresnetwork::DownloadFailInfo& reason) {
                ++answers;
                why = reason.errorMsg;
            },
            800);
        // No callback may run inside post itself, however early the fault is known.
        EXPECT_EQ(answers, 0) << one.name;
        EXPECT_TRUE(waitUntil([&] { return answers > 0; })) << one.name;
        // Leaves time for a second answer, which the wait above would miss because it ends with
        // the first.
        runEvents(50);
        EXPECT_EQ(answers, 1) << one.name;
        EXPECT_FALSE(why.isEmpty()) << one.name;

        // After each fault the document must still take text, a new slide and an undo. The count
        // goes from 3 to 4 and back, so each round starts alike.
        Shape* title = view().page()->shapes().item(1);
        EXPECT_EQ(title->textFrame().textRange().setText(one.name), S_OK);
        window().commands()->command("NewSlide")->trigger();
        EXPECT_EQ(presentation().slides().count(), 4);
        window().commands()->command("Undo")->trigger();
        EXPECT_EQ(presentation().slides().count(), 3);
    }
    // The fault is used up by one request: the same address fails with a single end and then
    // loads.
    bendNext("/beautifypando/smartmenu/index.html", {{"cutAfter", 0}});
    EXPECT_FALSE(load(service("/beautifypando/smartmenu/index.html")));
    EXPECT_EQ(loads.size(), 1);
    EXPECT_TRUE(load(service("/beautifypando/smartmenu/index.html")));
}

TEST_F(Pages, eachLoadEndsOnce)
{
    HttpResponder server;
    server.answers["/slow"] = {200, "<title>slow</title>", {}, 400};
    server.answers["/page"].body = "<title>page</title>";
    // Waits for the expected ends and then 600 longer for surplus ones, which is more than the 400
    // that the slow page takes at first. The list is handed over and left empty for the next step.
    const auto endsOf = [this](int most = 1) {
        waitUntil([&] { return loads.size() >= most; }, 20000);
        runEvents(600);
        return std::exchange(loads, {});
    };
    const auto crash = [this] {
        ::kill(static_cast<pid_t>(container.getWebView()->page()->renderProcessPid()), SIGKILL);
    };

    // Another address before the first has come.
    container.loadURL(server.url("/slow"));
    // Shorter than the slow page's 400, so its load is still under way when the next address is
    // asked for. Only the second load may report an end.
    runEvents(150);
    container.loadURL(server.url("/page"));
    EXPECT_EQ(endsOf(), QList<bool>{true});
    EXPECT_EQ(container.getMainFrameLoadedUrl(), server.url("/page"));

    // Whoever hears that a page has died may ask for another at once.
    QObject::connect(&container, &KxWebViewContainer::loadFinished, [&](bool ok) {
        // Stays connected to the end of the test, so a failure further down is followed by a load
        // of this page, too. The fixture's own listener was connected earlier and has noted the
        // failure by then.
        if (!ok)
            container.loadURL(server.url("/page"));
    });
    crash();
    EXPECT_EQ(endsOf(2), (QList<bool>{false, true}));

    // The former page dies while the next one is on its way; then one that has come in part.
    server.answers["/slow"] = {200, "<title>slow</title>", {}, 3000}; // also on a busy machine it comes after the crash
    loads.clear();
    container.loadURL(server.url("/slow"));
    runEvents(150);
    crash();
    // The death of the former page isn't the end of the load under way, so no failure is reported.
    EXPECT_EQ(endsOf(), QList<bool>{true});
    // The picture takes 3000 to come and holds the load open after the title is there. The crash
    // thus hits a page that has come in part: one failure, then the success of the page that the
    // listener asks for.
    server.answers["/half"].body = "<title>half</title><img src='/slow'>";
    container.loadURL(server.url("/half"));
    EXPECT_TRUE(waitUntil([this] { return container.getWebView()->title() == "half"; }));
    crash();
    EXPECT_EQ(endsOf(2), (QList<bool>{false, true}));
}

TEST_F(Pages, aPageMovesItsWindowByTheAreaThatItNames)
{
    QWidget shown;
    ovolite::KxCommonJsApi api(nullptr);
    ovolite::PageDrag drag(shown, api);
    emit api.setDragArea(QRect(0, 0, 100, 30));
    // Sends a press and a move straight to the widget and returns how far its window went. Both
    // events carry local and global positions, since the area is tested with the one and the
    // window moved by the other.
    const auto pull = [&](const QPoint& from) {
        const QPoint start = shown.pos();
        const QPoint by(12, 7);
        QMouseEvent press(QEvent::MouseButtonPress, from, start + from, Qt::LeftButton, Qt::LeftButton, {});
        QMouseEvent move(QEvent::MouseMove, from + by, start + from + by, Qt::LeftButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(&shown, &press);
        QCoreApplication::sendEvent(&shown, &move);
        return shown.pos() - start;
    };
    EXPECT_EQ(pull({50, 10}), QPoint(12, 7));
    // This point lies below the area, which is 30 high. The press must also drop the grip left
    // from the pull before.
    EXPECT_EQ(pull({50, 60}), QPoint(0, 0));
}

#include "trust_test.moc"
