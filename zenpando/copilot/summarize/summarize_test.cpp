// A person clicks "Summarize" beside a table or chart: a new slide comes behind it, or a word about why not.
#include "zenpando/copilot/summarize/insight.h"
#include "zenpando/copilot/summarize/kxpandosmartsummarizereporter.h"
#include "zenpando/copilot/summarize/summarize_data.h"
#include "zenpando/copilot/summarize/toast/kxpandocopilottoastbase.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/online/standin_test.h"

#include "host/document/application.h"
#include "host/document/design.h"
#include "host/document/table.h"
#include "host/runtime/hostconfig.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/krbtabwidget.h"
#include "host/shell/kxview.h"
#include "host/shell/quickhelp.h"
#include "host/shell/widgets/dialogs.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/testing/hostfixture.h"

#include <algorithm>

namespace
{

constexpr int Long = 60000; // ms

const QString sessions = QStringLiteral("/zavuri/v5/ai/sessions");
const QString analysis = QStringLiteral("/zavuri/v5/ai/completions");
const QString making = QStringLiteral("/beautify/structppt/s/pomra/beautify/slide/bytablechart");

void fill(Shape& shape, const QList<QStringList>& rows)
{
    for (int row = 0; row < rows.size(); ++row)
        for (int column = 0; column < rows[row].size(); ++column)
            shape.table()->cell(row + 1, column + 1)->textFrame().textRange().setText(rows[row][column]);
}

const QList<QStringList> harvest{
    {"Month", "Peas", "Beans"}, {"June", "42", "8"}, {"July", "118", "31"}, {"August", "176", "64"}};

QStringList textsOf(_Slide& slide)
{
    QStringList texts;
    for (Shape* shape : slide.shapes().range())
        if (shape->hasTextFrame())
            texts.append(shape->textFrame().textRange().text());
    return texts;
}

} // namespace

class Summaries : public HostFixture
{
protected:
    Summaries()
    {
        slide().shapes().range().remove();
        table = slide().shapes().addTable(4, 3, 60, 160, 600, 200);
        fill(*table, harvest);
        select(table);
        before = contentOf(presentation());
        steps = presentation().transactionTool().undoCount();
    }
    ~Summaries() override { HostConfig::instance().reset(); }

    _Slide& slide() const { return *presentation().slides().item(2); }
    void select(Shape* shape) { presentation().selection().setShapes(ShapeRange({shape})); }
    KCommand* command() const { return window().commands()->command("SmartSummarizeTable"); }
    KxPandoCopilotToastBase* toast() const { return window().findChild<KxPandoCopilotToastBase*>(); }

    // A button of the toast, or of the notice in its place.
    QAbstractButton* button(const QString& name) const
    {
        for (QAbstractButton* one : window().findChildren<QAbstractButton*>())
            if (one->property("qtspyName").toString().endsWith(name) && one->isVisible())
                return one;
        return nullptr;
    }
    // The address of something that the service has, but which is no presentation.
    static QString noPresentation() { return getDomainUrlWithPath("pomraapiquarx", "/policies/privacy/QUARX-AI"); }
    bool waitForSlide()
    {
        return waitUntil([&] { return presentation().slides().count() == 4; }, Long);
    }
    void expectUntouched()
    {
        EXPECT_TRUE(contentOf(presentation()) == before);
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
        EXPECT_EQ(presentation().transactionTool().depth(), 0);
    }
    bool isWindowUsable() const
    {
        const auto parts = window().headerBar()->findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly);
        return std::all_of(parts.begin(), parts.end(), [](QWidget* part) { return part->isEnabled(); }) &&
               window().statusBar()->isEnabled();
    }

    Shape* table = nullptr;
    std::string before;
    int steps = 0;
};

