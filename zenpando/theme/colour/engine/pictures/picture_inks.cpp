/*
 * Sorts the pixels of a picture that was painted alone by how they stand out against a ground, and
 * draws its verdicts from the counts. marksOf gives each pixel one mark; inkOf turns the marks
 * into an Ink, on which sinks, isDimAllOver and isInOneInk decide without the image.
 * hasBrightField uses the same marks, but for each connected part. The other tests go by the
 * colours themselves and need no ground. Many functions read constBits as one run of QRgb, so
 * their images must have 32 bits a pixel, with unmultiplied alpha as in ARGB32.
 */
#include "zenpando/theme/colour/engine/pictures/picture_inks.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"

#include "host/drawing/contrast.h"
#include "host/drawing/fillpainter.h"

#include <QColor>
#include <QHash>

#include <algorithm>
#include <array>
#include <numeric>
#include <span>

using drawing::Color;

namespace theme_color
{

namespace
{

// As a share of all pixels. Below it inkOf stops early and isSeeThrough says no.
constexpr double leastOpen = 0.1;
// Alpha of 255 below which a pixel is open. marksOf asks for more before it takes a pixel as
// painted, so one with an alpha of 40 is marked Clear without being counted as open.
constexpr int clear = 20;

// Outside is never given by marksOf; it is the answer of countLines for places beyond the image.
enum class Mark : char { Outside, Clear, Crumb, Bright, Lost, Dim, Other };

// Gives one mark per pixel, row by row, so that the mark of (x, y) is at y * width + x. The others
// here rely on that order.
std::vector<Mark> marksOf(const QImage& image, const ColorClusters& ground, const ColorClusters& formerGround)
{
    constexpr float hardlySeen = 2, bright = 4, nearlyWhite = 1.35f;
    constexpr int opaque = 60, solid = 200, edge = 3;
    constexpr int clearly = 100, alike = 48; // between the channels
    const int width = image.width();
    const bool isDark = isDarkGround(ground);
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    // A place beyond the image isn't clear, so the border of the image makes no crumbs.
    const auto isClear = [&](int x, int y) { return image.valid(x, y) && qAlpha(pixels[y * width + x]) < clear; };
    // White on a bright yellow is seen by the hue around it.
    const auto losesHueBehind = [&, before = meanColor(formerGround), now = meanColor(ground)](QRgb color) {
        // Low contrast doesn't prove that a colour was unseen before. It was seen if it lay far
        // from the mean of the former ground, and that is lost if it lies close to the mean of the
        // new one. Asked only where there is a former ground.
        return BEAUTIFYDOCUMENT::differenceBetween(color, before) > clearly &&
               BEAUTIFYDOCUMENT::differenceBetween(color, now) <= alike;
    };
    // The mark of a colour depends on nothing but the colour, so each is weighed once. Crumbs
    // depend on their place and must therefore stay out of this table.
    QHash<QRgb, Mark> known;
    const auto markOf = [&](QRgb color) {
        const auto mark = known.find(color);
        if (mark != known.end())
            return *mark;
        const float contrast = weightedContrast(color, ground);
        const float former =
            formerGround.empty() ? drawing::contrast(color, 0xFFFFFFFF) : weightedContrast(color, formerGround);
        // Without a former ground everything counts as seen, even white on white.
        const bool wasSeen = formerGround.empty() || former >= hardlySeen || losesHueBehind(color);
        const bool isDim = isDark && former >= drawing::readableContrast && contrast < drawing::visibleContrast;
        // The order matters: contrast below 2 is settled first, and there a colour is Lost only if
        // it was seen before. One at 1.5 now and 1.2 before is Other, unless it loses its hue, as
        // nothing was taken from it. From 4 up it is Bright whatever it was; Dim is left for what
        // lies between.
        return *known.insert(color, contrast < hardlySeen ? (wasSeen ? Mark::Lost : Mark::Other)
                                    : contrast >= bright  ? Mark::Bright
                                    : isDim               ? Mark::Dim
                                                          : Mark::Other);
    };
    // The soft shadow of white letters was no part of them, and doesn't show them on white.
    const auto wasShadow = [&, before = meanColor(formerGround)](QRgb pixel) {
        // Asks what the pixel looked like on the former ground: if it hardly changed the mean
        // there, it is left Clear. Solid pixels never count as shadow, however close their colour
        // is.
        return !formerGround.empty() && qAlpha(pixel) < solid &&
               BEAUTIFYDOCUMENT::differenceBetween(drawing::blended(pixel, before), before) <= alike;
    };
    // Pixels that the loop skips stay Clear.
    std::vector<Mark> marks(size_t(width) * size_t(image.height()), Mark::Clear);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < width; ++x) {
            // From here on the alpha is dropped: a soft edge that is opaque enough is judged by
            // its full colour.
            const QRgb color = pixels[y * width + x] | 0xFF000000;
            if (qAlpha(pixels[y * width + x]) < opaque || wasShadow(pixels[y * width + x]))
                continue;
            const Mark mark = markOf(color);
            // Pale pixels with a clear one exactly three away, to a side, above or below. Further
            // inside a white area they stay Bright.
            const bool isCrumb =
                mark == Mark::Bright && drawing::contrast(color, 0xFFFFFFFF) < nearlyWhite &&
                (isClear(x - edge, y) || isClear(x + edge, y) || isClear(x, y - edge) || isClear(x, y + edge));
            marks[size_t(y * width + x)] = isCrumb ? Mark::Crumb : mark;
        }
    return marks;
}

bool isStrong(QRgb pixel)
{
    constexpr int strong = 100; // between the channels
    return BEAUTIFYDOCUMENT::chromaOf(pixel) > strong;
}

// On a light ground a strong colour is seen in spite of its contrast.
int lostAlone(const std::vector<Mark>& marks, const QImage& image, bool isDark)
{
    constexpr double nearlyAll = 0.85;
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    // Pixels are joined by being clear or not, whatever else their marks are, so a black letter
    // that touches a seal is in one part with it.
    const BEAUTIFYDOCUMENT::PixelAreas parts = BEAUTIFYDOCUMENT::areasOf(image.size(), [&](int one, int other) {
        return (marks[size_t(one)] == Mark::Clear) == (marks[size_t(other)] == Mark::Clear);
    });
    std::vector<int> lost(parts.sizes.size());
    for (size_t i = 0; i < marks.size(); ++i)
        lost[size_t(parts.numbers[i])] += marks[i] == Mark::Lost && (isDark || !isStrong(pixels[i]));
    int alone = 0;
    // Of a part of 100 pixels, 90 lost ones are added and 80 are not. Clear parts have none lost
    // and never pass.
    for (size_t part = 0; part < lost.size(); ++part)
        if (lost[part] > nearlyAll * parts.sizes[part])
            alone += lost[part];
    return alone;
}

// Looks five pixels to each of the four sides of a lost pixel. With paper on two opposite sides it
// is in a line, so strokes on a clear ground are found up to a width of 9, there by their middle
// pixel alone; at 10 no pixel reaches both sides.
void countLines(Ink& ink, const std::vector<Mark>& marks, const QImage& image)
{
    constexpr int reach = 5;
    const auto at = [&](int x, int y) {
        // Outside is no paper, so a stroke along the border of the image isn't taken for a line
        // across its width.
        return image.valid(x, y) ? marks[size_t(y * image.width() + x)] : Mark::Outside;
    };
    const auto arePaper = [](Mark one, Mark other) {
        const auto isPaper = [](Mark mark) { return mark == Mark::Clear || mark == Mark::Crumb; };
        return isPaper(one) && isPaper(other);
    };
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            if (at(x, y) != Mark::Lost)
                continue;
            const std::array around{at(x - reach, y), at(x + reach, y), at(x, y - reach), at(x, y + reach)};
            // Lines go first: a pixel counted there is never an edge too, which lets sinks set the
            // one against the other.
            if (arePaper(around[0], around[1]) || arePaper(around[2], around[3]))
                ++ink.lines;
            else
                ink.edges += std::ranges::count(around, Mark::Bright) > 0;
        }
}

} // namespace

