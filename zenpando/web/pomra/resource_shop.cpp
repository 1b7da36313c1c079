#include "zenpando/web/pomra/resource_shop.h"

#include "host/addons/kpluginmanager.h"
#include "host/base/events.h"
#include "host/net/kpomranetwork.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kappmgr.h"
#include "host/runtime/settings.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/pomra/plugins_and_apps.h"
#include "zenpando/web/utils/host_access.h"

#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

namespace
{
const QString shopPlugin = QStringLiteral("kpomraresource");
const QString shopApp = QStringLiteral("pomraresourceshop");
const QString shopCommand = QStringLiteral("TpPomraResourceShop");
// Parts of the shop that have a dialog of their own.
const QStringList splitShops{QStringLiteral("picture_resourceshop"), QStringLiteral("wordart_resourceshop"),
                             QStringLiteral("textbox_resourceshop")};

// Keys of the parameters.
const QString appIdKey = QStringLiteral("appId");
const QString pluginKey = QStringLiteral("pluginName");
const QString commandKey = QStringLiteral("command");
const QString openModeKey = QStringLiteral("openmode");

const QString popupMode = QStringLiteral("popup");
const QString paneMode = QStringLiteral("taskpane");

constexpr int TaskPane = 1;

QString textOf(const QVariantMap& parameters, const QString& key, const QString& otherwise = {})
{
    const QString text = parameters.value(key).toString();
    return text.isEmpty() ? otherwise : text;
}

QVariantMap with(QVariantMap parameters, const QString& key, const QVariant& value)
{
    parameters.insert(key, value);
    return parameters;
}

bool isAppKnown(const QString& appId)
{
    const KAppMgr* applications = KAppMgr::instance();
    return applications && applications->getApp(appId);
}

QVariantMap paneParameters(const QVariantMap& parameters)
{
    return with(parameters, QStringLiteral("invokeMethod"), QStringLiteral("onOpenTpbyAction"));
}

KxTaskPaneContainer* shownPanes(const KMainWindow* window)
{
    KxTaskPaneContainer* panes = getTaskpaneContainer(window);
    if (panes && panes->GetVisible() == KxTaskPaneContainer::Hidden)
        panes->SetVisible(KxTaskPaneContainer::Visible);
    return panes;
}

bool isCommandEnabled(const QWidget* widget, const QString& plugin, const QString& name)
{
    const KMainWindow* window = kxApp ? kxApp->findRelativeMainWindowX(widget) : nullptr;
    if (!window || !KPomraUtils::isPluginLoadedOrInstalled(plugin))
        return false;
    const KCommand* command = findCommand(window, name);
    return command && command->isEnabled();
}

bool runInShell(const QString& appId, const QString& entry, const QVariantMap& parameters)
{
    return kxApp && kxApp->VantixRunApp({{appIdKey, appId},
                                         {QStringLiteral("entry"), entry},
                                         {QStringLiteral("params"), KAppContext::switchMapToString(parameters)}});
}

OvoCommandId symbolCommand()
{
    if (!kxApp)
        return {};
    const QString name = KPomraUtils::isPandoApp() ? QStringLiteral("Symbol") : QStringLiteral("InsertSymbol");
    return kxApp->findOvoCmd(kxApp->getAppType(), name);
}

QString runSymbolDialog()
{
    const OvoCommandId command = symbolCommand();
    IActionTarget* target = getActionTarget(currentMainWindow());
    const bool isDone =
        !command.isNull() && target && target->execute(command.id, command.parameter, 0, nullptr) == S_OK;
    return isDone ? QString() : QStringLiteral("symbolDlg Exec error");
}

// Their commands come from a library that is loaded when the first of them is needed.
void loadDialogLibrary()
{
    KPluginManager* plugins = KPluginManager::getInstance();
    KPlugin* library = plugins ? plugins->getPlugin(QStringLiteral("kpomrajscore")) : nullptr;
    if (library && library->state() == KPlugin::Known)
        library->load();
}

QString openSplitDialog(const QVariantMap& parameters, const QWidget* parent)
{
    loadDialogLibrary();
    const QString className = QStringLiteral("KxResourceSplitDlgCommand");
    const QString name = className + QLatin1Char('_') + textOf(parameters, appIdKey);
    KMainWindow* window = mainWindowOf(parent);
    KCommand* command = findCommand(window, name);
    if (!command)
        command = createAndAddCommand(window, className, name);
    if (!command)
        return QStringLiteral("runApp failed");
    command->setProperty("params", parameters);
    command->trigger();
    return {};
}

QString openApp(const QVariantMap& parameters)
{
    const QString entry = textOf(parameters, QStringLiteral("entry"));
    if (entry.isEmpty())
        return QStringLiteral("entry cannot be empty");
    const QString type = QStringLiteral("apptype");
    const QVariantMap complete =
        with(parameters, type, textOf(parameters, type, QCoreApplication::applicationName().toLower()));
    return runInShell(textOf(parameters, appIdKey), entry, complete) ? QString()
                                                                     : QStringLiteral("VantixRunApp execute error");
}

bool isSplitApp(const QString& appId)
{
    return std::any_of(splitShops.begin(), splitShops.end(),
                       [&](const QString& shop) { return appId.startsWith(shop); });
}

QString openPopup(const QVariantMap& parameters, QWidget* parent)
{
    if (isPandoPlaying())
        return QStringLiteral("pando is playing");
    const QPointer<QWidget> guard(parent); // closing the popup around the page may take it along
    if (parent) {
        KCommonEvent event;
        sendPropagatedEvent(parent, &event, false);
    }
    const QString appId = textOf(parameters, appIdKey);
    if (appId == QLatin1String("symbolDlg"))
        return runSymbolDialog();
    return isSplitApp(appId) ? openSplitDialog(parameters, guard) : openApp(parameters);
}

QString openPane(const QVariantMap& parameters)
{
    if (!parameters.contains(QStringLiteral("TaskPomraFeature")))
        return openResourceShopTaskPane(currentMainWindow(), parameters)
                   ? QString()
                   : QStringLiteral("openPomraResourceTaskpane failed");
    IKPomraCore* core = getPomraCore();
    IFeaturePane* pane = core ? core->featurePane() : nullptr;
    return !pane || pane->open(currentMainWindow(), parameters) ? QString()
                                                                : QStringLiteral("openPomraFeatureTaskpane failed");
}

QString openEmbedded(const QVariantMap& parameters)
{
    const QString type = textOf(parameters, QStringLiteral("type"));
    const QString plugin = textOf(parameters, pluginKey);
    if (plugin.isEmpty()) {
        const QString key = QStringLiteral("params");
        const QVariantMap map = parameters.value(key).toMap();
        const QString text = map.isEmpty()
                                 ? textOf(parameters, key)
                                 : QString::fromUtf8(QJsonDocument(QJsonObject::fromVariantMap(map)).toJson());
        const bool isOpen = kxApp && kxApp->OpenVantixPomraPage({{QStringLiteral("type"), type}, {key, text}});
        return isOpen ? QString() : QStringLiteral("OpenVantixPomraPage failed");
    }
    KPomraNetWork* network = getPomraNetWork();
    if (!network)
        return QStringLiteral("OpenPluginPomraCommonPage failed");
    network->preparePlugin(plugin,
                           [page = pluginPage(type, parameters)](bool ready) {
                               if (ready && kxApp)
                                   kxApp->OpenVantixPomraCommonPage(page);
                           },
                           {});
    return {};
}
} // namespace

