#include "host/drawing/charts/categorylabel.h"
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

constexpr double tickLength = twips(4.25);
constexpr double labelDistance = twips(2.83);

bool isNumber(double value)
{
    return std::isfinite(value);
}

double valueAt(const std::vector<double>& values, int index)
{
    return index >= 0 && index < int(values.size()) ? values[size_t(index)] : std::nan("");
}

// Curves through all points, without corners.
QPainterPath pathThrough(const std::vector<QPointF>& points, bool isSmooth)
{
    QPainterPath path(points.front());
    for (size_t i = 1; i < points.size(); ++i) {
        if (!isSmooth) {
            path.lineTo(points[i]);
            continue;
        }
        const QPointF before = points[i < 2 ? 0 : i - 2];
        const QPointF after = points[std::min(i + 1, points.size() - 1)];
        path.cubicTo(points[i - 1] + (points[i] - before) / 6, points[i] - (after - points[i - 1]) / 6, points[i]);
    }
    return path;
}

std::vector<QString> brokenLabel(const Canvas& canvas, const QString& text, const TextStyle& style, double width)
{
    std::vector<QString> lines;
    for (const QString& word : text.split(QLatin1Char(' '))) {
        const QString longer = lines.empty() ? word : lines.back() + QLatin1Char(' ') + word;
        if (lines.empty() || canvas.textWidth(longer, style) > width)
            lines.push_back(word);
        else
            lines.back() = longer;
    }
    return lines;
}

// Groups that share a pair of axes, with the scale of their values.
struct Pair {
    const Axis* categories = nullptr;
    const Axis* values = nullptr;
    std::vector<const Group*> groups;
    Scale scale;
    Scale xScale; // of scatter charts
    int count = 0;

    bool isHorizontal() const { return groups.front()->isHorizontal(); }
    bool isScatter() const { return groups.front()->kind == Kind::Scatter; }
    bool isPercent() const
    {
        return std::any_of(groups.begin(), groups.end(),
                           [](auto* group) { return group->grouping == Grouping::Percent; });
    }
};

class CartesianPlot
{
public:
    CartesianPlot(const Canvas& canvas, const Model& model, const QRectF& room)
        : m_canvas(canvas)
        , m_model(model)
        , m_room(room)
    {
        for (const Group& group : model.groups)
            pairFor(group).groups.push_back(&group);
        for (Pair& pair : m_pairs)
            measure(pair);
    }

    void paint()
    {
        placePlot();
        QPainterPath ground;
        ground.addRect(m_plot);
        m_canvas.paintArea(ground, m_model.plotLook);
        for (const Pair& pair : m_pairs)
            paintGrid(pair);
        for (const Pair& pair : m_pairs)
            for (const Group* group : pair.groups)
                paintGroup(pair, *group);
        for (const Pair& pair : m_pairs) {
            paintValueAxis(pair, pair.values, pair.scale, !pair.isHorizontal());
            if (pair.isScatter())
                paintValueAxis(pair, pair.categories, pair.xScale, false);
            else
                paintCategoryAxis(pair);
        }
        for (const Pair& pair : m_pairs)
            for (const Group* group : pair.groups)
                paintLabels(pair, *group);
    }

private:
    // --- axes and scales ---

    Pair& pairFor(const Group& group)
    {
        const Axis* categories = nullptr;
        const Axis* values = nullptr;
        for (const QByteArray& id : group.axes) {
            const Axis* axis = m_model.axis(id);
            if (!axis)
                continue;
            if (axis->kind == AxisKind::Value && (categories || group.kind != Kind::Scatter))
                values = axis;
            else if (!categories && axis->kind != AxisKind::Series)
                categories = axis;
        }
        for (Pair& pair : m_pairs)
            if (pair.values == values && pair.categories == categories)
                return pair;
        m_pairs.push_back({categories, values, {}, {}, {}, 0});
        return m_pairs.back();
    }

