// The pane, the window and the assistant as a person uses them, against the local service.
#include "host/addons/kpomracore.h"
#include "host/base/openwork.h"
#include "host/document/selection.h"
#include "host/runtime/hostconfig.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/shell/slideshow.h"
#include "zenpando/beautify/pane/talk_test.h"
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslidemgr.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifyassistanttpwidget.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysinglepanevy.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysingleslidewebgalleryview.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysingletpjsapi.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysingletpwidget.h"
#include "zenpando/beautify/singleslide/pages/object_features.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/shapes/leaf_shapes.h"
#include "zenpando/theme/changetheme/pane/kxthemepane.h"
#include "zenpando/web/pagescripts_test.h"

namespace
{

constexpr int Patience = 200000; // ms
const QString ListPath = "/deliver/meta/v1/rec";
const QString PicturesPath = "/beautify/single/v1/preview";
const QString FilePath = "/download/beautify/v2/single_ppt/3";
const QString Offer = ".offer.ready";

// Base of the tests: runs commands and looks into the pages by script. Pages load and answer in
// their own time, so the helpers poll a condition up to Patience instead of expecting it at once.
class SingleSlidePages : public TalkFixture
{
protected:
    void run(const char* name) { commandNamed(window(), name)->trigger(); }
    void openPane() { KxPandoBeautifySingleSlideMgr::openSingleBeautifyTaskPane(false, &window(), "task", "test"); }
    // The widget may exist before its web container does, so both are waited for. After a timeout
    // the result can be null, which is why the tests assert it before they use it.
    template<class Widget>
    Widget* shown()
    {
        Widget* found = nullptr;
        waitUntil([&] { return (found = window().findChild<Widget*>()) && found->webViewContainer(); }, Patience);
        return found;
    }

    static QVariant look(const ovolite::KxCommonWebWidget* page, const QString& script)
    {
        // Before the script is ready the answer is an invalid QVariant. It reads as false or as an
        // empty string, so polling callers simply go on waiting.
        KxWebViewContainer* container = page->webViewContainer();
        return container->isScriptReady() ? runInPage(*container, script) : QVariant();
    }
    // The selector is put between single quotes in the script, so it must not contain any itself.
    static bool shows(const ovolite::KxCommonWebWidget* page, const QString& selector)
    {
        const QString script = QStringLiteral("document.querySelector('%1') !== null").arg(selector);
        return waitUntil([&] { return look(page, script).toBool(); }, Patience);
    }
    // A failed ASSERT leaves only this function: the test is marked as failed but goes on with its
    // next line.
    static void click(const ovolite::KxCommonWebWidget* page, const QString& selector)
    {
        ASSERT_TRUE(shows(page, selector)) << selector.toStdString();
        look(page, QStringLiteral("document.querySelector('%1').click()").arg(selector));
    }
    // Of the first design: it is another one as soon as the slide has other words.
    static QString picture(const ovolite::KxCommonWebWidget* page)
    {
        // The address of the picture stands for the whole offer in comparisons. It is empty if no
        // offer gets ready in time or the offer has no image.
        return shows(page, Offer) ? look(page, "(document.querySelector('.offer.ready img') || {}).src").toString()
                                  : QString();
    }
    static bool settles()
    {
        return waitUntil([] { return OpenWork::all().isEmpty(); }, Patience);
    }
    int slides() const { return presentation().slides().count(); }
    int steps() const { return presentation().transactionTool().undoCount(); }
};

// Opens nothing, but remembers what was asked for.
class RecordingCore : public IKPomraCore
{
public:
    // Keeps the parameters of the last call, so a test can read them after openObjectFeature.
    // Being available in any case, it also makes "SmartDiagram" a supported feature.
    struct Pane : IFeaturePane {
        bool isAvailable(int) const override { return true; }
        bool open(KMainWindow*, const QVariantMap& parameters) override
        {
            opened = parameters;
            return true;
        }
        QVariantMap opened;
    };
    IFeaturePane* featurePane() override { return &pane; }
    Pane pane;
};

} // namespace

