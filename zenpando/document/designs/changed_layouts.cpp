#include "zenpando/document/designs/changed_layouts.h"

#include "host/document/design.h"
#include "host/document/slide.h"

#include <algorithm>

HRESULT BEAUTIFYDOCUMENT::takeChangedLayout(_Slide& slide, const QString& tag, const QString& way,
                                            const std::function<HRESULT(CustomLayout&)>& change)
{
    CustomLayout& given = *slide.layout();
    // A copy of a changed layout, or of its master, has the same tag, but another id.
    const auto noteFor = [&](const CustomLayout& changed) {
        return QStringLiteral("%1:%2:%3").arg(changed.id()).arg(given.id()).arg(way);
    };
    const std::vector<CustomLayout*>& layouts = slide.master()->layouts();
    const auto known = std::ranges::find_if(
        layouts, [&](CustomLayout* layout) { return layout->tags().value(tag) == noteFor(*layout); });
    if (known != layouts.end())
        return slide.setLayoutOnly(**known);
    CustomLayout* changed = given.copyTo(*slide.master(), -1);
    if (!changed || failed(changed->tags().add(tag, noteFor(*changed))))
        return E_FAIL;
    const HRESULT code = change(*changed);
    return failed(code) ? code : slide.setLayoutOnly(*changed);
}
