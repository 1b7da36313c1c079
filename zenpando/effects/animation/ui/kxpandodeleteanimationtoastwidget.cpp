#include "zenpando/effects/animation/ui/kxpandodeleteanimationtoastwidget.h"

#include "host/shell/kxview.h"
#include "host/shell/skinned.h"

#include <QEvent>
#include <QPainter>
#include <QTimer>

namespace
{
constexpr int ShownFor = 3000; // ms
constexpr double Corner = 5;
constexpr double Space = 24; // around the text
} // namespace

KxPandoDeleteAnimationToastWidget::KxPandoDeleteAnimationToastWidget(const QString& text, QWidget* window)
    : KxPandoSlideTipWidgetBase(window)
    , m_text(text)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_TranslucentBackground);
    setWindowFlags(Qt::ToolTip | Qt::FramelessWindowHint);
    const int needed = fontMetrics().horizontalAdvance(text) + scaled(Space);
    setGeometry(0, 0, qMax(scaled(150), needed), scaled(60));
    moveOverSlide();
    QTimer::singleShot(ShownFor, this, &QWidget::close);
}

void KxPandoDeleteAnimationToastWidget::moveOverSlide()
{
    if (!slideView())
        return;
    QRect slide;
    slideRectInView(slideView()->coreView(), 0, &slide);
    const QPoint corner(int(slide.center().x() - width() * 0.5), int(slide.center().y() - height() * 0.5));
    move(slideView()->mapToGlobal(corner));
}

bool KxPandoDeleteAnimationToastWidget::eventFilter(QObject* watched, QEvent* event)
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

void KxPandoDeleteAnimationToastWidget::paintEvent(QPaintEvent*)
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
