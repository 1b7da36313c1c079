// A whole deck on its way into a new look, on the working copy and back, against the local service.
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "zenpando/fulltext/window/steps/kxcontroller.h"
#include "zenpando/theme/oneclick/oneclick_test.h"

#include <QDir>

#include <set>

using fulltext_beautify::KxController;
using Status = KxController::Status;

namespace
{

constexpr int OtherTheme = 20270003;
constexpr int Patience = 300000; // ms

// Drives a controller through its phases on a document made from the sample talk and records each
// status it reports. The list only grows until a test clears it, so a test that repeats a phase
// with the same controller has to clear it first.
class BeautifyingDecks : public ThemeFixture
{
protected:
    BeautifyingDecks()
    {
        qRegisterMetaType<Status>();
        beginAnew();
    }

    void beginAnew()
    {
        statuses.clear();
        m_controller = std::make_unique<KxController>();
        // The controller is also the context of the connection, so the connection ends when a new
        // controller replaces it.
        QObject::connect(m_controller.get(), &KxController::statusChanged, m_controller.get(),
                         [this](Status status, const QVariantMap& data) {
                             statuses.append(status);
                             last = data;
                         });
    }

    // Some slides of the sample talk; all when none are named.
    void open(const QVector<int>& numbers = {})
    {
        const Deck talk = deckFrom(readFile(sampleTalk()));
        // Goes from the last slide to the first, so that a removal does not shift the numbers
        // still to be looked at. The slides that stay are renumbered: {1, 4} leaves two slides,
        // and the former 4 is then slide 2.
        for (int number = talk.slides().count(); number > 0 && !numbers.isEmpty(); --number)
            if (!numbers.contains(number))
                talk.on(number).remove();
        const QString path = m_folder.filePath("talk.pptx");
        writeFile(path, talk.saved());
        openDocument(path, window());
        idle();
        m_controller->setPresentation(&presentation());
    }

    bool reaches(Status status)
    {
        // Failed ends the wait as well, so that a failing run does not use up the whole time. A
        // status that is already in the list ends it at once, even if it came from an earlier run.
        waitUntil([&] { return statuses.contains(status) || statuses.contains(KxController::Failed); }, Patience);
        return statuses.contains(status);
    }
    bool analyzes()
    {
        m_controller->preStandardLayout();
        return reaches(KxController::StandardLayoutFinished);
    }
    bool beautifies(int theme = PlainTheme)
    {
        if (!analyzes())
            return false;
        m_controller->startFulltextbeautify({}, fetched(theme));
        if (!reaches(KxController::ThemeFinished))
            return false;
        m_controller->startBeautifySlides();
        return reaches(KxController::Finished);
    }
    // Every change answers once.
    bool changes(const std::function<void(const fulltext_beautify::Answer&)>& change)
    {
        QList<bool> answers;
        change(fulltext_beautify::Answer([&answers](bool ok) { answers.append(ok); }));
        waitUntil([&] { return !answers.isEmpty(); }, Patience);
        // A few more turns after the first answer give a wrong second one the chance to arrive
        // before the answers are counted.
        turn(3);
        EXPECT_EQ(answers.size(), 1);
        // False, too, when no answer came in time.
        return answers.value(0);
    }

    static QByteArray savedOf(_Presentation& presentation)
    {
        QByteArray file;
        presentation.saveToBytes(file);
        return file;
    }
    QByteArray saved() const { return savedOf(presentation()); }
    static size_t designsInUse(_Presentation& presentation)
    {
        // Designs are told apart by address, so two equal copies of one design count as two.
        std::set<Design*> designs;
        for (const _Slide* slide : presentation.slides().all())
            designs.insert(slide->design());
        return designs.size();
    }
    // The size is the one the tests use for the user's slides, so both pictures can be compared
    // directly.
    QImage pictureOf(int slide) { return m_controller->workingSlideThumbnail(slide, {320, 180}); }

    KxController& controller() { return *m_controller; }
    QString file(const char* name) const { return m_folder.filePath(name); }

