/*
 * Exchanges what stands left on a slide with what stands right, where one half is mostly a figure
 * and the other mostly text. contentOf sorts the shapes into those that move and those that stay;
 * sidesOf parts the moving ones at a gap, and weigh then measures figures and letters, which the
 * later tests read. exchangedSpan gives the new outer ends, and each side shifts as one piece, so
 * no shape changes its size. An Item keeps its shape's number on the slide, which also indexes the
 * frames handed back. One failed test gives back no frames at all.
 */
#include "zenpando/beautify/apply/rearranging/sides.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/layout/arrangement.h"
#include "zenpando/beautify/apply/rearranging/blocks.h"
#include "zenpando/beautify/apply/rearranging/free_room.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Item {
    int number; // of its shape
    QRectF place;
};

struct Side {
    std::vector<Item> items;
    QRectF place;
    QRectF frame; // with the room that its texts leave free
    int letters = 0;
    double figure = 0;  // the largest picture, chart or table, as a share of the place
    double figures = 0; // all of them

    void add(const Item& item)
    {
        items.push_back(item);
        place |= item.place;
    }
};

double areaOf(const QRectF& place)
{
    return place.width() * place.height();
}

bool isFigure(const drawing::AbstractShape& leaf)
{
    Shape& shape = leaf.api();
    return leaf.isPicture() || shape.table() || shape.hasChart() == TriTrue ||
           shape.type() == ShapeType::EmbeddedObject;
}

// Goes down to the leaves of groups, so a picture grouped with its caption counts as a figure and
// the caption as letters. Must run once the sides are parted, as the shares are of their final
// places.
void weigh(Side& side, const std::vector<Shape*>& shapes)
{
    double largest = 0, all = 0;
    for (const Item& item : side.items) {
        side.frame |= shapes[size_t(item.number)]->frame();
        for (const drawing::AbstractShape* leaf :
             collectRangeShapes(ShapeRange({shapes[size_t(item.number)]}), Collect::Leaves)) {
            if (isFigure(*leaf)) {
                const double area = areaOf(leaf->api().frame());
                largest = std::max(largest, area);
                all += area;
                // The words of a table aren't added to the letters, or a full table could pass for
                // the text side.
                continue;
            }
            side.letters += leaf->hasText() ? leaf->textBody()->text().simplified().size() : 0;
        }
    }
    // The 1.0 keeps a side without any area from dividing by zero.
    side.figure = largest / std::max(1.0, areaOf(side.place));
    side.figures = all / std::max(1.0, areaOf(side.place));
}

// Parted by the widest gap that runs through all of them.
std::pair<Side, Side> partedInSides(std::vector<Item> items)
{
    constexpr double leastGap = -1; // points; panels may touch
    std::ranges::sort(items, {}, [](const Item& item) { return item.place.left(); });
    double right = 0, widest = leastGap;
    size_t parting = 0;
    for (size_t i = 0; i < items.size(); ++i) {
        // With items at 60 to 460 and 520 to 820 the gap before the second is 60, so parting
        // becomes 1. Of equal gaps the leftmost wins.
        if (const double gap = items[i].place.left() - right; i > 0 && gap > widest) {
            widest = gap;
            parting = i;
        }
        // The farthest end so far, not that of the last item: a small item that lies within a wide
        // one opens no gap. The first item sets it alone, since it may end left of the page, below
        // the initial 0.
        right = i > 0 ? std::max(right, items[i].place.right()) : items[i].place.right();
    }
    std::pair<Side, Side> sides;
    // Without a gap parting is still 0 and both sides stay empty, which the callers take as "no
    // sides".
    for (size_t i = 0; i < items.size() && parting > 0; ++i)
        (i < parting ? sides.first : sides.second).add(items[i]);
    return sides;
}

// What stands above all the rest stays, such as a heading for both, or a line that is nearer to the title.
std::pair<Side, Side> sidesOf(std::vector<Item> items, double endOfTitle)
{
    constexpr int mostHeadings = 2;
    std::ranges::sort(items, {}, [](const Item& item) { return item.place.top(); });
    // With the title ending at 100, a line from 110 to 130 and the next item at 160, 10 is less
    // than 30, so the line stays with the title. It is then in neither side and gets no new frame.
    if (items.size() > 2 && items[0].place.top() - endOfTitle < items[1].place.top() - items[0].place.bottom())
        items.erase(items.begin());
    std::pair<Side, Side> sides = partedInSides(items);
    // A heading from 60 to 820 above a text and a picture covers the gap between them, so nothing
    // parts until it is dropped. Two items at least are kept, as fewer can't make two sides.
    for (int left = mostHeadings; left > 0 && items.size() > 2 && sides.first.items.empty(); --left) {
        // Only what ends above the next item, give or take a point, is a heading. Anything that
        // reaches down beside the others belongs to them, and then there are no sides.
        if (items[0].place.bottom() > items[1].place.top() + 1)
            break;
        items.erase(items.begin());
        sides = partedInSides(items);
    }
    return sides;
}

