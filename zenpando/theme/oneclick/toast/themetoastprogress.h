// What the bar shows while the theme is being changed. Once the theme is fetched, the number creeps on by itself.
#pragma once

#include "zenpando/theme/oneclick/toast/themetoastview.h"

#include <QPropertyAnimation>

namespace slide_theme
{

class ThemeToastProgress : public ThemeToastView
{
    Q_OBJECT
    Q_PROPERTY(int displayPercentage READ displayPercentage WRITE setDisplayPercentage)

public:
    explicit ThemeToastProgress(QWidget* parent);

    void reset();
    void addPercent(int delta);
    int percent() const { return m_target; } // what was added, not what is shown
    int displayPercentage() const { return m_displayed; }
    void setDisplayPercentage(int percent);
    void setText(const QString& text);

signals:
    void stop();

private:
    KLiteLabel* m_textLabel;
    KLiteLabel* m_percentLabel;
    int m_target = 0;
    int m_displayed = 0;
    QPropertyAnimation m_percentAnimation;
};

} // namespace slide_theme
