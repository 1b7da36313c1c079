// What a page may do depends on where it comes from.
#include "host/testing/hostfixture.h"
#include "host/testing/httpresponder.h"
#include "zenpando/web/kpomracommonwebwidget.h"
#include "zenpando/web/kxwebviewjsapibase.h"
#include "zenpando/web/pagescripts_test.h"

#include <QDesktopServices>
#include <QMetaMethod>

namespace
{
class TestPage : public KPomraCommonWebWidget
{
public:
    explicit TestPage(const QString& url)
        : KPomraCommonWebWidget(nullptr, QStringLiteral("test"))
    {
        resize(320, 200);
        init(url, QStringLiteral("test"));
    }

    KxWebViewJsApiBase* api = nullptr;

protected:
    ovolite::KxCommonJsApi* createJsApi() override
    {
        webViewContainer()->setProperty("transferData", "secret");
        webViewContainer()->addJsInjectInfo(QStringLiteral("secret"), QStringLiteral("window.secret = 1;"));
        return api = new KxWebViewJsApiBase(webViewContainer(), this);
    }
};

void appendSlots(const QMetaObject& type, const QString& prefix, QStringList& names)
{
    for (int i = 0; i < type.methodCount(); ++i)
        if (type.method(i).methodSignature().endsWith("(KxWebViewJSContext&)"))
            names.append(prefix + QString::fromLatin1(type.method(i).name()));
}

// Everything that any page of the module could call.
QStringList allNames(const KxWebViewJsApiBase& api)
{
    QStringList names;
    appendSlots(*api.metaObject(), {}, names);
    for (const char* handler : {"util", "common.util", "pomra.util", "common.pomraresource"})
        if (const KxWebViewJSApiHandler* found = api.findHandler(QLatin1String(handler)))
            appendSlots(*found->metaObject(), QLatin1String(handler) + QStringLiteral("."), names);
    names.removeDuplicates();
    return names;
}

class Browser : public QObject
{
    Q_OBJECT

public:
    Browser() { QDesktopServices::setUrlHandler(QStringLiteral("http"), this, "open"); }
    ~Browser() override { QDesktopServices::unsetUrlHandler(QStringLiteral("http")); }
    QStringList opened;

public slots:
    void open(const QUrl& url) { opened.append(url.toString()); }
};
} // namespace

class PageTrust : public HostFixture
{
protected:
    PageTrust()
    {
        server.answers["/page"] = {200, "<html><body>page</body></html>", {{"Content-Type", "text/html"}}};
        server.answers["/data"] = {200, "data"};
    }
    ~PageTrust() override { delete page; }

    // The page server is known by its number; by name the same machine is a stranger.
    QString modulePage() const { return server.url(QStringLiteral("/page")); }
    QString outsidePage() const { return server.url(QStringLiteral("/page"), QStringLiteral("localhost")); }

    bool shows(const QString& url) const
    {
        const KxWebViewContainer* container = page->webViewContainer();
        return container->isScriptReady() && container->getMainFrameLoadedUrl() == url;
    }
    bool open(const QString& url)
    {
        if (page)
            page->reload(url, {});
        else
            page = new TestPage(url);
        page->show();
        return waitUntil([&] { return shows(url); }, 20000);
    }
    QString run(const QString& script) { return runInPage(*page->webViewContainer(), script).toString(); }
    QString await(const QString& promise) { return awaitInPage(*page->webViewContainer(), promise); }

    HttpResponder server;
    Browser browser;
    QPointer<TestPage> page;
};

TEST_F(PageTrust, outsidePagesReachAFewHarmlessCallsOnly)
{
    ASSERT_TRUE(open(outsidePage()));
    const QStringList names = allNames(*page->api);
    ASSERT_GT(names.size(), 40);
    const QString answered =
        await(QStringLiteral("Promise.all('%1'.split(' ').map(name => host.call(name, {}).then(answer =>"
                             " answer && answer.errormsg === 'empty interface' ? '' : name)))"
                             ".then(all => all.filter(name => name).sort().join(' '))")
                  .arg(names.join(QLatin1Char(' '))));
    EXPECT_EQ(answered, QStringLiteral("\"httpGet httpPost navigateOnNewWidget navigateOnNewWindow "
                                       "registPushUIEventHandler webLoadFinish\""));
    EXPECT_TRUE(page->isVisible()); // the calls that close windows are among the refused
    EXPECT_EQ(run(QStringLiteral("JSON.stringify(host.properties) + typeof window.secret")),
              QStringLiteral("{}undefined"));
}