int resourceShopMode()
{
    ovrt::KPluginsSettings settings;
    settings.beginGroup(QStringLiteral("kpomraresourceshop"));
    return settings.value(QStringLiteral("mode")).toInt();
}

bool isResourceShopAppAvailable()
{
    return KPomraUtils::isPluginAvailable(shopPlugin) && isAppKnown(shopApp);
}

bool isResourceShopCommandEnabled(const QWidget* widget)
{
    return isCommandEnabled(widget, shopPlugin, shopCommand);
}

bool activateResourceShopPane(KMainWindow* window, const QVariantMap& parameters)
{
    KxTaskPaneContainer* panes = shownPanes(window);
    KCommand* command = findCommand(window, textOf(parameters, commandKey, shopCommand));
    return panes && command && panes->activateItem(command, paneParameters(parameters));
}

bool openResourceShopTaskPane(const QWidget* widget, const QVariantMap& parameters)
{
    const QString plugin = textOf(parameters, pluginKey, shopPlugin);
    const QPointer<KMainWindow> window = kxApp ? kxApp->findRelativeMainWindowX(widget) : nullptr;
    if (!window)
        return false;
    KxTaskPaneContainer* panes = shownPanes(window);
    KCommand* command = findCommand(currentMainWindow(), textOf(parameters, commandKey, shopCommand));
    if (panes && command)
        panes->addCommand(command); // one that is there already stays as it is

    if (KPomraUtils::pluginLibraryExists(plugin))
        return activateResourceShopPane(window, parameters);
    if (!KPomraUtils::isPluginLoaded(plugin))
        return false;
    if (qobject_cast<KxTaskPanePluginCommand*>(command)) {
        command->setProperty("targetParams", paneParameters(parameters));
        command->trigger();
        return true;
    }
    KPomraNetWork* network = getPomraNetWork();
    if (!network)
        return false;
    network->preparePlugin(plugin, [window, parameters](bool) { activateResourceShopPane(window, parameters); }, {});
    return true;
}

