// Lines between the boxes of a drawing: where they lead, and how they are drawn when the boxes stand elsewhere.
#pragma once

#include "service/reading/slidecontent.h"

#include <QLineF>

#include <optional>

struct Joint {
    int shape = 0;
    int from = 0, to = 0; // boxes
    QPointF start, end;
    bool isCurved = false;
    bool leavesSideways = false;
};

// Nothing where it doesn't lead from one box to another, or goes around something. `ids`: of the boxes.
std::optional<Joint> jointOf(const SlideShape& line, int shape, const QVector<QRectF>& boxes, const QVector<int>& ids,
                             double scale);

struct Way {
    QVector<QPointF> points;
    enum Form { Straight, Sideways, Upright } form = Straight; // where one with corners begins
    double turn = 0.5;                                         // share of the way
    bool isCurved = false;
    int leaves = 0, arrives = 0; // sides: top, left, bottom, right
    bool leavesRound = false, arrivesRound = false;
};

// From side to side, straight where that is possible.
QVector<Way> waysBetween(const QVector<Joint>& joints, const QVector<QRectF>& boxes, const QVector<bool>& areRound,
                         double scale);
bool crosses(const Way& way, const QRectF& box);
int crossings(const QVector<Way>& ways); // of each two
QPointF middleOf(const Way& way);
double distanceTo(const QRectF& box, const QLineF& line);
// Writes its form, and returns its frame.
QRectF layLine(const pugi::xml_node& line, const Way& way);
