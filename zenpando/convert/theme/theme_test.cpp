#include "zenpando/convert/theme/kxdocfileconvertapply.h"
#include "zenpando/convert/theme/kxdoctothemescheduledialog.h"
#include "zenpando/convert/theme/kxdoctothemeschedulejsapi.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/theme/oneclick/oneclick_test.h"
#include "zenpando/web/pagescripts_test.h"

#include "host/document/design.h"
#include "host/document/slides.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/dialogs.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"

#include <QCryptographicHash>

#include <random>

using namespace doc_to_theme;
using State = FrontDisplayState;

namespace
{

constexpr int Long = 120000;
const QString timePath = "/beautify/service/api_time";
const QString taskPath = "/beautify/service/task/convertthemetemplate";

QString event(const QString& type, const QString& rest = {})
{
    return QStringLiteral("data: {\"type\": \"%1\", \"msg\": \"success\", \"result\": \"ok\"%2}\n\n").arg(type, rest);
}

struct Flow {
    Flow(_Presentation& target, const std::function<void(State)>& onState = {})
        : flow(target, "test")
    {
        QObject::connect(&flow, &KxDocFileConvertApply::sigUpdateCurrentState, [this, onState](State state) {
            states.push_back(int(state));
            if (onState)
                onState(state);
        });
        QObject::connect(&flow, &KxDocFileConvertApply::sigFinished, [this](bool ok) { ends.push_back(ok); });
    }
    bool reaches(State state)
    {
        return waitUntil([&] { return !states.empty() && states.back() == int(state); }, Long);
    }

    std::vector<int> states;
    std::vector<bool> ends;
    KxDocFileConvertApply flow;
};

class StyleClone : public ThemeFixture
{
protected:
    StyleClone()
    {
        source = files.filePath("source.pptx");
        writeFile(source, readFile(sampleTalk()));
        theme = fetched(PlainTheme).storageUrl;
        const QString path = files.filePath("user.pptx");
        writeFile(path, readFile(sampleTalk("zh-16x9")));
        user = BEAUTIFYDOCUMENT::openPresentationFile(path);
        forgetTheme();
        turn(2);
    }

    void serveTime()
    {
        bend(timePath, {{"status", 200}, {"body", QJsonObject{{"code", 0}, {"data", QJsonObject{{"timestamp", 1}}}}}});
    }
    void serveTheme()
    {
        const QString file = QStringLiteral(", \"data\": {\"file_url\": \"%1\"}").arg(theme);
        bend(taskPath, {{"status", 200},
                        {"body", event("recognize_finish") + event("extract_progressing_color") +
                                     event("extract_progressing_font") + event("export_result_file", file) +
                                     event("export_finish") + event("finish").trimmed()}});
    }
    // The next run asks the service again.
    void forgetTheme()
    {
        const QByteArray digest = QCryptographicHash::hash(readFile(source), QCryptographicHash::Sha256).toHex();
        slide_theme::cache::CloudTemplateCache::instance().remove({0, -1, digest});
    }
    QByteArray saved()
    {
        QByteArray file;
        EXPECT_EQ(user->saveToBytes(file), S_OK);
        return file;
    }

    QTemporaryDir files;
    QString source;
    QString theme;
    _Presentation* user = nullptr;
};

} // namespace

extern "C" void PomraFileConvertApply(QString&, QString&, QString&, QString&,
                                      std::function<void(QString, QString, QString, QString)>,
                                      std::function<void(QString, QString, QString, QString, QString)>);

TEST_F(StyleClone, otherComponentsHearOneAnswer)
{
    const struct {
        QString path, id, group, name, answer;
    } cases[] = {
        {source, {}, {}, {}, "done"},
        {"/nowhere/x.pptx", "1", "2", "a", "Template file '/nowhere/x.pptx' does not exist."},
        {{}, {}, "2", "a", "Cloud file ID is empty."},
        {{}, "1", {}, "a", "Cloud group ID is empty."},
        {{}, "1", "2", {}, "Cloud file name is empty."},
        {{}, "1", "2", "a", "Converting failed."},
    };
    for (const auto& one : cases) {
        QStringList answers;
        QString path = one.path, id = one.id, group = one.group, name = one.name;
        PomraFileConvertApply(
            path, id, group, name, [&](auto...) { answers += "done"; },
            [&](auto, auto, auto, auto, const QString& why) { answers += why; });
        EXPECT_TRUE(answers.isEmpty());
        waitUntil([&] { return !answers.isEmpty(); }, Long);
        runEvents(50);
        EXPECT_EQ(answers, QStringList{one.answer});
    }
}

