// From the units of a slide to nodes of the tree.
#pragma once

#include "zenpando/document/commontree/spans.h"

class KPandoBeautifyUnit;

namespace beautify_common_data
{

void fillSpanFromUnit(Span& span, const KPandoBeautifyUnit& unit); // its text and the id of its shape
// Adds an item that holds nothing but the span, filled from the unit.
void appendUnitDiagramItem(ContainerNode& container, const KPandoBeautifyUnit& unit, std::unique_ptr<Span> span);

} // namespace beautify_common_data
