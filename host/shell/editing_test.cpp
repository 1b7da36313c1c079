// People at work on their slides: real mouse, key and input method events, and what they expect of them.
#include "host/document/application.h"
#include "host/document/notespage.h"
#include "host/document/pictureformat.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/noteswidget.h"
#include "host/shell/slideeditor.h"
#include "host/shell/slidelistwidget.h"
#include "host/shell/slideshow.h"
#include "host/shell/tableinsertion.h"
#include "host/shell/useredit.h"
#include "host/shell/widgets/dialogs.h"
#include "host/shell/widgets/pagepicture.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/text/textlayout.h"
#include "host/web/kxcommonwebwidget.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QMouseEvent>
#include <QPainter>
#include <QShortcut>

namespace
{

// A QKeySequence holds key and modifiers in one number: "Ctrl+Left" is Key_Left with the control
// bit, and the mask parts the two again. The event carries no text, so this is for keys that act
// by their code; letters that are to be written go through type(). It is sent to the widget
// itself, whether that has the focus or not.
void press(QWidget& widget, const char* keys)
{
    const int key = QKeySequence(QString::fromUtf8(keys))[0];
    const int plain = key & ~int(Qt::KeyboardModifierMask);
    QKeyEvent event(QEvent::KeyPress, plain, Qt::KeyboardModifiers(key & int(Qt::KeyboardModifierMask)));
    QCoreApplication::sendEvent(&widget, &event);
}

// Sends one event for each letter, so "garden" arrives as six. Their key code is 0, and the
// receiver has only the text to go by. A character outside the basic plane would arrive as two
// halves; the tests here type plain letters only.
void type(QWidget& widget, const char* text)
{
    for (const QChar letter : QString::fromUtf8(text)) {
        QKeyEvent event(QEvent::KeyPress, 0, Qt::NoModifier, letter);
        QCoreApplication::sendEvent(&widget, &event);
    }
}

// One event holds both what is still being composed and what is committed. With an empty first
// text and a second one the composition ends and its result becomes text.
void compose(QWidget& widget, const char* unfinished, const char* finished = "")
{
    QInputMethodEvent event(QString::fromUtf8(unfinished), {});
    event.setCommitString(QString::fromUtf8(finished));
    QCoreApplication::sendEvent(&widget, &event);
}

// Follows Qt's rule for the two button arguments: a move has no button that caused it but holds
// the left one, a release is caused by the left one and holds none, a press or double click has it
// in both.
void mouse(QWidget& widget, QEvent::Type type, const QPointF& at, Qt::KeyboardModifiers modifiers = {})
{
    const Qt::MouseButton button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    const Qt::MouseButtons buttons = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, at, widget.mapToGlobal(at.toPoint()), button, buttons, modifiers);
    QCoreApplication::sendEvent(&widget, &event);
}

void click(QWidget& widget, const QPointF& at, Qt::KeyboardModifiers modifiers = {})
{
    mouse(widget, QEvent::MouseButtonPress, at, modifiers);
    mouse(widget, QEvent::MouseButtonRelease, at, modifiers);
}

// Goes by way of the middle, so that the receiver sees the pointer under way before it arrives:
// from (100, 100) to (300, 200) it passes (200, 150). The modifiers are held from the press to the
// release.
void drag(QWidget& widget, const QPointF& from, const QPointF& to, Qt::KeyboardModifiers modifiers = {})
{
    mouse(widget, QEvent::MouseButtonPress, from, modifiers);
    mouse(widget, QEvent::MouseMove, (from + to) / 2, modifiers);
    mouse(widget, QEvent::MouseMove, to, modifiers);
    mouse(widget, QEvent::MouseButtonRelease, to, modifiers);
}

} // namespace

// Gives each test a page without shapes. Taking away those of the fixture changes the
// presentation, so the constructor marks it as saved again; a test then starts without unsaved
// changes of its own making.
class Editing : public HostFixture
{
protected:
    Editing()
    {
        for (Shape* shape : view().page()->shapes().range())
            shape->remove();
        presentation().transactionTool().setSaved(true);
    }

    // The reference stays in use after the shape is cut or deleted: isFree() then tells that it is
    // off the page, and after an undo the same object has its text again.
    Shape& rectangle(float left, float top, float width, float height, const char* text = "")
    {
        Shape* shape = view().page()->shapes().addShape(QStringLiteral("rect"), left, top, width, height);
        if (*text)
            shape->textFrame().textRange().setText(QString::fromUtf8(text));
        return *shape;
    }
    // A place of the slide in pixels of the view.
    QPointF at(double left, double top) const { return view().pageToView().map(QPointF(left, top) * 20); }
    // frame() has the unit of rectangle(), and at() multiplies by 20 for pageToView(). A shape at
    // (100, 100) of 200 by 100 has its middle at (200, 150), which goes into the mapping as (4000,
    // 3000).
    QPointF middle(const Shape& shape) const { return at(shape.frame().center().x(), shape.frame().center().y()); }
    QString text(const Shape& shape) const { return shape.textFrame().textRange().text(); }
    std::vector<Shape*> selected() const { return presentation().selection().shapes().shapes(); }
    void run(const char* command) { window().commands()->command(command)->trigger(); }
};

TEST_F(Editing, savingAndUndoLeaveTheCaretInTheMiddleOfTheSentence)
{
    QTemporaryDir folder;
    Shape& shape = rectangle(100, 100, 400, 100, "The garden");
    view().editor().beginTyping(shape);
    // Typing began with the caret at the end. One word back it stands before "garden", so the next
    // letters make "The new garden".
    press(view(), "Ctrl+Left");
    type(view(), "new ");
    // Answers are queued before the command that asks, here Save, which needs a path for a
    // presentation that has none yet.
    queueDialogAnswer(folder.filePath("garden.pptx"));
    run("Save");
    type(view(), "big ");
    EXPECT_EQ(text(shape), "The new big garden");
    EXPECT_EQ(presentation().transactionTool().undoName(), "Typing");
    // Takes back "new " and "big " together, so the save between them must not have split the
    // typing into two steps. The caret has to return before "garden" too, or "old " would land
    // elsewhere.
    run("Undo");
    EXPECT_EQ(text(shape), "The garden");
    type(view(), "old ");
    EXPECT_EQ(text(shape), "The old garden");
}

TEST_F(Editing, typingEndsWithThePreviewThatShowsTheText)
{
    TransactionTool& tool = presentation().transactionTool();
    ASSERT_EQ(tool.begin(true), S_OK);
    // The text box is added inside the open step, so the cancel in this ender takes it away along
    // with the typing in it. The editor is still typing after beginTyping(); it is insertText()
    // that has to notice the end and report false instead of writing into a shape that is gone.
    tool.setEnder([&] { tool.cancel(); });
    view().editor().beginTyping(*view().page()->shapes().addTextBox(100, 100, 400, 100));
    ASSERT_TRUE(view().editor().isTyping());
    EXPECT_FALSE(view().editor().insertText("a"));
}

TEST_F(Editing, aTableTakesTheEmptyPlaceForContent)
{
    run("NewSlide");
    const ShapeRange places = view().page()->shapes().range();
    ASSERT_EQ(places.count(), 2);
    // The new slide has a title and one empty place. The table takes that place, so the count
    // stays at two; put beside it, the table would be a third shape.
    ASSERT_TRUE(insertTable(window(), 3, 3));
    const ShapeRange shapes = view().page()->shapes().range();
    ASSERT_EQ(shapes.count(), 2);
    EXPECT_TRUE(shapes.item(1)->isTitle());
    EXPECT_TRUE(shapes.item(2)->table());
}

