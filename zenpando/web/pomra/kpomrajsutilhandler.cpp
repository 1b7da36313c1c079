#include "zenpando/web/pomra/kpomrajsutilhandler.h"

#include "host/addons/kpluginmanager.h"
#include "host/net/kpomranetwork.h"
#include "host/runtime/jsonhelper.h"
#include "host/shell/kxapplication.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/pomra/desktop_shortcuts.h"
#include "zenpando/web/pomra/pageanswers.h"
#include "zenpando/web/pomra/resource_shop.h"

namespace
{
QString textOf(const KxWebViewJSContext& context, const char* key)
{
    return context.getValue(QLatin1String(key)).toString();
}

// The first of the keys without a text, as an answer; none: an empty object.
QJsonObject missingText(const KxWebViewJSContext& context, std::initializer_list<const char*> keys)
{
    for (const char* key : keys)
        if (textOf(context, key).isEmpty())
            return errorAnswer(QLatin1String(key) + QStringLiteral(" empty"));
    return {};
}
} // namespace

void KPomraJsUtilHandler::tellPage(const QString& function, const QVariantMap& values) const
{
    if (auto* page = qobject_cast<KxWebViewAsynJSObject*>(jsObject()))
        page->callbackToJS(function, JsonHelper::variantMapSerialize(values), true);
}

void KPomraJsUtilHandler::openVantixPluginPage(KxWebViewJSContext& context)
{
    const QString plugin = textOf(context, "pluginName");
    const QString pageType = textOf(context, "pageType");
    if (plugin.isEmpty() || pageType.isEmpty()) {
        const QString missing = plugin.isEmpty() ? QStringLiteral("plugin name") : QStringLiteral("page type");
        context.setResult(
            QJsonObject{{QStringLiteral("result"), errorAnswer(missing + QStringLiteral(" can not be empty."))}});
        return;
    }

    const QVariantMap name{{QStringLiteral("name"), plugin}};
    KPomraNetWork* network = getPomraNetWork();
    if (!network) {
        tellPage(QStringLiteral("pluginloadFailed"), name);
        return;
    }
    const QPointer<KPomraJsUtilHandler> self(this);
    const QVariantMap page = pluginPage(pageType, context.arguments());
    network->preparePlugin(
        plugin,
        [self, name, page](bool ready) {
            if (!self)
                return;
            if (ready && kxApp)
                kxApp->OpenVantixPomraCommonPage(page);
            self->tellPage(ready ? QStringLiteral("pluginloadComplete") : QStringLiteral("pluginloadFailed"), name);
        },
        [self, name](double fraction) {
            QVariantMap progress = name;
            progress.insert(QStringLiteral("progress"), int(fraction * 100.0));
            if (self)
                self->tellPage(QStringLiteral("pluginloadProgress"), progress);
        });
}

void KPomraJsUtilHandler::getPluginFeatureList(KxWebViewJSContext& context)
{
    const QString featureList = QStringLiteral("featureList");
    const QString name = textOf(context, "pluginName");
    const KPluginManager* plugins = KPluginManager::getInstance();
    const QPointer<KPlugin> plugin = plugins ? plugins->getPlugin(name) : nullptr;
    if (!plugin) {
        context.setResult(okAnswer({{featureList, QString()}}));
        return;
    }
    KPomraNetWork* network = getPomraNetWork();
    if (!network) {
        context.setResult(QJsonObject{{QStringLiteral("callstatus"), QStringLiteral("error")},
                                      {QStringLiteral("message"), QStringLiteral("getPomraNetWork failed")}});
        return;
    }
    const QPointer<QObject> page(jsObject());
    network->preparePlugin(name,
                           [page, plugin, featureList, context](bool ready) mutable {
                               if (!page)
                                   return;
                               const QVariant list =
                                   ready && plugin ? plugin->getLocalAttr().value(featureList) : QVariant();
                               context.setResult(okAnswer({{featureList, JsonHelper::convertVariantToString(list)}}));
                           },
                           {});
}

void KPomraJsUtilHandler::creatDesktopShortCut(KxWebViewJSContext& context)
{
    const QJsonObject missing = missingText(context, {"callback", "icon", "argument", "shortCutName"});
    if (!missing.isEmpty()) {
        context.setResult(missing);
        return;
    }
    DesktopShortcutRequest request;
    request.name = textOf(context, "shortCutName");
    request.argument = textOf(context, "argument");
    request.iconFileName = textOf(context, "saveIconName");
    request.iconFolder = textOf(context, "saveIconPath");
    request.description = textOf(context, "description");
    const QString callback = textOf(context, "callback");
    const QPointer<KPomraJsUtilHandler> self(this);
    KPomraUtils::createDesktopShortcut(
        this, textOf(context, "icon"), request, [self, callback](bool success, const QString& message) {
            if (self)
                self->tellPage(callback, {{QStringLiteral("callstatus"), QStringLiteral("ok")},
                                          {QStringLiteral("errormsg"), message},
                                          {QStringLiteral("success"), success}});
        });
}

void KPomraJsUtilHandler::resolveDesktopShortCut(KxWebViewJSContext& context)
{
    const QJsonObject missing = missingText(context, {"shortCutName", "argument"});
    if (!missing.isEmpty()) {
        context.setResult(missing);
        return;
    }
    DesktopShortcutTarget target;
    const bool isFound = KPomraUtils::resolveDesktopShortcut(textOf(context, "shortCutName"), target);
    const QVariantMap info{{QStringLiteral("target"), target.target},
                           {QStringLiteral("targetArgument"), target.argument},
                           {QStringLiteral("iconPath"), target.iconPath},
                           {QStringLiteral("iconIndex"), target.iconIndex}};
    context.setResult(okAnswer({{QStringLiteral("success"), isFound && target.argument == textOf(context, "argument")},
                                {QStringLiteral("errormsg"), target.error},
                                {QStringLiteral("targetInfo"), JsonHelper::variantMapSerialize(info)}}));
}

void KPomraJsUtilHandler::deleteDesktopShortCut(KxWebViewJSContext& context)
{
    const QJsonObject missing = missingText(context, {"shortCutName"});
    if (!missing.isEmpty()) {
        context.setResult(missing);
        return;
    }
    QString error;
    const bool isDeleted = KPomraUtils::deleteDesktopShortcut(textOf(context, "shortCutName"), error);
    context.setResult(okAnswer({{QStringLiteral("success"), isDeleted}}));
}
