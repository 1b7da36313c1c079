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
    return applyType == UpdateThemeColorParams::TextOnly ? ClusterParams{.channelMask = allBits} : ClusterParams();
}

} // namespace

ChangeThemeColorContext::ChangeThemeColorContext(_Slide& slide, bool checkBackground,
                                                 const UpdateThemeColorParams& params)
    : params(params)
    , checkBackground(checkBackground)
    , schemeColors(slide.themeAgent().interpreter())
    , slideSize(slide.size())
    , layoutKind(layoutTypeFromName(slide.layout() ? slide.layout()->name() : QString()))
    , picture(slide, clusterParamsFor(params.applyType))
{
}

bool ChangeThemeColorContext::coversSlide(const Shape& shape) const
{
    constexpr double margin = 0.02; // of each side: sheets are seldom laid on exactly
    const double aside = margin * slideSize.width(), above = margin * slideSize.height();
    return readShapeBounds(shape).contains(QRectF(QPointF(), slideSize).adjusted(aside, above, -aside, -above));
}

Ground ChangeThemeColorContext::groundBehind(Shape& shape)
{
    return [this, &shape] { return lastSample = picture.sampleShapeColors(shape); };
}

Ground ChangeThemeColorContext::lastGround(Shape& shape)
{
    return [this, &shape] { return lastSample.empty() ? groundBehind(shape)() : lastSample; };
}

Ground ChangeThemeColorContext::groundOfText(Shape& shape)
{
    return [this, &shape] {
        const drawing::Fill fill = shape.fill();
        if (FillSummary(fill).hidesGround())
            return toColorClusters(colorsOfFill(schemeColors, fill));
        if (fill)
            picture.addCover(shape);
        return groundBehind(shape)();
    };
}

} // namespace theme_color
