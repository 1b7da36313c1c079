/*
 * Paints a wand and three sparks whose size depends on the current value of a looping animation.
 * Every change of that value asks for a repaint, and paintEvent() works out the whole picture from
 * it, so there is no other state to keep in step. start() loops without end, and stopAtLoopEnd()
 * lets the round under way run out.
 */
#include "zenpando/beautify/progress/wandlabel.h"

#include "host/shell/widgets/skinned.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QPainter>
#include <QPainterPath>
#include <QtMath>

namespace
{

constexpr int LoopTime = 1200; // ms
constexpr int Endless = -1;
constexpr double DrawingSide = 24;

struct Spark {
    QPointF centre;
    double radius;
    double delay; // part of a loop
};
constexpr Spark Sparks[] = {{{16, 8}, 6, 0}, {{7, 6}, 3.5, 0.33}, {{19, 18}, 3.5, 0.66}};

QPainterPath star(QPointF centre, double radius)
{
    // Runs from tip to tip with the centre as control point, which bends the four sides inwards.
    QPainterPath path(centre + QPointF(0, -radius));
    for (const QPointF tip : {QPointF(radius, 0), QPointF(0, radius), QPointF(-radius, 0), QPointF(0, -radius)})
        path.quadTo(centre, centre + tip);
    return path;
}

} // namespace

WandLabel::WandLabel(QWidget* parent)
    : KLiteLabel(parent)
{
    m_loop.setStartValue(0.0);
    m_loop.setEndValue(1.0);
    m_loop.setDuration(LoopTime);
    connect(&m_loop, &QVariantAnimation::valueChanged, this, qOverload<>(&QWidget::update));
}

void WandLabel::start()
{
    m_loop.setLoopCount(Endless);
    m_loop.start();
}

void WandLabel::stopAtLoopEnd()
{
    // Loops are counted from 0: during the third round currentLoop() is 2, so a count of 3 ends
    // the animation with that round.
    m_loop.setLoopCount(m_loop.currentLoop() + 1);
}

void WandLabel::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    // All coordinates below are in a square of 24 units, whatever the label's real size.
    painter.scale(width() / DrawingSide, height() / DrawingSide);
    painter.setPen(QPen(commonColor("text"), 2, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(QPointF(4, 20), QPointF(12, 12));

    const QColor brand = KPomraUtils::commonThemePaletteColor(QStringLiteral("kd-color-line-brand"));
    for (const Spark& spark : Sparks) {
        // Swings between 0.6 and 1, with the peak where the loop value equals the delay. The
        // cosine repeats after 1, so nothing jumps when the loop starts over.
        const double swell = 0.8 + 0.2 * qCos(2 * M_PI * (m_loop.currentValue().toDouble() - spark.delay));
        painter.fillPath(star(spark.centre, spark.radius * swell), brand);
    }
}
