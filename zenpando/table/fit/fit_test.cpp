/*
 * Tests of table fitting on real tables in decks made for each test. They cover the fit into a
 * given room, the tidying of texts, the placing of a table without a head, the way in through the
 * general layout, a document closed halfway, measuring, and the room planned on a slide. The
 * helpers build a table from lists of strings and read back texts, sizes and line ends, so that
 * the checks look at the table itself and not at the fitter's own numbers.
 */
#include "zenpando/table/fit/ktablefitcontext.h"

#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/table/fit/target_room.h"

#include "host/document/design.h"
#include "host/document/table.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <QTimer>

#include <gtest/gtest.h>

namespace
{

Shape& addTable(Deck& made, const QVector<QStringList>& rows, const QRectF& frame = {60, 140, 600, 100})
{
    made.slide();
    Shape* shape = made.on(made.slides().count())
                       .shapes()
                       .addTable(rows.size(), rows.first().size(), float(frame.left()), float(frame.top()),
                                 float(frame.width()), float(frame.height()));
    // The lists count from 0, the cells of a table from 1.
    for (int row = 0; row < rows.size(); ++row)
        for (int column = 0; column < rows[row].size(); ++column)
            shape->table()->cell(row + 1, column + 1)->textFrame().textRange().setText(rows[row][column]);
    return *shape;
}

QString textAt(const Shape& table, int row, int column)
{
    return table.table()->cell(row, column)->textFrame().textRange().text();
}

float sizeAt(const Shape& table, int row, int column)
{
    return table.table()->cell(row, column)->textFrame().textRange().font().size();
}

// A line that ends in a letter or digit was cut inside a word, for a wrap between words leaves the
// blank at its end. The last line is left out, since a text may well end in a letter, and so is
// Han, which may wrap after any ideograph.
bool breaksWord(const Shape& table)
{
    for (int row = 1; row <= table.table()->rowCount(); ++row)
        for (int column = 1; column <= table.table()->columnCount(); ++column) {
            const TextRange text = table.table()->cell(row, column)->textFrame().textRange();
            for (int line = 1; line < text.lineCount(); ++line) {
                const QString words = text.line(line).text();
                if (!words.isEmpty() && words.back().isLetterOrNumber() && words.back().script() != QChar::Script_Han)
                    return true;
            }
        }
    return false;
}

const QVector<QStringList> prices{{"Quantity", "Description of the article", "Price"},
                                  {"12", "A lamp that one can fold and carry in a bag, with a battery", "49.90"},
                                  {"3", "A table", "199.00"},
                                  {"1", "A chair that goes with the table, in oak or in beech", "89.00"}};

} // namespace

TEST(TableFit, bringsATableIntoARoomWithoutBreakingWords)
{
    TestRuntime runtime;
    // The same prices stand in a wide room and in one of about half the width, 330 points for 640,
    // where the texts have to wrap more. The others try ideographs, which have no blanks to wrap
    // at, and many rows in little height.
    const struct {
        QVector<QStringList> rows;
        QRectF room;
    } cases[] = {
        {prices, {40, 120, 640, 380}},
        {prices, {40, 120, 330, 380}},
        {{{"产品", "说明"}, {"台灯", "可以折叠放进包里的台灯，带电池"}, {"椅子", "橡木"}}, {40, 120, 400, 300}},
        {QVector<QStringList>(14, {"Name", "Place", "Date", "What was said there"}), {40, 100, 640, 400}},
    };
    for (const auto& one : cases) {
        Deck made = deck();
        Shape& table = addTable(made, one.rows);
        ASSERT_EQ(KTableFitContext().fitTableStructure(&table, one.room), S_OK);
        // One point of play on each side, for widths and heights are rounded on their way.
        EXPECT_TRUE(one.room.adjusted(-1, -1, 1, 1).contains(table.frame()))
            << table.width() << " x " << table.height() << " in " << one.room.width() << " x " << one.room.height();
        EXPECT_NEAR(table.frame().center().x(), one.room.center().x(), 0.5);
        EXPECT_FALSE(breaksWord(table));
        EXPECT_GE(sizeAt(table, 2, 1), 10);
        EXPECT_EQ(sizeAt(table, 1, 1), sizeAt(table, 2, 1) + 2);
        // The second fit finds the same measures and the same cells as before it, which
        // fitTableStructure answers with E_FAIL.
        EXPECT_EQ(KTableFitContext().fitTableStructure(&table, one.room), E_FAIL); // it is in form
    }
}

