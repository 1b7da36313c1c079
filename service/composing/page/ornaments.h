// The colours of what a page shows beside its ground.
#pragma once

#include <QColor>
#include <QImage>

struct OrnamentColours {
    QColor colour;  // invalid for photos and pages without any; grey where nothing but black and grey is drawn
    QColor ofMarks; // of all that is small, too, such as a logo, if it has one hue
};

OrnamentColours ornamentsOf(const QImage& bare);
