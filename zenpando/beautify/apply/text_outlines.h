// A text as an outline for the services. Both answer null for a shape without text, and for a template's example.
#pragma once

#include "zenpando/document/commontree/diagrams.h"

class KPandoBeautifyUnit;
class Shape;

// Paragraphs below those of a higher level; empty items stand in for levels that are skipped.
std::unique_ptr<beautify_common_data::Diagram> buildTextDiagramOutline(Shape& shape, bool allowSingleParagraph);

// By the ranges that were recognised in the unit's shape, else by its paragraphs.
std::unique_ptr<beautify_common_data::OutLine> buildUnitTextOutline(const KPandoBeautifyUnit& unit,
                                                                    bool* presetTextOnly = nullptr);
