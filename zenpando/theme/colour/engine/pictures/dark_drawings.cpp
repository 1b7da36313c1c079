#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/drawing_sample.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"
#include "zenpando/theme/colour/engine/pictures/thin_lines.h"
#include "zenpando/theme/colour/engine/pictures/white_letters.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <QHash>
#include <QPainter>

#include <algorithm>
#include <cmath>

using BEAUTIFYDOCUMENT::differenceBetween;
using BEAUTIFYDOCUMENT::weakestChannel;
using drawing::PictureAtomPtr;

namespace theme_color
{

namespace
{

// What the crop leaves of it.
QImage shownPart(const QImage& image, const drawing::RelativeRectangle& crop)
{
    const QRectF part(crop.left * image.width(), crop.top * image.height(),
                      (1 - crop.left - crop.right) * image.width(), (1 - crop.top - crop.bottom) * image.height());
    const QRect pixels = part.toRect() & image.rect();
    return pixels == image.rect() ? image : image.copy(pixels);
}

// The ink of a pixel that white covers in part. Not for white itself.
QRgb pureInk(QRgb pixel)
{
    const int cover = 255 - weakestChannel(pixel);
    const auto pure = [&](int channel) { return 255 - (255 - channel) * 255 / cover; };
    return qRgb(pure(qRed(pixel)), pure(qGreen(pixel)), pure(qBlue(pixel)));
}

// Bolder ones are for the eye. Whether the drawing can be turned is judged without their help.
enum class Letters { AsDrawn, Bolder };

// Soft edges make thin light letters look thinner than dark ones. The palest lines stay quiet.
int bolder(int cover)
{
    return cover + cover * cover / 255 * (255 - cover) / 255;
}

// Colours that stand on white, as they look on a dark ground.
class DarkInks
{
public:
    DarkInks(QRgb ground, Letters letters, std::vector<QRgb> ofAreas)
        : m_ground(ground)
        , m_letters(letters)
        , m_ofAreas(std::move(ofAreas))
        , m_known(size_t(1) << (3 * bits))
    {
    }
    QRgb turned(QRgb pixel); // opaque

private:
    static constexpr int bits = 6; // of each channel tell inks apart
    QRgb inkFor(QRgb ink) const;
    bool isOfArea(QRgb ink) const;

