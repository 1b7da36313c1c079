#include "zenpando/theme/colour/engine/pictures/picture_rows.h"

#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

double distanceBetween(const QRectF& one, const QRectF& other)
{
    return std::max({one.left() - other.right(), other.left() - one.right(), one.top() - other.bottom(),
                     other.top() - one.bottom()});
}

bool areInOneRow(const QRectF& one, const QRectF& other)
{
    constexpr double alike = 0.08; // of the higher one
    return std::max(std::abs(one.top() - other.top()), std::abs(one.bottom() - other.bottom())) <=
           alike * std::max(one.height(), other.height());
}

bool areInOneRow(const Shape& one, const Shape& other)
{
    return areInOneRow(one.frame(), other.frame());
}

bool areInOneColumn(const Shape& one, const Shape& other)
{
    constexpr double alike = 0.03; // of their width
    const QRectF first = one.frame(), second = other.frame();
    return std::max(std::abs(first.left() - second.left()), std::abs(first.right() - second.right())) <=
           alike * first.width();
}

bool isOpaquePicture(const drawing::AbstractShape& leaf)
{
    const drawing::PictureAtomPtr picture =
        leaf.isPicture() && leaf.mediaType() < 0 && !leaf.api().fill() ? leaf.picture().blip().blipAtom() : nullptr;
    return picture && !isSeeThrough(smallCopyOf(*picture));
}

bool hasOwnGround(drawing::AbstractShape& picture)
{
    constexpr int side = 240; // pixels
    return !endsInWhite(paintShapes({&picture}, picture.api().frame(), side).convertToFormat(QImage::Format_ARGB32));
}

DrawingShapes opaquePicturesBut(const std::vector<Shape*>& pictures)
{
    DrawingShapes others = collectSlideShapes(pictures.front()->page().shapes(), Collect::Leaves);
    std::erase_if(others, [&](const drawing::AbstractShape* leaf) {
        return std::ranges::find(pictures, &leaf->api()) != pictures.end() || !isShown(leaf->api()) ||
               !isOpaquePicture(*leaf) || isLogoOfDeck(leaf->api());
    });
    return others;
}

// Its own white fills its frame as they do, but a code for cameras needs more around it.
bool isOneOfPhotos(Shape& picture)
{
    const auto isInRow = [&](drawing::AbstractShape* leaf) {
        return isNearlyInRow(picture, leaf->api()) && hasOwnGround(*leaf);
    };
    return isOpaquePicture(picture.drawing()) && std::ranges::any_of(opaquePicturesBut({&picture}), isInRow) &&
           !isSquareCode(paintAlone(picture));
}

bool isNearlyInRow(const Shape& one, const Shape& other)
{
    constexpr double mostly = 0.7; // of the higher one
    const QRectF first = one.frame(), second = other.frame();
    return std::min(first.bottom(), second.bottom()) - std::max(first.top(), second.top()) >
           mostly * std::max(first.height(), second.height());
}

bool isNearlyInColumn(const Shape& one, const Shape& other)
{
    constexpr double mostly = 0.7; // of the wider one
    const QRectF first = one.frame(), second = other.frame();
    return std::min(first.right(), second.right()) - std::max(first.left(), second.left()) >
           mostly * std::max(first.width(), second.width());
}

bool beginsBelow(const QRectF& picture, const QRectF& words)
{
    constexpr double inLine = 12, close = 24; // points
    const double gap = words.top() - picture.bottom();
    return gap >= 0 && gap < close && std::abs(words.left() - picture.left()) < inLine;
}

bool isNearPhotos(Shape& picture)
{
    constexpr double close = 0.1; // of the lower side
    const QRectF frame = picture.frame();
    const double gap = close * std::min(frame.width(), frame.height());
    return std::ranges::any_of(opaquePicturesBut({&picture}), [&](drawing::AbstractShape* leaf) {
        return std::abs(distanceBetween(frame, leaf->api().frame())) < gap && hasOwnGround(*leaf);
    });
}

} // namespace theme_color
