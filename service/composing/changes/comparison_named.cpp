/*
 * Tests whether words and lines still belong to the things they stood by or pointed at. A test
 * first finds the partner, mainly from the places before, and then measures the same pair in the
 * places after. What no longer holds goes into m_torn as moved, unlike or apart, and nothing is
 * returned. Limits grow with the unit or with the height of a line of words, and the limit for
 * having been together is mostly tighter than the one for being torn. compareEnds is the way in
 * for lines and calls the tests of length, level and aim itself.
 */
#include "service/composing/changes/bonds.h"
#include "service/composing/changes/comparison.h"

#include "service/package/geometry.h"

#include <QLineF>

using Kind = SlideShape::Kind;
using Thing = Relations::Thing;
using Pair = Relations::Pair;

namespace
{

// Rather than corner to corner.
bool areFaceToFace(const QRectF& one, const QRectF& other)
{
    // True where the middle lies within the width or the height of the box. Boxes from 0 to 10 and
    // from 12 to 22 in both directions fail, as 17 is outside the one and 5 outside the other:
    // they meet only at a corner.
    const auto reaches = [](const QRectF& box, const QPointF& middle) {
        return (box.left() < middle.x() && middle.x() < box.right()) ||
               (box.top() < middle.y() && middle.y() < box.bottom());
    };
    // Asked both ways, since a small label beside the top of a tall box has its own middle within
    // the box's height, but not the box's middle within its own.
    return reaches(one, other.center()) || reaches(other, one.center());
}

// How far the point is from the outline, never negative, whether it lies inside or outside. Forms
// other than the two round ones are taken as their box.
double distanceToEdge(const Thing& thing, const QPointF& point)
{
    const QRectF& box = thing.box;
    if (thing.form == "ellipse" || thing.form == "flowChartConnector") {
        const QPointF away = point - box.center();
        // This is 1 on the outline, less inside and more outside. The distance is taken along the
        // ray from the middle, not by the shortest way: 15 from the middle of a circle 20 wide
        // gives 1.5, and a third of 15 is 5.
        const double by = std::hypot(away.x() / (box.width() / 2), away.y() / (box.height() / 2));
        return std::abs(1 - 1 / std::max(0.001, by)) * std::hypot(away.x(), away.y());
    }
    // Turns negative as soon as the point is beyond one of the sides; then the gap to a box
    // without size at that point is taken instead.
    const double inside =
        std::min({point.x() - box.left(), box.right() - point.x(), point.y() - box.top(), box.bottom() - point.y()});
    return inside >= 0 ? inside : gapBetween(box, {point, QSizeF(0, 0)});
}

// Below or above a picture.
bool mayBeCaption(const Thing& thing)
{
    constexpr int longest = 120, mostLines = 3;
    return !thing.lines.isEmpty() && thing.lines.size() <= mostLines && !thing.isMarked && thing.length <= longest;
}

// How far the line would have to go on beyond this end to meet the box; nothing where it passes by.
std::optional<double> distanceAhead(const Thing& line, int end, const QRectF& box)
{
    // Points outwards, from the other end through this one, so end must be 0 or 1. A line without
    // length has no direction and gets no answer.
    const QPointF from = line.ends[end], way = from - line.ends[1 - end];
    const double length = std::hypot(way.x(), way.y());
    if (length <= 0)
        return {};
    // Narrows the stretch of the way that is inside the box, one axis at a time. Starting at 0
    // leaves out what lies behind the end, and gives 0 where the end is already inside. A line
    // from (0, 0) to (10, 0) and a box from 30 to 50 across its way give 20 to 40, so 20.
    double enters = 0, leaves = 1e9;
    for (const auto& [at, step, low, high] : {std::tuple(from.x(), way.x() / length, box.left(), box.right()),
                                              std::tuple(from.y(), way.y() / length, box.top(), box.bottom())}) {
        // Along this axis the line doesn't move, so dividing would be meaningless: it is between
        // the two edges all the way or misses the box altogether.
        if (std::abs(step) < 1e-6) {
            if (at < low || at > high)
                return {};
            continue;
        }
        // The braces matter: given a list, std::minmax returns values, while two plain arguments
        // would give references to temporaries that are already gone.
        const auto [near, far] = std::minmax({(low - at) / step, (high - at) / step});
        enters = std::max(enters, near);
        leaves = std::min(leaves, far);
    }
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}

} // namespace

// Divides the work: compareWithNamed takes labels to any near shape, while compareWithPictures
// leaves them out and looks at longer words only.
bool Comparison::isLabel(const Thing& thing)
{
    constexpr int longest = 30;
    return thing.lines.size() == 1 && !thing.isMarked && thing.length <= longest;
}

