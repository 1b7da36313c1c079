/*
 * Judges whether a cut out picture is one solid thing, whether its outline stands out from a
 * ground and whether it is an opaque box in its own shadow, and manages a white glow around a
 * picture. layHalo writes the radius into the glow and into a tag; hasHalo compares the two, and
 * takeHaloAway removes only a glow that matches. So the two values have to be changed together.
 */
#include "zenpando/theme/colour/engine/pictures/picture_halos.h"

#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <cmath>
#include <functional>

using BEAUTIFYDOCUMENT::areasOf;
using BEAUTIFYDOCUMENT::PixelAreas;

namespace theme_color
{

namespace
{

const QString haloTag = QStringLiteral("halo"); // how far it reaches, in units of files

Mask inverse(const Mask& mask)
{
    Mask others(mask.size());
    std::ranges::transform(mask, others.begin(), std::logical_not());
    return others;
}

// More than the soft edge of a whole one.
bool isCutOut(const QImage& picture)
{
    constexpr double some = 0.02;
    constexpr int clear = 20; // of 255
    int count = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            count += qAlpha(picture.pixel(x, y)) < clear;
    // Of 200 by 100 pixels, more than 400 have to be nearly clear. A null picture gives 0 > 0, so
    // suitsHalo stops before formsOf reads any pixels.
    return count > some * picture.width() * picture.height();
}

int countPieces(const Mask& mask, const QSize& size, double smallest)
{
    const PixelAreas areas =
        areasOf(size, [&](int one, int other) { return mask[size_t(one)] == mask[size_t(other)]; });
    std::vector<int> sizes(areas.sizes.size());
    // Clear areas are numbered too, but adding the 0 of their mask leaves them at size 0, so they
    // aren't counted as pieces.
    for (size_t at = 0; at < mask.size(); ++at)
        sizes[size_t(areas.numbers[at])] += mask[at];
    return int(std::ranges::count_if(sizes, [&](int piece) { return piece > smallest; }));
}

struct Forms {
    double solid;   // without lines, letters and twigs
    double largest; // that hangs together
    int pieces;     // of the solid ones, but for crumbs
};

// In shares of what is painted.
Forms formsOf(const QImage& picture)
{
    constexpr double thin = 0.012; // of the longer side
    constexpr double crumb = 0.01; // of what is painted
    constexpr int painted = 128;   // of 255
    // The pixels must have 32 bits with alpha, as those from pixelsOf do.
    const auto* pixels = reinterpret_cast<const QRgb*>(picture.constBits());
    const int width = picture.width();
    Mask ink(size_t(width) * size_t(picture.height()));
    std::transform(pixels, pixels + ink.size(), ink.begin(), [](QRgb pixel) { return qAlpha(pixel) >= painted; });
    const int reach = std::max(1, int(std::lround(thin * std::max(width, picture.height()))));
    // Widening the clear part eats into the ink from each side, and widening what is left gives
    // that back. Strokes up to about twice reach are gone by then and don't return: in a picture
    // 1000 pixels long reach is 12, so they may be about 24 wide.
    const Mask solid = widened(inverse(widened(inverse(ink), width, reach)), width, reach);
    const PixelAreas areas =
        areasOf(picture.size(), [&](int one, int other) { return ink[size_t(one)] == ink[size_t(other)]; });
    int largest = 0;
    for (size_t at = 0; at < ink.size(); ++at)
        if (ink[at])
            largest = std::max(largest, areas.sizes[size_t(areas.numbers[at])]);
    // At least 1, so that a picture with nothing painted gives shares of 0 instead of dividing by
    // 0.
    const double all = std::max(1.0, double(std::ranges::count(ink, 1)));
    return {double(std::ranges::count(solid, 1)) / all, largest / all, countPieces(solid, picture.size(), crumb * all)};
}

// A name beside a sign is read better on paper, and so are the labels around a drawing, with black arrows to them.
bool isOneThing(const QImage& picture)
{
    constexpr double mostly = 0.95, nearlyAll = 0.99;
    constexpr int mostPieces = 3;
    const auto [solid, largest, pieces] = formsOf(picture);
    const QImage seen = onWhite(picture);
    // A photo may come in up to three solid pieces, while a figure in colours has to hang together
    // almost entirely.
    return solid >= mostly && pieces <= mostPieces &&
           (isPhoto(seen) || (largest >= nearlyAll && isFigureInColors(seen)));
}

} // namespace

bool suitsHalo(const Shape& picture, const QImage& pixels)
{
    // A halo from layHalo is a glow as well, so it has to be taken away before this is asked
    // again.
    return !picture.effects().glow && isCutOut(pixels) && isOneThing(pixels);
}

bool isOutlineSeen(const QImage& thing, QRgb ground)
{
    constexpr int painted = 200, clear = 60, deep = 6; // of 255; pixels
    constexpr double mostly = 0.75;
    constexpr float seen = 2; // contrast of areas
    int all = 0, bright = 0;
    // Outside the picture counts as clear, so a thing that is cut off by the frame has an outline
    // there too. The check for valid comes first, as such a pixel can't be read.
    const auto isClear = [&](int x, int y) { return !thing.valid(x, y) || qAlpha(thing.pixel(x, y)) < clear; };
    for (int y = 0; y < thing.height(); ++y)
        for (int x = 0; x < thing.width(); ++x)
            if (qAlpha(thing.pixel(x, y)) >= painted &&
                (isClear(x - deep, y) || isClear(x + deep, y) || isClear(x, y - deep) || isClear(x, y + deep))) {
                ++all;
                bright += drawing::contrast(thing.pixel(x, y), ground) >= seen;
            }
    // A thing without any outline pixels passes, as 0 >= 0.
    return bright >= mostly * all;
}

bool isBoxInShadow(const QImage& picture)
{
    constexpr int opaque = 250, seen = 8, dark = 40, bright = 128; // of 255
    constexpr double nearlyAll = 0.97, some = 0.01;                // of the box
    constexpr int softEdge = 3;                                    // pixels, beyond that of letters
    QRect box, shadow;
    int inBox = 0, shown = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            const QRgb pixel = picture.pixel(x, y);
            if (qAlpha(pixel) >= opaque) {
                box |= QRect(x, y, 1, 1);
                ++inBox;
                shown += std::max({qRed(pixel), qGreen(pixel), qBlue(pixel)}) >= bright;
            } else if (qAlpha(pixel) >= seen && qGray(pixel) <= dark) {
                shadow |= QRect(x, y, 1, 1);
            }
        }
    const double area = double(box.width()) * box.height();
    // A box of 200 by 100 needs more than 19400 opaque pixels and more than 200 bright ones;
    // without opaque pixels the area is 0 and the answer false. The shadow has to reach three
    // pixels beyond the box at the left, right and bottom, but at the top it need only be level.
    return inBox > nearlyAll * area && shown > some * area &&
           shadow.contains(box.adjusted(-softEdge, 0, softEdge, softEdge));
}

