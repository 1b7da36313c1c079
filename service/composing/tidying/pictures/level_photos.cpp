// Photos that stand side by side, or one above the other, end in one line: what somebody has dropped there seldom does.
#include "service/composing/rearranging/photo_crop.h"
#include "service/composing/tidying/drawing.h"

#include "service/package/geometry.h"

namespace
{

// Enlarges a photo's frame to the height of its highest neighbour in a row, or the width of its
// widest in a column, and has PhotoCrop fill it. A photo without room for that stays as it is.
class PhotoLeveller
{
public:
    explicit PhotoLeveller(Drawing& drawing)
        : m_drawing(drawing)
    {
        // Photos in groups are left out, and so are hidden ones and those that share area with
        // another visible shape, apart from grounds.
        for (const int shape : qAsConst(drawing.body))
            if (drawing.at(shape).kind == SlideShape::Kind::Picture && drawing.at(shape).group < 0 &&
                !drawing.at(shape).isHidden && covered(shape, drawing.boxes[shape]) <= 0 &&
                PhotoCrop(drawing, shape).isPhoto())
                m_photos += shape;
    }

    bool run()
    {
        bool changes = false;
        // Heights are settled before widths. The |= calls level() even after an earlier change,
        // where || would skip the remaining photos.
        for (const bool isRow : {true, false})
            for (const int photo : qAsConst(m_photos))
                changes |= level(photo, isRow);
        return changes;
    }

private:
    // As the largest of its neighbours.
    bool level(int photo, bool isRow)
    {
        constexpr double visible = 2; // points
        const QRectF box = m_drawing.boxes[photo];
        QRectF wanted = box;
        for (const int other : qAsConst(m_photos)) {
            const QRectF& there = m_drawing.boxes[other];
            if (other == photo || !areNeighbours(box, there, isRow))
                continue;
            // Both ends come from the neighbour, so tops and bottoms meet. It has to be strictly
            // higher, hence a photo never gives up height here; neighbours are judged by the old
            // box, not by the frame found so far.
            if (isRow && there.height() > wanted.height())
                wanted = {box.left(), there.top(), box.width(), there.height()};
            if (!isRow && there.width() > wanted.width())
                wanted = {there.left(), box.top(), there.width(), box.height()};
        }
        if (std::abs(wanted.width() - box.width()) + std::abs(wanted.height() - box.height()) < visible)
            return false;
        const QRectF frame = withRoomFor(photo, wanted, isRow);
        if (frame.isEmpty())
            return false;
        PhotoCrop(m_drawing, photo).fill(frame);
        return true;
    }

    // Beside each other, and nearly level.
    static bool areNeighbours(const QRectF& one, const QRectF& other, bool isRow)
    {
        constexpr double shared = 0.7; // of the larger one
        // The gap between the two, negative where they overlap. Lefts at 530 and 712 with widths
        // of 170 give 712 - 700 = 12. Heights of 260 and 246 that share 246 pass too, as 0.7 * 260
        // is 182.
        const double along = isRow ? std::max(one.left(), other.left()) - std::min(one.right(), other.right())
                                   : std::max(one.top(), other.top()) - std::min(one.bottom(), other.bottom());
        const double level = isRow ? std::min(one.bottom(), other.bottom()) - std::max(one.top(), other.top())
                                   : std::min(one.right(), other.right()) - std::max(one.left(), other.left());
        return along >= 0 &&
               level > shared * (isRow ? std::max(one.height(), other.height()) : std::max(one.width(), other.width()));
    }

    // Its free end, to which it could go on.
    bool endsInLine(int photo, bool isRow) const
    {
        constexpr double nearly = 3; // points
        const auto endOf = [&](int one) {
            return isRow ? m_drawing.boxes[one].right() : m_drawing.boxes[one].bottom();
        };
        // Compared with all photos, not just neighbours, since a common edge may run across the
        // whole arrangement.
        return std::any_of(m_photos.begin(), m_photos.end(), [&](int other) {
            return other != photo && std::abs(endOf(other) - endOf(photo)) < nearly * m_drawing.scale;
        });
    }

    // It may go on to its right, or below, rather than lose much of itself.
    QRectF withRoomFor(int photo, const QRectF& wanted, bool isRow) const
    {
        const PhotoCrop crop(m_drawing, photo);
        constexpr double step = 0.02;
        // With its end in line, the limit equals one step, so only the wanted frame itself is
        // tried. Otherwise it may grow by less than 30%.
        const double most = endsInLine(photo, isRow) ? step : 0.3;
        for (double by = 0; by < most; by += step) {
            const QRectF tried =
                wanted.adjusted(0, 0, isRow ? by * wanted.width() : 0, isRow ? 0 : by * wanted.height());
            // Trying further is pointless here: each later frame contains this one and would meet
            // the same obstacle. The empty result makes level() leave the photo alone.
            if (!isFree(photo, tried))
                return {};
            if (crop.shareKept(tried.size()) > 0)
                return tried;
        }
        return {};
    }

    bool isFree(int photo, const QRectF& frame) const
    {
        constexpr double air = 6; // points
        const QRectF& box = m_drawing.boxes[photo];
        const double near = air * m_drawing.scale;
        // Measured against the present state: a caption closer than the 6 points of air does not
        // forbid a new frame, as long as the total area covered does not increase.
        return grown(m_drawing.area, 1).contains(frame) &&
               (!m_drawing.art.isHiddenBy(frame) || m_drawing.art.isHiddenBy(box)) &&
               covered(photo, grown(frame, near)) <= covered(photo, grown(box, near));
    }

    // By all that is on the slide besides; what lies on a photo points at something there.
    double covered(int photo, const QRectF& area) const
    {
        // Stacking order plays no part, so shapes behind the photo count like those on it. Where
        // others overlap each other, their common area counts twice.
        double sum = 0;
        for (int other = 0; other < m_drawing.content.shapes.size(); ++other)
            if (other != photo && m_drawing.isSeen(other) && !m_drawing.order.drawing.grounds.contains(other))
                sum += areaOf(area & m_drawing.shownBox(other));
        return sum;
    }

    Drawing& m_drawing;
    QVector<int> m_photos;
};

} // namespace

bool Drawing::levelPhotos()
{
    return PhotoLeveller(*this).run();
}
