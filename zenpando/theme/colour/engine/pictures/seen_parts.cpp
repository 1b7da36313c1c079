/*
 * Judges by pixels whether a picture that could be read on one ground can still be read on
 * another, or in other colours. Both pictures are shrunk to at most 480 pixels and blended with
 * their grounds. Then the contrast before is held against the contrast now in tiles of 24 by 24
 * pixels, and one bad tile settles it. losesParts looks at edges within the picture, losesInk at
 * ink beside the page, which LightAreas excuses where something large and light is close by.
 * hasWhiteBoxes stands apart: it takes one picture and counts white pixels and where they meet
 * clear ones.
 */
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"

#include "host/drawing/contrast.h"

#include <algorithm>

using BEAUTIFYDOCUMENT::weakestChannel;

namespace theme_color
{

namespace
{

// The conversion matters even for small pictures: seenOn and isClear read the bits as QRgb and
// find a pixel at y * width + x, which fits ARGB32 with its four bytes per pixel and no padding.
QImage smallCopyOf(const QImage& picture) // larger ones would have softer edges
{
    constexpr int side = 480;
    return (std::max(picture.width(), picture.height()) <= side
                ? picture
                : picture.scaled(side, side, Qt::KeepAspectRatio, Qt::SmoothTransformation))
        .convertToFormat(QImage::Format_ARGB32);
}

struct SeenPixels {
    std::vector<QRgb> colors; // as they are seen on the ground
    std::vector<float> luminances;
};

// Blend and luminance are worked out again only when the pixel value changes, as runs of one
// colour are common. Both are filled in for value 0 beforehand, so a picture that begins with
// clear black pixels is right from the start.
SeenPixels seenOn(const QImage& image, QRgb ground)
{
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    const size_t count = size_t(image.width()) * size_t(image.height());
    SeenPixels seen{std::vector<QRgb>(count), std::vector<float>(count)};
    QRgb last = 0, ofLast = drawing::blended(last, ground);
    float luminance = drawing::relativeLuminance(ofLast);
    for (size_t i = 0; i < count; ++i) {
        if (pixels[i] != last) {
            last = pixels[i];
            ofLast = drawing::blended(last, ground);
            luminance = drawing::relativeLuminance(ofLast);
        }
        seen.colors[i] = ofLast;
        seen.luminances[i] = luminance;
    }
    return seen;
}

float contrastOf(float one, float other)
{
    constexpr float flare = 0.05f; // as in drawing::contrast
    const auto [dark, light] = std::minmax(one, other);
    return (light + flare) / (dark + flare);
}

constexpr float hardlySeen = 2.5f, barelySeen = 2;

// An axis below a bar is seen from its other side, and parts of a bar by their hues. Letters have neither.
bool staysApart(const SeenPixels& now, size_t one, size_t way)
{
    constexpr int alike = 12, clearly = 100; // between the channels
    constexpr size_t wide = 4;               // ways that an area goes on
    const size_t other = one + way;
    // Points four ways before one and four ways beyond other are read below, and the subtraction
    // in size_t would wrap around without this. With a way of 3 pixels, that is 12 pixels on
    // either side.
    if (one < wide * way || other + wide * way >= now.colors.size())
        return false;
    const auto isEdge = [&](size_t from, size_t to) {
        return contrastOf(now.luminances[from], now.luminances[to]) >= hardlySeen;
    };
    const auto difference = [&](size_t from, size_t to) {
        return BEAUTIFYDOCUMENT::differenceBetween(now.colors[from], now.colors[to]);
    };
    // Wide means that the colour four ways further out is nearly the same. Beside a wide area, the
    // other point may lie on a thin line that still has an edge towards what is behind it.
    const bool isOneWide = difference(one - wide * way, one) <= alike;
    const bool isOtherWide = difference(other, other + wide * way) <= alike;
    return (isOneWide && isEdge(other, other + way)) || (isOtherWide && isEdge(one - way, one)) ||
           (isOneWide && isOtherWide && difference(one, other) > clearly);
}

bool isClear(const QImage& shown, int at)
{
    constexpr int clear = 60; // of 255
    return qAlpha(reinterpret_cast<const QRgb*>(shown.constBits())[at]) < clear;
}

struct Thing {
    int all = 0, bright = 0; // pixels
    QRect whole, field;      // of the bright ones
    QRect shades;            // of those in deep shades, too