TEST_F(SingleSlidePages, thePaneFollowsTheUserAndAsksOnlyForWhatIsNew)
{
    openPane();
    auto* pane = shown<KxBeautifySingleTpWidget>();
    ASSERT_TRUE(pane);
    const QString first = picture(pane);
    EXPECT_FALSE(first.isEmpty());
    // An empty address doesn't count as another one: while offers are loading there is no picture,
    // and that alone must not pass.
    const auto showsOther = [&](const QString& than) {
        return waitUntil(
            [&] {
                const QString now = picture(pane);
                return !now.isEmpty() && now != than;
            },
            Patience);
    };

    slide(PhotoSlide).select();
    EXPECT_TRUE(showsOther(first));
    slide(PointsSlide).select();
    // Coming back to the slide must bring the very address seen at first, which is taken as the
    // sign that its answer was kept.
    EXPECT_TRUE(waitUntil([&] { return picture(pane) == first; }, Patience)) << "the slide was sent again";

    typeTitle("Five goals");
    EXPECT_TRUE(showsOther(first));
    const QString typed = picture(pane);
    run("Undo");
    EXPECT_TRUE(showsOther(typed));

    // Requests still under way would be counted as work of the hidden pane, so they have to end
    // before the number is taken.
    ASSERT_TRUE(settles());
    window().taskpaneContainer()->on_hideTaskpane();
    const int asked = seen(ListPath).size();
    slide(PhotoSlide).select();
    typeTitle("Six goals");
    turn(5);
    EXPECT_TRUE(settles());
    EXPECT_EQ(seen(ListPath).size(), asked) << "a hidden pane works";
    openPane();
    // Another slide and a new title together cost one request when the pane is back: with 4
    // before, 5 are expected.
    EXPECT_TRUE(waitUntil([&] { return seen(ListPath).size() == asked + 1; }, Patience));

    while (window().activePresentation()) {
        // Marked as saved first, so closing finds no changes to ask about. The loop ends when no
        // presentation is left, and the pane must then show its blank state.
        presentation().setSaved(true);
        window().closeDocument(*window().currentSubWindow());
    }
    EXPECT_TRUE(shows(pane, "#blank:not([hidden])"));
}

TEST_F(SingleSlidePages, newWordsWaitUntilTheUserHasTypedThem)
{
    openPane();
    auto* pane = shown<KxBeautifySingleTpWidget>();
    ASSERT_TRUE(pane);
    const QString first = picture(pane);
    ASSERT_TRUE(settles());
    const int asked = seen(ListPath).size();

    // An empty text selection puts the caret into the shape, as for a user who is typing. As long
    // as it is there the new title must not cause a request; unselect() below ends the typing, and
    // exactly one follows.
    presentation().selection().setText(*slide(PointsSlide).shapes().item(1), 0, 0);
    typeTitle("Five goals");
    turn(5);
    EXPECT_TRUE(settles());
    EXPECT_EQ(seen(ListPath).size(), asked);
    presentation().selection().unselect();
    EXPECT_TRUE(waitUntil([&] { return seen(ListPath).size() == asked + 1; }, Patience));
    EXPECT_TRUE(waitUntil([&] { return picture(pane) != first; }, Patience));
}

