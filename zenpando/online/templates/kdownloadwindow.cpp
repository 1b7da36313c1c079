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
    if (!argument.isNull() && !argument.isUndefined()) {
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
    const KBeautifyOnlineDataServiceBase* service = KDownloadWindow::service();
    setResult(context, QVariantMap{{QStringLiteral("transferData"), service ? service->transferData() : QString()}});
}

KDownloadWindow::KDownloadWindow(QWidget* parent)
    : KxCommonWebDialog([this](KxWebViewContainer* container, QWidget*) { return makeApi(container); }, parent, Width,
                        Height, true, false)
{
    setAttribute(Qt::WA_DeleteOnClose, false);
    init(KWebResourceLocator::pageUrlWithLanguage(PageTemplateDownload), {},
         QStringLiteral("zenbeautify_download_window"), false);
    connect(webWidget(), &ovolite::KxCommonWebWidget::loadFinished, this, [this](bool ok) {
        m_isLoaded = ok;
        if (ok && !m_waitingScript.isEmpty())
            showInPage(m_waitingScript);
    });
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
        theWindow = new KDownloadWindow(parent);
    if (theWindow->parentWidget() != parent)
        theWindow->setParent(parent, theWindow->windowFlags());
    theWindow->m_service = &service;
    theWindow->showInPage(pageCall(functionOf(page), argument));
    if (!theWindow->isVisible() && !isPandoPlaying())
        theWindow->showWindow();
}

void KDownloadWindow::updateDownloadPercent(const KBeautifyOnlineDataServiceBase& service, qint64 received,
                                            qint64 total)
{
    if (KDownloadWindow::service() == &service && theWindow->m_isLoaded && total > 0)
        theWindow->showInPage(pageCall(QStringLiteral("SetDownloadPercent"), int(received * 100 / total)));
}

void KDownloadWindow::closeDownloadWindow(const KBeautifyOnlineDataServiceBase& service)
{
    if (KDownloadWindow::service() != &service)
        return;
    theWindow->m_service.clear();
    theWindow->hide();
    theWindow->deleteLater(); // its page may be the sender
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
    if (m_isLoaded)
        webWidget()->webViewContainer()->executeJavaScript(script);
    else
        m_waitingScript = script;
}

void KDownloadWindow::reject()
{
    if (m_api)
        emit m_api->cancelDownload();
    else
        cancel();
}

void KDownloadWindow::cancel()
{
    const QPointer<KBeautifyOnlineDataServiceBase> service = m_service;
    if (service)
        service->onCancelTemplateDownload();
    QDialog::reject();
}

void KDownloadWindow::retry()
{
    if (m_isLoaded)
        showInPage(pageCall(QStringLiteral("SetDownloadPercent"), 0));
    if (m_service)
        m_service->onRetryDownloadTemplate();
}