TEST_F(Editing, lettersErasedOneAfterTheOtherComeBackTogether)
{
    Shape& shape = rectangle(100, 100, 400, 100);
    view().editor().beginTyping(shape);
    type(view(), "garden");
    for (int i = 0; i < 3; ++i)
        press(view(), "Backspace");
    EXPECT_EQ(text(shape), "gar");
    // Two steps are expected here: six typed letters and three erased ones. The first undo leads
    // from "gar" back to "garden", the second to the empty text.
    run("Undo");
    EXPECT_EQ(text(shape), "garden");
    run("Undo");
    EXPECT_EQ(text(shape), "");
}

TEST_F(Editing, wordsAreThoseOfTheLanguage)
{
    // From the end, Ctrl+Left stops before "year", and the erased word is "garden's" with the
    // space behind it: the apostrophe doesn't part it. The third text has no spaces and still
    // loses only its last character, so spaces alone can't mark the words. In the fourth only the
    // "b" goes, and the space before it stays.
    static const struct {
        const char* text;
        const char* keys;
        const char* left; // after the keys, then Ctrl+Backspace
    } cases[] = {{"The garden's year", "Ctrl+Left", "The year"},
                 {"The garden's year", "End", "The garden's "},
                 {"\xE6\x98\xA5\xE5\xA4\xA9\xE6\x9D\xA5\xE4\xBA\x86", "End", "\xE6\x98\xA5\xE5\xA4\xA9\xE6\x9D\xA5"},
                 {"a \xF0\x9F\x8C\xB1 b", "End", "a \xF0\x9F\x8C\xB1 "}};
    for (const auto& one : cases) {
        Shape& shape = rectangle(100, 100, 400, 100, one.text);
        view().editor().beginTyping(shape);
        press(view(), one.keys);
        press(view(), "Ctrl+Backspace");
        EXPECT_EQ(text(shape), QString::fromUtf8(one.left)) << one.text;
    }
    Shape& shape = rectangle(100, 300, 400, 100, "garden's");
    view().editor().beginTyping(shape);
    // The double click has to select the whole word with its apostrophe; what Ctrl+C then puts on
    // the clipboard shows how far the selection reaches.
    mouse(view(), QEvent::MouseButtonDblClick, middle(shape));
    press(view(), "Ctrl+C");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "garden's");
}

TEST_F(Editing, composedLettersAreSeenBeforeTheyAreText)
{
    Shape& shape = rectangle(100, 100, 400, 100);
    presentation().selection().setShapes(ShapeRange({&shape}));
    // The shape is only selected, nobody has begun to type. The first unfinished letters must open
    // the editor by themselves, as typed ones do.
    compose(view(), "chun");
    EXPECT_TRUE(view().editor().isTyping());
    EXPECT_EQ(text(shape), "");
    const QImage composing = view().grab().toImage();
    compose(view(), "tian");
    // The text of the shape is empty before and after, so only the unfinished letters can make the
    // two pictures differ.
    EXPECT_NE(view().grab().toImage(), composing);
    compose(view(), "", "\xE6\x98\xA5\xE5\xA4\xA9");
    EXPECT_EQ(text(shape), QString::fromUtf8("\xE6\x98\xA5\xE5\xA4\xA9"));
    // Asked as a plain QWidget, where inputMethodQuery() is public whatever the view's class makes
    // of its override. The input method places its window by this rectangle, so it has to lie at
    // the height of the text, within two pixels.
    const QWidget& asked = view();
    EXPECT_NEAR(asked.inputMethodQuery(Qt::ImCursorRectangle).toRect().center().y(), middle(shape).y(), 2);
}

TEST_F(Editing, tabWalksThroughTheCellsOfATable)
{
    insertTable(window(), 4, 4);
    Shape* shape = selected().at(0);
    const Table& table = *shape->table();
    click(view(), middle(*table.cell(2, 3)));
    type(view(), "Beans");
    press(view(), "Tab");
    type(view(), "12");
    // From (2, 4) this goes on to the third row, and Shift+Tab comes back. The caret must then
    // stand behind "12" without selecting it, so that the "0" makes "120" and doesn't replace it.
    press(view(), "Tab");
    press(view(), "Shift+Tab");
    type(view(), "0");
    EXPECT_EQ(text(*table.cell(2, 3)), "Beans");
    EXPECT_EQ(text(*table.cell(2, 4)), "120");
    // While a cell is edited the selection still names the table, not the cell.
    EXPECT_EQ(selected(), std::vector<Shape*>{shape});
    click(view(), middle(*table.cell(4, 1)));
    type(view(), "x");
    EXPECT_EQ(text(*table.cell(4, 1)), "x");
    // Four steps, undone from the last: "x", "0", "12", "Beans". Going to another cell ends a
    // step, even when the caret later returns to the same cell.
    for (int i = 0; i < 4; ++i)
        run("Undo");
    EXPECT_EQ(text(*table.cell(2, 3)), "");

    view().editor().beginTyping(*table.cell(4, 4));
    // There is no cell behind the last one, so Tab adds a fifth row and goes to its first cell.
    press(view(), "Tab");
    type(view(), "Peas");
    ASSERT_EQ(table.rowCount(), 5);
    EXPECT_EQ(text(*table.cell(5, 1)), "Peas");
}

TEST_F(Editing, newSlidesAreThereToBeFilled)
{
    presentation().slides().item(1)->select();
    constexpr double pointsPerPixel = 0.75;
    for (const auto& [before, size] :
         {std::pair(LayoutSectionHeader, QSize(1600, 1000)), {LayoutTitleOnly, QSize(32, 20)}}) {
        // The slide with the layout under test is put in second place and selected, so the new one
        // has to become the third. The second round does the same again in front of the slides of
        // the first.
        presentation().slides().add(2, before).item(1)->select();
        run("NewSlide");
        _Slide& slide = *presentation().selection().currentSlide();
        ASSERT_EQ(slide.index(), 3);
        // No click comes before this: a new slide takes the first letters into its title. Esc then
        // ends the typing, so that the picture isn't inserted from within the title.
        type(view(), "Spring");
        press(view(), "Esc");
        const std::vector<Shape*> places = slide.shapes().range().shapes();
        ASSERT_EQ(places.size(), 2u);
        EXPECT_EQ(text(*places[0]), "Spring");

        const QRectF room = places[1]->frame();
        const QTemporaryDir folder;
        ASSERT_TRUE(plainImage(Qt::darkGreen, size.width(), size.height()).save(folder.filePath("a.png")));
        queueDialogAnswer(folder.filePath("a.png"));
        run("InsertPicture");
        EXPECT_EQ(slide.shapes().count(), 2);
        EXPECT_TRUE(places[1]->drawing().isPicture());
        // The picture has replaced the empty place, hence still two shapes, and lies within its
        // old frame but for one point of tolerance. Both sizes have the ratio 1.6, which must
        // survive.
        EXPECT_TRUE(room.adjusted(-1, -1, 1, 1).contains(places[1]->frame()));
        EXPECT_NEAR(places[1]->width() / places[1]->height(), 1.6, 0.01);
        // 1600 pixels make 1200 points, 32 pixels make 24. The large picture is thus held by the
        // room it has, and the small one by its own size: it may not grow to fill the place.
        EXPECT_LE(places[1]->width(), size.width() * pointsPerPixel + 0.1) << "not blown up";
    }
}

