/*
 * Checks that words which belong together keep one colour when keepTextsReadable() has to judge
 * parts of them on different grounds. The tests put a sentence or a card across an uneven ground,
 * record a TextContrasts, change the theme or a fill, and then compare the colours of single
 * letters or runs with each other. Where a test needs the result to be legible too, it measures
 * the contrast as well.
 */
#include "zenpando/document/slides/readable_texts.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "zenpando/document/shapes/text_colors.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

// From a bright sky to a dark hill, with specks.
static QImage evening()
{
    // Every fourth column is a brown speck over the whole width. Of the others, those up to 250
    // stay bright and those beyond are dark, so a sentence from 20 to 720 crosses both halves.
    QImage photo = plainImage(QColor(0xD0, 0xB8, 0x80), 960, 100);
    for (int x = 0; x < photo.width(); ++x)
        for (int y = 0; y < photo.height(); ++y)
            if (x > 250 || x % 4 == 0)
                photo.setPixelColor(x, y, x % 4 == 0 ? QColor(0x80, 0x60, 0x38) : QColor(0x50, 0x3C, 0x20));
    return photo;
}

TEST(ReadableSentences, stayInOneColourWhereTheyStoodInOne)
{
    Deck made = deck().slide();
    made.picture(evening()).at(0, 0, 960, 100);
    Shape& words = made.textBox("Four Sundays on patience").at(20, 20, 700, 50).lastShape();
    Font font = words.textFrame().textRange().font();
    font.setSize(28);
    font.setColor(Color::fromRgb(0xFFFFFFFF));
    const TextContrasts before(made.on(1));
    drawing::ThemeColorScheme scheme = made.on(1).colorScheme();
    scheme.setColor(Color::Light1, Color::fromRgb(0xFFF5F7FC));
    scheme.setColor(Color::Dark1, Color::fromRgb(0xFF0F172E));
    ASSERT_EQ(made.on(1).setColorScheme(scheme), S_OK);
    font.setColor(Color(Color::Background1));

    ASSERT_EQ(made.tool().change([&] { return keepTextsReadable(made.on(1), before); }), S_OK);

    const TextRuns runs = textRunsOf(words);
    // Comparing fills, not seen colours, also catches runs that look alike but are set
    // differently.
    EXPECT_TRUE(std::ranges::all_of(runs, [&](const TextRun& run) { return run.fill == runs.front().fill; }));
}

TEST(ReadableSentences, stayInTheirColourInAnotherTextOnAPageThatGetsALittleDarker)
{
    const Color navy = Color::fromRgb(0xFF0F496F);
    const auto write = [&](Deck& made, const QString& first) {
        made.shape().at(0, 0, 960, 540).fill(Color::fromRgb(0xFF58BCDC));
        const TextRange words = made.textBox("Beans for all").at(20, 20, 700, 50).lastShape().textFrame().textRange();
        words.font().setSize(14);
        words.font().setColor(navy);
        words.characters(0, first.size()).font().setBold(true);
        return words;
    };
    // The record comes from one slide and is used on another. That works because texts are known
    // by their words, which are equal on both.
    Deck user = deck().slide(), other = deck().slide();
    write(user, "Beans");
    other.textBox("Dates");
    const TextRange words = write(other, "Beans");
    // The right edge of "Beans " with its blank. The darker shape begins here, so the ground
    // changes inside the sentence, just after the bold word.
    const double end = words.characters(0, 6).boundLeft() + words.characters(0, 6).boundWidth();
    other.shape().at(float(end), 0, 960, 540).fill(Color::fromRgb(0xFF50AECE));
    other.lastShape().lineFormat().setVisible(false);
    // A new shape lies in front of the words, where it would be no ground for them; it has to go
    // below them in the order.
    other.lastShape().setZOrderPosition(2);
    ASSERT_EQ(keepTextsReadable(other.on(1), TextContrasts(user.on(1))), S_OK);
    // The sentence has 13 characters, so 0 and 12 are its first and last, one on either side of
    // the edge.
    for (const int letter : {0, 12})
        EXPECT_EQ(words.characters(letter, 1).font().color().toRgb(), navy.toRgb());
}

TEST(ReadableSentences, aHeadingGoesWithTheSmallWordsOfItsCard)
{
    Deck made = deck().slide();
    Shape& card = made.shape().at(100, 100, 300, 150).fill(Color::fromRgb(0xFF1F5FA8)).lastShape();
    TextRange words = card.textFrame().textRange();
    words.setText("Drying\rA day under heavy books");
    words.font().setColor(Color::fromRgb(0xFFFFFFFF));
    words.font().setSize(12);
    words.characters(0, 6).font().setSize(28);
    const TextContrasts before(made.on(1));

    card.setFill(drawing::Fill::solid(Color::fromRgb(0xFF41A05F)));
    ASSERT_EQ(made.tool().change([&] { return keepTextsReadable(made.on(1), before); }), S_OK);

    // The break is character 6, so the second paragraph starts at 7, and 8 to 12 cover "day" with
    // its blanks.
    EXPECT_EQ(words.characters(0, 6).font().color(), words.characters(8, 5).font().color());
    EXPECT_GE(drawing::contrast(textRunsOf(card).back().fill.color().toRgb(made.on(1).themeAgent().interpreter()),
                                0xFF41A05F),
              drawing::readableContrast);
}

TEST(ReadableSentences, boldWordsGoWithTheOthersAroundThem)
{
    Deck made = deck().slide();
    // The bands meet at 43, so the two paragraphs can lie on different greys. Just the lower band
    // changes, yet the bold "500" and the words after it, in the first paragraph, must still
    // agree.
    made.shape().at(0, 0, 960, 43).fill(Color::fromRgb(0xFF999999));
    Shape& below = made.shape().at(0, 43, 960, 100).fill(Color::fromRgb(0xFF8B8B8B)).lastShape();
    made.textBox("500 each, ten at most\rPaid back over eight years").at(20, 20, 700, 50);
    const TextRange words = made.lastShape().textFrame().textRange();
    words.font().setSize(18);
    words.font().setColor(Color::fromRgb(0xFFFFFFFF));
    words.characters(0, 3).font().setBold(TriTrue);
    const TextContrasts before(made.on(1));

    below.setFill(drawing::Fill::solid(Color::fromRgb(0xFF969696)));
    ASSERT_EQ(made.tool().change([&] { return keepTextsReadable(made.on(1), before); }), S_OK);

    EXPECT_EQ(words.characters(0, 3).font().color(), words.characters(5, 9).font().color());
}
