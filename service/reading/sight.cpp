/*
 * Tells what a picture shows by sorting its pixels into background and object. lookAt() shrinks
 * the picture, takes the colours common along its border as background and gathers the remaining
 * areas into one object with a box and a mask. Pictures without a transparent border are first
 * tested for graphics by flat colours and straight edges; if that gives no answer, the shape and
 * colours of the object decide. isPainted() is independent of this and needs the pixels unscaled.
 * The last three functions translate kinds into what may be done with them.
 */
#include "service/reading/sight.h"

#include <algorithm>
#include <numeric>
#include <vector>

namespace
{

constexpr int sampleSide = 160;           // pixels; finer details don't matter
constexpr double commonAtBorder = 0.02;   // share of the border from which on a colour belongs to the background
constexpr double smallestObject = 0.005;  // share of the picture
constexpr double skinOfPortrait = 0.25;   // share of the object's upper half
constexpr double heightOfPortrait = 0.45; // share of the picture; a low sun has the colours of skin too
constexpr double skinOfFace = 0.6;        // share of the middle of the picture
constexpr int coloursOfLogo = 4;          // that cover nearly all of the object
constexpr double nearlyAll = 0.9;

// A colour in a coarse grid, so that shades fall together. Nothing at all is a colour of its own.
int coarse(QRgb colour)
{
    // Three bits per channel give 0 to 511, and 512 stands for transparent. Red 255, green 150,
    // blue 50 become 7, 4 and 1, thus 448 + 32 + 1 = 481.
    return qAlpha(colour) < 128 ? 512 : (qRed(colour) >> 5) << 6 | (qGreen(colour) >> 5) << 3 | qBlue(colour) >> 5;
}
// One more than the largest value of coarse(), which is used as an index into vectors of this
// size.
constexpr int coarseColours = 513;

bool isSkin(QRgb colour)
{
    const int red = qRed(colour), green = qGreen(colour), blue = qBlue(colour);
    // Warm tones in which red leads green by 16 to 89: 220, 170, 140 passes with a lead of 50, a
    // pure orange such as 255, 150, 50 fails with 105.
    return red > 95 && green > 40 && blue > 20 && red - green > 15 && red - green < 90 && green > blue;
}

// Which colours the edge of the picture is made of.
std::vector<bool> backgroundOf(const QImage& sample)
{
    // Corners are counted twice, in the counts and in the total alike. A sample of 160 by 160 has
    // a total of 640, so a colour needs 13 pixels to belong to the background.
    std::vector<int> counts(coarseColours);
    int total = 0;
    const auto count = [&](int x, int y) {
        ++counts[coarse(sample.pixel(x, y))];
        ++total;
    };
    for (int x = 0; x < sample.width(); ++x) {
        count(x, 0);
        count(x, sample.height() - 1);
    }
    for (int y = 0; y < sample.height(); ++y) {
        count(0, y);
        count(sample.width() - 1, y);
    }
    std::vector<bool> background(coarseColours);
    for (int i = 0; i < coarseColours; ++i)
        background[i] = counts[i] >= commonAtBorder * total;
    return background;
}

// The parts of the picture that are not background, the largest first. What reaches from side to side is ground or sky.
std::vector<std::vector<QPoint>> areasOf(const QImage& sample, const std::vector<bool>& background)
{
    std::vector<bool> seen(std::size_t(sample.width()) * sample.height());
    // Marks the point as seen while asking, so a point can join an area only once. The bounds are
    // checked first because steps may lead outside the sample.
    const auto isNew = [&](const QPoint& point) {
        if (!sample.rect().contains(point) || background[coarse(sample.pixel(point))])
            return false;
        const std::size_t place = std::size_t(point.y()) * sample.width() + point.x();
        const bool isKnown = seen[place];
        seen[place] = true;
        return !isKnown;
    };
    std::vector<std::vector<QPoint>> areas;
    for (int y = 0; y < sample.height(); ++y) {
        for (int x = 0; x < sample.width(); ++x) {
            if (!isNew({x, y}))
                continue;
            std::vector<QPoint> area{{x, y}};
            // The area is its own queue: points found are appended and visited later. It is walked
            // by index because appending may move the vector's storage.
            for (std::size_t i = 0; i < area.size(); ++i)
                for (const QPoint step : {QPoint(1, 0), QPoint(-1, 0), QPoint(0, 1), QPoint(0, -1)})
                    if (const QPoint next = area[i] + step; isNew(next))
                        area.push_back(next);
            const auto [left, right] =
                std::minmax_element(area.begin(), area.end(), [](auto& a, auto& b) { return a.x() < b.x(); });
            if (left->x() > 0 || right->x() < sample.width() - 1)
                areas.push_back(std::move(area));
        }
    }
    // lookAt() relies on this order to stop at the first area that is too small.
    std::sort(areas.begin(), areas.end(), [](auto& a, auto& b) { return a.size() > b.size(); });
    return areas;
}

QString kindOf(const QImage& sample, const std::vector<QPoint>& object, const QRect& box, bool isPlainAround)
{
    std::vector<int> counts(coarseColours);
    int upper = 0, skin = 0;
    for (const QPoint& point : object) {
        const QRgb colour = sample.pixel(point);
        ++counts[coarse(colour)];
        if (point.y() > box.center().y())
            continue;
        ++upper;
        skin += isSkin(colour);
    }
    std::sort(counts.rbegin(), counts.rend());
    // After sorting, the first four counts are the object's most frequent colours. Of 1000 points
    // they must cover 900 to make a logo.
    const int few = std::accumulate(counts.begin(), counts.begin() + coloursOfLogo, 0);
    if (!object.empty() && isPlainAround && few >= nearlyAll * double(object.size()))
        return "logo";
    // In a sample 100 high, a figure is at least 45 high, fills two fifths of its box and reaches
    // down to row 75 or lower.
    const bool isFigure = box.height() >= heightOfPortrait * sample.height() &&
                          int(object.size()) * 5 >= box.width() * box.height() * 2 &&
                          box.bottom() * 4 >= sample.height() * 3;
    // A face that fills the picture leaves no ground to tell it from.
    const QRect middle(sample.width() / 3, sample.height() / 3, sample.width() / 3 + 1, sample.height() / 3 + 1);
    int skinInMiddle = 0;
    for (int y = middle.top(); y <= middle.bottom(); ++y)
        for (int x = middle.left(); x <= middle.right(); ++x)
            skinInMiddle += isSkin(sample.pixel(x, y));
    // Asks for an object too, so a plain ground in a skin tone makes no portrait.
    const bool isFace = skinInMiddle >= skinOfFace * middle.width() * middle.height() && !object.empty();
    return isFace || (isFigure && upper > 0 && skin >= skinOfPortrait * upper) ? "portrait" : "photo";
}

// What is drawn or written has few flat colours; tables and charts have long straight edges too. Empty for all else.
QString kindOfGraphic(const QImage& picture, int parts)
{
    constexpr int side = 400, longEdge = side / 16, step = 24, manyParts = 24, fewColours = 12;
    // Shrinks to at most 400 pixels a side but does not enlarge small pictures, and keeps very
    // narrow ones at least one pixel wide.
    const QImage sample =
        picture
            .scaled(picture.size().scaled(side, side, Qt::KeepAspectRatio).boundedTo(picture.size()).expandedTo({1, 1}))
            .convertToFormat(QImage::Format_RGB32);
    const int pixels = sample.width() * sample.height();
    std::vector<int> colours(4096);
    for (int y = 0; y < sample.height(); ++y)
        for (int x = 0; x < sample.width(); ++x) {
            const QRgb colour = sample.pixel(x, y);
            ++colours[(qRed(colour) >> 4) << 8 | (qGreen(colour) >> 4) << 4 | qBlue(colour) >> 4];
        }
    std::sort(colours.rbegin(), colours.rend());
    // The twelve most frequent colours must cover 72 percent and the first three 45 percent;
    // photos usually spread wider.
    if (std::accumulate(colours.begin(), colours.begin() + fewColours, 0) < 0.72 * pixels ||
        colours[0] + colours[1] + colours[2] < 0.45 * pixels)
        return {};

    int edges = 0, straight = 0, lines = 0, lengths[2] = {};
    // Goes over the rows first and then the columns, with the axes swapped, so one loop measures
    // both directions.
    for (const bool isUpright : {false, true}) {
        const QSize size = isUpright ? sample.size().transposed() : sample.size();
        const auto grey = [&](int along, int across) {
            return qGray(isUpright ? sample.pixel(across, along) : sample.pixel(along, across));
        };
        for (int across = 1; across < size.height(); ++across)
            for (int along = 0, run = 0; along <= size.width(); ++along) {
                if (along < size.width() && std::abs(grey(along, across) - grey(along, across - 1)) > step) {
                    ++run;
                    continue;
                }
                edges += run;
                straight += run >= longEdge ? run : 0;
                lines += run >= longEdge;
                lengths[isUpright] += run >= longEdge ? run : 0;
                run = 0;
            }
    }
    // A drawn line has an edge on either side, so four lines across the full width reach the 8
    // widths. Tables are asked for before charts, whose weaker test they could pass too.
    if (lengths[0] >= 8 * sample.width() && lengths[1] >= 5 * sample.height() && colours[0] >= 0.6 * pixels)
        return "biaoge";
    if (lines >= 10 && straight >= 0.25 * edges)
        return "tubiao";
    if (colours[0] >= 0.45 * pixels && (parts >= manyParts || edges >= 0.08 * pixels))
        return "wenzi";
    return colours[0] + colours[1] + colours[2] >= 0.6 * pixels && edges >= 0.02 * pixels ? "logo" : "";
}

} // namespace