TEST_F(Editing, newSlidesFollowOnesWithATitleAndRoomBelow)
{
    _Master& master = *view().page()->master();
    CustomLayout* usual = master.layoutByCode(LayoutObject);
    CustomLayout& untitled = *usual->copyTo(master, -1);
    for (Shape* shape : untitled.shapes().range())
        if (shape->isTitle())
            shape->remove();
    // With its "type" removed below, this copy can no longer be known as a section header by that
    // mark. What is left to go by is its form, with a first shape 200 high.
    CustomLayout& section = *master.layoutByCode(LayoutSectionHeader)->copyTo(master, -1);
    presentation().transactionTool().change([&] {
        section.journal().removeAttribute(section.node(), "type");
        return section.shapes().range().item(1)->setHeight(200);
    });
    // Neither layout is one to go on with, so after both the new slide gets the usual one with
    // title and content.
    for (CustomLayout* before : {&untitled, &section}) {
        presentation().slides().add(2, *before).item(1)->select();
        run("NewSlide");
        EXPECT_EQ(presentation().selection().currentSlide()->layout(), usual);
    }
}

TEST_F(Editing, newSlidesHaveRoomForContentWhereTheMasterHasIt)
{
    _Master& master = *view().page()->master();
    CustomLayout* unmarked = master.layoutByCode(LayoutObject);
    // Without "type" the layout can't be found by its code any more, only by the places it has.
    presentation().transactionTool().change([&] {
        unmarked->journal().removeAttribute(unmarked->node(), "type");
        return S_OK;
    });
    // The slides behind move up with each removal, so it is the second that goes until one is
    // left. That way the layouts of the fixture's other slides don't count below.
    while (presentation().slides().count() > 1)
        presentation().slides().item(2)->remove();
    presentation().slides().add(2, LayoutTitleOnly).item(1)->select();
    run("NewSlide");
    EXPECT_EQ(presentation().selection().currentSlide()->layout(), unmarked);
    run("Undo");

    // This is now the title-only layout. With the slide added next two slides have it, and the
    // same command that chose the layout with content after a single one must keep to it.
    CustomLayout* usual = presentation().slides().item(2)->layout();
    presentation().slides().add(3, *usual).item(1)->select();
    run("NewSlide");
    EXPECT_EQ(presentation().selection().currentSlide()->layout(), usual) << "as several slides have it";
}

TEST_F(Editing, newSlidesHavePlacesForWordsWhereHeadlinesAreNoTitles)
{
    _Master& master = *view().page()->master();
    CustomLayout& untitled = *master.layoutByCode(LayoutObject)->copyTo(master, -1);
    presentation().transactionTool().change([&] {
        // Afterwards no layout is marked, and only the copy still has shapes, those that aren't
        // titles. A new slide has nothing else to offer room for words, so it has to stay with the
        // copy although that has no title.
        for (CustomLayout* layout : master.layouts()) {
            layout->journal().removeAttribute(layout->node(), "type");
            for (Shape* shape : layout->shapes().range())
                if (shape->isTitle() || layout != &untitled)
                    shape->remove();
        }
        return S_OK;
    });
    presentation().slides().add(2, untitled).item(1)->select();
    run("NewSlide");
    EXPECT_EQ(presentation().selection().currentSlide()->layout(), &untitled);
}

TEST_F(Editing, picturesKeepTheirFormInPlacesThatFitTheirText)
{
    const Shape& onLayout = *view().page()->master()->layoutByCode(LayoutObject)->shapes().range().item(2);
    presentation().transactionTool().change([&] {
        // Makes the content place of the layout one that changes its size with its text. The kinds
        // of fitting exclude each other in "a:bodyPr", so the others are removed before
        // "a:spAutoFit" is put in.
        const pugi::xml_node properties = onLayout.node().child("p:txBody").child("a:bodyPr");
        onLayout.journal().removeChildren(properties, {"a:normAutofit", "a:noAutofit"});
        onLayout.journal().ensure(properties, "a:spAutoFit");
        return S_OK;
    });
    run("NewSlide");
    Shape& place = *view().page()->shapes().range().item(2);
    const QTemporaryDir folder;
    ASSERT_TRUE(plainImage(Qt::darkGreen, 400, 250).save(folder.filePath("a.png")));
    queueDialogAnswer(folder.filePath("a.png"));
    run("InsertPicture");
    EXPECT_TRUE(place.drawing().isPicture());
    // 400 by 250 pixels make the ratio 1.6. The place must not keep a height that came from
    // fitting its text: the picture would then be stretched, or cropped below, which the next
    // check rules out.
    EXPECT_NEAR(place.width() / place.height(), 1.6, 0.01);
    EXPECT_NEAR(place.picture().cropBottom(), 0, 0.1);
}

TEST_F(Editing, picturesStandBesideWhatIsWritten)
{
    run("NewSlide");
    const ShapeRange places = view().page()->shapes().range();
    places.item(1)->textFrame().textRange().setText("Spring");
    const QTemporaryDir folder;
    ASSERT_TRUE(plainImage(Qt::darkGreen, 1600, 1000).save(folder.filePath("a.png")));
    // Each text becomes three paragraphs, parted by "\r": once short ones that leave much room
    // beside them, once long ones of 57 characters each.
    for (const QString& point : {QStringLiteral("They wake"), QStringLiteral("They fly two miles ").repeated(3)}) {
        places.item(2)->textFrame().textRange().setText(point + "\r" + point + "\r" + point);
        queueDialogAnswer(folder.filePath("a.png"));
        run("InsertPicture");
        // Measured after the insertion, so the words count where they stand then, should they have
        // been moved for the picture. It is their bounds that must stay clear, not the frame of
        // the place, whose empty part may be covered.
        const TextRange points = places.item(2)->textFrame().textRange();
        const QRectF written(points.boundLeft(), points.boundTop(), points.boundWidth(), points.boundHeight());
        Shape& picture = *selected().at(0);
        EXPECT_FALSE(picture.frame().intersects(written)) << point.toStdString();
        // Keeps the picture from getting out of the way by becoming tiny.
        EXPECT_GT(picture.width(), 200);
        // The second text then meets the slide without the picture of the first.
        picture.remove();
    }
}

TEST_F(Editing, rowsAndColumnsComeAndGoAtTheCaret)
{
    insertTable(window(), 4, 4);
    Shape* shape = selected().at(0);
    const Table& table = *shape->table();
    const auto choose = [&](const char* command) { commandNamed(window(), QLatin1String(command))->trigger(); };
    click(view(), middle(*table.cell(2, 3)));
    type(view(), "Beans");
    // A new row above the second one moves "Beans" from (2, 3) to (3, 3); the column to the left
    // below moves it on to (3, 4).
    choose("RowsAbove");
    EXPECT_EQ(text(*table.cell(3, 3)), "Beans");
    EXPECT_EQ(presentation().transactionTool().undoName(), "Insert Rows Above");

    view().editor().beginTyping(*table.cell(3, 3));
    choose("ColumnsLeft");
    EXPECT_EQ(text(*table.cell(3, 4)), "Beans");
    // The fifth column must not push the table over the right edge of the page.
    EXPECT_LE(shape->frame().right(), shape->page().size().width() + 0.1);
    view().editor().beginTyping(*table.cell(3, 4));
    // Takes the column with "Beans", so five become four again, and the undo has to bring back the
    // text with the column.
    choose("DeleteColumns");
    EXPECT_EQ(table.columnCount(), 4);
    run("Undo");
    EXPECT_EQ(text(*table.cell(3, 4)), "Beans");
}

