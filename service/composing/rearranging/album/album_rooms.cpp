/*
 * Finds up to five large, calm areas of a page in which pictures could be hung, largest first. It
 * goes through horizontal bands of the page, looks in each for stretches of columns without edges,
 * and trims these to keep some air. Every band is tried on two readings of the same ground, one of
 * which overlooks faint edges. A text that is going to move is painted over beforehand, so its
 * letters don't block its place.
 */
#include "service/composing/rearranging/album/album_rooms.h"

#include "service/composing/tidying/calm_ground.h"
#include "service/package/geometry.h"

#include <QPainter>

namespace
{

class Rooms
{
public:
    Rooms(const Drawing& drawing, const QRectF& pictures, double below, int moving)
        : m_drawing(drawing)
        , m_page(drawing.page)
        , m_pictures(pictures)
        , m_below(below)
        , m_calm(without(moving), drawing.page)
        , m_even(without(moving), drawing.page, faintEdge)
    {
    }

    QVector<QRectF> run() const
    {
        constexpr int most = 5;
        constexpr double same = 0.92; // of one lies in another
        QVector<QRectF> all, best;
        const double least = 0.4 * m_page.height();
        // Bands must be higher than 0.4 of the page, so at least 20 of 48 steps. That makes 435
        // bands, each tried on both grounds.
        for (int top = 0; top < steps; ++top)
            for (int bottom = steps; (bottom - top) * m_page.height() / steps > least; --bottom)
                for (const CalmGround* ground : {&m_calm, &m_even})
                    addWidest(all, *ground, top * m_page.height() / steps, bottom * m_page.height() / steps);
        std::sort(all.begin(), all.end(), [](auto& one, auto& other) { return areaOf(one) > areaOf(other); });
        // Sorted by area first, so a room is only ever dropped in favour of one at least as large.
        for (const QRectF& room : qAsConst(all))
            if (best.size() < most &&
                std::none_of(best.begin(), best.end(), [&](auto& other) { return shareIn(room, other) > same; }))
                best += room;
        return best;
    }

private:
    static constexpr int steps = 48;
    static constexpr double leastWidth = 0.4;
    static constexpr double faintEdge = 1.12; // contrast

    QImage without(int text) const
    {
        // Painting detaches this copy, so the drawing's own image stays unchanged.
        QImage ground = m_drawing.bare;
        if (text < 0)
            return ground;
        // Clipped to the image, because the grown letters may reach beyond it and a pixel is read
        // from their left edge.
        const QRect letters = transformBetween(m_page, ground.rect())
                                  .mapRect(grown(m_drawing.letters[text], 4 * m_drawing.scale))
                                  .toAlignedRect() &
                              ground.rect();
        QPainter(&ground).fillRect(letters, ground.pixelColor(letters.left(), letters.center().y()));
        return ground;
    }

    void addWidest(QVector<QRectF>& all, const CalmGround& ground, double top, double bottom) const
    {
        const double step = m_page.width() / steps;
        int first = -1;
        // Goes one column too far, where nothing is free, so that a stretch reaching the right
        // edge is closed as well.
        for (int column = 0; column <= steps; ++column) {
            const bool isFree = column < steps &&
                                (m_drawing.isPatterned || ground.hasNoEdgeIn({column * step, top, step, bottom - top}));
            if (isFree && first < 0)
                first = column;
            if (isFree || first < 0)
                continue;
            const QRectF room = withAir({first * step, top, (column - first) * step, bottom - top});
            // The height can be negative where the headline's foot lies below the band.
            if (room.width() > leastWidth * m_page.width() && room.height() > 0)
                all += room;
            first = -1;
        }
    }

    // To the page's edges and the headline, and to its art.
    QRectF withAir(const QRectF& room) const
    {
        constexpr double margin = 0.03;               // of the page's height
        constexpr double air = 6, belowHeadline = 12; // points
        QRectF inner = grown(room, -air * m_drawing.scale) & grown(m_page, -margin * m_page.height());
        if (m_below > 0)
            inner.setTop(std::max(inner.top(), m_below + belowHeadline * m_drawing.scale));
        return m_drawing.inLineWithHeadline(inner, m_pictures & inner);
    }

    // These must stay declared before the two grounds: members are initialised in this order, and
    // without() reads the drawing and the page.
    const Drawing& m_drawing;
    const QRectF m_page, m_pictures;
    const double m_below;
    const CalmGround m_calm, m_even; // but for faint patterns, which pictures may hide, and without them
};

} // namespace

QVector<QRectF> roomsForAlbum(const Drawing& drawing, const QRectF& pictures, double below, int moving)
{
    return Rooms(drawing, pictures, below, moving).run();
}
