/*
 * Runs a web engine view inside a widget and keeps module pages and outside pages apart, each
 * class with its own bridge, channel and answering object. loadURL stores the wanted address; once
 * the view exists, Private::load uses the current engine page or, when the class of address
 * changes, a fresh one made in a later turn. A page is ready when its load has succeeded and its
 * bridge has reported in, in either order; until then calls to it wait in a queue. Calls from the
 * page pass through PageBridge, which counts them and returns each result under the call's id.
 */
#include "host/web/kxwebviewcontainer.h"

#include "host/base/openwork.h"
#include "host/runtime/addresses.h"
#include "host/runtime/language.h"
#include "host/web/kxwebviewjsapihandler.h"
#include "host/web/pagebridge.h"

#include <QDesktopServices>
#include <QDynamicPropertyChangeEvent>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkCookie>
#include <QTimer>
#include <QToolTip>
#include <QVBoxLayout>
#include <QWebChannel>
#include <QWebEngineCookieStore>
#include <QWebEngineDownloadItem>
#include <QWebEnginePage>
#include <QWebEngineProfile>
#include <QWebEngineScript>
#include <QWebEngineScriptCollection>
#include <QWebEngineSettings>
#include <QWebEngineView>

#include <optional>

namespace
{

// Counted over both bridges of a container and compared before the count is raised: with 199 open,
// the 200th call is taken; with 200 open, the next one gets an error.
constexpr int MostOpenCalls = 200;
// Compared with QString::size(), so the unit is UTF-16 code units, not bytes. Exactly 67108864
// still passes.
constexpr int LargestArguments = 64 * 1024 * 1024;

QString resourceText(const QString& path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

QWebEngineProfile* sharedProfile()
{
    // Set up once, on the first call. Since every container uses this profile, a cookie set
    // through one container counts for the pages of the others too.
    static QWebEngineProfile* shared = [] {
        auto* made = QWebEngineProfile::defaultProfile();
        // Pages never put files on the disk by themselves; several programs would meet there.
        made->setPersistentCookiesPolicy(QWebEngineProfile::NoPersistentCookies);
        made->setHttpCacheType(QWebEngineProfile::MemoryHttpCache);
        made->setHttpAcceptLanguage(ovrt::i18n::language(ovrt::i18n::LanguageTag));
        QObject::connect(made, &QWebEngineProfile::downloadRequested, made,
                         [](QWebEngineDownloadItem* item) { item->cancel(); });
        return made;
    }();
    return shared;
}

// The toolkit leaves a tip where it is until the pointer leaves the whole page.
class View : public QWebEngineView
{
public:
    using QWebEngineView::QWebEngineView;

protected:
    bool event(QEvent* event) override
    {
        if (event->type() == QEvent::ToolTipChange)
            QToolTip::hideText();
        return QWebEngineView::event(event);
    }
};

// Stands in for a window that a page wants: its first address goes to the system's browser.
class OutsidePage : public QWebEnginePage
{
public:
    using QWebEnginePage::QWebEnginePage;

protected:
    bool acceptNavigationRequest(const QUrl& url, NavigationType, bool) override
    {
        if (ovrt::ovsafe::KProcess::checkUrl(url.toString()))
            QDesktopServices::openUrl(url);
        // Deferred, because the engine is still inside a call to this page. It goes after its
        // first request whether or not the address was passed on, and returning false keeps it
        // from loading anything itself.
        deleteLater();
        return false;
    }
};

} // namespace

// An engine page that serves one class of address for its whole life. Permissions, script dialogs
// and certificate exceptions are refused without asking the user; alert returns at once, confirm
// and prompt act as if cancelled.
class PageOfContainer : public QWebEnginePage
{
public:
    PageOfContainer(KxWebViewContainer& container, bool isForModulePages)
        : QWebEnginePage(sharedProfile(), &container)
        , m_container(container)
        , m_isForModulePages(isForModulePages)
    {
        connect(this, &QWebEnginePage::featurePermissionRequested, this, [this](const QUrl& origin, Feature feature) {
            setFeaturePermission(origin, feature, PermissionDeniedByUser);
        });
        if (isForModulePages) // others may count on white paper
            setBackgroundColor(container.palette().color(QPalette::Window));
        // A failed load then shows no page of the engine's own; the owner learns of it through
        // loadFinished(false).
        settings()->setAttribute(QWebEngineSettings::ErrorPageEnabled, false);
        settings()->setAttribute(QWebEngineSettings::JavascriptCanOpenWindows, false);
        settings()->setAttribute(QWebEngineSettings::FocusOnNavigationEnabled, false);
    }

protected:
    bool acceptNavigationRequest(const QUrl& url, NavigationType type, bool isMainFrame) override;
    QWebEnginePage* createWindow(WebWindowType) override { return new OutsidePage(sharedProfile(), this); }
    void javaScriptAlert(const QUrl&, const QString&) override {}
    bool javaScriptConfirm(const QUrl&, const QString&) override { return false; }
    bool javaScriptPrompt(const QUrl&, const QString&, const QString&, QString*) override { return false; }
    bool certificateError(const QWebEngineCertificateError&) override { return false; }

private:
    KxWebViewContainer& m_container;
    const bool m_isForModulePages;
};

// A way between pages and the object that answers them.
struct PageSide {
    explicit PageSide(KxWebViewContainer& container)
        : bridge(container)
    {
        channel.registerObject(QStringLiteral("bridge"), &bridge);
    }

