// The colours of a text, stretch by stretch, as they are shown.
#pragma once

#include "host/drawing/fill.h"

#include <optional>
#include <vector>

class Shape;

namespace drawing
{
class SchemeColorInterpreter;
}

namespace BEAUTIFYDOCUMENT
{

struct TextRun {
    int start = 0;
    int length = 0;
    drawing::Fill fill;
    bool isOwn = false;     // not from the layout, a style or the chart
    bool isVisible = false; // more than blanks
    std::optional<drawing::Color> highlight;
    bool showsLinkColor = false; // the theme's, whatever it states
    bool isLarge = false;        // can be read in fainter colours
    double size = 0;             // points, as shown
};
using TextRuns = std::vector<TextRun>;

TextRuns textRunsOf(const Shape& shape); // none for a blank text
// That of the most letters, or of those to come. None for a shape that can't have any.
std::optional<drawing::Color> mainTextColor(const Shape& shape);
// Links show their new colour, too.
void setTextFills(Shape& shape, const TextRuns& changed);
// Words in an accent that looks like the theme's colour for texts take that one, and those in a grey one its grey:
// another theme has other colours in their places.
void followTextColor(Shape& shape, const drawing::SchemeColorInterpreter& theme); // `theme`: by which it is seen

} // namespace BEAUTIFYDOCUMENT