TEST_F(Editing, tabAndEnterMakeLists)
{
    Shape& shape = rectangle(100, 100, 400, 300);
    view().editor().beginTyping(shape);
    type(view(), "a");
    press(view(), "Return");
    type(view(), "b");
    // Only the paragraph of the caret, "b", gets a bullet, "a" stays without. The next Return
    // hands the bullet on to "c", and later to "d".
    run("Bullets");
    press(view(), "Return");
    press(view(), "Tab");
    type(view(), "c");
    press(view(), "Return");
    press(view(), "Shift+Tab");
    type(view(), "d");
    // The same key does two things: at the start of a paragraph it went one level down, as for
    // "c"; behind the letter "d" it writes a tab, so the text ends in "d\t" and the level stays 1.
    press(view(), "Tab");
    const TextRange range = shape.textFrame().textRange();
    EXPECT_EQ(range.text(), "a\rb\rc\rd\t");
    QList<int> levels;
    QList<int> bullets;
    for (int i = 1; i <= range.paragraphCount(); ++i) {
        levels.append(range.paragraph(i).paragraphFormat().level());
        bullets.append(range.paragraph(i).paragraphFormat().bulletKind());
    }
    EXPECT_EQ(levels, (QList<int>{1, 1, 2, 1}));
    EXPECT_EQ(bullets, (QList<int>{BulletNone, BulletCharacter, BulletCharacter, BulletCharacter}));
}

TEST_F(Editing, escapeSnapsBackWhatIsDragged)
{
    Shape& shape = rectangle(100, 100, 200, 100);
    const QRectF before = shape.frame();
    const int steps = presentation().transactionTool().undoCount();
    // Two kinds of dragging: from the middle the shape is moved, from (300, 200), its lower right
    // corner, it is resized.
    for (const QPointF& from : {middle(shape), at(300, 200)}) {
        mouse(view(), QEvent::MouseButtonPress, from);
        mouse(view(), QEvent::MouseMove, from + QPointF(40, 40));
        press(view(), "Esc");
        // The button is still held after Esc. Neither this move nor the release may take up the
        // dragging again.
        mouse(view(), QEvent::MouseMove, from + QPointF(60, 60));
        mouse(view(), QEvent::MouseButtonRelease, from + QPointF(60, 60));
        EXPECT_EQ(shape.frame(), before);
        EXPECT_EQ(selected(), std::vector<Shape*>{&shape});
    }
    SlideListWidget& list = *window().currentSubWindow()->content()->slideList();
    const int first = presentation().slides().item(1)->id();
    mouse(*list.viewport(), QEvent::MouseButtonPress, list.thumbnail(0).center());
    mouse(*list.viewport(), QEvent::MouseMove, list.thumbnail(2).center() + QPoint(0, 20));
    // Keys go to the list itself, mouse events to its viewport, as in Qt's scroll areas.
    press(list, "Esc");
    mouse(*list.viewport(), QEvent::MouseButtonRelease, list.thumbnail(2).center() + QPoint(0, 20));
    EXPECT_EQ(presentation().slides().item(1)->id(), first);
    // What was broken off leaves no step behind, neither on the page nor in the list.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
}

TEST_F(Editing, slidesGoWhereTheyAreDropped)
{
    SlideListWidget& list = *window().currentSubWindow()->content()->slideList();
    const auto ids = [this] {
        QList<int> ids;
        for (const _Slide* slide : presentation().slides().range())
            ids.append(slide->id());
        return ids;
    };
    const QList<int> before = ids();
    // Dropped 30 pixels further down, the slide is still in its own place, so the order stays as
    // it was.
    drag(*list.viewport(), list.thumbnail(0).center(), list.thumbnail(0).center() + QPoint(0, 30));
    EXPECT_EQ(ids(), before);
    const int steps = presentation().transactionTool().undoCount();
    // A drop just below the middle of the third thumbnail puts the first slide behind it: 1, 2, 3
    // become 2, 3, 1, in a single step. The ids show it, since they stay with their slides while
    // the numbers change.
    drag(*list.viewport(), list.thumbnail(0).center(), list.thumbnail(2).center() + QPoint(0, 10));
    EXPECT_EQ(ids(), (QList<int>{before[1], before[2], before[0]}));
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    run("Undo");
    EXPECT_EQ(ids(), before);
}

TEST_F(Editing, shiftChoosesSlidesFromTheOneThatIsShown)
{
    SlideListWidget& list = *window().currentSubWindow()->content()->slideList();
    click(*list.viewport(), list.thumbnail(2).center());
    // Leaves two slides. Shift+Up has to start from the one that is shown now and not from the
    // deleted one, so both end up selected.
    press(list, "Del");
    press(list, "Shift+Up");
    EXPECT_EQ(presentation().selection().slides().count(), 2);
    // Selected through the presentation, past the list. The Shift click on the first thumbnail
    // must reach from this slide, not from the one that the list was last clicked on.
    presentation().slides().item(2)->select();
    click(*list.viewport(), list.thumbnail(0).center(), Qt::ShiftModifier);
    EXPECT_EQ(presentation().selection().slides().count(), 2);
}

TEST_F(Editing, theListGoesOnPaintingSlidesThatTakeLong)
{
    const SlideListWidget& list = *window().currentSubWindow()->content()->slideList();
    presentation().transactionTool().begin();
    // Pictures of 3000 by 2000 pixels, each slide with a colour of its own, take long to paint.
    // All go into one open step, so they arrive with one commit.
    for (_Slide* slide : presentation().slides().range())
        slide->shapes().addPicture(pngOf(plainImage(QColor::fromHsv(slide->index() * 60, 255, 255), 3000, 2000)), 0, 0);
    presentation().transactionTool().commit("Insert Picture");
    EXPECT_TRUE(waitUntil([&] {
        const SlideRange slides = presentation().slides().range();
        return std::all_of(slides.begin(), slides.end(), [&](const _Slide* slide) {
            // Null as long as no picture of the slide in exactly this size is kept. Slides count
            // from 1 and thumbnails from 0, hence the minus one. After the commit nothing asks for
            // the paintings; the list has to go on until the last slide is done.
            return !drawing::keptPicture(*slide, list.thumbnail(slide->index() - 1).size()).isNull();
        });
    }));
}

TEST_F(Editing, notesComeBackWithTheirSlide)
{
    auto* notes = window().findChild<NotesWidget*>();
    notes->insertPlainText("Water the beans");
    // With all slides selected the notes are those of the last one, so "At noon" goes to the
    // third. The words for the first slide must have been written to it before the change; nothing
    // here calls writeNotes().
    presentation().selection().setSlides(presentation().slides().range());
    notes->insertPlainText("At noon");
    // All three slides go while "At noon" stands in the widget. It has to reach its slide before
    // that is removed, or the undo would bring the slide back without it.
    run("DeleteSlide");
    EXPECT_EQ(presentation().slides().count(), 0);
    EXPECT_FALSE(notes->isEnabled());
    run("Undo");
    EXPECT_EQ(presentation().slides().item(1)->notesText(), "Water the beans");
    EXPECT_EQ(presentation().slides().item(3)->notesText(), "At noon");
    EXPECT_EQ(notes->toPlainText(), "At noon");
}