    QList<int> statuses;
    QVariantMap last;

private:
    QTemporaryDir m_folder;
    // Declared last, so it is destroyed first: a status sent while it goes still finds the list,
    // and the folder with the open file is still there.
    std::unique_ptr<KxController> m_controller;
};

} // namespace

TEST_F(BeautifyingDecks, theResultIsOneStepOfTheUsersInOneDesign)
{
    open();
    const QByteArray before = saved();
    ASSERT_TRUE(beautifies());
    EXPECT_TRUE(last["beautifyFailPages"].toList().isEmpty());
    EXPECT_TRUE(partsOf(saved()) == partsOf(before)) << "the user's document was touched";
    // Work on the copy must not show up in the user's undo list either.
    EXPECT_EQ(presentation().transactionTool().undoCount(), 0);
    // Every slide went through the choice of a design of its own, yet the copy ends with a single
    // design in use.
    EXPECT_EQ(designsInUse(*controller().workingPresentation()), 1u);

    // Taken before the result is applied, to prove that the document then shows what the page had
    // shown.
    const QImage shown = pictureOf(4);
    ASSERT_TRUE(controller().applyToDocument());
    EXPECT_EQ(lostBetween(before, saved()).join(", ").toStdString(), "");
    EXPECT_EQ(designsInUse(presentation()), 1u);
    EXPECT_EQ(controller().sourceSlideThumbnail(4, {320, 180}), shown);
    EXPECT_EQ(presentation().transactionTool().undoCount(), 1);
    // One undo has to bring back the whole document, since all the changes are one step.
    presentation().transactionTool().undo();
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));
}

TEST_F(BeautifyingDecks, isToldOfASlideThatGetsItsOwnLookBack)
{
    open({1, 4});
    _Slide& cover = *presentation().slides().item(1); // all that it shows is its layout's
    cover.shapes().range().remove();
    cover.layout()->shapes().addTextBox(100, 100, 700, 300)->textFrame().textRange().setText("Garden");
    // Holds the picture at the latest notice for slide 1. Should the slide change after that
    // without another notice, the comparison at the end fails; it also fails if no notice comes,
    // because the picture is then null.
    QImage told;
    QObject::connect(&controller(), &KxController::progressChanged, &controller(), [&](int slide) {
        if (slide == 1)
            told = pictureOf(1);
    });
    ASSERT_TRUE(analyzes());
    controller().startFulltextbeautify({}, fetched(PlainTheme));
    ASSERT_TRUE(reaches(KxController::ThemeFinished));
    EXPECT_EQ(told, pictureOf(1));
}

