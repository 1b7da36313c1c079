// A full-screen view of the slides, which plays their effects. A click ends a running effect, else starts the next one,
// and only then turns the slide. The presentation's state is 1 before the window is shown and 0 before it hides; the
// notice that the show has ended comes after that.
#pragma once

#include <QElapsedTimer>
#include <QPointer>
#include <QTimer>
#include <QWidget>

#include <memory>

class _Presentation;
class _Slide;

namespace animation
{
class SlidePlayer;
}

class SlideShow : public QWidget
{
    Q_OBJECT

public:
    // From the current slide or the first one that isn't hidden; null when there is none or a show runs already.
    static SlideShow* start(_Presentation& presentation, bool fromFirstSlide = false);
    static SlideShow* running(const _Presentation& presentation);
    ~SlideShow() override;
    void end();

    int slideNumber() const { return m_number; }

protected:
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    explicit SlideShow(_Presentation& presentation);
    // To the next slide on the way from a number; hidden ones are left out. Past the last one the show ends.
    void go(int from, int direction);
    void next();
    void back();
    animation::SlidePlayer* player(); // of the slide that is shown; null after closing
    double now() const { return double(m_clock.elapsed()); }
    QRect pageRectangle() const;
    void playOn(); // frames follow as long as something moves

    _Presentation& m_presentation;
    int m_number;
    std::unique_ptr<animation::SlidePlayer> m_player;
    QElapsedTimer m_clock;
    QTimer m_frames;
};
