/*
 * Checks the two directions of the font code: finding the fonts in which a deck is written, and
 * making its texts, tables and charts refer to the theme's fonts. Most decks are built on the spot
 * with boxes in known faces, while the chart tests read a sample talk. Further tests cover what a
 * change of face can upset: list numbers, headings in several scripts, blanks used as spacing,
 * line breaks and colours.
 */
#include "zenpando/theme/template/fonts/theme_fonts.h"

#include "host/document/charttexts.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/charts/chartmodel.h"
#include "host/package/nodes.h"
#include "host/package/package.h"
#include "host/runtime/kdcinfoc.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/heading_face.h"
#include "zenpando/theme/template/fonts/font_extraction.h"

#include <gtest/gtest.h>

namespace
{

struct ThemeFonts : testing::Test {
    ThemeFonts() { testApplication(); }
    // The sink belongs to a shared instance and may refer to a local list of a test, so it has to
    // be taken away when the test ends.
    ~ThemeFonts() override { KDcInfoC::instance()->setSink({}); }

    TestRuntime runtime;
};

Font fontOf(const Shape& shape)
{
    return shape.textFrame().textRange().font();
}

// Adds a box with its own face for both scripts, so "Often" also gives "Often East". The type
// decides how the box is treated: "a" is a title, the default "f" an ordinary text, and types that
// end in "i" are ornaments.
Shape& write(Deck& made, const QString& words, const QString& face, const QString& type = "f")
{
    Shape& shape = made.textBox(words).tagged(TagKey::unitType, type).lastShape();
    fontOf(shape).setName(face);
    fontOf(shape).setEastAsianName(face + " East");
    return shape;
}

} // namespace

// "Often" stands in two boxes with one Latin character each, "Long" in one box with 14, so the
// number of boxes has to win. The "l_h_i" box must not count: with it "Long" would have two
// objects and 15 characters and come first.
TEST_F(ThemeFonts, theSchemeIsWhatMostShapesAreWrittenIn)
{
    Deck made = deck().slide().tagged(TagKey::slideType, "title");
    write(made, "Year", "Cover", "a");
    write(made, "a", "Often");
    write(made, "b 园", "Often");
    write(made, "a far longer text", "Long");
    write(made, "x", "Long", "l_h_i");
    QList<QMap<QString, QString>> events;
    KDcInfoC::instance()->setSink([&](const QString&, const QMap<QString, QString>& fields) { events << fields; });

    ThemeFontExtractInfo info;
    drawing::ThemeFontScheme scheme;
    ASSERT_EQ(extractThemeFontScheme(info, &scheme, &made.presentation(), false), S_OK);

    const drawing::FontCollection own = made.on(1).master()->fontScheme().majorFont();
    EXPECT_EQ(scheme.majorFont().latinFont(), "Cover");
    // "Year" has no character outside ASCII, so this category stays empty and keeps the theme's
    // face. It is the one that lack_number reports below.
    EXPECT_EQ(scheme.majorFont().eastAsianFont(), own.eastAsianFont());
    EXPECT_EQ(scheme.minorFont().latinFont(), "Often");
    EXPECT_EQ(scheme.minorFont().eastAsianFont(), "Often East");
    // The events come as data, time and result, so index 0 holds the counts and index 2 the flags.
    ASSERT_EQ(events.size(), 3);
    EXPECT_EQ(events[0]["latintext_wordcount"], "Long: 14;Often: 2");
    EXPECT_EQ(events[2]["lack_number"], "1");

    // The slide is tagged as a title slide, so its only title is now passed over and both heading
    // fonts stay the theme's.
    ASSERT_EQ(extractThemeFontScheme(info, &scheme, &made.presentation(), true), S_OK);
    EXPECT_EQ(scheme.majorFont(), own);
}

