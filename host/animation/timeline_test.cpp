/*
 * Checks how the timing tree is grouped while effects are added, moved, retimed and removed.
 * shapeOfSequence writes the tree of a sequence as a short text, so that a test can compare the
 * whole grouping after each step instead of single nodes. Other tests save and reopen the deck,
 * undo and redo, or copy effects to another presentation, to see that the same effects come out.
 * The last one spreads a picked-up animation over paragraphs.
 */
#include "host/animation/timeline.h"

#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>
#include <string>

using namespace animation;

namespace
{

// How a sequence is built: "[a|b c][d]" = a waits for a click, b follows it with c, d waits for the next. A first group
// that starts with the slide begins with "<". Steps tell when they start unless that is at once.
std::string shapeOfSequence(const AnimationSequence& sequence)
{
    // Without effects there is no node to climb up from.
    if (sequence.count() == 0)
        return {};
    pugi::xml_node list = sequence.item(0)->node();
    // Three parents make one level: from an effect over its list and time node to the step, then
    // in the same way to the group. One more parent is the list of all groups.
    for (int level = 0; level < 2; ++level)
        list = list.parent().parent().parent();
    list = list.parent();
    std::ostringstream text;
    for (pugi::xml_node group : list.children()) {
        // A second start condition marks the group that begins with the slide instead of a click.
        text << (group.child("p:cTn").child("p:stCondLst").child("p:cond").next_sibling() ? '<' : '[');
        const pugi::xml_node steps = group.child("p:cTn").child("p:childTnLst");
        for (pugi::xml_node step : steps.children()) {
            if (step.previous_sibling())
                text << '|';
            // Milliseconds from the start of the group; 0 is left out.
            if (const int delay = delayOf(step.child("p:cTn")))
                text << delay << ':';
            for (pugi::xml_node effect : step.child("p:cTn").child("p:childTnLst").children())
                text << (effect.previous_sibling() ? " " : "")
                     << AnimationEffect::of(*sequence.slide(), effect)->target()->name().toStdString();
        }
        text << ']';
    }
    return text.str();
}

AnimationEffect* add(AnimationSequence sequence, Shape& shape, Trigger trigger, EffectType type = EffectType::Fade)
{
    AnimationEffect* effect = sequence.addEffect(shape, type, EffectClass::Entrance);
    EXPECT_TRUE(effect);
    // Changing the trigger regroups what is already there, so the order of these calls in a test
    // decides what joins which group.
    EXPECT_EQ(effect->setTriggerType(trigger), S_OK);
    return effect;
}

bool hasUniqueNumbers(const _Slide& slide)
{
    std::set<int> numbers;
    int count = 0;
    // The predicate is false for each node, so the search visits the whole tree. Fewer different
    // numbers than nodes means that one occurs twice. Without any timing both are 0.
    timingOf(slide).find_node([&](pugi::xml_node node) {
        if (std::string_view(node.name()) == "p:cTn") {
            numbers.insert(node.attribute("id").as_int());
            ++count;
        }
        return false;
    });
    return int(numbers.size()) == count;
}

} // namespace