TEST_F(Summaries, tellWhatTheTableShowsOnASlideBehindIt)
{
    const int designs = presentation().designs().count();
    command()->trigger();
    ASSERT_TRUE(waitForSlide());
    _Slide& made = *presentation().slides().item(3);
    EXPECT_TRUE(textsOf(made).join(' ').contains("Peas rose from 42 in June to 176 in August"));
    EXPECT_TRUE(std::ranges::any_of(made.shapes().range(), [](Shape* shape) { return shape->table(); }));
    for (Shape* shape : made.shapes().range())
        EXPECT_EQ(shape->tags().value("MH_SHAPE_GUID"), "");
    EXPECT_EQ(presentation().designs().count(), designs);
    EXPECT_EQ(presentation().selection().currentSlide(), &made);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    EXPECT_EQ(presentation().transactionTool().depth(), 0);

    ASSERT_TRUE(waitUntil([&] { return !toast(); }, Long)); // it goes by itself
    EXPECT_TRUE(isWindowUsable());
    EXPECT_TRUE(waitUntil([&] { return seen(sessions + '/').size() == 1; }, Long)); // closed once
    window().commands()->command("Undo")->trigger();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(Summaries, speakOfTheSelectedTable)
{
    Shape* other = slide().shapes().addTable(4, 3, 60, 380, 600, 100);
    QList<QStringList> rows = harvest;
    rows[0][1] = "Rain";
    rows[3][1] = "7";
    fill(*other, rows);
    select(other);
    command()->trigger();
    select(table); // the user looks around
    ASSERT_TRUE(waitForSlide());
    _Slide& made = *presentation().slides().item(3);
    EXPECT_TRUE(textsOf(made).join(' ').contains("Rain"));
    int tables = 0;
    for (Shape* shape : made.shapes().range())
        if (shape->table() && ++tables)
            EXPECT_EQ(shape->table()->cell(1, 2)->textFrame().textRange().text(), "Rain");
    EXPECT_EQ(tables, 1);
}

TEST_F(Summaries, endOnceWhateverFailsAndRetrySucceeds)
{
    const struct {
        QString path;
        QJsonObject how;
        bool canRetry;
        bool isCard = false;
    } cases[] = {
        {sessions, {{"status", 500}}, true},
        {sessions, {{"body", "no session"}}, true, true},
        {analysis, {{"status", 400}, {"body", QJsonObject{{"error_code", 50010}}}}, false},
        {analysis, {{"status", 429}, {"body", QJsonObject{{"error_code", 50071}}}}, false, true},
        {analysis, {{"status", 429}, {"body", QJsonObject{{"error_code", 50072}}}}, false},
        {analysis, {{"body", "{}"}}, true},
        {making, {{"status", 500}}, true},
        {making, {{"body", "{\"code\":0,\"data\":{}}"}}, true},
        {making, {{"body", QJsonObject{{"code", 0}, {"data", QJsonObject{{"file_url", noPresentation()}}}}}}, true},
        {"/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload", {{"status", 500}}, true},
    };
    // The words at the end go by themselves after three seconds. The first row waits for that.
    const auto close = [&] {
        const auto buttons = toast() ? toast()->findChildren<QAbstractButton*>() : QList<QAbstractButton*>();
        for (QAbstractButton* one : buttons)
            if (one->property("qtspyName").toString() == "Close" && one->isVisible())
                return one->click();
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.path.toStdString() + " " + QJsonDocument(one.how).toJson().toStdString());
        HostConfig::instance().set(HostConfig::Section::Items, "48309", "summarizeCardToast", one.isCard);
        bend(one.path, one.how);
        command()->trigger();
        if (one.path.startsWith("/proxy")) { // uploads go through more than one path
            waitUntil([&] { return presentation().slides().count() == 4 || button("Retry"); }, Long);
        } else if (one.canRetry) {
            ASSERT_TRUE(waitUntil([&] { return button("Retry"); }, Long));
            expectUntouched();
            button("Retry")->click();
            ASSERT_TRUE(waitForSlide());
        }
        const auto isGone = [&] {
            if (&one != cases)
                close();
            return !toast();
        };
        ASSERT_TRUE(waitUntil(isGone, Long));
        EXPECT_TRUE(isWindowUsable());
        if (presentation().slides().count() == 4)
            window().commands()->command("Undo")->trigger();
        expectUntouched();
        select(table);
    }
}

TEST_F(Summaries, leaveNothingAfterStop)
{
    for (const QString& path : {sessions, analysis, making}) {
        SCOPED_TRACE(path.toStdString());
        bend(path, Silent);
        ASSERT_TRUE(isAskedFor(path, [&] { command()->trigger(); }));
        ASSERT_TRUE(button("Stop"));
        button("Stop")->click();
        ASSERT_TRUE(waitUntil([&] { return !toast(); }, Long));
        idle();
        expectUntouched();
        EXPECT_TRUE(isWindowUsable());
    }
}

TEST_F(Summaries, sendNothingUntilTheUserHasAgreed)
{
    HostConfig::instance().set(HostConfig::Section::Values, "Copilot", "askAgreement", true);
    queueDialogAnswer(AnswerNo);
    command()->trigger();
    ASSERT_TRUE(toast());
    ASSERT_TRUE(waitUntil([&] { return !toast(); }, Long));
    EXPECT_TRUE(seen(sessions).isEmpty());
    expectUntouched();
    EXPECT_TRUE(isWindowUsable());

    queueDialogAnswer(AnswerYes);
    command()->trigger();
    EXPECT_TRUE(waitForSlide());
}

