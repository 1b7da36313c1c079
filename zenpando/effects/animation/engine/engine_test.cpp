/*
 * Builds small decks in memory, applies animations or helpers to them and reads the outcome back.
 * Most timeline checks go through a short string that spells out each effect in playing order;
 * others look at tags, durations, geometry or the pixels of a played slide. A template deck
 * supplies the sample effects and a second deck receives them, so each case starts from fresh
 * slides where earlier effects could disturb it.
 */
#include "zenpando/effects/animation/engine/diagram_animation.h"
#include "zenpando/effects/animation/engine/dynamic_number_tags.h"
#include "zenpando/effects/animation/engine/dynamic_numbers.h"
#include "zenpando/effects/animation/engine/layout_helpers.h"
#include "zenpando/effects/animation/engine/number_tokens.h"
#include "zenpando/effects/animation/engine/sequence_classes.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "host/animation/slideplayer.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace animation;
using BEAUTIFYDOCUMENT::DrawingShapes;

namespace
{

// The list holds bare pointers to the drawings of slide 1, in the order of the slide, so the deck
// has to outlive it.
DrawingShapes shapesOf(const Deck& deck)
{
    DrawingShapes shapes;
    for (Shape* shape : deck.on(1).shapes().range())
        shapes.push_back(&shape->drawing());
    return shapes;
}

// A template with one shape that fades in, and out again.
Deck templateDeck(int effects)
{
    // The leading colons are needed: the variable being declared already hides the function of the
    // same name.
    const Deck deck = ::deck().slide().shape("sample");
    AnimationSequence sequence = deck.on(1).timeline().mainSequence();
    // Sets the limit for the parameter: three effects at most, or the loop would read past the
    // array.
    const EffectClass classes[] = {EffectClass::Entrance, EffectClass::Exit, EffectClass::Entrance};
    for (int i = 0; i < effects; ++i)
        sequence.addEffect(deck.shape(1, 1), EffectType::Fade, classes[i]);
    return deck;
}

// Each effect as its shape's name and what it is: "+" comes, "-" goes, "~" moves; a click begins a new word.
QString played(const AnimationSequence& sequence)
{
    // "a+ b+a-" reads: one click brings a, the next brings b while a goes. An effect that runs
    // with the previous one gets no mark of its own.
    QString text;
    for (const AnimationEffect* effect : sequence.effects()) {
        if (effect->triggerType() == Trigger::OnClick)
            text += ' ';
        if (effect->triggerType() == Trigger::AfterPrevious)
            text += '>';
        text += effect->target()->name();
        text += effect->effectClass() == EffectClass::Entrance ? '+'
                : effect->effectClass() == EffectClass::Exit   ? '-'
                                                               : '~';
    }
    // Drops the blank of a leading click, so a first effect reads the same whether it waits for a
    // click or starts by itself.
    return text.trimmed();
}

} // namespace

// The second column is the number of sample effects, which can change the outcome: class 3 with a
// second, leaving effect takes each shape away again, and with one it only brings them. In "a+
// b+a~ c+a~b~ c~" the shapes already there move at each arrival, and one last click moves c.
TEST(DiagramAnimation, playsEachClassInItsOrder)
{
    const struct {
        AnimationClass animationClass;
        int effects;
        const char* played;
    } cases[] = {
        {1, 1, "a+b+c+"},
        {2, 1, "a+ b+ c+"},
        {3, 2, "a+ b+a- c+b- c-"},
        {3, 1, "a+ b+ c+"}, // nothing to tone down with
        {5, 1, "a+b+c+"},
        {6, 1, "a+ b+a~ c+a~b~ c~"},
        {7, 1, "a+b~c~ b+c~ c+"},
        {26, 1, "a+ b+a~ c+a~b~ c~"},
        {27, 2, "a+ b-c-a~"},
        {28, 1, "a+b+c+"},
        {29, 3, ">a+>b+a~>c+a~b~>c~"},
        {31, 1, "a+ b+ c+"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.animationClass);
        const Deck pattern = templateDeck(one.effects);
        Deck deck = ::deck().slide();
        // The letter sets the place: a starts at 100, b at 200 and c at 300, so shapes 80 wide do
        // not overlap.
        for (const char* name : {"a", "b", "c"})
            deck.shape(name).at(100.f * float(1 + *name - 'a'), 200, 80, 60);
        DrawingShapes shapes = shapesOf(deck);
        ASSERT_EQ(applyDiagramAnimationToShapes(&deck.on(1), &pattern.on(1), one.animationClass, shapes), S_OK);
        EXPECT_EQ(played(deck.on(1).timeline().mainSequence()), one.played);
        // A second one takes the place of the first.
        ASSERT_EQ(applyDiagramAnimationToShapes(&deck.on(1), &pattern.on(1), one.animationClass, shapes), S_OK);
        // Were the first run's effects still there, each would show up twice in the string.
        EXPECT_EQ(played(deck.on(1).timeline().mainSequence()), one.played);
    }
}

