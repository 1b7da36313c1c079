/*
 * Tells what a page is painted with by sampling its picture. The paper is the middle one of the
 * sampled pixels in order of brightness, and panels are found by counting samples of one colour.
 * Areas are told from lines by comparing pixels a few steps apart. Apart from isBareWhite, the
 * functions that ask for the paper need a picture that is not null.
 */
#include "service/composing/page/areas.h"

#include "service/package/theme.h"

static constexpr double least = 0.01; // of the page
static constexpr int stroke = 4;      // pixels; letters and lines have no wider ones

// A pixel counts if those 4 to its left and 4 above are painted too, so a line up to 4 pixels high
// or wide adds nothing. On 320 by 180 pixels, a full-width band of 12 rows counts 8 rows of 316,
// 2528, well over the 576 that are needed.
template<class IsPainted>
static bool hasArea(const QImage& page, IsPainted isPainted)
{
    int painted = 0;
    for (int y = stroke; y < page.height(); ++y)
        for (int x = stroke; x < page.width(); ++x)
            painted += isPainted(page.pixel(x, y)) && isPainted(page.pixel(x - stroke, y)) &&
                       isPainted(page.pixel(x, y - stroke));
    return painted > least * page.width() * page.height();
}

static bool areNearlyAlike(QRgb pixel, const QColor& colour)
{
    constexpr int near = 36; // of red, green and blue together; areas may be shaded
    return std::abs(qRed(pixel) - colour.red()) + std::abs(qGreen(pixel) - colour.green()) +
               std::abs(qBlue(pixel) - colour.blue()) <
           near;
}

QColor paperOf(const QImage& page)
{
    const QImage sample = page.scaled(40, 30);
    QVector<QRgb> pixels;
    for (int y = 0; y < sample.height(); ++y)
        for (int x = 0; x < sample.width(); ++x)
            pixels += sample.pixel(x, y);
    // The middle of 1200 samples lies within the paper as long as it covers more than half of the
    // page, whatever is darker or lighter.
    std::sort(pixels.begin(), pixels.end(), [](QRgb one, QRgb other) { return qGray(one) < qGray(other); });
    return pixels[pixels.size() / 2];
}

double shareOfPaper(const QImage& page)
{
    const QImage sample = page.scaled(40, 30);
    const QColor paper = paperOf(page);
    int same = 0;
    for (int y = 0; y < sample.height(); ++y)
        for (int x = 0; x < sample.width(); ++x)
            same += areNearlyAlike(sample.pixel(x, y), paper);
    return double(same) / (sample.width() * sample.height());
}

QColor darkPanelsOf(const QImage& page, double least)
{
    constexpr double leastTint = 0.08, dark = 5; // chroma, contrast to white
    const QImage sample = page.scaled(80, 60);
    const QColor paper = paperOf(page);
    QMap<QRgb, int> counts;
    for (int y = 0; y < sample.height(); ++y)
        for (int x = 0; x < sample.width(); ++x)
            if (const QColor colour = sample.pixel(x, y); !areNearlyAlike(colour.rgb(), paper) &&
                                                          chroma(colour) >= leastTint &&
                                                          contrast(colour, Qt::white) > dark)
                ++counts[colour.rgb()];
    // Exact colours are counted, so a shaded panel is split among its shades. Of 4800 samples, the
    // default share of 0.015 asks for more than 72 of one colour.
    const auto most = std::max_element(counts.begin(), counts.end());
    const bool isPanel = most != counts.end() && *most > least * sample.width() * sample.height();
    return isPanel ? QColor(most.key()) : QColor();
}

bool hasAreaOf(const QImage& page, const QColor& colour)
{
    return hasArea(page, [&](QRgb pixel) { return areNearlyAlike(pixel, colour); });
}

bool isBareWhite(const QImage& page)
{
    constexpr int white = 250;      // the least of red, green and blue
    constexpr double visible = 1.1; // contrast
    // No picture counts as bare white, which also keeps paperOf from taking the middle of an empty
    // list.
    if (page.isNull())
        return true;
    const QColor paper = paperOf(page);
    return std::min({paper.red(), paper.green(), paper.blue()}) >= white &&
           !hasArea(page, [&](QRgb pixel) { return pixel != paper.rgb() && contrast(pixel, paper) > visible; });
}
