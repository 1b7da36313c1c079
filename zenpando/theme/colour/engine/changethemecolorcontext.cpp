/*
 * Collects what the steps of recolouring a page share and hands out grounds as functions that
 * sample only when called. They capture the context and the shape by reference, so neither may go
 * away before them. Sampling behind a shape stores its result in lastSample, which lastGround can
 * then use again.
 */
#include "zenpando/theme/colour/engine/changethemecolorcontext.h"

#include "zenpando/document/designs/layoutkinds.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

namespace theme_color
{

namespace
{

ClusterParams clusterParamsFor(int applyType)
{
    constexpr int allBits = 255;
    // With 255 every bit of a channel counts; the default of 248 drops the lowest three.
    return applyType == UpdateThemeColorParams::TextOnly ? ClusterParams{.channelMask = allBits} : ClusterParams();
}

QString layoutNameOf(const SlideBase& page)
{
    const CustomLayout* layout = page.kind() == PageKind::Slide ? static_cast<const _Slide&>(page).layout() : nullptr;
    return layout ? layout->name() : QString();
}

} // namespace

// Keeps params by reference, so the caller's object must outlive the context.
ChangeThemeColorContext::ChangeThemeColorContext(SlideBase& page, bool checkBackground,
                                                 const UpdateThemeColorParams& params)
    : params(params)
    , checkBackground(checkBackground)
    , schemeColors(page.themeAgent().interpreter())
    , slideSize(page.size())
    , layoutKind(layoutTypeFromName(layoutNameOf(page)))
    , picture(page, clusterParamsFor(params.applyType))
{
}

bool ChangeThemeColorContext::coversSlide(const Shape& shape) const
{
    constexpr double margin = 0.02; // of each side: sheets are seldom laid on exactly
    // On a slide of 960 by 540 points a shape has to reach from 19.2, 10.8 to 940.8, 529.2.
    const double aside = margin * slideSize.width(), above = margin * slideSize.height();
    return readShapeBounds(shape).contains(QRectF(QPointF(), slideSize).adjusted(aside, above, -aside, -above));
}

Ground ChangeThemeColorContext::groundBehind(Shape& shape)
{
    return [this, &shape] { return lastSample = picture.sampleShapeColors(shape); };
}

Ground ChangeThemeColorContext::lastGround(Shape& shape)
{
    // Whether a sample exists is tested at the call, not when the function is made.
    return [this, &shape] { return lastSample.empty() ? groundBehind(shape)() : lastSample; };
}

Ground ChangeThemeColorContext::groundOfText(Shape& shape)
{
    return [this, &shape] {
        const drawing::Fill fill = shape.fill();
        // A covering fill is the ground itself; lastSample stays as it was.
        if (FillSummary(fill).hidesGround())
            return toColorClusters(colorsOfFill(schemeColors, fill));
        // Has to come before the sampling below.
        if (fill)
            picture.addCover(shape);
        return groundBehind(shape)();
    };
}

} // namespace theme_color
