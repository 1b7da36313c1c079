/*
 * Checks the player by what its pictures show: how many pixels are dark, where the middle of the
 * drawn area lies, or whether the picture equals the one paintSlide draws without effects.
 * Pictures have one pixel for each point, so expected positions read like slide coordinates. Tests
 * build a small deck, add effects through its timeline and ask for a click and a time, either from
 * pictureOfEffects or from a player that they click themselves. Formulas and running numbers are
 * tested directly.
 */
#include "host/animation/slideplayer.h"

#include "host/animation/formula.h"
#include "host/animation/runningnumber.h"
#include "host/animation/timeline.h"
#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace animation;

namespace
{

constexpr QSize pixels(960, 540); // one for each point

// The middle of what isn't white; null when all is.
QPointF middleOf(const QImage& image)
{
    // Greys from 200 up count as white, so faint edges don't widen the area.
    QRect area;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (qGray(image.pixel(x, y)) < 200)
                area |= QRect(x, y, 1, 1);
    // QRectF keeps halves and counts the full width: pixels 100 to 199 have their middle at 150,
    // where QRect would round to 149.
    return area.isNull() ? QPointF() : QRectF(area).center();
}

int darkPixels(const QImage& image)
{
    int count = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            count += qGray(image.pixel(x, y)) < 128;
    return count;
}

// Covers 10000 pixels when it is drawn in full.
Deck blackSquare(float left, float top)
{
    return deck().slide().shape("square").at(left, top, 100, 100).fill(drawing::Color::fromRgb(0));
}

AnimationEffect* add(const Deck& deck, EffectType type, EffectClass effectClass, Trigger trigger = Trigger::OnClick)
{
    AnimationEffect* effect = deck.on(1).timeline().mainSequence().addEffect(deck.shape(1, 1), type, effectClass);
    EXPECT_TRUE(effect);
    // Set after the effect is in the sequence, because addEffect always makes one that waits for a
    // click.
    effect->setTriggerType(trigger);
    return effect;
}

void expectNear(const QPointF& found, const QPointF& expected)
{
    EXPECT_NEAR(found.x(), expected.x(), 1.5);
    EXPECT_NEAR(found.y(), expected.y(), 1.5);
}

} // namespace

TEST(Formula, isReadAsPeopleWriteIt)
{
    // With $ at a quarter, sin(2*pi*$) is the sine of a quarter turn, so 1.
    const QHash<QString, double> values{{"#ppt_x", 0.5}, {"ppt_w", 0.2}, {"$", 0.25}};
    const struct {
        const char* text;
        std::optional<double> value;
    } cases[] = {
        {"#ppt_x+0.25", 0.75},
        {"#ppt_x+-0.25", 0.25},
        {"2/3*ppt_w", 0.2 * 2 / 3},
        {"1-2^3*(ppt_w+1.5e-05)", 1 - 8 * 0.200015},
        {"sin(2*pi*$)", 1},
        {"max(1, 2)-min(1,2)", 1},
        {"", {}},
        {"visible", {}},
        {"1+", {}},
        {"(1", {}},
        {"1/0", {}},
        {"1 2", {}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.text);
        const std::optional<double> found = evaluate(one.text, values);
        // Text that can't be read and a division by zero both give no value, rather than 0 or
        // infinity.
        ASSERT_EQ(found.has_value(), one.value.has_value());
        if (found)
            EXPECT_NEAR(*found, *one.value, 1e-9);
    }
    // Nesting this deep must be refused before recursion could use up the stack. The row of minus
    // signs is refused too, although a number ends it.
    EXPECT_FALSE(evaluate(QString(100000, '('), {}));
    EXPECT_FALSE(evaluate(QString(100000, '-') + '1', {}));
}

TEST(SlidePlayer, showsNothingOfAShapeBeforeItsClickAndAllOfItAfterwards)
{
    const Deck deck = blackSquare(100, 100);
    add(deck, EffectType::Wipe, EffectClass::Entrance)->setDirection(Direction::Left);
    _Slide& slide = deck.on(1);
    EXPECT_EQ(darkPixels(pictureOfEffects(slide, 0, 0, pixels)), 0);
    // The wipe takes 500 ms. At 250 the left half is there, 50 by 100 pixels, with its middle at
    // 100 + 25 = 125.
    const int half = darkPixels(pictureOfEffects(slide, 1, 250, pixels));
    EXPECT_NEAR(half, 5000, 300);
    expectNear(middleOf(pictureOfEffects(slide, 1, 250, pixels)), {125, 150});
    EXPECT_EQ(pictureOfEffects(slide, 1, 500, pixels), drawing::paintSlide(slide, pixels));
}

