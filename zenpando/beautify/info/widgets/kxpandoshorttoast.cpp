#include "zenpando/beautify/info/widgets/kxpandoshorttoast.h"

#include "host/shell/kxview.h"
#include "host/shell/widgets/skinned.h"

#include <QEvent>
#include <QPainter>
#include <QTimer>

namespace
{

constexpr double Corner = 5;
constexpr double Space = 24; // around the text

} // namespace

KxPandoShortToast::KxPandoShortToast(const QString& text, int shownMs, QWidget* window)
    : KxPandoSlideTipWidgetBase(window)
    , m_text(text)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setWindowFlags(Qt::ToolTip | Qt::FramelessWindowHint);
    const int needed = fontMetrics().horizontalAdvance(text) + scaled(Space);
    setGeometry(0, 0, qMax(scaled(150), needed), scaled(60));
    QTimer::singleShot(shownMs, this, &QWidget::close);
}

void KxPandoShortToast::moveOver(const QPointF& middle)
{
    if (slideView())
        move(slideView()->mapToGlobal((middle - QPointF(width(), height()) / 2).toPoint()));
}

void KxPandoShortToast::moveOverSlide()
{
    QRect slide;
    if (slideView())
        slideRectInView(slideView()->coreView(), 0, &slide);
    moveOver(QRectF(slide).center());
}

bool KxPandoShortToast::eventFilter(QObject* watched, QEvent* event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::Wheel:
    case QEvent::WindowDeactivate:
        close();
        break;
    case QEvent::WindowActivate:
    case QEvent::Resize:
        if (watched == slideView())
            close();
        break;
    default:
        break;
    }
    return KxPandoSlideTipWidgetBase::eventFilter(watched, event);
}

void KxPandoShortToast::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::black);
    const double corner = KQUARXStyle::dpiScaled(Corner);
    painter.drawRoundedRect(rect().adjusted(0, 0, -scaled(1), -scaled(1)), corner, corner);
    painter.setPen(Qt::white);
    painter.drawText(rect(), Qt::AlignCenter, m_text);
}