    // Declared before the channel and therefore destroyed after it, so the channel never outlives
    // the object registered in it.
    PageBridge bridge;
    QWebChannel channel;
    QPointer<KxWebViewJSApiHandler> api;
};

struct KxWebViewContainer::Private {
    explicit Private(KxWebViewContainer& container)
        : modulePages(container)
        , outsidePages(container)
    {
    }

    QWebEngineView* view = nullptr;
    QPointer<PageOfContainer> page;
    PageSide modulePages;
    PageSide outsidePages;
    // The latest accepted address. It may be ahead of the engine page: a page change that is still
    // queued reads it only when it runs.
    QUrl wanted;
    // Keeps the former address while a new load is under way; a failed load or a crash empties it.
    QString loadedUrl;
    QList<QPair<QString, QString>> injected;
    std::vector<std::function<void()>> waiting;
    std::optional<OpenWork> work; // until the page is ready, or has failed
    bool browserRequested = false;
    bool hidesScrollBar = false;
    // True from loadStarted to the first end that is told. This is what limits each start to one
    // loadFinished.
    bool loading = false;
    // True while a new engine page is queued but not yet made. Until then further loads only
    // replace the wanted address, and the end of the old page's load is ignored.
    bool changingPage = false;
    bool pageDied = false; // with its process; the engine can't load into it, least of all while it tells so
    bool loaded = false;
    bool connected = false;
    // The class of the current engine page, not of the wanted address; the two differ while a page
    // change is queued. Only makePage sets it, and side() follows it.
    bool isModulePage = false;
    int openCalls = 0;