TEST_F(Editing, notesGetOnlyWhatWasTyped)
{
    auto* notes = window().findChild<NotesWidget*>();
    _Slide& slide = *presentation().slides().item(2);
    // A no-break space, a line break within a paragraph and the end of a paragraph: characters
    // that Qt's text documents hold or give back in another form, so comparing the texts
    // carelessly would find a change where there is none.
    const QString text = QStringLiteral("At 12\u00A0h\vsharp\rWater");
    slide.setNotesText(text);
    const Shape& shape = *NotesPage::of(presentation(), slide.part()->firstTarget("/notesSlide"))->textShape();
    // Characters count from 0, so 3 and 4 are "12".
    shape.textFrame().textRange().characters(3, 2).font().setSize(40);
    const auto untouched = presentation().journal().position();
    slide.select();
    notes->writeNotes();
    // Writing without having typed must not touch the document at all: even setting the same text
    // would move the journal on.
    EXPECT_EQ(presentation().journal().position(), untouched);

    notes->insertPlainText("(");
    notes->moveCursor(QTextCursor::End);
    notes->insertPlainText(")");
    notes->writeNotes();
    EXPECT_EQ(slide.notesText(), '(' + text + ')');
    // The bracket in front moves "12" from 3 to 4. Its size is still there only if the new text
    // was worked in, not put in place of the old.
    EXPECT_EQ(shape.textFrame().textRange().characters(4, 2).font().size(), 40);
}

TEST_F(Editing, theMembersOfAnOpenedGroupAreWhatIsClicked)
{
    Shape& left = rectangle(100, 100, 100, 100, "left");
    Shape& right = rectangle(300, 100, 100, 100, "right");
    presentation().selection().setShapes(ShapeRange({&left, &right}));
    run("Group");
    const QRectF place = left.frame();
    // The group is selected since it was made, and a click in it now reaches the member below the
    // pointer. Dragging the other member below takes that one alone and leaves the first where it
    // is.
    click(view(), middle(left));
    EXPECT_EQ(presentation().selection().childShapes().shapes(), std::vector<Shape*>{&left});
    drag(view(), middle(right), middle(right) + QPointF(30, 0));
    EXPECT_EQ(left.frame(), place);
    EXPECT_GT(right.frame().left(), 310);
    EXPECT_EQ(presentation().selection().childShapes().shapes(), std::vector<Shape*>{&right});

    press(view(), "Ctrl+X");
    EXPECT_EQ(presentation().transactionTool().undoName(), "Cut");
    // Only the chosen member leaves, and it is pasted on the next slide as a shape of its own. A
    // pasted shape is the last one of the page, hence count + 1.
    EXPECT_TRUE(right.isFree());
    presentation().slides().item(2)->select();
    const int count = view().page()->shapes().count();
    press(view(), "Ctrl+V");
    ASSERT_EQ(view().page()->shapes().count(), count + 1);
    EXPECT_EQ(text(*view().page()->shapes().item(count + 1)), "right");
}

TEST_F(Editing, aShapeIsPastedOnTheSlideThatWasChosenInTheList)
{
    Shape& shape = rectangle(100, 100, 100, 100, "sun");
    presentation().selection().setShapes(ShapeRange({&shape}));
    press(view(), "Ctrl+C");
    SlideListWidget& list = *window().currentSubWindow()->content()->slideList();
    click(*list.viewport(), list.thumbnail(2).center());
    const int count = view().page()->shapes().count();
    // The list has the key, but the clipboard holds a shape. It must land on the page of the
    // chosen slide, in the place it had on its own, and not be refused for want of a slide.
    press(list, "Ctrl+V");
    ASSERT_EQ(view().page()->shapes().count(), count + 1);
    EXPECT_EQ(view().page()->shapes().item(count + 1)->frame(), shape.frame());

    // And slides, whatever has the focus.
    press(list, "Ctrl+C");
    presentation().selection().unselect();
    press(view(), "Ctrl+V");
    // Here it is the other way round: a slide was copied in the list, and the page pastes it, so
    // three become four.
    EXPECT_EQ(presentation().slides().count(), 4);
}

TEST_F(Editing, textThatIsCutAndPastedLooksAsItDid)
{
    Shape& shape = rectangle(100, 100, 500, 300, "Sun and rain\rPeas\rBeans");
    TextRange range = shape.textFrame().textRange();
    // Counted from 0 this is "and", and the next line makes "rain" larger. Different looks within
    // one line, bullets and a second level are what the pictures compared below would show if one
    // got lost.
    range.characters(4, 3).font().setBold(true);
    range.characters(8, 4).font().setSize(32);
    range.paragraph(2).paragraphFormat().setBulletKind(BulletCharacter);
    range.paragraph(3).paragraphFormat().setBulletKind(BulletCharacter);
    range.paragraph(3).paragraphFormat().setLevel(2);
    const QImage before = drawing::paintSlide(*view().page());

    // All of it, and a part of a line; back to where it was, and into another shape.
    view().editor().beginTyping(shape);
    press(view(), "Ctrl+A");
    press(view(), "Ctrl+X");
    EXPECT_EQ(text(shape), "");
    press(view(), "Ctrl+V");
    EXPECT_EQ(drawing::paintSlide(*view().page()), before);
    press(view(), "Ctrl+Home");
    // Four steps to the right pass "Sun ", the other eight select "and rain", a piece with two
    // looks that ends before the end of the paragraph.
    for (int i = 0; i < 12; ++i)
        press(view(), i < 4 ? "Right" : "Shift+Right");
    press(view(), "Ctrl+X");
    press(view(), "Ctrl+V");
    EXPECT_EQ(drawing::paintSlide(*view().page()), before);
    EXPECT_EQ(presentation().transactionTool().undoName(), "Paste");

    Shape& other = rectangle(100, 420, 500, 100, "Much ");
    view().editor().beginTyping(other);
    press(view(), "Ctrl+V");
    EXPECT_EQ(text(other), "Much and rain");
    // "and" now stands from 5 to 7, so 6 and 7 are its "nd". The look comes along with the words,
    // while "Much" in front of them keeps its own.
    EXPECT_EQ(other.textFrame().textRange().characters(6, 2).font().bold(), TriTrue);
    EXPECT_EQ(other.textFrame().textRange().characters(0, 4).font().bold(), TriFalse);
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "and rain");
}

TEST_F(Editing, aLookChosenWithOnlyACaretIsForItsWordOrTheNextLetters)
{
    Shape& shape = rectangle(100, 100, 600, 100, "one two three");
    const auto isBold = [&](int at) {
        return shape.textFrame().textRange().characters(at, 1).font().bold() == TriTrue;
    };
    view().editor().beginTyping(shape);
    press(view(), "Ctrl+Left");
    press(view(), "Ctrl+Left");
    press(view(), "Right"); // t|wo
    // With the caret inside a word and nothing selected the whole word changes, "two" from 4 to 6,
    // and not its neighbours at 2 and 8.
    run("Bold");
    EXPECT_FALSE(isBold(2));
    EXPECT_TRUE(isBold(4) && isBold(6));
    EXPECT_FALSE(isBold(8));
    run("Undo");
    EXPECT_FALSE(isBold(4));

    const int steps = presentation().transactionTool().undoCount();
    const float size = shape.textFrame().textRange().font().size();
    press(view(), "End");
    // At the end of the text the look is only kept in mind for the letters to come. The button
    // already shows it, but the text is the same and no step is made.
    run("Bold");
    run("FontLarger");
    run("FontLarger");
    KCommand* bold = window().commands()->command("Bold");
    bold->update();
    EXPECT_TRUE(bold->isChecked());
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    press(view(), "Return"); // the look waits for letters
    type(view(), "four");
    EXPECT_EQ(text(shape), "one two three\rfour");
    EXPECT_FALSE(isBold(12));
    // "four" stands from 14 to 17, behind the paragraph mark at 13. The look that was waiting has
    // survived the Return, and the "e" at 12 hasn't taken it on.
    EXPECT_TRUE(isBold(14) && isBold(17));
    EXPECT_GT(shape.textFrame().textRange().characters(17, 1).font().size(), size);
    run("Bold");
    type(view(), "!");
    EXPECT_FALSE(isBold(18));
    run("Bold");
    // Moving the caret drops the look that was waiting, so the "!" at 19 is written like its
    // neighbour at 18.
    press(view(), "Home"); // whoever goes elsewhere writes as it is there
    press(view(), "End");
    type(view(), "!");
    EXPECT_FALSE(isBold(19));
}

