/*
 * Tells from a picture of a page where words can stand without crossing edges. CalmGround reads
 * all pixels once when it is built and keeps strong edges as running sums and faint upright ones
 * as flags; its questions then map a rectangle of the page to pixels and look it up there.
 * EdgesBelow instead looks at columns and rows when they are asked for and remembers each answer,
 * so one object serves many tries. Its constructor measures the grain below the words first, as
 * that decides how faint an edge still counts.
 */
#include "service/composing/tidying/calm_ground.h"

#include "service/composing/changes/harm.h"
#include "service/package/geometry.h"
#include "service/package/theme.h"

// The rectangle must lie within the picture, as nothing clips it here. An empty one counts as
// calm.
bool isCalm(const QImage& ground, const QRect& pixels, const QColor& colour, double alike, double most)
{
    // With `most` at 0.02, an area of 100 by 20 pixels may have 40 that stand out; the 41st makes
    // it restless.
    const double allowed = most * pixels.width() * pixels.height();
    int strong = 0;
    for (int y = pixels.top(); y <= pixels.bottom() && strong <= allowed; ++y)
        for (int x = pixels.left(); x <= pixels.right(); ++x)
            strong += contrast(ground.pixelColor(x, y), colour) > alike;
    return strong <= allowed;
}

static constexpr int apart = 2; // pixels: edges are soft

CalmGround::CalmGround(const QImage& bare, const QRectF& page, double edge)
    : m_size(bare.size())
    , m_toPixels(transformBetween(page, bare.rect()))
    , m_edges(size_t(m_size.width() + 1) * (m_size.height() + 1))
    , m_fineEdges(size_t(m_size.width()) * m_size.height())
{
    constexpr double fine = 0.06;
    // A table of sums with one column and row more than the picture: the entry at (x, y) counts
    // the edges in the pixels left of x and above y. Its first column and row stay 0, and each
    // entry needs those to its left and above it, so it has to be filled in rising order.
    const auto sum = [&](int x, int y) -> int& { return m_edges[size_t(y) * (m_size.width() + 1) + x]; };
    std::vector<double> light(size_t(m_size.width()) * m_size.height());
    for (int y = 0; y < m_size.height(); ++y)
        for (int x = 0; x < m_size.width(); ++x)
            light[size_t(y) * m_size.width() + x] = contrast(bare.pixelColor(x, y), Qt::black);
    const auto differ = [&](double one, double other) { return std::max(one, other) > edge * std::min(one, other); };
    for (int y = 0; y < m_size.height(); ++y)
        for (int x = 0; x < m_size.width(); ++x) {
            const double here = light[size_t(y) * m_size.width() + x];
            // Compared over two pixels, a hard step marks two columns: one that begins at column
            // 80 marks 80 and 81, both on its right side. strip() allows for this.
            const bool isEdge = (x >= apart && differ(here, light[size_t(y) * m_size.width() + x - apart])) ||
                                (y >= apart && differ(here, light[size_t(y - apart) * m_size.width() + x]));
            sum(x + 1, y + 1) = sum(x, y + 1) + sum(x + 1, y) - sum(x, y) + isEdge;
            // Compared sideways and not with the pixel above, so level lines leave no mark of
            // their own here.
            m_fineEdges[size_t(y) * m_size.width() + x] =
                x >= apart && std::abs(here / light[size_t(y) * m_size.width() + x - apart] - 1) > fine;
        }
}