bool isSeeThrough(const drawing::Blip& picture, const Color::InterpretingDelegation& theme)
{
    constexpr int side = 160;
    const QImage whole = drawing::recoloredPicture(picture, {side, side}, theme);
    if (!whole.hasAlphaChannel())
        return false;
    const QImage small = whole.scaled(side, side).convertToFormat(QImage::Format_ARGB32);
    const auto* bits = reinterpret_cast<const QRgb*>(small.constBits());
    // At least 2560 of the 25600 pixels must be clear.
    return std::count_if(bits, bits + side * side, [](QRgb pixel) { return qAlpha(pixel) < clear; }) >=
           leastOpen * side * side;
}

bool isDarkGround(const ColorClusters& ground)
{
    // A ground of several colours is judged by their mean alone.
    return BEAUTIFYDOCUMENT::takesLightWords(meanColor(ground));
}

Ink inkOf(const QImage& image, const ColorClusters& ground, const ColorClusters& formerGround)
{
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    // Sets the first member, all, by its position; the order of members in Ink matters here.
    Ink ink{image.width() * image.height()};
    ink.open = int(std::count_if(pixels, pixels + ink.all, [](QRgb pixel) { return qAlpha(pixel) < clear; }));
    // With 999 clear pixels of 10000 only all and open are set, and the rest stays 0. The tests of
    // Ink then have nothing to compare, so look at open or sinks first.
    if (ink.open < leastOpen * ink.all)
        return ink;
    const std::vector<Mark> marks = marksOf(image, ground, formerGround);
    // Crumbs are included. Together with open this needn't make up all, as faint pixels and former
    // shadows are in neither.
    ink.seen = int(ink.all - std::ranges::count(marks, Mark::Clear));
    ink.crumbs = int(std::ranges::count(marks, Mark::Crumb));
    ink.lost = int(std::ranges::count(marks, Mark::Lost));
    ink.dim = int(std::ranges::count(marks, Mark::Dim));
    ink.bright = int(std::ranges::count(marks, Mark::Bright));
    ink.alone = lostAlone(marks, image, isDarkGround(ground));
    countLines(ink, marks, image);
    return ink;
}

