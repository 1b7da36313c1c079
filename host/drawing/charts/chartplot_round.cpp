/*
 * Draws pie, doughnut and radar charts onto a canvas, sharing one convention: angles are degrees
 * that start at the top and grow clockwise. The pie routine first shrinks the radius for outer
 * labels and pulled-out slices, then walks each ring, turning values into shares of its sum and
 * carrying a running angle from slice to slice. The radar routine builds a short-lived object
 * whose constructor settles spokes and names, then the circle, then the scale, each step needing
 * the one before. Painting afterwards only reads that state.
 */
#include "host/drawing/charts/chartcanvas.h"
#include "host/drawing/charts/chartscale.h"
#include "host/drawing/numberformat.h"

#include <QPainterPath>

#include <algorithm>
#include <cmath>

namespace chart
{

namespace
{

// Clockwise from the top.
QPointF onCircle(const QPointF& middle, double radius, double degrees)
{
    // Canvas y grows downwards, hence the minus: 0 degrees gives (0, -1), straight up, and 90
    // gives (1, 0), to the right.
    const double radians = degrees / 180 * M_PI;
    return middle + QPointF(std::sin(radians), -std::cos(radians)) * radius;
}

QPainterPath slice(const QPointF& middle, double inner, double outer, double start, double span)
{
    const auto box = [&middle](double radius) {
        return QRectF(middle.x() - radius, middle.y() - radius, 2 * radius, 2 * radius);
    };
    QPainterPath path;
    // A full turn is built from ellipses, since the arcs below would leave a visible radius where
    // start and end meet. The inner ellipse becomes a hole through the path's default odd-even
    // fill.
    if (std::abs(span) >= 360) {
        path.addEllipse(box(outer));
        if (inner > 0)
            path.addEllipse(box(inner));
        return path;
    }
    constexpr double top = 90; // angles of arcs count from the right, the other way round
    path.arcMoveTo(box(outer), top - start);
    // The negative span runs clockwise along the outer edge. The inner arc then runs back the
    // other way, so arcTo's connecting line and the closing line form the two straight sides.
    path.arcTo(box(outer), top - start, -span);
    if (inner > 0)
        path.arcTo(box(inner), top - start - span, span);
    else
        path.lineTo(middle);
    path.closeSubpath();
    return path;
}

// Magnitudes count, so -3 and 1 sum to 4 and take three quarters and one quarter. Values that
// aren't finite are left out here and in paintPiePlot alike, which keeps the spans adding up to
// 360.
double sumOf(const Series& series)
{
    double sum = 0;
    for (const double value : series.values)
        if (std::isfinite(value))
            sum += std::abs(value);
    return sum;
}

class RadarPlot
{
public:
    RadarPlot(const Canvas& canvas, const Model& model, const QRectF& room)
        : m_canvas(canvas)
        , m_model(model)
    {
        // A later axis of the same kind replaces an earlier one; a kind that doesn't occur leaves
        // its pointer null, which the painting methods check.
        for (const Axis& axis : model.axes)
            (axis.kind == AxisKind::Value ? m_values : m_categories) = &axis;
        Range range;
        for (const Group& group : model.groups) {
            for (const Series& series : group.series) {
                // The longest list of values or categories sets the number of spokes, so m_names
                // never has more entries than m_count.
                m_count = std::max({m_count, int(series.values.size()), int(series.categories.size())});
                if (m_names.size() < series.categories.size())
                    m_names = series.categories;
                for (const double value : series.values)
                    range.include(value);
            }
        }
        // Needs m_names and m_categories, and must come before the scale, whose tick count depends
        // on m_radius.
        place(room);
        static const Axis plain;
        const Axis& axis = m_values ? *m_values : plain;
        constexpr double roomForTick = 2.63; // of a text's size
        // With a radius of 100 and text of size 10, 100 / 26.3 gives 3.
        m_scale = Scale::of(range, axis, std::clamp(int(m_radius / (roomForTick * axis.style.size)), 1, 10));
    }

    void paint() const
    {
        // Without this, the tick labels would still call at(0, tick) and divide zero by zero.
        if (m_count == 0)
            return;
        paintGrid();
        for (const Group& group : m_model.groups)
            for (const Series& series : group.series)
                paintSeries(group, series);
        paintLabels();
    }

private:
    double nameDistance() const { return distanceOfRadius * m_radius + distanceOfSize * nameSize(); }
    double nameSize() const { return m_categories ? m_categories->style.size : twips(10); }

