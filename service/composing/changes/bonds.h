// What belongs together because it touches, has one width or height, or stands beside a line.
#pragma once

#include "service/composing/changes/relations.h"

// The ids of what no longer does. `unit`: a point, on a slide of the usual size.
QSet<int> partedIn(const QVector<Relations::Pair>& things, double unit);

// What began where the headline above it does, or had one middle with it, no longer does, or it has come to stand in
// the margin before it. What reaches the page's edge is another matter.
bool leavesHeadline(const Relations::Pair& thing, const Relations::Pair& headline, double unit);
