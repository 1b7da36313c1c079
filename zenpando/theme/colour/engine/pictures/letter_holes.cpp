/*
 * Finds white that belongs to letters by splitting the figure into connected pieces of pixels that
 * aren't fully clear and judging each piece as a whole. The first pass over the pixels finds the
 * ink, the frame and the thickest stroke of each piece. The two passes after it compare pixels
 * with those results, so they must run later. A white pixel is then marked if its piece passes as
 * letters.
 */
#include "zenpando/theme/colour/engine/pictures/letter_holes.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/pixel_areas.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"

#include <QRect>

#include <algorithm>
#include <vector>

using BEAUTIFYDOCUMENT::areasOf;
using BEAUTIFYDOCUMENT::differenceBetween;
using BEAUTIFYDOCUMENT::PixelAreas;

namespace theme_color
{

namespace
{

constexpr QRgb white = 0xFFFFFFFF;

struct Piece {
    QRect frame;
    QRgb ink = white;
    int strength = 0;                     // of its ink, from white
    int inked = 0, holes = 0, others = 0; // pixels; in other inks
    int widest = 0;                       // square that its strokes hold
    int deep = 0;                         // pixels of ink farther within it, as between the letters on a badge

    // With 600 pixels of ink in a frame of 50 by 60, up to 1799 white ones, 18 in other inks, 60
    // deep ones and a stroke of 17 pass. A piece without white fails, and so does one without ink.
    bool isOfLetters() const
    {
        constexpr double few = 0.03, some = 0.1; // of its ink; the bar of a B is deep
        constexpr double thickest = 0.35;        // of its lower side
        constexpr int widestO = 3;               // times its ink, in thin letters
        return holes > 0 && holes < widestO * inked && others <= few * inked && deep <= some * inked &&
               widest <= thickest * std::min(frame.width(), frame.height());
    }
};

// At soft edges it is mixed with white.
bool isMixedFrom(QRgb ink, int strength, QRgb pixel)
{
    // For black ink and a pixel half as far from white as the ink is, each channel should be
    // 127.5, so 88 to 167 pass.
    constexpr int most = 40; // of 255
    const double share = double(differenceBetween(pixel, white)) / strength;
    const auto isNear = [&](int seen, int pure) { return std::abs(seen - (255 + (pure - 255) * share)) <= most; };
    return isNear(qRed(pixel), qRed(ink)) && isNear(qGreen(pixel), qGreen(ink)) && isNear(qBlue(pixel), qBlue(ink));
}

class Pieces
{
public:
    explicit Pieces(const QImage& figure)
        : m_figure(figure)
        , m_flat(onWhite(figure))
        , m_areas(areasOf(figure.size(), [&](int one, int other) { return isClear(one) == isClear(other); }))
        , m_pieces(m_areas.sizes.size())
    {
        measure();
        countOtherInks();
        countDeepInk();
    }

    bool isWhiteInLetters(int at) const
    {
        return isHole(at) && m_pieces[size_t(m_areas.numbers[size_t(at)])].isOfLetters();
    }

private:
    bool isClear(int at) const { return qAlpha(reinterpret_cast<const QRgb*>(m_figure.constBits())[at]) == 0; }
    QRgb seenAt(int at) const { return reinterpret_cast<const QRgb*>(m_flat.constBits())[at]; }
    // Pixels that are partly clear are judged as they look on white, so a faint one can count as
    // white too.
    bool isHole(int at) const { return !isClear(at) && differenceBetween(seenAt(at), white) <= noise; }
    Piece& pieceAt(int at) { return m_pieces[size_t(m_areas.numbers[size_t(at)])]; }
    void measure();
    void countOtherInks();
    void countDeepInk();

    // Declared before the areas, as isClear() reads it while they are being built. It is a
    // reference, so the figure must outlive this object.
    const QImage& m_figure;
    QImage m_flat;
    PixelAreas m_areas;
    std::vector<Piece> m_pieces;
};

void Pieces::measure()
{
    const int width = m_figure.width(), count = width * m_figure.height();
    std::vector<int> squares(size_t(count), 0); // of ink, by the pixel at their end
    for (int at = 0; at < count; ++at) {
        if (isClear(at))
            continue;
        Piece& piece = pieceAt(at);
        const int x = at % width, y = at / width;
        piece.frame |= QRect(x, y, 1, 1);
        if (isHole(at)) {
            ++piece.holes;
            continue;
        }
        ++piece.inked;
        // The side of the largest square of ink that ends here at its lower right. Neighbours of
        // 2, 3 and 2 give 3; a white or clear one leaves it at 1.
        int& square = squares[size_t(at)] = 1;
        if (x > 0 && y > 0)
            square += std::min({squares[size_t(at - 1)], squares[size_t(at - width)], squares[size_t(at - width - 1)]});
        piece.widest = std::max(piece.widest, square);
        // The pixel farthest from white stands for the ink, so soft edges don't set it.
        if (const int strength = differenceBetween(seenAt(at), white); strength > piece.strength) {
            piece.strength = strength;
            piece.ink = seenAt(at);
        }
    }
}

void Pieces::countOtherInks()
{
    for (int at = 0; at < int(m_areas.numbers.size()); ++at)
        if (!isClear(at) && !isHole(at)) {
            Piece& piece = pieceAt(at);
            piece.others += !isMixedFrom(piece.ink, piece.strength, seenAt(at));
        }
}

void Pieces::countDeepInk()
{
    // Steps to the nearest clear pixel, diagonals counting as one. White is crossed like ink, so
    // the inner edge of an O with strokes of 5 is 5 away and not deep, while ink behind further
    // white can be.
    const int width = m_figure.width(), height = m_figure.height(), count = width * height;
    std::vector<int> ways(size_t(count), 0); // to what is clear, or beyond the picture
    const auto wayAt = [&](int x, int y) {
        return x < 0 || y < 0 || x >= width || y >= height ? 0 : ways[size_t(y * width + x)];
    };
    for (int at = 0; at < count; ++at) // from above, then from below
        if (const int x = at % width, y = at / width; !isClear(at))
            ways[size_t(at)] =
                1 + std::min({wayAt(x - 1, y), wayAt(x - 1, y - 1), wayAt(x, y - 1), wayAt(x + 1, y - 1)});
    // A way is final once this pass reaches its pixel, so deep ink can be counted in the same
    // loop.
    for (int at = count - 1; at >= 0; --at)
        if (const int x = at % width, y = at / width; !isClear(at)) {
            int& way = ways[size_t(at)];
            way = std::min(way,
                           1 + std::min({wayAt(x + 1, y), wayAt(x + 1, y + 1), wayAt(x, y + 1), wayAt(x - 1, y + 1)}));
            Piece& piece = pieceAt(at);
            piece.deep += !isHole(at) && way > piece.widest;
        }
}

} // namespace

Mask whiteWithinLetters(const QImage& figure)
{
    const Pieces pieces(figure);
    Mask holes(size_t(figure.width()) * size_t(figure.height()));
    // The verdict is one for the whole piece: either all of its white is marked or none.
    for (size_t at = 0; at < holes.size(); ++at)
        holes[at] = pieces.isWhiteInLetters(int(at));
    return holes;
}

} // namespace theme_color
