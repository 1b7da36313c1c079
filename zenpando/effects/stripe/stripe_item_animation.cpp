/*
 * Gives the items of a diagram the effects that a template has for its first item, and recolours
 * such effects later. ItemEffects sorts the template's effects by part, and ItemAnimator copies
 * them to the matching parts, while the animation class decides which effect comes at which click.
 * The order of a part's effects carries the meaning: a step picks them by place, and
 * recolorStripeEffects relies on the same order.
 */
#include "zenpando/effects/stripe/stripe_item_animation.h"

#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/engine/template_effects.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/stripe/stripehighlight.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QMap>

using animation::Trigger;
using BEAUTIFYDOCUMENT::DrawingShapes;

namespace
{

// Which part of an item a shape is.
QString partOf(Shape& shape)
{
    const KBeautifyShapeUnit unit(&shape);
    return unit.unitTypeLetter() + unit.unitSubType();
}

// The effects of a template's item, by its parts.
class ItemEffects
{
public:
    explicit ItemEffects(_Slide* templateSlide)
    {
        // Only effects whose target belongs to unit "1_1_1" are taken. They keep the template's
        // order, which gives the places that a Step refers to.
        for (AnimationEffect* effect : getOrCreateSlideAnimationRoot(templateSlide).effects())
            if (Shape* target = effect->target())
                if (KBeautifyShapeUnit(target).unitIndex() == QLatin1String("1_1_1"))
                    m_effects[partOf(*target)].push_back(effect);
    }

    bool isEmpty() const { return m_effects.isEmpty(); }
    const AnimationEffect* of(Shape& shape, size_t place) const
    {
        const AnimationEffects effects = m_effects.value(partOf(shape));
        // A part with fewer effects than the place asks for gets null and is then passed over.
        return place < effects.size() ? effects[place] : nullptr;
    }

private:
    QMap<QString, AnimationEffects> m_effects;
};

class ItemAnimator
{
public:
    ItemAnimator(_Slide* slide, const ItemEffects& effects, const StripeHighlight& highlight)
        : m_sequence(getOrCreateSlideAnimationRoot(slide))
        , m_effects(effects)
        , m_highlight(highlight)
    {
    }

    // Lit and Own let the highlight adjust the copied effect and skip shapes that it doesn't
    // light; OfTemplate copies to any matching part.
    enum class Colours { OfTemplate, Lit, Own };
    struct Step {
        size_t place; // among the effects of a part
        Colours colours;
    };

    // The first part starts as told, the others run along.
    void play(const DrawingShapes& item, const Step& step, Trigger start)
    {
        // The trigger changes only after an effect was really added. If the first of three parts
        // has none, the second takes the click and the third runs with it.
        for (drawing::AbstractShape* part : item)
            if (addItemEffect(part->api(), step, start))
                start = Trigger::WithPrevious;
    }

    // Each click lights up the next item while the one before it goes back; a last click does that for the last one.
    void buildItemHandOverEffects(const std::vector<DrawingShapes>& items, const Step& lightUp, const Step& letGo)
    {
        // Three items take four clicks: the first lights item 1, the second lights item 2 and lets
        // item 1 go, the third does the same for items 3 and 2, and the fourth lets item 3 go. The
        // list must not be empty.
        for (size_t item = 0; item < items.size(); ++item) {
            play(items[item], lightUp, Trigger::OnClick);
            if (item > 0)
                play(items[item - 1], letGo, Trigger::WithPrevious);
        }
        play(items.back(), letGo, Trigger::OnClick);
    }

    bool hasAdded() const { return m_hasAdded; }

private:
    bool addItemEffect(Shape& shape, const Step& step, Trigger trigger)
    {
        const AnimationEffect* source = m_effects.of(shape, step.place);
        // Checked before copying, so that a shape that isn't lit gets no effect at all.
        if (!source || (step.colours != Colours::OfTemplate && !m_highlight.lights(shape)))
            return false;
        AnimationEffect* effect = copyEffectToShape(m_sequence, source, trigger, &shape.drawing());
        if (!effect)
            return false;
        if (step.colours == Colours::Lit)
            m_highlight.lightUp(*effect, shape);
        if (step.colours == Colours::Own)
            m_highlight.letGo(*effect, shape);
        m_hasAdded = true;
        return true;
    }

    AnimationSequence m_sequence;
    const ItemEffects& m_effects;
    const StripeHighlight& m_highlight;
    bool m_hasAdded = false;
};

} // namespace

HRESULT applyStripeItemAnimation(_Slide* slide, _Slide* templateSlide, AnimationClass animationClass,
                                 const std::vector<DrawingShapes>& items, const StripeHighlight& highlight)
{
    // Declared before the animator, which keeps only a reference to it.
    const ItemEffects effects(templateSlide);
    if (!slide || effects.isEmpty() || items.empty())
        return E_FAIL;
    using Colours = ItemAnimator::Colours;
    ItemAnimator animator(slide, effects, highlight);
    if (animationClass == animation_class::LightUpInTurn)
        animator.buildItemHandOverEffects(items, {0, Colours::Lit}, {1, Colours::Own});
    if (animationClass == animation_class::LightUpAmongDimmed) {
        // This has to come before the clicks: the first effect of all items starts without one,
        // and then the second and third effects take turns.
        for (const DrawingShapes& item : items)
            animator.play(item, {0, Colours::OfTemplate}, Trigger::WithPrevious);
        animator.buildItemHandOverEffects(items, {1, Colours::OfTemplate}, {2, Colours::OfTemplate});
    }
    if (animationClass == animation_class::ComeInTurn)
        for (const DrawingShapes& item : items)
            animator.play(item, {0, Colours::OfTemplate}, Trigger::OnClick);
    // An animation class not handled above adds nothing and so fails, as does a template whose
    // parts match none of the items.
    return animator.hasAdded() ? S_OK : E_FAIL;
}

HRESULT recolorStripeEffects(_Slide* slide, const std::vector<DrawingShapes>& items, const StripeHighlight& highlight)
{
    for (const DrawingShapes& item : items)
        for (drawing::AbstractShape* part : item) {
            // The first effect is taken as lighting up and the second as letting go, the order in
            // which buildItemHandOverEffects adds them for an item. Further effects stay
            // untouched.
            const AnimationEffects effects = listShapeEffects(slide, part);
            if (effects.size() < 2 || !highlight.lights(part->api())) // one that isn't let go again is the user's
                continue;
            HRESULT code = highlight.lightUp(*effects.front(), part->api());
            if (succeeded(code))
                code = highlight.letGo(*effects[1], part->api());
            if (failed(code))
                return code;
        }
    return S_OK;
}
