/*
 * Computes the frames of all boxes of a hierarchy inside a rectangle, without touching a shape.
 * placeHierarchy() measures the entries, derives the sizes and hands over to one of the three
 * recursive methods of Placer. These fill one flat vector, parent first, so the index that add()
 * returns serves the children as their parent. Room is mostly shared out by the number of leaves
 * below an entry, so the counting functions and the placing ones must agree on what a leaf, column
 * or line is.
 */
#include "host/document/hierarchies/hierarchylayout.h"

#include <algorithm>

namespace
{

using Entries = std::vector<HierarchyEntry>;

// An empty list has depth 0, which ends the recursion. A root with children that have children
// gives 3.
int depthOf(const Entries& entries)
{
    int deepest = 0;
    for (const HierarchyEntry& entry : entries)
        deepest = std::max(deepest, depthOf(entry.children));
    return entries.empty() ? 0 : deepest + 1;
}

// An entry without children counts as one leaf itself, so no entry ends up without room.
int leavesOf(const HierarchyEntry& entry)
{
    int leaves = 0;
    for (const HierarchyEntry& child : entry.children)
        leaves += leavesOf(child);
    return std::max(leaves, 1);
}

// Entries that hold nothing more can hang in a column below their parent.
bool canHang(const HierarchyEntry& entry)
{
    // all_of() is true for an empty list, so the first test is needed to keep a childless entry
    // from counting as a column.
    return !entry.children.empty() && std::all_of(entry.children.begin(), entry.children.end(),
                                                  [](const HierarchyEntry& child) { return child.children.empty(); });
}

// Counts the columns side by side when the last level hangs. A root over three entries with 2, 3
// and 1 leaves needs 3 columns, where leavesOf() gives 6.
int columnsOf(const Entries& entries)
{
    int columns = 0;
    for (const HierarchyEntry& entry : entries)
        columns += canHang(entry) ? 1 : std::max(1, columnsOf(entry.children));
    return columns;
}

// Counts boxes below each other, hanging ones included. For the same root the longest column has
// 3, its parent and the root add one each, so the result is 5.
int rowsOf(const Entries& entries)
{
    int most = 0;
    for (const HierarchyEntry& entry : entries)
        most = std::max(most, canHang(entry) ? int(entry.children.size()) : rowsOf(entry.children));
    return entries.empty() ? 0 : most + 1;
}

int leavesOf(const Entries& entries)
{
    int leaves = 0;
    for (const HierarchyEntry& entry : entries)
        leaves += leavesOf(entry);
    return leaves;
}

// Lines of text below each other in a block: its heading, then what it holds.
int linesOf(const HierarchyEntry& entry, int depth)
{
    // What stands at an even depth lies side by side, so below an odd depth only the tallest child
    // counts, while below an even one the children add up. A root over three entries that each
    // hold leaves has 2 + 2 + 2 + 1 = 7 lines.
    const bool holdsRow = depth % 2 == 1;
    int lines = 0;
    for (const HierarchyEntry& child : entry.children)
        lines = holdsRow ? std::max(lines, linesOf(child, depth + 1)) : lines + linesOf(child, depth + 1);
    return lines + 1;
}

class Placer
{
public:
    std::vector<HierarchyBox> boxes;

