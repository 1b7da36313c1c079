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

// Of that width on a page: how much it may grow until it looks blurred.
double sharpGrowthOf(const Subject& picture, double width, double page);

Subject lookAtPicture(const QByteArray& picture, const QRectF& shown = {0, 0, 1, 1});
