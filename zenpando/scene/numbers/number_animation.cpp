/*
 * Gives the numbers of a slide their effects, takes them away and sets how they start. The shapes
 * that carry a number are collected, their former effects are cleared, and NumberEffects then
 * handles one number at a time: visuals first, then what follows the assistants, then texts. What
 * to animate, how far and in which direction is read from tags, and the slide's own tags keep the
 * flag and the kind of start. Triggers are settled last, because applyDynamicNumAnimSeqType works
 * on effects that already stand in the sequence. A failing step returns its code, and edits made
 * before it stay for the caller to undo.
 */
#include "zenpando/scene/numbers/number_animation.h"

#include "zenpando/beautify/apply/visuals/followers.h"
#include "zenpando/beautify/info/number_diagrams.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/animation/timeline/property_animations.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"

#include <algorithm>
#include <cmath>

using namespace animation;
using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr float wholeTime = 2; // seconds that a number takes
// Caps the time that turn and fill stretch for small values.
constexpr float longest = 4;
constexpr float full = 100;

// "1": the shape moves along with the one that it follows; the shape only names others that do.
const QString numMovesAlong = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_IS_NEED_ADD_PATH_ANIM");
const QString numAssistsPath = QStringLiteral("OVO_VQ_UNIT_DIAGRAM_ASSIST_PATH_ANIM");

// The shape with the tag: the given one, or the first in its group that has a value there. Null without one.
Shape* partWith(Shape& shape, const QString& tag)
{
    // A group's own tags are not looked at, only those of its members, nested groups included.
    // Whoever needs a tag of the group itself has to read it from the shape.
    if (!isGroupApiShape(&shape))
        return shape.tags().value(tag).isEmpty() ? nullptr : &shape;
    for (Shape* member : shape.groupItems())
        if (Shape* part = partWith(*member, tag))
            return part;
    return nullptr;
}

// Each diagram counts its numbers from 1.
QString numberOf(Shape& shape)
{
    // The key of the diagram stands in front, so that number 1 of one diagram differs from number
    // 1 of another on the same slide. Empty means that the shape shows no number.
    Shape* part = partWith(shape, TagKey::numVisualBindId);
    return part ? unitKey(&part->drawing()) + part->tags().value(TagKey::numVisualBindId) : QString();
}

// An assistant gets no effect of its own; NumberEffects hands it to FollowerMoves for the sake of
// the shapes that follow it.
bool isAssistant(Shape& part)
{
    return part.tags().value(numAssistsPath) == QLatin1String("1");
}

// Takes shapes of the top level; a group counts as one shape as soon as a member has a number.
std::vector<Shape*> boundShapes(_Slide& slide)
{
    std::vector<Shape*> shapes = slide.shapes().range().shapes();
    std::erase_if(shapes, [](Shape* shape) { return numberOf(*shape).isEmpty(); });
    return shapes;
}

DrawingShapes drawn(const std::vector<Shape*>& shapes)
{
    DrawingShapes drawings;
    for (Shape* shape : shapes)
        drawings.push_back(&shape->drawing());
    return drawings;
}

// In the order of the items that they belong to.
QStringList numbersInOrder(const std::vector<Shape*>& shapes)
{
    std::vector<std::pair<std::vector<int>, QString>> numbers;
    for (Shape* shape : shapes) {
        Shape* part = partWith(*shape, TagKey::numVisualChangeModes);
        // Only a text puts its number on the list, so a number without one gets no effects.
        if (!part || !valueChanges(KBeautifyShapeUnit(part), NumChange::Text))
            continue;
        std::vector<int> place;
        // Compared as integers, since as text 1_10 would come before 1_2.
        for (const QString& step : part->tags().value(TagKey::unitIndex).split(QLatin1Char('_')))
            place.push_back(step.toInt());
        numbers.emplace_back(place, numberOf(*part));
    }
    std::ranges::stable_sort(numbers, {}, [](const auto& one) { return one.first; });
    QStringList ids;
    for (const auto& [place, id] : numbers)
        ids.append(id);
    // A number with two texts would otherwise be animated twice.
    ids.removeDuplicates();
    return ids;
}

