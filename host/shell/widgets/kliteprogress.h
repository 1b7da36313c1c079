// Progress whose shown value follows the real one in small steps. When it has shown the end it says so, once: that is
// what dialogs close on.
#pragma once

#include <QTimer>
#include <QWidget>

class KLiteProgressWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KLiteProgressWidget(QWidget* parent = nullptr);

    double value() const { return m_value; } // 0 to 1
    void setValue(double value);
    double displayPercentageValue() const { return m_shown; } // 0 to 1

    enum Animation { Steady = 0, Slow = 2 };
    void setProgressingAnimation(int animation) { m_animation = animation; }
    void setSlowFollowSpeed(double speed) { m_speed = speed; } // 1 = usual
    virtual void stopWaiting(bool jump);                       // follows no longer; jump: shows the value at once

signals:
    void displayEnded();

protected:
    virtual void onDisplayEnded() { emit displayEnded(); }

private:
    void step();

    QTimer m_timer;
    double m_value = 0;
    double m_shown = 0;
    double m_speed = 1;
    int m_animation = Steady;
    bool m_ended = false;
};

class KLiteProgressBar : public KLiteProgressWidget
{
    Q_OBJECT

public:
    using KLiteProgressWidget::KLiteProgressWidget;

    void applyThemeClass(const QString& name);
    void setPercentageVisible(bool visible);
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QString m_themeClass = QStringLiteral("KLiteProgressBar");
    bool m_percentageVisible = false;
};
