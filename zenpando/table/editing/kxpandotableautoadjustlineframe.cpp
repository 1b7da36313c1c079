/*
 * Draws a tinted, dashed frame over a place in the view and keeps the dashes moving with a timer.
 * It takes no mouse input itself but filters the view's events, and closes at the first press
 * there without holding it back.
 */
#include "zenpando/table/editing/kxpandotableautoadjustlineframe.h"

#include "host/shell/widgets/kquarxstyle.h"

#include <QPainter>

namespace
{

constexpr int stepTime = 75; // milliseconds
constexpr int dash = 4;
const QColor lineColor(244, 109, 67);

int margin()
{
    return int(KQUARXStyle::dpiScaled(5));
}

} // namespace

KxPandoTableAutoAdjustLineFrame::KxPandoTableAutoAdjustLineFrame(QWidget* view, int mode)
    : QWidget(view)
    , m_mode(mode)
{
    setAttribute(Qt::WA_DeleteOnClose);
    setAttribute(Qt::WA_TransparentForMouseEvents);
    startTimer(stepTime);
    view->installEventFilter(this);
}

void KxPandoTableAutoAdjustLineFrame::showAround(const QRect& place)
{
    // Grows the widget by the margin. paintEvent() takes the same margin off again for the tint,
    // so the tint covers just the given place.
    setGeometry(place.adjusted(-margin(), -margin(), margin(), margin()));
    show();
    raise();
}

bool KxPandoTableAutoAdjustLineFrame::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::MouseButtonPress)
        close();
    return QWidget::eventFilter(watched, event);
}

void KxPandoTableAutoAdjustLineFrame::timerEvent(QTimerEvent*)
{
    // One dash and one gap make 8, so the step runs from 0 to 7 and the pattern returns without a
    // jump.
    m_step = (m_step + 1) % (2 * dash);
    update();
}

void KxPandoTableAutoAdjustLineFrame::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const double width = std::max(1.0, KQUARXStyle::dpiScaled(1));
    const QRectF frame = QRectF(rect()).adjusted(width, width, -width, -width);
    // The white line below shows through the gaps.
    painter.setPen(QPen(Qt::white, width));
    painter.drawRect(frame);
    QPen dashes(lineColor, width);
    dashes.setDashPattern({dash, dash});
    dashes.setDashOffset(-m_step);
    painter.setPen(dashes);
    painter.drawRect(frame);
    QColor ground = lineColor;
    ground.setAlpha(51);
    painter.fillRect(rect().adjusted(margin(), margin(), -margin(), -margin()), ground);
}