    // A sign that fills its picture may have bands in deep shades. Letters in them are hardly read.
    bool isSeenAsAWhole(size_t pixels) const
    {
        constexpr double share = 0.25, longest = 0.3; // of its sides
        // The deep shades help only a thing that takes more than half of the picture's pixels,
        // clear ones included. A smaller one must have its bright field near all four sides: in a
        // thing 200 pixels wide, it may begin up to 60 pixels from the left.
        const QRect& colored = 2 * size_t(all) > pixels ? shades : field;
        const double across = longest * whole.width(), down = longest * whole.height();
        return bright >= share * all && colored.left() - whole.left() <= across &&
               whole.right() - colored.right() <= across && colored.top() - whole.top() <= down &&
               whole.bottom() - colored.bottom() <= down;
    }
};

// With their thick outlines and dark ends. Lines that lead on from them aren't seen by them, and the dark hair around a
// face isn't, either.
void addBrightThings(std::vector<bool>& standOut, const SeenPixels& seen, const QImage& shown, QRgb ground)
{
    constexpr int thin = 4, strong = 130, deep = 60; // pixels from the edge to the middle of a line, of 255
    constexpr float leastOfDeep = 1.7f;
    const float groundLuminance = drawing::relativeLuminance(ground);
    Mask outside(standOut.size());
    for (size_t at = 0; at < outside.size(); ++at)
        outside[at] = isClear(shown, int(at));
    // Growing the outside by 4 pixels swallows lines up to about 8 pixels thick, so they no longer
    // join a thing to others. The rim of the thing itself goes with them and isn't marked here.
    outside = widened(outside, shown.width(), thin);
    const BEAUTIFYDOCUMENT::PixelAreas areas = BEAUTIFYDOCUMENT::areasOf(
        shown.size(), [&](int one, int other) { return outside[size_t(one)] == outside[size_t(other)]; });
    std::vector<Thing> things(areas.sizes.size());
    for (size_t at = 0; at < outside.size(); ++at) {
        if (outside[at])
            continue;
        Thing& thing = things[size_t(areas.numbers[at])];
        const QRect place(int(at) % shown.width(), int(at) / shown.width(), 1, 1);
        ++thing.all;
        thing.whole |= place;
        const int chroma = BEAUTIFYDOCUMENT::chromaOf(seen.colors[at]);
        // Reads what thatStandOut has found, so standOut must be filled before this function is
        // called.
        if (standOut[at] && chroma >= strong) {
            ++thing.bright;
            thing.field |= place;
        }
        if (chroma >= deep && contrastOf(seen.luminances[at], groundLuminance) >= leastOfDeep)
            thing.shades |= place;
    }
    // A second pass, since a thing can be judged only when its last pixel has been counted. It
    // marks the dark pixels of the thing as well, and so a thick black outline is seen by the
    // field within it.
    for (size_t at = 0; at < outside.size(); ++at)
        if (!outside[at] && things[size_t(areas.numbers[at])].isSeenAsAWhole(outside.size()))
            standOut[at] = true;
}

// Large areas that stand out from the ground. The thin edge that white leaves around dark letters is none.
class LightAreas
{
public:
    LightAreas(const QImage& shown, const SeenPixels& seen, QRgb ground)
        : m_parts(BEAUTIFYDOCUMENT::areasOf(
              shown.size(), [&](int one, int other) { return isClear(shown, one) == isClear(shown, other); }))
        , m_hasLight(m_parts.sizes.size())
        , m_width(size_t(shown.width()) + 1)
        , m_sums(m_width * size_t(shown.height() + 1))
    {
        constexpr size_t inside = 2; // pixels
        const size_t columns = m_width - 1, rows = size_t(shown.height());
        std::vector<bool> standOut = thatStandOut(seen, ground);
        addBrightThings(standOut, seen, shown, ground);
        const auto isLight = [&](size_t x, size_t y) { return standOut[y * columns + x]; };
        for (size_t y = 0; y < rows; ++y)
            for (size_t x = 0; x < columns; ++x) {
                // The pixel and those two steps away on four sides must stand out. A straight rim
                // therefore needs a thickness of five pixels; one of four has no such pixel.
                const bool isWide = x >= inside && y >= inside && x + inside < columns && y + inside < rows &&
                                    isLight(x, y) && isLight(x - inside, y) && isLight(x + inside, y) &&
                                    isLight(x, y - inside) && isLight(x, y + inside);
                if (isWide)
                    m_hasLight[size_t(m_parts.numbers[y * columns + x])] = true;
                // Row 0 and column 0 of the sums stay 0, so the picture's first row and column
                // need no special case. The block above and the block to the left share a corner,
                // which is taken off once.
                m_sums[(y + 1) * m_width + x + 1] =
                    int(isWide) + m_sums[y * m_width + x + 1] + m_sums[(y + 1) * m_width + x] - m_sums[y * m_width + x];
            }
    }

