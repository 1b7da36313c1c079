#include "zenpando/theme/colour/engine/pictures/melted_drawings.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/colour/engine/pictures/cutouts.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/melted_surroundings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"
#include "zenpando/theme/colour/engine/pictures/sunk_parts.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <QHash>

#include <algorithm>
#include <span>

using BEAUTIFYDOCUMENT::differenceBetween;

namespace theme_color
{

namespace
{

constexpr QRgb white = 0xFFFFFFFF, black = 0xFF000000;

bool isDark(QRgb ground)
{
    return drawing::contrast(ground, white) > drawing::contrast(ground, black);
}

QRgb mixed(QRgb one, QRgb other, double share)
{
    const auto mix = [share](int from, int to) { return from + qRound((to - from) * share); };
    return qRgb(mix(qRed(one), qRed(other)), mix(qGreen(one), qGreen(other)), mix(qBlue(one), qBlue(other)));
}

// As thin lines and letters are seen, which cover no pixel as a whole.
float contrastOfLine(QRgb ink, QRgb ground)
{
    return drawing::contrast(mixed(ground, ink, 0.5), ground);
}

// The ink in its own hue, from the ground on to the full colour and further, until it stands out as it did.
QRgb inkOn(QRgb ground, QRgb ink, float wanted)
{
    constexpr int steps = 24;
    const auto [least, most] = std::minmax({qRed(ink), qGreen(ink), qBlue(ink)});
    const int shift = isDark(ground) ? 255 - most : -least;
    const QRgb full = qRgb(qRed(ink) + shift, qGreen(ink) + shift, qBlue(ink) + shift);
    const QRgb end = isDark(ground) ? white : black;
    for (int step = 1; step < 2 * steps; ++step) {
        const double way = double(step) / steps;
        const QRgb turned = way <= 1 ? mixed(ground, full, way) : mixed(full, end, way - 1);
        if (contrastOfLine(turned, ground) >= wanted)
            return turned;
    }
    return end;
}

QImage turned(QImage inks, QRgb formerGround, QRgb ground)
{
    QHash<QRgb, QRgb> known;
    for (int y = 0; y < inks.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(inks.scanLine(y));
        std::transform(line, line + inks.width(), line, [&](QRgb pixel) -> QRgb {
            if (qAlpha(pixel) == 0)
                return 0;
            const QRgb ink = pixel | black;
            auto found = known.find(ink);
            if (found == known.end())
                found = known.insert(ink, inkOn(ground, ink, contrastOfLine(ink, formerGround)));
            return (*found & 0xFFFFFF) | (pixel & black);
        });
    }
    return inks;
}

struct Outline { // in pixels
    int edge = 0, lost = 0;
};

// In parts. Dark outlines may sink into the ground where they enclose something that doesn't. Letters and lines by
// themselves have nothing else.
std::vector<Outline> outlineOn(const QImage& figure, QRgb ground)
{
    constexpr int longest = 480, part = 24; // pixels
    const QImage small = std::max(figure.width(), figure.height()) <= longest
                             ? figure
                             : figure.scaled(longest, longest, Qt::KeepAspectRatio, Qt::SmoothTransformation)
                                   .convertToFormat(figure.format());
    const auto isClear = [&](int x, int y) { return small.valid(x, y) && qAlpha(small.pixel(x, y)) < 128; };
    const auto isSeenFrom = [&](int x, int y) {
        constexpr int reach = 10, least = 60; // pixels; the white within a letter has fewer
        int seen = 0;
        for (int down = std::max(0, y - reach); down <= std::min(y + reach, small.height() - 1); ++down)
            for (int across = std::max(0, x - reach); across <= std::min(x + reach, small.width() - 1); ++across)
                if (!isClear(across, down) &&
                    drawing::contrast(small.pixel(across, down) | black, ground) >= drawing::visibleContrast &&
                    ++seen >= least)
                    return true;
        return false;
    };
    std::vector<Outline> parts;
    for (int top = 0; top < small.height(); top += part)
        for (int left = 0; left < small.width(); left += part) {
            Outline& outline = parts.emplace_back();
            for (int y = top; y < std::min(top + part, small.height()); ++y)
                for (int x = left; x < std::min(left + part, small.width()); ++x)
                    if (!isClear(x, y) &&
                        (isClear(x - 1, y) || isClear(x + 1, y) || isClear(x, y - 1) || isClear(x, y + 1))) {
                        ++outline.edge;
                        outline.lost += !isSeenFrom(x, y);
                    }
        }
    return parts;
}

bool isSeenAllAround(const QImage& figure, QRgb ground)
{
    constexpr int fewest = 20;   // pixels; fewer at an edge are specks
    constexpr double most = 0.6; // of an edge
    return std::ranges::none_of(outlineOn(figure, ground), [](const Outline& part) {
        return part.edge >= fewest && part.lost > most * part.edge;
    });
}

// A dark sleeve may sink.
bool isSeenOnTheWhole(const QImage& figure, QRgb ground)
{
    constexpr double most = 0.3;
    Outline whole;
    for (const Outline& part : outlineOn(figure, ground)) {
        whole.edge += part.edge;
        whole.lost += part.lost;
    }
    return whole.lost <= most * whole.edge;
}

constexpr double nearlyAll = 0.9; // of a rim; lines may run out of it

bool turnInks(Shape& drawing, const PictureOnGround& former, const QImage& inks, QRgb ground)
{
    const QRgb own = former.ground;
    const QImage others = turned(inks, own, ground);
    return isDrawnOnWhite(drawing, onWhite(turned(inks, own, white))) &&
           !losesParts(former, {others, ground}, PartsOf::Drawing) && showPixels(drawing, others);
}

// In black or dark grey but for a few marks. Colours would be dull in the dark, and white cards on a grey page lost.
bool isInBlackLines(const QImage& inks, QRgb paper)
{
    constexpr double mostOfAll = 0.15, mostOthers = 0.15;
    const std::span pixels(reinterpret_cast<const QRgb*>(inks.constBits()),
                           size_t(inks.width()) * size_t(inks.height()));
    int all = 0, others = 0;
    for (const QRgb pixel : pixels)
        if (qAlpha(pixel) >= 128) {
            ++all;
            others += BEAUTIFYDOCUMENT::isColored(pixel | black) || qGray(pixel) > qGray(paper) / 2;
        }
    return all <= mostOfAll * double(pixels.size()) && others <= mostOthers * all;
}

} // namespace

bool clearMeltedGround(Shape& drawing, const QRgb* formerGround, QRgb ground)
{
    const QImage former = pixelsOf(drawing);
    const std::optional<QRgb> own = colorOfRim(former, nearlyAll);
    if (!own || differenceBetween(*own, ground) <= noise ||
        (formerGround && differenceBetween(*own, *formerGround) > noise) || hidesSomething(drawing))
        return false;
    if (isPhoto(former)) {
        const QImage whole = withoutSurroundings(former, *own);
        return !whole.isNull() && !losesParts({former, *own}, {whole, ground}, PartsOf::Drawing) &&
               showPixels(drawing, whole);
    }
    const QImage inks = withoutColor(former, *own);
    if (isDark(*own) == isDark(ground) && !losesParts({former, *own}, {inks, ground}, PartsOf::Drawing))
        return showPixels(drawing, inks);
    return turnInks(drawing, {former, *own}, inks, ground);
}

bool clearPalePaper(Shape& drawing, QRgb ground)
{
    constexpr int pale = 32; // of 255, from white
    const QImage former = pixelsOf(drawing);
    const std::optional<QRgb> paper = colorOfRim(former, nearlyAll);
    if (!paper || differenceBetween(*paper, white) > pale || isPhoto(former) || hidesSomething(drawing))
        return false;
    const QImage inks = withoutColor(former, *paper);
    return isInBlackLines(inks, *paper) && turnInks(drawing, {former, *paper}, inks, ground);
}

bool clearWhiteAroundThing(Shape& picture, QRgb ground)
{
    const QImage former = pixelsOf(picture);
    if (former.isNull() || !isThingOnWhite(former) || hidesSomething(picture))
        return false;
    const QImage thing = withoutWhiteAround(former);
    return !thing.isNull() && isSeenOnTheWhole(thing, ground) && showPixels(picture, thing);
}

bool clearWhiteAround(Shape& drawing, QRgb ground)
{
    const QImage own = pixelsOf(drawing);
    if (own.isNull() || hidesSomething(drawing))
        return false;
    const QImage former = onWhite(own); // some have a soft rim
    const bool isThing = isThingOnWhite(former);
    QImage figure = isThing || isFigureInColors(former) ? withoutWhiteAround(former) : QImage();
    if (const std::optional<QRgb> rim = colorOfRim(former);
        figure.isNull() && rim && differenceBetween(*rim, white) <= noise)
        figure = withoutSurroundings(former, white); // a map with its names in it
    if (figure.isNull())
        figure = withoutWhiteMargin(former);
    if (figure.isNull())
        return false;
    if (!isPhoto(former))
        figure = withSunkPartsLight(figure, white, ground);
    return (isSeenAllAround(figure, ground) || (isThing && isSeenOnTheWhole(figure, ground))) &&
           showPixels(drawing, figure);
}

} // namespace theme_color
