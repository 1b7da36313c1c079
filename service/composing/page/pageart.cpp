/*
 * Looks for edges in the page's own art by comparing pixels that lie two apart, then tells whether
 * a rectangle would cover too many of them. The constructor sorts these outlines into those that
 * the users' slide still shows and those that it has hidden already. isHiddenBy() counts the first
 * kind within an area and takes the second kind as a reason to ignore faint ones. Callers give
 * page coordinates, which m_toPixels turns into pixels of the bare picture.
 */
#include "service/composing/page/pageart.h"

#include "service/composing/page/areas.h"
#include "service/package/geometry.h"

#include <array>

static constexpr int visible = 12; // of 255

static std::array<int, 3> changeFrom(QRgb one, QRgb other)
{
    return {qRed(other) - qRed(one), qGreen(other) - qGreen(one), qBlue(other) - qBlue(one)};
}

static int largest(const std::array<int, 3>& change)
{
    return std::max({std::abs(change[0]), std::abs(change[1]), std::abs(change[2])});
}

int PageArt::Outline::strength() const
{
    return largest(changeFrom(colours[0], colours[1]));
}

static bool shows(const QImage& painted, const QImage& bare, const QPoint& at, const QPoint& step)
{
    // Compares how the colour changes over the step, not the colours themselves, so a tint that
    // shifts both sides alike hides nothing. If the page's own step is 100, a painted step of 50
    // differs by 50 and still shows, while one of 30 differs by 70, more than 60, and counts as
    // hidden.
    constexpr double alike = 0.6;
    const auto own = changeFrom(bare.pixel(at), bare.pixel(at + step));
    auto change = changeFrom(painted.pixel(at), painted.pixel(at + step));
    for (int i = 0; i < 3; ++i)
        change[i] -= own[i];
    return largest(change) <= alike * largest(own);
}

// Art that is nearly everywhere in the middle is the page's ground. What only runs along its edges is a frame.
static bool fillsPage(const std::vector<QPoint>& places, const QSize& size)
{
    constexpr int side = 10, atEdge = 2; // cells
    // Of 10 by 10 cells the 6 by 6 in the middle count. More than 0.45 * 36 = 16.2 of them, so at
    // least 17, must have an outline.
    constexpr int inner = side - 2 * atEdge;
    constexpr double most = 0.45;
    std::array<bool, inner * inner> cells{};
    for (const QPoint& place : places) {
        const int x = place.x() * side / size.width() - atEdge, y = place.y() * side / size.height() - atEdge;
        if (x >= 0 && x < inner && y >= 0 && y < inner)
            cells[y * inner + x] = true;
    }
    return std::count(cells.begin(), cells.end(), true) > most * cells.size();
}

PageArt::PageArt(const QImage& bare, const PaintedSlide& users, const QSizeF& page, const QRectF& headline,
                 const QVector<QRectF>& texts)
    : m_toPixels(transformBetween({{}, page}, bare.rect()))
    , m_width(bare.width())
{
    constexpr int reach = 2; // pixels: edges are soft
    for (const QRectF& text : texts)
        m_texts += m_toPixels.mapRect(text).toAlignedRect();
    // Without either picture both lists stay empty, so isHiddenBy() and hasWordsIn() answer false.
    if (bare.isNull() || users.picture.isNull())
        return;
    const QImage slide = users.picture.scaled(bare.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    const QRect words = m_toPixels.mapRect(headline).toAlignedRect().adjusted(-reach, -reach, reach, reach);
    std::vector<QPoint> places;
    for (int y = 0; y + reach < bare.height(); ++y)
        for (int x = 0; x + reach < bare.width(); ++x)
            for (const QPoint& step : {QPoint(reach, 0), QPoint(0, reach)}) {
                const QPoint at(x, y);
                const Outline one{at, step, {bare.pixel(at), bare.pixel(at + step)}};
                if (one.strength() <= visible)
                    continue;
                // Outlines of the headline and hidden ones count towards a filled page too.
                places.push_back(one.at);
                if (!words.contains(one.at))
                    (shows(slide, bare, one.at, one.step) ? m_outlines : m_hidden).push_back(one);
            }
    if (fillsPage(places, bare.size()))
        m_outlines.clear();
}

int PageArt::outlinesIn(const QRect& place, int least) const
{
    return int(std::count_if(m_outlines.begin(), m_outlines.end(), [&](const Outline& one) {
        return place.contains(one.at) && place.contains(one.at + one.step) && one.strength() >= least;
    }));
}

bool PageArt::hasWordsIn(const QRectF& area) const
{
    constexpr int few = 3; // a part of the letters can't be read
    const QRect place = m_toPixels.mapRect(area).toAlignedRect();
    return std::any_of(m_texts.begin(), m_texts.end(), [&](auto& text) { return outlinesIn(place & text) > few; });
}

bool PageArt::isHiddenBy(const QRectF& area, const QRectF& former) const
{
    constexpr int edge = 2;        // pixels: what it touches stays in sight
    constexpr double least = 0.05; // of the page's width; each outline is counted about twice
    constexpr int clear = 32;      // of 255
    const QRect inner = m_toPixels.mapRect(area).toAlignedRect().adjusted(edge, edge, -edge, -edge);
    const QRect before = m_toPixels.mapRect(former).toAlignedRect();
    const auto faint = std::count_if(m_hidden.begin(), m_hidden.end(), [&](const Outline& one) {
        return before.contains(one.at) && one.strength() < clear;
    });
    // At a width of 320 pixels the limit is 0.05 * 320 = 16, so 17 outlines are needed. If more
    // than 16 faint ones were hidden at the former place, only outlines of 32 or more count here.
    // Words of the page are tested without that allowance.
    return outlinesIn(inner, faint > least * m_width ? clear : 0) > least * m_width || hasWordsIn(area);
}
