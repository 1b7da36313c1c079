// What a user's picture shows.
#pragma once

#include "service/reading/edges.h"

#include <QRectF>
#include <QSize>
#include <QString>

struct Subject {
    QString kind;
    QRectF box; // shares of the picture
    bool isSeeThrough = true;
    QRectF shown = {0, 0, 1, 1}; // without clear edges and soft shadows; shares of the picture
    Edges edges;                 // of the part that is shown
    QSize size;                  // of that part, in pixels
};

Subject lookAtPicture(const QByteArray& picture, const QRectF& shown = {0, 0, 1, 1});
