/*
 * Checks that effects which lead a shape back to its own colours follow when those colours change,
 * while effects that end in another colour keep it. Some tests build a ReturningEffects, change
 * the colours and then call renew; others hand the change to recolorWithEffects as a callback. The
 * order counts: the effects have to be taken while the shape still has the colour that they lead
 * back to. The other cases are a text box without words, and words that must stay readable once
 * their ground changes.
 */
#include "zenpando/document/slides/colours/effect_colours.h"

#include "zenpando/document/base/tag_keys.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

// Of two effects on one text the first ends in Accent1 and the second in blue, which is the text's
// own colour when the effects are taken. Once the text turns pale, only the second has to follow.
TEST(EffectColours, shapesReturnToTheColoursThatTheyHaveNow)
{
    const Color blue = Color::fromRgb(0xFF2040C0), pale = Color::fromRgb(0xFFF0F0FF);
    const Deck made = deck().slide().textBox("Soil");
    _Slide& slide = made.on(1);
    Shape& text = made.lastShape();
    AnimationSequence sequence = slide.timeline().mainSequence();
    std::vector<AnimationEffect*> effects;
    for (const Color& color : {Color(Color::Accent1), blue}) {
        effects.push_back(sequence.addEffect(text, animation::EffectType::FontColor, animation::EffectClass::Emphasis));
        ASSERT_EQ(applyEffectColour(effects.back(), TextPart, color), S_OK);
    }
    // The effects were set up before the text became blue. That is early enough, as only the
    // colours at the moment when the next line runs matter.
    text.textFrame().textRange().font().setColor(blue);
    const ReturningEffects before(slide);
    text.textFrame().textRange().font().setColor(pale);

    ASSERT_EQ(before.renew(slide), S_OK);

    // An effect can hold several behaviours, some of them without a colour, so the first one with
    // a colour speaks for the whole effect.
    const auto colorOf = [](AnimationEffect& effect) {
        for (int position = 0; position < effect.count(); ++position)
            if (effect.item(position)->hasColor())
                return effect.item(position)->color();
        return Color();
    };
    EXPECT_EQ(colorOf(*effects[0]), Color(Color::Accent1)) << "it still lights up";
    EXPECT_EQ(colorOf(*effects[1]), pale);
}

// After the change one character of the fourteen has Accent2 and the other thirteen are pale. The
// effect can end in one colour only, so it has to take pale.
TEST(EffectColours, wordsOfSeveralColoursReturnToTheOneOfMostLetters)
{
    const Color blue = Color::fromRgb(0xFF2040C0), pale = Color::fromRgb(0xFFF0F0FF);
    const Deck made = deck().slide().textBox("Soil in spring");
    Shape& text = made.lastShape();
    AnimationEffect* effect = made.on(1).timeline().mainSequence().addEffect(text, animation::EffectType::FontColor,
                                                                             animation::EffectClass::Emphasis);
    ASSERT_EQ(applyEffectColour(effect, TextPart, blue), S_OK);
    text.textFrame().textRange().font().setColor(blue);
    const ReturningEffects before(made.on(1));
    text.textFrame().textRange().font().setColor(pale);
    text.textFrame().textRange().characters(5, 1).font().setColor(Color(Color::Accent2));

    ASSERT_EQ(before.renew(made.on(1)), S_OK);

    for (int position = 0; position < effect->count(); ++position)
        if (effect->item(position)->hasColor())
            EXPECT_EQ(effect->item(position)->color(), pale);
}

// The effect ends in F9F9F9, the first of the card's two gradient colours, and still counts as a
// return. It must then lead to 203060, the first colour of the new gradient, and not to 102040.
TEST(EffectColours, cardsInAGradientReturnToItsFirstColourOfNow)
{
    const auto gradient = [](QRgb from, QRgb to) {
        return drawing::Fill::gradient({{Color::fromRgb(from), 0}, {Color::fromRgb(to), 1}});
    };
    const Deck made = deck().slide().shape();
    Shape& card = made.lastShape();
    card.setFill(gradient(0xFFF9F9F9, 0xFFD9D9D9));
    AnimationEffect* effect = made.on(1).timeline().mainSequence().addEffect(card, animation::EffectType::FillColor,
                                                                             animation::EffectClass::Emphasis);
    ASSERT_EQ(applyEffectColour(effect, FillPart, Color::fromRgb(0xFFF9F9F9)), S_OK);

    ASSERT_EQ(recolorWithEffects({&made.on(1)}, [&] { return card.setFill(gradient(0xFF203060, 0xFF102040)), S_OK; }),
              S_OK);

    EXPECT_EQ(effectFill(*effect), Color::fromRgb(0xFF203060));
}

// With the words deleted there are no letters left whose colours could be counted, yet the blue
// set before must still be found.
TEST(EffectColours, aTextThatWaitsForItsWordsHasTheirColour)
{
    const Color blue = Color::fromRgb(0xFF2040C0);
    const Deck made = deck().slide().textBox("Soil");
    Shape& text = made.lastShape();
    text.textFrame().textRange().font().setColor(blue);
    text.textFrame().textRange().setText("");
    EXPECT_EQ(ownColor(text, TextPart), blue);
}

// A dark rectangle as large as the page is the ground for white words. One effect lights them up
// in pale pink, the other returns them to white. When the page turns white and the words dark,
// pink would hardly show any more, so that effect needs another colour, while the returning one
// must end in the new dark.
TEST(EffectColours, wordsThatLightUpCanBeReadOnAnotherPage)
{
    const TestRuntime runtime;
    testApplication();
    const Color white(Color::Background1), dark(Color::Text1), pale = Color::fromRgb(0xFFFFD0D8);
    Deck made = deck().slide().shape().at(0, 0, 960, 540).fill(dark).textBox("Soil").at(100, 100, 200, 40);
    _Slide& slide = made.on(1);
    Shape &page = made.shape(1, 1), &text = made.lastShape();
    text.tags().add(TagKey::slideAnimationId, "3110630");
    text.textFrame().textRange().font().setColor(white);
    std::vector<AnimationEffect*> effects;
    for (const Color& color : {pale, white}) {
        effects.push_back(slide.timeline().mainSequence().addEffect(text, animation::EffectType::FontColor,
                                                                    animation::EffectClass::Emphasis));
        ASSERT_EQ(applyEffectColour(effects.back(), TextPart, color), S_OK);
    }

    // Ground and words change inside one callback, so that the effects are fitted to the finished
    // look and not to dark words on a dark page.
    ASSERT_EQ(recolorWithEffects({&slide},
                                 [&] {
                                     page.setFill(drawing::Fill::solid(white));
                                     return text.textFrame().textRange().font().setColor(dark);
                                 }),
              S_OK);

    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // Only the contrast is fixed here, not the colour itself. Both colours go through the slide's
    // theme first, since contrast compares plain RGB values.
    EXPECT_GE(drawing::contrast(effects[0]->item(0)->color().toRgb(theme), white.toRgb(theme)),
              drawing::visibleContrast);
    EXPECT_EQ(effects[1]->item(0)->color(), dark);
}
