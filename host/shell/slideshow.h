// A plain full-screen view of the slides. The presentation's state is 1 before the window is shown and 0 before it
// hides; the notice that the show has ended comes after that.
#pragma once

#include <QPointer>
#include <QWidget>

class _Presentation;

class SlideShow : public QWidget
{
    Q_OBJECT

public:
    // From the current slide; null when there is none or a show runs already.
    static SlideShow* start(_Presentation& presentation);
    static SlideShow* running(const _Presentation& presentation);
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

    _Presentation& m_presentation;
    int m_number;
};
