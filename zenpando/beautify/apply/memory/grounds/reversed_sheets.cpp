/*
 * Finds a sheet in Text1 over the whole page of a slide whose colours are reversed against its
 * master, and gives it Background1 once they no longer are. The constructor just notes whether
 * there was one, and keep searches anew.
 */
#include "zenpando/beautify/apply/memory/grounds/reversed_sheets.h"

#include "zenpando/document/shapes/page_art.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/scheme.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::SchemeColorMapping;

static bool isReversed(_Slide& slide)
{
    const _Master* master = slide.master();
    // One of the two has to be dark and the other not. An own mapping that is as dark as the
    // master's reverses nothing.
    return master && slide.hasOwnColorMapping() &&
           (slide.colorMapping() == SchemeColorMapping::dark()) !=
               (master->colorMapping() == SchemeColorMapping::dark());
}

static Shape* sheetInColorOfLetters(_Slide& slide)
{
    constexpr double rim = 1; // points
    // On a page of 960 by 540 it is enough to cover 1 to 959 and 1 to 539.
    const QRectF page = QRectF({}, slide.size()).adjusted(rim, rim, -rim, -rim);
    for (Shape* shape : slide.shapes().range())
        if (const drawing::Fill fill = shape->fill();
            isShown(*shape) && fill.kind() == drawing::FillType::Solid && fill.transparency() <= 0 &&
            fill.color().getScheme() == drawing::Color::Text1 && shape->frame().contains(page))
            return shape;
    return nullptr;
}

bool hasSheetInColorOfLetters(_Slide& slide)
{
    return sheetInColorOfLetters(slide) != nullptr;
}

ReversedSheet::ReversedSheet(_Slide& before)
    : m_isOne(isReversed(before) && hasSheetInColorOfLetters(before))
{
}

HRESULT ReversedSheet::keep(_Slide& slide) const
{
    Shape* sheet = m_isOne && !isReversed(slide) ? sheetInColorOfLetters(slide) : nullptr;
    return sheet ? sheet->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Background1))) : S_FALSE;
}
