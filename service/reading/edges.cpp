#include "service/reading/edges.h"

#include "service/package/geometry.h"

#include <QHash>

#include <algorithm>
#include <vector>

namespace
{

constexpr int sampleSide = 640;      // pixels
constexpr double zone = 0.012;       // of the longer side, where a window's own edge is
constexpr double leastAround = 0.75; // of what lies there
constexpr double leastAtSide = 0.4;
constexpr double leastFlat = 0.5; // of exactly one colour: photos have none
constexpr int clear = 20;         // of 255

bool areAlike(QRgb one, QRgb other)
{
    return std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                     std::abs(qBlue(one) - qBlue(other)), std::abs(qAlpha(one) - qAlpha(other))}) < clear;
}

QImage sampleOf(const QImage& picture)
{
    const QSize size = picture.size().scaled(sampleSide, sampleSide, Qt::KeepAspectRatio);
    return picture.convertToFormat(QImage::Format_ARGB32_Premultiplied)
        .scaled(size.boundedTo(picture.size()).expandedTo({1, 1}), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

class EdgeFinder
{
public:
    explicit EdgeFinder(const QImage& picture)
        : m_sample(sampleOf(picture))
        , m_zone(std::max(1, int(std::lround(zone * std::max(m_sample.width(), m_sample.height())))))
    {
    }

    Edges run()
    {
        const QRect all = m_sample.rect(), ring = all.adjusted(m_zone, m_zone, -m_zone, -m_zone);
        if (ring.width() < 4 * m_zone || ring.height() < 4 * m_zone || !findGround(ring))
            return {};
        QRect within = all;
        within.setLeft(behindLine(all.left(), 1, false));
        within.setRight(behindLine(all.right(), -1, false));
        within.setTop(behindLine(all.top(), 1, true));
        within.setBottom(behindLine(all.bottom(), -1, true));
        QRect drawn;
        for (int y = within.top(); y <= within.bottom(); ++y)
            for (int x = within.left(); x <= within.right(); ++x)
                if (!areAlike(m_sample.pixel(x, y), m_ground))
                    drawn |= QRect(x, y, 1, 1);
        const QColor ground = QColor::fromRgba(m_ground);
        if (drawn.isEmpty())
            return {{0, 0, 1, 1}, ground};
        drawn = drawn.adjusted(-1, -1, 1, 1) & within;
        return {transformBetween(all, {0, 0, 1, 1}).mapRect(QRectF(drawn)), ground};
    }

private:
    bool findGround(const QRect& ring)
    {
        std::vector<QRgb> sides[4];
        for (int x = ring.left(); x <= ring.right(); ++x) {
            sides[0].push_back(m_sample.pixel(x, ring.top()));
            sides[1].push_back(m_sample.pixel(x, ring.bottom()));
        }
        for (int y = ring.top(); y <= ring.bottom(); ++y) {
            sides[2].push_back(m_sample.pixel(ring.left(), y));
            sides[3].push_back(m_sample.pixel(ring.right(), y));
        }
        QHash<QRgb, int> counts;
        for (const std::vector<QRgb>& side : sides)
            for (const QRgb pixel : side)
                if (++counts[pixel] > counts.value(m_ground))
                    m_ground = pixel;
        double same = 0, total = 0;
        for (const std::vector<QRgb>& side : sides) {
            const auto here =
                std::count_if(side.begin(), side.end(), [&](QRgb one) { return areAlike(one, m_ground); });
            if (here < leastAtSide * side.size())
                return false;
            same += here;
            total += side.size();
        }
        return same >= leastAround * total && counts[m_ground] >= leastFlat * total;
    }

    // The edge of a window lies close to the picture's, with nothing near it.
    int behindLine(int edge, int step, bool isRow) const
    {
        const auto drawnIn = [&](int at) {
            const int length = isRow ? m_sample.width() : m_sample.height();
            int drawn = 0;
            for (int i = m_zone; i < length - m_zone; ++i)
                drawn += !areAlike(isRow ? m_sample.pixel(i, at) : m_sample.pixel(at, i), m_ground);
            return double(drawn) / length;
        };
        int last = edge - step;
        for (int i = 0; i <= m_zone; ++i)
            if (drawnIn(edge + i * step) > 0.5)
                last = edge + i * step;
        if (last == edge - step)
            return edge;
        // Rows that were caught along with a screenshot reach from end to end.
        if (drawnIn(edge) > 0.9 * (isRow ? 1 - 2.0 * m_zone / m_sample.width() : 1 - 2.0 * m_zone / m_sample.height()))
            for (int at = last + step; at != last + 3 * step; at += step)
                if (drawnIn(at) == 0)
                    return at;
        for (int i = 2; i < 3 + m_zone / 2; ++i)
            if (drawnIn(last + i * step) > 0)
                return edge;
        return last + 2 * step;
    }

    const QImage m_sample;
    const int m_zone;
    QRgb m_ground = 0;
};

// A thing that runs off the picture, with a broad piece at its edge: more ground around would show where it ends.
bool isCutOff(const QImage& picture, const QRect& shown, const QColor& ground)
{
    constexpr double deep = 0.02;  // of the longer side; fine lines and letters may end there
    constexpr double broad = 0.12; // of the edge
    const QImage sample = sampleOf(picture.copy(shown));
    const QRect all = sample.rect();
    const int depth = std::max(2, int(deep * std::max(all.width(), all.height())));
    const auto isDrawnFrom = [&](QPoint at, const QPoint& inwards) {
        for (int i = 0; i < depth; ++i)
            if (at += inwards; !sample.valid(at) || areAlike(sample.pixel(at), ground.rgba()))
                return false;
        return true;
    };
    const auto isCutAt = [&](const QPoint& corner, const QPoint& along, int length, const QPoint& inwards) {
        int run = 0;
        for (int i = 0; i < length && run <= broad * length; ++i)
            run = isDrawnFrom(corner + i * along, inwards) ? run + 1 : 0;
        return run > broad * length;
    };
    const QRect whole = picture.rect(); // behind a crop it goes on
    return (shown.top() == whole.top() && isCutAt(all.topLeft(), {1, 0}, all.width(), {0, 1})) ||
           (shown.bottom() == whole.bottom() && isCutAt(all.bottomLeft(), {1, 0}, all.width(), {0, -1})) ||
           (shown.left() == whole.left() && isCutAt(all.topLeft(), {0, 1}, all.height(), {1, 0})) ||
           (shown.right() == whole.right() && isCutAt(all.topRight(), {0, 1}, all.height(), {-1, 0}));
}

// Larger rings around what is drawn, until one meets something; behind the picture's own edges is nothing.
double clearAround(const QImage& picture, const QRect& shown, const Edges& edges)
{
    constexpr double farthest = 0.15; // of the longer side
    const int longer = std::max(shown.width(), shown.height()), reach = int(farthest * longer);
    const QRectF drawn = transformBetween({0, 0, 1, 1}, shown).mapRect(edges.drawn);
    const QRect around = drawn.toAlignedRect().adjusted(-reach, -reach, reach, reach) & picture.rect();
    const double scale = std::min(1.0, double(sampleSide) / longer);
    const QImage sample =
        picture.copy(around)
            .convertToFormat(QImage::Format_ARGB32_Premultiplied)
            .scaled((around.size() * scale).expandedTo({1, 1}), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    const QRect inner = transformBetween(around, sample.rect()).mapRect(drawn).toAlignedRect();
    const auto isClear = [&](const QRect& line) {
        const QRect seen = line & sample.rect();
        for (int y = seen.top(); y <= seen.bottom(); ++y)
            for (int x = seen.left(); x <= seen.right(); ++x)
                if (!areAlike(sample.pixel(x, y), edges.ground.rgba()))
                    return false;
        return true;
    };
    for (int by = 2; by < reach * scale; ++by) {
        const QRect ring = inner.adjusted(-by, -by, by, by);
        if (!isClear({ring.topLeft(), QSize(ring.width(), 1)}) ||
            !isClear({ring.bottomLeft(), QSize(ring.width(), 1)}) ||
            !isClear({ring.topLeft(), QSize(1, ring.height())}) || !isClear({ring.topRight(), QSize(1, ring.height())}))
            return (by - 1) / (scale * longer);
    }
    return 1;
}

bool hasSolidCorners(const QImage& picture, const QRect& shown)
{
    const int soft = 1 + std::max(shown.width(), shown.height()) / 400; // edges
    const QRect inner = shown.adjusted(soft, soft, -soft, -soft) & picture.rect();
    const QPoint corners[] = {inner.topLeft(), inner.topRight(), inner.bottomLeft(), inner.bottomRight()};
    return std::all_of(std::begin(corners), std::end(corners), [&](const QPoint& corner) {
        return !picture.valid(corner) || qAlpha(picture.pixel(corner)) >= 128;
    });
}

} // namespace

Edges lookAtEdges(const QImage& picture, const QRect& shown)
{
    if (picture.isNull() || shown.isEmpty())
        return {};
    Edges edges = EdgeFinder(picture.copy(shown)).run();
    if (edges.ground.isValid())
        edges.clear = isCutOff(picture, shown, edges.ground) ? 0 : clearAround(picture, shown, edges);
    edges.hasCorners = hasSolidCorners(picture, shown);
    return edges;
}
