/*
 * Finds the room that a table may grow into on its slide. planTableTargetRect starts from the
 * table's frame, cuts it back where other shapes reach in, and collects these shapes as
 * neighbours. Then it moves the four sides one after another to the nearest neighbour or page
 * margin. Each side is judged against the room as the earlier ones left it, so the order of the
 * sides changes the result.
 */
#include "zenpando/table/fit/target_room.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slidebase.h"
#include "host/document/table.h"

#include <algorithm>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

enum Side { Left, Right, Top, Bottom };

constexpr int many = 11; // rows or columns
constexpr int fewLetters = 250;
constexpr double wideMargin = 1.27; // centimetres
constexpr double narrowMargin = 0.6;
constexpr double gap = 0.1;

const QString limitType = QStringLiteral("OVO_VQ_UNIT_SM_LIMIT_TYPE");

std::vector<Side> extensionOrder(const Table& table)
{
    // The first sides get the most, since a room that has grown one way meets more neighbours the
    // other way. Tables with 11 or more columns grow to the left first, even if they have as many
    // rows.
    if (table.columnCount() >= many)
        return {Left, Top, Right, Bottom};
    if (table.rowCount() >= many)
        return {Top, Left, Bottom, Right};
    return {Left, Top, Bottom, Right};
}

bool isEmptyPlace(const Shape& shape)
{
    // A placeholder counts as empty only without text, table, chart and picture.
    return shape.isPlaceholder() && shape.textFrame().hasText() != TriTrue && !shape.hasTable() && !shape.hasChart() &&
           shape.picture().isNull();
}

bool isSpace(QChar letter)
{
    return letter.isSpace();
}

double shareOf(const QRectF& part, const QRectF& whole)
{
    const QRectF common = part & whole;
    // The floor of 1 keeps lines and other shapes without an area from a division by zero; their
    // share is 0.
    return common.width() * common.height() / std::max(1.0, part.width() * part.height());
}

// What marks a place of the table, and what the table lies on, doesn't bound it. Nor do its own highlighted rows.
bool isInTheWay(Shape& other, const QRectF& place, const Shape& table, const QRectF& own)
{
    // Only a shape that holds the whole table counts as its ground; one that is lower but reaches
    // in from the side still bounds it. A shape with half of its area or more on the table is
    // taken as a mark: 60 of 100 points inside give 0.6, and it is passed over.
    const bool liesBelow = other.zOrderPosition() < table.zOrderPosition() && place.contains(own);
    return other.visible() != TriFalse && !isEmptyPlace(other) && !liesBelow && shareOf(place, own) < 0.5 &&
           other.tags().value(TagKey::tableEmphasis).isEmpty();
}

// Of a text without fill and line only the words count.
QRectF seen(Shape& shape)
{
    if (isPlainTextShape(&shape) && shape.rotation() == 0) {
        const TextRange text = shape.textFrame().textRange();
        const QString letters = text.text();
        const int first = int(std::find_if_not(letters.begin(), letters.end(), isSpace) - letters.begin());
        // If there are only spaces, first is the length and end is 0, so the count below is held
        // at 0 instead of going negative.
        const int end = int(std::find_if_not(letters.rbegin(), letters.rend(), isSpace).base() - letters.begin());
        const TextRange words = text.characters(first, std::max(0, end - first));
        return {words.boundLeft(), words.boundTop(), words.boundWidth(), words.boundHeight()};
    }
    QRectF place;
    return succeeded(shapeTextRect(&shape, TextRectMode::Turned, &place)) ? place : shape.frame();
}

// Nothing stands beside a title, however short it is, and some of its frame below the words stays free.
QRectF roomOf(const Shape& shape, const QRectF& words)
{
    constexpr double mostAir = 24; // points
    if (!shape.isTitle())
        return words;
    // If the words end at 80 and the frame at 130, the title keeps the room down to 104. Words
    // that run out of their frame count to their own end.
    const double bottom = std::clamp(shape.frame().bottom(), words.bottom(), words.bottom() + mostAir);
    return {shape.left(), words.top(), shape.width(), bottom - words.top()};
}

// Pictures have their free side: where the slide shows something already.
QRectF besidePictures(QRectF page, SlideBase& slide, const QRectF& used)
{
    const ShapeRange ground = slide.background();
    if (ground.count() == 0 || !ground.item(1)->fill().hasBlip())
        return page;
    // Only left and right are drawn in, to the span that the table and its neighbours' words take
    // up already.
    page.setLeft(std::max(page.left(), used.left()));
    page.setRight(std::min(page.right(), used.right()));
    return page;
}

