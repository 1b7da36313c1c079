// Colours, fills, lines and tables of shapes: small readers and writers that several features share.
#pragma once

#include "host/base/result.h"
#include "host/document/table.h"
#include "host/text/textframe.h"

#include <QColor>
#include <QMap>

#include <optional>

class Shape;
class Shapes;

namespace drawing
{
class AbstractShape;
class Color;
class Fill;
} // namespace drawing

namespace BEAUTIFYDOCUMENT
{

// S_FALSE: no table, nothing is written.
HRESULT getTableSize(Shape* shape, int* rows, int* columns);
HRESULT getTableCellSelection(Shape* shape, CellBlock* out);
bool isTableModel(drawing::AbstractShape* shape);
bool isPictureShape(drawing::AbstractShape* shape);

// As seen on the page. Not valid unless the fill is one plain colour.
QColor shapeFillColor(Shape* shape);
QColor shapeLineColor(Shape* shape);
HRESULT isFillKindZero(Shape* shape, bool* out); // no fill at all

// Counts the colours of all plain fills below a shape, black and white left out. A member without a fill of its own
// counts as its group's.
void countFillColors(drawing::AbstractShape* shape, QMap<QRgb, int>& counts, const QColor& inherited = {});
void countCollectionFillColors(Shapes& shapes, QMap<QRgb, int>& counts); // of all shapes of a page

// Gives the shape's line one colour. Color::LeaveUnchanged leaves it.
HRESULT setShapeSolidFill(Shape* shape, const drawing::Color& color, double brightness = 0);

HRESULT setTextFitMode(drawing::AbstractShape* shape, TextFit mode);

// These follow later changes of the theme. Indexes are those of the object model: accent 1 is 5. Only visible lines
// and plain fills take one; S_FALSE for others.
HRESULT setLineThemeColor(Shape* shape, int themeColorIndex, double brightness = 0);
HRESULT setFillThemeColor(Shape* shape, int themeColorIndex, double brightness = 0);

// An edge in the same colour goes with it.
HRESULT setFillWithEdge(Shape& shape, const drawing::Fill& fill);

std::optional<Font> getShapeTextFont(Shape* shape);

} // namespace BEAUTIFYDOCUMENT
