// Plays the effects of one slide and gives its picture for any click and time. The slide must live as long as it plays;
// after an edit a new player goes on from the same click. Times are milliseconds of one clock that starts with the
// slide.
#pragma once

#include "host/animation/effectscript.h"
#include "host/animation/looks.h"

#include <QImage>
#include <QPointF>
#include <QSize>

#include <memory>

class QPainter;

namespace animation
{

class SlideLayers;

class SlidePlayer
{
public:
    enum Mode {
        WithClicks,
        AtOnce // everything without clicks, long effects in 5 s
    };
    explicit SlidePlayer(_Slide& slide, Mode mode = WithClicks);
    ~SlidePlayer();

    _Slide& slide() const { return m_slide; }
    bool isEmpty() const { return m_script.isEmpty(); }
    bool isStale() const; // the slide was edited
    int clickCount() const;
    int clicks() const { return m_clicks; } // so many are played
    bool isMoving(double now) const;
    double end() const;

    // Ends what runs, else starts what the next click brings. False when there is nothing more.
    bool next(double now);
    bool back();           // the state after one click less; false at the beginning
    void goTo(int clicks); // and all of it has ended
    // The point is in parts of the slide. False where no shape waits for a click.
    bool clickOn(const QPointF& point, double now);

    // Into a rectangle of the painter's device, whose pixels the size counts.
    void paint(QPainter& painter, const QPoint& at, const QSize& pixels, double now);
    QImage picture(const QSize& pixels, double now);

private:
    void restart();

    _Slide& m_slide;
    quint64 m_revision;
    EffectScript m_script;
    Looks m_looks;
    int m_clicks = 0;
    std::vector<size_t> m_clickedGroups; // which one each clicked sequence plays next
    std::unique_ptr<SlideLayers> m_layers;
};

// As a show has it, a time after the last of so many clicks.
QImage pictureOfEffects(_Slide& slide, int clicks, double milliseconds, const QSize& pixels);

} // namespace animation