    void measure(Pair& pair)
    {
        Range range;
        Range xRange;
        for (const Group* group : pair.groups) {
            for (const Series& series : group->series) {
                pair.count = std::max({pair.count, int(series.values.size()), int(series.categories.size())});
                for (const double x : series.x)
                    xRange.include(x);
                if (!group->isStacked())
                    for (const double value : series.values)
                        range.include(value);
            }
            if (group->grouping == Grouping::Stacked)
                for (int i = 0; i < pair.count; ++i)
                    for (size_t s = 0; s < group->series.size(); ++s)
                        range.include(stacked(*group, s, i).second);
        }
        static const Axis plain;
        const Axis& axis = pair.values ? *pair.values : plain;
        constexpr int mostSteps = 10;
        if (pair.isPercent()) {
            constexpr double tenth = 0.1;
            pair.scale = {axis.minimum.value_or(0), axis.maximum.value_or(1), axis.majorUnit.value_or(tenth), 0,
                          axis.isReversed};
        } else {
            // Numbers above each other must not touch, also when names below take some of the room.
            constexpr double rowHeight = 1.7; // of a text's size
            const int rows = pair.isHorizontal() ? mostSteps : int(m_room.height() / (rowHeight * axis.style.size));
            pair.scale = Scale::of(range, axis, std::clamp(rows, 1, mostSteps));
        }
        if (pair.isScatter()) {
            if (xRange.isEmpty && pair.count > 0) {
                xRange.include(1);
                xRange.include(pair.count);
            }
            pair.xScale = Scale::of(xRange, pair.categories ? *pair.categories : plain, mostSteps);
        }
    }

    // From where to where a value reaches on top of those below it; shares of the whole in percent charts.
    static std::pair<double, double> stacked(const Group& group, size_t series, int index)
    {
        const double own = valueAt(group.series[series].values, index);
        const bool isPercent = group.grouping == Grouping::Percent;
        const auto counted = [isPercent](double number) {
            return !isNumber(number) ? 0 : isPercent ? std::abs(number) : number;
        };
        const double value = counted(own);
        double below = 0;
        for (size_t s = 0; s < series; ++s)
            if (const double one = counted(valueAt(group.series[s].values, index));
                group.kind == Kind::Line || group.kind == Kind::Area || (one < 0) == (value < 0))
                below += one;
        if (!isPercent)
            return {below, below + value};
        double whole = 0;
        for (const Series& one : group.series)
            if (const double part = valueAt(one.values, index); isNumber(part))
                whole += std::abs(part);
        if (whole == 0)
            return {0, 0};
        return {below / whole, (below + value) / whole};
    }

    // --- place on the plot ---

    // "along" counts along the categories, "up" along the values, both from 0 to 1.
    QPointF at(const Pair& pair, double along, double up) const
    {
        if (pair.isHorizontal())
            return {m_plot.left() + up * m_plot.width(), m_plot.bottom() - along * m_plot.height()};
        return {m_plot.left() + along * m_plot.width(), m_plot.bottom() - up * m_plot.height()};
    }

    static bool standsBetween(const Pair& pair)
    {
        return !pair.values || pair.values->crossesBetween || pair.groups.front()->kind == Kind::Column ||
               pair.groups.front()->kind == Kind::Bar;
    }

    static double slot(const Pair& pair)
    {
        return 1.0 / std::max(1, standsBetween(pair) ? pair.count : pair.count - 1);
    }

    static double categoryMiddle(const Pair& pair, int index)
    {
        const double place = (index + (standsBetween(pair) ? 0.5 : 0)) * slot(pair);
        return pair.categories && pair.categories->isReversed ? 1 - place : place;
    }

    QPointF pointOf(const Pair& pair, const Group& group, size_t series, int index) const
    {
        const double value =
            group.isStacked() ? stacked(group, series, index).second : valueAt(group.series[series].values, index);
        if (!pair.isScatter())
            return at(pair, categoryMiddle(pair, index), pair.scale.position(value));
        const std::vector<double>& x = group.series[series].x;
        return at(pair, pair.xScale.position(x.empty() ? index + 1 : valueAt(x, index)), pair.scale.position(value));
    }

    // --- room for labels ---

