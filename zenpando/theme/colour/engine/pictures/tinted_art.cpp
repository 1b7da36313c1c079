/*
 * Finds the one hue that a picture's ink keeps to and turns it into that of another colour, with
 * the lightness of the pixels kept. hueOfArt judges a small copy by its number of colours, its
 * smoothness and a histogram of hues, and gives nothing where a test fails. The ArtHue it returns
 * is what isDrawnIn looks for in other pictures and what artInHueOf needs to recolour one at full
 * size.
 */
#include "zenpando/theme/colour/engine/pictures/tinted_art.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/signs.h"

#include <QColor>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numeric>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

using Pixels = std::vector<QRgb>; // opaque ones

constexpr int wholeCircle = 360;

// The shorter way round the circle, from -180 to 179 degrees: from 10 to 350 it is -20, not 340.
// The added whole circle keeps the left side of % from being negative.
int wayTo(int hue, int from)
{
    return (hue - from + wholeCircle + wholeCircle / 2) % wholeCircle - wholeCircle / 2;
}

int apart(int hue, int other)
{
    return std::abs(wayTo(hue, other));
}

int hueOf(QRgb color)
{
    return QColor(color).hsvHue(); // -1 for greys
}

bool isSeen(QRgb pixel)
{
    constexpr int opaque = 128;
    return qAlpha(pixel) >= opaque;
}

bool isStrong(QRgb color)
{
    constexpr int leastChroma = 60;
    return chromaOf(color) >= leastChroma;
}

// Leaves and grass have a colour of their own at each place, however green they are.
template<class IsInk>
bool isSmooth(const QImage& picture, IsInk isInk)
{
    // Each ink pixel is compared with the one to its left and the one above, so the first row and
    // column are left out. Clear neighbours count as alike, or the outline of a shape would speak
    // against it. A picture without ink passes here.
    constexpr int soft = 4; // of 255
    constexpr double mostly = 0.6;
    int all = 0, smooth = 0;
    for (int y = 1; y < picture.height(); ++y)
        for (int x = 1; x < picture.width(); ++x)
            if (const QRgb pixel = picture.pixel(x, y); isSeen(pixel) && isInk(pixel)) {
                const auto isLike = [&](QRgb other) {
                    return !isSeen(other) || std::abs(qGray(pixel) - qGray(other)) < soft;
                };
                ++all;
                smooth += isLike(picture.pixel(x - 1, y)) && isLike(picture.pixel(x, y - 1));
            }
    return smooth >= mostly * all;
}

// That of a light ground in one colour, with its stains.
std::optional<int> hueOfPaper(Pixels& pixels)
{
    constexpr int darkest = 190, leastChroma = 24, alike = 48; // of 255
    constexpr double mostly = 0.7;
    // The pixel of middle lightness stands for the paper, so there must be at least one. Finding
    // it reorders the caller's pixels, which is harmless only as long as their order means nothing
    // there.
    const auto middle = pixels.begin() + long(pixels.size() / 2);
    std::ranges::nth_element(pixels, middle, {}, [](QRgb pixel) { return qGray(pixel); });
    const QRgb paper = *middle;
    const auto count = std::ranges::count_if(pixels, [&](QRgb one) { return differenceBetween(one, paper) <= alike; });
    const bool isPaper =
        qGray(paper) >= darkest && chromaOf(paper) >= leastChroma && double(count) >= mostly * double(pixels.size());
    return isPaper ? std::optional(hueOf(paper)) : std::nullopt;
}

// Averages the ways from the given hue and not the hues themselves, which would fail around 0:
// with one pixel at 358 and three at 2, the mean way from 358 is 12 / 4 = 3, which gives 1.
// Without any pixels in reach the hue stays.
int middleOf(const std::array<int, wholeCircle>& counts, int hue, int reach)
{
    double sum = 0, count = 0;
    for (int way = -reach; way <= reach; ++way) {
        const int here = counts[size_t((hue + way + wholeCircle) % wholeCircle)];
        sum += way * here;
        count += here;
    }
    return count > 0 ? (hue + int(std::lround(sum / count)) + wholeCircle) % wholeCircle : hue;
}

QColor pureColor(int hue)
{
    constexpr int full = 255;
    return QColor::fromHsv((hue + wholeCircle) % wholeCircle, full, full);
}

