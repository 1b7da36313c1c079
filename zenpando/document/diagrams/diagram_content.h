// The user's texts and pictures on their way from a diagram to another one of the same kind with one item more.
#pragma once

#include "host/base/result.h"

class DiagramNode;
class Shape;

namespace BEAUTIFYDOCUMENT
{

// The new item stands before or after the one that the shape belongs to. Prompts stay behind. E_FAIL when the diagrams
// don't fit or something would get lost; the target may have changed by then, the source never does.
HRESULT copyDiagramContent(const DiagramNode& from, const DiagramNode& to, const Shape& selected, bool after);

} // namespace BEAUTIFYDOCUMENT
