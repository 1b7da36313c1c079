// The user's pictures, tables, charts and figures in the places of a design.
#pragma once

#include "service/matching/plan.h"

constexpr double leastKeptOfPhoto = 2.0 / 3;

// Nothing when the object would become too small to be made out.
std::optional<PlannedObject> fitObject(const SlideContent& content, const Reading& reading, int object,
                                       const Place& place, const Stage& stage, Measure& measure);

// One place for all objects: side by side or one above the other, whichever leaves them larger.
QVector<QRectF> divideAmong(const SlideContent& content, const Reading& reading, const QRectF& room, double gap);
