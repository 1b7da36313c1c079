/*
 * Copies the text and shape id of a slide unit into a span and can hang that span, wrapped in a
 * diagram item, below a container.
 */
#include "zenpando/document/commontree/unit_nodes.h"

#include "host/document/shape.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

namespace beautify_common_data
{

void fillSpanFromUnit(Span& span, const KPandoBeautifyUnit& unit)
{
    span.text = unit.unitText();
    // Takes off one closing paragraph mark: "Plan\r" becomes "Plan", while carriage returns inside
    // the text stay.
    if (span.text.endsWith(QChar::CarriageReturn))
        span.text.chop(1);
    if (const Shape* shape = unit.shape())
        span.shapeGuid = QString::number(shape->id());
}

void appendUnitDiagramItem(ContainerNode& container, const KPandoBeautifyUnit& unit, std::unique_ptr<Span> span)
{
    // Has to come before the move below. The span must not be null.
    fillSpanFromUnit(*span, unit);
    auto item = std::make_unique<DiagramItem>();
    item->addChild(std::move(span));
    container.addChild(std::move(item));
}

} // namespace beautify_common_data
