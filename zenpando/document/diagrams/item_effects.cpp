/*
 * Gives items newly added to a diagram the animation of the items already there, and dissolves
 * groups without losing the effects on them. Each new item is first cleared of effects, then takes
 * copies of those on the item just before it, shifted by the click distance between the two
 * preceding items. Shapes of different items are matched by role and order. Main-sequence effects
 * are handled first, then those started by clicking a shape; new items must be treated in
 * ascending order, as each becomes the model for the next.
 */
#include "zenpando/document/diagrams/item_effects.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/colours/copied_effects.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QHash>

#include <algorithm>
#include <optional>

using animation::Trigger;

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Climbs from the part through its parent groups, so a part counts as in itself and in every group
// around it. A null target matches nothing.
bool isIn(const Shape* part, const Shape* target)
{
    while (part && part != target)
        part = part->parentGroup();
    return part;
}

bool isPartOf(const ItemShapes& item, const Shape* target)
{
    return std::ranges::any_of(item, [&](const Shape* part) { return isIn(part, target); });
}

QString roleOf(Shape& part)
{
    const KBeautifyShapeUnit unit(&part);
    return unit.unitTypeLetter() + unit.unitSubType();
}

// Null without one. A group has one around the same parts.
Shape* partLike(const Shape& target, const ItemShapes& item, const ItemShapes& other)
{
    ItemShapes parts;
    QHash<QString, int> counts;
    for (Shape* part : item) {
        const QString role = roleOf(*part);
        // Counted before the filter below, so parts outside the target still use up their number.
        // For roles a, b, b with the second b as target, place is 1: the search in the other item
        // passes its first b and takes the second.
        int place = counts[role]++;
        if (!isIn(part, &target))
            continue;
        const auto like = std::ranges::find_if(other, [&](Shape* one) { return roleOf(*one) == role && place-- == 0; });
        if (like != other.end())
            parts.push_back(*like);
    }
    // Several counterparts are reached through a group, which groupOf may have to create on the
    // slide.
    return parts.size() > 1 ? groupOf(parts) : parts.empty() ? nullptr : parts.front();
}

class NewItem
{
public:
    NewItem(_Slide& slide, const std::vector<ItemShapes>& items, size_t item)
        : m_slide(slide)
        , m_sequence(slide.timeline().mainSequence())
        , m_colors(slide)
        , m_items(items)
        , m_item(item)
        , m_before(item - 1)
    {
    }

    void animate()
    {
        const std::vector<int> turns = turnsOf(m_before), former = m_before > 0 ? turnsOf(m_before - 1) : turns;
        // All models are collected before anything is copied, because an inserted click would
        // renumber the turns after it.
        std::vector<Effects> models;
        for (const int turn : turns)
            models.push_back(effectsOf(m_before, turn));
        for (size_t i = 0; i < models.size(); ++i) {
            // Turns can be paired only if both items have equally many. With former 1, 2 and
            // current 2, 3 each shift is 1. Otherwise a turn started by a click moves on by one,
            // and turn 0, before the first click, stays.
            const bool isKnown = m_before > 0 && former.size() == turns.size();
            follow(models[i], isKnown ? turns[i] - former[i] : turns[i] > 0);
        }
        if (m_before > 0)
            answerClicks();
        m_colors.fit();
    }

private:
    using Effects = std::vector<AnimationEffect*>;
    struct Played {
        AnimationEffect* effect;
        int click; // that starts it, or after which it comes by itself
    };

    // Read afresh on each call, since copies change places and clicks. Triggers after, click,
    // with, click give the clicks 0, 1, 1, 2.
    std::vector<Played> played() const
    {
        std::vector<Played> all;
        int click = 0;
        for (AnimationEffect* effect : m_sequence.effects()) {
            click += effect->triggerType() == Trigger::OnClick;
            all.push_back({effect, click});
        }
        return all;
    }

    std::vector<int> turnsOf(size_t item) const
    {
        std::vector<int> turns;
        // Clicks never fall along the sequence, so comparing with the last turn is enough to keep
        // out duplicates.
        for (const auto& [effect, click] : played())
            if (isPartOf(m_items[item], effect->target()) && (turns.empty() || turns.back() != click))
                turns.push_back(click);
        return turns;
    }

