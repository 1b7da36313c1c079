// A ring that turns while the assistant works, in its colours.
#pragma once

#include <QLinearGradient>
#include <QWidget>

QLinearGradient assistantGradient(const QPointF& from, const QPointF& to);

class KxPandoCopilotToastLoadingRing : public QWidget
{
    Q_OBJECT
    Q_PROPERTY(double rotation READ rotation WRITE setRotation)

public:
    explicit KxPandoCopilotToastLoadingRing(QWidget* parent = nullptr);

    double rotation() const { return m_rotation; } // degrees
    void setRotation(double degrees);
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    double m_rotation = 0;
};