Comparison::Side Comparison::sideOf(const QRectF& label, const QRectF& thing)
{
    constexpr double within = 0.3; // of the label's height
    const double above = thing.top() - label.bottom(), below = label.top() - thing.bottom();
    const double left = thing.left() - label.right(), right = label.left() - thing.right();
    // The gaps are negative where the boxes overlap, and the largest one names the side. A label
    // 20 high that dips 5 into the top of a shape is still Above, as 5 is less than 0.3 of 20;
    // with 8 it is On.
    const double most = std::max({above, below, left, right});
    return most < -within * label.height() ? On
           : most == above                 ? Above
           : most == below                 ? Below
           : most == left                  ? Left
                                           : Right;
}

bool Comparison::isCaptionOf(const QRectF& words, const Thing& picture)
{
    const Side side = sideOf(words, picture.box);
    return picture.kind == Kind::Picture && (side == Above || side == Below);
}

// A label and the nearest shape, or a caption and its picture.
void Comparison::compareWithNamed(const Pair& label)
{
    constexpr double near = 0.8, away = 1.6; // of a line's height
    constexpr double largest = 0.5;          // of the page; others are grounds
    const bool isShort = isLabel(*label.was);
    if ((!isShort && !mayBeCaption(*label.was)) || label.was->hasForm() || label.was->isTitle || wasCramped(*label.was))
        return;
    const QRectF &was = label.was->box, &now = label.now->box;
    const Pair* named = nullptr;
    // Starts as the limit and shrinks with each find, so the nearest shape wins, and the first of
    // two that are equally near.
    double gap = near * label.was->height;
    for (const Pair& other : m_things)
        if (const double width = gapBetween(was, other.was->box);
            other.was != label.was && other.was->hasForm() && other.was->kind != Kind::Line && width < gap &&
            areFaceToFace(was, other.was->box) && (isShort || isCaptionOf(was, *other.was)) &&
            areaOf(other.was->box) < largest * areaOf(m_page)) {
            named = &other;
            gap = width;
        }
    if (!named || moveAsOne(label, *named))
        return;
    const QRectF &thing = named->was->box, &there = named->now->box;
    const Side side = sideOf(was, thing);
    // Where both are about equally wide, being centred can't be told from being aligned at the
    // left, so the left edges have to differ by more than half a line. A label 96 wide centred on
    // a shape of 100 is only 2 off and doesn't count.
    const bool wasCentred = (side == Above || side == Below) &&
                            std::abs(was.center().x() - thing.center().x()) < m_inLine &&
                            std::abs(was.left() - thing.left()) > label.was->height / 2;
    // Another side, too wide a gap or a lost place beside a picture counts as moved. Lost centring
    // is looked at only when none of these holds, so a pair is reported once at most.
    if (sideOf(now, there) != side || gapBetween(now, there) > away * label.now->height ||
        (named->was->kind == Kind::Picture && leavesPlaceAt(label, *named, side)))
        add(m_torn.moved, label, *named);
    else if (wasCentred &&
             std::abs(now.center().x() - there.center().x()) > std::max(m_outOfLine, label.now->height / 2))
        add(m_torn.unlike, label, *named);
}

// Neither its ends nor its middle are where they were beside those of the picture.
bool Comparison::leavesPlaceAt(const Pair& label, const Pair& picture, Side side) const
{
    constexpr double widest = 1.2; // by its picture; others speak of more than that
    const bool isAcross = side == Above || side == Below;
    // Offsets of the two ends along the edge that the words stand at: across for words above or
    // below, down for words at the left or right.
    const auto awayOf = [&](const QRectF& words, const QRectF& shown) {
        const QPointF before = words.topLeft() - shown.topLeft(), behind = words.bottomRight() - shown.bottomRight();
        return isAcross ? std::pair(before.x(), behind.x()) : std::pair(before.y(), behind.y());
    };
    const auto [before, behind] = awayOf(label.was->box, picture.was->box);
    const auto [nowBefore, nowBehind] = awayOf(label.now->box, picture.now->box);
    // The smallest of the three counts, so it is enough that one end or the middle has kept its
    // place. Words flush left under a picture that grows from 100 to 200 wide have moved by 0.
    // Both offsets together are twice that of the middle, hence the half.
    const double moved = std::min({std::abs(nowBefore - before), std::abs(nowBehind - behind),
                                   std::abs(nowBefore + nowBehind - before - behind) / 2});
    return side != On && label.was->box.width() < widest * picture.was->box.width() &&
           moved > std::max(m_outOfLine, label.now->height / 2);
}

