// A diagram of units as a node of the tree that the AI services read.
#pragma once

#include "zenpando/document/commontree/diagrams.h"

class KPandoBeautifyUnit;

// Null for a unit whose letter names no kind of diagram that they know.
std::unique_ptr<beautify_common_data::Diagram> buildCommonDataDiagram(const KPandoBeautifyUnit& unit);