TEST_F(SingleSlidePages, designsAreAppliedInTurnAndTheOffersStay)
{
    openPane();
    auto* pane = shown<KxBeautifySingleTpWidget>();
    ASSERT_TRUE(pane);
    const QString first = picture(pane);
    // Taken before the first edit, to compare with what is left after everything has been undone.
    const std::string before = contentOf(presentation());
    const auto points = [this](int number) { return slide(number).shapes().item(2)->textFrame().textRange(); };
    // Younger than the offers, but not than the design that comes of them.
    editByUser(presentation(), "Italic", [&] { return points(PointsSlide).font().setItalic(true); });
    for (int applied = 1; applied <= 2; ++applied) {
        click(pane, QStringLiteral(".offer.ready:nth-child(%1)").arg(applied));
        ASSERT_TRUE(shows(pane, QStringLiteral(".offer:nth-child(%1)[aria-selected=true]").arg(applied)));
        // The presentation starts with 14 slides, and the italic edit is step 1. The first design
        // makes 15 slides and 2 steps, the second 16 and 3: a design adds one slide and can be
        // undone in one step.
        EXPECT_EQ(slides(), 14 + applied);
        EXPECT_EQ(steps(), 1 + applied);
        // The design's new slide must not replace the offers, or the second one couldn't be
        // clicked by its place in the list.
        EXPECT_EQ(picture(pane), first);
        bool isItalic = false;
        // The design comes directly behind its source slide, so both rounds look at the same
        // place. The words may have landed in any shape there; one with italic text is enough to
        // show that the late edit was taken along.
        BEAUTIFYDOCUMENT::visitSlideShapeTree(slide(PointsSlide + 1), [&](Shape& shape) {
            isItalic |= shape.textFrame().textRange().font().italic() == TriTrue;
            return true;
        });
        EXPECT_TRUE(isItalic);
    }
    // Three steps: two designs and the italic edit.
    for (int step = 0; step < 3; ++step)
        run("Undo");
    EXPECT_EQ(slides(), 14);
    EXPECT_TRUE(before == contentOf(presentation()));
}

TEST_F(SingleSlidePages, whoHasABlankSlideCanTakeOthers)
{
    presentation().slides().add(PointsSlide, LayoutTitleOnly).select();
    openPane();
    auto* pane = shown<KxBeautifySingleTpWidget>();
    ASSERT_TRUE(pane);
    click(pane, "#newSlides:not([hidden]) .tile");
    // The blank slide added above is the fifteenth, so one clicked tile makes 16. The count of
    // designs stays 1: the new slide takes over the presentation's own look.
    EXPECT_TRUE(waitUntil([&] { return slides() == 16; }, Patience));
    EXPECT_EQ(presentation().designs().count(), 1);
}

TEST_F(SingleSlidePages, whatFailsOrIsStoppedLeavesNoTraceAndCanBeTriedAgain)
{
    // The test relies on a bent path answering one request in that way: the retry button and the
    // last click get a usual answer, though nothing is set back.
    bend(ListPath, {{"status", 500}});
    openPane();
    auto* pane = shown<KxBeautifySingleTpWidget>();
    ASSERT_TRUE(pane);
    click(pane, "#failed:not([hidden]) button");
    bend(FilePath, {{"status", 500}});
    click(pane, Offer);
    EXPECT_TRUE(shows(pane, "#message.problem"));

    bend(FilePath, Silent);
    // The request is known to be out and gets no answer, so the click on cancel meets a design
    // that is really under way.
    ASSERT_TRUE(isAskedFor(FilePath, [&] { click(pane, Offer); }));
    click(pane, "#cancel:not([hidden])");
    EXPECT_TRUE(shows(pane, ".tiles[aria-busy=false]"));
    // Neither the failure nor the stopped design may leave an undo step; the success below then
    // makes the first one.
    EXPECT_EQ(steps(), 0);

    click(pane, Offer);
    EXPECT_TRUE(shows(pane, ".offer[aria-selected=true]"));
    EXPECT_EQ(steps(), 1);
    // The running state can outlast the sign of success in the page, so it is waited for as well.
    // Left set, it would make the pane look busy to others.
    EXPECT_TRUE(waitUntil([] { return !KxBeautifySingleSlideJsApiBase::isBeautifyRunning(); }));
}

