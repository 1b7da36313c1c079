#include "zenpando/beautify/apply/memory/covers/sketches.h"

#include "zenpando/beautify/apply/memory/covers/framed_photos.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/heaps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"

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
constexpr double pageRim = 1;    // points

QString formOf(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    return form ? form->presetName().toLower() : QString();
}

bool isShort(const Shape& words)
{
    constexpr int mostLetters = 30;
    return words.drawing().textBody()->text().size() <= mostLetters;
}

// A tank or a cloud may have a name on it. A plain box would be a card, unless it is one part of many.
enum class Among { Few, Many };

Among amongHowMany(const DrawingShapes& parts)
{
    constexpr size_t many = 4;
    return parts.size() >= many ? Among::Many : Among::Few;
}

bool canBearName(const Shape& shape, Among parts = Among::Few)
{
    const QString form = formOf(shape);
    return shape.fill() && !form.isEmpty() && (parts == Among::Many || !form.contains("rect"));
}

bool canBePart(Shape& shape)
{
    const auto holdsWords = [](const drawing::AbstractShape* leaf) {
        return leaf->isPlaceholder() || (leaf->hasText() && !(canBearName(leaf->api()) && isShort(leaf->api())));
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

bool haveSeveralForms(const DrawingShapes& parts)
{
    return std::ranges::any_of(parts,
                               [&](const auto* part) { return formOf(part->api()) != formOf(parts.front()->api()); });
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

// A band across the page, or a hill that comes in from one of its sides.
bool isGround(Shape& shape, double page, SeenRects& rects)
{
    constexpr double wide = 0.4; // of the page
    const QRectF& place = rects.of(shape);
    const bool comesIn = place.left() < pageRim || place.right() > page - pageRim;
    return place.width() > page - 2 * pageRim ||
           (comesIn && place.width() > wide * page && shape.fill() && !shape.drawing().hasText());
}

std::vector<Shape*> withoutGround(std::vector<Shape*> shapes, double page, SeenRects& rects)
{
    std::erase_if(shapes, [&](Shape* shape) { return isGround(*shape, page, rects); });
    return shapes;
}

// Bands and waves from one side of the page to the other are ornaments, unless somebody has drawn them piece by piece,
// or things in several forms that stand on them, as flowers in their bed.
bool areDrawnAcross(const std::vector<Shape*>& shapes, const DrawingShapes& parts, double page, SeenRects& rects)
{
    constexpr size_t fewest = 8;
    const auto outlined = std::ranges::count_if(
        parts, [](const auto* part) { return part->api().fill() && part->api().line().isVisible(); });
    if (parts.size() >= fewest && 2 * size_t(outlined) > parts.size())
        return true;
    const std::vector<Shape*> standing = withoutGround(shapes, page, rects);
    const DrawingShapes ofThese = collectRangeShapes(ShapeRange(standing), Collect::Leaves);
    return standing.size() < shapes.size() && ofThese.size() >= fewest && haveSeveralForms(ofThese);
}

// The end of a line may lie in an empty corner of its frame, as below the beam of a lamp. Touching it doesn't count: in
// the font of a new look the letters are a little higher.
bool bearsWords(drawing::AbstractShape& part, const Shape& words)
{
    constexpr double rim = 0.45; // of a line, above and below the middle of its letters
    const QRectF frame = seenRect(part.api());
    const std::optional<drawing::Geometry2D> geometry = part.geometry();
    QPainterPath form;
    if (geometry && frame.intersects(words.frame()))
        form = shapeToPage(part).map(geometry->outlines(part.frame().boundingRectangle(nullptr).size()).whole());
    return std::ranges::any_of(seenLines(words.drawing()), [&](QRectF place) {
        place.adjust(0, rim * place.height(), 0, -rim * place.height());
        return frame.intersects(place) && (form.isEmpty() || frame.contains(place.center()) || form.intersects(place));
    });
}

float largestLetters(const Shape& words)
{
    const TextRange range = words.textFrame().textRange();
    float largest = 0;
    for (int number = 1; number <= range.runCount(); ++number)
        largest = std::max(largest, range.run(number).font().size());
    return largest;
}

// Short texts on those of these shapes that can bear a name. The largest words are the title, wherever they stand.
class NamesOn
{
public:
    NamesOn(const DrawingShapes& parts, Among among)
    {
        for (const drawing::AbstractShape* part : parts)
            if (canBearName(part->api(), among))
                m_places.push_back(seenRect(part->api()));
    }

    bool contains(const Shape& words)
    {
        constexpr float clearly = 1.2f;
        if (m_places.empty() || words.isPlaceholder() || words.fill() || !words.drawing().hasText() || !isShort(words))
            return false;
        const QRectF place = shapeWordBounds(words);
        return std::ranges::any_of(m_places, [&](const QRectF& one) { return one.contains(place); }) &&
               largestOn(words.page()) > clearly * largestLetters(words);
    }

private:
    float largestOn(SlideBase& page)
    {
        if (m_largest == 0)
            for (const Shape* shape : page.shapes().range())
                if (isShown(*shape) && shape->drawing().hasText())
                    m_largest = std::max(m_largest, largestLetters(*shape));
        return m_largest;
    }

    std::vector<QRectF> m_places;
    float m_largest = 0; // letters of the page; 0 until somebody asks
};

// In several forms, also in a group, free on the page or standing on its lower edge, and apart from its words. The
// longer it is the more parts it has: ornaments run across the page, too. A little man of a ring and some lines is
// small.
bool isSketch(const std::vector<Shape*>& shapes, _Slide& slide, SeenRects& rects, LikeShapes& likes)
{
    const DrawingShapes parts = collectRangeShapes(ShapeRange(shapes), Collect::Leaves);
    const Among among = amongHowMany(parts);
    const bool isGroup = parts.size() > shapes.size();
    const double smallest = isGroup || haveSeveralForms(parts) ? 0.004 : 0.02; // of the page
    const double longest = isGroup || among == Among::Many ? 8 : 2.5;          // of the shorter side
    const QSizeF page = slide.size();
    const QRectF bounds = boundsOf(shapes, rects);
    const bool runsAcross = bounds.width() > page.width() - 2 * pageRim;
    const std::vector<Shape*> standing = withoutGround(shapes, page.width(), rects);
    const QSizeF drawn = (standing.empty() ? bounds : boundsOf(standing, rects)).size(); // the lawn may be wide
    const double share = drawn.width() * drawn.height() / (page.width() * page.height());
    const double aside = runsAcross ? pageRim : 0;
    NamesOn names(parts, among);
    const auto isWordOnIt = [&](Shape* shape) {
        return shape->drawing().hasText() && std::ranges::find(shapes, shape) == shapes.end() &&
               rects.of(*shape).intersects(bounds) && !names.contains(*shape) &&
               std::ranges::any_of(parts, [&](auto* part) { return bearsWords(*part, *shape); });
    };
    return share > smallest && share < largest &&
           (runsAcross
                ? areDrawnAcross(shapes, parts, page.width(), rects)
                : std::max(bounds.width(), bounds.height()) < longest * std::min(bounds.width(), bounds.height())) &&
           QRectF({}, page).adjusted(-aside, 0, aside, pageRim).contains(bounds) &&
           std::ranges::any_of(parts, [&](const auto* part) { return differ(*part, *parts.front()); }) &&
           std::ranges::none_of(slide.shapes().range(), isWordOnIt) &&
           std::ranges::all_of(shapes, [&](Shape* shape) { return likes.countFor(*shape).slides <= coverAndEnd; });
}

// Signs of one size in a row or a column.
std::vector<std::vector<Shape*>> joinRows(std::vector<std::vector<Shape*>> sketches, SeenRects& rects)
{
    constexpr double near = 6, alike = 0.2; // points, of its sides
    const auto areInLine = [&](const std::vector<Shape*>& one, const std::vector<Shape*>& other) {
        const QRectF place = boundsOf(one, rects), next = boundsOf(other, rects);
        const QPointF way = place.center() - next.center();
        return std::abs(place.width() - next.width()) < alike * place.width() &&
               std::abs(place.height() - next.height()) < alike * place.height() &&
               std::min(std::abs(way.x()), std::abs(way.y())) < near;
    };
    std::vector<std::vector<Shape*>> rows;
    while (!sketches.empty()) {
        std::vector<Shape*>& row = rows.emplace_back();
        for (const std::vector<Shape*>& sketch : takeHeap(sketches, sketches.begin(), areInLine))
            row.insert(row.end(), sketch.begin(), sketch.end());
    }
    return rows;
}

} // namespace

std::vector<std::vector<Shape*>> sketchesOn(_Slide& slide)
{
    constexpr size_t mostShapes = 100; // with more it is no sketch
    constexpr double near = 0.1;       // of its height: the foot of the light bulb has a gap above it
    std::vector<Shape*> open = slide.shapes().range().shapes();
    std::erase_if(open, [](Shape* shape) { return !canBePart(*shape); });
    if (!isFirstOrLast(slide) || open.size() > mostShapes)
        return {};
    const std::vector<Shape*> framing = framesAndCaptionsOn(slide);
    std::erase_if(open, [&](Shape* shape) { return std::ranges::find(framing, shape) != framing.end(); });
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
        std::vector<Shape*>& sketch = found.emplace_back(others.begin(), others.end());
        free.erase(others.begin(), others.end());
        const DrawingShapes leaves = collectRangeShapes(ShapeRange(sketch), Collect::Leaves);
        NamesOn names(leaves, amongHowMany(leaves));
        std::ranges::copy_if(slide.shapes().range(), std::back_inserter(sketch),
                             [&](const Shape* shape) { return names.contains(*shape); });
    }
    return joinRows(std::move(found), rects);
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

std::vector<Shape*> namesOnDrawings(_Slide& slide)
{
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    NamesOn names(leaves, Among::Few);
    std::vector<Shape*> found;
    for (const std::vector<Shape*>& sketch : sketchesOn(slide))
        std::ranges::copy_if(sketch, std::back_inserter(found), [](Shape* part) { return isPlainTextShape(part); });
    for (drawing::AbstractShape* leaf : leaves)
        if (names.contains(leaf->api()))
            found.push_back(&leaf->api());
    return found;
}
