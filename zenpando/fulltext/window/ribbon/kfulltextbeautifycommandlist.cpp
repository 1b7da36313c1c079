#include "zenpando/fulltext/window/ribbon/kfulltextbeautifycommandlist.h"

#include "host/document/presentation.h"
#include "host/runtime/configvalues.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/kskin.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/fulltext/window/fulltext_entries.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/telemetry.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KFullTextBeautifyCommandList, KxMainWindow> listItem("KFullTextBeautifyCommandList");
const KCommandFactoryItem<KFullTextBeautifyCommand, KxMainWindow> entryItem("KFullTextBeautifyCommand");

const QString entryKey = QStringLiteral("cmd/fulltextbeauty");

// By the numbers of the tabs. The menu has the first two.
const char* const entranceTypes[] = {"change_style", "layout", "color", "font"};

} // namespace

KFullTextBeautifyCommandList::KFullTextBeautifyCommandList(KMainWindow* window, QObject* parent)
    : KxMultiModeCommand(window, parent)
    , m_isHidden(ovrt::oventrycontrol::isEntryNeedHide(entryKey))
{
    setSplit(true);
    const std::pair<FullTextTab, QString> entries[] = {{FullTextTab::Skin, tr("Skin")},
                                                       {FullTextTab::Layout, tr("Layout")}};
    for (const auto& [tab, text] : entries) {
        const QString name = "full_text_beautify_" + fullTextTabName(tab);
        auto* entry =
            qobject_cast<KTriggerCommand*>(KCommandFactory::createCommand("KFullTextBeautifyCommand", window, this));
        if (!entry)
            continue;
        entry->setUserData(QString::number(int(tab)));
        entry->setText(text);
        entry->setIcon(KDrawHelper::loadIcon(name));
        entry->setTip(tr("Skin change, the full text style unity."));
        entry->setProperty("id", name);
        addSubCommand(entry);
        window->commands()->addCommand(name, entry);
    }
    ovrt::oventrycontrol::addWatch(entryKey, this, QStringLiteral("onEntryControlUpdate"));
}

void KFullTextBeautifyCommandList::onEntryControlUpdate(bool hide, const QString&, const QString&)
{
    m_isHidden = hide;
    setVisible(!hide);
}

void KFullTextBeautifyCommandList::update()
{
    if (!isBeautifyDocumentSupported() || m_isHidden)
        return setVisible(false);
    setTip(tr("Skin change, the full text style unity."));
    static const bool isReported = [] {
        EventArgs values = makeEventArgs({{"btn_name", "ribbon"}});
        postTelemetryEvent("zq_fulltextbeauty_button_show", values);
        return true;
    }();
    Q_UNUSED(isReported)
    setEnabled(getActivePresentationSlideCount() > 0);
    KxMultiModeCommand::update();
}

void KFullTextBeautifyCommandList::onTriggered()
{
    openFullTextBeautifyBySource("ribbon");
}

void KFullTextBeautifyCommand::update()
{
    setVisible(isBeautifyDocumentSupported());
    const bool hasSlides = getActivePresentationSlideCount() > 0;
    const bool opensWindow = userData().toInt() == int(FullTextTab::Skin); // which can save to another file
    setEnabled(isVisible() && hasSlides && (opensWindow || (!isActiveDocumentRestricted() && canEditInCurrentMode())));
}

void KFullTextBeautifyCommand::onTriggered()
{
    bool isNumber = false;
    const int tab = userData().toString().toInt(&isNumber);
    if (!isNumber || tab < 0 || tab >= int(std::size(entranceTypes)))
        return;
    openFullTextBeautifyDialog({{"transferData", QVariantMap{{"source", "ribbon"}, {"sub_source", "item"}}}},
                               fullTextTab(tab));
    EventArgs values =
        makeEventArgs({{"btn_name", "ribbon"}, {"source", "ribbon"}, {"entrance_type", entranceTypes[tab]}});
    postTelemetryEvent("zq_fulltextbeauty_button_click", values);
}