    // The names stand around the circle; it takes what they leave.
    void place(const QRectF& room)
    {
        double widest = 0;
        for (int i = 0; i < m_names.size(); ++i) {
            // Only the sideways part of a name's direction costs width: nothing at the top, the
            // full text width at the far right.
            const double sideways = std::abs(onCircle(QPointF(), 1, 360.0 * i / m_names.size()).x());
            widest = std::max(
                widest, sideways * m_canvas.textWidth(m_names[i], m_categories ? m_categories->style : TextStyle()));
        }
        const double outside = distanceOfSize * nameSize();
        // The gap to the names itself grows with the radius, so the division solves for it. A room
        // of 300 by 300, text size 10 and widest 40 give min(140, 110) - 3.7 = 106.3, and 106.3 /
        // 1.127 is about 94.3.
        const double half = std::min(room.height() / 2 - nameSize(), room.width() / 2 - widest) - outside;
        m_radius = std::max(1.0, half / (1 + distanceOfRadius));
        m_middle = room.center();
    }

    // Values beyond the scale are held at the middle or on the circle. Needs m_count above zero
    // and a finished m_scale.
    QPointF at(int index, double value) const
    {
        return onCircle(m_middle, m_radius * std::clamp(m_scale.position(value), 0.0, 1.0), 360.0 * index / m_count);
    }

    void paintGrid() const
    {
        if (m_values && !m_values->isDeleted) {
            const drawing::Outline spoke = gridLine(m_values->look);
            for (int i = 0; i < m_count; ++i)
                m_canvas.strokeLine(m_middle, at(i, m_scale.maximum), spoke);
        }
        // Rings depend on the gridlines alone, so they remain when the axis is deleted and its
        // spokes are gone.
        if (!m_values || !m_values->majorGridlines)
            return;
        const drawing::Outline line = gridLine(*m_values->majorGridlines);
        for (const double tick : m_scale.ticks()) {
            // Each ring is a polygon with a corner on every spoke, so a series of equal values
            // runs parallel to it.
            QPolygonF ring;
            for (int i = 0; i < m_count; ++i)
                ring.append(at(i, tick));
            QPainterPath path;
            path.addPolygon(ring);
            path.closeSubpath();
            m_canvas.stroke(path, line);
        }
    }

    void paintSeries(const Group& group, const Series& series) const
    {
        QPolygonF line;
        // A gap in the data is drawn at the minimum rather than skipped, because a point's index
        // decides its spoke.
        for (int i = 0; i < int(series.values.size()); ++i)
            line.append(at(i, std::isfinite(series.values[size_t(i)]) ? series.values[size_t(i)] : m_scale.minimum));
        QPainterPath path;
        path.addPolygon(line);
        path.closeSubpath();
        // Filled groups get an outline only if the series has its own line, and no markers.
        if (group.isFilled) {
            m_canvas.fill(path, fillOf(group, series));
            if (series.look.line)
                m_canvas.stroke(path, *series.look.line);
            return;
        }
        m_canvas.stroke(path, lineOf(series));
        for (const QPointF& point : line)
            paintMarker(m_canvas, group, series, point);
    }

    void paintLabels() const
    {
        if (m_categories && !m_categories->isDeleted && m_categories->labelPosition != "none") {
            for (int i = 0; i < m_names.size(); ++i) {
                const QPointF edge = onCircle(QPointF(), 1, 360.0 * i / m_count);
                const double halfWidth = m_canvas.textWidth(m_names[i], m_categories->style) / 2;
                // Text is painted centred, so its middle moves outwards by half its extent plus
                // the gap: purely upwards for the first name, purely sideways at 90 degrees.
                const QPointF half(edge.x() * (halfWidth + nameDistance()),
                                   edge.y() * (nameSize() / 2 + nameDistance()));
                m_canvas.paintCentered(m_names[i], m_categories->style, m_middle + edge * m_radius + half);
            }
        }
        if (!m_values || m_values->isDeleted || m_values->labelPosition == "none")
            return;
        // Tick labels stand beside the first spoke, which points straight up.
        for (const double tick : m_scale.ticks()) {
            const QString format = m_values->formatFromSource ? QString() : m_values->format;
            m_canvas.paintText(formattedNumber(tick, format), m_values->style,
                               at(0, tick) + QPointF(twips(7), textDescent * m_values->style.size));
        }
    }

