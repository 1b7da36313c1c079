/*
 * Turns shapes of the document into plain records. addShape() walks down into groups and hands
 * each single shape to buildShapeRecord(), which reads text, place and font in that order, because
 * the place depends on the text and the last filter on both text and font size. A shape that fails
 * a filter on the way leaves no record.
 */
#include "zenpando/beautify/identify/model/originalshape.h"

#include "zenpando/beautify/identify/model/rect_measures.h"
#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/animation_copies.h"

#include "host/document/fillformat.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

using namespace BEAUTIFYDOCUMENT;

namespace identify::diagram
{

namespace
{

// Falls back to the preset text when the shape's own is blank, and sets fromPresetText only if
// that gave something. When reading fails, the text stays empty without the fallback.
void readText(Shape& shape, OriginalShape& record)
{
    record.presetText = shapePresetText(&shape).trimmed();
    QString text;
    if (failed(getShapeText(&shape, &text)))
        return;
    record.text = text.trimmed();
    if (!record.hasText()) {
        record.text = record.presetText;
        record.fromPresetText = record.hasText();
    }
    // Two UTF-16 units are taken so that a surrogate pair is judged as one character. Texts that
    // begin with a control or private-use character, as icon fonts have them, count as no text.
    if (record.hasText() && !QChar::isPrint(record.text.left(2).toUcs4().front()))
        record.text.clear();
}

bool isContentShape(Shape& shape, const QString& text)
{
    const drawing::AbstractShape& drawn = shape.drawing();
    return !text.isEmpty() || drawn.isPicture() || drawn.isEmbeddedObject() || drawn.hasChart() ||
           shape.fillFormat().visible() == TriTrue || shape.lineFormat().visible() == TriTrue;
}

QRectF recordRect(Shape& shape, const QString& text)
{
    drawing::AbstractShape* drawn = &shape.drawing();
    QRectF rect = adjustedShapeRect(drawn, text, int(ShapeType::AutoShape), false);
    const double rotation = drawn->rotation();
    if (rotation == 0)
        return rect;
    // That has been swapped already when the shape lies anywhere near its side: back to the unturned one.
    const QRectF frame = shape.frame();
    // With text, the rectangle around it is only shifted, by as much as the frame's corner differs
    // from the drawn one. Without text the frame itself is taken, at least 1 by 1 point, so a
    // turned line without thickness still passes the size test in buildShapeRecord().
    if (!text.isEmpty())
        rect.translate(frame.topLeft() - drawingShapeRect(drawn).topLeft());
    else if (!frame.isNull())
        rect = QRectF(frame.topLeft(), frame.size().expandedTo({1, 1}));
    return rotatedBoundingRect(rect, rotation);
}

// Looks at the first 32 runs at most. Of runs of equal size the first one wins, since only a
// larger size replaces it. Without a text body the font fields keep their defaults.
void readLargestRunFont(Shape& shape, OriginalShape& record)
{
    constexpr int mostRuns = 32;
    text::TextBody* body = shape.drawing().textBody();
    if (!body)
        return;
    for (int run = 0; run < std::min(mostRuns, body->runCount()); ++run) {
        const text::TextSpan span = body->run(run);
        const Font font(body, span.start, span.length);
        if (const float size = font.size(); size > record.fontSize) {
            record.fontSize = size;
            record.fontName = font.name();
            record.fontFlag = font.bold() == TriTrue;
        }
    }
}

std::optional<OriginalShape> buildShapeRecord(Shape& shape, ShapeFilter filter)
{
    constexpr float giantFontSize = 100;
    if (isAnimationCopy(shape) ||
        (filter.skipSpecialShapes && placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind()))))
        return {};
    OriginalShape record;
    readText(shape, record);
    if (filter.contentShapesOnly && !isContentShape(shape, record.text))
        return {};
    record.rect = recordRect(shape, record.text);
    if (record.rect.width() <= negligible || record.rect.height() <= negligible)
        return {};
    if (record.hasText())
        readLargestRunFont(shape, record);
    // Words of 100 points or more are dropped, numbers are kept: "2024" at 120 points stays,
    // "THANKS" goes. The font must have been read by now.
    if (filter.skipSpecialShapes && record.fontSize >= giantFontSize && !isNumberText(record.text))
        return {};
    record.id = shape.id();
    record.zOrder = shape.zOrderPosition();
    return record;
}

} // namespace

// The vector may move its pointers as it grows, but each record stays where it was allocated, so
// the returned address holds.
OriginalShape* OriginalShapes::append(OriginalShape shape)
{
    return m_records.emplace_back(std::make_unique<OriginalShape>(std::move(shape))).get();
}

// A group gets no record itself; its members carry its z-order as parentZOrder, in nested groups
// that of the innermost one. A hidden group takes all its members with it.
void OriginalShapes::addShape(Shape& shape, ShapeFilter filter, int parentZOrder)
{
    const ShapeType type = shape.type();
    if (shape.visible() != TriTrue || type == ShapeType::Media || type == ShapeType::SmartArt)
        return;
    if (type == ShapeType::Group) {
        const int zOrder = shape.zOrderPosition();
        for (Shape* member : shape.groupItems())
            addShape(*member, filter, zOrder);
    } else if (std::optional<OriginalShape> record = buildShapeRecord(shape, filter)) {
        append(std::move(*record))->parentZOrder = parentZOrder;
    }
}

ShapeList OriginalShapes::list() const
{
    ShapeList all;
    all.reserve(m_records.size());
    for (const std::unique_ptr<OriginalShape>& record : m_records)
        all.push_back(record.get());
    return all;
}

} // namespace identify::diagram
