/*
 * Finds the areas of a slide where a carousel can go, in points. findCarouselRoom() leaves out
 * what an earlier carousel added, then starts from each plain picture except the ground picture
 * and widens its place until other shapes stop it. The resulting rows, columns and stacks gather
 * in one FreeAreas; only the stacks are then trimmed to keep clear of the ornaments of layout and
 * master. The largest area of each kind goes into the CarouselRoom, from which areaFor() picks by
 * layout.
 */
#include "zenpando/effects/flashpicture/frames/carousel_room.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/shape_geometries.h"

#include "host/document/fillformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double margin = 20; // points around each area
// Compared before the margins go off, and the band must exceed it: one of exactly 200 is refused,
// one of 210 leaves 170 for the pictures.
constexpr double smallestBand = 200;
constexpr double backgroundShare = 0.9;

double areaOf(const QRectF& rectangle)
{
    return rectangle.width() * rectangle.height();
}

// Of one picture at a time: a long flat band has room for a small one only, however large it is.
bool showsLess(const QRectF& one, const QRectF& other)
{
    constexpr double usualShape = 3.0 / 2;
    const auto worth = [](const QRectF& area) {
        // The width that a 3:2 picture can have in the area. 900 x 100 gives min(900, 150) = 150,
        // while 300 x 220 gives 300 and wins in spite of its smaller surface.
        const double picture = std::min(area.width(), area.height() * usualShape);
        return area.isValid() ? std::pair(picture, areaOf(area)) : std::pair(0.0, 0.0);
    };
    // Pairs compare by picture width first; the surface decides only between equal widths.
    return worth(one) < worth(other);
}

QRectF boundsOf(const drawing::AbstractShape& shape)
{
    return rectTwipsToPoints(drawingShapeBounds(&shape));
}

// What an earlier carousel added goes with it.
bool goesWithCarousel(drawing::AbstractShape& shape)
{
    const KPandoBeautifyUnit unit(&shape.api());
    return (isFlashPictureUnitType(unit.unitType()) && unit.isUnitTypeI()) || isDecorationShape(&shape);
}

DrawingShapes shapesThatStay(_Slide& slide)
{
    DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::TopLevel);
    // Only the list gets shorter; the shapes themselves stay on the slide.
    std::erase_if(shapes, [](auto* shape) { return goesWithCarousel(*shape); });
    return shapes;
}

bool isPlainGround(const drawing::AbstractShape& shape)
{
    // A large shape with a picture or pattern fill doesn't pass, so it remains an obstacle.
    const FillFormatType fill = shape.api().fillFormat().type();
    return fill == FillFormatType::Solid || fill == FillFormatType::Gradient;
}

// Or nothing.
bool showsOnlyWords(const Shape& shape)
{
    return shape.hasTextFrame() == TriTrue && shape.fillFormat().visible() == TriFalse &&
           shape.lineFormat().visible() == TriFalse;
}

// A title has its line for itself, unless the picture stands beside it.
QRectF lineOf(const Shape& title, const QRectF& text, const QRectF& picture, const QSizeF& slide)
{
    const QRectF line(0, text.top(), slide.width(), text.height());
    const bool runsAcross = title.width() > title.height();
    // A title whose words span 60 to 300 blocks the whole width at their height, so a picture
    // below and to the right of them gets no free column. If the picture reaches into that line,
    // only the words count.
    return !runsAcross || line.intersects(picture) ? text : line;
}

// Null for shapes that lie behind everything, and for those that no show has: empty placeholders and frames. Of plain
// texts only what they take counts.
QRectF obstacleOf(drawing::AbstractShape& shape, const QRectF& picture, const QSizeF& slide)
{
    const QRectF bounds = boundsOf(shape);
    if (showsOnlyWords(shape.api())) {
        const QRectF text = shapeWordBounds(shape.api());
        if (text.isEmpty())
            return {};
        const bool isTitle = shape.api().isTitle();
        return isTitle ? lineOf(shape.api(), text, picture, slide) : text;
    }
    const double share = areaOf(bounds) / (slide.width() * slide.height());
    // On a slide of 960 x 540 a plain shape is ignored from 466560 square points on.
    return share >= backgroundShare && isPlainGround(shape) ? QRectF() : bounds;
}

bool hasPictureGround(_Slide& slide)
{
    const ShapeRange ground = slide.background();
    // Items count from 1, so the count has to be checked first.
    return ground.count() > 0 && ground.item(1)->fill().hasBlip();
}

