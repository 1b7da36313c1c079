// How the measures of a template come to lie on the user's slide. Twips.
#pragma once

#include <QRectF>

struct SlideScaleRecord {
    float templateWidth = 0; // as the file has it, before the template is resized
    float templateHeight = 0;
    float slideWidth = 0;
    float slideHeight = 0;

    // A diagram is moved once more: from where the resized template has it to its place on the slide.
    bool regionMapping = false;
    QRectF sourceRegion;
    QRectF targetRegion;
};
