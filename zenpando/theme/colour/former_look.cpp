/*
 * Keeps shapes, drawings, embedded objects and texts in sight when the ground or the shared design
 * of slides changes. Contrasts are taken before the change and compared afterwards. Each step lays
 * the ground for the next, so texts come last, when shapes and papers below them are settled.
 */
#include "zenpando/theme/colour/former_look.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/theme/colour/engine/unit_colors.h"
#include "zenpando/theme/colour/object_papers.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

static void keepDrawingsVisible(_Slide& slide)
{
    const std::vector<drawing::AbstractShape*> leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    const auto isDrawing = [](const drawing::AbstractShape* shape) {
        return shape->isPicture() || shape->isEquation();
    };
    if (std::ranges::none_of(leaves, isDrawing))
        return;
    const UpdateThemeColorParams params;
    ChangeThemeColorContext context(slide, true, params);
    for (drawing::AbstractShape* leaf : leaves) {
        if (!isShown(leaf->api()))
            continue;
        // Leaves are visited in order, and each is added as a cover only after its own check. A
        // drawing is thus weighed against what came before it and never against itself.
        if (isDrawing(leaf))
            keepDrawingVisible(context, leaf->api());
        context.picture.addCover(leaf->api());
    }
}

HRESULT keepInSight(_Slide& slide, const FormerLook& before)
{
    if (const HRESULT code = keepShapesVisible(slide, before.shapes); failed(code))
        return code;
    keepDrawingsVisible(slide);
    layPapersBehindObjects(slide);
    return keepTextsReadable(slide, before.texts);
}

HRESULT changeReadably(const std::vector<_Slide*>& slides, const std::function<HRESULT()>& change)
{
    std::vector<TextContrasts> before;
    before.reserve(slides.size());
    // Has to be complete before change() runs. The entries share their index with the slides,
    // which the loop below relies on.
    for (_Slide* slide : slides)
        before.emplace_back(*slide);
    HRESULT code = change();
    for (size_t i = 0; i < slides.size() && succeeded(code); ++i) {
        // The change may have freed a slide, and its contrasts are then skipped with it.
        if (slides[i]->isFree())
            continue;
        layPapersBehindObjects(*slides[i]);
        code = keepTextsReadable(*slides[i], before[i]);
    }
    return code;
}

} // namespace theme_color
