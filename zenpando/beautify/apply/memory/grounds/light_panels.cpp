/*
 * Gives light panels that follow the theme's colour for texts a fixed colour, the one they show at
 * the time. The colours are read from `before`, and the panels to fill are found in `slide` by the
 * same shape id, so both have to share their ids.
 */
#include "zenpando/beautify/apply/memory/grounds/light_panels.h"

#include "zenpando/beautify/apply/memory/grounds/reversed_sheets.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/quiet_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/scheme.h"

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

static bool isForTexts(const Color& color)
{
    return color.isScheme() && (color.base() == Color(Color::Text1) || color.base() == Color(Color::Text2));
}

void nameLightPanels(_Slide& slide, _Slide& before)
{
    if (!isPageDark(before) || hasSheetInColorOfLetters(before))
        return;
    const drawing::SchemeColorInterpreter theme = before.themeAgent().interpreter();
    for (const drawing::AbstractShape* leaf : collectSlideShapes(before.shapes(), Collect::Leaves)) {
        const Fill fill = leaf->api().fill();
        Shape* panel = leaf->hasText() || !isLargeArea(leaf->api()) ? nullptr : slide.shapes().findById(leaf->id());
        if (!panel || fill.kind() != drawing::FillType::Solid || fill.transparency() > 0 || !isForTexts(fill.color()))
            continue;
        // A theme colour may turn dark with the next look, a fixed one doesn't follow it. The
        // alpha bits are set so that the colour is opaque.
        if (const QRgb color = fill.color().toRgb(theme) | 0xFF000000; !takesLightWords(color))
            panel->setFill(Fill::solid(Color::fromRgb(color)));
    }
}
