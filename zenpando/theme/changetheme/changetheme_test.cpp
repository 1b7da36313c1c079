// Choosing a theme in the window, the pane and the strip, against the local service.
#include "host/addons/kpomraaccount.h"
#include "host/addons/kpomracore.h"
#include "host/addons/ktemplatepreviewwidget.h"
#include "host/base/openwork.h"
#include "host/runtime/hostconfig.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kgalleryinline.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupcefwidget.h"
#include "host/shell/krbtabwidget.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/shell/widgets/dialogs.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/kxpandobeautifysingleslidefilter.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/theme/changetheme/apply/kxthemereplacedoc.h"
#include "zenpando/theme/changetheme/apply/theme_parts.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/changetheme/pageapi/kxthemejsapi.h"
#include "zenpando/theme/changetheme/pane/kxthemepane.h"
#include "zenpando/theme/changetheme/strip/kxpandochangethemeinlinemodel.h"
#include "zenpando/theme/changetheme/window/kxpandochangethemepopwidget.h"
#include "zenpando/web/pagescripts_test.h"
#include "zenpando/web/utils/local_folders.h"

#include <QAbstractButton>
#include <QDir>

using namespace BEAUTIFYDOCUMENT;
using Status = KxPandoChangeThemeInlineItem::Status;
using theme::KxThemeReplaceDoc;

namespace
{

// themesOf() shows a theme by its last digit, here 1 and 4. The digits must differ from each other
// and from 0, which is what slides without a theme show.
constexpr int Harbour = 20270001;
constexpr int Grove = 20270004;
constexpr int Patience = 120000; // ms
const QString ListPath = "/deliver/meta/v1/rec";
const QString RecordPath = "/proxy/download/download/adapter/v1/theme_mb";

// Lets a test act as the user does: the open functions put a document up, run() and push() work in
// the host's window, click() and shows() in a web page. What the host or a page does takes time,
// so the helpers wait for a state instead of expecting it at once.
class ChoosingThemes : public HostFixture
{
protected:
    Deck open(const QByteArray& file)
    {
        // The counter gives deck1.pptx, deck2.pptx and so on, so a second document is not written
        // over the file of one that is still open.
        const QString path = m_files.filePath(QStringLiteral("deck%1.pptx").arg(++m_opened));
        writeFile(path, file);
        _Presentation* opened = openPresentationFile(path);
        turn(2);
        // The deleter does nothing: the Deck does not own the presentation and must not be used
        // once the document is closed.
        return Deck(std::shared_ptr<_Presentation>(opened, [](_Presentation*) {}));
    }
    Deck openBlank()
    {
        run("New");
        turn(2);
        // The command returns nothing, so the new document is taken to be the active one after two
        // turns.
        return Deck(std::shared_ptr<_Presentation>(&presentation(), [](_Presentation*) {}));
    }
    Deck openTalk()
    {
        // Gives five slides whose order the tests count on; slide 3 is "Autumn" and slide 4
        // "Winter".
        Deck made = deck();
        for (const char* text : {"Spring", "Summer", "Autumn", "Winter", "Again"})
            made.slide().textBox(text);
        return open(made.saved());
    }
    void closeDocument()
    {
        // Marked as saved so that changes made by the test give no ground for a question on
        // closing.
        presentation().setSaved(true);
        window().closeDocument(*window().currentSubWindow());
    }
    void run(const char* name) { commandNamed(window(), name)->trigger(); }
    void push(const QString& name)
    {
        // Hidden buttons don't count, as a user could not push them. The function returns right
        // after the click, which may delete buttons that stand further on in the list.
        for (QAbstractButton* button : window().findChildren<QAbstractButton*>())
            if (button->isVisible() && (button->property("qtspyName") == name || button->text() == name))
                return button->click();
        ADD_FAILURE() << "no button " << name.toStdString();
    }
    static bool settles()
    {
        // The list holds whatever is still running in the program, not just what the test has
        // begun, so other work delays this too.
        return waitUntil([] { return OpenWork::all().isEmpty(); }, Patience);
    }

