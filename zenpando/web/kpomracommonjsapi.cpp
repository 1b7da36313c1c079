#include "zenpando/web/kpomracommonjsapi.h"

#include "host/net/networkmanager.h"
#include "host/runtime/addresses.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/web/pomra/kpomracommonhttpaccess.h"
#include "zenpando/web/pomra/kpomracommonutilhandler.h"
#include "zenpando/web/pomra/kpomrajsutilhandler.h"
#include "zenpando/web/kpomrasafecommonjsapi.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/pomra/kxpomraresourcehandler.h"
#include "zenpando/web/pomra/pageanswers.h"
#include "zenpando/web/pomra/resource_shop.h"
#include "zenpando/web/utils/kuserprofessionhelper.h"
#include "zenpando/web/utils/module_version.h"

#include <QNetworkRequest>
#include <QWidget>

namespace
{
constexpr int DefaultTimeout = 10000; // ms

const QString previewIdKey = QStringLiteral("previewIdVisible");

bool isStructured(const QVariant& data)
{
    return data.type() == QVariant::Map || data.type() == QVariant::List;
}

QNetworkRequest makeRequest(const QUrl& url, const KxWebViewJSContext& context, const QByteArray& method)
{
    QNetworkRequest request(url);
    const QVariantMap headers = context.getValue(QStringLiteral("headers")).toMap();
    for (auto header = headers.begin(); header != headers.end(); ++header)
        request.setRawHeader(header.key().toUtf8(), header->toString().toUtf8());
    if (method == "POST" && !request.hasRawHeader("Content-Type"))
        request.setRawHeader("Content-Type", isStructured(context.getValue(QStringLiteral("data")))
                                                 ? "application/json"
                                                 : "application/x-www-form-urlencoded");
    // Set here, the toolkit leaves the body as it comes; else it would unpack it and keep the header that says
    // "packed".
    request.setRawHeader("Accept-Encoding", "deflate");
    return request;
}
} // namespace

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

void KPomraCommonJsApi::initHandlers()
{
    if (std::exchange(m_handlersMade, true))
        return;
    ovolite::KxCommonJsApi::initHandlers();
    setHandler(QStringLiteral("common.pomraresource"), new KxPomraResourceHandler(this));
    setHandler(QStringLiteral("pomra.util"), new KPomraJsUtilHandler(this));
    setHandler(QStringLiteral("common.util"), new KPomraCommonUtilHandler(this));
    // Where the widget goes to a page from outside, this object is out of its reach.
    if (KxWebViewContainer* container = webViewContainer())
        container->setOutsideApi(new KPomraSafeCommonJSAPI(container, this));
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
        setEventHandler(function);
}

void KPomraCommonJsApi::httpGet(KxWebViewJSContext& context)
{
    request(context, "GET");
}

void KPomraCommonJsApi::httpPost(KxWebViewJSContext& context)
{
    request(context, "POST");
}

void KPomraCommonJsApi::httpDelete(KxWebViewJSContext& context)
{
    request(context, "DELETE");
}

void KPomraCommonJsApi::request(KxWebViewJSContext& context, const QByteArray& method)
{
    const QString url = context.getValue(QStringLiteral("url")).toString();
    if (!secureUrl(url)) {
        context.setResult(errorAnswer(QStringLiteral("parameter of 'url' is empty or is not legal")));
        return;
    }
    if (!m_network)
        m_network = networkManager();

    const QVariant data = context.getValue(QStringLiteral("data"));
    const QByteArray body = isStructured(data) ? KPomraUtils::variantToJson(data) : data.toString().toUtf8();
    QNetworkReply* reply = m_network->sendCustomRequest(makeRequest(QUrl(url), context, method), method, body);
    auto* access =
        new KPomraCommonHttpAccess(reply, context.getValue(QStringLiteral("callback")).toString(),
                                   context.getValue(QStringLiteral("type"), QStringLiteral("json")).toString(),
                                   context.getValue(QStringLiteral("timeout"), DefaultTimeout).toInt());
    access->setParent(this);
    access->setMethod(QString::fromLatin1(method.toLower()));
    connect(access, &KPomraCommonHttpAccess::done, this,
            [this, context](KPomraCommonHttpAccess* access) { onHttpAccessDone(access, context); });
    access->start();
}

void KPomraCommonJsApi::onHttpAccessDone(KPomraCommonHttpAccess* access, KxWebViewJSContext context)
{
    access->deleteLater();
    const QVariantMap answer{{QStringLiteral("result"), QString::fromUtf8(access->body())},
                             {QStringLiteral("type"), access->type()},
                             {QStringLiteral("error"), access->isError()},
                             {QStringLiteral("errorCode"), int(access->networkError())},
                             {QStringLiteral("timeout"), access->isTimedOut()},
                             {QStringLiteral("startTime"), access->startTime()},
                             {QStringLiteral("elapsed"), access->elapsed()}};
    setResult(context, answer);
    callbackToJS(access->callback(), formatResult(answer));
}

void KPomraCommonJsApi::openVantixPluginPage(KxWebViewJSContext& context)
{
    if (auto* handler = qobject_cast<KPomraJsUtilHandler*>(findHandler(QStringLiteral("pomra.util"))))
        handler->openVantixPluginPage(context);
}

void KPomraCommonJsApi::openResourceShop(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{QStringLiteral("result"), ::openResourceShop(parseContextArgs(context))}});
}

void KPomraCommonJsApi::isResourceShopEnabled(KxWebViewJSContext& context)
{
    const bool isEnabled = isResourceShopAppAvailable() || isResourceShopCommandEnabled(GetHostWidget());
    setResult(context, QVariantMap{{QStringLiteral("result"), isEnabled}});
}

void KPomraCommonJsApi::openResourcePage(KxWebViewJSContext& context)
{
    QString error;
    const bool isOpen = ::openResourcePage(parseContextArgs(context), error, GetHostWidget());
    setResult(context, QVariantMap{{QStringLiteral("result"), isOpen}, {QStringLiteral("errormsg"), error}});
}

void KPomraCommonJsApi::getResourcePageOpenMode(KxWebViewJSContext& context)
{
    QString mode;
    const bool canOpen = resourcePageOpenMode(parseContextArgs(context), mode);
    setResult(context, QVariantMap{{QStringLiteral("result"), canOpen}, {QStringLiteral("openmode"), mode}});
}

void KPomraCommonJsApi::getProfession(KxWebViewJSContext& context)
{
    KUserProfessionHelper* profession = KUserProfessionHelper::instance();
    setResult(context, QVariant(profession ? profession->professionText() : QString()));
}

void KPomraCommonJsApi::devabtest(KxWebViewJSContext& context)
{
    setResult(context, QVariant(KPomraUtils::isInAbTestGroup(false)));
}

void KPomraCommonJsApi::setPreviewIdVisible(KxWebViewJSContext& context)
{
    const bool visible = context.getValue(QStringLiteral("visible")).toBool();
    KPomraUtils::writeCommonSetting(getModuleBaseName(), previewIdKey,
                                    visible ? QStringLiteral("1") : QStringLiteral("0"), true);
}

void KPomraCommonJsApi::isPreviewIdVisible(KxWebViewJSContext& context)
{
    setResult(context,
              QVariant(KPomraUtils::readCommonSetting(getModuleBaseName(), previewIdKey, true) == QLatin1String("1")));
}
