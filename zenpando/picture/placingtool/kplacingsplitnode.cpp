/*
 * Cuts a set of rectangles into a binary tree of halves and gives each cut a handle. divide()
 * builds the tree first and the handles after it; updateHandle() can renew them when the
 * rectangles change but the cuts stay. Nodes hold indexes into the caller's vector, so later calls
 * need a vector in the same order.
 */
#include "zenpando/picture/placingtool/kplacingsplitnode.h"

#include <algorithm>
#include <numeric>

namespace
{

constexpr int thinnestHandle = 6; // pixels

std::unique_ptr<KPlacingSplitNode> divided(const QVector<QRect>& frames, QVector<int> indexes)
{
    constexpr int overlap = 1; // pixels, by rounding
    auto node = std::make_unique<KPlacingSplitNode>();
    node->frames = indexes;
    for (const auto orientation : {KPlacingSplitNode::SideBySide, KPlacingSplitNode::Stacked}) {
        const bool isUpright = orientation == KPlacingSplitNode::SideBySide;
        const auto start = [&](int frame) { return isUpright ? frames[frame].left() : frames[frame].top(); };
        const auto end = [&](int frame) { return isUpright ? frames[frame].right() : frames[frame].bottom(); };
        std::stable_sort(indexes.begin(), indexes.end(), [&](int a, int b) { return start(a) < start(b); });
        for (int count = 1, reach = indexes.isEmpty() ? 0 : end(indexes[0]); count < indexes.size(); ++count) {
            // A cut fits where the frames sorted so far end before the next one starts, give or
            // take rounding. QRect's right() is the last pixel inside: with a next left() of 100,
            // a reach of 101 passes and 102 does not. Both halves get at least one frame, so the
            // recursion ends.
            if (reach <= start(indexes[count]) + overlap) {
                node->orientation = orientation;
                node->first = divided(frames, indexes.mid(0, count));
                node->second = divided(frames, indexes.mid(count));
                return node;
            }
            reach = std::max(reach, end(indexes[count]));
        }
    }
    return node;
}

// Where the gap between two edges begins, and how wide the handle over it is.
std::pair<int, int> handleBetween(int end, int start)
{
    const int width = std::max(start - end, thinnestHandle);
    // Centres a handle that is wider than its gap. An end of 99 and a start of 100 give width 6
    // and 99 + (-5 >> 1) = 96, so it covers 96 to 101.
    return {end + ((start - width - end) >> 1), width};
}

} // namespace

std::unique_ptr<KPlacingSplitNode> KPlacingSplitNode::divide(const QVector<QRect>& frames)
{
    QVector<int> all(frames.size());
    std::iota(all.begin(), all.end(), 0);
    auto root = divided(frames, all);
    root->updateHandle(frames);
    return root;
}

QRect KPlacingSplitNode::boundingRect(const QVector<QRect>& all) const
{
    QRect bounds;
    for (const int frame : frames)
        bounds |= all[frame];
    return bounds;
}

void KPlacingSplitNode::updateHandle(const QVector<QRect>& all)
{
    if (!hasBorder())
        return;
    const QRect before = first->boundingRect(all);
    const QRect behind = second->boundingRect(all);
    if (isUpright()) {
        const auto [start, width] = handleBetween(before.right(), behind.left());
        handle = {start, before.top(), width, before.height()};
    } else {
        const auto [start, height] = handleBetween(before.bottom(), behind.top());
        handle = {before.left(), start, before.width(), height};
    }
    first->updateHandle(all);
    second->updateHandle(all);
}

KPlacingSplitNode* KPlacingSplitNode::borderAt(const QPoint& point)
{
    // Where handles cross, the outer border wins, as borders() lists a node before its halves.
    for (KPlacingSplitNode* border : borders())
        if (border->handle.contains(point))
            return border;
    return nullptr;
}

QVector<KPlacingSplitNode*> KPlacingSplitNode::borders()
{
    if (!hasBorder())
        return {};
    return QVector<KPlacingSplitNode*>{this} + first->borders() + second->borders();
}