// Covers class numbers that give no animation, a template without effects, an empty shape list and
// a missing slide.
TEST(DiagramAnimation, failsWhereNothingCanBeAnimated)
{
    const Deck pattern = templateDeck(1);
    const Deck empty = ::deck().slide().shape("sample");
    const Deck deck = ::deck().slide().shape("a");
    DrawingShapes shapes = shapesOf(deck);
    DrawingShapes none;
    // 27 and 29 do work in the test above, but with two and three sample effects; here the
    // template has just one.
    for (const AnimationClass wrong : {-1, 0, 10, 12, 32, 27, 29})
        EXPECT_TRUE(failed(applyDiagramAnimationClass(&deck.on(1), &pattern.on(1), wrong, shapes))) << wrong;
    EXPECT_TRUE(failed(applyDiagramAnimationClass(&deck.on(1), &empty.on(1), 2, shapes)));
    EXPECT_TRUE(failed(applyDiagramAnimationClass(&deck.on(1), &pattern.on(1), 1, none)));
    EXPECT_TRUE(failed(applyDiagramAnimationClass(nullptr, &pattern.on(1), 1, shapes)));
    // Looked at once for all the calls: a failed one must not leave anything in the main timeline.
    EXPECT_EQ(deck.on(1).timeline().mainSequenceCount(), 0);
}

// The samples stand in the sequence that clicks on the shape start, not in the main one. Each of
// the three shapes gets such a sequence; the one of b recolours b and takes a and c away, all at
// once.
TEST(DiagramAnimation, answersClicksOnShapes)
{
    const Deck pattern = ::deck().slide().shape("sample");
    AnimationSequence sample = pattern.on(1).timeline().sequenceOf(pattern.shape(1, 1));
    sample.addEffect(pattern.shape(1, 1), EffectType::FillColor, EffectClass::Emphasis);
    sample.addEffect(pattern.shape(1, 1), EffectType::Fade, EffectClass::Exit);
    const Deck deck = ::deck().slide().shape("a").shape("b").shape("c");
    DrawingShapes shapes = shapesOf(deck);
    ASSERT_EQ(applyDiagramAnimationToShapes(&deck.on(1), &pattern.on(1), 8, shapes), S_OK);
    EXPECT_EQ(countTimelineSequences(&deck.on(1)), 3);
    EXPECT_EQ(played(getShapeClickSequence(&deck.on(1), shapes[1])), "a-b~c-");
}

// The shapes span 100 to 500, so the middle is 300. After one click a stands there alone; after
// two, both stand at their own places, whose outer edges have the same middle.
TEST(DiagramAnimation, keepsGatheringShapesCentred)
{
    const Deck pattern = templateDeck(1);
    const Deck deck = ::deck().slide().shape("a").at(100, 200, 100, 100).shape("b").at(400, 200, 100, 100);
    DrawingShapes shapes = shapesOf(deck);
    ASSERT_EQ(applyDiagramAnimationToShapes(&deck.on(1), &pattern.on(1), 6, shapes), S_OK);
    SlidePlayer player(deck.on(1));
    const auto seen = [&](int clicks) {
        player.goTo(clicks);
        // The row at 250 is read, halfway down both shapes, which reach from 200 to 300.
        const QImage image = player.picture({960, 540}, 0);
        // The start values are the wrong way round on purpose: a blank row gives (960 + 0) / 2 =
        // 480, which fails both checks instead of passing unnoticed.
        int left = image.width();
        int right = 0;
        for (int x = 0; x < image.width(); ++x)
            if (image.pixel(x, 250) != qRgb(255, 255, 255)) {
                left = qMin(left, x);
                right = qMax(right, x);
            }
        return (left + right) / 2;
    };
    EXPECT_NEAR(seen(1), 300, 2); // alone in the middle of both places
    EXPECT_NEAR(seen(2), 300, 2);
}

