/*
 * Puts a title and a name on a slide above a row of triangles in its layout, and checks that
 * takeLayout moves both to their layout frames just where the triangles are removed and the two
 * texts had stood out of line.
 */
#include "zenpando/beautify/apply/memory/covers/torn_cover.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/text/textframe.h"

#include <gtest/gtest.h>

TEST(TornCover, takesThePlacesOfItsLayoutWhereOnlyALandscapeHeldItsWords)
{
    enum Change { LandscapeGoes, LandscapeStays, GoesFromWordsInLine };
    for (const Change change : {LandscapeGoes, LandscapeStays, GoesFromWordsInLine}) {
        Deck made = deck().slide(LayoutTitle);
        Shape &title = made.shape(1, 1), &names = made.shape(1, 2);
        title.textFrame().textRange().setText("Harvest");
        title.setFrame({30, 100, 700, 80});
        names.textFrame().textRange().setText("Ann Lee");
        // The left edges are 470 apart, far beyond the 57.6 that areInLine allows on a page 960
        // wide; at 30 they are equal.
        names.setFrame({change == GoesFromWordsInLine ? 30.0 : 500.0, 200, 300, 60});
        for (Shape* text : {&title, &names})
            text->textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        std::vector<Shape*> trees;
        for (int tree = 0; tree < 20; ++tree)
            trees.push_back(made.on(1).layout()->shapes().addShape("triangle", 48 * tree, 400, 40, 120));

        // Made while the triangles still stand, as it must know what is lost later.
        const TornCover before(made.on(1));
        for (Shape* tree : trees)
            if (change != LandscapeStays)
                tree->remove();
        bool isTorn = false;
        ASSERT_EQ(made.tool().change([&] { return isTorn = before.takeLayout(made.on(1)), S_OK; }), S_OK);

        EXPECT_EQ(isTorn, change == LandscapeGoes) << change;
        for (const Shape* text : {&title, &names})
            EXPECT_EQ(text->frame() == text->placeholderSource()->frame(), isTorn) << change;
    }
}
