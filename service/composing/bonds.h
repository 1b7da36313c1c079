// What belongs together because it touches, has one width or height, or stands beside a line.
#pragma once

#include "service/composing/relations.h"

// The ids of what no longer does. `unit`: a point, on a slide of the usual size.
QSet<int> partedIn(const QVector<Relations::Pair>& things, double unit);
