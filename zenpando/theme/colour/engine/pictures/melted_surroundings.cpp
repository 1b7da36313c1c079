/*
 * Finds the part of a picture that has the colour of its rim and makes it clear, without touching
 * the same colour inside the thing shown. Most ways begin with surroundingsOf, which gives a mask
 * with one entry per pixel, true for the surroundings. isOnePiece, whiteMarginOf and paperOf then
 * judge the shape of what is left, endsSharply judges its edge, and cutOut writes the clear
 * pixels. A null image tells the caller that the picture doesn't suit that way. Pixels are read
 * directly as QRgb, so images have to be in a 32-bit format before they get to the helpers.
 */
#include "zenpando/theme/colour/engine/pictures/melted_surroundings.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/letter_holes.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"

#include <QPainter>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>

using BEAUTIFYDOCUMENT::areasOf;
using BEAUTIFYDOCUMENT::differenceBetween;
using BEAUTIFYDOCUMENT::PixelAreas;

namespace theme_color
{

namespace
{

constexpr QRgb white = 0xFFFFFFFF;

// What hangs together with the rim in its colour, or with a line so many pixels within it.
Mask surroundingsOf(const QImage& picture, QRgb color, int inset = 0)
{
    const auto* pixels = reinterpret_cast<const QRgb*>(picture.constBits());
    const auto isGround = [&](int at) { return differenceBetween(pixels[at], color) <= noise; };
    // Neighbours fall into one area when both are ground or both are not, so an area is of one
    // kind throughout and one pixel of it on the line settles it for all.
    const PixelAreas areas =
        areasOf(picture.size(), [&](int one, int other) { return isGround(one) == isGround(other); });
    const int width = picture.width(), height = picture.height();
    std::vector<char> reachesRim(areas.sizes.size());
    const auto look = [&](int at) { reachesRim[size_t(areas.numbers[size_t(at)])] |= isGround(at); };
    // The line looked at runs inset pixels within the rim, so the picture has to be wider and
    // higher than twice the inset. paperOf sees to that for its frame.
    const int right = width - 1 - inset, bottom = height - 1 - inset;
    for (int x = inset; x <= right; ++x)
        look(inset * width + x), look(bottom * width + x);
    for (int y = inset; y <= bottom; ++y)
        look(y * width + inset), look(y * width + right);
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
    // Of 300 by 400 pixels at least 36000 have to be left, and then no more than 360 of them may
    // lie apart from the largest piece. A round badge that fills a fifth of its picture fails the
    // first part and is left to withoutPaperAround.
    return rest >= least * double(around.size()) && *std::ranges::max_element(pieces) >= nearlyAll * rest;
}

// What files that lose details leave beside a thing.
Mask withSpecks(Mask around, const QSize& size)
{
    constexpr int fewest = 16; // pixels
    const PixelAreas areas =
        areasOf(size, [&](int one, int other) { return around[size_t(one)] == around[size_t(other)]; });
    // An area of 15 pixels goes with the surroundings, one of 16 stays. The areas are complete
    // before the mask changes, so the order of the pixels doesn't matter.
    for (size_t at = 0; at < around.size(); ++at)
        around[at] = around[at] || areas.sizes[size_t(areas.numbers[at])] < fewest;
    return around;
}

template<class Visit>
void forEachNear(const QSize& size, int at, int reach, Visit visit)
{
    // Visits a square with the pixel itself in its middle, 25 pixels for a reach of 2. It is
    // clipped at the sides, so that it doesn't run over into the next row.
    const int x = at % size.width(), y = at / size.width();
    for (int down = std::max(0, y - reach); down <= std::min(y + reach, size.height() - 1); ++down)
        for (int across = std::max(0, x - reach); across <= std::min(x + reach, size.width() - 1); ++across)
            visit(down * size.width() + across);
}

constexpr int sharp = 24; // of 255, between the channels

bool endsSharply(const QImage& picture, const Mask& around, QRgb color)
{
    constexpr int reach = 2; // pixels of a soft edge
    constexpr double nearlyEverywhere = 0.97;
    const auto* pixels = reinterpret_cast<const QRgb*>(picture.constBits());
    int edge = 0, sharpEdge = 0;
    for (int at = 0; at < int(around.size()); ++at) {
        if (around[size_t(at)])
            continue;
        bool isAtEdge = false;
        int most = 0;
        // A pixel of a soft edge may itself be close to the ground, so the strongest one within
        // two pixels counts for it. In a light that fades out slowly even that one is weak.
        forEachNear(picture.size(), at, reach, [&](int near) {
            isAtEdge = isAtEdge || around[size_t(near)];
            most = std::max(most, differenceBetween(pixels[near], color));
        });
        edge += isAtEdge;
        sharpEdge += isAtEdge && most >= sharp;
    }
    // Three in a hundred edge pixels may be soft. Without any edge this is true, as 0 is not less
    // than 0.
    return sharpEdge >= nearlyEverywhere * edge;
}

// With what files that lose details have soiled beside strong inks.
Mask withSoiledGround(Mask around, const QImage& picture, QRgb color)
{
    constexpr int farthest = 8; // pixels, as large as the blocks of such files
    const auto* pixels = reinterpret_cast<const QRgb*>(picture.constBits());
    const int width = picture.width(), count = int(around.size());
    std::vector<int> last(around.size());
    std::iota(last.begin(), last.end(), 0);
    std::erase_if(last, [&](int at) { return !around[size_t(at)]; });
    // Grows the mask one pixel a round to the four direct neighbours, starting from all the
    // surroundings at once. Inks that differ by 24 or more stop it, and a pale area that goes on
    // is entered no deeper than eight pixels.
    for (int step = 0; step < farthest && !last.empty(); ++step) {
        std::vector<int> next;
        const auto reach = [&](int at) {
            if (!around[size_t(at)] && differenceBetween(pixels[at], color) < sharp) {
                // Marked at once, so that another neighbour can't add it a second time.
                around[size_t(at)] = true;
                next.push_back(at);
            }
        };
        for (const int at : last) {
            // Pixels are numbered row by row, so without this check the first of a row would reach
            // the last of the row above.
            if (at % width > 0)
                reach(at - 1);
            if (at % width < width - 1)
                reach(at + 1);
            if (at >= width)
                reach(at - width);
            if (at + width < count)
                reach(at + width);
        }
        last = std::move(next);
    }
    return around;
}

QImage cutOut(const QImage& picture, const Mask& around, QRgb color, Pale pale = Pale::IsOpaque)
{
    constexpr int reach = 2;  // pixels of a soft edge
    constexpr int faint = 56; // of 255: specks on white that would be stars in the dark
    const Mask ground = withSoiledGround(around, picture, color);
    const QImage cleared = withoutColor(picture, color, pale);
    const auto* inks = reinterpret_cast<const QRgb*>(cleared.constBits());
    QImage whole = picture;
    auto* pixels = reinterpret_cast<QRgb*>(whole.bits());
    // Ground close to the colour becomes fully clear. Stronger ground, and what lies within two
    // pixels of it, is taken from withoutColor, so that a soft edge doesn't keep a seam of the old
    // colour. All else stays as it was, which keeps the same colour within the thing.
    for (int at = 0; at < int(ground.size()); ++at) {
        bool isAtEdge = ground[size_t(at)];
        // A speck of 0xDADADA on white is 37 away in each channel and goes, where withoutColor
        // alone could leave a trace of it.
        if (isAtEdge && differenceBetween(pixels[at], color) < faint) {
            pixels[at] = 0;
            continue;
        }
        if (!isAtEdge)
            forEachNear(whole.size(), at, reach, [&](int near) { isAtEdge = isAtEdge || ground[size_t(near)]; });
        if (isAtEdge)
            pixels[at] = inks[at];
    }
    return whole;
}

// Null unless the rest ends sharply there.
QImage withoutArea(const QImage& picture, const Mask& around, QRgb color)
{
    return endsSharply(picture, around, color) ? cutOut(picture, around, color) : QImage();
}

// Quickly told, and most photos have none.
bool hasWhiteSide(const QImage& picture)
{
    const int width = picture.width(), height = picture.height();
    const QRect sides[] = {{0, 0, width, 1}, {0, height - 1, width, 1}, {0, 0, 1, height}, {width - 1, 0, 1, height}};
    return std::ranges::any_of(sides, [&](const QRect& side) {
        const std::optional<QRgb> color = colorOfRim(picture.copy(side));
        return color && differenceBetween(*color, white) <= noise;
    });
}

struct WhiteMargin {
    Mask around;
    QRect box; // all there is within it
};

std::optional<WhiteMargin> whiteMarginOf(const QImage& picture)
{
    if (!hasWhiteSide(picture))
        return {};
    constexpr double nearlyAll = 0.98; // of the box
    Mask around = surroundingsOf(picture, white);
    int left = picture.width(), top = picture.height(), right = -1, bottom = -1, rest = 0;
    // Collects the smallest box around all that isn't surroundings. White that is enclosed, such
    // as letters in a photo, counts as part of the rest.
    for (int at = 0; at < int(around.size()); ++at)
        if (!around[size_t(at)]) {
            const int x = at % picture.width(), y = at / picture.width();
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = std::max(bottom, y);
            ++rest;
        }
    const QRect box(QPoint(left, top), QPoint(right, bottom));
    // The rest has to fill its box, as a picture does and a figure doesn't: 560 by 360 pixels need
    // at least 197568. In an all white picture left and top stay beyond right and bottom; the two
    // negative sides then give a positive product, and a rest of 0 is too little.
    if (box == picture.rect() || rest < nearlyAll * box.width() * box.height() || !isOnePiece(around, picture.size()))
        return {};
    return WhiteMargin{std::move(around), box};
}

bool isBetweenBands(const QRect& box, const QRect& whole)
{
    constexpr int nearly = 2; // pixels
    const int left = box.left(), right = whole.right() - box.right();
    const int top = box.top(), bottom = whole.bottom() - box.bottom();
    // Opposite margins have to be equal, and one pair of them about nothing. In 400 by 400 pixels
    // a box from row 60 to 339 has 60 above and below and 0 beside it, so it fits. With 20 on
    // every side it doesn't.
    return std::abs(left - right) <= nearly && std::abs(top - bottom) <= nearly && std::min(left, top) <= nearly;
}

// From the rim on, or from within a line around it. None where there is little of it.
std::optional<Mask> paperOf(const QImage& drawing, QRgb color)
{
    constexpr int frame = 6;     // pixels that a line around it may take
    constexpr double some = 0.2; // of the picture
    if (std::min(drawing.width(), drawing.height()) <= 4 * frame)
        return {};
    // The rim itself is tried first. Where a line runs around the picture, the ground begins
    // behind it, so a second look starts six pixels further in. At 480 by 320 pixels it takes
    // 30720 of ground to count.
    for (const int inset : {0, frame})
        if (Mask around = surroundingsOf(drawing, color, inset);
            double(std::ranges::count(around, 1)) >= some * double(around.size()))
            return around;
    return {};
}

} // namespace

QImage withoutSurroundings(const QImage& picture, QRgb colorOfRim)
{
    const QImage whole = picture.convertToFormat(QImage::Format_ARGB32);
    const Mask around = surroundingsOf(whole, colorOfRim);
    // The check for one piece comes first, and withoutArea may still say no to a soft edge.
    return isOnePiece(around, whole.size()) ? withoutArea(whole, around, colorOfRim) : QImage();
}

QImage withoutWhiteMargin(const QImage& picture)
{
    const QImage whole = picture.convertToFormat(QImage::Format_ARGB32);
    const std::optional<WhiteMargin> margin = whiteMarginOf(whole);
    return margin ? withoutArea(whole, margin->around, white) : QImage();
}

QImage withoutWhiteBands(const QImage& picture)
{
    const std::optional<WhiteMargin> margin = whiteMarginOf(picture.convertToFormat(QImage::Format_ARGB32));
    if (!margin || !isBetweenBands(margin->box, picture.rect()))
        return {};
    QImage cut(picture.size(), QImage::Format_ARGB32);
    cut.fill(Qt::transparent);
    // The box is copied with hard sides and without a look at its edge, so a sky that is nearly
    // white comes along whole. The rest of the picture's size stays clear.
    QPainter(&cut).drawImage(margin->box, picture, margin->box);
    return cut;
}

bool isFigureOnWhite(const QImage& drawing)
{
    return paperOf(drawing.convertToFormat(QImage::Format_ARGB32), white).has_value();
}

QImage withoutPaperAround(const QImage& drawing, QRgb paper)
{
    const QImage whole = drawing.convertToFormat(QImage::Format_ARGB32);
    const std::optional<Mask> around = paperOf(whole, paper);
    // Specks are added to the mask before the edge is judged, or their own edges would count as
    // edges of the thing.
    return around ? withoutArea(whole, withSpecks(*around, whole.size()), paper) : QImage();
}

QImage withoutWhiteAround(const QImage& drawing)
{
    return withoutPaperAround(drawing, white);
}

QImage withoutWhiteInLetters(const QImage& figure)
{
    // The figure needs an alpha channel in 32 bits, as it comes from an earlier cut.
    Mask open = whiteWithinLetters(figure);
    if (std::ranges::count(open, 1) == 0)
        return {};
    const auto* pixels = reinterpret_cast<const QRgb*>(figure.constBits());
    for (size_t at = 0; at < open.size(); ++at) // what was cut out before would pass for black ink
        open[at] = open[at] || qAlpha(pixels[at]) == 0;
    // cutOut starts from the figure laid on white, so what was clear has to be in the mask to
    // become clear again.
    return cutOut(onWhite(figure), open, white);
}

QImage withoutWhiteFringe(const QImage& picture)
{
    const QImage whole = onWhite(picture);
    // Laid on white, the parts already cleared and the near white fringe beside them hang together
    // with the rim. Neither the shape nor the edge of the rest is checked here.
    return cutOut(whole, surroundingsOf(whole, white), white, Pale::IsThinInk);
}

} // namespace theme_color