    static QString tickText(const Pair& pair, const Axis& axis, double value)
    {
        QString format = axis.format;
        if (axis.formatFromSource && !pair.groups.front()->series.empty())
            format = &axis == pair.values ? pair.groups.front()->series.front().format : QString();
        if (pair.isPercent() && &axis == pair.values && !format.contains(QLatin1Char('%')))
            format = QStringLiteral("0%");
        return formattedNumber(value, format);
    }

    static bool hasLabels(const Axis* axis) { return axis && !axis->isDeleted && axis->labelPosition != "none"; }
    static double tickSpace(const Axis& axis)
    {
        const bool isOut = axis.majorTicks == TickMark::Outside || axis.majorTicks == TickMark::Cross;
        return (isOut ? tickLength : 0) + labelDistance;
    }

    double widestTick(const Pair& pair, const Axis& axis, const Scale& scale) const
    {
        double widest = 0;
        for (const double tick : scale.ticks())
            widest = std::max(widest, m_canvas.textWidth(tickText(pair, axis, tick), axis.style));
        return widest;
    }

    QString categoryText(const Pair& pair, int index) const
    {
        for (const Group* group : pair.groups) {
            for (const Series& series : group->series) {
                if (const QString text = categoryLabel(series, pair.categories, index); !text.isEmpty())
                    return text;
            }
        }
        return QString::number(index + 1);
    }

    // True when the categories' axis runs through the plot, so that its labels take no room outside.
    static bool crossesInside(const Pair& pair)
    {
        if (!pair.categories || pair.categories->labelPosition == "low" || pair.categories->labelPosition == "high")
            return false;
        const double place = pair.scale.position(crossing(pair));
        return place > 0.001 && place < 0.999;
    }

    static double crossing(const Pair& pair)
    {
        const Axis* axis = pair.categories;
        if (axis && axis->crossesAt)
            return std::clamp(*axis->crossesAt, pair.scale.minimum, pair.scale.maximum);
        if (axis && axis->crosses == "max")
            return pair.scale.maximum;
        if (axis && axis->crosses == "min")
            return pair.scale.minimum;
        return pair.scale.logBase > 0 ? pair.scale.minimum : pair.scale.zero();
    }

    struct CategoryLabels {
        std::vector<std::vector<QString>> lines;
        double angle = 0;
        double depth = 0; // how far they reach away from the axis
    };

    CategoryLabels categoryLabels(const Pair& pair, double length) const
    {
        const Axis& axis = *pair.categories;
        const double width = length * slot(pair);
        CategoryLabels labels;
        double widest = 0;
        size_t mostLines = 1;
        for (int i = 0; i < pair.count; ++i) {
            const QString text = categoryText(pair, i);
            labels.lines.push_back(pair.isHorizontal() ? std::vector<QString>{text}
                                                       : brokenLabel(m_canvas, text, axis.style, width));
            mostLines = std::max(mostLines, labels.lines.back().size());
            for (const QString& line : labels.lines.back())
                widest = std::max(widest, m_canvas.textWidth(line, axis.style));
        }
        if (pair.isHorizontal()) {
            labels.depth = widest;
            return labels;
        }
        labels.angle = axis.style.rotation.value_or(0);
        if (!axis.style.rotation && widest > width && axis.labelInterval == 0)
            labels.angle = -45;
        if (labels.angle == 0) {
            labels.depth = (1 + (double(mostLines) - 1) * 1.22) * axis.style.size;
            return labels;
        }
        widest = 0;
        for (int i = 0; i < pair.count; ++i) {
            labels.lines[size_t(i)] = {categoryText(pair, i)};
            widest = std::max(widest, m_canvas.textWidth(labels.lines[size_t(i)].front(), axis.style));
        }
        const double radians = std::abs(labels.angle) / 180 * M_PI;
        labels.depth = widest * std::sin(radians) + axis.style.size * std::cos(radians);
        return labels;
    }