// Each part must pass for itself, so one letter without a field is enough to fail. Clear parts
// have nothing seen and pass as specks.
bool hasBrightField(const QImage& image, const ColorClusters& ground)
{
    constexpr double share = 0.25, reach = 0.8, speck = 0.001; // of a part, of its sides, of the picture
    constexpr int softEdge = 2;                                // letters cut out of white paper keep some of it there
    // With no former ground, whatever has too little contrast is Lost, and so doesn't widen the
    // field.
    const std::vector<Mark> marks = marksOf(image, ground, {});
    const auto isAtEdge = [&](const QPoint& place) {
        return std::ranges::any_of(
            std::array{QPoint(softEdge, 0), QPoint(-softEdge, 0), QPoint(0, softEdge), QPoint(0, -softEdge)},
            [&](const QPoint& way) {
                const QPoint near = place + way;
                // A part that is cut off by the border of the image has no soft edge there.
                return image.rect().contains(near) && marks[size_t(near.y() * image.width() + near.x())] == Mark::Clear;
            });
    };
    const BEAUTIFYDOCUMENT::PixelAreas areas = BEAUTIFYDOCUMENT::areasOf(image.size(), [&](int one, int other) {
        return (marks[size_t(one)] == Mark::Clear) == (marks[size_t(other)] == Mark::Clear);
    });
    struct Part {
        int bright = 0, seen = 0;
        QRect field, whole;
    };
    std::vector<Part> parts(areas.sizes.size());
    for (size_t i = 0; i < marks.size(); ++i) {
        if (marks[i] == Mark::Clear)
            continue;
        Part& part = parts[size_t(areas.numbers[i])];
        const QRect place(int(i) % image.width(), int(i) / image.width(), 1, 1);
        ++part.seen;
        part.whole |= place;
        // Pixels within two of a clear one are seen but are no field. In a part 100 wide with a
        // lost rim of 8, the field is 84 wide and reaches far enough; with a rim of 11 it is 78
        // and doesn't.
        const bool isField = !isAtEdge(place.topLeft());
        part.bright += isField && marks[i] == Mark::Bright;
        // Anything but a lost pixel widens the field, while only bright ones count for its share.
        if (isField && marks[i] != Mark::Lost)
            part.field |= place;
    }
    return std::ranges::all_of(parts, [&](const Part& part) {
        return part.seen <= speck * double(marks.size()) ||
               (part.bright >= share * part.seen && part.field.width() >= reach * part.whole.width() &&
                part.field.height() >= reach * part.whole.height());
    });
}

