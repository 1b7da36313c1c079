// Which installed face shows the characters that a document asks another face for. The list is fixed, so that a text
// has the same lines everywhere; its faces are as wide as those they stand for.
#pragma once

#include <QString>

namespace text
{

enum class Script { Latin, EastAsian, Complex };

// The installed family that shows the face.
const QString& familyFor(const QString& face, Script script);

// How far the letters of an installed family reach above and below the baseline, as fractions of the size.
struct FaceHeights {
    double ascent = 0;
    double descent = 0;
};
FaceHeights heightsOf(const QString& family);

// Fonts can come and go while the program runs. Whoever keeps laid-out text or its picture compares the revision.
quint32 fontsRevision();
void forgetFonts();

// Quotes, dashes and dots belong to the text around them: "eastAsianText" says that its language is one.
Script scriptOf(uint character, bool eastAsianText);
bool isEastAsianLanguage(const QString& language); // "zh-CN"

// Bullets in symbol fonts name their glyphs by the font's own numbers; answers the character that looks so, or 0.
uint characterOfSymbolFont(const QString& font, uint code);
const QString& symbolFamily(); // a face that has them

} // namespace text
