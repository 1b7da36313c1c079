// Shows a picture through the windows of a design, in place of the picture.
#pragma once

#include "host/base/result.h"

#include <QRectF>

class Shape;
class _Slide;

class CreativeCropAlgorithm
{
public:
    // The design's first slide holds the windows, mostly in one group. They fill the target as far as their proportions
    // allow; points. On failure the slide is as it was. Stands inside the caller's step.
    static HRESULT run(_Slide& slide, Shape& picture, const QRectF& target, const QString& templatePath);

    static QRectF fitExternalRect(const QRectF& external, const QRectF& target);
    static int roundPercent(double value); // halves go away from zero
};
