/*
 * Drives a web page inside a dialog by building script calls and running them in its browser. The
 * static functions share one window, held in theWindow, and bind it to the data service that
 * showed it last; a window made with the constructor works alone. Until the page has loaded, a
 * script, a percentage and events wait in members, and the handler of loadFinished hands them
 * over. Clicks in the page travel the other way, from the API object through its signals to
 * cancel() and retry(), which pass them on to the service.
 */
#include "zenpando/online/templates/kdownloadwindow.h"

#include "host/shell/kmainwindow.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/online/templates/kbeautifyonlinedataservicebase.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/kxwebviewjsapibase.h"
#include "zenpando/web/utils/host_access.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace
{
constexpr int Width = 450;
constexpr int Height = 200;

// Becomes null by itself when the window is destroyed, for example together with its parent, so
// the next static showPage() makes a new one.
QPointer<KDownloadWindow> theWindow;

QString functionOf(KDownloadWindow::Page page)
{
    switch (page) {
    case KDownloadWindow::Page::Start:
        return QStringLiteral("ShowViewInit");
    case KDownloadWindow::Page::Download:
        return QStringLiteral("ShowDownloadPage");
    case KDownloadWindow::Page::Busy:
        return QStringLiteral("ShowCirclePage");
    case KDownloadWindow::Page::Failed:
        return QStringLiteral("ShowFailedPage");
    case KDownloadWindow::Page::FailedWithMessage:
        break;
    }
    return QStringLiteral("ShowFailedPageWithMessage");
}

QString pageCall(const QString& function, const QJsonValue& argument)
{
    QString text;
    // Without an argument the call has empty brackets: Start gives "JsFunction.ShowViewInit();".
    if (!argument.isNull() && !argument.isUndefined()) {
        // A JSON document holds an array or an object, so a single value is wrapped in an array
        // and the brackets are cut off again: 37 becomes [37] and then 37. Texts come out quoted
        // and escaped, ready to stand in a script.
        const QByteArray list = QJsonDocument(QJsonArray{argument}).toJson(QJsonDocument::Compact);
        text = QString::fromUtf8(list.mid(1, list.size() - 2));
    }
    return QStringLiteral("JsFunction.") + function + QLatin1Char('(') + text + QStringLiteral(");");
}
} // namespace

ovolite::KxCommonWebDialog* KDownloadWindowJsApi::createNewUrlWidget(QWidget* parent, int width, int height, bool modal,
                                                                     bool closeButton)
{
    return createNewUrlDialog(parent, width, height, modal, closeButton);
}

void KDownloadWindowJsApi::cancelDownloadTemplate(KxWebViewJSContext&)
{
    emit cancelDownload();
}

void KDownloadWindowJsApi::retryDownloadTemplate(KxWebViewJSContext&)
{
    emit retryDownLoad();
}

void KDownloadWindowJsApi::getTransferData(KxWebViewJSContext& context)
{
    // Without a service the page still gets the key, with an empty text.
    const KBeautifyOnlineDataServiceBase* service = KDownloadWindow::service();
    setResult(context, QVariantMap{{QStringLiteral("transferData"), service ? service->transferData() : QString()}});
}

KDownloadWindow::KDownloadWindow(QWidget* parent, int webPage, const QSize& size)
    : KxCommonWebDialog([this](KxWebViewContainer* container, QWidget*) { return makeApi(container); }, parent,
                        size.width(), size.height(), true, false)
{
    // A closed window has to survive, since theWindow is shown again later; closeWindow() is what
    // deletes it.
    setAttribute(Qt::WA_DeleteOnClose, false);
    init(KWebResourceLocator::pageUrlWithLanguage(webPage), {}, QStringLiteral("zenbeautify_download_window"), false);
    connect(webWidget(), &ovolite::KxCommonWebWidget::loadFinished, this, [this](bool ok) {
        m_isLoaded = ok;
        if (!ok)
            return;
        // The page comes first, because the percentage and the events are meant for what it shows.
        if (!m_waitingScript.isEmpty())
            showInPage(m_waitingScript);
        // The stored number is a percentage already, so a total of 100 leaves it as it is: 40 *
        // 100 / 100 = 40.
        if (m_waitingPercent)
            setDownloadPercent(*std::exchange(m_waitingPercent, {}), 100);
        // The list is taken out before the loop, as sendPageEvent() may append to m_waitingEvents
        // again when the API object is gone.
        for (const QString& name : std::exchange(m_waitingEvents, {}))
            sendPageEvent(name);
    });
}

