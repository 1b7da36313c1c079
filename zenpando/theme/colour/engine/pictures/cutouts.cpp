/*
 * Tells from its pixels whether a picture shows one thing standing on white. isThingOnWhite first
 * asks for a white rim, then builds a Cutout, whose constructor parts the thing from its
 * surroundings and drops specks. The tests of Cutout then work on that one mask, and a single
 * objection refuses the picture. softSurroundingsOf decides what counts as surroundings, while
 * isCroppedPhoto and hasBarAtEdge look along lines two pixels inside the picture's sides. Pictures
 * must not be empty, as corners and largest values are read without asking.
 */
#include "zenpando/theme/colour/engine/pictures/cutouts.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <numeric>
#include <vector>

using BEAUTIFYDOCUMENT::areasOf;
using BEAUTIFYDOCUMENT::chromaOf;
using BEAUTIFYDOCUMENT::differenceBetween;
using BEAUTIFYDOCUMENT::PixelAreas;

namespace theme_color
{

namespace
{

constexpr QRgb white = 0xFFFFFFFF;
constexpr int clearly = 40; // of 255, from white

bool isWhite(QRgb pixel)
{
    return differenceBetween(pixel, white) <= noise;
}

// Little chroma is allowed, so pale tints of a colour stay out. 0xB0B0B0 has grey 176 and may be
// shadow, 0x808080 has 128 and may not.
bool isShadow(QRgb pixel)
{
    constexpr int mostColor = 12, darkest = 140; // of 255; a frame in half grey is none
    return chromaOf(pixel) <= mostColor && qGray(pixel) >= darkest;
}

// Its mask holds 0 or 1, and later sums and counts rely on just these values. White that the thing
// encloses belongs to it, because only what is reached from the rim is taken away.
class Cutout
{
public:
    explicit Cutout(const QImage& picture)
        : m_picture(picture.convertToFormat(QImage::Format_ARGB32))
        , m_pixels(reinterpret_cast<const QRgb*>(m_picture.constBits()))
        , m_width(m_picture.width())
        , m_isThing(size_t(m_width) * size_t(m_picture.height()))
    {
        // The order matters: specks are sought in the mask that the first call fills.
        takeSurroundingsAway();
        takeSpecksAway();
    }

    bool isWhole() const;
    bool isPrint() const;
    bool isOnPaleGround() const;
    bool isScheme() const;
    bool hasWords() const;

private:
    Mask withoutLines(const Mask& ink) const;
    void takeSurroundingsAway();
    void takeSpecksAway();
    std::vector<int> edge() const; // pixels of the thing beside others, but for the picture's own rim

