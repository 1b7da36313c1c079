// A dashed frame with running dashes over the place that a table was dragged to. Clicks go through it, and end it.
#pragma once

#include <QWidget>

class KxPandoTableAutoAdjustLineFrame : public QWidget
{
    Q_OBJECT

public:
    KxPandoTableAutoAdjustLineFrame(QWidget* view, int mode);

    int frameMode() const { return m_mode; }
    void setFrameMode(int mode) { m_mode = mode; }
    void showAround(const QRect& place); // pixels of the view

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void timerEvent(QTimerEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    int m_mode;
    int m_step = 0; // of the dashes
};
