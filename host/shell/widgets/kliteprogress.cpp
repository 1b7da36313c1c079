#include "host/shell/widgets/kliteprogress.h"

#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"

#include <QPainter>
#include <QPainterPath>

namespace
{

constexpr int StepTime = 16; // ms
constexpr double SteadyStep = 0.05;
constexpr double SlowPart = 0.1; // of what is left
constexpr double SmallestStep = 0.004;
constexpr double BarHeight = 6;

} // namespace

KLiteProgressWidget::KLiteProgressWidget(QWidget* parent)
    : QWidget(parent)
{
    m_timer.setInterval(StepTime);
    connect(&m_timer, &QTimer::timeout, this, &KLiteProgressWidget::step);
}

void KLiteProgressWidget::setValue(double value)
{
    m_value = qBound(0.0, value, 1.0);
    if (m_value < 1)
        m_ended = false;
    m_shown = qMin(m_shown, m_value); // back at once
    m_timer.start();
    update();
}

void KLiteProgressWidget::stopWaiting(bool jump)
{
    m_timer.stop();
    if (jump)
        m_shown = m_value;
    update();
}

void KLiteProgressWidget::step()
{
    const double left = m_value - m_shown;
    const double step = m_animation == Slow ? qMax(SmallestStep, left * SlowPart * m_speed) : SteadyStep;
    m_shown = qMin(m_value, m_shown + step);
    update();
    if (m_shown < m_value)
        return;
    m_timer.stop();
    if (m_value >= 1 && !std::exchange(m_ended, true))
        onDisplayEnded(); // may delete this
}

void KLiteProgressBar::applyThemeClass(const QString& name)
{
    m_themeClass = name;
    update();
}

void KLiteProgressBar::setPercentageVisible(bool visible)
{
    m_percentageVisible = visible;
    update();
}

QSize KLiteProgressBar::sizeHint() const
{
    const int height = int(KQUARXStyle::dpiScaled(BarHeight));
    return {int(KQUARXStyle::dpiScaled(200)), m_percentageVisible ? qMax(height, fontMetrics().height()) : height};
}

void KLiteProgressBar::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const auto colour = [this](const QString& entry) {
        return KDrawHelper::getColorFromTheme(
            m_themeClass, entry, KDrawHelper::getColorFromTheme(QStringLiteral("KLiteProgressBar"), entry));
    };
    QRectF bar = rect();
    if (m_percentageVisible) {
        const QString text = QStringLiteral("%1%").arg(int(displayPercentageValue() * 100));
        bar.setRight(bar.right() - fontMetrics().horizontalAdvance(QStringLiteral("100%")) - KQUARXStyle::dpiScaled(6));
        painter.setPen(palette().color(QPalette::WindowText));
        painter.drawText(rect(), Qt::AlignRight | Qt::AlignVCenter, text);
    }
    const double height = qMin(bar.height(), KQUARXStyle::dpiScaled(BarHeight));
    bar = QRectF(bar.left(), bar.center().y() - height / 2, bar.width(), height);
    const QPainterPath groove = KDrawHelper::getBoundPathF(bar, height / 2);
    painter.fillPath(groove, colour(KDrawHelper::Prop_Background));
    painter.setClipPath(groove);
    bar.setWidth(bar.width() * displayPercentageValue());
    painter.fillPath(KDrawHelper::getBoundPathF(bar, height / 2), colour(QStringLiteral("bar")));
}