    struct Light {
        QRgb ink = 0;
        bool isOfArea = false;
    };
    QRgb m_ground;
    Letters m_letters;
    std::vector<QRgb> m_ofAreas; // all others are of letters and lines
    std::vector<Light> m_known;
};

bool DarkInks::isOfArea(QRgb ink) const
{
    constexpr int alike = 40;
    return std::ranges::any_of(m_ofAreas, [&](QRgb area) { return differenceBetween(area, ink) <= alike; });
}

// White that covers it is taken out of the pixel, and comes back as clearness.
QRgb DarkInks::turned(QRgb pixel)
{
    const int cover = 255 - weakestChannel(pixel);
    if (cover == 0)
        return 0;
    const QRgb ink = pureInk(pixel);
    constexpr int rest = 8 - bits;
    Light& known = m_known[size_t(qRed(ink) >> rest << 2 * bits | qGreen(ink) >> rest << bits | qBlue(ink) >> rest)];
    if (known.ink == 0)
        known = {inkFor(ink), isOfArea(ink)};
    const bool isBolder = m_letters == Letters::Bolder && !known.isOfArea;
    return (known.ink & 0xFFFFFF) | QRgb(isBolder ? bolder(cover) : cover) << 24;
}

// Its lightness is turned round. Blue is dark even then: it goes on to white until it stands out, in letters as
// much as it did.
QRgb DarkInks::inkFor(QRgb ink) const
{
    constexpr float clearly = 5.5f, more = 1.3f; // thin light lines look thinner
    constexpr float inLetters = 10;              // beyond that their hue is hardly seen
    constexpr double step = 0.1;
    const int lift = 255 - strongestChannel(ink);
    QRgb light = qRgb(qRed(ink) + lift, qGreen(ink) + lift, qBlue(ink) + lift);
    const float onWhite = drawing::contrast(ink, 0xFFFFFFFF);
    const float wanted = std::max(std::min(clearly, more * onWhite), isOfArea(ink) ? 0 : std::min(inLetters, onWhite));
    const auto paler = [](int channel) { return channel + int(std::ceil((255 - channel) * step)); };
    while (drawing::contrast(light, m_ground) < wanted && weakestChannel(light) < 255)
        light = qRgb(paler(qRed(light)), paler(qGreen(light)), paler(qBlue(light)));
    return light;
}

// The inks of bars and boxes, which are wider than strokes of letters.
std::vector<QRgb> inksOfAreas(const QImage& picture)
{
    constexpr int longest = 800, wide = 4; // pixels
    constexpr int step = 16;
    constexpr int fewest = 40; // pixels; crossings of lines have fewer
    const QImage small = picture.width() <= longest && picture.height() <= longest
                             ? picture
                             : picture.scaled(longest, longest, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    QHash<QRgb, int> counts;
    for (int y = wide; y < small.height() - wide; ++y)
        for (int x = wide; x < small.width() - wide; ++x) {
            const QRgb pixel = small.pixel(x, y);
            const auto isSame = [&](int across, int down) {
                return differenceBetween(small.pixel(x + across, y + down), pixel) <= noise;
            };
            if (weakestChannel(pixel) < 255 - noise && isSame(-wide, 0) && isSame(wide, 0) && isSame(0, -wide) &&
                isSame(0, wide)) {
                const QRgb ink = pureInk(pixel);
                ++counts[qRgb(qRed(ink) / step * step, qGreen(ink) / step * step, qBlue(ink) / step * step)];
            }
        }
    std::vector<QRgb> inks;
    for (auto ink = counts.cbegin(); ink != counts.cend(); ++ink)
        if (ink.value() >= fewest)
            inks.push_back(ink.key());
    return inks;
}

QImage turnedDark(const QImage& picture, QRgb ground, Letters letters)
{
    QImage flat(picture.size(), QImage::Format_RGB32);
    flat.fill(Qt::white);
    QPainter(&flat).drawImage(0, 0, picture);
    QImage dark(picture.size(), QImage::Format_ARGB32);
    dark.setDotsPerMeterX(picture.dotsPerMeterX());
    dark.setDotsPerMeterY(picture.dotsPerMeterY());
    DarkInks inks(ground, letters, inksOfAreas(flat));
    QRgb last = 0xFFFFFFFF, ofLast = 0;
    for (int y = 0; y < flat.height(); ++y) {
        const auto* from = reinterpret_cast<const QRgb*>(flat.constScanLine(y));
        auto* to = reinterpret_cast<QRgb*>(dark.scanLine(y));
        for (int x = 0; x < flat.width(); ++x) {
            if (from[x] != last) {
                last = from[x];
                ofLast = inks.turned(last);
            }
            to[x] = ofLast;
        }
    }
    keepWhiteLetters(flat, dark, ground);
    if (letters == Letters::Bolder)
        widenFaintLines(flat, dark, ground);
    return dark;
}

// Faces would be a negative, and boxes have their colours for a reason. Lines and letters are narrower.
bool changesAreas(const QImage& drawing, const QImage& turned, QRgb ground)
{
    constexpr int wide = 4, faint = 235, clearly = 64; // pixels, of 255
    constexpr double few = 0.005;
    const QImage flat = onWhite(drawing);
    int changed = 0;
    for (int y = wide; y < flat.height() - wide; ++y)
        for (int x = wide; x < flat.width() - wide; ++x) {
            const QRgb pixel = flat.pixel(x, y);
            const auto isSame = [&](int across, int down) {
                return differenceBetween(flat.pixel(x + across, y + down), pixel) <= noise;
            };
            changed += weakestChannel(pixel) < faint &&
                       differenceBetween(pixel, drawing::blended(turned.pixel(x, y), ground)) > clearly &&
                       isSame(-wide, 0) && isSame(wide, 0) && isSame(0, -wide) && isSame(0, wide);
        }
    return changed > few * flat.width() * flat.height();
}

// Greys that are printed in black dots are plain areas there.
QImage withoutScreens(const QImage& picture, const QSize& size)
{
    constexpr int dots = 4; // pixels in which they come again
    return picture.scaled((picture.size() / dots).expandedTo({1, 1}), Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
        .scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

// Those that other programs have made are charts, whose black bars may turn white.
bool staysClean(const QImage& picture, QRgb ground, bool isOfProgram)
{
    constexpr int side = 480;
    const QImage small = picture.scaled(side, side, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    const QImage turned = turnedDark(small, ground, Letters::AsDrawn);
    if (losesParts({small, 0xFFFFFFFF}, {turned, ground}, PartsOf::Drawing))
        return false;
    const QImage plain = withoutScreens(picture, small.size());
    return isOfProgram || (!changesAreas(small, turned, ground) &&
                           !changesAreas(plain, turnedDark(plain, ground, Letters::AsDrawn), ground));
}

// Null unless its inks can be turned.
QImage shownDrawing(const Shape& picture)
{
    const drawing::AbstractShape& drawn = picture.drawing();
    const drawing::Fill shown = BEAUTIFYDOCUMENT::shownPictureOf(drawn);
    const PictureAtomPtr atom = shown.blip().blipAtom();
    if (!(drawn.isPicture() || drawn.isEmbeddedObject()) || !atom || !shown.blip().svg().isNull() ||
        !(shown.blip().effects().isEmpty() || hasClearedWhite(shown.blip())) ||
        drawn.effects().softEdge) // which would swallow thin lines
        return {};
    return shownPart(wholeImage(*atom), shown.sourceRectangle());
}

} // namespace

static constexpr int fewLetters = 8, manyLetters = 30;

bool isPhoto(const QImage& picture)
{
    return DrawingSample(picture).isPhoto();
}

bool isFigureInColors(const QImage& picture)
{
    const DrawingSample sample(picture);
    return !sample.isBlack() && !sample.isPhoto() && !sample.isReadByCameras() && sample.countLetters() < fewLetters;
}

bool isSquareCode(const QImage& picture)
{
    return isInBlackInk(picture) && DrawingSample(picture).hasSquareCode();
}

// A logo in its own colours is no drawing, nor is a figure without a word, unless it is black. Many words in thin lines
// make a narrow chart.
bool isDrawnOnWhite(const Shape& picture, const QImage& shown)
{
    constexpr double large = 0.1, ofCharts = 0.05; // of the page
    if (shown.isNull())
        return false;
    const DrawingSample sample(shown);
    if (!sample.isOnWhite() || sample.isPhoto() || sample.hasSmallPhoto() || sample.isReadByCameras() ||
        sample.isPrintedPage())
        return false;
    const QSizeF page = picture.page().size();
    const double share = picture.width() * picture.height() / (page.width() * page.height());
    if (sample.isBlack() || share < ofCharts)
        return sample.isBlack();
    const int letters = sample.countLetters();
    return share >= large ? letters >= fewLetters || sample.isOfThinLines()
                          : letters >= manyLetters && sample.isOfThinLines();
}

static BEAUTIFYDOCUMENT::DrawingShapes shapesBelow(Shape& picture)
{
    BEAUTIFYDOCUMENT::DrawingShapes shapes =
        BEAUTIFYDOCUMENT::collectSlideShapes(picture.page().shapes(), BEAUTIFYDOCUMENT::Collect::Leaves);
    shapes.erase(std::ranges::find(shapes, &picture.drawing()), shapes.end());
    const bool showsPrompts = picture.page().kind() == PageKind::Slide; // those of masters are seen on none
    std::erase_if(shapes, [&](drawing::AbstractShape* leaf) {
        return !BEAUTIFYDOCUMENT::isShown(leaf->api()) || (leaf->isPlaceholder() && !showsPrompts) ||
               !BEAUTIFYDOCUMENT::seenFrame(leaf->api()).intersects(picture.frame());
    });
    return shapes;
}

bool liesOnSomething(Shape& picture)
{
    constexpr int side = 400, visible = 60; // pixels; of 255
    constexpr double few = 0.001;
    const QImage below = BEAUTIFYDOCUMENT::paintShapes(shapesBelow(picture), picture.frame(), side);
    const auto differ = [](QRgb one, QRgb other) {
        return std::max(differenceBetween(one, other), std::abs(qAlpha(one) - qAlpha(other))) > visible;
    };
    const auto* pixels = reinterpret_cast<const QRgb*>(below.constBits());
    const int count = below.width() * below.height();
    int edges = 0;
    for (int i = below.width(); i < count; ++i)
        edges +=
            (i % below.width() > 0 && differ(pixels[i], pixels[i - 1])) || differ(pixels[i], pixels[i - below.width()]);
    return edges > few * count;
}

bool showsPictureBelow(Shape& picture)
{
    constexpr int side = 200, clear = 60; // pixels; of 255
    constexpr double least = 0.1;         // of its frame, which may reach into a neighbour
    const QRectF frame = picture.frame();
    BEAUTIFYDOCUMENT::DrawingShapes pictures = shapesBelow(picture);
    std::erase_if(pictures, [](const drawing::AbstractShape* leaf) { return !leaf->isPicture(); });
    const QImage below = BEAUTIFYDOCUMENT::paintShapes(pictures, frame, side);
    const QImage alone = BEAUTIFYDOCUMENT::paintShapes({&picture.drawing()}, frame, side);
    int seen = 0;
    for (int y = 0; y < below.height(); ++y)
        for (int x = 0; x < below.width(); ++x)
            seen += qAlpha(below.pixel(x, y)) > clear && qAlpha(alone.pixel(x, y)) < clear;
    return seen > least * below.width() * below.height();
}

bool hidesSomething(Shape& picture)
{
    return !hasClearedWhite(picture.drawing().picture().blip()) && // it was seen through its ground
           liesOnSomething(picture);
}

bool takeFormerDrawingBack(Shape& picture)
{
    drawing::Fill shown = BEAUTIFYDOCUMENT::shownPictureOf(picture.drawing());
    const PictureAtomPtr former = BEAUTIFYDOCUMENT::originalOf(shown.blip().blipAtom());
    if (former == shown.blip().blipAtom())
        return false;
    shown.mutableBlip().setBlipAtom(former);
    return succeeded(BEAUTIFYDOCUMENT::setShownPicture(picture.drawing(), shown));
}

bool turnFormulaLight(Shape& formula, QRgb ground)
{
    const QImage former = pixelsOf(formula);
    return !former.isNull() && showPixels(formula, turnedDark(ofSeenPixels(former), ground, Letters::Bolder));
}

bool turnDrawingDark(Shape& picture, QRgb ground)
{
    const QImage part = shownDrawing(picture);
    if (part.isNull() || isLogoOfDeck(picture) || !isDrawnOnWhite(picture, part) || hidesSomething(picture) ||
        !staysClean(part, ground, picture.drawing().isEmbeddedObject()))
        return false;
    const PictureAtomPtr atom = BEAUTIFYDOCUMENT::shownPictureOf(picture.drawing()).blip().blipAtom();
    const QImage former = ofSeenPixels(wholeImage(*atom)), flat = onWhite(former);
    QImage turned = turnedDark(former, ground, Letters::Bolder);
    clearStripOfScreen(flat, turned);
    return !whitensColoredLines(flat, turned) && showPixels(picture, turned);
}

} // namespace theme_color
