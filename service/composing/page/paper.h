// Old paper, cloth, wood: a page whose ground has a texture and a colour of its own. Whatever is laid on it looks stuck
// on, so that only words which are hard to read there need it.
#pragma once

#include "service/composing/changes/harm.h"

// What these shapes lie on, words that read well among them or none. `bare`: the page without them.
bool liesWellOnPaper(const LaidOutSlide& slide, const QVector<int>& shapes, const QImage& bare);

bool bringsAreas(const SlideContent& before, const SlideContent& after);

// Some of what lies behind the letters is nearly as dark as they are, or as light.
bool isHardToRead(const QColor& ink, const QRectF& letters, const QRectF& page, const QImage& bare);
