/*
 * Drives a preview through ZenPandoManager as a page would and looks at the document, the undo
 * list and the files afterwards. The fixture previews two choices in a row, so that a test also
 * covers the step that the second takes back. One test keeps the last choice; the other goes
 * through the ways to end without keeping.
 */
#include "zenpando/beautify/apply/kxoppreviewadapter.h"

#include "host/document/transactiontool.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/web/kxwebviewjsapibase.h"

#include <QFile>
#include <QKeyEvent>

namespace
{

class OpPreview : public HostFixture
{
protected:
    OpPreview() { view.resize(50, 50); }

    // Previews two choices, each a shape from a file.
    void previewChoices()
    {
        // The adapter ends at the next event when its page isn't visible.
        view.show();
        page = std::make_unique<KxWebViewJsApiBase>(&view);
        KxOpPreviewAdapter* preview = module.beginOpPreview(page.get(), "done", "Insert");
        for (const char* choice : {"first", "second"}) {
            writeFile(files.filePath(choice), choice);
            preview->beginPreviewStep();
            preview->setPreviewFile(files.filePath(choice));
            user.on(1).shapes().addShape("rect", 0, 0, 9, 9)->setName(choice);
            preview->releasePresentationToken();
        }
    }

    void pressKey()
    {
        QKeyEvent key(QEvent::KeyPress, Qt::Key_Shift, Qt::NoModifier);
        QCoreApplication::sendEvent(&view, &key);
    }

    ZenPandoManager& module = *ZenPandoManager::instance();
    // The deleter does nothing, because the deck only borrows the fixture's presentation.
    const Deck user{std::shared_ptr<_Presentation>(&presentation(), [](_Presentation*) {})};
    QTemporaryDir files;
    KxWebViewContainer view;
    std::unique_ptr<KxWebViewJsApiBase> page;
};

} // namespace

TEST_F(OpPreview, theLastChoiceIsKeptAsOneStep)
{
    const int shapes = user.on(1).shapes().count();
    const int steps = user.tool().undoCount();
    previewChoices();
    module.endOpPreview(true, true);

    ASSERT_EQ(user.on(1).shapes().count(), shapes + 1);
    EXPECT_EQ(user.shape(1, shapes + 1).name(), "second");
    EXPECT_EQ(user.tool().undoCount(), steps + 1);
    EXPECT_EQ(user.tool().undoName(), "Insert");
    // The preview is over, so the key undoes nothing; it makes the adapter leave, and its
    // destructor deletes the files that weren't kept.
    pressKey();
    turn(2);
    EXPECT_FALSE(QFile::exists(files.filePath("first")));
    EXPECT_TRUE(QFile::exists(files.filePath("second")));
}

TEST_F(OpPreview, everyOtherEndLeavesNoTrace)
{
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"the page ends it", [&] { module.endOpPreview(false, false); }},
        {"a key", [&] { pressKey(); }},
        {"the pointer leaves",
         [&] {
             QEvent leave(QEvent::Leave);
             // Sent to the view itself, since the adapter ignores a Leave of other widgets.
             QCoreApplication::sendEvent(&view, &leave);
         }},
        {"the page hides", [&] { view.hide(); }},
        {"the page goes", [&] { page.reset(); }},
        {"the user edits", [&] { user.tool().readyForUser(); }},
    };
    const QByteArray before = user.saved();
    for (const auto& [name, end] : ends) {
        // Replaces the page of the round before, whose destruction makes an adapter that still
        // waits leave.
        previewChoices();
        ASSERT_TRUE(module.isOpPreviewing()) << name;
        end();
        turn(2);
        EXPECT_FALSE(module.isOpPreviewing()) << name;
        EXPECT_EQ(user.tool().depth(), 0) << name;
        // Compares what is saved, so that a leftover shape would show even with no step open.
        EXPECT_EQ(partsOf(user.saved()), partsOf(before)) << name;
    }
    EXPECT_FALSE(QFile::exists(files.filePath("second")));
}
