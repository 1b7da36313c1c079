// The dialog that has whole presentations beautified, with its page and the local service.
#include "host/base/openwork.h"
#include "host/runtime/settings.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/fulltext/dialog/fulltext_web_dialog.h"
#include "zenpando/fulltext/dialog/kxfulltextbeautifyjsapi.h"
#include "zenpando/fulltext/dialog/kxfulltextbeautifywebdialog.h"
#include "zenpando/fulltext/dialog/kxfulltextbeautifywebview.h"
#include "zenpando/fulltext/dialog/kxfulltextuploadfilewidget.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/sdk/kxfullbeautifysdkcontroller.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/web/pagescripts_test.h"

#include <QAbstractButton>

namespace
{

constexpr int Patience = 60000; // ms
const QString TokenPath = "/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token";
const QString DeckPath = "/proxy/orvik/api/easy/pandov3/multi/deck/";

// Opens the dialog over a presentation and works it from outside by running scripts in its page.
// open() comes before the helpers that use the page; shows() and click() wait for the page to be
// ready, while ask() and pictures() expect that it is. The ASSERTs in the helpers leave only the
// helper, not the test.
class FullTextDialog : public HostFixture
{
protected:
    void openTalk(const QString& name = "en-16x9")
    {
        const QString path = m_files.filePath("talk.pptx");
        writeFile(path, readFile(sampleTalk(name)));
        ASSERT_TRUE(BEAUTIFYDOCUMENT::openPresentationFile(path));
        turn(2);
    }
    QByteArray saved() const
    {
        QByteArray bytes;
        presentation().saveToBytes(bytes);
        return bytes;
    }

    void open(FullTextTab tab)
    {
        openFullTextWebDialog({}, tab);
        dialog = window().findChild<KxFulltextBeautifyWebDialog*>();
        ASSERT_TRUE(dialog);
    }
    bool hasPage() const
    {
        // Looked up anew on every try, as the view and its container may come only after the
        // dialog.
        const auto isReady = [this] {
            return dialog && dialog->webView() && dialog->webView()->webWidget()->webViewContainer() &&
                   dialog->webView()->webWidget()->webViewContainer()->isScriptReady();
        };
        return waitUntil(isReady, Patience);
    }
    QVariant ask(const QString& script) const
    {
        return runInPage(*dialog->webView()->webWidget()->webViewContainer(), script);
    }
    bool shows(const QString& selector) const
    {
        // offsetParent is null for an element that isn't laid out, so one in a hidden panel
        // doesn't count. The selector lands between single quotes and must not contain any.
        const QString script =
            QStringLiteral("Boolean([...document.querySelectorAll('%1')].find(e => e.offsetParent))");
        return hasPage() && waitUntil([&] { return ask(script.arg(selector)).toBool(); }, Patience);
    }
    void click(const QString& selector) const
    {
        // Waits until some match is visible, but the click goes to the first match in the page.
        // The selector must be narrow enough for the two to be the same.
        ASSERT_TRUE(shows(selector)) << selector.toStdString();
        ask(QStringLiteral("document.querySelector('%1').click()").arg(selector));
    }
    QString pictures() const
    {
        return ask("[...document.querySelectorAll('#slides img')].map(i => i.src).join()").toString();
    }

    // Becomes null when the dialog is deleted, which is how a test can see that it has closed.
    QPointer<KxFulltextBeautifyWebDialog> dialog;

private:
    QTemporaryDir m_files;
};

} // namespace

TEST_F(FullTextDialog, tickedSlidesChangeAndChosenPagesStandAtTheEnd)
{
    openTalk();
    // Taken before the dialog opens: later checks compare the content, the number of slides and
    // the undo steps with these.
    const QByteArray before = saved();
    const int slides = presentation().slides().count();
    const int steps = presentation().transactionTool().undoCount();
    const int plain = presentation().slides().item(5)->shapes().count();

    open(FullTextTab::Layout);
    click("#panels .tile");
    ASSERT_TRUE(shows("#apply:enabled"));
    // CSS counts from one, so this is the fifth slide, whose shapes must keep their number below,
    // while those of the fourth, still ticked, must change.
    click(".slide:nth-child(5) input:enabled"); // its tick goes
    click("#tabs [data-value=skin]");
    click(".look .pages");
    click(".tiles.pages .tile");
    EXPECT_TRUE(partsOf(saved()) == partsOf(before)) << "a preview has changed the document";
    click("#apply:enabled");
    ASSERT_TRUE(shows("body.applied #close"));

    // Slides, look and the added page must come as one step, because a single undo() below has to
    // bring everything back.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    EXPECT_EQ(presentation().slides().count(), slides + 1);
    EXPECT_EQ(presentation().slides().item(5)->shapes().count(), plain);
    EXPECT_NE(presentation().slides().item(4)->shapes().count(),
              Deck(deckFrom(before)).slides().item(4)->shapes().count());
    EXPECT_EQ(lostBetween(before, saved()).join(", ").toStdString(), "");
    EXPECT_EQ(presentation().designs().masters().size(), 2u) << "the user's own, and the new page's";
    presentation().transactionTool().undo();
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));

    click("#close");
    EXPECT_TRUE(waitUntil([this] { return !dialog; }));
}