    // In the same part: the outline of a bright thing is seen by that, and a letter beside it isn't.
    bool areNear(int x, int y) const
    {
        constexpr int reach = 16, least = 40; // pixels; the white within a letter has fewer
        // The window below counts wide pixels of other parts, too. This check is what keeps a
        // letter without light of its own from being excused by a bright thing across a clear gap.
        if (!m_hasLight[size_t(m_parts.numbers[size_t(y) * (m_width - 1) + size_t(x)])])
            return false;
        const int right = int(m_width) - 1, bottom = int(m_sums.size() / m_width) - 1;
        // The window has 33 by 33 pixels and is cut at the borders: at x = 5 it runs from 0 up to,
        // but not including, 22. The ends are exclusive, as the sums are shifted by one.
        const size_t from = size_t(std::max(0, x - reach)), to = size_t(std::min(x + reach + 1, right));
        const size_t top = size_t(std::max(0, y - reach)), end = size_t(std::min(y + reach + 1, bottom));
        return m_sums[end * m_width + to] - m_sums[top * m_width + to] - m_sums[end * m_width + from] +
                   m_sums[top * m_width + from] >=
               least;
    }

private:
    // A red is seen on navy by its hue, too.
    static std::vector<bool> thatStandOut(const SeenPixels& seen, QRgb ground)
    {
        constexpr int strong = 100, otherHue = 60; // of 255, degrees
        const float groundLuminance = drawing::relativeLuminance(ground);
        std::vector<bool> standOut(seen.colors.size());
        for (size_t at = 0; at < standOut.size(); ++at) {
            // Contrast alone is enough from visibleContrast on. From 2 on, it takes a strong
            // colour whose hue is at least 60 degrees from the ground's as well.
            const float contrast = contrastOf(seen.luminances[at], groundLuminance);
            standOut[at] = contrast >= drawing::visibleContrast ||
                           (contrast >= barelySeen && BEAUTIFYDOCUMENT::chromaOf(seen.colors[at]) >= strong &&
                            BEAUTIFYDOCUMENT::hueDistance(seen.colors[at], ground) >= otherHue);
        }
        return standOut;
    }

