/*
 * Paints a placeholder of grey blocks whose opacity swings on a timer, and a variant that can be
 * closed by a button or Esc. The timer moves a phase on and asks for a repaint; the painting takes
 * the opacity from that phase alone. It runs just between the show and the hide event, so a hidden
 * widget causes no repaints. Closing is only signalled: the widget neither hides nor deletes
 * itself.
 */
#include "host/shell/widgets/waitingwidgets.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"

#include <QPainter>
#include <QPainterPath>
#include <QShortcut>

#include <cmath>

namespace
{

constexpr int StepTime = 40; // ms
// One wave takes 40 steps of 40 ms, which is 1.6 seconds.
constexpr int StepsOfWave = 40;
constexpr double Space = 16;

} // namespace

KSkeletonWaitingWidget::KSkeletonWaitingWidget(QWidget* parent, const QString& key)
    : QWidget(parent)
    , m_key(key)
{
    m_timer.setInterval(StepTime);
    connect(&m_timer, &QTimer::timeout, this, [this] {
        // The phase wraps from 39 to 0, so the sine goes on without a jump.
        m_phase = (m_phase + 1) % StepsOfWave;
        update();
    });
}

void KSkeletonWaitingWidget::showEvent(QShowEvent*)
{
    m_timer.start();
}

void KSkeletonWaitingWidget::hideEvent(QHideEvent*)
{
    m_timer.stop();
}

// A line for the heading, then two columns of pictures, breathing slowly.
void KSkeletonWaitingWidget::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QString common = QStringLiteral("common");
    painter.fillRect(rect(), KDrawHelper::getColorFromTheme(common, QStringLiteral("window")));
    QColor block = KDrawHelper::getColorFromTheme(common, QStringLiteral("pressed"));
    // The opacity swings between 0.30 and 1.00: phase 0 gives 0.65, phase 10 gives 1.00 and phase
    // 30 gives 0.30. The two numbers may add up to 1 at most, the upper limit of an alpha value.
    block.setAlphaF(0.65 + 0.35 * std::sin(m_phase * 2 * M_PI / StepsOfWave));

    const double space = KQUARXStyle::dpiScaled(Space);
    const double radius = KQUARXStyle::dpiScaled(4);
    painter.fillPath(KDrawHelper::getBoundPathF({space, space, width() * 0.4, space}, radius), block);
    // Three gaps come off the width: with gaps of 16, a width of 448 leaves two columns of 200,
    // each block 112.5 high.
    const double side = (width() - 3 * space) / 2;
    const double height = side * 9 / 16;
    // A row is drawn only if it fits whole. The test of side keeps a widget narrower than its gaps
    // from getting blocks of negative size.
    for (double top = 3 * space; side > 0 && top + height < this->height(); top += height + space)
        for (const double left : {space, 2 * space + side})
            painter.fillPath(KDrawHelper::getBoundPathF({left, top, side, height}, radius), block);
}

KPluginLoadWidget::KPluginLoadWidget(QWidget* parent, const QString& name, bool closeButton)
    : KSkeletonWaitingWidget(parent, name)
{
    // Without the button there is no Esc shortcut either, and m_close stays null.
    if (!closeButton)
        return;
    m_close = new KLiteCloseButton(this);
    connect(m_close, &QAbstractButton::clicked, this, &KPluginLoadWidget::closeBtnClicked);
    // The page that will know this key isn't there yet.
    connect(new QShortcut(Qt::Key_Escape, this), &QShortcut::activated, this, &KPluginLoadWidget::closeBtnClicked);
}

KPluginLoadWidget* KPluginLoadWidget::createPluginLoadWidget(QWidget* parent, const QString& name, double progress,
                                                             bool closeButton)
{
    auto* widget = new KPluginLoadWidget(parent, name, closeButton);
    widget->setProgress(progress);
    return widget;
}

void KPluginLoadWidget::resizeEvent(QResizeEvent* event)
{
    KSkeletonWaitingWidget::resizeEvent(event);
    // No layout holds the button, so each resize moves it back to the top right corner, half a gap
    // from both edges.
    if (m_close)
        m_close->move(width() - m_close->width() - int(KQUARXStyle::dpiScaled(Space / 2)),
                      int(KQUARXStyle::dpiScaled(Space / 2)));
}
