/*
 * Paints a placeholder for a dialog whose page isn't ready. The outer widget puts a title row
 * above the spinner, and its button closes the dialog. The spinner's timer moves m_angle on and
 * asks for a repaint, and paintEvent draws the ring at that angle.
 */
#include "zenpando/theme/colorsfonts/colors/kxlitewaitingwidget.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"

#include <QBoxLayout>
#include <QPainter>

KxLiteWaitingWidget::KxLiteWaitingWidget(QWidget* dialog, const QString& title)
    : QWidget(dialog)
{
    auto* label = new KLiteLabel(title, this);
    // Keeps the label from reading a title with markup characters as rich text.
    label->setTextFormat(Qt::PlainText);
    auto* close = new KLiteCloseButton(this);
    close->setFixedSize(scaled(16), scaled(16));
    connect(close, &QAbstractButton::clicked, dialog, &QWidget::close);

    auto* top = new QHBoxLayout;
    top->setContentsMargins(scaled(24), scaled(8), scaled(28), scaled(8));
    top->addWidget(label);
    top->addStretch();
    top->addWidget(close);
    auto* middle = new QHBoxLayout;
    middle->setContentsMargins(scaled(12), 0, scaled(12), scaled(12));
    middle->addWidget(new KxSpinWaitingWidget(this));
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(0, 0, 0, 0);
    all->setSpacing(0);
    all->addLayout(top);
    all->addLayout(middle, 1);
}

void KxLiteWaitingWidget::paintEvent(QPaintEvent*)
{
    QPainter(this).fillRect(rect(), KDrawHelper::getColorFromTheme("CommonThemePalette", "kd-color-background-base"));
}

KxSpinWaitingWidget::KxSpinWaitingWidget(QWidget* parent)
    : QWidget(parent)
{
    // 15 degrees every 100 ms make 24 steps, a full turn in 2.4 seconds.
    constexpr int pause = 100, step = 15;
    m_timer.setInterval(pause);
    connect(&m_timer, &QTimer::timeout, this, [this] {
        m_angle = (m_angle + step) % 360;
        update();
    });
}

void KxSpinWaitingWidget::showEvent(QShowEvent*)
{
    m_timer.start();
}

void KxSpinWaitingWidget::hideEvent(QHideEvent*)
{
    // A hidden ring needs no repaints; showEvent starts it again from the angle where it stopped.
    m_timer.stop();
}

void KxSpinWaitingWidget::paintEvent(QPaintEvent*)
{
    const bool isDark = KDrawHelper::isDarkSkin();
    const QColor card(isDark ? "#262626" : "#ffffff");
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillPath(KDrawHelper::getBoundPath(rect(), 8), card);

    const int radius = scaled(11), width = scaled(3);
    const QPoint center(this->width() / 2, height() / 2 - scaled(16));
    // Centred on the origin because the painter is moved to the ring's centre below; rotating the
    // painter then turns the fading tail with it.
    QConicalGradient colors(0, 0, 0);
    colors.setColorAt(0, isDark ? "#2572e6" : "#1f69e0");
    colors.setColorAt(1, card);
    painter.save();
    painter.translate(center);
    painter.rotate(m_angle);
    painter.setPen(QPen(QBrush(colors), width));
    // The pen straddles its path, so the radius is cut by half the width: at scale 1, 11 - 1 = 10.
    painter.drawEllipse(QPoint(), radius - width / 2, radius - width / 2);
    painter.restore();

    painter.setPen(commonColor("muted"));
    painter.drawText(rect().adjusted(0, center.y() + radius + scaled(6), 0, 0), Qt::AlignHCenter | Qt::AlignTop,
                     tr("loading..."));
}
