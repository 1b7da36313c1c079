/*
 * Each test builds a deck of named shapes, gives them effects, calls animateNewItems or
 * ungroupWithEffects and checks which effects play in which order. playOf turns a sequence into
 * one string, so "1! 2" means that shape 1 waits for a click and shape 2 doesn't. The same
 * notation serves as input in the first test, where the sequence is built from it.
 */
#include "zenpando/document/diagrams/item_effects.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using animation::Trigger;

namespace
{

// The names of the shapes in their order, each with "!" where it waits for a click.
QString playOf(const AnimationSequence& sequence)
{
    QStringList names;
    for (const AnimationEffect* effect : sequence.effects())
        names += effect->target()->name() + (effect->triggerType() == Trigger::OnClick ? "!" : "");
    return names.join(' ');
}

} // namespace

TEST(ItemEffects, oneMoreItemTakesItsTurnBehindTheOthers)
{
    // Shapes 1 to 3 are the known items, 4 is the new one and "end" belongs to no item. In the
    // fourth case the last "3!" keeps its click, 4 comes along with it, and "4!" then goes back on
    // a click of its own. In the last case item 3 has no effect, so 4 gets none.
    const struct {
        const char *play, *with4;
    } cases[] = {
        {"1! 2! 3!", "1! 2! 3! 4!"},
        {"1! 2! 3! end!", "1! 2! 3! 4! end!"},
        {"1! 2 3 end", "1! 2 3 4 end"},
        {"1! 2! 1 3! 2 3! end!", "1! 2! 1 3! 2 3! 4 4! end!"}, // each goes back while the next one lights up
        {"3! 2! 1!", "4! 3! 2! 1!"},
        {"1! 2!", "1! 2!"},
    };
    for (const auto& [play, with4] : cases) {
        Deck made = deck().slide().shape("end");
        std::vector<ItemShapes> items;
        for (const char* name : {"1", "2", "3", "4"})
            items.push_back({&made.shape(name).lastShape()});
        AnimationSequence sequence = made.on(1).timeline().mainSequence();
        for (const QString& step : QString(play).split(' '))
            sequence
                .addEffect(*made.on(1).shapes().item(QString(step).remove('!')), animation::EffectType::Fade,
                           animation::EffectClass::Entrance)
                ->setTriggerType(step.endsWith('!') ? Trigger::OnClick : Trigger::WithPrevious);

        animateNewItems(made.on(1), items, 3);

        EXPECT_EQ(playOf(sequence).toStdString(), with4);
    }
}

TEST(ItemEffects, aClickOnOneMoreItemStartsWhatItDoesOnTheOthers)
{
    Deck made = deck().slide();
    std::vector<ItemShapes> items;
    for (const char* name : {"1", "2", "3"})
        items.push_back({&made.shape(name).lastShape()});
    const Timeline timeline = made.on(1).timeline();
    // The inner loop starts with the clicked shape itself, so the sequences before the call are
    // "1! 2" and "2! 1".
    for (const int item : {0, 1}) // one lights up, the other one gets a border
        for (const int target : {item, 1 - item})
            timeline.sequenceOf(*items[size_t(item)][0])
                .addEffect(*items[size_t(target)][0],
                           target == item ? animation::EffectType::FillColor : animation::EffectType::LineColor,
                           animation::EffectClass::Emphasis)
                ->setTriggerType(target == item ? Trigger::OnClick : Trigger::WithPrevious);

    animateNewItems(made.on(1), items, 2);

    // Shape 3 joins both old sequences as one that gets a border, and has a sequence of its own in
    // which the other two do.
    for (const auto& [item, play] : {std::pair(0, "1! 2 3"), std::pair(1, "2! 1 3"), std::pair(2, "3! 1 2")})
        EXPECT_EQ(playOf(timeline.sequenceOf(*items[size_t(item)][0])).toStdString(), play);
}

TEST(ItemEffects, whatCameAsAGroupComesWithItsMembers)
{
    Deck made = deck().slide().shape("card").shape("words");
    // Taken before grouping, because ungroupWithEffects is handed a member and not the group.
    Shape& card = made.shape(1, 1);
    Shape* group = made.on(1).shapes().range().group();
    ASSERT_TRUE(group);
    AnimationSequence sequence = made.on(1).timeline().mainSequence();
    sequence.addEffect(*group, animation::EffectType::Fade, animation::EffectClass::Entrance);
    ASSERT_EQ(ungroupWithEffects(made.on(1), card), S_OK);
    // One effect on the group becomes two: the first member keeps the click and the second goes
    // with it.
    EXPECT_EQ(playOf(sequence).toStdString(), "card! words");
}