    void placePlot()
    {
        if (m_model.plotLayout.isInner && m_model.plotLayout.x) {
            m_plot = m_room;
            return;
        }
        QMarginsF margins;
        const auto widen = [&margins](char place, double by) {
            switch (place) {
            case 'l':
                margins.setLeft(std::max(margins.left(), by));
                break;
            case 'r':
                margins.setRight(std::max(margins.right(), by));
                break;
            case 't':
                margins.setTop(std::max(margins.top(), by));
                break;
            default:
                margins.setBottom(std::max(margins.bottom(), by));
                break;
            }
        };
        placeAxisTitles();
        for (const Pair& pair : m_pairs) {
            const auto addValues = [&](const Axis* axis, const Scale& scale, bool isVertical) {
                if (!hasLabels(axis))
                    return;
                const double half = axis->style.size / 2;
                if (isVertical) {
                    widen(isOpposite(*axis) ? 'r' : 'l', widestTick(pair, *axis, scale) + tickSpace(*axis));
                    widen('t', half);
                    widen('b', half);
                } else {
                    widen(isOpposite(*axis) ? 't' : 'b', axis->style.size + tickSpace(*axis));
                    const std::vector<double> ticks = scale.ticks();
                    if (!ticks.empty()) {
                        widen('l', m_canvas.textWidth(tickText(pair, *axis, ticks.front()), axis->style) / 2);
                        widen('r', m_canvas.textWidth(tickText(pair, *axis, ticks.back()), axis->style) / 2);
                    }
                }
            };
            addValues(pair.values, pair.scale, !pair.isHorizontal());
            if (pair.isScatter())
                addValues(pair.categories, pair.xScale, false);
            else if (hasLabels(pair.categories) && !crossesInside(pair)) {
                const double length =
                    pair.isHorizontal() ? m_room.height() : m_room.width() - margins.left() - margins.right();
                widen(pair.isHorizontal() ? 'l' : 'b',
                      categoryLabels(pair, length).depth + tickSpace(*pair.categories));
            }
        }
        m_plot = m_room.marginsRemoved(margins);
        m_plot.setWidth(std::max(m_plot.width(), 1.0));
        m_plot.setHeight(std::max(m_plot.height(), 1.0));
    }

    // On the right or at the top: behind the last category, or before the first one where they run backwards.
    bool isOpposite(const Axis& axis) const
    {
        const Axis* crossed = m_model.axis(axis.crossingId);
        return (axis.crosses == "max") != (crossed && crossed->isReversed);
    }

    void placeAxisTitles()
    {
        for (const Pair& pair : m_pairs) {
            for (const Axis* axis : {pair.categories, pair.values}) {
                if (!axis || axis->isDeleted || !axis->title)
                    continue;
                const bool isVertical = (axis == pair.values) != pair.isHorizontal();
                const double size = axis->title->style.size;
                const double gapX = m_room.width() * 0.02;
                const double gapY = m_room.height() * 0.02;
                if (isVertical && isOpposite(*axis)) {
                    m_titles.push_back({axis, m_room.right() - twips(12.8) - 0.16 * size, true});
                    m_room.setRight(m_room.right() - twips(12.4) - 0.98 * size - gapX);
                } else if (isVertical) {
                    m_titles.push_back({axis, m_room.left() + twips(12.8) + 0.16 * size, true});
                    m_room.setLeft(m_room.left() + twips(12.4) + 0.98 * size + gapX);
                } else if (axis == pair.values && isOpposite(*axis)) {
                    m_titles.push_back({axis, m_room.top() + twips(11.45) + 0.345 * size, false});
                    m_room.setTop(m_room.top() + twips(11.9) + 1.1 * size + gapY);
                } else {
                    m_titles.push_back({axis, m_room.bottom() - twips(11.45) - 0.345 * size, false});
                    m_room.setBottom(m_room.bottom() - twips(11.9) - 1.1 * size - gapY);
                }
            }
        }
    }

    void paintAxisTitle(const Axis* axis) const
    {
        for (const PlacedTitle& title : m_titles) {
            if (title.axis != axis)
                continue;
            const QString text = axis->title->lines.join(QLatin1Char(' '));
            const QPointF middle = title.isVertical ? QPointF(title.middle, m_plot.center().y())
                                                    : QPointF(m_plot.center().x(), title.middle);
            const double angle = axis->title->style.rotation.value_or(title.isVertical ? -90 : 0);
            m_canvas.paintCentered(text, axis->title->style, middle, angle);
        }
    }

