// What happens to words when a slide is arranged anew, as it is really laid out.
#pragma once

#include "service/painting/painters.h"

#include <QSet>

struct SlideContent;

struct LaidOutSlide {
    const SlideContent& content;
    const PaintedSlide& painted;
};

// It begins within a word, or is a lone sign that its paragraph's first line had no room for.
bool isTorn(const QVector<PaintedLine>& lines, int line);

// The ids of texts that lie on something which they didn't touch before, run over its edge, break within a word or
// leave a sign alone; and of filled boxes that newly hide something. `bare`: the page without its shapes.
QSet<int> harmedTexts(const LaidOutSlide& before, const LaidOutSlide& after, const QImage& bare);
