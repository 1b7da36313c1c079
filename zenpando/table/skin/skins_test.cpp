/*
 * Checks the skins on real tables in small decks: fills, text colours, borders and tags are read
 * back after painting. addTable puts each table on a new slide, so the first one is on slide 1,
 * the second on slide 2. Most tests paint with the fixed palette below and compare cells with its
 * entries, which works because fillAt and textAt give colours without alpha.
 */
#include "zenpando/table/skin/ktableskin.h"

#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/table/editing/table_tags.h"

#include "host/document/cellborders.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textframe.h"

#include <gtest/gtest.h>

namespace
{

// The accents all differ, so a fill tells which entry it came from. They must also be dark enough
// against white: the last test expects entries 5 and 6 back from recolorTables unchanged, and
// paletteOf would darken lighter ones.
constexpr TablePalette blue{0x000000, 0xFFFFFF, 0x203040, 0xE0E0E0, 0x1F5FAF,
                            0xC04A20, 0x30803A, 0x806020, 0x603090, 0x207070};

// Titled joins the whole first row. TwoLevels has a corner two rows high and two heads over
// columns 2 to 3 and 4 to 5, so it needs five columns. MergedBody joins rows 3 and 4 of the first
// column.
enum class Form { Plain, Titled, TwoLevels, MergedBody };

// Every cell says where it stands.
Shape& addTable(Deck& made, Form form, int rows = 6, int columns = 5)
{
    made.slide();
    Shape* shape = made.on(made.slides().count()).shapes().addTable(rows, columns, 60, 60, 600, 240);
    package::Journal& journal = shape->journal();
    // Writes the merge straight into the cells' XML. Covered cells are marked, the first cell gets
    // the spans: for two rows and one column at 3, 1 the cell below gets vMerge and the cell
    // itself rowSpan 2.
    const auto merge = [&](int row, int column, int rowSpan, int columnSpan) {
        shape->presentation().transactionTool().change([&] {
            for (int r = 0; r < rowSpan; ++r)
                for (int c = 0; c < columnSpan; ++c) {
                    const pugi::xml_node cell = shape->table()->cellNode(row + r, column + c);
                    // A cell that lies both below and to the right of the first one gets both
                    // marks.
                    if (r > 0)
                        journal.setAttribute(cell, "vMerge", 1);
                    if (c > 0)
                        journal.setAttribute(cell, "hMerge", 1);
                }
            const pugi::xml_node cell = shape->table()->cellNode(row, column);
            if (rowSpan > 1)
                journal.setAttribute(cell, "rowSpan", rowSpan);
            if (columnSpan > 1)
                journal.setAttribute(cell, "gridSpan", columnSpan);
            return S_OK;
        });
    };
    // Done before merging, so covered cells have text as well.
    for (int row = 1; row <= rows; ++row)
        for (int column = 1; column <= columns; ++column)
            shape->table()->cell(row, column)->textFrame().textRange().setText(QString("%1.%2").arg(row).arg(column));
    if (form == Form::Titled)
        merge(1, 1, 1, columns);
    if (form == Form::TwoLevels) {
        merge(1, 1, 2, 1);
        merge(1, 2, 1, 2);
        merge(1, 4, 1, 2);
    }
    if (form == Form::MergedBody)
        merge(3, 1, 2, 1);
    return *shape;
}

// The cell must have a fill of its own. Alpha is masked off, since the palette's entries have
// none.
QRgb fillAt(Shape& table, int row, int column)
{
    return table.table()->cell(row, column)->fill().color().getRgb() & 0xFFFFFF;
}

QRgb textAt(Shape& table, int row, int column)
{
    return table.table()->cell(row, column)->textFrame().textRange().font().color().getRgb() & 0xFFFFFF;
}

// Gives 21 for black on white and 1 for equal colours, whichever comes first. It is reckoned here
// and not with drawing::contrast, so that a mistake there can't hide itself.
double contrast(QRgb one, QRgb other)
{
    const auto luminance = [](QRgb rgb) {
        const auto channel = [](int value) {
            const double part = value / 255.0;
            return part <= 0.03928 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
        };
        return 0.2126 * channel(qRed(rgb)) + 0.7152 * channel(qGreen(rgb)) + 0.0722 * channel(qBlue(rgb));
    };
    // The braces matter: for a list minmax returns values, while for two arguments it would return
    // references to temporaries that are gone by the next line.
    const auto [dark, light] = std::minmax({luminance(one), luminance(other)});
    return (light + 0.05) / (dark + 0.05);
}

} // namespace

