/*
 * Creates the pane on demand and keeps its header, settings and entrance in step with it. The
 * entrance arrives in the property "entryName", is passed to the page by updateEntrance() and is
 * then used up. Switches of tabs come back from the page and decide which settings and header
 * buttons are offered.
 */
#include "zenpando/theme/changetheme/pane/kxthemepanecommand.h"

#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pane/kxchangethemeparentjsapi.h"
#include "zenpando/theme/changetheme/pane/kxthemepane.h"
#include "zenpando/theme/changetheme/pane/kxthemesettingswidget.h"
#include "zenpando/theme/changetheme/pane/kxthemeshowwidgetcommand.h"
#include "zenpando/theme/oneclick/collectdcinfo.h"
#include "zenpando/web/utils/feature_switches.h"

static const KCommandFactoryItem<KxThemePaneCommand, KxMainWindow> item("KxThemePaneCommand");

KxThemePaneCommand::KxThemePaneCommand(KMainWindow* window, QObject* parent)
    : KxTaskPaneCommand(window, parent)
    , m_header(isSpecialEdition() ? new KxThemeShowWidgetCommandVy(window, this)
                                  : new KxThemeShowWidgetCommand(window, this))
{
    if (!isSpecialEdition())
        m_settings = new KxThemeSettingsCommand(window, this);
    setSettingsCommand(m_settings);
    setExtendCommand(m_header);
}

void KxThemePaneCommand::trigger()
{
    updateEntrance();
}

QWidget* KxThemePaneCommand::createExtendedWidget(QWidget* parent)
{
    // A second call returns the same pane. Once that is destroyed the QPointer is null and a new
    // one is made.
    if (m_pane)
        return m_pane;
    m_pane = new KxThemePane(parent);
    connect(m_header, &KxThemeShowWidgetCommand::showWidget, m_pane, &KxThemePane::onSwitchToDialogModeClicked);
    connect(m_pane, &KxThemePane::sendSwitchThemeWidget, this, &KxThemePaneCommand::onSwitchThemeWidget);
    KxTaskPaneContainer* panes = mainWindow()->taskpaneContainer();
    connect(this, &KxTaskPaneCommand::settingsCmdChanged, panes, &KxTaskPaneContainer::on_settingsCmdChanged);
    connect(panes, &KxTaskPaneContainer::activeItemChanged, this, [this, panes](KCommand* shown) {
        // The container reports each item that becomes active; only the one that holds this pane
        // matters here.
        if (!shown || panes->contentOf(shown) != m_pane)
            return;
        if (shown->property("clickedPlace") == QLatin1String("status"))
            setProperty("entryName", "bottombar");
        // Cleared after use, so that a click on the status bar counts for one opening only.
        shown->setProperty("clickedPlace", {});
        updateEntrance();
    });
    return m_pane;
}

void KxThemePaneCommand::updateEntrance()
{
    // Returns before the reset at the end, so an entrance named before there is a pane waits for
    // it.
    if (!m_pane)
        return;
    const QString entry = property("entryName").toString();
    m_pane->webWidget()->setEntrance(entry.isEmpty() ? QStringLiteral("sidebar") : entry);
    if (entry == QLatin1String("bottombar") || entry == QLatin1String("moretheme"))
        slide_theme::CollectDcInfo().collectClick(isUserSignedIn(), entry);
    // Back to the default: after "moretheme" has been passed on and counted, the next opening that
    // names nothing is "sidebar" again.
    setProperty("entryName", "sidebar");
}

void KxThemePaneCommand::onSwitchThemeWidget(int tab)
{
    setSettingsCommand(tab == ThemesTab ? m_settings : nullptr);
    m_header->followTab(tab);
}

void KxThemePaneCommand::onOpenTpbyAction(const QVariantMap& args)
{
    const QString target = args.value("targetid").toString();
    if (target.isEmpty() || !m_pane)
        return;
    // Without "bWidgetShow" the value reads as false, and the entrance is set.
    if (!args.value("bWidgetShow").toBool())
        m_pane->webWidget()->setEntrance(args.value("first_entry").toString());
    QVariantMap data = args.value("taskPaneData").toMap();
    // Stands in for a missing hand-over. "font" and "color" have their own business; other
    // targets, "theme" among them, get "THEME_MB".
    if (data.isEmpty()) {
        const char* business = target == "font" ? "FONT" : target == "color" ? "DESIGN_COLOR" : "THEME_MB";
        const QVariantMap extra{{"bussiness", business}, {"entry", "dialog"}, {"pageType", "home"}};
        data = {{"transferData", QVariantMap{{"transferData", QVariantMap{{"extra", extra}}}}}};
    }
    // The data has to be in place before the page is told to read it.
    m_pane->setTaskPaneData(data);
    m_pane->pushUIEvent();
}

void KxThemePaneCommand::callbackToPage(const QString& function, const QString& data)
{
    if (m_pane)
        m_pane->webWidget()->invokeJs(function, data);
}
