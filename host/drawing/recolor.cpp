/*
 * Recolours a picture in memory as the effects of its blip ask. recolor brings the image to plain
 * 32-bit ARGB, hands one effect after another to apply and ends with the premultiplied form. apply
 * chooses a function from pixel to pixel by the effect's kind, and eachPixel runs it in place, so
 * an effect sees what the earlier ones left. Theme colours are resolved once per effect, before
 * its loop.
 */
#include "host/drawing/recolor.h"

#include <cmath>

namespace drawing
{

namespace
{

// Clamps before the cast, so the result is a valid channel value whatever the effect's numbers
// are. Halves go up: 127.5 becomes 128.
int limited(double value)
{
    return static_cast<int>(std::floor(std::clamp(value, 0.0, 255.0) + 0.5));
}

// As the eye sees it, 0 to 1.
double brightnessOf(QRgb pixel)
{
    return (0.299 * qRed(pixel) + 0.587 * qGreen(pixel) + 0.114 * qBlue(pixel)) / 255;
}

// One table for all channels.
std::array<int, 256> luminanceTable(double brightness, double contrast)
{
    constexpr double steepest = 127;
    // Contrast −0.5 gives slope 0.5 and 0.5 gives 2. At 1 the divisor would be zero, so it stops
    // at 1e-6 and the slope at 127.
    const double slope = contrast < 0 ? 1 + contrast : std::min(1 / std::max(1 - contrast, 1e-6), steepest);
    // Washed-out pictures stay visible: their darkest tone never becomes white.
    constexpr double lightestDark = 0.85;
    // The output for input 0, chosen so that middle grey stays where it is: with slope 0.5 the
    // line runs from 0.25 to 0.75.
    const double dark = 0.5 - slope / 2;
    // With contrast −0.5 and brightness 0.7 the shift is cut to 0.6, and black becomes 217 instead
    // of near white.
    const double shift = contrast < 0 ? std::min(brightness, lightestDark - dark) : brightness;
    std::array<int, 256> table{};
    for (int i = 0; i < 256; ++i)
        table[i] = limited((dark + i / 255.0 * slope + shift) * 255);
    return table;
}

QRgb between(QRgb from, QRgb to, double share)
{
    const auto mix = [&](int a, int b) { return limited(a + (b - a) * share); };
    return qRgba(mix(qRed(from), qRed(to)), mix(qGreen(from), qGreen(to)), mix(qBlue(from), qBlue(to)),
                 mix(qAlpha(from), qAlpha(to)));
}

template<class Change>
void eachPixel(QImage& image, Change change)
{
    for (int y = 0; y < image.height(); ++y) {
        // The cast needs four bytes per pixel in QRgb order, which the conversion in recolor
        // provides.
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x)
            row[x] = change(row[x]);
    }
}

QRgb withAlpha(QRgb color, int alpha)
{
    // Replaces the old alpha. The value must lie within 0 to 255, as higher bits are lost in the
    // shift.
    return (color & 0xFFFFFF) | (static_cast<QRgb>(alpha) << 24);
}

bool isNear(QRgb a, QRgb b, int tolerance)
{
    return std::abs(qRed(a) - qRed(b)) <= tolerance && std::abs(qGreen(a) - qGreen(b)) <= tolerance &&
           std::abs(qBlue(a) - qBlue(b)) <= tolerance;
}

void apply(QImage& image, const BlipEffect& effect, int tolerance, const Color::InterpretingDelegation& theme)
{
    switch (effect.kind) {
    case BlipEffect::Kind::Grayscale:
        return eachPixel(image, [](QRgb pixel) {
            const int gray = limited(brightnessOf(pixel) * 255);
            return qRgba(gray, gray, gray, qAlpha(pixel));
        });
    case BlipEffect::Kind::BlackWhite:
        return eachPixel(image, [&](QRgb pixel) {
            return withAlpha(brightnessOf(pixel) < effect.first ? 0x000000 : 0xFFFFFF, qAlpha(pixel));
        });
    case BlipEffect::Kind::Luminance: {
        const std::array<int, 256> table = luminanceTable(effect.first, effect.second);
        return eachPixel(image, [&](QRgb pixel) {
            return qRgba(table[qRed(pixel)], table[qGreen(pixel)], table[qBlue(pixel)], qAlpha(pixel));
        });
    }
    case BlipEffect::Kind::Duotone: {
        const QRgb dark = effect.from.toRgb(theme);
        const QRgb light = effect.to.toRgb(theme);
        return eachPixel(image, [&](QRgb pixel) {
            const QRgb mixed = between(dark, light, brightnessOf(pixel));
            // Both alphas count: 128 in the mixed colour and 128 in the pixel give 64.
            return withAlpha(mixed, qAlpha(mixed) * qAlpha(pixel) / 255);
        });
    }
    case BlipEffect::Kind::ColorChange: {
        const QRgb from = effect.from.toRgb(theme);
        const QRgb to = effect.to.toRgb(theme);
        return eachPixel(image, [&](QRgb pixel) {
            if (!isNear(pixel, from, tolerance))
                return pixel;
            return effect.usesAlpha ? withAlpha(to, qAlpha(to) * qAlpha(pixel) / 255) : withAlpha(to, qAlpha(pixel));
        });
    }
    case BlipEffect::Kind::Alpha:
        return eachPixel(image, [&](QRgb pixel) { return withAlpha(pixel, limited(qAlpha(pixel) * effect.first)); });
    case BlipEffect::Kind::Tint: {
        // The hue takes the pixel's own alpha below, so the mixing leaves transparency as it was.
        const QRgb hue = Color::fromHsl(effect.first, 1, 0.5).toRgb();
        const double amount = std::clamp(std::abs(effect.second), 0.0, 1.0);
        return eachPixel(image, [&](QRgb pixel) { return between(pixel, withAlpha(hue, qAlpha(pixel)), amount); });
    }
    }
}

} // namespace

void recolor(QImage& image, const Blip& blip, const Color::InterpretingDelegation& theme)
{
    if (image.isNull() || blip.effects().isEmpty())
        return;
    // Photos have no two equal pixels where one colour was meant.
    const int tolerance = blip.blipAtom() && blip.blipAtom()->type() == PictureAtom::Jpeg ? 9 : 0;
    // The effects work on straight channel values; in premultiplied pixels, colour would already
    // depend on alpha.
    image = image.convertToFormat(QImage::Format_ARGB32);
    for (const BlipEffect& effect : blip.effects())
        apply(image, effect, tolerance, theme);
    image = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

} // namespace drawing
