// The window as a person meets it, with its real page and the local service.
#include "host/base/openwork.h"
#include "host/document/presentation.h"
#include "host/runtime/folders.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/dialogs.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/web/pagepictures.h"
#include "zenpando/fulltext/window/frame/kxbeautifyfullcommonwebwidget.h"
#include "zenpando/fulltext/window/kxbeautifyfulltextdialog.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/web/pagescripts_test.h"

#include <QAbstractButton>
#include <QCloseEvent>
#include <QDir>
#include <QTimer>
#include <QtTest/qtestspontaneevent.h>

namespace
{

constexpr int Patience = 60000; // ms

// A test opens a cut-down talk, then drives the window from inside during(), which returns when
// the window is closed and its work is done. Page elements are reached by script, native buttons
// by their qtspyName property. The copy in before is what later states are compared with.
class BeautifyWindow : public HostFixture
{
protected:
    // Opens some slides of the sample talk, and the window over them. It runs an event loop of its own.
    void open(const QVector<int>& numbers)
    {
        const Deck talk = deckFrom(readFile(sampleTalk()));
        // From the last slide down, so that a removal doesn't shift the numbers still to come:
        // with {1, 4} and five slides, 5, 3 and 2 go.
        for (int number = talk.slides().count(); number > 0; --number)
            if (!numbers.contains(number))
                talk.on(number).remove();
        writeFile(m_folder.filePath("talk.pptx"), talk.saved());
        openDocument(m_folder.filePath("talk.pptx"), window());
        idle();
        before = saved();
    }
    void during(const std::function<void(KxBeautifyFullTextDialog&)>& act)
    {
        bool isOver = false;
        // Triggering the command below enters the window's loop, so the timer has to run before
        // it. A tick that finds no dialog yet just leaves it to the next.
        QTimer opening; // fires inside the window's event loop
        QObject::connect(&opening, &QTimer::timeout, [&] {
            const QPointer dialog(window().findChild<KxBeautifyFullTextDialog*>());
            if (!dialog)
                return;
            // Waiting in shows() and act() turns the event loop again; a timer still running would
            // start a second act in there.
            opening.stop();
            if (shows(*dialog, "#start:enabled"))
                act(*dialog);
            else
                ADD_FAILURE() << "the page can't start";
            if (dialog)
                dialog->close();
            isOver = true;
        });
        opening.start(20);
        commandNamed(window(), "FullTextBeautify")->trigger();
        EXPECT_TRUE(waitUntil([&] { return isOver; }, Patience));
        EXPECT_TRUE(settles());
    }

    static bool settles()
    {
        return waitUntil([] { return OpenWork::all().isEmpty(); }, Patience);
    }
    static KxWebViewContainer& pageOf(KxBeautifyFullTextDialog& dialog)
    {
        return *dialog.findChild<KxBeautifyFullCommonWebWidget*>()->webViewContainer();
    }
    static bool shows(KxBeautifyFullTextDialog& dialog, const QString& selector)
    {
        // An element without an offsetParent, such as one under display: none, counts as not
        // shown. The selector goes between single quotes and must not hold one.
        const QString script =
            QStringLiteral("(e => Boolean(e && e.offsetParent))(document.querySelector('%1'))").arg(selector);
        // Widget, container and script are looked up anew on each try, since they may come while
        // waiting.
        return waitUntil(
            [&] {
                const auto* page = dialog.findChild<KxBeautifyFullCommonWebWidget*>();
                return page && page->webViewContainer() && page->webViewContainer()->isScriptReady() &&
                       runInPage(*page->webViewContainer(), script).toBool();
            },
            Patience);
    }
    static void click(KxBeautifyFullTextDialog& dialog, const QString& selector)
    {
        ASSERT_TRUE(shows(dialog, selector)) << selector.toStdString();
        runInPage(pageOf(dialog), QStringLiteral("document.querySelector('%1').click()").arg(selector));
    }
    static void push(KxBeautifyFullTextDialog& dialog, const char* name)
    {
        ASSERT_TRUE(buttonOf(dialog, name)) << name;
        buttonOf(dialog, name)->click();
    }
    static QAbstractButton* buttonOf(KxBeautifyFullTextDialog& dialog, const char* name)
    {
        for (QAbstractButton* button : dialog.findChildren<QAbstractButton*>())
            if (button->property("qtspyName") == name)
                return button;
        return nullptr;
    }

    QByteArray saved() const
    {
        QByteArray file;
        presentation().saveToBytes(file);
        return file;
    }
    bool isUntouched() const
    {
        // Compares the parts of the files rather than their bytes, and counts an entry in the undo
        // list as a trace even where the content is the same.
        return partsOf(saved()) == partsOf(before) && presentation().transactionTool().undoCount() == 0;
    }

