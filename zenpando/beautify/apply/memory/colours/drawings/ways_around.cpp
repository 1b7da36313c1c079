/*
 * Spreads points evenly along the outline of a shape, on the line itself or a little outside. The
 * parts of the outline are mapped to the page and cut into straight steps, whose total length sets
 * the distance between points. The shape must have a geometry, as it is read without asking.
 */
#include "zenpando/beautify/apply/memory/colours/drawings/ways_around.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <QLineF>
#include <QPainterPath>

#include <vector>

using namespace BEAUTIFYDOCUMENT;

QPolygonF colored::wayAround(const drawing::AbstractShape& shape, double outside)
{
    const QSizeF size = shape.frame().boundingRectangle(nullptr).size();
    const QTransform toPage = shapeToPage(shape);
    QPainterPath form;
    std::vector<QLineF> steps;
    double length = 0;
    for (const drawing::GeometryPath& part : shape.geometry()->outlines(size).paths) {
        const QPainterPath path = toPage.map(part.path);
        form.addPath(path);
        for (const QPolygonF& line : path.toSubpathPolygons())
            for (int i = 1; i < line.size(); ++i) {
                steps.emplace_back(line[i - 1], line[i]);
                length += steps.back().length();
            }
    }
    const double aside = shape.api().fill() ? outside : 0;
    QPolygonF way;
    double passed = 0;
    for (const QLineF& step : steps) {
        const double before = passed;
        passed += step.length();
        // On an outline 400 long the points lie at 2, 6, 10 and so on, and a long step takes
        // several. A step without length takes none, so nothing is divided by zero.
        for (double next = (way.size() + 0.5) / placesOnWay * length; next < passed;
             next = (way.size() + 0.5) / placesOnWay * length) {
            const QPointF at = step.pointAt((next - before) / step.length());
            if (aside == 0) {
                way.push_back(at);
                continue;
            }
            const QLineF across = step.normalVector().unitVector();
            const QPointF beside(aside * across.dx(), aside * across.dy());
            // Which side is outside depends on the direction of the outline, so a point that falls
            // into the form is put on the other side.
            way.push_back(form.contains(at + beside) ? at - beside : at + beside);
        }
    }
    return way;
}
