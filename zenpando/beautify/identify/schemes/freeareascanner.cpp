/*
 * Grows a region outwards from the start rectangle, in cells of a few pixels, for as long as
 * enough of each cell passes as background. The palette of the start is read first, because the
 * judgement of colours depends on it. The four directions run one after another over the same list
 * of pieces, so each spreads from all that the earlier ones added. Only growth towards the top is
 * written out; the other sides are turned to the top and the results turned back.
 */
#include "zenpando/beautify/identify/schemes/freeareascanner.h"

#include "zenpando/document/base/color_contrast.h"

#include <QTransform>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace identify::layout
{

namespace
{

constexpr int cellSide = 6;
constexpr int stride = cellSide - 1; // neighbours share their outermost pixels
// Edges up to this length stop growing, which keeps the area from creeping through narrow gaps.
constexpr int longestStuckEdge = 5 * cellSide;

// Calls with each stretch of equal pixels in a line of the rectangle.
template<class Take>
void readStretches(const QImage& picture, const QRect& rect, Take take)
{
    for (int y = rect.top(); y <= rect.bottom(); ++y) {
        const QRgb* pixel = reinterpret_cast<const QRgb*>(picture.constScanLine(y)) + rect.left();
        for (const QRgb* end = pixel + rect.width(); pixel != end;) {
            // Passing on whole stretches saves the callers a lookup for each pixel: three white
            // and two black ones make two calls.
            const QRgb* next = std::find_if(pixel, end, [color = *pixel](QRgb other) { return other != color; });
            take(*pixel, int(next - pixel));
            pixel = next;
        }
    }
}

// By the middles of its corner pixels, so that mirroring it twice gives it back.
QRect turned(const QRect& rect, const QTransform& turn)
{
    const QPoint a = turn.map(rect.topLeft());
    // Mirroring swaps the corners: rows 10 to 15 become -10 to -15, so the smaller value has to be
    // picked as the top again.
    const QPoint b = turn.map(rect.bottomRight());
    return {QPoint(std::min(a.x(), b.x()), std::min(a.y(), b.y())),
            QPoint(std::max(a.x(), b.x()), std::max(a.y(), b.y()))};
}

// The uppermost edges of an area, from the left, as lines of pixels.
std::vector<QRect> topEdges(const std::vector<QRect>& pieces)
{
    const int top = std::ranges::min(pieces, {}, &QRect::top).top();
    // A region joins pieces that overlap or touch, so no stretch of the edge is listed twice.
    QRegion line;
    for (const QRect& piece : pieces)
        if (piece.top() == top)
            line += QRect(piece.left(), top, piece.width(), 1);
    return {line.begin(), line.end()};
}

} // namespace

FreeAreaScanner::FreeAreaScanner(const QImage& picture, const QRect& start, std::vector<QColor> textColors)
    : m_picture(picture.depth() == 32 ? picture : picture.convertToFormat(QImage::Format_RGB32))
    , m_start(start & picture.rect())
    , m_textColors(std::move(textColors))
{
}

QRegion FreeAreaScanner::scan()
{
    if (m_start.isEmpty())
        return {};
    readPalette();
    Pieces pieces{m_start};
    // Each makes one side the top: that itself, the bottom, the left, the right.
    for (const QTransform& turn :
         {QTransform(), QTransform(1, 0, 0, -1, 0, 0), QTransform(0, 1, 1, 0, 0, 0), QTransform(0, -1, 1, 0, 0, 0)})
        grow(pieces, turn);
    QRegion area;
    for (const QRect& piece : pieces)
        area += piece;
    return area;
}

void FreeAreaScanner::readPalette()
{
    constexpr int rarestShare = 96;
    QHash<QRgb, int> counts;
    readStretches(m_picture, m_start, [&](QRgb color, int length) { counts[color] += length; });
    m_palette.clear();
    // In a start of 960 by 540 a colour needs more than 5400 pixels. Below 96 pixels in all the
    // limit is 0, and each colour found there counts.
    for (auto color = counts.cbegin(); color != counts.cend(); ++color)
        if (color.value() > m_start.width() * m_start.height() / rarestShare)
            m_palette.emplace_back(color.key());
}

// All is, but for what looks like the diagram's own texts.
bool FreeAreaScanner::isBackground(QRgb rgb)
{
    if (const auto known = m_judged.constFind(rgb); known != m_judged.cend())
        return *known;
    const QColor color(rgb);
    // A colour blocks only if it is close to a text colour, is as dark or light as the texts, and
    // is not found behind the diagram. Without text colours nothing blocks.
    return m_judged[rgb] =
               std::ranges::none_of(m_textColors,
                                    [&](const QColor& text) { return isTextColorTooClose(text, color); }) ||
               isDarkColor(color) != std::ranges::any_of(m_textColors, isDarkColor) ||
               std::ranges::any_of(m_palette, [&](const QColor& ground) { return isNearlySameColor(ground, color); });
}

bool FreeAreaScanner::isFreeCell(const QRect& cell)
{
    int background = 0;
    readStretches(m_picture, cell, [&](QRgb color, int length) { background += isBackground(color) ? length : 0; });
    // Four fifths in whole numbers: a cell of 36 pixels needs 29, as 5 * 29 = 145 reaches 144 and
    // 5 * 28 = 140 doesn't.
    return 5 * background >= 4 * cell.width() * cell.height();
}

void FreeAreaScanner::grow(Pieces& area, const QTransform& turn)
{
    const QTransform turnBack = turn.inverted();
    const int limit = turned(m_picture.rect(), turn).top();
    Pieces front;
    for (const QRect& piece : area)
        front.push_back(turned(piece, turn));
    front = topEdges(front);
    // The edges of a front share one height, so the first speaks for all. Stopping a full stride
    // before the rim keeps cells inside the picture and may leave up to four lines uncovered.
    while (!front.empty() && front.front().top() - stride >= limit) {
        Pieces runs;
        for (const QRect& edge : front)
            if (edge.right() - edge.left() > longestStuckEdge)
                raise(edge, turnBack, runs);
        for (const QRect& run : runs)
            area.push_back(turned(run, turnBack));
        // Short runs have joined the area by now, but the length test ends them in the next round.
        front = std::move(runs);
    }
}

// Appends the runs of free cells that stand on the edge.
void FreeAreaScanner::raise(const QRect& edge, const QTransform& turnBack, Pieces& runs)
{
    for (int x = edge.left(); x < edge.right(); x += stride) {
        // The last cell is cut at the end of the edge, so a run never gets wider than what it
        // stands on.
        const QRect cell(QPoint(x, edge.top() - stride), QPoint(std::min(x + stride, edge.right()), edge.top()));
        if (!isFreeCell(turned(cell, turnBack)))
            continue;
        // Neighbouring cells share a column, so they join when one ends where the next begins. If
        // the cell from 10 to 15 is blocked on an edge from 0 to 60, the runs are 0 to 10 and 15
        // to 60, and only the second is long enough to climb on.
        if (!runs.empty() && runs.back().right() == x)
            runs.back().setRight(cell.right());
        else
            runs.push_back(cell);
    }
}

} // namespace identify::layout