TEST_F(ThemeFonts, textsFollowTheThemeButOrnamentsAndSignsKeepTheirFaces)
{
    Deck made = deck().slide();
    const Shape& title = write(made, "Year", "Own", "a");
    const Shape& body = write(made, "angle a", "Own");
    // Position 6, counted from 0, is the last "a". It becomes a run of its own whose Symbol face
    // must survive, or the letter would replace the sign.
    body.textFrame().textRange().characters(6, 1).font().setName("Symbol");
    const Shape& ornament = write(made, "*", "Own", "i");
    Shape& number = write(made, "1", "Own", "l_h_i");
    // The subtype makes the difference: with "d" a unit that ends in "_i" is an item's number and
    // follows the theme, while the ornament above keeps its face.
    number.tags().add(TagKey::unitSubType, "d");
    // The third row shows that the fonts are applied to the whole table, although counting reads
    // only two rows.
    Shape& cell = *made.on(1).shapes().addTable(3, 1, 0, 0, 100, 90)->table()->cell(3, 1);
    cell.textFrame().textRange().setText("Sum");
    fontOf(cell).setName("Own");
    const Shape& elsewhere = write(made.slide(), "Next", "Own");

    // Index 0 is the first slide, so the box on the second one must keep its face.
    ASSERT_EQ(applyThemeFontsToSlides(made.presentation(), {0}), S_OK);

    EXPECT_EQ(fontOf(title).themeReference(Font::Latin), Font::MajorFont);
    EXPECT_EQ(fontOf(title).themeReference(Font::EastAsian), Font::MajorFont);
    EXPECT_EQ(body.textFrame().textRange().run(1).font().themeReference(Font::Latin), Font::MinorFont);
    EXPECT_EQ(body.textFrame().textRange().run(2).font().name(), "Symbol");
    EXPECT_EQ(fontOf(number).themeReference(Font::Latin), Font::MinorFont);
    EXPECT_EQ(fontOf(cell).themeReference(Font::Latin), Font::MinorFont);
    EXPECT_EQ(fontOf(ornament).name(), "Own");
    EXPECT_EQ(fontOf(elsewhere).name(), "Own");
}

TEST_F(ThemeFonts, numbersOfAListAreWrittenLikeIt)
{
    Deck made = deck().slide();
    const Shape& steps = write(made, "Restart\rCall us", "Own");
    steps.textFrame().textRange().paragraphFormat().setBulletKind(BulletNumbered);
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.put(text::BulletFont, QStringLiteral("Own"));
    steps.drawing().textBody()->apply(look, 0, -1);
    ASSERT_EQ(applyThemeFontsToSlides(made.presentation(), {0}), S_OK);
    // "Restart" and the break take positions 0 to 7, so 10 lies in the second paragraph.
    EXPECT_EQ(steps.drawing().textBody()->paragraphProperties(10).get(text::BulletFontFollows), 1);
}

TEST_F(ThemeFonts, aTitleIsWrittenInOneFace)
{
    // Caladea is the heading font and Carlito the text font. A title with Cyrillic words is
    // expected to turn the heading font into Carlito, while a single Cyrillic letter is not enough
    // for that.
    const struct {
        const char* title;
        const char* face;
    } cases[] = {{"The map of 2300 years", "Caladea"}, {"2300 лет на карте", "Carlito"}, {"Area by П", "Caladea"}};
    for (const auto& [title, face] : cases) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.shape(1, 1).textFrame().textRange().setText(title);
        _Master& design = *made.on(1).master();
        drawing::ThemeFontScheme scheme = design.fontScheme();
        drawing::FontCollection fonts = scheme.majorFont();
        // One collection serves both fonts, so they differ in nothing but the Latin face.
        fonts.setLatinFont("Carlito");
        scheme.setMinorFont(fonts);
        fonts.setLatinFont("Caladea");
        scheme.setMajorFont(fonts);
        ASSERT_EQ(design.setFontScheme(scheme), S_OK);
        ASSERT_EQ(BEAUTIFYDOCUMENT::completeHeadingFaces({&design}, made.presentation()), S_OK);
        EXPECT_EQ(design.fontScheme().majorFont().latinFont(), face) << title;
    }
}

