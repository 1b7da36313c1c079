/*
 * Each case writes a text over a page-sized shape, records the slide in TextContrasts, recolours,
 * and lets keepTextsReadable repair the text. The record has to be made before any recolouring,
 * because the repair judges the new state against it.
 */
#include "zenpando/document/slides/readable/written_texts_test.h"

TEST(ReadableTexts, aSmallVioletNoteDoesntSinkFromGreyIntoNavy)
{
    constexpr QRgb violet = 0xFF8F7FF7, navy = 0xFF1B2747;
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF2B3235)).lastShape();
    Shape& note = write(made, {20, 200}, Color::fromRgb(0xFFB794E6));
    fontOf(note).setSize(13);
    const TextContrasts before(made.on(1));
    fontOf(note).setColor(Color::fromRgb(violet));
    page.setFill(drawing::Fill::solid(Color::fromRgb(navy)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    // The bar hangs on the violet itself, so a note left just as it was set fails here, however
    // well violet does on navy.
    EXPECT_GT(drawing::contrast(seen(note), navy), 1.1f * drawing::contrast(violet, navy));
}

TEST(ReadableTexts, aRedDoesntBecomeAPinkInTheDarkNorAnOrangeABrownInTheLight)
{
    constexpr QRgb white = 0xFFFFFFFF;
    // The first row forces a red to lighten, the second an orange to darken.
    for (const auto& [color, former, next] : {std::tuple(0xFFB9252E, white, night), {0xFFFB8C29, night, white}}) {
        Deck made = deck().slide();
        Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(former)).lastShape();
        Shape& words = write(made, {20, 200}, Color::fromRgb(color));
        const TextContrasts before(made.on(1));
        page.setFill(drawing::Fill::solid(Color::fromRgb(next)));
        ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
        EXPECT_GE(drawing::contrast(seen(words), next), drawing::readableContrast);
        // Contrast alone could be won by washing the colour out; this floor of three quarters
        // catches that.
        EXPECT_GE(chromaOf(seen(words)), 0.75 * chromaOf(color));
    }
}

TEST(ReadableTexts, whiteWordsStayWhiteOnAGreyThatTakesATinge)
{
    constexpr QRgb white = 0xFFFFFFFF;
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFFA0A0A0)).lastShape();
    const Shape& words = write(made, {20, 200}, Color::fromRgb(white));
    const TextContrasts before(made.on(1));
    page.setFill(drawing::Fill::solid(Color::fromRgb(0xFF9EA7A3)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    // White has only about 2.6 to 1 on the old grey and 2.5 on the new, by the WCAG formula, so a
    // weak contrast that hardly changed must not turn the words dark.
    EXPECT_EQ(seen(words), white);
}

TEST(ReadableTexts, aBlueLinkIsWhiteOnABlueCardThatWouldBearBlackAsWell)
{
    constexpr QRgb blue = 0xFF0078D7;
    Deck made = deck().slide();
    Shape& page = made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFFFFFFFF)).lastShape();
    const Shape& link = write(made, {20, 200}, Color::fromRgb(blue));
    const TextContrasts before(made.on(1));
    page.setFill(drawing::Fill::solid(Color::fromRgb(blue)));
    ASSERT_EQ(keepTextsReadable(made.on(1), before), S_OK);
    // On this blue, black reaches about 4.7 to 1 and white 4.5, so taking the greater contrast
    // would give the wrong answer.
    EXPECT_EQ(seen(link), 0xFFFFFFFF);
}
