// A slide on its way through the service and back, against the real one.
#include "host/document/application.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/kxloggerlite.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"
#include "host/testing/deck.h"
#include "host/text/privatefonts.h"
#include "zenpando/beautify/pane/talk_test.h"
#include "zenpando/beautify/singleslide/beautifydownloadfont.h"
#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/beautify/singleslide/kxbeautifysingleapplyctrl.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/theme/oneclick/oneclick_test.h"

using Worker = KxPandoBeautifySingleSlideService;

namespace
{

const QString DesignPath = "/download/beautify/v2/single_ppt/3";
const QString UploadPath = "/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token";
// An upper limit for waits on the real service, 200 seconds, not a pause.
constexpr int Long = 200000; // ms

// Drives one worker and keeps its latest answers. Both optionals are empty until the worker
// reports, so a test can tell "no answer yet" from a failure.
class SingleSlide : public TalkFixture
{
protected:
    SingleSlide()
    {
        QObject::connect(&worker, &Worker::recommendStatus, [this](RecommendStatu one) { recommended = one; });
        QObject::connect(&worker, &Worker::applyFinish, [this](StatusCode one) {
            applied = one;
            // Counts each end, because a second one would merely overwrite the optional. take()
            // doesn't reset it, so tests compare it with an earlier value or set it to 0
            // themselves.
            ++ends;
        });
    }

    ~SingleSlide() override { KFT_RemovePrivateFont(FetchedFace); } // fonts outlive the application of a test

    // The worker prepares the current slide, so the selection comes first. The answers are cleared
    // before the preparation, or those of an earlier slide would end the next wait at once. A
    // failed assertion leaves only this function, not the test that called it.
    void take(int number)
    {
        slide(number).select();
        recommended.reset();
        applied.reset();
        ASSERT_TRUE(worker.prepareCurrentSlide());
    }
    // Looks at the apply result alone, so that has to be empty when the wait begins, as take()
    // leaves it.
    bool ended()
    {
        return waitUntil([&] { return applied.has_value(); }, Long);
    }

    // What a click on "Quick Design" does, without its toast.
    void takeRecommendedDesign(int number)
    {
        take(number);
        worker.requestRecommend();
        // Chosen is only a stop on the way: the design is still to come, so the wait goes on until
        // the apply ends. Another status, such as NoDesigns, is final, and then the apply result
        // stays empty.
        EXPECT_TRUE(
            waitUntil([&] { return applied || (recommended && *recommended != RecommendStatu::Chosen); }, Long));
    }

    QByteArray presentationBytes() const
    {
        QByteArray bytes;
        presentation().saveToBytes(bytes);
        return bytes;
    }

    static bool hasFontOfTheme() { return KxOnlineFontController::indexOfFont(FetchedFace) != -1; }
    // Turns the asynchronous fetch into a plain call. Without an answer the expectation fails, and
    // an empty record lets the test run on to its end.
    static slide_theme::ThemeTemplateFetchData fetchedTheme(int theme)
    {
        std::optional<slide_theme::ThemeTemplateFetchData> record;
        const auto fetch = slide_theme::createThemeFetch();
        fetch->getThemeAsync({.templateId = theme}, {}, [&](const auto& data) { record = data; }, {});
        EXPECT_TRUE(waitUntil([&] { return record.has_value(); }));
        return record.value_or(slide_theme::ThemeTemplateFetchData());
    }

    Worker worker;
    std::optional<RecommendStatu> recommended;
    std::optional<StatusCode> applied;
    int ends = 0;
};

} // namespace

