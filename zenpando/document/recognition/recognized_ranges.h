// A text takes the structure that a recognition found in it: levels, bullets and numbers in place of typed ones.
#pragma once

#include "zenpando/document/recognition/beautifyunitextinfo.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/recognition/paragraph_levels.h"

namespace BEAUTIFYDOCUMENT
{

struct RangeRules {
    bool takesNumbers = true;   // else a range that asks for a number stays as it is
    bool countsFromOne = false; // whatever numbers the ranges tell: their texts come from several shapes
};

// Gives each paragraph the level and the bullet of the range with the same position. Answers how they are built then.
OutlineType applyUnitTextRanges(std::vector<text::PropertySet>& paragraphs, const BeautifyTextRanges& ranges,
                                const RangeRules& rules = {});

// How many characters at the start of the range's text are the bullet that the user typed and the blanks behind it.
int typedBulletLength(const QString& text, const BeautifyTextRange& range);

// When the range's text begins with something else than the bullet that it names, that stays and gets no second one.
void dropBulletUnlessTyped(const QString& text, BeautifyTextRange& range);

// In place: each range that asks for it ends a paragraph, takes level and bullet, and loses its typed bullet. E_FAIL
// for a range outside the text. Stands inside the caller's step.
HRESULT rebuildTextByRanges(text::TextBody* body, BeautifyTextRanges ranges);

} // namespace BEAUTIFYDOCUMENT
