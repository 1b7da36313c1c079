/*
 * Describes the fill, outline and picture crop of a shape as JSON. The type of a fill or line
 * decides which parameters go along with it, and lengths kept in EMU are turned into points.
 * Colours pass through colorText, which resolves them with the theme of the shape's page and
 * writes them as hexadecimal text. The functions read from the shape and change nothing in it.
 */
#include "zenpando/document/description/look_json.h"

#include "host/document/fillformat.h"
#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"

#include <QJsonArray>

#include <cmath>

using drawing::Fill;

namespace
{

// An inch has 914400 EMU and 72 points, and 914400 / 72 = 12700.
constexpr double emuPerPoint = 12700;

// Hundredths of a percent are as fine as it gets.
double percent(double fraction)
{
    // 0.123456 becomes 1234.56, is rounded to 1235 and comes out as 12.35.
    return std::round(fraction * 10000) / 100;
}

// Used for texture fills alone, hence the fixed "tile" of 1; fillJson writes 0 for a picture.
QJsonObject textureJson(const Fill& fill)
{
    return {{"rotateWithObject", int(fill.rotatesWithShape())},
            {"offsetX", fill.tileHorizontalOffset() / emuPerPoint},
            {"offsetY", fill.tileVerticalOffset() / emuPerPoint},
            {"scaleX", fill.tileHorizontalRatio()},
            {"scaleY", fill.tileVerticalRatio()},
            {"textureAlignment", int(fill.tileAlignment())},
            {"tile", 1},
            {"mirrorType", int(fill.tileFlip())}};
}

QJsonObject fillJson(const Shape& shape)
{
    const Fill fill = shape.fill();
    const FillFormatType type = automationTypeOf(fill);
    QJsonObject parameters, json{{"fillType", int(type)}};
    if (type == FillFormatType::Solid)
        parameters["foreColor"] = colorText(shape, fill.color(), fill.transparency());
    if (type == FillFormatType::Texture) {
        // This replaces the whole object, as the picture branch does, so members common to the
        // types must be added after the branches, like "trans" below.
        parameters = textureJson(fill);
        json["userTextureType"] = 1;
    }
    if (type == FillFormatType::Picture) {
        parameters = sourceRectangleJson(fill);
        parameters["rotateWithObject"] = int(fill.rotatesWithShape());
        parameters["tile"] = 0;
    }
    // Going through float keeps single precision: 0.1 is written as about 0.10000000149. Types
    // without a branch above get this member alone.
    parameters["trans"] = double(float(fill.transparency()));
    json["fillParams"] = parameters;
    return json;
}

QJsonArray stopsJson(const Shape& shape, const Fill& fill)
{
    QJsonArray stops;
    // A stop brings its own transparency; that of the fill as a whole is not used here.
    for (const drawing::GradientStop& stop : fill.stops())
        stops.append(QJsonObject{{"color", colorText(shape, stop.color, stop.color.transparency())},
                                 {"brightness", stop.color.brightness()},
                                 {"position", stop.position}});
    return stops;
}

QJsonObject lineJson(const Shape& shape)
{
    const drawing::Outline line = shape.line();
    const Fill fill = line.fill().value_or(Fill());
    QJsonObject json{{"lineType", fill.type()}};
    // Without a fill there is no line to measure, so "lineParams" is left out and the type stands
    // alone.
    if (!fill)
        return json;
    // The width is in EMU: 19050 gives a weight of 1.5 points.
    QJsonObject parameters{{"lineWeight", double(float(line.width() / emuPerPoint))},
                           {"lineDashStyle", int(line.dashType())},
                           {"lineStyle", int(line.compoundLine())},
                           {"lineJoinType", int(line.joinType())},
                           {"lineCapeType", int(line.endingCap())}};
    // A solid line gives one colour and a gradient gives its stops; other kinds have just the
    // common parameters above.
    if (fill.kind() == drawing::FillType::Solid)
        parameters["lineBackRGB"] = colorText(shape, fill.color(), fill.transparency());
    if (fill.kind() == drawing::FillType::Gradient) {
        parameters["gradientType"] = int(fill.shadeType());
        parameters["stops"] = stopsJson(shape, fill);
    }
    json["lineParams"] = parameters;
    return json;
}

} // namespace

QString colorToHexString(const QColor& color)
{
    // Two lower-case digits, padded with a zero: 5 becomes "05". Without the padding the channels
    // could not be told apart by place.
    const auto digits = [](int value) { return QStringLiteral("%1").arg(value, 2, 16, QLatin1Char('0')); };
    return QStringLiteral("0x") + digits(color.red()) + digits(color.green()) + digits(color.blue()) +
           digits(color.alpha());
}

QString colorText(const Shape& shape, const drawing::Color& color, double transparency)
{
    // A theme colour has no fixed value, so it is resolved with the theme of the page the shape is
    // on; the same colour may give other text on another page.
    QColor seen(color.toRgb(shape.page().themeAgent().interpreter()));
    // The alpha channel carries transparency, not opacity: 0 is opaque and gives "00", while 0.5
    // gives 127.5, cut to 127, or "7f". The value has to lie between 0 and 1.
    seen.setAlpha(int(transparency * 255));
    return colorToHexString(seen);
}

QJsonObject sourceRectangleJson(const Fill& fill)
{
    // The sides are fractions and go out as percent: 0.25 becomes 25.
    const drawing::RelativeRectangle cut = fill.sourceRectangle();
    return {{"blipRectLeft", percent(cut.left)},
            {"blipRectRight", percent(cut.right)},
            {"blipRectTop", percent(cut.top)},
            {"blipRectBottom", percent(cut.bottom)}};
}

QJsonObject exportFillAndLine(const Shape& shape)
{
    return {{"bgFill", fillJson(shape)}, {"bgLine", lineJson(shape)}};
}

QJsonObject exportPictureCrop(const Shape& shape)
{
    const PictureFormat picture = shape.picture();
    // A shape without a picture gives an empty object rather than one full of zeros.
    if (picture.isNull())
        return {};
    // The crop members come from the edges of the picture format, the frame and picture measures
    // from this state. Width and height are differences of edges: left 10 and right 110 give 100.
    const CropState crop = picture.crop().state();
    return {{"cropTop", double(picture.cropTop())},
            {"cropLeft", double(picture.cropLeft())},
            {"cropWidth", double(picture.cropRight() - picture.cropLeft())},
            {"cropHeight", double(picture.cropBottom() - picture.cropTop())},
            {"offsetX", double(crop.pictureOffsetX)},
            {"offsetY", double(crop.pictureOffsetY)},
            {"shapeTop", double(crop.frameTop)},
            {"shapeLeft", double(crop.frameLeft)},
            {"shapeWidth", double(crop.frameWidth)},
            {"shapeHeight", double(crop.frameHeight)},
            {"pictureWidth", double(crop.pictureWidth)},
            {"pictureHeight", double(crop.pictureHeight)}};
}
