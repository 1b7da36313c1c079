/*
 * Shows, enables and opens the ribbon's gallery buttons, and tells the page in a drop-down where
 * the user came from. A button starts with the hidden state of its entry and follows it through a
 * watch; update() lets that state win and asks canBeUsed() only while the button may be seen. The
 * page reads the entry from its command at each show, and showAgain() goes the other way, asking
 * the button to open its drop-down.
 */
#include "zenpando/theme/colorsfonts/schemegallery.h"

#include "host/runtime/configvalues.h"
#include "host/shell/commandbutton.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/web/utils/host_access.h"

SchemeGalleryCommand::SchemeGalleryCommand(KMainWindow* window, QObject* parent, const QString& entry)
    : KPomraCommonCommand<KxGalleryCommand>(window, parent)
    , m_isHidden(ovrt::oventrycontrol::isEntryNeedHide(entry))
{
    // The slot is given as text, so renaming it means changing this string too; the compiler won't
    // notice.
    ovrt::oventrycontrol::addWatch(entry, this, QStringLiteral("onEntryControlUpdate"));
}

void SchemeGalleryCommand::onEntryControlUpdate(bool hide, const QString&, const QString&)
{
    // Kept as well as applied: the next update() reads it and hides the button again.
    m_isHidden = hide;
    setVisible(!hide);
}

void SchemeGalleryCommand::update()
{
    if (m_isHidden)
        return setVisible(false);
    KPomraCommonCommand<KxGalleryCommand>::update();
    setEnabled(canBeUsed());
}

bool SchemeGalleryCommand::canBeUsed() const
{
    return getActivePresentation() && !isActiveDocumentRestricted() &&
           BEAUTIFYDOCUMENT::activePresentationAllowsEditing() && BEAUTIFYDOCUMENT::canEditInCurrentMode();
}

QWidget* SchemeGalleryCommand::createPocketWidget(QWidget* parent)
{
    auto* button = new KCefPopupMenuButton(parent);
    button->setDefaultCommand(this);
    button->setTriggerAble(isTriggerable());
    return button;
}

SchemeGalleryPage::SchemeGalleryPage(KCommand* command, QWidget* parent, const QString& name,
                                     const QString& designEntry, const QString& otherEntry)
    : KxPomraCommonWebWidget(command, parent, name)
    , m_designEntry(designEntry)
    , m_otherEntry(otherEntry)
{
}

void SchemeGalleryPage::showEvent(QShowEvent* event)
{
    if (auto* holder = qobject_cast<KPomraCommonIndependWidget*>(parentWidget()))
        holder->setAutoClose(true);
    notifyPage();
    KxPomraCommonWebWidget::showEvent(event);
}

void SchemeGalleryPage::notifyPage()
{
    const auto* gallery = qobject_cast<SchemeGalleryCommand*>(command());
    QString entry = gallery ? gallery->productEntry() : QString();
    // What the opener has set wins. Without it, a tab whose id ends in "Design" gives the first
    // entry, and all else gives the second.
    if (entry.isEmpty())
        entry = currentRibbonTabId(this).endsWith("Design") ? m_designEntry : m_otherEntry;
    callbackToJS("notifyDisplay", {{"entry", entry}});
    callbackToJS("isNormalSlideView", {{"is_ok", true},
                                       {"isNormalView", BEAUTIFYDOCUMENT::isEditModeNormal()},
                                       {"isMasterView", BEAUTIFYDOCUMENT::isViewModeSixOrSeven()}});
}

void SchemeGalleryPage::showAgain()
{
    KCommand* own = command();
    if (auto* gallery = qobject_cast<SchemeGalleryCommand*>(own ? own->getPopupCommand() : nullptr))
        emit gallery->menuButtonPopUp();
}