// Both ways of clearing must spare an effect marked as a media call, even though its target is the
// very shape whose effects are taken off.
TEST(EffectLists, leaveFilmsAndOtherShapesAlone)
{
    const Deck deck = ::deck().slide().shape("a").shape("b");
    AnimationSequence sequence = getOrCreateSlideAnimationRoot(&deck.on(1));
    // Shape 1 gets effects on both sides of shape 2's, so the removal has to find more than one
    // and leave the one between them.
    for (int number : {1, 2, 1})
        sequence.addEffect(deck.shape(1, number), EffectType::Fade, EffectClass::Entrance);
    AnimationSequence clicked = getShapeClickSequence(&deck.on(1), &deck.shape(1, 2).drawing());
    AnimationEffect* call = clicked.addEffect(deck.shape(1, 1), EffectType::Appear, EffectClass::Entrance);
    deck.tool().change([&] {
        // Written straight into the effect's node, inside a change step: the effect was added as a
        // plain entrance and only this attribute makes it a media call.
        deck.presentation().journal().setAttribute(call->node().child("p:cTn"), "presetClass", "mediacall");
        return S_OK;
    });
    ASSERT_EQ(removeShapeEffectsFromSlide(&deck.on(1), &deck.shape(1, 1).drawing()), S_OK);
    EXPECT_EQ(played(sequence), "b+");
    EXPECT_EQ(clicked.count(), 1);
    ASSERT_EQ(clearSlideTimeline(&deck.on(1)), S_OK);
    EXPECT_EQ(sequence.count(), 0);
    EXPECT_EQ(clicked.count(), 1);
}

// A comma joins digits only in front of a full group of three: "12,500" is one number, "1,2,3" are
// three. A point joins only when a single one can be the decimal sign, so "1.2.3" falls apart, and
// in "1,234.56,78" the comma after the decimals starts a new number.
TEST(NumberTokens, areReadAsPeopleWriteThem)
{
    const struct {
        const char* text;
        QStringList numbers;
    } cases[] = {
        {"Revenue 12,500 units", {"12,500"}}, {"up 35.5%", {"35.5"}},
        {"1,2,3", {"1", "2", "3"}},           {"5, 6.", {"5", "6"}},
        {"1,234.56,78", {"1,234.56", "78"}},  {"1,23.4.5", {"1", "23", "4", "5"}},
        {"1.2.3", {"1", "2", "3"}},           {"none", {}},
    };
    for (const auto& one : cases)
        EXPECT_EQ(scanNumberTokens(one.text), one.numbers) << one.text;
    // The empty piece before the comma is dropped, not returned as an empty string.
    EXPECT_EQ(splitGroupedInteger(",5"), QStringList{"5"});
    EXPECT_EQ(numberValue("1,234.5"), 1234.5);
}

// 30 becomes 30 seconds, 12,500 is held to 9999, and "soon" keeps the 2 seconds that the copied
// effect brings along. The type tag follows from the template's end tag, so it is "4" even for the
// text without a number.
TEST(DynamicNumber, takesItsTimeFromTheText)
{
    const Deck pattern = ::deck().slide().textBox("10").tagged(TagKey::dynamicNumberEnd, "1");
    pattern.on(1).timeline().mainSequence().addEffect(pattern.shape(1, 1), EffectType::Count, EffectClass::Entrance);
    const struct {
        const char* text;
        float seconds;
    } cases[] = {{"30 s", 30}, {"12,500 units", 9999}, {"soon", 2}};
    for (const auto& one : cases) {
        const Deck deck = ::deck().slide().textBox(one.text);
        DrawingShapes shapes = shapesOf(deck);
        ASSERT_EQ(applyDiagramAnimationToShapes(&deck.on(1), &pattern.on(1), 30, shapes), S_OK);
        EXPECT_FLOAT_EQ(deck.on(1).timeline().mainSequence().item(0)->duration(), one.seconds) << one.text;
        EXPECT_EQ(deck.shape(1, 1).tags().value(TagKey::dynamicNumberType), "4");
    }
}

