/*
 * Keeps the colours in animations in step with their shapes when a theme changes or an effect
 * moves to another shape. Each behaviour is first assigned to fill, line or text, and that part's
 * colour on the shape is what it is compared with. For a recolouring, ReturningEffects notes
 * beforehand which behaviours lead back to the shape's own colour, and renews them afterwards.
 * Copied effects go through fitEffectColors, which also minds the contrast of words with their
 * ground; renewed highlights take the same path.
 */
#include "zenpando/document/slides/colours/effect_colours.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/copied_effects.h"
#include "zenpando/document/slides/readable/readable_shades.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <optional>

using animation::BehaviourType;
using animation::EffectType;
using animation::Property;
using drawing::Color;

namespace
{

// A colour behaviour that doesn't name its part goes by the kind of its effect.
int partOf(const AnimationEffect& effect, const AnimationBehaviour& behaviour)
{
    // A named property decides before the effect's type does: one with TextColor in a LineColor
    // effect belongs to the text. Zero means that it colours none of the three.
    switch (behaviour.property()) {
    case Property::FillColor:
        return FillPart;
    case Property::LineColor:
        return LinePart;
    case Property::TextColor:
        return TextPart;
    case Property::Color:
        break;
    default:
        return 0;
    }
    switch (effect.type()) {
    case EffectType::FontColor:
        return TextPart;
    case EffectType::LineColor:
        return LinePart;
    default:
        return FillPart;
    }
}

// Each with a name that it keeps when its shape is replaced, and with the shape's own colour for the same part.
template<class Visit>
HRESULT forEachColor(_Slide& slide, Visit visit)
{
    QHash<QString, int> counts;
    const Timeline& timeline = slide.timeline();
    std::vector<AnimationSequence> sequences{timeline.mainSequence()};
    for (int i = 0; i < timeline.interactiveSequenceCount(); ++i)
        sequences.push_back(timeline.sequenceAt(i));
    for (const AnimationSequence& sequence : sequences)
        for (AnimationEffect* effect : sequence.effects()) {
            Shape* shape = effect->target();
            if (!shape)
                continue;
            const QString words = BEAUTIFYDOCUMENT::getShapeTextRange(shape).text().simplified();
            // Words outlast a replaced shape, while its id may not; the id serves only where there
            // are no words.
            const QString name = words.isEmpty() ? QString::number(shape->id()) : words;
            for (int position = 0; position < effect->count(); ++position) {
                AnimationBehaviour& behaviour = *effect->item(position);
                const int part = partOf(*effect, behaviour);
                const std::optional<Color> own = part ? ownColor(*shape, part) : std::nullopt;
                // The number rises for behaviours without a colour as well, and runs on through
                // further effects and shapes with the same words. Three behaviours on "Sales" end
                // in 0, 1 and 2, so a name is found again only while the order of effects and
                // behaviours stays the same.
                const QString behaviourName = name + u'\n' + QString::number(counts[name]++);
                if (const HRESULT code = own && behaviour.hasColor() ? visit(behaviourName, behaviour, *own) : S_OK;
                    failed(code))
                    return code;
            }
        }
    return S_OK;
}

} // namespace

// A gradient counts by its first colour. A line without a fill is treated as an empty fill and
// gives nothing, as a shape without a fill does.
std::optional<Color> ownColor(const Shape& shape, int part)
{
    if (part == TextPart)
        return BEAUTIFYDOCUMENT::mainTextColor(shape);
    const drawing::Fill fill = part == FillPart ? shape.fill() : shape.line().fill().value_or(drawing::Fill());
    const std::vector<Color> colors = BEAUTIFYDOCUMENT::colorsOf(fill);
    return colors.empty() ? std::nullopt : std::optional(colors.front());
}

// The parts are bits and can be joined: FillPart | TextPart reaches both and leaves lines alone.
// Success doesn't mean that something was coloured, as an effect without a matching behaviour also
// gives S_OK.
HRESULT applyEffectColour(AnimationEffect* effect, int parts, const Color& colour)
{
    if (!effect || effect->isFree())
        return E_FAIL;
    for (int position = 0; position < effect->count(); ++position) {
        AnimationBehaviour& behaviour = *effect->item(position);
        if (!(partOf(*effect, behaviour) & parts))
            continue;
        if (behaviour.type() == BehaviourType::Property && behaviour.pointCount() == 0)
            continue;
        // A behaviour that can't take a colour is no reason to stop; other failures end the loop,
        // with the earlier ones already coloured.
        if (const HRESULT code = behaviour.setColor(colour); failed(code) && code != E_NOTIMPL)
            return code;
    }
    return S_OK;
}