TEST(Timeline, groupsEffectsByWhatStartsThem)
{
    Deck deck = ::deck().slide().shape("a").shape("b").shape("c").shape("d");
    _Slide& slide = deck.on(1);
    AnimationSequence sequence = slide.timeline().mainSequence();
    EXPECT_EQ(sequence.count(), 0);
    // Asking for the sequence and counting it must not write to the slide.
    EXPECT_FALSE(timingOf(slide));

    AnimationEffect* a = add(sequence, deck.shape(1, 1), Trigger::OnClick);
    AnimationEffect* b = add(sequence, deck.shape(1, 2), Trigger::WithPrevious);
    AnimationEffect* c = add(sequence, deck.shape(1, 3), Trigger::AfterPrevious);
    AnimationEffect* d = add(sequence, deck.shape(1, 4), Trigger::WithPrevious);
    // The third effect starts when the fades before it end, after 500 ms, and opens a second step
    // that the fourth one joins.
    EXPECT_EQ(shapeOfSequence(sequence), "[a b|500:c d]");
    EXPECT_TRUE(hasUniqueNumbers(slide));

    ASSERT_EQ(b->setDuration(2), S_OK);
    ASSERT_EQ(b->setDelay(1), S_OK);
    // The second effect now ends after 1 s of delay and 2 s of playing, so the next step moves to
    // 3000 ms.
    EXPECT_EQ(shapeOfSequence(sequence), "[a b|3000:c d]");
    ASSERT_EQ(c->setTriggerType(Trigger::OnClick), S_OK);
    // A step that becomes a group of its own loses its delay and takes along the effect that plays
    // with it.
    EXPECT_EQ(shapeOfSequence(sequence), "[a b][c d]");
    ASSERT_EQ(b->setTriggerType(Trigger::OnClick), S_OK);
    EXPECT_EQ(shapeOfSequence(sequence), "[a][b][c d]");
    ASSERT_EQ(a->setTriggerType(Trigger::AfterPrevious), S_OK);
    // With nothing before it, an effect that follows the previous one starts with the slide.
    EXPECT_EQ(shapeOfSequence(sequence), "<a][b][c d]");
    ASSERT_EQ(c->setTriggerType(Trigger::WithPrevious), S_OK);
    EXPECT_EQ(shapeOfSequence(sequence), "<a][b c d]");
    // The moved effect keeps its trigger. At the front, playing with the previous one means
    // starting with the slide, and what was first now follows 500 ms later.
    ASSERT_EQ(sequence.move(3, 0), S_OK);
    EXPECT_EQ(sequence.item(0), d);
    EXPECT_EQ(shapeOfSequence(sequence), "<d|500:a][b c]");
    ASSERT_EQ(sequence.move(0, 3), S_OK);
    // Moving it back restores the grouping, so the triggers of its neighbours weren't changed on
    // the way.
    EXPECT_EQ(shapeOfSequence(sequence), "<a][b c d]");

    // Who came with the one that goes waits for its click now.
    ASSERT_EQ(sequence.remove(*b), S_OK);
    EXPECT_EQ(shapeOfSequence(sequence), "<a][c d]");
    EXPECT_TRUE(b->isFree());
    // effects() returns a list of its own, so removing from the sequence doesn't disturb the loop.
    for (AnimationEffect* effect : sequence.effects())
        ASSERT_EQ(sequence.remove(*effect), S_OK);
    // The last effect takes the whole timing with it.
    EXPECT_FALSE(timingOf(slide));
    EXPECT_TRUE(hasUniqueNumbers(slide));
}

TEST(Timeline, fillsTheEmptyRootThatManySlidesHave)
{
    Deck made = ::deck().slide().shape("one");
    // A root without children: the main sequence has to go into it, and still be found there after
    // saving.
    made.tool().change([&] {
        made.presentation().journal().insertXml(
            made.on(1).node(), "<p:timing><p:tnLst><p:par><p:cTn id=\"1\" dur=\"indefinite\" restart=\"never\" "
                               "nodeType=\"tmRoot\"/></p:par></p:tnLst></p:timing>");
        return S_OK;
    });
    add(made.on(1).timeline().mainSequence(), made.shape(1, 1), Trigger::OnClick);
    EXPECT_EQ(made.reopened().on(1).timeline().mainSequence().count(), 1);
}

TEST(Timeline, staysWhereAlternativesHoldIt)
{
    Deck made = ::deck().slide().shape("one");
    // The same empty root is put into both branches, as in a slide that offers alternatives to
    // older readers.
    const std::string timing = "<p:timing><p:tnLst><p:par><p:cTn id=\"1\" dur=\"indefinite\" restart=\"never\" "
                               "nodeType=\"tmRoot\"/></p:par></p:tnLst></p:timing>";
    made.tool().change([&] {
        made.presentation().journal().insertXml(
            made.on(1).node(), "<mc:AlternateContent><mc:Choice Requires=\"p14\" "
                               "xmlns:p14=\"http://schemas.microsoft.com/office/powerpoint/2010/main\">" +
                                   timing + "</mc:Choice><mc:Fallback>" + timing +
                                   "</mc:Fallback></mc:AlternateContent>");
        return S_OK;
    });
    add(made.on(1).timeline().mainSequence(), made.shape(1, 1), Trigger::OnClick);
    const Deck again = made.reopened();
    EXPECT_EQ(again.on(1).timeline().mainSequence().count(), 1);
    // A second timing beside the alternatives would give the slide two of them; the effect has to
    // go inside.
    EXPECT_FALSE(again.on(1).node().child("p:timing") && again.on(1).node().child("mc:AlternateContent"));
}

