// What every page can ask of the host: who is it, is the user signed in, requests, further windows.
#pragma once

#include "host/web/kxwebviewjsapihandler.h"

#include <json/json.h>

#include <QRect>

class KCommonHttpAccess;
class QNetworkAccessManager;

namespace ovolite
{

class KxCommonWebDialog;

class KxCommonJsApi : public KxWebViewAsynJSObject
{
    Q_OBJECT

public:
    explicit KxCommonJsApi(KxWebViewContainer* container, QObject* parent = nullptr);
    ~KxCommonJsApi() override;

    // Run once, when the page API is given to its widget. Derived versions call the base's last.
    virtual void init() { initHandlers(); }
    void jsConnect(); // from now on this object answers the container's page

    static QVariantMap appInfo(); // what pages are told about the application
    static QVariantMap parseContextArgs(const KxWebViewJSContext& context) { return context.arguments(); }
    static void setResult(KxWebViewJSContext& context, const QVariant& result);
    static void setResult(KxWebViewJSContext& context, const QVariantMap& result);
    static void setResult(KxWebViewJSContext& context, const Json::Value& result);
    // A map's own compact JSON; {"result": value} for anything else.
    static QString formatResult(const QVariant& value);

    // The dialog for a further page; null when this page may open none.
    virtual KxCommonWebDialog* createNewUrlWidget(QWidget* parent, int width, int height, bool modal, bool closeButton);

    // While a long document operation runs, requests don't grow old.
    void stopRequestTimers();
    void startRequestTimers();

public slots:
    void getAppInfo(KxWebViewJSContext& context);
    void isReadOnly(KxWebViewJSContext& context); // the document in front
    void checkUserLogin(KxWebViewJSContext& context);
    void getUserInfoCookie(KxWebViewJSContext& context);
    void getUserLoginInfo(KxWebViewJSContext& context);
    void checkNetworkUrl(KxWebViewJSContext& context);
    void httpGet(KxWebViewJSContext& context);
    void httpPost(KxWebViewJSContext& context);
    void httpDelete(KxWebViewJSContext& context);
    void httpGo(KxWebViewJSContext& context);
    void httpDelayGo(KxWebViewJSContext& context, bool delayed = true);
    void navigateOnNewWidget(KxWebViewJSContext& context);
    void navigateOnNewWindow(KxWebViewJSContext& context);
    void closeWindow(KxWebViewJSContext& context);
    void reload(KxWebViewJSContext& context);
    void dragWidget(KxWebViewJSContext& context);
    void setDragArea(KxWebViewJSContext& context);
    void returnNewWidgetResult(KxWebViewJSContext& context); // "name", "result": for the page that opened this one

signals:
    void closeWindow();
    void reload();
    void dragWidget();
    void setDragArea(const QRect& area);
    void sig_mouseevent(const QString& event);
    void returnNewWidgetResult(const QString& name, const QString& result);

private:
    void request(KxWebViewJSContext& context, const QByteArray& method, bool delayed);

    QNetworkAccessManager* m_network = nullptr;
    QList<QPointer<QObject>> m_requests;
};

// Live page APIs, weakly.
class KxCommonJsApiHelper
{
public:
    static void addApi(KxCommonJsApi* api);
    static QList<KxCommonJsApi*> apis();
};

} // namespace ovolite

using ovolite::KxCommonJsApiHelper;

// The handler "util" of every page.
class KxJSApiUtilHandler : public KxWebViewJSApiHandler
{
    Q_OBJECT

public:
    using KxWebViewJSApiHandler::KxWebViewJSApiHandler;

public slots:
    void innerOpenUrl(KxWebViewJSContext& context); // in the system's browser, after the usual check
    void isFileExist(KxWebViewJSContext& context);
};