bool openResourceShop(QVariantMap parameters)
{
    if (openSplitResourceShopIfAsked(parameters))
        return true;

    const QString typeKey = QStringLiteral("appType");
    const QString actionKey = QStringLiteral("action");
    const QString action = textOf(parameters, actionKey);
    if (!parameters.contains(QStringLiteral("forcePopupMode")) && resourceShopMode() == TaskPane) {
        const QString mark = QStringLiteral("task-");
        parameters.insert(typeKey, QCoreApplication::applicationName());
        if (parameters.contains(actionKey) && !action.startsWith(mark))
            parameters.insert(actionKey, mark + action);
        return openResourceShopTaskPane(currentMainWindow(), parameters);
    }

    const QString entry = textOf(parameters, QStringLiteral("entry"));
    const QString type = textOf(parameters, typeKey, QCoreApplication::applicationName().toLower());
    if (!isResourceShopAppAvailable() || entry.isEmpty() || type.isEmpty() || action.isEmpty())
        return false;
    return runInShell(shopApp, entry, parameters);
}

bool resourcePageOpenMode(const QVariantMap& parameters, QString& mode)
{
    const QString plugin = textOf(parameters, pluginKey);
    const QString appId = textOf(parameters, appIdKey);
    const QString command = textOf(parameters, commandKey);
    const auto canBePane = [&] { return isCommandEnabled(currentMainWindow(), plugin, command); };
    const auto canBeWindow = [&] { return KPomraUtils::isPluginAvailable(plugin) && isAppKnown(appId); };
    mode.clear();

    if (plugin == shopPlugin && appId == shopApp) {
        const int stored = resourceShopMode();
        if (stored != 0 && stored != TaskPane)
            return false;
        const bool prefersPane = stored == TaskPane;
        if (canBePane() && (prefersPane || !canBeWindow()))
            mode = paneMode;
        else if (canBeWindow())
            mode = popupMode;
        return true;
    }
    if (!appId.isEmpty()) {
        mode = popupMode;
        const bool isSymbol = appId.compare(QLatin1String("symbolDlg"), Qt::CaseInsensitive) == 0;
        return isSymbol ? !symbolCommand().isNull() : canBeWindow();
    }
    if (command.isEmpty())
        return false;
    mode = paneMode;
    return canBePane();
}

bool openResourcePage(const QVariantMap& parameters, QString& error, QWidget* parent)
{
    const QString appId = textOf(parameters, appIdKey);
    const QVariantMap page =
        splitShops.contains(appId) ? with(parameters, appIdKey, appId + QStringLiteral("_split")) : parameters;

    const QString mode = textOf(parameters, openModeKey);
    error.clear();
    if (mode.isEmpty())
        error = QStringLiteral("open mode is empty");
    else if (mode == popupMode)
        error = openPopup(page, parent);
    else if (mode == paneMode)
        error = openPane(page);
    else if (mode == QLatin1String("emedd"))
        error = openEmbedded(page);
    return error.isEmpty();
}

namespace
{
void enterSplitGroup(QSettings& settings, const QString& appId)
{
    settings.beginGroup(QStringLiteral("kpomraresource"));
    settings.beginGroup(QStringLiteral("split"));
    settings.beginGroup(appId);
}
} // namespace

int splitResourceShopMode(const QString& appId)
{
    ovrt::KPluginsSettings settings;
    enterSplitGroup(settings, appId);
    return settings.value(QStringLiteral("mode")).toInt();
}

void setSplitResourceShopMode(const QString& appId, int mode)
{
    ovrt::KPluginsSettings settings;
    enterSplitGroup(settings, appId);
    settings.setValue(QStringLiteral("mode"), mode);
}

bool openSplitResourceShop(const QString& appId, const QVariantMap& parameters)
{
    const int mode = splitResourceShopMode(appId);
    const bool isPopup = mode == 0 || parameters.value(QStringLiteral("forcePopupMode")).toBool() ||
                         parameters.value(QStringLiteral("forcePopup")).toBool();
    if (!isPopup && mode != TaskPane)
        return false;
    QVariantMap page = with(parameters, appIdKey, appId);
    page.insert(openModeKey, isPopup ? popupMode : paneMode);
    const QString extra = QStringLiteral("extra");
    if (isPopup)
        page.insert(extra, JsonHelper::variantMapSerialize(parameters.value(extra).toMap()));
    QString error;
    return openResourcePage(page, error);
}

bool openSplitResourceShopIfAsked(const QVariantMap& parameters)
{
    if (!parameters.value(QStringLiteral("split_pomraresourceshop")).toBool())
        return false;
    const QString appId = textOf(parameters, appIdKey);
    setSplitResourceShopMode(appId, 0);
    openSplitResourceShop(appId, parameters);
    return true;
}

QVariantMap pluginPage(const QString& type, const QVariantMap& parameters)
{
    QStringList pairs;
    for (auto one = parameters.begin(); one != parameters.end(); ++one)
        pairs.append(one.key() + QLatin1Char('=') + one->toString());
    const QByteArray query = pairs.join(QLatin1Char('&')).toUtf8().toHex();
    return {{QStringLiteral("type"), type},
            {QStringLiteral("params"), QStringLiteral("pageFrom=") + QString::fromLatin1(query)}};
}
