// Example texts that templates put into shapes until the user writes his own.
#pragma once

#include <QString>

class Shape;

namespace BEAUTIFYDOCUMENT
{

enum PromptKind : int {
    TitlePrompt = 0,
    SubTitlePrompt = 1,
    TextPrompt = 2,
    LatinTitlePrompt = 3,
    LatinSentencePrompt = 4,
    LatinParagraphsPrompt = 5,
    TextParagraphsPrompt = 6
};

// Exactly this many characters of the prompt, repeated as often as needed. Empty for unknown kinds; lengths come from
// documents and are cut at 10000.
QString placeholderPromptText(int kind, int length);

// What a template wrote into the shape, as its tags tell; empty without them.
QString shapePresetText(Shape* shape);

} // namespace BEAUTIFYDOCUMENT