// The units are built anew on each call, so they fit the present shapes, at the cost of a pass
// over the slide for each leader. A leader whose key finds no unit has no followers.
std::vector<Shape*> followersOf(_Slide& slide, Shape& leader)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    const KPandoBeautifyUnit* diagram = units.findUnitByKey(unitKey(&leader.drawing()), true);
    std::vector<Shape*> followers;
    if (diagram)
        followerShapes(diagram, leader, followers);
    return followers;
}

// What stands beside a growing shape moves with its end.
class FollowerMoves
{
public:
    FollowerMoves(_Slide& slide, AnimationSequence sequence)
        : m_slide(slide)
        , m_sequence(sequence)
    {
    }

    HRESULT add(Shape& leader)
    {
        for (Shape* follower : followersOf(m_slide, leader)) {
            Shape* part = partWith(*follower, numMovesAlong);
            if (!part || part->tags().value(numMovesAlong) != QLatin1String("1"))
                continue;
            if (const HRESULT code = addMove(leader, *follower); failed(code))
                return code;
        }
        return S_OK;
    }

private:
    HRESULT addMove(Shape& leader, Shape& follower)
    {
        // A follower need not have a number, so the clearing in addAnimation can miss it. Without
        // this line a second run would double its effects.
        HRESULT code = removeShapeEffectsFromSequence(m_sequence, {&follower.drawing()});
        if (failed(code))
            return code;
        AnimationEffect* appears = m_sequence.addEffect(follower, EffectType::Appear, EffectClass::Entrance);
        code = appears ? appears->setTriggerType(Trigger::WithPrevious) : E_FAIL;
        if (failed(code))
            return code;

        const QSizeF slide = m_slide.size();
        // The codes are those of grow: 8 to the right, 4 to the left, 1 upwards. Positions are
        // fractions of the slide, so beside a leader 240 wide on a slide of 960 the follower
        // starts 0.25 away from its place. With another code it only appears.
        const QString growth = leader.tags().value(TagKey::numVisualDirections);
        if (growth == QLatin1String("8"))
            return move(follower, EffectType::PathRight, Property::X, "#ppt_x-", leader.width() / slide.width());
        if (growth == QLatin1String("4"))
            return move(follower, EffectType::PathLeft, Property::X, "#ppt_x+", leader.width() / slide.width());
        if (growth == QLatin1String("1"))
            return move(follower, EffectType::PathUp, Property::Y, "#ppt_y+", leader.height() / slide.height());
        return S_OK;
    }

    HRESULT move(Shape& follower, EffectType type, Property property, const char* before, double way)
    {
        AnimationEffect* effect = addMoveEffect(m_sequence, &follower.drawing(), type);
        AnimationBehaviour* behaviour = effect ? addPropertyAnimation(effect, property, wholeTime, 0) : nullptr;
        if (!behaviour)
            return E_FAIL;
        addPropertyPoint(behaviour, 0, QLatin1String(before) + formulaNumber(way));
        // The first six characters are the bare variable, #ppt_x or #ppt_y, which is the shape's
        // own place.
        addPropertyPoint(behaviour, 1, QString::fromLatin1(before, 6));
        return effect->setTriggerType(Trigger::WithPrevious);
    }

    _Slide& m_slide;
    AnimationSequence m_sequence;
};

// The effects of one number.
class NumberEffects
{
public:
    NumberEffects(_Slide& slide, AnimationSequence sequence)
        : m_sequence(sequence)
        , m_followers(slide, sequence)
    {
    }

