/*
 * Recolours shapes of a page to go with its ground, each function by its own test. darkenSheets
 * goes by size and lightness, and gives large light shapes a shade of Background1. joinGround goes
 * by colour alone, and ties shapes that match the given ground to Background1. Both pass over
 * pictures and stop at the first failure, with earlier shapes already changed.
 */
#include "zenpando/beautify/apply/memory/grounds/sheets.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace
{

bool isLight(const Fill& fill, SlideBase& page)
{
    constexpr int light = 200; // of 255
    const drawing::SchemeColorInterpreter theme = page.themeAgent().interpreter();
    if (fill.kind() == FillType::Solid)
        return fill.transparency() <= 0 && qGray(fill.color().toRgb(theme)) > light;
    // One stop that isn't light is enough to leave a gradient alone. Without stops all_of would be
    // true, hence the test for none.
    return fill.kind() == FillType::Gradient && !fill.stops().isEmpty() &&
           std::ranges::all_of(
               fill.stops(), [&](const drawing::GradientStop& stop) { return qGray(stop.color.toRgb(theme)) > light; });
}

} // namespace

HRESULT darkenSheets(SlideBase& page)
{
    constexpr double smallest = 0.35; // of the page
    constexpr double lighter = 0.08;  // than the page behind it
    Color sheet(Color::Background1);
    sheet.setBrightness(lighter);
    const QRectF area({}, page.size());
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        // Just the part on the page counts. Of 960 by 540 it takes 181440 square points: 480 by
        // 400 is enough, 480 by 360 isn't.
        const QRectF seen = seenFrame(shape) & area;
        if (!leaf->isPicture() && isShown(shape) && isLight(shape.fill(), page) &&
            seen.width() * seen.height() >= smallest * area.width() * area.height())
            if (const HRESULT code = shape.setFill(Fill::solid(sheet)); failed(code))
                return code;
    }
    return S_OK;
}

HRESULT joinGround(SlideBase& page, const Fill& ground)
{
    constexpr int white = 8, alike = 2; // of 255
    const QRgb color = ground.color().base().toRgb();
    // A scheme colour isn't a fixed one, so there is nothing to tie to the theme.
    if (ground.kind() != FillType::Solid || ground.color().isScheme() ||
        differenceBetween(color, qRgb(255, 255, 255)) <= white)
        return S_FALSE;
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
        const Fill fill = leaf->isPicture() ? Fill() : leaf->api().fill();
        if (fill.kind() == FillType::Solid && !fill.color().isScheme() && fill.transparency() <= 0 &&
            differenceBetween(fill.color().base().toRgb(), color) <= alike)
            if (const HRESULT code = leaf->api().setFill(Fill::solid(Color(Color::Background1))); failed(code))
                return code;
    }
    return S_OK;
}
