// Moving and scaling the items.
#include "zenpando/beautify/identify/schemes/item_operations.h"

#include "zenpando/document/base/geometry.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

using namespace BEAUTIFYDOCUMENT;

namespace identify::layout
{

using namespace diagram;

namespace
{

// Compares with a tolerance, since a scale that comes out of a division seldom is exactly 1.
bool isUnscaled(double factor)
{
    return std::abs(factor - 1) <= negligible;
}

// "frame" counts from the corner of the item, before it is scaled.
HRESULT placeShape(Shape& shape, const QRectF& frame, const QPointF& corner, double scale)
{
    // Across and down have their own factors, so that a shape can be widened without getting
    // taller. A frame at (10, 20) of 100 by 40, with scale 0.5 and 0.55 across, lands 5.5 and 10
    // from the corner and is 55 by 20.
    const auto place = [&](double across) {
        return shape.setFrame({corner.x() + frame.x() * across, corner.y() + frame.y() * scale, frame.width() * across,
                               frame.height() * scale});
    };
    const text::TextBody* body = shape.drawing().textBody();
    if (isUnscaled(scale) || !body || !body->hasText())
        return place(scale);

    // Must be read before the fonts and the frame change, because the body then gives the height
    // of the new layout.
    const double formerHeight = body->textRectangle().height();
    // The text first: a shape that grows with it would do so for the old size.
    HRESULT code = scaleShapeText(shape, scale);
    // Shrunk text may wrap into more lines than it had. While it is taller than before, the shape
    // gets 10, 20 and at last 30 percent more width; with scale 0.8 that is 0.8, 0.88, 0.96 and
    // 1.04 of the old width. The last try stays even if the text is still taller. Enlarged text
    // needs one pass only, and after a failure nothing more is placed.
    for (const double widening : {1.0, 1.1, 1.2, 1.3}) {
        if (succeeded(code))
            code = place(scale * widening);
        if (scale > 1 || body->textRectangle().height() <= formerHeight)
            break;
    }
    return code;
}

} // namespace

void refreshSectionRects(Diagram& diagram, const ShapeIdMap& shapeMap)
{
    for (Section& section : diagram.sections) {
        // A record whose shape is not in the map keeps its old rectangle, and that still counts in
        // the bound of its section.
        for (OriginalShape* record : section.shapes)
            if (const Shape* shape = shapeOfId(shapeMap, record->id))
                record->rect = rotatedBoundingRect(shape->frame(), shape->rotation());
        section.updateBound();
    }
}

HRESULT placeSchemeItems(const Diagram& diagram, const Scheme& scheme, const ShapeIdMap& shapeMap)
{
    // The points are read by the index of the section, so the removals and duplications of the
    // scheme must be done by now.
    if (scheme.points.size() != diagram.sections.size())
        return E_INVALIDARG;
    for (size_t i = 0; i < diagram.sections.size(); ++i) {
        const Section& section = diagram.sections[i];
        for (const OriginalShape* record : section.shapes) {
            Shape* shape = shapeOfId(shapeMap, record->id);
            if (!shape)
                continue;
            // The offset is taken from the recorded corner of the section, which stays put while
            // its shapes move one by one. The records must therefore be fresh. For an item at
            // (140, 250), a shape at (150, 260) has the offset (10, 10); with point (100, 100) and
            // scale 0.5 it goes to (105, 105).
            const QRectF frame = shape->frame().translated(-section.rect.topLeft());
            if (const HRESULT code = placeShape(*shape, frame, scheme.points[i], scheme.scale); failed(code))
                return code;
        }
    }
    return S_OK;
}

static HRESULT scaleIndentsAndGaps(text::TextBody& body, double scale)
{
    for (int i = 0; i < body.paragraphCount(); ++i) {
        const text::TextSpan span = body.paragraph(i);
        const text::PropertySet own = body.paragraphProperties(span.start);
        text::PropertySet scaled(text::PropertySet::Kind::Paragraph);
        // Only values that the paragraph itself has are written back, so that it goes on
        // inheriting the others.
        for (const quint32 id : {text::LeftIndent, text::FirstLineIndent, text::RightIndent})
            if (const int indent = own.get(id); indent != 0 && own.has(id))
                scaled.set(id, int(std::lround(indent * scale)));
        // A gap counted in lines follows the font size by itself; scaling it as well would shrink
        // it twice.
        for (const auto id : {text::LineSpacing, text::SpaceBefore, text::SpaceAfter})
            if (const text::Spacing gap = own.spacing(id); !gap.inLines && gap.value > 0)
                scaled.setSpacing(id, {gap.value * scale, false});
        if (const HRESULT code = scaled.own().empty() ? S_OK : body.apply(scaled, span.start, 1); failed(code))
            return code;
    }
    return S_OK;
}

// With its margins and indents the text breaks where it did; a number would hardly have room in its circle without.
HRESULT scaleShapeText(Shape& shape, double scale)
{
    HRESULT code = scaleShapeFonts(shape, scale);
    if (succeeded(code))
        code = scaleIndentsAndGaps(*shape.drawing().textBody(), scale);
    if (failed(code))
        return code;
    TextFrame frame = shape.textFrame();
    const float factor = float(scale);
    return frame.setMargins(frame.marginLeft() * factor, frame.marginTop() * factor, frame.marginRight() * factor,
                            frame.marginBottom() * factor);
}

HRESULT scaleShapeFonts(Shape& shape, double factor)
{
    text::TextBody* body = shape.drawing().textBody();
    if (!body || isUnscaled(factor))
        return S_OK;
    // All are read first: runs join when they become alike, and text that shrinks to fit does so anew.
    std::vector<std::pair<text::TextSpan, double>> sizes;
    for (int run = 0; run < body->runCount(); ++run) {
        const text::TextSpan span = body->run(run);
        const float shown = Font(body, span.start, span.length).size();
        // The size read is the shown one, so the shrinking to fit is divided out first. Rounding
        // removes the noise of that division before the product is cut to whole twips: 10.5 points
        // are 210 twips, which at 0.95 give 199.5 and so 199. Nothing gets below one point.
        const double twips = std::round(pointsToTwips(shown / body->shownFontScale()));
        sizes.emplace_back(span, std::max(pointsToTwips(1), std::trunc(twips * factor)));
    }
    for (const auto& [span, twips] : sizes) { // not as Font takes them, for which the shown size is no change
        text::PropertySet look;
        look.setSize(int(twips));
        if (const HRESULT code = body->apply(look, span.start, span.length); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace identify::layout
