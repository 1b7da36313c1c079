/*
 * Checks how a runner controller recognises and matches a slide, and how it reacts to failing
 * answers, user edits, undo, slide changes and denied cropping. Owner plays the controller's
 * adapter: it logs callbacks as words and collects match results, while the fixture bends answers
 * and returns the requests that were sent. Answers arrive asynchronously, so the tests wait for
 * them before reading the logs; resets caused by an edit or undo are expected inside the call. The
 * last test needs no controller and checks only the data built by buildDesignInfo.
 */
#include "host/shell/kxapplication.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/controller/kxrunnercontrolleradapter.h"
#include "zenpando/beautify/pane/controller/slide_features.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/beautify/pane/talk_test.h"
#include "zenpando/core/zenpandomanager.h"

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

struct Owner : KxRunnerControllerAdapter {
    explicit Owner(KxView& view)
        : controller(nullptr, *this, view)
    {
        // The results add up, whereas reply holds the latest answer only.
        QObject::connect(&controller, &KxRunnerController::matchResult,
                         [this](RunnerResult result, const QJsonDocument& answer) {
                             results.append(result);
                             reply = answer;
                         });
    }

    QString pathId() override { return {}; }
    QString entrance() override { return "smartmenu"; }
    void editStarted() override { heard << "edit"; }
    // The flag prints as 1 or 0, so "undo 1 2" is two steps that caused a reset and "undo 0 -1" a
    // redo of one step without it.
    void undoRedo(bool reset, int steps) override { heard << QString("undo %1 %2").arg(reset).arg(steps); }
    void resetDone() override { heard << "reset"; }
    void slideSwitched() override { heard << "switch"; }
    void rematch() override { heard << "rematch"; }
    void recCacheResult(bool failed, const QString& callback, const QString&, const QString&) override
    {
        // resetAll forces an answer even if nobody asked for keys. Such an answer has an empty
        // callback and is left out, or it would show up in every expected log.
        if (!callback.isEmpty())
            heard << (failed ? "no keys" : "keys");
    }

    RunnerResult match(int page = 1)
    {
        // Must come before startRequests, since a known match is told inside that call and would
        // be cleared with the old ones.
        results.clear();
        controller.startRequests(page, {}, {});
        EXPECT_TRUE(waitUntil([&] { return !results.isEmpty(); }, 60000));
        // If nothing came in time, Timeout is returned instead of reading from an empty list.
        return results.value(0, RunnerResult::Timeout);
    }
    void logoResult(const QString& json) override { logos << json; }
    QString takeHeard() { return std::exchange(heard, {}).join(", "); }

    QStringList heard;
    QStringList logos;
    QList<RunnerResult> results;
    QJsonDocument reply;
    // Comes last so that the lists it reports into exist before it and are destroyed after it.
    KxRunnerController controller;
};

} // namespace

class Controller : public TalkFixture
{
protected:
    // Applies in the order the controller needs: with the sink off the title isn't taken for a
    // user edit, and it is counted before the sink returns. One counted apply must match one step
    // of the undo list.
    void apply(Owner& owner, const QString& title)
    {
        owner.controller.unadviseTransactionSink();
        typeTitle(title);
        owner.controller.countApplyStep();
        owner.controller.adviseTransactionSink();
    }
};

TEST_F(Controller, recognisesOnceAndMatchesEachPage)
{
    Owner owner(view());
    ASSERT_EQ(owner.match(), RunnerResult::Success);
    EXPECT_FALSE(owner.reply["data"]["fetchResults"].toArray().isEmpty());
    const QJsonObject asked = lastBody(MatchPath);
    EXPECT_EQ(asked["preSlideType"], "text");
    EXPECT_EQ(asked["aspectRatio"], "16:9");
    EXPECT_EQ(asked["useSourceFormatType"], 2);
    EXPECT_EQ(asked["features"], (QJsonArray{"smartlayout", "texttodiagram"}));
    EXPECT_FALSE(asked["slideInfos"].toArray().isEmpty());
    // The map is sorted by shape id, so this checks the order as well as the types.
    EXPECT_EQ(owner.controller.shapeUnitTypes().values(), (QStringList{"a", "f"}));

    owner.controller.requestRecCache("keys");
    EXPECT_TRUE(waitUntil([&] { return owner.heard.contains("keys"); }, 30000));
    // The repeated match is answered from what is known, hence still one request. Page 2 needs a
    // request of its own, yet no second recognition.
    EXPECT_EQ(owner.match(), RunnerResult::Success);
    EXPECT_EQ(seen(MatchPath).size(), 1);
    EXPECT_EQ(owner.match(2), RunnerResult::Success);
    EXPECT_EQ(lastBody(MatchPath)["page"], 2);
    EXPECT_EQ(seen(RecognitionPath).size(), 1);
    EXPECT_FALSE(BEAUTIFYDOCUMENT::recognitionStore());
    // Recognising, uploading and matching must not leave the document marked as changed.
    EXPECT_TRUE(presentation().transactionTool().isSaved());
}

