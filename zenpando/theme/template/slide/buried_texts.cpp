/*
 * Hides words that can't be told from their ground and have other words over them, and shows them
 * again later in the colour of the new ground. putAside looks for overlaps first and compares
 * colours only if there are some; what it hides is remembered by the ids of slide and shape, which
 * bringBack looks up again. Between the two calls the object has to be kept, since the list of
 * places lives only in it.
 */
#include "zenpando/theme/template/slide/buried_texts.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

QRectF wordsOf(const Shape& shape)
{
    const TextRange words = shape.textFrame().textRange();
    return {words.boundLeft(), words.boundTop(), words.boundWidth(), words.boundHeight()};
}

bool isLost(const Shape& shape, const SlideGrounds& grounds)
{
    constexpr float nothingToSee = 1.05f;
    constexpr int samples = 300;
    const std::vector<QRgb> ground = grounds.colorsBehind(wordsOf(shape), samples);
    const auto theme = shape.page().themeAgent().interpreter();
    // One run that is highlighted, has no solid fill or stands out from a single sampled colour is
    // enough to keep the text. Without samples nothing counts as lost.
    return !ground.empty() && std::ranges::all_of(textRunsOf(shape), [&](const TextRun& run) {
        return run.fill.kind() == drawing::FillType::Solid && !run.highlight &&
               std::ranges::all_of(ground, [&](QRgb below) {
                   return drawing::contrast(run.fill.color().toRgb(theme), below) < nothingToSee;
               });
    });
}

} // namespace

void BuriedTexts::putAside(_Slide& slide)
{
    constexpr double share = 0.2; // of the words below
    DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    std::erase_if(leaves, [](drawing::AbstractShape* leaf) { return !isShown(leaf->api()); });
    std::vector<std::pair<Shape*, QRectF>> texts;
    for (drawing::AbstractShape* leaf : leaves)
        if (leaf->hasText() && !leaf->api().isPlaceholder())
            texts.emplace_back(&leaf->api(), wordsOf(leaf->api()));
    std::vector<Shape*> covered;
    // Later leaves lie above earlier ones, so a text is compared only with those after it. Words
    // of 100 by 20 are covered once one other text shares more than 400 of their 2000.
    for (auto text = texts.begin(); text != texts.end(); ++text)
        if (!text->first->fill() && std::any_of(text + 1, texts.end(), [&](const auto& above) {
                const QRectF common = above.second & text->second;
                return common.width() * common.height() > share * text->second.width() * text->second.height();
            }))
            covered.push_back(text->first);
    if (covered.empty())
        return;
    // The grounds start with the bare page, and each leaf is added only after its own test. So a
    // text is compared with what lies below it, not with itself or with what is above.
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : leaves) {
        Shape& shape = leaf->api();
        if (std::ranges::count(covered, &shape) > 0 && isLost(shape, grounds) && succeeded(shape.setVisible(false)))
            m_places.push_back({slide.id(), shape.id()});
        grounds.add(shape);
    }
}

void BuriedTexts::bringBack(_Presentation& presentation)
{
    // The exchange empties the list, so a second call changes nothing. Slides and shapes that have
    // gone in the meantime are passed over.
    for (const auto& [slideId, shapeId] : std::exchange(m_places, {})) {
        _Slide* slide = presentation.findSlideById(slideId);
        Shape* shape = slide ? slide->shapes().findById(shapeId) : nullptr;
        if (!shape)
            continue;
        shape->textFrame().textRange().font().setColor(drawing::Color(drawing::Color::Background1));
        shape->setVisible(true);
    }
}

} // namespace theme_template