QRectF CalmGround::strip(double top, double bottom, double around, double besideArt) const
{
    const QRect rows = m_toPixels.mapRect(QRectF(around, top, 1, bottom - top)).toAlignedRect() &
                       QRect(0, 0, m_size.width(), m_size.height());
    int left = rows.left(), right = rows.left();
    if (rows.isEmpty() || !isCalm(left, rows))
        return {};
    while (left > 0 && isCalm(left - 1, rows))
        --left;
    while (right + 1 < m_size.width() && isCalm(right + 1, rows))
        ++right;
    left = left <= apart ? 0 : left; // pages may have a fine edge of their own
    right = right + 1 + apart >= m_size.width() ? m_size.width() - 1 : right;
    const auto isStraight = [&](int column) {
        return edgesIn({column, rows.top(), 1, rows.height()}) > 0.9 * rows.height() || isEdgeOfPanel(column, rows);
    };
    const QRectF found = m_toPixels.inverted().mapRect(QRectF(left, 0, right + 1 - left, 1));
    const double soft = apart * found.width() / (right + 1 - left);
    double atLeft = left == 0 ? 0 : besideArt, atRight = right + 1 == m_size.width() ? 0 : besideArt;
    // Goes from three pixels beyond each end to one, so the nearest straight edge decides. Its
    // offset is negative and widens the strip instead of leaving room. Left and right differ by
    // two pixels because of the side on which edges are marked: where a panel begins at column 80,
    // a strip inside it stops at 82 and is moved to 79.4, and one outside it ends at 80 and is
    // moved to 80.6.
    for (int beyond = 3; beyond > 0; --beyond) { // panels may have a shadow
        if (left - beyond >= 0 && isStraight(left - beyond))
            atLeft = -soft * (beyond + 1.6) / apart;
        if (right + beyond < m_size.width() && isStraight(right + beyond))
            atRight = -soft * (beyond - 0.4) / apart;
    }
    return QRectF(found.left(), top, found.width(), bottom - top).adjusted(atLeft, 0, -atRight, 0);
}

bool CalmGround::hasNoEdgeIn(const QRectF& area) const
{
    const QRect pixels = m_toPixels.mapRect(area).toAlignedRect() & QRect({}, m_size);
    return edgesIn(pixels) == 0;
}

bool CalmGround::hasPanelsEdgeIn(const QRectF& area) const
{
    const QRect pixels = m_toPixels.mapRect(area).toAlignedRect() & QRect({}, m_size);
    for (int x = pixels.left(); x <= pixels.right(); ++x)
        if (isEdgeOfPanel(x, {x, pixels.top(), 1, pixels.height()}))
            return true;
    return false;
}

bool CalmGround::hasSignIn(const QRectF& area) const
{
    const QRect pixels = m_toPixels.mapRect(area).toAlignedRect() & QRect({}, m_size);
    int busy = 0;
    for (int x = pixels.left(); x <= pixels.right(); ++x) {
        const QRect column(x, pixels.top(), 1, pixels.height());
        // One column that is a panel's edge settles it, even if art was found left of it.
        if (edgesIn(column) > 0 && isEdgeOfPanel(x, column))
            return false;
        busy += edgesIn(column) > 0;
    }
    return busy > 0;
}

double CalmGround::heightAround(const QRectF& place) const
{
    const QRect pixels = m_toPixels.mapRect(place).toAlignedRect() & QRect({}, m_size);
    int top = pixels.top(), bottom = pixels.bottom();
    // A row is calm until four fifths of its pixels are edges, so art that crosses a part of it
    // does not end the search. The rows of the place itself are not tested.
    const auto isCalmRow = [&](int y) { return edgesIn({pixels.left(), y, pixels.width(), 1}) < 0.8 * pixels.width(); };
    while (top > 0 && isCalmRow(top - 1))
        --top;
    while (bottom + 1 < m_size.height() && isCalmRow(bottom + 1))
        ++bottom;
    return (bottom + 1 - top) / m_toPixels.m22();
}

int CalmGround::edgesIn(const QRect& area) const
{
    const auto sum = [&](int x, int y) { return m_edges[size_t(y) * (m_size.width() + 1) + x]; };
    // Four look-ups, whatever the size of the area, which has to be clipped to the picture before.
    // Outside the picture that leaves a null QRect, whose right and bottom are -1, and the sum is
    // 0.
    return sum(area.right() + 1, area.bottom() + 1) - sum(area.left(), area.bottom() + 1) -
           sum(area.right() + 1, area.top()) + sum(area.left(), area.top());
}

bool CalmGround::isCalm(int column, const QRect& rows) const
{
    return edgesIn({column, rows.top(), 1, rows.height()}) == 0 && !isEdgeOfPanel(column, rows);
}