TEST_F(SingleSlidePages, whoStopsADesignOnAnotherSlideFindsTheDesignsForThatOne)
{
    openPane();
    auto* pane = shown<KxBeautifySingleTpWidget>();
    ASSERT_TRUE(pane);
    const QString first = picture(pane);
    const QString file = getDomainUrlWithPath("pomraapiquarx", "/late.pptx");
    bend("/late.pptx", Silent);
    // The service answers properly but names a file that doesn't arrive. That stops the work in
    // its second stage, after the design was granted and before anything is inserted.
    bend(FilePath, {{"body", QStringLiteral(R"({"result": "ok", "data": {"file_url": "%1"}})").arg(file)}});
    click(pane, Offer);
    ASSERT_TRUE(waitUntil([] { return KxBeautifySingleSlideJsApiBase::isBeautifyRunning(); }, Patience));
    // The user moves on while the design is running. Once it is cancelled, the pane has to catch
    // up and show designs for the slide that is now current.
    slide(PhotoSlide).select();
    turn(2);
    click(pane, "#cancel:not([hidden])");
    EXPECT_TRUE(waitUntil(
        [&] {
            const QString now = picture(pane);
            return !now.isEmpty() && now != first;
        },
        Patience));
}

TEST_F(SingleSlidePages, aSlideShowInterruptsThePaneOnly)
{
    openPane();
    auto* pane = shown<KxBeautifySingleTpWidget>();
    // Waits for the page's API but not for its offers, so the show can begin while they are still
    // being fetched. They have to appear after the show has ended.
    ASSERT_TRUE(pane && waitUntil([&] { return pane->jsApi(); }, Patience));
    run("SlideShowFromCurrent");
    turn(3);
    SlideShow* show = SlideShow::running(presentation());
    ASSERT_TRUE(show);
    show->end();
    EXPECT_TRUE(shows(pane, Offer));
}

TEST_F(SingleSlidePages, theWindowWorksOnTheSlideForWhichItIsOpened)
{
    run("FullTextBeautifySlide");
    auto* view = shown<KxBeautifySingleSlideWebGalleryView>();
    ASSERT_TRUE(view);
    const QString first = picture(view);
    // Result "ok" with an empty address and an error code: the page must treat this as a problem,
    // and the window stays open for another try.
    bend(FilePath, {{"body", R"({"result": "ok", "data": {"file_url": "", "third_err_code": "4010104"}})"}});
    click(view, Offer);
    EXPECT_TRUE(shows(view, "#message.problem"));
    EXPECT_TRUE(view->isVisible());
    bend(FilePath, Silent);
    // Closing comes while the file is still awaited. The count of 15 at the end proves that this
    // design wasn't inserted later: 14 slides and the one applied afterwards.
    ASSERT_TRUE(isAskedFor(FilePath, [&] { click(view, Offer); }));
    click(view, "#close"); // whoever goes doesn't want it any more
    EXPECT_TRUE(waitUntil([&] { return !view->isVisible(); }, Patience));

    slide(PhotoSlide).select();
    // The same window is opened again, so its page must take the new slide without being loaded
    // anew.
    run("FullTextBeautifySlide");
    ASSERT_TRUE(waitUntil([&] { return picture(view) != first; }, Patience));
    click(view, Offer);
    EXPECT_TRUE(waitUntil([&] { return !view->isVisible(); }, Patience));
    EXPECT_EQ(slides(), 15);
    // The new slide stands directly behind its source and is the current one once the window has
    // closed.
    EXPECT_EQ(presentation().selection().currentSlide()->index(), PhotoSlide + 1);
}

