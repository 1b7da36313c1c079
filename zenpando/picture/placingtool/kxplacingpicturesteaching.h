// Shows how a collage is adjusted: a pointer drags one picture onto another, and then a border, over and over. It
// drives the tool with its own mouse events, so the pictures really move, inside the tool's step.
#pragma once

#include <QObject>
#include <QPoint>
#include <QTimer>

class KxPlacingPicturesScreenShotTool;

class KxPlacingPicturesTeaching : public QObject
{
    Q_OBJECT

public:
    enum Step { None, SwapDemo, BorderDemo };

    explicit KxPlacingPicturesTeaching(KxPlacingPicturesScreenShotTool& tool);

    // False when there are too few pictures, or no border.
    bool startSwapDemo();
    bool startBorderDemo();
    void pause();

    Step step() const { return m_step; }
    bool isRunning() const { return m_timer.isActive(); }
    QPoint point() const { return m_point; } // of the pointer that it shows

private slots:
    void onTimeOut();

private:
    enum Phase { Pause, Approach, Drag };

    bool planSwapDemo();
    bool planBorderDemo();
    void startAnimation(Step step);
    void send(QEvent::Type type);

    KxPlacingPicturesScreenShotTool& m_tool;
    QTimer m_timer;
    QPoint m_rest;
    QPoint m_start;
    QPoint m_end;
    QPoint m_point;
    int m_tick = 0;
    Phase m_phase = Pause;
    Step m_step = None;
};
