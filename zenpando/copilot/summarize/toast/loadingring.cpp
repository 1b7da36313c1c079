/*
 * Draws a ring that a looping animation turns: the animation writes the rotation property, the
 * setter asks for a repaint, and paintEvent draws at the new angle. The gradient also colours the
 * border of the card.
 */
#include "zenpando/copilot/summarize/toast/loadingring.h"

#include "host/shell/widgets/skinned.h"

#include <QPainter>
#include <QPropertyAnimation>

namespace
{

constexpr double Diameter = 16;
constexpr double PenWidth = 2;
constexpr int TurnMs = 1000;

} // namespace

QLinearGradient assistantGradient(const QPointF& from, const QPointF& to)
{
    QLinearGradient gradient(from, to);
    gradient.setColorAt(0, {255, 197, 144});
    gradient.setColorAt(0.25, {253, 130, 214});
    gradient.setColorAt(0.75, {184, 156, 248});
    gradient.setColorAt(1, {102, 192, 255});
    return gradient;
}

KxPandoCopilotToastLoadingRing::KxPandoCopilotToastLoadingRing(QWidget* parent)
    : QWidget(parent)
{
    // The string must match the Q_PROPERTY name. 0 and 360 degrees look alike, so the endless loop
    // shows no jump.
    auto* turning = new QPropertyAnimation(this, "rotation", this);
    turning->setDuration(TurnMs);
    turning->setStartValue(0.0);
    turning->setEndValue(360.0);
    turning->setLoopCount(-1);
    turning->start();
}

void KxPandoCopilotToastLoadingRing::setRotation(double degrees)
{
    m_rotation = degrees;
    update();
}

QSize KxPandoCopilotToastLoadingRing::sizeHint() const
{
    // Diameter and pen together need 16 + 2 = 18, which leaves 1 free on each side.
    return {scaled(20), scaled(20)};
}

void KxPandoCopilotToastLoadingRing::paintEvent(QPaintEvent*)
{
    const double radius = KQUARXStyle::dpiScaled(Diameter) / 2;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    // With the origin in the centre the ring turns on the spot, and its colours turn with it.
    painter.translate(QRectF(rect()).center());
    painter.rotate(m_rotation);
    painter.setPen(QPen(assistantGradient({-radius, -radius}, {radius, radius}), KQUARXStyle::dpiScaled(PenWidth)));
    painter.drawEllipse(QPointF(), radius, radius);
}
