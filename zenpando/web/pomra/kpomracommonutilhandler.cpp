#include "zenpando/web/pomra/kpomracommonutilhandler.h"

#include "host/runtime/addresses.h"
#include "host/runtime/kappmgr.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/web/pomra/app_run_events.h"
#include "zenpando/web/pomra/pageanswers.h"
#include "zenpando/web/pomra/plugins_and_apps.h"
#include "zenpando/web/utils/browser.h"

#include <QFileInfo>
#include <QStandardPaths>
#include <QUrlQuery>

#include <optional>

namespace
{
const QString openOperation = QStringLiteral("KPomraCommonUtilHandler::openApp");

QJsonObject statusAnswer(bool ok, QJsonObject values = {})
{
    values.insert(QStringLiteral("status"), ok ? QStringLiteral("true") : QStringLiteral("false"));
    return {{QStringLiteral("result"), values}};
}

QJsonObject notFoundAnswer()
{
    return statusAnswer(false, {{QStringLiteral("message"), QStringLiteral("plugin not found.")}});
}

bool hasSameServer(const QUrl& url, const QUrl& other)
{
    return url.scheme() == other.scheme() && url.host() == other.host() && url.port() == other.port();
}

// The application's own page with what the asking page adds. Empty: there is none. Nothing at all: the addition would
// lead to another server.
std::optional<QString> fullUrl(const QString& webApp, const QString& addition, const QVariantMap& items)
{
    if (webApp.isEmpty() || (addition.isEmpty() && items.isEmpty()))
        return QString();
    QString text = webApp + addition;
    if (addition.isEmpty()) {
        QUrl url(webApp, QUrl::TolerantMode);
        QUrlQuery query(url);
        for (auto item = items.begin(); item != items.end(); ++item) {
            const QString value = item->toString();
            if (value.isEmpty())
                continue;
            query.removeAllQueryItems(item.key());
            query.addQueryItem(item.key(), value);
        }
        url.setQuery(query);
        text = url.toString();
    }
    if (!ovrt::ovsafe::KProcess::checkUrl(text) || !hasSameServer(QUrl(text), QUrl(webApp)))
        return {};
    return text;
}
} // namespace

void KPomraCommonUtilHandler::canOpenApp(KxWebViewJSContext& context)
{
    const QString appId = context.getValue(QStringLiteral("appId")).toString();
    if (appId.isEmpty()) {
        context.setResult(errorAnswer(QStringLiteral("appId can not be empty.")));
        return;
    }
    if (!KPomraUtils::isAppAvailable(appId)) {
        context.setResult(notFoundAnswer());
        return;
    }

    const QString plugin = KPomraUtils::appStringProperty(appId, "pluginName");
    const QVariantMap declared = KPomraUtils::appProperty(appId, "pluginDependParams").toMap();
    const bool isInstalled = KPomraUtils::addonFolderExists(plugin);
    QJsonObject values;
    for (const QString& key : context.getValue(QStringLiteral("dependParams")).toStringList()) {
        const QString value = declared.value(key).toString();
        if (isInstalled)
            values.insert(key, KPomraUtils::readPluginIniFlag(plugin, key, QStringLiteral("./cfg.ini"))
                                   ? QStringLiteral("1")
                                   : QStringLiteral("0"));
        else if (!value.isEmpty())
            values.insert(key, value);
    }
    context.setResult(statusAnswer(true, {{QStringLiteral("dependParams"), values}}));
}

void KPomraCommonUtilHandler::openApp(KxWebViewJSContext& context)
{
    const QString appId = context.getValue(QStringLiteral("appId")).toString();
    const QString source = context.getValue(QStringLiteral("src")).toString();
    if (appId.isEmpty()) {
        context.setResult(errorAnswer(QStringLiteral("appId can not be empty.")));
        return;
    }
    if (source.isEmpty()) {
        postAppRunEvent(appId, openOperation, QStringLiteral("failed, no src"), source);
        context.setResult(errorAnswer(QStringLiteral("src can not be empty.")));
        return;
    }
    if (!KPomraUtils::isAppAvailable(appId)) {
        postAppRunEvent(appId, openOperation, appRunStatusText(AppRunStatus::NoApplication), source);
        context.setResult(notFoundAnswer());
        return;
    }
    const std::optional<QString> url = fullUrl(KPomraUtils::appStringProperty(appId, "webappUrl"),
                                               context.getValue(QStringLiteral("urlParams")).toString(),
                                               context.getValue(QStringLiteral("urlQueryParams")).toMap());
    if (!url) {
        context.setResult(errorAnswer(QStringLiteral("urlParams is not legal.")));
        return;
    }

    const QVariantMap parameters = context.getValue(QStringLiteral("appParams")).toMap();
    const auto run = std::make_shared<KAppContext>();
    run->appId = appId;
    run->source = source;
    run->commandLine = parameters.value(QStringLiteral("cmdLine")).toString();
    run->entrance = parameters.value(QStringLiteral("entrance")).toInt();
    if (const auto* page = qobject_cast<KxWebViewAsynJSObject*>(jsObject()))
        run->container = page->webViewContainer();
    run->parameters = parameters;
    run->parameters.remove(QString());
    if (!url->isEmpty())
        run->parameters.insert(QStringLiteral("fullUrl"), *url);

    postAppRunSessionEvent(run->parameters, appId, openOperation, QStringLiteral("success"), source);
    KPomraUtils::runApp(appId, run);
    context.setResult(statusAnswer(true));
}

void KPomraCommonUtilHandler::isFileExist(KxWebViewJSContext& context)
{
    QString path = context.getValue(QStringLiteral("path")).toString();
    if (path.isEmpty()) {
        context.setResult(errorAnswer(QStringLiteral("path can not be empty.")));
        return;
    }
    if (QFileInfo(path).path() == QLatin1String("."))
        path = QStandardPaths::writableLocation(QStandardPaths::DesktopLocation) + QLatin1Char('/') + path;
    if (QFileInfo(path).isFile())
        context.setResult(QJsonObject{{QStringLiteral("bexist"), 1}, {QStringLiteral("filePath"), path}});
    else
        context.setResult(QJsonObject{{QStringLiteral("bexist"), 0}});
}

void KPomraCommonUtilHandler::innerOpenUrl(KxWebViewJSContext& context)
{
    openUrlInBrowser(context.getValue(QStringLiteral("url")).toString());
}
