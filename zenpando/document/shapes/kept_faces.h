// Faces that say something: a text in them keeps its face when the deck gets other fonts.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <vector>

class TextRange;

namespace text
{
class TextBody;
}

namespace BEAUTIFYDOCUMENT
{

bool isSymbolFace(const QString& face);     // in another one its letters would be other signs
bool isFixedWidthFace(const QString& face); // code and tables of signs, whose columns would go
inline bool keepsItsFace(const QString& face)
{
    return isSymbolFace(face) || isFixedWidthFace(face);
}
// Without the blanks that hold apart what stands in columns, a number and its heading, or the words on both sides of a
// logo: these stay as wide. The text is the one that holds the run.
std::vector<TextRange> withoutGaps(const QString& text, const TextRange& run);
HRESULT setLatinFace(const TextRange& text, const QString& face); // but for those
// The numbers of lists may have a face of their own, which would be left over beside words in another one.
HRESULT giveNumbersTheFaceOfWords(text::TextBody& body);

} // namespace BEAUTIFYDOCUMENT