TEST_F(Editing, shortcutsMeanWhatHasTheFocus)
{
    // Emits the signal of the window's own shortcuts, so it tests what they do with the focus as
    // it is, without a key that the platform would have to deliver.
    const auto shortcut = [this](const char* keys) {
        for (QShortcut* one : window().findChildren<QShortcut*>())
            if (one->key() == QKeySequence(QString::fromUtf8(keys)))
                emit one->activated();
    };
    Shape& shape = rectangle(100, 100, 100, 100, "sun");
    presentation().selection().setShapes(ShapeRange({&shape}));
    window().findChild<NotesWidget*>()->setFocus();
    // The shape is still selected, but the notes have the focus: the shortcuts must leave shape
    // and page alone.
    shortcut("Ctrl+B");
    shortcut("Ctrl+D");
    EXPECT_NE(shape.textFrame().textRange().font().bold(), TriTrue);
    EXPECT_EQ(view().page()->shapes().count(), 1);
    view().setFocus();
    shortcut("Ctrl+B");
    EXPECT_EQ(shape.textFrame().textRange().font().bold(), TriTrue);

    SlideListWidget& list = *window().currentSubWindow()->content()->slideList();
    click(*list.viewport(), list.thumbnail(1).center());
    list.setFocus();
    shortcut("Ctrl+D");
    EXPECT_EQ(presentation().slides().count(), 4);
    // Cut is run as a command and not by its shortcut; it too has to go by the focus and take the
    // slide from the list, so four become three.
    run("Cut");
    EXPECT_EQ(presentation().slides().count(), 3);
}

TEST_F(Editing, picturesArePastedWhileTextIsEdited)
{
    Shape& shape = rectangle(100, 100, 100, 100, "sun");
    QTemporaryDir folder;
    const QString path = folder.filePath("red.png");
    ASSERT_TRUE(plainImage(Qt::red).save(path));
    auto* file = new QMimeData;
    file->setUrls({QUrl::fromLocalFile(path)});
    auto* image = new QMimeData;
    image->setImageData(plainImage(Qt::red));
    // The same picture as a file and as image data. The clipboard takes ownership of what it is
    // given, so neither is deleted here.
    for (QMimeData* data : {file, image}) {
        view().editor().beginTyping(shape);
        QGuiApplication::clipboard()->setMimeData(data);
        press(view(), "Ctrl+V");
        // The picture doesn't go into the text: it becomes a selected shape of its own, and the
        // words being edited stay as they were.
        ASSERT_EQ(selected().size(), 1u);
        EXPECT_EQ(selected().front()->type(), ShapeType::Picture);
        EXPECT_EQ(text(shape), "sun");
    }
}

TEST_F(Editing, picturesThatComeTogetherLieSideBySide)
{
    QTemporaryDir folder;
    QList<QUrl> files;
    // Widths that differ this much, 4000 pixels in all, with one height. They have to be fitted
    // into the page without covering one another.
    for (const int width : {1600, 300, 900, 200, 1000}) {
        files.append(QUrl::fromLocalFile(folder.filePath(QString::number(width) + ".png")));
        ASSERT_TRUE(plainImage(Qt::red, width, 900).save(files.last().toLocalFile()));
    }
    auto* data = new QMimeData;
    data->setUrls(files);
    QGuiApplication::clipboard()->setMimeData(data);
    run("Paste");
    const std::vector<Shape*> pictures = selected();
    ASSERT_EQ(pictures.size(), 5u);
    const QRectF page(0, 0, presentation().pageSetup().width(), presentation().pageSetup().height());
    for (const Shape* one : pictures) {
        EXPECT_TRUE(page.contains(one->frame()));
        for (const Shape* other : pictures)
            EXPECT_TRUE(one == other || !one->frame().intersects(other->frame()));
    }
    run("Undo");
    // The first of the five is gone after one undo. Had each come in a step of its own, only the
    // last would be.
    EXPECT_TRUE(pictures.front()->isFree());
}

TEST_F(Editing, shiftAddsAndTakesAway)
{
    Shape& left = rectangle(100, 100, 100, 100, "left");
    Shape& right = rectangle(300, 100, 100, 100, "right");
    Shape& below = rectangle(300, 300, 100, 100, "below");
    click(view(), middle(left));
    click(view(), middle(right), Qt::ShiftModifier);
    EXPECT_EQ(selected(), (std::vector<Shape*>{&left, &right}));
    // Begins on empty ground, so it draws a frame, and that encloses "below" alone, which reaches
    // from (300, 300) to (400, 400). Shift keeps the two that were selected before.
    drag(view(), at(250, 250), at(450, 450), Qt::ShiftModifier);
    EXPECT_EQ(selected(), (std::vector<Shape*>{&left, &right, &below}));
    click(view(), middle(right), Qt::ShiftModifier);
    EXPECT_EQ(selected(), (std::vector<Shape*>{&left, &below}));
}

TEST_F(Editing, linesAndFramesAreTakenWhereTheyAreSeen)
{
    Shape& below = rectangle(150, 150, 100, 60, "below");
    Shape* line = view().page()->shapes().addLine(100, 100, 500, 400);
    ASSERT_TRUE(line);
    // At 200 the line is at a height of 175, so this point lies 15 below it, within the rectangle.
    // The frame of the line covers the spot and lies in front, but only the line itself counts. At
    // 400 the line is at 325, which the next click hits.
    click(view(), at(200, 190));
    EXPECT_EQ(selected(), std::vector<Shape*>{&below});
    click(view(), at(400, 325));
    EXPECT_EQ(selected(), std::vector<Shape*>{line});

    // A level line moves as a whole in its middle, and grows at its ends.
    Shape* level = view().page()->shapes().addLine(100, 50, 500, 50);
    click(view(), at(300, 50));
    // The line has no height, so the handles above and below its middle would fall together with
    // it. The middle must still move the line, from 50 to 80.
    drag(view(), at(300, 50), at(300, 80));
    EXPECT_NEAR(level->top(), 80, 1);
    EXPECT_NEAR(level->height(), 0, 0.1);
    // The end goes 50 to the right and 15 down. The width grows from 400 to 450, but the line
    // stays level at 80.
    drag(view(), at(500, 80), at(550, 95));
    EXPECT_NEAR(level->width(), 450, 1);
    EXPECT_NEAR(level->top(), 80, 1);
}

TEST_F(Editing, aTurnedShapeGrowsWhereItIsPulled)
{
    Shape& shape = rectangle(200, 200, 200, 100);
    shape.setRotation(90); // stands from (250, 150) to (350, 350)
    click(view(), middle(shape));
    // Pulls the middle of the lower edge from 350 to 400. For the shape itself that is its width,
    // which grows from 200 to 250, and its middle has to move from 250 to 275, or the upper edge
    // wouldn't stay at 150.
    drag(view(), at(300, 350), at(300, 400));
    const QRectF seen = ShapeRange({&shape}).outerRectangle();
    EXPECT_NEAR(seen.top() / 20, 150, 1);
    EXPECT_NEAR(seen.bottom() / 20, 400, 1);
    EXPECT_NEAR(seen.width() / 20, 100, 1);
}