    HRESULT add(const std::vector<Shape*>& shapes)
    {
        // sort has to come first: readValue takes the value from the texts and counts the visuals
        // that it has found.
        if (!sort(shapes) || !readValue())
            return E_FAIL;
        for (int i = 0; i < int(m_visuals.size()); ++i) {
            // Null when two shapes claim one place: places 1, 1 and 3 leave the second slot empty.
            if (!m_visuals[size_t(i)])
                continue;
            Shape& visual = *m_visuals[size_t(i)];
            const KBeautifyShapeUnit part(partWith(visual, TagKey::numVisualChangeModes));
            // Figures beyond the value get no effect: at 37 with ten figures m_filled is 4 and the
            // loop ends at the fifth. At 0 no figure gets as far as fill, which divides by
            // m_filled.
            if (valueChanges(part, NumChange::Fill) && i >= m_filled)
                break;
            if (const HRESULT code = animate(visual, part, i); failed(code))
                return code;
        }
        // sort has seen the tag on a part of each assistant, so partWith finds one here.
        for (Shape* shape : m_assistants)
            if (const HRESULT code = m_followers.add(*partWith(*shape, numAssistsPath)); failed(code))
                return code;
        for (Shape* text : m_texts) {
            AnimationEffect* effect = addEffect(*text, EffectType::Count);
            HRESULT code = effect ? effect->setTriggerType(Trigger::WithPrevious) : E_FAIL;
            if (succeeded(code))
                code = effect->setDuration(wholeTime);
            if (failed(code))
                return code;
        }
        // grow and turn leave the trigger of their effects alone. When a number has both, its
        // first effect is tied to what comes before it. m_first is set by then, as both methods
        // fail without an effect.
        return m_grows && m_turns ? m_first->setTriggerType(Trigger::WithPrevious) : S_OK;
    }

private:
    // Figures of a row have their places in it; all else comes in its order.
    bool sort(const std::vector<Shape*>& shapes)
    {
        std::vector<std::pair<int, Shape*>> visuals; // place 0: none of its own
        for (Shape* shape : shapes) {
            Shape* part = partWith(*shape, TagKey::numVisualChangeModes);
            if (!part)
                return false;
            const KBeautifyShapeUnit unit(part);
            // Asked first, so that an assistant is not taken for a text or a visual, whatever its
            // modes say.
            if (isAssistant(*part))
                m_assistants.push_back(shape);
            else if (valueChanges(unit, NumChange::Text))
                m_texts.push_back(shape);
            else
                visuals.emplace_back(
                    valueChanges(unit, NumChange::Fill) ? unit.unitIndex().section(QLatin1Char('_'), -1).toInt() : 0,
                    shape);
        }
        m_visuals.assign(visuals.size(), nullptr);
        int next = 0;
        for (const auto& [place, shape] : visuals) {
            // Places count from 1 and slots from 0: places 3, 1, 2 go to slots 2, 0, 1, and shapes
            // without a place take the next slot from the front. Place 4 among three visuals has
            // no slot and fails the number.
            const int slot = place > 0 ? place - 1 : next++;
            if (slot >= int(m_visuals.size()))
                return false;
            m_visuals[size_t(slot)] = shape;
        }
        return true;
    }

    bool readValue()
    {
        // Read from the text shape itself, not from a part inside it. No text or an empty tag
        // counts as 0; a tag that is not a finite number fails the number.
        const QString text = m_texts.empty() ? QString() : m_texts.front()->tags().value(TagKey::numValue);
        bool isNumber = true;
        m_value = text.isEmpty() ? 0 : std::trunc(text.toFloat(&isNumber));
        // Decimals are gone by now: 37.5 has become 37, and of ten figures 3.7 rounds up to 4.
        m_filled = int(std::ceil(m_value / full * float(m_visuals.size())));
        return isNumber && std::isfinite(m_value);
    }

    AnimationEffect* addEffect(Shape& shape, EffectType type)
    {
        AnimationEffect* effect = m_sequence.addEffect(shape, type, EffectClass::Entrance);
        m_first = m_first ? m_first : effect;
        return effect;
    }

    HRESULT animate(Shape& shape, const KBeautifyShapeUnit& part, int place)
    {
        // The first mode that fits decides, in the order fill, size, arc; a shape with none of
        // them is an error.
        if (valueChanges(part, NumChange::Fill))
            return fill(shape, part, place);
        if (valueChanges(part, NumChange::Size))
            return grow(shape, part);
        return valueChanges(part, NumChange::Arc) ? turn(shape, part) : E_FAIL;
    }