// No stronger than a tint or shade of the theme's colour: an orange bar would be a glaring mint in a theme of fir
// green.
QRgb turned(QRgb pixel, int by, QRgb color)
{
    constexpr double full = 255;
    const QColor pure = pureColor(hueOf(pixel) + by);
    // Clamped to 1 to 254, as both it and its distance from 255 are divisors below.
    const double light = qGray(pixel), ofPure = qGray(pure.rgb()), ofColor = std::clamp(qGray(color), 1, 254);
    // The theme colour's chroma shrinks towards black and white. For a colour of grey 100, a pixel
    // of grey 200 may have 55 / 155 of it, about a third.
    const double strongest = chromaOf(color) * std::min(light / ofColor, (full - light) / (full - ofColor));
    double share = std::min<double>(chromaOf(pixel), strongest) / full;
    // What each channel of the pure hue is above or below its own grey. Adding a share of all
    // three to the pixel's grey changes the hue and leaves the grey value as it was, but for
    // rounding.
    const std::array<double, 3> ways{pure.red() - ofPure, pure.green() - ofPure, pure.blue() - ofPure};
    // No channel may leave 0 to 255, or clamping would change the lightness. Pure red has a grey
    // of 87, so its red way is 168; at a lightness of 200 the share is at most 55 / 168.
    for (const double way : ways) // as strong as a colour so light can be
        if (way != 0)
            share = std::min(share, (way > 0 ? full - light : light) / std::abs(way));
    const auto channel = [&](double way) { return std::clamp(int(std::lround(light + share * way)), 0, 255); };
    return qRgba(channel(ways[0]), channel(ways[1]), channel(ways[2]), qAlpha(pixel));
}

QRgb mixed(QRgb one, QRgb other, double ofOther)
{
    const auto channel = [&](int from, int to) { return from + int(std::lround((to - from) * ofOther)); };
    return qRgba(channel(qRed(one), qRed(other)), channel(qGreen(one), qGreen(other)),
                 channel(qBlue(one), qBlue(other)), qAlpha(one));
}

} // namespace

std::vector<QRgb> opaquePixels(const QImage& picture)
{
    Pixels pixels;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (const QRgb pixel = picture.pixel(x, y); isSeen(pixel))
                pixels.push_back(pixel);
    return pixels;
}

// Takes its own copy of the pixels, since it erases from them. Eight times the most frequent
// colour is taken out with all that is close to it; at most 15 percent may then be left. No pixels
// at all count as few colours.
bool hasFewColors(std::vector<QRgb> pixels)
{
    constexpr int colors = 8, step = 8, alike = 12; // of 255
    constexpr double most = 0.15;
    const size_t all = pixels.size();
    for (int i = 0; i < colors && !pixels.empty(); ++i) {
        std::map<QRgb, int> counts;
        // Dropping the lowest three bits puts channels in steps of 8: 0x9D becomes 0x98. Half a
        // step is added afterwards, so the comparison starts from the middle of the step, 0x9C.
        for (const QRgb pixel : pixels)
            ++counts[pixel & qRgba(-step, -step, -step, 0)];
        const QRgb corner = std::ranges::max_element(counts, {}, [](const auto& one) { return one.second; })->first;
        const QRgb color = corner + qRgba(step / 2, step / 2, step / 2, 0);
        std::erase_if(pixels, [&](QRgb pixel) { return differenceBetween(pixel, color) <= alike; });
    }
    return double(pixels.size()) <= most * double(all);
}

static QImage smallCopyOf(const QImage& picture)
{
    constexpr int seen = 320, narrowest = 48; // pixels; less of a long band would be a blur
    // The longer side becomes 320 pixels, also for smaller pictures, unless the shorter one would
    // fall below 48: a band of 3200 x 160 becomes 960 x 48 and not 320 x 16. That exception never
    // goes beyond the picture's own size.
    const QSize size = picture.size().scaled(seen, seen, Qt::KeepAspectRatio);
    const QSize whole = picture.size().scaled(narrowest, narrowest, Qt::KeepAspectRatioByExpanding);
    return picture
        .scaled(size.expandedTo(whole.boundedTo(picture.size())), Qt::KeepAspectRatio, Qt::SmoothTransformation)
        .convertToFormat(QImage::Format_ARGB32);
}

bool isDrawnIn(const ArtHue& hue, const QImage& picture)
{
    constexpr double least = 0.02;
    const Pixels pixels = opaquePixels(smallCopyOf(picture));
    const auto count = std::ranges::count_if(
        pixels, [&](QRgb pixel) { return isStrong(pixel) && apart(hueOf(pixel), hue.hue) <= hue.reach; });
    return double(count) > least * double(pixels.size()) && hasFewColors(pixels);
}

