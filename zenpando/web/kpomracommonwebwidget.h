// A widget with a page of the module: waiting widget, time-out, error page and retry.
//
// init → browser → page API → load → script ready → the page says that it may be seen (webLoadFinish or showView).
// A failed load or a time-out shows the error page; when that fails too, nothing more is loaded.
#pragma once

#include "host/web/kxcommonwebwidget.h"
#include "zenpando/web/pomra/kpomrawebpageprofiler.h"

#include <QTimer>

class KPomraCommonJsApi;

class KPomraCommonWebWidget : public ovolite::KxCommonWebWidget
{
    Q_OBJECT

public:
    // The name stands in log lines; empty: the class name.
    explicit KPomraCommonWebWidget(QWidget* parent, const QString& name = {}, int = -1);

    void init(const QString& url, const QString& appId, bool = true, int apiFlag = 0) override;
    void reload(const QString& url, const QString& name) override;

    // Now when the script is ready, else in order.
    void invokeJs(const QString& function, const QString& text, bool now = true);
    void callbackToJS(const QString& function, const QVariantMap& data);
    void closeWindow(int reason) override;
    bool isErrorPageShown() const { return m_errorPage; }

public slots:
    void onReload(); // the kept address again, error page or not
    void showWebWidget();

protected:
    void initWebView() override;
    void onBrowserCreated() override;
    void onLoadedFinished(bool ok) override;
    QString getErrorPage() const override;
    virtual void loadErrorPage();
    void beginErrorPage(); // from now on the page's own news don't count, until it is loaded again
    void startLoadTimeout();
    void updateStackedPage();

private:
    void fail(const QString& reason);

    QString m_name;
    QString m_appId;
    QTimer m_timeout;
    KPomraWebPageProfiler m_profiler;
    bool m_errorPage = false;
};

// The page hears of each time that it is displayed, as "notifyDisplay". One that could not be loaded is tried again.
class KBeautifyCommmonWebWidget : public KPomraCommonWebWidget
{
    Q_OBJECT

public:
    using KPomraCommonWebWidget::KPomraCommonWebWidget;

protected:
    void showEvent(QShowEvent* event) override;
};

// The page drags its window.
class KPomraCommonDragableWidget : public KPomraCommonWebWidget
{
    Q_OBJECT

public:
    using KPomraCommonWebWidget::KPomraCommonWebWidget;

protected:
    void initWebView() override;
};

// The page API is handed over by the owner.
class KxBeautifyWebWidget : public KPomraCommonWebWidget
{
    Q_OBJECT

public:
    KxBeautifyWebWidget(QWidget* parent, int flag, bool visible, const QString& url);

    void setJsApi(KPomraCommonJsApi* api); // null takes it away; the former one is deleted later

protected:
    ovolite::KxCommonJsApi* createJsApi() override;

private:
    QPointer<KPomraCommonJsApi> m_given;
};