    // --- painting ---

    void paintGrid(const Pair& pair) const
    {
        const auto paintLines = [&](const Axis* axis, const Scale& scale, bool isVertical) {
            if (!axis || !axis->majorGridlines)
                return;
            const drawing::Outline line = gridLine(*axis->majorGridlines);
            for (const double tick : scale.ticks()) {
                const double place = scale.position(tick);
                const double x = m_plot.left() + place * m_plot.width();
                const double y = m_plot.bottom() - place * m_plot.height();
                if (isVertical)
                    m_canvas.strokeLine({m_plot.left(), y}, {m_plot.right(), y}, line);
                else
                    m_canvas.strokeLine({x, m_plot.top()}, {x, m_plot.bottom()}, line);
            }
        };
        paintLines(pair.values, pair.scale, !pair.isHorizontal());
        if (pair.isScatter()) {
            paintLines(pair.categories, pair.xScale, false);
            return;
        }
        if (!pair.categories || !pair.categories->majorGridlines)
            return;
        const drawing::Outline line = gridLine(*pair.categories->majorGridlines);
        for (int i = 0; i <= (standsBetween(pair) ? pair.count : pair.count - 1); ++i)
            m_canvas.strokeLine(at(pair, i * slot(pair), 0), at(pair, i * slot(pair), 1), line);
    }

    void paintGroup(const Pair& pair, const Group& group) const
    {
        for (size_t i = 0; i < group.series.size(); ++i) {
            switch (group.kind) {
            case Kind::Column:
            case Kind::Bar:
                paintColumns(pair, group, i);
                break;
            case Kind::Area:
                paintAreaOf(pair, group, group.isStacked() ? i : group.series.size() - 1 - i);
                break;
            default:
                paintLineOf(pair, group, i);
                break;
            }
        }
    }

    QRectF columnOf(const Pair& pair, const Group& group, size_t series, int index) const
    {
        const double count = group.isStacked() ? 1 : double(group.series.size());
        const double overlap = group.isStacked() ? 0 : group.overlap;
        const double width = slot(pair) / (count - (count - 1) * overlap + group.gapWidth);
        const double cluster = width * (count - (count - 1) * overlap);
        const double number = group.isStacked() ? 0 : double(series);
        const bool isReversed = pair.categories && pair.categories->isReversed;
        const double shift = number * width * (1 - overlap) - cluster / 2;
        const double start = categoryMiddle(pair, index) + (isReversed ? -shift - width : shift);
        const auto [from, to] = group.isStacked()
                                    ? stacked(group, series, index)
                                    : std::pair(crossing(pair), valueAt(group.series[series].values, index));
        const auto place = [&pair](double value) { return std::clamp(pair.scale.position(value), 0.0, 1.0); };
        return QRectF(at(pair, start, place(from)), at(pair, start + width, place(to))).normalized();
    }

    void paintColumns(const Pair& pair, const Group& group, size_t number) const
    {
        const Series& series = group.series[number];
        for (int i = 0; i < int(series.values.size()); ++i) {
            if (!isNumber(series.values[size_t(i)]))
                continue;
            QPainterPath path;
            path.addRect(columnOf(pair, group, number, i));
            m_canvas.fill(path, fillOf(group, series, i));
            if (const std::optional<drawing::Outline> edge = edgeOf(series, i))
                m_canvas.stroke(path, *edge);
        }
    }

    void paintAreaOf(const Pair& pair, const Group& group, size_t number) const
    {
        const Series& series = group.series[number];
        if (series.values.empty())
            return;
        QPolygonF area;
        for (int i = 0; i < int(series.values.size()); ++i)
            area.append(pointOf(pair, group, number, i));
        for (int i = int(series.values.size()) - 1; i >= 0; --i) {
            const double below = group.isStacked() ? stacked(group, number, i).first : crossing(pair);
            area.append(at(pair, categoryMiddle(pair, i), pair.scale.position(below)));
        }
        QPainterPath path;
        path.addPolygon(area);
        path.closeSubpath();
        m_canvas.fill(path, fillOf(group, series));
        if (const std::optional<drawing::Outline> edge = edgeOf(series))
            m_canvas.stroke(path, *edge);
    }

