/*
 * Runs a slide show in a window of its own. start() creates the window, enters it in shows() and
 * marks the presentation; closeEvent() takes this back. Keys, mouse and wheel lead to next(),
 * back() or go(), which change the slide number or the state of the player and then call playOn().
 * That asks for a repaint and keeps the frame timer running while something moves. Painting and
 * input both get the player from player(), which replaces it when the slide has changed or was
 * edited.
 */
#include "host/shell/slideshow.h"

#include "host/animation/slideplayer.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/pagepicture.h"

#include <QKeyEvent>
#include <QPainter>

namespace
{

constexpr int frameTime = 16; // milliseconds

// The shows that are running. An entry must leave before its window is deleted, which closeEvent()
// sees to, and its absence there tells that the show has ended already.
QList<SlideShow*>& shows()
{
    static QList<SlideShow*> all;
    return all;
}

// 0 when every slide is hidden; start() then stays with the current slide.
int numberOfFirstShown(_Presentation& presentation)
{
    for (_Slide* slide : presentation.slides().range())
        if (slide->transition().hidden != TriTrue)
            return slide->index();
    return 0;
}

} // namespace

// Needs a current slide, which start() checks before it gets here. The window deletes itself on
// closing, so nobody else may own it.
SlideShow::SlideShow(_Presentation& presentation)
    : m_presentation(presentation)
    , m_number(presentation.selection().currentSlide()->index())
{
    setAttribute(Qt::WA_DeleteOnClose);
    setCursor(Qt::BlankCursor);
    m_clock.start();
    connect(&m_frames, &QTimer::timeout, this, [this] { playOn(); });
}

SlideShow::~SlideShow() = default;

SlideShow* SlideShow::start(_Presentation& presentation, bool fromFirstSlide)
{
    if (!presentation.selection().currentSlide() || presentation.slideShowState() == 1 ||
        !presentation.transactionTool().readyForUser())
        return nullptr;
    auto* show = new SlideShow(presentation);
    if (const int first = numberOfFirstShown(presentation); fromFirstSlide && first > 0)
        show->m_number = first;
    shows().append(show);
    presentation.setSlideShowState(1);
    kxApp->requestCommandUpdate();
    show->showFullScreen();
    show->activateWindow();
    return show;
}

SlideShow* SlideShow::running(const _Presentation& presentation)
{
    for (SlideShow* show : qAsConst(shows()))
        if (&show->m_presentation == &presentation)
            return show;
    return nullptr;
}

void SlideShow::end()
{
    close();
}

void SlideShow::closeEvent(QCloseEvent* event)
{
    // The work of ending is done once. Selecting the slide or sending the notice below may lead to
    // another close, which finds no entry and just goes through.
    if (!shows().removeOne(this)) {
        QWidget::closeEvent(event);
        return;
    }
    m_presentation.setSlideShowState(0);
    hide();
    if (!m_presentation.isClosed()) {
        // Editing goes on at the slide shown last. There may be none with that number if slides
        // were deleted during the show.
        if (_Slide* last = m_presentation.slides().item(m_number))
            last->select();
        m_presentation.notices().sendNotify(NotifySlideShowEnded);
    }
    kxApp->requestCommandUpdate();
    QWidget::closeEvent(event);
}

// Building a player restarts the clock, so times are counted from the start of each player.
// Callers therefore fetch the player first and read now() afterwards; a time read earlier would
// belong to the old one.
animation::SlidePlayer* SlideShow::player()
{
    _Slide* slide = m_presentation.isClosed() ? nullptr : m_presentation.slides().item(m_number);
    if (!slide) {
        m_player.reset();
        return nullptr;
    }
    const bool isSameSlide = m_player && &m_player->slide() == slide;
    if (isSameSlide && !m_player->isStale())
        return m_player.get();
    const int clicks = isSameSlide ? m_player->clicks() : 0; // an edit of the slide doesn't start it again
    m_player = std::make_unique<animation::SlidePlayer>(*slide);
    m_clock.restart();
    if (isSameSlide)
        m_player->goTo(clicks);
    return m_player.get();
}

// Called by the timer as well, so each frame decides whether another follows. An active timer
// isn't started again, as that would put off its next tick. The update comes in either case, so
// the final state is painted after the movement has ended.
void SlideShow::playOn()
{
    animation::SlidePlayer* shown = player();
    if (shown && shown->isMoving(now())) {
        if (!m_frames.isActive())
            m_frames.start(frameTime);
    } else {
        m_frames.stop();
    }
    update();
}