TEST(SlidePlayer, movesFromWhereEarlierEffectsLeftTheShape)
{
    const Deck deck = blackSquare(100, 100);
    for (int step = 0; step < 2; ++step) {
        AnimationEffect* effect = add(deck, EffectType::PathLeft, EffectClass::Path);
        // The preset's own first behaviour makes room for one whose end is a formula.
        effect->removeItem(0);
        AnimationBehaviour* move = effect->insertProperty(0);
        move->setProperty(Property::X);
        move->setDuration(1);
        move->appendPoint(0, "ppt_x");
        // The name is read with and without the number sign. A quarter of the slide's width is 240
        // pixels.
        move->appendPoint(1, step == 0 ? "#ppt_x+0.25" : "ppt_x+0.25");
        effect->setFirstSwitch(false);
        effect->setSecondSwitch(false);
    }
    _Slide& slide = deck.on(1);
    expectNear(middleOf(pictureOfEffects(slide, 0, 0, pixels)), {150, 150});
    expectNear(middleOf(pictureOfEffects(slide, 1, 500, pixels)), {270, 150});
    // At the start of the second move the square stands at 150 + 240 = 390. The same formula then
    // leads to 630, as it starts from the place reached and not from the one in the document.
    expectNear(middleOf(pictureOfEffects(slide, 2, 0, pixels)), {390, 150});
    expectNear(middleOf(pictureOfEffects(slide, 2, 1000, pixels)), {630, 150});
}

TEST(SlidePlayer, bringsShapesFromBesideTheSlide)
{
    // The top edge lies on the bottom edge of the slide, so nothing of the square shows at first.
    // The path lifts it by half the height, 270 pixels, and its middle goes from 590 to 320.
    const Deck deck = blackSquare(100, 540);
    AnimationEffect* effect = add(deck, EffectType::PathUp, EffectClass::Path);
    ASSERT_EQ(effect->item(0)->setPath("M 0 0 L 0 -0.5 E"), S_OK);
    EXPECT_EQ(darkPixels(pictureOfEffects(deck.on(1), 0, 0, pixels)), 0);
    // One millisecond before the end and at the end the place must agree, so that the shape
    // doesn't jump when it comes to rest.
    expectNear(middleOf(pictureOfEffects(deck.on(1), 1, 1999, pixels)), {150, 320});
    expectNear(middleOf(pictureOfEffects(deck.on(1), 1, 2000, pixels)), {150, 320});
}

TEST(SlidePlayer, goesOnWithEachClickAndBackAgain)
{
    const Deck deck = blackSquare(100, 100);
    add(deck, EffectType::Fade, EffectClass::Entrance, Trigger::AfterPrevious); // starts with the slide
    add(deck, EffectType::Fade, EffectClass::Exit);
    SlidePlayer player(deck.on(1));
    // The first effect starts with the slide and needs no click, which leaves the exit.
    EXPECT_EQ(player.clickCount(), 1);
    EXPECT_TRUE(player.isMoving(100));
    EXPECT_TRUE(player.next(100)); // ends the one that runs
    EXPECT_FALSE(player.isMoving(100));
    EXPECT_EQ(darkPixels(player.picture(pixels, 100)), 10000);
    // The exit begins at 200 and takes 500 ms, so by 800 the square is gone.
    EXPECT_TRUE(player.next(200));
    EXPECT_EQ(darkPixels(player.picture(pixels, 800)), 0);
    EXPECT_FALSE(player.next(800));
    // Back at no clicks, the effect that starts with the slide has ended instead of running again,
    // so the square is there in full.
    EXPECT_TRUE(player.back());
    EXPECT_EQ(darkPixels(player.picture(pixels, 800)), 10000);
    EXPECT_FALSE(player.back());
}

TEST(SlidePlayer, playsWhatAClickOnAShapeStarts)
{
    const Deck deck = blackSquare(100, 100);
    AnimationSequence clicked = deck.on(1).timeline().sequenceOf(deck.shape(1, 1));
    AnimationEffect* colour = clicked.addEffect(deck.shape(1, 1), EffectType::FillColor, EffectClass::Emphasis);
    ASSERT_EQ(colour->item(0)->setColor(drawing::Color::fromRgb(0xff0000)), S_OK);
    SlidePlayer player(deck.on(1));
    // What a click on a shape starts isn't counted among the clicks of the slide.
    EXPECT_EQ(player.clickCount(), 0);
    EXPECT_FALSE(player.clickOn({0.9, 0.9}, 0));
    // Points are in parts of the slide; this is the middle of the square.
    ASSERT_TRUE(player.clickOn({150.0 / 960, 150.0 / 540}, 0));
    EXPECT_EQ(player.picture(pixels, 2000).pixel(150, 150), qRgb(255, 0, 0));
}

