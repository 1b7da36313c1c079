#include "host/drawing/charts/chartpainter.h"

#include "host/document/shape.h"
#include "host/drawing/charts/chartcanvas.h"
#include "host/drawing/charts/charttheme.h"
#include "host/package/package.h"

#include <algorithm>
#include <cmath>

namespace chart
{

namespace
{

constexpr double pageMargin = 0.02; // of the chart's size, around everything and between its parts

struct LegendEntry {
    QString text;
    const Group* group = nullptr;
    const Series* series = nullptr;
    int point = -1;
};

// Where each point has a colour of its own, the legend tells the points apart.
bool listsPoints(const Group& group)
{
    const bool isBars = group.kind == Kind::Bar || group.kind == Kind::Column;
    return group.isRound() || (isBars && group.variesColors && group.series.size() == 1);
}

std::vector<LegendEntry> entriesOf(const Model& model, bool isColumn)
{
    std::vector<LegendEntry> entries;
    for (const Group& group : model.groups) {
        const size_t first = entries.size();
        for (const Series& series : group.series) {
            if (!listsPoints(group)) {
                entries.push_back({series.name, &group, &series, -1});
                continue;
            }
            if (&series != &group.series.front())
                break;
            for (int i = 0; i < int(series.values.size()); ++i)
                entries.push_back({series.categories.value(i, QString::number(i + 1)), &group, &series, i});
        }
        // One above the other, names stand as their columns do.
        if (isColumn && (group.isStacked() || group.kind == Kind::Bar))
            std::reverse(entries.begin() + std::ptrdiff_t(first), entries.end());
    }
    const std::vector<int>& deleted = model.legend->deletedEntries;
    std::vector<LegendEntry> kept;
    constexpr size_t mostEntries = 500; // there is never room for more
    for (size_t i = 0; i < std::min(entries.size(), mostEntries); ++i)
        if (std::find(deleted.begin(), deleted.end(), int(i)) == deleted.end())
            kept.push_back(entries[i]);
    return kept;
}

// Entries in a grid of equal rows; each column is as wide as its widest entry.
class LegendPainter
{
public:
    LegendPainter(const Canvas& canvas, const Model& model)
        : m_canvas(canvas)
        , m_legend(*model.legend)
        , m_isColumn(m_legend.place == 'r' || m_legend.place == 'l' || m_legend.place == 'c')
        , m_entries(entriesOf(model, m_isColumn))
    {
        const bool hasLine = std::any_of(m_entries.begin(), m_entries.end(),
                                         [](const LegendEntry& entry) { return entry.group->showsLine(); });
        m_symbolWidth = hasLine ? twips(22.7) : 0.6 * size();
    }

    bool isEmpty() const { return m_entries.empty(); }
    bool isColumn() const { return m_isColumn; }
    double rowHeight() const { return 1.2 * size(); }
    QSizeF contentSize() const { return QSizeF(widthWith(m_columns), rowCount() * rowHeight()); }

    void fitInto(double width)
    {
        m_columns = m_isColumn ? 1 : int(m_entries.size());
        while (m_columns > 1 && widthWith(m_columns) > width)
            --m_columns;
    }

    void paint(const QPointF& corner) const
    {
        for (size_t i = 0; i < m_entries.size(); ++i) {
            const int column = int(i) % m_columns;
            const double x = corner.x() + (column > 0 ? widthWith(m_columns, column) + gap() : 0);
            const double middle = corner.y() + (int(i) / m_columns + 0.5) * rowHeight();
            paintSymbol(m_entries[i], x, middle);
            m_canvas.paintText(m_entries[i].text, m_legend.style,
                               {x + m_symbolWidth + textDistance(), middle + (textAscent - textDescent) / 2 * size()});
        }
    }

private:
    double size() const { return m_legend.style.size; }
    double textDistance() const { return 0.185 * size() + twips(1); }
    double gap() const { return 0.64 * size(); }
    int rowCount() const { return (int(m_entries.size()) + m_columns - 1) / m_columns; }

    double widthWith(int columns, int upTo = -1) const
    {
        double width = 0;
        for (int column = 0; column < (upTo < 0 ? columns : upTo); ++column) {
            double widest = 0;
            for (size_t i = size_t(column); i < m_entries.size(); i += size_t(columns))
                widest = std::max(widest, m_canvas.textWidth(m_entries[i].text, m_legend.style));
            width += (column > 0 ? gap() : 0) + m_symbolWidth + textDistance() + widest;
        }
        return width;
    }

    void paintSymbol(const LegendEntry& entry, double x, double middle) const
    {
        const double side = 0.6 * size();
        if (entry.group->showsLine()) {
            if (entry.group->hasLines)
                m_canvas.strokeLine({x, middle}, {x + m_symbolWidth, middle}, lineOf(*entry.series));
            paintMarker(m_canvas, *entry.group, *entry.series, {x + m_symbolWidth / 2, middle}, side);
            return;
        }
        QPainterPath path;
        path.addRect(x + (m_symbolWidth - side) / 2, middle - side / 2, side, side);
        m_canvas.fill(path, fillOf(*entry.group, *entry.series, entry.point));
        if (const std::optional<drawing::Outline> edge = edgeOf(*entry.series, entry.point))
            m_canvas.stroke(path, *edge);
    }

