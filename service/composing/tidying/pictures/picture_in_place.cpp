// A picture that no other arrangement has set anew takes the room that is free around it. All else stays where it is,
// and so do the edges that are in line with others.
#include "service/composing/tidying/growth/page_filler.h"
#include "service/composing/workpiece/subject.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/parts/figures.h"

namespace
{

using Kind = SlideShape::Kind;

class PictureInPlace : PageFiller
{
public:
    // `bare`: the page without its headline, too.
    PictureInPlace(Drawing& drawing, const QImage& bare)
        : PageFiller(drawing, bare)
    {
    }

    bool run()
    {
        constexpr double least = 1.1, step = 0.02; // nobody sees less
        constexpr double ofShorterSide = 0.08;     // air
        if (!findPicture())
            return false;
        findCaption();
        if (!collect() || !findOthers())
            return false;
        const double shorterSide = std::min(m_used.width(), m_used.height());
        QRectF room = widestRoom(clear * m_scale);
        double by = std::min(mostGrown(), scaleIn(room));
        for (; by >= least; by -= step) { // a larger one needs more air
            room = widestRoom(std::max(clear * m_scale, ofShorterSide * by * shorterSide));
            if (scaleIn(room) >= by)
                break;
        }
        if (by < least)
            return false;
        take(room, by);
        return true;
    }

private:
    static constexpr double clear = 14, inLine = 4; // points

    bool isPicture(int shape) const
    {
        return (at(shape).kind == Kind::Picture || at(shape).kind == Kind::Media) && at(shape).rotation == 0;
    }

    // The slide's only large one: several of a kind would no longer be alike.
    bool findPicture()
    {
        constexpr double small = 0.05, whole = 0.8; // of the page; less is an icon
        constexpr double ofKind = 0.4;              // of the largest
        double largest = 0, next = 0;
        for (const int shape : m_drawing.outermost()) {
            const double area = isPicture(shape) ? areaOf(m_drawing.boxes[shape] & m_page) : 0;
            if (area > largest)
                m_picture = shape;
            next = std::max(next, std::min(area, largest));
            largest = std::max(largest, area);
        }
        return largest > small * areaOf(m_page) && largest < whole * areaOf(m_page) && next < ofKind * largest &&
               holds(m_page, m_drawing.boxes[m_picture]);
    }

    bool isLong(int text) const
    {
        constexpr int fewest = 60; // in Latin letters
        return at(text).hasMarks() || widthOf(at(text).text()) >= fewest;
    }

    bool hasLines(int text) const // its own, or since it is wrapped
    {
        constexpr double lines = 1.9; // of the letters' size
        return at(text).lines.size() > 1 ||
               (m_drawing.isPlainText(text) && m_drawing.letters[text].height() > lines * at(text).size());
    }

    // A few words right below it, which keep their size.
    void findCaption()
    {
        constexpr double farthest = 0.1; // of the page's height
        const QRectF& box = m_drawing.boxes[m_picture];
        double nearest = farthest * m_page.height();
        for (const int text : m_drawing.outermost()) {
            const QRectF& words = m_drawing.letters[text];
            const double below = words.center().y() - box.bottom();
            if (m_drawing.isPlainText(text) && !isLong(text) && below > 0 && below < nearest &&
                words.center().x() > box.left() && words.center().x() < box.right() && words.width() < box.width()) {
                nearest = below;
                m_caption = text;
            }
        }
    }