TEST(SlidePlayer, showsAFillOnlyWhileItIsSwitchedOn)
{
    const Deck deck = blackSquare(100, 100);
    AnimationEffect* colour = add(deck, EffectType::FillColor, EffectClass::Emphasis);
    ASSERT_EQ(colour->item(0)->setColor(drawing::Color::fromRgb(0xff0000)), S_OK);
    AnimationBehaviour* fill = nullptr;
    for (int i = 0; i < colour->count(); ++i)
        if (colour->item(i)->property() == Property::FillShown)
            fill = colour->item(i);
        else
            EXPECT_EQ(colour->item(i)->setSwitch(false), E_NOTIMPL) << i;
    ASSERT_TRUE(fill);
    // Going off again after on shows that the switch works both ways. Off gives white: the square
    // then has no fill, not its former black one.
    for (const bool isOn : {false, true, false}) {
        ASSERT_EQ(fill->setSwitch(isOn), S_OK);
        EXPECT_EQ(fill->isOn(), isOn);
        const QImage picture = pictureOfEffects(deck.on(1), 1, 3000, pixels);
        EXPECT_EQ(picture.pixel(150, 150), isOn ? qRgb(255, 0, 0) : qRgb(255, 255, 255));
    }
}

TEST(SlidePlayer, bringsParagraphsOneByOne)
{
    Deck deck = ::deck().slide().textBox("first\rsecond").at(100, 100, 300, 80);
    AnimationEffect* pattern = add(deck, EffectType::Appear, EffectClass::Entrance);
    // Aims the effect at the first paragraph alone, counted from 0. That makes it a pattern by
    // paragraphs, which applying spreads over both of them.
    deck.tool().change([&] {
        for (pugi::xml_node target : targetsIn(pattern->node()))
            deck.presentation().journal().insertXml(target, "<p:txEl><p:pRg st=\"0\" end=\"0\"/></p:txEl>");
        return S_OK;
    });
    ASSERT_EQ(pickUpAnimation(deck.shape(1, 1)), S_OK);
    // The pattern goes before the animation is applied, so only the spread effects are left to
    // play.
    ASSERT_EQ(deck.on(1).timeline().mainSequence().remove(*pattern), S_OK);
    ASSERT_EQ(applyPickedUpAnimation(deck.shape(1, 1)), S_OK);
    _Slide& slide = deck.on(1);
    EXPECT_EQ(darkPixels(pictureOfEffects(slide, 0, 0, pixels)), 0);
    const QImage first = pictureOfEffects(slide, 1, 10, pixels);
    const QImage both = pictureOfEffects(slide, 2, 10, pixels);
    EXPECT_GT(darkPixels(first), 20);
    EXPECT_GT(darkPixels(both), darkPixels(first) + 20);
    EXPECT_LT(middleOf(first).y(), middleOf(both).y());
    EXPECT_EQ(both, drawing::paintSlide(slide, pixels));
}

TEST(SlidePlayer, countsUpToTheNumberAsItIsWritten)
{
    Deck deck = ::deck().slide().textBox("about 1,250.5 km");
    RunningNumber number(deck.shape(1, 1));
    EXPECT_EQ(number.textAt(1), "1,250.5");
    // Half of 1250.5 is 625.25, and the text keeps the one decimal that the number was written
    // with.
    EXPECT_EQ(number.textAt(0.5), "625.3"); // 625.25
    EXPECT_EQ(number.textAt(0), "0.0");
    // A comma belongs to the number only where it separates thousands: one digit after it is too
    // few, and four digits before it are too many.
    EXPECT_EQ(firstNumber("1,2 and 3").text, "1");
    EXPECT_EQ(firstNumber("in 2024,500 of").text, "2024");
    EXPECT_TRUE(firstNumber("none").text.isNull());

    add(deck, EffectType::Count, EffectClass::Entrance);
    _Slide& slide = deck.on(1);
    const quint64 revision = slide.revision();
    EXPECT_EQ(darkPixels(pictureOfEffects(slide, 0, 0, pixels)), 0);
    EXPECT_NE(pictureOfEffects(slide, 1, 1000, pixels), drawing::paintSlide(slide, pixels));
    EXPECT_EQ(pictureOfEffects(slide, 1, 2000, pixels), drawing::paintSlide(slide, pixels));
    // The pictures show other text on the way, yet the slide itself must not have been edited.
    EXPECT_EQ(slide.revision(), revision);
}

TEST(SlidePlayer, needsNoClicksInAPreview)
{
    const Deck deck = blackSquare(100, 100);
    add(deck, EffectType::Count, EffectClass::Entrance)->setDuration(9999);
    add(deck, EffectType::Fade, EffectClass::Exit);
    SlidePlayer player(deck.on(1), SlidePlayer::AtOnce);
    // The 9999 seconds shrink to 5000 ms, and the fade adds its 500.
    EXPECT_DOUBLE_EQ(player.end(), 5500);
    EXPECT_EQ(darkPixels(player.picture(pixels, 4000)), 10000);
    EXPECT_EQ(darkPixels(player.picture(pixels, 5500)), 0);
}
