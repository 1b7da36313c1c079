// An icon that is drawn from several pieces counts as one shape. Both leave the list with the largest shape first.
#pragma once

#include "zenpando/beautify/identify/model/originalshape.h"

namespace identify::diagram
{

// Small pieces leave the pool for the chain of the shape that they lie on. All chains are empty before.
void mergeAttachedFragments(ShapeList& pool);
// Small pieces that touch, or nearly do, leave the list; the one that stays gets the rectangle of them all.
void mergeDecorationFragments(ShapeList& shapes);

} // namespace identify::diagram
