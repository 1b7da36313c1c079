/*
 * Takes a wish to choose a theme from a feature to the pane or the window, and hides or finds the
 * pane again. A call for the window turns into one for the pane when that is the stored form.
 * Opening the pane goes through the core by function name, after asking it whether the pane can be
 * shown. The rest serves the pages: addresses with the user's languages, and the properties that
 * one form of the page hands to another.
 */
#include "zenpando/theme/changetheme/changetheme_entries.h"

#include "host/addons/kpomraaccount.h"
#include "host/addons/kpomracore.h"
#include "host/runtime/configvalues.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/language.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/feature_parameters.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/changetheme/pane/kxthemepane.h"
#include "zenpando/theme/changetheme/window/kxthememodalcommand.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/service_urls.h"

#include <QUrlQuery>

using namespace BEAUTIFYDOCUMENT;

void showChangeThemeModalWidget(const QString& entry)
{
    if (changeThemeWidgetType() == ThemeInPane)
        return openChangeThemeSideWidget(entry, false);
    if (auto* command = qobject_cast<KxThemeModalCommand*>(findHostCommand(ThemeWindowCommandName)))
        command->showModal(entry);
}

void openChangeThemeSideWidget(const QString& entry, bool autoPop)
{
    const KMainWindow* window = currentMainWindow();
    IKPomraCore* core = getPomraCore();
    if (!window || !core)
        return;
    // One map serves both calls below, so the question and the order can't differ. The window goes
    // in as a number that holds its address, which is good only while that window lives.
    const QVariantMap request{{"pluginName", "zenpando"},
                              {"targetid", "theme"},
                              {"func", ""},
                              {"second_func", ""},
                              {"first_entry", entry},
                              {"second_entry", ""},
                              {"autoPop", autoPop},
                              {"mwObj", quint64(reinterpret_cast<quintptr>(window))},
                              {"tpCmdId", ThemePaneCommandName},
                              {"bWidgetShow", isTaskPaneCommandActive(window, ThemePaneCommandName)}};
    // An answer without this key reads as false, so the pane then stays as it is.
    if (core->call("canShowChangeTheme", request).value("canShowChangeTheme").toBool())
        core->call("showChangeTheme", request);
}

void showChangeThemeSideWidget(KMainWindow* window, const QVariantMap& args)
{
    KCommand* command = findCommand(window, ThemePaneCommandName);
    KxTaskPaneContainer* panes = getTaskpaneContainer(window);
    // If the pane can't be activated, args are dropped and nothing is handed over.
    if (!panes || !panes->activateItem(command, {}))
        return;
    if (auto* pane = qobject_cast<KxThemePane*>(panes->contentOf(command))) {
        pane->setTaskPaneData(args);
        pane->pushUIEvent();
    }
}

void hideChangeThemeSideWidget()
{
    KxTaskPaneContainer* panes = getTaskpaneContainer(currentMainWindow());
    // on_hideTaskpane() names no command, so without this check the call could hide a pane of
    // another feature.
    if (panes && panes->isActivated(findHostCommand(ThemePaneCommandName)))
        panes->on_hideTaskpane();
}

void hideChangeThemeSideWidgetIfFree()
{
    const KMainWindow* window = currentMainWindow();
    const KxTaskPaneContainer* panes = getTaskpaneContainer(window);
    // These conditions concern the container; whether the theme pane is the one in it is left to
    // hideChangeThemeSideWidget().
    if (panes && panes->isVisible() && !window->isMinimized() && !panes->isLock())
        hideChangeThemeSideWidget();
}

KxThemeJsApi* currentThemePaneApi()
{
    const KxTaskPaneContainer* panes = getTaskpaneContainer(currentMainWindow());
    // The cast gives null when a pane of another kind is in front, so an API comes back only while
    // the theme pane is the current widget.
    const auto* pane = panes ? qobject_cast<KxThemePane*>(panes->stackWidget()->currentWidget()) : nullptr;
    return pane ? pane->themeJsApi() : nullptr;
}

bool isShowChangeThemeGuide()
{
    return jsonBool(ThemeEntriesFeature, QStringLiteral("isShowGuide"), true);
}

bool isUseSplitThemeCommand()
{
    // Kept from the first call until the program ends, so a value delivered later has no effect;
    // isShowChangeThemeGuide() asks anew each time.
    static const bool isSplit = jsonBool(ThemeEntriesFeature, QStringLiteral("isUseSplitThemeCommand"), false);
    return isSplit;
}

bool isUserSignedIn()
{
    const KPomraAccount* account = getPomraAccount();
    return account && account->isSignedIn();
}

QString getChangeThemeTpUrl()
{
    return withLanguages(
        getDomainUrlWithPath("pomraclientweb", ovrt::ovcmc::value("PANDOBeautify", "ChangeThemeTpPath")));
}

QString withLanguages(const QString& url)
{
    QUrl address(url);
    QUrlQuery query(address);
    // An address that already names its languages keeps them, so passing one through here twice
    // adds nothing the second time.
    if (!query.hasQueryItem("lang"))
        query.addQueryItem("lang", ovrt::i18n::language(ovrt::i18n::LanguageTag));
    if (!query.hasQueryItem("fallback")) {
        // The first language is skipped here. A user with a single language gets a "fallback" that
        // is present but empty.
        QString others = QStringList(ovrt::i18n::userLanguages().mid(1)).join(',');
        query.addQueryItem("fallback", others.replace(ovrt::locale::nameSeparator(), ovrt::lang::nameSeparator()));
    }
    address.setQuery(query);
    return address.toString();
}

QVariantMap handedOverProperties(const QVariantMap& args)
{
    // A missing level, or one that is no map, becomes an empty map, so the result is empty rather
    // than an error.
    return args.value("transferData").toMap().value("transferData").toMap();
}

void setTransferData(QObject* container, const QVariantMap& args)
{
    const QVariantMap properties = handedOverProperties(args);
    // The loop condition holds the null check, so a missing container ends it before the first
    // step. indexOfProperty() finds declared properties only; a name set by an earlier hand-over
    // is dynamic and takes the new value.
    for (auto property = properties.begin(); container && property != properties.end(); ++property) {
        const QByteArray name = property.key().toUtf8();
        if (container->metaObject()->indexOfProperty(name) < 0) // those of the widget itself are not the page's
            container->setProperty(name, property.value());
    }
}

QString entranceText(const QString& entrance)
{
    return JsonHelper::variantMapSerialize({{"entrance", entrance}});
}
