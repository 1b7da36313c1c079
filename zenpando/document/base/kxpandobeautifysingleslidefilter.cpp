#include "zenpando/document/base/kxpandobeautifysingleslidefilter.h"

#include "host/document/slidebase.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/kxpandobeautifyslidetransactionfilter.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/web/utils/host_access.h"

using Filter = KxPandoBeautifySingleSlideFilter;

KxPandoBeautifySingleSlideFilter::KxPandoBeautifySingleSlideFilter(QObject* parent)
    : QObject(parent)
{
    using Notices = KxSceneBeautifyNotifyFilter;
    if (Notices* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter()) {
        connect(notices, &Notices::itemActivation, this, &Filter::onDocumentChanged);
        connect(notices, &Notices::itemRemove, this, &Filter::onDocumentChanged);
        connect(notices, &Notices::itemRemove, this, &Filter::documentDestroy);
        connect(notices, qOverload<KxMainWindow*>(&Notices::selectionShapeChanged), this,
                &Filter::selectionShapeChanged);
    }
    auto* steps = new KxPandoBeautifySlideTransactionFilter(this);
    connect(steps, &KxPandoBeautifySlideTransactionFilter::transUndo, this, &Filter::onUndone);
    attach();
}

void KxPandoBeautifySingleSlideFilter::attach()
{
    _Presentation* presentation = getActivePresentation();
    m_events.reset();
    if (presentation && !presentation->isClosed())
        m_events.reset(new PresentationEvents(*presentation, *this));
}

void KxPandoBeautifySingleSlideFilter::onDocumentChanged()
{
    attach();
    emit selectionDocumentChanged(qobject_cast<KxMainWindow*>(currentMainWindow()));
}

void KxPandoBeautifySingleSlideFilter::onUndone()
{
    m_changedSlides.clear();
    if (m_events)
        m_events->tellNow();
    const long shown = BEAUTIFYDOCUMENT::getActiveViewSlideId();
    if (!m_changedSlides.contains(shown))
        emit slideChange(shown);
}

void KxPandoBeautifySingleSlideFilter::pageChanged(SlideBase& page)
{
    switch (page.kind()) {
    case PageKind::Slide:
        m_changedSlides.append(page.id());
        emit slideChange(page.id());
        break;
    case PageKind::Master:
        emit slideMasterChange(page.id());
        break;
    default:
        emit slideLayoutChange(page.id());
    }
}