TEST_F(Editing, shapesGoToTheBackTogether)
{
    Shape& other = rectangle(100, 100, 100, 100);
    Shape& lower = rectangle(120, 120, 100, 100);
    Shape& upper = rectangle(140, 140, 100, 100);
    presentation().selection().setShapes(ShapeRange({&lower, &upper}));
    run("ToBack");
    // Shapes are listed from the back to the front. The two move together and keep their order
    // among themselves.
    EXPECT_EQ(view().page()->shapes().range().shapes(), (std::vector<Shape*>{&lower, &upper, &other}));
    run("ToFront");
    EXPECT_EQ(view().page()->shapes().range().shapes(), (std::vector<Shape*>{&other, &lower, &upper}));
    const int steps = presentation().transactionTool().undoCount();
    // They are in front already, so nothing changes and no step may be made.
    run("ToFront");
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
}

TEST_F(Editing, deleteInTheMenuTakesTheShapeAndNotALetter)
{
    Shape& shape = rectangle(100, 100, 200, 100, "sun");
    view().editor().beginTyping(shape);
    press(view(), "Home");
    // The caret stands before the "s". Taken for the key, the command would leave "un"; it is to
    // delete the shape.
    run("Delete");
    EXPECT_TRUE(shape.isFree());
    run("Undo");
    EXPECT_EQ(text(shape), "sun");
}

TEST_F(Editing, aFileIsOpenOnlyOnce)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("garden.pptx");
    queueDialogAnswer(path);
    ASSERT_TRUE(saveDocument(presentation(), &window()));
    const _Presentation* first = &presentation();
    // From here on presentation() gives the new one, hence the pointer to the first.
    run("New");
    _Presentation* second = &presentation();
    queueDialogAnswer(path);
    // The path belongs to the first presentation, which is still open. Saving over it is refused
    // with a message, and the second stays without a path.
    EXPECT_FALSE(saveDocument(*second, &window()));
    EXPECT_EQ(shownBoxTexts().size(), 1);
    EXPECT_TRUE(second->path().isEmpty());

    const int count = DocumentCollection::instance().count();
    // Counts as opened, but only brings the presentation that has the file to the front: the
    // number stays the same.
    EXPECT_TRUE(openDocument(path, window()));
    EXPECT_EQ(DocumentCollection::instance().count(), count);
    EXPECT_EQ(&presentation(), first);

    // Now neither the path of the first presentation nor the new one has a file behind it. That
    // both lead to nothing must not make them count as the same file.
    ASSERT_TRUE(QFile::remove(path));
    queueDialogAnswer(folder.filePath("new.pptx")); // which isn't there either
    EXPECT_TRUE(saveDocument(*second, &window()));
}

TEST_F(Editing, whatOthersWroteIsNotOverwrittenUnasked)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("garden.pptx");
    queueDialogAnswer(path);
    ASSERT_TRUE(saveDocument(presentation(), &window()));
    rectangle(100, 100, 100, 100, "sun");
    // The file has changed since it was opened, but by the save before. No answer is queued, as
    // there is nothing to ask.
    ASSERT_TRUE(saveDocument(presentation(), &window()));

    const QByteArray theirs = deck().slide().shape("Theirs").saved();
    // Something else writes the file after the last save, so the next one has to ask. Cancel saves
    // nothing and leaves the other content in place.
    writeFile(path, theirs);
    queueDialogAnswer(AnswerCancel);
    EXPECT_FALSE(saveDocument(presentation(), &window()));
    EXPECT_EQ(readFile(path), theirs);

    // "No" means not over this file: the next question is for another path, which takes the second
    // answer.
    queueDialogAnswer(AnswerNo);
    queueDialogAnswer(folder.filePath("mine.pptx"));
    EXPECT_TRUE(saveDocument(presentation(), &window()));
    EXPECT_EQ(readFile(path), theirs);
    EXPECT_TRUE(saveDocument(presentation(), &window())); // there it goes on without a question
    rectangle(200, 200, 100, 100, "moon");
    // Goes past saveDocument(). The shell still has to know this content as its own, or the next
    // save would ask about a stranger's change.
    ASSERT_EQ(presentation().saveAs(presentation().fullName()), S_OK); // as add-ons do
    EXPECT_TRUE(saveDocument(presentation(), &window()));

    writeFile(presentation().fullName(), theirs);
    queueDialogAnswer(AnswerYes);
    EXPECT_TRUE(saveDocument(presentation(), &window()));
    EXPECT_NE(readFile(presentation().fullName()), theirs);
}

TEST_F(Editing, quittingAsksAgainWhenSavingFails)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("garden.pptx");
    rectangle(100, 100, 100, 100, "sun");
    // In the order of the questions: yes, save; a path in a folder that isn't there; OK to the
    // message that it failed; then the first question comes again, yes, and a path that works.
    // Without the second round the last two answers would be left over and the file missing.
    for (const QVariant& answer :
         {QVariant(AnswerYes), QVariant("/nowhere/deck.pptx"), QVariant(AnswerOk), QVariant(AnswerYes), QVariant(path)})
        queueDialogAnswer(answer);
    kxApp->shutDown();
    EXPECT_TRUE(_Presentation::open(path));
}

TEST_F(Editing, aShowStaysOnItsSlideUntilItIsToldToGoOn)
{
    run("SlideShowFromCurrent");
    SlideShow* show = SlideShow::running(presentation());
    ASSERT_TRUE(show);
    // Keys that are pressed along with others, or are meant for the device, must not turn the
    // slide.
    for (const Qt::Key key : {Qt::Key_Alt, Qt::Key_Shift, Qt::Key_VolumeUp}) {
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
        QCoreApplication::sendEvent(show, &event);
    }
    EXPECT_EQ(show->slideNumber(), 1);
    press(*show, "Space");
    EXPECT_EQ(show->slideNumber(), 2);
    press(*show, "Esc");
    // The window goes to the slide on which the show ended, not back to the one it began with.
    EXPECT_EQ(presentation().selection().currentSlide()->index(), 2);
}

TEST_F(Editing, aShowNeverTurnsToHiddenSlides)
{
    // Of the three slides only the second is left to show.
    for (const int number : {1, 3}) {
        _Slide* slide = presentation().slides().item(number);
        SlideTransition transition = slide->transition();
        transition.hidden = TriTrue;
        slide->setTransition(transition);
    }
    presentation().slides().item(2)->select();
    run("SlideShowFromCurrent");
    SlideShow* show = SlideShow::running(presentation());
    ASSERT_TRUE(show);
    for (const char* key : {"Backspace", "Home", "End"}) {
        press(*show, key);
        EXPECT_EQ(show->slideNumber(), 2) << key;
    }
    // There is no visible slide behind the second, so going on ends the show instead of turning to
    // the third.
    press(*show, "Space");
    EXPECT_FALSE(SlideShow::running(presentation()));

    presentation().slides().item(3)->select();
    const QList<QShortcut*> shortcuts = window().findChildren<QShortcut*>();
    // F5 shows from the start, whatever is selected, here the hidden third slide. The first is
    // hidden as well, so the show begins with the second.
    for (QShortcut* shortcut : shortcuts)
        if (shortcut->key() == QKeySequence("F5"))
            emit shortcut->activated();
    ASSERT_TRUE(SlideShow::running(presentation()));
    EXPECT_EQ(SlideShow::running(presentation())->slideNumber(), 2);
}

