#include "zenpando/document/designs/background_styles.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/designs/designs_from_files.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

using drawing::Color;
using drawing::SchemeColorMapping;
using drawing::ShapeStyle;

namespace BEAUTIFYDOCUMENT
{

namespace
{

enum : int { Light1, Light2, Dark1, Dark2 };

ShapeStyle backgroundStyle(Color::SchemeColor color)
{
    constexpr int firstBackgroundFill = 1001;
    ShapeStyle style;
    style.setFillReference({firstBackgroundFill, Color(color)});
    return style;
}

Shape* backgroundOf(SlideBase* page)
{
    return page ? page->background().item(1) : nullptr;
}

} // namespace

const std::array<ShapeStyle, 4>& standardBackgroundStyles()
{
    static const std::array<ShapeStyle, 4> styles = {
        backgroundStyle(Color::Background1), backgroundStyle(Color::Background2), backgroundStyle(Color::Background1),
        backgroundStyle(Color::Background2)};
    return styles;
}

int backgroundStyleIndex(SlideBase* page)
{
    const Shape* background = backgroundOf(page);
    if (!background)
        return -1;
    const drawing::StyleMatrixReference fill = background->drawing().style().fillReference();
    const SchemeColorMapping& mapping = page->colorMapping();
    for (const int index : {Light1, Light2, Dark1, Dark2}) {
        const bool isLight = index == Light1 || index == Light2;
        if (mapping == (isLight ? SchemeColorMapping::light() : SchemeColorMapping::dark()) &&
            fill.isEqual(standardBackgroundStyles()[index].fillReference()))
            return index;
    }
    return -1;
}

int backgroundStyleNumber(SlideBase* page)
{
    constexpr std::array<int, 4> numbers = {1, 2, 4, 3};
    const int index = backgroundStyleIndex(page);
    return index < 0 ? 0 : numbers[index];
}

int currentViewBackgroundStyleNumber()
{
    return backgroundStyleNumber(getActiveViewSlide());
}

FillFormatType masterBackgroundFillType(_Presentation* presentation)
{
    Shape* background = backgroundOf(getFirstSlideMaster(presentation));
    return background ? background->fillFormat().type() : FillFormatType::Mixed;
}

HRESULT copyMasterBackgroundFill(_Presentation* source, _Presentation* target)
{
    Shape* from = backgroundOf(getFirstSlideMaster(source));
    Shape* to = backgroundOf(getFirstSlideMaster(target));
    return from && to ? to->setFill(from->fill()) : E_FAIL;
}

HRESULT setBackgroundFillThemeColor(SlideBase* page, int themeColorIndex)
{
    Shape* background = backgroundOf(page);
    if (!background)
        return E_FAIL;
    drawing::Fill fill = background->fill();
    if (fill.kind() == drawing::FillType::Gradient)
        fill.setType(drawing::FillType::Solid);
    if (fill.kind() != drawing::FillType::Solid)
        return S_OK;
    Color color = fill.color();
    if (const int slot = drawing::slotOfThemeIndex(themeColorIndex); slot >= 0 && !color.isScheme())
        color.setScheme(slot);
    fill.setColor(color);
    return background->setFill(fill);
}

} // namespace BEAUTIFYDOCUMENT
