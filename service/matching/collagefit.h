// The user's pictures in the frames of a collage. A photo may lose a third; all else is shown as it is, within its frame.
#pragma once

#include "service/matching/plan.h"

// In the order of the frames, and with the place that they share. Nothing when there is no such layout, or when a
// picture would become too small.
std::optional<PlannedCollage> fitCollage(const SlideContent& content, const Reading& reading, const Place& place,
                                         const Stage& stage, QVector<PlannedObject>& objects);