    static bool shows(const ovolite::KxCommonWebWidget* page, const QString& selector)
    {
        // The selector is set in single quotes, so it must use double quotes itself or none.
        const QString script = QStringLiteral("document.querySelector('%1') !== null").arg(selector);
        // Script readiness is asked first in each round, since a page that is still loading can't
        // answer. The lambda uses the page without a check because the return below calls it only
        // for a page that exists.
        const auto isThere = [&] {
            return page->webViewContainer()->isScriptReady() && runInPage(*page->webViewContainer(), script).toBool();
        };
        return page && waitUntil(isThere, Patience);
    }
    static void click(const ovolite::KxCommonWebWidget* page, const QString& selector)
    {
        // A failed assertion leaves this helper but not the test that called it, which goes on
        // with the failure recorded.
        ASSERT_TRUE(shows(page, selector)) << selector.toStdString();
        runInPage(*page->webViewContainer(), QStringLiteral("document.querySelector('%1').click()").arg(selector));
    }
    // In a window, which is closed then.
    bool isToldOfFailure()
    {
        // The pointer becomes null when the window is deleted, so the wait at the end proves that
        // it is gone and not just hidden. A later call then can't find the same window again.
        const QPointer<KDownloadWindow> told = window().findChild<KDownloadWindow*>();
        if (!told || !told->isVisible() || !shows(told->webWidget(), "#reason:not([hidden])"))
            return false;
        click(told->webWidget(), "#cancel");
        return waitUntil([&] { return !told; }, Patience);
    }

    // The number needs its quotes, because an attribute value that begins with a digit is not
    // valid CSS without them.
    static QString tileOf(int id) { return QStringLiteral(".theme[data-id=\"%1\"]").arg(id); }
    // May be null: with false, a window that has not been made yet is not made by asking.
    static kxPandoChangeThemePopWidget* themeWindow() { return kxPandoChangeThemePopWidget::instance(false); }
    KxThemePaneWebWidget* pane() { return window().findChild<KxThemePaneWebWidget*>(); }

    KxPandoChangeThemeInlineModel& showStrip()
    {
        KRbSubTabBar* tabs = window().headerBar()->subTabBar();
        // The tab is found by its id, and its strip becomes visible only once the tab is current,
        // so the search below comes after that and two turns.
        for (int i = 0; i < tabs->count(); ++i)
            if (tabs->tabObject(i)->property("id") == "Design")
                tabs->setCurrentIndex(i);
        turn(2);
        // Strips on other tabs can exist unseen, so only a visible one is taken. The result also
        // stays in the member, which the tests use to click and hover.
        for (KGalleryInline* one : window().findChildren<KGalleryInline*>())
            strip = one->isVisible() ? one : strip;
        return *qobject_cast<KxPandoChangeThemeInlineModel*>(strip->command()->model());
    }
    static bool allAre(const KxPandoChangeThemeInlineModel& model, Status status)
    {
        const auto areSo = [&] {
            // One tile with another status ends the round, and the wait then asks again. A model
            // without tiles passes at once, so it must have its tiles before this is called.
            for (int index = 0; index < model.count(); ++index)
                if (model.tile(index)->status() != status)
                    return false;
            return true;
        };
        return waitUntil(areSo, Patience);
    }

    // Null until showStrip() has run.
    KGalleryInline* strip = nullptr;

private:
    QTemporaryDir m_files;
    int m_opened = 0;
};

// Gives one digit for each slide in order. "04004" means that slides 2 and 5 have Grove (20270004
// % 10 = 4) and the other three have no theme.
QString themesOf(const Deck& deck)
{
    QString marks;
    for (int number = 1; number <= deck.slides().count(); ++number)
        marks += QString::number(getAppliedThemeTemplateId(&deck.on(number)) % 10);
    return marks;
}

} // namespace

