/*
 * Closes the visible page popup whenever another is constructed, and times the last hide so that a
 * button can tell the press that closed its popup from a fresh one.
 */
#include "host/shell/kpopupcefwidget.h"

#include <QElapsedTimer>

namespace
{

constexpr int SamePress = 150; // ms

QPointer<KPopupCefWidget> active;
QElapsedTimer sinceClosed;

} // namespace

KPopupCefWidget::KPopupCefWidget(QWidget* owner)
    : KPopupWidget(owner)
{
    closeActivePopupWidget();
    active = this;
    connect(this, &KPopupWidget::aboutToHide, this, [] { sinceClosed.start(); });
}

bool KPopupCefWidget::hasPopupWidget()
{
    return active && active->isVisible();
}

void KPopupCefWidget::closeActivePopupWidget()
{
    if (hasPopupWidget())
        active->close();
}

bool KPopupCefWidget::hasJustClosed()
{
    // The timer is invalid until a first popup has closed.
    return sinceClosed.isValid() && !sinceClosed.hasExpired(SamePress);
}
