#include "zenpando/beautify/apply/memory/words/kept_placeholders.h"

#include "host/document/design.h"
#include "host/document/explicitlook.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

namespace
{

QString wordsOf(const Shape& shape) // none of a formula
{
    const text::TextBody* body = shape.drawing().hasText() ? shape.drawing().textBody() : nullptr;
    return body ? body->text().simplified() : QString();
}

bool isTitle(int kind)
{
    return placeholder::isTitle(PlaceholderKind(kind));
}

// Only the title is one also where its layout has no place for it.
bool hasPlaceFor(_Slide& slide, int kind)
{
    const ShapeRange shapes = slide.shapes().range();
    if (isTitle(kind))
        return std::ranges::none_of(shapes, &Shape::isTitle);
    const std::vector<Shape*> places = slide.layout() ? placeholder::offeredBy(*slide.layout()) : std::vector<Shape*>();
    return std::ranges::any_of(places, [&](const Shape* place) {
        return placeholder::areAlike(PlaceholderKind(place->placeholderKind()), PlaceholderKind(kind)) &&
               std::ranges::find(shapes, place, &Shape::placeholderSource) == shapes.end();
    });
}

} // namespace

KeptPlaceholders::KeptPlaceholders(_Slide& slide)
{
    for (const Shape* shape : slide.shapes().range())
        if (shape->isPlaceholder() && (shape->drawing().hasText() || shape->drawing().isEquation()) &&
            !placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())))
            m_texts.push_back({shape->id(), shape->placeholderKind(), wordsOf(*shape)});
    std::ranges::stable_partition(m_texts, [](const Text& text) { return isTitle(text.kind); });
}

HRESULT KeptPlaceholders::restore(_Slide& slide) const
{
    for (const Text& text : m_texts) {
        const ShapeRange shapes = slide.shapes().range();
        if (std::ranges::any_of(shapes, [&](Shape* shape) { return shape->id() == text.id && shape->isPlaceholder(); }))
            continue; // it has never left
        const auto isPlain = [&](Shape* shape) { return !shape->isPlaceholder() && wordsOf(*shape) == text.words; };
        auto found =
            std::ranges::find_if(shapes, [&](Shape* shape) { return shape->id() == text.id && isPlain(shape); });
        if (found == shapes.end() && !text.words.isEmpty())
            found = std::ranges::find_if(shapes, isPlain);
        if (found == shapes.end() || !hasPlaceFor(slide, text.kind))
            continue;
        Shape& shape = **found;
        const HRESULT code = slide.presentation().transactionTool().change([&] {
            explicitlook::leaveNothingOpen(shape);
            return shape.ConvertToPlaceHolder(text.kind);
        });
        if (failed(code))
            return code;
    }
    return S_OK;
}
