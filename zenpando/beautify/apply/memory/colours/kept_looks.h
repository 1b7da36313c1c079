// The colours of single things, which they get back as they were, with those of their words.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <map>

class _Slide;

namespace colored
{

struct KeptLook {
    std::optional<drawing::Fill> fill;
    std::optional<drawing::Fill> line;
    BEAUTIFYDOCUMENT::TextRuns words;
    int length = 0; // of its text
};
using KeptLooks = std::map<std::pair<int, int>, KeptLook>; // by shape and cell, 0 for the shape itself

int lengthOf(const BEAUTIFYDOCUMENT::TextRuns& runs);
// What follows the theme goes on doing so in words. A ground too pale to count is left out unless it says something.
KeptLook lookOf(const Thing& thing, bool hasTellingGround = false);
// On a card in a colour that stays, words in those of the page would turn without it.
void fixWords(BEAUTIFYDOCUMENT::TextRuns& words, const drawing::SchemeColorInterpreter& theme);
void bringBack(const KeptLooks& looks, _Slide& slide);

} // namespace colored