    // With what lies on it, or touches it. False where that is a text, or more than the picture.
    bool collect()
    {
        constexpr double touching = 2; // points
        constexpr double most = 2;     // times the picture
        m_shapes = {m_picture};
        m_used = m_drawing.boxes[m_picture];
        const QVector<int> all = m_drawing.outermost();
        const auto isTied = [&](int shape) {
            const QRectF box = m_drawing.shownBox(shape);
            return shape != m_caption && !m_shapes.contains(shape) && !m_drawing.forgotten.contains(shape) &&
                   !(shape < m_picture && holds(box, m_used)) && grown(box, touching * m_scale).intersects(m_used);
        };
        for (auto tied = all.begin(); (tied = std::find_if(all.begin(), all.end(), isTied)) != all.end();) {
            if (at(*tied).hasText() && isLong(*tied))
                return false;
            m_shapes += *tied;
            m_used |= m_drawing.shownBox(*tied);
        }
        m_whole = m_caption < 0 ? m_used : m_used | m_drawing.letters[m_caption];
        return areaOf(m_used) < most * areaOf(m_drawing.boxes[m_picture]);
    }

    // False where something lies among it, and would stay there.
    bool findOthers()
    {
        constexpr double margin = 0.05; // of the page
        m_room = m_drawing.inLineWithHeadline(within(margin), m_whole);
        const Passages& title = m_drawing.order.drawing.title;
        const int headline = title.isEmpty() ? -1 : title.first().parts.first().shape;
        if (headline >= 0)
            m_room.setTop(std::max(m_room.top(), m_drawing.letters[headline].top()));
        m_room |= m_whole;
        for (int shape = 0; shape < m_drawing.content.shapes.size(); ++shape) {
            if (!m_drawing.isSeen(shape) || shape == m_caption || m_shapes.contains(m_drawing.topOf(shape)) ||
                m_drawing.forgotten.contains(shape) || m_drawing.order.drawing.grounds.contains(m_drawing.topOf(shape)))
                continue;
            const QRectF box = grown(m_drawing.coveredBy(shape), 0.1);
            if (holds(box, m_whole)) { // a panel
                m_room &= grown(box, -clear * m_scale) | m_whole;
                continue;
            }
            if (box.intersects(m_whole))
                return false;
            const bool isBeside = sharedHeight(box, m_used) > 0;
            m_keepsTop |= isBeside && isLevelWith(box);
            m_keepsLeft |= !isBeside && std::abs(box.left() - m_used.left()) < inLine * m_scale;
            (isLong(shape) || hasLines(shape) ? m_words : m_others) += box;
        }
        return true;
    }

    // As somebody sees it who has set it there by hand; a mere line of words has to be exactly so.
    bool isLevelWith(const QRectF& other) const
    {
        constexpr double nearly = 16; // points
        constexpr double large = 0.5; // of its height
        const bool isLarge = sharedHeight(other, m_used) > large * m_used.height();
        return std::abs(other.top() - m_used.top()) < (isLarge ? nearly : inLine) * m_scale;
    }

    double mostGrown() const
    {
        constexpr double most = 2.2, asWriting = 1.45, blurred = 1.5;
        constexpr double sharp = 1000; // pixels across the page
        if (m_drawing.isLogoOfCover(m_picture) || m_drawing.isWriting(m_picture))
            return std::min(asWriting, m_drawing.largestGrowthOf(m_shapes));
        const double pixels =
            is(at(m_picture).node, "p:pic") ? m_drawing.order.subjectOf(at(m_picture)).size.width() : 0;
        const double own = pixels * m_page.width() / sharp / std::max(1.0, m_drawing.boxes[m_picture].width());
        double by = std::min(std::clamp(own, blurred, most), m_drawing.largestGrowthOf(m_shapes));
        const Passages& title = m_drawing.order.drawing.title;
        for (const int shape : m_shapes) // labels stay below the headline
            if (at(shape).hasText() && !title.isEmpty())
                by = std::min(by, lineOf(m_drawing.content, title.first().parts.first()).size / at(shape).size());
        return by;
    }

    QRectF widestRoom(double air) const
    {
        const QRectF high = roomAround(true, air), wide = roomAround(false, air);
        return scaleIn(wide) > scaleIn(high) ? wide : high;
    }

