/*
 * Reads the pixels of a page's picture to tell where a panel can lie and how far it can grow.
 * Areas come in page units, are turned into pixels by `m_toPixels`, and a panel is mapped back at
 * the end. An area's ground is its average colour, and what differs from that by a contrast above
 * `alike` counts as something standing there. `panelFrom` starts with a calm part and walks row by
 * row up and down until something stops it; an empty rectangle means that no panel fits.
 */
#include "service/composing/rearranging/split/split_ground.h"

#include "service/composing/tidying/calm_ground.h"
#include "service/package/geometry.h"
#include "service/package/theme.h"

static constexpr double alike = 1.35; // contrast; grounds may be shaded

// The picture is held by reference, so it must outlive this object. `m_clear`, the distance kept
// from letters, is in page units: 5.76 on a page 320 wide.
SplitGround::SplitGround(const QImage& bare, const QRectF& page)
    : m_bare(bare)
    , m_toPixels(transformBetween(page, bare.rect()))
    , m_clear(0.018 * page.width())
{
}

QColor SplitGround::groundOf(const QRect& pixels) const
{
    // Smooth scaling to a single pixel averages the area, so a few letters shift the colour only
    // slightly.
    return m_bare.copy(pixels).scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).pixelColor(0, 0);
}

bool SplitGround::isCalm(const QRect& pixels, const QColor& ground) const
{
    // The leading colons reach the free function, which this method's own name would hide.
    return ::isCalm(m_bare, pixels, ground, alike, 0.003);
}

bool SplitGround::isFree(const QRectF& area) const
{
    // Rounded outwards, so a pixel that is partly covered counts too. What lies beyond the page is
    // cut off, and an area wholly outside is not free.
    const QRect pixels = m_toPixels.mapRect(area).toAlignedRect() & m_bare.rect();
    return !pixels.isEmpty() && isCalm(pixels, groundOf(pixels));
}

// Goes through each pixel from the page's top down to `bottom`; one strong pixel outside the
// headline's slightly grown box is enough to say no.
bool SplitGround::isBareAbove(double bottom, const QRectF& headline) const
{
    const QRect words = m_toPixels.mapRect(grown(headline, 0.004 * m_clear + 3)).toAlignedRect();
    const QRect all(0, 0, m_bare.width(), int(m_toPixels.map(QPointF(0, bottom)).y()));
    const QColor ground = groundOf(all);
    for (int y = all.top(); y <= all.bottom(); ++y)
        for (int x = all.left(); x <= all.right(); ++x)
            if (!words.contains(x, y) && contrast(m_bare.pixelColor(x, y), ground) > alike)
                return false;
    return true;
}

QRectF SplitGround::panelFrom(const QRectF& part, double top, bool goesUp, bool goesDown) const
{
    const QRect all = m_bare.rect();
    QRect panel = m_toPixels.mapRect(part).toAlignedRect() & all;
    QColor ground = groundOf(panel);
    if (!isCalm(panel, ground))
        return {};
    // What is all across the page is a band or line, which it joins; letters keep a distance.
    const auto isBand = [&](int y) {
        // Shorter runs count for nothing. At 320 pixels the limit is 26: a run of 25 adds 0, one
        // of 26 adds 26 at once, and one of 30 adds 30. A row is a band when such runs make up
        // more than 45% of it, here 144 pixels.
        const int unbroken = all.width() / 12; // longer than letters
        int strong = 0;
        for (int x = 0, run = 0; x < all.width(); ++x) {
            run = contrast(m_bare.pixelColor(x, y), ground) > alike ? run + 1 : 0;
            strong += run == unbroken ? unbroken : run > unbroken;
        }
        return strong > 0.45 * all.width();
    };
    const auto shareAlong = [&](int y) { // of the panel's width
        int strong = 0;
        for (int x = panel.left(); x <= panel.right(); ++x)
            strong += contrast(m_bare.pixelColor(x, y), ground) > alike;
        return double(strong) / panel.width();
    };
    const auto endsWithin = [&](int y, int step) { // the panel would stick out beside it; lines are too thin for that
        constexpr double thick = 0.03;             // of the page's height
        y += step * int(thick * all.height());
        return y >= 0 && y < all.height() && isBand(y) && shareAlong(y) < 0.97;
    };
    constexpr double belowHead = 1.5; // a headline's or logo's large letters want more air
    bool isRagged = false;
    const auto endOf = [&](int from, int step) {
        int y = from;
        for (; y + step >= 0 && y + step < all.height(); y += step) {
            // Upwards the whole width of the page has to be calm, so a headline beside the panel
            // stops it as well; downwards just the panel's own columns.
            const QRect row(step < 0 ? 0 : panel.left(), y + step, step < 0 ? all.width() : panel.width(), 1);
            const QColor next = groundOf(row);
            if (!isCalm(row, ground) || contrast(next, ground) > alike) {
                // Looks up to four rows ahead, as the row that stopped the walk need not show the
                // band in full yet.
                for (int more = 1; more < 5; ++more)
                    if (const int there = y + more * step; there >= 0 && there < all.height() && isBand(there)) {
                        isRagged |= endsWithin(there, step);
                        if (shareAlong(there) < 0.5) // an ornament, which the panel would sit on
                            break;
                        return y;
                    }
                const double clear = step < 0 ? belowHead * m_clear : m_clear;
                // Steps back from the last calm row, against the direction of the walk. With 5.76
                // units at one pixel each, a walk down that stops at row 164 ends at 158; a walk
                // up that stops at row 30 ends at 39.
                return y - int(std::lround(step * clear * m_toPixels.m11()));
            }
        }
        // Nothing stood in the way, so the panel goes right to the page's edge without any
        // clearance.
        return y;
    };
    if (goesUp)
        panel.setTop(endOf(panel.top(), -1));
    if (goesDown)
        panel.setBottom(endOf(panel.bottom(), 1));
    if (isRagged)
        return {};
    QRectF found = m_toPixels.inverted().mapRect(QRectF(panel));
    // `top` is a limit in page units and holds even where the ground is free further up.
    found.setTop(std::max(found.top(), top));
    return found;
}
