// The whole road of one click, against the local service.
#include "host/runtime/hostconfig.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/text/textframe.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/theme/oneclick/apply/kxcustomapplytheme.h"
#include "zenpando/theme/oneclick/flow/oneclicktheme.h"
#include "zenpando/theme/oneclick/ioneclickthemeservice.h"
#include "zenpando/theme/oneclick/oneclick_test.h"
#include "zenpando/theme/oneclick/toast/themetoastprogress.h"
#include "zenpando/theme/oneclick/toast/themetoastqwidget.h"
#include "zenpando/theme/template/download/cloudtemplatecache.h"

#include <QAbstractButton>
#include <QApplication>
#include <QLabel>
#include <QTimer>

using namespace slide_theme;

namespace
{

// Holds the two services under test and the helpers that open a deck, click and wait. A change
// started by click() is followed with succeeds() or when(). ends collects what finished() reports,
// and click() empties it, so it then speaks of the latest click.
class OneClick : public ThemeFixture
{
protected:
    OneClick()
    {
        for (const auto& service : {m_any, m_chosen}) {
            service->setEntrance("test_oneclickapply"); // no pane afterwards
            QObject::connect(service.get(), &IOneClickThemeService::finished, [this](bool ok) { ends << ok; });
        }
    }

    // The sample talk, or the given slides of it.
    void open(const QVector<int>& indexes = {})
    {
        const Deck talk = deckFrom(readFile(sampleTalk()));
        // Slides are removed from the back, so that the numbers of those still to be visited do
        // not shift. Indexes count from 0 and slides from 1: {0, 3} keeps the first and fourth
        // slide, which become slides 1 and 2.
        for (int index = talk.slides().count() - 1; index >= 0 && !indexes.isEmpty(); --index)
            if (!indexes.contains(index))
                talk.on(index + 1).remove();
        const QString path = m_folder.filePath(QStringLiteral("%1.pptx").arg(++m_opened));
        writeFile(path, talk.saved());
        openDocument(path, window());
        idle();
    }

    // Without a theme, one is recommended.
    void click(int theme = 0)
    {
        // A true left by an earlier round would end the next wait too early.
        ends.clear();
        if (theme == 0)
            m_any->changeTheme({});
        else
            m_chosen->changeSpecifiedTheme({.templateId = theme, .name = "Chosen"}, 0, {});
    }

    // Waits for the one end or the other.
    bool succeeds()
    {
        // A failure shows in the bar, which is still open then; success is a true in ends and no
        // bar. A false in ends alone does not end the wait.
        const auto hasFailed = [this] { return bar() && bar()->status() == ThemeToastStatus::Failed; };
        EXPECT_TRUE(waitUntil([&] { return hasFailed() || (ends.contains(true) && !bar()); }, 60000));
        return !hasFailed() && ends.contains(true);
    }

    // Asked between any two turns, since slides follow each other closely.
    bool when(const std::function<bool()>& condition, const std::function<void()>& action)
    {
        bool isDone = false;
        QTimer turns;
        QObject::connect(&turns, &QTimer::timeout, [&] {
            // isDone is set before the action runs, so that turns taken inside the action cannot
            // start it a second time.
            if (!isDone && bar() && condition())
                isDone = true, action();
        });
        turns.start(0);
        waitUntil([&] { return isDone || ends.contains(true); }, 60000);
        return isDone;
    }

    // Null when no modal widget is open or another kind is. push(), percent() and awaitsFonts()
    // need the bar on screen; when() makes sure of that before it asks its condition.
    ThemeToastQWidget* bar() const { return qobject_cast<ThemeToastQWidget*>(QApplication::activeModalWidget()); }
    void push(const char* name) const { bar()->findChild<QAbstractButton*>(name)->click(); }
    int percent() const { return bar()->progressView().percent(); }
    bool awaitsFonts() const { return bar()->progressView().findChild<QLabel*>()->text() == "Fetching fonts…"; }

