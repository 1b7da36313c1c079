/*
 * Takes the ground out of a picture on a slide so that a new page colour shows around it, and
 * turns the inks of line drawings that would sink in that colour. The clear functions read the
 * pixels with pixelsOf, return false where the picture doesn't suit, and call showPixels once
 * their checks are passed; cutOutOfWhite hands its image back instead. The cutting is left to
 * withoutSurroundings, withoutPaperAround and their relatives. The code here chooses between them
 * by what the picture holds, and asks losesParts or losesInk where something might not be seen on
 * the new ground.
 */
#include "zenpando/theme/colour/engine/pictures/melted_drawings.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/theme/colour/engine/pictures/cutouts.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/melted_surroundings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_halos.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <QHash>
#include <QPainter>

#include <algorithm>
#include <span>

using BEAUTIFYDOCUMENT::differenceBetween;

namespace theme_color
{

namespace
{

constexpr QRgb white = 0xFFFFFFFF, black = 0xFF000000;

// A ground is dark when white stands out from it more than black does; on a tie it counts as
// light.
bool isDark(QRgb ground)
{
    return drawing::contrast(ground, white) > drawing::contrast(ground, black);
}

// Share 0 gives the first colour and 1 the other, so 100 and 200 at 0.25 give 125. The result is
// opaque whatever the alpha of the two.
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
    // The same shift in all channels keeps the differences between them. On a dark ground 0xA87850
    // rises by 87 to (255, 207, 167), on a light one it falls by 80 to (88, 40, 0).
    const int shift = isDark(ground) ? 255 - most : -least;
    const QRgb full = qRgb(qRed(ink) + shift, qGreen(ink) + shift, qBlue(ink) + shift);
    const QRgb end = isDark(ground) ? white : black;
    // Steps 1 to 24 lead from the ground to the full colour, 25 to 47 on towards white or black.
    // The first with enough contrast is taken, so a faint ink stays faint.
    for (int step = 1; step < 2 * steps; ++step) {
        const double way = double(step) / steps;
        const QRgb turned = way <= 1 ? mixed(ground, full, way) : mixed(full, end, way - 1);
        if (contrastOfLine(turned, ground) >= wanted)
            return turned;
    }
    // Where no step reaches the wanted contrast, plain white or black has to do.
    return end;
}

// Each colour is worked out once and then looked up. The rows are read as QRgb, so the image needs
// 32 bits a pixel and an alpha that isn't multiplied in.
QImage turned(QImage inks, QRgb formerGround, QRgb ground)
{
    QHash<QRgb, QRgb> known;
    for (int y = 0; y < inks.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(inks.scanLine(y));
        std::transform(line, line + inks.width(), line, [&](QRgb pixel) -> QRgb {
            if (qAlpha(pixel) == 0)
                return 0;
            // The colour is looked up as if opaque and gets the pixel's own alpha back below, so
            // soft edges stay soft.
            const QRgb ink = pixel | black;
            auto found = known.find(ink);
            if (found == known.end())
                found = known.insert(ink, inkOn(ground, ink, contrastOfLine(ink, formerGround)));
            return (*found & 0xFFFFFF) | (pixel & black);
        });
    }
    return inks;
}

constexpr double nearlyAll = 0.9; // of a rim; lines may run out of it

// The inks are turned twice from the same start: for white, which isDrawnOnWhite is asked about,
// and for the new ground, which is shown. showPixels comes last, so that a no from either check
// leaves the drawing as it is.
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
    // Pixels that are at least half opaque count as ink. Of 600 by 400 pixels, 36000 may be ink,
    // and of 10000 inked ones 1500 may be coloured or lighter than half the paper, which is above
    // 120 for a paper of grey 240.
    int all = 0, others = 0;
    for (const QRgb pixel : pixels)
        if (qAlpha(pixel) >= 128) {
            ++all;
            others += BEAUTIFYDOCUMENT::isColored(pixel | black) || qGray(pixel) > qGray(paper) / 2;
        }
    return all <= mostOfAll * double(pixels.size()) && others <= mostOthers * all;
}

// Pale parts of a thing need some of the dark around them on a light page, but no large black box.
QImage inTightBox(const QImage& picture, const QImage& thing)
{
    constexpr double margin = 0.08; // of the thing
    const QRectF part = paintedPart(thing);
    const QRectF seen(part.x() * picture.width(), part.y() * picture.height(), part.width() * picture.width(),
                      part.height() * picture.height());
    // A thing of 160 by 120 pixels gets 13 around it, from 12.8. The box is clipped to the
    // picture, and the result keeps the picture's size so that nothing moves on the slide.
    const int air = qRound(margin * std::max(seen.width(), seen.height()));
    const QRect box = seen.toAlignedRect().adjusted(-air, -air, air, air) & picture.rect();
    QImage cut(picture.size(), QImage::Format_ARGB32);
    cut.fill(Qt::transparent);
    QPainter(&cut).drawImage(box, picture, box);
    return cut;
}

