// Highlights and shadows, which were made for letters in other colours.
#pragma once

#include "zenpando/document/slides/readable_texts.h"

namespace BEAUTIFYDOCUMENT::readable
{

struct SeenRun;

// By a shadow that is darker than its ground, as the letters are, or lighter as they are: it can't set them off, unless
// it is a faint one.
bool isBlurred(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme);

void dropBlurringShadows(SlideBase& page, const TextContrasts& before);

// Words that were copied from a web page bring its white along: it goes. What was marked in black stays marked.
void keepHighlights(SlideBase& page, const TextContrasts& before);

// Dots and squares in several colours, as in the key of a plug or a map, mean just these. Where one can't be seen, it
// gets an edge in the colour of the texts.
void keepSamples(SlideBase& page, const TextContrasts& before);

} // namespace BEAUTIFYDOCUMENT::readable
