// The colours that the texts of a slide take together: what was alike stays so, and what told them apart goes on doing
// it.
#pragma once

#include "zenpando/document/slides/readable_texts.h"

#include "host/drawing/color.h"

#include <vector>

namespace drawing
{
class SchemeColorInterpreter;
}

namespace BEAUTIFYDOCUMENT::readable
{

struct SeenRun;

struct Ink {
    const SeenRun* seen;
    drawing::Color color;
    bool isNew;
};

// Labels on equal cards, and the words of a sentence, that had one colour have one again. Placeholders follow their
// layout. On several grounds, as on a photo, no colour is given up for that, unless all are of one text and stand
// where they stood.
enum class Grounds { Each, Together };
void shareColors(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme,
                 Grounds grounds);

// Headings in a gradient, each of which has become a shade of one accent for itself.
void shareShadesOfGradients(std::vector<Ink>& inks, const TextContrasts& before,
                            const drawing::SchemeColorInterpreter& theme);

// A white heading above black lines, which had been white as well, would look like two texts in one. So would the words
// of a coloured sentence.
void shareColorsInTexts(std::vector<Ink>& inks, const TextContrasts& before,
                        const drawing::SchemeColorInterpreter& theme);

// Words that a change of colours has turned to a hue of no theme take the accent most like their former colour, each
// colour its own.
void keepHues(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme);

// Blue and red words that would both be red: those that have lost their hue take one that is clearly another, or the
// colour for plain texts where they are most. A title is told from them by its place, and goes with the others of its
// deck.
void keepApart(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme);

// Red and green words beside each other say no and yes in every theme.
void keepSignals(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme);

// Words that were picked out by a colour among others go on standing out from them.
void keepEmphasis(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme);

// A text in a strong colour, beside plain ones, was seen first. It doesn't turn grey, or nearly as dark as they are.
void keepFirstSeen(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme);

// Headings that were alike and would still be so, of which one stands on a lighter part of the page and has found
// another shade: all take it, whether their layout colours them or somebody has.
void shareShadesOfTwins(std::vector<Ink>& inks, const TextContrasts& before,
                        const drawing::SchemeColorInterpreter& theme);

} // namespace BEAUTIFYDOCUMENT::readable