    TransactionTool& tool() const { return presentation().transactionTool(); }
    _Slide& slide(int number) const { return *presentation().slides().item(number); }
    // Read from the slide's master rather than the slide; without the tag it is 0.
    int themeOf(int number) const { return slide(number).master()->tags().value(TagKey::templateIndex).toInt(); }
    QByteArray saved() const
    {
        QByteArray file;
        presentation().saveToBytes(file);
        return file;
    }

    QList<bool> ends;
    const std::shared_ptr<IOneClickThemeService> m_any = createOneClickThemeService(false);
    const std::shared_ptr<IOneClickThemeService> m_chosen = createOneClickThemeService(true);

private:
    QTemporaryDir m_folder;
    int m_opened = 0;
};

} // namespace

TEST_F(OneClick, signsInAndChangesAllSlidesInOneStep)
{
    open();
    // Slide 5 is selected so that the check below can tell that the change leaves the current
    // slide alone.
    slide(5).select();
    const QByteArray before = saved();
    ASSERT_TRUE(m_any->changeTheme({{"second_entry", "beautify"}}));
    EXPECT_EQ(bar(), nullptr);
    ASSERT_TRUE(succeeds());

    EXPECT_TRUE(getPomraAccount()->isSignedIn());
    EXPECT_EQ(ends, QList<bool>{true});
    const int theme = slide(1).tags().value(TagKey::slideThemeId).toInt();
    for (int number = 1; number <= presentation().slides().count(); ++number)
        EXPECT_EQ(themeOf(number), theme) << number;
    EXPECT_EQ(presentation().currentSlideNumber(), 5);
    EXPECT_TRUE(presentation().isAutoSaveOn());
    for (const char* event : {"click", "display", "result"})
        EXPECT_TRUE(events.contains(QStringLiteral("pomra_changetheme_") + event)) << event;

    // However many slides were changed, one undo must bring back the parts as they were.
    EXPECT_EQ(tool().undoCount(), 1);
    EXPECT_EQ(tool().undoName(), "Change theme");
    EXPECT_EQ(tool().undo(), S_OK);
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));
}

TEST_F(OneClick, nothingStartsWhereNothingMay)
{
    // Three obstacles in turn: a running slide show, an open transaction and the setting switched
    // off. After them no bar may be open and no recommendation may have been asked for.
    presentation().setSlideShowState(1);
    click();
    idle();
    presentation().setSlideShowState(0);

    tool().begin();
    click();
    tool().cancel();

    HostConfig::instance().set(HostConfig::Section::Online, "pc_pando_beautify", "changeThemeOneClick", false);
    EXPECT_FALSE(m_any->changeTheme({{"second_entry", "beautify"}}));
    idle();
    EXPECT_EQ(bar(), nullptr);
    EXPECT_EQ(seen(RecommendPath).size(), 0);
}

TEST_F(OneClick, aFailedSignInIsToldAndRetryBeginsWithIt)
{
    open({0, 3});
    bend("/standin/signin", {{"status", 403}});
    click();
    ASSERT_FALSE(succeeds());
    EXPECT_FALSE(getPomraAccount()->isSignedIn());

    push("Retry");
    EXPECT_TRUE(succeeds());
}

TEST_F(OneClick, aBlankDeckGetsTheSlidesOfTheTheme)
{
    window().commands()->command("New")->trigger();
    idle();
    click(ThemeWithFont);
    ASSERT_TRUE(succeeds());
    EXPECT_EQ(presentation().slides().count(), 5);
    EXPECT_TRUE(hasFont());
    EXPECT_EQ(tool().undoCount(), 1);
    EXPECT_EQ(tool().depth(), 0);
}

