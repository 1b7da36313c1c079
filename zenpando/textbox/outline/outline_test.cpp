/*
 * Tests the outline on two layers. The first fixture writes text boxes on a deck and calls the
 * level functions directly, reading the result back from the text's properties. The second types
 * through the editor of a real view, lets idle work run and then looks for the button among the
 * application's windows.
 */
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/textbox/outline/kxpandoselectoutlinebutton.h"
#include "zenpando/textbox/outline/outline_levels.h"
#include "zenpando/textbox/outline/outlinepicker.h"

#include "host/document/selection.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/slideeditor.h"
#include "host/text/textbody.h"

#include <QApplication>

namespace
{

// The tables below are in points, the text's properties in twips, so values are multiplied on the
// way in and divided on the way out.
constexpr int twips = 20;

struct Line {
    const char* text;
    int level;
    int bullet = BulletNone;
    int left = 0; // points
    int size = 18;
};

class OutlineLevels : public testing::Test
{
protected:
    // Line i becomes paragraph i, because the texts are joined with the paragraph break. Each call
    // adds a new text box and returns the body of that one, so a test can hold a text and a sample
    // side by side.
    text::TextBody& write(const std::vector<Line>& lines)
    {
        QStringList texts;
        for (const Line& line : lines)
            texts += line.text;
        m_deck.slide().textBox(texts.join('\r'));
        text::TextBody& body = *m_deck.lastShape().drawing().textBody();
        for (size_t i = 0; i < lines.size(); ++i) {
            const text::TextSpan span = body.paragraph(int(i));
            text::PropertySet format(text::PropertySet::Kind::Paragraph);
            format.setLevel(lines[i].level);
            format.setBulletKind(lines[i].bullet);
            format.set(text::LeftIndent, lines[i].left * twips);
            text::PropertySet run;
            run.setSize(lines[i].size * twips);
            body.apply(format, span.start, span.length);
            body.apply(run, span.start, span.length);
        }
        return body;
    }

    static text::PropertySet paragraph(const text::TextBody& body, int number)
    {
        return body.paragraphProperties(body.paragraph(number).start);
    }
    static int size(const text::TextBody& body, int number)
    {
        return body.runProperties(body.paragraph(number).start).size() / twips;
    }

    Deck m_deck = deck();
};

} // namespace

TEST_F(OutlineLevels, takeTheLookOfTheirLike)
{
    text::TextBody& body = write({{"Soil", 0, BulletNone, 0, 24},
                                  {"Sand", 1, BulletNumbered, 40, 16},
                                  {"Clay", 1, BulletNumbered, 40, 16},
                                  {"Water", 0, BulletNone, 0, 24}});
    // A line of the table has no first-line indent, so it is set by hand, and on "Sand" alone. As
    // "Clay" has the same level without it, finding -20 points on "Water" later shows that the
    // first paragraph of a level is the model, not the nearest.
    text::PropertySet hanging(text::PropertySet::Kind::Paragraph);
    hanging.set(text::FirstLineIndent, -20 * twips);
    body.apply(hanging, body.paragraph(1).start, body.paragraph(1).length);
    const int last = body.paragraph(3).start;
    ASSERT_EQ(setOutlineLevel(body, last, 1), S_OK);
    EXPECT_EQ(levelAt(body, last), 1);
    EXPECT_EQ(paragraph(body, 3).bulletKind(), BulletNumbered);
    EXPECT_EQ(paragraph(body, 3).get(text::LeftIndent), 40 * twips);
    EXPECT_EQ(paragraph(body, 3).get(text::FirstLineIndent), -20 * twips);
    EXPECT_EQ(size(body, 3), 16);

    // On the way back "Soil" is the only other paragraph of level 0, so its 24 points and missing
    // bullet return.
    ASSERT_EQ(setOutlineLevel(body, last, 0), S_OK);
    EXPECT_EQ(paragraph(body, 3).bulletKind(), BulletNone);
    EXPECT_EQ(size(body, 3), 24);
}

TEST_F(OutlineLevels, goOnWhereNothingIsAlike)
{
    text::TextBody& body = write({{"Soil", 0, BulletCharacter, 20, 24}, {"Water", 0, BulletCharacter, 20, 24}});
    // No other paragraph has level 2, so the look goes on from level 0: two levels further add 72
    // points to the indent of 20, and the bullet stays.
    ASSERT_EQ(setOutlineLevel(body, body.paragraph(1).start, 2), S_OK);
    EXPECT_EQ(paragraph(body, 1).get(text::LeftIndent), (20 + 72) * twips);
    EXPECT_EQ(paragraph(body, 1).bulletKind(), BulletCharacter);

    text::TextBody& sample = write({{"One", 0, BulletNone, 0, 12}, {"Two", 1, BulletCharacter, 10, 10}});
    // "Water" itself was the only paragraph below level 0, so level 1 must come from the sample.
    // Its first level has 12 points against 24 in the text, a factor of 2: the indent of 10
    // becomes 20 and the size of 10 becomes 20.
    ASSERT_EQ(setOutlineLevel(body, body.paragraph(1).start, 1, &sample), S_OK);
    EXPECT_EQ(paragraph(body, 1).get(text::LeftIndent), 20 * twips) << "the sample's letters are half as large";
    EXPECT_EQ(size(body, 1), 20);
}