TEST_F(PageTrust, outsidePagesSendRequestsAndOpenTheBrowser)
{
    ASSERT_TRUE(open(outsidePage()));
    // Nobody answers there, but the request goes out, and its end is told either way.
    EXPECT_TRUE(await(QStringLiteral("host.call('httpGet', {url: 'https://nobody.invalid/'})"))
                    .contains(QStringLiteral("\"error\":true")));
    EXPECT_TRUE(await(QStringLiteral("new Promise(done => { window.told = done;"
                                     " host.call('httpGet', {url: 'https://nobody.invalid/', callback: 'told'}); })"))
                    .contains(QStringLiteral("error")));
    // What listens on this machine knows who the user is.
    for (const QString& url : {QString(), QStringLiteral("file:///etc/passwd"), QStringLiteral("http://example.com/"),
                               QStringLiteral("https://me@example.com/"), server.url("/data"),
                               server.url("/data", "localhost")})
        EXPECT_TRUE(await(QStringLiteral("host.call('httpPost', {url: '%1'})").arg(url))
                        .contains(QStringLiteral("not legal")))
            << url.toStdString();

    for (const char* call : {"navigateOnNewWidget", "navigateOnNewWindow"})
        for (const char* url : {"HTTP://example.com/a", "file:///etc/passwd", "mailto:a@example.com"})
            await(QStringLiteral("host.call('%1', {url: '%2'})").arg(QLatin1String(call), QLatin1String(url)));
    EXPECT_EQ(browser.opened, QStringList({"http://example.com/a", "http://example.com/a"}));
}

TEST_F(PageTrust, changesWithThePage)
{
    ASSERT_TRUE(open(modulePage()));
    const QString question = QStringLiteral("host.call('common.util.isFileExist', {path: '/'})");
    EXPECT_EQ(await(question), QStringLiteral("{\"bexist\":0}"));
    EXPECT_EQ(run(QStringLiteral("host.properties.transferData + window.secret")), QStringLiteral("secret1"));

    // The page itself goes outside: what the module tells its page stays with the module.
    run(QStringLiteral("location.href = '%1'; ''").arg(outsidePage()));
    ASSERT_TRUE(waitUntil([this] { return shows(outsidePage()); }, 20000));
    run(QStringLiteral("window.heard = 'nothing'; host.on('news', text => { heard = text; }); ''"));
    page->api->callbackToJS(QStringLiteral("news"), QStringLiteral("secret"));
    page->webViewContainer()->executeJavaScript(QStringLiteral("window.heard = 'script'"));
    EXPECT_TRUE(await(question).contains(QStringLiteral("empty interface")));
    EXPECT_EQ(run(QStringLiteral("heard")), QStringLiteral("nothing"));

    run(QStringLiteral("location.href = '%1'; ''").arg(modulePage()));
    ASSERT_TRUE(waitUntil([this] { return shows(modulePage()); }, 20000));
    EXPECT_EQ(await(question), QStringLiteral("{\"bexist\":0}"));
}

TEST_F(PageTrust, missingOutsidePagesGiveWayToTheModulesErrorPage)
{
    server.answers["/gone"].drop = true;
    open(modulePage());
    page->reload(server.url(QStringLiteral("/gone"), QStringLiteral("localhost")), {});
    EXPECT_TRUE(
        waitUntil([this] { return page->isErrorPageShown() && page->webViewContainer()->isScriptReady(); }, 20000));
    EXPECT_TRUE(page->webViewContainer()->isModulePageLoaded());

    for (const char* url :
         {"file:///etc/passwd", "ftp://example.com/", "javascript:alert(1)", "https://me@example.com/"})
        EXPECT_FALSE(page->webViewContainer()->loadURL(QLatin1String(url))) << url;
}

// While the module's page is on its way, the outside page still runs.
TEST_F(PageTrust, isNotGainedByLeavingForAModulePage)
{
    server.answers["/late"] = {200, "<html></html>", {{"Content-Type", "text/html"}}, 1500};
    ASSERT_TRUE(open(outsidePage()));
    KxWebViewJSApiHandler* api = page->api;
    const auto asked = std::make_shared<int>(0);
    QObject::connect(page->api, &KxWebViewJsApiBase::retryDownloadTemplate, api, [asked] { ++*asked; });
    run(QStringLiteral("setInterval(() => host.call('onRetryDownloadTemplate'), 5); location.href = '%1'; ''")
            .arg(server.url(QStringLiteral("/late"))));
    EXPECT_TRUE(waitUntil([this] { return shows(server.url(QStringLiteral("/late"))); }, 20000));
    EXPECT_EQ(*asked, 0);
}

#include "pagetrust_test.moc"
