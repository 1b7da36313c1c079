/*
 * Hosts the page with the styles and decides when its popup closes. Leaving with the pointer
 * starts a single-shot timer, whose end closes the popup unless the pointer is back by then; a
 * commit by the service closes it without waiting. Both ways also tell the service to leave the
 * style, and hideEvent() does so again for whatever else hides the page, so leaveTemplate() has to
 * bear repeated calls.
 */
#include "zenpando/textbox/gallery/kxpandotextboxbeautifyshowallwidget.h"

#include "host/shell/kpopupwidget.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/textbox/gallery/kxpandotextboxbeautifyjsapi.h"
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"
#include "zenpando/web/popuparound.h"

namespace
{

constexpr int patience = 1000; // ms after the pointer has left

void leaveStyles()
{
    if (KxPandoTextboxBeautifyDataService* service = ZenPandoManager::instance()->getTextboxBeautifyDataService())
        service->leaveTemplate();
}

} // namespace

KxPandoTextboxBeautifyShowAllWidget::KxPandoTextboxBeautifyShowAllWidget(KxGalleryCommand* command, QWidget* parent,
                                                                         int pageSource)
    : KxVirtualDiagramWebGalleryView(command, parent, pageSource)
{
    m_close.setSingleShot(true);
    m_close.setInterval(patience);
    connect(&m_close, &QTimer::timeout, this, &KxPandoTextboxBeautifyShowAllWidget::onCloseTimeout);
    // Queued, so the popup isn't closed while the service is still in the middle of emitting.
    if (KxPandoTextboxBeautifyDataService* service = ZenPandoManager::instance()->getTextboxBeautifyDataService())
        connect(service, &KxPandoTextboxBeautifyDataService::applyCommited, this,
                &KxPandoTextboxBeautifyShowAllWidget::onApplyCommit, Qt::QueuedConnection);
}

KxWebViewJsApiBase* KxPandoTextboxBeautifyShowAllWidget::createJsApi(KxWebViewContainer* container)
{
    return new KxPandoTextboxBeautifyJsApi(container);
}

void KxPandoTextboxBeautifyShowAllWidget::closePopup()
{
    if (KPopupWidget* popup = popupAround(this))
        popup->close();
}

void KxPandoTextboxBeautifyShowAllWidget::enterEvent(QEvent* event)
{
    // The timer runs on: a pointer that is back after 600 ms is noticed at 1000 ms, when
    // onCloseTimeout() reads this flag.
    m_cursorInside = true;
    KxVirtualDiagramWebGalleryView::enterEvent(event);
}

void KxPandoTextboxBeautifyShowAllWidget::leaveEvent(QEvent* event)
{
    if (isVisible()) {
        // A leave event alone doesn't prove that the pointer is outside, so its position is
        // compared with the widget's own area.
        m_cursorInside = rect().contains(mapFromGlobal(QCursor::pos()));
        if (!m_cursorInside)
            m_close.start();
    }
    KxVirtualDiagramWebGalleryView::leaveEvent(event);
}

void KxPandoTextboxBeautifyShowAllWidget::onCloseTimeout()
{
    if (m_cursorInside)
        return;
    closePopup();
    leaveStyles();
}

void KxPandoTextboxBeautifyShowAllWidget::onApplyCommit()
{
    closePopup();
    leaveStyles();
}

void KxPandoTextboxBeautifyShowAllWidget::showEvent(QShowEvent* event)
{
    KxVirtualDiagramWebGalleryView::showEvent(event);
    callPageFunction(QStringLiteral("notifyDisplay"), {});
}

// However the popup was closed, nothing that was only shown stays.
void KxPandoTextboxBeautifyShowAllWidget::hideEvent(QHideEvent* event)
{
    // Otherwise a timer from this showing could run out in the next one and close it early.
    m_close.stop();
    leaveStyles();
    KxVirtualDiagramWebGalleryView::hideEvent(event);
    callPageFunction(QStringLiteral("notifyHide"), {});
}
