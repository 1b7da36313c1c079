// What the user's layouts and masters say on each slide, such as the name of an organisation at its foot, goes along
// into a new look.
#pragma once

#include "service/package/slidefile.h"

#include <QRectF>
#include <QVector>

struct RunningLine {
    QString text;
    double size = 0; // of its letters
    bool isAtTop = false;
};

QVector<RunningLine> linesBehind(const SlideFile& slide);
