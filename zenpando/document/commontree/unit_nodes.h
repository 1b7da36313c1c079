// From the units of a slide to nodes of the tree.
#pragma once

#include "zenpando/document/commontree/spans.h"

class KPandoBeautifyUnit;

namespace beautify_common_data
{

// Adds an item that holds nothing but the span, with the text of the unit and the id of its shape.
void appendUnitDiagramItem(ContainerNode& container, const KPandoBeautifyUnit& unit, std::unique_ptr<Span> span);

} // namespace beautify_common_data
