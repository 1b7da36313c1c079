/*
 * Follows one body text on a slide while the colours of its layout and master change. The test
 * first gives the layout a colour of its own, then checks a change that alters nothing, then two
 * real ones inside a single step that is undone.
 */
#include "host/document/textlevels.h"

#include "host/document/design.h"
#include "host/document/small_decks_test.h"
#include "host/package/journal.h"

using drawing::Color;

TEST(TextLevels, giveTheirColoursToTheTextsOfSlides)
{
    const Deck deck = ::deck().slide(LayoutObject);
    SlideBase& layout = *deck.on(1).layout();
    Shape& body = deck.shape(1, 2);
    body.textFrame().textRange().setText("Words");
    const auto shown = [&] { return body.textFrame().textRange().font().color(); };
    edit(deck.presentation(), [&](package::Journal& journal) {
        const pugi::xml_node text = layout.shapes().item(2)->node().child("p:txBody");
        journal.insertXml(journal.ensure(journal.ensure(text, "a:lstStyle"), "a:lvl1pPr"),
                          R"(<a:defRPr><a:solidFill><a:schemeClr val="accent2"/></a:solidFill></a:defRPr>)");
    });
    ASSERT_EQ(shown(), accent(2));
    const QMap<QString, QByteArray> before = partsOf(deck.saved());

    // Each solid fill is written again with the colour it had, and the saved parts must still be
    // equal to those from before.
    const auto keep = [](const Color& color) { return color; };
    EXPECT_EQ(changeTextLevelColors(layout, keep), S_OK);
    EXPECT_EQ(partsOf(deck.saved()), before);

    // Both calls run inside one open step, so a single undo has to bring back the master and the
    // layout together.
    deck.tool().begin();
    EXPECT_EQ(changeTextLevelColors(*deck.on(1).master(), [](const Color&) { return accent(1); }), S_OK);
    EXPECT_EQ(shown(), accent(2)); // the layout is nearer
    EXPECT_EQ(changeTextLevelColors(layout, [](const Color&) { return accent(3); }), S_OK);
    EXPECT_EQ(shown(), accent(3));
    deck.tool().commit("Colours");
    ASSERT_EQ(deck.tool().undo(), S_OK);
    EXPECT_EQ(partsOf(deck.saved()), before);
}