    HRESULT grow(Shape& shape, const KBeautifyShapeUnit& part)
    {
        // #ppt_x is the centre of the shape. If it starts on the left edge, at x - w/2, and moves
        // to x while the width grows from nothing, the left edge stays still and only the right
        // one advances.
        const struct {
            int growth;
            Property property;
            const char* from;
            const char* to;
            Direction direction;
        } ways[] = {{8, Property::X, "#ppt_x-#ppt_w/2", "#ppt_x", Direction::Left},
                    {4, Property::X, "#ppt_x+#ppt_w/2", "#ppt_x", Direction::Right},
                    {1, Property::Y, "#ppt_y+#ppt_h/2", "#ppt_y", Direction::BottomToo},
                    {2, Property::Y, "#ppt_y-#ppt_h/2", "#ppt_y", Direction::Top}};
        m_grows = true;
        const QString growth = part.tagValue(TagKey::numVisualDirections);
        AnimationEffect* effect = growth.isEmpty() ? nullptr : addEffect(shape, EffectType::Stretch);
        HRESULT code = effect ? effect->setDuration(wholeTime) : E_FAIL;
        for (const auto& way : ways) {
            if (failed(code) || way.growth != growth.toInt())
                continue;
            AnimationBehaviour* behaviour = addPropertyAnimation(effect, way.property, wholeTime, 0);
            if (!behaviour)
                return E_FAIL;
            addPropertyPoint(behaviour, 0, QString::fromLatin1(way.from));
            addPropertyPoint(behaviour, 1, QString::fromLatin1(way.to));
            code = effect->setDirection(way.direction);
        }
        // The followers come after the growing shape, because their effects start with the one
        // before them.
        return failed(code) ? code : m_followers.add(*part.shape());
    }

    HRESULT turn(Shape& shape, const KBeautifyShapeUnit& part)
    {
        m_turns = true;
        const float value = part.tagValue(TagKey::numValue).toFloat();
        AnimationEffect* effect = addEffect(shape, EffectType::Wheel);
        // A wheel takes its time for the whole circle, so that time is stretched until the arc
        // alone needs two seconds: at 80 it is 2 * 100 / 80 = 2.5. Below 50 the cap of 4 holds,
        // and 0 gets the plain 2.
        return effect ? effect->setDuration(value > 0 ? std::min(longest, wholeTime * full / value) : wholeTime)
                      : E_FAIL;
    }

    HRESULT fill(Shape& shape, const KBeautifyShapeUnit& part, int place)
    {
        static const QMap<QString, Direction> sides{{QStringLiteral("1"), Direction::Top},
                                                    {QStringLiteral("3"), Direction::Left},
                                                    {QStringLiteral("4"), Direction::Right},
                                                    {QStringLiteral("6"), Direction::Bottom}};
        // Only places below m_filled get here, so it is at least 1. Four figures get 0.5 seconds
        // each.
        const float each = wholeTime / float(m_filled);
        // A single figure is wiped over its full size although only a part is filled, so its time
        // is stretched as in turn: 2.5 seconds at 80.
        const bool isAlone = m_visuals.size() == 1 || m_filled == 1;
        AnimationEffect* effect = addEffect(shape, EffectType::Wipe);
        HRESULT code = effect ? S_OK : E_FAIL;
        if (const auto side = sides.find(part.tagValue(TagKey::numVisualGradientDirection));
            succeeded(code) && side != sides.end())
            code = effect->setDirection(*side);
        if (succeeded(code))
            code = effect->setDuration(isAlone ? std::min(longest, each * full / m_value) : each);
        // Delays count from a common start: the first of four figures begins at once, the others
        // run with it and wait 0.5, 1 and 1.5 seconds.
        if (succeeded(code))
            code = effect->setDelay(float(place) * each);
        return failed(code) || place == 0 ? code : effect->setTriggerType(Trigger::WithPrevious);
    }

    AnimationSequence m_sequence;
    FollowerMoves m_followers;
    std::vector<Shape*> m_visuals; // some may be missing
    std::vector<Shape*> m_texts;
    std::vector<Shape*> m_assistants;
    float m_value = 0;
    int m_filled = 0; // figures that show something of it
    AnimationEffect* m_first = nullptr;
    bool m_grows = false;
    bool m_turns = false;
};

