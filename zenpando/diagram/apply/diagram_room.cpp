#include "zenpando/diagram/apply/diagram_room.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The room that a diagram was designed to fill, in points, as JSON: "width" and "height", and maybe "left" and "top".
const QString diagramFrame = QStringLiteral("OVO_VQ_DIAGRAM_VIRTUALLY_FRAME");

// Points.
constexpr double titleBand = 117.3;
constexpr double titleColumn = 166;
constexpr QSizeF smallestDividedPage(332, 234.6);
constexpr double gap = 10; // kept to other shapes

// Shares of the page. The free page lies between its margins and its foot, where dates, logos and the like stand: what
// begins there is no obstacle, the page ends above it.
constexpr double margin = 0.03;    // of the width, on all sides
constexpr double foot = 0.85;      // of the height
constexpr double wholeLine = 0.55; // of the width: a text as wide stands alone, and so does its diagram
constexpr double ground = 0.8;     // of the area: what is larger lies behind everything

// The page without the side where its title stands.
QRectF diagramContentArea(_Slide& slide)
{
    const QSizeF page = slide.size();
    const QRectF whole(QPointF(), page);
    if (page.width() < smallestDividedPage.width() || page.height() < smallestDividedPage.height())
        return whole;
    const Shape* title = titlePlaceholderOf(slide.shapes());
    const QRectF frame = title ? title->frame() : QRectF(0, 0, page.width(), titleBand);
    if (frame.width() > frame.height()) // its words run across
        return frame.center().y() < page.height() / 2 ? whole.adjusted(0, titleBand, 0, 0)
                                                      : whole.adjusted(0, 0, 0, -titleBand);
    return frame.center().x() <= page.width() / 2 ? whole.adjusted(titleColumn, 0, 0, 0)
                                                  : whole.adjusted(0, 0, -titleColumn, 0);
}

bool isPartOf(const Shape& shape, const ShapeRange& range)
{
    if (std::find(range.begin(), range.end(), &shape) != range.end())
        return true;
    const ShapeRange members = shape.groupItems();
    return members.count() > 0 &&
           std::all_of(members.begin(), members.end(), [&](const Shape* member) { return isPartOf(*member, range); });
}

// Words without a ground or a line of their own. Only other shapes can be a card that something stands on.
bool isBareText(Shape& shape)
{
    return shapeHasText(&shape) && shape.picture().isNull() && shape.fillFormat().visible() == TriFalse &&
           shape.lineFormat().visible() == TriFalse;
}

// A list takes the room of its words, however large its frame is.
std::optional<QRectF> roomTakenBy(Shape& shape)
{
    if (isBareText(shape))
        return shapeWordBounds(shape);
    QRectF rect;
    return failed(shapeTextRect(&shape, TextRectMode::TextOrTurned, &rect)) ? std::nullopt : std::optional(rect);
}

struct Surroundings {
    QRectF page; // less its margins and its foot
    QVector<QRectF> obstacles;
};

bool holdsContent(const Shape& shape)
{
    return shape.isPlaceholder() &&
           placeholder::areAlike(PlaceholderKind(shape.placeholderKind()), PlaceholderKind::Body);
}

// Beyond the places that the layout has for texts its ornaments begin. Without such places the title's width tells. A
// text of the user's may stand there all the same.
QRectF contentBounds(_Slide& slide, const ShapeRange& leaving)
{
    const QRectF page(QPointF(), slide.size());
    const double edge = page.width() * margin;
    QRectF bounds;
    for (const Shape* shape : slide.layout() ? slide.layout()->shapes().range() : ShapeRange())
        if (holdsContent(*shape))
            bounds |= shape->frame();
    QRectF own;
    for (const Shape* shape : leaving)
        own |= shape->frame();
    if (const Shape* title = titlePlaceholderOf(slide.shapes()); title && bounds.isEmpty())
        bounds = QRectF(title->left(), own.top(), title->width(), own.height()); // the deck may paint beside it
    if (bounds.isEmpty())
        return page.adjusted(2 * edge, edge, -2 * edge, -edge);
    bounds = own.width() > wholeLine * page.width() ? own : bounds | own;
    bounds.setBottom(std::max(bounds.bottom(), foot * page.height()));
    return bounds & page.adjusted(edge, edge, -edge, -edge);
}

// A title has its whole line or column for itself, unless the text stood beside it.
QRectF bandOf(const Shape& shape, const QRectF& rect, const QSizeF& page, const QRectF& place)
{
    if (!shape.isTitle())
        return rect;
    const QRectF band = rect.width() > rect.height() ? QRectF(0, rect.top(), page.width(), rect.height())
                                                     : QRectF(rect.left(), 0, rect.width(), page.height());
    return band.intersects(place) ? rect : band;
}