TEST_F(OutlineLevels, keepWordsThatStandOut)
{
    text::TextBody& body = write({{"Soil", 0}, {"Sand", 1}, {"Much water", 0}});
    const int start = body.paragraph(2).start;
    text::PropertySet red, raised;
    red.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::red)));
    raised.set(text::RunBaseline, 30000);
    // Red covers the four letters of "Much"; the raised run starts after the space, at 5, and
    // covers "water". The new level may change the size but must leave both.
    body.apply(red, start, 4);
    body.apply(raised, start + 5, 5);
    ASSERT_EQ(setOutlineLevel(body, start, 1), S_OK);
    EXPECT_EQ(body.runProperties(start).fill().color().toQColor(nullptr), QColor(Qt::red));
    EXPECT_EQ(body.runProperties(start + 5).get(text::RunBaseline), 30000);
}

TEST_F(OutlineLevels, showWhatStandsBeforeThem)
{
    const text::TextBody& body =
        write({{"Soil", 0, BulletNumbered}, {"Sand", 2, BulletCharacter}, {"Clay", 2, BulletNone}});
    // Only levels 0 and 2 have paragraphs. "Clay" has no bullet, yet the entry for level 2 must
    // not be empty, since "Sand" comes first.
    const QStringList bullets = bulletsOfText(body);
    ASSERT_EQ(bullets.size(), 5);
    EXPECT_EQ(bullets[0], "1.");
    EXPECT_EQ(bullets[1], bullets[2]) << "the deepest one stands for levels without paragraphs";
    EXPECT_FALSE(bullets[2].isEmpty());
}

class OutlineButton : public HostFixture
{
protected:
    // The button follows the typing in idle time, so a test forces a round of it before looking.
    static void settle() { kxApp->forceIdle(); }

    void typeIn(const QString& text)
    {
        Shape& box = *presentation().slides().item(1)->shapes().addTextBox(100, 200, 400, 100);
        box.textFrame().textRange().setText(text);
        view().editor().beginTyping(box);
        view().editor().insertText("x");
        settle();
    }

    // The button is a window of its own, not a child of the view. A hidden one can still be in the
    // list, hence the check for visibility.
    static const QWidget* button()
    {
        for (const QWidget* window : QApplication::topLevelWidgets())
            if (qobject_cast<const KxPandoSelectOutlineButton*>(window) && window->isVisible())
                return window;
        return nullptr;
    }
    static bool isButtonVisible() { return button(); }
};

TEST_F(OutlineButton, followsTheTypingAndGoesWithTheCaret)
{
    typeIn("Soil\rWater");
    EXPECT_TRUE(isButtonVisible());
    view().editor().insertText("y");
    settle();
    EXPECT_TRUE(isButtonVisible());

    // Moves the caret without typing, which must only take the button away.
    presentation().selection().setText(*presentation().selection().state().textShape, 0, 0);
    settle();
    EXPECT_FALSE(isButtonVisible()) << "the caret has moved";

    view().editor().insertText("z");
    settle();
    EXPECT_TRUE(isButtonVisible());
    // The caret keeps its position in the text here; only its rectangle in the view changes.
    view().setZoom(view().shownZoom() * 1.5);
    settle();
    EXPECT_FALSE(isButtonVisible()) << "its paragraph stands elsewhere now";

    view().editor().insertText("z");
    settle();
    EXPECT_TRUE(isButtonVisible());
    view().editor().endTyping();
    // No idle round comes before this check: the end of typing must hide the button at once.
    EXPECT_FALSE(isButtonVisible());
}

TEST_F(OutlineButton, standsBesideUprightColumns)
{
    typeIn("Soil\rWater");
    constexpr int upright = 5;
    presentation().selection().state().textShape->textFrame().setOrientation(upright);
    view().editor().insertText("y");
    settle();
    ASSERT_TRUE(button());
    const QRect place = button()->geometry();
    // Upright text has the button left of the caret's column. The second check is one-sided: the
    // button's middle may not be five pixels or more above the caret's.
    EXPECT_LE(view().mapFromGlobal(place.topRight()).x(), view().coreView()->paragraphRectangle().left());
    EXPECT_LT(view().coreView()->caretRectangle().center().y() - view().mapFromGlobal(place.center()).y(), 5);
}

TEST_F(OutlineButton, leavesTheWordsAboveInSight)
{
    typeIn("Soil\rWater");
    ASSERT_TRUE(button());
    const Shape& box = *presentation().selection().state().textShape;
    // Frames are in points and the page in twips, hence the factor of 20. The button has to end
    // left of the box.
    EXPECT_LT(view().mapFromGlobal(button()->geometry().topRight()).x(),
              view().pageToView().map(box.frame().topLeft() * 20).x());
}

TEST_F(OutlineButton, staysAwayFromSingleParagraphs)
{
    typeIn("Soil");
    // One paragraph makes no outline; the button needs two.
    EXPECT_FALSE(isButtonVisible());
}

TEST_F(OutlineButton, givesALevelInOneStep)
{
    typeIn("Soil\rWater");
    // Counted after the typing, so that only the choice of the level can add to it.
    const int steps = presentation().transactionTool().undoCount();
    const Shape& box = *presentation().selection().state().textShape;
    ASSERT_EQ(OutlinePicker::instance()->selectOutlineLevel(1), S_OK);
    EXPECT_EQ(OutlinePicker::instance()->caretParagraphLevel(), 1);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    settle();
    EXPECT_TRUE(isButtonVisible()) << "for the next choice";
    presentation().transactionTool().undo();
    // The last position lies in "Water", whose level must be 0 again after a single undo.
    EXPECT_EQ(levelAt(*box.drawing().textBody(), box.drawing().textBody()->length() - 1), 0);
}
