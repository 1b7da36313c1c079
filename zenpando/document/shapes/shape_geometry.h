// Where shapes and their texts stand. Points unless said otherwise. Nothing here changes the document.
#pragma once

#include "host/base/result.h"

#include <QPainterPath>
#include <QRectF>
#include <QTransform>
#include <QVector>

#include <vector>

class AbstractModel;
class Shape;
class TextRange;
class _Presentation;

namespace drawing
{
class AbstractShape;
}

namespace text
{
class TextBody;
struct TextSpan;
} // namespace text

namespace BEAUTIFYDOCUMENT
{

struct PixelMapping {
    double resolutionX = 96; // dots an inch
    double resolutionY = 96;
    double scaleX = 1;
    double scaleY = 1;
    double offsetX = 0; // pixels
    double offsetY = 0;
};
QRectF twipsRectToPixels(const PixelMapping& mapping, const QRectF& twips);

// More than this share of the inner rectangle lies in the outer one. Inner sides without length count as 1.
bool rectCoverageExceeds(const QRectF& outer, QRectF inner, double ratio);
// More than this share of the first rectangle is covered by the second.
bool rectFillExceeds(const QRectF& first, QRectF second, double ratio);

// As the shape stands before it is turned.
QRectF shapeRectF(Shape* shape);

enum class TextRectMode {
    Plain = 0,       // as shapeRectF
    Turned = 1,      // around the turned shape
    TextOrTurned = 2 // a shape that shows nothing but text: around its text
};
HRESULT shapeTextRect(Shape* shape, TextRectMode mode, QRectF* out);
bool isPlainTextShape(Shape* shape); // shows nothing but text
// As it is seen: a picture may lie on its side, and a title's place is higher than its words.
QRectF seenFrame(Shape& shape);

// Bottom left, top left, top right, bottom right. The factors scale the rectangle, not the centre.
QVector<QPointF> rotatedRectCorners(const QRectF& rectangle, double degrees, const QPointF& centre, float factorX = 1,
                                    float factorY = 1);
QRectF rotatedRectBounds(const QRectF& rectangle, double degrees, const QPointF& centre, float factorX = 1,
                         float factorY = 1);

// The shape on its page; one that lies on its side has its width and height swapped. Null without a shape.
// viaTransform: the place comes from the shape's full mapping to the page.
QRectF drawingShapeRect(drawing::AbstractShape* shape, bool viaTransform = false);

// The room for the text and what the text takes, both from the shape's corner. False without text body.
bool getTextBodyRects(drawing::AbstractShape* shape, QRectF* frameRect, QRectF* textRect);
// The text where one is given, else the shape. A line is 1 point wide. Freeform shapes (type 5) always count whole.
QRectF adjustedShapeRect(drawing::AbstractShape* shape, const QString& text, int shapeType, bool wholeShape);
QRectF boundsOf(const TextRange& words);
QRectF shapeTextBounds(Shape* shape);
QRectF shapeWordBounds(const Shape& shape); // without the empty lines around them, which count as wide as the frame
// Of the lines with more than blanks: from the first letter to the last, without the blanks around them.
std::vector<text::TextSpan> linesWithWords(const text::TextBody& body);
// From twips in the shape, as its text is laid out, to points on the page.
QTransform shapeToPage(const drawing::AbstractShape& shape);
// Of a triangle or disc, which leaves room in the corners of its frame. Empty for boxes, and for free paths: they may
// have too many points to be asked often.
QPainterPath shapeForm(const drawing::AbstractShape& shape);
bool textOverflowsFrame(drawing::AbstractShape* shape); // never an empty one

// The shape covers more than this share of its page.
bool shapeCoversSlide(drawing::AbstractShape* shape, double ratio);

enum LengthUnit : int { Inches = 0, Centimetres = 1, Millimetres = 2, Points = 3 };
double lengthToPoints(int unit, double value); // unknown units leave the value as it is

// Cuts what stands over the margins, which are in centimetres. On failure the rectangle is unchanged.
HRESULT clampRectToSlideMargins(const AbstractModel* object, QRectF* rectangle, double left, double right, double top,
                                double bottom);

// How far slides must shrink or grow to fit into a size in pixels at 96 dots an inch.
float slideFitScale(_Presentation* presentation, const QSize& pixels);

} // namespace BEAUTIFYDOCUMENT
