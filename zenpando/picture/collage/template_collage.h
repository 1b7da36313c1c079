// A design that a service matched to the slide has a place for a collage: the user's pictures take it.
#pragma once

#include "zenpando/document/pictures/placing_tags.h"

#include <QVector>

#include <vector>

class _Slide;

struct CollageTemplate {
    bool fullPicture = false;
    QString schemeCode;     // of whole pictures: a pattern, or "3-2"
    QRectF area;            // on the slide; points
    QSizeF canvas;          // that the frames lie on
    QVector<QRectF> frames; // one for each picture
    QVector<int> order;     // which picture goes into which frame
    bool keepUserCrop = true;
};

// No picture is ever lost: where the template's frames don't do, the best layout for so many is taken. `pictures` come
// back in the order of their frames. Stands inside the caller's step.
HRESULT applyPlacingFromTemplate(_Slide& slide, const CollageTemplate& design, std::vector<Shape*>& pictures);