TEST_F(FullTextDialog, eachTabChangesThePreview)
{
    openTalk("zh-4x3");
    open(FullTextTab::Skin);
    for (const char* tab : {"skin", "layout", "color", "font"}) {
        SCOPED_TRACE(tab);
        click(QStringLiteral("#tabs [data-value=%1]").arg(tab));
        ASSERT_TRUE(shows("#panels .tile"));
        // Before the click, or there would be nothing to compare with. The click avoids the
        // current tile, since choosing it again need not change a picture.
        const QString former = pictures();
        click("#panels .tile:not(.current)");
        EXPECT_TRUE(waitUntil([&] { return pictures() != former; }, Patience));
    }
    ask("document.querySelector('.slide .tile').click()");
    EXPECT_TRUE(shows("#plans .tile")) << "other plans for one slide";
}

TEST_F(FullTextDialog, aFailedUploadCanBeTriedAgain)
{
    bend(TokenPath, {{"status", 500}});
    open(FullTextTab::Font);
    KxFullTextUploadFileWidget* page = dialog->webView()->uploadPage();
    ASSERT_TRUE(waitUntil([&] { return page->isShowingError(); }, Patience));
    page->findChild<QAbstractButton*>()->click();
    // Without waiting: the error must go with the click itself, while the tiles may take their
    // time.
    EXPECT_FALSE(page->isShowingError());
    EXPECT_TRUE(shows("#panels .tile"));
}

TEST_F(FullTextDialog, aPageThatDoesntComeCanBeTriedAgain)
{
    ovrt::KPluginsSettings().setValue("webwidget/timeout", 10);
    open(FullTextTab::Color);
    KxFullTextUploadFileWidget* page = dialog->webView()->uploadPage();
    ASSERT_TRUE(waitUntil([&] { return page->isShowingError(); }, Patience));
    // The limit goes before the button is pressed, or the second try would run under it as well.
    ovrt::KPluginsSettings().remove("webwidget/timeout");
    page->findChild<QAbstractButton*>()->click();
    EXPECT_TRUE(shows("#panels .tile"));
    EXPECT_TRUE(waitUntil([&] { return dialog->webView()->isPageShown(); }, Patience));
    EXPECT_FALSE(page->isVisible());
}

TEST_F(FullTextDialog, whatCantBeAppliedLeavesNothingAndSaysSo)
{
    openTalk();
    const QByteArray before = saved();
    const int steps = presentation().transactionTool().undoCount();
    open(FullTextTab::Layout);
    ASSERT_TRUE(shows("#panels .tile"));
    auto* document = dialog->findChild<kxFullBeautifySdkController*>();

    const QString base = getDomainUrlWithPath("pomraapiquarx", {});
    const struct {
        const char* path;
        const char* end;
    } cases[] = {{"/nothing/here.pptx", "downloadTemplateFailed"},             // it doesn't arrive
                 {"/beautifypando/common/page.css", "applyTemplateFinished"}}; // or is damaged
    for (const auto& [path, end] : cases) {
        SCOPED_TRACE(path);
        // Both signals write into one list, so the comparison also notices a wrong signal, or one
        // too many before the check.
        QStringList ends;
        const auto refused = QObject::connect(document, &kxFullBeautifySdkController::downloadTemplateFailed,
                                              [&] { ends += "downloadTemplateFailed"; });
        const auto finished =
            QObject::connect(document, &kxFullBeautifySdkController::applyTemplateFinished, [&](bool ok) {
                EXPECT_FALSE(ok);
                ends += "applyTemplateFinished";
            });
        // S_OK says only that the download has begun; how it ends is told by a signal. The list of
        // slides is out of order and holds two entries that name no slide, which must not stop it.
        ASSERT_EQ(
            document->downloadDocument({{"dlInfo", base + path}, {"applySlideIndexs", QVariantList{3, 1, "x", -1}}}),
            S_OK);
        EXPECT_TRUE(waitUntil([&] { return !ends.isEmpty(); }, Patience));
        EXPECT_EQ(ends, QStringList(end));
        // The lambdas refer to this round's ends and must not outlive it.
        QObject::disconnect(refused);
        QObject::disconnect(finished);
    }
    EXPECT_EQ(document->downloadDocument({{"dlInfo", base + "/x"}}), E_FAIL) << "no slides are ticked";

    bend(DeckPath + "apply", {{"status", 500}});
    click("#panels .tile");
    EXPECT_TRUE(shows("#message.problem"));
    click("#retry"); // a way on
    EXPECT_TRUE(shows("#apply:enabled"));

    // For the failures above together: the same content and no further undo step.
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
}