TEST_F(OneClick, clickingOnBringsOtherThemesAndLeavesOneDesign)
{
    open({0, 1, 3});
    // 0 stands for the deck without a theme, so that the first round has something to compare
    // with.
    QList<int> themes{0};
    for (int round = 0; round < 10; ++round) {
        click();
        ASSERT_TRUE(succeeds());
        EXPECT_NE(themeOf(1), themes.last());
        themes << themeOf(1);
    }
    // The 0 is counted too, so more than 4 means at least four themes in ten rounds.
    EXPECT_GT(QSet<int>(themes.begin(), themes.end()).size(), 4);
    QStringList themeDesigns;
    for (int number = 1; number <= presentation().designs().count(); ++number)
        if (_Master& master = presentation().designs().item(number)->master();
            master.tags().value(TagKey::templateSubcategory) == "29")
            themeDesigns << master.tags().value(TagKey::templateIndex);
    // Joined, the list equals one number only when one theme design is left and it is that of the
    // last round; two would give a text with a space.
    EXPECT_EQ(themeDesigns.join(' '), QString::number(themes.last()));
    EXPECT_LE(presentation().designs().count(), 2); // the user's own may stay
}

// The themes have panels beside their agendas, or are richer than the one that follows.
TEST_F(OneClick, aThemeGoesWithAllItsArtWhenAnotherComes)
{
    for (const auto& [former, next] : {std::pair(20270010, 20270012), {20270005, 20270006}, {20270009, 20270012}}) {
        open({0, 1, 3});
        click(former);
        ASSERT_TRUE(succeeds());
        // Slide 2 is measured under the first theme. Art left behind by it would make the count
        // after the second theme higher.
        const int shapes = slide(2).shapes().count();
        click(next);
        ASSERT_TRUE(succeeds());
        for (int number = 1; number <= 3; ++number)
            EXPECT_EQ(themeOf(number), next) << former << " on slide " << number;
        EXPECT_EQ(slide(2).shapes().count(), shapes);
    }
}

TEST_F(OneClick, stopAndClosingEndEveryStage)
{
    // One moment at which the change is interrupted. silentPath names the request that gets no
    // answer, so that the change stays in that stage; where it is empty, isReached alone picks the
    // moment.
    struct Stage {
        const char* name;
        QString silentPath;
        std::function<bool()> isReached;
    };
    // In the fetch two reports of 4 % have come, hence 8. 40 means that the fetch is over. For the
    // download the font must be there as well, so that the stop has a font to take away.
    const Stage stages[] = {
        {"fetch", InfoPath, [this] { return percent() == 8; }},
        {"download", filePathOf(ThemeWithFont), [this] { return percent() >= 40 && hasFont(); }},
        {"recognition", {}, [this] { return percent() >= 40; }},
        {"slides", {}, [this] { return themeOf(4) == ThemeWithFont; }},
        {"fonts", fontPath(), [this] { return awaitsFonts(); }},
    };
    for (const bool closes : {false, true})
        for (const Stage& stage : stages) {
            SCOPED_TRACE(stage.name);
            // A cached theme would need no download, and the silent request would not be seen.
            cache::CloudTemplateCache::instance().remove({ThemeWithFont});
            open({0, 1, 2, 3, 4, 5, 6, 13});
            // An undone deletion leaves a redo step. The interrupted change must keep it, which is
            // checked at the end by redo() and the parts in redone.
            tool().begin();
            slide(2).remove();
            tool().commit("Delete");
            const QByteArray redone = saved();
            tool().undo();
            const QByteArray before = saved();
            // Requests of earlier rounds are in the list too, so the wait below looks for one more
            // than there were.
            const int asked = seen(stage.silentPath).size();
            if (!stage.silentPath.isEmpty())
                bend(stage.silentPath, Silent);

            click(ThemeWithFont);
            if (!stage.silentPath.isEmpty()) // else the silence would be left for the next stage
                ASSERT_TRUE(waitUntil([&] { return seen(stage.silentPath).size() > asked; }));
            ASSERT_TRUE(when(stage.isReached, [&] {
                presentation().setStateFlags(closes);
                closes ? void(window().closeDocument(*window().currentSubWindow())) : push("Stop");
            }));
            turn(3);
            EXPECT_EQ(bar(), nullptr);
            for (const QString& work : OpenWork::all()) // the window goes on with its own
                EXPECT_TRUE(work == "pictures of slides" || work == "the search for diagrams") << qPrintable(work);
            idle();
            EXPECT_EQ(ends, QList<bool>());
            EXPECT_FALSE(hasFont());
            EXPECT_EQ(fontFiles(), QStringList());
            if (closes)
                continue;
            EXPECT_TRUE(partsOf(saved()) == partsOf(before));
            EXPECT_TRUE(tool().isSaved());
            EXPECT_EQ(tool().redo(), S_OK);
            EXPECT_TRUE(partsOf(saved()) == partsOf(redone));
            presentation().setStateFlags(1);
        }
}