    Effects effectsOf(size_t item, int turn) const
    {
        Effects effects;
        for (const auto& [effect, click] : played())
            if (click == turn && isPartOf(m_items[item], effect->target()))
                effects.push_back(effect);
        return effects;
    }

    // Behind the last effect that one of the first items has there.
    std::optional<int> placeIn(int turn, size_t items) const
    {
        std::optional<int> place;
        const std::vector<Played> all = played();
        for (size_t i = 0; i < all.size(); ++i)
            for (size_t item = 0; item < items && all[i].click == turn; ++item)
                if (isPartOf(m_items[item], all[i].effect->target()))
                    place = int(i) + 1;
        return place;
    }

    // One item may go back while the next one lights up. Where each has a click for itself, so has the new one.
    void follow(const Effects& models, int shift)
    {
        const std::vector<Played> all = played();
        // Looked up now, as copies made for earlier models may have moved this effect to a later
        // click.
        const int turn = std::ranges::find(all, models.front(), &Played::effect)->click;
        // Sharing a click is right if the item stays in its model's turn, or if an older item
        // already has effects in that turn.
        const bool joins = shift == 0 || placeIn(turn, m_before);
        if (const std::optional<int> shared = joins ? placeIn(turn + shift, m_item) : std::nullopt) {
            // A click trigger here would split the shared turn in two, so the copy starts along
            // with what is there.
            const Trigger first = models.front()->triggerType();
            return copyAll(models, *shared, first == Trigger::OnClick ? Trigger::WithPrevious : first);
        }
        // For turn 2 and shift 1, last is 2: the copy goes behind everything up to click 2 and
        // opens a new click 3, pushing later ones back.
        const int last = turn + shift - (shift > 0);
        const auto place = std::ranges::count_if(all, [&](const Played& one) { return one.click <= last; });
        copyAll(models, int(place), Trigger::OnClick);
    }

    // Those on an item start what is about it: the new one has the part of the one before it there, and this one that
    // of the others.
    void answerClicks()
    {
        const Timeline timeline = m_slide.timeline();
        const ItemShapes &before = m_items[m_before], &other = m_items[m_before - 1];
        AnimationSequence model;
        for (int number = 0; number < timeline.interactiveSequenceCount(); ++number) {
            AnimationSequence sequence = timeline.sequenceAt(number);
            const bool isOwn = isPartOf(before, sequence.triggerShape());
            if (isOwn)
                model = sequence;
            // A click on the previous item affects the new one as it does the item before that;
            // any other click affects it as it does the previous item.
            const ItemShapes& like = isOwn ? other : before;
            for (const AnimationEffect* effect : sequence.effects())
                if (isPartOf(like, effect->target()))
                    copy(*effect, partLike(*effect->target(), like, m_items[m_item]), sequence, -1,
                         Trigger::WithPrevious);
        }
        Shape* trigger = model ? partLike(*model.triggerShape(), before, m_items[m_item]) : nullptr;
        if (!trigger)
            return;
        AnimationSequence sequence = timeline.sequenceOf(*trigger);
        for (const AnimationEffect* effect : model.effects()) {
            // The loop above has just added the new item's own effects to this sequence; they
            // belong to clicks on its neighbour, not on itself.
            if (!effect->target() || isPartOf(m_items[m_item], effect->target()))
                continue;
            Shape& target = *effect->target();
            const bool isOwn = isPartOf(before, &target);
            copy(*effect, isOwn ? partLike(target, before, m_items[m_item]) : &target, sequence, -1,
                 effect->triggerType());
            // The previous item is now one of the others too. If clicking B dims A, clicking the
            // new C must dim both A and B.
            if (isPartOf(other, &target))
                copy(*effect, partLike(target, other, before), sequence, -1, Trigger::WithPrevious);
        }
    }

    void copyAll(const Effects& models, int place, Trigger first)
    {
        bool isFirst = true;
        for (const AnimationEffect* model : models)
            if (copy(*model, partLike(*model->target(), m_items[m_before], m_items[m_item]), m_sequence, place,
                     isFirst ? first : model->triggerType())) {
                // Place and first trigger move on only after a successful copy, so a model without
                // a counterpart neither leaves a gap nor takes the opening click with it.
                ++place;
                isFirst = false;
            }
    }

