// Shapes of a master and its layouts keep how far they stand out from their ground: a sheet in its colour stays unseen
// in other colours, too.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/slides/visible_shapes.h"

#include <vector>

class _Master;

namespace theme_color
{

class MasterArt
{
public:
    explicit MasterArt(_Master& master); // made before the change
    HRESULT keepVisible() const;

private:
    std::vector<std::pair<SlideBase*, BEAUTIFYDOCUMENT::ShapeContrasts>> m_pages;
};

} // namespace theme_color
