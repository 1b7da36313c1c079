/*
 * Tests table editing from the outside: through the slots that a web page calls, the commands of
 * the table menu, the editor's keys and a bridge for other callers. Much of it concerns the
 * highlighted row or column, a separate shape that copies cells of the table and has to keep step
 * with its text, place, skin and deletion. Undo steps are counted and saved parts compared, to
 * show that one action of the user stays one step and that previews leave nothing behind.
 */
#include "zenpando/table/editing/ktablebeautify.h"

#include "host/addons/aibeautifytool.h"
#include "host/animation/timeline.h"
#include "host/document/selection.h"
#include "host/shell/commandrows.h"
#include "host/shell/kcommand.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/slideeditor.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/table/emphasis/ktableemphasizeset.h"
#include "zenpando/web/utils/host_access.h"

#include <QAction>
#include <QMenu>
#include <QTimer>

class TableEditing : public WithPageApi
{
protected:
    // The texts name their cells, as "4.1" for row 4, column 1, so a row is still known after
    // others were inserted.
    TableEditing()
        : table(*presentation().slides().item(1)->shapes().addTable(6, 4, 80, 120, 600, 240))
        , api(createJsApiByKey("smartTable", &container))
    {
        for (int row = 1; row <= 6; ++row)
            for (int column = 1; column <= 4; ++column)
                table.table()
                    ->cell(row, column)
                    ->textFrame()
                    .textRange()
                    .setText(QString("%1.%2").arg(row).arg(column));
        presentation().slides().item(1)->select();
        select(table);
    }

    // Handling the events afterwards matters: text typed into a highlighted copy reaches the table
    // when the selection leaves the copy.
    void select(Shape& shape)
    {
        presentation().selection().setShapes(ShapeRange({&shape}));
        turn(3);
    }

    QJsonObject ask(const char* slot, const QVariantMap& arguments = {})
    {
        KxWebViewJSContext context(arguments, [](const QJsonValue&) {});
        EXPECT_TRUE(QMetaObject::invokeMethod(api.get(), slot, Q_ARG(KxWebViewJSContext&, context)));
        // Read right after the call, so the slot must answer before it returns. An answer that is
        // no object becomes an empty one, and isOk() then gives false.
        return context.result().toObject();
    }
    bool isOk(const char* slot, const QVariantMap& arguments = {}) { return ask(slot, arguments)["isOk"].toBool(); }

    // Ten colors make a full skin; a smaller number cuts the list short, to test that it is
    // refused.
    static QVariantMap skin(int number, int colors = 10)
    {
        const QVariantList all{"000000", "FFFFFF", "203040", "E0E0E0", "1F5FAF",
                               "C04A20", "30803A", "806020", "603090", "207070"};
        return {{"skinIdx", number}, {"colorIdx", "1"}, {"rgbs", all.mid(0, colors)}};
    }

    // As the menu of a table makes it.
    KCommand* command(const QString& name)
    {
        for (const CommandRow& row : commandRows("menu/table"))
            if (row.name == name)
                return commandOf(window(), row);
        return nullptr;
    }

    // The mask drops the alpha, so colors compare as plain 0xRRGGBB.
    QRgb fillAt(int row, int column) { return table.table()->cell(row, column)->fill().color().getRgb() & 0xFFFFFF; }
    int steps() { return presentation().transactionTool().undoCount(); }
    QByteArray saved()
    {
        QByteArray bytes;
        presentation().saveToBytes(bytes);
        return bytes;
    }
    QMap<QString, QByteArray> parts() { return partsOf(saved()); }

    Shape& table;
    std::unique_ptr<KxWebViewJsApiBase> api;
};

