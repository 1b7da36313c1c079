/*
 * Three separate steps for a drawing that stood on white and its recoloured copy of the same size:
 * faint coloured lines get soft edges, a dark strip down one side is cleared, and lines that lost
 * their colour are counted. Thin lines are always looked for in the former drawing, where the
 * paper is still white; the recoloured copy only tells how they look now.
 */
#include "zenpando/theme/colour/engine/pictures/thin_lines.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/pictures/drawing_sample.h"

#include "host/drawing/contrast.h"

#include <QPainter>

#include <algorithm>
#include <array>

using BEAUTIFYDOCUMENT::chromaOf;
using BEAUTIFYDOCUMENT::isColored;
using BEAUTIFYDOCUMENT::weakestChannel;

namespace theme_color
{

namespace
{

constexpr QRgb white = 0xFFFFFFFF;

QRgb withAlpha(QRgb color, int alpha)
{
    return qRgba(qRed(color), qGreen(color), qBlue(color), alpha);
}

// Where a picture is shown smaller than it is, half of what such a line covers is its ground.
float contrastOfLine(QRgb color, QRgb ground)
{
    constexpr int half = 128;
    return drawing::contrast(drawing::blended(withAlpha(color, half), ground), ground);
}

// Letters have black strokes beside coloured edges, and areas go on to one side.
bool isOfThinLine(const QImage& drawing, const QPoint& place)
{
    // The 3 x 3 pixels around the place are read, so it must not be on the picture's border. An
    // upright line of one pixel covers about 3 of the 9 and passes; one of two pixels covers 6,
    // more than 4.5, and fails. Chroma is summed instead of pixels, so pale soft edges count for
    // less.
    constexpr int strong = 128, paper = 235; // of 255
    constexpr int sameHue = 15;              // degrees
    constexpr double widest = 4.5;           // of nine pixels
    const QRgb color = drawing.pixel(place);
    if (chromaOf(color) < strong)
        return false;
    int covered = 0;
    for (int down = -1; down <= 1; ++down)
        for (int across = -1; across <= 1; ++across) {
            const QRgb other = drawing.pixel(place + QPoint(across, down));
            const bool isPaper = weakestChannel(other) >= paper;
            if (!isPaper && (!isColored(other) || BEAUTIFYDOCUMENT::hueDistance(color, other) > sameHue))
                return false;
            covered += chromaOf(other);
        }
    return covered <= widest * chromaOf(color);
}

} // namespace

void widenFaintLines(const QImage& drawing, QImage& turned, QRgb ground)
{
    constexpr std::array besides{QPoint(-1, 0), QPoint(1, 0), QPoint(0, -1), QPoint(0, 1)};
    // Read from this copy: otherwise an edge just drawn would be taken for the line's own colour
    // at the next pixel, and the line would spread on.
    const QImage lines = turned;
    for (int y = 1; y < drawing.height() - 1; ++y)
        for (int x = 1; x < drawing.width() - 1; ++x) {
            const QPoint place(x, y);
            const QRgb color = lines.pixel(place);
            if (!isOfThinLine(drawing, place) ||
                contrastOfLine(color, ground) >= contrastOfLine(drawing.pixel(place), white))
                continue;
            // An edge gets half the line's alpha, 127 beside an opaque pixel, and only where less
            // is there, so the line itself and its stronger neighbours stay as they are.
            for (const QPoint& beside : besides)
                if (const int edge = qAlpha(color) / 2; qAlpha(turned.pixel(place + beside)) < edge)
                    turned.setPixel(place + beside, withAlpha(color, edge));
        }
}

void clearStripOfScreen(const QImage& drawing, QImage& turned)
{
    constexpr int dark = 64, narrowest = 2; // of 255, pixels: a frame has thin lines
    constexpr double widest = 0.02;         // of the picture
    const int width = drawing.width();
    const auto isDark = [&](int x) {
        for (int y = 0; y < drawing.height(); ++y)
            if (strongestChannel(drawing.pixel(x, y)) > dark)
                return false;
        return true;
    };
    const auto stripFrom = [&](int side, int inwards) {
        int strip = 0;
        // The bound on the width ends the count in a picture that is dark throughout. Both sides
        // then have a strip, and nothing is cleared.
        while (strip < width && isDark(side + strip * inwards))
            ++strip;
        return strip;
    };
    // Just one side may have a strip, as dark columns on both would be a frame. In a picture 400
    // pixels wide it may have 2 to 8 columns; in one of 80 pixels just 2.
    const int left = stripFrom(0, 1), right = stripFrom(width - 1, -1), strip = std::max(left, right);
    if (std::min(left, right) > 0 || strip < narrowest || strip > std::max<double>(narrowest, widest * width))
        return;
    QPainter painter(&turned);
    // Painted in the usual mode, a transparent colour would change nothing; this one empties the
    // pixels.
    painter.setCompositionMode(QPainter::CompositionMode_Clear);
    painter.fillRect(left > 0 ? 0 : width - strip, 0, strip, drawing.height(), Qt::transparent);
}

bool whitensColoredLines(const QImage& drawing, const QImage& turned)
{
    constexpr double hardlyColored = 0.3, shortest = 0.25; // of the former chroma, and of its longer side
    int white = 0;
    // Counts pixels of thin lines that keep less than 0.3 of their chroma. With a longer side of
    // 400 pixels, more than 100 of them are needed.
    for (int y = 1; y < drawing.height() - 1; ++y)
        for (int x = 1; x < drawing.width() - 1; ++x)
            white += chromaOf(turned.pixel(x, y)) < hardlyColored * chromaOf(drawing.pixel(x, y)) &&
                     isOfThinLine(drawing, {x, y});
    return white > shortest * std::max(drawing.width(), drawing.height());
}

} // namespace theme_color
