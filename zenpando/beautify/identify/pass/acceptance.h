// Which candidates are real diagrams. Each check moves those that fail, with a reason for the log, from the results to
// the end of the rejected ones; without that list they are just dropped. "all" are all records of the slide.
#pragma once

#include "zenpando/beautify/identify/model/diagram.h"

namespace identify::diagram
{

// Series of short labels with more items, else larger items.
bool isBetterCandidate(const Diagram& a, const Diagram& b);

void rejectWeakStructures(Diagrams& results, Diagrams* rejected); // their sections are not built alike
// Those, and the ones that the rest of the slide contradicts. Leaves one at most.
void filterResults(Diagrams& results, Diagrams* rejected, const ShapeList& all);

// For diagrams that have taken their leftover shapes, and whose unit types are known.
void rejectUntitled(Diagrams& results, Diagrams* rejected);
void rejectDecorationText(Diagrams& results, Diagrams* rejected);
void rejectForeignShapesInBounds(Diagrams& results, Diagrams* rejected, const ShapeList& all);
void checkSections(Diagram& diagram); // rejects nothing: sets the status, and says what is odd

} // namespace identify::diagram
