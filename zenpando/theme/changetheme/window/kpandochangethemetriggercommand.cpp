/*
 * Registers two commands that open the window of themes and tell it, by an entrance string, where
 * the user came from. The first decides in its constructor whether it is split, and only then gets
 * entries for a menu.
 */
#include "zenpando/theme/changetheme/window/kpandochangethemetriggercommand.h"

#include "host/runtime/configvalues.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/kskin.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/oneclick/collectdcinfo.h"
#include "zenpando/web/utils/feature_switches.h"

namespace
{

const KCommandFactoryItem<KPandoChangeThemeTriggerCommand, KxMainWindow> item("KPandoChangeThemeTriggerCommand");
const KCommandFactoryItem<KPandoChangeLibaryThemeCommand, KxMainWindow> libraryItem("KPandoChangeLibaryThemeCommand");

} // namespace

KPandoChangeThemeTriggerCommand::KPandoChangeThemeTriggerCommand(KMainWindow* window, QObject* parent)
    : KxMultiModeCommand(window, parent)
{
    // Read once here: a switch that changes later has no effect on a button that already exists.
    setSplit(isUseSplitThemeCommand());
    if (!isSplit())
        return;
    // Made by name through the factory, so the names must match those that the classes are
    // registered under.
    for (const char* className : {"KPandoChangeLibaryThemeCommand", "KStyleCloneBaseCommand"})
        addSubCommand(KCommandFactory::createCommand(QLatin1String(className), window, this));
}

void KPandoChangeThemeTriggerCommand::update()
{
    setEnabled(isMoreThemeTabShown());
    // A disabled button is hidden too, while the entry control hides it without disabling it.
    setVisible(isEnabled() && !ovrt::oventrycontrol::isEntryNeedHide(QStringLiteral("cmd/tab/KxOnlinetemoretheme")));
}

void KPandoChangeThemeTriggerCommand::onTriggered()
{
    const QString entrance = QStringLiteral("moretheme");
    slide_theme::CollectDcInfo().collectClick(isUserSignedIn(), entrance);
    showChangeThemeModalWidget(entrance);
}

KPandoChangeLibaryThemeCommand::KPandoChangeLibaryThemeCommand(KMainWindow* window, QObject* parent)
    : KTriggerCommand(window, parent)
{
    setText(tr("Theme library"));
    setIcon(KDrawHelper::loadIcon(QStringLiteral("change_theme_from_library")));
}

void KPandoChangeLibaryThemeCommand::onTriggered()
{
    showChangeThemeModalWidget(QStringLiteral("designribbon_theme"));
}