bool areFigureAndText(const Side& one, const Side& other)
{
    constexpr double large = 0.4, small = 0.15;
    constexpr int fewLetters = 20, timesMore = 2;
    // One side needs a single large figure, while the other is judged by the sum of its figures,
    // so many small icons spoil a text side without making a figure side. With 30 letters below
    // the picture, the text needs more than 60.
    return one.figure > large && other.figures < small && other.letters > fewLetters &&
           other.letters > timesMore * one.letters;
}

// A line from one to the other would end in nothing. One that parts them stands upright.
bool areJoinedByLine(const Side& one, const Side& other, const std::vector<Shape*>& shapes)
{
    constexpr double near = 0.02, upright = 0.01; // of the page's width
    return std::ranges::any_of(one.items, [&](const Item& item) {
        const Shape& line = *shapes[size_t(item.number)];
        const double page = line.page().size().width(), reach = near * page;
        // On a page 960 wide, a line narrower than 9.6 is passed over as a divider, and one that
        // comes within 19.2 of a shape on the other side joins the two. Only lines of the first
        // side are looked at, so the caller asks both ways round.
        return item.place.width() > upright * page && visible::isOpenLine(line) &&
               std::ranges::any_of(other.items, [&](const Item& end) {
                   return (end.place | thickened(shapes[size_t(end.number)]->frame()))
                       .intersects(item.place.adjusted(-reach, -reach, reach, reach));
               });
    });
}

// Such as the marks of a list.
bool areInColumn(const Shape& one, const Shape& other)
{
    constexpr double alike = 1; // points
    const QRectF first = one.frame(), second = other.frame();
    // The tops aren't compared, since shapes of one column differ just there.
    return std::abs(first.left() - second.left()) < alike && std::abs(first.width() - second.width()) < alike &&
           std::abs(first.height() - second.height()) < alike;
}

// Below each other they have no sides, and pictures of one row aren't parted.
bool areApart(const Side& one, const Side& other, const std::vector<Shape*>& shapes)
{
    constexpr double leastBeside = 0.3, alike = 0.1;
    const double beside =
        std::min(one.place.bottom(), other.place.bottom()) - std::max(one.place.top(), other.place.top());
    // Sides 200 and 300 high must share at least 60 of their height. For sides below each other
    // the shared height is negative, which fails as well.
    if (beside < leastBeside * std::min(one.place.height(), other.place.height()))
        return false;
    return std::ranges::none_of(one.items, [&](const Item& item) {
        return std::ranges::any_of(other.items, [&](const Item& next) {
            // Two pictures count as one row if their tops and bottoms each differ by less than a
            // tenth of the first one's height, so 20 for a height of 200.
            const double least = alike * item.place.height();
            return shapes[size_t(item.number)]->drawing().isPicture() &&
                   shapes[size_t(next.number)]->drawing().isPicture() &&
                   std::abs(item.place.top() - next.place.top()) < least &&
                   std::abs(item.place.bottom() - next.place.bottom()) < least;
        });
    });
}

// A mark in a corner of the page adorns that, not what stands above it.
bool isInCorner(Shape& shape, const QRectF& place, const QSizeF& page)
{
    constexpr double small = 0.02, near = 0.15; // of the page
    const auto isAtEnd = [](double middle, double length) { return std::min(middle, length - middle) < near * length; };
    // On a page of 960 by 540 the mark must cover less than 10368 square points, with its centre
    // within 144 of the left or right edge and within 81 of the top or bottom. Texts, figures and
    // groups are never such marks.
    return !shapeHasText(&shape) && !isFigure(shape.drawing()) && !isGroupApiShape(&shape) &&
           areaOf(place) < small * page.width() * page.height() && isAtEnd(place.center().x(), page.width()) &&
           isAtEnd(place.center().y(), page.height());
}

// With the marks of a list, which hang out before its words.
QRectF placeWithMarks(Shape& shape)
{
    constexpr double twipsPerPoint = 20;
    QRectF place = seenPlace(shape);
    const text::TextBody* body = isFlowingText(shape) ? shape.drawing().textBody() : nullptr;
    for (int number = 0; body && number < body->paragraphCount(); ++number) {
        const text::PropertySet look = body->paragraphProperties(body->paragraph(number).start);
        // Indents are in twips: a left indent of 720 with a first line of -360 puts the mark at
        // 360 / 20 = 18 points behind the margin. The place only ever grows to the left, so
        // right-to-left paragraphs are left out.
        if (look.bulletKind() != BulletNone && look.get(text::RightToLeft) <= 0)
            place.setLeft(std::min(place.left(),
                                   shape.left() + shape.textFrame().marginLeft() +
                                       (look.get(text::LeftIndent) + look.get(text::FirstLineIndent)) / twipsPerPoint));
    }
    return place;
}