TEST_F(Controller, onlyRecognitionAndMatchMustSucceed)
{
    slide(PhotoSlide).select();
    const QJsonObject withoutKey{{"code", "2000"}, {"data", QJsonArray()}};
    const struct {
        QString path;
        QJsonObject how;
        RunnerResult result;
    } cases[] = {
        {TopicPath, {{"status", 500}}, RunnerResult::Success},
        {TopicPath, {{"delay", 60000}}, RunnerResult::Success},
        {PicturesPath, {{"status", 500}}, RunnerResult::Success},
        {PicturesPath, {{"body", "<html>"}}, RunnerResult::Success},
        {RecognitionPath, {{"status", 500}}, RunnerResult::NetworkError},
        {RecognitionPath, {{"body", QJsonObject{{"code", 2000}, {"data", 1}}}}, RunnerResult::InvalidAnswer},
        {RecognitionPath, {{"body", withoutKey}}, RunnerResult::InvalidAnswer},
        {MatchPath, {{"body", QJsonObject{{"result", "fail"}}}}, RunnerResult::InvalidAnswer},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.path.toStdString() + QJsonDocument(one.how).toJson().toStdString());
        Owner owner(view());
        bend(one.path, one.how);
        EXPECT_EQ(owner.match(), one.result);
        // The logo result is demanded only of a successful match; for the failures nothing is
        // claimed about it.
        EXPECT_TRUE(owner.controller.isLogoDone() || one.result != RunnerResult::Success);
        if (one.result == RunnerResult::Success)
            continue;
        owner.controller.requestRecCache("keys");
        // No waiting is needed: a failed recognition or match makes requestRecCache answer at
        // once, inside the call.
        EXPECT_EQ(owner.takeHeard(), "no keys");
        // A request that has ended isn't due again while its state is kept. After the cancel the
        // same owner must ask anew and succeed, so the bent answer may hold for one request only.
        owner.controller.cancelMatch();
        EXPECT_EQ(owner.match(), RunnerResult::Success);
    }
}

TEST_F(Controller, twoThatAskAboutPicturesBothEnd)
{
    slide(PhotoSlide).select();
    Owner first(view());
    Owner second(view());
    first.controller.startRequests(1, {}, {});
    EXPECT_EQ(second.match(), RunnerResult::Success);
    EXPECT_TRUE(waitUntil([&] { return !first.results.isEmpty(); }, 30000));
    EXPECT_TRUE(first.controller.imageInfos().isEmpty());
    EXPECT_TRUE(second.controller.featureFlags() & FeatureCreativeCrop);

    KxSmartBeautifyService* service = ZenPandoManager::instance()->getSmartBeautifyService();
    service->setDenyCrop(true, true);
    // The changed setting reaches the controller inside the call. The next match must then send a
    // new request with denyCrop set and without the crop feature.
    EXPECT_EQ(second.takeHeard(), "rematch");
    EXPECT_EQ(second.match(), RunnerResult::Success);
    EXPECT_EQ(lastBody(MatchPath)["denyCrop"], 1);
    EXPECT_FALSE(lastBody(MatchPath)["features"].toArray().contains("creativecrop"));
}

TEST_F(Controller, aLogoTellsItsColorsAndIsKeptWholeInItsOwnDocumentOnly)
{
    slide(PhotoSlide).select();
    Owner photo(view());
    EXPECT_EQ(photo.match(), RunnerResult::Success);

    // The first owner keeps its own document while the second works in another, which lets the end
    // of the test show that keeping pictures whole doesn't spread between them.
    openTalk("second.pptx");
    addLogo(PointsSlide);
    Owner logo(view());
    logo.controller.setLogoCallback("colors");
    bend(RecognitionPath, {{"delay", 2000}}); // after the word of the pictures
    EXPECT_EQ(logo.match(), RunnerResult::Success);
    ASSERT_TRUE(waitUntil([&] { return !logo.logos.isEmpty(); }, 30000));
    EXPECT_EQ(logo.logos.size(), 1);
    EXPECT_TRUE(logo.logos[0].contains(R"("hasLogo":true)"));
    EXPECT_TRUE(logo.controller.deniesCrop());
    EXPECT_FALSE(photo.controller.deniesCrop());
}