// May run again on an animated slide, since the effects of shapes with numbers go first. The
// chosen start is lost on the way; callers have to set it again.
HRESULT addAnimation(_Slide& slide)
{
    const std::vector<Shape*> shapes = boundShapes(slide);
    const AnimationSequence sequence = getOrCreateSlideAnimationRoot(&slide);
    if (const HRESULT code = removeShapeEffectsFromSequence(sequence, drawn(shapes)); failed(code))
        return code;
    for (const QString& number : numbersInOrder(shapes)) {
        std::vector<Shape*> group = shapes;
        std::erase_if(group, [&](Shape* shape) { return numberOf(*shape) != number; });
        if (const HRESULT code = NumberEffects(slide, sequence).add(group); failed(code))
            return code;
    }
    return S_OK;
}

// Followers can have effects from FollowerMoves without having a number, so they join the list
// before it is cleared.
HRESULT removeDynamicNumAnimation(_Slide& slide)
{
    std::vector<Shape*> shapes = boundShapes(slide);
    // Goes over a copy, because the inserter adds to the vector itself.
    for (Shape* shape : std::vector(shapes))
        if (Shape* part = partWith(*shape, TagKey::followerIds))
            std::ranges::copy(followersOf(slide, *part), std::back_inserter(shapes));
    return removeShapeEffectsFromSequence(getOrCreateSlideAnimationRoot(&slide), drawn(shapes));
}

} // namespace

bool getDynamicNumAnimFlag(_Slide& slide)
{
    return slide.tags().value(TagKey::slideDynamicNumberFlag) == QLatin1String("1");
}

NumberStart getDynamicNumAnimSeqType(_Slide& slide)
{
    const QString start = slide.tags().value(TagKey::slideDynamicNumberType);
    // The stored number is not checked here; one outside the enum is refused by
    // applyDynamicNumAnimSeqType.
    return start.isEmpty() ? NumberStart::OnClick : NumberStart(start.toInt());
}

HRESULT applyDynamicNumAnimFlag(_Slide& slide, bool on)
{
    HRESULT code = on ? addAnimation(slide) : removeDynamicNumAnimation(slide);
    // Switching on records a start on click, also when the numbers ran together before. The flag
    // is written last, so it changes only after the effects and the type have.
    if (succeeded(code))
        code = on ? slide.tags().add(TagKey::slideDynamicNumberType, QStringLiteral("1"))
                  : slide.tags().remove(TagKey::slideDynamicNumberType);
    return failed(code)
               ? code
               : slide.tags().add(TagKey::slideDynamicNumberFlag, on ? QStringLiteral("1") : QStringLiteral("0"));
}

HRESULT buildDynamicNumAnimation(_Slide& slide)
{
    const HRESULT code = addAnimation(slide);
    // The new effects don't know the chosen start, so the one stored on the slide is applied to
    // them.
    return failed(code) ? code : applyDynamicNumAnimSeqType(slide, getDynamicNumAnimSeqType(slide));
}

HRESULT applyDynamicNumAnimSeqType(_Slide& slide, NumberStart start)
{
    if (start != NumberStart::OnClick && start != NumberStart::Together)
        return E_FAIL;
    const Trigger trigger = start == NumberStart::OnClick ? Trigger::OnClick : Trigger::WithPrevious;
    QString former;
    // Only the first effect of a number gets the trigger. This relies on the effects of a number
    // standing together: for the numbers A, A, B, B the first and third effects are changed.
    // Effects of shapes without a number are skipped and don't break such a run.
    for (AnimationEffect* effect : getOrCreateSlideAnimationRoot(&slide).effects()) {
        const QString number = effect->target() ? numberOf(*effect->target()) : QString();
        if (number.isEmpty() || number == former)
            continue;
        if (const HRESULT code = effect->setTriggerType(trigger); failed(code))
            return code;
        former = number;
    }
    return slide.tags().add(TagKey::slideDynamicNumberType, QString::number(int(start)));
}
