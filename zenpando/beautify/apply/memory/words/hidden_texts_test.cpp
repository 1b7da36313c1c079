/*
 * Checks which words and pictures count as hidden, and what is then done with them. The first test
 * calls removeHiddenCopies on a text below a card. The others make a HiddenTexts, change the slide
 * and call keep within the same step: words that were only crossed by others must stay in front,
 * while a covered picture must become invisible.
 */
#include "zenpando/beautify/apply/memory/words/hidden_texts.h"

#include "host/animation/timeline.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(HiddenTexts, aCopyBelowTheWordsInSightGoes)
{
    const TestRuntime runtime;
    testApplication();
    // A slide starts with three shapes, the lower text, the card and the upper text, so a count of
    // 2 means that the lower text has gone. It stays if the card is animated, if the upper text
    // doesn't say it, or if it is only part of a word there, as "Ann" is of "Anna".
    const struct {
        const char* below;
        bool isUncovered; // at a click
        int count;
    } cases[] = {{"Anna, Ben and Carl", false, 2},
                 {"Anna, Ben and Carl", true, 3},
                 {"A forgotten note", false, 3},
                 {"Ann", false, 3}};
    for (const auto& [below, isUncovered, count] : cases) {
        Deck made = deck().slide(LayoutBlank);
        made.textBox(below).at(100, 300, 300, 40);
        Shape& card = made.shape().at(90, 290, 400, 60).fill(accent(1)).lastShape();
        if (isUncovered)
            made.on(1).timeline().mainSequence().addEffect(card, animation::EffectType::Fade,
                                                           animation::EffectClass::Exit);
        made.textBox("Members: Anna, Ben and Carl").at(100, 300, 380, 40);
        ASSERT_EQ(made.tool().change([&] { return removeHiddenCopies(made.on(1)); }), S_OK);
        EXPECT_EQ(made.on(1).shapes().count(), count) << below;
    }
}

TEST(HiddenTexts, wordsWhoseFeetOthersCrossStayInSight)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    Shape& title = made.textBox("Harvest").at(100, 100, 300, 60).lastShape();
    Shape& below = made.textBox("Beans in July and peas").at(100, 115, 400, 60).lastShape();
    // Made while only the second text, from 115 to 175, crosses the title, from 100 to 160. The
    // band that covers both comes later, so the title must not be taken for hidden and moved back
    // behind it.
    const HiddenTexts hidden(made.on(1));
    const Shape& band = made.shape().at(0, 0, 960, 200).fill(accent(1)).lastShape();
    ASSERT_EQ(made.tool().change([&] {
        below.setFrame({100, 300, 400, 60});
        const HRESULT code = title.zOrder(Shape::ToFront);
        hidden.keep(made.on(1));
        return code;
    }),
              S_OK);
    EXPECT_GT(title.zOrderPosition(), band.zOrderPosition());
}

TEST(HiddenTexts, aPictureStaysOutOfSightWhenTheGroundOnItGoes)
{
    const TestRuntime runtime;
    testApplication();
    // Only the upright picture below a rectangle is hidden. An ellipse as large as the slide
    // leaves open the corner where the picture lies.
    const struct {
        const char* ground;
        float turned;
        bool isHidden;
    } cases[] = {{"rect", 0, true}, {"ellipse", 0, false}, {"rect", 90, false}};
    for (const auto& [ground, turned, isHidden] : cases) {
        Deck made = deck().slide(LayoutBlank).picture(plainImage(Qt::red)).at(10, 10, 400, 50);
        Shape& below = made.lastShape();
        // Turned by 90 degrees about its middle at 210, 35, the picture reaches from -165 to 235
        // in height and so sticks out above the ground.
        below.setRotation(turned); // then it looks out
        made.picture(plainImage(Qt::blue)).at(0, 0, 960, 540);
        made.lastShape().drawing().setGeometry(drawing::Geometry2D(QByteArray(ground)));
        const HiddenTexts hidden(made.on(1));

        ASSERT_EQ(made.tool().change([&] {
            const HRESULT code = made.lastShape().remove();
            hidden.keep(made.on(1));
            return code;
        }),
                  S_OK);

        EXPECT_EQ(below.visible() == TriFalse, isHidden) << ground << turned;
    }
}
