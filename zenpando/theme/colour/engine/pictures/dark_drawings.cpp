#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"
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
#include <array>
#include <bitset>
#include <cmath>
#include <numeric>
#include <optional>

using BEAUTIFYDOCUMENT::chromaOf;
using BEAUTIFYDOCUMENT::differenceBetween;
using drawing::PictureAtomPtr;

namespace theme_color
{

namespace
{

int least(QRgb pixel)
{
    return std::min({qRed(pixel), qGreen(pixel), qBlue(pixel)});
}

int most(QRgb pixel)
{
    return std::max({qRed(pixel), qGreen(pixel), qBlue(pixel)});
}

// A picture on white paper, small enough to be judged quickly and large enough to show its letters.
class Sample
{
public:
    explicit Sample(const QImage& picture);

    bool isOnWhite() const; // some lines run out of it
    bool isPhoto() const;
    bool hasSmallPhoto() const;
    bool hasSquareCode() const;
    bool isReadByCameras() const; // their bars and squares mean nothing in white on black
    int countLetters() const;
    bool isPrintedPage() const;
    bool isOfThinLines() const;
    bool isBlack() const;

private:
    QRgb at(int x, int y) const { return m_pixels[size_t(y * m_width + x)]; }
    template<class IsMeant>
    double shareOf(IsMeant isMeant) const
    {
        return double(std::ranges::count_if(m_pixels, isMeant)) / double(m_pixels.size());
    }
    template<class IsMeant>
    Mask withoutSolid(IsMeant isMeant) const; // all but its areas; lines and edges are none
    template<class IsMeant>
    double shareOfSolid(IsMeant isMeant) const
    {
        return double(std::ranges::count(withoutSolid(isMeant), 0)) / double(m_pixels.size());
    }
    std::vector<QRect> framesOfInk() const;
    bool isMostlyWhite() const;
    bool hasWhiteRim(int inset, double leastShare) const;
    int longestRowOfBars(int y) const;
    bool isDark(QPoint place) const
    {
        return QRect(0, 0, m_width, m_height).contains(place) && qGray(at(place.x(), place.y())) < 128;
    }
    int darkFrom(QPoint place, QPoint step) const;
    std::optional<QPointF> cornerOfCode(QPoint edge) const;

    static constexpr int white = 244, pale = 200, ink = 165; // the weakest channel, from and up to
    static constexpr int black = 90;                         // the strongest one