constexpr double atEdge = 0.003; // of the page's width

struct Content {
    std::vector<Item> moving;
    std::vector<Item> staying; // head, foot, and what belongs to the deck
    bool holdsTitle = false;   // among what moves
    // So far above the page that, without a title that stays, no first line seems near to it in
    // sidesOf.
    double endOfTitle = -1e6;  // where that stays
};

Content contentOf(_Slide& slide, int title, const std::vector<Shape*>& shapes)
{
    constexpr double ground = 0.8, foot = 0.9; // of the page
    const std::vector<Shape*> fixtures = fixturesOf(slide);
    const QRectF page({}, slide.size());
    Content content;
    content.holdsTitle = title >= 0 && (standsBesidePicture(*shapes[size_t(title)], shapes, page.size()) ||
                                        isTitleOfCover(*shapes[size_t(title)]));
    if (title >= 0 && !content.holdsTitle)
        content.endOfTitle = seenPlace(*shapes[size_t(title)]).bottom();
    // If the title moves along with the words, nothing may stay merely for standing high, or the
    // title itself would be held back.
    const double headEnd = content.holdsTitle ? 0 : std::max(headOfPage * page.height(), content.endOfTitle);
    for (int i = 0; i < int(shapes.size()); ++i) {
        Shape& shape = *shapes[size_t(i)];
        const QRectF place = placeWithMarks(shape);
        const bool isEmpty = shape.isPlaceholder() && !shapeHasText(&shape) && !isFigure(shape.drawing());
        // What is skipped here neither moves nor hinders a move: empty placeholders, hidden
        // shapes, those off the page, and grounds that cover more than 80% of it.
        if (isEmpty || !isShown(shape) || !page.intersects(place) || areaOf(place) > ground * areaOf(page))
            continue;
        const double middle = place.center().y();
        const bool stays = (i == title && !content.holdsTitle) || isHeaderOrFooter(shape) ||
                           std::ranges::count(fixtures, &shape) > 0 || middle < headEnd ||
                           middle > foot * page.height() || isInCorner(shape, place, slide.size());
        (stays ? content.staying : content.moving).push_back({i, place});
    }
    return content;
}

// From where to where both reach afterwards. What reaches to the page's edge does so on the other side. Texts come no
// nearer to it than they were, and begin where the title does.
std::pair<double, double> exchangedSpan(const Side& left, const Side& right, double width, double startOfTitle)
{
    constexpr double usualMargin = 0.05; // of the page's width
    const double before = left.place.left(), behind = width - right.place.right();
    // The margins change places too. On a page 960 wide, a picture that starts at 0 and a text
    // that ends at 900 give the span 60 to 960, so the picture touches the other edge and the text
    // keeps its 60.
    if (std::min(before, behind) < atEdge * width)
        return {behind, width - before};
    const double margin = std::min(std::max(before, behind), usualMargin * width);
    // Here the text stands left and comes to end at the right. With 60 free before and 140 behind
    // on a width of 960, the margin is 48 and the span runs from 60 to 820.
    if (left.figure < right.figure)
        return {before, width - std::max(behind, margin)};
    const double start = std::max({before, margin, startOfTitle});
    // The text now leads, and if it starts further in than the left side did, the right end gives
    // way by as much, up to the end of the right side's frames. From 40 to 860, with a start at 60
    // and a frame to 900, the span becomes 60 to 880 and the gap is kept.
    const double farthest = std::max(right.place.right(), std::min(right.frame.right(), width - before));
    return {start, std::min(farthest, right.place.right() + start - before)};
}

// Further out may be art of the page.
double startOfDecksTitles(const _Slide& slide)
{
    for (const Shape* shape : slide.layout() ? slide.layout()->shapes().range() : ShapeRange())
        if (shape->isTitle())
            return shape->left() + shape->textFrame().marginLeft();
    return 0;
}

// How far down a side goes that comes to stand right below the title, where it would press on that.
double wayFromTitle(Shape& title, const QRectF& former, const QRectF& place)
{
    constexpr double air = 0.6, foot = 0.9; // in its letters; of the page's height
    const QRectF head = seenPlace(title);
    const auto isBelow = [&](const QRectF& one) { return one.left() < head.right() && head.left() < one.right(); };
    // A title ending at 100 in letters of 30 asks for a top at 118, so a side at 105 goes down by
    // 13. A side that was below the title before, or would pass the foot of the page, keeps its
    // height.
    const double way = head.bottom() + air * title.textFrame().textRange().run(1).font().size() - place.top();
    return isBelow(place) && !isBelow(former) && place.bottom() + way < foot * title.page().size().height()
               ? std::max(0.0, way)
               : 0;
}

} // namespace