// The largest rectangle with the shape of the page, centred. A page of 960 x 540 on a screen of
// 1920 x 1200 becomes 1920 x 1080 with 60 pixels of black above and below.
QRect SlideShow::pageRectangle() const
{
    const QSizeF page(m_presentation.pageSetup().width(), m_presentation.pageSetup().height());
    const QSize size = page.scaled(this->size(), Qt::KeepAspectRatio).toSize();
    return QRect(QPoint((width() - size.width()) / 2, (height() - size.height()) / 2), size);
}

void SlideShow::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    animation::SlidePlayer* shown = player();
    if (!shown)
        return;
    const QRect place = pageRectangle();
    if (shown->isEmpty()) {
        drawPage(painter, place, shown->slide());
        return;
    }
    // The picture is made in device pixels to stay sharp: at a ratio of 2, a place of 1920 x 1080
    // gets 3840 x 2160. Setting the ratio on the image makes it fill the same place again.
    const qreal ratio = devicePixelRatioF();
    QImage image = shown->picture((QSizeF(place.size()) * ratio).toSize(), now());
    image.setDevicePixelRatio(ratio);
    painter.drawImage(place.topLeft(), image);
    // The first slide comes here without playOn() having been called, so its effects need the
    // timer started from here.
    if (shown->isMoving(now()) && !m_frames.isActive())
        m_frames.start(frameTime);
}

// The starting number itself is not considered, so callers pass one that lies just outside to
// include an end. Before the first slide nothing changes and the current one stays.
void SlideShow::go(int from, int direction)
{
    int number = from + direction;
    const int count = m_presentation.slides().count();
    while (number >= 1 && number <= count && m_presentation.slides().item(number)->transition().hidden == -1)
        number += direction;
    if (number > count) {
        end();
        return;
    }
    if (number >= 1)
        m_number = number;
    playOn();
}

void SlideShow::next()
{
    if (animation::SlidePlayer* shown = player(); shown && shown->next(now()))
        playOn();
    else
        go(m_number, 1);
}

void SlideShow::back()
{
    if (animation::SlidePlayer* shown = player(); shown && shown->back()) {
        playOn();
        return;
    }
    const int before = m_number;
    go(m_number, -1);
    // Going back shows the earlier slide with all its clicks done. When there was no earlier one,
    // the number is unchanged and the slide isn't moved to its end.
    if (animation::SlidePlayer* shown = player(); shown && m_number != before)
        shown->goTo(shown->clickCount()); // as it was left
    playOn();
}

void SlideShow::keyPressEvent(QKeyEvent* event)
{
    switch (event->key()) {
    case Qt::Key_Escape:
        return end();
    case Qt::Key_Left:
    case Qt::Key_Up:
    case Qt::Key_PageUp:
    case Qt::Key_Backspace:
        return back();
    case Qt::Key_Home:
        // Starting at 0 makes slide 1 the first candidate; End starts one past the last slide and
        // looks backwards in the same way.
        return go(0, 1);
    case Qt::Key_End:
        return go(m_presentation.slides().count() + 1, -1);
    case Qt::Key_Right:
    case Qt::Key_Down:
    case Qt::Key_PageDown:
    case Qt::Key_Space:
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return next();
    default:
        break; // who only reaches for another window or the volume stays on the slide
    }
}

void SlideShow::mousePressEvent(QMouseEvent* event)
{
    if (event->button() == Qt::RightButton)
        return back();
    const QRectF page = pageRectangle();
    // The position as a fraction of the page, from 0 to 1 inside it. On a page that begins at y =
    // 60 and is 1080 high, a click at 600 gives 0.5. Clicks on the black border fall outside that
    // range.
    const QPointF at((event->localPos().x() - page.x()) / page.width(),
                     (event->localPos().y() - page.y()) / page.height());
    if (animation::SlidePlayer* shown = player(); shown && shown->clickOn(at, now()))
        playOn();
    else
        next();
}

void SlideShow::wheelEvent(QWheelEvent* event)
{
    // One event is one step, however far the wheel was turned. Purely horizontal scrolling does
    // nothing.
    if (event->angleDelta().y() != 0)
        event->angleDelta().y() < 0 ? next() : back();
}
