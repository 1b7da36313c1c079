/*
 * A button that first tries to change the theme with one click and otherwise lets the user choose.
 * update() shows it by an online switch, the entry control and a property, and enables it by the
 * active presentation. On a click the settings store begins the change; if that returns false, the
 * store's widget type decides between the task pane and the window.
 */
#include "zenpando/theme/changetheme/window/kxpandochangethemecommand.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/kfpccomb.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/changetheme/window/kxpandochangethemepopwidget.h"
#include "zenpando/theme/oneclick/changethemetaskpanestatus.h"
#include "zenpando/theme/oneclick/ioneclickthemeservice.h"
#include "zenpando/web/utils/host_access.h"

namespace
{

const KCommandFactoryItem<KxPandoChangeThemeCommand, KxMainWindow> item("KxPandoChangeThemeCommand");

constexpr int SwitchItem = 43100;

bool isSwitchedOn()
{
    const QString name = QStringLiteral("ChangeThemeEnable");
    // Where Fpccomb isn't supported, the online parameters decide, and a parameter that can't be
    // read counts as off.
    if (QVariant value; !ovrt::ovcmc::support(QStringLiteral("Fpccomb")))
        return ovrt::onlineparams::getParam_extra(QStringLiteral("pc_pando_beautify"), name, value) && value.toBool();
    // Without an instance or a block, a default entry is judged below, so no null is followed.
    const auto block = KFpccomb::getInstance() ? KFpccomb::getInstance()->getData(SwitchItem) : nullptr;
    const KFpccombEntry entry = block ? block->entries.value(name) : KFpccombEntry();
    return entry.status == 0 && entry.value.toBool();
}

} // namespace

KxPandoChangeThemeCommand::KxPandoChangeThemeCommand(KMainWindow* window, QObject* parent)
    : KTriggerCommand(window, parent)
{
    // update() shows the button for 1 alone; another value hides it at the next update.
    setProperty("hoverSlideIndex", 1);
}

void KxPandoChangeThemeCommand::update()
{
    setVisible(!ovrt::oventrycontrol::isEntryNeedHide(QStringLiteral("cmd/tab/PandoChangeTheme")) && isSwitchedOn() &&
               property("hoverSlideIndex").toInt() == 1);
    // Uses the visibility that was set just above, so the two must stay in this order.
    setEnabled(isVisible() && !isThemeChangeRefused(getActivePresentation()));
}

void KxPandoChangeThemeCommand::onTriggered()
{
    const QString entrance = QStringLiteral("previewpane");
    ChangeThemeSettingsStore* store = changeThemeSettingsStore();
    // Without a store the click does nothing; if the change returns true, nothing is left to
    // choose.
    if (!store || store->beginOneClick(false, entrance)->changeTheme({{"second_entry", "beautify"}}))
        return;
    if (store->widgetType() == ThemeInPane)
        slide_theme::ChangeThemeTaskPaneStatus(mainWindow()).openTaskPane(entrance, {}, mainWindow());
    else if (kxPandoChangeThemePopWidget* window = kxPandoChangeThemePopWidget::instance(true))
        window->showFor(this, entrance);
}
