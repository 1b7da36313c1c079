// Slides of hidden presentations as pages show them.
#pragma once

#include <QSize>
#include <QString>

class _Slide;

// The slide as a "data:" address, fitting into the size; empty when it can't be painted.
QString slidePictureAddress(_Slide& slide, const QSize& size);
