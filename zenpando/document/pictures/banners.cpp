/*
 * Decides whether a picture is a banner, first by its frame and then by its pixels. Cheap tests of
 * kind, place and size come first, so that few pictures have to be decoded. What the crop leaves
 * visible is then scaled to a fixed width, and the share of pixels that differ sharply from a
 * neighbour decides.
 */
#include "zenpando/document/pictures/banners.h"

#include "zenpando/document/base/color_contrast.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/fill.h"

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Scales the uncropped picture so that its visible part comes out at the given size. With 320 x 40
// and a quarter cut off at the left and right, the whole is 640 wide and the copy starts at 160.
// Opposite crops must add up to less than 1, which isBanner checks first.
QImage seenPartOf(const drawing::Fill& picture, const QSize& size)
{
    const drawing::RelativeRectangle crop = picture.sourceRectangle();
    const QSizeF whole(size.width() / (1 - crop.left - crop.right), size.height() / (1 - crop.top - crop.bottom));
    return picture.blip()
        .blipAtom()
        ->image()
        .toImage(whole.toSize())
        .scaled(whole.toSize(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
        .convertToFormat(QImage::Format_ARGB32)
        .copy(QRect(QPointF(crop.left * whole.width(), crop.top * whole.height()).toPoint(), size));
}

// Looks left and up, hence the start at 1, and counts a pixel once even if both neighbours differ.
// An image of 320 x 40 needs more than 1024 such pixels.
bool hasSharpParts(const QImage& image)
{
    constexpr int sharp = 48; // of 255
    constexpr double least = 0.08;
    int edges = 0;
    for (int y = 1; y < image.height(); ++y)
        for (int x = 1; x < image.width(); ++x)
            edges += differenceBetween(image.pixel(x, y), image.pixel(x - 1, y)) > sharp ||
                     differenceBetween(image.pixel(x, y), image.pixel(x, y - 1)) > sharp;
    return edges > least * image.width() * image.height();
}

} // namespace

bool isBanner(const Shape& shape)
{
    constexpr double narrowest = 0.8, lowest = 0.04, highest = 0.3, nearEdge = 0.02; // of the page
    constexpr double mostCut = 0.9;                                                  // of the picture
    constexpr int width = 320;
    const QSizeF page = shape.page().size();
    const QRectF frame = shape.frame();
    const bool isAtEdge = frame.top() < nearEdge * page.height() || frame.bottom() > (1 - nearEdge) * page.height();
    if (!shape.drawing().isPicture() || shape.isPlaceholder() || shape.rotation() != 0 || !isAtEdge ||
        frame.width() < narrowest * page.width() || frame.height() < lowest * page.height() ||
        frame.height() > highest * page.height())
        return false;
    const drawing::Fill picture = shape.drawing().picture();
    const drawing::RelativeRectangle crop = picture.sourceRectangle();
    return picture.hasBlip() && picture.blip().blipAtom() && crop.left + crop.right < mostCut &&
           crop.top + crop.bottom < mostCut &&
           hasSharpParts(seenPartOf(picture, {width, int(width * frame.height() / frame.width())}));
}

} // namespace BEAUTIFYDOCUMENT