int lettersIn(const Table& table)
{
    int letters = 0;
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column)
            if (const Shape* cell = table.cell(row, column))
                letters += cell->textFrame().textRange().length();
    return letters;
}

// What reaches into the frame pushes its edge back, on the side where it reaches in least.
QRectF without(QRectF frame, const QRectF& other)
{
    const QRectF common = frame & other;
    if (common.isEmpty())
        return frame;
    // The smaller side of the overlap tells the direction. Something that reaches in 10 wide and
    // 30 high, with its centre to the right, moves the right edge back by 10.
    const QPointF way = other.center() - frame.center();
    if (common.width() < common.height())
        way.x() < 0 ? frame.setLeft(other.right()) : frame.setRight(other.left());
    else
        way.y() < 0 ? frame.setTop(other.bottom()) : frame.setBottom(other.top());
    return frame;
}

// Where the room ends in that direction: at the next thing beside it, or at the page's margin.
double nearestEdgeInDirection(const QRectF& room, Side side, const QRectF& page, const std::vector<QRectF>& neighbours,
                              double distance)
{
    const bool isAcross = side == Left || side == Right;
    double edge = side == Left ? page.left() : side == Top ? page.top() : side == Right ? page.right() : page.bottom();
    for (const QRectF& other : neighbours) {
        // Only what overlaps the room in the other direction can stop this side. Of those, only
        // things wholly beyond the edge count, and the nearest one wins.
        const bool isBeside = isAcross ? other.top() < room.bottom() && other.bottom() > room.top()
                                       : other.left() < room.right() && other.right() > room.left();
        if (!isBeside)
            continue;
        if (side == Left && other.right() <= room.left())
            edge = std::max(edge, other.right() + distance);
        else if (side == Right && other.left() >= room.right())
            edge = std::min(edge, other.left() - distance);
        else if (side == Top && other.bottom() <= room.top())
            edge = std::max(edge, other.bottom() + distance);
        else if (side == Bottom && other.top() >= room.bottom())
            edge = std::min(edge, other.top() - distance);
    }
    return edge;
}

} // namespace

QRectF planTableTargetRect(Shape* table, const QRectF& frame)
{
    if (!table || !table->table())
        return {};
    const QRectF slide({}, table->page().size());
    // A given frame stands in for the table's own in everything below, so a place can be judged
    // before the table is there.
    const QRectF own = frame.isEmpty() ? table->frame() : frame;
    QRectF room = own & slide;
    QRectF area = slide; // that a design keeps for the table
    QRectF used = own;
    std::vector<QRectF> neighbours;
    for (Shape* other : table->page().shapes().range()) {
        if (other == table)
            continue;
        // Shapes with these tags mark an area and are no neighbours. The first one that holds the
        // whole table limits the result at the end; later ones are skipped.
        if (other->tags().value(limitType) == QLatin1String("2") &&
            other->tags().value(TagKey::unitType) == QLatin1String("i")) {
            if (area == slide && other->frame().contains(own))
                area = other->frame();
            continue;
        }
        const QRectF words = seen(*other);
        const QRectF place = roomOf(*other, words);
        const QRectF rest = without(room, place);
        constexpr double leastRest = 0.3; // a table that lost more would be squeezed beside what lies on it
        // Measured against the room as earlier shapes have left it: a shape that would leave less
        // than 0.3 of it neither cuts it nor bounds it later.
        if (!isInTheWay(*other, place, *table, own) || shareOf(room, rest) < leastRest)
            continue;
        room = rest;
        neighbours.push_back(place);
        // The words count here and not the place, or a title's full frame would widen the span
        // used beside pictures.
        used |= words;
    }

    // A table with little text gets the wide margin of 1.27 centimetres, which is 36 points; a
    // fuller one may go closer to the edge.
    const double margin =
        lengthToPoints(Centimetres, lettersIn(*table->table()) < fewLetters ? wideMargin : narrowMargin);
    const QRectF page = besidePictures(slide.adjusted(margin, margin, -margin, -margin), table->page(), used);
    // Art joins after the loop, so it stops the growing sides but doesn't cut into the room.
    for (const QRectF& art : artBeside(table->page(), own))
        neighbours.push_back(art);
    for (const Side side : extensionOrder(*table->table())) {
        // The side takes the edge even if it lies further in, so a table that stands over the
        // page's margin is drawn back to it.
        const double edge = nearestEdgeInDirection(room, side, page, neighbours, lengthToPoints(Centimetres, gap));
        if (side == Left)
            room.setLeft(edge);
        else if (side == Right)
            room.setRight(edge);
        else if (side == Top)
            room.setTop(edge);
        else
            room.setBottom(edge);
    }
    return room & area;
}
