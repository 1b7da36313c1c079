/*
 * Finds where the parts of a drawing go when it grows to fill free area, and writes the new places
 * only after the last check. Boxes take the drawing's whole transform or their grown box, kept
 * clusters one in proportion, and words are placed beside what they stood near. Later steps read
 * the transforms of earlier ones, so clusters come before words and words before lines. The
 * scales, the rims and the parts must be ready before move() runs.
 */
#include "service/composing/tidying/growth/stretcher.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"

using Kind = SlideShape::Kind;

bool Stretcher::move()
{
    // A union skips a null rectangle, so a box with neither width nor height would be lost if it
    // weren't grown by a hair.
    QHash<int, QRectF> clusters;
    for (const Part& part : qAsConst(m_parts))
        if (part.cluster >= 0)
            clusters[part.cluster] |= grown(part.box, 0.01);
    for (const QRectF& cluster : qAsConst(clusters))
        if (areaOf(cluster) > 0.5 * areaOf(m_used))
            return false; // it would only leave what is around it
    // The parts of a cluster share the transform of its whole rectangle, so they keep their places
    // towards each other. Lines need a transform, too, as isSound() tests them by it; that of
    // words is replaced below.
    for (Part& part : m_parts)
        if (part.cluster >= 0)
            part.move = transformBetween(clusters[part.cluster], mappedInForm(m_all, clusters[part.cluster]));
        else
            part.move = hasRims(part) ? transformBetween(part.box, grownBox(part)) : m_all;
    // The keys come in no fixed order, which doesn't matter here: a cluster is measured against
    // stretched boxes, not against other clusters.
    for (const int cluster : clusters.keys())
        keepTouching(cluster);
    QVector<Part*> words;
    for (Part& part : m_parts)
        if (part.way == Way::Words)
            words += &part;
    // From top to bottom, so that words can lean on those above them, whose move is already found
    // by then.
    std::stable_sort(words.begin(), words.end(),
                     [](auto* one, auto* other) { return one->box.top() < other->box.top(); });
    for (int i = 0; i < words.size(); ++i)
        words[i]->move = transformBetween(words[i]->box, placeOfWords(*words[i], words.mid(0, i)));
    keepWordsLevel();
    if (!isSound())
        return false;
    // All lines are worked out before the first box is written, because lineOf() and isStub() read
    // the former ends and boxes from m_drawing. A refusal here still leaves the boxes as they
    // were.
    QVector<QRectF> lines;
    for (const Part& part : qAsConst(m_parts))
        if (part.way == Way::Line) {
            const std::optional<QRectF> line = lineOf(part);
            if (!line || isStub(part, *line))
                return false;
            lines += *line;
        }
    int line = 0;
    for (const Part& part : qAsConst(m_parts))
        if (part.way == Way::Line)
            m_drawing.boxes[part.shape] = lines[line++];
        else
            place(part);
    for (const int shape : qAsConst(m_unseen))
        m_drawing.boxes[shape] = m_all.mapRect(m_drawing.boxes[shape]);
    for (const int group : qAsConst(m_opened))
        m_drawing.stretched.insert(group);
    return true;
}

