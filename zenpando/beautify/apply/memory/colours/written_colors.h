// Designs whose layouts have their colours written by hand, beside a theme that nobody has chosen: another theme would
// change nothing on them.
#pragma once

#include "host/base/result.h"

#include <QColor>
#include <QVector>

#include <vector>

class _Slide;

// Before the theme of these slides of one master changes: such colours take its names, on the slides, too. The most
// used one becomes its first accent, and all in its hue with it. Areas will be as dark as they are. Inside the caller's
// step; the layouts must have no other slides.
HRESULT nameWrittenColors(const std::vector<_Slide*>& slides, const QVector<QColor>& coming);