TEST_F(TableEditing, keepsTheSkinThatIsShownAndAppliesAnyOther)
{
    const auto before = parts();
    const int first = steps();
    EXPECT_EQ(ask("getSkinInfo")["skinIdx"], -1);
    ASSERT_TRUE(isOk("beginOpPreview", skin(0)));
    // The fifth color of the list, 1F5FAF, fills the first cell of skin 0.
    EXPECT_EQ(fillAt(1, 1), 0x1F5FAFu);
    ask("endOpPreview");
    EXPECT_EQ(parts(), before);

    ASSERT_TRUE(isOk("beginOpPreview", skin(0)));
    ASSERT_TRUE(isOk("beginOpPreview", skin(3)));
    // Setting the skin that the preview shows keeps it. The two previews before it leave no steps
    // of their own, so the count grows by one.
    ASSERT_TRUE(isOk("setSkin", skin(3)));
    EXPECT_EQ(ask("getSkinInfo")["skinIdx"], 3);
    EXPECT_EQ(steps(), first + 1);
    ASSERT_TRUE(isOk("beginOpPreview", skin(0)));
    // Another skin than the previewed one is set; that too must come to a single step.
    ASSERT_TRUE(isOk("setSkin", skin(1)));
    EXPECT_EQ(ask("getSkinInfo")["skinIdx"], 1);
    EXPECT_EQ(steps(), first + 2);

    // Nine colors are one too few, and there is no skin 10. Both are refused without a step.
    EXPECT_FALSE(isOk("setSkin", skin(1, 9)));
    EXPECT_FALSE(isOk("setSkin", skin(10)));
    EXPECT_EQ(steps(), first + 2);
    presentation().transactionTool().undo(2);
    EXPECT_EQ(parts(), before);
}

TEST_F(TableEditing, givesNewRowsTheirBand)
{
    ASSERT_TRUE(isOk("setSkin", skin(0)));
    EXPECT_EQ(fillAt(3, 1), 0xFFFFFFu);
    // The block gives first and end row, then first and end column, from 0 and without the ends:
    // {1, 2, 0, 1} is row 2, column 1.
    table.table()->setSelectedCells({1, 2, 0, 1});
    const int before = steps();
    command("RowsBelow")->trigger();
    turn(2);
    ASSERT_EQ(table.table()->rowCount(), 7);
    // The new row 3 pushes the others down, so their bands must change too: even rows are grey,
    // odd ones white, the new one included.
    for (int row = 2; row <= 7; ++row)
        EXPECT_EQ(fillAt(row, 1), row % 2 == 0 ? 0xF2F2F2u : 0xFFFFFFu) << row;
    EXPECT_EQ(steps(), before + 2);

    // What stands out still does, wherever its row is now.
    ASSERT_TRUE(isOk("setEmphasize", {{"row", 4}, {"id", 1}}));
    // Rows in the page's calls count from 0, cells from 1: row 4 is the fifth, which holds "4.1"
    // since the first insertion. Another row above it makes it row 5, with the same text.
    command("RowsAbove")->trigger();
    turn(2);
    const Shape* copy = KTableAbstractEmphasize::kindFor("horizontal").findEmphasisCopy(table);
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->table()->cell(1, 1)->textFrame().textRange().text(), "4.1");
    EXPECT_EQ(ask("getEmphasizeInfo")["currentRow"], 5);
}

TEST_F(TableEditing, takesWhatIsTypedIntoAHighlightedRow)
{
    // Row 2 is the table's third, so what is typed into the copy is looked for in cell (3, 2).
    ASSERT_TRUE(isOk("setEmphasize", {{"row", 2}, {"id", 1}}));
    EXPECT_EQ(ask("getEmphasizeInfo")["currentRow"], 2);
    // Looked up afresh on each call, since the copy may be made anew and a kept pointer would then
    // be stale.
    const auto copy = [&] { return KTableAbstractEmphasize::kindFor("horizontal").findEmphasisCopy(table); };
    ASSERT_TRUE(copy());
    const auto typeIntoCopy = [&](const QString& text) {
        select(*copy());
        presentation().transactionTool().begin();
        copy()->table()->cell(1, 2)->textFrame().textRange().setText(text);
        presentation().transactionTool().commit("Typing");
    };
    const auto written = [&] { return table.table()->cell(3, 2)->textFrame().textRange().text(); };

    typeIntoCopy("soil");
    select(table);
    EXPECT_EQ(written(), "soil");
    typeIntoCopy("water");
    // Leaving the slide carries the text over just as selecting the table does.
    presentation().slides().item(2)->select();
    turn(3);
    EXPECT_EQ(written(), "water");
    presentation().slides().item(1)->select();
    turn(3);
    typeIntoCopy("seeds");
    select(table);
    presentation().transactionTool().undo(); // it doesn't come back by itself
    // After the undo the cell says "water" again. Visiting the copy once more must not carry
    // "seeds" over afresh; a new step would also clear what can be redone.
    select(*copy());
    select(table);
    EXPECT_EQ(written(), "water");
    EXPECT_GT(presentation().transactionTool().redoCount(), 0);

    // A skin comes over what was typed, not in its place.
    typeIntoCopy("trees");
    select(table);
    ASSERT_TRUE(isOk("setSkin", skin(4)));
    EXPECT_EQ(copy()->table()->cell(1, 2)->textFrame().textRange().text(), "trees");
    ASSERT_TRUE(isOk("beginOpPreview", {{"type", "emphasize"}, {"row", 3}, {"id", 2}}));
    // Clearing while another highlight is previewed must remove the copy, not bring back the one
    // from before the preview.
    ASSERT_TRUE(isOk("clearEmphasize"));
    EXPECT_FALSE(copy());
}

