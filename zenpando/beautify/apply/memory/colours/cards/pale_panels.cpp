/*
 * Finds pale boxes that change together, by the chroma of their ground and the place of their
 * frames, and gives pale fills a dark tone. panelsBesideGreyOnes starts at panels of low chroma
 * and goes on from neighbour to neighbour, while greyPanelsBesideOthers looks just one step from a
 * grey panel. Both return pointers into the list they were given, so that list must outlive them
 * unchanged. darkenPaleThings works on the slide itself and finds its boxes by their places.
 */
#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"

#include <QColor>

#include <algorithm>
#include <cmath>

using drawing::Fill;

namespace colored
{

namespace
{

// Two opposite edges must agree within 4 points, but the distance between the boxes has no limit.
// Boxes that overlap are never in line.
bool areInLine(const QRectF& one, const QRectF& other)
{
    constexpr double near = 4; // points
    const auto areNear = [](double a, double b) { return std::abs(a - b) <= near; };
    return !one.intersects(other) && ((areNear(one.top(), other.top()) && areNear(one.bottom(), other.bottom())) ||
                                      (areNear(one.left(), other.left()) && areNear(one.right(), other.right())));
}

// Rows of a plan that begin at one edge, however wide their boxes are.
bool areAbove(const QRectF& one, const QRectF& other)
{
    constexpr double near = 4, alike = 0.15; // points, of the higher one
    const double higher = std::max(one.height(), other.height());
    // Below 0 where the two overlap in height. Boxes at 110 to 230 and 300 to 410 have a gap of
    // 70, at most 120, and differ by 10 in height, at most 18, so they pass if their left or right
    // edges agree.
    const double gap = std::max(one.top() - other.bottom(), other.top() - one.bottom());
    return gap >= 0 && gap <= higher && std::abs(one.height() - other.height()) <= alike * higher &&
           std::min(std::abs(one.left() - other.left()), std::abs(one.right() - other.right())) <= near;
}

// As rooms of a plan do, of which one may be as high as two others.
bool shareWall(const QRectF& one, const QRectF& other)
{
    constexpr double wall = 1.5; // points
    // Each box grows by 1.5 points on every side, so edges that touch share a strip 3 thick, and a
    // gap of 3 or more shares none. Rooms 150 and 300 high with one top share 153 of height,
    // enough for the shorter one.
    const QRectF common = one.adjusted(-wall, -wall, wall, wall) & other.adjusted(-wall, -wall, wall, wall);
    const auto isWall = [&](double thickness, double length, double shorter) {
        return thickness > 0 && thickness <= 4 * wall && length >= shorter;
    };
    return isWall(common.width(), common.height(), std::min(one.height(), other.height())) ||
           isWall(common.height(), common.width(), std::min(one.width(), other.width()));
}

bool areBeside(const QRectF& one, const QRectF& other)
{
    return areInLine(one, other) || shareWall(one, other);
}

bool isPaleBox(const Thing& thing)
{
    return !thing.isOfTable() && thing.ground && isPale(thing.ground->color);
}

bool isPanel(const Thing& thing)
{
    return thing.isLarge && isPaleBox(thing);
}

// The smallest room of a plan is no panel by itself.
bool goesWith(const Thing& panel, const Thing& other)
{
    return other.isLarge ? areBeside(panel.frame, other.frame) : shareWall(panel.frame, other.frame);
}

bool areInRows(const Thing& panel, const Thing& other)
{
    // A box of less than half the panel's area is not taken along by its row.
    constexpr double asLarge = 0.5;
    const auto areaOf = [](const Thing& thing) { return thing.frame.width() * thing.frame.height(); };
    return areaOf(other) >= asLarge * areaOf(panel) &&
           (areInLine(panel.frame, other.frame) || areAbove(panel.frame, other.frame));
}

int chromaOf(const Thing& panel)
{
    return BEAUTIFYDOCUMENT::chromaOf(panel.ground->color);
}

} // namespace

bool isPale(QRgb color)
{
    constexpr double lightest = 0.72; // of what has a tone
    return QColor(color).lightnessF() > lightest;
}

std::vector<const Thing*> panelsBesideGreyOnes(const std::vector<Thing>& things, int least, Beside beside)
{
    std::vector<const Thing*> panels, turning, others;
    for (const Thing& thing : things)
        if (isPaleBox(thing) && chromaOf(thing) >= leastTint)
            others.push_back(&thing);
    // With least above leastTint a panel may be in both lists, which is why the search below must
    // not let one take itself.
    for (const Thing& thing : things)
        if (isPanel(thing) && chromaOf(thing) < least)
            turning.push_back(&thing);
    while (!turning.empty()) { // each takes along those beside it
        const Thing* next = turning.back();
        turning.pop_back();
        const auto taken = std::ranges::partition(others, [&](const Thing* other) {
            return other == next ||
                   !(goesWith(*next, *other) || (beside == Beside::InAllRows && areInRows(*next, *other)));
        });
        // Copied to both lists before the erase, since taken points into others. A box leaves
        // others once and does not come back, so the search ends.
        panels.insert(panels.end(), taken.begin(), taken.end());
        turning.insert(turning.end(), taken.begin(), taken.end());
        others.erase(taken.begin(), taken.end());
    }
    return panels;
}

std::vector<const Thing*> greyPanelsBesideOthers(const std::vector<Thing>& things)
{
    constexpr double white = 0.97; // which turns with the page
    std::vector<const Thing*> panels;
    for (const Thing& thing : things)
        if (isPanel(thing) && thing.ground->isPicked && chromaOf(thing) < leastTint &&
            QColor(thing.ground->color).lightnessF() < white && std::ranges::any_of(things, [&](const Thing& other) {
                return isPanel(other) && chromaOf(other) >= leastTint && areBeside(thing.frame, other.frame);
            }))
            panels.push_back(&thing);
    return panels;
}

void darkenPaleThings(const std::vector<std::pair<int, int>>& places, _Slide& slide)
{
    // The hue is kept and the rest replaced: 0xFFFFCC99, with a hue of 30 degrees, becomes about
    // 0xFF47331F.
    constexpr double lightness = 0.2, saturation = 0.4;
    forEachThing(slide, [&](const std::pair<int, int>& place, Shape* shape, theme_color::IShapeFillAgent& agent) {
        const std::optional<Fill> fill = agent.getForeFill();
        if (!shape || !fill || fill->kind() != drawing::FillType::Solid ||
            std::ranges::find(places, place) == places.end())
            return;
        const QRgb color = fill->color().toRgb(slide.themeAgent().interpreter());
        if (!isPale(color))
            return;
        // Made while the old fill is still there, and noted when the new one is.
        const BEAUTIFYDOCUMENT::OwnColors own(*shape);
        agent.setForeFill(Fill::solid(
            drawing::Color::fromRgb(QColor::fromHslF(QColor(color).hslHueF(), saturation, lightness).rgb())));
        own.note();
    });
}

} // namespace colored