// Beside the places that the layout has for texts its ornaments begin. Where it has none, but a picture behind all, the
// slide's own shapes tell which part of that is free. Else null.
QRectF placesOfLayout(_Slide& slide)
{
    SlideBase* layout = slide.parentPage();
    const ShapeRange footers = layout ? layout->GetHeadersFooters() : ShapeRange();
    QRectF places;
    // Footers are left out, since they would stretch the places towards the edge where they stand.
    for (Shape* shape : layout ? layout->shapes().range() : ShapeRange())
        if (shape->isPlaceholder() && std::find(footers.begin(), footers.end(), shape) == footers.end())
            places |= shape->frame();
    // Uniting with a null rectangle gives the other one unchanged, so places doesn't reach to the
    // slide's origin unless a shape does.
    if (places.isNull() && hasPictureGround(slide))
        for (Shape* shape : slide.shapes().range())
            places |= showsOnlyWords(*shape) ? shapeWordBounds(*shape) : shape->frame();
    return places;
}

// The user's picture may stand on them all the same.
QRectF besideOrnaments(QRectF area, const QRectF& picture, const QRectF& places)
{
    if (places.isNull())
        return area;
    // Only left and right are cut. With an area from 20 to 940, places from 100 to 800 and a
    // picture from 60 to 400, the result runs from 60 to 800.
    area.setLeft(std::max(area.left(), std::min(places.left(), picture.left())));
    area.setRight(std::min(area.right(), std::max(places.right(), picture.right())));
    return area;
}

// What layout and master draw beside the picture: bands, lines, logos.
QVector<QRectF> ornamentsBeside(const QRectF& picture, _Slide& slide)
{
    QVector<QRectF> ornaments;
    // Climbs from the slide to its layout and master and ends at the first page that hides its
    // master's shapes. The slide's own shapes aren't collected, because page moves up before it is
    // read.
    for (SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        for (drawing::AbstractShape* shape : collectSlideShapes(page->shapes(), Collect::TopLevel))
            if (const QRectF place = boundsOf(*shape);
                !shape->isPlaceholder() && shape->api().visible() != TriFalse && !place.intersects(picture))
                ornaments.append(place);
    }
    return ornaments;
}

// The largest part on one side of each.
QRectF besideAll(QRectF area, const QVector<QRectF>& ornaments)
{
    // Each cut works on what the previous one left, so the order of the ornaments can change the
    // result.
    for (const QRectF& place : ornaments) {
        if (!area.intersects(place))
            continue;
        QRectF parts[] = {area, area, area, area};
        parts[0].setLeft(place.right());
        parts[1].setRight(place.left());
        parts[2].setTop(place.bottom());
        parts[3].setBottom(place.top());
        // For an area from 20 to 940 across and 20 to 520 down, a band over the full width from
        // 480 down leaves only the part above it, 920 x 460. Parts turned inside out count as 0;
        // if all are, the result is invalid and largest() passes over it.
        area = *std::max_element(std::begin(parts), std::end(parts), [](const QRectF& a, const QRectF& b) {
            return (a.isValid() ? areaOf(a) : 0) < (b.isValid() ? areaOf(b) : 0);
        });
    }
    return area;
}

// Rows and columns enter only if wider than smallestBand, stacks at any size. One object collects
// the areas of all pictures in turn.
struct FreeAreas {
    QVector<QRectF> columns;
    QVector<QRectF> rows;
    QVector<QRectF> stacks;
};