TEST_F(TableEditing, followsTheKeys)
{
    ASSERT_TRUE(isOk("setEmphasize", {{"row", 1}, {"id", 3}}));
    Shape& copy = *KTableAbstractEmphasize::kindFor("horizontal").findEmphasisCopy(table);
    const auto textAt = [](Shape& shape, int row, int column) {
        return shape.table()->cell(row, column)->textFrame().textRange().text();
    };
    // Types letter by letter into the open text, unlike the tests that set a cell's text within a
    // transaction.
    const auto type = [&](Shape& shape, int row, int column, const QString& text) {
        view().editor().beginTyping(*shape.table()->cell(row, column));
        turn(2);
        for (const QChar letter : text)
            view().editor().insertText(letter);
    };
    type(copy, 1, 3, " kg");
    const int typed = steps();
    select(table);
    EXPECT_EQ(textAt(table, 2, 3), "2.3 kg");
    // The letters are counted already; carrying them over into the table adds just one step.
    EXPECT_EQ(steps(), typed + 1);
    type(table, 2, 4, " m");
    EXPECT_EQ(textAt(table, 2, 4), "2.4 m");
    presentation().selection().unselect();
    turn(3);
    // The other way round: what is typed into the table's own row shows in its copy once the table
    // is left.
    EXPECT_EQ(textAt(copy, 1, 4), "2.4 m");
}

