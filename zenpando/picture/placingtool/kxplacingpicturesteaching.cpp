/*
 * Plays a mouse drag on the tool by timer. A start method plans three points (rest, start and end)
 * from the frames or borders as they are at that moment and sets the clock going. The ticks of
 * onTimeOut() then move the pointer on and send the tool mouse events, through approach, press,
 * drag and release. After a pause the plan is made afresh, because the drag may have changed the
 * layout. The phase and the tick counter carry the state between ticks.
 */
#include "zenpando/picture/placingtool/kxplacingpicturesteaching.h"

#include "zenpando/picture/placingtool/kxplacingpicturesscreenshottool.h"
#include "zenpando/picture/placingtool/placingtoolbars.h"

#include <QDateTime>
#include <QMouseEvent>

#include <algorithm>

namespace
{

constexpr int tickMs = 50;
constexpr int pauseMs = 1000;
constexpr int approachTicks = 15;
constexpr int swapTicks = 28;
constexpr int borderTicks = 15;

QPoint centreOf(const QRect& rect)
{
    return {rect.x() + rect.width() / 2, rect.y() + rect.height() / 2};
}

int milliseconds()
{
    return QDateTime::currentDateTime().time().msec();
}

// Multiplies before it divides, so that integers lose little and tick == ticks gives exactly the
// end: from 0 to 100 in 15 ticks, tick 7 gives 700 / 15 = 46.
QPoint between(const QPoint& from, const QPoint& to, int tick, int ticks)
{
    return {from.x() + (to.x() - from.x()) * tick / ticks, from.y() + (to.y() - from.y()) * tick / ticks};
}

int narrowest(const QVector<QRect>& frames, const KPlacingSplitNode& part, bool isUpright)
{
    int least = 1 << 20;
    for (const int frame : part.frames)
        least = std::min(least, isUpright ? frames[frame].width() : frames[frame].height());
    return least;
}

// A third of it, unless too little would be left.
int shrinkage(int length)
{
    constexpr int leastLeft = 58;
    return length >= 3 * leastLeft ? length / 3 : std::max(0, length - leastLeft);
}

} // namespace

KxPlacingPicturesTeaching::KxPlacingPicturesTeaching(KxPlacingPicturesScreenShotTool& tool)
    : QObject(&tool)
    , m_tool(tool)
{
    connect(&m_timer, &QTimer::timeout, this, &KxPlacingPicturesTeaching::onTimeOut);
}

bool KxPlacingPicturesTeaching::planSwapDemo()
{
    const QVector<QRect>& frames = m_tool.frames();
    if (frames.size() < 2)
        return false;
    const int now = milliseconds();
    // The time serves as a die: with 4 frames and 500 ms, 500 % 3 = 2 takes frames 2 and 3, and as
    // 500 is even, the drag goes from 3 to 2. The divisor leaves out the last frame, which has no
    // successor.
    const int first = now % (frames.size() - 1);
    m_start = centreOf(frames[first]);
    m_end = centreOf(frames[first + 1]);
    if (now % 2 == 0)
        std::swap(m_start, m_end);
    m_rest = centreOf(m_tool.framesBoundingRect());
    return true;
}

bool KxPlacingPicturesTeaching::planBorderDemo()
{
    const QVector<QRect>& frames = m_tool.frames();
    const QVector<KPlacingSplitNode*> borders = m_tool.splitRoot().borders();
    if (borders.isEmpty())
        return false;
    const KPlacingSplitNode& border = *borders[milliseconds() % borders.size()];
    const int before = narrowest(frames, *border.first, border.isUpright());
    const int behind = narrowest(frames, *border.second, border.isUpright());
    // The side whose narrowest picture is larger gives way: a negative distance moves the border
    // into the first part, a positive one into the second.
    const int distance = before > behind ? -shrinkage(before) : shrinkage(behind);
    m_start = m_end = centreOf(border.handle);
    (border.isUpright() ? m_end.rx() : m_end.ry()) += distance;
    m_rest = centreOf(m_tool.framesBoundingRect()) + QPoint(1, -1);
    return true;
}

bool KxPlacingPicturesTeaching::startSwapDemo()
{
    const bool isPlanned = planSwapDemo();
    if (isPlanned)
        startAnimation(SwapDemo);
    return isPlanned;
}

bool KxPlacingPicturesTeaching::startBorderDemo()
{
    const bool isPlanned = planBorderDemo();
    if (isPlanned)
        startAnimation(BorderDemo);
    return isPlanned;
}

void KxPlacingPicturesTeaching::startAnimation(Step step)
{
    m_step = step;
    m_phase = Approach;
    m_tick = 0;
    m_point = m_rest;
    m_timer.start(tickMs);
}

void KxPlacingPicturesTeaching::pause()
{
    m_timer.stop();
}

// The event carries no button even for press and release, so takeMouse() can tell them only by
// their type.
void KxPlacingPicturesTeaching::send(QEvent::Type type)
{
    QMouseEvent event(type, QPointF(m_point), Qt::NoButton, Qt::NoButton, Qt::NoModifier);
    m_tool.takeMouse(event);
}

void KxPlacingPicturesTeaching::onTimeOut()
{
    const bool swaps = m_step == SwapDemo;
    const int ticks = swaps ? swapTicks : borderTicks;
    if (m_phase == Pause) {
        if (!(swaps ? startSwapDemo() : startBorderDemo()))
            m_timer.stop();
    } else if (m_phase == Approach && m_tick > approachTicks) {
        m_phase = Drag;
        m_tick = 0;
    } else if (m_phase == Approach) {
        // Ticks 0 to 15 lead from rest to start, both included; tick 16 only switches the phase.
        m_point = between(m_rest, m_start, m_tick++, approachTicks);
        send(QEvent::MouseMove);
    } else if (m_tick == 0) {
        m_point = m_start;
        send(QEvent::MouseButtonPress);
        m_tick = 1;
        m_tool.showTeachingToolbar(
            swaps ? KxPlacingPicturesTeachingToolbar::tr("drag pictures to adjust the order")
                  : KxPlacingPicturesTeachingToolbar::tr("drag the image border to fine-tune the layout"));
    } else if (m_tick <= ticks) {
        m_point = between(m_start, m_end, m_tick++, ticks);
        send(QEvent::MouseMove);
    } else {
        m_phase = Pause;
        // The timer is set before the release goes out, so that a pause() called while the tool
        // handles it still holds.
        m_timer.start(pauseMs);
        send(QEvent::MouseButtonRelease);
    }
}