    // How far names stand from the circle: parts of its radius and of their size.
    static constexpr double distanceOfRadius = 0.127;
    static constexpr double distanceOfSize = 0.37;

    // Canvas and model are held by reference, and the axis pointers point into the model, so both
    // must outlive this object.
    const Canvas& m_canvas;
    const Model& m_model;
    const Axis* m_categories = nullptr;
    const Axis* m_values = nullptr;
    QStringList m_names;
    int m_count = 0;
    QPointF m_middle;
    double m_radius = 0;
    Scale m_scale;
};

void paintSliceLabel(const Canvas& canvas, const Labels& labels, const QString& text, const QPointF& middle,
                     double inner, double radius, double degrees)
{
    const double halfWidth = canvas.textWidth(text, labels.style) / 2;
    const QPointF outward = onCircle(QPointF(), 1, degrees);
    // Half the text's extent along the outward direction: for text 40 wide and 10 high, 20 at the
    // right and 5 at the top.
    const double halfDepth = std::abs(outward.x()) * halfWidth + std::abs(outward.y()) * labels.style.size / 2;
    double distance = radius - halfDepth - twips(4);
    if (labels.position == "ctr" || inner > 0)
        distance = (inner + radius) / 2;
    // Tested last, so it also overrides the mid-band placement used for rings.
    if (labels.position == "outEnd")
        distance = radius + halfDepth + twips(4);
    canvas.paintCentered(text, labels.style, middle + outward * distance);
}

} // namespace

void paintPiePlot(const Canvas& canvas, const Model& model, const QRectF& room)
{
    // Only the first group is drawn, and the caller must supply at least one.
    const Group& group = model.groups.front();
    if (group.series.empty())
        return;
    const bool isRing = group.kind == Kind::Doughnut;
    const size_t rings = isRing ? group.series.size() : 1;
    const bool hasOuterLabels = std::any_of(group.series.begin(), group.series.end(), [](const Series& series) {
        return series.labels.isShown() && series.labels.position == "outEnd";
    });
    double radius = std::min(room.width(), room.height()) / 2;
    if (hasOuterLabels)
        radius -= 1.5 * group.series.front().labels.style.size;
    double farthest = 0;
    for (const auto& [index, point] : group.series.front().points)
        farthest = std::max(farthest, point.explosion);
    // Explosion is a fraction of the radius: with 100 available and 0.25, the radius becomes 80
    // and the slice moves 20, just reaching the limit.
    radius = std::max(1.0, radius / (1 + farthest));
    const double hole = isRing ? radius * group.holeSize : 0;
    // The first series is innermost. A radius of 100, hole size 0.5 and two rings give bands from
    // 50 to 75 and 75 to 100.
    const double depth = (radius - hole) / double(rings);
    for (size_t ring = 0; ring < rings; ++ring) {
        const Series& series = group.series[ring];
        const double sum = sumOf(series);
        double angle = group.firstAngle;
        // A sum of zero ends the loop at once, before any share is divided by it.
        for (int i = 0; sum > 0 && i < int(series.values.size()); ++i) {
            const double value = series.values[size_t(i)];
            if (!std::isfinite(value))
                continue;
            const double share = std::abs(value) / sum;
            const double span = 360 * share;
            const auto own = series.points.find(i);
            // A point's own entry replaces the series' explosion entirely, even when it is zero.
            const double explosion = own == series.points.end() ? series.explosion : own->second.explosion;
            // Shifting along the slice's bisector keeps the gaps on both sides equal; the label
            // uses the same shifted middle.
            const QPointF middle = onCircle(room.center(), explosion * radius, angle + span / 2);
            const double inner = hole + double(ring) * depth;
            const QPainterPath path = slice(middle, inner, inner + depth, angle, span);
            canvas.fill(path, fillOf(group, series, i));
            if (const std::optional<drawing::Outline> edge = edgeOf(series, i))
                canvas.stroke(path, *edge);
            const auto ownLabels = series.pointLabels.find(i);
            const Labels& labels = ownLabels == series.pointLabels.end() ? series.labels : ownLabels->second;
            if (labels.isShown())
                paintSliceLabel(canvas, labels, labelText(labels, series, i, share), middle, inner, inner + depth,
                                angle + span / 2);
            angle += span;
        }
    }
}

void paintRadarPlot(const Canvas& canvas, const Model& model, const QRectF& room)
{
    RadarPlot(canvas, model, room).paint();
}

} // namespace chart
