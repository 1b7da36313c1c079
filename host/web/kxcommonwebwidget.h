// A widget around one page: a waiting widget in front until the page may be seen.
#pragma once

#include "host/web/kxcommonjsapi.h"

#include <QDialog>
#include <QPointer>
#include <QStackedLayout>
#include <QWidget>

namespace ovolite
{

class KxCommonWebWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KxCommonWebWidget(QWidget* parent = nullptr);
    ~KxCommonWebWidget() override;

    virtual void init(const QString& url, const QString& id, bool visible = true, int flag = 0);
    virtual void reload(const QString& url, const QString& id);

    KxWebViewContainer* webViewContainer() const;
    KxCommonJsApi* jsApi() const { return m_api; }
    QString url() const { return m_url; }
    virtual int webviewType() const { return 0; }
    virtual void closeWindow(int reason);

signals:
    void loadFinished(bool ok);

protected:
    virtual void initWebView() {}
    virtual KxCommonJsApi* createJsApi() = 0;
    virtual QWidget* createWaitingWidget() { return nullptr; }
    virtual QString getErrorPage() const { return {}; } // address; empty: none
    virtual void onBrowserCreated();
    virtual void onLoadedFinished(bool ok);
    virtual void onLoadedFinishedWithCode(bool ok, int code);
    virtual void onCloseWindow();
    virtual void onMouseEvent(const QString&) {}

    // From now on this one answers the page; null: nobody does. Who hands it over later than createJsApi() calls
    // initWebView() afterwards.
    void useJsApi(KxCommonJsApi* api);
    void showWaiting();                      // the page, when there is no waiting widget
    void setWaitingWidget(QWidget* waiting); // in place of createWaitingWidget; it shows at once
    bool hasFullPageApi() const;             // one that tells itself when its page may be seen
    void setUrl(const QString& url) { m_url = url; }

protected slots:
    void showPage();

private:
    void load();
    void tellLoaded(bool ok);

    QPointer<KxWebViewContainer> m_container;
    QPointer<KxCommonJsApi> m_api;
    QStackedLayout* m_stack = nullptr;
    QWidget* m_waiting = nullptr;
    QString m_url;
    int m_flag = 0;
    bool m_errorPage = false;
};

// The page itself drags the window.
class KxCommonWebDragableWidget : public KxCommonWebWidget
{
    Q_OBJECT

public:
    using KxCommonWebWidget::KxCommonWebWidget;

protected:
    void initWebView() override;
};

class KxCommonWebDialog : public QDialog
{
    Q_OBJECT

public:
    using ApiFactory = std::function<KxCommonJsApi*(KxWebViewContainer*, QWidget*)>;

    KxCommonWebDialog(ApiFactory factory, QWidget* parent, int width, int height, bool modal, bool closeButton,
                      int unused = 20);
    ~KxCommonWebDialog() override;

    virtual bool init(const QString& url, const QVariantMap& properties, const QString& name, bool visible = true);
    virtual void showWindow();
    KxCommonWebWidget* webWidget() const { return m_widget; }
    void setErrorPage(const QString& address); // shown when a page can't be loaded; none at first
    void setWaitingWidget(QWidget* waiting);   // in front until the page may be seen, also before `init`

signals:
    void returnNewWidgetResult(const QString& name, const QString& result);

private:
    KxCommonWebWidget* m_widget = nullptr;
};

} // namespace ovolite
