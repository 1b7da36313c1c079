// The user's pictures in the frames of a collage. A photo may lose a third; all else is shown whole, within its frame.
#pragma once

#include "collage/layouts.h"
#include "service/matching/plan.h"

// The first layout that cuts no photo by more than a third; else the best in which all are whole.
struct BestCollage {
    CollageLayout layout; // without frames when there is none
    bool isWhole = false;
};
BestCollage bestCollage(const CollagePictures& photos, const QSizeF& room);

// In the order of the frames, and with the place that they share. Nothing when there is no such layout, or when a
// picture would become too small.
std::optional<PlannedCollage> fitCollage(const SlideContent& content, const Reading& reading, const Place& place,
                                         const Stage& stage, QVector<PlannedObject>& objects);