    bool isReady() const { return loaded && connected; }
    PageSide& side() { return isModulePage ? modulePages : outsidePages; }
    void makeView(KxWebViewContainer& container);
    void makePage(KxWebViewContainer& container);
    void insertScripts();
    void load(KxWebViewContainer& container, const QUrl& url);
    void startLoading();
    void whenReady(std::function<void()> action);
    void flush(KxWebViewContainer& container);
};

// Rebuilds the whole collection from the current settings, so it can be called again after any
// change. Scripts act on documents created afterwards; the one already shown stays as it is.
void KxWebViewContainer::Private::insertScripts()
{
    QWebEngineScriptCollection& scripts = page->scripts();
    scripts.clear();
    const auto insert = [&](const QString& name, const QString& source, QWebEngineScript::InjectionPoint point) {
        QWebEngineScript script;
        script.setName(name);
        script.setSourceCode(source);
        script.setInjectionPoint(point);
        // The page's own world, so that what these scripts define on window is visible to the
        // page's scripts.
        script.setWorldId(QWebEngineScript::MainWorld);
        script.setRunsOnSubFrames(false);
        scripts.insert(script);
    };
    if (hidesScrollBar)
        insert(QStringLiteral("scrollbar"),
               QStringLiteral("document.head.appendChild(document.createElement('style')).textContent ="
                              " '::-webkit-scrollbar { display: none }';"),
               QWebEngineScript::DocumentReady);
    // An outside page that nobody answers gets no host script, matching the null channel in
    // startLoading.
    if (!isModulePage && !outsidePages.api)
        return;
    // Both sources form one script, so the channel library is defined before the host code that
    // follows it.
    insert(QStringLiteral("host"),
           resourceText(QStringLiteral(":/qtwebchannel/qwebchannel.js")) +
               resourceText(QStringLiteral(":/pando/web/host.js")),
           QWebEngineScript::DocumentCreation);
    if (!isModulePage)
        return;
    for (const auto& [name, source] : qAsConst(injected))
        insert(name, source, QWebEngineScript::DocumentCreation);
}

// Runs the action at once or queues it; without a view it is dropped. The queue must also be
// empty: a listener of loadFinished may call in when the page is already ready but flush has not
// run yet, and its action then belongs behind the older ones.
void KxWebViewContainer::Private::whenReady(std::function<void()> action)
{
    if (isReady() && waiting.empty())
        action();
    else if (view)
        waiting.push_back(std::move(action));
}

// Called both when the load ends and when the bridge connects; whichever comes second finds the
// page ready and does the work.
void KxWebViewContainer::Private::flush(KxWebViewContainer& container)
{
    if (!isReady())
        return;
    work.reset();
    // An action may delete the container, and this object with it, so nothing here is touched
    // again before the guard is checked. The queue is moved out first, so that actions can add to
    // it or clear it during the loop.
    QPointer<KxWebViewContainer> self(&container);
    for (auto& action : std::exchange(waiting, {})) {
        action();
        if (!self)
            return;
    }
    emit container.scriptReady();
}

// What waits is for the page that was there before.
void KxWebViewContainer::Private::load(KxWebViewContainer& container, const QUrl& url)
{
    wanted = url;
    waiting.clear();
    loaded = connected = false;
    if (changingPage)
        return;
    // makePage takes the class from the wanted address, so after a first page the test below holds
    // and loading starts in this same turn.
    if (!page)
        makePage(container);
    if (!pageDied && isModulePage == ::isModulePage(url)) {
        startLoading();
        return;
    }
    // In a later turn, since the old page may be the one that calls.
    changingPage = true;
    // With the container as context, the timer is dropped if the container dies first. Example: a
    // module page is shown and two outside addresses come in one turn; the first queues this
    // change, the second only replaces the wanted address, and one new page loads the second.
    QTimer::singleShot(0, &container, [this, &container] {
        changingPage = false;
        makePage(container);
        startLoading();
    });
}

void KxWebViewContainer::Private::startLoading()
{
    // Null takes the bridge away from the page. This is decided per load, which is why the outside
    // API has to be set before loading.
    page->setWebChannel(isModulePage || outsidePages.api ? &side().channel : nullptr);
    insertScripts();
    work.emplace(wanted.toString(QUrl::RemoveQuery));  // the engine may take long to tell that it has begun
    if (wanted.hasFragment() && wanted == page->url()) // to load it would only jump to the fragment
        page->triggerAction(QWebEnginePage::Reload);
    else
        page->load(wanted);
}

void KxWebViewContainer::Private::makeView(KxWebViewContainer& container)
{
    view = new View(&container);
    view->setContextMenuPolicy(Qt::NoContextMenu);
    container.layout()->addWidget(view);
}

// The engine's page belongs to one class of address for its life: an outside page that is about to be left for a module
// page goes on running meanwhile, and nothing it does may reach what answers module pages.
void KxWebViewContainer::Private::makePage(KxWebViewContainer& container)
{
    // The former page is a child of the container, not of the view, so it survives setPage. It is
    // cut off from the container and deleted later, since it may be the one whose call led here.
    const QPointer<PageOfContainer> former = page;
    isModulePage = ::isModulePage(wanted);
    pageDied = false;
    page = new PageOfContainer(container, isModulePage);
    view->setPage(page);
    if (former) {
        former->disconnect(&container);
        former->deleteLater();
    }

    // Also comes for loads that the page starts itself. The queue is left alone: what was added
    // since load() is meant for the page now starting.
    QObject::connect(page, &QWebEnginePage::loadStarted, &container, [this, &container] {
        loading = true;
        loaded = connected = false;
        work.emplace(page->requestedUrl().toString(QUrl::RemoveQuery));
        emit container.loadStart();
    });
    const auto finished = [this, &container](bool ok) {
        // Drops the end of a page that is about to be replaced, and a second end for the same
        // start.
        if (changingPage || !std::exchange(loading, false))
            return;
        loaded = ok;
        loadedUrl = ok ? page->url().toString() : QString();
        // Without a channel no bridge will ever report in, so the work ends here; otherwise a
        // successful load keeps it open until flush.
        if (!ok || !page->webChannel())
            work.reset();
        QPointer<KxWebViewContainer> self(&container);
        emit container.loadFinished(ok);
        if (self)
            flush(container);
    };
    QObject::connect(page, &QWebEnginePage::loadFinished, &container, finished);
    QObject::connect(page, &QWebEnginePage::renderProcessTerminated, &container, [this, finished] {
        pageDied = true;
        // How a load ends is told by the engine itself; a crash after it is told like a failed load, once.
        if (loading || !loaded)
            return;
        // Makes the guard in finished let this one through. Example: a loaded page crashes, so
        // loading is false and loaded true; finished(false) then clears both and the loaded
        // address. A second report finds loaded false and returns.
        loading = true;
        connected = false;
        finished(false);
    });
}

// Decides for the main frame only; sub-frames load freely. When a module page leads to an outside
// address that checkUrl accepts, the container is told to load it in a new engine page and this
// page refuses, so neither class ever shows the other's address.
bool PageOfContainer::acceptNavigationRequest(const QUrl& url, NavigationType, bool isMainFrame)
{
    if (!isMainFrame)
        return true;
    const bool known = isModulePage(url);
    if (!known && !ovrt::ovsafe::KProcess::checkUrl(url.toString()))
        return false;
    if (known != m_isForModulePages)
        m_container.d->load(m_container, url);
    return known == m_isForModulePages;
}

KxWebViewContainer::KxWebViewContainer(QWidget* parent)
    : QWidget(parent)
    , d(std::make_unique<Private>(*this))
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
}