    bool copy(const AnimationEffect& model, Shape* part, AnimationSequence& sequence, int place, Trigger trigger)
    {
        const text::TextBody* words = part ? part->drawing().textBody() : nullptr;
        // Paragraph 2 needs at least three paragraphs in the new shape. A negative index passes
        // even without a text body.
        if (!part || model.paragraph() >= (words ? words->paragraphCount() : 0))
            return false;
        AnimationEffect* copy = sequence.copyEffect(model, *part, trigger, place, model.paragraph());
        if (!copy)
            return false;
        m_colors.add(*copy, *model.target());
        if (const QString id = model.target()->tags().value(TagKey::slideAnimationId); !id.isEmpty())
            part->tags().add(TagKey::slideAnimationId, id); // pages ask which animation the shapes have
        return true;
    }

    _Slide& m_slide;
    AnimationSequence m_sequence;
    CopiedEffects m_colors;
    const std::vector<ItemShapes>& m_items;
    size_t m_item;
    size_t m_before;
};

} // namespace

// Climbs to the outermost groups and drops duplicates, so parts that already share one get that
// group back, with whatever else it holds.
Shape* groupOf(const ItemShapes& parts)
{
    ItemShapes whole;
    for (Shape* part : parts) {
        while (part->parentGroup())
            part = part->parentGroup();
        if (std::ranges::find(whole, part) == whole.end())
            whole.push_back(part);
    }
    return whole.size() == 1 ? whole.front() : ShapeRange(whole).group();
}

static std::vector<AnimationSequence> sequencesOf(_Slide& slide)
{
    const Timeline timeline = slide.timeline();
    std::vector<AnimationSequence> sequences{timeline.mainSequence()};
    for (int number = 0; number < timeline.interactiveSequenceCount(); ++number)
        sequences.push_back(timeline.sequenceAt(number));
    return sequences;
}

// Covers the click-started sequences as well as the main one. Effects on a group around any of the
// item's parts go too.
static void removeEffects(_Slide& slide, const ItemShapes& item)
{
    for (AnimationSequence& sequence : sequencesOf(slide))
        for (AnimationEffect* effect : sequence.effects())
            if (isPartOf(item, effect->target()))
                sequence.remove(*effect);
}

static bool moves(_Slide& slide, const Shape* part)
{
    while (part && !slide.timeline().animates(part->id()))
        part = part->parentGroup();
    return part;
}

void animateNewItems(_Slide& slide, const std::vector<ItemShapes>& items, size_t known)
{
    // The last known item is the first model; without one, or if neither its parts nor their
    // groups are animated, the slide is left as it is.
    if (known == 0 || std::ranges::none_of(items[known - 1], [&](const Shape* part) { return moves(slide, part); }))
        return;
    // Done for all new items before the first is animated, since leftover effects would distort
    // the turns that are counted.
    for (size_t item = known; item < items.size(); ++item)
        removeEffects(slide, items[item]); // copies have some, all in one turn
    for (size_t item = known; item < items.size(); ++item)
        NewItem(slide, items, item).animate();
}

HRESULT ungroupWithEffects(_Slide& slide, Shape& member)
{
    // Each round dissolves the outermost group, until the member stands alone. A failure ends this
    // at once, with the outer levels already gone.
    while (Shape* group = member.parentGroup()) {
        while (group->parentGroup())
            group = group->parentGroup();
        for (AnimationSequence& sequence : sequencesOf(slide))
            for (int place = 0; place < sequence.count(); ++place) {
                const AnimationEffect& effect = *sequence.item(place);
                if (effect.target() != group)
                    continue;
                Trigger trigger = effect.triggerType();
                for (Shape* part : group->groupItems())
                    if (sequence.copyEffect(effect, *part, trigger, place)) {
                        // The copy takes the place of the group's effect, which moves one back;
                        // counting along keeps the loop from meeting it again.
                        ++place;
                        // Only the first copy keeps the original trigger, so the parts still start
                        // together on one click.
                        trigger = Trigger::WithPrevious;
                    }
            }
        if (const HRESULT code = group->ungroup(nullptr); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