// What the crop hides stays as it is, to come back later.
QImage withoutWhiteMarginWithin(const drawing::RelativeRectangle& crop, const QImage& picture)
{
    constexpr int mixed = 4; // pixels from beyond the crop, where it is painted smaller
    const QRect seen =
        crop.appliedTo(QRectF(picture.rect())).toAlignedRect().adjusted(-mixed, -mixed, mixed, mixed) & picture.rect();
    const QImage part = withoutWhiteMargin(picture.copy(seen));
    if (part.isNull())
        return {};
    QImage whole = picture;
    QPainter painter(&whole);
    // Source replaces the pixels together with their alpha. Blending would leave the old white
    // under those that were cleared.
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    painter.drawImage(seen.topLeft(), part);
    return whole;
}

} // namespace

bool clearMeltedGround(Shape& drawing, const QRgb* formerGround, QRgb ground)
{
    const QImage former = pixelsOf(drawing);
    const std::optional<QRgb> own = colorOfRim(former, nearlyAll);
    // Nothing is to be done where the rim has no clear colour of its own or already has the new
    // one. With a former ground given, the rim has to match that too.
    if (!own || differenceBetween(*own, ground) <= noise ||
        (formerGround && differenceBetween(*own, *formerGround) > noise) || hidesSomething(drawing))
        return false;
    if (isPhoto(former)) {
        if (isCroppedPhoto(former))
            return false;
        QImage whole = withoutSurroundings(former, *own);
        if (whole.isNull())
            whole = withoutPaperAround(former, *own); // a small badge with much around it
        if (whole.isNull())
            return false;
        if (!losesParts({former, *own}, {whole, ground}, PartsOf::Drawing))
            return showPixels(drawing, whole);
        // Pale parts that would be lost on a light page may keep a little of their dark. For other
        // changes of ground the photo stays whole.
        return isDark(*own) && !isDark(ground) && showPixels(drawing, inTightBox(former, whole));
    }
    const QImage inks = withoutColor(former, *own);
    // From dark to dark or light to light the inks can stay, unless one of them would sink in the
    // new ground.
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

QImage cutOutOfWhite(Shape& picture)
{
    // The shape isn't changed here, and the caller gets a null image wherever the cut isn't
    // possible.
    const QImage former = pixelsOf(picture);
    return former.isNull() || !(isThingOnWhite(former) || isFigureInColors(former)) || hidesSomething(picture)
               ? QImage()
               : withoutWhiteAround(former);
}

bool clearWhiteAroundThing(Shape& picture, QRgb ground)
{
    const QImage former = pixelsOf(picture);
    if (former.isNull() || !isThingOnWhite(former) || hidesSomething(picture))
        return false;
    const QImage thing = withoutWhiteAround(former);
    return !thing.isNull() && !losesInk({former, white}, {thing, ground}) && showPixels(picture, thing);
}

bool clearWhiteFringe(Shape& picture, QRgb ground)
{
    const QImage former = pixelsOf(picture);
    const QImage thing = former.isNull() ? QImage() : withoutWhiteFringe(former);
    // The pixels are shown before the halo is laid, and a halo is added just where the outline
    // wouldn't be seen on the ground.
    if (thing.isNull() || !suitsHalo(picture, thing) || !showPixels(picture, thing))
        return false;
    if (!isOutlineSeen(thing, ground))
        layHalo(picture);
    return true;
}

bool clearWhiteAround(Shape& drawing, QRgb ground)
{
    const QImage own = pixelsOf(drawing);
    if (own.isNull() || hidesSomething(drawing))
        return false;
    const QImage former = onWhite(own); // some have a soft rim
    if (const QImage photo = isPhoto(former) ? withoutWhiteBands(former) : QImage(); !photo.isNull())
        return showPixels(drawing, photo); // as dark as others that fill their frames
    // From here on each way is tried while figure is still null: cutting along the paper, then
    // around one whole piece with a white rim, then a white margin within the crop.
    QImage figure = isThingOnWhite(former) || isFigureInColors(former) ? withoutWhiteAround(former) : QImage();
    if (const std::optional<QRgb> rim = colorOfRim(former);
        figure.isNull() && !isCroppedPhoto(former) && rim && differenceBetween(*rim, white) <= noise)
        figure = withoutSurroundings(former, white); // a map with its names in it
    if (figure.isNull())
        figure =
            withoutWhiteMarginWithin(BEAUTIFYDOCUMENT::shownPictureOf(drawing.drawing()).sourceRectangle(), former);
    if (figure.isNull() || losesInk({former, white}, {figure, ground}))
        return false;
    // Opening the letters is an extra. Where there are none, or ink would be lost by it, the
    // figure is shown as it was cut.
    const QImage open = isPhoto(former) ? QImage() : withoutWhiteInLetters(figure);
    return showPixels(drawing, open.isNull() || losesInk({former, white}, {open, ground}) ? figure : open);
}

} // namespace theme_color
