/*
 * Turns a layout into an SVG document with a grey rectangle for each frame. The layout is first
 * measured against the pixels it may fill, and the resulting corner and scales then place the
 * frames. A layout without any size gives an svg element with nothing in it.
 */
#include "zenpando/picture/collage/collage_preview.h"

#include "zenpando/picture/collage/collage_placement.h"

#include <QXmlStreamWriter>

namespace
{

void writeSvgRect(QXmlStreamWriter& writer, const QRect& rect, const QString& fill, const QString& style)
{
    writer.writeStartElement("rect");
    writer.writeAttribute("x", QString::number(rect.x()));
    writer.writeAttribute("y", QString::number(rect.y()));
    writer.writeAttribute("width", QString::number(rect.width()));
    writer.writeAttribute("height", QString::number(rect.height()));
    writer.writeAttribute("fill", fill);
    writer.writeAttribute("style", style);
    writer.writeEndElement();
}

// Where the layout lies, and how large it is drawn.
struct Scale {
    QPointF corner;
    // Pixels for one unit of the layout; x and y differ where the layout is stretched.
    double x;
    double y;
};
// Whole pictures get one scale for both directions, with the free room split evenly; otherwise the
// layout is stretched over all of inner. A layout of 200 by 100 in 81 by 81 pixels is shown 81 by
// 40.5 when whole, with 20.25 free above and below.
Scale scaleFor(const CollageFrame& drawn, const QRect& inner, bool isWhole)
{
    const QSizeF size(drawn.width, drawn.height);
    const QSizeF shown = isWhole ? size.scaled(inner.size(), Qt::KeepAspectRatio) : QSizeF(inner.size());
    const QPointF free((inner.width() - shown.width()) / 2, (inner.height() - shown.height()) / 2);
    return {inner.topLeft() + free, shown.width() / size.width(), shown.height() / size.height()};
}

} // namespace

void writeCollagePreviewSvg(const KPlacingPicturesScheme& scheme, QIODevice& device, const QRect& pixels)
{
    QXmlStreamWriter writer(&device);
    writer.setAutoFormatting(true);
    writer.writeStartElement("svg");
    writer.writeAttribute("width", "100%");
    writer.writeAttribute("height", "100%");
    writer.writeAttribute("version", "1.1");
    writer.writeAttribute("xmlns", "http://www.w3.org/2000/svg");
    const CollageLayout& layout = scheme.layout;
    const CollageFrame& drawn = layout.area.width > 0 && layout.area.height > 0 ? layout.area : layout.canvas;
    // scaleFor divides by these sides, so neither may be zero.
    if (drawn.width > 0 && drawn.height > 0) {
        const QRect inner = pixels.adjusted(1, 1, -1, -1);
        const Scale scale = scaleFor(drawn, inner, scheme.data && scheme.data->fullPicture);
        // A pixel is left free on each side of a frame. A frame 10 wide at x 0, with scale 8.1 and
        // corner 1, gets x 2 and width 79.
        for (const CollageFrame& frame : layout.frames)
            writeSvgRect(writer,
                         QRect(int(scale.x * frame.x + scale.corner.x()) + 1,
                               int(scale.y * frame.y + scale.corner.y()) + 1, int(scale.x * frame.width) - 2,
                               int(scale.y * frame.height) - 2),
                         "#E0E0E0", "opacity:1");
    }
    writer.writeEndElement();
}