TEST_F(StyleClone, theWindowGoesWhenTheUserWantsItSo)
{
    KxDocToThemeScheduleDialog::showStyleClone(&window(), "test");
    QPointer<KxDocToThemeScheduleDialog> dialog;
    ASSERT_TRUE(waitUntil([&] { // the user is signed in first
        dialog = window().findChild<KxDocToThemeScheduleDialog*>();
        return dialog && dialog->isVisible();
    }));
    dialog->reject();
    EXPECT_TRUE(waitUntil([&] { return !dialog; }));
}

TEST_F(StyleClone, thePageShowsThatItTriesAgain)
{
    KxDocToThemeScheduleDialog::showStyleClone(&window(), "test");
    KxWebViewContainer* page = nullptr;
    ASSERT_TRUE(waitUntil(
        [&] {
            const auto* dialog = window().findChild<KxDocToThemeScheduleDialog*>();
            page = dialog && dialog->webWidget() ? dialog->webWidget()->webViewContainer() : nullptr;
            return page && page->isScriptReady() && runInPage(*page, "Boolean(document.activeElement.id)").toBool();
        },
        Long));
    auto* api = window().findChild<KxDocToThemeScheduleJsapi*>();
    ASSERT_TRUE(api);
    const auto hasProblem = [&] {
        return runInPage(*page, "document.getElementById('process').classList.contains('problem')").toBool();
    };
    api->callbackToJS("updateCurrentState", "-1", true);
    ASSERT_TRUE(waitUntil(hasProblem, Long));
    runInPage(*page, "document.getElementById('retry').click()");
    EXPECT_FALSE(hasProblem());
}

TEST_F(StyleClone, thePageSaysThatTheOpenPresentationHasItsOwnStyle)
{
    openDocument(source, window());
    queueDialogAnswer(source);
    KxDocToThemeScheduleDialog::showStyleClone(&window(), "test", true);
    const auto words = [&] {
        const auto* dialog = window().findChild<KxDocToThemeScheduleDialog*>();
        KxWebViewContainer* page = dialog && dialog->webWidget() ? dialog->webWidget()->webViewContainer() : nullptr;
        return page && page->isScriptReady()
                   ? runInPage(*page, "document.getElementById('step').textContent").toString()
                   : QString();
    };
    EXPECT_TRUE(waitUntil([&] { return words().contains("this style already"); }, Long)) << words().toStdString();
}

TEST_F(StyleClone, thePageComesOnceItsServerIsBack)
{
    bend("/pomra-change-theme/styleclone/", {{"cutAfter", 0}});
    KxDocToThemeScheduleDialog::showStyleClone(&window(), "test");
    const auto shows = [&](const char* element) {
        const auto* dialog = window().findChild<KxDocToThemeScheduleDialog*>();
        KxWebViewContainer* page = dialog && dialog->webWidget() ? dialog->webWidget()->webViewContainer() : nullptr;
        return page && page->isScriptReady() &&
               runInPage(*page, QStringLiteral("Boolean(document.getElementById('%1'))").arg(element)).toBool();
    };
    ASSERT_TRUE(waitUntil([&] { return shows("retry"); }, Long));
    KxWebViewContainer* page = window().findChild<KxDocToThemeScheduleDialog*>()->webWidget()->webViewContainer();
    runInPage(*page, "setTimeout(() => document.getElementById('retry').click())");
    EXPECT_TRUE(waitUntil([&] { return shows("choose"); }, Long));
}

TEST_F(StyleClone, aClosedPresentationEndsTheRun)
{
    for (const State at : {State::Uploaded, State::Extracted, State::Applying}) {
        forgetTheme();
        Flow clone(*user, [&](State state) {
            if (state == at)
                QTimer::singleShot(0, [this] {
                    user->setSaved(true);
                    window().closeDocument(*window().currentSubWindow());
                });
        });
        clone.flow.startLocalFile(source, QFileInfo(source).size());
        EXPECT_TRUE(
            waitUntil([&] { return !clone.ends.empty() || (!clone.states.empty() && clone.states.back() < 0); }, Long))
            << int(at);
        runEvents(100);
        const QString path = files.filePath("user.pptx");
        user = BEAUTIFYDOCUMENT::openPresentationFile(path);
        turn(2);
    }
}