KxWebViewContainer::~KxWebViewContainer()
{
    // The page goes before the objects that its signals lead to.
    delete d->page;
    delete d->view;
}

// Safe to repeat: only the first call queues the work. Until that turn hasBrowser() stays false.
void KxWebViewContainer::createBrowser()
{
    if (std::exchange(d->browserRequested, true))
        return;
    QTimer::singleShot(0, this, [this] {
        d->makeView(*this);
        QPointer<KxWebViewContainer> self(this);
        emit browserCreated();
        // An address given before the view existed was only stored; it is loaded now, after the
        // listeners of browserCreated have had their turn. One of them may have deleted the
        // container, hence the guard.
        if (self && !d->wanted.isEmpty() && !d->loading && d->loadedUrl.isEmpty())
            loadURL(d->wanted.toString());
    });
}

bool KxWebViewContainer::hasBrowser() const
{
    return d->view;
}

// False means the address was refused and nothing has changed. True means only that it was
// accepted; how the load ends is told by loadFinished. Before the view exists, a later address
// replaces an earlier one.
bool KxWebViewContainer::loadURL(const QString& text)
{
    const QUrl url = QUrl(text, QUrl::TolerantMode);
    if (!isModulePage(url) && !ovrt::ovsafe::KProcess::checkUrl(text))
        return false;
    d->wanted = url;
    if (!d->view) {
        createBrowser();
        return true;
    }
    d->load(*this, url);
    return true;
}

