// How the frames of a collage divide its area: by straight cuts, each of which is a border that can be dragged.
#pragma once

#include <QRect>
#include <QVector>

#include <memory>

struct KPlacingSplitNode {
    enum Orientation { Stacked = 1, SideBySide = 2 }; // the two halves

    // Upright cuts come first. Frames that no cut divides stay together, with no border between them.
    static std::unique_ptr<KPlacingSplitNode> divide(const QVector<QRect>& frames);

    bool hasBorder() const { return first != nullptr; }
    bool isUpright() const { return orientation == SideBySide; } // the border, which is dragged to the left or right
    QRect boundingRect(const QVector<QRect>& frames) const;
    void updateHandle(const QVector<QRect>& frames); // of all nodes below, too

    KPlacingSplitNode* borderAt(const QPoint& point);
    QVector<KPlacingSplitNode*> borders(); // from the outermost on

    QVector<int> frames; // that lie in it
    QRect handle;        // as wide as the gap, and wide enough for a pointer
    Orientation orientation = SideBySide;
    std::unique_ptr<KPlacingSplitNode> first; // the left or upper half; null for both without a cut
    std::unique_ptr<KPlacingSplitNode> second;
};