// The share is of all pixels, the clear ones included, so that it can be multiplied by the area of
// the whole frame.
static double shareInStrongColors(const QImage& image)
{
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    const int all = image.width() * image.height();
    const auto colored =
        std::count_if(pixels, pixels + all, [](QRgb pixel) { return qAlpha(pixel) > clear && isStrong(pixel); });
    return double(colored) / all;
}

bool isColoredArea(const QImage& image, const QRectF& frame, const QSizeF& page, double large)
{
    // Half in strong colours on a frame of 12 % of the page makes 6 %, which is above the default
    // of 5 %.
    return shareInStrongColors(image) * frame.width() * frame.height() > large * page.width() * page.height();
}

bool isColoredThing(const QImage& image)
{
    constexpr double much = 0.5; // letters fill less
    return shareInStrongColors(image) > much && isPhoto(image);
}

// Any of three ways is enough: nearly all that is seen is lost, or thin lines are, or whole parts
// are.
bool sinks(const Ink& ink)
{
    constexpr double fewest = 0.003, fewestInLines = 0.001, leastOpenInDark = 0.3, leastOpenInLines = 0.25; // of all
    constexpr double darkShare = 0.7, lineShare = 0.3, partShare = 0.05; // of the rest
    const bool isDark =
        ink.open >= leastOpenInDark * ink.all && ink.lost >= fewest * ink.all && ink.lost >= darkShare * ink.seen;
    // Edges beside something bright are left out of the comparison. With 1000 lost, 600 of them
    // edges, 150 in lines are enough, being more than 0.3 * 400; against all 1000 they would not
    // be.
    const bool hasLines = ink.open >= leastOpenInLines * ink.all && ink.lines >= fewestInLines * ink.all &&
                          ink.lines >= lineShare * (ink.lost - ink.edges);
    const bool hasLostParts = ink.open >= leastOpenInDark * ink.all && ink.alone >= partShare * ink.seen;
    return isDark || hasLines || hasLostParts;
}

bool isDimAllOver(const Ink& ink)
{
    constexpr double nearlyAll = 0.97;
    return ink.lost + ink.dim >= nearlyAll * ink.seen;
}

bool isInOneInk(const Ink& ink, double shareOfPage)
{
    constexpr double large = 0.05;
    constexpr double allInk = 0.97, mostInk = 0.85;
    // Dim pixels count as sunk only where little of the page is painted. A picture on 20 % of the
    // page with a tenth of its pixels seen covers 2 %, so they count; on 60 % it covers 6 %, and
    // they don't.
    const int sunk = ink.lost + (shareOfPage * ink.seen / ink.all < large ? ink.dim : 0);
    // The lower share holds only if nothing at all is bright, not even a crumb.
    return sunk >= allInk * ink.seen || (sunk >= mostInk * ink.seen && ink.bright + ink.crumbs == 0);
}

bool isBlank(const QImage& image)
{
    constexpr int white = 250;
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    return std::all_of(pixels, pixels + image.width() * image.height(),
                       [](QRgb pixel) { return qAlpha(pixel) < clear || qGray(pixel) >= white; });
}

