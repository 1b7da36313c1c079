// Diagrams of one template are told apart by the first number of their units' indexes.
#pragma once

#include "host/base/result.h"

class ShapeRange;
class SlideBase;

namespace BEAUTIFYDOCUMENT
{

struct DiagramUnitIndexOptions {
    bool keepBeautify = false;
    bool copyMode = false; // what is copied counts as no diagram any more, unless it is to be kept
};

// Gives the diagrams of these new shapes numbers that no other diagram of their page has. Without it two copies of one
// template would count as one diagram. Stands inside the caller's step.
HRESULT renumberNewDiagrams(SlideBase& page, const ShapeRange& added, DiagramUnitIndexOptions options = {});
// The same for copies that stand beside what they were taken from: whole diagrams become diagrams of their own, while a
// single item is one more of its diagram.
HRESULT separateCopiedDiagrams(const ShapeRange& copies);

} // namespace BEAUTIFYDOCUMENT
