/*
 * Marks the second of three agenda entries on test slides and expects it to be found again as the
 * current one. The slides differ in what lies behind the words: a strong card each, a pale card
 * each, or one panel for all.
 */
#include "zenpando/theme/template/slide/agenda_entries.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"

#include <gtest/gtest.h>

using drawing::Color;

static void addEntry(Deck& made, int item, float left)
{
    // The box lies within the card that the first test puts at the same height. The second part of
    // the index makes it an entry of its own.
    made.textBox(QString("Part %1").arg(item))
        .at(left, float(100 * item + 20), 250, 30)
        .tagged(TagKey::unitType, "l_t")
        .tagged(TagKey::unitIndex, QString("1_%1").arg(item));
}

TEST(AgendaEntries, theCurrentOneStandsOutOnStrongAndOnQuietCards)
{
    for (const bool areStrong : {true, false}) {
        Deck made = deck().slide();
        for (int item = 1; item <= 3; ++item) {
            // Card and words alternate, so on the slide shape 3 is the second card and shape 4 its
            // text.
            made.shape().at(100, float(100 * item), 300, 80).fill(areStrong ? accent(1) : Color::fromRgb(0xFFF4F4F4));
            addEntry(made, item, 120);
        }
        theme_template::markEntry(made.on(1), "Part 2");
        EXPECT_EQ(theme_template::currentEntryOf(made.on(1)), "Part 2");
        // A strong card gives up its fill, a pale one keeps it. The words end in the accent either
        // way: taken from the card, or set directly.
        EXPECT_EQ(made.shape(1, 3).fill() == made.shape(1, 1).fill(), !areStrong);
        EXPECT_EQ(made.shape(1, 4).textFrame().textRange().font().color(), Color(Color::Accent1));
    }
}

TEST(AgendaEntries, aPanelBehindAllOfThemKeepsItsColour)
{
    Deck made = deck().slide();
    // Reaches from 90 to 450 and so lies under all three headings, which keeps it from being the
    // card of one.
    const Shape& panel = made.shape().at(60, 90, 300, 360).fill(accent(1)).lastShape();
    for (int item = 1; item <= 3; ++item)
        addEntry(made, item, 80);
    theme_template::markEntry(made.on(1), "Part 2");
    EXPECT_EQ(theme_template::currentEntryOf(made.on(1)), "Part 2");
    EXPECT_EQ(panel.fill().color(), accent(1));
}
