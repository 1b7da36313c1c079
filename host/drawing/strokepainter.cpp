/*
 * Paints outlines with compound lines, dashes and line ends, or gives the area they cover.
 * withEnds() comes first: it splits a path into the line, shortened where ends need it, and the
 * shapes of the ends. strokesOf() then turns that line into one stroke with its pen for each band
 * of the compound line, moved sideways by besides(). For a solid colour paintOutline() draws these
 * strokes directly; for other fills it takes the joined area from outlineArea() and fills that
 * once. Lengths are in twips.
 */
#include "host/drawing/strokepainter.h"

#include "host/drawing/devicelayer.h"
#include "host/drawing/fillpainter.h"

#include <QPainterPathStroker>

#include <cmath>

namespace drawing
{

namespace
{

constexpr double emuPerTwip = 635;
constexpr double smallestEndWidth = 40; // ends of thin lines are those of a line of two points

struct Band { // shares of the line's width, from its outer edge
    double from;
    double to;
};

QVector<Band> bandsOf(CompoundLine compound)
{
    switch (compound) {
    case CompoundLine::Double:
        return {{0, 1.0 / 3}, {2.0 / 3, 1}};
    case CompoundLine::ThickThin:
        return {{0, 0.6}, {0.8, 1}};
    case CompoundLine::ThinThick:
        return {{0, 0.2}, {0.4, 1}};
    case CompoundLine::Triple:
        return {{0, 1.0 / 6}, {1.0 / 3, 2.0 / 3}, {5.0 / 6, 1}};
    case CompoundLine::Single:
        break;
    }
    return {{0, 1}};
}

// Dashes and gaps in widths of the line.
QVector<double> dashesOf(const Outline& line)
{
    QVector<double> dashes;
    switch (line.dashType()) {
    case DashType::Solid:
        return {};
    case DashType::Dot:
        dashes = {1, 3};
        break;
    case DashType::Dash:
        dashes = {4, 3};
        break;
    case DashType::DashDot:
        dashes = {4, 3, 1, 3};
        break;
    case DashType::LongDash:
        dashes = {8, 3};
        break;
    case DashType::LongDashDot:
        dashes = {8, 3, 1, 3};
        break;
    case DashType::LongDashDotDot:
        dashes = {8, 3, 1, 3, 1, 3};
        break;
    case DashType::SystemDash:
        dashes = {3, 1};
        break;
    case DashType::SystemDashDot:
        dashes = {3, 1, 1, 1};
        break;
    case DashType::SystemDashDotDot:
        dashes = {3, 1, 1, 1, 1, 1};
        break;
    case DashType::Custom:
        dashes = line.customDash();
        break;
    default:
        dashes = {1, 1};
        break;
    }
    // Caps reach half a width beyond the dash on both sides; the gaps must stay open.
    constexpr double shortest = 0.01;
    // Each dash loses what its caps add, and its gap gains the same, so the pattern keeps its
    // length: 4 and 3 with round caps become 3 and 4. A dot of 1 shrinks to 0.01 and its gap of 3
    // grows to 3.99.
    const double caps = line.endingCap() == LineCap::Flat ? 0 : 1;
    for (int i = 0; i + 1 < dashes.size(); i += 2) {
        const double dash = std::max(dashes[i] - caps, shortest);
        dashes[i + 1] = std::max(dashes[i + 1] + dashes[i] - dash, shortest);
        dashes[i] = dash;
    }
    return dashes;
}

Qt::PenCapStyle capOf(LineCap cap)
{
    return cap == LineCap::Round ? Qt::RoundCap : cap == LineCap::Square ? Qt::SquareCap : Qt::FlatCap;
}

Qt::PenJoinStyle joinOf(JoinType join)
{
    return join == JoinType::Round ? Qt::RoundJoin : join == JoinType::Bevel ? Qt::BevelJoin : Qt::MiterJoin;
}

QPen penOf(const Outline& line, double width)
{
    QPen pen(Qt::black, width, Qt::SolidLine, capOf(line.endingCap()), joinOf(line.joinType()));
    pen.setMiterLimit(line.miterLimit());
    // setDashPattern() turns the style into CustomDashLine, which strokesOf() asks for. Fewer than
    // two entries make no dash with a gap, and the line stays solid.
    if (const QVector<double> dashes = dashesOf(line); dashes.size() >= 2)
        pen.setDashPattern(dashes);
    return pen;
}

// One figure of a path as points, close enough together to look round.
struct Figure {
    QPolygonF points;
    bool isClosed = false;
};

QVector<Figure> figuresOf(const QPainterPath& path)
{
    // Flattening counts in pixels of the transform; a tenth of a twip is finer than any picture.
    constexpr double fineness = 10;
    QVector<Figure> figures;
    const QList<QPolygonF> polygons = path.toSubpathPolygons(QTransform::fromScale(fineness, fineness));
    for (const QPolygonF& polygon : polygons) {
        Figure figure;
        for (const QPointF& point : polygon) {
            const QPointF own = point / fineness;
            // Repeated points are left out because a step without length has no direction.
            if (figure.points.isEmpty() || QLineF(figure.points.last(), own).length() > 1e-6)
                figure.points.append(own);
        }
        if (figure.points.size() < 2)
            continue;
        figure.isClosed =
            figure.points.size() > 2 && QLineF(figure.points.first(), figure.points.last()).length() < 1e-3;
        figures.append(figure);
    }
    return figures;
}

QPainterPath pathOf(const Figure& figure)
{
    QPainterPath path;
    path.addPolygon(figure.points);
    if (figure.isClosed)
        path.closeSubpath();
    return path;
}

QPointF unit(const QPointF& vector)
{
    const double length = std::hypot(vector.x(), vector.y());
    // Where a line turns straight back, two opposite normals add up to nothing; the zero vector
    // then leaves the point in place.
    return length > 0 ? vector / length : QPointF();
}

// The figure beside itself, to the left of its way; for one that runs clockwise that is outside.
Figure besides(const Figure& figure, double distance)
{
    const QPolygonF& points = figure.points;
    // The repeated last point of a closed figure is left out here and appended again below, so
    // that first and last move together.
    const int count = points.size() - (figure.isClosed ? 1 : 0);
    const auto normal = [&](int from, int to) {
        const QPointF way = unit(points[to] - points[from]);
        return QPointF(way.y(), -way.x());
    };
    Figure result{{}, figure.isClosed};
    for (int i = 0; i < count; ++i) {
        const bool hasBefore = figure.isClosed || i > 0;
        const bool hasAfter = figure.isClosed || i + 1 < count;
        const QPointF before = hasBefore ? normal((i + count - 1) % count, i) : normal(i, i + 1);
        const QPointF after = hasAfter ? normal(i, (i + 1) % count) : before;
        const QPointF middle = unit(before + after);
        constexpr double sharpest = 0.25; // keeps the corner of a needle from flying away
        // A corner must go farther than the edges for these to keep their distance. At a right
        // angle the product is 0.707, so a distance of 10 moves the corner by 14.1. The floor
        // limits this to four times the distance.
        const double reach = std::max(QPointF::dotProduct(middle, after), sharpest);
        result.points.append(points[i] + middle * distance / reach);
    }
    if (figure.isClosed)
        result.points.append(result.points.first());
    return result;
}

double signedArea(const QPolygonF& points)
{
    // Gives twice the area, positive for figures that run clockwise on the screen; a unit square
    // gives 2. The edge back to the start counts only if the first point is repeated at the end.
    double sum = 0;
    for (int i = 0; i + 1 < points.size(); ++i)
        sum += points[i].x() * points[i + 1].y() - points[i + 1].x() * points[i].y();
    return sum;
}

QPainterPath besides(const QPainterPath& path, double distance)
{
    // Keeps the curves as they are instead of flattening them.
    if (distance == 0)
        return path;
    QPainterPath result;
    for (const Figure& figure : figuresOf(path)) {
        // Turns the sign for figures that run the other way, so that a positive distance means
        // outside for both.
        const bool isCounterClockwise = figure.isClosed && signedArea(figure.points) < 0;
        result.addPath(pathOf(besides(figure, isCounterClockwise ? -distance : distance)));
    }
    return result;
}

double factorOf(LineEndSize size)
{
    return size == LineEndSize::Small ? 2 : size == LineEndSize::Medium ? 3 : 5;
}

struct EndShape {
    QPainterPath area;
    double taken = 0; // length of the line that the end stands for
};

// Drawn with its tip at (0, 0), pointing to the right.
EndShape endShape(const Outline::End& end, double lineWidth)
{
    // A line of 10 twips gets the ends of one of 40: a medium triangle is 3 * 40 = 120 long.
    const double width = std::max(lineWidth, smallestEndWidth);
    const double length = factorOf(end.length) * width;
    const double half = factorOf(end.width) * width / 2;
    EndShape shape;
    switch (end.type) {
    case LineEndType::None:
        break;
    case LineEndType::Triangle:
        shape.area.addPolygon(QVector<QPointF>{{0, 0}, {-length, half}, {-length, -half}, {0, 0}});
        // The line stops a little inside the back of the triangle: no gap opens, and its blunt end
        // doesn't show beside the tip.
        shape.taken = length * 0.9;
        break;
    case LineEndType::Stealth:
        shape.area.addPolygon(QVector<QPointF>{{0, 0}, {-length, half}, {-length * 0.6, 0}, {-length, -half}, {0, 0}});
        shape.taken = length * 0.55;
        break;
    case LineEndType::Diamond:
        shape.area.addPolygon(
            QVector<QPointF>{{length / 2, 0}, {0, half}, {-length / 2, 0}, {0, -half}, {length / 2, 0}});
        break;
    case LineEndType::Oval:
        shape.area.addEllipse(QPointF(), length / 2, half);
        break;
    case LineEndType::Arrow: {
        QPainterPath hook;
        hook.moveTo(-length, half);
        hook.lineTo(0, 0);
        hook.lineTo(-length, -half);
        QPainterPathStroker stroker(QPen(Qt::black, lineWidth, Qt::SolidLine, Qt::RoundCap, Qt::MiterJoin));
        shape.area = stroker.createStroke(hook);
        // The tip of the hook's own line must not reach beyond the end.
        const double beyond = shape.area.boundingRect().right();
        shape.area.translate(-beyond, 0);
        // After the shift the corner of the hook lies at -beyond; the line stops half a width
        // behind it.
        shape.taken = beyond + lineWidth / 2;
        break;
    }
    }
    return shape;
}

// Takes so much of the line away at its end and answers the direction in which it arrived there.
double shorten(QPolygonF& points, double length)
{
    const QPointF tip = points.last();
    // Points within reach of the tip go, so the direction is taken over the length of the end and
    // not from the last tiny step of a curve. With points at 0, 90 and 100 and 27 to take, 90 goes
    // and the line ends at 73.
    while (points.size() > 2 && QLineF(points[points.size() - 2], tip).length() <= length)
        points.removeLast();
    const QPointF from = points[points.size() - 2];
    const QLineF last(from, tip);
    const double rest = last.length() - length;
    points.last() = rest > 0 ? last.pointAt(rest / last.length()) : from;
    return std::atan2(last.dy(), last.dx());
}

QPainterPath addEnd(Figure& figure, const Outline::End& end, double width)
{
    const EndShape shape = endShape(end, width);
    if (shape.area.isEmpty())
        return {};
    // Has to be read before shorten() moves the last point.
    const QPointF tip = figure.points.last();
    const double direction = shorten(figure.points, shape.taken);
    return (QTransform().rotateRadians(direction) * QTransform::fromTranslate(tip.x(), tip.y())).map(shape.area);
}

struct StrokeParts {
    QPainterPath line;
    QPainterPath ends;
};

StrokeParts withEnds(const QPainterPath& path, const Outline& outline, double width)
{
    if (outline.headEndType() == LineEndType::None && outline.tailEndType() == LineEndType::None)
        return {path, {}};
    StrokeParts parts;
    for (Figure figure : figuresOf(path)) {
        if (!figure.isClosed) {
            parts.ends.addPath(addEnd(figure, outline.tail(), width));
            // Reversed, the start becomes the last point and addEnd() serves it too. Reversing
            // back keeps the dashes starting at the head and the bands on their sides.
            std::reverse(figure.points.begin(), figure.points.end());
            parts.ends.addPath(addEnd(figure, outline.head(), width));
            std::reverse(figure.points.begin(), figure.points.end());
        }
        parts.line.addPath(pathOf(figure));
    }
    parts.ends.setFillRule(Qt::WindingFill);
    return parts;
}

// The strokes that make up the line, with their pens.
QVector<std::pair<QPainterPath, QPen>> strokesOf(const QPainterPath& path, const Outline& outline, double width)
{
    // Moves the middle of the line half a width inwards, so its outer edge lies on the path.
    const double inset = outline.alignment() == PenAlignment::Inset ? -width / 2 : 0;
    QVector<std::pair<QPainterPath, QPen>> strokes;
    for (const Band& band : bandsOf(outline.compoundLine())) {
        const double share = band.to - band.from;
        QPen pen = penOf(outline, width * share);
        QVector<double> dashes = pen.dashPattern();
        // The pen counts in its own narrower width: a band of a third of the line needs 12 for a
        // dash of 4.
        for (double& dash : dashes)
            dash /= share; // counted in widths of the whole line
        if (pen.style() == Qt::CustomDashLine)
            pen.setDashPattern(dashes);
        strokes.append({besides(path, inset + width * (0.5 - (band.from + band.to) / 2)), pen});
    }
    return strokes;
}

QPainterPath areaOf(const QPainterPath& path, const QPen& pen)
{
    return QPainterPathStroker(pen).createStroke(path);
}

} // namespace

void paintOutline(QPainter& painter, const QPainterPath& path, const Outline& outline,
                  const Color::InterpretingDelegation& theme)
{
    if (!outline.isVisible() || path.isEmpty())
        return;
    // However thin or small, a line never fades away.
    const double onePixel = 1 / std::max(deviceScale(painter).width(), 1e-6);
    // At 15 twips to the pixel a line of 5 is painted 15 wide.
    const double width = std::max(outline.width() / emuPerTwip, onePixel);
    const Fill& fill = *outline.fill();
    if (fill.kind() != FillType::Solid) {
        FillArea area;
        // One area holds all bands and ends, so a gradient runs across the whole outline instead
        // of starting anew in each.
        area.path = outlineArea(path, outline);
        paintFill(painter, area, fill, theme);
        return;
    }

    const QColor color = fill.color().toQColor(&theme);
    const StrokeParts parts = withEnds(path, outline, width);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    for (auto [line, pen] : strokesOf(parts.line, outline, width)) {
        pen.setColor(color);
        painter.strokePath(line, pen);
    }
    painter.fillPath(parts.ends, color);
    painter.restore();
}

QPainterPath outlineArea(const QPainterPath& path, const Outline& outline)
{
    const double width = std::max(outline.width() / emuPerTwip, 1.0);
    const StrokeParts parts = withEnds(path, outline, width);
    QPainterPath area = parts.ends;
    // Bands and ends may overlap, and the winding rule joins them; by the odd-even rule they would
    // cut holes in each other.
    area.setFillRule(Qt::WindingFill);
    for (const auto& [line, pen] : strokesOf(parts.line, outline, width))
        area.addPath(areaOf(line, pen));
    return area;
}

} // namespace drawing
