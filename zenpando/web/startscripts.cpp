/*
 * Builds JavaScript assignments such as window.entrance="home" and hands them to a web container,
 * which keeps them under the variable's name for later page loads. addClientScripts registers the
 * standard set; changeEntrance replaces one of them and also runs it in the page now open. Both
 * first ask the "injectappinfo" setting, which counts as true when it is absent.
 */
#include "zenpando/web/startscripts.h"

#include "host/runtime/kdcinfoc.h"
#include "host/runtime/settings.h"
#include "host/web/kxcommonjsapi.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace
{

const QString entranceName = QStringLiteral("window.entrance");

QString assignment(const QString& name, const QVariant& value)
{
    // QJsonDocument takes only an array or an object at the top, so the value is wrapped in an
    // array and the brackets are cut off again: ["home"] leaves "home". With the indented format
    // this would fail, as its text ends in a line break.
    const QByteArray list = QJsonDocument(QJsonArray{QJsonValue::fromVariant(value)}).toJson(QJsonDocument::Compact);
    return name + '=' + QString::fromUtf8(list.mid(1, list.size() - 2));
}

bool areClientScriptsWanted()
{
    ZEVPluginsSettings settings;
    settings.beginGroup(QStringLiteral("zenpando"));
    return settings.value(QStringLiteral("injectappinfo"), true).toBool();
}

} // namespace

void addStartScript(KxWebViewContainer* container, const QString& name, const QVariant& value)
{
    if (container)
        container->addJsInjectInfo(name, assignment(name, value));
}

void addClientScripts(KxWebViewContainer* container, const QString& entrance)
{
    if (!areClientScriptsWanted())
        return;
    const QString client = KDcInfoCDetail::getVersion();
    const QString module = getPluginVersion();
    addStartScript(container, QStringLiteral("window.appInfo"), ovolite::KxCommonJsApi::appInfo());
    addStartScript(container, QStringLiteral("window.version"),
                   QVariantMap{{QStringLiteral("X-Client-Version"), client},
                               {QStringLiteral("X-Client-Plugin-Version"), module.isEmpty() ? client : module}});
    addStartScript(container, entranceName, entrance);
    addStartScript(container, QStringLiteral("window.clientEntrance"), QStringLiteral("newpage_beautify"));
}

void changeEntrance(KxWebViewContainer* container, const QString& entrance)
{
    // The container is checked here because it is called directly below; addClientScripts leaves
    // that check to addStartScript.
    if (!container || !areClientScriptsWanted())
        return;
    addStartScript(container, entranceName, entrance);
    container->executeJavaScript(assignment(entranceName, entrance));
}
