#include "zenpando/beautify/apply/layout/calm_panels.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool isPanel(const drawing::AbstractShape& shape)
{
    const KBeautifyShapeUnit unit(&shape.api());
    const drawing::Fill fill = shape.api().fill();
    return unit.isBeautifyUnit() && unit.isUnitTypeI() && !shape.hasText() && fill.kind() == drawing::FillType::Solid &&
           fill.color().transparency() > 0;
}

// The colour of most of a ground that has two plain ones.
std::optional<QRgb> mainColorOfTwo(std::vector<QRgb> ground)
{
    constexpr int sameShade = 6;                        // of 255
    constexpr double leastPatch = 0.1, nearlyAll = 0.9; // of the ground
    const double all = double(ground.size());
    const auto takeMost = [&] {
        const auto countOf = [&](QRgb color) {
            return std::ranges::count_if(ground, [&](QRgb one) { return differenceBetween(one, color) <= sameShade; });
        };
        const QRgb most = *std::ranges::max_element(ground, {}, countOf);
        const double share =
            double(std::erase_if(ground, [&](QRgb one) { return differenceBetween(one, most) <= sameShade; })) / all;
        return std::pair(most, share);
    };
    if (ground.empty())
        return {};
    const auto [main, share] = takeMost();
    const double patches = ground.empty() ? 0 : takeMost().second;
    return patches >= leastPatch && share + patches >= nearlyAll ? std::optional(main) : std::nullopt;
}

} // namespace

HRESULT calmPanelsOverArt(_Slide& slide)
{
    constexpr int samples = 400;
    constexpr double light = 0.5; // luminance
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (!isPanel(*shape))
            continue;
        const std::optional<QRgb> ground = mainColorOfTwo(page.colorsBehind(QPolygonF(shape->api().frame()), samples));
        if (!ground)
            continue;
        drawing::Color color = shape->api().fill().color();
        const double way = color.transparency();
        color.setTransparency(0);
        color.setBrightness(drawing::relativeLuminance(*ground) > light ? way : -way);
        if (const HRESULT code = shape->api().setFill(drawing::Fill::solid(color)); failed(code))
            return code;
    }
    return S_OK;
}
