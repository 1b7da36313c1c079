#include "zenpando/web/kpomracommonjsapi.h"

#include "host/net/networkmanager.h"

#include <QWidget>

KPomraCommonJsApi::KPomraCommonJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : ovolite::KxCommonJsApi(container)
    , m_pageWidget(pageWidget)
{
}

QWidget* KPomraCommonJsApi::GetHostWidget() const
{
    return m_pageWidget;
}

QSharedPointer<QNetworkAccessManager> KPomraCommonJsApi::networkManager()
{
    // Lives as long as somebody uses it, so that nothing of the network is left when the application object goes.
    static QWeakPointer<QNetworkAccessManager> shared;
    QSharedPointer<QNetworkAccessManager> manager = shared.toStrongRef();
    if (!manager) {
        manager = QSharedPointer<QNetworkAccessManager>(new NetworkManager, &QObject::deleteLater);
        shared = manager;
    }
    return manager;
}

void KPomraCommonJsApi::init()
{
    initHandlers();
}

void KPomraCommonJsApi::initHandlers()
{
    if (std::exchange(m_handlersMade, true))
        return;
    ovolite::KxCommonJsApi::initHandlers();
}

void KPomraCommonJsApi::callbackToJS(const QString& function, const QString& text, bool)
{
    ovolite::KxCommonJsApi::callbackToJS(function, text, true);
}

void KPomraCommonJsApi::webLoadFinish(KxWebViewJSContext&)
{
    emit webPageInitialed();
}

void KPomraCommonJsApi::showView(KxWebViewJSContext&)
{
    emit showView();
}

void KPomraCommonJsApi::registPushUIEventHandler(KxWebViewJSContext& context)
{
    const QString function = context.getValue(QStringLiteral("handler")).toString();
    if (!function.isEmpty())
        m_pushHandler = function;
}