TEST_F(OneClick, cancelInTheWindowKeepsTheThemeOnlyWhenJustFontsAreMissing)
{
    using Change = theme::KxCustomApplyThemeWithUi;
    for (const bool awaitsFonts : {false, true}) {
        open({0, 3, 4});
        const QByteArray before = saved();
        // The font does not come, so the change stays in the font stage until it is cancelled.
        bend(fontPath(), Silent);
        Change change(&presentation(), {0, 1, 2});
        const auto cancel = [] { qobject_cast<KDownloadWindow*>(QApplication::activeModalWidget())->reject(); };
        // Cancelled while fonts are awaited, the theme stays as one undo step; cancelled after a
        // slide, nothing remains. So the undo count below is 1 or 0.
        if (awaitsFonts)
            QObject::connect(&change, &Change::switchFontPercent, cancel);
        else
            QObject::connect(&change, &Change::slideFinished, cancel);
        bool hasEnded = false;
        QObject::connect(&change, &Change::applyThemeFinished, [&] { hasEnded = true; });
        change.requestAndApply(&presentation(), {{"resource_id", ThemeWithFont}});
        ASSERT_TRUE(waitUntil([&] { return hasEnded; }));

        EXPECT_EQ(QApplication::activeModalWidget(), nullptr);
        EXPECT_EQ(tool().undoCount(), int(awaitsFonts));
        EXPECT_EQ(partsOf(saved()) != partsOf(before), awaitsFonts);
    }
}

TEST_F(OneClick, aFetchedFontShowsAtOnceAndOutlivesALaterStop)
{
    open({0, 3});
    // Four times 28 characters, 112 in all, make a title long enough for the overflow check to
    // mean something.
    slide(1).shapes().item(1)->textFrame().textRange().setText(QString("Wonderful community gardens ").repeated(4));
    bend(fontPath(), {{"delay", 1500}});
    click(ThemeWithFont);
    ASSERT_TRUE(succeeds());
    EXPECT_TRUE(hasFont());
    // Counted so that the loop cannot pass by finding no title.
    int titles = 0;
    for (const Shape* shape : slide(1).shapes().range())
        if (shape->hasTextFrame() && shape->textFrame().textRange().text().startsWith("Wonderful")) {
            ++titles;
            EXPECT_EQ(shape->textFrame().textRange().font().name(), FetchedFace);
            EXPECT_FALSE(shape->textFrame().overflows());
        }
    EXPECT_EQ(titles, 1);

    // Emptied so that the result event found below is that of the stopped change.
    events.clear();
    click(ThemeWithFont);
    ASSERT_TRUE(when([this] { return percent() >= 40; }, [this] { push("Stop"); }));
    // The font came with the first change, so the stop of the second must not remove it.
    EXPECT_TRUE(hasFont());
    EXPECT_TRUE(events.contains("pomra_changetheme_result"));
}

TEST_F(OneClick, aFailedFontDoesNotStopTheTheme)
{
    open({0, 3});
    bend(fontPath(), {{"status", 404}});
    click(ThemeWithFont);
    ASSERT_TRUE(succeeds());
    EXPECT_EQ(themeOf(2), ThemeWithFont);
}

