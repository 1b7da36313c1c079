#include "host/web/kxcommonjsapi.h"

#include "host/addons/kpomracorelite.h"
#include "host/document/presentation.h"
#include "host/net/kcommonhttpaccess.h"
#include "host/net/networkmanager.h"
#include "host/runtime/addresses.h"
#include "host/runtime/appinfo.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/language.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"
#include "host/web/kxcommonwebwidget.h"
#include "host/web/kxwebviewcontainer.h"

#include <QApplication>
#include <QDesktopServices>
#include <QFileInfo>
#include <QFontInfo>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkReply>
#include <QTimer>

namespace ovolite
{

namespace
{

constexpr int DefaultTimeout = 10000;
constexpr int DelayOfRequest = 300;

QList<QPointer<KxCommonJsApi>>& liveApis()
{
    static QList<QPointer<KxCommonJsApi>> apis;
    return apis;
}

QJsonValue toJson(const Json::Value& value)
{
    Json::StreamWriterBuilder writer;
    writer["indentation"] = "";
    const std::string text = "[" + Json::writeString(writer, value) + "]";
    return QJsonDocument::fromJson(QByteArray::fromStdString(text)).array().first();
}

} // namespace

KxCommonJsApi::KxCommonJsApi(KxWebViewContainer* container, QObject* parent)
    : KxWebViewAsynJSObject(container, parent)
{
    setHandler(QStringLiteral("util"), new KxJSApiUtilHandler(this));
}

KxCommonJsApi::~KxCommonJsApi() = default;

void KxCommonJsApi::jsConnect()
{
    if (KxWebViewContainer* container = webViewContainer())
        container->setApi(this);
}

void KxCommonJsApi::setResult(KxWebViewJSContext& context, const QVariant& result)
{
    context.setResult(QJsonValue::fromVariant(result));
}

void KxCommonJsApi::setResult(KxWebViewJSContext& context, const QVariantMap& result)
{
    context.setResult(QJsonObject::fromVariantMap(result));
}

void KxCommonJsApi::setResult(KxWebViewJSContext& context, const Json::Value& result)
{
    context.setResult(toJson(result));
}

QString KxCommonJsApi::formatResult(const QVariant& value)
{
    const QJsonValue json = QJsonValue::fromVariant(value);
    const QJsonObject object = json.isObject() ? json.toObject() : QJsonObject{{QStringLiteral("result"), json}};
    return QString::fromUtf8(QJsonDocument(object).toJson(QJsonDocument::Compact));
}

KxCommonWebDialog* KxCommonJsApi::createNewUrlWidget(QWidget*, int, int, bool, bool)
{
    return nullptr;
}

void KxCommonJsApi::stopRequestTimers()
{
    for (const QPointer<QObject>& request : qAsConst(m_requests))
        if (auto* access = qobject_cast<KCommonHttpAccess*>(request))
            access->stopTimer();
}

void KxCommonJsApi::startRequestTimers()
{
    for (const QPointer<QObject>& request : qAsConst(m_requests))
        if (auto* access = qobject_cast<KCommonHttpAccess*>(request))
            access->startTimer();
}

// So that pages look like the windows around them.
static QVariantMap lookOfWindows()
{
    const auto color = [](const char* className, const char* entry) {
        return KDrawHelper::getColorFromTheme(QLatin1String(className), QLatin1String(entry)).name();
    };
    return {{"ground", color("common", "window")},
            {"raised", color("common", "hover")},
            {"line", color("common", "line")},
            {"text", color("common", "text")},
            {"quiet", color("common", "muted")},
            {"accent", color("KLiteButton_Status_Highlight", "background")},
            {"on-accent", color("KLiteButton_Status_Highlight", "text")},
            {"font", QFontInfo(QApplication::font()).family()}};
}

QVariantMap KxCommonJsApi::appInfo()
{
    const KSkin* skin = kxApp ? kxApp->skin() : nullptr;
    return {{QStringLiteral("appName"), QCoreApplication::applicationName()},
            {QStringLiteral("version"), ovrt::info::version()},
            {QStringLiteral("language"), ovrt::i18n::language()},
            {QStringLiteral("skin"), skin ? skin->name() : QString()},
            {QStringLiteral("isDark"), skin && skin->isDark()},
            {QStringLiteral("look"), lookOfWindows()},
            {QStringLiteral("dpi"), KQUARXStyle::dpi()},
            {QStringLiteral("deviceId"), ovolite::deviceID()}};
}

void KxCommonJsApi::getAppInfo(KxWebViewJSContext& context)
{
    setResult(context, appInfo());
}

void KxCommonJsApi::isReadOnly(KxWebViewJSContext& context)
{
    const _Presentation* presentation = kxApp->coreApplication()->activePresentation();
    setResult(context, QVariant(presentation && presentation->isReadOnly()));
}

void KxCommonJsApi::checkUserLogin(KxWebViewJSContext& context)
{
    const KPomraAccount* account = pomraAccount();
    setResult(context, QVariant(account && account->isSignedIn()));
}

void KxCommonJsApi::getUserInfoCookie(KxWebViewJSContext& context)
{
    const KPomraAccount* account = pomraAccount();
    setResult(context, QVariant(account ? account->cookieText() : QString()));
}

void KxCommonJsApi::getUserLoginInfo(KxWebViewJSContext& context)
{
    const KPomraAccount* account = pomraAccount();
    const bool signedIn = account && account->isSignedIn();
    setResult(context, QVariantMap{{QStringLiteral("isLogin"), signedIn},
                                   {QStringLiteral("userId"), signedIn ? account->userId() : QString()}});
}

void KxCommonJsApi::checkNetworkUrl(KxWebViewJSContext& context)
{
    setResult(context, QVariant(ovrt::ovsafe::KProcess::checkUrl(context.getValue(QStringLiteral("url")).toString())));
}

void KxCommonJsApi::httpGet(KxWebViewJSContext& context)
{
    request(context, "GET", false);
}

void KxCommonJsApi::httpPost(KxWebViewJSContext& context)
{
    request(context, "POST", false);
}

void KxCommonJsApi::httpDelete(KxWebViewJSContext& context)
{
    request(context, "DELETE", false);
}

void KxCommonJsApi::httpGo(KxWebViewJSContext& context)
{
    httpDelayGo(context, false);
}

void KxCommonJsApi::httpDelayGo(KxWebViewJSContext& context, bool delayed)
{
    const QByteArray method =
        context.getValue(QStringLiteral("method"), QStringLiteral("GET")).toString().toUpper().toLatin1();
    const bool known = method == "GET" || method == "POST" || method == "DELETE";
    if (known)
        request(context, method, delayed);
    else
        context.setResult(emptyInterface());
}

// The answer goes to the page function named "callback" when there is one, else it is the call's own answer.
void KxCommonJsApi::request(KxWebViewJSContext& context, const QByteArray& method, bool delayed)
{
    const QUrl url(context.getValue(QStringLiteral("url")).toString());
    if (!secureUrl(url)) {
        setResult(context, QVariantMap{{QStringLiteral("result"), QString()}, {QStringLiteral("error"), true}});
        return;
    }
    if (!m_network)
        m_network = new NetworkManager(this);

    QNetworkRequest request(url);
    const QVariantMap headers = context.getValue(QStringLiteral("headers")).toMap();
    for (auto header = headers.cbegin(); header != headers.cend(); ++header)
        request.setRawHeader(header.key().toUtf8(), header.value().toString().toUtf8());
    const QVariant data = context.getValue(QStringLiteral("data"));
    const QByteArray body =
        data.type() == QVariant::Map
            ? QJsonDocument(QJsonObject::fromVariantMap(data.toMap())).toJson(QJsonDocument::Compact)
            : data.toString().toUtf8();
    if (method == "POST" && !request.hasRawHeader("Content-Type"))
        request.setRawHeader("Content-Type",
                             data.type() == QVariant::Map ? "application/json" : "application/x-www-form-urlencoded");

    const int timeout = context.getValue(QStringLiteral("timeout"), DefaultTimeout).toInt();
    const QString callback = context.getValue(QStringLiteral("callback")).toString();
    const auto send = [this, request, method, body, timeout, callback, context] {
        QNetworkReply* reply = m_network->sendCustomRequest(request, method, body);
        auto* access = new KCommonHttpAccess(reply, callback, timeout);
        access->setParent(this);
        m_requests.removeAll({});
        m_requests.append(access);
        connect(access, &KCommonHttpAccess::done, this, [this, context](KCommonHttpAccess* access) mutable {
            const QVariantMap result{{QStringLiteral("result"), QString::fromUtf8(access->rawResult())},
                                     {QStringLiteral("error"), access->isNetworkError()},
                                     {QStringLiteral("timeout"), access->isTimeout()}};
            access->deleteLater();
            if (!access->callback().isEmpty())
                callbackToJS(access->callback(), formatResult(result));
            setResult(context, result);
        });
        access->go();
    };
    if (delayed)
        QTimer::singleShot(DelayOfRequest, this, send);
    else
        send();
}

void KxCommonJsApi::navigateOnNewWidget(KxWebViewJSContext& context)
{
    const QString url = context.getValue(QStringLiteral("url")).toString();
    if (!isModulePage(QUrl(url)) && !secureUrl(QUrl(url))) {
        setResult(context, QVariant(false));
        return;
    }
    QWidget* parent = webViewContainer() ? webViewContainer()->window() : nullptr;
    KxCommonWebDialog* dialog = createNewUrlWidget(parent, context.getValue(QStringLiteral("width"), 800).toInt(),
                                                   context.getValue(QStringLiteral("height"), 600).toInt(),
                                                   context.getValue(QStringLiteral("modal"), true).toBool(),
                                                   context.getValue(QStringLiteral("closeButton"), true).toBool());
    setResult(context, QVariant(dialog != nullptr));
    if (!dialog)
        return;
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    if (dialog->init(url, context.getValue(QStringLiteral("transferData")).toMap(), QString()))
        dialog->showWindow();
}

void KxCommonJsApi::navigateOnNewWindow(KxWebViewJSContext& context)
{
    const QString url = context.getValue(QStringLiteral("url")).toString();
    const bool allowed = ovrt::ovsafe::KProcess::checkUrl(url);
    setResult(context, QVariant(allowed && QDesktopServices::openUrl(QUrl(url))));
}

void KxCommonJsApi::closeWindow(KxWebViewJSContext&)
{
    emit closeWindow();
}

void KxCommonJsApi::reload(KxWebViewJSContext&)
{
    emit reload();
}

void KxCommonJsApi::dragWidget(KxWebViewJSContext&)
{
    emit dragWidget();
}

void KxCommonJsApi::setDragArea(KxWebViewJSContext& context)
{
    const auto side = [&](const char* name) { return context.getValue(QLatin1String(name)).toInt(); };
    emit setDragArea(QRect(side("x"), side("y"), side("width"), side("height")));
}

void KxCommonJsApi::returnNewWidgetResult(KxWebViewJSContext& context)
{
    const QVariant result = context.getValue(QStringLiteral("result"));
    emit returnNewWidgetResult(context.getValue(QStringLiteral("name")).toString(),
                               result.type() == QVariant::String ? result.toString() : formatResult(result));
}

void KxCommonJsApiHelper::addApi(KxCommonJsApi* api)
{
    liveApis().removeAll({});
    if (api && !liveApis().contains(api))
        liveApis().append(api);
}

QList<KxCommonJsApi*> KxCommonJsApiHelper::apis()
{
    QList<KxCommonJsApi*> live;
    for (const QPointer<KxCommonJsApi>& api : qAsConst(liveApis()))
        if (api)
            live.append(api);
    return live;
}

} // namespace ovolite

void KxJSApiUtilHandler::innerOpenUrl(KxWebViewJSContext& context)
{
    const QString url = context.getValue(QStringLiteral("url")).toString();
    context.setResult(ovrt::ovsafe::KProcess::checkUrl(url) && QDesktopServices::openUrl(QUrl(url)));
}

void KxJSApiUtilHandler::isFileExist(KxWebViewJSContext& context)
{
    context.setResult(QFileInfo::exists(context.getValue(QStringLiteral("path")).toString()));
}
