/*
 * Finds the box of one object in its place, or refuses it when too little would be left of it.
 * fitObject() leaves tables with cells to fitTable(), lets charts change their form a little, cuts
 * photos where both place and stage allow it, and scales the rest evenly. Apart from tables, the
 * box is then held against a least share of the object's former area, which leastScale() derives
 * from its letters and shapes. divideAmong() shares one room among several objects and doesn't
 * apply these limits.
 */
#include "service/matching/fitting/objectfit.h"

#include "service/package/geometry.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr double mostGrownFigure = 1.3;
constexpr double mostGrownPicture = 2.2;
constexpr double smallestLabel = 11;
constexpr double mostShrunk = 0.55; // of what may have letters in it that can't be measured
constexpr double mostShrunkPhoto = 0.3;
constexpr double leastKeptInOwnLook = 0.9; // where nobody asked for another picture
constexpr double mostReshaped = 1.15;      // charts: flat ones tell of less growth, narrow ones of more

// A figure of 100 by 50 in a room of 400 by 300 could grow four times, but with a limit of 1.3 it
// becomes 130 by 65.
QRectF contained(const QSizeF& size, const QRectF& room, double mostGrown)
{
    return centredIn(room, size * std::min({room.width() / size.width(), room.height() / size.height(), mostGrown}));
}

// As much of the place as can be, in nearly the same form: at most so many times as wide or high.
QRectF filled(const QSizeF& size, const QRectF& room, double most)
{
    // A chart of 200 by 100 in a square room of 300 may go from 2 down to 2 / 1.15 = 1.74, so it
    // gets 300 by 172.5.
    const double own = size.width() / size.height();
    const double ratio = std::clamp(room.width() / room.height(), own / most, own * most);
    return centredIn(room, QSizeF(ratio, 1).scaled(room.size(), Qt::KeepAspectRatio));
}

double leastScale(const SlideContent& content, const SlideObject& object)
{
    double letters = 0; // the smallest
    bool hasSolid = false;
    for (int i = 0; i < content.shapes.size(); ++i) {
        const SlideShape& shape = content.shapes[i];
        // Shapes in a group are found by the position of the group, those outside one by their
        // own.
        if (!object.shapes.contains(shape.group < 0 ? i : shape.group))
            continue;
        hasSolid |= shape.kind != Kind::Text && shape.kind != Kind::Line && shape.kind != Kind::Group;
        for (const SlideLine& line : shape.lines)
            if (line.size > 0 && (letters == 0 || line.size < letters))
                letters = line.size;
    }
    // A figure that filled its slide has to give a little to any head.
    const double forLetters =
        letters > 0 ? std::min(0.85, smallestLabel * std::min(1.0, content.scale()) / letters) : 0;
    // Letters of 16 at scale 1 may shrink to 11 / 16 = 0.69; those of 12 would ask for 0.92, which
    // is lowered to 0.85. Without letters, the kinds of the shapes alone decide.
    return std::max(forLetters, hasSolid ? mostShrunk : mostShrunkPhoto);
}

// A step that nobody sees would only take a table out of line with the page's headline and foot.
QRectF inFormerLine(QRectF room, const QRectF& table, const QSizeF& page)
{
    constexpr double hardly = 0.02; // of the page's width
    // On a page 960 wide, an edge less than 19.2 away from the table's former one goes back to it.
    const auto kept = [&](double now, double was) { return std::abs(now - was) < hardly * page.width() ? was : now; };
    room.setLeft(kept(room.left(), table.left()));
    room.setRight(kept(room.right(), table.right()));
    room.setBottom(std::min(room.bottom(), std::max(lowestTable * page.height(), table.bottom())));
    return room;
}

} // namespace

