// Colours that say something: which bars or boxes of a slide belong together, or which planet is which.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <QRgb>

#include <vector>

class _Slide;

namespace colored
{

struct Telling {
    const Thing* thing;
    QRgb color;
};

// In their forms, not in their colours.
bool areOfOneKind(const Thing& one, const Thing& other);

// Bare discs, each in another colour and size: the sun, the moon and the earth. None where there aren't several.
Things bodiesAmong(const Things& things);

// Also by words in one of their colours. Things that are only bright would do as well in others.
bool tellThingsApart(const std::vector<Telling>& tellings, const std::vector<QRgb>& ofWords, const Dress& dress,
                     _Slide& seen);

} // namespace colored