namespace BEAUTIFYDOCUMENT
{

// Read from the end, since the last colour is the one that remains: yellow, then blue gives blue.
std::optional<Color> effectFill(const AnimationEffect& effect)
{
    for (int position = effect.count() - 1; position >= 0; --position)
        if (const AnimationBehaviour& behaviour = *effect.item(position);
            behaviour.hasColor() && partOf(effect, behaviour) == FillPart)
            return behaviour.color();
    return {};
}

bool givesColors(const AnimationEffect& effect)
{
    for (int position = 0; position < effect.count(); ++position)
        if (effect.item(position)->hasColor())
            return true;
    return false;
}

HRESULT fitEffectColors(AnimationEffect& effect, Shape& shape, Shape& former, QRgb ground)
{
    const drawing::SchemeColorInterpreter theme = shape.page().themeAgent().interpreter(),
                                          formerTheme = former.page().themeAgent().interpreter();
    // Compared as RGB in the former shape's theme, so that two names for one colour count as
    // equal.
    const auto returns = [&](const AnimationBehaviour& behaviour) {
        const std::optional<Color> before = ownColor(former, partOf(effect, behaviour));
        return behaviour.hasColor() && before && behaviour.color().toRgb(formerTheme) == before->toRgb(formerTheme);
    };
    std::optional<Color> lit;
    bool changesWords = false;
    for (int position = 0; position < effect.count(); ++position) {
        const AnimationBehaviour& behaviour = *effect.item(position);
        const int part = partOf(effect, behaviour);
        changesWords |= part == TextPart;
        // The last fill colour that differs from the former shape's own. A flash to yellow and
        // back leaves yellow here.
        if (part == FillPart && behaviour.hasColor() && !returns(behaviour))
            lit = behaviour.color();
    }
    const bool losesFill = former.fill() && !shape.fill();
    // Words stand on the lit colour if their shape can still show it, or if the card behind has
    // already taken it. Otherwise the shape has lost its fill, and the words will carry that
    // colour themselves.
    const bool standsOnLit = lit && (!losesFill || lit->toRgb(theme) == ground);
    if (standsOnLit)
        ground = lit->toRgb(theme);

    // Backwards, because removing an item moves those after it.
    for (int position = effect.count() - 1; position >= 0; --position) {
        AnimationBehaviour& behaviour = *effect.item(position);
        // Settled before the property may change below: a return to the old fill, once turned into
        // one of text, then leads to the new shape's own text colour.
        const bool returning = !lit && returns(behaviour);
        const bool isOfFill = partOf(effect, behaviour) == FillPart || behaviour.property() == Property::FillShown ||
                              (behaviour.property() == Property::None && behaviour.type() == BehaviourType::Set);
        HRESULT code = S_OK;
        if (losesFill && isOfFill) { // the words light up instead
            // An effect that already colours words doesn't need its fill turned into a second text
            // colour, so that one is removed.
            const bool takesWords = !changesWords && behaviour.hasColor() && shape.drawing().hasText();
            code = takesWords ? behaviour.setProperty(Property::TextColor) : effect.removeItem(position);
            if (failed(code))
                return code;
            if (!takesWords)
                continue;
        }
        // Asked again, as the behaviour may just have gone from fill to text.
        const int part = partOf(effect, behaviour);
        const std::optional<Color> own = ownColor(shape, part);
        if (own && returning) {
            code = behaviour.setColor(*own);
        } else if (behaviour.hasColor() && part == TextPart) {
            // A colour that can be told from the ground stays as it is. One that can't, such as
            // yellow words on a card lit in the same yellow, gets a shade that meets the stricter
            // contrast for reading.
            const Color color = lit && !standsOnLit ? *lit : behaviour.color();
            code = behaviour.setColor(drawing::contrast(color.toRgb(theme), ground) >= drawing::visibleContrast
                                          ? color
                                          : readable::readableColor(color, {ground}, theme, drawing::readableContrast));
        }
        if (failed(code))
            return code;
    }
    return S_OK;
}

// Has to be built before the colours change, while equality still shows which behaviours lead
// back. Only names are kept, no pointers, so shapes may be replaced in between.
ReturningEffects::ReturningEffects(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    forEachColor(slide, [&](const QString& name, const AnimationBehaviour& behaviour, const Color& own) {
        if (behaviour.color().toRgb(theme) == own.toRgb(theme))
            m_returning.insert(name);
        return S_OK;
    });
}

// Other effects may dim words on purpose.
static void keepHighlightsReadable(_Slide& slide)
{
    CopiedEffects colors(slide);
    for (AnimationEffect* effect : slide.timeline().mainSequence().effects())
        if (Shape* target = effect->target(); target && target->tags().contains(TagKey::slideAnimationId))
            colors.add(*effect, *target);
    // The last click has no successor to settle it.
    colors.fit();
}

HRESULT ReturningEffects::renew(_Slide& slide) const
{
    if (m_returning.isEmpty())
        return S_OK;
    const HRESULT code = forEachColor(slide, [&](const QString& name, AnimationBehaviour& behaviour, const Color& own) {
        return m_returning.contains(name) ? behaviour.setColor(own) : S_OK;
    });
    // After the renewal, because contrast is judged by the final colours.
    if (succeeded(code))
        keepHighlightsReadable(slide);
    return code;
}

// The slides must outlive the change, since they are used again after it. Those already free at
// the start are passed over. If the change fails, its code is returned and no effect is touched; a
// failed renewal leaves the remaining slides as they are.
HRESULT recolorWithEffects(const std::vector<_Slide*>& slides, const std::function<HRESULT()>& change)
{
    std::vector<std::pair<_Slide*, ReturningEffects>> returning;
    for (_Slide* slide : slides)
        if (!slide->isFree())
            returning.emplace_back(slide, *slide);
    const HRESULT code = change();
    for (const auto& [slide, effects] : returning)
        if (const HRESULT renewed = failed(code) ? code : effects.renew(*slide); failed(renewed))
            return renewed;
    return code;
}

} // namespace BEAUTIFYDOCUMENT