    // "along" runs beside the leaves, "levels" from the roots to them. Trees downwards have both as they are on the
    // page.
    struct Tree {
        bool isSideways;
        double leaf;  // the room of one, along
        double level; // of one level's boxes
        double step;  // from level to level
        bool hangs;   // columns count in place of leaves
    };
    void placeTree(const Entries& entries, const Tree& tree, const QPointF& corner, int depth = 0, int parent = -1);
    void placeBlocks(const Entries& entries, const QRectF& room, int depth = 0, int parent = -1);
    void placeRows(const Entries& entries, const QRectF& room, double column, int depth = 0, int parent = -1);

private:
    // Returns an index and not a pointer, because a later push_back() may move the boxes.
    int add(const HierarchyEntry& entry, const QRectF& frame, int depth, int parent)
    {
        boxes.push_back({entry.paragraph, parent, depth, frame});
        return int(boxes.size()) - 1;
    }
};

// Each entry gets room for all that is below it and stands in the middle of that room. The corner
// moves only along; the other coordinate comes from depth times step.
void Placer::placeTree(const Entries& entries, const Tree& tree, const QPointF& corner, int depth, int parent)
{
    constexpr double gap = 0.12;   // of a leaf's room
    constexpr double widest = 2.4; // leaves that a box of a tree downwards may span
    double along = tree.isSideways ? corner.y() : corner.x();
    const double level = (tree.isSideways ? corner.x() : corner.y()) + depth * tree.step;
    for (const HierarchyEntry& entry : entries) {
        const int width = !tree.hangs ? leavesOf(entry) : canHang(entry) ? 1 : std::max(1, columnsOf(entry.children));
        const double room = width * tree.leaf;
        // With 140 points for a leaf, a root over six leaves has 840 points of room, but its box
        // is 2.4 * 140 - 16.8 = 319.2 wide and begins 260.4 further in. A leaf's box is 123.2
        // wide.
        const double size = std::min(room, tree.isSideways ? tree.leaf : widest * tree.leaf) - gap * tree.leaf;
        const double begin = along + (room - size) / 2;
        const QRectF frame =
            tree.isSideways ? QRectF(level, begin, tree.level, size) : QRectF(begin, level, size, tree.level);
        const int box = add(entry, frame, depth, parent);
        if (tree.hangs && canHang(entry)) {
            const double indent = frame.width() * 0.1;
            for (size_t i = 0; i < entry.children.size(); ++i) {
                // Each hanging box is its parent's frame moved down by one more step, with the
                // left side drawn in by a tenth. That strip leaves room for the connector. All of
                // them get the same depth, though they stand in different rows.
                const QRectF place = frame.translated(0, (double(i) + 1) * tree.step).adjusted(indent, 0, 0, 0);
                boxes[size_t(add(entry.children[i], place, depth + 1, box))].hangs = true;
            }
            along += room;
            continue;
        }
        const QPointF next = tree.isSideways ? QPointF(corner.x(), along) : QPointF(along, corner.y());
        placeTree(entry.children, tree, next, depth + 1, box);
        along += room;
    }
}

// Those of the first level stand side by side, what they hold below each other, and so on in turn.
void Placer::placeBlocks(const Entries& entries, const QRectF& room, int depth, int parent)
{
    const bool isRow = depth % 2 == 0;
    const double gap = std::max(4.0, std::min(room.width(), room.height()) * 0.03);
    // The gaps are taken off first, so that the shares below add up to the whole side.
    const double length = (isRow ? room.width() : room.height()) - gap * (double(entries.size()) - 1);
    double whole = 0;
    for (const HierarchyEntry& entry : entries)
        whole += isRow ? leavesOf(entry) : linesOf(entry, depth);
    double along = isRow ? room.left() : room.top();
    for (const HierarchyEntry& entry : entries) {
        // In a row the share goes by leaves, in a column by lines, so that a block with more in it
        // gets more.
        const double size = length * (isRow ? leavesOf(entry) : linesOf(entry, depth)) / whole;
        const QRectF frame =
            isRow ? QRectF(along, room.top(), size, room.height()) : QRectF(room.left(), along, room.width(), size);
        along += size + gap;
        const int box = add(entry, frame, depth, parent);
        if (entry.children.empty())
            continue;
        const double margin = std::min(frame.width(), frame.height()) * 0.04;
        // The heading gets the height of one line. A block 840 by 380 with 7 lines has a margin of
        // 15.2 and a heading of 364.8 / 7, about 52 points.
        const double heading = (frame.height() - margin) / linesOf(entry, depth);
        boxes[size_t(box)].holdsOthers = true;
        boxes[size_t(box)].headingHeight = heading;
        placeBlocks(entry.children, frame.adjusted(margin, heading, -margin, -margin), depth + 1, box);
    }
}

void Placer::placeRows(const Entries& entries, const QRectF& room, double column, int depth, int parent)
{
    double top = room.top();
    const double gap = room.height() * 0.015;
    for (const HierarchyEntry& entry : entries) {
        const double height = room.height() * leavesOf(entry) / leavesOf(entries);
        // An entry without children takes all the width that is left, so the right edge is even
        // whatever the depth.
        const double width = entry.children.empty() ? room.width() : column;
        // The gap shortens only the box. The next one still begins a full share further down, so
        // parents and children keep the same edges.
        const QRectF frame(room.left(), top, width, height - gap);
        const int box = add(entry, frame, depth, parent);
        const QRectF rest(room.left() + column * 1.04, top, room.width() - column * 1.04, height);
        placeRows(entry.children, rest, column, depth + 1, box);
        top += height;
    }
}

} // namespace

std::vector<HierarchyBox> placeHierarchy(const Entries& entries, const QString& arrangement, const QRectF& room)
{
    Placer placer;
    const int levels = depthOf(entries);
    const int leaves = leavesOf(entries);
    // Without entries there are no leaves either, and the divisions below need at least one.
    if (levels == 0)
        return {};
    constexpr double levelGap = 0.55; // of a box; there the connectors run
    const bool isSideways = arrangement == QLatin1String("sideways");
    if (isSideways || arrangement == QLatin1String("down")) {
        constexpr double narrow = 110; // points; words break in smaller boxes
        // Six leaves in 840 points have 140 each and stand side by side; in 600 points they would
        // have 100, so the last level hangs in columns.
        const bool hangs = !isSideways && room.width() / leaves < narrow;
        const double across = isSideways ? room.width() : room.height();
        const double gap = isSideways || hangs ? levelGap / 2 : levelGap;
        const int rows = hangs ? rowsOf(entries) : levels;
        // Boxes and the gaps between them fill the room exactly. With 380 points, 3 rows and a gap
        // of 0.55 a box is 380 / 4.1, about 92.7 high, and a step about 143.7.
        const double level = across / (rows + (rows - 1) * gap);
        const double leaf = (isSideways ? room.height() : room.width()) / (hangs ? columnsOf(entries) : leaves);
        placer.placeTree(entries, {isSideways, leaf, level, level * (1 + gap), hangs}, room.topLeft());
    } else if (arrangement == QLatin1String("blocks")) {
        placer.placeBlocks(entries, room);
    } else if (arrangement == QLatin1String("rows")) {
        // The extra half leaves the deepest level wider than a column: with 840 points and 3
        // levels a column is 240, and the third level keeps about 341.
        placer.placeRows(entries, room, room.width() / (levels + 0.5));
    }
    return placer.boxes;
}
