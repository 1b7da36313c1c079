#include "zenpando/theme/colour/engine/pictures/light_logos.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/cutouts.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <bitset>
#include <optional>
#include <span>

using BEAUTIFYDOCUMENT::differenceBetween;

namespace theme_color
{

namespace
{

constexpr QRgb white = 0xFFFFFFFF, black = 0xFF000000;

bool isClear(QRgb pixel)
{
    constexpr int seen = 20;
    return qAlpha(pixel) < seen;
}

// As an orange, on which the blue part of a sign is seen. In the dark they are hardly told apart, and on white all inks
// have to be dark enough.
bool tellsHues(QRgb ground)
{
    constexpr float leastLuminance = 0.1f;
    return BEAUTIFYDOCUMENT::isColored(ground) && drawing::relativeLuminance(ground) >= leastLuminance;
}

// The contrast that the colours of a logo need.
struct Needs {
    float sign;
    float words;
    bool areWordsAsBefore = false; // they stand out as much as on white or black, when they don't reach it
    bool isSignApart = false;      // also where it has the colour of the words
    bool isGreyAsBefore = false;   // a sign in black or grey, which has no hue to keep
};

// From the best: what is seen stays as it is, and white within a colour is seen the better, the darker that remains.
constexpr float justSeen = 2.5f, mildest = 2.6f; // soft edges need a little more
constexpr Needs waysToTurn[] = {{0, drawing::readableContrast, true},
                                {0, drawing::readableContrast, true, true},
                                {justSeen, drawing::readableContrast, true, true},
                                {mildest, drawing::readableContrast, true, true},
                                {drawing::visibleContrast, drawing::readableContrast, true, true},
                                {0, drawing::readableContrast},
                                {drawing::visibleContrast, drawing::readableContrast, true},
                                {drawing::visibleContrast, drawing::readableContrast}};

// Parts that touch each other in several colours, as on a pencil, can't all be as light as words: a sign would melt
// into the bright ones that it has.
constexpr Needs mildWays[] = {{mildest, drawing::readableContrast, false, true},
                              {0, drawing::visibleContrast},
                              {drawing::visibleContrast, drawing::visibleContrast}};

// The sign only needs to be seen. All others have to be read, and their colours with them.
class LogoInks
{
public:
    LogoInks(const QImage& logo, QRgb ground, QRgb end = white);

    QImage turned(const QImage& logo, const Needs& needs) const;
    bool hasWords() const { return m_areRead.any(); }
    bool isSignGrey() const { return m_isSignGrey; } // without the coloured edges that some letters have

private:
    static constexpr int bits = 5; // of each channel tell inks apart
    static size_t numberOf(QRgb ink);
    bool partsLinesOfSign(const QImage& logo) const;
    bool holdsWordsInItsInk(const QImage& logo) const;
    QRgb inkFor(QRgb ink, bool isRead, const Needs& needs) const;

