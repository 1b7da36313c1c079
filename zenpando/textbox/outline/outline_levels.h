// The levels of a text's outline, from 0 to 8: what stands before each of them, and giving a paragraph another one.
#pragma once

#include "host/base/result.h"

#include <QStringList>

namespace text
{
class TextBody;
}

// What the first paragraph of each of the five upper levels has before it; the deepest one stands for levels that the
// text doesn't use.
QStringList bulletsOfText(const text::TextBody& body);
QStringList bulletsOfSample(const text::TextBody& sample); // of a style: one for each of its paragraphs

int levelAt(const text::TextBody& body, int position);

// The paragraph takes bullet, indents and size of the text's other paragraphs of that level. Where there is none, those
// of the style's sample; without a sample it goes on from the deepest level. Stands inside the caller's step.
HRESULT setOutlineLevel(text::TextBody& body, int position, int level, const text::TextBody* sample = nullptr);