// Goes through all 14 slides of the talk. Removing the user's slide leaves the design as the only
// place where its content can be, so whatever the comparison misses was lost on the way.
TEST_F(SingleSlide, aDesignComesBehindTheSlideWithAllThatItHolds)
{
    const QByteArray before = presentationBytes();
    for (int number = 1; number <= 14; ++number) {
        SCOPED_TRACE("slide " + std::to_string(number));
        takeRecommendedDesign(number);
        ASSERT_EQ(applied, StatusCode::Success);
        ASSERT_EQ(presentation().slides().count(), 15);
        slide(number).remove(); // the new one has all that it held
        // Compared as joined text, so a failure names what is missing instead of giving a mere
        // count.
        EXPECT_EQ(lostBetween(before, presentationBytes()).join(", ").toStdString(), "");
        presentation().transactionTool().undo();
        if (presentation().slides().count() == 15) // the removal joined the step before, or was one of its own
            presentation().transactionTool().undo();
        // Back at 14, the next number again means the user's own slide and not a design from the
        // round before.
        ASSERT_EQ(presentation().slides().count(), 14);
    }
    // Fourteen designs and as many removals, all undone, must leave the saved file with the same
    // parts as at the start.
    EXPECT_TRUE(partsOf(presentationBytes()) == partsOf(before));
}

TEST_F(SingleSlide, threeChoicesInTheSlidesPlaceAreAllMadeFromTheUsersOwn)
{
    // With this setting off the design takes the slide's place: the count stays 14 and the slide
    // keeps its id.
    HostConfig::instance().set(HostConfig::Section::Items, "48309", "apply_insert_slide", false);
    const QByteArray before = presentationBytes();
    const int id = slide(PhotoSlide).id();
    int uploads = 0;
    for (int choice = 1; choice <= 3; ++choice) {
        takeRecommendedDesign(PhotoSlide);
        ASSERT_EQ(applied, StatusCode::Success);
        EXPECT_EQ(presentation().slides().count(), 14);
        EXPECT_EQ(slide(PhotoSlide).id(), id);
        EXPECT_EQ(lostBetween(before, presentationBytes()).join(", ").toStdString(), "");
        // Only the first choice sets the number. Replacing the slide is an edit made inside
        // keepOver(), so the second and third choice find the upload still valid and must not add
        // to it.
        uploads = choice == 1 ? seen(UploadPath).size() : uploads;
    }
    EXPECT_EQ(seen(UploadPath).size(), uploads) << "a design was taken for the user's slide";

    // What is typed after the slide was sent is nowhere else.
    take(PointsSlide);
    ASSERT_TRUE(waitUntil([&] { return worker.isReady(); }, Long));
    // The delay holds the design back for two seconds, time enough to type while it is on its way.
    bend(DesignPath, {{"delay", 2000}});
    worker.requestRecommend();
    ASSERT_TRUE(waitUntil([&] { return recommended == RecommendStatu::Chosen; }, Long));
    typeTitle("Typed in time");
    ASSERT_TRUE(ended());
    EXPECT_EQ(title(), "Typed in time");
    // The edit makes the entry outdated, so insertDesign() doesn't replace: the design comes
    // behind, and 14 slides become 15.
    EXPECT_EQ(presentation().slides().count(), 15);
}

// A second choice is made while the first is already downloading its file. Only the second may
// end, and only its slide may come.
TEST_F(SingleSlide, theLatestChoiceIsTheOneThatComes)
{
    const QVariantMap choice{{"template_sid", PlainTheme}, {"follow_user_layout", false}};
    const QString late = getDomainUrlWithPath("pomraapiquarx", "/late.pptx");
    take(PointsSlide);
    ASSERT_TRUE(waitUntil([&] { return worker.isReady(); }, Long));
    bend("/late.pptx", {{"delay", 1000}, {"status", 500}});
    // The first answer names a file that fails after a second, so the choice that was overtaken
    // has a failure to report.
    bend(DesignPath, {{"body", QStringLiteral(R"({"data": {"file_url": "%1"}})").arg(late)}});
    worker.requestApply(choice);
    // Waits until that file is asked for; otherwise the second choice would overtake the design
    // request and not the download.
    ASSERT_TRUE(waitUntil([&] { return !seen("/late.pptx").isEmpty(); }, Long));

    // Two seconds are longer than the one second of the late file. Its failure therefore arrives
    // while the second choice is still waiting, and would show as a wrong result or as a second
    // end.
    bend(DesignPath, {{"delay", 2000}});
    worker.requestApply(choice);
    ASSERT_TRUE(ended());
    EXPECT_EQ(applied, StatusCode::Success);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(presentation().slides().count(), 15);
}

