/*
 * Draws a frameless card with an arrow and keeps it centred below a button. An event filter on the
 * button and its window drives it: moves and resizes place it anew, while hiding, a press on the
 * button or loss of activation closes and thereby deletes it. One outline serves both for cutting
 * out the window's shape and for painting, so the two always agree.
 */
#include "zenpando/effects/animation/ui/ribbonbubble.h"

#include "host/shell/widgets/compositing.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"

#include <QApplication>
#include <QCursor>
#include <QEvent>
#include <QPainter>
#include <QPainterPath>

namespace
{
constexpr double ArrowHeight = 9;
constexpr double Corner = 6;
} // namespace

RibbonBubble::RibbonBubble(QWidget* button, QWidget* window, const QSize& size)
    : QWidget(window, Qt::Tool | Qt::FramelessWindowHint)
    , m_button(button)
{
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setFixedSize(scaled(size.width()), scaled(size.height()));
    // The size must be fixed before this, since outline() is computed from rect().
    cutOut(*this, outline());
    for (QWidget* watched : {button, window})
        if (watched)
            watched->installEventFilter(this);
}

void RibbonBubble::reposition()
{
    // The button may be gone already, which the QPointer shows as null. The bubble then stays
    // where it is.
    if (!m_button || !m_button->parentWidget())
        return;
    // Half the difference in width centres it: for a button 40 wide and a bubble 208 wide, it
    // starts 84 to the left of the button.
    const QPoint place =
        m_button->mapToGlobal(QPoint()) + QPoint((m_button->width() - width()) / 2, m_button->height());
    if (place != pos())
        move(place);
}

bool RibbonBubble::tookFocus() const
{
    return QApplication::activeWindow() == this;
}

QWidget* RibbonBubble::addCloseButton(const QPoint& at)
{
    auto* close = new KLiteCloseButton(this);
    close->setFixedSize(scaled(20), scaled(20));
    close->move(scaled(at.x()), scaled(at.y()));
    close->setProperty("qtspyName", "bubble_close");
    return close;
}

bool RibbonBubble::eventFilter(QObject* watched, QEvent* event)
{
    switch (event->type()) {
    case QEvent::Move:
    case QEvent::Resize:
        reposition();
        break;
    case QEvent::Hide:
        if (isVisible())
            close();
        break;
    case QEvent::MouseButtonPress: // what the button opens takes its place
        if (isVisible() && watched == m_button)
            close();
        break;
    case QEvent::WindowDeactivate:
        // Activation that went to the bubble itself, or a cursor over it, is no reason to close.
        // As a top-level window it has its geometry in screen coordinates, like the cursor.
        if (isVisible() && !tookFocus() && !geometry().contains(QCursor::pos()))
            close();
        break;
    default:
        break;
    }
    // Nothing is swallowed, so the button still gets the press that closed the bubble.
    return QWidget::eventFilter(watched, event);
}

QPainterPath RibbonBubble::outline() const
{
    const double arrow = KQUARXStyle::dpiScaled(ArrowHeight);
    const double corner = KQUARXStyle::dpiScaled(Corner);
    QPainterPath card;
    // At scale 1, a bubble of 208 by 186 has its card from y = 9 to 185 and its tip at (104, 1).
    // The tip's base lies at y = 10, one below the card's top, so that the two unite without a
    // seam.
    card.addRoundedRect(QRectF(rect()).adjusted(1, arrow, -1, -1), corner, corner);
    const double middle = width() / 2.0;
    QPainterPath tip;
    tip.addPolygon(QPolygonF({{middle - arrow, arrow + 1}, {middle, 1}, {middle + arrow, arrow + 1}}));
    tip.closeSubpath();
    return card.united(tip);
}

void RibbonBubble::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(commonColor("line"), 1));
    painter.setBrush(commonColor("ribbon"));
    painter.drawPath(outline());
}
