/*
 * Reads the pixels that a picture shows, separates its plain ground from its ink and puts changed
 * pixels back. Reading a shape goes through shownAsItIs, which refuses pictures with other effects
 * than cleared white. The ground's colour can be taken from the rim or from the frame around a
 * part; withoutColor and thinInksOn then turn the distance from a colour into alpha, and on lays
 * such ink on a ground again. Clear pictures are flattened with on before withoutColor, because
 * that works out the alpha at edges from colours alone.
 */
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/pictures/signs.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <QCache>
#include <QCryptographicHash>
#include <QPainter>

#include <algorithm>
#include <array>
#include <vector>

using BEAUTIFYDOCUMENT::differenceBetween;
using BEAUTIFYDOCUMENT::weakestChannel;
using drawing::BlipEffect;
using drawing::Fill;
using drawing::PictureAtomPtr;

namespace theme_color
{

QImage on(QRgb ground, const QImage& inks)
{
    QImage flat(inks.size(), QImage::Format_ARGB32);
    // The value is written as it is, so the ground needs a full alpha byte, as 0xFFFFFFFF has, or
    // the result isn't opaque.
    flat.fill(ground);
    QPainter(&flat).drawImage(0, 0, inks);
    return flat;
}

static bool clearsWhite(const BlipEffect& effect)
{
    return effect.kind == BlipEffect::Kind::ColorChange && effect.usesAlpha && qAlpha(effect.to.toRgb()) == 0 &&
           differenceBetween(effect.from.toRgb(), 0xFFFFFFFF) <= noise;
}

bool hasClearedWhite(const drawing::Blip& picture)
{
    // all_of is true for an empty list, so a picture without effects has to be ruled out first.
    return !picture.effects().isEmpty() && std::ranges::all_of(picture.effects(), clearsWhite);
}

// White that has come into it would be cleared as well, and half clear pixels are never quite exact.
static QImage withoutWhite(const QImage& turned)
{
    constexpr int palest = 247;
    QImage pale = turned.convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < pale.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(pale.scanLine(y));
        // Turns (250, 252, 255) into (247, 247, 247) and keeps its alpha; a single channel at 247
        // or below leaves the pixel as it is.
        std::transform(line, line + pale.width(), line, [](QRgb pixel) {
            return weakestChannel(pixel) > palest ? qRgba(palest, palest, palest, qAlpha(pixel)) : pixel;
        });
    }
    return pale;
}

// Null for what has other colours than its file.
static PictureAtomPtr shownAsItIs(const Shape& picture)
{
    const drawing::AbstractShape& drawn = picture.drawing();
    const Fill shown = BEAUTIFYDOCUMENT::shownPictureOf(drawn);
    return (drawn.isPicture() || drawn.isEquation() || drawn.isEmbeddedObject()) && shown.isStretched() &&
                   shown.blip().svg().isNull() && (shown.blip().effects().isEmpty() || hasClearedWhite(shown.blip()))
               ? shown.blip().blipAtom()
               : nullptr;
}

constexpr int longest = 1600; // pixels

QImage wholeImage(const drawing::PictureAtom& picture)
{
    const QSize own(picture.image().orgWidth(), picture.image().orgHeight());
    return picture.image().isRasterImage() ? picture.image().toImage()
                                           : picture.image().toImage(own.scaled(longest, longest, Qt::KeepAspectRatio));
}

QImage ofSeenPixels(const QImage& picture)
{
    constexpr double most = 4e6;
    const double pixels = double(picture.width()) * picture.height();
    if (pixels <= most)
        return picture;
    // Both sides shrink by the root of the ratio: 4000 by 4000 pixels are four times as many as
    // allowed, so each side is halved. The dots per metre shrink alike, which keeps the size in
    // points.
    QImage smaller =
        picture.scaled(picture.size() * std::sqrt(most / pixels), Qt::KeepAspectRatio, Qt::SmoothTransformation);
    const double scale = double(smaller.width()) / picture.width();
    smaller.setDotsPerMeterX(qRound(picture.dotsPerMeterX() * scale));
    smaller.setDotsPerMeterY(qRound(picture.dotsPerMeterY() * scale));
    return smaller;
}

QImage pixelsOf(const Shape& picture)
{
    const PictureAtomPtr atom = shownAsItIs(picture);
    if (!atom || !atom->image().isRasterImage())
        return {};
    const QImage whole = atom->image().toImage();
    return (std::max(whole.width(), whole.height()) > longest
                ? whole.scaled(longest, longest, Qt::KeepAspectRatio, Qt::SmoothTransformation)
                : whole)
        .convertToFormat(QImage::Format_ARGB32);
}

QImage pixelsOfLogo(const Shape& logo)
{
    const PictureAtomPtr atom = shownAsItIs(logo);
    return !atom || atom->image().isRasterImage() ? pixelsOf(logo)
                                                  : wholeImage(*atom).convertToFormat(QImage::Format_ARGB32);
}