TEST_F(BeautifyingDecks, laterChangesReachTheirSlides)
{
    open({1, 4, 5, 10});
    ASSERT_TRUE(beautifies());
    QVector<QImage> pictures;
    // Compares each slide with its picture from the previous call and keeps the new one for the
    // next. The answer lists the changed numbers, so "13" means slides 1 and 3.
    const auto changedSlides = [&] {
        QString changed;
        for (int slide = 1; slide <= 4; ++slide) {
            const QImage now = pictureOf(slide);
            if (pictures.size() >= slide && pictures[slide - 1] != now)
                changed += QString::number(slide);
            pictures.resize(qMax(pictures.size(), slide));
            pictures[slide - 1] = now;
        }
        return changed;
    };
    // With no pictures to compare yet, this call only sets the starting point.
    changedSlides();

    // The stop follows the start within the same turn. The change has to answer false, and no
    // slide may have been touched.
    EXPECT_FALSE(changes([this](auto& answer) {
        controller().applyTheme(toTemplateInfoMap(fetched(OtherTheme)), answer);
        controller().stop();
    }));
    EXPECT_EQ(changedSlides(), "");
    // With false the slide goes back to the user's own look; with true, below, it takes the theme
    // without a design of its own. Both may change slide 3 only.
    EXPECT_TRUE(changes([this](auto& answer) { controller().applySingleSlideTheme(3, false, answer); }));
    EXPECT_EQ(changedSlides(), "3");
    EXPECT_EQ(pictureOf(3), controller().sourceSlideThumbnail(3, {320, 180}));
    EXPECT_TRUE(changes([this](auto& answer) { controller().applySingleSlideTheme(3, true, answer); }));
    EXPECT_EQ(changedSlides(), "3");
    EXPECT_TRUE(changes([this](auto& answer) { controller().applySingleSlideTheme(1, true, answer); }));
    EXPECT_EQ(designsInUse(*controller().workingPresentation()), 1u);
    // Whether slide 1 looks different now is left open, so its picture is just taken as the new
    // starting point.
    changedSlides();

    // Twelve colours, as many as the colour scheme of an Office theme holds.
    const QStringList colors{"#202020", "#ffffff", "#303a50", "#f2f2f2", "#a02060", "#20a060",
                             "#2060a0", "#a06020", "#6020a0", "#60a020", "#0000ee", "#551a8b"};
    // Colours answer by the return value, at once, so there is nothing to wait for.
    EXPECT_TRUE(controller().applyThemeColor({{"colors", QVariantMap{{"color_scheme", colors}}}, {"style", 1}}));
    EXPECT_EQ(changedSlides(), "1234");
    QVariantList fonts;
    for (int use = 1; use <= 4; ++use)
        fonts.append(QVariantMap{{"use_type", use}, {"name", "DejaVu Serif"}, {"font_type", 2}});
    EXPECT_TRUE(changes([&](auto& answer) { controller().applyThemeFont({{"fonts", fonts}}, answer); }));
    EXPECT_EQ(changedSlides(), "1234");
    EXPECT_TRUE(
        changes([&](auto& answer) { controller().applyTheme(toTemplateInfoMap(fetched(OtherTheme)), answer); }));
    EXPECT_EQ(changedSlides(), "1234");
    EXPECT_EQ(designsInUse(*controller().workingPresentation()), 1u);
    // ThemeFinished is still in the list from the first run and would end the wait below before
    // the new theme is there.
    statuses.clear();
    // A finished run can take another theme without a new analysis, as the working copy is already
    // prepared.
    controller().startFulltextbeautify({}, fetched(PlainTheme));
    EXPECT_TRUE(reaches(KxController::ThemeFinished));
}

TEST_F(BeautifyingDecks, withoutAThemeOnlyDesignsAreAResult)
{
    open({1, 4, 5});
    const QByteArray before = saved();
    const auto pictures = [this] { return QVector<QImage>{pictureOf(1), pictureOf(2), pictureOf(3)}; };
    // Taken up front, because after applyToDocument() the source thumbnails show the changed
    // document.
    const QVector<QImage> users = [this] {
        QVector<QImage> all;
        for (int slide = 1; slide <= 3; ++slide)
            all.append(controller().sourceSlideThumbnail(slide, {320, 180}));
        return all;
    }();
    ASSERT_TRUE(analyzes());
    controller().stop();
    // The copy has standard layouts by now, but these alone are no result: the page still shows
    // the user's slides, and there is nothing to apply.
    EXPECT_FALSE(controller().hasResult());
    EXPECT_EQ(pictures(), users);
    EXPECT_FALSE(controller().applyToDocument());
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));

    // Designs can be started after the stop and without a theme. The prepared copy is used as it
    // is.
    controller().startBeautifySlides();
    ASSERT_TRUE(reaches(KxController::Finished));
    const QVector<QImage> shown = pictures();
    // Slide 1 keeps the user's look in this run, while slide 2 gets a design.
    EXPECT_EQ(shown[0], users[0]);
    EXPECT_NE(shown[1], users[1]);
    // There is no theme to follow here, so slide 3 loses its design and has to look like the
    // user's slide again once applied.
    EXPECT_TRUE(changes([this](auto& answer) { controller().applySingleSlideTheme(3, true, answer); }));
    ASSERT_TRUE(controller().applyToDocument());
    for (int slide : {1, 3})
        EXPECT_EQ(controller().sourceSlideThumbnail(slide, {320, 180}), users[slide - 1]);
    EXPECT_EQ(controller().sourceSlideThumbnail(2, {320, 180}), shown[1]);
    EXPECT_EQ(lostBetween(before, saved()).join(", ").toStdString(), "");
}