// What keeps its form fills less than its place, and would come off the boxes at whose edges it hangs.
void Stretcher::keepTouching(int cluster)
{
    constexpr double near = 3; // points
    QVector<double> across, down;
    // Notes the shift that brings back the former gap: an edge that touched and is now 6 off gives
    // -6. Gaps that were 3 points or more don't count.
    const auto take = [&](QVector<double>& ways, double gap, double now) {
        if (std::abs(gap) < near * m_scale)
            ways += gap - now;
    };
    for (const Part& kept : qAsConst(m_parts)) {
        if (kept.cluster != cluster)
            continue;
        for (const Part& other : qAsConst(m_parts)) {
            if (other.way != Way::Stretched || gapBetween(kept.box, other.box) > near * m_scale)
                continue;
            const QRectF &was = kept.box, &there = other.box;
            const QRectF now = kept.move.mapRect(was), thereNow = other.move.mapRect(there);
            const double wide = std::min(was.right(), there.right()) - std::max(was.left(), there.left());
            const double high = std::min(was.bottom(), there.bottom()) - std::max(was.top(), there.top());
            // An overlap of 80 across and 0 down means that one lies above the other, so the
            // upright gaps count; otherwise those at the sides.
            if (wide > high) {
                take(down, was.top() - there.bottom(), now.top() - thereNow.bottom());
                take(down, was.bottom() - there.top(), now.bottom() - thereNow.top());
            } else {
                take(across, was.left() - there.right(), now.left() - thereNow.right());
                take(across, was.right() - there.left(), now.right() - thereNow.left());
            }
        }
    }
    const auto shared = [](const QVector<double>& ways) { // between two boxes it stays in the middle
        // Shifts that agree within 1 become one: -6 and -5.5 give -6, while -6 and 6 give 0. The
        // test for emptiness comes before the iterators are read, as they point at nothing then.
        const auto [least, most] = std::minmax_element(ways.begin(), ways.end());
        return !ways.isEmpty() && *most - *least < 1 ? *least : 0;
    };
    const QTransform shift = QTransform::fromTranslate(shared(across), shared(down));
    for (Part& part : m_parts)
        if (part.cluster == cluster)
            part.move *= shift;
}

// Nothing comes over anything else.
bool Stretcher::isSound() const
{
    constexpr double near = 5;       // points
    constexpr double covered = 0.03; // of the smaller one
    // The divisor is at least 1, so that boxes without area, such as those of level lines, give 0.
    const auto overlap = [](const QRectF& one, const QRectF& other) {
        return areaOf(one & other) / std::max(1.0, std::min(areaOf(one), areaOf(other)));
    };
    // Measured against what was before, so a former overlap may stay. At scale 1 a gap of 20 may
    // shrink to just above 4.5, one of 2 to just above 1.5.
    const auto areApart = [&](const QRectF& box, const QRectF& other, const QRectF& now, const QRectF& otherNow) {
        return overlap(now, otherNow) < overlap(box, other) + covered &&
               gapBetween(now, otherNow) > std::min(gapBetween(box, other), near * m_scale) - 0.5;
    };
    for (int i = 0; i < m_parts.size(); ++i) {
        const Part& one = m_parts[i];
        const QRectF now = one.move.mapRect(one.box);
        for (const int other : m_among) {
            const QRectF box = m_drawing.shownBox(other);
            if (!areApart(one.box, box, now, box))
                return false;
        }
        for (int j = 0; j < i && one.way != Way::Line; ++j)
            if (const Part& other = m_parts[j]; other.way != Way::Line &&
                                                (one.way != Way::Stretched || other.way != Way::Stretched) &&
                                                !areApart(one.box, other.box, now, other.move.mapRect(other.box)))
                return false;
    }
    return true;
}

void Stretcher::place(const Part& part)
{
    const int shape = part.shape;
    const QRectF box = m_drawing.boxes[shape], words = m_drawing.letters[shape];
    if (part.way == Way::Words) { // letters are never stretched
        m_drawing.letters[shape] = part.move.mapRect(words);
        // The margin between frame and letters grows like the letters: 10 becomes 15 if m_by is
        // 1.5.
        const QPointF corner = m_drawing.letters[shape].topLeft() - (words.topLeft() - box.topLeft()) * m_by;
        m_drawing.boxes[shape] = {corner, box.size() * m_by};
        return;
    }
    if (part.way == Way::Kept) {
        if (at(shape).kind == Kind::Group)
            m_drawing.place(shape, part.move.mapRect(box));
        else
            std::tie(m_drawing.boxes[shape], m_drawing.letters[shape]) =
                std::pair(part.move.mapRect(box), part.move.mapRect(words));
        return;
    }
    // This is the box as seen. A shape on its side stores its frame unturned, so 40 by 100 becomes
    // 100 by 40 about the same centre.
    const QRectF now = part.move.mapRect(part.box);
    m_drawing.boxes[shape] = liesOnSide(at(shape)) ? centredIn(now, now.size().transposed()) : now;
    if (!at(shape).hasText())
        return;
    const QString anchor = Inheritance(m_drawing.slide, at(shape).node).ofFrame("anchor").as_string("t");
    const QString align = Inheritance(m_drawing.slide, at(shape).node)
                              .ofParagraph(at(shape).lines.first().paragraph, "algn")
                              .as_string("l");
    // Letters grow by m_by both ways, however the box is stretched. They are first set from the
    // middle; then the side to which they are aligned gets its former inset times m_by, so 10
    // becomes 12 at 1.2.
    QRectF letters({}, words.size() * m_by);
    letters.moveCenter(now.center() + (words.center() - part.box.center()) * m_by);
    if (align == "l")
        letters.moveLeft(now.left() + (words.left() - part.box.left()) * m_by);
    else if (align == "r")
        letters.moveRight(now.right() - (part.box.right() - words.right()) * m_by);
    if (anchor == "t")
        letters.moveTop(now.top() + (words.top() - part.box.top()) * m_by);
    else if (anchor == "b")
        letters.moveBottom(now.bottom() - (part.box.bottom() - words.bottom()) * m_by);
    m_drawing.letters[shape] = letters;
}

