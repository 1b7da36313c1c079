// Shapes of a master and its layouts keep how far they stand out from their ground: a sheet in its colour stays unseen
// in other colours, too. Logos stay in sight, and words can be read.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/joined_pictures.h"
#include "zenpando/theme/colour/object_papers.h"

#include <optional>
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
    struct Page {
        SlideBase* page;
        BEAUTIFYDOCUMENT::ShapeContrasts shapes;
        JoinedPictures pictures;
        std::optional<DrawingContrasts> drawings; // where it has logos
        BEAUTIFYDOCUMENT::TextContrasts texts;    // null without words of its own
    };
    std::vector<Page> m_pages;
};

} // namespace theme_color