    // The constructor fills these in the order of their declaration: m_hasLight needs the sizes in
    // m_parts, and m_sums needs m_width. Keep that order.
    BEAUTIFYDOCUMENT::PixelAreas m_parts; // of what is painted
    std::vector<bool> m_hasLight;
    size_t m_width;
    std::vector<int> m_sums; // of what lies above and to the left
};

} // namespace

bool losesInk(const PictureOnGround& before, const PictureOnGround& now)
{
    constexpr int side = 24, near = 3; // of a part; across soft edges
    constexpr int fewest = 20;         // pixels beside the ground; fewer are specks
    constexpr double most = 0.6;
    constexpr float sameAsGround = 1.3f;
    const QImage small = smallCopyOf(before.picture);
    const std::vector<float> former = seenOn(small, before.ground).luminances;
    const QImage shown = smallCopyOf(now.picture);
    const SeenPixels present = seenOn(shown, now.ground);
    // One index serves both pictures below, so pictures of different sizes can't be compared and
    // count as having lost nothing.
    if (shown.size() != small.size())
        return false;
    const float formerGround = drawing::relativeLuminance(before.ground),
                ground = drawing::relativeLuminance(now.ground);
    const int width = small.width(), height = small.height();
    const LightAreas light(shown, present, now.ground);
    // The page must show here now, and must have shown before: a spot that is clear now but held
    // ink formerly doesn't make its neighbours ink beside the ground.
    const auto isGround = [&](int x, int y) { // by now
        return small.valid(x, y) && isClear(shown, y * width + x) &&
               contrastOf(former[size_t(y * width + x)], formerGround) < sameAsGround;
    };
    for (int top = 0; top < height; top += side)
        for (int left = 0; left < width; left += side) {
            int ink = 0, lost = 0;
            for (int y = top; y < std::min(top + side, height); ++y)
                for (int x = left; x < std::min(left + side, width); ++x) {
                    const auto at = size_t(y * width + x);
                    if (contrastOf(former[at], formerGround) < drawing::visibleContrast ||
                        !(isGround(x - near, y) || isGround(x + near, y) || isGround(x, y - near) ||
                          isGround(x, y + near)))
                        continue;
                    ++ink;
                    lost +=
                        contrastOf(present.luminances[at], ground) < drawing::visibleContrast && !light.areNear(x, y);
                }
            // Of 20 pixels of ink in a tile, 13 lost ones are enough and 12 aren't. Judging by
            // tile keeps a lost word from being outweighed by a large part that is still seen.
            if (ink >= fewest && lost > most * ink)
                return true;
        }
    return false;
}

// Compares pixels three apart, to the right and downwards. Only pairs that had a visible contrast
// before are counted, so edges that are new in the present picture play no part. The sizes must
// agree, since indices from the former picture read the present one.
bool losesParts(const PictureOnGround& before, const PictureOnGround& now, PartsOf kind)
{
    constexpr int side = 24, step = 3; // of a part; across soft edges
    constexpr int fewest = 20;         // pixels at edges; fewer are specks
    constexpr double most = 0.6;
    const QImage small = smallCopyOf(before.picture);
    const std::vector<float> former = seenOn(small, before.ground).luminances;
    const SeenPixels present = seenOn(smallCopyOf(now.picture), now.ground);
    const int width = small.width(), height = small.height();
    for (int top = 0; top < height; top += side)
        for (int left = 0; left < width; left += side) {
            int edges = 0, lost = 0;
            const auto compare = [&](size_t one, size_t way) {
                const size_t other = one + way;
                if (contrastOf(former[one], former[other]) < drawing::visibleContrast)
                    return;
                ++edges;
                // A logo has to keep its contrast in luminance. In a drawing, staysApart may save
                // the pair.
                lost += contrastOf(present.luminances[one], present.luminances[other]) < hardlySeen &&
                        !(kind == PartsOf::Drawing && staysApart(present, one, way));
            };
            for (int y = top; y < std::min(top + side, height); ++y)
                for (int x = left; x < std::min(left + side, width); ++x) {
                    const auto at = size_t(y) * size_t(width) + size_t(x);
                    if (x + step < width)
                        compare(at, step);
                    if (y + step < height)
                        compare(at, size_t(step) * size_t(width));
                }
            if (edges >= fewest && lost > most * edges)
                return true;
        }
    return false;
}

// In a picture of 100 by 100 pixels, the white must exceed 2500 pixels and the edges 200. A box of
// 60 by 60 in its middle has 3600 and 480, as each of its four sides is met twice per pixel of
// length with a step of 2. White that fills the whole picture has no edge to clear pixels and
// gives false.
bool hasWhiteBoxes(const QImage& alone)
{
    constexpr int clear = 20, opaque = 235, nearlyWhite = 245; // of 255
    constexpr int step = 2;                                    // pixels, across soft edges
    constexpr double much = 0.5, large = 0.25;                 // of half its outline, of the picture: letters are less
    const auto isClear = [](QRgb pixel) { return qAlpha(pixel) <= clear; };
    const auto isWhite = [](QRgb pixel) { return qAlpha(pixel) >= opaque && weakestChannel(pixel) >= nearlyWhite; };
    int edges = 0, area = 0;
    for (int y = 0; y + step < alone.height(); ++y)
        for (int x = 0; x + step < alone.width(); ++x) {
            const QRgb pixel = alone.pixel(x, y);
            area += isWhite(pixel);
            for (const QRgb other : {alone.pixel(x + step, y), alone.pixel(x, y + step)})
                edges += (isClear(pixel) && isWhite(other)) || (isWhite(pixel) && isClear(other));
        }
    return area > large * alone.width() * alone.height() && edges > much * step * (alone.width() + alone.height());
}

} // namespace theme_color
