/*
 * Lets bars and panels that were a shade of a hand-picked ground follow it to a theme colour. The
 * constructor collects them and their contrasts while the old colours still stand; followGround()
 * runs after the change. It holds plain pointers, so the collected shapes must live until then.
 */
#include "zenpando/theme/colour/ground_shades.h"

#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/theme/colour/accent_texts.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

using namespace BEAUTIFYDOCUMENT;
using drawing::Fill;

namespace theme_color
{

namespace
{

bool isPicked(const Fill& fill)
{
    return fill.kind() == drawing::FillType::Solid && !fill.color().isScheme();
}

// A vivid red on a page in dark red is no shade of it, but an accent.
bool isShadeOf(QRgb ground, const Fill& fill)
{
    constexpr float near = 2;
    return isPicked(fill) && areOfOneFamily(ground, fill.color().toRgb()) &&
           drawing::contrast(ground, fill.color().toRgb()) < near;
}

} // namespace

GroundShades::GroundShades(_Master& master)
    : m_master(master)
{
    // A ground from the theme leaves both lists empty, and followGround() then has nothing to do.
    const Fill ground = groundOf(master);
    if (!isPicked(ground))
        return;
    std::vector<SlideBase*> pages{&master};
    pages.insert(pages.end(), master.layouts().begin(), master.layouts().end());
    for (SlideBase* page : pages) {
        // A layout with a background of its own does not show the master's ground, so its shapes
        // can't be shades of it.
        if (page != &master && page->followMasterBackground() != TriTrue)
            continue;
        const QSet<int> ofLogos = partsOfDrawnLogos(*page);
        const size_t known = m_shades.size();
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (!ofLogos.contains(leaf->id()) && isShadeOf(ground.color().toRgb(), leaf->api().fill()))
                m_shades.push_back(&leaf->api());
        // Only pages that added a shape are measured, since the contrasts are restored page by
        // page.
        if (m_shades.size() > known)
            m_steps.emplace_back(*page);
    }
}

HRESULT GroundShades::followGround() const
{
    const Fill ground = groundOf(m_master);
    // Acts only if the ground has become a theme colour; a fixed one or a gradient leaves the
    // shapes as they are.
    if (ground.kind() != drawing::FillType::Solid || !ground.color().isScheme())
        return S_OK;
    for (Shape* shape : m_shades) {
        drawing::Color color = ground.color();
        // The ground's colour replaces the shape's, but a see-through panel stays as see-through
        // as it was.
        color.setTransparency(shape->fill().color().transparency());
        if (const HRESULT code = shape->setFill(Fill::solid(color)); failed(code))
            return code;
    }
    // Comes after all shapes have the bare ground colour, in which they would vanish; this sets
    // them apart from it again.
    for (const AreaContrasts& steps : m_steps)
        if (const HRESULT code = steps.keep(); failed(code))
            return code;
    return S_OK;
}

} // namespace theme_color
