// The small window that tells how the files of a template come. There is one; it works for the data service that has
// shown it last, which hears Cancel and Retry.
#pragma once

#include "host/web/kxcommonjsapi.h"
#include "host/web/kxcommonwebwidget.h"

#include <QJsonValue>
#include <QPointer>

#include <optional>

class KBeautifyOnlineDataServiceBase;

class KDownloadWindowJsApi : public ovolite::KxCommonJsApi
{
    Q_OBJECT

public:
    using KxCommonJsApi::KxCommonJsApi;

    ovolite::KxCommonWebDialog* createNewUrlWidget(QWidget* parent, int width, int height, bool modal,
                                                   bool closeButton) override;

public slots:
    void cancelDownloadTemplate(KxWebViewJSContext& context);
    void retryDownloadTemplate(KxWebViewJSContext& context);
    void getTransferData(KxWebViewJSContext& context); // {"transferData"}: what the asking page has handed over

signals:
    void cancelDownload(); // also when the user closes the window
    void retryDownLoad();
};

class KDownloadWindow : public ovolite::KxCommonWebDialog
{
    Q_OBJECT

public:
    enum class Page { Start, Download, Busy, Failed, FailedWithMessage };

    // Makes the window when there is none, and shows it unless a slide show runs. The argument is the text of the busy
    // page or the reason that the last page explains.
    static void showPage(KBeautifyOnlineDataServiceBase& service, Page page, const QJsonValue& argument = {});

    // These do nothing while the window works for another service, or is not there.
    static void updateDownloadPercent(const KBeautifyOnlineDataServiceBase& service, qint64 received, qint64 total);
    static void closeDownloadWindow(const KBeautifyOnlineDataServiceBase& service);

    static bool isShownFor(const KBeautifyOnlineDataServiceBase& service);
    static KBeautifyOnlineDataServiceBase* service(); // null without a window
    static KDownloadWindowJsApi* jsApi();             // null until the window has its browser

    // The second form: a window of the caller's own, with one of the local pages and without a service.
    KDownloadWindow(QWidget* parent, int webPage, const QSize& size);
    void showPage(Page page, const QJsonValue& argument = {});
    void setDownloadPercent(qint64 value, qint64 total);
    void sendPageEvent(const QString& name);
    void closeWindow(); // it deletes itself later

    void reject() override; // the same as the page's Cancel

signals:
    void cancelDownload();

private:
    KDownloadWindowJsApi* makeApi(KxWebViewContainer* container);
    void showInPage(const QString& script);
    void cancel();
    void retry();

    QPointer<KBeautifyOnlineDataServiceBase> m_service;
    QPointer<KDownloadWindowJsApi> m_api;
    QString m_waitingScript; // what the page shows once it is loaded
    QStringList m_waitingEvents;
    std::optional<int> m_waitingPercent;
    bool m_isLoaded = false;
};
