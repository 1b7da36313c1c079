// Effects of a diagram whose items become more. Edits stand inside the caller's step.
#pragma once

#include "host/base/result.h"

#include <vector>

class Shape;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

using ItemShapes = std::vector<Shape*>;

// That moves them as one: the one around them, or a new one. Null on failure.
Shape* groupOf(const ItemShapes& parts);

// Items beside those that were there do as the one before them, part by part, and a turn later where these take turns.
// Parts are known by their tags.
void animateNewItems(_Slide& slide, const std::vector<ItemShapes>& items, size_t known);

// What moved as a group goes on as its members, at the same time.
HRESULT ungroupWithEffects(_Slide& slide, Shape& member);

} // namespace BEAUTIFYDOCUMENT