Sight lookAt(const QImage& picture)
{
    const QImage sample =
        picture.convertToFormat(QImage::Format_ARGB32)
            .scaled(picture.size().scaled(sampleSide, sampleSide, Qt::KeepAspectRatio).expandedTo({1, 1}));
    const std::vector<bool> background = backgroundOf(sample);
    const auto areas = areasOf(sample, background);

    // Letters and marks are several parts: all belong together that are not much smaller than the largest.
    QImage mask(sample.size(), QImage::Format_Grayscale8);
    // A new QImage holds undefined pixels.
    mask.fill(0);
    QRect box;
    std::vector<QPoint> object;
    for (const std::vector<QPoint>& area : areas) {
        // In a sample of 160 by 160 an area needs 128 points, and beside a largest one of 4000 it
        // needs 200. The areas are sorted, so all later ones fail too.
        if (area.size() < smallestObject * sample.width() * sample.height() || area.size() * 20 < areas[0].size())
            break;
        object.insert(object.end(), area.begin(), area.end());
        for (const QPoint& point : area) {
            mask.scanLine(point.y())[point.x()] = 255;
            box |= QRect(point, point);
        }
    }

    Sight sight;
    const bool standsFree = background[coarseColours - 1];
    sight.kind = !standsFree      ? kindOfGraphic(picture, int(areas.size()))
                 : object.empty() ? "logo"
                                  : ""; // its letters touch the edge
    // Up to two background colours count as plain; transparency is one of them.
    if (sight.kind.isEmpty())
        sight.kind = kindOf(sample, object, box, std::count(background.begin(), background.end(), true) <= 2);
    sight.mask = mask.scaled(picture.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                     .convertToFormat(QImage::Format_Grayscale8);
    // Picture pixels per sample pixel: at 600 to 160 this is 3.75, so a box from column 16 starts
    // at 60. Rounding can make the two factors differ.
    const double x = double(picture.width()) / sample.width();
    const double y = double(picture.height()) / sample.height();
    if (!box.isNull())
        sight.object = QRectF(box.x() * x, box.y() * y, box.width() * x, box.height() * y).toRect() & picture.rect();
    return sight;
}

bool isPainted(const QImage& picture)
{
    constexpr double least = 0.35; // of the pixels; bright skies stay below
    const QImage pixels = picture.convertToFormat(QImage::Format_RGB32);
    // Counts pixels equal to both their left and upper neighbours; the first row and column only
    // serve as neighbours. In 100 by 100 pixels more than 3500 are needed.
    qint64 same = 0;
    for (int y = 1; y < pixels.height(); ++y) {
        const auto* row = reinterpret_cast<const QRgb*>(pixels.constScanLine(y));
        const auto* above = reinterpret_cast<const QRgb*>(pixels.constScanLine(y - 1));
        for (int x = 1; x < pixels.width(); ++x)
            same += row[x] == row[x - 1] && row[x] == above[x];
    }
    return same > least * pixels.width() * pixels.height();
}

bool mayBeCropped(const QString& kind)
{
    // Names the one kind that allows it, so an unknown or empty kind is left whole.
    return kind == "photo";
}

bool showsPeople(const QString& kind)
{
    return kind == "portrait";
}

bool isRead(const QString& kind)
{
    return kind == "wenzi" || kind == "biaoge" || kind == "tubiao";
}
