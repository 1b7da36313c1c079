// Sorts a pool of shapes into groups of like ones. A shape that is like no other is in no group, and neither are those
// of the excluded diagram, which may be null.
#pragma once

#include "zenpando/beautify/identify/model/diagram.h"

namespace identify::diagram
{

using Groups = std::vector<Section>;
using PairTest = bool (*)(const OriginalShape& earlier, const OriginalShape& later);

// Of texts.
Groups groupSectionsBy(const ShapeList& pool, const Diagram* excluded, PairTest areAlike);
Groups groupSimilarTextShapes(const ShapeList& pool, const Diagram* excluded);
Groups groupNumberedTexts(const ShapeList& pool, const Diagram* excluded);
Groups groupEqualOrAlikeTexts(const ShapeList& pool, const Diagram* excluded);
Groups groupAlikeTexts(const ShapeList& pool, const Diagram* excluded);

// Of any shapes.
Groups groupSimilarShapes(const ShapeList& pool, const Diagram* excluded);
Groups groupSmallDecorations(const ShapeList& pool, const Diagram* excluded);

} // namespace identify::diagram
