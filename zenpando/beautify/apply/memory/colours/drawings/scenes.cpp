/*
 * Finds drawings that stand on a large ground of their own, and grey parts that belong to things
 * already kept. For each ground, scenesAmong gathers what has its centre on it and accepts the
 * whole if the things of another hue are scattered or manifold, or if white lines mark it out.
 * Only then are samples of a key added from beside it. Results point into the caller's vectors,
 * and things are told apart by address, so the lists passed together must share their elements.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/scenes.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include <QColor>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace colored
{

namespace
{

// They take far more rows and columns than a grid of as many would.
bool areScattered(const Things& things)
{
    constexpr double farMore = 1.5;
    const auto linesOf = [&](auto&& middleOf, auto&& sizeOf) {
        std::vector<double> lines;
        // A middle opens a new line unless it is within half the thing's own size of one that is
        // there, so things slightly out of line still share a row or column.
        for (const Thing* one : things)
            if (std::ranges::none_of(
                    lines, [&](double line) { return std::abs(line - middleOf(one->frame)) < sizeOf(one->frame) / 2; }))
                lines.push_back(middleOf(one->frame));
        return double(lines.size());
    };
    const double columns = linesOf([](const QRectF& frame) { return frame.center().x(); },
                                   [](const QRectF& frame) { return frame.width(); });
    const double rows = linesOf([](const QRectF& frame) { return frame.center().y(); },
                                [](const QRectF& frame) { return frame.height(); });
    // Four things in a grid of two by two take 2 * 2 = 4, less than 6, and are in order. Four that
    // each have their own row and column take 16 and are scattered. An empty list would pass, so
    // the caller asks for a number first.
    return columns * rows >= farMore * double(things.size());
}

// One that runs to the edge of the page is a part of it.
bool isGround(const Thing& thing, const Dress& dress, const QSizeF& page)
{
    // The page is drawn in by a point on each side, so a ground that touches an edge fails. What
    // passes has a ground paint, which scenesAmong then reads unchecked.
    return QRectF({}, page).adjusted(1, 1, -1, -1).contains(thing.frame) && !thing.isOfTable() && thing.isLarge &&
           thing.text.trimmed().isEmpty() && thing.ground && !dress.has(thing.ground->color);
}

// Cards come in sets, and what is on them does.
bool isManifold(const Thing& area, const Things& on, const std::vector<Thing>& things)
{
    constexpr size_t fewestSizes = 3;
    const auto areEqual = [](const Thing& one, const Thing& other) { return one.isLike(other); };
    // One other area like this one is enough to make it a card of a set, however varied the things
    // on it are.
    return countKinds(on, areEqual) >= fewestSizes && std::ranges::none_of(things, [&](const Thing& other) {
               return &other != &area && !other.isOfTable() && other.ground && area.isLike(other);
           });
}

// The lanes of a pool, the lines of a pitch: white, and as long or as wide as it is.
bool isMarkedOut(const Thing& area, const Things& on)
{
    constexpr ptrdiff_t fewest = 3;
    constexpr double nearly = 0.9, white = 0.97;
    // A marking has a line and no ground, so a white bar with a fill doesn't count. The area
    // itself is in the list too, and is left out by the same check.
    const auto isMarking = [&](const Thing* line) {
        return !line->ground && line->stroke && line->stroke->isPicked && holds(area, *line) &&
               QColor(line->stroke->color).lightnessF() >= white &&
               (line->frame.width() >= nearly * area.frame.width() ||
                line->frame.height() >= nearly * area.frame.height());
    };
    return area.fill && area.fill->isPicked && isColored(area.fill->color) &&
           std::ranges::count_if(on, isMarking) >= fewest;
}

// Beside it, with the colours of what they explain.
void addKeys(const std::vector<Thing>& things, Things& scene)
{
    constexpr double largest = 60; // points
    constexpr int mostLetters = 2;
    // The scene must start with its ground, which is skipped: a shape in the colour of the ground
    // alone explains nothing. The copy is taken before samples are added, so one sample can't
    // bring in another.
    const Things onIt(scene.begin() + 1, scene.end());
    const auto isExplained = [&](const Thing& thing) {
        return std::ranges::any_of(onIt, [&](const Thing* part) {
            const std::optional<Paint>& paint = part->ground ? part->ground : part->stroke;
            return paint && paint->color == thing.ground->color;
        });
    };
    for (const Thing& thing : things)
        if (thing.ground && !thing.isOfTable() && thing.text.trimmed().size() <= mostLetters &&
            thing.frame.width() <= largest && thing.frame.height() <= largest &&
            std::ranges::find(scene, &thing) == scene.end() && isExplained(thing))
            scene.push_back(&thing);
}

// One of several equal areas that lie edge to edge, as behind the steps of a plan.
bool isLane(const Thing& area, const std::vector<Thing>& things)
{
    // Rectangles that only share an edge don't intersect, so the frame is widened by a point to
    // find neighbours that touch.
    return std::ranges::any_of(things, [&](const Thing& other) {
        return &other != &area && !other.isOfTable() && other.ground && other.text.trimmed().isEmpty() &&
               other.isLike(area) && other.frame.adjusted(-1, -1, 1, 1).intersects(area.frame);
    });
}

} // namespace

std::vector<Things> scenesAmong(const std::vector<Thing>& things, const Dress& dress, const QSizeF& page)
{
    constexpr size_t fewest = 3;
    std::vector<Things> scenes;
    for (const Thing& area : things) {
        if (!isGround(area, dress, page) || isLane(area, things))
            continue;
        Things apart, all{&area};
        for (const Thing& thing : things) {
            // The centre is enough, so a thing that sticks out over the edge of a map still
            // belongs to it.
            if (&thing == &area || thing.isOfTable() || !area.frame.contains(thing.frame.center()))
                continue;
            all.push_back(&thing);
            // Things in the hue of the ground, or without a fill, stay in the scene but don't help
            // to prove that it is one.
            if (thing.fill && hasOtherHue(thing.fill->color, area.ground->color))
                apart.push_back(&thing);
        }
        // The lines of a pitch have no need of a fill, so isMarkedOut is asked about all things
        // and without the least number of things apart.
        if ((apart.size() >= fewest && (areScattered(apart) || isManifold(area, apart, things))) ||
            isMarkedOut(area, all))
            addKeys(things, scenes.emplace_back(std::move(all)));
    }
    return scenes;
}

Things greysBeside(const Things& kept, const std::vector<Thing>& content, const std::vector<Thing>& things)
{
    const auto isBare = [&](const Thing& thing) {
        return thing.ground && thing.text.trimmed().isEmpty() &&
               std::ranges::none_of(things, [&](const Thing& words) { return words.isCaptionOf(thing); });
    };
    // The grey must touch the part, or nearly so. Equal shapes side by side are a row, and a shape
    // that lies on another is no continuation of it, so both are left out.
    const auto goesOnFrom = [&](const Thing& grey, const Thing& part) {
        return grey.frame.adjusted(-1, -1, 1, 1).intersects(part.frame) && !grey.isLike(part) && !holds(grey, part) &&
               !holds(part, grey) && isBare(part);
    };
    Things greys;
    // Only what was kept before is compared, not the greys found here. A grey that touches nothing
    // but another grey isn't added.
    for (const Thing& grey : content)
        if (grey.ground && !isColored(grey.ground->color) && isBare(grey) &&
            std::ranges::find(kept, &grey) == kept.end() &&
            std::ranges::any_of(kept, [&](const Thing* part) { return goesOnFrom(grey, *part); }))
            greys.push_back(&grey);
    return greys;
}

} // namespace colored
