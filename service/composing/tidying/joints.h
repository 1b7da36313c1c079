// Lines between the boxes of a drawing: where they lead, and how they are drawn when the boxes stand elsewhere.
#pragma once

#include "service/reading/slidecontent.h"

#include <QLineF>

#include <optional>

struct Way {
    QVector<QPointF> points;
    enum Form { Straight, Sideways, Upright } form = Straight; // where one with corners begins
    double turn = 0.5;                                         // share of the way
    bool isCurved = false;
    bool isBeside = false;       // another between the same boxes
    int leaves = 0, arrives = 0; // sides: top, left, bottom, right
    bool leavesRound = false, arrivesRound = false;
};

struct Joint {
    int shape = 0;
    int from = 0, to = 0; // boxes; the same for a loop
    QPointF start, end;
    Way former;
    bool isCurved = false;
    bool leavesSideways = false;
    int leaves = 0, arrives = 0; // sides of the boxes, as in ways
    bool isAtMiddles = false;    // of these sides, also of circles
    bool isNamed = false;        // by words beside it
    int around = -1;             // the side of both boxes by which it goes past what stands between them
};

// Nothing where it doesn't lead from one box to another. `ids`: of the boxes. `areNames`: words that may just
// stand near a line.
std::optional<Joint> jointOf(const SlideShape& line, int shape, const QVector<QRectF>& boxes, const QVector<int>& ids,
                             const QVector<bool>& areNames, double scale);

// From side to side, straight where that is possible.
QVector<Way> waysBetween(const QVector<Joint>& joints, const QVector<QRectF>& boxes, const QVector<bool>& areRound,
                         double scale);
bool crosses(const Way& way, const QRectF& box, bool isRound = false);
int crossings(const QVector<Way>& ways); // of each two
QVector<QLineF> partsOf(const Way& way);
QPointF halfwayOn(const Way& way);
double distanceTo(const QRectF& box, const Way& way);
// Writes its form, and returns its frame.
QRectF layLine(const pugi::xml_node& line, const Way& way);
