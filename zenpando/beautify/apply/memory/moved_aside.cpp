/*
 * Moves shapes aside and back, with a tag on each moved shape as the memory. The tag holds the
 * former frame and the corner it was moved to, and counts only while the shape is still at that
 * corner.
 */
#include "zenpando/beautify/apply/memory/moved_aside.h"

#include "zenpando/beautify/identify/schemes/item_operations.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <QLineF>

#include <cmath>
#include <optional>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// The frame that a shape had, and the corner that it was moved to. It outlasts the tags of a recognition.
const QString movedAsideTag = QStringLiteral("THEME_MOVED_ASIDE");

HRESULT resize(Shape& shape, const QRectF& frame)
{
    // Taken from the old width, so the fonts must be scaled before the frame is set.
    const double scale = shape.width() > 0 ? frame.width() / shape.width() : 1;
    if (std::abs(scale - 1) > 0.01)
        if (const HRESULT code = identify::layout::scaleShapeFonts(shape, scale); failed(code))
            return code;
    return shape.setFrame(frame);
}

} // namespace

std::optional<QRectF> placeBeforeLook(Shape& shape)
{
    const QStringList numbers = shape.tags().value(movedAsideTag).split(QLatin1Char(','));
    if (numbers.size() != 6)
        return {};
    const auto at = [&](int position) { return numbers[position].toDouble(); };
    const QRectF before(at(0), at(1), at(2), at(3));
    // Only the corner is compared, with a tolerance of one unit, so a shape that was merely
    // resized still counts as unmoved.
    const bool isThere = QLineF({at(4), at(5)}, shape.frame().topLeft()).length() < 1;
    return isThere && before.isValid() ? std::optional(before) : std::nullopt;
}

HRESULT moveAside(Shape& shape, const QRectF& frame)
{
    // A second move keeps the first place, not the one in between. It must be read before the
    // shape moves.
    const QRectF before = placeBeforeLook(shape).value_or(shape.frame());
    if (const HRESULT code = resize(shape, frame); failed(code))
        return code;
    QStringList numbers;
    for (const double number : {before.x(), before.y(), before.width(), before.height(), frame.x(), frame.y()})
        numbers << QString::number(number, 'f', 4);
    return shape.tags().add(movedAsideTag, numbers.join(QLatin1Char(',')));
}

void bringLeftoversBack(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range()) {
        if (const std::optional<QRectF> before = placeBeforeLook(*shape))
            resize(*shape, *before);
        // Removed from moved shapes too, so their old place is forgotten.
        shape->tags().remove(movedAsideTag);
    }
}

} // namespace BEAUTIFYDOCUMENT