TEST(TableFit, keepsWordsApartAndLinksWhole)
{
    TestRuntime runtime;
    Deck made = deck();
    Shape& table = addTable(made, {{"Total\rcost", "合\r计"}, {"  12 m2 ", "see there"}});
    text::TextBody& area = *table.table()->cell(2, 1)->textFrame().body();
    text::PropertySet raised(text::PropertySet::Kind::Run);
    raised.set(text::RunBaseline, 30000);
    raised.set(text::RunItalic, 1);
    // Place 6 of "  12 m2 " is the last 2. Once the two blanks in front are gone it is place 4,
    // where the checks below look for it: still raised, but no longer italic.
    area.apply(raised, 6, 1);

    const TablePalette palette{0,        0xFFFFFF, 0x203040, 0xE0E0E0, 0x1F5FAF,
                               0xC04A20, 0x30803A, 0x806020, 0x603090, 0x207070};
    // The room is given, so the slide's other shapes have no say. This way in also resets the
    // letters, which the plain fit doesn't.
    ASSERT_EQ(KTableFitContext().fitTableStructureWithSkin(&table, {60, 100, 600, 300}, 1, palette), S_OK);

    EXPECT_EQ(textAt(table, 1, 1), "Total cost");
    EXPECT_EQ(textAt(table, 1, 2), "合计");
    EXPECT_EQ(textAt(table, 2, 1), "12 m2");
    EXPECT_EQ(area.runProperties(4).get(text::RunBaseline), 30000);
    EXPECT_FALSE(area.runProperties(4).isOwn(text::RunItalic));
}

TEST(TableFit, leavesARowByItselfAsItIsAndPlacesIt)
{
    TestRuntime runtime;
    Deck made = deck();
    Shape& table = addTable(made, {{" A ", "B"}});
    // With one row there is no head, so the table only gets its frame. That happens before any
    // tidying, which is why the blanks around the A are still there below.
    EXPECT_EQ(KTableFitContext().fitTableIntoRect(&table, {100, 200, 300, 60}), S_OK);
    EXPECT_EQ(table.frame().topLeft(), QPointF(100, 200));
    EXPECT_EQ(textAt(table, 1, 1), " A ");
    EXPECT_FALSE(KTableFitContext::isEmptyTable(&table));
    EXPECT_TRUE(KTableFitContext::isEmptyTable(&addTable(made, {{" ", ""}, {"", "  "}})));
}

TEST(TableFit, servesWhoeverLaysShapesIntoARectangle)
{
    TestRuntime runtime;
    Deck made = deck();
    Shape& table = addTable(made, prices, {60, 140, 600, 300});
    const QRectF room(100, 100, 320, 160); // points
    // The layout counts in twips, 20 to a point: the room of 320 x 160 points goes in as 6400 x
    // 3200.
    ASSERT_EQ(BEAUTIFYDOCUMENT::layoutShapesInRect({room.topLeft() * 20, room.size() * 20}, ShapeRange({&table})),
              S_OK);
    EXPECT_NEAR(table.width(), 320, 1);
    EXPECT_NEAR(table.height(), 160, 1);
    EXPECT_LT(sizeAt(table, 2, 1), 18);
    EXPECT_FALSE(breaksWord(table));
}