    std::vector<QRgb> m_pixels;
    int m_width;
    int m_height;
};

Sample::Sample(const QImage& picture)
{
    constexpr int longest = 800;
    const QSize size = picture.width() <= longest && picture.height() <= longest
                           ? picture.size()
                           : picture.size().scaled(longest, longest, Qt::KeepAspectRatio).expandedTo({1, 1});
    QImage flat(size, QImage::Format_RGB32);
    flat.fill(Qt::white);
    QPainter(&flat).drawImage(0, 0, picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    const auto* bits = reinterpret_cast<const QRgb*>(flat.constBits());
    m_pixels.assign(bits, bits + size.width() * size.height());
    m_width = size.width();
    m_height = size.height();
}

template<class IsMeant>
Mask Sample::withoutSolid(IsMeant isMeant) const
{
    Mask others(m_pixels.size());
    std::ranges::transform(m_pixels, others.begin(), [&](QRgb pixel) { return !isMeant(pixel); });
    return widened(others, m_width, std::max(1, std::max(m_width, m_height) / 250));
}

bool Sample::hasWhiteRim(int inset, double leastShare) const
{
    constexpr int pure = 250; // paper that was scanned isn't
    const int right = m_width - 1 - inset, bottom = m_height - 1 - inset;
    int all = 0, count = 0;
    const auto look = [&](int x, int y) {
        ++all;
        count += least(at(x, y)) >= pure;
    };
    for (int x = inset; x <= right; ++x)
        look(x, inset), look(x, bottom);
    for (int y = inset; y <= bottom; ++y)
        look(inset, y), look(right, y);
    return count >= leastShare * all;
}

// A map has another colour for the land, and white streets. The faintest tints are paper.
bool Sample::isMostlyWhite() const
{
    constexpr double some = 0.2;
    constexpr int step = 16, faint = 235;
    const double share = shareOf([](QRgb pixel) { return least(pixel) >= white; });
    QHash<QRgb, int> others;
    for (const QRgb pixel : m_pixels)
        if (least(pixel) < faint)
            ++others[qRgb(qRed(pixel) / step, qGreen(pixel) / step, qBlue(pixel) / step)];
    return share >= some &&
           std::none_of(others.begin(), others.end(), [&](int one) { return one > share * double(m_pixels.size()); });
}

bool Sample::isOnWhite() const
{
    constexpr double much = 0.4, leastRim = 0.9;
    constexpr int frame = 6; // pixels that a line around it may take
    if (std::min(m_width, m_height) <= 4 * frame || shareOf([](QRgb pixel) { return least(pixel) >= pale; }) < much ||
        !isMostlyWhite())
        return false;
    return hasWhiteRim(0, leastRim) || hasWhiteRim(frame / 2, leastRim) || hasWhiteRim(frame, leastRim);
}

// Away from edges, what is drawn has one colour, or changes in one direction as the key of a map does.
bool Sample::isPhoto() const
{
    constexpr int edge = 40, soft = 2, nearEdge = 3;
    constexpr int side = 32;                           // of a part
    constexpr double mostOfAll = 0.012, ofPart = 0.13; // a small photo counts as well
    Mask edges(m_pixels.size()), textured(m_pixels.size());
    for (int y = 1; y < m_height; ++y)
        for (int x = 1; x < m_width; ++x) {
            const int across = differenceBetween(at(x, y), at(x - 1, y));
            const int down = differenceBetween(at(x, y), at(x, y - 1));
            const auto place = size_t(y * m_width + x);
            edges[place] = std::max(across, down) > edge;
            textured[place] = std::min(across, down) >= soft && least(at(x, y)) < white;
        }
    edges = widened(edges, m_width, nearEdge);
    int all = 0;
    for (int top = 0; top < m_height; top += side)
        for (int left = 0; left < m_width; left += side) {
            int count = 0;
            for (int y = top; y < std::min(top + side, m_height); ++y)
                for (int x = left; x < std::min(left + side, m_width); ++x)
                    count += textured[size_t(y * m_width + x)] && !edges[size_t(y * m_width + x)];
            if (count > ofPart * side * side)
                return true;
            all += count;
        }
    return all > mostOfAll * double(m_pixels.size());
}

// A portrait on a form is so small that it is nearly all edges. It has many soft tones close together, and no white
// between them; letters on a box have few, and a map in many colours has hard edges.
bool Sample::hasSmallPhoto() const
{
    constexpr int side = 24, step = side / 3; // pixels, of a part that lies within it
    constexpr int soft = 40, fewWhite = side * side / 20;
    constexpr int manyTones = 64, shades = 16; // of each channel
    const auto isOfPhoto = [&](int left, int top) {
        std::bitset<shades * shades * shades> tones;
        int whites = 0;
        for (int y = top; y < top + side; ++y)
            for (int x = left + 1; x < left + side; ++x) {
                const QRgb pixel = at(x, y);
                if (least(pixel) >= white && ++whites > fewWhite)
                    return false;
                if (least(pixel) < white && differenceBetween(pixel, at(x - 1, y)) <= soft)
                    tones.set(size_t((qRed(pixel) / shades * shades + qGreen(pixel) / shades) * shades +
                                     qBlue(pixel) / shades));
            }
        return tones.count() >= manyTones;
    };
    for (int top = 0; top + side <= m_height; top += step)
        for (int left = 0; left + side <= m_width; left += step)
            if (isOfPhoto(left, top))
                return true;
    return false;
}

// Black bars that stand side by side on white, and go on straight below.
int Sample::longestRowOfBars(int y) const
{
    constexpr int far = 24, pale = 170;
    const int widest = std::max(8, m_width / 40);
    const auto begins = [&](int x, int row) {
        return most(at(x, row)) < black && most(at(x - 1, row)) >= black && least(at(x - 2, row)) > pale;
    };
    int longest = 0, bars = 0;
    for (int x = 2, last = -widest; x < m_width; ++x)
        if (begins(x, y) && begins(x, y + far / 2) && begins(x, y + far)) {
            bars = x - last <= widest ? bars + 1 : 1;
            longest = std::max(longest, bars);
            last = x;
        }
    return longest;
}

int Sample::darkFrom(QPoint place, QPoint step) const
{
    int length = 0;
    for (; isDark(place); place += step)
        ++length;
    return length;
}

// A square three modules wide, with a gap and a frame of one module each around it, known by its left edge.
std::optional<QPointF> Sample::cornerOfCode(QPoint edge) const
{
    constexpr double smallest = 1.5; // pixels
    constexpr int outermost = 3, gap = 2, fewBlurred = 2;
    const int width = darkFrom(edge, {1, 0}), above = darkFrom(edge, {0, -1}) - 1;
    const int height = above + darkFrom(edge, {0, 1});
    const double module = width / 3.0;
    if (module < smallest || std::abs(height - width) > module)
        return {};
    const QPointF middle(edge.x() + width / 2.0, edge.y() - above + height / 2.0);
    int others = 0;
    for (int down = -outermost; down <= outermost; ++down)
        for (int across = -outermost; across <= outermost; ++across) {
            const bool isGap = std::max(std::abs(down), std::abs(across)) == gap;
            others += isDark({int(middle.x() + across * module), int(middle.y() + down * module)}) == isGap;
        }
    return others <= fewBlurred ? std::optional(middle) : std::nullopt;
}

// However small it is beside other things.
bool Sample::hasSquareCode() const
{
    constexpr size_t corners = 3;
    constexpr double same = 5; // pixels
    std::vector<QPointF> found;
    for (int y = 0; y < m_height; ++y)
        for (int x = 1; x < m_width; ++x)
            if (const auto corner = isDark({x, y}) && !isDark({x - 1, y}) ? cornerOfCode({x, y}) : std::nullopt;
                corner && std::ranges::none_of(
                              found, [&](const QPointF& one) { return (one - *corner).manhattanLength() < same; }))
                found.push_back(*corner);
    return found.size() >= corners;
}

bool Sample::isReadByCameras() const
{
    if (hasSquareCode())
        return true;
    constexpr double muchBlack = 0.1, fewRows = 0.04;
    constexpr int manyBars = 10, far = 24;
    constexpr size_t manySquares = 20;
    const Mask others = withoutSolid([](QRgb pixel) { return most(pixel) < black; });
    if (double(std::ranges::count(others, 0)) > muchBlack * double(others.size())) {
        const BEAUTIFYDOCUMENT::PixelAreas areas = BEAUTIFYDOCUMENT::areasOf(
            {m_width, m_height}, [&](int one, int other) { return others[size_t(one)] == others[size_t(other)]; });
        return areas.sizes.size() > manySquares; // a hill or a wall is one
    }
    int rows = 0;
    for (int y = 0; y + far < m_height; ++y)
        rows += longestRowOfBars(y) >= manyBars;
    return rows > fewRows * m_height;
}

std::vector<QRect> Sample::framesOfInk() const
{
    const BEAUTIFYDOCUMENT::PixelAreas parts = BEAUTIFYDOCUMENT::areasOf({m_width, m_height}, [&](int one, int other) {
        return (least(m_pixels[size_t(one)]) <= ink) == (least(m_pixels[size_t(other)]) <= ink);
    });
    std::vector<QRect> frames(parts.sizes.size());
    for (int y = 0, i = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x, ++i)
            if (least(m_pixels[size_t(i)]) <= ink) {
                QRect& frame = frames[size_t(parts.numbers[size_t(i)])];
                if (frame.isNull())
                    frame = QRect(x, y, 1, 1);
                frame.setLeft(std::min(frame.left(), x));
                frame.setRight(std::max(frame.right(), x));
                frame.setBottom(y);
            }
    return frames;
}

int Sample::countLetters() const
{
    constexpr int lowest = 4, slimmest = 2;        // pixels
    constexpr double highest = 0.12, widest = 0.2; // of the longer side
    const int longer = std::max(m_width, m_height);
    return int(std::ranges::count_if(framesOfInk(), [&](const QRect& frame) {
        return frame.height() >= lowest && frame.height() <= highest * longer && frame.width() >= slimmest &&
               frame.width() <= widest * longer;
    }));
}

// Upright, with fine print and lines across it. Diagrams and plots have higher parts.
bool Sample::isPrintedPage() const
{
    constexpr double upright = 1.15, highest = 0.08; // of its width, of its height
    constexpr int manyLetters = 200;
    return m_height >= upright * m_width && countLetters() >= manyLetters &&
           std::ranges::none_of(framesOfInk(), [&](const QRect& part) { return part.height() > highest * m_height; });
}

bool Sample::isOfThinLines() const
{
    return shareOfSolid([](QRgb pixel) { return least(pixel) <= ink; }) < 0.005;
}

bool Sample::isBlack() const
{
    constexpr int mostColor = 40; // between the channels
    constexpr double few = 0.002;
    return shareOf([](QRgb pixel) { return chromaOf(pixel) > mostColor; }) < few;
}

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
    const int cover = 255 - least(pixel);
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
    const int cover = 255 - least(pixel);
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
    const int lift = 255 - most(ink);
    QRgb light = qRgb(qRed(ink) + lift, qGreen(ink) + lift, qBlue(ink) + lift);
    const float onWhite = drawing::contrast(ink, 0xFFFFFFFF);
    const float wanted = std::max(std::min(clearly, more * onWhite), isOfArea(ink) ? 0 : std::min(inLetters, onWhite));
    const auto paler = [](int channel) { return channel + int(std::ceil((255 - channel) * step)); };
    while (drawing::contrast(light, m_ground) < wanted && least(light) < 255)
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
            if (least(pixel) < 255 - noise && isSame(-wide, 0) && isSame(wide, 0) && isSame(0, -wide) &&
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
    constexpr double mostPixels = 4e6; // more can't be seen
    const double pixels = double(picture.width()) * picture.height();
    const QImage source = pixels > mostPixels ? picture.scaled(picture.size() * std::sqrt(mostPixels / pixels),
                                                               Qt::KeepAspectRatio, Qt::SmoothTransformation)
                                              : picture;
    QImage flat(source.size(), QImage::Format_RGB32);
    flat.fill(Qt::white);
    QPainter(&flat).drawImage(0, 0, source);
    QImage dark(source.size(), QImage::Format_ARGB32);
    const double scale = double(source.width()) / picture.width(); // it stays as large in points
    dark.setDotsPerMeterX(qRound(picture.dotsPerMeterX() * scale));
    dark.setDotsPerMeterY(qRound(picture.dotsPerMeterY() * scale));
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
            changed += least(pixel) < faint &&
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

static constexpr int fewLetters = 8;

bool isPhoto(const QImage& picture)
{
    return Sample(picture).isPhoto();
}

bool isFigureInColors(const QImage& picture)
{
    const Sample sample(picture);
    return !sample.isBlack() && !sample.isPhoto() && !sample.isReadByCameras() && sample.countLetters() < fewLetters;
}

bool isSquareCode(const QImage& picture)
{
    return isInBlackInk(picture) && Sample(picture).hasSquareCode();
}

// A logo in its own colours is no drawing, nor is a figure without a word, unless it is black.
bool isDrawnOnWhite(const Shape& picture, const QImage& shown)
{
    constexpr double large = 0.1; // of the page
    if (shown.isNull())
        return false;
    const Sample sample(shown);
    if (!sample.isOnWhite() || sample.isPhoto() || sample.hasSmallPhoto() || sample.isReadByCameras() ||
        sample.isPrintedPage())
        return false;
    const QSizeF page = picture.page().size();
    const bool isLarge = picture.width() * picture.height() >= large * page.width() * page.height();
    return sample.isBlack() || (isLarge && (sample.countLetters() >= fewLetters || sample.isOfThinLines()));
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
    return !former.isNull() && showPixels(formula, turnedDark(former, ground, Letters::Bolder));
}

bool turnDrawingDark(Shape& picture, QRgb ground)
{
    const QImage part = shownDrawing(picture);
    if (part.isNull() || isLogoOfDeck(picture) || !isDrawnOnWhite(picture, part) || hidesSomething(picture) ||
        !staysClean(part, ground, picture.drawing().isEmbeddedObject()))
        return false;
    const PictureAtomPtr atom = BEAUTIFYDOCUMENT::shownPictureOf(picture.drawing()).blip().blipAtom();
    const QImage former = wholeImage(*atom), turned = turnedDark(former, ground, Letters::Bolder);
    const bool isWhitened = former.size() == turned.size() && whitensColoredLines(onWhite(former), turned);
    return !isWhitened && showPixels(picture, turned);
}

} // namespace theme_color