TEST_F(FullTextDialog, aPageCanDriveTheEngineInstead)
{
    // Plays the web page: callbackToJS() records what would have been sent to a script. ask()
    // calls a slot directly and returns its immediate answer, while pictures come later through
    // told.
    struct Page : KxFullTextBeautifyJsApi {
        Page()
            : KxFullTextBeautifyJsApi(nullptr)
        {
        }
        void callbackToJS(const QString& function, const QString& text, bool) override
        {
            told.append({function, QJsonDocument::fromJson(text.toUtf8()).object()});
        }
        QJsonObject ask(void (KxFullTextBeautifyJsApi::*slot)(KxWebViewJSContext&), const QVariantMap& arguments = {})
        {
            KxWebViewJSContext context(arguments, {});
            (this->*slot)(context);
            return context.result().toObject();
        }
        QList<QPair<QString, QJsonObject>> told;
    } page;
    using Api = KxFullTextBeautifyJsApi;
    page.setClientSize({1000, 680});
    EXPECT_EQ(page.ask(&Api::getAppInfo)["clientHight"].toInt(), 680);
    EXPECT_EQ(page.ask(&Api::getPageRatio), (QJsonObject{{"is_ok", true}, {"ratioType", 0}}));
    EXPECT_FALSE(page.ask(&Api::getUploadDocObjKey).contains("is_ok"));
    const QVariantMap pictures{{"width", 160}, {"height", 90}, {"range", QVariantList{2, 3}}, {"callback", "shown"}};
    // toBool(true) makes a missing is_ok count as a failure here, so the answer must say false
    // itself.
    EXPECT_FALSE(page.ask(&Api::getSlideThumbnail, pictures)["is_ok"].toBool(true)) << "there is no engine";

    KxFullBeautifyController engine;
    engine.attachActivePresentation();
    engine.createDirtyDocuments();
    engine.refreshDocumentKey();
    page.setEngineController(&engine);
    EXPECT_EQ(page.ask(&Api::getBeautifyId)["beautify_id"].toString(), engine.documentKey());
    page.ask(&Api::getSlideThumbnail, pictures);
    // The range 2 to 3 means two answers, in that order: i = 0 is slide 2 and i = 1 is slide 3.
    // The refused request above must have added none.
    ASSERT_TRUE(waitUntil([&] { return page.told.size() == 2; }));
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(page.told[i].first, "shown");
        EXPECT_EQ(page.told[i].second["slideIndex"].toInt(), i + 2);
        EXPECT_EQ(QImage::fromData(QByteArray::fromBase64(page.told[i].second["img"].toString().toLatin1())).width(),
                  160);
    }
    EXPECT_EQ(page.ask(&Api::apply)["msg"].toString(), "apply parameter error.");
    EXPECT_EQ(page.ask(&Api::preview, {{"method", "Nothing"}})["msg"].toString(), "preview style parameter error.");
}

TEST_F(FullTextDialog, aWindowFitsItsScreen)
{
    // Screens 1599 and 1600 wide are expected to give windows 1000 and 1500 wide. The height stays
    // below the screen's: 680 of 700, 850 of 984, 1020 of 1300.
    EXPECT_EQ(KxFulltextBeautifyWebView::sizeOn({1366, 700}), QSize(1000, 680));
    EXPECT_EQ(KxFulltextBeautifyWebView::sizeOn({1599, 984}), QSize(1000, 850));
    EXPECT_EQ(KxFulltextBeautifyWebView::sizeOn({1600, 1300}), QSize(1500, 1020));
}

TEST_F(FullTextDialog, theBarCreepsWhileTheDocumentIsOnItsWay)
{
    KxFullTextUploadFileWidget page;
    // One bar takes the steps in turn, so the order matters. After 62 a report of 95 moves it by
    // one, to 63; after 40 a report of 99 takes it to 61 only; 100 is shown at once.
    const int steps[][2] = {{30, 30}, {61, 61}, {62, 62}, {95, 63}, {40, 40}, {99, 61}, {100, 100}};
    for (const auto& [told, shown] : steps) {
        page.setProgress(told);
        EXPECT_EQ(page.progress(), shown);
    }
}