TEST(Timeline, insertsBeforeOthers)
{
    Deck deck = ::deck().slide().shape("a").shape("b").shape("new");
    AnimationSequence sequence = deck.on(1).timeline().mainSequence();
    add(sequence, deck.shape(1, 1), Trigger::OnClick);
    add(sequence, deck.shape(1, 2), Trigger::WithPrevious);
    AnimationEffect* added = sequence.addEffect(deck.shape(1, 3), EffectType::Appear, EffectClass::Entrance, 1);
    EXPECT_EQ(sequence.item(1), added);
    // The new effect waits for a click and so splits the group. The one behind it still plays with
    // its previous effect, which is now the new one.
    EXPECT_EQ(shapeOfSequence(sequence), "[a][new b]");
}

TEST(Timeline, playsTheSameAfterSavingAndComesBackWithUndo)
{
    Deck deck = ::deck().slide().shape("a").textBox("words").picture(plainImage(Qt::red));
    _Slide& slide = deck.on(1);
    AnimationSequence main = slide.timeline().mainSequence();
    // Everything up to the commit becomes one step, which a single undo takes back below.
    deck.tool().begin();
    add(main, deck.shape(1, 1), Trigger::OnClick, EffectType::Wipe)->setDirection(Direction::Left);
    add(main, deck.shape(1, 2), Trigger::WithPrevious, EffectType::Stretch)->setDirection(Direction::Top);
    // Taken before the sequence exists, and used until the end of the test: it has to find its
    // node after the effects are added and again after redo.
    AnimationSequence clicked = slide.timeline().sequenceOf(deck.shape(1, 3));
    EXPECT_EQ(slide.timeline().interactiveSequenceCount(), 0);
    ASSERT_TRUE(clicked.addEffect(deck.shape(1, 1), EffectType::FillColor, EffectClass::Emphasis));
    ASSERT_TRUE(clicked.addEffect(deck.shape(1, 2), EffectType::Fade, EffectClass::Exit));
    ASSERT_EQ(deck.tool().commit("animate"), S_OK);
    EXPECT_EQ(slide.timeline().interactiveSequenceCount(), 1);
    // One value was made from the shape and the other from the index; they are equal because both
    // lead to the same node.
    EXPECT_EQ(slide.timeline().sequenceAt(0), clicked);
    EXPECT_EQ(clicked.triggerShape(), &deck.shape(1, 3));

    const Deck again = deck.reopened();
    Timeline& saved = again.on(1).timeline();
    ASSERT_EQ(saved.mainSequence().count(), 2);
    EXPECT_EQ(saved.mainSequence().item(0)->type(), EffectType::Wipe);
    // Checks a single point deep inside the effect, so that a loss of behaviours or their order in
    // the saved file would show.
    EXPECT_EQ(saved.mainSequence().item(1)->item(4)->point(0).value, "0"); // its height grows
    EXPECT_EQ(saved.sequenceAt(0).item(1)->effectClass(), EffectClass::Exit);

    ASSERT_EQ(deck.tool().undo(), S_OK);
    EXPECT_FALSE(timingOf(slide));
    ASSERT_EQ(deck.tool().redo(), S_OK);
    EXPECT_EQ(clicked.count(), 2);
}

TEST(Timeline, copiesEffectsToShapesOfOtherPresentations)
{
    Deck source = ::deck().slide().textBox("one").textBox("two");
    // The second shape is the source, so a copy that kept the old target couldn't pass by having
    // the same number.
    AnimationEffect* original =
        add(source.on(1).timeline().mainSequence(), source.shape(1, 2), Trigger::AfterPrevious, EffectType::Stretch);
    original->setDuration(1.5f);
    Deck target = ::deck().slide().shape("a");
    AnimationEffect* copy = target.on(1).timeline().mainSequence().copyEffect(*original, target.shape(1, 1));
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->target(), &target.shape(1, 1));
    EXPECT_EQ(copy->triggerType(), Trigger::AfterPrevious);
    EXPECT_FLOAT_EQ(copy->duration(), 1.5f);
    // The shape belongs to another page than the sequence, so nothing is added.
    EXPECT_FALSE(target.on(1).timeline().mainSequence().copyEffect(*original, source.shape(1, 1)));
}