// Beside what they stood near, else in the middle of where they would lie.
QRectF Stretcher::placeOfWords(const Part& words, const QVector<Part*>& placed) const
{
    const QRectF cell = m_all.mapRect(words.box);
    QRectF place = centredIn(cell, words.box.size() * m_by);
    constexpr double larger = 1.3; // letters
    const double near = at(words.shape).size();
    struct Side {
        double gap = 1e9, at = 0;
    };
    Side left, right, above, below;
    const auto take = [](Side& side, double gap, double at) {
        if (gap < side.gap)
            side = {gap, at};
    };
    for (const Part& other : m_parts) {
        if (other.way == Way::Words || holds(other.box, words.box))
            continue;
        const QRectF now = other.move.mapRect(other.box);
        // The tests of height and width leave out flat lines, which have no side to stand beside.
        // isAbove holds for what lies below, too.
        const bool isBeside =
            other.box.top() < words.box.bottom() && other.box.bottom() > words.box.top() && other.box.height() > 1;
        const bool isAbove =
            other.box.left() < words.box.right() && other.box.right() > words.box.left() && other.box.width() > 1;
        if (isBeside && other.box.right() <= words.box.center().x())
            take(left, words.box.left() - other.box.right(), now.right());
        if (isBeside && other.box.left() >= words.box.center().x())
            take(right, other.box.left() - words.box.right(), now.left());
        if (isAbove && other.box.bottom() <= words.box.center().y())
            take(above, words.box.top() - other.box.bottom(), now.bottom());
        if (isAbove && other.box.top() >= words.box.center().y())
            take(below, other.box.top() - words.box.bottom(), now.top());
    }
    // Words lean on other words only if those have letters more than 1.3 times as large: 14 under
    // 28 does, as the limit is 18.2. Their move must be set already, hence the order in move().
    for (const Part* figure : placed) // which these words explain
        if (at(figure->shape).size() > larger * near && figure->box.bottom() <= words.box.center().y() &&
            figure->box.left() < words.box.right() && figure->box.right() > words.box.left())
            take(above, words.box.top() - figure->box.bottom(), figure->move.mapRect(figure->box).bottom());
    // With letters of 20, a gap of 5 holds against one of 12, as 5 + 6 is less; against 10 it
    // doesn't, and neither side is followed.
    const auto holdsTo = [&](const Side& one, const Side& other) {
        return one.gap < near && one.gap + 0.3 * near < other.gap;
    };
    const QString align = Inheritance(m_drawing.slide, at(words.shape).node)
                              .ofParagraph(at(words.shape).lines.first().paragraph, "algn")
                              .as_string("l");
    if (holdsTo(left, right))
        place.moveLeft(left.at + left.gap * m_by);
    else if (holdsTo(right, left))
        place.moveRight(right.at - right.gap * m_by);
    else if (align == "l" && right.gap > near)
        place.moveLeft(cell.left());
    else if (align == "r" && left.gap > near)
        place.moveRight(cell.right());
    if (holdsTo(above, below))
        place.moveTop(above.at + above.gap * m_by);
    else if (holdsTo(below, above))
        place.moveBottom(below.at - below.gap * m_by);
    return place;
}

