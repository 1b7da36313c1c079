// Pages on the screen, sharp at every scale of it.
#pragma once

#include "host/drawing/rendermodel.h"

class QPainter;
class QRect;
class SlideBase;

void drawPage(QPainter& painter, const QRect& place, SlideBase& page,
              const drawing::KDrawingEnvParam& environment = {});
bool isDrawnAtOnce(const QPainter& painter, const QRect& place, const SlideBase& page); // it was painted before
