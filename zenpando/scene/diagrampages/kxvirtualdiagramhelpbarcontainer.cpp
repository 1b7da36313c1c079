/*
 * Keeps a bar beside the selected diagram of one view, driven by the notices of the document
 * collection. notify() sets and clears m_target, currentTarget() and followedRectangle() derive
 * from it what the bar belongs to, and updateBar() swaps this bar with the one for shapes. While a
 * diagram is being replaced, m_isBusy freezes both target and bar, so that the bar survives the
 * change and binds to the new diagram.
 */
#include "zenpando/scene/diagrampages/kxvirtualdiagramhelpbarcontainer.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/shell/ikview.h"
#include "host/shell/kxview.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/web/utils/feature_switches.h"

KxVirtualDiagramHelpBarContainer::KxVirtualDiagramHelpBarContainer(KxView& view, KMainWindow& window)
    : KxQuickHelpBarContainer(view, window, QStringLiteral("quickhelp/diagram"))
    , m_window(&window)
{
    // Has to come before selectionChanged() below: the notice that sets m_target for a diagram
    // selected earlier would otherwise be missed.
    DocumentCollection::instance().notices().addNotifyFilter(this);
    view.coreView()->diagram()->selectionChanged(); // it may have been there first
}

KxVirtualDiagramHelpBarContainer::~KxVirtualDiagramHelpBarContainer()
{
    DocumentCollection::instance().notices().removeNotifyFilter(this);
    // Without this the bar for shapes would stay hidden after the one that displaced it is gone.
    keepShapeBarAway(false);
}

ViewDiagram* KxVirtualDiagramHelpBarContainer::currentTarget() const
{
    constexpr int slideInUse = 1;
    return view().coreView()->viewMode() == slideInUse ? m_target.data() : nullptr;
}

void KxVirtualDiagramHelpBarContainer::releaseTarget()
{
    if (!m_target || m_isBusy)
        return;
    m_target->release();
    m_target = nullptr;
}

int KxVirtualDiagramHelpBarContainer::notify(const ovoNotify& notice)
{
    constexpr unsigned windowTurns = 3;
    ViewDiagram* const own = view().coreView()->diagram(); // each view has a bar of its own
    KSceneEvent* events = ZenPandoManager::instance() ? ZenPandoManager::instance()->getSceneEvent() : nullptr;

    switch (notice.id) {
    case NotifyDiagramShown:
        if (notice.object == own && isToolbarButtonSwitchOn())
            m_target = own;
        break;
    case NotifyDiagramIsReplaced:
        m_isBusy = true;
        if (m_target)
            m_target->hold();
        break;
    case NotifyDiagramWasReplaced:
        // Cleared first, because releaseTarget() does nothing while busy. The target is given up
        // only if it can't be bound to the new key and has a null rectangle as well.
        m_isBusy = false;
        // The bars of all views hear it: where nothing was replaced, the diagram is still there.
        if (m_target && !m_target->rebind(notice.key) && m_target->rectangle().isNull())
            releaseTarget();
        break;
    case NotifyDiagramDeleted:
        if (notice.object == own && events)
            events->notifyDiagramDelete(notice.key);
        break;
    case NotifyDiagramChanged:
        if (notice.object == own && events)
            events->notifyDiagramChanged(notice.key);
        break;
    case NotifyDiagramLeft:
        if (notice.object == m_target)
            m_target = nullptr;
        break;
    case windowTurns:
    case NotifyOpened:
    case NotifyClosing:
    case NotifyWindowClosing:
        releaseTarget();
        break;
    default:
        break;
    }
    return 1;
}

QRectF KxVirtualDiagramHelpBarContainer::followedRectangle() const
{
    const ViewDiagram* target = currentTarget();
    return target ? target->rectangle() : QRectF();
}

void KxVirtualDiagramHelpBarContainer::updateBar()
{
    // Until the replacement is over, this bar stays as it is and the one for shapes isn't brought
    // back.
    if (m_isBusy)
        return;
    KxQuickHelpBarContainer::updateBar();
    keepShapeBarAway(!isHidden());
}

void KxVirtualDiagramHelpBarContainer::keepShapeBarAway(bool away)
{
    // m_shapeBar is also the state: while it is set, that bar is hidden on behalf of this one.
    // Leaving when the state already fits keeps repeated updates from hiding it again or restoring
    // what was never hidden.
    if (away == !m_shapeBar.isNull())
        return;
    KxQuickHelpBarManager& bars = KxQuickHelpBarManager::instance();
    if (!away)
        return bars.restore(std::exchange(m_shapeBar, nullptr));
    for (QWidget* widget : view().quickHelpWidgets())
        if (auto* bar = qobject_cast<KxQuickHelpBarContainer*>(widget))
            m_shapeBar = bar;
    bars.hide(m_shapeBar);
}
