/*
 * Paints texts, areas and lines of a chart with the theme's colours, and settles which look a
 * series or point has. Canvas turns a text into a path and sends it through the same fill as
 * areas, so texts can carry the same kinds of fill. The free functions look for a stated look
 * first, at the point and then at the series, and only then fall back to a default by the series'
 * index. A canvas told not to paint text still measures it.
 */
#include "host/drawing/charts/chartcanvas.h"

#include "host/drawing/fillpainter.h"
#include "host/drawing/numberformat.h"
#include "host/drawing/strokepainter.h"
#include "host/text/fonts.h"

#include <QFontMetricsF>

#include <cmath>

namespace chart
{

Canvas::Canvas(QPainter& painter, const drawing::IThemeAgent& agent, bool paintsText)
    : m_painter(painter)
    , m_agent(agent)
    , m_interpreter(agent.interpreter())
    , m_paintsText(paintsText)
{
}

// The Latin family comes first, so the East Asian one serves only the characters that the first
// lacks. Without a font scheme the face is taken by its own name.
QFont Canvas::fontOf(const TextStyle& style) const
{
    const drawing::ThemeFontScheme* fonts = m_agent.fontScheme();
    const QString latin = fonts ? fonts->resolve(style.face) : style.face;
    const QString eastAsian = fonts ? fonts->resolve(QStringLiteral("+mn-ea")) : QString();
    QFont font;
    font.setFamilies(
        {text::familyFor(latin, text::Script::Latin), text::familyFor(eastAsian, text::Script::EastAsian)});
    // Qt rejects pixel sizes of zero or less, so tiny texts are held at 1.
    font.setPixelSize(std::max(1, qRound(style.size)));
    font.setBold(style.bold);
    font.setItalic(style.italic);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

double Canvas::textWidth(const QString& text, const TextStyle& style) const
{
    return QFontMetricsF(fontOf(style)).horizontalAdvance(text);
}

void Canvas::paintText(const QString& text, const TextStyle& style, const QPointF& baseline, double degrees) const
{
    if (!m_paintsText)
        return;
    QPainterPath path;
    // Contours of a glyph may overlap; the odd-even rule that paths start with would leave holes
    // there.
    path.setFillRule(Qt::WindingFill);
    path.addText(0, 0, fontOf(style), text);
    // Qt applies the left factor first: the text turns around its own start and is then moved to
    // the baseline.
    fill((QTransform().rotate(degrees) * QTransform::fromTranslate(baseline.x(), baseline.y())).map(path), style.fill);
}

void Canvas::paintCentered(const QString& text, const TextStyle& style, const QPointF& middle, double degrees) const
{
    // The baseline lies below the middle by a quarter of the size: at size 200 that is 50, so the
    // line reaches from 100 above the middle to 100 below it.
    const QPointF start(-textWidth(text, style) / 2, (textAscent - textDescent) / 2 * style.size);
    // The way from the middle to the start turns with the text, which keeps the middle in place at
    // each angle.
    paintText(text, style, middle + QTransform().rotate(degrees).map(start), degrees);
}

void Canvas::fill(const QPainterPath& path, const drawing::Fill& fill) const
{
    drawing::FillArea area;
    area.path = path;
    area.bounds = path.boundingRect();
    drawing::paintFill(m_painter, area, fill, m_interpreter);
}

void Canvas::stroke(const QPainterPath& path, const drawing::Outline& line) const
{
    if (line.isVisible())
        drawing::paintOutline(m_painter, path, line, m_interpreter);
}

void Canvas::strokeLine(const QPointF& from, const QPointF& to, const drawing::Outline& line) const
{
    QPainterPath path(from);
    path.lineTo(to);
    stroke(path, line);
}

void Canvas::paintArea(const QPainterPath& path, const ShapeLook& look) const
{
    if (look.fill)
        fill(path, *look.fill);
    if (look.line)
        stroke(path, *look.line);
}

// Goes through the accents, then through them again in another brightness: index 7 is Accent2 at
// -0.4, index 13 Accent2 at 0.4, and index 36 starts over with plain Accent1. The index must not
// be negative, as the remainder would leave the accents.
drawing::Color defaultColor(int index)
{
    constexpr int accents = 6;
    constexpr double brightness[] = {0, -0.4, 0.4, -0.2, 0.6, -0.5}; // of each further round
    drawing::Color color(drawing::Color::SchemeColor(drawing::Color::Accent1 + index % accents));
    if (const double change = brightness[index / accents % std::size(brightness)]; change != 0)
        color.setBrightness(change);
    return color;
}

drawing::Outline gridLine(const ShapeLook& look)
{
    drawing::Outline line;
    drawing::Color grey(drawing::Color::Text1);
    grey.addTransform(drawing::ColorTransform::Tint, 75000);
    line.setFill(drawing::Fill::solid(grey));
    line.setWidth(drawing::Outline::defaultWidth);
    return look.line ? look.line->over(line) : line;
}

drawing::Fill fillOf(const Group& group, const Series& series, int point)
{
    if (const auto own = series.points.find(point); own != series.points.end() && own->second.look.fill)
        return *own->second.look.fill;
    if (series.look.fill)
        return *series.look.fill;
    const bool isRound = group.kind == Kind::Pie || group.kind == Kind::Doughnut; // rings vary each in itself
    // Point -1 means the series as a whole and never varies. In a pie that varies, slice 2 takes
    // the third accent; in a chart of two column series each column takes the colour of its
    // series.
    const bool varies = group.variesColors && (isRound || group.series.size() == 1) && point >= 0;
    return drawing::Fill::solid(defaultColor(varies ? point : series.index));
}

// Unlike lineOf, it gives no default: empty means that nobody states an edge, and then none is
// painted.
std::optional<drawing::Outline> edgeOf(const Series& series, int point)
{
    if (const auto own = series.points.find(point); own != series.points.end() && own->second.look.line)
        return own->second.look.line;
    return series.look.line;
}

drawing::Outline lineOf(const Series& series)
{
    constexpr int defaultWidth = 28575;
    drawing::Outline line;
    line.setFill(drawing::Fill::solid(defaultColor(series.index)));
    line.setWidth(defaultWidth);
    line.setJoinType(drawing::JoinType::Round);
    line.setEndingCap(drawing::LineCap::Round);
    return series.look.line ? series.look.line->over(line) : line;
}

bool hasMarkers(const Group& group, const Series& series)
{
    return group.hasMarkers && series.marker.symbol != "none";
}

// A size of 0 takes the one that the series states.
void paintMarker(const Canvas& canvas, const Group& group, const Series& series, const QPointF& middle, double size)
{
    static const QByteArray symbols[] = {"square", "diamond", "triangle", "x", "star", "circle", "plus", "dash"};
    if (!hasMarkers(group, series))
        return;
    // Automatic symbols follow the index of the series and repeat after eight: series 9 gets the
    // diamond, as series 1 does.
    const QByteArray symbol = series.marker.symbol.isEmpty() || series.marker.symbol == "auto"
                                  ? symbols[size_t(series.index) % std::size(symbols)]
                                  : series.marker.symbol;
    const double half = (size > 0 ? size : series.marker.size) / 2;
    const QRectF box(middle.x() - half, middle.y() - half, 2 * half, 2 * half);
    QPainterPath path;
    bool isOpen = false;
    if (symbol == "circle" || symbol == "dot") {
        path.addEllipse(box);
    } else if (symbol == "diamond") {
        path.addPolygon(QPolygonF({{middle.x(), box.top()},
                                   {box.right(), middle.y()},
                                   {middle.x(), box.bottom()},
                                   {box.left(), middle.y()}}));
    } else if (symbol == "triangle") {
        path.addPolygon(QPolygonF({{middle.x(), box.top()}, box.bottomRight(), box.bottomLeft()}));
    } else if (symbol == "dash") {
        // Cuts 0.7 of the half height off above and below: a box of 100 by 100 leaves a bar of 100
        // by 30.
        path.addRect(box.adjusted(0, half * 0.7, 0, -half * 0.7));
    } else if (symbol == "x" || symbol == "star" || symbol == "plus") {
        // These are bare strokes without an area, so they get their colour through the edge and
        // are not filled.
        isOpen = true;
        if (symbol != "plus") {
            path.moveTo(box.topLeft());
            path.lineTo(box.bottomRight());
            path.moveTo(box.topRight());
            path.lineTo(box.bottomLeft());
        }
        if (symbol != "x") {
            path.moveTo(middle.x(), box.top());
            path.lineTo(middle.x(), box.bottom());
        }
        if (symbol == "plus") {
            path.moveTo(box.left(), middle.y());
            path.lineTo(box.right(), middle.y());
        }
    } else {
        path.addRect(box);
    }
    // Polygons are added without their last side, which the edge would otherwise lack. In an open
    // symbol this only runs back over its last stroke.
    path.closeSubpath();
    const drawing::Outline line = lineOf(series);
    // Markers take the colour of the series' line; where that line is hidden, they still show in
    // the default colour.
    const drawing::Fill own = line.isVisible() ? *line.fill() : drawing::Fill::solid(defaultColor(series.index));
    if (!isOpen)
        canvas.fill(path, series.marker.look.fill.value_or(own));
    drawing::Outline edge;
    edge.setWidth(drawing::Outline::defaultWidth);
    if (isOpen)
        edge.setFill(own);
    if (series.marker.look.line)
        edge = series.marker.look.line->over(edge);
    canvas.stroke(path, edge);
}

QString labelText(const Labels& labels, const Series& series, int point, double share)
{
    QStringList parts;
    if (labels.series)
        parts += series.name;
    if (labels.category)
        parts += series.categories.value(point);
    if (labels.value && point < int(series.values.size()))
        parts += formattedNumber(series.values[size_t(point)], labels.format.isEmpty() ? series.format : labels.format);
    // A format without a percent sign is meant for the value, so the share falls back to whole
    // percents: 0.25 becomes 25%.
    if (labels.percent)
        parts +=
            formattedNumber(share, labels.format.contains(QLatin1Char('%')) ? labels.format : QStringLiteral("0%"));
    return parts.join(labels.separator);
}

} // namespace chart