bool isInFewColors(const QImage& image, const Ink& ink)
{
    constexpr size_t few = 3;
    constexpr double nearlyAll = 0.85, fewCrumbs = 0.02; // soft edges have other colours
    constexpr int step = 32, black = 40;
    QHash<QRgb, int> colors;
    int all = 0, dark = 0;
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    for (const QRgb pixel : std::span(pixels, size_t(image.width()) * size_t(image.height())))
        if (qAlpha(pixel) > clear) {
            // Eight levels for each channel, so that near shades fall together: 200 and 223 are
            // both 6, but 224 is 7.
            ++colors[qRgb(qRed(pixel) / step, qGreen(pixel) / step, qBlue(pixel) / step)];
            ++all;
            // By the highest channel, so a deep blue with 96 in it isn't black.
            dark += std::max({qRed(pixel), qGreen(pixel), qBlue(pixel)}) < black;
        }
    std::vector<int> counts(colors.begin(), colors.end());
    // A picture may have fewer than three colours, and the sort must not go beyond the end.
    const auto main = counts.begin() + long(std::min(few, counts.size()));
    std::ranges::partial_sort(counts, main, std::greater());
    // The last two comparisons are strict, so it is false when nothing is painted, and also for an
    // Ink that inkOf left without counts.
    return std::accumulate(counts.begin(), main, 0) >= nearlyAll * all && dark < fewCrumbs * all &&
           ink.crumbs < fewCrumbs * ink.seen;
}

bool hasColors(const QImage& image)
{
    constexpr int opaque = 200;
    constexpr double fewest = 0.03; // soft edges are fewer
    int all = 0, colored = 0;
    for (const QRgb pixel :
         std::span(reinterpret_cast<const QRgb*>(image.constBits()), size_t(image.width()) * size_t(image.height())))
        if (qAlpha(pixel) > opaque) {
            ++all;
            colored += BEAUTIFYDOCUMENT::isColored(pixel);
        }
    return colored > fewest * all;
}

// Light and dark shades of one aren't: they have about the same hue, and greys none.
bool isInSeveralColors(const QImage& image)
{
    constexpr int opaque = 200;
    constexpr double apart = 80; // on average, from the middle; the coloured edges of letters are less
    const std::span pixels(reinterpret_cast<const QRgb*>(image.constBits()),
                           size_t(image.width()) * size_t(image.height()));
    // Adding the same to all channels changes nothing here, and every grey is at (0, 0).
    const auto hueOf = [](QRgb pixel) { return QPointF(qRed(pixel) - qGreen(pixel), qGreen(pixel) - qBlue(pixel)); };
    QPointF sum;
    int all = 0;
    for (const QRgb pixel : pixels)
        if (qAlpha(pixel) > opaque) {
            sum += hueOf(pixel);
            ++all;
        }
    // Needs a second pass, as the middle is known only after the first. With no opaque pixel
    // nothing is divided, and 0 > 0 is false.
    double distance = 0;
    for (const QRgb pixel : pixels)
        if (qAlpha(pixel) > opaque)
            distance += (hueOf(pixel) - sum / all).manhattanLength();
    return distance > apart * all;
}

bool hasSeveralHues(const QImage& image)
{
    constexpr int opaque = 200, strong = 100, apart = 60; // of 255, degrees
    constexpr int step = 20;                              // degrees
    constexpr double some = 0.01;                         // of what is painted
    std::array<int, 360 / step> counts{};
    int all = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (const QRgb pixel = image.pixel(x, y); qAlpha(pixel) > opaque) {
                ++all;
                // Greys have no hue, which Qt gives as -1; the limit on chroma keeps them from
                // becoming an index.
                if (BEAUTIFYDOCUMENT::chromaOf(pixel) >= strong)
                    ++counts[size_t(QColor(pixel).hue() / step)];
            }
    // Compares steps that are three or more apart either way round the circle: the first one with
    // 3 to 15, as 16 and 17 are close to it again. Since whole steps are compared, hues of 19 and
    // 60 degrees pass and 0 and 59 don't. Both need more than 1 % of what is painted.
    for (int one = 0; one < int(counts.size()); ++one)
        for (int other = one + apart / step;
             other <= int(counts.size()) + one - apart / step && other < int(counts.size()); ++other)
            if (std::min(counts[size_t(one)], counts[size_t(other)]) > some * all)
                return true;
    return false;
}

} // namespace theme_color