bool showPixels(Shape& picture, const QImage& turned)
{
    // The picture must have an atom, as it has when pixelsOf gave its pixels, because blipAtom is
    // dereferenced below.
    Fill shown = BEAUTIFYDOCUMENT::shownPictureOf(picture.drawing());
    const PictureAtomPtr atom = BEAUTIFYDOCUMENT::pictureWithOriginal(
        hasClearedWhite(shown.blip()) ? withoutWhite(turned) : turned, *shown.blip().blipAtom());
    if (!atom)
        return false;
    shown.mutableBlip().setBlipAtom(atom);
    return succeeded(BEAUTIFYDOCUMENT::setShownPicture(picture.drawing(), shown));
}

std::optional<QRgb> colorOfRim(const QImage& picture, double leastShare)
{
    // The top left pixel is the measure for all others. A null picture gives 0, whose alpha of 0
    // ends the search.
    const QRgb first = picture.isNull() ? 0 : picture.pixel(0, 0);
    if (qAlpha(first) < 255)
        return {};
    int all = 0, same = 0;
    const auto look = [&](int x, int y) {
        const QRgb pixel = picture.pixel(x, y);
        ++all;
        same += qAlpha(pixel) == 255 && differenceBetween(pixel, first) <= noise;
    };
    // Corners are looked at twice, so 100 by 50 pixels make 300 looks, of which a share of 0.9
    // needs 270.
    for (int x = 0; x < picture.width(); ++x)
        look(x, 0), look(x, picture.height() - 1);
    for (int y = 0; y < picture.height(); ++y)
        look(0, y), look(picture.width() - 1, y);
    return same >= leastShare * all ? std::optional(first) : std::nullopt;
}

// Takes the middle value of each channel in a frame two pixels wide, so that a foreign line
// through a small part of it hardly shifts the colour, as it would an average. The channels are
// ordered apart, so the result need not occur in the picture. A part that covers the whole picture
// has no frame, which gives black.
QRgb colorAround(const QImage& picture, const QRect& part)
{
    constexpr int reach = 2;
    std::array<std::vector<int>, 3> channels;
    const QRect around = part.adjusted(-reach, -reach, reach, reach) & picture.rect();
    for (int y = around.top(); y <= around.bottom(); ++y)
        for (int x = around.left(); x <= around.right(); ++x)
            if (!part.contains(x, y)) {
                const QRgb color = picture.pixel(x, y);
                channels[0].push_back(qRed(color));
                channels[1].push_back(qGreen(color));
                channels[2].push_back(qBlue(color));
            }
    const auto middleOf = [](std::vector<int>& values) {
        if (values.empty())
            return 0;
        const auto middle = values.begin() + std::ptrdiff_t(values.size() / 2);
        std::nth_element(values.begin(), middle, values.end());
        return *middle;
    };
    return qRgb(middleOf(channels[0]), middleOf(channels[1]), middleOf(channels[2]));
}

// The strongest ink that gives this pixel on the colour, and as little of it as that takes.
static QRgb thinInk(QRgb pixel, QRgb color)
{
    // Each channel can move no further than to 0 or 255, and the one that has used most of its
    // room sets the share. On white, (204, 230, 255) uses 51 of 255, or 0.2, so the ink is (0,
    // 130, 255) with alpha 51. The pixel must differ from the colour, or pure would divide by a
    // share of 0.
    const auto shareOf = [](int seen, int ground) {
        const int most = seen < ground ? ground : 255 - ground;
        return seen == ground ? 0.0 : double(std::abs(seen - ground)) / most;
    };
    const double share = std::max({shareOf(qRed(pixel), qRed(color)), shareOf(qGreen(pixel), qGreen(color)),
                                   shareOf(qBlue(pixel), qBlue(color))});
    const auto pure = [share](int seen, int ground) {
        return std::clamp(qRound(ground + (seen - ground) / share), 0, 255);
    };
    return qRgba(pure(qRed(pixel), qRed(color)), pure(qGreen(pixel), qGreen(color)), pure(qBlue(pixel), qBlue(color)),
                 qRound(255 * share));
}

QImage thinInksOn(QRgb color, const QImage& picture)
{
    QImage ink = picture.convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < ink.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(ink.scanLine(y));
        std::transform(line, line + ink.width(), line, [color](QRgb pixel) {
            return differenceBetween(pixel, color) <= noise ? 0 : thinInk(pixel, color);
        });
    }
    return ink;
}

