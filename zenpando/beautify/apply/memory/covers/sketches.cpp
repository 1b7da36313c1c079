#include "zenpando/beautify/apply/memory/covers/sketches.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/heaps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QRegularExpression>

#include <algorithm>
#include <tuple>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double largest = 0.35; // of the page
constexpr int coverAndEnd = 1;   // the other one of them may show it, too

QString formOf(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    return form ? form->presetName().toLower() : QString();
}

// The name on a tank or a cloud. On a plain box it would be a card.
bool isLabelled(const Shape& shape)
{
    constexpr int mostLetters = 30;
    const QString form = formOf(shape);
    return shape.fill() && !form.isEmpty() && !form.contains("rect") &&
           shape.drawing().textBody()->text().size() <= mostLetters;
}

bool canBePart(Shape& shape)
{
    const auto holdsWords = [](const drawing::AbstractShape* leaf) {
        return leaf->isPlaceholder() || (leaf->hasText() && !isLabelled(leaf->api()));
    };
    return isShown(shape) && page_shares::shareOfPage(shape) < largest && !shape.drawing().isPicture() &&
           std::ranges::none_of(collectRangeShapes(ShapeRange({&shape}), Collect::Leaves), holdsWords);
}

QRectF boundsOf(const std::vector<Shape*>& parts, SeenRects& rects)
{
    QRectF bounds;
    for (Shape* part : parts)
        bounds |= rects.of(*part);
    return bounds;
}

// Bars of a chart have gaps between them.
std::vector<Shape*> takeParts(std::vector<Shape*>& open, SeenRects& rects)
{
    constexpr double near = 4; // points
    return takeHeap(open, open.begin(), [&](Shape* one, Shape* other) {
        const QRectF &place = rects.of(*one), &next = rects.of(*other);
        const double gap = std::max(near, std::min({place.width(), place.height(), next.width(), next.height()}) / 3);
        return next.intersects(place.adjusted(-gap, -gap, gap, gap));
    });
}

// Dots and bars of an ornament are all alike. A part of another form, size or way round shows that somebody has drawn
// something.
bool differ(const drawing::AbstractShape& one, const drawing::AbstractShape& other)
{
    constexpr double near = 1; // points
    const auto look = [](const Shape& shape) {
        return std::tuple(formOf(shape), shape.horizontalFlip(), shape.verticalFlip(), qRound(shape.rotation()));
    };
    const QSizeF size = one.api().frame().size() - other.api().frame().size();
    return std::max(std::abs(size.width()), std::abs(size.height())) > near || look(one.api()) != look(other.api());
}

// Bands and waves from one side of the page to the other are ornaments, unless somebody has drawn them piece by piece.
bool areOutlined(const DrawingShapes& parts)
{
    constexpr size_t fewest = 8;
    const auto outlined = std::ranges::count_if(
        parts, [](const auto* part) { return part->api().fill() && part->api().line().isVisible(); });
    return parts.size() >= fewest && 2 * size_t(outlined) > parts.size();
}

// In several forms, also in a group, free on the page or standing on its lower edge, and apart from its words. The
// longer it is the more parts it has: ornaments run across the page, too. A little man of a ring and some lines is
// small.
bool isSketch(const std::vector<Shape*>& shapes, _Slide& slide, SeenRects& rects, LikeShapes& likes)
{
    constexpr size_t many = 4;
    const DrawingShapes parts = collectRangeShapes(ShapeRange(shapes), Collect::Leaves);
    const bool isGroup = parts.size() > shapes.size();
    const bool isMixed = std::ranges::any_of(
        parts, [&](const auto* part) { return formOf(part->api()) != formOf(parts.front()->api()); });
    const double smallest = isMixed || isGroup ? 0.004 : 0.02;        // of the page
    const double longest = isGroup || parts.size() >= many ? 5 : 2.5; // of the shorter side
    constexpr double rim = 1;                                         // points
    const QSizeF page = slide.size();
    const QRectF bounds = boundsOf(shapes, rects);
    const double share = bounds.width() * bounds.height() / (page.width() * page.height());
    const bool runsAcross = bounds.width() > page.width() - 2 * rim;
    const double aside = runsAcross ? rim : 0;
    const auto isWordOnIt = [&](Shape* shape) {
        return shape->drawing().hasText() && std::ranges::find(shapes, shape) == shapes.end() &&
               rects.of(*shape).intersects(bounds);
    };
    return share > smallest && share < largest &&
           (runsAcross
                ? areOutlined(parts)
                : std::max(bounds.width(), bounds.height()) < longest * std::min(bounds.width(), bounds.height())) &&
           QRectF({}, page).adjusted(-aside, 0, aside, rim).contains(bounds) &&
           std::ranges::any_of(parts, [&](const auto* part) { return differ(*part, *parts.front()); }) &&
           std::ranges::none_of(slide.shapes().range(), isWordOnIt) &&
           std::ranges::all_of(shapes, [&](Shape* shape) { return likes.countFor(*shape).slides <= coverAndEnd; });
}

} // namespace

std::vector<std::vector<Shape*>> sketchesOn(_Slide& slide)
{
    constexpr size_t mostShapes = 100; // with more it is no sketch
    constexpr double near = 0.1;       // of its height: the foot of the light bulb has a gap above it
    std::vector<Shape*> open = slide.shapes().range().shapes();
    std::erase_if(open, [](Shape* shape) { return !canBePart(*shape); });
    if ((slide.index() != 1 && slide.index() != slide.presentation().slides().count()) || open.size() > mostShapes)
        return {};
    std::vector<Shape*> free = open; // of other sketches
    std::vector<std::vector<Shape*>> found;
    LikeShapes likes;
    SeenRects rects;
    while (!open.empty()) {
        const std::vector<Shape*> parts = takeParts(open, rects);
        if (!isSketch(parts, slide, rects, likes))
            continue;
        const QRectF bounds = boundsOf(parts, rects);
        const double reach = near * bounds.height();
        const auto others = std::ranges::stable_partition(free, [&](Shape* shape) {
            return !rects.of(*shape).intersects(bounds.adjusted(-reach, -reach, reach, reach));
        });
        found.emplace_back(others.begin(), others.end());
        free.erase(others.begin(), others.end());
    }
    return found;
}

std::vector<Shape*> signsOn(_Slide& slide)
{
    constexpr double smallest = 0.002; // of the page
    static const QRegularExpression speaking(
        "^(star|irregularseal|heart|sun|moon|lightning|cloud|smiley|teardrop|nosmoking|gear|funnel|math|plus|can|cube|"
        "ribbon)|scroll|arrow|callout");
    LikeShapes likes;
    std::vector<Shape*> signs = slide.shapes().range().shapes();
    std::erase_if(signs, [&](Shape* shape) {
        return !isShown(*shape) || shape->isPlaceholder() || !speaking.match(formOf(*shape)).hasMatch() ||
               page_shares::shareOfPage(*shape) < smallest || likes.countFor(*shape).slides > coverAndEnd;
    });
    return signs;
}