TEST(TableSkins, everyTextCanBeReadAlsoWhenOneSkinFollowsAnother)
{
    const TestRuntime runtime;
    // The small tables are edge cases: one with a single body row and one with no column beside
    // the first.
    const std::tuple<Form, int, int> tables[] = {{Form::Plain, 6, 5},     {Form::Titled, 6, 5},
                                                 {Form::TwoLevels, 6, 5}, {Form::MergedBody, 6, 5},
                                                 {Form::Plain, 2, 2},     {Form::Plain, 6, 1}};
    for (const auto& [form, rows, columns] : tables) {
        Deck made = deck();
        Shape& shape = addTable(made, form, rows, columns);
        // All skins from -1 to 9 go over the same table without a reset, so what one leaves behind
        // shows up as unreadable text under the next. Skin 5 comes twice, after 7 and after 4.
        for (const int skin : {7, 5, -1, 6, 8, 0, 9, 1, 3, 2, 4, 5}) {
            ASSERT_EQ(KTableSkin::applySkin(&shape, skin, blue), S_OK);
            for (int row = 1; row <= rows; ++row)
                for (int column = 1; column <= columns; ++column) {
                    const CellBlock area = shape.table()->mergeArea(row, column);
                    Shape* cell = shape.table()->cell(row, column);
                    const bool isShown = area.firstRow == row - 1 && area.firstColumn == column - 1;
                    // Covered cells aren't seen, and cells without a fill have no colour of their
                    // own to compare with; the test of the corners looks at those.
                    if (isShown && cell->fill())
                        EXPECT_GE(contrast(fillAt(shape, row, column), textAt(shape, row, column)), 2.9)
                            << "form " << int(form) << ", " << columns << " columns, skin " << skin << ", cell " << row
                            << ' ' << column;
                }
        }
    }
}

TEST(TableSkins, rowsColumnsAndHeadsGetTheirColours)
{
    const TestRuntime runtime;
    Deck made = deck();
    Shape& plain = addTable(made, Form::Plain);
    ASSERT_EQ(KTableSkin::applySkin(&plain, 0, blue), S_OK);
    // Skin 0 has one colour for the head, with white text, and bands below it that start grey in
    // row 2.
    EXPECT_EQ(fillAt(plain, 1, 2), blue[4]);
    EXPECT_EQ(textAt(plain, 1, 2), 0xFFFFFFu);
    EXPECT_EQ(fillAt(plain, 2, 1), 0xF2F2F2u);
    EXPECT_EQ(fillAt(plain, 3, 1), 0xFFFFFFu);

    ASSERT_EQ(KTableSkin::applySkin(&plain, 3, blue), S_OK);
    // Skin 3 gives the heads different accents: column 2 has entry 4 and column 5 entry 7, while
    // the first column's head is grey.
    EXPECT_EQ(fillAt(plain, 1, 1), 0x595959u);
    EXPECT_EQ(fillAt(plain, 1, 2), blue[4]);
    EXPECT_EQ(fillAt(plain, 1, 5), blue[7]);

    // Cells over several rows leave no room for bands.
    Shape& merged = addTable(made, Form::MergedBody);
    // The same skin has to do without bands here: the body is white throughout and dashed lines
    // part the rows.
    ASSERT_EQ(KTableSkin::applySkin(&merged, 4, blue), S_OK);
    for (int row = 2; row <= 6; ++row)
        EXPECT_EQ(fillAt(merged, row, 2), 0xFFFFFFu);
    const auto line = ownBorder(*merged.table()->cell(2, 2), CellBorder::Bottom);
    // An assertion and not an expectation, because the next line reads through the optional.
    ASSERT_TRUE(line && line->isVisible());
    EXPECT_EQ(line->dashType(), drawing::DashType::Dash);

    // The line below a merged cell is that of its last row.
    EXPECT_EQ(ownBorder(*merged.table()->cell(3, 1), CellBorder::Bottom),
              ownBorder(*merged.table()->cell(4, 2), CellBorder::Bottom));
}