TEST_F(TableEditing, movesTogetherWithItsHighlightedRow)
{
    ASSERT_TRUE(isOk("setEmphasize", {{"row", 2}, {"id", 2}}));
    const auto row = [&] { return KTableAbstractEmphasize::kindFor("horizontal").findEmphasisCopy(table); };
    // A name and an animation are given to the copy itself, so they would be lost if a later
    // remake simply replaced the shape.
    row()->setName("The best year");
    presentation().slides().item(1)->timeline().mainSequence().addEffect(*row(), animation::EffectType::Fade,
                                                                         animation::EffectClass::Entrance);
    // The copy keeps step when the vector between the two centers stays the same, wherever the
    // table is.
    const auto distance = [&] {
        const Shape* copy = KTableAbstractEmphasize::kindFor("horizontal").findEmphasisCopy(table);
        return copy->frame().center() - table.frame().center();
    };
    const QPointF before = distance();
    const auto saved = parts();
    const int count = steps();
    presentation().transactionTool().begin();
    // Only the table is moved here; the copy has to follow within the same step, so that one undo
    // brings both back.
    table.setFrame(table.frame().translated(30, 50));
    presentation().transactionTool().commit("move object");
    EXPECT_LT((distance() - before).manhattanLength(), 0.1);
    EXPECT_EQ(steps(), count + 1);
    presentation().transactionTool().undo();
    EXPECT_EQ(parts(), saved);

    // Also with other shapes, or together with its row.
    Shape& title = *presentation().slides().item(1)->shapes().item(1);
    for (Shape* other : {&title, row()}) {
        // With the row selected too, the nudge moves it already. Following the table on top of
        // that would put it 20 too far down.
        presentation().selection().setShapes(ShapeRange({&table, other}));
        turn(2);
        ASSERT_TRUE(view().editor().nudge({0, 20}));
        EXPECT_LT((distance() - before).manhattanLength(), 0.1);
        presentation().transactionTool().undo();
        EXPECT_EQ(parts(), saved);
    }

    // So does a highlighted column that isn't selected with them.
    ASSERT_TRUE(KTableEmphasizeSet::setEmphasis(&table, "vertical", {2, 4}));
    const Shape& column = *KTableAbstractEmphasize::kindFor("vertical").findEmphasisCopy(table);
    const QPointF beside = column.frame().center() - table.frame().center();
    presentation().selection().setShapes(ShapeRange({&table, row()}));
    turn(2);
    ASSERT_TRUE(view().editor().nudge({0, 20}));
    EXPECT_LT((column.frame().center() - table.frame().center() - beside).manhattanLength(), 0.1);
    EXPECT_LT((distance() - before).manhattanLength(), 0.1);
    // One step is the nudge, the other the highlighted column.
    presentation().transactionTool().undo(2);
    EXPECT_EQ(parts(), saved);

    // Tidying places both in one step: the row isn't moved once more.
    presentation().transactionTool().begin();
    table.setFrame(table.frame().translated(-20, 40));
    // The copy is placed before the commit. If the commit made it follow the table again, it would
    // be off by 20 + 40 = 60.
    EXPECT_TRUE(KTableEmphasizeSet::reapplyAll(&table));
    presentation().transactionTool().commit("tidy");
    EXPECT_LT((distance() - before).manhattanLength(), 0.1);

    // It is made anew for a skin, yet stays what the user has made of it, and goes with the table.
    select(table);
    ASSERT_TRUE(isOk("setSkin", skin(3)));
    const AnimationEffect* effect = presentation().slides().item(1)->timeline().mainSequence().item(0);
    ASSERT_TRUE(row() && effect);
    // The skin makes a new shape, and the effect must point to that one, not to the shape it
    // replaced.
    EXPECT_EQ(effect->target(), row());
    EXPECT_EQ(row()->name(), "The best year");

    // A shape of the master with the table's number is another one.
    KxSubWindow& document = *BEAUTIFYDOCUMENT::getActiveSubWindow();
    document.setViewType(KxSubWindow::MasterView);
    // Shape ids are told apart by page: the table's id, given while the master is shown, must not
    // take the row from the slide.
    presentationTool()->beforeDeleteShape(table.id());
    EXPECT_TRUE(row());
    document.setViewType(KxSubWindow::NormalView);
    select(table);
    const int shapes = presentation().slides().item(1)->shapes().count();
    ASSERT_TRUE(view().editor().cut());
    // Cutting the table alone takes its copy along, hence two shapes fewer; pasting brings both
    // back.
    EXPECT_EQ(presentation().slides().item(1)->shapes().count(), shapes - 2);
    ASSERT_TRUE(view().editor().paste());
    EXPECT_EQ(presentation().slides().item(1)->shapes().count(), shapes);

    // A table has no row any more that the user has deleted.
    presentation().slides().item(1)->shapes().item(shapes)->select();
    ASSERT_TRUE(view().editor().removeSelected("Delete"));
    presentation().slides().item(1)->shapes().item(shapes - 1)->select();
    ASSERT_TRUE(view().editor().duplicate());
    // Without the copy there are shapes - 1, and the duplicated table makes up for one. A
    // highlight remembered wrongly would add one more.
    EXPECT_EQ(presentation().slides().item(1)->shapes().count(), shapes);
}

TEST_F(TableEditing, tellsThatNoRowOfASingleColumnStandsOut)
{
    for (const int columns : {1, 2}) {
        select(*presentation().slides().item(1)->shapes().addTable(3, columns, 50, 50, 300, 90));
        const int told = ask("getEmphasizeInfo")["columnCnt"].toInt();
        EXPECT_EQ(told, columns);
        // What the page is told and what the call allows must agree: from two columns on a row can
        // stand out, with one it can't.
        EXPECT_EQ(told >= 2, isOk("setEmphasize", {{"row", 1}, {"id", 1}})) << columns;
    }
}