    // Of the air that there was to a text, which is more than a label, it takes only a part.
    double airTo(const QRectF& words, double air) const
    {
        constexpr double kept = 0.75, enough = 36; // points
        const double now = gapBetween(words, m_whole);
        return std::min(now, std::max(air, std::min(kept * now, enough * m_scale)));
    }

    // With so much air to others, unless they have less already.
    QRectF roomAround(bool isHighFirst, double air) const
    {
        constexpr double step = 3;
        const double by = step * m_scale;
        const bool isOnPhoto = !m_drawing.order.drawing.grounds.isEmpty();
        const auto isCalmIn = [&](const QRectF& area, bool isAside) {
            return m_calm.hasNoEdgeIn(area) && !(isAside && m_calm.hasPanelsEdgeIn(area));
        };
        const auto isFree = [&](const QRectF& strip, const QPointF& ahead) {
            return holds(m_room, strip) &&
                   (isOnPhoto || isCalmIn(strip | strip.translated(ahead * air), ahead.x() != 0)) &&
                   std::none_of(
                       m_words.begin(), m_words.end(),
                       [&](const QRectF& other) { return grown(other, airTo(other, air) - 0.1).intersects(strip); }) &&
                   std::none_of(m_others.begin(), m_others.end(), [&](const QRectF& other) {
                       return grown(other, std::min(air, gapBetween(other, m_whole)) - 0.1).intersects(strip);
                   });
        };
        QRectF room = m_whole;
        const auto reachUpAndDown = [&] {
            while (!m_keepsTop && isFree({room.left(), room.top() - by, room.width(), by}, {0, -1}))
                room.setTop(room.top() - by);
            while (isFree({room.left(), room.bottom(), room.width(), by}, {0, 1}))
                room.setBottom(room.bottom() + by);
        };
        const auto reachAside = [&] {
            while (!m_keepsLeft && isFree({room.left() - by, room.top(), by, room.height()}, {-1, 0}))
                room.setLeft(room.left() - by);
            while (isFree({room.right(), room.top(), by, room.height()}, {1, 0}))
                room.setRight(room.right() + by);
        };
        if (isHighFirst)
            reachUpAndDown();
        reachAside();
        if (!isHighFirst)
            reachUpAndDown();
        return room;
    }

    // Of the picture: the caption keeps its height.
    double scaleIn(const QRectF& room) const
    {
        const double below = m_whole.height() - m_used.height();
        return std::min(room.width() / m_used.width(), (room.height() - below) / m_used.height());
    }

    void take(const QRectF& room, double by)
    {
        const double below = m_whole.bottom() - m_used.bottom();
        QRectF place = centredIn(m_used, m_used.size() * by);
        place.moveLeft(std::clamp(place.left(), room.left(), std::max(room.left(), room.right() - place.width())));
        place.moveTop(
            std::clamp(place.top(), room.top(), std::max(room.top(), room.bottom() - below - place.height())));
        const QTransform move = transformBetween(m_used, place);
        if (m_caption >= 0) {
            const QRectF& words = m_drawing.letters[m_caption];
            const double aside = m_drawing.isCentredBelow(m_caption, m_drawing.boxes[m_picture])
                                     ? move.map(words.center()).x() - words.center().x()
                                     : place.left() - m_used.left();
            m_drawing.place(m_caption, m_drawing.boxes[m_caption].translated(aside, place.bottom() - m_used.bottom()));
        }
        m_drawing.magnify(m_shapes, move, false);
    }

    int m_picture = -1, m_caption = -1;
    QVector<int> m_shapes;  // that grow as one
    QRectF m_used, m_whole; // by these; with the caption
    QRectF m_room;
    QVector<QRectF> m_words, m_others;
    bool m_keepsTop = false, m_keepsLeft = false;
};

} // namespace

bool Drawing::enlargePicture()
{
    if (bare.isNull() || order.drawing.isCover() ||
        !PictureInPlace(*this, withClearRules(order.inks.groundOf(shownArea()))).run())
        return false;
    area = areaBelow(room.top());
    return true;
}