TEST_F(ChoosingThemes, colourDataThatMakeNoSenseChangeNothing)
{
    const Deck talk = deck().slide();
    const QByteArray before = talk.saved();
    const auto give = [&](const QVariantList& names, int style) {
        ThemeTelemetryPairs pairs;
        return applyThemeColorData({{"colors", QVariantMap{{"color_scheme", names}}}, {"style", style}},
                                   talk.on(1).design(), pairs);
    };
    // The valid name stands before the bad one, so taking colours over one by one would show in
    // the comparison below.
    EXPECT_FALSE(give({"#102030", "no colour"}, 1));
    EXPECT_FALSE(give({"#102030"}, 0));
    EXPECT_FALSE(give({"#102030"}, 5));
    EXPECT_TRUE(partsOf(talk.saved()) == partsOf(before));

    // A single name is enough. Style 4 is the last one allowed, and the first colour of the list
    // then shows as the background in the corner of the slide.
    EXPECT_TRUE(give({"#102030"}, 4));
    EXPECT_EQ(talk.painted(1).pixelColor(5, 5), QColor("#102030"));
}

TEST_F(ChoosingThemes, aReplacementEndsOnceAndLeavesNoTraceUnlessItSucceeds)
{
    // Each case can do something right after the start, can bend the answer for the theme's
    // record, and names the signals in the order they must come. Since the whole sequence is
    // compared, a second end or one that comes too early fails as well.
    const struct {
        std::function<void(KxThemeReplaceDoc&, Deck&)> meanwhile;
        QJsonObject record;
        const char* told;
    } cases[] = {
        {{}, {}, "success end"},
        {{}, {{"status", 500}}, "failure end"},
        {{}, {{"wrongMd5", true}}, "nofile end"},
        {[](auto& change, auto&) { change.onCancelApply(); }, {}, "failure end"},
        {[](auto&, Deck& blank) { blank.shape(1, 1).textFrame().textRange().setText("Mine"); }, {}, "failure end"},
    };
    for (const auto& one : cases) {
        Deck blank = openBlank();
        ASSERT_TRUE(settles()); // what a new window does by itself takes time from a request that has little
        bend(RecordPath, one.record);
        const auto change = KxThemeReplaceDoc::create(true, KxThemeReplaceDoc::WithWindow);
        // Connected before start(), so that no signal is missed.
        QStringList told;
        QObject::connect(change.get(), &KxThemeReplaceDoc::success, [&] { told << "success"; });
        QObject::connect(change.get(), &KxThemeReplaceDoc::failure, [&] { told << "failure"; });
        QObject::connect(change.get(), &KxThemeReplaceDoc::downloadFailure, [&] { told << "nofile"; });
        QObject::connect(change.get(), &KxThemeReplaceDoc::replaceFinished, [&] { told << "end"; });
        change->start(&blank.presentation(), {{"resource_id", Harbour}});
        if (one.meanwhile)
            one.meanwhile(*change, blank);
        // Taken after the interruption, so the text typed in the last case is part of the state
        // that must survive.
        const QByteArray before = blank.saved();
        ASSERT_TRUE(settles());

        EXPECT_EQ(told.join(' '), one.told);
        // Holds for each outcome: a step left open would swallow what the user does next.
        EXPECT_EQ(blank.tool().depth(), 0);
        if (told.contains("success")) {
            // Five slides with Harbour (20270001 % 10 = 1) have come in place of the blank one,
            // and the single design shows that the blank's own is gone.
            EXPECT_EQ(themesOf(blank), "11111");
            EXPECT_EQ(blank.designs().count(), 1);
            EXPECT_FALSE(blank.shape(1, 1).textFrame().hasText() == TriTrue) << "it asks for words, and shows none";
            // One undo has to bring the blank back, which proves that the replacement is a single
            // step. The comparison below then serves this case as well as the failures.
            blank.tool().undo();
        }
        EXPECT_TRUE(partsOf(blank.saved()) == partsOf(before)) << one.told;
    }
}

