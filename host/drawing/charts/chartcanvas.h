// What all parts of a chart are painted with: texts, fills and lines in the colours of one theme. Twips.
#pragma once

#include "host/drawing/charts/chartmodel.h"
#include "host/drawing/theme.h"

#include <QFont>
#include <QPainter>
#include <QPainterPath>

namespace chart
{

constexpr double twips(double points)
{
    return points * 20;
}

// Parts of a text's size: its line stands so far above and below the baseline.
constexpr double textAscent = 0.75;
constexpr double textDescent = 0.25;

class Canvas
{
public:
    Canvas(QPainter& painter, const drawing::IThemeAgent& agent, bool paintsText);

    QPainter& painter() const { return m_painter; }

    double textWidth(const QString& text, const TextStyle& style) const;
    // From the start of the baseline, turned clockwise around it.
    void paintText(const QString& text, const TextStyle& style, const QPointF& baseline, double degrees = 0) const;
    void paintCentered(const QString& text, const TextStyle& style, const QPointF& middle, double degrees = 0) const;

    void fill(const QPainterPath& path, const drawing::Fill& fill) const;
    void stroke(const QPainterPath& path, const drawing::Outline& line) const;
    void strokeLine(const QPointF& from, const QPointF& to, const drawing::Outline& line) const;
    void paintArea(const QPainterPath& path, const ShapeLook& look) const; // nothing where the look is silent

private:
    QFont fontOf(const TextStyle& style) const;

    QPainter& m_painter;
    const drawing::IThemeAgent& m_agent;
    drawing::SchemeColorInterpreter m_interpreter;
    bool m_paintsText;
};

// The colour of the n-th series or slice where none is stated.
drawing::Color defaultColor(int index);
// What the look states, else the default of axes and grids.
drawing::Outline gridLine(const ShapeLook& look);

// How one series, or one of its points, is painted.
drawing::Fill fillOf(const Group& group, const Series& series, int point = -1);
std::optional<drawing::Outline> edgeOf(const Series& series, int point = -1);
drawing::Outline lineOf(const Series& series);
void paintMarker(const Canvas& canvas, const Group& group, const Series& series, const QPointF& middle,
                 double size = 0);
bool hasMarkers(const Group& group, const Series& series);

QString labelText(const Labels& labels, const Series& series, int point, double share);

// Each paints one kind of plot into the rectangle that is left for it.
void paintCartesianPlot(const Canvas& canvas, const Model& model, const QRectF& room);
void paintPiePlot(const Canvas& canvas, const Model& model, const QRectF& room);
void paintRadarPlot(const Canvas& canvas, const Model& model, const QRectF& room);

} // namespace chart
