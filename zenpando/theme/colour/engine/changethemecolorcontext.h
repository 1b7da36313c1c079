// What all steps share while one slide is recoloured.
#pragma once

#include "zenpando/theme/colour/changethemecolor.h"
#include "zenpando/theme/colour/engine/huecolormap.h"
#include "zenpando/theme/colour/engine/slidepicture.h"

#include <functional>

namespace theme_color
{

// What a colour has to stand out from. Asked only when it matters; empty when it can't be told.
using Ground = std::function<ColorClusters()>;

struct ChangeThemeColorContext {
    ChangeThemeColorContext(SlideBase& page, bool checkBackground, const UpdateThemeColorParams& params);

    bool coversSlide(const Shape& shape) const;

    Ground groundBehind(Shape& shape);
    Ground lastGround(Shape& shape); // whatever was sampled last; behind the shape when nothing was
    Ground groundOfText(Shape& shape);

    const UpdateThemeColorParams& params;
    const bool checkBackground;
    const SchemeColorInterpreterEx schemeColors;
    const QSizeF slideSize; // points
    const int layoutKind;
    SlidePicture picture;
    HueColorMap hueMap; // the slide's; while a table, chart or diagram is worked on, theirs
    ColorClusters lastSample;
    QSet<QRgb> largeFills; // picked by hand, for large areas: what shares such a colour goes on sharing one
};

} // namespace theme_color