QString KxWebViewContainer::getMainFrameLoadedUrl() const
{
    return d->loadedUrl;
}

QWebEngineView* KxWebViewContainer::getWebView() const
{
    return d->view;
}

void KxWebViewContainer::executeJavaScript(const QString& script)
{
    d->whenReady([this, script] {
        // Tested when the action runs, not when it is queued, because the class of the page may
        // change in between. On an outside page the script is dropped.
        if (d->isModulePage)
            d->page->runJavaScript(script);
    });
}

void KxWebViewContainer::addJsInjectInfo(const QString& name, const QString& script, const QString&, bool,
                                         const QStringList&, const QStringList&)
{
    const auto isFormer = [&name](const QPair<QString, QString>& one) { return one.first == name; };
    const auto former = std::find_if(d->injected.begin(), d->injected.end(), isFormer);
    // A known name keeps its place in the list and gets the new source, so repeated calls don't
    // pile up.
    if (former == d->injected.end())
        d->injected.append({name, script});
    else
        former->second = script;
    if (d->page)
        d->insertScripts();
}

void KxWebViewContainer::setCookie(const QUrl& url, const QNetworkCookie& cookie)
{
    sharedProfile()->cookieStore()->setCookie(cookie, url);
}

void KxWebViewContainer::deleteCookie(const QUrl& url, const QString& name)
{
    sharedProfile()->cookieStore()->deleteCookie(QNetworkCookie(name.toUtf8()), url);
}

void KxWebViewContainer::disableScrollBar()
{
    d->hidesScrollBar = true;
    if (d->page)
        d->insertScripts();
}

void KxWebViewContainer::setEnableDrag(bool enable)
{
    setAcceptDrops(enable);
}

void KxWebViewContainer::setApi(KxWebViewJSApiHandler* api)
{
    // Takes effect from the next dispatched call, even for a loaded page, since the bridge looks
    // the object up each time.
    d->modulePages.api = api;
}

KxWebViewJSApiHandler* KxWebViewContainer::api() const
{
    return d->modulePages.api;
}

void KxWebViewContainer::setOutsideApi(KxWebViewJSApiHandler* api)
{
    d->outsidePages.api = api;
}

void KxWebViewContainer::callPage(const QString& function, const QString& text, bool now)
{
    if (function.isEmpty())
        return;
    if (!now) {
        // Dropped if the container dies before the next turn. Readiness is judged only then, so a
        // load begun meanwhile makes the call wait for the new page.
        QTimer::singleShot(0, this, [this, function, text] { callPage(function, text, true); });
        return;
    }
    d->whenReady([this, function, text] { emit d->modulePages.bridge.called(function, text); });
}

void KxWebViewContainer::callOutsidePage(const QString& function, const QString& text)
{
    if (!function.isEmpty())
        d->whenReady([this, function, text] { emit d->outsidePages.bridge.called(function, text); });
}

bool KxWebViewContainer::isScriptReady() const
{
    return d->isReady();
}

// May be true before isScriptReady(), since it doesn't wait for the bridge.
bool KxWebViewContainer::isModulePageLoaded() const
{
    return d->loaded && d->isModulePage;
}

int KxWebViewContainer::openCalls() const
{
    return d->openCalls;
}

bool KxWebViewContainer::event(QEvent* event)
{
    if (event->type() == QEvent::DynamicPropertyChange) {
        // Built anew from all properties, so one that was removed disappears for the page as well.
        // Names with "_q_" are internal to Qt.
        QVariantMap properties;
        for (const QByteArray& name : dynamicPropertyNames())
            if (!name.startsWith("_q_"))
                properties.insert(QString::fromUtf8(name), property(name));
        d->modulePages.bridge.setProperties(properties);
    }
    // The browser engine stops answering for a page that was hidden before its last frame was painted.
    if (event->type() == QEvent::Hide) {
        constexpr int untilLastFrame = 100; // ms
        QTimer::singleShot(untilLastFrame, this, [this] {
            // A widget that is shown again within the delay needs nothing. Otherwise grab() makes
            // the hidden view paint once.
            if (QWebEngineView* view = isVisible() ? nullptr : getWebView())
                view->grab();
        });
    }
    return QWidget::event(event);
}

