#include "zenpando/beautify/apply/memory/covers/sketches.h"

#include "zenpando/beautify/apply/memory/covers/framed_photos.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/heaps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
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
#include <optional>
#include <set>
#include <tuple>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double largest = 0.35; // of the page
constexpr int coverAndEnd = 1;   // the other one of them may show it, too
constexpr double pageRim = 1;    // points

// Covers, ends, and what opens a chapter: there a look has art of its own.
bool hasFewWords(_Slide& slide)
{
    constexpr int fewLetters = 100;
    if (isFirstOrLast(slide) || hasHeadingLayout(slide))
        return true;
    int letters = 0;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        letters += leaf->hasText() ? int(leaf->textBody()->text().simplified().size()) : 0;
    return letters <= fewLetters;
}

bool isComb(const DrawingShapes& parts);

double largestOf(const DrawingShapes& parts)
{
    constexpr double comb = 0.6; // which fills a side of a cover
    return isComb(parts) ? comb : largest;
}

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
    const DrawingShapes parts = collectRangeShapes(ShapeRange({&shape}), Collect::Leaves);
    return isShown(shape) && page_shares::shareOfPage(shape) < largestOf(parts) && !shape.drawing().isPicture() &&
           std::ranges::none_of(parts, holdsWords);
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

bool haveSeveralColors(const DrawingShapes& parts)
{
    constexpr int apart = 64; // of 255
    std::optional<QRgb> first;
    return std::ranges::any_of(parts, [&](const drawing::AbstractShape* part) {
        const Shape& shape = part->api();
        const std::optional<QRgb> color = plainColor(shape.fill(), shape.page().themeAgent().interpreter());
        if (!first)
            first = color;
        return color && differenceBetween(*color, *first) > apart;
    });
}