    QByteArray before;
    QTemporaryDir m_folder;
};

} // namespace

TEST_F(BeautifyWindow, keepsTheResultOrLeavesNoTrace)
{
    open({1, 4});
    during([&](auto& dialog) {                               // in the middle of the run
        EXPECT_FALSE(buttonOf(dialog, "save")->isEnabled()); // there is nothing yet
        click(dialog, "#start:enabled");
        ASSERT_TRUE(shows(dialog, "#stop"));
        EXPECT_FALSE(buttonOf(dialog, "save")->isEnabled());
        // Queued before the button is pushed, because the question comes up while that click is
        // handled.
        queueDialogAnswer(AnswerNo);
        push(dialog, "close");
    });
    EXPECT_TRUE(isUntouched());
    EXPECT_TRUE(QDir(ovrt::dirs::temporary() + "/zenpando/full_text").isEmpty());

    during([&](auto& dialog) {
        click(dialog, "#start:enabled");
        ASSERT_TRUE(waitUntil([&] { return buttonOf(dialog, "saveas")->isEnabled(); }, Patience)); // has a theme by now
        EXPECT_TRUE(buttonOf(dialog, "save")->isEnabled());
        bend("/deliver/meta/v1/rec", {{"delay", 2000}});
        queueDialogAnswer(m_folder.filePath("early.pptx"));
        push(dialog, "saveas"); // which stops the run
        settles();
        EXPECT_EQ(lostBetween(before, readFile(m_folder.filePath("early.pptx"))).join(", ").toStdString(), "");

        click(dialog, "#start:enabled");
        ASSERT_TRUE(shows(dialog, "#looks"));
        // The finished look exists in the window alone; until save is pushed, neither it nor a
        // file under another name may touch the document.
        EXPECT_TRUE(isUntouched());
        queueDialogAnswer(m_folder.filePath("other.pptx"));
        push(dialog, "saveas");
        settles();
        EXPECT_TRUE(isUntouched());
        push(dialog, "save");
        settles();
    });
    // Of the three pushes that saved something, just the last went into the document, as one step.
    EXPECT_EQ(presentation().transactionTool().undoCount(), 1);
    EXPECT_EQ(lostBetween(before, saved()).join(", ").toStdString(), "");
    EXPECT_EQ(lostBetween(before, readFile(m_folder.filePath("other.pptx"))).join(", ").toStdString(), "");
}

TEST_F(BeautifyWindow, saysWhatFailedAndTriesAgain)
{
    open({1, 4});
    const QString recommendation = "/deliver/meta/v1/rec";
    const int asked = seen(recommendation).size();
    // Two bent answers for one address: a well-formed one without data, then a server error.
    bend(recommendation, {{"body", QJsonObject{{"result", "ok"}, {"data", QJsonObject()}}}});
    bend(recommendation, {{"status", 500}});
    during([&](auto& dialog) {
        // The window asks at least once before start is clicked; that request has to be over, or
        // it would mix with those of the run.
        ASSERT_TRUE(waitUntil([&] { return seen(recommendation).size() > asked; }, Patience));
        settles();
        click(dialog, "#start:enabled");
        click(dialog, "#retry");
        EXPECT_TRUE(shows(dialog, "#looks"));
        queueDialogAnswer(AnswerCancel);
        QCloseEvent fromSystem;
        // Marked spontaneous, it looks like a close that came from the window system;
        // dialog->close() would send one without the mark.
        QSpontaneKeyEvent::setSpontaneous(&fromSystem);
        qApp->notify(&dialog, &fromSystem);
        // A close that is put off to a later turn of the loop would show here as well.
        turn(3);
        EXPECT_TRUE(dialog.isVisible()) << "the result went without a question";
    });
    EXPECT_TRUE(isUntouched());
}

TEST_F(BeautifyWindow, itsPicturesLieInOneFolderThatGoesWithThePage)
{
    const QString folder = m_folder.filePath("page");
    // The file does exist, so an empty address for ../secret.png can't come from a missing file.
    writeFile(m_folder.filePath("secret.png"), "x");
    {
        PagePictures pictures(folder);
        writeFile(folder + "/slide.png", "x");
        EXPECT_TRUE(pictures.addressOf("slide.png").startsWith("personallocal:/imgpath/"));
        for (const char* name : {"../secret.png", "", "..", "missing.png"})
            EXPECT_EQ(pictures.addressOf(name), "") << name;
    }
    EXPECT_FALSE(QDir(folder).exists());
}