    const Canvas& m_canvas;
    const Legend& m_legend;
    bool m_isColumn;
    std::vector<LegendEntry> m_entries;
    int m_columns = 1;
    double m_symbolWidth = 0;
};

class ChartPainter
{
public:
    ChartPainter(const Canvas& canvas, const Model& model, const QSizeF& size)
        : m_canvas(canvas)
        , m_model(model)
        , m_size(size)
        , m_gapX(size.width() * pageMargin)
        , m_gapY(size.height() * pageMargin)
        , m_room(QRectF(QPointF(), size).adjusted(m_gapX, m_gapY, -m_gapX, -m_gapY))
    {
    }

    void paint()
    {
        paintGround();
        if (m_model.title)
            paintTitle(*m_model.title);
        if (!m_model.isPainted())
            return;
        if (m_model.legend)
            paintLegend();
        const Group& first = m_model.groups.front();
        if (first.isRound())
            paintPiePlot(m_canvas, m_model, plotRoom());
        else if (first.kind == Kind::Radar)
            paintRadarPlot(m_canvas, m_model, plotRoom());
        else
            paintCartesianPlot(m_canvas, m_model, plotRoom());
    }

private:
    void paintGround() const
    {
        QPainterPath path;
        const QRectF whole(QPointF(), m_size);
        constexpr double corner = 300;
        if (m_model.hasRoundedCorners)
            path.addRoundedRect(whole, corner, corner);
        else
            path.addRect(whole);
        m_canvas.paintArea(path, m_model.look);
        if (m_model.isPainted() || m_model.look.line)
            return;
        m_canvas.stroke(path, gridLine({}));
    }

    QRectF plotRoom() const
    {
        const ManualLayout& layout = m_model.plotLayout;
        if (!layout.x || !layout.y || !layout.width || !layout.height)
            return m_room;
        return QRectF(*layout.x * m_size.width(), *layout.y * m_size.height(), *layout.width * m_size.width(),
                      *layout.height * m_size.height());
    }

    void paintTitle(const Title& title)
    {
        const double size = title.style.size;
        const double lineHeight = 1.22 * size;
        const double height = 1.59 * size + (title.lines.size() - 1) * lineHeight;
        double widest = 0;
        for (const QString& line : title.lines)
            widest = std::max(widest, m_canvas.textWidth(line, title.style));
        double top = m_room.top() + twips(3.8);
        double middle = m_size.width() / 2;
        if (title.layout.x && title.layout.y) {
            top = *title.layout.y * m_size.height();
            middle = *title.layout.x * m_size.width() + widest / 2;
        }
        double baseline = top + 1.05 * size;
        for (const QString& line : title.lines) {
            m_canvas.paintText(line, title.style, {middle - m_canvas.textWidth(line, title.style) / 2, baseline});
            baseline += lineHeight;
        }
        if (!title.overlays)
            m_room.setTop(m_room.top() + twips(3.8) + height + m_gapY);
    }

    void paintLegend()
    {
        LegendPainter legend(m_canvas, m_model);
        if (legend.isEmpty())
            return;
        legend.fitInto(m_room.width());
        const QSizeF size = legend.contentSize();
        const double textSize = m_model.legend->style.size;
        QPointF corner((m_size.width() - size.width()) / 2, (m_size.height() - size.height()) / 2);
        const double padding = 0.33 * textSize;
        QRectF room = m_room;
        switch (m_model.legend->place) {
        case 'b':
            corner.setY(m_size.height() - twips(0.85) + 0.075 * textSize - size.height());
            room.setBottom(corner.y() - twips(6.4) - 0.06 * textSize - m_gapY);
            break;
        case 't':
            corner.setY(m_room.top() + 0.25 * textSize);
            room.setTop(corner.y() + size.height() + 0.15 * textSize + m_gapY);
            break;
        case 'l':
            corner.setX(m_room.left() + padding);
            room.setLeft(corner.x() + size.width() + padding + m_gapX);
            break;
        case 'c':
            corner.setY(m_room.top());
            [[fallthrough]];
        default:
            corner.setX(m_room.right() - size.width());
            room.setRight(corner.x() - padding - m_gapX);
            break;
        }
        const ManualLayout& layout = m_model.legend->layout;
        if (layout.x && layout.y)
            corner = QPointF(*layout.x * m_size.width() + padding, *layout.y * m_size.height());
        if (!m_model.legend->overlays)
            m_room = room;
        QPainterPath path;
        path.addRect(QRectF(corner, size).adjusted(-padding, 0, padding, 0));
        m_canvas.paintArea(path, m_model.legend->look);
        legend.paint(corner);
    }

    const Canvas& m_canvas;
    const Model& m_model;
    QSizeF m_size;
    double m_gapX;
    double m_gapY;
    QRectF m_room; // what is left for the next part
};

} // namespace

} // namespace chart

namespace drawing
{

void paintChart(QPainter& painter, const AbstractShape& shape, const QSizeF& size, const IThemeAgent& agent,
                const KDrawingEnvParam& environment)
{
    const package::Part* part = chart::partOf(shape.api());
    if (!part)
        return;
    const chart::Model model = chart::Model::read(*part);
    const std::unique_ptr<ChartTheme> own = ChartTheme::of(*part, agent);
    chart::ChartPainter(chart::Canvas(painter, own ? *own : agent, environment.paintsText), model, size).paint();
}

} // namespace drawing