TEST_F(StyleClone, theOpenPresentationTakesTheLookAndTheUserDecides)
{
    const QByteArray before = saved();
    const QByteArray sourceBefore = readFile(source);
    const int steps = user->transactionTool().undoCount();
    for (const bool keeps : {false, true}) {
        serveTime();
        serveTheme();
        const int asked = seen(taskPath).size();
        Flow clone(*user);
        clone.flow.startLocalFile(source, QFileInfo(source).size());
        ASSERT_TRUE(clone.reaches(State::Finished));
        if (keeps) // the theme is at hand by now
            EXPECT_EQ(clone.states, (std::vector<int>{5, 6}));
        else
            EXPECT_EQ(clone.states, (std::vector<int>{1, 2, 3, 4, 5, 6}));
        EXPECT_EQ(seen(taskPath).size(), asked + (keeps ? 0 : 1));
        clone.flow.onFrontFinish(keeps);
        EXPECT_EQ(clone.ends, std::vector<bool>{true});
        EXPECT_EQ(saved() != before, keeps);
        EXPECT_EQ(user->transactionTool().undoCount(), steps + (keeps ? 1 : 0));
    }
    EXPECT_EQ(readFile(source), sourceBefore);
    user->transactionTool().undo();
    EXPECT_EQ(saved(), before);
}

// With the service's own maker of themes.
TEST_F(StyleClone, logoAndGroundArriveAsTheyAreInTheSource)
{
    const auto picture = [](int seed) {
        QImage image(1200, 800, QImage::Format_RGB32);
        std::minstd_rand random(seed);
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                image.setPixel(x, y, 0x808080 | (random() & 0x3f3f3f));
        return drawing::PictureAtom::fromImage(image);
    };
    const drawing::PictureAtomPtr logo = picture(1), ground = picture(2);
    Deck look = deck().slide(LayoutObject).slide(LayoutObject).slide(LayoutObject);
    for (int slide = 1; slide <= 3; ++slide)
        for (int shape = 1; shape <= 2; ++shape)
            look.shape(slide, shape).textFrame().textRange().setText("Words of the source");
    _Master& master = *look.on(1).master();
    master.shapes().addPicture(logo, {860, 10, 90, 60});
    ASSERT_EQ(master.background().item(1)->drawing().setFill(drawing::Fill::picture(ground)), S_OK);
    writeFile(source, look.saved());

    Flow clone(*user);
    clone.flow.startLocalFile(source, QFileInfo(source).size());
    ASSERT_TRUE(clone.reaches(State::Finished));
    clone.flow.onFrontFinish(true);
    const QMap<QString, QByteArray> parts = partsOf(saved());
    const auto has = [&](const drawing::PictureAtomPtr& atom) {
        return std::any_of(parts.begin(), parts.end(), [&](const QByteArray& part) { return part == atom->data(); });
    };
    EXPECT_TRUE(has(logo));
    EXPECT_TRUE(has(ground));
    for (auto part = parts.begin(); part != parts.end(); ++part)
        for (const char* left : {"Words of the source", "REFSHAPE"})
            EXPECT_FALSE(part->contains(left))
                << left << " in " << part.key().toStdString() << ": " << part->left(900).toStdString();
}

TEST_F(StyleClone, aBlankPresentationGetsSlidesOfTheLook)
{
    const QString path = files.filePath("blank.pptx");
    QByteArray blank;
    ASSERT_EQ(_Presentation::create()->saveToBytes(blank), S_OK);
    writeFile(path, blank);
    user = BEAUTIFYDOCUMENT::openPresentationFile(path);
    turn(2);
    const QByteArray before = saved();
    Flow clone(*user);
    clone.flow.startLocalFile(source, QFileInfo(source).size());
    ASSERT_TRUE(clone.reaches(State::Finished));
    clone.flow.onFrontFinish(true);
    EXPECT_GT(user->slides().count(), 1);
    EXPECT_EQ(user->transactionTool().undoCount(), 1);
    user->transactionTool().undo();
    EXPECT_EQ(saved(), before);
}

TEST_F(StyleClone, stoppingAnywhereLeavesTheDocumentAsItWas)
{
    const QByteArray before = saved();
    for (const State at : {State::Uploaded, State::Extracted, State::Applying}) {
        serveTime();
        serveTheme();
        KxDocFileConvertApply* flow = nullptr;
        Flow clone(*user, [&](State state) {
            if (state == at)
                flow->onStopClicked();
        });
        flow = &clone.flow;
        clone.flow.startLocalFile(source, QFileInfo(source).size());
        ASSERT_TRUE(waitUntil([&] { return !clone.ends.empty(); }, Long));
        runEvents(300);
        EXPECT_EQ(clone.ends, std::vector<bool>{false});
        EXPECT_EQ(clone.states.back(), int(at));
        EXPECT_EQ(saved(), before);
        EXPECT_EQ(user->transactionTool().depth(), 0);
        forgetTheme();
    }
}