void findFreeAreasAroundShape(const drawing::AbstractShape& picture, const DrawingShapes& shapes, const QSizeF& slide,
                              FreeAreas& areas)
{
    const QRectF own = boundsOf(picture);
    double top = 0;
    double bottom = slide.height();
    double left = 0;
    double right = slide.width();
    bool rowIsFree = true;
    bool columnIsFree = true;
    bool isEnclosed = false;
    // Stacks from here on belong to this picture; earlier ones were already cut for the words
    // inside their own.
    const int first = areas.stacks.size();
    QVector<QRectF> inside; // words that run across the picture, a logo in its corner
    for (drawing::AbstractShape* shape : shapes) {
        // Other plain pictures don't stand in the way, since the carousel may take their place.
        const QRectF other = shape == &picture || isPlainPicture(*shape) ? QRectF() : obstacleOf(*shape, own, slide);
        if (other.isNull())
            continue;
        if (own.contains(other)) {
            inside.append(other);
            continue;
        }
        // Strict comparison, so shapes that merely touch don't overlap.
        const bool overlapsAcross = own.left() < other.right() && other.left() < own.right();
        const bool overlapsDown = own.top() < other.bottom() && other.top() < own.bottom();
        columnIsFree = columnIsFree && !overlapsAcross;
        rowIsFree = rowIsFree && !overlapsDown;
        // A shape that partly covers the picture has just ruled out both row and column, so
        // without the enclosed area this picture yields nothing and the other shapes needn't be
        // looked at.
        if (overlapsAcross && overlapsDown) {
            isEnclosed = false;
            break;
        }
        isEnclosed = true;
        // A shape placed diagonally moves a limit in both directions. For a picture from 200 to
        // 400 down, a title ending at 70 and a text starting at 450 leave a row of 380, or 340
        // within the margins.
        if (!overlapsDown && own.top() >= other.bottom())
            top = std::max(top, other.bottom());
        else if (!overlapsDown)
            bottom = std::min(bottom, other.top());
        if (!overlapsAcross && own.left() >= other.right())
            left = std::max(left, other.right());
        else if (!overlapsAcross)
            right = std::min(right, other.left());
    }

    const QMarginsF margins(margin, margin, margin, margin);
    if (rowIsFree) {
        const QRectF row = QRectF(0, top, slide.width(), bottom - top) - margins;
        areas.stacks.append(row);
        if (bottom - top > smallestBand)
            areas.rows.append(row);
    }
    if (columnIsFree) {
        const QRectF column = QRectF(left, 0, right - left, slide.height()) - margins;
        areas.stacks.append(column);
        if (right - left > smallestBand)
            areas.columns.append(column);
    }
    // Without obstacles this would only repeat the row, which is then the whole slide.
    if (isEnclosed)
        areas.stacks.append(QRectF(left, top, right - left, bottom - top) - margins);
    for (int i = first; i < areas.stacks.size(); ++i)
        areas.stacks[i] = besideAll(areas.stacks[i], inside);
}

QRectF largest(const QVector<QRectF>& areas)
{
    QRectF found;
    // Null if no area is valid; of equal ones the first stays.
    for (const QRectF& area : areas)
        if (area.isValid() && areaOf(area) > areaOf(found))
            found = area;
    return found;
}

} // namespace

QRectF CarouselRoom::areaFor(FlashLayout layout) const
{
    switch (layout) {
    case FlashLayout::Stack:
        // The stack must show a larger picture to win; on a tie the place of the existing picture
        // is kept.
        return showsLess(largestPicture, stack) ? stack : largestPicture;
    case FlashLayout::Row:
        return row;
    case FlashLayout::Column:
        return column;
    default:
        return {};
    }
}

CarouselRoom findCarouselRoom(_Slide& slide)
{
    const QSizeF size = getOwnerSlideSize(&slide);
    const DrawingShapes shapes = shapesThatStay(slide);
    const QRectF places = placesOfLayout(slide);
    const drawing::AbstractShape* ground = groundPicture(slide);
    CarouselRoom room;
    FreeAreas areas;
    for (const drawing::AbstractShape* shape : shapes) {
        if (!isPlainPicture(*shape) || shape == ground)
            continue;
        // A picture that hangs over the edge counts only with the part on the slide.
        const QRectF visible = boundsOf(*shape) & QRectF(QPointF(), size);
        if (areaOf(visible) > areaOf(room.largestPicture))
            room.largestPicture = visible;
        const int before = areas.stacks.size();
        findFreeAreasAroundShape(*shape, shapes, size, areas);
        const QVector<QRectF> ornaments = ornamentsBeside(visible, slide);
        // Trimming depends on where this picture stands, so it must happen before the next one
        // adds its stacks.
        for (int i = before; i < areas.stacks.size(); ++i)
            areas.stacks[i] = besideAll(besideOrnaments(areas.stacks[i], visible, places), ornaments);
    }
    room.column = largest(areas.columns);
    room.row = largest(areas.rows);
    room.stack = largest(areas.stacks);
    // The pictures mustn't get smaller than they were.
    if (!areas.stacks.isEmpty() && showsLess(room.stack, room.largestPicture))
        room.stack = *std::max_element(areas.stacks.begin(), areas.stacks.end(), showsLess);
    return room;
}