TEST(TableSkins, cornersWithoutFillCanBeReadOnEachSlide)
{
    constexpr QRgb navy = 0x10204A;
    const TestRuntime runtime;
    Deck made = deck();
    Shape& table = addTable(made, Form::Plain);
    // Read anew at each call. The theme colour itself is compared, not its RGB value, so a fixed
    // white wouldn't pass.
    const auto corner = [&] { return table.table()->cell(1, 1)->textFrame().textRange().font().color(); };
    ASSERT_EQ(KTableSkin::applySkin(&table, 7, blue), S_OK);
    EXPECT_EQ(corner(), drawing::Color(drawing::Color::Text1));
    // The slide must stop following its master before a background of its own can show.
    ASSERT_EQ(made.on(1).setFollowMasterBackground(false), S_OK);
    ASSERT_EQ(made.on(1).background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(navy))), S_OK);
    // Black reaches a contrast of about 1.3 on this navy and white about 15.8, so the corner has
    // to change to the background colour.
    for (const int skin : {7, 8, 9}) {
        ASSERT_EQ(KTableSkin::applySkin(&table, skin, blue), S_OK);
        EXPECT_EQ(corner(), drawing::Color(drawing::Color::Background1)) << skin;
    }
}

TEST(TableSkins, whatCantBePaintedStaysAsItIs)
{
    const TestRuntime runtime;
    Deck made = deck();
    Shape& table = addTable(made, Form::Plain);
    // With a single row there is no head row, hence S_FALSE and not E_FAIL below.
    Shape& single = addTable(made, Form::Plain, 1, 4);
    // Saved after both tables are made, so a difference could only come from the refused calls.
    const QByteArray before = made.saved();
    EXPECT_EQ(KTableSkin::changeSkin(&single, 0, blue), S_FALSE);
    EXPECT_EQ(KTableSkin::changeSkin(&table, 10, blue), E_FAIL);
    // The number is checked before the frame: an unknown skin fails even where the table would
    // have got the grey one.
    EXPECT_EQ(KTableSkin::changeSkin(&table, -2, blue, {.checkFrame = true}), E_FAIL);
    EXPECT_EQ(partsOf(made.saved()), partsOf(before));
    EXPECT_EQ(KTableSkin::changeSkin(&made.shape().lastShape(), 0, blue), E_FAIL);
}

TEST(TableSkins, aMovedTableGetsThePlainLookOnce)
{
    const TestRuntime runtime;
    Deck made = deck();
    Shape& table = addTable(made, Form::Plain);
    const TableSkinOptions options{.checkFrame = true};
    const int steps = made.tool().undoCount();
    // The frame was never noted, so the first call treats the table as moved.
    ASSERT_EQ(KTableSkin::changeSkin(&table, 0, blue, options), S_OK);
    EXPECT_EQ(made.tool().undoCount(), steps + 1);
    EXPECT_EQ(table.tags().value(TagKey::tableFrameChanged), "1");
    // This is 0x646464, the leading grey, and not the accent that was asked for.
    EXPECT_EQ(table.tags().value(TagKey::tableEmphasisColor), "6579300");
    // The first call noted the frame after painting, so this one finds it unchanged and paints the
    // palette it is given.
    ASSERT_EQ(KTableSkin::changeSkin(&table, 0, blue, options), S_OK);
    EXPECT_EQ(table.tags().value(TagKey::tableFrameChanged), "0");
    EXPECT_EQ(fillAt(table, 1, 1), blue[4]);
    // One point is enough to count as a move.
    table.setLeft(table.left() + 1);
    ASSERT_EQ(KTableSkin::changeSkin(&table, 0, blue, options), S_OK);
    EXPECT_EQ(table.tags().value(TagKey::tableFrameChanged), "1");
}

