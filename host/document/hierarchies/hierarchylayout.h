// Where the boxes of a hierarchy stand.
#pragma once

#include <QRectF>
#include <QString>

#include <vector>

struct HierarchyEntry {
    int paragraph = 0; // of the text, from 0
    std::vector<HierarchyEntry> children;
};

struct HierarchyBox {
    int paragraph = 0;
    int parent = -1; // among the boxes; it comes before this one
    int depth = 0;
    QRectF frame;
    bool holdsOthers = false; // its text stands above them, so high:
    double headingHeight = 0;
    bool hangs = false; // below its parent, in a column with its like
};

// "down" and "sideways" are trees, "blocks" lie in each other, "rows" beside each other. None for another word.
std::vector<HierarchyBox> placeHierarchy(const std::vector<HierarchyEntry>& entries, const QString& arrangement,
                                         const QRectF& room);