TEST_F(Summaries, endWithTheirPresentation)
{
    for (const QString& path : {analysis, making}) {
        SCOPED_TRACE(path.toStdString());
        _Presentation* other = BEAUTIFYDOCUMENT::openPresentationFile(QCoreApplication::applicationDirPath() +
                                                                      "/samples/talk-en-16x9.pptx");
        ASSERT_TRUE(other);
        turn(2);
        Shape* figures = other->slides().item(2)->shapes().addTable(4, 3, 60, 160, 600, 200);
        fill(*figures, harvest);
        other->selection().setShapes(ShapeRange({figures}));
        bend(path, Silent);
        ASSERT_TRUE(isAskedFor(path, [&] { command()->trigger(); }));
        other->setSaved(true);
        window().closeDocument(*window().currentSubWindow());
        ASSERT_TRUE(waitUntil([&] { return !toast(); }, Long));
        expectUntouched();
        EXPECT_TRUE(isWindowUsable());
    }
}

TEST_F(Summaries, areOfferedForOneTableWithATextInIt)
{
    const auto isOffered = [&] {
        command()->update();
        return command()->isVisible();
    };
    EXPECT_TRUE(isOffered());
    auto* bar = view().findChild<KxQuickHelpBarContainer*>();
    bar->updateBar();
    EXPECT_TRUE(std::ranges::any_of(bar->findChildren<KQuickHelpButton*>(), [&](KQuickHelpButton* one) {
        return one->getDefaultCommand() == command() && one->isVisible();
    }));

    Shape* empty = slide().shapes().addTable(2, 2, 60, 380, 600, 100);
    select(empty);
    EXPECT_FALSE(isOffered());
    presentation().selection().setShapes(ShapeRange({table, empty}));
    EXPECT_FALSE(isOffered());
    EXPECT_TRUE(tableRows(empty).isEmpty());
}

TEST_F(Summaries, areReportedOnceWhenTheyAreTakenBack)
{
    command()->trigger();
    ASSERT_TRUE(waitForSlide());
    ASSERT_TRUE(waitUntil([&] { return !toast(); }, Long));
    window().commands()->command("Undo")->trigger();
    window().commands()->command("Redo")->trigger();
    window().commands()->command("Undo")->trigger();
    EXPECT_EQ(events.count("command_click"), 1);
}

// --- what is told to the assistant, and what it answers ---

TEST_F(Summaries, tellAMergedTextOnceAndNoMoreThanNinetyNineRows)
{
    Shape* large = slide().shapes().addTable(101, 2, 60, 380, 600, 100);
    large->table()->cell(1, 1)->textFrame().textRange().setText("a|b");
    EXPECT_EQ(tableRows(large).size(), 99);
    EXPECT_EQ(describeTable({{"a|b", "", "5"}, {"Q2", "7", "8"}}, 750), "a/b| |5||Q2|7|8");
    EXPECT_EQ(describeTable({{QString(800, 'x')}, {"y"}}, 750), QString(800, 'x'));
}

TEST_F(Summaries, readChartsByPosition)
{
    const OpenFreePresentationFileHelper talk(QCoreApplication::applicationDirPath() + "/samples/talk-en-16x9.pptx");
    ASSERT_TRUE(talk.GetPresentation());
    const ShapeRange shapes = talk.GetPresentation()->slides().item(11)->shapes().range();
    const auto chart = std::ranges::find_if(shapes, [](Shape* shape) { return shape->hasChart(); });
    ASSERT_NE(chart, shapes.end());
    const QList<QStringList> rows = chartRows(*chart);
    ASSERT_EQ(rows.size(), 5);
    EXPECT_EQ(rows[0], QStringList({"类别", "Vegetables (kg)", "Fruit (kg)"}));
    EXPECT_EQ(rows[1].mid(0, 2), QStringList({"June", "42"}));
    EXPECT_TRUE(chartRows(table).isEmpty());
}

TEST(Insight, isReadInThreeForms)
{
    const QString fifty(50, 'a'), hundredTwenty(120, 'b');
    const struct {
        QString answer;
        QStringList said; // title and lines of each section
    } cases[] = {
        {"【Trend】：Sales rose\nQ2 was highest\n【Risk】Costs", {"推论1 Sales rose Q2 was highest", "推论2 Costs"}},
        {"1. Growth：Sales doubled\n2. Cost rose", {"推论1 Sales doubled", "推论2  Cost rose"}},
        {"Growth：Sales doubled\nCost：rose", {"推论1 Sales doubled", "推论2 rose"}},
        {"Growth：Sales doubled", {}},
        {"", {}},
        {"\u200B\n【A】one\n\u200B\n【B】two\n【C】three\n【D】four", {"推论1 one", "推论2 two", "推论3 three"}},
        {"【A】" + hundredTwenty + "\n【B】x\n【C】" + fifty + "\n【D】yy", {"推论1 x", "推论2 yy"}},
    };
    for (const auto& one : cases) {
        QStringList said;
        for (const TextSection& section : parseInsight(one.answer))
            said.append(section.title + ' ' + section.lines.join(' '));
        EXPECT_EQ(said, one.said) << one.answer.toStdString();
    }
}
