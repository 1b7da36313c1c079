/*
 * Lays a picture on white, shrinks it to at most 800 pixels a side and judges from its pixels what
 * kind of picture it is: drawn on white, a photo, a code for cameras, a printed page, thin lines
 * or black ink. The constructor fills the pixels, row by row, and their width and height; the
 * questions only read them and can be asked in any order. Limits in pixels hold for this smaller
 * copy, not for the picture itself. Larger questions combine smaller ones, such as the white rim,
 * solid areas or frames around ink.
 */
#include "zenpando/theme/colour/engine/pictures/drawing_sample.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"

#include <QHash>
#include <QPainter>

#include <bitset>
#include <cmath>

using BEAUTIFYDOCUMENT::chromaOf;
using BEAUTIFYDOCUMENT::differenceBetween;
using BEAUTIFYDOCUMENT::weakestChannel;

namespace theme_color
{

int strongestChannel(QRgb pixel)
{
    // Black is low even here, while pure blue has 255. The weakest channel couldn't tell them
    // apart, as it is 0 for both.
    return std::max({qRed(pixel), qGreen(pixel), qBlue(pixel)});
}

DrawingSample::DrawingSample(const QImage& picture)
{
    constexpr int longest = 800;
    // A picture of 2700 by 1800 becomes 800 by 533. One of 3000 by 2 would get a height of 0, so
    // each side is kept at 1 or more.
    const QSize size = picture.width() <= longest && picture.height() <= longest
                           ? picture.size()
                           : picture.size().scaled(longest, longest, Qt::KeepAspectRatio).expandedTo({1, 1});
    // Clear parts come to lie on white and count as paper from here on.
    QImage flat(size, QImage::Format_RGB32);
    flat.fill(Qt::white);
    QPainter(&flat).drawImage(0, 0, picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    // Pixels of this format take 4 bytes, so lines have no padding and the whole image can be read
    // as one run.
    const auto* bits = reinterpret_cast<const QRgb*>(flat.constBits());
    m_pixels.assign(bits, bits + size.width() * size.height());
    m_width = size.width();
    m_height = size.height();
}

// Zero in the mask means the inside of a solid area of the pixels meant. The others are widened
// over them, by 3 pixels at a size of 800 and by at least 1, which swallows thin lines and
// letters.
template<class IsMeant>
Mask DrawingSample::withoutSolid(IsMeant isMeant) const
{
    Mask others(m_pixels.size());
    std::ranges::transform(m_pixels, others.begin(), [&](QRgb pixel) { return !isMeant(pixel); });
    return widened(others, m_width, std::max(1, std::max(m_width, m_height) / 250));
}

bool DrawingSample::hasWhiteRim(int inset, double leastShare) const
{
    constexpr int pure = 250; // paper that was scanned isn't
    // The inset has to leave some picture inside it. A rim of 600 by 400 is 2000 looks, corners
    // counted twice, so a share of 0.9 lets 200 of them be something else.
    const int right = m_width - 1 - inset, bottom = m_height - 1 - inset;
    int all = 0, count = 0;
    const auto look = [&](int x, int y) {
        ++all;
        count += weakestChannel(at(x, y)) >= pure;
    };
    for (int x = inset; x <= right; ++x)
        look(x, inset), look(x, bottom);
    for (int y = inset; y <= bottom; ++y)
        look(inset, y), look(right, y);
    return count >= leastShare * all;
}

// A map has another colour for the land, and white streets. The faintest tints are paper.
bool DrawingSample::isMostlyWhite() const
{
    constexpr double some = 0.2;
    constexpr int step = 16, faint = 235;
    const double share = shareOf([](QRgb pixel) { return weakestChannel(pixel) >= white; });
    QHash<QRgb, int> others;
    // Similar shades are counted together: each channel is cut to 16 levels, and the three levels
    // packed as a colour serve as the key.
    for (const QRgb pixel : m_pixels)
        if (weakestChannel(pixel) < faint)
            ++others[qRgb(qRed(pixel) / step, qGreen(pixel) / step, qBlue(pixel) / step)];
    // White needs a fifth of the picture, and no group of shades may exceed it. A plan with 29%
    // white and rooms of 17% each passes; a map with 30% white and 45% of one green doesn't.
    return share >= some &&
           std::none_of(others.begin(), others.end(), [&](int one) { return one > share * double(m_pixels.size()); });
}

bool DrawingSample::isOnWhite() const
{
    constexpr double much = 0.4, leastRim = 0.9;
    constexpr int frame = 6; // pixels that a line around it may take
    // Comes first because the rims below are looked at up to 6 pixels inside, which a picture of
    // 24 pixels or less hardly has.
    if (std::min(m_width, m_height) <= 4 * frame ||
        shareOf([](QRgb pixel) { return weakestChannel(pixel) >= pale; }) < much || !isMostlyWhite())
        return false;
    // One white rim of the three is enough. A line of 2 pixels around the picture spoils the
    // outermost, but the one 3 pixels inside is white again.
    return hasWhiteRim(0, leastRim) || hasWhiteRim(frame / 2, leastRim) || hasWhiteRim(frame, leastRim);
}

// Away from edges, what is drawn has one colour, or changes in one direction as the key of a map does.
bool DrawingSample::isPhoto() const
{
    constexpr int edge = 40, soft = 2, nearEdge = 3;
    constexpr int side = 32;                           // of a part
    constexpr double mostOfAll = 0.012, ofPart = 0.13; // a small photo counts as well
    Mask edges(m_pixels.size()), textured(m_pixels.size());
    // Starts at 1, as each pixel is compared with the one to its left and the one above. The first
    // row and column stay unmarked.
    for (int y = 1; y < m_height; ++y)
        for (int x = 1; x < m_width; ++x) {
            const int across = differenceBetween(at(x, y), at(x - 1, y));
            const int down = differenceBetween(at(x, y), at(x, y - 1));
            const auto place = size_t(y * m_width + x);
            edges[place] = std::max(across, down) > edge;
            // Taking the smaller change leaves out gradients: one that runs across doesn't change
            // downwards and gives 0.
            textured[place] = std::min(across, down) >= soft && weakestChannel(at(x, y)) < white;
        }
    // Lines and letters have soft pixels beside them, which would otherwise pass for texture.
    edges = widened(edges, m_width, nearEdge);
    int all = 0;
    for (int top = 0; top < m_height; top += side)
        for (int left = 0; left < m_width; left += side) {
            int count = 0;
            for (int y = top; y < std::min(top + side, m_height); ++y)
                for (int x = left; x < std::min(left + side, m_width); ++x)
                    count += textured[size_t(y * m_width + x)] && !edges[size_t(y * m_width + x)];
            // A full part has 1024 pixels, so 134 textured ones decide it at once. Parts cut off
            // by the border have to reach the same number.
            if (count > ofPart * side * side)
                return true;
            all += count;
        }
    // Catches texture that is spread thinly over many parts: at 800 by 600 it takes more than 5760
    // pixels.
    return all > mostOfAll * double(m_pixels.size());
}

// A portrait on a form is so small that it is nearly all edges. It has many soft tones close together, and no white
// between them; letters on a box have few, and a map in many colours has hard edges.
bool DrawingSample::hasSmallPhoto() const
{
    constexpr int side = 24, step = side / 3; // pixels, of a part that lies within it
    constexpr int soft = 40, fewWhite = side * side / 20;
    constexpr int manyTones = 64, shades = 16; // of each channel
    // Collects the different soft tones of one part and gives up at the 29th white pixel. It
    // starts one column in, so that the left neighbour is still inside the part.
    const auto isOfPhoto = [&](int left, int top) {
        std::bitset<shades * shades * shades> tones;
        int whites = 0;
        for (int y = top; y < top + side; ++y)
            for (int x = left + 1; x < left + side; ++x) {
                const QRgb pixel = at(x, y);
                if (weakestChannel(pixel) >= white && ++whites > fewWhite)
                    return false;
                // Tones next to a hard edge don't count. Each channel has 16 levels of 16, so
                // (100, 50, 20) gives levels 6, 3 and 1 and sets bit 1585.
                if (weakestChannel(pixel) < white && differenceBetween(pixel, at(x - 1, y)) <= soft)
                    tones.set(size_t((qRed(pixel) / shades * shades + qGreen(pixel) / shades) * shades +
                                     qBlue(pixel) / shades));
            }
        return tones.count() >= manyTones;
    };
    // Parts overlap, moving by 8 pixels, so that a portrait is found wherever it lies. A picture
    // smaller than 24 either way has no part and gives false.
    for (int top = 0; top + side <= m_height; top += step)
        for (int left = 0; left + side <= m_width; left += step)
            if (isOfPhoto(left, top))
                return true;
    return false;
}

// Black bars that stand side by side on white, and go on straight below.
int DrawingSample::longestRowOfBars(int y) const
{
    constexpr int far = 24, pale = 170;
    const int widest = std::max(8, m_width / 40);
    // One blurred pixel may lie between the white and the bar, which is why the light one is
    // sought two to the left.
    const auto begins = [&](int x, int row) {
        return strongestChannel(at(x, row)) < black && strongestChannel(at(x - 1, row)) >= black &&
               weakestChannel(at(x - 2, row)) > pale;
    };
    int longest = 0, bars = 0;
    // The bar has to begin in the same column in three rows, 12 apart, so the caller keeps y + 24
    // inside the picture. With last at -widest the first bar always starts a row of its own.
    for (int x = 2, last = -widest; x < m_width; ++x)
        if (begins(x, y) && begins(x, y + far / 2) && begins(x, y + far)) {
            bars = x - last <= widest ? bars + 1 : 1;
            longest = std::max(longest, bars);
            last = x;
        }
    return longest;
}

int DrawingSample::darkFrom(QPoint place, QPoint step) const
{
    int length = 0;
    // Counts the first pixel too and has no limit of its own: it relies on isDark to say no beyond
    // the picture.
    for (; isDark(place); place += step)
        ++length;
    return length;
}

// A square three modules wide, with a gap and a frame of one module each around it, known by its left edge.
std::optional<QPointF> DrawingSample::cornerOfCode(QPoint edge) const
{
    constexpr double smallest = 1.5; // pixels
    constexpr int outermost = 3, gap = 2, fewBlurred = 2;
    // The edge may be at any height of the square. Of 12 rows with the edge in the sixth, 5 lie
    // above and 7 are counted downwards with the edge itself, which is why one is taken off above.
    const int width = darkFrom(edge, {1, 0}), above = darkFrom(edge, {0, -1}) - 1;
    const int height = above + darkFrom(edge, {0, 1});
    const double module = width / 3.0;
    if (module < smallest || std::abs(height - width) > module)
        return {};
    const QPointF middle(edge.x() + width / 2.0, edge.y() - above + height / 2.0);
    int others = 0;
    // Looks at 49 points, one module apart. Those two modules from the middle must be light and
    // the rest dark; up to two may be wrong.
    for (int down = -outermost; down <= outermost; ++down)
        for (int across = -outermost; across <= outermost; ++across) {
            const bool isGap = std::max(std::abs(down), std::abs(across)) == gap;
            others += isDark({int(middle.x() + across * module), int(middle.y() + down * module)}) == isGap;
        }
    return others <= fewBlurred ? std::optional(middle) : std::nullopt;
}

// However small it is beside other things.
bool DrawingSample::hasSquareCode() const
{
    constexpr size_t corners = 3;
    constexpr double same = 5; // pixels
    std::vector<QPointF> found;
    // Each row of a square finds the same middle again, so middles closer than 5 pixels to a known
    // one are dropped. Three different ones make a code, wherever they lie.
    for (int y = 0; y < m_height; ++y)
        for (int x = 1; x < m_width; ++x)
            if (const auto corner = isDark({x, y}) && !isDark({x - 1, y}) ? cornerOfCode({x, y}) : std::nullopt;
                corner && std::ranges::none_of(
                              found, [&](const QPointF& one) { return (one - *corner).manhattanLength() < same; }))
                found.push_back(*corner);
    return found.size() >= corners;
}

bool DrawingSample::isReadByCameras() const
{
    if (hasSquareCode())
        return true;
    constexpr double muchBlack = 0.1, fewRows = 0.04;
    constexpr int manyBars = 10, far = 24;
    constexpr size_t manySquares = 20;
    const Mask others = withoutSolid([](QRgb pixel) { return strongestChannel(pixel) < black; });
    // With more than a tenth in solid black the number of areas decides, and bars are no longer
    // looked for. Both black areas and those between them are counted.
    if (double(std::ranges::count(others, 0)) > muchBlack * double(others.size())) {
        const BEAUTIFYDOCUMENT::PixelAreas areas = BEAUTIFYDOCUMENT::areasOf(
            {m_width, m_height}, [&](int one, int other) { return others[size_t(one)] == others[size_t(other)]; });
        return areas.sizes.size() > manySquares; // a hill or a wall is one
    }
    int rows = 0;
    // Ten bars in one line could be letters, so more than 4% of the lines need them: at a height
    // of 400, at least 17.
    for (int y = 0; y + far < m_height; ++y)
        rows += longestRowOfBars(y) >= manyBars;
    return rows > fewRows * m_height;
}

std::vector<QRect> DrawingSample::framesOfInk() const
{
    // Paper gets areas and numbers as well. Their frames stay null, with a height of 0, so the
    // callers' limits pass over them.
    const BEAUTIFYDOCUMENT::PixelAreas parts = BEAUTIFYDOCUMENT::areasOf({m_width, m_height}, [&](int one, int other) {
        return (weakestChannel(m_pixels[size_t(one)]) <= ink) == (weakestChannel(m_pixels[size_t(other)]) <= ink);
    });
    std::vector<QRect> frames(parts.sizes.size());
    for (int y = 0, i = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x, ++i)
            if (weakestChannel(m_pixels[size_t(i)]) <= ink) {
                QRect& frame = frames[size_t(parts.numbers[size_t(i)])];
                // Rows are read downwards, so the first pixel of an area fixes its top and the
                // current row is always its bottom. Only left and right have to be compared.
                if (frame.isNull())
                    frame = QRect(x, y, 1, 1);
                frame.setLeft(std::min(frame.left(), x));
                frame.setRight(std::max(frame.right(), x));
                frame.setBottom(y);
            }
    return frames;
}

int DrawingSample::countLetters() const
{
    constexpr int lowest = 4, slimmest = 2;        // pixels
    constexpr double highest = 0.12, widest = 0.2; // of the longer side
    const int longer = std::max(m_width, m_height);
    // At 800 pixels a letter is 4 to 96 high and 2 to 160 wide. That leaves out specks, axes and
    // long lines; letters that touch count as one.
    return int(std::ranges::count_if(framesOfInk(), [&](const QRect& frame) {
        return frame.height() >= lowest && frame.height() <= highest * longer && frame.width() >= slimmest &&
               frame.width() <= widest * longer;
    }));
}

// Upright, with fine print and lines across it. Diagrams and plots have higher parts.
bool DrawingSample::isPrintedPage() const
{
    constexpr double upright = 1.15, highest = 0.08; // of its width, of its height
    constexpr int manyLetters = 200;
    // A page of 560 by 800 is upright enough, since 644 would do. A single part higher than 64
    // pixels, such as an axis, makes it no page.
    return m_height >= upright * m_width && countLetters() >= manyLetters &&
           std::ranges::none_of(framesOfInk(), [&](const QRect& part) { return part.height() > highest * m_height; });
}

bool DrawingSample::isOfThinLines() const
{
    // Strokes leave hardly any solid ink, while a filled bar does: in 600 by 400 pixels, 1200 of
    // them are already too many.
    return shareOfSolid([](QRgb pixel) { return weakestChannel(pixel) <= ink; }) < 0.005;
}

bool DrawingSample::isBlack() const
{
    constexpr int mostColor = 40; // between the channels
    constexpr double few = 0.002;
    // A few coloured pixels are forgiven, fewer than 480 in 600 by 400. Grey has no chroma and
    // counts as black here, and so does an empty white picture.
    return shareOf([](QRgb pixel) { return chromaOf(pixel) > mostColor; }) < few;
}

} // namespace theme_color
