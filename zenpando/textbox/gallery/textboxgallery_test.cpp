// The button and the page with text styles, as a person uses them.
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

namespace
{
constexpr int Long = 60000;
} // namespace

// Binds a slide and the "TextStyle" command as references when a test starts, so the fixture's
// presentation has to hold an item 2 and its window that command.
class TextboxGallery : public HostFixture
{
protected:
    TextboxGallery()
        : slide(*presentation().slides().item(2))
        , command(*window().commands()->command("TextStyle"))
    {
        slide.select();
    }

    // A box at the default 100 is 300 wide and ends at 400, so one at 500 stands clear of it.
    Shape& addText(const QString& text, float left = 100)
    {
        Shape* box = slide.shapes().addTextBox(left, 150, 300, 40);
        box->textFrame().textRange().setText(text);
        return *box;
    }

    // A closed popup may still be a child of the window for a while, so only a visible one counts;
    // null means that none is open.
    KPopupWidget* popup() const
    {
        for (KPopupWidget* one : window().findChildren<KPopupWidget*>())
            if (one->isVisible())
                return one;
        return nullptr;
    }

    _Slide& slide;
    KCommand& command;
};

TEST_F(TextboxGallery, isOfferedForASingleTextOfTheUsers)
{
    Shape& text = addText("First\rSecond");
    Shape& empty = addText("", 500);
    Shape& plain = *slide.shapes().addShape("rect", 400, 400, 50, 50);
    // Of the four selections only the single box with text gets the command; an empty box, a plain
    // shape, and the text together with that shape don't.
    const struct {
        ShapeRange selected;
        bool isOffered;
    } cases[] = {{ShapeRange({&text}), true},
                 {ShapeRange({&empty}), false},
                 {ShapeRange({&plain}), false},
                 {ShapeRange({&text, &plain}), false}};
    for (const auto& one : cases) {
        // The entries of the table are const, so select() is called on a copy.
        ShapeRange(one.selected).select();
        command.update();
        EXPECT_EQ(command.isVisible(), one.isOffered);
        EXPECT_EQ(command.isEnabled(), one.isOffered);
    }
}

TEST_F(TextboxGallery, leavesNothingWhenItCloses)
{
    using Service = KxPandoTextboxBeautifyDataService;
    Service& service = *ZenPandoManager::instance()->getTextboxBeautifyDataService();
    Shape& text = addText("First\rSecond\rThird");
    text.select();
    command.update();
    const auto saved = [this] {
        // The deck wants a shared pointer, but the presentation isn't the test's to delete, hence
        // the deleter that does nothing.
        return partsOf(Deck(std::shared_ptr<_Presentation>(&presentation(), [](auto*) {})).saved());
    };
    // Taken once, before the first popup, so the second round also finds anything that the first
    // one left behind.
    const QMap<QString, QByteArray> before = saved();
    for (int round = 0; round < 2; ++round) { // the page is the same in the next popup
        command.trigger();
        ASSERT_TRUE(popup());
        EXPECT_FALSE(popup()->geometry().isEmpty());
        // The reading has to be valid before the info is asked for; the wait gives it up to 60000
        // ms.
        ASSERT_TRUE(waitUntil([&] { return service.isReadingValid(); }, Long));
        TextboxStyleInfo info;
        ASSERT_EQ(service.currentTemplateInfo(&info, true), S_OK);
        EXPECT_EQ(info.textboxType, "MultPara_icon");
        popup()->close();
        idle();
        EXPECT_FALSE(popup());
        // Neither an open transaction nor a changed part of the saved file may remain from a popup
        // that was closed without a choice.
        EXPECT_EQ(presentation().transactionTool().depth(), 0);
        EXPECT_EQ(saved(), before);
    }
}
