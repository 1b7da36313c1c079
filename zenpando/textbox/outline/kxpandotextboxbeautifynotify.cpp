/*
 * Gathers notices from the documents and their views and acts on them in one deferred event. Text,
 * selection and outline changes set flags; event() uses them up and then places the outline
 * button, hides it or checks whether it has moved. The end of typing is the exception and hides
 * the button at once. The object registers itself as a filter with the documents and with each
 * view, and its destructor takes it out of all that still exist.
 */
#include "zenpando/textbox/outline/kxpandotextboxbeautifynotify.h"

#include "host/base/events.h"
#include "host/document/application.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/textbox/outline/outlinepicker.h"
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"
#include "zenpando/web/utils/host_access.h"

KxPandoTextboxBeautifyNotify* ZenPandoManager::getTextboxBeautifyNotify()
{
    // While the application quits, an existing object is still handed out but no new one is made,
    // so callers have to expect null.
    if (isQuitting())
        return existingService<KxPandoTextboxBeautifyNotify>();
    return service<KxPandoTextboxBeautifyNotify>([] { return new KxPandoTextboxBeautifyNotify; });
}

void ZenPandoInterface::setTextChanged(bool changed)
{
    // News about typing doesn't create the object; without one it is dropped.
    if (auto* notify = ZenPandoManager::instance()->existingService<KxPandoTextboxBeautifyNotify>())
        notify->setTextChanged(changed);
}

KxPandoTextboxBeautifyNotify::KxPandoTextboxBeautifyNotify(QObject* parent)
    : QObject(parent)
{
    const IKApplication* core = getCoreAppContext();
    if (!core || !kxApp)
        return;
    m_documents = &core->documents().notices();
    m_documents.get()->addNotifyFilter(this);
    kxApp->deferredEvents()->add(this, 0);
    attachToOpenDocuments();
}

KxPandoTextboxBeautifyNotify::~KxPandoTextboxBeautifyNotify()
{
    // Added to the views so that one loop releases every source; it is null if the constructor
    // returned early.
    m_views.push_back(m_documents);
    for (const NotifySourcePointer& source : m_views)
        if (source)
            source.get()->removeNotifyFilter(this);
    if (kxApp && kxApp->deferredEvents())
        kxApp->deferredEvents()->remove(this);
}

void KxPandoTextboxBeautifyNotify::attachToOpenDocuments()
{
    // Views that are gone leave null pointers behind, which are dropped before new ones are added.
    m_views.erase(std::remove_if(m_views.begin(), m_views.end(), [](const auto& view) { return !view; }),
                  m_views.end());
    // This runs again whenever something is opened or activated and meets views that it knows; a
    // source is remembered only if it accepted the filter.
    for (const KMainWindow* window : kxApp->getMainWindows())
        for (const KxView* view : window->findChildren<KxView*>())
            if (KNotifySource& source = view->coreView()->notices(); source.addNotifyFilter(this))
                m_views.emplace_back(&source);
}

int KxPandoTextboxBeautifyNotify::notify(const ovoNotify& notice)
{
    if (notice.id == NotifyOpened || notice.id == NotifyActivated) {
        attachToOpenDocuments();
    } else if (notice.id == NotifyTextSelection && notice.key.isEmpty()) { // with a key it is about a diagram
        m_selectionChanged = true;
        emit selectionChange();
    }
    return 1;
}

void KxPandoTextboxBeautifyNotify::setTextChanged(bool changed)
{
    m_textChanged = changed;
    if (OutlinePicker* picker = OutlinePicker::instance(); picker && !changed && picker->isOutlineButtonShown())
        picker->hideOutlineButton();
}

void KxPandoTextboxBeautifyNotify::setOutlineApplied(bool applied)
{
    m_outlineApplied = applied;
    // The flag alone brings no event, so the queue is woken to have the button placed soon.
    kxApp->deferredEvents()->wake();
}

bool KxPandoTextboxBeautifyNotify::event(QEvent* event)
{
    OutlinePicker* picker = event->type() == DeferredEventType ? OutlinePicker::instance() : nullptr;
    KxPandoTextboxBeautifyDataService* service =
        picker ? ZenPandoManager::instance()->getTextboxBeautifyDataService() : nullptr;
    // Without the picker or the service the flags stay set and wait for a later deferred event.
    if (!service)
        return QObject::event(event);
    service->checkStyledShape();
    const bool selectionChanged = std::exchange(m_selectionChanged, false);
    // Placing goes before hiding: if typing a letter has marked both the text and the selection,
    // the button moves along and isn't hidden.
    const bool belongsThere = m_textChanged || m_outlineApplied;
    // Cleared before the calls below, so that a flag set during them counts for the next event.
    m_textChanged = m_outlineApplied = false;
    if (belongsThere) // in one go, so that it doesn't flicker while the user types
        picker->placeOutlineButton();
    else if (selectionChanged && picker->isOutlineButtonShown())
        picker->hideOutlineButton();
    else
        picker->hideOutlineButtonIfMoved();
    return true;
}