bool CalmGround::isEdgeOfPanel(int column, const QRect& rows) const
{
    int count = 0;
    for (int y = rows.top(); y <= rows.bottom(); ++y)
        count += m_fineEdges[size_t(y) * m_size.width() + column];
    // Of 80 rows more than 64 have to show the edge, so a few lines that cross it do not hide it.
    return count > 0.8 * rows.height();
}

static constexpr double faint = 1.035; // contrast of an edge on even ground

EdgesBelow::EdgesBelow(const QImage& ground, const QRectF& page, const QRectF& words)
    : m_ground(ground)
    , m_page(page)
    , m_words(words)
    , m_inner(transformBetween(page, ground.rect()).mapRect(words).toRect() & ground.rect())
    , m_columns(ground.width(), Unknown)
    , m_rows(ground.height(), Unknown)
{
    constexpr double ofGrain = 3;
    double grain = 0;
    for (int y = m_inner.top(); y <= m_inner.bottom(); ++y)
        for (int x = m_inner.left(); x + apart <= m_inner.right(); ++x)
            grain += contrast(ground.pixelColor(x, y), ground.pixelColor(x + apart, y)) - 1;
    // Three times the mean difference of pixels two apart, but no less than `faint`: a mean of
    // 0.02 gives 1.06, one of 0.01 stays at 1.035. A value above `faint` is also how the other
    // methods tell that there is grain.
    m_visible = std::max(faint, 1 + ofGrain * grain / std::max(1, m_inner.width() * m_inner.height()));
}

bool EdgesBelow::isEdge(const QPoint& from, const QPoint& along, int count, const QPoint& across) const
{
    return isSharp(from, along, count, across) || (m_visible > faint && isSoft(from, along, count, across));
}

bool EdgesBelow::isSharp(QPoint at, const QPoint& along, int count, const QPoint& across) const
{
    constexpr double flat = 1.015; // contrast of what lies at one side of it; photos and soft lights are not
    constexpr double mostly = 0.6; // of the edge
    int lighter = 0, darker = 0;
    for (int i = 0; i < count; ++i, at += along) {
        if (!m_ground.rect().contains(at - across) || !m_ground.rect().contains(at + 2 * across))
            return false;
        const QColor one = m_ground.pixelColor(at), other = m_ground.pixelColor(at + across);
        if (contrast(one, other) > m_visible && (contrast(one, m_ground.pixelColor(at - across)) < flat ||
                                                 contrast(other, m_ground.pixelColor(at + 2 * across)) < flat))
            ++(one.lightness() > other.lightness() ? lighter : darker);
    }
    // Counted by direction, so a pattern that turns lighter and darker by turns does not pass: of
    // 30 pixels, 19 have to agree.
    return std::max(lighter, darker) > mostly * count;
}

// Of a band on paper or the like, whose grain hides it from a look at single pixels.
bool EdgesBelow::isSoft(const QPoint& middle, const QPoint& along, int count, const QPoint& across) const
{
    constexpr int reach = 3;         // times `across`
    constexpr int least = 60;        // pixels; stains are shorter
    constexpr double visible = 0.08; // change of light
    constexpr double flat = 0.25;    // of that change, at both sides
    // One step back, as `reach / 2` is 1 in whole numbers. With steps of two pixels and the middle
    // at 100, the span goes from 98 to 104, and those beside it from 92 to 98 and from 104 to 110.
    const QPoint from = middle - reach / 2 * across;
    const auto changeAt = [&](int step) { // of half the pixels or more
        std::vector<double> changes;
        QPoint at = from + step * across;
        for (int i = 0; i < count; ++i, at += along)
            changes.push_back(std::log(contrast(m_ground.pixelColor(at + reach * across), Qt::black) /
                                       contrast(m_ground.pixelColor(at), Qt::black)));
        // The median passes over single grains, which a mean would follow.
        std::nth_element(changes.begin(), changes.begin() + count / 2, changes.end());
        return changes[count / 2];
    };
    const QPoint last = from + (count - 1) * along;
    // Has to come before the first call of changeAt, which reads pixels without a check and needs
    // at least one of them.
    if (count < least || !m_ground.rect().contains(from - reach * across) ||
        !m_ground.rect().contains(last + 2 * reach * across))
        return false;
    const double change = std::abs(changeAt(0));
    return change > visible && std::abs(changeAt(-reach)) < flat * change && std::abs(changeAt(reach)) < flat * change;
}

