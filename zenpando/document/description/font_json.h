// The fonts of a text as JSON for the recognition services.
#pragma once

#include <QJsonArray>

class Shape;
class TextRange;

// An object for each stretch in one font, with "start" and "length" in the range. Colours don't part stretches. Text
// without one definite font is left out.
QJsonArray exportFontRuns(const Shape& shape, const TextRange& range);
