/*
 * Copied effects wait here until a click parts them, then all of one click are fitted together to
 * what will lie behind their words. An effect on click settles those before it and only then
 * joins, so the caller has to call fit() once more after the last. Cards lit by earlier clicks
 * stay known to later ones.
 */
#include "zenpando/document/slides/colours/copied_effects.h"

#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/colours/effect_colours.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

void CopiedEffects::add(AnimationEffect& copy, Shape& former)
{
    if (copy.triggerType() == animation::Trigger::OnClick)
        fit();
    if (givesColors(copy))
        m_copies.push_back({&copy, &former});
}

void CopiedEffects::fit()
{
    if (!m_copies.empty() && !m_grounds)
        m_grounds.emplace(m_slide);
    std::erase_if(m_copies, [](const Copy& copy) { return !copy.effect->target(); });
    // Shapes without words go first, so that a card's new colour is known when the words on it are
    // fitted.
    std::ranges::stable_partition(m_copies, [](const Copy& copy) { return !shapeHasText(copy.effect->target()); });
    for (const auto& [effect, former] : m_copies) {
        Shape& shape = *effect->target();
        const QRectF words = shapeTextBounds(&shape);
        QRgb ground = m_grounds->behind(words).value_or(QColor(Qt::white)).rgb();
        // The last match wins: a card lit yellow, then blue, gives blue.
        for (const auto& [card, color] : m_cards)
            if (shapeRectF(card).contains(words.center()))
                ground = color;
        fitEffectColors(*effect, shape, *former, ground);
        if (const std::optional<drawing::Color> fill = effectFill(*effect); fill && !shapeHasText(&shape))
            m_cards.emplace_back(&shape, fill->toRgb(m_slide.themeAgent().interpreter()));
    }
    m_copies.clear();
}

} // namespace BEAUTIFYDOCUMENT