// The design needs the pictures that the small copy left out. They must come back even when the
// entry is already busy with a new upload.
TEST_F(SingleSlide, picturesComeBackAlsoWhileTheSlideIsSentAgain)
{
    const QByteArray before = presentationBytes();
    take(PhotoSlide);
    ASSERT_TRUE(waitUntil([&] { return worker.isReady(); }, Long));
    bend(DesignPath, {{"delay", 2000}});
    worker.requestRecommend();
    ASSERT_TRUE(waitUntil([&] { return recommended == RecommendStatu::Chosen; }, Long));

    // As the pane does when the user goes on working.
    slide(PhotoSlide).shapes().item(1)->setLeft(50);
    // The edit before this makes the slide due again, and the new upload gets no answer, so it is
    // still running when the design arrives. isUploaded() stays true from the first upload, and by
    // that insertDesign() knows that pictures have to be put back.
    bend(UploadPath, Silent);
    Worker other;
    ASSERT_TRUE(other.prepareCurrentSlide());
    ASSERT_TRUE(ended());
    EXPECT_EQ(applied, StatusCode::Success);
    // Shows that the second upload really was still open, so the case above was the one tested.
    EXPECT_FALSE(other.isReady());
    slide(PhotoSlide).remove();
    EXPECT_EQ(lostBetween(before, presentationBytes()).join(", ").toStdString(), "");
}

