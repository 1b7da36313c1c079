/*
 * Clears the surroundings of a drawing to transparency, so that the page can show through in their
 * place. A mask of the ground that touches the rim is made first, then the rest is tested for
 * being one large piece, and only then are pixels exchanged. A null image means that the picture
 * does not suit, so a caller must test for it.
 */
#include "zenpando/theme/colour/engine/melted_surroundings.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/picture_grounds.h"

#include <algorithm>
#include <cmath>

using BEAUTIFYDOCUMENT::areasOf;
using BEAUTIFYDOCUMENT::differenceBetween;
using BEAUTIFYDOCUMENT::PixelAreas;

namespace theme_color
{

namespace
{

using Mask = std::vector<char>; // row by row

// What hangs together with the rim in its colour.
Mask surroundingsOf(const QImage& picture, QRgb color)
{
    // Pixels are addressed as y * width + x, which needs a format of 32 bits, whose rows have no
    // padding; the caller converts to one first.
    const auto* pixels = reinterpret_cast<const QRgb*>(picture.constBits());
    const auto isGround = [&](int at) { return differenceBetween(pixels[at], color) <= noise; };
    const PixelAreas areas =
        areasOf(picture.size(), [&](int one, int other) { return isGround(one) == isGround(other); });
    const int width = picture.width(), height = picture.height();
    std::vector<char> reachesRim(areas.sizes.size());
    // An area is either all ground or all drawing, so one flag for each is enough. Ground closed
    // in by walls never meets the rim and stays out of the mask.
    const auto look = [&](int at) { reachesRim[size_t(areas.numbers[size_t(at)])] |= isGround(at); };
    for (int x = 0; x < width; ++x)
        look(x), look((height - 1) * width + x);
    for (int y = 0; y < height; ++y)
        look(y * width), look((y + 1) * width - 1);
    Mask around(areas.numbers.size());
    std::ranges::transform(areas.numbers, around.begin(), [&](int number) { return reachesRim[size_t(number)]; });
    return around;
}

bool isOnePiece(const Mask& around, const QSize& size)
{
    constexpr double nearlyAll = 0.99, least = 0.3; // of the rest, of the picture
    const PixelAreas areas =
        areasOf(size, [&](int one, int other) { return around[size_t(one)] == around[size_t(other)]; });
    std::vector<int> pieces(areas.sizes.size());
    int rest = 0;
    for (size_t at = 0; at < around.size(); ++at)
        if (!around[at]) {
            ++pieces[size_t(areas.numbers[at])];
            ++rest;
        }
    // Of 100000 pixels at least 30000 must remain, and of those 30000 at least 29700 in one piece,
    // so scattered icons or loose words are refused.
    return rest >= least * double(around.size()) && *std::ranges::max_element(pieces) >= nearlyAll * rest;
}

template<class Visit>
void forEachNear(const QSize& size, int at, int reach, Visit visit)
{
    const int x = at % size.width(), y = at / size.width();
    // Cut off at the borders of the picture: a reach of 2 visits 25 pixels in the middle, but 9 in
    // a corner.
    for (int down = std::max(0, y - reach); down <= std::min(y + reach, size.height() - 1); ++down)
        for (int across = std::max(0, x - reach); across <= std::min(x + reach, size.width() - 1); ++across)
            visit(down * size.width() + across);
}

} // namespace

QImage withoutSurroundings(const QImage& picture, QRgb colorOfRim)
{
    constexpr int reach = 2, sharp = 24; // pixels of a soft edge; between the channels
    constexpr double nearlyEverywhere = 0.97;
    QImage whole = picture.convertToFormat(QImage::Format_ARGB32);
    const Mask around = surroundingsOf(whole, colorOfRim);
    if (!isOnePiece(around, whole.size()))
        return {};
    const QImage cleared = withoutColor(whole, colorOfRim);
    const auto* inks = reinterpret_cast<const QRgb*>(cleared.constBits());
    auto* pixels = reinterpret_cast<QRgb*>(whole.bits());
    // The loop overwrites pixels that later neighbours still have to be compared with, so the
    // comparison reads from a copy.
    const QImage former = whole.copy();
    const auto* colors = reinterpret_cast<const QRgb*>(former.constBits());
    int edge = 0, sharpEdge = 0;
    for (int at = 0; at < int(around.size()); ++at) {
        bool isAtEdge = false;
        int most = 0;
        if (!around[size_t(at)])
            forEachNear(whole.size(), at, reach, [&](int near) {
                isAtEdge = isAtEdge || around[size_t(near)];
                most = std::max(most, differenceBetween(colors[near], colorOfRim));
            });
        edge += isAtEdge;
        sharpEdge += isAtEdge && most >= sharp;
        // The cleared version is used only in the surroundings and the soft edge beside them, so
        // the same colour deeper inside the drawing stays opaque.
        if (isAtEdge || around[size_t(at)])
            pixels[at] = inks[at];
    }
    // Of 100 edge pixels 97 need a clear contrast close by, else the drawing fades into its ground
    // and is refused. Without an edge 0 >= 0 holds, so a picture with none of the colour at its
    // rim comes back with its pixels unchanged.
    return sharpEdge >= nearlyEverywhere * edge ? whole : QImage();
}

} // namespace theme_color
