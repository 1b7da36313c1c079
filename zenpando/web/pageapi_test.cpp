// Addresses of pages, and what page APIs tell their pages of downloads.
#include "host/runtime/hostconfig.h"
#include "host/testing/hostfixture.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/services/ipagedataservice.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/kxwebviewjsapibase.h"

#include <QUrlQuery>

namespace {

// Stands in for the API of a page: what would be sent to the page is kept in told, and blocks lets
// a test play an API that refuses callbacks.
class Listener : public KxWebViewJsApiBase
{
    Q_OBJECT

public:
    using KxWebViewJsApiBase::KxWebViewJsApiBase;

    // Function name and text are joined without a separator, so a callback without text shows as
    // its bare name.
    QStringList told;
    bool blocks = false;
    bool blockCallbackToJS() const override { return blocks; }
    void callbackToJS(const QString& function, const QString& text, bool) override { told.append(function + text); }
};

// Registers during static initialisation, before the tests run, so that createJsApiByKey finds the
// key "listener".
const KJsApiFactoryItem<Listener> item("listener");

class DataService : public QObject, public IPageDataService
{
    Q_OBJECT

public:
    explicit DataService(bool pageTells) : m_pageTells(pageTells) {}
    bool pageHandlesDownloadFailure() const override { return m_pageTells; }
    // receivers() is protected in QObject, hence this wrapper. It counts connections, so the same
    // one made twice would count as two.
    int listeners() const { return receivers(SIGNAL(downloadFailedWithMessage(QString, QString, int, int))); }
    int cancelled = 0;

public slots:
    void onCancelTemplateDownload() { ++cancelled; }

signals:
    void beginDownloadTemplate();
    void updateTemplateDownloadProgress(qlonglong received, qlonglong total);
    void applyTemplteFinish(bool ok);
    void downloadFailedWithMessage(const QString& result, const QString& message, int downState, int waitTime);

private:
    bool m_pageTells;
};

} // namespace

// container is declared before api, which takes its address, and is therefore destroyed after it.
// It is shown because a hidden container silences the callbacks.
class PageApi : public HostFixture
{
protected:
    PageApi()
    {
        container.resize(50, 50);
        container.show();
    }

    KxWebViewContainer container;
    Listener api{&container};
};

TEST_F(PageApi, tellsOfDownloadsOnlyWhenThePageShouldHear)
{
    DataService service(false);
    api.connectDataService(&service);
    api.connectDataService(&service); // twice changes nothing
    // Null leaves the present connection alone: the signals below still arrive.
    api.connectDataService(nullptr);

    emit service.beginDownloadTemplate();
    emit service.updateTemplateDownloadProgress(1, 3);
    // The percentage stays within 100: 1 of 3 gives 33, 9 of 3 is cut to 100, and a total of 0
    // gives 100 instead of a division by zero.
    emit service.updateTemplateDownloadProgress(9, 3);
    emit service.updateTemplateDownloadProgress(0, 0);
    emit service.applyTemplteFinish(true);
    EXPECT_EQ(api.told, (QStringList{"beginDownloadTemplate", "updateDownloadPercent{\"result\":33}", "updateDownloadPercent{\"result\":100}",
                                     "updateDownloadPercent{\"result\":100}", "applyTemplateFinished{\"result\":true}"}));

    const std::function<void(bool)> silencers[] = {[this](bool on) { api.setShowDownloadWindow(on); }, [this](bool on) { api.blocks = on; },
                                                   [this](bool on) { container.setVisible(!on); }};
    // Each silencer is switched off again, or the next one would pass without having any effect
    // itself.
    for (const auto& silence : silencers) {
        api.told.clear();
        silence(true);
        emit service.applyTemplteFinish(true);
        EXPECT_TRUE(api.told.isEmpty());
        silence(false);
    }
    emit api.cancelDownloadTemplate();
    EXPECT_EQ(service.cancelled, 1);

    // Connecting newer takes the service over from api, which then hears nothing more from it.
    Listener newer(&container);
    newer.connectDataService(&service);
    api.told.clear();
    emit service.beginDownloadTemplate();
    EXPECT_TRUE(api.told.isEmpty());
    EXPECT_EQ(newer.told, QStringList("beginDownloadTemplate"));
}

TEST_F(PageApi, isMadeByItsKey)
{
    const std::unique_ptr<KxWebViewJsApiBase> made(createJsApiByKey("listener", &container));
    ASSERT_TRUE(qobject_cast<Listener*>(made.get()));
    EXPECT_EQ(made->property("modelType"), "listener");
    EXPECT_EQ(made->webViewContainer(), &container);
    // Keys must match exactly, including case; these two give null.
    for (const char* unknown : {"", "Listener"})
        EXPECT_FALSE(createJsApiByKey(unknown, &container)) << unknown;
}

TEST_F(PageApi, hearsOfFailuresOnlyFromServicesThatLeaveThemToThePage)
{
    for (const bool pageTells : {false, true}) {
        DataService service(pageTells);
        api.connectDataService(&service);
        // Counting the connections shows what connectDataService chose, without a failure having
        // to be sent.
        EXPECT_EQ(service.listeners(), pageTells ? 1 : 0);
    }
}

TEST_F(PageApi, findsEveryPage)
{
    for (const int local : {0, 1, 2, 3, 4})
        EXPECT_TRUE(QFileInfo::exists(QUrl(KWebResourceLocator::pageUrl(local)).toLocalFile())) << local;
    EXPECT_EQ(KWebResourceLocator::pageUrl(99), "");

    const QString base = HostConfig::instance().domain("pomraclientweb");
    EXPECT_EQ(KWebResourceLocator::pageUrl(18), base + "/beautifypando/smartmenu/index.html#/pane");
    EXPECT_EQ(KWebResourceLocator::pageUrl(20), base + "/beautifypando/smartmenu/index.html#/filter");
    // The language must go into the query, ahead of the '#'. Added at the very end it would become
    // part of the fragment "/pane".
    const QUrl url(KWebResourceLocator::pageUrlWithLanguage(18));
    EXPECT_EQ(url.fragment(), "/pane");
    EXPECT_TRUE(QUrlQuery(url).hasQueryItem("lang"));
    const QUrlQuery errorPage(QUrl(makeErrorUrlBuilder(1, false)));
    EXPECT_EQ(errorPage.queryItemValue("closebtn"), "0");
    EXPECT_TRUE(errorPage.hasQueryItem("lang"));

    const auto setServer = [](const QString& address) {
        HostConfig::instance().set(HostConfig::Section::Domains, "pomraclientweb", address);
    };
    // The server address may bring a query of its own. The path of the page is appended after
    // "page=", and as lang=fr is already there, no second lang is added.
    setServer("https://pages.example/?lang=fr&page=");
    EXPECT_EQ(QUrlQuery(QUrl(KWebResourceLocator::pageUrlWithLanguage(18))).allQueryItemValues("lang"),
              QStringList("fr"));
    // Without a server the address is empty, not a bare path.
    setServer("");
    EXPECT_EQ(KWebResourceLocator::pageUrl(18), "");
    // HostConfig is shared by the whole process, so the changed domain must not outlast this test.
    HostConfig::instance().reset();
}

#include "pageapi_test.moc"