    void paintLineOf(const Pair& pair, const Group& group, size_t number) const
    {
        const Series& series = group.series[number];
        std::vector<QPointF> points;
        const auto paintPiece = [&] {
            if (points.size() > 1 && group.hasLines)
                m_canvas.stroke(pathThrough(points, series.isSmooth), lineOf(series));
            points.clear();
        };
        for (int i = 0; i < int(series.values.size()); ++i) {
            if (isNumber(series.values[size_t(i)]))
                points.push_back(pointOf(pair, group, number, i));
            else
                paintPiece();
        }
        paintPiece();
        for (int i = 0; i < int(series.values.size()); ++i)
            if (isNumber(series.values[size_t(i)]))
                paintMarker(m_canvas, group, series, pointOf(pair, group, number, i));
    }

    void paintValueAxis(const Pair& pair, const Axis* axis, const Scale& scale, bool isVertical) const
    {
        if (!axis || axis->isDeleted)
            return;
        const drawing::Outline line = gridLine(axis->look);
        const bool isFar = isOpposite(*axis);
        const double x = isFar ? m_plot.right() : m_plot.left();
        const double y = isFar ? m_plot.top() : m_plot.bottom();
        if (isVertical)
            m_canvas.strokeLine({x, m_plot.top()}, {x, m_plot.bottom()}, line);
        else
            m_canvas.strokeLine({m_plot.left(), y}, {m_plot.right(), y}, line);
        const QPointF away = isVertical ? QPointF(isFar ? 1 : -1, 0) : QPointF(0, isFar ? -1 : 1);
        for (const double tick : scale.ticks()) {
            const double place = scale.position(tick);
            const QPointF point = isVertical ? QPointF(x, m_plot.bottom() - place * m_plot.height())
                                             : QPointF(m_plot.left() + place * m_plot.width(), y);
            if (axis->majorTicks != TickMark::None)
                m_canvas.strokeLine(point, point + away * tickLength, line);
            if (axis->labelPosition == "none")
                continue;
            const QString text = tickText(pair, *axis, tick);
            const double width = m_canvas.textWidth(text, axis->style);
            const double size = axis->style.size;
            const QPointF start = point + away * tickSpace(*axis);
            if (isVertical)
                m_canvas.paintText(text, axis->style, start + QPointF(isFar ? 0 : -width, textDescent * size));
            else
                m_canvas.paintText(text, axis->style, start + QPointF(-width / 2, isFar ? 0 : textAscent * size));
        }
        paintAxisTitle(axis);
    }

    void paintCategoryAxis(const Pair& pair) const
    {
        const Axis* axis = pair.categories;
        if (!axis || axis->isDeleted)
            return;
        const drawing::Outline line = gridLine(axis->look);
        const double up = pair.scale.position(crossing(pair));
        m_canvas.strokeLine(at(pair, 0, up), at(pair, 1, up), line);
        const QPointF away = pair.isHorizontal() ? QPointF(-1, 0) : QPointF(0, 1);
        if (axis->majorTicks != TickMark::None)
            for (int i = 0; i <= (standsBetween(pair) ? pair.count : pair.count - 1); ++i)
                m_canvas.strokeLine(at(pair, i * slot(pair), up), at(pair, i * slot(pair), up) + away * tickLength,
                                    line);
        if (axis->labelPosition != "none")
            paintCategoryLabels(pair, axis->labelPosition == "low" ? 0 : up, away);
        paintAxisTitle(axis);
    }

