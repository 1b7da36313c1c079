// Divides a room among a few blocks, by cuts from edge to edge. Points.
#pragma once

#include <QRectF>
#include <QVector>

#include <functional>
#include <vector>

struct RoomBlock {
    enum Kind {
        Text,      // takes any width, and the height that it then needs
        Picture,   // grows as a whole
        Captioned, // a picture with its words, or an ornament, which keeps its size
        Fixed      // so do texts that belong together
    };
    static bool isFigure(Kind kind) { return kind == Picture || kind == Captioned; }
    Kind kind = Fixed;
    QSizeF size;                                   // as it is now; no picture gets smaller
    std::function<double(double width)> heightFor; // of texts
    bool isTitle = false;                          // the first of its column
    double highest = 0;                            // a text isn't raised above this line to stand as its picture does
};

struct RoomDivision {
    QVector<QRectF> places; // of the blocks
    double growth = 1;      // of the pictures' sides
};

// One for each way of cutting that has room for all, those with the largest pictures first. Texts stay in their order,
// and so do pictures, and those with captions.
std::vector<RoomDivision> divideRoom(const QRectF& room, const std::vector<RoomBlock>& blocks, double gap);