TEST_F(OneClick, afterAFaultTheDeckIsAsBeforeAndRetrySucceeds)
{
    // The codes and texts are those of a good answer, but data holds no list, so the request fails
    // when it reads the entry.
    const QJsonObject noList{{"code", 1000000}, {"errCode", 1000000}, {"error_code", 1000000},
                             {"result", "ok"},  {"msg", "success"},   {"data", QJsonObject()}};
    const struct {
        int theme;
        QString path; // none: a slide show starts
        QJsonObject how;
    } faults[] = {
        {0, RecommendPath, {{"status", 500}, {"body", ""}}},
        {0, RecommendPath, {{"body", noList}}},
        {PlainTheme + 1, InfoPath, {{"body", noList}}},
        {PlainTheme + 2, filePathOf(PlainTheme + 2), {{"wrongMd5", true}}},
        {PlainTheme + 3, {}, {}},
    };
    open({2, 3});
    for (const auto& fault : faults) {
        SCOPED_TRACE(qPrintable(fault.path));
        const QByteArray before = saved();
        const int steps = tool().undoCount();
        cache::CloudTemplateCache::instance().remove({fault.theme});
        if (!fault.path.isEmpty())
            bend(fault.path, fault.how);
        click(fault.theme);
        if (fault.path.isEmpty())
            presentation().setSlideShowState(1);
        ASSERT_FALSE(succeeds());
        presentation().setSlideShowState(0);
        idle();
        EXPECT_TRUE(partsOf(saved()) == partsOf(before));

        push("Retry");
        ASSERT_TRUE(succeeds());
        EXPECT_LE(ends.count(false), 1);
        // The failed attempt adds no step and Retry adds one; the deck is shared by all faults, so
        // the number is taken afresh each round.
        EXPECT_EQ(tool().undoCount(), steps + 1);
        EXPECT_TRUE(fault.theme == 0 || themeOf(1) == fault.theme);
    }
}

TEST_F(OneClick, standardLayoutsComeAloneInAStepOfTheCallers)
{
    open({0, 3});
    const QByteArray before = saved();
    const int master = slide(2).master()->id();
    // The caller's own transaction is open, and the layouts must go into it, so that its cancel()
    // takes them back.
    tool().begin();
    OneClickTheme change;
    change.startStandardLayout({}, &presentation(), {0, 1});
    EXPECT_TRUE(waitUntil([&] { return slide(2).master()->id() != master; }));
    // The master of slide 2 has changed by now; stop() comes first, so that nothing more is
    // written while the step is cancelled.
    change.stop();
    EXPECT_EQ(tool().cancel(), S_OK);
    EXPECT_TRUE(partsOf(saved()) == partsOf(before));
}

TEST_F(OneClick, slidesOnProtectedLayoutsKeepThem)
{
    // open() keeps slides in deck order, so {3, 2} gives the sample's third and fourth slides.
    // slide(kept.size()) is therefore the one with index 3 both times, as slide 1 and then as
    // slide 2.
    for (const QVector<int>& kept : {QVector<int>{3}, QVector<int>{3, 2}}) {
        open(kept);
        _Slide& spared = slide(kept.size());
        spared.layout()->shapes().item(1)->tags().add(TagKey::beautifyFlag, "#fgm#");
        const QString layout = spared.layout()->name();
        click(PlainTheme);
        ASSERT_TRUE(succeeds());
        EXPECT_EQ(spared.layout()->shapes().item(1)->tags().value(TagKey::beautifyFlag), "#fgm#");
        // The kept layout may get something in front of its name, so the end alone is compared.
        EXPECT_TRUE(spared.layout()->name().endsWith(layout));
        // The layout is spared, yet its master must be that of the new theme.
        EXPECT_EQ(themeOf(kept.size()), PlainTheme);
    }
}
