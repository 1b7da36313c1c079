// The user's words in the look of a style. The style's sample text has a paragraph for each outline level; each of the
// user's paragraphs looks like the one of its level. All edits stand inside the caller's step; sizes are points.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/recognition/beautifyunitextinfo.h"
#include "zenpando/textbox/styles/styletags.h"

#include <QRectF>

namespace text
{
class TextBody;
}

struct StyleTextRules {
    TextboxKind kind = TextboxKind::None;
    double size = 0;            // of the first characters, the others in proportion; 0: as the user has it
    bool hasMarks = false;      // numbers or icons come beside the points, and take the place of their bullets
    bool hadSeparators = false; // those of the former style stay behind
};

// The style's text becomes the user's: links, fields, equations, raised letters and emphasised words stay, typed
// bullets become real ones.
HRESULT moveTextIntoTemplateShape(const Shape& user, Shape& style, const BeautifyTextRanges& ranges,
                                  const StyleTextRules& rules);

// Where the words begin: blank lines before them have letters of any size. 0 without words.
int firstLetter(const text::TextBody& body);
double firstFontSize(const Shape& shape); // as it is seen
HRESULT scaleText(Shape& shape, double factor);
HRESULT scaleLineSpacing(Shape& shape, double factor); // where it goes with the letters

// Sizes, indents and spacing of a list that has marks, by the size of its points.
HRESULT applyOutlineTypographyAtSize(Shape& shape, double size, bool multiLevel);

// Both make the text fit into the area's height, if they can: by more width, then by smaller letters.
HRESULT widenToFit(Shape& shape, const QRectF& area, bool* fitted);
HRESULT shrinkFontToFit(Shape& shape, const QRectF& area, bool multiLevel, bool* fitted);

// Letter by letter, from the first colour of the style's gradient to its last.
HRESULT applyFadeOut(Shape& shape);

// An empty paragraph after each but the last, for what a style puts below them. Where there is one it stays.
HRESULT separateParagraphs(Shape& shape);
bool isSeparator(const text::TextBody& body, int paragraph); // was made so; asked of a text in the style that did it
HRESULT joinParagraphs(Shape& shape);                        // without any empty paragraph between them
