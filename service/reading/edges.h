// What a picture has around the thing that it shows.
#pragma once

#include <QColor>
#include <QImage>
#include <QRectF>

struct Edges {
    QRectF drawn{0, 0, 1, 1}; // without its empty edges, in shares of the picture
    QColor ground;            // that reaches all around; see-through where it shows the page; else invalid
    double clear = 1;       // how far it goes on around what is drawn, also under a crop; in shares of the longer side
    bool hasCorners = true; // else they are round, or cut out
};
Edges lookAtEdges(const QImage& picture, const QRect& shown);
