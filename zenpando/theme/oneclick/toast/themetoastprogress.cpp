/*
 * Shows a text, a percentage and a stop button. It keeps two numbers apart: the sum of what was
 * added, and the one on display. Below 40 and from 95 on the display follows the sum at once; in
 * between an animation moves it towards 95, whatever the sum is.
 */
#include "zenpando/theme/oneclick/toast/themetoastprogress.h"

#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"

#include <QHBoxLayout>

namespace slide_theme
{

namespace
{
constexpr int CreepFrom = 40;
constexpr int CreepTo = 95;
constexpr int CreepTime = 8000; // ms
constexpr int Spacing = 5;
constexpr int PercentWidth = 50;
} // namespace

ThemeToastProgress::ThemeToastProgress(QWidget* parent)
    : ThemeToastView(parent)
    , m_textLabel(makeLabel("Text"))
    , m_percentLabel(makeLabel("Text"))
{
    setProperty("qtspyName", "Replace_the_Topic_Prompt_Bar");
    m_percentLabel->setMinimumWidth(scaled(PercentWidth));
    KLiteButton* stopButton = makeButton("Stop", tr("stop Esc"), QIcon(":/icons/stop.svg"));
    connect(stopButton, &QAbstractButton::clicked, this, &ThemeToastProgress::stop);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(scaled(Spacing), 0, 0, 0);
    row->setSpacing(scaled(Spacing));
    row->addWidget(m_textLabel);
    row->addWidget(m_percentLabel, 1);
    row->addWidget(stopButton);

    m_percentAnimation.setTargetObject(this);
    // Must match the Q_PROPERTY, through whose setter each step reaches the label.
    m_percentAnimation.setPropertyName("displayPercentage");
    m_percentAnimation.setDuration(CreepTime);
    m_percentAnimation.setEasingCurve(QEasingCurve::OutCubic);
    m_percentAnimation.setEndValue(CreepTo);
    reset();
}

void ThemeToastProgress::reset()
{
    // Stopped first, or its next step would overwrite the zero.
    m_percentAnimation.stop();
    m_target = 0;
    setDisplayPercentage(0);
    setText(tr("Changing theme ..."));
}

void ThemeToastProgress::addPercent(int delta)
{
    m_target = std::min(m_target + delta, 100);
    // From 35, adding 10 gives 45 and starts the creep; adding 51 more gives 96, which ends it and
    // is shown at once.
    if (m_target < CreepFrom || m_target >= CreepTo) {
        m_percentAnimation.stop();
        setDisplayPercentage(m_target);
        return;
    }
    // A running creep is left alone, since a restart would begin its easing anew.
    if (m_percentAnimation.state() == QAbstractAnimation::Running || m_displayed >= CreepTo)
        return;
    // Starts at the number on display, so that it does not jump.
    m_percentAnimation.setStartValue(m_displayed);
    m_percentAnimation.start();
}

void ThemeToastProgress::setDisplayPercentage(int percent)
{
    m_displayed = percent;
    m_percentLabel->setText(QString::number(percent) + '%');
}

void ThemeToastProgress::setText(const QString& text)
{
    m_textLabel->setText(text);
}

} // namespace slide_theme
