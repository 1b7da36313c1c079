/*
 * Builds small decks, runs PageKindMapping over them and compares the tags, texts and records that
 * result. Two tests send tables of one-slide decks through analyse with finalise set; the third
 * mixes slides that get a record with slides that do not. Each case makes its own deck, since
 * analyse changes the slides.
 */
#include "host/document/shape.h"
#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/template/pages/pagekindmapping.h"

#include <gtest/gtest.h>

namespace
{

Deck slideOfKind(const QString& kind)
{
    return deck().slide().tagged(TagKey::slideType, kind);
}

void addText(Deck& made, const QString& text, float size, const QRectF& frame, const QString& unitType = "f")
{
    made.textBox(text).at(frame.x(), frame.y(), frame.width(), frame.height()).tagged(TagKey::unitType, unitType);
    made.lastShape().textFrame().textRange().font().setSize(size);
}

TEST(Pages, textsGetTheRolesThatTheyShow)
{
    // A label needs a blank or a colon after it, so the name in the second case stays unmarked.
    // Other cases sit on or beyond a limit: 24 points make a title, 28 are too few for an agenda's
    // heading, and 60 letters are too many for a title. The last one shows that a slide of kind
    // "text" is left as it is.
    const struct {
        QString kind;
        QString text;
        float size;
        QString before;
        QString after;
    } cases[] = {{"title", "演讲人：张三", 14, "f", "f/b"},
                 {"title", "演讲人张三", 14, "f", "f/"},
                 {"endPage", "设计部小组", 14, "b", "f/g"},
                 {"title", "2024.5", 14, "f", "f/c"},
                 {"title", "2024年5月", 14, "f", "f/c"},
                 {"title", "20xx", 14, "f", "f/e"},
                 {"title", "2024年5月6日 下午", 14, "f", "f/"},
                 {"title", "The garden's year", 24, "f", "a/"},
                 {"contents", "目 录", 36, "f", "a/"},
                 {"contents", "目 录", 28, "f", "f/"},
                 {"sectionTitle", QString(60, 'w'), 20, "a", "f/"},
                 {"text", "2024", 14, "f", "f/"}};
    for (const auto& one : cases) {
        Deck made = slideOfKind(one.kind);
        addText(made, one.text, one.size, {40, 40, 800, 60}, one.before);

        PageKindMapping(&made.presentation()).analyse(true, false);

        const Tags& tags = made.lastShape().tags();
        EXPECT_EQ(tags.value(TagKey::unitType) + '/' + tags.value(TagKey::unitSubType), one.after)
            << qPrintable(one.text);
    }
}

TEST(Pages, piecesOfOneTitleAreJoinedOnChosenSlides)
{
    // The frames run from 100 to 220 and from 165 to 285 and overlap, so size, kind and chosen
    // slide decide. Index 1 names a second slide, which the deck does not have.
    const struct {
        QString kind;
        QStringList pieces;
        float size;
        int chosen;
        QString first;
    } cases[] = {{"contents", {"目", "录"}, 40, 0, "目录"},
                 {"contents", {"目", "录"}, 16, 0, "目"},
                 {"contents", {"目", "录"}, 40, 1, "目"},
                 {"title", {"Our", "Year"}, 36, 0, "Our Year"},
                 {"text", {"Our", "Year"}, 36, 0, "Our"}};
    for (const auto& one : cases) {
        Deck made = slideOfKind(one.kind);
        addText(made, one.pieces[0], one.size, {100, 100, 120, 60});
        addText(made, one.pieces[1], one.size, {165, 100, 120, 60});

        PageKindMapping(&made.presentation()).analyse(true, false, {one.chosen});

        EXPECT_EQ(made.shape(1, 1).textFrame().textRange().text(), one.first);
        // A join removes the second box, so one shape is left.
        EXPECT_EQ(made.on(1).shapes().count(), one.first == one.pieces[0] ? 2 : 1);
    }
}

TEST(Pages, hiddenSlidesAndGridsHaveNoRecordAndALogoIsOnePicture)
{
    Deck made = deck();
    for (int slide = 0; slide < 3; ++slide) {
        made.slide().tagged(TagKey::slideType, "text").picture(plainImage(Qt::red)).at(900, 10, 40, 30);
        made.picture(plainImage(Qt::blue)).at(300, 200, 40, 30);
        addText(made, "A heading", 28, {40, 20, 400, 50});
    }
    // A value other than 0 counts as hidden.
    made.on(2).setTransition({.hidden = -1});
    made.slide();
    // Eight columns by six rows fill their grid to 100 percent.
    for (int cell = 0; cell < 48; ++cell)
        made.shape().at(cell % 8 * 100, cell / 8 * 80, 90, 70);

    PageKindMapping mapping(&made.presentation());
    ASSERT_EQ(mapping.collectPages(true), S_OK);
    ASSERT_EQ(mapping.analyse(true, true), S_OK);

    const PageRecords pages = mapping.pagesOfKind("text");
    ASSERT_EQ(pages, mapping.pages());
    ASSERT_EQ(pages.size(), 2u);
    EXPECT_EQ(pages[0]->pictures().size(), 1u);
    // Compares pointers: both pages must hold the same image object, not just equal ones.
    EXPECT_EQ(pages[0]->pictures(), pages[1]->pictures());
    EXPECT_EQ(mapping.layoutGroups().size(), 1u);
    EXPECT_EQ(mapping.textTitleCandidates().size(), 2u);
}

} // namespace