    QRgb m_ground;
    QRgb m_end;         // towards which inks turn
    QRgb m_formerPaper; // on which they are seen as they are
    std::bitset<size_t(1) << (3 * bits)> m_areRead;
    std::vector<bool> m_isSign; // by pixel
    bool m_isSignGrey = false;
    bool m_isSignRead = false; // as a whole: it shares its inks with the words
    bool m_isPartOfName = false;
};

// Squares that are as large as the largest part, if that is one. No letter fills its frame, but for those like bars.
static void addSquares(const BEAUTIFYDOCUMENT::PixelAreas& parts, const std::vector<int>& sizes, size_t largest,
                       int width, std::vector<bool>& isOfSign)
{
    constexpr double nearlyAll = 0.85, asLarge = 0.8;
    std::vector<QRect> frames(sizes.size());
    for (size_t i = 0; i < parts.numbers.size(); ++i)
        frames[size_t(parts.numbers[i])] |= QRect(int(i) % width, int(i) / width, 1, 1);
    const auto isSquare = [&](size_t part) {
        const int longer = std::max(frames[part].width(), frames[part].height());
        return sizes[part] >= nearlyAll * longer * longer;
    };
    for (size_t part = 0; part < sizes.size() && isSquare(largest); ++part)
        if (sizes[part] >= asLarge * sizes[largest] && isSquare(part))
            isOfSign[part] = true;
}

// By part: the largest, and others of its ink that stand beside it like bars, where a name has another ink.
static std::vector<bool> partsOfSign(const BEAUTIFYDOCUMENT::PixelAreas& parts, const QRgb* pixels, int width)
{
    constexpr double asLarge = 0.4, speck = 0.02; // of the largest
    std::vector<QRgb> inks(parts.sizes.size());   // somewhere in their middle
    std::vector<int> sizes(parts.sizes.size());   // none for what is clear
    for (size_t i = 0; i < parts.numbers.size(); ++i)
        if (const auto part = size_t(parts.numbers[i]);
            !isClear(pixels[i]) && ++sizes[part] == (parts.sizes[part] + 1) / 2)
            inks[part] = pixels[i] | black;
    const auto largest = size_t(std::ranges::max_element(sizes) - sizes.begin());
    std::vector<bool> isAlike(sizes.size());
    int alike = 0, others = 0;
    for (size_t part = 0; part < sizes.size(); ++part) {
        const bool isInItsInk = differenceBetween(inks[part], inks[largest]) <= noise;
        isAlike[part] = isInItsInk && sizes[part] >= asLarge * sizes[largest];
        alike += isAlike[part];
        others += !isInItsInk && sizes[part] >= speck * sizes[largest];
    }
    if (others <= alike)
        isAlike.assign(sizes.size(), false);
    isAlike[largest] = true;
    addSquares(parts, sizes, largest, width, isAlike);
    return isAlike;
}

LogoInks::LogoInks(const QImage& logo, QRgb ground, QRgb end)
    : m_ground(ground)
    , m_end(end)
    , m_formerPaper(end == white ? white : black)
{
    constexpr double few = 0.05;
    const auto* pixels = reinterpret_cast<const QRgb*>(logo.constBits());
    const BEAUTIFYDOCUMENT::PixelAreas parts = BEAUTIFYDOCUMENT::areasOf(
        logo.size(), [&](int one, int other) { return isClear(pixels[one]) == isClear(pixels[other]); });
    const std::vector<bool> isOfSign = partsOfSign(parts, pixels, logo.width());
    int all = 0, colored = 0; // of the sign
    m_isSign.resize(parts.numbers.size());
    for (size_t i = 0; i < parts.numbers.size(); ++i) {
        if (isClear(pixels[i]))
            continue;
        m_isSign[i] = isOfSign[size_t(parts.numbers[i])];
        all += m_isSign[i];
        colored += m_isSign[i] && BEAUTIFYDOCUMENT::isColored(pixels[i]);
        if (!m_isSign[i])
            m_areRead.set(numberOf(pixels[i]));
    }
    m_isSignGrey = colored < few * all;
    m_isSignRead = partsLinesOfSign(logo);
    m_isPartOfName = holdsWordsInItsInk(logo);
}

// Such as the first letter of a name, drawn out to a sign: the name would be in patches.
bool LogoInks::holdsWordsInItsInk(const QImage& logo) const
{
    constexpr double some = 0.05; // of the sign
    const auto* pixels = reinterpret_cast<const QRgb*>(logo.constBits());
    const int width = logo.width();
    QRect frame;
    std::bitset<size_t(1) << (3 * bits)> inks;
    int all = 0, words = 0;
    for (size_t at = 0; at < m_isSign.size(); ++at)
        if (m_isSign[at]) {
            frame |= QRect(int(at) % width, int(at) / width, 1, 1);
            inks.set(numberOf(pixels[at]));
            ++all;
        }
    for (size_t at = 0; at < m_isSign.size(); ++at)
        words += !m_isSign[at] && !isClear(pixels[at]) && inks.test(numberOf(pixels[at])) &&
                 frame.contains(int(at) % width, int(at) / width);
    return words > some * all;
}

// Along a soft line some inks are those of words, and those beside them aren't.
bool LogoInks::partsLinesOfSign(const QImage& logo) const
{
    constexpr int alike = 24;
    constexpr double few = 0.02;
    const auto* pixels = reinterpret_cast<const QRgb*>(logo.constBits());
    const size_t width = size_t(logo.width());
    int all = 0, parted = 0;
    for (size_t at = 0; at + width < m_isSign.size(); ++at)
        for (const size_t next : {at + 1, at + width})
            if (m_isSign[at] && m_isSign[next] && differenceBetween(pixels[at], pixels[next]) <= alike) {
                ++all;
                parted += m_areRead.test(numberOf(pixels[at])) != m_areRead.test(numberOf(pixels[next]));
            }
    return parted > few * all;
}

size_t LogoInks::numberOf(QRgb ink)
{
    constexpr int rest = 8 - bits;
    return size_t(qRed(ink) >> rest << 2 * bits | qGreen(ink) >> rest << bits | qBlue(ink) >> rest);
}

QImage LogoInks::turned(const QImage& logo, const Needs& needs) const
{
    QImage light = logo;
    QRgb last = 0, ofLast = 0;
    bool wasRead = false;
    size_t at = 0;
    for (int y = 0; y < light.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(light.scanLine(y));
        std::transform(line, line + light.width(), line, [&](QRgb pixel) {
            const bool isOfSign = m_isSign[at++], isApart = isOfSign && needs.isSignApart && !m_isPartOfName;
            if (isClear(pixel))
                return pixel;
            const QRgb opaque = pixel | 0xFF000000;
            const bool isRead = !isApart && ((isOfSign && m_isSignRead) || m_areRead.test(numberOf(opaque)));
            if (opaque != last || isRead != wasRead) {
                last = opaque;
                wasRead = isRead;
                ofLast = inkFor(opaque, isRead, needs);
            }
            return (ofLast & 0xFFFFFF) | (pixel & 0xFF000000);
        });
    }
    return light;
}

// The small grey line below a name: light letters look thinner than dark ones, and have no hue by which to be seen.
float contrastOfGreyLine(QRgb ink, QRgb formerPaper)
{
    constexpr float more = 2, clearly = 9;
    return BEAUTIFYDOCUMENT::isColored(ink) ? 0 : std::min(clearly, more * drawing::contrast(ink, formerPaper));
}

bool isSeenByHue(QRgb ink, QRgb ground)
{
    constexpr float otherHue = 0.15f;
    return tellsHues(ground) && BEAUTIFYDOCUMENT::isColored(ink) && drawing::difference(ink, ground) >= otherHue;
}

QRgb LogoInks::inkFor(QRgb ink, bool isRead, const Needs& needs) const
{
    if (!isRead && isSeenByHue(ink, m_ground))
        return ink;
    const bool isAsBefore = isRead ? needs.areWordsAsBefore : needs.isGreyAsBefore && !BEAUTIFYDOCUMENT::isColored(ink);
    const float needed =
        std::max(isRead ? needs.words : needs.sign, isAsBefore ? contrastOfGreyLine(ink, m_formerPaper) : 0);
    if (drawing::contrast(ink, m_ground) >= needed)
        return ink;
    const float wanted = isAsBefore ? std::max(needed, drawing::contrast(ink, m_formerPaper)) : needed;
    return inkTowards(m_end, ink, m_ground, wanted);
}

// Where one shade runs into the next, some inks would be light enough and others not: stripes.
bool tearsShades(const QImage& former, const QImage& now)
{
    constexpr int alike = 8, apart = 24; // of 255
    constexpr double few = 0.003;
    int all = 0, torn = 0;
    const auto compare = [&](const QPoint& one, const QPoint& other) {
        const QRgb was = former.pixel(one), next = former.pixel(other);
        if (isClear(was) || isClear(next) || differenceBetween(was, next) > alike)
            return;
        ++all;
        torn += differenceBetween(now.pixel(one), now.pixel(other)) > apart;
    };
    for (int y = 1; y < former.height(); ++y)
        for (int x = 1; x < former.width(); ++x) {
            compare({x, y}, {x - 1, y});
            compare({x, y}, {x, y - 1});
        }
    return torn > few * all;
}

// Some are cut close to their ink.
bool isOnWhite(const QImage& logo)
{
    constexpr double much = 0.4;
    int all = 0, count = 0;
    const auto look = [&](int x, int y) {
        const QRgb pixel = logo.pixel(x, y);
        ++all;
        count += qAlpha(pixel) == 255 && differenceBetween(pixel, white) <= noise;
    };
    for (int x = 0; x < logo.width(); ++x) {
        look(x, 0);
        look(x, logo.height() - 1);
    }
    for (int y = 0; y < logo.height(); ++y) {
        look(0, y);
        look(logo.width() - 1, y);
    }
    return count >= much * all;
}

// Grey that no stronger ink is beside, however uneven: files of large pages lose details.
Mask unevenShadowsOf(const QImage& logo)
{
    constexpr int softEdge = 1, strong = 130, color = 40; // pixels, of 255
    const auto* pixels = reinterpret_cast<const QRgb*>(logo.constBits());
    Mask ink(size_t(logo.width()) * size_t(logo.height()));
    std::transform(pixels, pixels + ink.size(), ink.begin(), [](QRgb pixel) {
        return differenceBetween(pixel, white) > strong || BEAUTIFYDOCUMENT::chromaOf(pixel) > color;
    });
    Mask shadows = widened(ink, logo.width(), softEdge);
    std::ranges::transform(shadows, shadows.begin(), [](char isNearInk) { return !isNearInk; });
    return shadows;
}

// Without the soft shadow, which would be a bright blot in the dark.
QImage inkWithoutShadow(const QImage& logo, Shades shades)
{
    QImage ink = withoutColor(logo, white, Pale::IsThinInk);
    const Mask around = shades == Shades::AreDrawn ? unevenShadowsOf(logo) : softSurroundingsOf(logo);
    auto* pixels = reinterpret_cast<QRgb*>(ink.bits());
    for (size_t at = 0; at < around.size(); ++at)
        if (around[at])
            pixels[at] = 0;
    return ink;
}

} // namespace

QRgb inkTowards(QRgb end, QRgb ink, QRgb ground, float wanted)
{
    const int step = end == white ? 4 : -4;
    const auto stepped = [&](int channel) { return std::clamp(channel + step, 0, 255); };
    while (drawing::contrast(ink, ground) < wanted && ink != end)
        ink = qRgb(stepped(qRed(ink)), stepped(qGreen(ink)), stepped(qBlue(ink)));
    return ink;
}

bool turnLogoLight(Shape& logo, QRgb formerGround, QRgb ground, Shades shades)
{
    const QImage former = pixelsOfLogo(logo);
    if (former.isNull() || (shades == Shades::MayBePhoto && isPhoto(former)))
        return false;
    const auto isLost = [&](const PictureOnGround& now) { // fine strokes within a drawing may be
        const PictureOnGround before{former, formerGround};
        return shades == Shades::AreDrawn
                   ? losesInk(before, now)
                   : losesParts(before, now, tellsHues(ground) ? PartsOf::Drawing : PartsOf::Logo);
    };
    const auto turn = [&](const QImage& ink, const LogoInks& inks, std::span<const Needs> ways) {
        for (Needs needs : ways) {
            if (shades == Shades::AreDrawn && needs.sign > 0) // it would lose its shades
                continue;
            for (const bool isGreyAsBefore : {true, false}) {
                needs.isGreyAsBefore = isGreyAsBefore && (inks.isSignGrey() || shades == Shades::AreDrawn);
                if (const QImage light = inks.turned(ink, needs); !isLost({light, ground}) && !tearsShades(ink, light))
                    return light == former || showPixels(logo, light);
            }
        }
        return false;
    };
    const QImage ink = isOnWhite(former) ? inkWithoutShadow(former, shades) : former;
    const LogoInks inks(ink, ground);
    if (turn(ink, inks, waysToTurn))
        return true;
    // In the light that its words need, white in its sign can't be seen: the page shows through there.
    return (inks.hasWords() && turn(withoutColor(onWhite(former), white, Pale::IsThinInk), inks, waysToTurn)) ||
           turn(ink, inks, mildWays);
}

bool turnLogoDark(Shape& logo, QRgb formerGround, QRgb ground)
{
    constexpr Needs ways[] = {{0, drawing::readableContrast, true, true},
                              {mildest, drawing::readableContrast, true, true},
                              {drawing::visibleContrast, drawing::readableContrast, true, true},
                              {drawing::visibleContrast, drawing::readableContrast}};
    const QImage former = hasClearedWhite(logo.drawing().picture().blip()) ? QImage() : pixelsOfLogo(logo);
    if (former.isNull() || isPhoto(former))
        return false;
    const LogoInks inks(former, ground, black);
    return std::ranges::any_of(ways, [&](const Needs& needs) {
        const QImage dark = inks.turned(former, needs);
        return !losesParts({former, formerGround}, {dark, ground}, PartsOf::Drawing) && showPixels(logo, dark);
    });
}

bool meltsInto(const Shape& logo, QRgb ground)
{
    const std::optional<QRgb> rim = colorOfRim(pixelsOfLogo(logo));
    return rim && differenceBetween(*rim, ground) <= noise;
}

bool clearGroundOfLogo(Shape& logo, QRgb ground)
{
    const QImage former = pixelsOfLogo(logo);
    const std::optional<QRgb> rim = colorOfRim(former);
    if (!rim || differenceBetween(*rim, ground) <= noise)
        return false;
    const QImage ink = withoutColor(former, *rim);
    return !losesParts({former, *rim}, {ink, ground}) && showPixels(logo, ink);
}

} // namespace theme_color
