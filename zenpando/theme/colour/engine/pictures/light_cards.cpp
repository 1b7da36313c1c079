#include "zenpando/theme/colour/engine/pictures/light_cards.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/pictures/cards.h"
#include "zenpando/theme/colour/engine/pictures/cutouts.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/melted_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_halos.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/picture_rows.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <iterator>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

// In a row with another one, or so near that its card would touch them and one card suits both.
bool areNeighbours(const Shape& one, Shape& other)
{
    constexpr double mostly = 0.75; // of a common card
    const auto areaOf = [](const QRectF& frame) { return frame.width() * frame.height(); };
    const QRectF first = one.frame(), second = other.frame();
    if (areInOneRow(one, other))
        return !hasOwnGround(other.drawing());
    return std::abs(distanceBetween(first, second)) < mostAir &&
           areaOf(first) + areaOf(second) > mostly * areaOf(first | second);
}

// Else a card would end closer to what is seen of it than its own white does.
bool fillsFrame(const Shape& picture)
{
    constexpr double mostly = 0.8; // of its sides
    const QRectF painted = paintedPart(withoutNearlyWhite(paintAlone(picture)));
    return std::min(painted.width(), painted.height()) >= mostly;
}

// Its own card would be the odd one out among photos that need none, unless one holds them all.
bool isCloseToPhotos(Shape& picture)
{
    return isOpaquePicture(picture.drawing()) && isNearPhotos(picture) && fillsFrame(picture) &&
           !isSquareCode(paintAlone(picture)) &&
           std::ranges::none_of(opaquePicturesBut({&picture}), [&](const drawing::AbstractShape* leaf) {
               return areNeighbours(picture, leaf->api());
           });
}

// A window of a program is seen to end where the bar at its edge does, as the other pictures in its row do.
bool isWindowAmong(const DrawingShapes& others, const Shape& picture)
{
    return std::ranges::any_of(
               others, [&](const drawing::AbstractShape* leaf) { return isNearlyInRow(picture, leaf->api()); }) &&
           hasBarAtEdge(paintAlone(picture));
}

// Others beside them would look forgotten.
std::vector<Shape*> withNeighbours(std::vector<Shape*> pictures)
{
    const std::vector<Shape*> own = pictures;
    DrawingShapes others = opaquePicturesBut(pictures);
    for (size_t known = 0; known < pictures.size(); ++known)
        std::erase_if(others, [&](const drawing::AbstractShape* leaf) {
            const bool isBeside = areNeighbours(*pictures[known], leaf->api());
            if (isBeside)
                pictures.push_back(&leaf->api());
            return isBeside;
        });
    const bool isLeftOut = std::ranges::any_of(others, [&](const drawing::AbstractShape* leaf) {
        return std::ranges::any_of(pictures, [&](const Shape* one) { return isNearlyInRow(*one, leaf->api()); });
    });
    return isLeftOut ? own : pictures;
}

struct OnGround {
    Shape* picture;
    QRgb ground;
};

// Some lie on a light panel.
std::vector<OnGround> darkGroundsBehind(const std::vector<Shape*>& pictures)
{
    std::vector<OnGround> found;
    SlideBase& page = pictures.front()->page();
    SlideGrounds grounds(page, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!isShown(shape))
            continue;
        if (std::ranges::find(pictures, &shape) != pictures.end())
            if (const std::optional<QColor> ground = grounds.behind(shape.frame());
                ground && drawing::contrast(ground->rgb(), 0xFFFFFFFF) >= drawing::visibleContrast)
                found.push_back({&shape, ground->rgb()});
        grounds.add(shape);
    }
    return found;
}

std::vector<Shape*> picturesOf(const std::vector<OnGround>& onDark)
{
    std::vector<Shape*> pictures;
    std::ranges::transform(onDark, std::back_inserter(pictures), &OnGround::picture);
    return pictures;
}

std::vector<Shape*> thoseOnDark(const std::vector<Shape*>& pictures)
{
    return picturesOf(darkGroundsBehind(pictures));
}

// As it is, or cut out of its white: null for what would look worse with a halo than on a card.
std::optional<QImage> pixelsForHalo(Shape& picture)
{
    if (suitsHalo(picture, paintAlone(picture)))
        return QImage();
    const QImage thing = cutOutOfWhite(picture);
    return !thing.isNull() && suitsHalo(picture, thing) ? std::optional(thing) : std::nullopt;
}

// Seen as one of a kind with it, or so near that they share a card.
bool areSeenTogether(const Shape& one, const Shape& other)
{
    return isNearlyInRow(one, other) || isNearlyInColumn(one, other) ||
           distanceBetween(one.frame(), other.frame()) < nearCards;
}