bool standsBesidePicture(Shape& title, const std::vector<Shape*>& shapes, const QSizeF& page)
{
    constexpr double large = 0.4, largeAtSide = 0.25; // of the page's height
    const QRectF head = seenPlace(title);
    return std::ranges::any_of(shapes, [&](Shape* shape) {
        const QRectF picture = shape->drawing().isPicture() ? seenPlace(*shape) : QRectF();
        const bool isAtSide = std::min(picture.left(), page.width() - picture.right()) < atEdge * page.width();
        const bool isLevel = picture.top() < head.center().y() && head.center().y() < picture.bottom();
        // Shapes other than pictures have a null place, which would count as at the side, so they
        // are ruled out first. A title wholly to the right of a large picture belongs to its words
        // at any height; otherwise it must be level with the picture.
        return !picture.isNull() && picture.height() > (isAtSide ? largeAtSide : large) * page.height() &&
               ((isLevel && areSideBySide(head, picture)) || head.left() > picture.right());
    });
}

ShapeFrames framesWithSidesExchanged(_Slide& slide, int title, const SlideGrounds& page,
                                     const std::vector<QRectF>& panels, const std::vector<QRectF>& marks)
{
    constexpr double narrowest = 0.18, leastGap = 0.03; // of the page's width
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    const Content content = contentOf(slide, title, shapes);
    auto [left, right] = sidesOf(content.moving, content.endOfTitle);
    const double width = slide.size().width();
    // Also catches the case without sides, since both places then have a width of 0. On a page 960
    // wide each side needs 172.8.
    if (std::min(left.place.width(), right.place.width()) < narrowest * width)
        return {};
    weigh(left, shapes);
    weigh(right, shapes);
    // What stays must not lie within a side, nor be one of a column whose other shapes move, or
    // the exchange would tear apart what belongs together.
    const bool isPartTorn = std::ranges::any_of(content.staying, [&](const Item& item) {
        return item.place.intersects(left.place) || item.place.intersects(right.place) ||
               std::ranges::any_of(content.moving, [&](const Item& other) {
                   return areInColumn(*shapes[size_t(item.number)], *shapes[size_t(other.number)]);
               });
    });
    if (isPartTorn || !areApart(left, right, shapes) ||
        (!areFigureAndText(left, right) && !areFigureAndText(right, left)) || areJoinedByLine(left, right, shapes) ||
        areJoinedByLine(right, left, shapes))
        return {};
    const bool isHeaded = title >= 0 && !content.holdsTitle;
    const double startOfTitle = isHeaded ? startOfWords(*shapes[size_t(title)]) : startOfDecksTitles(slide);
    // A title of the layout that begins beyond the middle of the left side says nothing about
    // where texts start here, so 0 takes its place and leaves the margins to decide.
    const auto [start, end] =
        exchangedSpan(left, right, width, isHeaded || startOfTitle < left.place.center().x() ? startOfTitle : 0);
    const double gap = end - start - left.place.width() - right.place.width();
    // Sides that stood closer than 3% of the width may stand as close again, but not closer. A
    // wider gap may shrink to those 3%.
    if (gap < std::min(leastGap * width, right.place.left() - left.place.right()))
        return {};
    // Has room for each shape by its number on the slide; only shapes of the two sides are filled
    // in.
    ShapeFrames frames(int(shapes.size()));
    const auto move = [&](const Side& side, double way) {
        const double down =
            isHeaded ? wayFromTitle(*shapes[size_t(title)], side.place, side.place.translated(way, 0)) : 0;
        return std::ranges::all_of(side.items, [&](const Item& item) {
            const QRectF place = item.place.translated(way, down);
            // The whole frame shifts by the same way as the seen place, so the shapes of a side
            // keep their distances to each other.
            frames[item.number] = shapes[size_t(item.number)]->frame().translated(way, down);
            const bool isText = isFlowingText(*shapes[size_t(item.number)]);
            // Each item is tested at its new place against its old one, so a text on a dark panel
            // doesn't end on a light ground. It must also keep clear of all that stays.
            return hasLikeGround(page, isText ? withAirBeside(place) : place,
                                 isText ? withAirBeside(item.place) : item.place) &&
                   keepsToPanels(panels, place, item.place) && (!isText || keepsOffMarks(marks, place, item.place)) &&
                   std::ranges::none_of(content.staying,
                                        [&](const Item& other) { return other.place.intersects(place); }) &&
                   std::ranges::none_of(marksBeside(slide, item.place),
                                        [&](const QRectF& mark) { return mark.intersects(place); });
        });
    };
    // The right side goes to the start of the span and the left side to its end. A failed test may
    // leave frames half filled, so an empty set is returned instead.
    return move(right, start - right.place.left()) && move(left, end - left.place.right()) ? frames : ShapeFrames();
}
