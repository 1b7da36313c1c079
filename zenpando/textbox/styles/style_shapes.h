// The shapes of a style on the user's slide: one takes his words, the accessories stand around it by their placement
// rules. All edits stand inside the caller's step; rectangles are points.
#pragma once

#include "host/base/result.h"
#include "zenpando/textbox/styles/styletags.h"

#include <QRectF>

#include <vector>

class SlideBase;
class _Slide;

using ShapeList = std::vector<Shape*>;

// The first one with words that is no accessory; null without one.
Shape* findTemplateMainShape(SlideBase& slide);

struct StyleShapes {
    Shape* main = nullptr;
    ShapeList accessories; // from the back

    QRectF bounds() const;
    HRESULT moveBy(const QPointF& way) const;
};
// Copies of all shapes of the style's slide, in the look of the user's deck and marked as one group.
HRESULT copyStyleShapes(SlideBase& styleSlide, _Slide& slide, const QString& guid, StyleShapes* out);

void layoutAccessoryShapes(const StyleShapes& style);

// How the text box stood before the style came.
struct TextboxPlace {
    explicit TextboxPlace(Shape& box);

    QRectF frame;
    QPointF pivot; // that it is turned around
    QRectF text;   // what its words took
    QRectF bounds; // with its accessories
    double rotation = 0;
    int anchor = 1;    // of the words in the frame, see TextAnchor
    int alignment = 1; // of the first paragraph
};
// The style comes where the text box was: a title's words keep their place, other texts and their ornaments take the
// room that they had before.
HRESULT alignTemplateToTextbox(const StyleShapes& style, const TextboxPlace& box, TextboxKind kind);

// What may be used to the right of the group and below it, up to the next shape or the slide's edge.
HRESULT targetRect(Shape& box, const QRectF& group, const ShapeList& newShapes, QRectF* out);

// The same upwards and downwards, around words that may lie in a larger frame.
struct VerticalRoom {
    double top = 0;
    double bottom = 0;
};
VerticalRoom roomAround(Shape& box, const QRectF& words, const ShapeList& newShapes);

// Something else stands there, or the deck's art.
bool isTaken(Shape& box, const QRectF& place, const ShapeList& newShapes);

// Last of all, when each accessory has its place: one group, directly behind the text box and turned as that is.
HRESULT groupAccessoryShapes(StyleShapes& style, Shape& box, const TextboxPlace& place, bool asGroup);

// A copy of a styled text box has the same mark as the original: an accessory belongs to the nearest of them.
ShapeList accessoriesOf(Shape& box);
QRectF styledShapeBounds(Shape& box);
HRESULT removeStyleAccessories(Shape& box);
