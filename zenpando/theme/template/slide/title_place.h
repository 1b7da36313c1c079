// A slide's title under a theme: it looks as the layout says, and goes to its place there unless it would cover
// something. All of it stands inside the caller's step.
#pragma once

#include "host/base/result.h"
#include "host/drawing/fill.h"

#include <QRectF>
#include <QVector>

#include <optional>
#include <vector>

class Shape;
class _Slide;

namespace theme_template
{

Shape* titleOf(_Slide& slide);                   // null without a place on the layout
bool standsByTitle(Shape& shape, _Slide& slide); // its mark or line, which no edge of the page has
QVector<QRectF> rectsBeside(Shape& shape);       // what can be seen of all others, but for headers and footers

// Before the layout changes.
struct TitleNote {
    struct Part { // smaller than the largest letters
        int start;
        int length;
        float share;
    };
    QRectF frame; // points
    QRectF words; // where they stood
    int anchor = 0;
    int alignment = 0;
    float fontSize = 0; // the largest
    double middle = 0;  // of the letters of a single line
    std::vector<Part> smallerParts;
    drawing::Fill ink;
};
std::optional<TitleNote> noteTitle(_Slide& slide);

// Afterwards. Where its place is taken it stays where it was, as far as the theme's ornaments leave room.
HRESULT placeTitle(_Slide& slide, const TitleNote& note, bool followsLayout);

} // namespace theme_template
