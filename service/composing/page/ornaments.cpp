#include "service/composing/page/ornaments.h"

#include "service/composing/page/inks.h"
#include "service/composing/page/shown_colours.h"

#include <QCache>

#include <array>

namespace
{

// Edges of lines melt into the ground, so that none of their colours counts by itself: of all, one hue is the deck's.
QColor hueOfOrnaments(const QHash<QRgb, int>& counts, const QColor& ground, double least, double mostlyOne = 0.75)
{
    constexpr int hues = 24;
    constexpr double clear = 1.6; // contrast; grounds have shades, too
    std::array<double, hues> shares{}, clearest{};
    std::array<QColor, hues> found;
    double all = 0;
    for (auto count = counts.begin(); count != counts.end(); ++count) {
        const QColor colour(count.key());
        if (!isStrong(colour) || contrast(colour, ground) < clear)
            continue;
        const int hue = colour.hsvHue() * hues / 360;
        const double weight = *count * colour.hsvSaturationF() * colour.valueF();
        all += *count;
        shares[hue] += *count;
        if (std::pair(weight, colour.rgb()) > std::pair(clearest[hue], found[hue].rgb())) {
            clearest[hue] = weight;
            found[hue] = colour;
        }
    }
    const int most = int(std::max_element(shares.begin(), shares.end()) - shares.begin());
    const double withNext = shares[most] + std::max(shares[(most + 1) % hues], shares[(most + hues - 1) % hues]);
    return shares[most] > least && withNext > mostlyOne * all ? found[most] : QColor();
}

const QColor greyForBlack("#606060"); // whose tints are light enough behind words

bool isNearlyBlack(const QColor& colour)
{
    constexpr double dark = 5;          // contrast to white
    constexpr double mostChroma = 0.05; // dark blue is a colour
    return contrast(colour, Qt::white) > dark && chroma(colour) < mostChroma;
}

// A line in a clear hue that is as thin as a pixel.
bool isHalfMelted(const QColor& colour, const QColor& ground)
{
    constexpr double leastTint = 0.25, clear = 1.5, whole = 5; // saturation, contrast
    const double seen = contrast(colour, ground);
    return !isColoured(ground) && !turnsBrown(colour) && colour.hsvSaturationF() > leastTint && seen > clear &&
           seen < whole;
}

// Of a thin line, if the page has one. No letters are a quarter of the page wide, and panels and photos are higher.
QColor colourOfRule(const QImage& bare, const QColor& ground)
{
    constexpr double clear = 1.5, shortest = 0.25, thickest = 0.008; // contrast; of the slide's width and height
    const int most = std::max(2, int(thickest * bare.height()));
    int thick = 0;
    QColor rule;
    for (int y = 0; y < bare.height(); ++y) {
        int length = 0;
        QColor colour;
        for (int x = 0; x < bare.width() && length < shortest * bare.width(); ++x) {
            colour = bare.pixelColor(x, y);
            length = isPlain(colour) && contrast(colour, ground) > clear ? length + 1 : 0;
        }
        const bool isLine = length >= shortest * bare.width();
        if (!isLine && thick > 0 && thick <= most)
            return rule;
        rule = isLine ? colour : rule;
        thick = isLine ? thick + 1 : 0;
    }
    return {};
}

// It takes all colours alike from the ground into which it melts.
bool isGreyOn(const QColor& ground, const QColor& line)
{
    constexpr int most = 3; // of ten parts
    const auto [least, greatest] =
        std::minmax({ground.red() - line.red(), ground.green() - line.green(), ground.blue() - line.blue()});
    return 10 * (greatest - least) <= most * std::max(std::abs(greatest), std::abs(least));
}

QHash<QRgb, int> countsOf(const QImage& picture)
{
    QHash<QRgb, int> counts;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            ++counts[picture.pixel(x, y)];
    return counts;
}

// Of equals always the same: a hash has no order.
QHash<QRgb, int>::const_iterator mostOf(const QHash<QRgb, int>& colours)
{
    auto most = colours.begin();
    for (auto colour = colours.begin(); colour != colours.end(); ++colour)
        if (std::pair(*colour, colour.key()) > std::pair(*most, most.key()))
            most = colour;
    return most;
}

// What ornaments show as a plain colour beside the ground's; invalid for photos and slides without any.
QColor colourOfOrnaments(const QImage& bare)
{
    constexpr double least = 0.0008; // of the slide
    constexpr double leastOfAll = 0.25;
    constexpr double leastOfBars = 0.04; // of the slide
    constexpr double asOfLine = 4;       // contrast, where it isn't thinner than a pixel
    QHash<QRgb, int> counts = countsOf(bare);
    if (counts.isEmpty())
        return {};
    const QColor ground = mostOf(counts).key();
    counts.remove(ground.rgb());
    QHash<QRgb, int> strong;
    int all = 0;
    for (auto count = counts.begin(); count != counts.end(); ++count)
        if (isStrong(count.key())) {
            strong.insert(count.key(), *count);
            all += *count;
        }
    if (counts.isEmpty())
        return {};
    const int pixels = bare.width() * bare.height();
    const auto bars = mostOf(counts); // black ones are a deck's look, too; words cover less
    const bool hasBars = *bars > leastOfBars * pixels && isNearlyBlack(bars.key());
    if (!strong.isEmpty()) {
        if (const auto most = mostOf(strong); *most >= std::max(least * pixels, leastOfAll * all))
            return most.key();
        const double enough = hasBars ? least / 4 : 4 * least; // a golden line goes with them
        if (const QColor hue = hueOfOrnaments(strong, ground, enough * pixels); hue.isValid())
            return hue;
    }
    const QColor rule = hasBars || !strong.isEmpty() ? QColor() : colourOfRule(bare, ground);
    if (rule.isValid() && !isGreyOn(ground, rule))
        return shadeFor(rule, ground, asOfLine);
    // Grey rules and nothing else tell of somebody who wants no colours.
    if (hasBars || rule.isValid())
        return greyForBlack;
    const bool isThinLine = *bars > 4 * least * pixels && isHalfMelted(bars.key(), ground);
    return isThinLine ? shadeFor(bars.key(), ground, asOfLine) : QColor();
}

// Of small ones, too, such as a logo; invalid where these are of several hues. Edges of dark letters are dull.
QColor colourOfMarks(const QImage& bare)
{
    constexpr int fewest = 12, plain = 4; // pixels; photos have hardly two alike
    constexpr double half = 0.5;
    QHash<QRgb, int> counts = countsOf(bare);
    if (counts.isEmpty())
        return {};
    const QColor ground = mostOf(counts).key();
    for (auto count = counts.begin(); count != counts.end();)
        count = isDull(count.key()) ? counts.erase(count) : std::next(count);
    const QColor colour = hueOfOrnaments(counts, ground, fewest, half);
    return colour.isValid() && counts.value(colour.rgb()) >= plain ? colour : QColor();
}

} // namespace

// All offers for a slide ask for them several times, on the same picture.
OrnamentColours ornamentsOf(const QImage& bare)
{
    constexpr int pages = 64;
    thread_local QCache<qint64, OrnamentColours> known(pages);
    if (const OrnamentColours* ornaments = known[bare.cacheKey()])
        return *ornaments;
    const OrnamentColours ornaments{colourOfOrnaments(bare), colourOfMarks(bare)};
    known.insert(bare.cacheKey(), new OrnamentColours(ornaments));
    return ornaments;
}