std::optional<ArtHue> hueOfArt(const QImage& picture)
{
    constexpr int widestReach = 60, aroundPaper = 24, offPaper = 8; // degrees
    constexpr double least = 0.002, mostly = 0.85, nearlyAll = 0.97;
    const QImage small = smallCopyOf(picture);
    Pixels pixels = opaquePixels(small);
    // The cheap way out for empty pictures also protects hueOfPaper, which needs a pixel.
    if (pixels.empty() || showsLetters(picture) || !hasFewColors(pixels))
        return {};
    const std::optional<int> paper = hueOfPaper(pixels);
    const auto isInk = [&](QRgb pixel) {
        return isStrong(pixel) && (!paper || apart(hueOf(pixel), *paper) > aroundPaper);
    };
    if (!isSmooth(small, isInk))
        return {};
    std::array<int, wholeCircle> counts{};
    for (const QRgb pixel : pixels)
        if (isInk(pixel))
            ++counts[size_t(hueOf(pixel))];
    const auto countAround = [&](int hue, int reach) {
        int count = 0;
        for (int near = hue - reach; near <= hue + reach; ++near)
            count += counts[size_t((near + wholeCircle) % wholeCircle)];
        return count;
    };
    // The fullest window of 12 degrees to either side gives the main hue, which is then moved to
    // the mean within it. Of equally full windows the first one wins.
    constexpr int narrow = 12;
    ArtHue found{0, widestReach};
    for (int hue = 1; hue < wholeCircle; ++hue)
        if (countAround(hue, narrow) > countAround(found.hue, narrow))
            found.hue = hue;
    found.hue = middleOf(counts, found.hue, narrow);
    const int all = std::accumulate(counts.begin(), counts.end(), 0);
    // A gradient may have its fullest hue near one end. From 200 to 280 with the most at 205, a
    // reach of 60 ends at 265; centred on the mean of what it caught, it can hold nearly all. Only
    // then is the new middle kept.
    if (!paper && countAround(found.hue, found.reach) < nearlyAll * all) {
        const int middle = middleOf(counts, found.hue, found.reach);
        found.isGradient = countAround(middle, found.reach) >= nearlyAll * all;
        found.hue = found.isGradient ? middle : found.hue;
    }
    if (paper)
        found.reach = std::min(widestReach, apart(found.hue, *paper) - offPaper);
    const int ofIt = countAround(found.hue, found.reach);
    found.isOnly = ofIt >= nearlyAll * all;
    // A picture without ink fails the first condition, as there is at least one pixel.
    return all >= least * double(pixels.size()) && ofIt >= mostly * all ? std::optional(found) : std::nullopt;
}

QImage artInHueOf(QRgb color, const QImage& picture, const ArtHue& own)
{
    constexpr double soft = 0.4; // of the reach: colours there change a little
    // A grey has no hue, so the art's own one stays, and the limit on chroma in turned() takes its
    // colour away instead.
    const int by = (hueOf(color) < 0 ? own.hue : hueOf(color)) - own.hue + wholeCircle;
    QImage art = picture.convertToFormat(QImage::Format_ARGB32);
    // Neighbouring pixels are often equal, so the last result is used again. The first pair holds
    // as it stands: a pixel of 0 is wholly clear and stays 0.
    QRgb last = 0, ofLast = 0;
    for (int y = 0; y < art.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(art.scanLine(y));
        for (int x = 0; x < art.width(); ++x) {
            if (line[x] != last) {
                last = line[x];
                const int hue = hueOf(last);
                // With a reach of 50, hues up to 30 degrees off turn fully, one at 40 turns by
                // half and those from 50 on stay. This avoids a hard border between turned and
                // kept colours.
                const double share = hue < 0          ? 0
                                     : own.isGradient ? 1
                                                      : (own.reach - apart(hue, own.hue)) / (soft * own.reach);
                // Takes each hue of a gradient half the way to the middle one: with a middle of
                // 240, 280 counts as 260, so a span of 80 degrees becomes 40.
                const int closer = own.isGradient ? wayTo(own.hue, hue) / 2 : 0;
                ofLast = share <= 0 ? last : mixed(last, turned(last, by + closer, color), std::min(1.0, share));
            }
            line[x] = ofLast;
        }
    }
    return art;
}

} // namespace theme_color