    void paintCategoryLabels(const Pair& pair, double up, const QPointF& away) const
    {
        const Axis& axis = *pair.categories;
        const double size = axis.style.size;
        const CategoryLabels labels = categoryLabels(pair, pair.isHorizontal() ? m_plot.height() : m_plot.width());
        int interval = std::max(1, axis.labelInterval);
        if (axis.labelInterval == 0 && labels.angle != 0)
            interval = std::max(1, int(std::ceil(1.1 * size / (slot(pair) * m_plot.width()))));
        for (int i = 0; i < pair.count; i += interval) {
            const QPointF start = at(pair, categoryMiddle(pair, i), up) + away * tickSpace(axis);
            const std::vector<QString>& lines = labels.lines[size_t(i)];
            if (pair.isHorizontal()) {
                m_canvas.paintText(lines.front(), axis.style,
                                   start + QPointF(-m_canvas.textWidth(lines.front(), axis.style), textDescent * size));
                continue;
            }
            if (labels.angle != 0) {
                const double width = m_canvas.textWidth(lines.front(), axis.style);
                const QPointF end = QTransform().rotate(labels.angle).map(QPointF(labels.angle < 0 ? width : 0, 0));
                m_canvas.paintText(lines.front(), axis.style, start + QPointF(0, textAscent * size) - end,
                                   labels.angle);
                continue;
            }
            for (size_t n = 0; n < lines.size(); ++n)
                m_canvas.paintText(lines[n], axis.style,
                                   start + QPointF(-m_canvas.textWidth(lines[n], axis.style) / 2,
                                                   (textAscent + double(n) * 1.22) * size));
        }
    }

    void paintLabels(const Pair& pair, const Group& group) const
    {
        for (size_t number = 0; number < group.series.size(); ++number) {
            const Series& series = group.series[number];
            for (int i = 0; i < int(series.values.size()); ++i) {
                const auto own = series.pointLabels.find(i);
                const Labels& labels = own == series.pointLabels.end() ? series.labels : own->second;
                if (!labels.isShown() || !isNumber(series.values[size_t(i)]))
                    continue;
                const QString text = labelText(labels, series, i, 0);
                m_canvas.paintCentered(text, labels.style, labelPlace(pair, group, number, i, labels, text));
            }
        }
    }

    QPointF labelPlace(const Pair& pair, const Group& group, size_t number, int index, const Labels& labels,
                       const QString& text) const
    {
        const double half = labels.style.size * 0.6;
        const double halfWidth = m_canvas.textWidth(text, labels.style) / 2 + twips(2);
        if (group.kind != Kind::Column && group.kind != Kind::Bar) {
            const QPointF point = pointOf(pair, group, number, index);
            if (group.kind == Kind::Area || labels.position == "ctr")
                return point;
            if (labels.position == "t")
                return point - QPointF(0, half + twips(3));
            if (labels.position == "b")
                return point + QPointF(0, half + twips(3));
            return point + QPointF(labels.position == "l" ? -halfWidth - twips(3) : halfWidth + twips(3), 0);
        }
        const QRectF column = columnOf(pair, group, number, index);
        const bool isNegative = group.series[number].values[size_t(index)] < 0;
        const QByteArray position = !labels.position.isEmpty() ? labels.position
                                    : group.isStacked()        ? QByteArray("ctr")
                                                               : QByteArray("outEnd");
        if (position == "ctr")
            return column.center();
        const bool isOutside = position == "outEnd";
        const bool isAtEnd = position != "inBase";
        if (pair.isHorizontal()) {
            const double end = isNegative == isAtEnd ? column.left() : column.right();
            const double outward = isNegative == isAtEnd ? -1 : 1;
            return {end + (isOutside ? outward : -outward) * halfWidth, column.center().y()};
        }
        const double end = isNegative == isAtEnd ? column.bottom() : column.top();
        const double outward = isNegative == isAtEnd ? 1 : -1;
        return {column.center().x(), end + (isOutside ? outward : -outward) * half};
    }

    struct PlacedTitle {
        const Axis* axis;
        double middle;
        bool isVertical;
    };

    const Canvas& m_canvas;
    const Model& m_model;
    QRectF m_room;
    QRectF m_plot; // between the axes
    std::vector<Pair> m_pairs;
    std::vector<PlacedTitle> m_titles;
};

} // namespace

void paintCartesianPlot(const Canvas& canvas, const Model& model, const QRectF& room)
{
    CartesianPlot(canvas, model, room).paint();
}

} // namespace chart
