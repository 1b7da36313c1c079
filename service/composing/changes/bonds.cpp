#include "service/composing/changes/bonds.h"

#include "service/package/geometry.h"

#include <QLineF>

using Kind = SlideShape::Kind;
using Pair = Relations::Pair;
using Thing = Relations::Thing;

namespace
{

// A badge on a card's edge, not what lies on the card.
bool touch(const QRectF& one, const QRectF& other, double within)
{
    constexpr double nearlyAll = 0.9;
    return gapBetween(one, other) <= within && std::max(shareIn(one, other), shareIn(other, one)) < nearlyAll;
}

struct Span {
    double from = 0, to = 0;

    double distanceTo(const Span& other) const
    {
        return std::max(std::abs(from - other.from), std::abs(to - other.to));
    }
    bool overlaps(const Span& other) const { return from < other.to && other.from < to; }
};

struct Spans {
    Span across, down;

    explicit Spans(const QRectF& box)
        : across{box.left(), box.right()}
        , down{box.top(), box.bottom()}
    {
    }
};

// A heading and the box below it have one width, the steps of a row one height, as long as they stand so.
bool leaveSpan(const Pair& one, const Pair& other, Span Spans::*shared, Span Spans::*free, double unit)
{
    const double same = unit, apart = 4 * unit;
    const Spans was(one.was->box), otherWas(other.was->box), now(one.now->box), otherNow(other.now->box);
    return (was.*shared).distanceTo(otherWas.*shared) < same && (now.*shared).distanceTo(otherNow.*shared) > apart &&
           (was.*free).overlaps(otherWas.*free) == (now.*free).overlaps(otherNow.*free);
}

// A few letters that say what an arrow means.
bool leavesLine(const Pair& label, const Pair& line)
{
    constexpr double near = 1, away = 1.6; // of a line's height
    constexpr int longest = 16;
    return line.was->isStraight() && line.now->isStraight() && !label.was->hasForm() && label.was->lines.size() == 1 &&
           label.was->length <= longest && gapBetween(label.was->box, line.was->way()) < near * label.was->height &&
           gapBetween(label.now->box, line.now->way()) > away * label.now->height;
}

// Something stands on a level line or hangs from it, as a wheel does on its rail. Ends of lines are another matter.
bool leavesRail(const Pair& thing, const Pair& rail, double unit)
{
    const QRectF &was = thing.was->box, &line = rail.was->box;
    return rail.was->isStraight() && line.height() < unit && thing.was->hasForm() && thing.was->lines.isEmpty() &&
           was.center().x() > line.left() && was.center().x() < line.right() &&
           std::min(std::abs(was.bottom() - line.top()), std::abs(was.top() - line.bottom())) <= unit &&
           gapBetween(thing.now->box, rail.now->box) > 3 * unit;
}

bool part(const Pair& one, const Pair& other, double unit)
{
    const double touching = unit, apart = 3 * unit;
    if (leavesRail(one, other, unit) || leavesRail(other, one, unit))
        return true;
    const auto isForm = [](const Thing& thing) {
        return thing.hasForm() && thing.kind != Kind::Line && !thing.isTitle;
    };
    const bool arePictures = one.was->kind == Kind::Picture && other.was->kind == Kind::Picture; // laid out anew
    if (!isForm(*one.was) || !isForm(*other.was) || arePictures)
        return leavesLine(one, other) || leavesLine(other, one);
    return (touch(one.was->box, other.was->box, touching) && gapBetween(one.now->box, other.now->box) > apart) ||
           leaveSpan(one, other, &Spans::across, &Spans::down, unit) ||
           leaveSpan(one, other, &Spans::down, &Spans::across, unit);
}

// A headline's letters begin a little behind its frame; others stand in line with the one or the other.
double distanceToStart(const QRectF& box, const Thing& headline)
{
    return std::min(std::abs(box.left() - headline.box.left()), std::abs(box.left() - headline.frame.left()));
}

// Letters that aren't centred have no middle that anybody sees.
double distanceToMiddle(const QRectF& box, const Thing& headline)
{
    return std::max(std::abs(box.center().x() - headline.box.center().x()),
                    std::abs(box.center().x() - headline.frame.center().x()));
}

// Nobody sees where its frame begins.
bool isCentred(const Thing& headline, double inLine)
{
    return headline.box.left() > headline.frame.left() + headline.height &&
           distanceToMiddle(headline.frame, headline) < inLine;
}

} // namespace

QSet<int> partedIn(const QVector<Pair>& things, double unit)
{
    QSet<int> parted;
    for (int i = 0; i < things.size(); ++i)
        for (int j = 0; j < i; ++j)
            if (part(things[i], things[j], unit))
                parted += {things[i].was->id, things[j].was->id};
    return parted;
}

bool leavesHeadline(const Pair& thing, const Pair& headline, double unit)
{
    const double inLine = 2 * unit, outOfLine = 4 * unit;
    const QRectF &was = thing.was->box, &now = thing.now->box;
    if (now.left() < unit || was.top() < headline.was->box.center().y())
        return false;
    const double start = std::min(headline.was->box.left(), headline.was->frame.left());
    const double startNow = std::min(headline.now->box.left(), headline.now->frame.left());
    const bool hadOneMiddle = distanceToMiddle(was, *headline.was) < inLine;
    const bool isCentred = ::isCentred(*headline.now, inLine);
    const bool hadOneStart = !hadOneMiddle && !isCentred && distanceToStart(was, *headline.was) < inLine;
    const double farthest = isCentred ? startNow / 2 : startNow - outOfLine;
    return (hadOneStart && distanceToStart(now, *headline.now) > outOfLine) ||
           (hadOneMiddle && distanceToMiddle(now, *headline.now) > outOfLine) ||
           (was.left() > start - inLine && now.left() < farthest);
}