TEST(TableFit, endsWhenTheDocumentIsClosedMeanwhile)
{
    TestRuntime runtime;
    Deck made = deck();
    Shape& table = addTable(made, prices);
    // The timer is due at once but can fire only when events are let through, so the document
    // closes in the middle of the fit. After that the table is gone, and `table` must not be
    // touched; only the presentation is asked.
    QTimer::singleShot(0, [&] { made.presentation().close(); });
    EXPECT_EQ(KTableFitContext(true).fitTableStructure(&table), E_FAIL);
    EXPECT_TRUE(made.presentation().isClosed());
}

TEST(TableFit, measuresWithoutAnEdit)
{
    TestRuntime runtime;
    Deck made = deck();
    Shape& table = addTable(made, prices);
    const QRectF frame = table.frame();
    const quint64 revision = table.revision();
    const QSizeF size = KTableFitContext::measureAdjustedSize(&table);
    // The answer counts 3.525 for a point, so these bounds stand for about 199 and 980 points.
    EXPECT_GT(size.width(), 200 * 3.5);
    EXPECT_LT(size.width(), 960 * 3.6);
    EXPECT_EQ(table.revision(), revision);
    EXPECT_EQ(table.frame(), frame);
}

TEST(TableRoom, staysTheSameWhenTheTableIsFittedAgain)
{
    TestRuntime runtime;
    Deck made = deck();
    QVector<QStringList> rows(12, {"Lamps and tables", "What one can say of lamps and tables in a few words"});
    Shape& table = addTable(made, rows, {60, 60, 840, 300});
    for (int row = 1; row <= 12; ++row)
        for (int column = 1; column <= 2; ++column)
            table.table()->cell(row, column)->textFrame().textRange().font().setSize(9);
    // The frame is set again after the letters, because smaller letters may have changed the
    // heights of the rows.
    table.setFrame({60, 60, 840, 300});
    Shapes& art = table.page().master()->shapes();
    const Shape& logo = *art.addShape("rect", 20, 480, 100, 40);
    Shape* guides = ShapeRange({art.addShape("rect", 0, 370, 960, 1), art.addShape("rect", 0, 375, 960, 1)}).group();
    ASSERT_TRUE(guides && succeeded(guides->setVisible(false))); // what is hidden takes no room
    const TablePalette palette{0, 0xFFFFFF, 0x203040, 0xE0E0E0, 0x1F5FAF};
    // No room is given, so each round plans one from where the last round left the table. Each
    // time it must end above the logo at 480 yet reach below 375, which shows that the hidden
    // lines at 370 and 375 didn't stop it.
    for (int i = 0; i < 3; ++i) {
        ASSERT_EQ(KTableFitContext().fitTableStructureWithSkin(&table, {}, 1, palette), S_OK);
        EXPECT_LT(table.frame().bottom(), logo.top());
        EXPECT_GT(table.frame().bottom(), 375);
    }
}

TEST(TableRoom, reachesToTheNeighboursAndMargins)
{
    TestRuntime runtime;
    Deck made = deck();
    Shape& table = addTable(made, prices, {200, 200, 300, 100});
    const QSizeF page = table.page().size();
    const QRectF alone = planTableTargetRect(&table);
    // With nothing beside it the room reaches to 36 points from both sides of the page, far beyond
    // the table's own 200 to 500.
    EXPECT_NEAR(alone.left(), 36, 0.1);
    EXPECT_NEAR(alone.right(), page.width() - 36, 0.1);

    Shape* title = table.page().shapes().addTextBox(100, 60, 500, 50); // shorter than the table is wide, in the end
    title->textFrame().textRange().setText("Prices");
    Shape* picture = table.page().shapes().addShape("rect", 560, 230, 60, 20); // lower than the table
    // The title bounds the room from above and the picture from the right, at 560. Nothing stands
    // on the left, so that side still reaches to the margin.
    const QRectF between = planTableTargetRect(&table);
    EXPECT_GT(between.top(), 60);
    EXPECT_LE(between.right(), picture->left());
    EXPECT_NEAR(between.left(), 36, 0.1);
}
