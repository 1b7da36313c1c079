/*
 * Keeps the state of one slide's effects between clicks and turns it into pictures for a time the
 * caller passes in; no clock is read. The script is taken once, at construction. Looks collect the
 * groups begun so far, and painting hands their state at one moment to layers kept for one pixel
 * size. Going back isn't an undo: everything restarts and is played again up to the wanted click.
 */
#include "host/animation/slideplayer.h"

#include "host/animation/slidelayers.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <QPainter>

#include <algorithm>

namespace animation
{

namespace
{

constexpr double longestInPreview = 5000;

} // namespace

SlidePlayer::SlidePlayer(_Slide& slide, Mode mode)
    : m_slide(slide)
    , m_revision(slide.revision())
    , m_script(EffectScript::of(slide, mode == AtOnce ? longestInPreview : 0))
    , m_looks(m_script)
{
    restart();
    if (mode != AtOnce)
        return;
    // Each group begins where those before it end, so a preview runs in one go. The index skips
    // the group that restart has already begun.
    while (m_clicks < clickCount())
        m_looks.begin(m_script.main[size_t(m_clicks++ + m_script.startsWithSlide)], m_looks.end());
}

// Defined here because the header only declares SlideLayers, and unique_ptr needs the complete
// type to delete it.
SlidePlayer::~SlidePlayer() = default;

bool SlidePlayer::isStale() const
{
    return m_slide.isFree() || m_slide.revision() != m_revision;
}

int SlidePlayer::clickCount() const
{
    // Three groups of which the first starts with the slide make two clicks.
    return int(m_script.main.size()) - m_script.startsWithSlide;
}

bool SlidePlayer::isMoving(double now) const
{
    return m_looks.isMoving(now);
}

double SlidePlayer::end() const
{
    return m_looks.end();
}

void SlidePlayer::restart()
{
    m_looks = Looks(m_script);
    m_clicks = 0;
    m_clickedGroups.assign(m_script.clicked.size(), 0);
    if (m_script.startsWithSlide && !m_script.main.empty())
        m_looks.begin(m_script.main.front(), 0);
}

bool SlidePlayer::next(double now)
{
    if (now < m_looks.end()) {
        m_looks.finish(now);
        return true;
    }
    if (m_clicks >= clickCount())
        return false;
    m_looks.finish(now); // repetitions end with the click
    m_looks.begin(m_script.main[size_t(m_clicks + m_script.startsWithSlide)], now);
    ++m_clicks;
    return true;
}

bool SlidePlayer::back()
{
    if (m_clicks == 0)
        return false;
    goTo(m_clicks - 1);
    return true;
}

// Plays everything at time 0 and ends each group at once, so next begins a new group instead of
// ending a running one. Counts beyond the last click stop there.
void SlidePlayer::goTo(int clicks)
{
    restart();
    m_looks.finish(0);
    while (m_clicks < std::min(clicks, clickCount())) {
        next(0);
        m_looks.finish(0);
    }
}

bool SlidePlayer::clickOn(const QPointF& point, double now)
{
    const std::vector<Look> looks = m_looks.at(now);
    const QSizeF page = m_slide.size();
    // The topmost shape there counts, as far as it can be seen.
    for (int number = m_slide.shapes().count(); number > 0; --number) {
        const Shape* shape = m_slide.shapes().item(number);
        QRectF area(shape->left() / page.width(), shape->top() / page.height(), shape->width() / page.width(),
                    shape->height() / page.height());
        bool isVisible = shape->visible();
        // Targets and looks share their indices. Only an effect on the whole shape moves the area
        // or hides it.
        for (size_t target = 0; target < looks.size(); ++target) {
            if (m_script.targets[target].shape != shape || m_script.targets[target].part != Target::Whole)
                continue;
            const Look& look = looks[target];
            area = QRectF(look.centre - QPointF(look.size.width(), look.size.height()) / 2, look.size);
            isVisible = isVisible && look.isVisible && look.opacity > 0;
        }
        const auto sequence =
            std::find_if(m_script.clicked.begin(), m_script.clicked.end(),
                         [&](const EffectScript::ClickSequence& one) { return one.shape == shape->id(); });
        // A shape that waits for no click lets the click through to those below.
        if (!isVisible || !area.contains(point) || sequence == m_script.clicked.end())
            continue;
        size_t& group = m_clickedGroups[size_t(sequence - m_script.clicked.begin())];
        // Unlike next, the same click that ends what runs also starts the group.
        if (now < m_looks.end())
            m_looks.finish(now);
        m_looks.begin(sequence->groups[group], now);
        // After the last group comes the first again: with two groups 0, 1, 0.
        group = (group + 1) % sequence->groups.size();
        return true;
    }
    return false;
}

void SlidePlayer::paint(QPainter& painter, const QPoint& at, const QSize& pixels, double now)
{
    if (!m_layers || m_layers->size() != pixels)
        m_layers = std::make_unique<SlideLayers>(m_slide, m_script, pixels);
    painter.save();
    painter.translate(at);
    painter.setClipRect(QRect(QPoint(), pixels), Qt::IntersectClip);
    m_layers->paint(painter, m_looks.at(now), !isMoving(now));
    painter.restore();
}

QImage SlidePlayer::picture(const QSize& pixels, double now)
{
    QImage image(pixels, QImage::Format_ARGB32_Premultiplied);
    if (image.isNull())
        return image;
    image.fill(Qt::white);
    QPainter painter(&image);
    paint(painter, {}, pixels, now);
    return image;
}

// The last click is played by next at 0 without being ended, so the milliseconds count from it.
QImage pictureOfEffects(_Slide& slide, int clicks, double milliseconds, const QSize& pixels)
{
    SlidePlayer player(slide);
    if (clicks > 0) {
        player.goTo(clicks - 1);
        player.next(0);
    }
    return player.picture(pixels, milliseconds);
}

} // namespace animation