// Each case lets something happen while a design is under way, then checks where the design went,
// how the apply ended and how many slides there are.
TEST_F(SingleSlide, whateverHappensMeanwhileTheDesignFindsItsSlideOrNothing)
{
    enum Where { BehindItsSlide, Nowhere };
    const struct {
        const char* what;
        std::function<void()> happens;
        Where where;
        // Empty means that no end may be reported at all, as after a cancel.
        std::optional<StatusCode> end;
    } cases[] = {
        {"moved", [&] { slide(PointsSlide).moveTo(9); }, BehindItsSlide, StatusCode::Success},
        {"left", [&] { slide(1).select(); }, BehindItsSlide, StatusCode::Success},
        {"deleted", [&] { slide(PointsSlide).remove(); }, Nowhere, StatusCode::Failure},
        {"another step is open", [&] { presentation().transactionTool().begin(); }, Nowhere, StatusCode::Failure},
        {"cancelled", [&] { worker.onCancelDownload(); }, Nowhere, {}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        take(PointsSlide);
        // Kept as a reference because the slide's number changes when it is moved; after the
        // deletion it isn't read any more.
        const _Slide& own = slide(PointsSlide);
        ASSERT_TRUE(waitUntil([&] { return worker.isReady(); }, Long));
        // This first round only gives the worker a design, so that downloadInfo() has something to
        // apply below. Its slide is undone and its result cleared before the real round.
        worker.requestRecommend();
        ASSERT_TRUE(waitUntil([&] { return recommended.has_value(); }, Long));
        ASSERT_TRUE(ended());
        presentation().transactionTool().undo();
        applied.reset();
        const int before = ends;

        take(PointsSlide);
        ASSERT_TRUE(waitUntil([&] { return worker.isReady(); }, Long));
        bend(DesignPath, {{"delay", 2000}});
        ASSERT_TRUE(isAskedFor(DesignPath, [&] { worker.requestApply(worker.downloadInfo()); }));
        one.happens();
        // Counted after the event, since that may change the number itself: moved gives 14 and
        // then 15, deleted gives 13 and stays there.
        const int slides = presentation().slides().count();
        if (one.end) {
            ASSERT_TRUE(ended());
        } else {
            // Nothing can be waited for here, so events run for three seconds, longer than the
            // two-second delay, to let an unwanted design show itself.
            runEvents(3000);
        }
        EXPECT_EQ(applied, one.end);
        // The truth value counts as 1 or 0, so the sum asks for exactly one more end, or none.
        EXPECT_EQ(ends, before + one.end.has_value());
        EXPECT_EQ(presentation().slides().count(), slides + (one.where == BehindItsSlide));
        if (one.where == BehindItsSlide) {
            EXPECT_EQ(presentation().selection().currentSlide()->index(), own.index() + 1);
        }
        // Closes the step that one of the cases leaves open, and only then undoes the finished
        // ones, so that the next case starts from the same deck.
        while (presentation().transactionTool().depth() > 0)
            presentation().transactionTool().cancel();
        while (presentation().transactionTool().undoCount() > 0)
            presentation().transactionTool().undo();
    }
}

TEST_F(SingleSlide, aDocumentThatClosesEndsWhatIsUnderWayForIt)
{
    // Closes the current document once the given request is under way. The memory signal before it
    // cuts the cache down to two slides, so the work can't count on its place there. The id is
    // read first, because afterwards presentation() no longer means the closed one.
    const auto closeAfter = [&](const QString& path, const std::function<void()>& start) {
        ASSERT_TRUE(isAskedFor(path, start));
        kxApp->signalReduceMemory();
        const quint32 id = presentation().id();
        presentation().setSaved(true);
        window().closeDocument(*window().currentSubWindow());
        ASSERT_FALSE(DocumentCollection::instance().findPresentationById(id));
    };
    openTalk("next.pptx"); // the first one stays open
    // Closing is tried at both waits, during the upload and while the design is being made; in
    // each the worker must end once, with a failure.
    for (const QString& path : {UploadPath, DesignPath}) {
        SCOPED_TRACE(path.toStdString());
        ends = 0;
        bend(path, {{"delay", 3000}});
        closeAfter(path, [&] {
            take(PointsSlide);
            worker.requestApply({{"template_sid", PlainTheme}, {"follow_user_layout", false}});
        });
        ASSERT_TRUE(ended());
        EXPECT_EQ(applied, StatusCode::Failure);
        EXPECT_EQ(ends, 1);
        openTalk("next.pptx");
    }

    // Another document that closes is no reason to stop.
    bend(DesignPath, {{"delay", 3000}});
    // The other document is opened after the request and so is the current one, which makes it the
    // one that closes. The slide's own document stays open, and the design arrives.
    closeAfter(DesignPath, [&] {
        take(PointsSlide);
        worker.requestApply({{"template_sid", PlainTheme}, {"follow_user_layout", false}});
        openTalk("other.pptx");
    });
    ASSERT_TRUE(ended());
    EXPECT_EQ(applied, StatusCode::Success);

    openTalk("last.pptx");
    const QVariantMap info = toTemplateInfoMap(fetchedTheme(PlainTheme));
    // The controller for whole decks has to notice the closing as well and report a failure.
    KxBeautifySingleApplyCtrl controller(nullptr);
    std::optional<StatusCode> end;
    QObject::connect(&controller, &KxBeautifySingleApplyCtrl::sigApplyFinish, [&](StatusCode code) { end = code; });
    bend(DesignPath, {{"delay", 3000}});
    closeAfter(DesignPath, [&] {
        EXPECT_TRUE(controller.applyWithUi(&presentation(), {{{"templateInfo", info}, {"fonts", info["fonts"]}},
                                                             {PlainTheme, PlainTheme, PlainTheme, PlainTheme}}));
    });
    ASSERT_TRUE(waitUntil([&] { return end.has_value(); }, Long));
    EXPECT_EQ(end, StatusCode::Failure);
}

TEST_F(SingleSlide, eachRefusalEndsOnceAndNoWordStandsInALog)
{
    QStringList log;
    // The sink holds a reference to the local list, so it must be taken off before the test
    // returns. The checks up to there don't leave the test early, so that line is reached.
    KxLoggerLite::setSink([&](auto, const QString&, const QString& text) { log += text; });
    // A server error, an unreadable answer and an empty list are three different results of the
    // recommendation. The cases with Chosen get past it and fail at the design: a broken answer, a
    // refusal with its own code, and a file that can't be fetched.
    const struct {
        QString path;
        QJsonObject answer;
        std::optional<RecommendStatu> recommended;
        std::optional<StatusCode> applied;
    } cases[] = {
        {UploadPath, {{"status", 500}}, RecommendStatu::Failure, {}},
        {"/deliver/meta/v1/rec", {{"status", 500}}, RecommendStatu::NetworkError, {}},
        {"/deliver/meta/v1/rec", {{"body", "no object"}}, RecommendStatu::Failure, {}},
        {"/deliver/meta/v1/rec", {{"body", R"({"data": {"items": [], "total": 0}})"}}, RecommendStatu::NoDesigns, {}},
        {DesignPath, {{"cutAfter", 20}}, RecommendStatu::Chosen, StatusCode::Failure},
        {DesignPath,
         {{"body", R"({"data": {"file_url": "", "third_err_code": "4010104"}})"}},
         RecommendStatu::Chosen,
         StatusCode::NoDesignFits},
        {DesignPath,
         {{"body", R"({"data": {"file_url": "http://localhost:1/gone.pptx"}})"}},
         RecommendStatu::Chosen,
         StatusCode::Failure},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.path.toStdString() + ' ' + QJsonDocument(one.answer).toJson().toStdString());
        // The titles share one word, which the check at the end looks for in the log.
        typeTitle("Secret goals " + QString::number(log.size())); // so that the slide is sent again
        bend(one.path, one.answer);
        takeRecommendedDesign(PointsSlide);
        EXPECT_EQ(recommended, one.recommended);
        EXPECT_EQ(applied, one.applied);
        EXPECT_EQ(presentation().slides().count(), 14);
    }
    typeTitle("Secret goals once more");
    bend(UploadPath, {{"status", 500}});
    takeRecommendedDesign(PointsSlide);
    EXPECT_EQ(recommended, RecommendStatu::Failure);
    // Nothing was edited after the failed upload. A failed step counts as needed again, so the
    // slide is sent once more and this time gets its design.
    takeRecommendedDesign(PointsSlide);
    EXPECT_EQ(applied, StatusCode::Success) << "the same slide can't be sent again";
    KxLoggerLite::setSink({});
    EXPECT_TRUE(log.filter("Secret").isEmpty()) << log.filter("Secret").join('\n').toStdString();
}

TEST_F(SingleSlide, aThemesNumberGivesTheSlideThatThemeWithItsFont)
{
    // A font name with a path in it must yield no font at all.
    EXPECT_TRUE(BeautifyDownloadFont::parseFontInfos(
                    {QVariantMap{{"resource_name", "../x"}, {"storage_url", "http://localhost/x.ttf"}}})
                    .isEmpty());
    // Without this the checks below would prove nothing, as the font could have been there before.
    ASSERT_FALSE(hasFontOfTheme());
    for (const int number : {1, 2, 3, int(PointsSlide), 14}) {
        SCOPED_TRACE(number);
        take(number);
        worker.requestApply({{"template_sid", ThemeWithFont}, {"follow_user_layout", false}});
        ASSERT_TRUE(ended());
        EXPECT_EQ(applied, StatusCode::Success);
        EXPECT_EQ(BEAUTIFYDOCUMENT::templateOf(slide(number + 1).design()).index, QString::number(ThemeWithFont));
        // The user's design and the theme's. The number stays at 2 through all five rounds, so the
        // theme isn't brought in anew for each slide.
        EXPECT_EQ(presentation().designs().count(), 2);
        EXPECT_TRUE(hasFontOfTheme());
        // Puts the new slide at the end, so that the numbers still mean the user's slides: after
        // the first round the design at 2 goes to 15, and 2 is the user's second slide again.
        slide(number + 1).moveTo(presentation().slides().count());
    }
}

// Pins down what counts as an edit: a move or a tag doesn't, while a new title or a change to the
// layout does.
TEST_F(SingleSlide, whatIsKnownOfASlideHoldsUntilItIsEdited)
{
    ConvertCache& cache = *ConvertCache::instance();
    take(PointsSlide);
    ASSERT_TRUE(waitUntil([&] { return worker.isReady(); }, Long));
    const QString key = worker.dataKey();
    EXPECT_FALSE(cache.needUpload(&slide(PointsSlide)));
    slide(PointsSlide).moveTo(2);
    slide(2).tags().add("MINE", "1");
    EXPECT_FALSE(cache.needUpload(&slide(2)));
    slide(2).moveTo(PointsSlide);

    typeTitle("Other goals");
    EXPECT_TRUE(cache.needRecognize(&slide(PointsSlide)));
    take(PointsSlide);
    ASSERT_TRUE(waitUntil([&] { return worker.isReady(); }, Long));
    EXPECT_NE(worker.dataKey(), key);
    // The slide itself stays untouched here; its entry must become outdated through the layout
    // alone.
    slide(PointsSlide).layout()->shapes().item(1)->setLeft(10);
    EXPECT_TRUE(cache.needUpload(&slide(PointsSlide)));

    // A copy of the deck has slides of the same numbers.
    take(PointsSlide);
    ASSERT_TRUE(waitUntil([&] { return worker.isReady(); }, Long));
    const int id = slide(PointsSlide).id();
    openTalk("copy.pptx");
    // Makes sure that the ids do clash. Only the document's id keeps the copy from getting the
    // entry of the first deck.
    EXPECT_EQ(slide(PointsSlide).id(), id);
    EXPECT_TRUE(cache.needRecognize(&slide(PointsSlide)));
}

TEST_F(SingleSlide, aWholeDeckTakesAThemeInOneStepOrNotAtAll)
{
    const QByteArray before = presentationBytes();
    const QVariantMap info = toTemplateInfoMap(fetchedTheme(PlainTheme));
    const SingleApplyParams params{{{"templateInfo", info}, {"fonts", info["fonts"]}},
                                   {PlainTheme, PlainTheme, PlainTheme, PlainTheme}};
    KxBeautifySingleApplyCtrl controller(nullptr);
    std::optional<StatusCode> end;
    bool isCancelled = false;
    QObject::connect(&controller, &KxBeautifySingleApplyCtrl::sigApplyFinish, [&](StatusCode code) { end = code; });
    QObject::connect(&controller, &KxBeautifySingleApplyCtrl::sigApplyCancelled, [&] { isCancelled = true; });
    // Without a theme the controller refuses at the start.
    EXPECT_FALSE(controller.applyWithUi(&presentation(), {}));

    // Stopped while the first cover is on its way.
    bend(DesignPath, Silent);
    // The design request is never answered, so the cancel is sure to come while the controller
    // waits. It must report the cancel and no end, and leave the document as it was. The same
    // controller then has to manage a full run.
    ASSERT_TRUE(controller.applyWithUi(&presentation(), params));
    ASSERT_TRUE(waitUntil([&] { return !seen(DesignPath).isEmpty(); }, Long));
    controller.cancelApplyWithUi();
    EXPECT_TRUE(isCancelled);
    EXPECT_FALSE(end);
    EXPECT_TRUE(partsOf(presentationBytes()) == partsOf(before));

    ASSERT_TRUE(controller.applyWithUi(&presentation(), params));
    ASSERT_TRUE(waitUntil([&] { return end.has_value(); }, Long));
    EXPECT_EQ(end, StatusCode::Success);
    EXPECT_EQ(presentation().slides().count(), 18) << "cover, contents, section and end are new";
    // Three of the four new slides, cover, contents and section, now stand before this one; the
    // end comes last, as slide 18.
    EXPECT_EQ(presentation().selection().currentSlide()->index(), PointsSlide + 3);
    const Design* texts = slide(PointsSlide + 3).design();
    for (const int number : {2, 4, 6, 18})
        EXPECT_EQ(slide(number).design(), texts) << number;
    // The whole deck is a single step, so one undo must bring back the user's file.
    EXPECT_EQ(presentation().transactionTool().undoCount(), 1);
    presentation().transactionTool().undo();
    EXPECT_TRUE(partsOf(presentationBytes()) == partsOf(before));
}