void layHalo(Shape& picture)
{
    constexpr double share = 0.03, least = 2, most = 4; // of the lower side; points
    constexpr int unitsPerPoint = 12700;                // in files
    const QRectF painted = paintedFrame(picture, paintedPart(paintAlone(picture)));
    // A lower side of 100 points wants 3 points, or 38100 units. Whatever gapAround answers, the
    // radius stays at 2 points or more.
    const double wanted = std::clamp(share * std::min(painted.width(), painted.height()), least, most);
    const int radius = qRound(unitsPerPoint * std::max(least, gapAround(painted, picture, wanted)));
    drawing::Effects effects = picture.effects();
    effects.glow = drawing::GlowEffect{drawing::Color::fromRgb(0xFFFFFFFF), radius};
    picture.setEffects(effects);
    picture.tags().add(haloTag, QString::number(radius));
}

bool hasHalo(Shape& picture)
{
    const std::optional<drawing::GlowEffect> glow = picture.effects().glow;
    // A glow whose radius was changed since then no longer matches the tag, and takeHaloAway
    // leaves it alone.
    return glow && picture.tags().value(haloTag) == QString::number(glow->radius);
}

void takeHaloAway(Shape& picture)
{
    if (hasHalo(picture)) {
        drawing::Effects effects = picture.effects();
        effects.glow.reset();
        picture.setEffects(effects);
    }
    // Removed in either case, so that a later glow of the same radius isn't taken for a halo.
    picture.tags().remove(haloTag);
}

} // namespace theme_color