TEST_F(TableEditing, endsWithItsDocument)
{
    const Deck other = open(saved());
    // The table was added last, so it is the last shape of the slide.
    other.selection().setShapes(ShapeRange({&other.shape(1, other.on(1).shapes().range().count())}));
    turn(2);
    bool isClosed = false;
    // Fires while the call below handles events, so the document closes in the midst of the work.
    // The call must then give up and say that it failed.
    QTimer::singleShot(0, [&] {
        closeActiveDocument();
        isClosed = true;
    });
    EXPECT_FALSE(isOk("onekeyStructBeautify", skin(2)));
    EXPECT_TRUE(isClosed);
    select(table);
    // The first document must still be usable, so nothing of the closed one may be held on to.
    EXPECT_TRUE(isOk("setSkin", skin(2)));
}

TEST_F(TableEditing, offersItsCommandsBesideTablesOnly)
{
    KCommand* tidy = command("TidyTable");
    KCommand* columns = command("EmphasiseColumn");
    ASSERT_TRUE(tidy && columns);
    // A command's visibility is worked out in update(), so it has to be called before it is asked
    // for.
    tidy->update();
    EXPECT_TRUE(tidy->isVisible() && tidy->isEnabled());
    const int before = steps();
    tidy->trigger();
    EXPECT_EQ(steps(), before + 1);
    tidy->trigger(); // there is nothing more to do
    EXPECT_EQ(steps(), before + 1);

    table.table()->setSelectedCells({2, 3, 1, 2});
    columns->trigger();
    // The command opens a menu, which is then the active popup. Its second entry is triggered by
    // hand and the menu closed.
    auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    menu->actions().at(1)->trigger();
    menu->close();
    Shape* copy = KTableAbstractEmphasize::kindFor("vertical").findEmphasisCopy(table);
    ASSERT_TRUE(copy);
    // The selected cell is in row 3, column 2, yet the copy starts at "1.2": the whole column
    // stands out, from its top.
    EXPECT_EQ(copy->table()->cell(1, 1)->textFrame().textRange().text(), "1.2");

    presentation().selection().unselect();
    tidy->update();
    EXPECT_FALSE(tidy->isVisible());
}

TEST_F(TableEditing, answersOthersThroughItsBridge)
{
    const QString name = "KxPandoTableBeautifyBridgeCommand";
    KCommand* bridge = createAndAddCommand(&window(), name, name);
    ASSERT_TRUE(bridge);
    bool ok = false;
    // Preset to other values than those expected, so a call that wrote nothing would fail the
    // test.
    int skinIndex = 0;
    int onekeySkin = 0;
    QString colors = "none";
    QMetaObject::invokeMethod(bridge, "getSkinInfo", Q_RETURN_ARG(bool, ok), Q_ARG(int*, &skinIndex),
                              Q_ARG(int*, &onekeySkin), Q_ARG(QString*, &colors));
    EXPECT_TRUE(ok && skinIndex == -1 && onekeySkin == -1 && colors.isEmpty());

    // With the caret in a cell the whole table takes a font, with words selected only these.
    Shape& cell = *table.table()->cell(3, 2);
    const auto faceAt = [&](int row, int column) {
        return table.table()->cell(row, column)->textFrame().textRange().font().name();
    };
    // From the second character on with length 0: a caret, no selected words. It still makes its
    // cell the selected one, as the block of row 3, column 2 shows.
    presentation().selection().setText(cell, 1, 0);
    EXPECT_EQ(table.table()->selectedCells(), (CellBlock{2, 3, 1, 2}));
    QMetaObject::invokeMethod(bridge, "applyFont", Q_RETURN_ARG(bool, ok), Q_ARG(QString, "Noto Serif"));
    EXPECT_TRUE(ok && faceAt(1, 1) == "Noto Serif" && faceAt(3, 2) == "Noto Serif");
    // Selects the three characters of "3.2", so the new font goes to them and cell (1, 1) keeps
    // the earlier one.
    presentation().selection().setText(cell, 0, 3);
    QMetaObject::invokeMethod(bridge, "applyFont", Q_RETURN_ARG(bool, ok), Q_ARG(QString, "Noto Sans"));
    EXPECT_TRUE(ok && faceAt(1, 1) == "Noto Serif" && faceAt(3, 2) == "Noto Sans");
}
