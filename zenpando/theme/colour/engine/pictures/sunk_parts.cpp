/*
 * Lightens the dark parts of a drawing that vanish on a new ground and leaves the rest alone.
 * lightenSunkParts fetches the pixels, and withSunkPartsLight looks for lost parts on a copy of
 * fixed size. The mask found there is widened over soft edges and steers the recolouring of the
 * full picture. The result is kept only if losesParts finds no edges that it has blurred, and it
 * is shown only if it differs from the former picture.
 */
#include "zenpando/theme/colour/engine/pictures/sunk_parts.h"

#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/light_logos.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include "host/drawing/contrast.h"

#include <QHash>

#include <algorithm>

namespace theme_color
{

namespace
{

// black serves as the mask of the alpha bits, too: or-ing it makes a pixel opaque, and ~black
// leaves only the channels.
constexpr QRgb white = 0xFFFFFFFF, black = 0xFF000000;
constexpr int opaque = 128;

// An ink is sunk if it is dark, close to the new ground and was visible on the former one. The
// answer is kept for each ink, as drawings repeat few of them many times. The pixels are read as
// QRgb, so the drawing needs a format with 32 bits and plain alpha.
Mask sunkPixels(const QImage& drawing, QRgb formerGround, QRgb ground)
{
    constexpr float hardlySeen = 2, dark = 2; // against black; brighter ones are seen by their hues
    QHash<QRgb, bool> known;
    const auto isSunk = [&](QRgb ink) {
        const auto found = known.constFind(ink);
        return found != known.cend()
                   ? *found
                   : *known.insert(ink, drawing::contrast(ink, black) < dark &&
                                            drawing::contrast(ink, ground) < hardlySeen &&
                                            drawing::contrast(ink, formerGround) >= drawing::visibleContrast);
    };
    const auto* pixels = reinterpret_cast<const QRgb*>(drawing.constBits());
    Mask sunk(size_t(drawing.width()) * size_t(drawing.height()));
    std::transform(pixels, pixels + sunk.size(), sunk.begin(),
                   [&](QRgb pixel) { return qAlpha(pixel) >= opaque && isSunk(pixel | black); });
    return sunk;
}

struct Part {
    int size = 0;
    int edge = 0;
    int open = 0; // of its edge, towards the page

    // An outline is thin, and has the page on one side only.
    bool isLost() const
    {
        constexpr double nearlyAll = 0.6, much = 0.35, wide = 8; // pixels
        // Twice the size divided by the edge is about the width of a strip: 100 by 10 pixels have
        // 2 * 1000 / 220, or about 9, and count as wide. At 100 by 5 it is below 5, and then 60
        // percent of the edge must be open.
        return open >= nearlyAll * edge || (open >= much * edge && 2 * size >= wide * edge);
    }
};

// Empty when they are no more than specks.
Mask lostParts(const QImage& drawing, QRgb formerGround, QRgb ground)
{
    constexpr int softEdge = 3;     // pixels
    constexpr double least = 0.001; // of the picture
    const Mask sunk = sunkPixels(drawing, formerGround, ground);
    const BEAUTIFYDOCUMENT::PixelAreas areas = BEAUTIFYDOCUMENT::areasOf(
        drawing.size(), [&](int one, int other) { return sunk[size_t(one)] == sunk[size_t(other)]; });
    std::vector<Part> parts(areas.sizes.size());
    const auto isSunk = [&](QPoint place) {
        return drawing.valid(place) && sunk[size_t(place.y() * drawing.width() + place.x())];
    };
    for (size_t at = 0; at < sunk.size(); ++at) {
        if (!sunk[at])
            continue;
        Part& part = parts[size_t(areas.numbers[at])];
        const QPoint place(int(at) % drawing.width(), int(at) / drawing.width());
        ++part.size;
        for (const QPoint way : {QPoint(1, 0), QPoint(-1, 0), QPoint(0, 1), QPoint(0, -1)})
            if (!isSunk(place + way)) {
                // Looks three pixels on, past the soft edge, whose half-clear pixels would tell
                // neither page nor colour. Beyond the picture's border counts as page.
                const QPoint beyond = place + softEdge * way;
                if (isSunk(beyond))
                    continue; // the next letter, which is lost as well
                ++part.edge;
                part.open += !drawing.valid(beyond) || qAlpha(drawing.pixel(beyond)) < opaque;
            }
    }
    Mask lost(sunk.size());
    std::ranges::transform(areas.numbers, lost.begin(), [&](int number) {
        const Part& part = parts[size_t(number)];
        // Areas that aren't sunk have an entry as well, with nothing counted. Without the check
        // for an edge, 0 >= 0 would make them lost.
        return part.edge > 0 && part.isLost();
    });
    // In 960 by 540 pixels, at least 519 must be lost.
    return double(std::ranges::count(lost, 1)) >= least * double(lost.size()) ? lost : Mask();
}

QImage lightened(QImage drawing, const Mask& lost, const QSize& sizeOfMask, QRgb formerGround, QRgb ground)
{
    constexpr float most = 7; // white would glare beside the colours
    QRgb last = 0, ofLast = 0;
    for (int y = 0; y < drawing.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(drawing.scanLine(y));
        // The division has to come before the multiplication by the mask's width, so that the
        // result is the start of a row: with 1080 rows in the drawing and 540 in the mask, row 101
        // reads row 50.
        const char* isLost = &lost[size_t(y * sizeOfMask.height() / drawing.height() * sizeOfMask.width())];
        for (int x = 0; x < drawing.width(); ++x) {
            if (!isLost[x * sizeOfMask.width() / drawing.width()] || qAlpha(line[x]) == 0)
                continue;
            if (const QRgb ink = line[x] | black; ink != last) {
                last = ink;
                // The widened mask reaches into neighbouring colours, and those that are visible
                // on the ground stay. Others are to get the contrast they had on the former
                // ground, up to 7: black on white had 21 and gets 7.
                ofLast = drawing::contrast(ink, ground) >= drawing::visibleContrast
                             ? ink
                             : inkTowards(white, ink, ground, std::min(most, drawing::contrast(ink, formerGround)));
            }
            line[x] = (ofLast & ~black) | (line[x] & black);
        }
    }
    return drawing;
}

} // namespace

QImage withSunkPartsLight(const QImage& former, QRgb formerGround, QRgb ground)
{
    constexpr int longest = 960, softEdge = 3; // pixels; in fewer, small letters are hardly there
    // Smaller pictures are enlarged to 960 as well, so the limits in pixels mean the same for each
    // drawing.
    const QImage small =
        former.scaled(longest, longest, Qt::KeepAspectRatio, Qt::SmoothTransformation).convertToFormat(former.format());
    const Mask lost = lostParts(small, formerGround, ground);
    if (lost.empty())
        return former;
    const QImage light = lightened(former, widened(lost, small.width(), softEdge), small.size(), formerGround, ground);
    // Both are judged on the new ground: a lightened part may now be too close to a bright
    // neighbour, and then the former picture is the better one.
    return losesParts({former, ground}, {light, ground}, PartsOf::Drawing) ? former : light;
}

void lightenSunkParts(Shape& drawing, QRgb formerGround, QRgb ground)
{
    const QImage former = pixelsOfLogo(drawing);
    if (former.isNull() || isPhoto(former))
        return;
    // withSunkPartsLight hands back the former picture when there is nothing to gain, so the shape
    // isn't touched then.
    if (const QImage light = withSunkPartsLight(former, formerGround, ground); light != former)
        showPixels(drawing, light);
}

} // namespace theme_color
