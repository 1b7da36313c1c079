// The browser inside a widget. It lives on while hidden or moved to another window; its page keeps its state.
//
// A page sees "window.host": host.call(name, arguments) gives a promise, host.on(event, function) listens,
// host.properties holds the container's dynamic properties. The bridge exists in the main frame only. Pages of the
// module and pages from outside have one each, with an object of their own that answers; nothing crosses over.
#pragma once

#include "host/web/kxwebviewjscontext.h"

#include <QPointer>
#include <QUrl>
#include <QWidget>

#include <memory>

class KxWebViewJSApiHandler;
class QNetworkCookie;
class QWebEngineView;

class KxWebViewContainer : public QWidget
{
    Q_OBJECT

public:
    explicit KxWebViewContainer(QWidget* parent = nullptr);
    ~KxWebViewContainer() override;

    void createBrowser(); // browserCreated comes in a later turn
    bool hasBrowser() const;
    // Checked before anything is opened; a new load clears what waits for the old page.
    bool loadURL(const QString& url);
    QString getMainFrameLoadedUrl() const; // empty until a page has loaded
    QWebEngineView* getWebView() const;

    // Waits until the script of the page is ready; does nothing without a browser.
    void executeJavaScript(const QString& script);
    // Runs before the scripts of every module page that is loaded from now on, in place of the former one of that name.
    // The other arguments have no meaning here.
    void addJsInjectInfo(const QString& name, const QString& script, const QString& frame = QStringLiteral("top"),
                         bool beforeScripts = true, const QStringList& include = {}, const QStringList& exclude = {});
    void setCookie(const QUrl& url, const QNetworkCookie& cookie);
    void deleteCookie(const QUrl& url, const QString& name);
    void disableScrollBar();
    void setEnableDrag(bool enable);
    int scaling() const { return 0; }
    void setBrowserTraceInfo(const QVariantMap&) {}

    // The object that answers the page. Held weakly: page API and container may die in any order.
    void setApi(KxWebViewJSApiHandler* api);
    KxWebViewJSApiHandler* api() const;
    // The one that answers pages from outside; without it they have no bridge. They see neither the properties nor the
    // added scripts. Set before the page is loaded, held weakly.
    void setOutsideApi(KxWebViewJSApiHandler* api);

    // Calls the function of that dotted name on "window", else the listeners of host.on, with one text.
    // now = false: in the next turn. Waits for the script of the page.
    // Pages from outside don't get it.
    void callPage(const QString& function, const QString& text, bool now = true);
    void callOutsidePage(const QString& function, const QString& text); // only these get it

    bool isScriptReady() const;
    bool isModulePageLoaded() const;
    int openCalls() const;

signals:
    void browserCreated();
    void loadStart();
    void loadFinished(bool ok);
    void scriptReady();

protected:
    bool event(QEvent* event) override;

private:
    friend class PageBridge;
    friend class PageOfContainer;
    struct Private;
    std::unique_ptr<Private> d;
};

// Live browsers, weakly, under the flag of their pages.
class KxWebViewHost
{
public:
    static void addInstance(KxWebViewContainer* container, int flag = 0);
    static QList<KxWebViewContainer*> instances(int flag = -1); // -1: all
};
