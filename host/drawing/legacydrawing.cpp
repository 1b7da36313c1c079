/*
 * Finds the picture and frame of a shape in a page's VML drawing. legacyPicture() completes the
 * shape's id, cuts the shape's element out of the text and reads the picture's relationship and
 * four lengths from that piece alone. The frame is in twips; when a step finds nothing, the result
 * is empty.
 */
#include "host/drawing/legacydrawing.h"

#include "host/drawing/blip.h"
#include "host/package/package.h"

#include <QRegularExpression>

namespace drawing
{

namespace
{

// The text of one shape's element. These drawings are no proper XML, so they are searched as text.
QString shapeWithId(const QString& drawing, const QString& id)
{
    // The space after the name keeps v:shapetype elements out.
    static const QRegularExpression shape(QStringLiteral("<v:shape\\s[^>]*>"));
    for (auto match = shape.globalMatch(drawing); match.hasNext();) {
        const QRegularExpressionMatch found = match.next();
        // The quotes make the id match as a whole, so an id ending in s102 does not find s1025.
        if (!found.captured().contains(QLatin1Char('"') + id + QLatin1Char('"')))
            continue;
        const int start = found.capturedStart();
        const int end = drawing.indexOf(QLatin1String("</v:shape>"), start);
        return drawing.mid(start, end < 0 ? -1 : end - start);
    }
    return {};
}

double lengthIn(const QString& shape, const char* name)
{
    // A semicolon or quote must come before the name, so "margin-left" is not taken for "left". A
    // length that is not stated gives 0.
    const QRegularExpression length(QStringLiteral("[;'\"]\\s*%1:(-?[\\d.]+)(pt|in|px)?").arg(QLatin1String(name)));
    const QRegularExpressionMatch match = length.match(shape);
    constexpr double twipsPerPoint = 20;
    constexpr double twipsPerInch = 1440;
    constexpr double twipsPerPixel = 15;
    const QString unit = match.captured(2);
    // "36pt" gives 720; a bare number counts as pixels, 96 to the inch.
    const double factor = unit == QLatin1String("pt")   ? twipsPerPoint
                          : unit == QLatin1String("in") ? twipsPerInch
                                                        : twipsPerPixel;
    return match.captured(1).toDouble() * factor;
}

} // namespace

LegacyPicture legacyPicture(const package::Part& page, const QString& shapeId)
{
    const package::Part* part = page.firstTarget("/vmlDrawing");
    if (!part || part->isXml() || shapeId.isEmpty())
        return {};
    bool isNumber = false;
    // A bare number such as 1025 stands for "_x0000_s1025".
    shapeId.toInt(&isNumber);
    const QString id = isNumber ? QStringLiteral("_x0000_s") + shapeId : shapeId;
    const QString shape = shapeWithId(QString::fromUtf8(part->bytes()), id);
    static const QRegularExpression image(QStringLiteral("<v:imagedata\\s[^>]*(?:o:relid|r:id)=\"([^\"]+)\""));
    const QRegularExpressionMatch match = image.match(shape);
    if (!match.hasMatch())
        return {};
    // The relationship belongs to the drawing part, not to the page.
    return {pictureOf(*part, match.captured(1)), QRectF(lengthIn(shape, "left"), lengthIn(shape, "top"),
                                                        lengthIn(shape, "width"), lengthIn(shape, "height"))};
}

} // namespace drawing
