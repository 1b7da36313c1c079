// Logos and names that are no shapes, but drawn into the picture that is the ground of the slides.
#pragma once

#include "host/drawing/pictureatom.h"

#include <QRectF>
#include <QRgb>

#include <vector>

struct GroundMark {
    drawing::PictureAtomPtr picture;
    QRectF place; // in shares of the ground
    QRgb around;  // the colour it stands on
};

// None in a photo, and none where there are so many that they are ornaments.
const std::vector<GroundMark>& marksInGround(const drawing::PictureAtom& ground);