PageBridge::PageBridge(KxWebViewContainer& container)
    : m_container(container)
    , m_properties(QStringLiteral("{}"))
{
}

void PageBridge::setProperties(const QVariantMap& properties)
{
    m_properties =
        QString::fromUtf8(QJsonDocument(QJsonObject::fromVariantMap(properties)).toJson(QJsonDocument::Compact));
    emit propertiesChanged(m_properties);
    emit propertiesSent(m_properties);
}

void PageBridge::connected()
{
    // A page that is being replaced may still report in late; its bridge is then no longer the
    // current side and must not mark the new page as connected.
    if (&m_container.d->side().bridge != this)
        return;
    m_container.d->connected = true;
    m_container.d->flush(m_container);
}

// The engine's message only queues the call: the slot runs in a later turn of the event loop.
void PageBridge::call(const QString& id, const QString& name, const QString& arguments)
{
    const auto answer = [this, id](const QJsonValue& result) {
        // Wrapped in an array because a JSON document holds only an array or an object at its top:
        // the result true is sent as [true].
        emit answered(id, QString::fromUtf8(QJsonDocument(QJsonArray{result}).toJson(QJsonDocument::Compact)));
    };
    KxWebViewContainer::Private& container = *m_container.d;
    if (container.openCalls >= MostOpenCalls || arguments.size() > LargestArguments) {
        // Answered before the count is raised, so this path must not lower it.
        answer(QJsonObject{{QStringLiteral("callstatus"), QStringLiteral("error")},
                           {QStringLiteral("errormsg"), QStringLiteral("too much at once")}});
        return;
    }

    ++container.openCalls;
    QPointer<PageBridge> self(this);
    // Text that is not a JSON object gives an empty map, and the call still goes on.
    const QVariantMap map = QJsonDocument::fromJson(arguments.toUtf8()).object().toVariantMap();
    KxWebViewJSContext context(map, [self, answer](const QJsonValue& result) {
        if (!self)
            return;
        // The count falls when the result is set, not when the slot returns, so a call answered
        // much later stays open until then.
        --self->m_container.d->openCalls;
        answer(result);
    });
    QTimer::singleShot(0, this, [this, name, context]() mutable {
        const PageSide& side = m_container.d->side(); // the page may have moved on meanwhile
        KxWebViewJSApiHandler* api = &side.bridge == this ? side.api.data() : nullptr;
        if (api)
            api->dispatch(name, context);
        else
            context.setResult(KxWebViewJSApiHandler::emptyInterface());
    });
}

namespace
{

struct LivePage {
    QPointer<KxWebViewContainer> container;
    int flag;
};

QList<LivePage>& livePages()
{
    static QList<LivePage> pages;
    return pages;
}

} // namespace

// Adding a container again moves it to the end under the new flag, so it is listed once. Null adds
// nothing but still clears out dead entries. The loop runs backwards because removeAt shifts the
// later indexes.
void KxWebViewHost::addInstance(KxWebViewContainer* container, int flag)
{
    QList<LivePage>& pages = livePages();
    for (int i = pages.size() - 1; i >= 0; --i)
        if (!pages[i].container || pages[i].container == container)
            pages.removeAt(i);
    if (container)
        pages.append({container, flag});
}

QList<KxWebViewContainer*> KxWebViewHost::instances(int flag)
{
    QList<KxWebViewContainer*> found;
    // Any negative flag matches every page. Dead entries are skipped here and removed by the next
    // addInstance.
    for (const LivePage& page : qAsConst(livePages()))
        if (page.container && (flag < 0 || page.flag == flag))
            found.append(page.container);
    return found;
}