Surroundings surroundingsOf(_Slide& slide, const QRectF& page, const ShapeRange& leaving, const QRectF& place)
{
    const QSizeF size = slide.size();
    Surroundings around{page, {}};
    for (Shape* shape : slide.shapes().range()) {
        const bool isEmpty = shape->isPlaceholder() && !placeholder::hasContent(*shape);
        const std::optional<QRectF> taken =
            !shape->visible() || isEmpty || isPartOf(*shape, leaving) ? std::nullopt : roomTakenBy(*shape);
        if (!taken)
            continue;
        const QRectF rect = bandOf(*shape, *taken, size, place);
        const QRectF seen = rect & QRectF(QPointF(), size);
        if (seen.width() * seen.height() > ground * size.width() * size.height())
            continue;
        const bool isCard = !place.isEmpty() && rect.adjusted(-1, -1, 1, 1).contains(place) && !isBareText(*shape);
        if (isCard)
            around.page &= rect.adjusted(gap, gap, -gap, -gap);
        else if (rect.top() > foot * size.height())
            around.page.setBottom(std::min(around.page.bottom(), rect.top() - gap / 2));
        else
            around.obstacles.append(rect.adjusted(-gap, -gap, gap, gap));
    }
    return around;
}

// The deck's page may have bands above and below its texts.
QRectF betweenBands(const QRectF& room, const QRectF& place, _Slide& slide)
{
    constexpr double step = 4;         // points
    constexpr int visibly = 40;        // of 255
    constexpr double leastShare = 0.5; // of the room; a photo has edges everywhere
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    const auto isEdge = [&](double one, double other) {
        const auto lightAt = [&](double middle) {
            return page.behind({place.left(), middle - step / 2, place.width(), step});
        };
        const std::optional<QColor> here = lightAt(one), there = lightAt(other);
        return here && there && std::abs(qGray(here->rgb()) - qGray(there->rgb())) > visibly;
    };
    double top = place.top(), bottom = place.bottom();
    while (top > room.top() && !isEdge(top, top - 2 * step))
        top -= step;
    while (bottom < room.bottom() && !isEdge(bottom, bottom + 2 * step))
        bottom += step;
    QRectF free = room;
    if (top > room.top())
        free.setTop(std::min(top + gap, place.top()));
    if (bottom < room.bottom())
        free.setBottom(std::max(bottom - gap, place.bottom()));
    return free.height() < leastShare * room.height() ? room : free;
}

// Long strips are of little use for a diagram.
double usefulSize(const QRectF& rect)
{
    return std::min(rect.width(), 4 * rect.height()) * std::min(rect.height(), 2 * rect.width());
}

// The most useful rectangle between obstacles that holds the point, else anywhere.
QRectF largestFreeRect(const Surroundings& around, const QPointF& wanted)
{
    constexpr int mostObstacles = 80;
    const QVector<QRectF> obstacles = around.obstacles.mid(0, mostObstacles);
    std::vector<double> edges{around.page.left(), around.page.right()};
    for (const QRectF& obstacle : obstacles)
        for (const double edge : {obstacle.left(), obstacle.right()})
            if (edge > around.page.left() && edge < around.page.right())
                edges.push_back(edge);
    std::sort(edges.begin(), edges.end());

    QRectF best;
    double bestSize = 0;
    const auto offer = [&](double left, double right, double top, double bottom) {
        const QRectF rect(QPointF(left, top), QPointF(right, bottom));
        const double size = rect.isValid() ? usefulSize(rect) * (rect.contains(wanted) ? 4 : 1) : 0;
        if (size > bestSize) {
            bestSize = size;
            best = rect;
        }
    };
    for (size_t i = 0; i < edges.size(); ++i) {
        for (size_t j = i + 1; j < edges.size(); ++j) {
            std::vector<std::pair<double, double>> walls;
            for (const QRectF& obstacle : obstacles)
                if (obstacle.right() > edges[i] && obstacle.left() < edges[j])
                    walls.emplace_back(obstacle.top(), obstacle.bottom());
            std::sort(walls.begin(), walls.end());
            double top = around.page.top();
            for (const auto& [from, to] : walls) {
                offer(edges[i], edges[j], top, from);
                top = std::max(top, to);
            }
            offer(edges[i], edges[j], top, around.page.bottom());
        }
    }
    return best;
}

// Where the largest of the places is, if possible.
QRectF freeRoom(_Slide& slide, const Surroundings& around, const QVector<QRectF>& places)
{
    const QRectF area = diagramContentArea(slide) & around.page;
    if (!area.isEmpty() && !rectIntersectsAny(area, around.obstacles))
        return area;
    const auto largest = std::max_element(places.begin(), places.end(), [](const QRectF& a, const QRectF& b) {
        return a.width() * a.height() < b.width() * b.height();
    });
    return largestFreeRect(around, largest == places.end() ? area.center() : largest->center());
}