// Longer words that stood clearly nearer to one picture than to others at the same side still do.
void Comparison::compareWithPictures(const Pair& words)
{
    constexpr double near = 2.5, clearly = 1.6, hardly = 1.15; // heights of a line; gaps
    if (words.was->lines.isEmpty() || isLabel(*words.was) || words.was->hasForm() || words.was->isTitle ||
        wasCramped(*words.was))
        return;
    const Pair *own = nullptr, *next = nullptr;
    // No picture yet counts as endlessly far, so the first one found always replaces it.
    const auto gapTo = [&](const Pair* picture, const Thing* Pair::*when) {
        return picture ? gapBetween((words.*when)->box, (picture->*when)->box) : 1e9;
    };
    for (const Pair& other : m_things)
        if (other.was->kind == Kind::Picture && gapTo(&other, &Pair::was) < gapTo(own, &Pair::was))
            own = &other;
    // The rival is sought in the places after, since it is the picture that the words might now
    // seem to belong to.
    for (const Pair& other : m_things)
        if (other.was->kind == Kind::Picture && &other != own && gapTo(&other, &Pair::now) < gapTo(next, &Pair::now))
            next = &other;
    if (!next || gapTo(own, &Pair::was) > near * words.was->height)
        return;
    // At least a unit, as words that touch their picture would have a gap of 0, and no multiple of
    // that says anything.
    const double was = std::max(m_unit, gapTo(own, &Pair::was)), now = std::max(m_unit, gapTo(own, &Pair::now));
    const QRectF& box = words.now->box;
    // Gaps of 10 and 30 that become 20 and 22 are torn: 30 is more than 16, and 22 is less than
    // 23. Only the words are noted, not the pictures.
    if (gapTo(next, &Pair::was) > clearly * was && gapTo(next, &Pair::now) < hardly * now &&
        sideOf(box, next->now->box) == sideOf(box, own->now->box))
        m_torn.moved += words.was->id;
}

// Names at the side of a row of forms, as in a table drawn by hand.
void Comparison::compareWithRow(const Pair& label, const Pair& form)
{
    const auto isBeside = [](const Thing& one, const Thing& other) {
        return one.box.right() <= other.box.left() || other.box.right() <= one.box.left();
    };
    const auto apart = [](const Thing& one, const Thing& other) {
        return std::abs(one.box.center().y() - other.box.center().y());
    };
    // Being beside each other is required before and after, so a name that now stands above or
    // below its form is no matter for this test. Only the heights of the middles are compared.
    if (isLabel(*label.was) && !label.was->hasForm() && !label.was->isTitle && form.was->isPainted &&
        isLabel(*form.was) && isBeside(*label.was, *form.was) && isBeside(*label.now, *form.now) &&
        apart(*label.was, *form.was) < m_inLine && apart(*label.now, *form.now) > m_outOfLine)
        add(m_torn.apart, label, form);
}

// "Yes" and "no" beside the arrows of a tree.
void Comparison::compareWithLine(const Pair& label)
{
    constexpr double near = 1.2, away = 2; // of a line of words
    if (!isLabel(*label.was) || label.was->hasForm() || label.was->isTitle)
        return;
    // The box of a slanting line also covers corners far from the line itself, so a straight one
    // is measured along its way.
    const auto gapTo = [](const Thing& words, const Thing& line) {
        return line.isStraight() ? gapBetween(words.box, line.way()) : gapBetween(words.box, line.box);
    };
    const Pair* nearest = nullptr;
    double gap = near * label.was->height;
    // Whatever isn't a line gets the present gap as its width, which is never less than itself,
    // and so is passed over.
    for (const Pair& other : m_things)
        if (const double width = other.was->kind == Kind::Line ? gapTo(*label.was, *other.was) : gap; width < gap) {
            nearest = &other;
            gap = width;
        }
    if (nearest && gapTo(*label.now, *nearest->now) > away * label.now->height)
        add(m_torn.apart, label, *nearest);
}

// Lines that have touched a shape still do, and those that have pointed at it end beside it.
void Comparison::compareEnds(const Pair& line)
{
    // The ends are matched by their index, so the line must have as many now as it had before.
    for (int end = 0; end < line.was->ends.size(); ++end)
        for (const Pair& other : m_things)
            if (other.was->hasForm() && other.was->kind != Kind::Line &&
                leaves(other, line.was->ends[end], line.now->ends[end]))
                add(m_torn.apart, line, other);
    compareLength(line);
    for (const Pair& other : m_things)
        compareLevelLines(line, other);
    // Only an end that touches no form can be aimed at words. Otherwise the form is its target,
    // and the first loop has dealt with that.
    if (line.was->isStraight() && line.now->isStraight())
        for (const int end : {0, 1})
            for (const Pair& other : m_things)
                if (!endsAtForm(line, end) && !other.was->hasForm() && !other.was->isTitle)
                    compareAim(line, end, other);
}