TEST_F(Editing, whatAnOpenStepChangesIsSeenAtOnce)
{
    // Counts the paint events of the widget it watches and passes each event on, so the painting
    // itself isn't disturbed.
    struct Paints : QObject {
        bool eventFilter(QObject*, QEvent* event) override
        {
            count += event->type() == QEvent::Paint;
            return false;
        }
        int count = 0;
    } slide, list;
    Shape& shape = rectangle(100, 100, 200, 100, "sun");
    view().installEventFilter(&slide);
    window().currentSubWindow()->content()->slideList()->viewport()->installEventFilter(&list);
    const auto isPainted = [&](const std::function<void()>& edit) {
        // Lets paintings that are still due go by before counting from 0; otherwise one from an
        // earlier change could pass for that of the edit.
        runEvents(100);
        slide.count = list.count = 0;
        edit();
        return waitUntil([&] { return slide.count > 0 && list.count > 0; }, 2000);
    };
    TransactionTool& tool = presentation().transactionTool();
    ASSERT_EQ(tool.begin(), S_OK);
    // The step is still open: view and list must not wait for its commit to show the change, and
    // must show the cancel as well.
    EXPECT_TRUE(isPainted([&] { shape.setWidth(300); }));
    EXPECT_TRUE(isPainted([&] { tool.cancel(); }));
}

TEST_F(Editing, aWindowWithAPageTakesBackOnlyWhatCameAfterIt)
{
    const auto& shapes = presentation().slides().item(1)->shapes();
    presentation().slides().item(1)->select();
    const auto draw = [&](float left) {
        return editByUser(presentation(), "draw",
                          [&] { return rectangle(left, 100, 100, 100).isFree() ? E_FAIL : S_OK; });
    };
    for (int i = 0; i < 100; ++i) // from here on each new step costs the oldest
        ASSERT_TRUE(draw(100));
    const int before = shapes.count();
    ovolite::KxCommonWebDialog dialog({}, &window(), 200, 100, true, true);
    // One step more, but with the store full the number of steps is the same as before. The dialog
    // can't tell by that number that something was done since it opened.
    ASSERT_TRUE(draw(300));
    for (int turn = 0; turn < 2; ++turn) {
        for (QShortcut* keys : dialog.findChildren<QShortcut*>())
            if (keys->key() == QKeySequence(QKeySequence::Undo))
                emit keys->activated();
        // The first turn takes back the shape drawn while the dialog was open. The second must do
        // nothing: the next older step is from before the dialog.
        EXPECT_EQ(shapes.count(), before);
    }
}

TEST_F(Editing, undoShowsTheViewInWhichTheStepWasDone)
{
    const KxSubWindow& content = *window().currentSubWindow()->content();
    Shape& shape = rectangle(100, 100, 200, 100, "sun");
    presentation().selection().setShapes(ShapeRange({&shape}));
    run("DuplicateObject");
    run("MasterView");
    Shape* title = view().page()->shapes().item(1);
    presentation().selection().setShapes(ShapeRange({title}));
    run("DuplicateObject");
    run("NormalView");
    // The last step was done on the master, so undoing it from the normal view has to change to
    // the master view first. What was selected before the step, the title and not its copy, is
    // selected again; the next undo does the same for the slide.
    run("Undo");
    EXPECT_EQ(content.viewType(), KxSubWindow::MasterView);
    EXPECT_EQ(selected(), std::vector<Shape*>{title});
    run("Undo");
    EXPECT_EQ(content.viewType(), KxSubWindow::NormalView);
    EXPECT_EQ(selected(), std::vector<Shape*>{&shape});
}

TEST_F(Editing, oneClickOnAPromptIsEnough)
{
    presentation().slides().item(2)->select();
    Shape* title = view().page()->shapes().item(1);
    // The title is still empty and shows only its prompt. One click has to begin the typing, and
    // the prompt must not end up in the text.
    click(view(), middle(*title));
    EXPECT_TRUE(view().editor().isTyping());
    type(view(), "Sun");
    EXPECT_EQ(text(*title), "Sun");
}

TEST_F(Editing, wordsGoWhereTheClickWasThatSelectedTheirShape)
{
    Shape& box = rectangle(100, 100, 600, 300, "The sun");
    const text::TextLayout& layout = box.drawing().textBody()->layout();
    // The caret position 3 stands behind "The". The layout measures from the corner of the shape
    // in twentieths, so its rectangle is divided by 20 before the corner is added.
    const QPointF behindThe = layout.caretRectangle(3).center() / 20 + box.frame().topLeft();
    click(view(), at(behindThe.x(), behindThe.y()));
    type(view(), "n");
    EXPECT_EQ(text(box), "Then sun");
    // Makes the next click again one that selects the shape and places the caret at once.
    presentation().selection().unselect();
    click(view(), at(110, 110)); // beside its words
    // The click was in the upper left corner, away from the words, and the caret goes to the end
    // of the text.
    type(view(), "s");
    EXPECT_EQ(text(box), "Then suns");

    Shape& table = *view().page()->shapes().addTable(2, 2, 100, 410, 400, 100);
    // Columns are 200 wide and rows 50 high, so x = 400 lies in the second column, from 300 on,
    // and y = 490 in the second row, from 460 on.
    click(view(), at(400, 490));
    type(view(), "x");
    EXPECT_EQ(text(*table.table()->cell(2, 2)), "x");
}

TEST_F(Editing, aZoomedViewFollowsTheCaret)
{
    Shape& shape = rectangle(10, 10, 900, 500, "sun");
    view().setZoom(4);
    view().editor().beginTyping(shape);
    for (const char* keys : {"Home", "End"}) {
        press(view(), keys);
        // Zoomed four times, the page doesn't fit the view, and it has to scroll with each key.
        // toAlignedRect() rounds outwards, so the whole caret must be visible, not just a part.
        EXPECT_TRUE(view().rect().contains(view().editor().caret().toAlignedRect())) << keys;
    }
    press(view(), "PgDown");
    EXPECT_EQ(presentation().selection().currentSlide()->index(), 2);
}

TEST_F(Editing, aTouchPadTurnsOneSlideForOneStep)
{
    for (int i = 0; i < 12; ++i) {
        // Twelve times 10 make 120, what one notch of a usual wheel reports. The view has to add
        // up the small amounts: turning at each event would run to the last slide, and ignoring
        // them would stay on the first.
        QWheelEvent wheel(QPointF(5, 5), view().mapToGlobal({5, 5}), {}, {0, -10}, Qt::NoButton, Qt::NoModifier,
                          Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(&view(), &wheel);
    }
    EXPECT_EQ(presentation().selection().currentSlide()->index(), 2);
}

TEST_F(Editing, pagesAreSharpOnDenseScreens)
{
    rectangle(100, 100, 300, 100, "sun");
    QImage screen(400, 300, QImage::Format_ARGB32_Premultiplied);
    // 400 by 300 pixels now stand for 200 by 150 units, which is the rectangle painted below.
    // Drawn at 200 by 150 and then enlarged, the page would differ from the one painted at full
    // size.
    screen.setDevicePixelRatio(2);
    {
        // The braces end the painter before its image is used further. Neither image is filled
        // beforehand, so the comparison also needs drawPage() to cover each pixel.
        QPainter painter(&screen);
        drawPage(painter, {0, 0, 200, 150}, *view().page());
    }
    QImage whole(400, 300, QImage::Format_ARGB32_Premultiplied);
    {
        QPainter painter(&whole);
        drawPage(painter, {0, 0, 400, 300}, *view().page());
    }
    screen.setDevicePixelRatio(1);
    EXPECT_EQ(screen, whole);
}
