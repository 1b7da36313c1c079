#include "zenpando/theme/colour/master_art.h"

#include "zenpando/document/slides/own_colors.h"

#include "host/document/design.h"
#include "host/document/shape.h"

#include <algorithm>

namespace theme_color
{

MasterArt::MasterArt(_Master& master)
{
    const auto add = [this](SlideBase& page) {
        if (std::ranges::all_of(page.shapes().range(), &Shape::isPlaceholder))
            return;
        m_pages.push_back({&page, BEAUTIFYDOCUMENT::ShapeContrasts(page), DrawingContrasts(page)});
        BEAUTIFYDOCUMENT::returnOwnColors(page);
    };
    add(master);
    for (CustomLayout* layout : master.layouts())
        add(*layout);
}

HRESULT MasterArt::keepVisible() const
{
    for (const Page& one : m_pages) {
        if (const HRESULT code = BEAUTIFYDOCUMENT::keepShapesVisible(*one.page, one.shapes); failed(code))
            return code;
        one.drawings.keepLogosVisible(*one.page);
    }
    return S_OK;
}

} // namespace theme_color