// The document goes while its change is under way, once as a blank, whose slides would be
// replaced, and once with content. Open work that never ended would make settles() run out of
// time. The closed Deck is not touched again.
TEST_F(ChoosingThemes, aClosedDocumentEndsItsChange)
{
    for (const bool isBlank : {true, false}) {
        const Deck closing = isBlank ? openBlank() : openTalk();
        changeThemeSettingsStore()->applyById(closing.presentation(), {{"resource_id", Harbour}});
        closeDocument();
        EXPECT_TRUE(settles());
    }
}

TEST_F(ChoosingThemes, theWindowGivesSelectedSlidesAThemeAfterAFailure)
{
    const Deck talk = openTalk();
    // range() counts from 0 here, while on() counts from 1: 1 and 4 are the second and fifth
    // slide, which gives the "04004" at the end.
    talk.slides().range(QVector<int>{1, 4}).select();
    run("pandoStatusDesignInfo");
    bend(RecordPath, {{"wrongMd5", true}});
    click(themeWindow(), tileOf(Grove));
    // The failure is marked on the tile itself, the window stays for another try, and the document
    // has gained no undo entry.
    ASSERT_TRUE(shows(themeWindow(), tileOf(Grove) + ".failed"));
    EXPECT_TRUE(themeWindow()->isVisible());
    EXPECT_EQ(talk.tool().undoCount(), 0);

    // The bent answer was used up by the first click, so the same tile gets a proper one now.
    click(themeWindow(), tileOf(Grove));
    ASSERT_TRUE(waitUntil([&] { return talk.tool().undoCount() == 1; }, Patience));
    EXPECT_FALSE(themeWindow()->isVisible());
    EXPECT_EQ(themesOf(talk), "04004");
}

TEST_F(ChoosingThemes, thePaneFollowsDocumentsAndViews)
{
    const Deck themed = openBlank();
    run("changeThemeSideWidget");
    click(pane(), tileOf(Harbour));
    // The blank presentation takes over the five slides of the theme. The wait for open work after
    // it matters, because the pane is hidden as part of the end.
    ASSERT_TRUE(waitUntil([&] { return themed.slides().count() == 5; }, Patience));
    ASSERT_TRUE(settles());
    EXPECT_FALSE(pane()->isVisible());

    run("changeThemeSideWidget");
    EXPECT_TRUE(shows(pane(), tileOf(Harbour) + ".current"));
    // The new document has no theme, so the mark has to leave the tile although the pane itself
    // stays open.
    openTalk();
    EXPECT_TRUE(shows(pane(), tileOf(Harbour) + ":not(.current)"));
    closeDocument();
    // How many documents lie in between is not fixed, so they are closed one by one until the
    // themed one is active. It must still be open, or the loop would find no end.
    while (&presentation() != &themed.presentation())
        closeDocument();
    EXPECT_TRUE(shows(pane(), tileOf(Harbour) + ".current"));
    // A theme can't be chosen while the masters are being edited, and the tiles have to come back
    // with the normal view.
    run("MasterView");
    EXPECT_TRUE(shows(pane(), ".theme:disabled"));
    run("NormalView");
    EXPECT_TRUE(shows(pane(), ".theme:enabled"));
}