TEST_F(SingleSlidePages, theAssistantOffersWhatCanBeDone)
{
    run("beautifyAssistant");
    auto* page = shown<KxBeautifyAssistantTpWidget>();
    ASSERT_TRUE(page);
    EXPECT_TRUE(shows(page, "#designSlide:enabled"));
    run("MasterView");
    // The button has to follow both things that matter for it: the kind of view here, and the
    // number of slides when they are deleted below.
    EXPECT_TRUE(shows(page, "#designSlide:disabled"));
    run("NormalView");
    EXPECT_TRUE(shows(page, "#designSlide:enabled"));
    editByUser(presentation(), "Delete Slide", [&] { return presentation().slides().range().remove(); });
    EXPECT_TRUE(shows(page, "#designSlide:disabled"));
    run("Undo");
    presentation().setSlideShowState(1);
    click(page, "#newTheme:enabled");
    EXPECT_TRUE(shows(page, "footer:not([hidden])")); // which says why nothing happens
    // Set back before the next click, which is expected to work and to put the pane in the
    // assistant's place.
    presentation().setSlideShowState(0);
    click(page, "#chooseDesign:enabled");
    auto* pane = shown<KxBeautifySingleTpWidget>();
    EXPECT_TRUE(pane && pane->isVisible() && !page->isVisible());

    // With this switch off, the same button must lead to the theme pane instead of changing the
    // theme at once.
    HostConfig::instance().set(HostConfig::Section::Online, "pc_pando_beautify", "changeThemeOneClick", false);
    run("beautifyAssistant");
    click(page, "#newTheme:enabled");
    EXPECT_TRUE(shown<KxThemePaneWebWidget>()) << "no theme at once, but themes to choose from";
}

TEST_F(SingleSlidePages, theSpecialEditionHasItsOwnPane)
{
    const auto setEdition = [](const char* name) {
        HostConfig::instance().set(HostConfig::Section::Values, "PandoBeautify", "version", name);
    };
    HostConfig::instance().set(HostConfig::Section::Items, "48309", "beautification_process", "open_taskpane");
    setEdition("vy");
    commandNamed(window(), "PandoBeautifySingleSlide")->update();
    static_cast<KxGalleryCommand*>(commandNamed(window(), "PandoBeautifySingleSlide"))->isExtensible(); // the click
    // The click only queues the work, so the edition may be set back no earlier than when its pane
    // exists.
    ASSERT_TRUE(waitUntil([&] { return window().findChild<KxBeautifySinglePaneVy*>(); }));
    setEdition(""); // that edition has a storage of its own
    auto* pane = shown<KxBeautifySingleTpWebWidgetVy>();
    ASSERT_TRUE(pane);
    click(pane, Offer);
    EXPECT_TRUE(waitUntil([&] { return slides() == 15; }, Patience));
}

TEST_F(SingleSlidePages, featuresForObjectsFindTheirs)
{
    // The recorder takes the place of the real core; the cast below makes sure that it is the one
    // in use before a result is trusted.
    Runtime::instance()->service<IKPomraCore>([] { return std::make_unique<RecordingCore>(); });
    auto* core = dynamic_cast<RecordingCore*>(pomraCore());
    ASSERT_TRUE(core);
    const struct {
        int slide;
        ObjectFeature feature;
        const char* target;
    } cases[] = {
        {PhotoSlide, ObjectFeature::Picture, "TpPomraPictureProcess"},
        {TableSlide, ObjectFeature::Table, "processTableStyle"},
        {11, ObjectFeature::Chart, "TpPomraChartProcess"},
        {PointsSlide, ObjectFeature::TextBox, "TpPomraTextProcessTextBox"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.target);
        slide(one.slide).select();
        turn(2);
        EXPECT_TRUE(isFeatureShapeOnSlide(one.feature));
        EXPECT_TRUE(openObjectFeature(&window(), one.feature, "test"));
        EXPECT_EQ(core->pane.opened["targetid"], one.target);
        // One shape is selected, however many on the slide would fit the feature.
        EXPECT_EQ(presentation().selection().shapes().count(), 1);
    }
    slide(PointsSlide).select();
    turn(2);
    EXPECT_FALSE(isFeatureShapeOnSlide(ObjectFeature::Chart));
    EXPECT_TRUE(openObjectFeature(&window(), ObjectFeature::Chart, "test")) << "the pane opens without one, too";
    // The recorder's pane is available, which gives the diagrams; the features with add-ons of
    // their own are expected to be missing here.
    EXPECT_EQ(supportedObjectFeatures(), QStringList("SmartDiagram"));
}