// Also while the copy is made, sent or applied.
TEST_F(StyleClone, theRunMayGoAtAnyMoment)
{
    const QByteArray before = saved();
    for (int delay = 0; delay < 300; delay += 20) {
        serveTheme();
        auto clone = std::make_unique<Flow>(*user);
        clone->flow.startLocalFile(source, QFileInfo(source).size());
        QTimer::singleShot(delay, [&] { clone.reset(); });
        ASSERT_TRUE(waitUntil([&] { return !clone; }, Long));
        runEvents(20);
        EXPECT_EQ(user->transactionTool().depth(), 0) << delay;
        forgetTheme();
    }
    EXPECT_EQ(saved(), before);
}

TEST_F(StyleClone, failuresAreToldOnceAndCanBeTriedAgain)
{
    writeFile(files.filePath("text.pptx"), "no presentation");
    const auto refusal = [](int code) {
        return QStringLiteral("data: {\"error_msg\": \"no\", \"msg\": \"no\", \"code\": %1}\n").arg(code);
    };
    const struct {
        QString file;
        QString answer;
        State failure;
        bool isTriedAgain = false;
    } cases[] = {
        {files.filePath("text.pptx"), {}, State::CannotOpen},
        {source, refusal(40413), State::TooLarge, true},
        {source, refusal(40414) + event("finish"), State::Unreadable},
        {source, event("recognize_finish") + "data: {\"type\": \"fin", State::Failed},
        {source, event("finish"), State::Failed, true}, // without a file
    };
    for (const auto& one : cases) {
        serveTime();
        if (!one.answer.isEmpty())
            bend(taskPath, {{"status", 200}, {"body", one.answer}});
        Flow clone(*user);
        clone.flow.startLocalFile(one.file, QFileInfo(one.file).size());
        ASSERT_TRUE(clone.reaches(one.failure)) << one.answer.toStdString();
        runEvents(50);
        EXPECT_EQ(std::count_if(clone.states.begin(), clone.states.end(), [](int state) { return state < 0; }), 1);
        EXPECT_TRUE(clone.ends.empty());
        if (!one.isTriedAgain)
            continue;
        serveTheme();
        clone.flow.onRetryClicked();
        EXPECT_TRUE(clone.reaches(State::Finished));
        clone.flow.onStopClicked();
        forgetTheme();
    }
}

TEST_F(StyleClone, aDamagedThemeIsFetchedAgainWithoutANewConversion)
{
    const QByteArray before = saved();
    const int asked = seen(taskPath).size();
    serveTime();
    serveTheme();
    bend(QUrl(theme).path(), {{"status", 200}, {"body", "damaged"}});
    Flow clone(*user);
    clone.flow.startLocalFile(source, QFileInfo(source).size());
    ASSERT_TRUE(clone.reaches(State::Failed));
    clone.flow.onRetryClicked();
    ASSERT_TRUE(clone.reaches(State::Finished));
    EXPECT_EQ(seen(taskPath).size(), asked + 1);
    clone.flow.onFrontFinish(true);
    EXPECT_NE(saved(), before);
    user->transactionTool().undo();
    EXPECT_EQ(saved(), before);
}

TEST_F(StyleClone, aFileOfTheDriveIsNotUploaded)
{
    const QString filePath = "/api/v5/files/42/metadata";
    serveTime();
    serveTheme();
    bend(filePath, {{"status", 200},
                    {"body", QJsonObject{{"result", "ok"}, {"fileinfo", QJsonObject{{"fsha", "of the drive"}}}}}});
    Flow clone(*user);
    clone.flow.startCloudFile(42, 7);
    ASSERT_TRUE(clone.reaches(State::Finished));
    EXPECT_EQ(clone.states, (std::vector<int>{1, 2, 3, 4, 5, 6}));
    EXPECT_EQ(seen(filePath).size(), 1);
    const QJsonObject task = lastBody(taskPath);
    EXPECT_EQ(task["cloud_file_id"].toInt(), 42);
    EXPECT_EQ(task["cloud_file_group_id"].toInt(), 7);
    slide_theme::cache::CloudTemplateCache::instance().remove({0, -1, "of the drive"});
}
