// How a shape looks apart from its text, as JSON for the recognition services: fill, line and the crop of its picture.
#pragma once

#include <QColor>
#include <QJsonObject>

class Shape;

namespace drawing
{
class Color;
class Fill;
} // namespace drawing

// "0xrrggbbaa". The last two digits carry the transparency: an opaque colour ends in 00.
QString colorToHexString(const QColor& color);
QString colorText(const Shape& shape, const drawing::Color& color, double transparency); // as seen on its page

QJsonObject exportFillAndLine(const Shape& shape); // "bgFill", "bgLine"
QJsonObject exportPictureCrop(const Shape& shape); // empty for a shape without picture

// How much of a picture is cut off at each side, in percent: "blipRectLeft" ...
QJsonObject sourceRectangleJson(const drawing::Fill& fill);
