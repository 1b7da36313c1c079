// The running numbers of items: 01, 02; 一, 二; A, B; Step one, Step two.
#pragma once

#include <QString>

#include <optional>

namespace identify::diagram
{

class Diagram;

struct ParsedNumber {
    quint32 value = 0;
    int position = 0;   // in the text; of several digits the last one
    bool exact = false; // the text is there for the number alone
};
using NumberParser = std::optional<ParsedNumber> (*)(const QString& text);

std::optional<ParsedNumber> parseDigitNumber(const QString& text);    // the first one; no percentages
std::optional<ParsedNumber> parseChineseNumeral(const QString& text); // reads one character
std::optional<ParsedNumber> parseLetterNumber(const QString& text);   // one of A to G alone
std::optional<ParsedNumber> parseEnglishNumberWord(const QString& text);

// Finds the place in the sections that counts them, and puts them in the order of their numbers, else in that of
// reading. Strict: only a shape that holds nothing else becomes the number's shape.
void identifyDecorationNumbers(Diagram& diagram, bool strict);

} // namespace identify::diagram
