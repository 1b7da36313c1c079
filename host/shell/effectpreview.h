// Plays the effects of the slide in a view, without clicks. Any input, an edit or another slide ends it.
#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QTimer>

#include <memory>

class KxView;
class QPainter;
class QRect;

namespace animation
{
class SlidePlayer;
}

class EffectPreview : public QObject
{
    Q_OBJECT

public:
    explicit EffectPreview(KxView& view);
    ~EffectPreview() override;

    void start(); // in the next turn of the event loop; nothing happens on slides without effects
    bool isPlaying() const { return bool(m_player); }
    bool paint(QPainter& painter, const QRect& place); // false when there is nothing to play

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void play();
    void end();
    bool isCurrent() const; // the view still shows what is played

    KxView& m_view;
    std::unique_ptr<animation::SlidePlayer> m_player;
    QElapsedTimer m_clock;
    QTimer m_frames;
    QTimer m_start;
};
