// Parts of a drawing that are made alike, such as icons with their headings and texts.
#pragma once

#include <QHash>
#include <QRectF>
#include <QVector>

#include <optional>

class Drawing;

struct SameParts {
    static constexpr int most = 8;

    // A picture, an icon or a number, with what is said about it.
    struct Part {
        QVector<int> shapes;
        QVector<int> figures;   // all but its texts: they keep their places to each other
        int panel = -1;         // that somebody has put below it
        bool isBox = false;     // which has the words itself
        QHash<int, int> plates; // below single texts
        QVector<int> edges;     // bars along a side of the panel
        QRectF box;
        QRectF figure;      // around its figures
        int pictures = 0;   // among them
        QVector<int> texts; // from the top
        QVector<int> tops;  // these, or the groups in which they are
        QVector<int> rules; // level lines, each below as many texts as it says
        QVector<int> rulesBelow;
    };
    struct Other { // that stands in no part
        int shape = 0;
        QRectF box;
        bool isPlain = false; // words without a panel
    };

    QVector<Part> parts;
    QVector<Other> rest;
    QRectF headline; // that nobody has marked as one
};

// Nothing where there are none, or where all else says too much.
std::optional<SameParts> findSameParts(const Drawing& drawing);