TEST(Timeline, scalesTheBehavioursOfAnEffect)
{
    Deck deck = ::deck().slide().shape("a");
    AnimationSequence sequence = deck.on(1).timeline().mainSequence();
    AnimationEffect* leave = sequence.addEffect(deck.shape(1, 1), EffectType::Fade, EffectClass::Exit);
    ASSERT_EQ(leave->setDuration(2), S_OK);
    EXPECT_FLOAT_EQ(leave->item(0)->duration(), 2);
    // Hiding comes 1 ms before the end and moves with the duration: 1.999 s of 2, later 0.999 s of
    // 1.
    EXPECT_FLOAT_EQ(leave->item(1)->delay(), 1.999f); // hidden only when it has faded
    // No factor leads from 0 back to 1, so the times must be restored in another way than by
    // scaling the present ones.
    ASSERT_EQ(leave->setDuration(0), S_OK);
    EXPECT_FLOAT_EQ(leave->duration(), 0);
    ASSERT_EQ(leave->setDuration(1), S_OK);
    EXPECT_FLOAT_EQ(leave->duration(), 1);
    EXPECT_FLOAT_EQ(leave->item(1)->delay(), 0.999f);
    // One value below the range and one above it; both are refused.
    for (const float wrong : {-0.1f, 9999.5f})
        EXPECT_EQ(leave->setDuration(wrong), E_INVALIDARG);

    AnimationEffect* count = sequence.addEffect(deck.shape(1, 1), EffectType::Count, EffectClass::Entrance);
    ASSERT_EQ(count->setDuration(30), S_OK);
    EXPECT_FLOAT_EQ(count->duration(), 30);
}

TEST(PickedUpAnimation, goesToEachTopLevelParagraph)
{
    Deck source = ::deck().slide().textBox("one\rtwo");
    add(source.on(1).timeline().mainSequence(), source.shape(1, 1), Trigger::OnClick);
    // Aims the effect at the first paragraph, which makes the animation one by paragraphs before
    // it is picked up.
    source.tool().change([&] {
        const pugi::xml_node effect = source.on(1).timeline().mainSequence().item(0)->node();
        for (pugi::xml_node target : targetsIn(effect))
            source.presentation().journal().insertXml(target, "<p:txEl><p:pRg st=\"0\" end=\"0\"/></p:txEl>");
        return S_OK;
    });
    ASSERT_EQ(pickUpAnimation(source.shape(1, 1)), S_OK);

    // Four paragraphs, the third of them empty. Counted from 0, the last one is number 3.
    Deck target = ::deck().slide().textBox("first\rdetail\r\rsecond").shape("plain");
    Shape& list = target.shape(1, 1);
    // Paragraphs count from 1 here, so this is the detail; it becomes a point below the first one.
    list.textFrame().textRange().paragraph(2).paragraphFormat().setLevel(2);
    ASSERT_EQ(applyPickedUpAnimation(list), S_OK);
    AnimationSequence sequence = target.on(1).timeline().mainSequence();
    // The empty paragraph gets no effect.
    ASSERT_EQ(sequence.count(), 3);
    EXPECT_EQ(sequence.item(0)->triggerType(), Trigger::OnClick);
    EXPECT_EQ(sequence.item(1)->triggerType(), Trigger::WithPrevious); // the detail comes with its point
    EXPECT_EQ(sequence.item(2)->triggerType(), Trigger::OnClick);
    const pugi::xml_node last = targetsIn(sequence.item(2)->node()).front();
    // The empty paragraph still counts in the numbering, so the third effect names paragraph 3 and
    // not 2.
    EXPECT_EQ(last.child("p:txEl").child("p:pRg").attribute("st").as_int(), 3);

    ASSERT_EQ(applyPickedUpAnimation(target.shape(1, 2)), S_OK);
    // A shape without text gets the animation once, as a whole, even though the pattern was by
    // paragraphs.
    EXPECT_EQ(sequence.count(), 4);
    // Shapes of a master can't be animated, so applying fails.
    EXPECT_EQ(applyPickedUpAnimation(*target.on(1).master()->shapes().item(1)), E_FAIL);
}
