/*
 * A click is counted under its entrance and then opens the shared window of themes. update() does
 * something apart from that: it passes the command's main window to the settings store.
 */
#include "zenpando/theme/changetheme/window/kxthememodalcommand.h"

#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/changetheme/window/kxpandochangethemepopwidget.h"
#include "zenpando/theme/oneclick/collectdcinfo.h"

static const KCommandFactoryItem<KxThemeModalCommand, KxMainWindow> item("KxThemeModalCommand");

// A main window that is opened after the form was chosen learns of it here.
void KxThemeModalCommand::update()
{
    if (const ChangeThemeSettingsStore* store = changeThemeSettingsStore())
        store->orderStatusList(mainWindow());
}

void KxThemeModalCommand::onTriggered()
{
    const QString caller = property("_Caller_").toString();
    // A trigger that names no caller counts as "bottombar", both in the telemetry and for the
    // window.
    const QString entrance = caller.isEmpty() ? QStringLiteral("bottombar") : caller;
    slide_theme::CollectDcInfo().collectClick(isUserSignedIn(), entrance);
    showModal(entrance);
}

void KxThemeModalCommand::showModal(const QString& entrance)
{
    // Null without a current main window: the click has then been counted, but nothing opens.
    if (kxPandoChangeThemePopWidget* window = kxPandoChangeThemePopWidget::instance(true))
        window->showFor(this, entrance);
}