TEST_F(ChoosingThemes, filtersAndTheChosenFormStay)
{
    const QString green = "#colors [data-value=green]";
    const QString dark = "#brightness [data-value=dark]";
    run("changeThemeSideWidget");
    ASSERT_TRUE(shows(pane(), ".theme"));
    // The filter is set in the pane and must still be set in the window that takes its place; the
    // second one, set in the window, makes the way back.
    click(pane(), green);
    push("tpresource_popup");
    ASSERT_TRUE(waitUntil([] { return themeWindow() != nullptr; }, Patience));
    EXPECT_TRUE(shows(themeWindow(), green + "[aria-checked=true]"));
    EXPECT_FALSE(pane()->isVisible());

    click(themeWindow(), dark);
    click(themeWindow(), "#form [data-value=\"1\"]");
    click(themeWindow(), "#toPane");
    EXPECT_TRUE(shows(pane(), dark + "[aria-checked=true]"));
    // Green and dark together leave a single theme, so this shows that both filters work on the
    // list and not just on the buttons.
    EXPECT_TRUE(shows(pane(), ".theme:only-child"));
    click(pane(), "#tabs [data-value=FONT]");
    EXPECT_TRUE(shows(pane(), "#pairs"));
    click(pane(), "#tabs [data-value=THEME_MB]");
    EXPECT_TRUE(shows(pane(), ".theme"));
    // The pane is the chosen form by now, so a command that opens the window in another test has
    // to open the pane here. It is hidden before each round, so that a pane left from the round
    // before can't pass for a success.
    for (const char* wayIn : {"moretheme", "pandoStatusDesignInfo"}) {
        hideChangeThemeSideWidget();
        run(wayIn);
        EXPECT_TRUE(pane()->isVisible()) << wayIn;
        EXPECT_FALSE(themeWindow()->isVisible()) << wayIn;
    }

    push("Settings");
    push("Open by itself");
    push("Open as a window");
    EXPECT_EQ(changeThemeWidgetType(), ThemeInWindow);
    hideChangeThemeSideWidget();
    // Opening by itself has just been switched off, so a request with autoPop true must leave the
    // pane closed.
    openChangeThemeSideWidget("sidebar", true);
    EXPECT_FALSE(pane()->isVisible());
}

TEST_F(ChoosingThemes, theSpecialEditionHasItsSettingsBehindOneButton)
{
    // Set before the pane is opened, because the buttons it offers depend on this value.
    HostConfig::instance().set(HostConfig::Section::Values, "PandoBeautify", "version", "vy");
    run("changeThemeSideWidget");
    push("tpresource_container");
    push("Open beside the slide");
    EXPECT_EQ(changeThemeWidgetType(), ThemeInPane);
    // Puts the window back as the chosen form; with the pane still stored,
    // showChangeThemeModalWidget() would open that instead.
    changeThemeSettingsStore()->setWidgetType(nullptr, ThemeInWindow);
}

TEST_F(ChoosingThemes, theStripMendsItselfAndThenNeedsNoRequest)
{
    // A list that breaks off gives no usable tiles at all, so each of them shows the failure. A
    // click on any one then asks for the whole list again instead of applying a theme.
    bend(ListPath, {{"cutAfter", 3}});
    KxPandoChangeThemeInlineModel& model = showStrip();
    ASSERT_TRUE(allAre(model, Status::ListFailed));
    strip->click(3);
    ASSERT_TRUE(allAre(model, Status::Ready));

    // The cover of the first tile is spoilt on disk, to be noticed when the list is read again.
    const QDir covers(getOnlineTemplateCacheDir() + "online", QStringLiteral("*%1*_ds.png").arg(Harbour));
    writeFile(covers.entryInfoList().value(0).filePath(), "damaged");
    const int asked = seen(ListPath).size();
    model.requestThemeList();
    // Checked without a wait: the kept list is there at once and so is the verdict on the damaged
    // cover. The click then fetches the cover alone, which the unchanged number of list requests
    // proves.
    EXPECT_EQ(model.tile(0)->status(), Status::CoverFailed);
    strip->click(0);
    ASSERT_TRUE(allAre(model, Status::Ready));
    EXPECT_EQ(seen(ListPath).size(), asked);

    strip->hover(12);
    const auto* preview = window().findChild<KTemplatePreviewWidget*>();
    ASSERT_TRUE(preview && preview->isVisible());
    EXPECT_TRUE(waitUntil([&] { return preview->pictureCount() == 5; }, Patience));
    // -1 stands for no tile, as when the pointer leaves the strip.
    strip->hover(-1);
    EXPECT_FALSE(preview->isVisible());
}