// At edges the colour is mixed with the ink beside it, from which it is taken out.
QImage withoutColor(const QImage& picture, QRgb color, Pale pale)
{
    constexpr int reach = 2, faint = 56;
    constexpr int soiled = 40; // white between letters, in files that lose details
    const int groundUpTo = pale == Pale::IsThinInk ? soiled : noise;
    const QImage source = picture.convertToFormat(QImage::Format_ARGB32);
    const int width = source.width(), height = source.height();
    const auto* pixels = reinterpret_cast<const QRgb*>(source.constBits());
    const QRect inner = source.rect().adjusted(1, 1, -1, -1);
    const auto inkAt = [&](int x, int y) -> QRgb {
        const QRgb pixel = pixels[y * width + x];
        const int strength = differenceBetween(pixel, color);
        if (strength <= noise)
            return 0;
        QRgb pure = pixel;
        int most = strength;
        bool isEdge = pale == Pale::IsThinInk && !inner.contains(x, y); // it was cut close to its ink
        for (int down = std::max(0, y - reach); down <= std::min(y + reach, height - 1); ++down)
            for (int across = std::max(0, x - reach); across <= std::min(x + reach, width - 1); ++across) {
                const QRgb near = pixels[down * width + across];
                const int ofNear = differenceBetween(near, color);
                // The window takes in the pixel itself, so with thin ink, pixels up to 40 away
                // from the colour count as edge wherever they are.
                isEdge = isEdge || ofNear <= groundUpTo;
                if (ofNear > most) {
                    most = ofNear;
                    pure = near;
                }
            }
        if (!isEdge)
            return pixel;
        // At an edge the strongest colour nearby takes over, and the pixel's strength becomes its
        // alpha: 100 beside 200 gives 127. Where nothing in the window reaches 56, there is no
        // strong ink to borrow, and thinInk works one out from the pixel alone. Dividing by most
        // is possible because it starts above noise.
        return pale == Pale::IsThinInk && most < faint ? thinInk(pixel, color)
                                                       : (pure & 0xFFFFFF) | QRgb(255 * strength / most) << 24;
    };
    // A separate image, since the windows of later pixels still need the unchanged ones.
    QImage ink(source.size(), QImage::Format_ARGB32);
    for (int y = 0; y < height; ++y) {
        auto* line = reinterpret_cast<QRgb*>(ink.scanLine(y));
        for (int x = 0; x < width; ++x)
            line[x] = inkAt(x, y);
    }
    return ink;
}

static QImage withoutColorAround(const QImage& picture, QRgb color)
{
    constexpr int softEdge = 3; // pixels
    const QImage source = picture.convertToFormat(QImage::Format_ARGB32), ink = withoutColor(on(color, source), color);
    const auto* before = reinterpret_cast<const QRgb*>(source.constBits());
    const auto* now = reinterpret_cast<const QRgb*>(ink.constBits());
    const BEAUTIFYDOCUMENT::PixelAreas areas = BEAUTIFYDOCUMENT::areasOf(
        source.size(), [&](int one, int other) { return (qAlpha(now[one]) == 0) == (qAlpha(now[other]) == 0); });
    // Ground is open if its area holds at least one pixel that was wholly clear in the source.
    // Touching the rim isn't enough: a picture without clear pixels keeps all its ground.
    std::vector<bool> isOpen(areas.sizes.size());
    for (size_t i = 0; i < areas.numbers.size(); ++i)
        if (qAlpha(before[i]) == 0)
            isOpen[size_t(areas.numbers[i])] = true;
    QImage whole(source.size(), QImage::Format_ARGB32);
    whole.fill(Qt::transparent);
    QPainter painter(&whole);
    // Enclosed ground is painted back under the ink and three pixels further to each side, so that
    // the soft edges of the ink mix with this colour and not with the page.
    for (size_t i = 0; i < areas.numbers.size(); ++i)
        if (qAlpha(now[i]) == 0 && !isOpen[size_t(areas.numbers[i])])
            painter.fillRect(int(i) % source.width() - softEdge, int(i) / source.width() - softEdge, 2 * softEdge + 1,
                             2 * softEdge + 1, QColor(color));
    painter.drawImage(0, 0, ink);
    return whole;
}

PictureAtomPtr pictureWithoutColorAround(const QImage& picture, QRgb color)
{
    constexpr int mostKnown = 8;
    static QCache<QByteArray, PictureAtomPtr> known(mostKnown); // each slide asks
    QCryptographicHash key(QCryptographicHash::Md5);
    key.addData(reinterpret_cast<const char*>(picture.constBits()), int(picture.sizeInBytes()));
    // The same bytes may be 2 by 8 or 4 by 4 pixels, hence the width; the height follows from it
    // and the number of bytes.
    key.addData(QStringLiteral("%1 %2").arg(picture.width()).arg(color).toLatin1());
    if (const PictureAtomPtr* made = known.object(key.result()))
        return *made;
    const PictureAtomPtr made = drawing::PictureAtom::fromImage(withoutColorAround(picture, color));
    // QCache owns what it holds and deletes entries beyond its limit, so it gets a pointer of its
    // own and the caller's stays valid.
    known.insert(key.result(), new PictureAtomPtr(made));
    return made;
}

QImage onWhite(const QImage& inks)
{
    return on(0xFFFFFFFF, inks);
}

static const QString firstGroundTag = QStringLiteral("firstGround");

void noteFirstGround(Shape& picture, QRgb ground)
{
    // The name has the form #rrggbb, so alpha is lost and takeFirstGround gives back an opaque
    // colour.
    picture.tags().add(firstGroundTag, QColor(ground).name());
}

std::optional<QRgb> takeFirstGround(Shape& picture)
{
    const QColor ground(picture.tags().value(firstGroundTag));
    // The tag goes even if it holds no valid colour, in which case the result is null.
    picture.tags().remove(firstGroundTag);
    return ground.isValid() ? std::optional(ground.rgb()) : std::nullopt;
}

} // namespace theme_color
