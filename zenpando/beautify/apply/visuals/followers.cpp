/*
 * Keeps shapes at their side of a leader after the leader has moved or changed size. The leader's
 * tags hold three parallel lists of ids, gaps and sides; the ids are resolved to shapes below an
 * anchor unit, and places are worked out from the leader's present frame. The walk then goes on
 * with the moved shape as the next leader. So the leader must have its final frame before the walk
 * begins.
 */
#include "zenpando/beautify/apply/visuals/followers.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include "host/document/shape.h"

#include <QSet>

#include <cmath>

namespace
{

struct Follower {
    Shape* shape;
    QString side;
    double gap; // points
};

// Two kinds of nothing are told apart: nullopt when the lists are missing or differ in length, and
// an empty vector when the lists fit but no entry leads to a shape, as happens without an anchor.
std::optional<std::vector<Follower>> followersOf(const KPandoBeautifyUnit* anchor, Shape& leader)
{
    const auto list = [&](const QString& tag) {
        const QString text = leader.tags().value(tag);
        return text.isEmpty() ? QStringList() : text.split(QLatin1Char(';'));
    };
    const QStringList ids = list(TagKey::followerIds);
    const QStringList gaps = list(TagKey::followerGaps);
    const QStringList sides = list(TagKey::followerSides);
    if (ids.isEmpty() || gaps.size() != ids.size() || sides.size() != ids.size())
        return std::nullopt;

    std::vector<Follower> followers;
    for (int i = 0; anchor && i < ids.size(); ++i) {
        // With a top index of 7, an id ending in 12_3 is looked up as 7_3. value(2) gives an empty
        // text for an id with fewer parts, and the size check below then skips that entry.
        const QStringList id = ids[i].split(QLatin1Char('*'));
        // The first number is that of the diagram, which differs for each copy.
        const QString index = anchor->topIndex() + id.value(2).mid(id.value(2).indexOf(QLatin1Char('_')));
        const KPandoBeautifyUnit* unit = id.size() == 3 ? anchor->findChild(id[1], index, true) : nullptr;
        // Text that is no number reads as 0, and an infinite or NaN gap is replaced by 0, so a bad
        // gap puts the follower right against the leader.
        const double gap = gaps[i].toFloat();
        if (unit && unit->shape() && !sides[i].isEmpty())
            followers.push_back({unit->shape(), sides[i].toLower(), std::isfinite(gap) ? gap : 0});
    }
    return followers;
}

// Beside a side with its gap, or centred on it. Nothing for a side that there isn't.
std::optional<QRectF> placeOf(const Follower& follower, const QRectF& leader)
{
    const QMap<QString, QPointF> middles = {{QStringLiteral("tc"), {leader.center().x(), leader.top()}},
                                            {QStringLiteral("bc"), {leader.center().x(), leader.bottom()}},
                                            {QStringLiteral("lc"), {leader.left(), leader.center().y()}},
                                            {QStringLiteral("rc"), {leader.right(), leader.center().y()}}};
    // Starts from the follower's own frame, and the moves below change its position but not its
    // size.
    QRectF frame = follower.shape->frame();
    if (const auto middle = middles.find(follower.side); middle != middles.end())
        frame.moveCenter({std::trunc(middle->x()), std::trunc(middle->y())});
    else if (follower.side == QLatin1String("t"))
        frame.moveBottom(leader.top() - follower.gap);
    else if (follower.side == QLatin1String("b"))
        frame.moveTop(leader.bottom() + follower.gap);
    else if (follower.side == QLatin1String("l"))
        frame.moveRight(leader.left() - follower.gap);
    else if (follower.side == QLatin1String("r"))
        frame.moveLeft(leader.right() + follower.gap);
    else
        return std::nullopt;
    return frame;
}

HRESULT placeFollowers(const KPandoBeautifyUnit* anchor, Shape& leader, QSet<const Shape*>& placed)
{
    const std::optional<std::vector<Follower>> followers = followersOf(anchor, leader);
    if (!followers)
        return S_FALSE;
    for (const Follower& follower : *followers) {
        const std::optional<QRectF> place = placeOf(follower, leader.frame());
        if (!place || placed.contains(follower.shape))
            continue;
        // Entered before going deeper: if A names B and B names A, the walk would otherwise never
        // end.
        placed.insert(follower.shape);
        HRESULT code = follower.shape->setFrame(*place);
        // A follower without lists of its own answers S_FALSE here, which is no failure, so its
        // siblings are still placed.
        if (succeeded(code))
            code = placeFollowers(anchor, *follower.shape, placed);
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT followLeader(const KPandoBeautifyUnit* anchor, Shape& leader)
{
    // The leader counts as placed from the start, so a follower that names it in turn can't move
    // it.
    QSet<const Shape*> placed = {&leader};
    return placeFollowers(anchor, leader, placed);
}

HRESULT followerShapes(const KPandoBeautifyUnit* anchor, Shape& leader, std::vector<Shape*>& followers)
{
    const std::optional<std::vector<Follower>> found = followersOf(anchor, leader);
    if (!found)
        return E_FAIL;
    for (const Follower& follower : *found)
        followers.push_back(follower.shape);
    return S_OK;
}