TEST_F(BeautifyingDecks, anotherFileGetsTheWholeDocument)
{
    open({1, 4, 6});
    const QByteArray before = saved();
    ASSERT_TRUE(beautifies());
    ASSERT_TRUE(controller().saveDocument(file("new.pptx"), _Presentation::SaveDialogDefault));
    // Saving to another path leaves the open document as it was.
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));

    const QByteArray made = readFile(file("new.pptx"));
    EXPECT_EQ(lostBetween(before, made).join(", ").toStdString(), "");
    const Deck opened = deckFrom(made);
    EXPECT_EQ(opened.presentation().sections().count(), presentation().sections().count());
    EXPECT_FALSE(controller().saveDocument(file("no/such/folder/new.pptx"), _Presentation::SaveDialogDefault));

    // This deck has its file open. Saving onto that path must be refused and must not change a
    // byte of it.
    const Deck other = shownDeck();
    ASSERT_EQ(other.presentation().saveAs(file("open.pptx")), S_OK);
    const QByteArray theirs = readFile(file("open.pptx"));
    EXPECT_FALSE(controller().saveDocument(file("open.pptx"), _Presentation::SaveDialogDefault));
    EXPECT_EQ(readFile(file("open.pptx")), theirs);

    const QString own = presentation().fullName();
    // A folder in place of the document's own file makes saving there fail. After the failure the
    // user's slide and the undo list have to be as before, with no half-applied result.
    ASSERT_TRUE(QFile::remove(own) && QDir().mkdir(own));
    const QImage users = controller().sourceSlideThumbnail(2, {320, 180});
    EXPECT_FALSE(controller().saveDocument(own, _Presentation::SaveDialogDefault));
    EXPECT_EQ(controller().sourceSlideThumbnail(2, {320, 180}), users);
    EXPECT_EQ(presentation().transactionTool().undoCount(), 0);
    // The same call works once the folder is gone. Saving to the own path also applies the result,
    // so the document counts as saved and has one undo step.
    ASSERT_TRUE(QDir().rmdir(own));
    EXPECT_TRUE(controller().saveDocument(own, _Presentation::SaveDialogDefault));
    EXPECT_TRUE(presentation().transactionTool().isSaved());
    EXPECT_EQ(presentation().transactionTool().undoCount(), 1);

    EXPECT_TRUE(changes([this](auto& answer) { controller().applySingleSlideTheme(2, false, answer); }));
    EXPECT_EQ(pictureOf(2), users); // as it was before it was saved
    // Applying again after the save adds a second step of its own.
    EXPECT_TRUE(controller().applyToDocument());
    EXPECT_EQ(presentation().transactionTool().undoCount(), 2);
}

TEST_F(BeautifyingDecks, whatFailsEndsOnceAndCanBeTriedAgain)
{
    open({1, 4});
    const QByteArray before = saved();
    controller().startBeautifySlides(); // nothing is prepared
    // The failure comes in a later turn, so the test has to wait for it. The next line proves that
    // it was the only status.
    EXPECT_FALSE(reaches(KxController::Finished));
    EXPECT_EQ(statuses, (QList<int>{KxController::Failed}));

    statuses.clear();
    ASSERT_TRUE(analyzes());
    // A theme whose file cannot be fetched: its file id, checksum and address all differ from
    // those of the real one.
    slide_theme::ThemeTemplateFetchData lost = fetched(PlainTheme);
    lost.templateFileId = 20279999;
    lost.md5 = QString(32, '0');
    lost.storageUrl += ".gone";
    controller().startFulltextbeautify({}, lost);
    EXPECT_FALSE(reaches(KxController::ThemeFinished));
    // A download that fails may be noticed in several places, but the run reports it once.
    EXPECT_EQ(statuses.count(KxController::Failed), 1);
    EXPECT_FALSE(controller().isRunning());
    EXPECT_FALSE(controller().hasResult());

    statuses.clear();
    // The same controller goes through the whole run after two failures.
    EXPECT_TRUE(beautifies());
    const qint64 theme = controller().themeTemplateId();
    EXPECT_FALSE(changes([&](auto& answer) { controller().applyTheme(toTemplateInfoMap(lost), answer); }));
    // A change that fails after the run leaves the former theme's id in force.
    EXPECT_EQ(controller().themeTemplateId(), theme);
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));
}

