#include "zenpando/theme/colour/engine/pictures/portraits.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_rows.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <QPainter>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

bool isWhiteColumn(const QImage& picture, int x)
{
    constexpr int white = 245; // of 255, in files that lose details
    for (int y = 0; y < picture.height(); ++y)
        if (const QRgb pixel = picture.pixel(x, y); weakestChannel(pixel) < white)
            return false;
    return true;
}

// Null where both sides are nearly as wide.
QImage withEvenSides(const QImage& picture, bool isAtLeft)
{
    constexpr double uneven = 0.1; // of its width
    const int width = picture.width();
    int left = 0, right = 0;
    while (left < width && isWhiteColumn(picture, left))
        ++left;
    while (right < width - left && isWhiteColumn(picture, width - 1 - right))
        ++right;
    if (left == width || std::abs(left - right) <= uneven * width)
        return {};
    const int side = std::min(left, right);
    const QRect part(left - side, 0, width - left - right + 2 * side, picture.height());
    QImage even(picture.size(), QImage::Format_ARGB32);
    even.fill(Qt::transparent);
    QPainter(&even).drawImage(isAtLeft ? 0 : (width - part.width()) / 2, 0, picture, part.x(), 0, part.width());
    return even;
}

bool hasWordsFromItsLeft(const Shape& picture)
{
    const auto isBelow = [frame = picture.frame()](const QRectF& line) { return beginsBelow(frame, line); };
    return std::ranges::any_of(
        collectSlideShapes(picture.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            return leaf->hasText() && isShown(leaf->api()) && std::ranges::any_of(seenLines(*leaf), isBelow);
        });
}

} // namespace

bool centrePortrait(Shape& picture)
{
    const QImage own = isOneOfPhotos(picture) ? pixelsOf(picture) : QImage();
    if (own.isNull() || !isPhoto(own) || !picture.drawing().picture().sourceRectangle().isNull())
        return false;
    const QImage even = withEvenSides(own, hasWordsFromItsLeft(picture));
    return !even.isNull() && showPixels(picture, even);
}

} // namespace theme_color