// Eight blanks push "Sum" to position 8. The distance from the first blank to the "S" is measured
// before and after the change and may differ by at most 1.
TEST_F(ThemeFonts, blanksThatHoldWordsApartStayAsWide)
{
    for (const bool isOneRun : {false, true}) {
        Deck made = deck().slide();
        const TextRange text = write(made, "        Sum", "DejaVu Sans").textFrame().textRange();
        // Bold letters split the text into a run of blanks and a run of letters. Otherwise both
        // stand in one run, and each case has to keep the width.
        text.characters(8, 3).font().setBold(isOneRun ? TriFalse : TriTrue);
        const auto way = [&] { return text.characters(8, 3).boundLeft() - text.characters(0, 1).boundLeft(); };
        const float before = way();

        ASSERT_EQ(applyThemeFontsToSlides(made.presentation(), {}), S_OK);

        EXPECT_EQ(text.characters(8, 3).font().themeReference(Font::Latin), Font::MinorFont);
        EXPECT_NEAR(way(), before, 1);
    }
}

// The second line stands on a white card in the page's background colour. In the theme's font the
// text fits on one line, so that word moves up onto the bare page, where it needs the text colour
// to be seen.
TEST_F(ThemeFonts, aWordThatComesUpFromACardIsReadOnThePage)
{
    Deck made = deck().slide();
    made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
    made.shape().at(0, 46, 400, 200).fill(drawing::Color::fromRgb(0xFFFFFFFF));
    Shape& label = write(made, "policies/cache", "DejaVu Sans");
    label.setFrame({20, 20, 140, 60});
    const TextRange text = label.textFrame().textRange();
    text.font().setSize(18);
    // Without two lines at the start no word could move, and the test would prove nothing.
    ASSERT_EQ(text.lineCount(), 2);
    text.line(2).font().setColor(drawing::Color(drawing::Color::Background1));

    ASSERT_EQ(made.tool().change([&] { return followThemeFonts({&made.on(1)}); }), S_OK);

    ASSERT_EQ(text.lineCount(), 1);
    EXPECT_EQ(text.characters(text.length() - 1, 1).font().color().getScheme(), drawing::Color::Text1);
}

TEST_F(ThemeFonts, aChartTakesThemToo)
{
    const Deck talk = deckFrom(readFile(sampleTalk()));
    ASSERT_EQ(applyThemeFonts(talk.presentation(), false), S_OK);

    // Reads the chart from the saved deck, so the fonts must have reached the file and not just
    // the objects in memory.
    const Deck again = talk.reopened();
    const ShapeRange shapes = again.on(11).shapes().range();
    const auto chart = std::ranges::find(shapes, int(TriTrue), &Shape::hasChart);
    ASSERT_NE(chart, shapes.end());
    const charttexts::Fonts fonts = charttexts::statedFonts(**chart, charttexts::Element::Area);
    EXPECT_EQ(fonts.eastAsian, "+mn-ea");
    // The Latin entry holds the name of the East Asian face itself, not a reference to it.
    EXPECT_EQ(fonts.latin, again.on(1).master()->fontScheme().minorFont().eastAsianFont());
}

// Puts a typographic apostrophe into a chart value. With no ideograph in the chart, the labels
// must stay with the theme's Latin font instead of taking the East Asian face.
TEST_F(ThemeFonts, noWordOfAChartIsTornByAWideApostrophe)
{
    const Deck talk = deckFrom(readFile(sampleTalk()));
    const ShapeRange shapes = talk.on(11).shapes().range();
    const auto chart = std::ranges::find(shapes, int(TriTrue), &Shape::hasChart);
    ASSERT_NE(chart, shapes.end());
    package::findNamed(chart::partOf(**chart)->root(), "c:v").front().text().set("The farm\u2019s shop");
    ASSERT_EQ(applyThemeFonts(talk.presentation(), false), S_OK);
    EXPECT_EQ(charttexts::statedFonts(**chart, charttexts::Element::Area).latin, "+mn-lt");
}
