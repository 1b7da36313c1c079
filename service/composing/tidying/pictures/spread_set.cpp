/*
 * Puts a chosen arrangement on the slide. set first evens out the places, giving like pictures one
 * size and texts one level, then checks them against the old lines, the page's art and the ground
 * behind words. Only when all of that has passed does a second loop move shapes and set letters,
 * so a refusal leaves the shapes where they were. The places come relative to the arrangement's
 * own corner and are shifted into the room only in set.
 */
#include "service/composing/tidying/pictures/spread.h"

#include "service/composing/tidying/calm_ground.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

#include <QScopeGuard>

// Short lines that begin at the left end before their frame does.
QRectF Spread::wordsIn(int part, const QRectF& place) const
{
    const int text = m_parts[part].shapes.first();
    const Inheritance inherited(m_drawing.slide, at(text).node);
    // A missing alignment counts as left. One line that is aligned otherwise, or runs from right
    // to left, makes the whole place count.
    const bool isAtLeft = std::all_of(at(text).lines.begin(), at(text).lines.end(), [&](const SlideLine& line) {
        return QString(inherited.ofParagraph(line.paragraph, "algn").as_string("l")) == "l" &&
               !line.text.isRightToLeft();
    });
    // The letters' width and one letter's size to spare, both scaled: 1.2 * (200 + 20) gives 264,
    // so in a place 400 wide only the left 264 are looked at. The height stays that of the place.
    const double width = m_raised * (m_drawing.letters[text].width() + at(text).size());
    return isAtLeft && width < place.width() ? QRectF(place.topLeft(), QSizeF(width, place.height())) : place;
}

// Pictures of one size keep one, and stay level if they were.
QVector<std::pair<int, QRectF>> Spread::withEqualPictures(QVector<std::pair<int, QRectF>> places) const
{
    constexpr double nearly = 8; // points
    // Judged by the boxes before the move. Drawings count as well as pictures; texts do not, and
    // pass through the loop below unchanged.
    const auto areAlike = [&](int part, int other) {
        const QRectF &one = m_parts[part].box, &another = m_parts[other].box;
        return m_parts[part].kind != Part::Text && m_parts[other].kind != Part::Text &&
               std::abs(one.width() - another.width()) < nearly * m_drawing.scale &&
               std::abs(one.height() - another.height()) < nearly * m_drawing.scale;
    };
    // Comparing with the untouched places makes the result independent of the order in which they
    // are changed.
    const auto former = places;
    for (auto& [part, place] : places) {
        double by = 1, top = place.top();
        for (const auto& [other, there] : former)
            if (areAlike(part, other)) {
                by = std::min(by, there.height() / place.height());
                // Only those that stood level before and still lie side by side share a top, which
                // is the lowest of theirs.
                if (std::abs(m_parts[part].box.top() - m_parts[other].box.top()) < nearly * m_drawing.scale &&
                    there.top() < place.bottom() && there.bottom() > place.top())
                    top = std::max(top, there.top());
            }
        const QRectF even = centredIn(place, by * place.size());
        // The top is held back so that the smaller picture does not leave its place. A place from
        // 0 to 200, shrunk to 150 beside one that begins at 30, may begin at 50 at most and so
        // gets 30.
        place = even.translated(0, std::min(top, place.bottom() - even.height()) - even.top());
    }
    return places;
}

// Columns of text that have begun on one level still do.
QVector<std::pair<int, QRectF>> Spread::withLevelTexts(QVector<std::pair<int, QRectF>> places) const
{
    constexpr double nearly = 3; // points
    const auto isText = [&](const auto& place) { return m_parts[place.first].kind == Part::Text; };
    const auto areColumns = [&](const auto& one, const auto& other) {
        const double apart = m_parts[one.first].box.top() - m_parts[other.first].box.top();
        // The tops are compared in the old boxes, the overlap in height in the new places: texts
        // that are now stacked are no columns any more.
        return isText(one) && isText(other) && std::abs(apart) < nearly * m_drawing.scale &&
               one.second.top() < other.second.bottom() && other.second.top() < one.second.bottom();
    };
    const auto former = places;
    for (auto& text : places)
        for (const auto& other : former) {
            // Texts only move up, to the other's top, and keep their size. Of columns at 40 and 60
            // the second goes to 40.
            const QRectF raised(QPointF(text.second.left(), other.second.top()), text.second.size());
            // If another place is in the way, the text stays where it is, even if that breaks the
            // level.
            const bool isFree = std::none_of(former.begin(), former.end(), [&](const auto& one) {
                return one.first != text.first && raised.intersects(one.second);
            });
            if (areColumns(text, other) && raised.top() < text.second.top() && isFree)
                text.second = raised;
        }
    return places;
}

