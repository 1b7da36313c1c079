#include "zenpando/beautify/singleslide/pages/kxbeautifyassistantcommand.h"

#include "host/runtime/configvalues.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifyassistanttpwidget.h"
#include "zenpando/beautify/singleslide/pages/single_slide_pages.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"

namespace
{

const KCommandFactoryItem<KxBeautifyAssistantCommand, KxMainWindow> item("KxBeautifyAssistantCommand");
const KCommandFactoryItem<KxBeautifyAssistantTpCommand, KxMainWindow> paneItem("KxBeautifyAssistantTpCommand");

const QString EntryKey = QStringLiteral("cmd/tab/beautifyAssistant");

} // namespace

KxBeautifyAssistantCommand::KxBeautifyAssistantCommand(KMainWindow* window, QObject* parent)
    : KTriggerCommand(window, parent)
    , m_hidden(ovrt::oventrycontrol::isEntryNeedHide(EntryKey))
{
    ovrt::oventrycontrol::addWatch(EntryKey, this, QStringLiteral("onEntryControlUpdate"));
}

void KxBeautifyAssistantCommand::onEntryControlUpdate(bool hide, const QString&, const QString&)
{
    m_hidden = hide;
    update();
}

void KxBeautifyAssistantCommand::update()
{
    setVisible(!m_hidden);
    setEnabled(!m_hidden);
}

// The pane of themes comes directly after it.
void KxBeautifyAssistantCommand::onTriggered()
{
    KxTaskPaneContainer* panes = mainWindow() ? mainWindow()->taskpaneContainer() : nullptr;
    auto* features = panes ? qobject_cast<KxTaskPanePluginCommand*>(commands()->command("PomraTpFeature")) : nullptr;
    if (!features)
        return;
    panes->addCommand(features);
    panes->insertFixedCommandAfter(qobject_cast<KxTaskPaneProxyCommand*>(commands()->command(ThemePaneCommandName)),
                                   features);
    panes->activateItem(features, {{"targetid", "TpBeautifyAssistant"},
                                   {"invokeMethod", "onOpenTpbyAction"},
                                   {"first_entry", "design_beautyassistant"}});
}

QWidget* KxBeautifyAssistantTpCommand::createExtendedWidget(QWidget* parent)
{
    const QString url = pageServerUrl("/pomra-single-beautify/v4/#/assistant");
    if (url.isEmpty())
        return nullptr;
    auto* widget = new KxBeautifyAssistantTpWidget(this, parent, QStringLiteral("tp beautify assistant"));
    widget->init(url, QStringLiteral("Beautify Assistant"));
    widenPaneAround(parent);
    return widget;
}