bool EdgesBelow::isColumn(int x)
{
    // Judged along the height of the words themselves and not of the place that is tried, so the
    // answer holds for all later tries.
    if (m_columns[x] == Unknown)
        m_columns[x] = isEdge({x, m_inner.top()}, {0, 1}, m_inner.height(), {2, 0}) ? Edge : None;
    return m_columns[x] == Edge;
}

bool EdgesBelow::isRow(int y)
{
    if (m_rows[y] == Unknown)
        m_rows[y] = isEdge({m_inner.left(), y}, {1, 0}, m_inner.width(), {0, 2}) ? Edge : None;
    return m_rows[y] == Edge;
}

bool EdgesBelow::areAboveAndBelow(double top, double bottom)
{
    constexpr int soft = 4; // pixels
    const QRect rows = transformBetween(m_page, m_ground.rect())
                           .mapRect(QRectF(m_words.left(), top, m_words.width(), bottom - top))
                           .toRect() &
                       m_ground.rect();
    bool isAbove = false, isBelow = false;
    for (int y = rows.top() + soft; y < m_inner.top() && !isAbove; ++y)
        isAbove = isRow(y);
    for (int y = m_inner.bottom(); y + soft <= rows.bottom() && !isBelow; ++y)
        isBelow = isRow(y);
    return isAbove && isBelow && m_visible > faint;
}

bool EdgesBelow::areCrossedBy(const QRectF& now)
{
    constexpr double kept = 0.6; // else the words stand elsewhere
    if (m_ground.isNull() || shareIn(m_words, now) < kept)
        return false;
    const QRect outer = transformBetween(m_page, m_ground.rect()).mapRect(now).toRect() & m_ground.rect();
    bool isCrossed = false;
    // What the words would newly cover is looked at first; the search below their former place is
    // needed just when an edge was found there.
    for (int x = outer.left(); x < outer.right() && !isCrossed; ++x)
        isCrossed = (x < m_inner.left() || x >= m_inner.right()) && isColumn(x);
    for (int y = outer.top(); y < outer.bottom() && !isCrossed; ++y)
        isCrossed = (y < m_inner.top() || y >= m_inner.bottom()) && isRow(y);
    return isCrossed && !areBelow(); // it has stood on some
}

bool EdgesBelow::areBelow()
{
    for (int x = m_inner.left(); x < m_inner.right() - 1; ++x) // edges are soft: each is two pixels wide
        if (isColumn(x))
            return true;
    for (int y = m_inner.top(); y < m_inner.bottom() - 1; ++y)
        if (isRow(y))
            return true;
    return false;
}

bool crossesEdge(const QImage& ground, const QRectF& page, const QRectF& former, const QRectF& now)
{
    return EdgesBelow(ground, page, former).areCrossedBy(now);
}

bool straddlesArt(const QImage& ground, const QRectF& page, const QRectF& former, const QRectF& now)
{
    constexpr double some = 0.05, none = 0.01, end = 0.12; // of the area; of the words' height
    constexpr int faint = 8, fewest = 3, beyond = 2;       // of 255; pixels, and those that art is told by
    const double pixel = page.height() / std::max(1, ground.height());
    const auto artAtEnds = [&](const QRectF& words) {
        // Words 50 high, at one pixel per unit, are tested in two strips of 8: the first from 0 to
        // 8, the last from 44 to 52 and so a little beyond their foot.
        const double high = std::max(end * words.height(), fewest * pixel);
        const QRectF top(words.topLeft(), QSizeF(words.width(), high + beyond * pixel));
        const double above = artIn(top, page, ground, faint);
        const double below = artIn(top.translated(0, words.height() - high), page, ground, faint);
        return std::pair(std::min(above, below), std::max(above, below));
    };
    const auto [least, most] = artAtEnds(now);
    return least < none && most > some && artAtEnds(former).first > some;
}

bool liesOnEdge(const QImage& ground, const QRectF& page, const QRectF& box)
{
    return EdgesBelow(ground, page, box).areBelow();
}
