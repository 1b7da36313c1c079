// What a picture has around the thing that it shows.
#pragma once

#include <QColor>
#include <QImage>
#include <QRectF>

struct Edges {
    QRectF drawn{0, 0, 1, 1}; // without its empty edges, in shares of the picture
    QColor ground;            // that reaches all around; see-through where it shows the page; else invalid
};
Edges lookAtEdges(const QImage& picture);
