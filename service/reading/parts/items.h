// The points that the texts of a slide's body make, box by box, and which object belongs to which.
#pragma once

#include "service/reading/reading.h"

struct BodyItems {
    int boxes = 0;          // that they stand in
    bool areLabels = false; // of something, so their places matter
};
// Gives the reading its lead and items; captions go to its objects.
BodyItems readItems(const SlideContent& content, const QVector<int>& texts, Reading& reading);
