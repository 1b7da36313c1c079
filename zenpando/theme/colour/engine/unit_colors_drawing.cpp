// Pictures keep their colours, which were made for another ground.
#include "zenpando/theme/colour/engine/unit_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/dark_drawings.h"
#include "zenpando/theme/colour/engine/faded_pictures.h"
#include "zenpando/theme/colour/engine/light_logos.h"
#include "zenpando/theme/colour/engine/melted_drawings.h"
#include "zenpando/theme/colour/engine/painted_shapes.h"
#include "zenpando/theme/colour/engine/picture_papers.h"
#include "zenpando/theme/colour/engine/reversed_logos.h"
#include "zenpando/theme/colour/engine/seen_parts.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/fillpainter.h"
#include "host/drawing/recolor.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <span>

using drawing::Color;
using drawing::Fill;

namespace theme_color
{

namespace
{

QImage paintAlone(const Shape& shape)
{
    constexpr int longestSide = 480;
    return paintShapes({&shape.drawing()}, shape.frame(), longestSide)
        .convertToFormat(QImage::Format_ARGB32); // else soft white edges read as dark grey
}

// What is painted on a see-through ground, in pixels.
struct Ink {
    int all = 0;
    int open = 0; // clear pixels
    int seen = 0;
    int lost = 0;   // nearly as dark or light as the ground
    int dim = 0;    // stand out on a dark ground, but far less than on the former one
    int dull = 0;   // the same, though shapes can be seen; fine letters are hard to read
    int edges = 0;  // of the lost ones, beside something bright, which ends there as clearly without them
    int lines = 0;  // of the lost ones, with clear pixels on both sides
    int alone = 0;  // of the lost ones, in parts that have next to nothing else: letters beside a seal
    int crumbs = 0; // pale pixels beside clear ones, which a white ground hid
    int bright = 0; // the others that stand out clearly
};

constexpr double leastOpen = 0.1;
constexpr int clear = 20;

// What a form cuts off a photo is no clear ground.
bool isSeeThrough(const drawing::Blip& picture, const Color::InterpretingDelegation& theme)
{
    constexpr int side = 160;
    const QImage whole = drawing::recoloredPicture(picture, {side, side}, theme);
    if (!whole.hasAlphaChannel())
        return false;
    const QImage small = whole.scaled(side, side).convertToFormat(QImage::Format_ARGB32);
    const auto* bits = reinterpret_cast<const QRgb*>(small.constBits());
    return std::count_if(bits, bits + side * side, [](QRgb pixel) { return qAlpha(pixel) < clear; }) >=
           leastOpen * side * side;
}

bool isDarkGround(const ColorClusters& ground)
{
    const QRgb mean = meanColor(ground);
    return drawing::contrast(mean, 0xFFFFFFFF) > drawing::contrast(mean, 0xFF000000);
}

enum class Mark : char { Outside, Clear, Crumb, Bright, Lost, Dim, Dull, Other };

std::vector<Mark> marksOf(const QImage& image, const ColorClusters& ground, const ColorClusters& formerGround)
{
    constexpr float hardlySeen = 2, bright = 4, nearlyWhite = 1.35f;
    constexpr int opaque = 60, edge = 3;
    const int width = image.width();
    const bool isDark = isDarkGround(ground);
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    const auto isClear = [&](int x, int y) { return image.valid(x, y) && qAlpha(pixels[y * width + x]) < clear; };
    QHash<QRgb, Mark> known;
    const auto markOf = [&](QRgb color) {
        const auto mark = known.find(color);
        if (mark != known.end())
            return *mark;
        const float contrast = weightedContrast(color, ground);
        const float former =
            formerGround.empty() ? drawing::contrast(color, 0xFFFFFFFF) : weightedContrast(color, formerGround);
        const bool wasSeen = formerGround.empty() || former >= hardlySeen;
        const bool isDuller = isDark && former >= drawing::readableContrast;
        const Mark duller = contrast < drawing::visibleContrast ? Mark::Dim : Mark::Dull;
        return *known.insert(color, contrast < hardlySeen ? (wasSeen ? Mark::Lost : Mark::Other)
                                    : contrast >= bright  ? Mark::Bright
                                    : isDuller            ? duller
                                                          : Mark::Other);
    };
    std::vector<Mark> marks(size_t(width) * size_t(image.height()), Mark::Clear);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < width; ++x) {
            const QRgb color = pixels[y * width + x] | 0xFF000000;
            if (qAlpha(pixels[y * width + x]) < opaque)
                continue;
            const Mark mark = markOf(color);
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
    const auto [least, most] = std::minmax({qRed(pixel), qGreen(pixel), qBlue(pixel)});
    return most - least > strong;
}

// On a light ground a strong colour is seen in spite of its contrast.
int lostAlone(const std::vector<Mark>& marks, const QImage& image, bool isDark)
{
    constexpr double nearlyAll = 0.85;
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    const BEAUTIFYDOCUMENT::PixelAreas parts = BEAUTIFYDOCUMENT::areasOf(image.size(), [&](int one, int other) {
        return (marks[size_t(one)] == Mark::Clear) == (marks[size_t(other)] == Mark::Clear);
    });
    std::vector<int> lost(parts.sizes.size());
    for (size_t i = 0; i < marks.size(); ++i)
        lost[size_t(parts.numbers[i])] += marks[i] == Mark::Lost && (isDark || !isStrong(pixels[i]));
    int alone = 0;
    for (size_t part = 0; part < lost.size(); ++part)
        if (lost[part] > nearlyAll * parts.sizes[part])
            alone += lost[part];
    return alone;
}

// A coat of arms in a rim that the ground swallows is still seen by its field.
bool hasBrightParts(const std::vector<Mark>& marks, const QSize& size)
{
    constexpr double share = 0.25, speck = 0.001; // of a part, of the picture
    const BEAUTIFYDOCUMENT::PixelAreas parts = BEAUTIFYDOCUMENT::areasOf(size, [&](int one, int other) {
        return (marks[size_t(one)] == Mark::Clear) == (marks[size_t(other)] == Mark::Clear);
    });
    std::vector<int> bright(parts.sizes.size()), seen(parts.sizes.size());
    for (size_t i = 0; i < marks.size(); ++i) {
        bright[size_t(parts.numbers[i])] += marks[i] == Mark::Bright;
        seen[size_t(parts.numbers[i])] += marks[i] != Mark::Clear;
    }
    for (size_t part = 0; part < seen.size(); ++part)
        if (seen[part] > speck * double(marks.size()) && bright[part] < share * seen[part])
            return false;
    return true;
}

// Counts only the clear pixels of photos, which have next to none.
Ink inkOf(const QImage& image, const ColorClusters& ground, const ColorClusters& formerGround = {})
{
    constexpr int reach = 5;
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    Ink ink{image.width() * image.height()};
    ink.open = int(std::count_if(pixels, pixels + ink.all, [](QRgb pixel) { return qAlpha(pixel) < clear; }));
    if (ink.open < leastOpen * ink.all)
        return ink;
    const std::vector<Mark> marks = marksOf(image, ground, formerGround);
    ink.seen = int(ink.all - std::ranges::count(marks, Mark::Clear));
    ink.crumbs = int(std::ranges::count(marks, Mark::Crumb));
    ink.lost = int(std::ranges::count(marks, Mark::Lost));
    ink.dim = int(std::ranges::count(marks, Mark::Dim));
    ink.dull = int(std::ranges::count(marks, Mark::Dull));
    ink.bright = int(std::ranges::count(marks, Mark::Bright));
    ink.alone = lostAlone(marks, image, isDarkGround(ground));
    const auto at = [&](int x, int y) {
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
            if (arePaper(around[0], around[1]) || arePaper(around[2], around[3]))
                ++ink.lines;
            else
                ink.edges += std::ranges::count(around, Mark::Bright) > 0;
        }
    return ink;
}

// A drawing in black, or one with black lines and letters between its boxes. The black edge of a figure is neither.
bool sinks(const Ink& ink)
{
    constexpr double fewest = 0.003, fewestInLines = 0.001, leastOpenInDark = 0.3, leastOpenInLines = 0.25; // of all
    constexpr double darkShare = 0.7, lineShare = 0.3, partShare = 0.2; // of the rest
    const bool isDark =
        ink.open >= leastOpenInDark * ink.all && ink.lost >= fewest * ink.all && ink.lost >= darkShare * ink.seen;
    const bool hasLines = ink.open >= leastOpenInLines * ink.all && ink.lines >= fewestInLines * ink.all &&
                          ink.lines >= lineShare * (ink.lost - ink.edges);
    const bool hasLostParts = ink.open >= leastOpenInDark * ink.all && ink.alone >= partShare * ink.seen;
    return isDark || hasLines || hasLostParts;
}

// Where one colour was made see-through, others that are nearly the same remain around all that is drawn.
bool showsCrumbs(const drawing::Blip& picture, const Ink& ink)
{
    constexpr double fewest = 0.05; // of what is seen
    const auto isColorChange = [](const drawing::BlipEffect& effect) {
        return effect.kind == drawing::BlipEffect::Kind::ColorChange;
    };
    return std::ranges::any_of(picture.effects(), isColorChange) && ink.crumbs >= fewest * ink.seen;
}

// What reaches the edge is an ornament.
bool standsFree(const Shape& picture, const QSizeF& page)
{
    return QRectF({}, page).contains(picture.frame());
}

// A large area in a strong colour is seen on any light ground.
bool isColoredArea(const QImage& image, const QRectF& frame, const QSizeF& page)
{
    constexpr double large = 0.05; // of the page
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    const int all = image.width() * image.height();
    const auto colored =
        std::count_if(pixels, pixels + all, [](QRgb pixel) { return qAlpha(pixel) > clear && isStrong(pixel); });
    return double(colored) / all * frame.width() * frame.height() > large * page.width() * page.height();
}

} // namespace

QRectF neededPaper(const Shape& drawing, QRgb ground)
{
    constexpr double gap = 8; // points
    const QImage image = paintAlone(drawing);
    const bool isDark = drawing::contrast(ground, 0xFFFFFFFF) > drawing::contrast(ground, 0xFF000000);
    if (!isDark || !sinks(inkOf(image, {ColorCluster::of(ground)})))
        return {};
    QRect painted;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (qAlpha(image.pixel(x, y)) > 0)
                painted |= QRect(x, y, 1, 1);
    const QRectF frame = drawing.frame();
    const QTransform toPage = QTransform::fromTranslate(frame.left(), frame.top())
                                  .scale(frame.width() / image.width(), frame.height() / image.height());
    return toPage.mapRect(QRectF(painted)).adjusted(-gap, -gap, gap, gap) & QRectF({}, drawing.page().size());
}

// Letters have edges in other colours. Where much of the page is painted, white would glare.
static bool isInOneInk(const Ink& ink, double shareOfPage)
{
    constexpr double large = 0.05;
    constexpr double allInk = 0.97, mostInk = 0.85;
    const int sunk = ink.lost + (shareOfPage * ink.seen / ink.all < large ? ink.dim : 0);
    return sunk >= allInk * ink.seen || (sunk >= mostInk * ink.seen && ink.bright + ink.crumbs == 0);
}

static bool isHardToRead(const Ink& ink)
{
    constexpr double nearlyAll = 0.85;
    return ink.lost + ink.dim + ink.dull >= nearlyAll * ink.seen;
}

// Dots at the edge of a disc are lost beside it.
ColorClusters mainGround(const ColorClusters& ground)
{
    const int all = std::accumulate(ground.begin(), ground.end(), 0,
                                    [](int sum, const ColorCluster& one) { return sum + one.count; });
    const auto largest = std::ranges::max_element(ground, {}, &ColorCluster::count);
    return largest != ground.end() && 2 * largest->count > all ? ColorClusters{*largest} : ground;
}

static bool isDarkAllOver(const ColorClusters& ground)
{
    constexpr int few = 20; // one pixel of so many
    int all = 0, light = 0;
    for (const ColorCluster& one : ground) {
        all += one.count;
        light += isDarkGround({one}) ? 0 : one.count;
    }
    return few * light <= all;
}

// A white edge could hardly be seen there.
static bool wasOnWhite(const ColorClusters& ground)
{
    constexpr double nearlyWhite = 1.35;
    return ground.empty() || drawing::contrast(meanColor(ground), 0xFFFFFFFF) < nearlyWhite;
}

// White through and through, such as what is left of an object whose program is gone: on white nobody saw it.
static bool isBlank(const QImage& image)
{
    constexpr int white = 250;
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    return std::all_of(pixels, pixels + image.width() * image.height(),
                       [](QRgb pixel) { return qAlpha(pixel) < clear || qGray(pixel) >= white; });
}

static bool isRule(const Shape& picture)
{
    constexpr double thickest = 4, slimmest = 30; // points, times as long
    const auto [thin, length] = std::minmax({picture.frame().width(), picture.frame().height()});
    return thin <= thickest && length >= slimmest * thin;
}

// A line between paragraphs: its white would be a bar.
static bool isGreyRule(const Shape& picture, const QImage& image)
{
    constexpr int mostColor = 25; // between the channels
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    return isRule(picture) && std::all_of(pixels, pixels + image.width() * image.height(), [](QRgb pixel) {
               const auto [least, most] = std::minmax({qRed(pixel), qGreen(pixel), qBlue(pixel)});
               return most - least <= mostColor;
           });
}

// As logos are, wherever they stand. Black lines belong to drawings, and a white rim needs its white ground.
static bool isInFewColors(const QImage& image, const Ink& ink)
{
    constexpr size_t few = 3;
    constexpr double nearlyAll = 0.85, fewCrumbs = 0.02; // soft edges have other colours
    constexpr int step = 32, black = 40;
    QHash<QRgb, int> colors;
    int all = 0, dark = 0;
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    for (const QRgb pixel : std::span(pixels, size_t(image.width()) * size_t(image.height())))
        if (qAlpha(pixel) > clear) {
            ++colors[qRgb(qRed(pixel) / step, qGreen(pixel) / step, qBlue(pixel) / step)];
            ++all;
            dark += std::max({qRed(pixel), qGreen(pixel), qBlue(pixel)}) < black;
        }
    std::vector<int> counts(colors.begin(), colors.end());
    const auto main = counts.begin() + long(std::min(few, counts.size()));
    std::ranges::partial_sort(counts, main, std::greater());
    return std::accumulate(counts.begin(), main, 0) >= nearlyAll * all && dark < fewCrumbs * all &&
           ink.crumbs < fewCrumbs * ink.seen;
}

// A silhouette would run them into one.
static bool hasColors(const QImage& image)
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

void keepDrawingVisible(ChangeThemeColorContext& context, Shape& shape, const ColorClusters& formerGround)
{
    constexpr double lettersOfFormula = 0.2, partShare = 0.2, nearlyWhite = 1.3, unseen = 1.15, palePage = 1.8;
    static const drawing::BlipEffect white{drawing::BlipEffect::Kind::Luminance, 1, 0};
    static const drawing::BlipEffect black{drawing::BlipEffect::Kind::Luminance, -1, 0};
    static const drawing::BlipEffect unseenStill{drawing::BlipEffect::Kind::Alpha, 0};
    drawing::AbstractShape& drawn = shape.drawing();
    const bool isFormula = drawn.isEquation();
    const bool hadPaper = hasPaper(shape);
    const bool wasTurned = drawn.isPicture() && takeFormerDrawingBack(shape);
    Fill picture = drawn.picture();
    if (!picture.hasBlip() || (!isFormula && shape.fill() && !hadPaper) || drawn.mediaType() >= 0 ||
        shape.frame().isEmpty())
        return;
    const auto setEffects = [&](const QVector<drawing::BlipEffect>& effects) {
        picture.mutableBlip().setEffects(effects);
        drawn.setPicture(picture);
    };
    QVector<drawing::BlipEffect> effects = picture.blip().effects();
    const bool wasRecolored =
        effects.removeAll(white) + effects.removeAll(black) + effects.removeAll(unseenStill) +
            (isSmallAtEdge(shape) || isRule(shape) ? effects.removeAll(reversedInk()) : 0) > // paper keeps its colours
        0;
    if (wasRecolored)
        setEffects(effects);
    const bool wasMended = wasRecolored || wasTurned;
    if (hadPaper) {
        takePaperAway(shape);
        picture = drawn.picture();
    }

    const ColorClusters allBehind = context.groundBehind(shape)();
    const ColorClusters ground = mainGround(allBehind);
    if (ground.empty())
        return;
    const bool isDark = isDarkGround(ground);
    if (!isFormula && !formerGround.empty() && isDark != isDarkGround(formerGround)) {
        turnFadedPicture(shape, isDark);
        picture = drawn.picture();
    }
    const QImage alone = paintAlone(shape);
    const Ink ink = inkOf(alone, ground, wasMended || hadPaper ? ColorClusters() : formerGround);
    const bool isClear = isFormula || isSeeThrough(picture.blip(), context.schemeColors);
    const QRgb formerColor = wasMended || hadPaper || formerGround.empty() ? 0xFFFFFFFF : meanColor(formerGround);
    if (!isClear && !wasOnWhite({ColorCluster::of(alone.pixel(0, 0))}) &&
        (isLogoOfDeck(shape)
             ? (wasTurned || meltsInto(shape, formerColor)) && clearGroundOfLogo(shape, meanColor(ground))
             : clearMeltedGround(shape, wasTurned ? nullptr : &formerColor, meanColor(ground))))
        return;
    const auto turnDark = [&] {
        return isDarkAllOver(allBehind) && (turnDrawingDark(shape, meanColor(ground)) ||
                                            (!isLogoOfDeck(shape) && clearPalePaper(shape, meanColor(ground))));
    };
    const bool wasOnWhitePage = wasOnWhite(wasMended || hadPaper ? ColorClusters() : formerGround);
    if (!isClear && isDark && wasOnWhitePage) {
        if (isBlank(alone))
            setEffects(effects << unseenStill);
        else if (drawing::contrast(Color(Color::Background1).toRgb(context.schemeColors), meanColor(ground)) < unseen &&
                 (isGreyRule(shape, alone) || (isLogoInBlackInk(shape, alone) && turnsLight(alone))))
            setEffects(effects << reversedInk());
        else if (turnDark())
            return;
        else if (const QImage logo = logoWithoutWhite(shape, alone);
                 !logo.isNull() && !(isDarkAllOver(allBehind) && turnLogoLight(shape, formerColor, meanColor(ground))))
            layPaper(shape, whitePaper(), logo);
        else if (logo.isNull() && isDarkAllOver(allBehind) && !isLogoOfDeck(shape))
            clearWhiteAround(shape, meanColor(ground));
        return;
    }
    if (!isClear && !isDark && wasOnWhitePage) {
        const QRgb color = meanColor(ground);
        const bool isCleared =
            drawing::contrast(color, 0xFFFFFFFF) < palePage && clearMeltedGround(shape, &formerColor, color);
        if (const QImage logo = isCleared || wasOnWhite(ground) ? QImage() : logoWithoutWhite(shape, alone);
            !logo.isNull())
            layPaper(shape, whitePaper(), logo);
        return;
    }
    const bool wasCardOnLight = !isClear && isDark && !isDarkGround(formerGround) && !isBlank(alone);
    if (wasCardOnLight && turnDark())
        return;
    const double shareOfPage =
        shape.frame().width() * shape.frame().height() / (context.slideSize.width() * context.slideSize.height());
    const PictureOnGround former{alone, formerColor};
    const auto losesPartsIn = [&](const QVector<drawing::BlipEffect>& colors) {
        drawing::Blip turned;
        turned.setEffects(colors);
        PictureOnGround now{alone, meanColor(ground)};
        drawing::recolor(now.picture, turned, context.schemeColors);
        return losesParts(former, now);
    };
    const bool isOnDark = isDark && isDarkAllOver(allBehind);
    const bool keepsHue = isOnDark && (isLogoOfDeck(shape) || (isInOneInk(ink, shareOfPage) && !isInBlackInk(alone)));
    const auto laySheet = [&] {
        const auto lostWordsOn = [&](const Fill& sheet) {
            return inkOf(alone, {ColorCluster::of(sheet.color().toRgb(context.schemeColors))}).alone;
        };
        layPaper(shape, lostWordsOn(paper()) > lostWordsOn(darkPaper()) ? darkPaper() : paper(), alone);
    };
    // A sign in a square, or letters on one, would be swallowed.
    const auto showLogo = [&] {
        constexpr double softEdges = 0.05;
        if (isLogoInBlackInk(shape, alone))
            for (const drawing::BlipEffect& turned : {white, reversedInk()})
                if (!losesPartsIn({turned}) && (turned == white || turnsLight(alone)))
                    return setEffects(effects << turned);
        const bool turnsWhite = !isDark && drawing::contrast(meanColor(ground), 0xFFFFFFFF) >= drawing::visibleContrast;
        if (!(keepsHue || turnsWhite || (isOnDark && isInFewColors(alone, ink))) ||
            !(turnLogoLight(shape, formerColor, meanColor(ground)) ||
              (ink.lost <= softEdges * ink.seen && hasBrightParts(marksOf(alone, ground, {}), alone.size()))))
            laySheet();
    };
    if (isDark && isClear && !isFormula && isHardToRead(ink) && isLogoInBlackInk(shape, alone))
        return showLogo();
    if (keepsHue && isClear && !isFormula && turnLogoLight(shape, formerColor, meanColor(ground)))
        return;
    const bool hasLostParts = ink.alone >= partShare * ink.seen;
    if (ink.lost + ink.dim + ink.crumbs == 0 || !isClear ||
        (!isDark && !hasLostParts && isColoredArea(alone, shape.frame(), context.slideSize)))
        return;
    const bool isWhiteLost = !isDark && drawing::contrast(meanColor(ground), 0xFFFFFFFF) < drawing::visibleContrast;
    if (isWhiteLost && !isFormula && ((hasLostParts && isLogoOfDeck(shape)) || isInOneInk(ink, shareOfPage)) &&
        standsFree(shape, context.slideSize) && hasColors(alone) && turnLogoDark(shape, formerColor, meanColor(ground)))
        return;
    if (isFormula ? ink.lost > 0 && ink.lost >= lettersOfFormula * ink.seen
                  : isInOneInk(ink, shareOfPage) && !losesPartsIn({isDark ? white : black}))
        setEffects(effects << (isDark ? white : black));
    else if (isDark && !isFormula && standsFree(shape, context.slideSize) &&
             (sinks(ink) || showsCrumbs(picture.blip(), ink) || (losesPartsIn({}) && isLogoOfDeck(shape))))
        showLogo();
    else if (drawing::contrast(meanColor(ground), 0xFFFFFFFF) < nearlyWhite && !isFormula && hasLostParts &&
             standsFree(shape, context.slideSize))
        layPaper(shape, darkPaper(), alone); // white letters beside a coloured sign
    else if (!isDark && !isFormula && standsFree(shape, context.slideSize) && isLogoOfDeck(shape) &&
             losesParts(former, {alone, meanColor(ground)}, PartsOf::Drawing))
        showLogo(); // on red or orange, where neither its black nor its white may stand out
}

} // namespace theme_color