bool isFilledByDiagrams(const Shape& shape)
{
    const auto type = PlaceholderType(shape.placeholderType());
    return type == PlaceholderType::Object || type == PlaceholderType::VerticalObject ||
           type == PlaceholderType::Bitmap;
}

} // namespace

ShapeRange joined(const ShapeRange& one, const ShapeRange& other)
{
    std::vector<Shape*> shapes = one.shapes();
    shapes.insert(shapes.end(), other.begin(), other.end());
    return ShapeRange(shapes);
}

QRectF diagramRoom(_Slide& slide, const ShapeRange& leaving)
{
    QVector<QRectF> places;
    for (Shape* shape : leaving)
        if (const std::optional<QRectF> rect = roomTakenBy(*shape))
            places.append(*rect);
    const QRectF place = unitedRect(places);
    Surroundings around = surroundingsOf(slide, contentBounds(slide, leaving), leaving, place);
    if (!place.isEmpty())
        around.page = betweenBands(around.page, place, slide);
    return freeRoom(slide, around, places);
}

HRESULT fitDiagramIntoArea(const ShapeRange& diagram, const QRectF& room)
{
    const QRectF area = rectPointsToTwips(room);
    const QRectF bounds = diagram.outerRectangle();
    if (area.isEmpty() || bounds.isEmpty())
        return E_FAIL;
    constexpr double rounding = 2; // twips
    if (bounds.width() > area.width() + rounding || bounds.height() > area.height() + rounding) {
        const HRESULT code = layoutShapesInRect(area, diagram, true);
        return failed(code) ? code : writeVirtualFrame(diagram, diagram.outerRectangle());
    }
    if (const HRESULT code = centerShapesInRect(area, diagram); failed(code))
        return code;
    QRectF frame = diagramFrameRect(diagram, area.center()).value_or(diagram.outerRectangle());
    if (frame.width() > area.width() || frame.height() > area.height()) {
        frame.setSize(frame.size().scaled(area.size(), Qt::KeepAspectRatio));
        frame.moveCenter(area.center());
    }
    return writeVirtualFrame(diagram, frame);
}

HRESULT moveDiagramAside(_Slide& slide, const ShapeRange& diagram)
{
    constexpr double smallest = 0.33; // of its size; below that there is little to be seen of it
    const QRectF bounds = rectTwipsToPoints(diagram.outerRectangle());
    for (const ShapeRange& own : {ShapeRange(), diagram}) { // within the margins of the slide's texts, else its own
        const Surroundings around = surroundingsOf(slide, contentBounds(slide, own), diagram, {});
        const auto isCovered = [&](const QRectF& one) { return bounds.intersects(one.adjusted(gap, gap, -gap, -gap)); };
        if (std::none_of(around.obstacles.begin(), around.obstacles.end(), isCovered))
            return S_OK;
        const QRectF room = freeRoom(slide, around, {});
        if (room.width() >= smallest * bounds.width() && room.height() >= smallest * bounds.height())
            return fitDiagramIntoArea(diagram, room);
    }
    return S_OK;
}

std::optional<QRectF> diagramFrameRect(const ShapeRange& diagram, const QPointF& centre)
{
    for (drawing::AbstractShape* shape : collectRangeShapes(diagram, Collect::Leaves)) {
        const QString text = shape->api().tags().value(diagramFrame);
        const QJsonObject frame = QJsonDocument::fromJson(text.toUtf8()).object();
        if (!frame.contains("width") || !frame.contains("height"))
            continue;
        QRectF rect(0, 0, pointsToTwips(frame["width"].toDouble()), pointsToTwips(frame["height"].toDouble()));
        rect.moveCenter(centre);
        if (frame.contains("left") && frame.contains("top"))
            rect.moveTopLeft({pointsToTwips(frame["left"].toDouble()), pointsToTwips(frame["top"].toDouble())});
        return rect.isEmpty() ? std::nullopt : std::optional(rect);
    }
    return std::nullopt;
}

HRESULT writeVirtualFrame(const ShapeRange& diagram, const QRectF& twips)
{
    const QRectF points = rectTwipsToPoints(twips);
    const QJsonObject frame{
        {"left", points.left()}, {"top", points.top()}, {"width", points.width()}, {"height", points.height()}};
    const QString text = QString::fromUtf8(QJsonDocument(frame).toJson(QJsonDocument::Compact));
    for (drawing::AbstractShape* shape : collectRangeShapes(diagram, Collect::Leaves))
        if (const HRESULT code = shape->api().tags().add(diagramFrame, text); failed(code))
            return code;
    return S_OK;
}

HRESULT removeEmptyPlaceholders(_Slide& slide)
{
    std::vector<Shape*> empty;
    for (Shape* shape : slide.shapes().range())
        if (isFilledByDiagrams(*shape) && !placeholder::hasContent(*shape))
            empty.push_back(shape);
    return empty.empty() ? S_OK : ShapeRange(empty).remove();
}