// An arrow from box to box becomes clearly shorter only for letters in them that gain as much by it.
void Comparison::compareLength(const Pair& line)
{
    constexpr double worthIt = 0.55; // its length, times the growth of these letters
    if (!line.was->isStraight() || !line.now->isStraight())
        return;
    const double touching = 6 * m_unit;
    // A set, so that a shape near both ends counts once. Exactly two different shapes have to be
    // joined, or the length isn't judged.
    QSet<int> joined;
    double letters = 0;
    for (const Pair& other : m_things)
        if (other.was->hasForm() && other.was->kind != Kind::Line && other.was->height > 0 &&
            std::any_of(line.was->ends.begin(), line.was->ends.end(),
                        [&](const QPointF& end) { return distanceToEdge(*other.was, end) < touching; })) {
            joined += other.was->id;
            letters = std::max(letters, other.now->height / other.was->height);
        }
    // An arrow of 100 that shrinks to 40 passes when letters grow by 1.5, as 60 is above 55. With
    // 1.2 it is 48, and the arrow and both shapes count as moved.
    if (joined.size() == 2 && line.now->way().length() * letters < worthIt * line.was->way().length())
        m_torn.moved += joined + QSet<int>{line.was->id};
}

// Arrows that lie on one line, such as those of an equation, still do.
void Comparison::compareLevelLines(const Pair& one, const Pair& other)
{
    // Only lines that are all but horizontal have a height to compare; for others there is none,
    // and the pair is passed over. A line compared with itself differs by 0.
    const auto heightOf = [&](const Thing& line) -> std::optional<double> {
        return line.isStraight() && line.box.height() < m_unit ? std::optional(line.box.center().y()) : std::nullopt;
    };
    const auto was = heightOf(*one.was), otherWas = heightOf(*other.was);
    const auto now = heightOf(*one.now), otherNow = heightOf(*other.now);
    if (was && otherWas && now && otherNow && std::abs(*was - *otherWas) < m_unit &&
        std::abs(*now - *otherNow) > m_inLine)
        add(m_torn.apart, one, other);
}

bool Comparison::leaves(const Pair& thing, const QPointF& was, const QPointF& now) const
{
    // An end closer than touching was joined to the shape, one closer than pointing was aimed at
    // it, and one farther off had nothing to do with it.
    const double touching = 3 * m_unit, apart = 5 * m_unit, pointing = 14 * m_unit;
    const double former = distanceToEdge(*thing.was, was), distance = distanceToEdge(*thing.now, now);
    // A joined end may drift up to 5 units off, while one that only pointed has to come within 3.
    // Either is also fine where it has followed the box, close to the spot that its former place
    // is carried to.
    if (former >= pointing || distance <= (former < touching ? apart : touching) ||
        QLineF(transformBetween(thing.was->box, thing.now->box).map(was), now).length() <= apart)
        return false;
    const auto offMiddle = [](const QPointF& end, const QRectF& box) { // of a side
        return std::min(std::abs(end.x() - box.center().x()), std::abs(end.y() - box.center().y()));
    };
    // Forgives an end that was near the middle of a side, is exactly there now, and has gained
    // less than 3 units: from 8 to 10 is kept, from 8 to 11 is not.
    return offMiddle(was, thing.was->box) >= apart || offMiddle(now, thing.now->box) >= m_unit ||
           distance >= former + touching;
}

// Such as the card that it leads to, wherever on that the words stand.
bool Comparison::endsAtForm(const Pair& line, int end) const
{
    // The same limit as for a joined end in leaves(), measured before the arrangement only.
    const double touching = 3 * m_unit;
    return std::any_of(m_things.begin(), m_things.end(), [&](const Pair& other) {
        return other.was->hasForm() && other.was->kind != Kind::Line &&
               distanceToEdge(*other.was, line.was->ends[end]) < touching;
    });
}

// It leads to some words, which say what the thing at its other end is.
void Comparison::compareAim(const Pair& line, int end, const Pair& words)
{
    constexpr double near = 24, farther = 1.5; // points
    const auto was = distanceAhead(*line.was, end, words.was->box);
    if (!was || *was > near * m_unit)
        return;
    // A unit more on the box, so that a line that now passes just by the words still counts as
    // leading to them. They may be up to 36 units ahead, where 24 was the limit before.
    const auto now = distanceAhead(*line.now, end, grown(words.now->box, m_unit));
    if (!now || *now > farther * near * m_unit)
        add(m_torn.apart, line, words);
}