// Their own white is no glaring block for them alone, but a box beside what is cut out.
std::vector<OnGround> othersOnWhite(const std::vector<Shape*>& pictures)
{
    constexpr double half = 0.5; // of the rim
    constexpr int soiled = 2;    // pixels at the very edge, in files that lose details
    const auto hasWhiteRim = [](const Shape& picture) {
        const QImage alone = paintAlone(picture);
        return endsInWhite(alone.copy(alone.rect().adjusted(soiled, soiled, -soiled, -soiled)), half);
    };
    std::vector<Shape*> others;
    for (const drawing::AbstractShape* leaf : opaquePicturesBut(pictures))
        if (Shape& other = leaf->api(); canHaveRim(other) && !other.line().isVisible() && hasWhiteRim(other))
            others.push_back(&other);
    return others.empty() ? std::vector<OnGround>() : darkGroundsBehind(others);
}

// Those that still need cards. Pictures that are seen together have halos all, or none.
std::vector<Shape*> withoutHaloed(std::vector<OnGround> onDark)
{
    std::vector<Shape*> pictures = picturesOf(onDark);
    std::vector<std::pair<Shape*, QImage>> solid;
    std::vector<Shape*> others;
    const auto sort = [&](Shape* picture) {
        if (const std::optional<QImage> pixels = pixelsForHalo(*picture))
            solid.emplace_back(picture, *pixels);
        else
            others.push_back(picture);
    };
    std::ranges::for_each(pictures, sort);
    if (solid.empty())
        return pictures;
    const std::vector<OnGround> beside = othersOnWhite(pictures);
    std::ranges::for_each(picturesOf(beside), sort);
    onDark.insert(onDark.end(), beside.begin(), beside.end());
    for (size_t known = 0; known < others.size(); ++known)
        std::erase_if(solid, [&](const auto& one) {
            const bool isFellow = areSeenTogether(*one.first, *others[known]);
            if (isFellow)
                others.push_back(one.first);
            return isFellow;
        });
    // What was cut out of white ends less cleanly than what its user has cut out.
    const auto isSeenWithoutHalo = [&](const Shape* picture) {
        const auto known = std::ranges::find(onDark, picture, &OnGround::picture);
        return known != onDark.end() && isOutlineSeen(paintAlone(*picture), known->ground);
    };
    for (const auto& [picture, pixels] : solid)
        if (pixels.isNull() || showPixels(*picture, pixels)) {
            if (!pixels.isNull() || !isSeenWithoutHalo(picture))
                layHalo(*picture);
            std::erase(pictures, picture);
        }
    return pictures;
}

// On white among photos that fill their frames, they are blocks as these are. Where their white begins higher here than
// there, the row would look torn: one sheet lies behind all of it, as the page did, or else behind those side by side.
void levelAmongPhotos(const std::vector<Shape*>& onWhite)
{
    const auto isInRow = [&](const Shape& picture) {
        return std::ranges::any_of(onWhite, [&](const Shape* one) { return isNearlyInRow(*one, picture); });
    };
    const auto endAlike = [](const QRectF& one, const QRectF& other) {
        constexpr double seen = 8; // points
        return std::max(std::abs(one.top() - other.top()), std::abs(one.bottom() - other.bottom())) < seen;
    };
    const auto isUneven = [&](const Shape* one) {
        return std::ranges::any_of(onWhite, [&](const Shape* other) {
            return isNearlyInRow(*one, *other) &&
                   (!areInOneRow(*one, *other) || !endAlike(one->frame(), other->frame()));
        });
    };
    if (std::ranges::none_of(onWhite, isUneven))
        return;
    std::vector<Shape*> row = onWhite;
    for (const drawing::AbstractShape* leaf : opaquePicturesBut(onWhite))
        if (isInRow(leaf->api()))
            row.push_back(&leaf->api());
    for (const auto* pictures : {&std::as_const(row), &onWhite}) {
        Cards cards(*pictures);
        cards.joinAll();
        if (cards.isOne())
            return cards.lay();
    }
}

} // namespace

void layCardsBehind(std::vector<Shape*> pictures)
{
    std::erase_if(pictures, [](const Shape* picture) { return !canHaveRim(*picture); });
    if (!pictures.empty())
        pictures = withoutHaloed(darkGroundsBehind(pictures));
    const auto amongPhotos =
        std::ranges::stable_partition(pictures, [](Shape* picture) { return !isOneOfPhotos(*picture); });
    levelAmongPhotos({amongPhotos.begin(), amongPhotos.end()});
    pictures.erase(amongPhotos.begin(), amongPhotos.end());
    if (!pictures.empty())
        std::erase_if(pictures, [others = opaquePicturesBut(pictures)](const Shape* picture) {
            return isWindowAmong(others, *picture);
        });
    if (std::ranges::all_of(pictures, [](Shape* picture) { return isCloseToPhotos(*picture); }))
        return;
    std::vector<Shape*> onDark = thoseOnDark(withNeighbours(pictures));
    if (onDark.empty())
        return;
    // A neighbour that is seen without one, where no common card holds it.
    const auto isNeedless = [&, first = Cards(onDark), all = onDark](const Shape* picture) {
        return std::ranges::find(pictures, picture) == pictures.end() && first.isAlone(*picture) &&
               std::ranges::none_of(
                   all, [&](const Shape* other) { return other != picture && areInOneRow(*other, *picture); });
    };
    std::erase_if(onDark, isNeedless);
    if (!onDark.empty())
        Cards(onDark).lay();
}

} // namespace theme_color
