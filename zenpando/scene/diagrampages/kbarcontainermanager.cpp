/*
 * Puts a diagram bar on whichever slide view is active, and hands the same one out again as long
 * as that view stays in its window. The constructor tries at once and then registers for deferred
 * events. Each of those tries again, so a view that becomes active later gets its bar without a
 * caller asking for it.
 */
#include "zenpando/scene/diagrampages/kbarcontainermanager.h"

#include "host/base/events.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/scene/diagrampages/kxvirtualdiagramhelpbarcontainer.h"

KBarContainerManager* ZenPandoManager::getBarContainerManager()
{
    return service<KBarContainerManager>([] { return new KBarContainerManager; });
}

KBarContainerManager::KBarContainerManager()
{
    container();
    kxApp->deferredEvents()->add(this);
}

KxVirtualDiagramHelpBarContainer* KBarContainerManager::container()
{
    const IKView* active = BEAUTIFYDOCUMENT::getActiveView();
    KMainWindow* window = active ? active->window() : nullptr;
    if (!window || active->kind() != IKView::SlideFrame)
        return nullptr;
    KxView& view = active->view();
    // The empty name matches by type alone, and the limit to direct children keeps out bars nested
    // deeper in the view.
    auto* existing = view.findChild<KxVirtualDiagramHelpBarContainer*>({}, Qt::FindDirectChildrenOnly);
    if (existing && existing->mainWindow() == window)
        return existing;
    if (existing) // the view has moved to another window, whose commands are others
        existing->deleteLater();
    return new KxVirtualDiagramHelpBarContainer(view, *window);
}

bool KBarContainerManager::event(QEvent* event)
{
    if (event->type() != DeferredEventType)
        return QObject::event(event);
    container();
    return true;
}
