// By how much the boxes of a drawing can all grow at their edges: into the gaps between them.
#pragma once

#include <QRectF>
#include <QVector>

struct Rimmed {
    QRectF box;
    enum Way { Grows, Stays, Follows, Stands };
    Way way = Grows; // words near a box follow its edge, others stand where they do
};

// At their sides, and above and below. Half of each gap is left.
QSizeF rimsOf(const QVector<Rimmed>& parts, double scale);