TEST(TableSkins, cellsKeepTheColoursOfTheirUserUntilTheThemeHasOthers)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    Shape& table = addTable(made, Form::Plain);
    // The tags are set by hand and nothing is painted, so the cell's fill below stands for an edit
    // made after the skin.
    table.tags().add(TagKey::tableSkin, "0");
    table.tags().add(TagKey::tableSkinColorIndex, "1");
    table.table()->cell(3, 3)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFCCDDEE)));
    _Slide& slide = made.on(1);
    const auto change = [&](const std::function<HRESULT()>& edit) {
        return made.tool().change([&] { return changeLook({&slide}, SlideMemory::Colors, edit); });
    };

    // A move leaves the theme's colours alone, so no table is painted again and the user's fill
    // survives.
    ASSERT_EQ(change([&] { return table.setLeft(table.left() + 10); }), S_OK);
    EXPECT_EQ(fillAt(table, 3, 3), 0xCCDDEEu);
    ASSERT_EQ(change([&] {
                  drawing::ThemeColorScheme theme = slide.colorScheme();
                  theme.setColor(drawing::Color::Accent1, drawing::Color::fromRgb(0xFF0B6E99));
                  return slide.setColorScheme(theme);
              }),
              S_OK);
    // Index 1 lets the first accent lead. This one is dark enough against white to arrive
    // unchanged.
    EXPECT_EQ(fillAt(table, 1, 1), 0x0B6E99u);
    EXPECT_NE(fillAt(table, 3, 3), 0xCCDDEEu);
}

TEST(TableSkins, newColoursReachTheTablesThatHaveASkin)
{
    const TestRuntime runtime;
    Deck made = deck();
    Shape& first = addTable(made, Form::Plain);
    // Has no skin tag and must stay unpainted, although it shares slide 1 with a table that has
    // one.
    Shape* second = made.on(1).shapes().addTable(3, 3, 60, 320, 600, 100);
    // Without a colour index the accents keep their order.
    first.tags().add(TagKey::tableSkin, "8");
    Shape& led = addTable(made, Form::Plain);
    Shape& grey = addTable(made, Form::Plain);
    for (const auto& [table, index] : {std::pair(&led, "3"), {&grey, "l"}}) {
        table->tags().add(TagKey::tableSkin, "0");
        table->tags().add(TagKey::tableSkinColorIndex, index);
    }
    QVector<QColor> colors;
    for (const quint32 color : blue)
        colors.append(QColor(color));
    for (const int slide : {1, 2, 3})
        ASSERT_EQ(KTableSkin::recolorTables(made.on(slide), colors), S_OK);
    EXPECT_EQ(fillAt(first, 2, 1), blue[5]);
    EXPECT_FALSE(second->table()->cell(1, 1)->fill());
    // Index 3 brings the third accent, entry 6, to the front.
    EXPECT_EQ(fillAt(led, 1, 1), blue[6]) << "the accent that the user has chosen leads";
    EXPECT_EQ(fillAt(grey, 1, 1), KTableSkin::greyPalette[4]);
    // Nine colours are left, one too few.
    EXPECT_EQ(KTableSkin::recolorTables(made.on(1), colors.mid(1)), E_INVALIDARG);
}