std::optional<PlannedObject> fitObject(const SlideContent& content, const Reading& reading, int object,
                                       const Place& place, const Stage& stage, Measure& measure)
{
    const SlideObject& one = reading.objects[object];
    const SlideShape& shape = content.shapes[one.shapes.first()];
    const Kind kind = kindOf(content, one);
    // A straight line may have no height or no width, and the forms below are quotients of the
    // two.
    const QSizeF size = one.box.size().expandedTo({1, 1});
    const bool isTableAlone =
        kind == Kind::Table && stage.isOwn() && reading.objects.size() == 1 && reading.items.isEmpty();
    const QRectF room = isTableAlone ? inFormerLine(place.box, one.box, content.size) : place.box;
    if (room.isEmpty())
        return {};

    PlannedObject planned{place, object, {}, false, {}};
    if (kind == Kind::Table && !shape.cells.isEmpty()) {
        planned.table = fitTable(
            shape, {room.size(), stage.ofCells(), content.scale(), stage.caution, stage.keepsFacesOfCells()}, measure);
        if (!planned.table)
            return {};
        planned.box = centredIn(room, planned.table->total());
        planned.box.moveTop(room.top() + (room.height() - planned.box.height()) * 0.3);
        return planned;
    }
    double least = leastScale(content, one);
    if (kind == Kind::Chart) {
        planned.box = filled(size, room, mostReshaped);
    } else if (kind == Kind::Picture && place.fit == "fill" && shape.rotation == 0 &&
               stage.croppable.contains(one.shapes.first())) {
        planned.box = filled(size, room, 1 / leastKeptOfPhoto); // the rest is cut away
        // The part that stays after cutting: a picture of 400 by 300 in a square box gives 1.33,
        // so 0.75, which is below the 0.9 asked for when the stage is its own.
        const double ratio = size.width() / size.height() * planned.box.height() / planned.box.width();
        if (stage.isOwn() && std::min(ratio, 1 / ratio) < leastKeptInOwnLook)
            return {};
        planned.isCropped = true;
        least = mostShrunkPhoto;
    } else {
        const bool isPicture = kind == Kind::Picture || kind == Kind::Media;
        planned.box = contained(size, room,
                                place.fit == "stand" ? 1000
                                : isPicture          ? mostGrownPicture
                                                     : mostGrownFigure);
        if (place.fit == "stand")
            planned.box.moveBottom(room.bottom());
        // With a least scale of 0 the test below lets covers and standing objects be of any size.
        least = reading.isCover() || place.fit == "stand" ? 0 : least;
    }
    // Areas are compared because the box may have another form than the object. For 200 by 100 and
    // a least scale of 0.55 it needs 0.3025 * 20000 = 6050.
    return areaOf(planned.box) >= least * least * size.width() * size.height() ? std::optional(planned) : std::nullopt;
}

// Tries each number of rows and keeps the division with the largest common scale. The boxes come
// in the order of reading.objects; without objects there are none.
QVector<QRectF> divideAmong(const SlideContent& content, const Reading& reading, const QRectF& room, double gap)
{
    const int count = reading.objects.size();
    QVector<QRectF> best;
    double largest = -1;
    for (int rows = 1; rows <= count; ++rows) {
        // Each row is as high, and each object in it as wide, as they are on the user's slide.
        const int perRow = (count + rows - 1) / rows;
        QVector<QSizeF> extents;
        for (int i = 0; i < count; ++i) {
            if (i % perRow == 0)
                extents += QSizeF(0, 1);
            // The extra 1 keeps the width of a row above zero, as it is a divisor below; the share
            // of each object counts it too.
            extents.last().rwidth() += reading.objects[i].box.width() + 1;
            extents.last().setHeight(std::max(extents.last().height(), reading.objects[i].box.height()));
        }
        double height = 0, scale = 1000;
        for (const QSizeF& row : qAsConst(extents)) {
            height += row.height();
            scale = std::min(scale, (room.width() - gap * (perRow - 1)) / row.width());
        }
        const double free = room.height() - gap * (extents.size() - 1);
        scale = std::min(scale, free / height);
        // Five objects come to two in a row whether three or four rows are tried, so the same
        // division returns here. On a tie the earlier one stays.
        if (scale <= largest)
            continue;
        largest = scale;
        best.clear();
        QPointF corner = room.topLeft();
        for (int i = 0; i < count; ++i) {
            const QSizeF row = extents[i / perRow];
            const int inRow = std::min(perRow, count - i / perRow * perRow);
            const Kind kind = kindOf(content, reading.objects[i]);
            // Tables and charts claim the full width of the room, others at most 1.15 times their
            // row's width at the common scale.
            const bool stretches = kind == Kind::Table || kind == Kind::Chart;
            const double width =
                std::min(room.width() - gap * (inRow - 1), stretches ? room.width() : row.width() * scale * 1.15);
            if (i % perRow == 0)
                corner = {room.center().x() - (width + gap * (inRow - 1)) / 2,
                          i == 0 ? room.top() : best.last().bottom() + gap};
            // The rows share all the free height in proportion to their own: 100 and 300, in 200,
            // get 50 and 150.
            best += QRectF(corner, QSizeF(width * (reading.objects[i].box.width() + 1) / row.width(),
                                          free * row.height() / height));
            corner.rx() += best.last().width() + gap;
        }
    }
    return best;
}