// Words above or below a picture, in line with its middle or its left edge, still are. So is a box that names it.
bool Spread::keepsInLine(const QVector<std::pair<int, QRectF>>& places) const
{
    const double nearly = inLine * m_drawing.scale;
    const auto leavesLine = [&](const auto& other, const auto& picture) {
        const QRectF &box = m_parts[other.first].box, &shown = m_parts[picture.first].box;
        const int kind = m_parts[other.first].kind;
        // Leaves only a text or drawing that shares some width but no height with a picture, so
        // one that stands above or below it.
        if (kind == Part::Picture || m_parts[picture.first].kind != Part::Picture || box.left() > shown.right() ||
            box.right() < shown.left() || sharedHeight(box, shown) > 0)
            return false;
        const bool isCentred =
            kind == Part::Whole || m_drawing.isCentredBelow(m_parts[other.first].shapes.first(), shown);
        const double line = isCentred ? 0.5 : 0;
        const auto apart = [&](const QRectF& one, const QRectF& there) {
            return std::abs(one.left() + line * one.width() - there.left() - line * there.width());
        };
        // What was not in line before is free to go anywhere. The limit after the move is twice as
        // wide, so small shifts from evening out do not spoil an arrangement.
        return apart(box, shown) < nearly && apart(other.second, picture.second) > 2 * nearly;
    };
    return std::none_of(places.begin(), places.end(), [&](const auto& other) {
        return std::any_of(places.begin(), places.end(),
                           [&](const auto& picture) { return leavesLine(other, picture); });
    });
}

// Texts in a row above or below a drawing name parts of it. Each keeps its place to them, or all move by as much.
bool Spread::keepsRowsInLine(const QVector<std::pair<int, QRectF>>& places) const
{
    const double nearly = inLine * m_drawing.scale;
    const auto isLabelOf = [&](const auto& text, const auto& drawing) {
        const QRectF &box = m_parts[text.first].box, &drawn = m_parts[drawing.first].box;
        return m_parts[text.first].kind == Part::Text && m_parts[drawing.first].kind == Part::Whole &&
               box.left() < drawn.right() && box.right() > drawn.left() && sharedHeight(box, drawn) <= 0;
    };
    for (const auto& drawing : places) {
        // Where the drawing's own move would take a label, which is what the label's new place is
        // measured against.
        const QTransform move = transformBetween(m_parts[drawing.first].box, drawing.second);
        const auto shiftOf = [&](const auto& text) {
            const double line = m_drawing.alignmentOf(m_parts[text.first].shapes.first()) == "ctr" ? 0.5 : 0;
            const auto heldAt = [&](const QRectF& box) { return box.left() + line * box.width(); };
            return heldAt(text.second) - heldAt(move.mapRect(m_parts[text.first].box));
        };
        for (const auto& one : places)
            for (const auto& other : places)
                if (isLabelOf(one, drawing) && isLabelOf(other, drawing) &&
                    std::abs(m_parts[one.first].box.top() - m_parts[other.first].box.top()) < nearly &&
                    std::abs(shiftOf(one) - shiftOf(other)) > 2 * nearly)
                    return false;
    }
    return true;
}