TEST_F(ChoosingThemes, aListThatDoesNotComeEndsInRetry)
{
    const Deck talk = openTalk();
    // No answer at all leads to the offline notice, while an answer that says "ok" but holds no
    // list leads to another one. Each has its own button to try again.
    bend(ListPath, Silent);
    run("changeThemeModalWidget");
    ASSERT_TRUE(shows(themeWindow(), "#offline:not([hidden])"));
    bend(ListPath, {{"body", R"({"result": "ok", "data": {}})"}});
    click(themeWindow(), "#offline button");
    ASSERT_TRUE(shows(themeWindow(), "#failed:not([hidden])"));
    click(themeWindow(), "#failed button");
    EXPECT_TRUE(shows(themeWindow(), tileOf(Grove)));
}

TEST_F(ChoosingThemes, aTileSignsInAndTheLastClickCounts)
{
    const Deck talk = openTalk();
    KxPandoChangeThemeInlineModel& model = showStrip();
    ASSERT_TRUE(allAre(model, Status::Ready));
    // Sign-in is refused once, so the first click must change nothing and say so in a window. The
    // second click on the same tile signs in properly.
    bend("/standin/signin", {{"status", 400}, {"body", "{}"}});
    strip->click(0);
    ASSERT_TRUE(settles());
    EXPECT_EQ(talk.tool().undoCount(), 0);
    EXPECT_TRUE(isToldOfFailure());

    strip->click(0);
    // Waits until the first change has opened its step or has already finished, so the next click
    // meets it at either point.
    ASSERT_TRUE(waitUntil([&] { return talk.tool().depth() > 0 || talk.tool().undoCount() > 0; }, Patience));
    const int steps = talk.tool().undoCount();
    strip->click(1);
    ASSERT_TRUE(settles());
    // Exactly one entry more fits both cases. If the first change was still open, steps is 0 and
    // it gives way, leaving 1; if it had finished, steps is 1 and the second makes 2.
    EXPECT_EQ(talk.tool().undoCount(), steps + 1);
    EXPECT_EQ(talk.tool().depth(), 0);
    EXPECT_EQ(getAppliedThemeTemplateId(&talk.on(3)), model.tile(1)->resourceId());
}

TEST_F(ChoosingThemes, theWindowOfATileTellsOfAFailure)
{
    const Deck talk = openTalk();
    bend(RecordPath, {{"status", 500}});
    // Neither the window, the pane nor the strip is used here, so the failure has no tile to
    // appear on and needs a window of its own.
    changeThemeSettingsStore()->applyById(talk.presentation(), {{"resource_id", Harbour}});
    ASSERT_TRUE(settles());
    EXPECT_TRUE(isToldOfFailure());
}

TEST_F(ChoosingThemes, theDropDownKeepsItsPageAndTellsOfARefusal)
{
    const Deck talk = openTalk();
    bend(RecordPath, {{"status", 500}});
    showStrip();
    strip->extendButtonClicked();
    auto* page = strip->findChild<KPomraCommonWebWidget*>();
    click(page, tileOf(Grove));
    EXPECT_TRUE(shows(page, tileOf(Grove) + ".failed"));
    EXPECT_EQ(themesOf(talk), "00000");

    // The second push closes the drop-down and the third opens it again. The page pointer from
    // before is used once more, so this also proves that the page was kept and not built anew.
    strip->extendButtonClicked();
    EXPECT_FALSE(KPopupCefWidget::hasPopupWidget());
    turn(2);
    strip->extendButtonClicked();
    EXPECT_TRUE(page->isVisible());
    click(page, "#more");
    EXPECT_TRUE(waitUntil([] { return themeWindow() && themeWindow()->isVisible(); }, Patience));
}

