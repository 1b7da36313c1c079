/*
 * Reads and writes colours, fills, lines and text settings through the host's format objects,
 * which are made for one call and hold no state here. Readers report a colour that cannot be seen
 * as an invalid QColor, and the counters rely on that to skip it. The theme setters change a copy
 * of the present colour and write it back only if the shape has a suitable line or fill.
 */
#include "zenpando/document/shapes/shape_format.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/color.h"
#include "host/text/textbody.h"

namespace BEAUTIFYDOCUMENT
{

namespace
{

// An automation colour: 0x00BBGGRR.
QColor opaque(int automationColor)
{
    return QColor(drawing::rgbOfAutomation(automationColor));
}

Table* tableOf(Shape* shape)
{
    return shape ? shape->table() : nullptr;
}

// Keeps the transparency; the theme knows the rest.
bool setThemeColor(drawing::Color& color, int themeColorIndex, double brightness)
{
    // A negative slot means that the index names no theme colour; then the colour stays untouched
    // and the caller writes nothing.
    const int slot = drawing::slotOfThemeIndex(themeColorIndex);
    if (slot >= 0)
        color.setScheme(slot);
    if (slot >= 0 && brightness != 0)
        color.setBrightness(brightness);
    return slot >= 0;
}

} // namespace

HRESULT getTableSize(Shape* shape, int* rows, int* columns)
{
    const Table* table = tableOf(shape);
    // S_FALSE counts as success, so a caller must compare with S_OK before it uses the numbers.
    if (!table)
        return S_FALSE;
    *rows = table->rowCount();
    *columns = table->columnCount();
    return S_OK;
}

HRESULT getTableCellSelection(Shape* shape, CellBlock* out)
{
    const Table* table = tableOf(shape);
    if (!table || !out)
        return E_FAIL;
    *out = table->selectedCells();
    return S_OK;
}

bool isTableModel(drawing::AbstractShape* shape)
{
    return shape && shape->getGraphicData();
}

bool isPictureShape(drawing::AbstractShape* shape)
{
    return shape && shape->isPicture();
}

QColor shapeFillColor(Shape* shape)
{
    const FillFormat fill(shape);
    // A solid fill that is fully transparent shows nothing and counts as no colour.
    const bool isSeen = fill.type() == FillFormatType::Solid && shape->fill().transparency() < 1;
    return isSeen ? opaque(fill.foreRgb()) : QColor();
}

QColor shapeLineColor(Shape* shape)
{
    const LineFormat line(shape);
    return line.visible() == TriTrue ? opaque(line.foreRgb()) : QColor();
}

HRESULT isFillKindZero(Shape* shape, bool* out)
{
    const FillFormat fill(shape);
    if (fill.isNull() || !out)
        return E_FAIL;
    *out = fill.type() == FillFormatType::None;
    return S_OK;
}

// Walks down the groups and hands each group's colour to its members. A red group with one blue
// member and two without a fill of their own adds one blue and two red.
void countFillColors(drawing::AbstractShape* shape, QMap<QRgb, int>& counts, const QColor& inherited)
{
    Shape* api = getApiShape(shape);
    if (!api)
        return;
    const QColor own = shapeFillColor(api);
    if (drawing::GroupShape* group = shape->asGroup()) {
        for (drawing::AbstractShape* member : collectGroupChildren(*group, Collect::TopLevel))
            countFillColors(member, counts, own);
        // The group itself adds nothing, or its colour would be counted once more than it is seen.
        return;
    }
    const QColor color = FillFormat(api).type() == FillFormatType::Mixed ? inherited : own;
    // Colours arrive here without transparency, so the comparison with black and white depends on
    // red, green and blue alone.
    if (color.isValid() && color != QColor(Qt::black) && color != QColor(Qt::white))
        ++counts[color.rgb()];
}

void countCollectionFillColors(Shapes& shapes, QMap<QRgb, int>& counts)
{
    for (drawing::AbstractShape* shape : collectSlideShapes(shapes, Collect::TopLevel))
        countFillColors(shape, counts);
}

HRESULT setShapeSolidFill(Shape* shape, const drawing::Color& color, double brightness)
{
    if (color.getScheme() == drawing::Color::LeaveUnchanged)
        return S_OK;
    drawing::Color wanted = color;
    // Replaces the brightness that the colour brought along, also when the argument is 0.
    wanted.setBrightness(brightness);
    return LineFormat(shape).setForeColor(wanted);
}

HRESULT setTextFitMode(drawing::AbstractShape* shape, TextFit mode)
{
    text::TextBody* body = getShapeTextBody(shape);
    if (!body)
        return E_FAIL;
    const HRESULT code = TextFrame(body).setAutoSize(mode);
    // The new mode must be set before the text is laid out again, or the layout would still follow
    // the old one.
    return failed(code) ? code : body->layoutNow();
}

HRESULT setLineThemeColor(Shape* shape, int themeColorIndex, double brightness)
{
    LineFormat line(shape);
    drawing::Color color = line.foreColor();
    // The colour starts as the line's present one, which is how its transparency survives. An
    // invisible line is left before the copy is even changed.
    return line.visible() == TriTrue && setThemeColor(color, themeColorIndex, brightness) ? line.setForeColor(color)
                                                                                          : S_FALSE;
}

HRESULT setFillThemeColor(Shape* shape, int themeColorIndex, double brightness)
{
    FillFormat fill(shape);
    drawing::Color color = fill.foreColor();
    return fill.type() == FillFormatType::Solid && setThemeColor(color, themeColorIndex, brightness)
               ? fill.setForeColor(color)
               : S_FALSE;
}

HRESULT setFillWithEdge(Shape& shape, const drawing::Fill& fill)
{
    drawing::Outline line = shape.line();
    // Must come before the fill is written, while the shape still has its old one. Red with a red
    // edge turns blue altogether; a black edge stays black. If the edge can't be set, the fill is
    // left alone too.
    if (line.isVisible() && line.fill() == shape.fill()) {
        line.setFill(fill);
        if (const HRESULT code = shape.setLine(line); failed(code))
            return code;
    }
    return shape.setFill(fill);
}

std::optional<Font> getShapeTextFont(Shape* shape)
{
    if (!shape || shape->hasTextFrame() != TriTrue)
        return std::nullopt;
    return shape->textFrame().textRange().font();
}

} // namespace BEAUTIFYDOCUMENT
