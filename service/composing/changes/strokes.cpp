/*
 * Reads the pixels around the words of a painted slide to find what touches or crosses them. Both
 * measures map the words from page units to pixels, collect a ring of colours and take the
 * commonest as the ground: strokesAcross counts the runs of other colours along the ring,
 * outsideOfGround finds the side with the largest share of them.
 */
#include "service/composing/changes/strokes.h"

#include "service/package/geometry.h"

// The channel that differs most decides, and alpha is ignored. Greys of 200 and 240 still count as
// alike, 200 and 241 don't.
static bool differ(QRgb one, QRgb other)
{
    constexpr int step = 40; // of 255
    return std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                     std::abs(qBlue(one) - qBlue(other))}) > step;
}

// The colour that most of them have.
static QRgb groundOf(const QVector<QRgb>& pixels)
{
    QRgb ground = 0;
    int most = 0;
    for (const QRgb pixel : pixels)
        if (const int count =
                std::count_if(pixels.begin(), pixels.end(), [&](QRgb one) { return !differ(one, pixel); });
            count > most)
            std::tie(ground, most) = std::pair(pixel, count);
    return ground;
}

// Counts where a run begins, so neighbouring pixels of two other colours are one stroke.
static int strokesAlong(const QVector<QRgb>& pixels)
{
    const QRgb ground = groundOf(pixels);
    int strokes = 0;
    for (int i = 0; i < pixels.size(); ++i)
        strokes += differ(pixels[i], ground) && (i == 0 || !differ(pixels[i - 1], ground));
    return strokes;
}

int strokesAcross(const QVector<PaintedLine>& words, const QImage& painted, const QSizeF& page)
{
    QRectF all;
    for (const PaintedLine& line : words)
        if (!line.text.trimmed().isEmpty())
            all |= line.box;
    const QRect box = transformBetween({{}, page}, painted.rect()).mapRect(all).toRect().adjusted(-2, -1, 1, 0);
    QVector<QRgb> outline;
    const auto add = [&](int x, int y) {
        if (painted.valid(x, y))
            outline += painted.pixel(x, y);
    };
    if (all.isEmpty())
        return 0;
    // Once around clockwise, with each corner taken once, so that a stroke through a corner isn't
    // counted for two sides.
    for (int x = box.left(); x <= box.right(); ++x)
        add(x, box.top());
    for (int y = box.top() + 1; y <= box.bottom(); ++y)
        add(box.right(), y);
    for (int x = box.right() - 1; x >= box.left(); --x)
        add(x, box.bottom());
    for (int y = box.bottom() - 1; y > box.top(); --y)
        add(box.left(), y);
    return strokesAlong(outline);
}

double outsideOfGround(const QRectF& words, const QImage& painted, const QSizeF& page)
{
    const QRect box = transformBetween({{}, page}, painted.rect()).mapRect(words).toAlignedRect();
    const QRect around = box.adjusted(-1, -1, 1, 1);
    // The whole ring must lie in the image, or pixel() would be asked for places outside of it.
    if (words.isEmpty() || !painted.rect().contains(around))
        return 0;
    QVector<QRgb> sides[4], all;
    for (int x = box.left(); x <= box.right(); ++x) {
        sides[0] += painted.pixel(x, around.top());
        sides[1] += painted.pixel(x, around.bottom());
    }
    for (int y = box.top(); y <= box.bottom(); ++y) {
        sides[2] += painted.pixel(around.left(), y);
        sides[3] += painted.pixel(around.right(), y);
    }
    for (const QVector<QRgb>& side : sides)
        all += side;
    // One ground for all four sides: a side that lies wholly on another colour then counts as 1,
    // and not as its own ground.
    const QRgb ground = groundOf(all);
    double most = 0;
    for (const QVector<QRgb>& side : sides)
        most = std::max(most,
                        double(std::count_if(side.begin(), side.end(), [&](QRgb one) { return differ(one, ground); })) /
                            side.size());
    return most;
}
