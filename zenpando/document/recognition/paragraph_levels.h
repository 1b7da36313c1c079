// Paragraphs by their outline level: sizes, levels and breaks. Levels of formats count from 0, those of ranges from 1;
// sizes are twips. Edits belong into an undo step of the caller.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/recognition/beautifyunitextinfo.h"

#include <QMap>

#include <optional>

namespace text
{
class TextBody;
}

namespace BEAUTIFYDOCUMENT
{

enum class OutlineType { Invalid, One, Multi, OneOne, OneMulti, MultiMulti, OneOneOne };
// From the numbers of paragraphs on the first three levels.
OutlineType outlineTypeFromCounts(int first, int second, int third);
OutlineType outlineTypeOfText(const text::TextBody& body); // empty paragraphs count
QString outlineTypeName(OutlineType type);                 // as services write it: "one", "one_multi" ...

// The size of the first paragraph of each level that holds more than blanks. Answers the size of the highest level, or
// -1 without any.
float collectLevelFontSizes(const text::TextBody* body, QMap<int, float>* sizes, int maximumLevel);
// Deeper paragraphs count as of the maximum level; levels without a size keep theirs.
HRESULT applyLevelFontSizes(text::TextBody* body, const QMap<int, float>& sizes, int maximumLevel, float minimumSize);

// Ends a paragraph after each range that asks for it, and moves the ranges along. True when anything was inserted.
bool insertParagraphBreaks(text::TextBody* body, BeautifyTextRanges* ranges);

// Gives the paragraph at the start of each range the range's level. Nothing when a range lies outside the text; what
// was changed before stays changed.
std::optional<OutlineType> setParagraphLevels(text::TextBody* body, const BeautifyTextRanges& ranges);

} // namespace BEAUTIFYDOCUMENT
