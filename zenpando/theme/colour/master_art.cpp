/*
 * Records how the art of a master and its layouts stands out before a change of colours, and
 * corrects it afterwards. The constructor has to run while the former colours are in place.
 * keepVisible() then takes the records page by page, shapes first and words last, and stops at the
 * first failure.
 */
#include "zenpando/theme/colour/master_art.h"

#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/own_colors.h"

#include "host/document/design.h"
#include "host/document/shape.h"

#include <algorithm>

namespace theme_color
{

MasterArt::MasterArt(_Master& master)
{
    const auto add = [this](SlideBase& page) {
        // True for a page without shapes, too, so empty ones get no record.
        if (std::ranges::all_of(page.shapes().range(), &Shape::isPlaceholder))
            return;
        Page& one =
            m_pages.emplace_back(Page{&page, BEAUTIFYDOCUMENT::ShapeContrasts(page), JoinedPictures(page), {}, {}});
        if (std::ranges::any_of(page.shapes().range(), [](const Shape* shape) {
                return BEAUTIFYDOCUMENT::isLogo(*shape) || BEAUTIFYDOCUMENT::isEmblem(*shape) ||
                       BEAUTIFYDOCUMENT::isDrawnRule(*shape);
            }))
            one.drawings.emplace(page); // which has to paint it
        if (BEAUTIFYDOCUMENT::hasOwnWords(page))
            one.texts = BEAUTIFYDOCUMENT::TextContrasts(page);
        // After the records, which are to hold the page as it was seen.
        BEAUTIFYDOCUMENT::returnOwnColors(page);
    };
    add(master);
    for (CustomLayout* layout : master.layouts())
        add(*layout);
}

HRESULT MasterArt::keepVisible() const
{
    // The records point to their pages, which must outlive them.
    for (const Page& one : m_pages) {
        if (const HRESULT code = BEAUTIFYDOCUMENT::keepShapesVisible(*one.page, one.shapes); failed(code))
            return code;
        if (one.drawings)
            one.drawings->keepLogosVisible(*one.page);
        if (const HRESULT code = one.pictures.keep(*one.page); failed(code))
            return code;
        const HRESULT code = one.texts.isNull() ? S_OK : BEAUTIFYDOCUMENT::keepTextsReadable(*one.page, one.texts);
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace theme_color