// Of the page, that it has left in sight.
bool Spread::hidesArt(const Part& part, const QRectF& place) const
{
    constexpr double air = 4; // points
    const auto isOnEdge = [&](const QRectF& box) { return liesOnEdge(m_drawing.bare, m_drawing.page, box); };
    // Only new harm counts: a picture that already hid the art or lay on the edge may go on doing
    // so. On a patterned page the edge does not matter.
    return part.kind == Part::Picture &&
           ((!m_drawing.art.isHiddenBy(part.box) && m_drawing.art.isHiddenBy(grown(place, air), part.box)) ||
            (!m_drawing.isPatterned && !isOnEdge(part.box) && isOnEdge(place)));
}

// Those of one size keep one, below narrow pictures, too.
void Spread::levelCaptions(const QVector<std::pair<int, QRectF>>& places)
{
    std::map<int, double> largest;
    for (const auto& [part, place] : places)
        if (const int caption = m_parts[part].caption; caption >= 0) {
            const double by = growthOfCaption(caption, place.width());
            // Captions are grouped by rounded letter size, so 13.6 and 14.4 share the key 14, and
            // the one that can grow least sets the limit for its group.
            double& most = largest.try_emplace(int(std::lround(at(caption).size())), by).first->second;
            most = std::min(most, by);
        }
    // Handed over after the loop, so growthOfCaption is asked about each caption before any of
    // these limits is in force.
    m_largestCaptions = largest;
}

bool Spread::set(const Laid& chosen, const QRectF& room)
{
    // Pictures first: the texts are raised into space that must be free of the pictures' final
    // places.
    const QVector<std::pair<int, QRectF>> places = withLevelTexts(withEqualPictures(chosen.places));
    levelCaptions(places);
    const auto forget = qScopeGuard([this] { m_largestCaptions.clear(); }); // another arrangement may follow
    // An arrangement that was wrong before may give up its old lines.
    if (!m_isWrong && !(keepsInLine(places) && keepsRowsInLine(places)))
        return false;
    // Centred across, with 0.4 of the spare height above: a layout 400 high in a room of 500
    // begins 40 below its top.
    const QPointF corner(room.center().x() - chosen.size.width() / 2,
                         room.top() + 0.4 * (room.height() - chosen.size.height()));
    for (const auto& [part, place] : places) {
        const QRectF there = place.translated(corner);
        const int caption = m_parts[part].caption;
        // Nothing has been moved yet, so this may still refuse. A text needs calm ground only if
        // it had it before, a caption in any case.
        if (hidesArt(m_parts[part], there) ||
            (m_parts[part].kind == Part::Text && m_drawing.isCalmIn(m_parts[part].box) &&
             !m_drawing.isCalmIn(wordsIn(part, there))) ||
            (caption >= 0 && !m_drawing.isCalmIn(placeOfCaption(part, there))))
            return false;
    }
    for (const auto& [part, place] : places) {
        const Part& one = m_parts[part];
        const QRectF there = place.translated(corner);
        if (one.kind == Part::Text) {
            const int text = one.shapes.first();
            m_column.set(text, there, m_raised, false);
            m_heights[idOf(at(text).node)] = there.height() + 2;
            continue;
        }
        if (one.caption >= 0) {
            // A caption is no part of its own any more, so it gets its place and its size here,
            // through its picture.
            const QRectF words = placeOfCaption(part, there);
            m_column.set(one.caption, words, growthOfCaption(one.caption, there.width()), false);
            m_heights[idOf(at(one.caption).node)] = words.height() + 2;
        }
        // One transform for the whole part keeps its shapes in place to each other. As it starts
        // from the part's box, which for a picture leaves out the clear edge, that edge may reach
        // beyond the new place.
        const QTransform move = transformBetween(one.box, there);
        for (const int shape : one.shapes) {
            m_drawing.place(shape, move.mapRect(m_drawing.boxes[shape]));
            // The horizontal scale of the move: a part that goes from 100 to 150 wide gives 1.5.
            m_drawing.raised[shape] = move.m11();
        }
        // Marks each shape of the body whose topOf is one of the moved shapes, so members of a
        // moved group are found too.
        for (const int shape : qAsConst(m_drawing.body))
            if (one.shapes.contains(m_drawing.topOf(shape)))
                m_drawing.parted.insert(shape);
    }
    return true;
}