void KDownloadWindow::showPage(Page page, const QJsonValue& argument)
{
    showInPage(pageCall(functionOf(page), argument));
    showWindow();
}

void KDownloadWindow::setDownloadPercent(qint64 value, qint64 total)
{
    // An unknown size has no percentage, and zero would be a division by zero.
    if (total <= 0)
        return;
    // Multiplied first, since whole numbers would otherwise give 0 until the end: 150 of 400 is
    // 15000 / 400 = 37.
    const int percent = int(value * 100 / total);
    if (m_isLoaded)
        showInPage(pageCall(QStringLiteral("SetDownloadPercent"), percent));
    else
        m_waitingPercent = percent;
}

void KDownloadWindow::sendPageEvent(const QString& name)
{
    if (m_isLoaded && m_api)
        m_api->callbackToJS(name, {});
    else
        m_waitingEvents.append(name);
}

void KDownloadWindow::closeWindow()
{
    // From here on service() no longer finds the service through this window, although the object
    // lives until the event loop deletes it.
    m_service.clear();
    hide();
    deleteLater(); // its page may be the sender
}

KDownloadWindowJsApi* KDownloadWindow::makeApi(KxWebViewContainer* container)
{
    m_api = new KDownloadWindowJsApi(container);
    connect(m_api, &KDownloadWindowJsApi::cancelDownload, this, &KDownloadWindow::cancel);
    connect(m_api, &KDownloadWindowJsApi::retryDownLoad, this, &KDownloadWindow::retry);
    return m_api;
}

void KDownloadWindow::showPage(KBeautifyOnlineDataServiceBase& service, Page page, const QJsonValue& argument)
{
    QWidget* parent = currentMainWindow();
    if (!theWindow)
        theWindow = new KDownloadWindow(parent, PageTemplateDownload, {Width, Height});
    // setParent() without flags would turn the dialog into a plain child widget. It also hides the
    // window, which is why visibility is looked at afterwards.
    if (theWindow->parentWidget() != parent)
        theWindow->setParent(parent, theWindow->windowFlags());
    theWindow->m_service = &service;
    theWindow->showInPage(pageCall(functionOf(page), argument));
    // During a slide show the page still changes, but a hidden window stays hidden.
    if (!theWindow->isVisible() && !isPandoPlaying())
        theWindow->showWindow();
}

void KDownloadWindow::updateDownloadPercent(const KBeautifyOnlineDataServiceBase& service, qint64 received,
                                            qint64 total)
{
    // The comparison also proves that theWindow isn't null. Progress from before the page has
    // loaded is dropped here, not kept.
    if (KDownloadWindow::service() == &service && theWindow->m_isLoaded)
        theWindow->setDownloadPercent(received, total);
}

void KDownloadWindow::closeDownloadWindow(const KBeautifyOnlineDataServiceBase& service)
{
    if (KDownloadWindow::service() != &service)
        return;
    theWindow->closeWindow();
    // Deletion comes later, so the pointer wouldn't be null yet and the next showPage() would
    // reuse a dying window.
    theWindow.clear();
}

bool KDownloadWindow::isShownFor(const KBeautifyOnlineDataServiceBase& service)
{
    return KDownloadWindow::service() == &service && theWindow->isVisible();
}

KBeautifyOnlineDataServiceBase* KDownloadWindow::service()
{
    return theWindow ? theWindow->m_service.data() : nullptr;
}

KDownloadWindowJsApi* KDownloadWindow::jsApi()
{
    return theWindow ? theWindow->m_api.data() : nullptr;
}

void KDownloadWindow::showInPage(const QString& script)
{
    // Before loading, a newer script replaces the older one, so the page starts with the latest
    // state.
    if (m_isLoaded)
        webWidget()->webViewContainer()->executeJavaScript(script);
    else
        m_waitingScript = script;
}

void KDownloadWindow::reject()
{
    // Goes through the signal so that its other listeners hear of it too; makeApi() has connected
    // it to cancel().
    if (m_api)
        emit m_api->cancelDownload();
    else
        cancel();
}

void KDownloadWindow::cancel()
{
    const QPointer<KBeautifyOnlineDataServiceBase> service = m_service;
    // If the service closes the window in this call, closeWindow() only schedules the deletion,
    // and the lines below still have their object.
    if (service)
        service->onCancelTemplateDownload();
    emit cancelDownload();
    // The qualified call avoids the override above, which would lead back here.
    QDialog::reject();
}

void KDownloadWindow::retry()
{
    if (m_isLoaded)
        showInPage(pageCall(QStringLiteral("SetDownloadPercent"), 0));
    if (m_service)
        m_service->onRetryDownloadTemplate();
}
