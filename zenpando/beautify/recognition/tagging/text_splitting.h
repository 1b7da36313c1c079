// One text box becomes several, and the slide looks as before.
#pragma once

#include "host/text/textbody.h"

#include <vector>

class Shape;

namespace beautify_ai_recognize
{

// Each piece moves into a copy of the shape that stands where the piece stood, with its formats, links and number. The
// shape keeps what no piece takes, and is deleted when that is only blanks and separators. Answers the copies in the
// order of the pieces.
// None, and nothing has changed: pieces overlap or lie outside the text, the rest is in several places, or the parts
// would not look or move like the whole: it is filled, outlined, turned, in columns, in a group or animated.
std::vector<Shape*> splitTextShape(Shape& shape, const std::vector<text::TextSpan>& pieces);

// From the first to the last character that no piece takes and that is no blank or separator; of length 0 without one.
text::TextSpan restOfText(const QString& whole, const std::vector<text::TextSpan>& pieces);

} // namespace beautify_ai_recognize