TEST_F(BeautifyingDecks, aSlideWithoutAnAnswerKeepsItsThemeAndIsNamed)
{
    open({1, 4});
    ASSERT_TRUE(analyzes());
    controller().startFulltextbeautify({}, fetched(PlainTheme));
    ASSERT_TRUE(reaches(KxController::ThemeFinished));
    // The theme is finished before the service starts to fail, so only the choice of a design is
    // hit.
    bend("/deliver/meta/v1/rec", {{"status", 500}});
    controller().startBeautifySlides();
    ASSERT_TRUE(reaches(KxController::Finished));
    // The run still ends as Finished. The number counts within the opened deck, where the sample's
    // slide 4 is slide 2.
    EXPECT_EQ(last["beautifyFailPages"].toList(), QVariantList{2});
    EXPECT_TRUE(controller().applyToDocument());
}

TEST_F(BeautifyingDecks, neighboursGetTheSameDesignsWhicheverAnswerComesFirst)
{
    open({4});
    // Equal slides are the hardest case for neighbours, because the same candidates suit all of
    // them.
    while (presentation().slides().count() < 5)
        presentation().slides().item(1)->duplicate();
    QVector<QJsonArray> designs;
    // Each round holds back one answer: in the first it is answer 0, in the second answers 0 to 2
    // come without delay and answer 3 is late.
    for (const int late : {0, 3}) {
        // A new controller starts each round without designs from the round before. The document
        // is the same, as no result was applied to it.
        beginAnew();
        controller().setPresentation(&presentation());
        for (int answer = 0; answer <= late; ++answer)
            bend("/deliver/meta/v1/rec", {{"delay", answer == late ? 2000 : 0}});
        ASSERT_TRUE(beautifies());
        designs.append(QJsonArray());
        for (int slide = 1; slide <= 5; ++slide)
            designs.last().append(controller().recommendData(slide)["id"]);
    }
    // The ids have to match slide by slide, although the answers came in a different order.
    EXPECT_EQ(designs[0], designs[1]);
}

TEST_F(BeautifyingDecks, aStopAtAnyMomentLeavesNothingUnderWay)
{
    open({1, 4, 5});
    const QByteArray before = saved();
    // Each entry names the phase that has just been started when the stop comes. The test does not
    // wait for that status: with RecognizeFinished it stops right after preStandardLayout().
    for (const Status moment :
         {KxController::RecognizeFinished, KxController::Thematizing, KxController::Beautifying}) {
        // Otherwise StandardLayoutFinished from the round before would let the next phase start
        // too early.
        statuses.clear();
        controller().preStandardLayout();
        if (moment != KxController::RecognizeFinished) {
            ASSERT_TRUE(reaches(KxController::StandardLayoutFinished));
            controller().startFulltextbeautify({}, fetched(PlainTheme));
        }
        if (moment == KxController::Beautifying) {
            ASSERT_TRUE(reaches(KxController::ThemeFinished));
            controller().startBeautifySlides();
        }
        controller().stop();
        // Stopped is reported within stop() itself, as no turn passes before this check.
        EXPECT_EQ(statuses.last(), KxController::Stopped);
        EXPECT_FALSE(controller().isRunning());
        // Lets leftover work come to an end. Were anything still under way, its status would
        // follow Stopped.
        idle();
        EXPECT_EQ(statuses.last(), KxController::Stopped);
    }
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));
    statuses.clear();
    // After three stops the same controller still completes a whole run.
    EXPECT_TRUE(beautifies());
}