TEST_F(ChoosingThemes, theListBeginsWithWhatSuitsTheFirstSlide)
{
    // These decks only supply files; the list is asked for with the opened copy as the active
    // document. The same list has to begin with Grove for words on health and with Harbour for
    // words on sales.
    const struct {
        Deck talk;
        int first;
    } cases[] = {{deck().slide().textBox("Patients and their health"), Grove},
                 {deck().slide().textBox("Sales of the quarter"), Harbour}};
    for (const auto& one : cases) {
        open(one.talk.saved());
        run("changeThemeModalWidget");
        EXPECT_TRUE(shows(themeWindow(), tileOf(one.first) + ":first-child"));
        // Closed so that the next round opens the window afresh for its own document.
        themeWindow()->close();
    }
}

TEST_F(ChoosingThemes, anOwnThemeLosesItsFileOnlyAfterItsRecord)
{
    const QString record = "/user/cloud/theme/v1/del";
    const QString file = "/proxy/tools/api/cloud/v1/delete_file";
    // Takes the calls that would go to the page, so the test can hear when the deletion has ended
    // without having a page.
    struct Page : KxThemeJsApi {
        using KxThemeJsApi::KxThemeJsApi;
        void callbackToJS(const QString& function, const QString&, bool) override { heard = function; }
        QString heard;
    } api(nullptr);
    const auto deletedFiles = [&](int answer, int code) {
        // The answer has to be queued before the call, since the question comes up inside it.
        queueDialogAnswer(answer);
        // After a cancel no request goes out, and a bent answer would be left over for the next
        // case.
        if (answer == AnswerOk)
            bend(record, {{"status", 200}, {"body", QJsonObject{{"code", code}}}});
        KxWebViewJSContext call({{"id", "7"}, {"fileId", 8}, {"groupId", 9}}, [](const QJsonValue&) {});
        api.deleteCloudDoc(call);
        EXPECT_TRUE(waitUntil([&] { return api.heard == "deleteFinish"; }, Patience));
        api.heard.clear();
        // Counts the requests since the start of the test, not of this case. The case that does
        // delete therefore stands last: 0, 0, then 1.
        return seen(file).size();
    };
    EXPECT_EQ(deletedFiles(AnswerCancel, 0), 0);
    // The service answers with status 200 but a code other than 0. That counts as a refusal, so
    // the file must stay.
    EXPECT_EQ(deletedFiles(AnswerOk, 1), 0);
    EXPECT_EQ(deletedFiles(AnswerOk, 0), 1);
}

TEST_F(ChoosingThemes, theFilterNamesTheSlideThatAStepHasChanged)
{
    KxPandoBeautifySingleSlideFilter filter;
    const Deck talk = openTalk();
    QList<long> changed;
    QObject::connect(&filter, &KxPandoBeautifySingleSlideFilter::slideChange, [&](long id) { changed << id; });
    UserStep step(talk.tool(), "Typing");
    // No turn is needed here: finishing the step tells of the change directly, unlike the undo
    // below.
    step.finish(talk.shape(3, 1).textFrame().textRange().setText("Fall"));
    EXPECT_EQ(changed, QList<long>{talk.on(3).id()});

    changed.clear();
    talk.tool().undo();
    turn(2);
    // The order of the signals is not fixed, so the ids are sorted. The expected list relies on
    // the shown slide having a lower id than slide 3.
    std::sort(changed.begin(), changed.end());
    EXPECT_EQ(changed, (QList<long>{getActiveViewSlideId(), talk.on(3).id()})) << "the shown one counts in any case";

    changed.clear();
    {
        // Leaves its block without finish(), so the typing is taken back. The filter must still
        // name slide 4, because its content changed on the way.
        UserStep given(talk.tool(), "Typing");
        talk.shape(4, 1).textFrame().textRange().setText("Cold");
    }
    turn(2);
    EXPECT_EQ(changed, QList<long>{talk.on(4).id()}) << "a cancelled step";
}
