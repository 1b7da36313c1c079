/*
 * Turns an SVG drawing into the geometry of a shape. The drawing is rendered onto a paint device
 * that gathers the covered area instead of pixels, and that area is then written as a DrawingML
 * custom path, from which the geometry is read. Both steps share one square coordinate space, so
 * the form stretches with whatever frame the shape gets.
 */
#include "zenpando/beautify/apply/visuals/icon_outline.h"

#include "host/drawing/safesvg.h"

#include <QPaintEngine>
#include <QPainter>
#include <QSvgRenderer>

namespace
{

constexpr int side = 4000; // of the square in which the form is traced; fine enough for one that fills a slide

// A device that keeps only where it was painted on.
class Tracer : public QPaintDevice, private QPaintEngine
{
public:
    Tracer()
        : QPaintEngine(AllFeatures)
    {
    }

    // The device is its own engine: QPainter asks it here for where to paint, and its calls come
    // back to the overrides below. The cast is needed because Qt declares this method const but
    // wants a mutable engine.
    QPaintEngine* paintEngine() const override { return const_cast<Tracer*>(this); }

    QPainterPath covered;

private:
    int metric(PaintDeviceMetric metric) const override
    {
        constexpr int dotsPerInch = 96;
        if (metric == PdmDevicePixelRatio)
            return 1;
        if (metric == PdmDevicePixelRatioScaled)
            return int(devicePixelRatioFScale());
        return metric == PdmWidth || metric == PdmHeight ? side : dotsPerInch;
    }

    bool begin(QPaintDevice*) override { return true; }
    bool end() override { return true; }
    Type type() const override { return User; }
    void updateState(const QPaintEngineState&) override {}
    void drawPixmap(const QRectF&, const QPixmap&, const QRectF&) override {}

    void drawPolygon(const QPointF* points, int count, PolygonDrawMode mode) override
    {
        QPainterPath path;
        path.addPolygon(QVector<QPointF>(points, points + count));
        // A polyline stays open, so its stroke gets no extra edge from the last point to the
        // first.
        if (mode != PolylineMode)
            path.closeSubpath();
        drawPath(path);
    }

    void drawPath(const QPainterPath& path) override
    {
        // The engine claims every feature, so paths arrive untransformed and have to be mapped to
        // the square here.
        const QTransform toSquare = painter()->combinedTransform();
        if (painter()->brush() != Qt::NoBrush)
            covered |= toSquare.map(path);
        // The stroke is built before mapping, so the pen's width is scaled together with the path.
        if (const QPen pen = painter()->pen(); pen.style() != Qt::NoPen && pen.brush() != Qt::NoBrush)
            covered |= toSquare.map(QPainterPathStroker(pen).createStroke(path));
    }
};

void writePath(const QPainterPath& outline, pugi::xml_node path)
{
    path.append_attribute("w") = side;
    path.append_attribute("h") = side;
    // Curves become runs of straight edges here, and toPolygon() rounds the corners to whole units
    // of the square.
    for (const QPolygonF& polygon : outline.toSubpathPolygons()) {
        const char* command = "a:moveTo";
        for (const QPoint& corner : polygon.toPolygon()) {
            // The exchange hands out moveTo for the first corner and lnTo for the later ones.
            pugi::xml_node point = path.append_child(std::exchange(command, "a:lnTo")).append_child("a:pt");
            point.append_attribute("x") = corner.x();
            point.append_attribute("y") = corner.y();
        }
        path.append_child("a:close");
    }
}

} // namespace

std::optional<drawing::Geometry2D> outlineOfDrawing(const drawing::PictureAtom& picture)
{
    if (picture.type() != drawing::PictureAtom::Svg)
        return std::nullopt;
    Tracer tracer;
    QPainter painter(&tracer);
    QSvgRenderer(ovpt::safeSvg(picture.data())).render(&painter, QRectF(0, 0, side, side));
    painter.end();
    if (tracer.covered.isEmpty())
        return std::nullopt;
    pugi::xml_document properties;
    writePath(tracer.covered.simplified(),
              properties.append_child("a:custGeom").append_child("a:pathLst").append_child("a:path"));
    return drawing::Geometry2D::readFrom(properties);
}
