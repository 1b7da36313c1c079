#include "zenpando/beautify/apply/memory/colours/speaking/page_dress.h"

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static std::optional<QRgb> hueOf(const SlideGrounds& page, const QSizeF& size) // none for a white or grey one
{
    const std::optional<QColor> color = page.behind({{}, size});
    return color && hasHue(color->rgb()) ? std::optional(color->rgb()) : std::nullopt;
}

PageDress::PageDress(const std::vector<QRgb>& colors, const SlideGrounds& page, _Slide& seen)
{
    const std::optional<QRgb> color = hueOf(page, seen.size());
    const drawing::SchemeColorInterpreter theme = seen.themeAgent().interpreter();
    const auto isAccent = [&](QRgb one) {
        return std::ranges::any_of(accentsLike(one, theme), [&](const drawing::Color& accent) {
            return differenceBetween(accent.toRgb(theme), one) <= colored::same;
        });
    };
    if (color && std::ranges::all_of(colors, isAccent) &&
        std::ranges::any_of(colors, [&](QRgb one) { return areOfOneHue(one, *color); }))
        m_page = color;
}

bool PageDress::isOutgrownOn(_Slide& slide) const
{
    const std::optional<QRgb> color =
        m_page ? hueOf(SlideGrounds(slide, SlideGrounds::PageAlone), slide.size()) : std::nullopt;
    return color && colored::hasOtherHue(*color, *m_page);
}