    QImage m_picture;
    // Points into m_picture, so it must be declared after it, and the image must not change later.
    // Indexing by y * m_width + x works because rows of ARGB32 have no padding.
    const QRgb* m_pixels;
    int m_width;
    Mask m_isThing;            // row by row
    std::vector<int> m_pieces; // how large they are
    int m_shadow = 0;          // its pixels
};

void Cutout::takeSurroundingsAway()
{
    const Mask around = softSurroundingsOf(m_picture);
    for (size_t at = 0; at < around.size(); ++at) {
        m_isThing[at] = !around[at];
        // Surroundings that aren't white can only be fading grey, so their number measures the
        // shadow.
        m_shadow += around[at] && !isWhite(m_pixels[at]);
    }
}

// What files that lose details leave on white, and the corners of soft edges.
void Cutout::takeSpecksAway()
{
    constexpr int fewest = 16; // pixels
    const PixelAreas areas = areasOf(
        m_picture.size(), [&](int one, int other) { return m_isThing[size_t(one)] == m_isThing[size_t(other)]; });
    // An area of the thing stays if it has at least 16 pixels and one of them is more than 40 from
    // white. Those of the surroundings are never marked, so the next loop leaves them at 0.
    std::vector<char> isSeen(areas.sizes.size());
    for (size_t at = 0; at < m_isThing.size(); ++at)
        if (const auto area = size_t(areas.numbers[at]);
            m_isThing[at] && areas.sizes[area] >= fewest && differenceBetween(m_pixels[at], white) > clearly)
            isSeen[area] = true;
    for (size_t at = 0; at < m_isThing.size(); ++at)
        m_isThing[at] = isSeen[size_t(areas.numbers[at])];
    for (size_t area = 0; area < isSeen.size(); ++area)
        if (isSeen[area])
            m_pieces.push_back(areas.sizes[area]);
}

std::vector<int> Cutout::edge() const
{
    std::vector<int> edge;
    const int height = m_picture.height();
    // Leaving out the outermost rows and columns also keeps all four neighbours within the mask.
    for (int y = 1; y < height - 1; ++y)
        for (int x = 1; x < m_width - 1; ++x) {
            const int at = y * m_width + x;
            if (m_isThing[size_t(at)] && !(m_isThing[size_t(at - 1)] && m_isThing[size_t(at + 1)] &&
                                           m_isThing[size_t(at - m_width)] && m_isThing[size_t(at + m_width)]))
                edge.push_back(at);
        }
    return edge;
}

// A photo on white paper, whose torn edge would look worse than its rim.
bool Cutout::isPrint() const
{
    // A full ellipse fills about 0.79 of its box and stays below this, a rectangle fills all of
    // it. Without a thing the box is empty, and 0 > 0 is false.
    constexpr double nearlyAll = 0.85; // of its box
    QRect box;
    int count = 0;
    for (int at = 0; at < int(m_isThing.size()); ++at)
        if (m_isThing[size_t(at)]) {
            box |= QRect(at % m_width, at / m_width, 1, 1);
            ++count;
        }
    return count > nearlyAll * box.width() * box.height() && isPhoto(m_picture);
}

// Shadows fade. What is drawn in one grey belongs to the drawing.
bool Cutout::isOnPaleGround() const
{
    // Greys are counted in 64 bins of 4 levels; 216 falls into bin 54. More than half of them in
    // one bin means a flat tint, where a shadow would spread over many. Beside a thing of 25,600
    // pixels, up to 3,840 of grey are let pass in any case.
    constexpr double some = 0.15, mostly = 0.5; // of the thing, of the ground
    constexpr int step = 4;                     // of 255
    std::array<int, 256 / step> counts{};
    const Mask around = softSurroundingsOf(m_picture);
    for (size_t at = 0; at < around.size(); ++at)
        if (around[at] && !isWhite(m_pixels[at]))
            ++counts[size_t(qGray(m_pixels[at]) / step)];
    return m_shadow > some * double(std::ranges::count(m_isThing, 1)) &&
           *std::ranges::max_element(counts) > mostly * m_shadow;
}

// What is left of it within its edge.
Mask Cutout::withoutLines(const Mask& ink) const
{
    constexpr double thin = 0.012; // of the longer side
    Mask others(ink.size());
    std::ranges::transform(ink, others.begin(), std::logical_not());
    // Widening what lies outside eats into the ink from its edges. With a longer side of 400 that
    // is 0.012 * 400 = 4.8, so 5 pixels deep, and strokes up to about 10 wide vanish. The least of
    // 1 keeps the step from doing nothing in small pictures.
    others = widened(others, m_width, std::max(1, int(std::lround(thin * std::max(m_width, m_picture.height())))));
    std::ranges::transform(others, others.begin(), std::logical_not());
    return others;
}

// People and boxes that thin lines join.
bool Cutout::isScheme() const
{
    constexpr double mostly = 0.6; // of the thing
    if (isPhoto(m_picture))
        return false;
    // Without the thin lines, the boxes they joined fall apart into areas of their own. Three
    // equal boxes leave a largest share of 0.33, below 0.6; a single body leaves 1. If nothing is
    // left, 0 < 0 is false.
    const Mask inner = withoutLines(m_isThing);
    const PixelAreas areas =
        areasOf(m_picture.size(), [&](int one, int other) { return inner[size_t(one)] == inner[size_t(other)]; });
    std::vector<int> parts(areas.sizes.size());
    // Gaps are numbered as areas too, but their zeros add nothing.
    for (size_t at = 0; at < inner.size(); ++at)
        parts[size_t(areas.numbers[at])] += inner[at];
    return *std::ranges::max_element(parts) < mostly * std::accumulate(parts.begin(), parts.end(), 0.0);
}

// Beside a sign or a seal, however soiled the white between them. Without it they would be read badly, or not at all.
bool Cutout::hasWords() const
{
    constexpr double some = 0.01; // of the thing
    // Nearly white pixels of the thing count as pale, so that soiled paper between letters joins
    // the paper around them.
    const auto isPale = [&](int at) {
        return !m_isThing[size_t(at)] || differenceBetween(m_pixels[at], white) <= clearly;
    };
    const PixelAreas areas =
        areasOf(m_picture.size(), [&](int one, int other) { return isPale(one) == isPale(other); });
    std::vector<char> isGround(areas.sizes.size());
    // One pixel of the surroundings makes a whole pale area ground. Pale spots shut in by ink have
    // none and stay ink, so a white patch doesn't make a body look thin.
    for (size_t at = 0; at < m_isThing.size(); ++at)
        isGround[size_t(areas.numbers[at])] |= !m_isThing[at];
    Mask ink(m_isThing.size());
    std::ranges::transform(areas.numbers, ink.begin(), [&](int area) { return !isGround[size_t(area)]; });
    const Mask inner = withoutLines(ink);
    const PixelAreas pieces =
        areasOf(m_picture.size(), [&](int one, int other) { return ink[size_t(one)] == ink[size_t(other)]; });
    std::vector<char> isWide(pieces.sizes.size());
    // A single pixel that outlasts the thinning makes its whole piece wide. So thin limbs of a
    // large body aren't taken for letters, only pieces that vanish altogether.
    for (size_t at = 0; at < inner.size(); ++at)
        isWide[size_t(pieces.numbers[at])] |= inner[at];
    int all = 0, lines = 0;
    for (size_t at = 0; at < ink.size(); ++at) {
        all += ink[at];
        lines += ink[at] && !isWide[size_t(pieces.numbers[at])];
    }
    // Six strokes of 6 by 40 beside a disc 240 across are 1,440 of some 46,700 pixels, about 3%,
    // and count as words.
    return lines > some * all;
}

bool Cutout::isWhole() const
{
    constexpr size_t most = 8;                           // pieces; words have more
    constexpr double nearlyAll = 0.9;                    // of a drawing; logos have a few letters beside a sign
    constexpr double someShadow = 0.01;                  // of the picture
    constexpr double smallest = 0.05, leastGround = 0.1; // of the picture
    constexpr double nearlyEverywhere = 0.9;
    constexpr int reach = 2;
    const double all = std::accumulate(m_pieces.begin(), m_pieces.end(), 0.0);
    const double share = all / double(m_isThing.size());
    // Without pieces the share is 0, and the condition is settled before max_element would be read
    // from an empty list. Parts of like size need a shadow or a photo: of 38,400 and 9,600 pixels
    // the larger has only 0.8 of the whole.
    if (m_pieces.size() > most || share < smallest || share > 1 - leastGround ||
        (*std::ranges::max_element(m_pieces) < nearlyAll * all && m_shadow < someShadow * double(m_isThing.size()) &&
         !isPhoto(m_picture)))
        return false;
    const std::vector<int> edge = this->edge();
    const auto sharp = std::ranges::count_if(edge, [&](int at) {
        // Within these 5 by 5 pixels one that is clearly off white is enough, so an edge may be
        // slightly blurred. Light that fades over many pixels has none so near.
        const QRect near =
            QRect(at % m_width - reach, at / m_width - reach, 2 * reach + 1, 2 * reach + 1) & m_picture.rect();
        for (int y = near.top(); y <= near.bottom(); ++y)
            for (int x = near.left(); x <= near.right(); ++x)
                if (differenceBetween(m_pixels[y * m_width + x], white) > clearly)
                    return true;
        return false;
    });
    return double(sharp) >= nearlyEverywhere * double(edge.size());
}

} // namespace

Mask softSurroundingsOf(const QImage& picture)
{
    constexpr int step = 8; // of 255
    const auto* pixels = reinterpret_cast<const QRgb*>(picture.constBits());
    const int width = picture.width(), height = picture.height();
    Mask isGround(size_t(width) * size_t(height));
    for (size_t at = 0; at < isGround.size(); ++at)
        isGround[at] = isWhite(pixels[at]) || isShadow(pixels[at]);
    // Steps between pixels count here, not the distance from white: a shadow may sink from 255 to
    // 140 if it does so by at most 8 at a time. A jump from 255 to 202 parts the two.
    const PixelAreas areas = areasOf(picture.size(), [&](int one, int other) {
        return isGround[size_t(one)] == isGround[size_t(other)] &&
               (!isGround[size_t(one)] || differenceBetween(pixels[one], pixels[other]) <= step);
    });
    // Only a white pixel on the outermost rows or columns makes an area surroundings. Grey that
    // merely runs out of the picture, and white shut in by a body, are left to the thing.
    std::vector<char> reachesRim(areas.sizes.size());
    for (int at = 0; at < int(isGround.size()); ++at)
        if (const int x = at % width, y = at / width;
            (x == 0 || y == 0 || x == width - 1 || y == height - 1) && isWhite(pixels[at]))
            reachesRim[size_t(areas.numbers[size_t(at)])] = true;
    for (size_t at = 0; at < isGround.size(); ++at)
        isGround[at] = reachesRim[size_t(areas.numbers[at])];
    return isGround;
}

static QRect withoutSoiledEdge(const QImage& picture)
{
    constexpr int soiled = 2; // pixels, in files that lose details
    return picture.rect().adjusted(soiled, soiled, -soiled, -soiled);
}

// Null if nothing inside the soiled edge is clearly off white.
static QRect boxOfThing(const QImage& picture)
{
    const QRect rim = withoutSoiledEdge(picture);
    QRect thing;
    for (int y = rim.top(); y <= rim.bottom(); ++y)
        for (int x = rim.left(); x <= rim.right(); ++x)
            if (differenceBetween(picture.pixel(x, y), white) > clearly)
                thing |= QRect(x, y, 1, 1);
    return thing;
}

static bool isTrimmedTo(const QRect& thing, const QImage& picture)
{
    // Of 400 pixels 396 lie inside the soiled edge, and the thing must span at least 389 of them.
    constexpr double nearlyAll = 0.98;
    const QRect rim = withoutSoiledEdge(picture);
    return thing.width() >= nearlyAll * rim.width() && thing.height() >= nearlyAll * rim.height();
}

// Land below a white sky reaches the lower ones.
static bool hasWhiteCorners(const QImage& picture)
{
    const QRect all = picture.rect();
    return std::ranges::all_of(std::array{all.topLeft(), all.topRight(), all.bottomLeft(), all.bottomRight()},
                               [&](const QPoint& corner) { return isWhite(picture.pixel(corner)); });
}

bool isThingOnWhite(const QImage& picture)
{
    // A trimmed thing covers some of the rim itself, so less white is asked for there.
    constexpr double mostOfRim = 0.8, ofTrimmed = 0.6;
    const bool isTrimmed = hasWhiteCorners(picture) && isTrimmedTo(boxOfThing(picture), picture);
    const std::optional<QRgb> rim = colorOfRim(picture, isTrimmed ? ofTrimmed : mostOfRim);
    if (!rim || differenceBetween(*rim, white) > noise)
        return false;
    // Built only once the rim is known to be white, as it goes over all pixels several times.
    const Cutout cutout(picture);
    return cutout.isWhole() && !cutout.isPrint() && !cutout.isOnPaleGround() && !cutout.isScheme() &&
           !cutout.hasWords() && !isCroppedPhoto(picture);
}

// Each is one pixel thick. isCroppedPhoto tells lying sides from upright ones by a width above 1.
static std::array<QRect, 4> sidesOf(const QRect& rim)
{
    return {QRect(rim.topLeft(), rim.topRight()), QRect(rim.bottomLeft(), rim.bottomRight()),
            QRect(rim.topLeft(), rim.bottomLeft()), QRect(rim.topRight(), rim.bottomRight())};
}

// It ends there as wide as it is, or nearly so. One that reaches all four sides was trimmed to them, and is whole.
bool isCroppedPhoto(const QImage& picture)
{
    constexpr double mostly = 0.5;
    const QRect rim = withoutSoiledEdge(picture), thing = boxOfThing(picture);
    if (isTrimmedTo(thing, picture))
        return false;
    const auto runsOut = [&](const QRect& side) {
        int longest = 0, length = 0;
        for (int y = side.top(); y <= side.bottom(); ++y)
            for (int x = side.left(); x <= side.right(); ++x) {
                // An upright side has one pixel in each row, so the run goes on from row to row
                // and one loop serves both directions.
                length = differenceBetween(picture.pixel(x, y), white) > clearly ? length + 1 : 0;
                longest = std::max(longest, length);
            }
        return longest > mostly * (side.width() > 1 ? thing.width() : thing.height());
    };
    return std::ranges::any_of(sidesOf(rim), runsOut) && isPhoto(picture);
}

bool hasBarAtEdge(const QImage& picture)
{
    return std::ranges::any_of(sidesOf(withoutSoiledEdge(picture)), [&](const QRect& side) {
        // The middle pixel sets the colour that the whole side must keep to within 40. How thick
        // the bar is isn't measured.
        const QRgb bar = picture.pixel(side.center());
        if (qAlpha(bar) < 255 || differenceBetween(bar, white) <= clearly)
            return false;
        for (int y = side.top(); y <= side.bottom(); ++y)
            for (int x = side.left(); x <= side.right(); ++x)
                if (differenceBetween(picture.pixel(x, y), bar) > clearly)
                    return false;
        return true;
    });
}

} // namespace theme_color