TEST_F(Controller, countsItsOwnAppliesAndNeverTheUsersSteps)
{
    Owner owner(view());
    TransactionTool& tool = presentation().transactionTool();
    owner.controller.startRequests(1, {}, {});
    typeTitle("Mine");
    // Several requests may be under way, but the edit ends them with a single SlideChanged. The
    // owner hears of the reset before the edit.
    EXPECT_EQ(owner.results, QList{RunnerResult::SlideChanged});
    EXPECT_EQ(owner.takeHeard(), "reset, edit");

    apply(owner, "One");
    apply(owner, "Two");
    // Two applies make the count 2; undoing both gives 0 and the redo 1. All lie between 0 and the
    // maximum of 2, so nothing is reset.
    tool.undo(2);
    tool.redo();
    EXPECT_EQ(owner.takeHeard(), "undo 0 2, undo 0 -1");
    // From 1 this goes to -1: one step is the apply, the other the user's "Mine". That leaves the
    // applies and resets everything.
    tool.undo(2);
    EXPECT_EQ(owner.takeHeard(), "reset, undo 1 2");
    EXPECT_EQ(owner.controller.applySteps(), 0);

    apply(owner, "Three");
    typeTitle("Mine again");
    EXPECT_EQ(owner.controller.applySteps(), 0);
}

TEST_F(Controller, appliesComeBackHoweverARecognitionEnds)
{
    // The three ends are an answer, the owner's destruction and a change of slide.
    const std::function<void(std::unique_ptr<Owner>&)> ends[] = {
        [](auto& owner) { EXPECT_TRUE(waitUntil([&] { return !owner->results.isEmpty(); }, 30000)); },
        [](auto& owner) { owner.reset(); },
        [this](auto& owner) {
            slide(1).select();
            EXPECT_TRUE(owner->controller.checkSlideSwitched());
            // The redo of the apply shows the slide it changed, so the controller has to bring the
            // view back to slide 1.
            EXPECT_EQ(presentation().currentSlideNumber(), 1);
        },
    };
    for (const auto& end : ends) {
        // Typed before the owner exists, so its controller doesn't hear it as an edit.
        typeTitle("Mine");
        auto owner = std::make_unique<Owner>(view());
        apply(*owner, "Applied");
        // Undoes the one counted apply, which brings back "Mine" and locks the application until
        // the recognition ends.
        owner->controller.beginOwnEdit();
        owner->controller.startRequests(1, {}, {});
        EXPECT_EQ(title(), "Mine");
        EXPECT_TRUE(kxApp->isLocked());
        end(owner);
        EXPECT_EQ(title(), "Applied");
        EXPECT_FALSE(kxApp->isLocked());
    }
}

TEST(DesignInfo, namesEachLookAtItsNearestSlide)
{
    const auto design = [](int number) { return QVariantMap{{"cat", "a"}, {"tdx", number}}; };
    const auto scheme = [&](int designIndex, const QMap<QString, int>& types, bool withNeighbours) {
        // Slides count from 1 and the list from 0: slides 1 and 3 use the first design, 2 and 5
        // the second, 4 the third.
        const QVariantMap indexes{{"slide", QVariantMap{{"slideIndex", 3}, {"designIndex", designIndex}}},
                                  {"slideDesignIdxs", QVariantList{0, 1, 0, 2, 1}},
                                  {"designs", QVariantList{design(1), design(2), design(3)}}};
        const QJsonObject info = KxSmartBeautifyService::buildDesignInfo(indexes, types, nullptr, withNeighbours);
        QStringList entries;
        for (const QJsonValue entry : info["slidesScheme"].toArray())
            entries << QString("%1:%2").arg(entry["slideIdx"].toInt()).arg(entry["catAndTdx"]["tdx"].toInt());
        return entries.join(' ');
    };
    const QMap<QString, int> all{{"a1", 1}, {"a2", 1}, {"a3", 1}};
    // The current slide 3 comes first. For the second design slide 2 is nearer than 5, and slide 1
    // adds nothing as its design is already there.
    EXPECT_EQ(scheme(1, all, true), "3:1 2:2 4:3");
    // The current slide keeps its entry even though its design isn't among the types, but without
    // a design, which reads as 0.
    EXPECT_EQ(scheme(1, {{"a3", 1}}, true), "3:0 4:3");
    EXPECT_EQ(scheme(1, all, false), "3:1");
    EXPECT_EQ(scheme(-1, all, false), "");

    const QVariantMap blank{{"designs", QVariantList{QVariantMap{{"blankTdx", 7}, {"isOrgBlank", true}}}}};
    const QJsonObject info = KxSmartBeautifyService::buildDesignInfo(blank, {}, nullptr, true);
    EXPECT_EQ(info["blankTdx"], 7);
    EXPECT_EQ(info["isOrgBlank"], true);
    // The blank values move up to the top level, and the design itself keeps only a master type of
    // 0.
    EXPECT_EQ(info["designs"][0], (QJsonObject{{"masterType", 0}}));
}