// Of equal pieces with gaps between them, as a heart of little squares. Those of an ornament stand in full rows.
bool areMosaic(const DrawingShapes& parts, size_t fewest)
{
    std::set<int> columns, rows;
    for (const drawing::AbstractShape* part : parts) {
        columns.insert(qRound(part->api().left()));
        rows.insert(qRound(part->api().top()));
    }
    const size_t places = columns.size() * rows.size();
    return parts.size() >= fewest && parts.size() < places && 2 * parts.size() >= places;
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

// Equal cells in several colours, such as a honeycomb: somebody has drawn it also where it runs off the page.
bool isComb(const DrawingShapes& parts)
{
    constexpr size_t fewest = 3;
    return parts.size() >= fewest && haveSeveralColors(parts) &&
           std::ranges::none_of(parts, [&](const auto* part) { return differ(*part, *parts.front()); });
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

// Somebody has drawn something of them. A few cells of a comb do where a look would have more art.
bool areUnlike(const DrawingShapes& parts, bool isAllArt)
{
    const size_t fewestPieces = isAllArt ? 3 : 12;
    return std::ranges::any_of(parts, [&](const auto* part) { return differ(*part, *parts.front()); }) ||
           haveSeveralColors(parts) || areMosaic(parts, fewestPieces);
}

// Bands and waves from one side of the page to the other are ornaments, unless somebody has drawn them piece by piece,
// or things in several forms that stand on them, as flowers in their bed or a boat on its wave.
bool areDrawnAcross(const std::vector<Shape*>& shapes, const DrawingShapes& parts, double page, SeenRects& rects)
{
    constexpr size_t fewest = 8;
    const auto outlined = std::ranges::count_if(
        parts, [](const auto* part) { return part->api().fill() && part->api().line().isVisible(); });
    if (parts.size() >= fewest && 2 * size_t(outlined) > parts.size())
        return true;
    const std::vector<Shape*> standing = withoutGround(shapes, page, rects);
    const DrawingShapes ofThese = collectRangeShapes(ShapeRange(standing), Collect::Leaves);
    return standing.size() < shapes.size() && haveSeveralForms(ofThese);
}

// The art of a look comes in from the edges. Of what somebody has drawn only a few parts get there, but all may stand
// on the lower one.
bool staysOnPage(const DrawingShapes& parts, const QSizeF& page)
{
    if (isComb(parts))
        return true;
    constexpr int few = 4; // one of so many
    const QRectF room = QRectF({}, page).adjusted(0, 0, 0, pageRim);
    return few * std::ranges::count_if(parts, [&](auto* part) { return !room.contains(seenRect(part->api())); }) <=
           std::ssize(parts);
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

// Hills side by side, none of them a band across the page.
bool isLandscape(const std::vector<Shape*>& shapes, const QSizeF& page, SeenRects& rects)
{
    constexpr size_t fewest = 3;
    constexpr double widest = 0.6, highest = 0.6; // of the page
    const QRectF bounds = boundsOf(shapes, rects);
    return shapes.size() >= fewest && bounds.width() > page.width() - 2 * pageRim &&
           bounds.height() < highest * page.height() && bounds.bottom() > page.height() - 2 * pageRim &&
           std::ranges::all_of(shapes, [&](Shape* shape) { return rects.of(*shape).width() < widest * page.width(); });
}

// The longer it is the more parts it has: ornaments run across the page, too. A little man of a ring and some lines is
// small.
bool hasSizeOfSketch(const std::vector<Shape*>& shapes, const DrawingShapes& parts, const QSizeF& page,
                     SeenRects& rects, double smallest)
{
    const bool hasMany = parts.size() > shapes.size() || amongHowMany(parts) == Among::Many;
    const double longest = hasMany ? 8 : 2.5; // of the shorter side
    const QRectF bounds = boundsOf(shapes, rects);
    const std::vector<Shape*> standing = withoutGround(shapes, page.width(), rects);
    const QSizeF drawn = (standing.empty() ? bounds : boundsOf(standing, rects)).size(); // the lawn may be wide
    const double share = drawn.width() * drawn.height() / (page.width() * page.height());
    if (isLandscape(shapes, page, rects))
        return true;
    if (share <= smallest || share >= largestOf(parts))
        return false;
    if (bounds.width() > page.width() - 2 * pageRim)
        return areDrawnAcross(shapes, parts, page.width(), rects) &&
               staysOnPage(collectRangeShapes(ShapeRange(standing), Collect::Leaves), page);
    return staysOnPage(parts, page) &&
           std::max(bounds.width(), bounds.height()) < longest * std::min(bounds.width(), bounds.height());
}

// But for lines, such as that below a title.
bool areAllArt(const std::vector<Shape*>& shapes, _Slide& slide, SeenRects& rects)
{
    constexpr double thick = 8; // points
    return std::ranges::all_of(slide.shapes().range(), [&](Shape* shape) {
        const QSizeF size = rects.of(*shape).size();
        return std::ranges::find(shapes, shape) != shapes.end() || shape->isPlaceholder() || !isDrawnOnly(*shape) ||
               std::min(size.width(), size.height()) < thick;
    });
}

// Somebody has drawn it on this slide, apart from its words.
bool isApartFromWords(const std::vector<Shape*>& shapes, _Slide& slide, SeenRects& rects, LikeShapes& likes,
                      double smallest)
{
    const DrawingShapes parts = collectRangeShapes(ShapeRange(shapes), Collect::Leaves);
    const int mostLikes = isFirstOrLast(slide) ? coverAndEnd : 0;
    const QRectF bounds = boundsOf(shapes, rects);
    NamesOn names(parts, amongHowMany(parts));
    const auto isWordOnIt = [&](Shape* shape) {
        return shape->drawing().hasText() && std::ranges::find(shapes, shape) == shapes.end() &&
               rects.of(*shape).intersects(bounds) && !names.contains(*shape) &&
               std::ranges::any_of(parts, [&](auto* part) { return bearsWords(*part, *shape); });
    };
    return hasSizeOfSketch(shapes, parts, slide.size(), rects, smallest) &&
           std::ranges::none_of(slide.shapes().range(), isWordOnIt) &&
           std::ranges::all_of(shapes, [&](Shape* shape) { return likes.countFor(*shape).slides <= mostLikes; });
}

bool isSketch(const std::vector<Shape*>& shapes, _Slide& slide, SeenRects& rects, LikeShapes& likes, double smallest)
{
    return areUnlike(collectRangeShapes(ShapeRange(shapes), Collect::Leaves), areAllArt(shapes, slide, rects)) &&
           isApartFromWords(shapes, slide, rects, likes, smallest);
}

double smallestSketchOf(const std::vector<Shape*>& shapes) // of the page
{
    const DrawingShapes parts = collectRangeShapes(ShapeRange(shapes), Collect::Leaves);
    return parts.size() > shapes.size() || haveSeveralForms(parts) || haveSeveralColors(parts) ? 0.004 : 0.02;
}

bool areInLine(const std::vector<Shape*>& one, const std::vector<Shape*>& other, SeenRects& rects)
{
    constexpr double near = 6, alike = 0.4; // points, of the larger side
    const QRectF place = boundsOf(one, rects), next = boundsOf(other, rects);
    const QPointF way = place.center() - next.center();
    return std::abs(place.width() - next.width()) < alike * std::max(place.width(), next.width()) &&
           std::abs(place.height() - next.height()) < alike * std::max(place.height(), next.height()) &&
           std::min(std::abs(way.x()), std::abs(way.y())) < near;
}

// Signs of one size in a row or a column.
std::vector<std::vector<Shape*>> joinRows(std::vector<std::vector<Shape*>> sketches, SeenRects& rects)
{
    std::vector<std::vector<Shape*>> rows;
    while (!sketches.empty()) {
        std::vector<Shape*>& row = rows.emplace_back();
        const auto inRow = [&](const auto& one, const auto& other) { return areInLine(one, other, rects); };
        for (const std::vector<Shape*>& sketch : takeHeap(sketches, sketches.begin(), inRow))
            row.insert(row.end(), sketch.begin(), sketch.end());
    }
    return rows;
}

// With all that lies on them or next to them, as the foot of a light bulb and the steam above a cup, or the sun high
// above the hills.
std::vector<Shape*> takeWhole(const std::vector<Shape*>& parts, std::vector<Shape*>& free, SeenRects& rects)
{
    constexpr double near = 0.1, above = 0.35; // of its height
    const QRectF bounds = boundsOf(parts, rects);
    const bool isWide = bounds.width() > parts.front()->page().size().width() - 2 * pageRim;
    const auto around = [&](double reach) { return bounds.adjusted(-reach, -reach, reach, reach); };
    const QRectF close = around(near * bounds.height());
    const QRectF room = around(above * (isWide ? bounds.width() : bounds.height()));
    const auto others = std::ranges::stable_partition(
        free, [&](Shape* shape) { return !rects.of(*shape).intersects(close) && !room.contains(rects.of(*shape)); });
    std::vector<Shape*> whole(others.begin(), others.end());
    free.erase(others.begin(), others.end());
    return whole;
}

void addNames(std::vector<Shape*>& sketch, _Slide& slide)
{
    const DrawingShapes leaves = collectRangeShapes(ShapeRange(sketch), Collect::Leaves);
    NamesOn names(leaves, amongHowMany(leaves));
    std::ranges::copy_if(slide.shapes().range(), std::back_inserter(sketch),
                         [&](const Shape* shape) { return names.contains(*shape); });
}

} // namespace

std::vector<std::vector<Shape*>> sketchesOn(_Slide& slide)
{
    constexpr size_t mostShapes = 400;      // with more it would take too long to see what lies together
    constexpr double smallestInRow = 0.001; // of the page
    std::vector<Shape*> open = slide.shapes().range().shapes();
    std::erase_if(open, [](Shape* shape) { return !canBePart(*shape); });
    if (open.empty() || open.size() > mostShapes || !hasFewWords(slide))
        return {};
    const std::vector<Shape*> framing = framesAndCaptionsOn(slide);
    std::erase_if(open, [&](Shape* shape) { return std::ranges::find(framing, shape) != framing.end(); });
    std::vector<Shape*> free = open; // of other sketches
    std::vector<std::vector<Shape*>> found, others;
    LikeShapes likes(isFirstOrLast(slide) ? std::vector<_Slide*>() : slidesWithArtLike(slide));
    SeenRects rects;
    while (!open.empty()) {
        const std::vector<Shape*> parts = takeParts(open, rects);
        if (isSketch(parts, slide, rects, likes, smallestSketchOf(parts)))
            found.push_back(takeWhole(parts, free, rects));
        else
            others.push_back(parts);
    }
    const auto isInRow = [&](const std::vector<Shape*>& one) { // a disc is a sun beside a house and a tree
        return std::ranges::any_of(found, [&](const auto& sketch) { return areInLine(one, sketch, rects); }) &&
               isApartFromWords(one, slide, rects, likes, smallestInRow);
    };
    for (const std::vector<Shape*>& one : others)
        if (isInRow(one))
            found.push_back(takeWhole(one, free, rects));
    for (std::vector<Shape*>& sketch : found)
        addNames(sketch, slide);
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