// One paragraph is told narrow or wide by its length, and several of different lengths are mixed.
// Below a title-like first line, tabs make a tree, while leading blanks make an outline.
TEST(ContentKind, tellsListsFromTitles)
{
    const struct {
        const char* text;
        ContentKind kind;
    } cases[] = {
        {"A short line here", ContentKind::NarrowParagraph},
        {"A line that is longer than all the others here", ContentKind::WideParagraph},
        {"one\rtwo\rthree", ContentKind::NarrowPoints},
        {"one\r\ttwo\r\tthree", ContentKind::NarrowTree},
        {"one\rtwo\r  three", ContentKind::NarrowOutline},
        {"one\rtwo that is longer than all the others here", ContentKind::MixedPoints},
    };
    for (const auto& one : cases) {
        const Deck deck = ::deck().slide().textBox(one.text);
        EXPECT_EQ(shapeContentKind(&deck.shape(1, 1)), one.kind) << one.text;
    }
    const Deck deck = ::deck().slide().picture(plainImage(Qt::red)).picture(plainImage(Qt::blue)).textBox("text");
    DrawingShapes shapes = shapesOf(deck);
    EXPECT_EQ(shapeListContentKind(shapes), ListContent::Mixed);
    // Without the text box only the two pictures are left, which turns the answer from mixed to
    // pictures.
    shapes.pop_back();
    EXPECT_EQ(shapeListContentKind(shapes), ListContent::Pictures);
    EXPECT_EQ(animationClassOfStructureCode("1_2_3_2_1"), 4);
    // The code has to match as a whole; a blank in place of the last number finds no class.
    EXPECT_EQ(animationClassOfStructureCode("1_2_3_2 "), noAnimationClass);
}

// Only the middle one of three numbers is replaced, and as a whole: "1_12_2" becomes "1_7_2",
// while the 12 in "1_2_12" stays.
TEST(AnimationTags, giveItemsAnotherNumber)
{
    const struct {
        const char* index;
        const char* renumbered; // null: it is no part of an item
    } cases[] = {{"1_3_2", "1_7_2"}, {"1_12_2", "1_7_2"}, {"1_2_12", "1_7_12"}, {"1_3", nullptr}, {"", nullptr}};
    for (const auto& one : cases) {
        const Deck deck = ::deck().slide().shape();
        Shape& shape = deck.shape(1, 1);
        shape.tags().add(TagKey::unitIndex, one.index);
        // The id carries the same index behind its last star, and the part in front must come
        // through unchanged.
        shape.tags().add(TagKey::unitId, QStringLiteral("id*l_h_t*") + one.index);
        EXPECT_EQ(succeeded(writeUnitIndexTag(&shape.drawing(), 7)), one.renumbered != nullptr) << one.index;
        EXPECT_EQ(succeeded(writeUnitIdTag(&shape.drawing(), 7)), one.renumbered != nullptr) << one.index;
        // Where the write fails, both tags must still hold what they held before.
        EXPECT_EQ(shape.tags().value(TagKey::unitIndex), one.renumbered ? one.renumbered : one.index);
        EXPECT_EQ(shape.tags().value(TagKey::unitId),
                  QStringLiteral("id*l_h_t*") + (one.renumbered ? one.renumbered : one.index));
    }
}

// Two places lie 120 apart. With an even count the new one goes behind: 120 + (220 - 100) = 240.
// The count is then odd, so the next goes in front, past the gap of 20: 0 - 20 - 100 = -120. A
// single place has no gap to copy and gives -100.
TEST(LayoutHelpers, addPlacesInTheRhythmOfARow)
{
    ShapeGeometries places{ShapeGeometry::of({0, 10, 100, 50}), ShapeGeometry::of({120, 10, 100, 50})};
    EXPECT_EQ(geometryAlignmentClass(places), GeometryAlignment::RowCentres);
    ASSERT_EQ(appendGhostItemGeometry(GeometryAlignment::RowCentres, places), S_OK);
    EXPECT_FLOAT_EQ(places.last().left, 240);
    ASSERT_EQ(appendGhostItemGeometry(GeometryAlignment::RowCentres, places), S_OK);
    EXPECT_FLOAT_EQ(places.first().left, -120);
    ShapeGeometries single{ShapeGeometry::of({0, 10, 100, 50})};
    ASSERT_EQ(appendGhostItemGeometry(GeometryAlignment::RowCentres, single), S_OK);
    EXPECT_FLOAT_EQ(single.first().left, -100);
}