// What has begun on one level still does, whatever each of them stood near.
void Stretcher::keepWordsLevel()
{
    constexpr double nearly = 1; // points
    // A copy, so that a shift made in the loop doesn't change what later words are compared with.
    // The highest top wins: level words that came to 100 and 104 both end at 100.
    const QVector<Part> former = m_parts;
    for (Part& part : m_parts) {
        if (part.way != Way::Words)
            continue;
        const double now = part.move.mapRect(part.box).top();
        double top = now;
        for (const Part& other : former)
            if (other.way == Way::Words && std::abs(other.box.top() - part.box.top()) < nearly * m_scale)
                top = std::min(top, other.move.mapRect(other.box).top());
        part.move *= QTransform::fromTranslate(0, top - now);
    }
}

// It ends where it did, at the edge of a box or of a form that has kept its proportions.
std::optional<QRectF> Stretcher::lineOf(const Part& line) const
{
    const auto [start, end] = m_drawing.endsOf(line.shape);
    QPointF from = moved(start), to = moved(end);
    // The ends may follow different parts, which would tilt an upright line. It gets the mean
    // instead: 101 and 103 both become 102.
    if (std::abs(start.x() - end.x()) < 0.5)
        from.rx() = to.rx() = (from.x() + to.x()) / 2;
    if (std::abs(start.y() - end.y()) < 0.5)
        from.ry() = to.ry() = (from.y() + to.y()) / 2;
    return m_drawing.lineBetween(line.shape, from, to);
}

// Boxes that grow towards what it comes from leave a part of it that is seen.
bool Stretcher::isStub(const Part& line, const QRectF& now) const
{
    // At scale 1 a line of 100 has to keep 24, one of 30 only 18.
    constexpr double kept = 0.6, enough = 24; // of its length; points
    const auto lengthOf = [](const QRectF& box) { return QLineF(box.topLeft(), box.bottomRight()).length(); };
    return lengthOf(now) < std::min(kept * lengthOf(m_drawing.boxes[line.shape]), enough * m_scale);
}

// A stretched box at whose edge the end lies decides at once. A kept form is only remembered, and
// a later one replaces it; words count while nothing else is found. With no part near, withRims()
// decides.
QPointF Stretcher::moved(const QPointF& end) const
{
    constexpr double near = 4; // points
    const auto isNear = [&](const Part& part) { return grown(part.box, near * m_scale).contains(end); };
    const Part* found = nullptr;
    for (const Part& part : m_parts) {
        if (part.way == Way::Line || !isNear(part))
            continue;
        const bool hasFreeCorners = !isBox(formOf(at(part.shape))); // its edge lies within its frame
        if (part.way == Way::Stretched && (hasFreeCorners || !grown(part.box, -near * m_scale).contains(end)))
            return part.move.map(end);
        if (part.way == Way::Kept || (part.way == Way::Words && !found))
            found = &part;
    }
    return found ? found->move.map(end) : withRims(end);
}

// A loose end at the drawing's edge, such as that of a timeline, reaches as far as the boxes.
QPointF Stretcher::withRims(const QPointF& end) const
{
    constexpr double near = 12; // points
    const auto isNear = [&](double one, double other) { return std::abs(one - other) < near * m_scale; };
    // -1 leads outwards to the left or the top, 1 to the right or the bottom. With rims 6 wide, an
    // end at the left edge goes 6 further left than m_all takes it.
    const double aside = isNear(end.x(), m_used.left()) ? -1 : isNear(end.x(), m_used.right()) ? 1 : 0;
    const double away = isNear(end.y(), m_used.top()) ? -1 : isNear(end.y(), m_used.bottom()) ? 1 : 0;
    return m_all.map(end) + QPointF(aside * m_rims.width(), away * m_rims.height());
}
