// Colours of diagrams on record, and the way their items run.
#include "zenpando/document/scheme_color_tags.h"
#include "zenpando/document/slide_kinds.h"
#include "zenpando/document/tag_keys.h"
#include "zenpando/document/theme_colors.h"

#include "host/document/fillformat.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace
{

// Adds a shape that passes as a unit of a diagram: flag, type, index and the one group code that
// the units here share. Returns the deck, so that fill, text and place can be chained on.
Deck& unit(Deck& deck, const QString& type, const QString& index = "1_1_1")
{
    return deck.shape()
        .tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue)
        .tagged(TagKey::unitType, type)
        .tagged(TagKey::unitIndex, index)
        .tagged(TagKey::diagramGroupCode, "l1-1");
}

// Reads from the first slide; shapes count from 1 in the order they were added, and a tag that
// wasn't written reads as empty.
QString tag(const Deck& deck, int shape, const char* name)
{
    return deck.shape(1, shape).tags().value(QLatin1String("OVO_VQ_UNIT_") + QLatin1String(name));
}

} // namespace

TEST(SchemeColorTags, firstRolesOfThemeColorsStayOnRecord)
{
    testApplication();
    Deck one = deck().slide();
    unit(one, "l_h_f").fill(accent(2)).text("Text");
    one.lastShape().lineFormat().setForeColor(accent(3));
    unit(one, "l_h_f").fill(Color::fromRgb(0xFF123456));
    unit(one, "l_h_f");
    // Of the three stops the middle one is expected on record: index 6, as for the plain accent 2
    // of the first shape, while the type stays empty.
    one.lastShape().setFill(Fill::gradient({{accent(1), 0}, {accent(2), 0.5}, {Color::fromRgb(0xFF000000), 1}}));
    unit(one, "l").fill(accent(1)); // the diagram itself
    one.shape().fill(accent(1));    // the user's own

    recordSlideSchemeColors(&one.on(1));
    EXPECT_EQ(tag(one, 1, "FILL_TYPE"), "1");
    EXPECT_EQ(tag(one, 1, "FILL_FORE_SCHEMECOLOR_INDEX"), "6");
    EXPECT_EQ(tag(one, 1, "LINE_FILL_TYPE"), "2");
    EXPECT_EQ(tag(one, 1, "LINE_FORE_SCHEMECOLOR_INDEX"), "7");
    EXPECT_EQ(tag(one, 1, "TEXT_FILL_TYPE"), "1");
    EXPECT_EQ(tag(one, 2, "FILL_TYPE"), "");
    EXPECT_EQ(tag(one, 3, "FILL_TYPE"), "");
    EXPECT_EQ(tag(one, 3, "FILL_FORE_SCHEMECOLOR_INDEX"), "6");
    EXPECT_EQ(tag(one, 4, "FILL_TYPE"), "");
    EXPECT_EQ(one.shape(1, 5).tags().count(), 0);

    // Accent 2 went on record as 6 and accent 3 as 7, so accent 5 would be 9. The second pass must
    // leave the 6, as what is already written stays.
    one.shape(1, 1).fillFormat().setForeColor(accent(5));
    recordSlideSchemeColors(&one.on(1));
    EXPECT_EQ(tag(one, 1, "FILL_FORE_SCHEMECOLOR_INDEX"), "6");
    recordSlideSchemeColors(nullptr);
}

TEST(SchemeColorTags, itemsRunAsideOrDown)
{
    testApplication();
    // With no item or a single one there is no direction to see, and side by side is the answer. A
    // shift of 10 beside steps of 100 doesn't matter, and a diagonal counts as side by side too.
    const struct {
        QVector<QPointF> places;
        ItemArrangement arrangement;
    } cases[] = {{{}, SideBySide},
                 {{{0, 0}}, SideBySide},
                 {{{0, 0}, {100, 0}, {200, 10}}, SideBySide},
                 {{{0, 0}, {0, 100}, {0, 200}}, OneBelowTheOther},
                 {{{0, 0}, {100, 100}}, SideBySide}};
    for (const auto& one : cases) {
        Deck made = deck().slide();
        made.tagged(TagKey::slideItemCount, QString::number(one.places.size()));
        made.tagged(TagKey::diagramGroupCode, "l1-1");
        for (int i = 0; i < one.places.size(); ++i)
            unit(made, "l_h_f", QString("1_%1_1").arg(i + 1)).at(one.places[i].x(), one.places[i].y(), 50, 50);
        EXPECT_EQ(itemArrangement(&made.on(1)), one.arrangement) << one.places.size();
    }
    EXPECT_EQ(itemArrangement(nullptr), SideBySide);
}

TEST(SchemeColorTags, themesTellTheirColors)
{
    testApplication();
    Deck one = deck().slide();
    const QStringList all = themeColorNames(&one.on(1));
    EXPECT_EQ(all.size(), 12);
    // The accents are the six names after the first four, at 4 to 9 counted from 0.
    EXPECT_EQ(accentColorNames(&one.presentation()), all.mid(4, 6));
    // A deck to which no slide was added has no names to give.
    EXPECT_TRUE(accentColorNames(&deck().presentation()).isEmpty());
}
