/*
 * Remembers the format lists of a slide's theme and the lines of its styled shapes, and compares
 * them with those of the theme that the slide has later. Where a shape still shows just what the
 * new theme gives it, the former form is written into the shape; what differs from the theme
 * counts as its own and stays.
 */
#include "zenpando/beautify/apply/memory/theme_forms.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;
using drawing::Outline;

namespace
{

// A new colour may have written down the new theme's whole line.
void keepLine(drawing::AbstractShape& shape, const Outline& former, const Outline& ofTheme)
{
    Outline own = Outline::fromElement(shape.api().node().child("p:spPr").child("a:ln"), shape.api().part());
    const Outline now = own.over(ofTheme);
    if (!former.isVisible() || !now.isVisible())
        return;
    // A width equal to the theme's counts as taken from it. With 1 before and 2 in the new theme,
    // a line of 2 goes back to 1, but one of 3 stays.
    if (now.width() == ofTheme.width())
        own.setWidth(former.width());
    if (now.dashType() == ofTheme.dashType() && former.dashType() != drawing::DashType::Custom)
        own.setDashType(former.dashType());
    if (own.over(ofTheme) != now)
        shape.setOutline(own);
}

} // namespace

ThemeForms::ThemeForms(_Slide& slide)
    : m_styles(*slide.themeAgent().baseStyles())
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasStyle())
            m_lines.insert(leaf->id(), leaf->outline());
}

void ThemeForms::keep(_Slide& slide) const
{
    const drawing::ThemeBaseStyles styles = *slide.themeAgent().baseStyles();
    if (styles == m_styles)
        return;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const auto line = m_lines.find(leaf->id());
        if (line == m_lines.end() || !leaf->hasStyle())
            continue;
        const drawing::ShapeStyle style = leaf->style();
        keepLine(*leaf, *line, styles.outline(style.lineReference()));

        const drawing::Fill plain = m_styles.fill(style.fillReference());
        const drawing::Fill fill = styles.fill(style.fillReference());
        // Only a plain fill that has become another kind comes back. Between two plain ones the
        // new theme's colour stays.
        if (plain.kind() == drawing::FillType::Solid && fill.kind() != plain.kind() && leaf->fill() == fill &&
            !leaf->showsBackground())
            leaf->setFill(plain);

        const drawing::EffectList former = m_styles.effectList(style.effectReference());
        const drawing::EffectList effects = styles.effectList(style.effectReference());
        // Only having effects or none is kept, not which ones.
        if (former.isEmpty() != effects.isEmpty() && leaf->effects() == effects)
            leaf->setEffects(former);
    }
}
