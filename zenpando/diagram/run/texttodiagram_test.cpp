// A list becomes a diagram as a person meets it: one click, a preview, and the choice. And what is left when it fails.
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/diagram/run/kxmultitexttodiagramservice.h"
#include "zenpando/diagram/run/kxtexttodiagramtoast.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/diagram/run/text_items.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/textbox/styles/styletags.h"

#include "host/addons/kpomraaccount.h"
#include "host/addons/kpomracorelite.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/dialogs.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QJsonArray>

#include <algorithm>

using namespace beautify_common_data;

namespace
{

constexpr int Long = 60000; // ms

// Tests bend the answers to these paths and count the requests for them, so they have to match
// what the service asks for.
const QString matching = QStringLiteral("/deliver/meta/v1/rec");
const QString fetching = QStringLiteral("/download/pre/v2/token/beauty/diagram_slide");
const QString recognizing = QStringLiteral("/beautify/structppt/s/pomra/generate/diagram/recognize/v2");

} // namespace

TEST(SelectedTexts, pointsWithNumbersAreSteps)
{
    // Numbers make steps whether they come from the list or are typed as "1." and "2.". Figures
    // such as 12 and 48 don't, nor do 3 and 4, although they follow each other. A single point is
    // no sequence to begin with, so its number changes nothing.
    const struct {
        const char* text;
        BulletKind bullet;
        const char* type;
    } cases[] = {
        {"Buy seeds\rSow them", BulletCharacter, "dt_seq"},  {"Buy seeds\rSow them", BulletNumbered, "dt_stp"},
        {"1. Buy seeds\r2. Sow them", BulletNone, "dt_stp"}, {"12 countries\r48 partners", BulletNone, "dt_seq"},
        {"3 countries\r4 offices", BulletNone, "dt_seq"},    {"Buy seeds", BulletNumbered, "dt_dis"},
    };
    for (const auto& one : cases) {
        Deck made = deck().slide().textBox(one.text);
        made.lastShape().textFrame().textRange().paragraphFormat().setBulletKind(one.bullet);
        EXPECT_EQ(outlineOfText(made.lastShape()).diagram.value("root_node")["diagram_type"], one.type) << one.text;
    }
}

TEST(SelectedTexts, numbersThatSayMoreThanTheirOrderStayWithTheirWords)
{
    Diagram diagram;
    for (const char* figure : {"1", "12"}) {
        auto item = std::make_unique<DiagramItem>();
        auto number = std::make_unique<ItemNum>();
        auto title = std::make_unique<Title>();
        number->text = figure;
        title->text = "countries";
        item->addChild(std::move(number));
        item->addChild(std::move(title));
        diagram.addChild(std::move(item));
    }
    // Both items have the same words, and only "1" is named as a counter, so the two must come out
    // differently.
    keepFigures(diagram, {"1"});
    QJsonObject tree;
    diagram.toJson(tree);
    const QJsonArray items = tree["children"].toArray();
    // Index 1 is the title. The number stays in the tree as index 0 in both items.
    EXPECT_EQ(items[0]["children"][1]["text"], "countries");
    EXPECT_EQ(items[1]["children"][1]["text"], "12 countries");
}

class TextToDiagram : public HostFixture
{
protected:
    TextToDiagram()
    {
        // The list is then the only shape, which is what the tests' counts of shapes rely on.
        slide().shapes().range().remove();
        list = slide().shapes().addTextBox(60, 160, 800, 200);
        list->textFrame().textRange().setText("Dig the beds\rSow the peas\rPick the beans");
        presentation().selection().setShapes(ShapeRange({list}));
        // Taken after the setup, so that the text box and its text count as the state to return to
        // and not as changes.
        before = contentOf(presentation());
        steps = presentation().transactionTool().undoCount();
    }

    _Slide& slide() const { return *presentation().slides().item(2); }

    void start()
    {
        awaitDesigns();
        window().commands()->command("TextToDiagram")->trigger();
        toast = window().findChild<KxTextToDiagramToast*>();
        // Leaves only this method; the test itself goes on. That is why the two checks below test
        // the toast for null.
        ASSERT_TRUE(toast);
    }
    bool isPreviewing() const
    {
        // All three are needed: the toast may be done while it still moves, and the preview is a
        // matter of the document, not of the toast.
        return toast && toast->isFinished() && !toast->isInTransition() &&
               presentation().transactionTool().isPreviewing();
    }
    bool hasFailed() const { return toast && toast->beautifyStatus() == BeautifyStatus::Failed; }

    // Split into paragraphs, so contains() asks for a whole paragraph and not for a part of one.
    QStringList words() const
    {
        QStringList all;
        for (Shape* shape : slide().shapes().range())
            all += shape->textFrame().textRange().text().split('\r');
        return all;
    }

    // Content alone wouldn't show a leftover undo step or a transaction that is still open.
    void expectUntouched()
    {
        EXPECT_TRUE(contentOf(presentation()) == before);
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
        EXPECT_EQ(presentation().transactionTool().depth(), 0);
    }

    Shape* list = nullptr;
    // Becomes null when the toast is destroyed, which is how the tests wait for its end.
    QPointer<KxTextToDiagramToast> toast;
    std::string before;
    int steps = 0;
};

TEST_F(TextToDiagram, isKeptAsOneStepWithAllWords)
{
    start();
    ASSERT_TRUE(waitUntil([&] { return isPreviewing(); }, Long));
    // One shape has become more than three, so the list was replaced or joined by a real diagram.
    EXPECT_GT(slide().shapes().count(), 3);
    for (const char* point : {"Dig the beds", "Sow the peas", "Pick the beans"})
        EXPECT_TRUE(words().contains(point)) << point;

    emit toast->confirmClicked();
    EXPECT_TRUE(waitUntil([&] { return !toast; }, Long));
    // The preview and its confirmation together add one step, so a single undo below restores all.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    window().commands()->command("Undo")->trigger();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(TextToDiagram, takesTheOrnamentsOfAStyleAlong)
{
    Shape* rule = slide().shapes().addShape("rect", 40, 160, 8, 200);
    Shape* picture = slide().shapes().addShape("ellipse", 870, 20, 60, 60);
    // The list and the rule share one guid, which ties the ornament to the text. The ellipse has
    // no tags and must stay.
    list->tags().add(StyleTag::guid, "{1}");
    list->tags().add(StyleTag::shapeType, QString::number(int(ShapeRole::Text)));
    rule->tags().add(StyleTag::guid, "{1}");
    rule->tags().add(StyleTag::shapeType, QString::number(int(ShapeRole::Ornament)));
    // Ids are noted because the rule is expected to be gone by the time it is looked up.
    const int ornament = rule->id();
    const int other = picture->id();
    start();
    ASSERT_TRUE(waitUntil([&] { return isPreviewing(); }, Long));
    EXPECT_FALSE(slide().shapes().findById(ornament));
    EXPECT_TRUE(slide().shapes().findById(other));
}

TEST_F(TextToDiagram, anotherOneTakesItsPlaceAndCancelTakesAllBack)
{
    start();
    // A set, so a look that comes twice would leave fewer than three.
    std::set<std::string> looks;
    for (int i = 0; i < 3; ++i) {
        // Also ends on a failure, which the next line reports at once instead of after the whole
        // waiting time.
        ASSERT_TRUE(waitUntil([&] { return isPreviewing() || hasFailed(); }, Long)) << i;
        ASSERT_FALSE(hasFailed()) << i;
        looks.insert(contentOf(presentation()));
        // Two changes make three looks; the last one stays in preview for the cancel below.
        if (i < 2)
            emit toast->changeClicked();
    }
    EXPECT_EQ(looks.size(), 3);
    EXPECT_EQ(seen(matching).size(), 1); // what was known isn't asked again
    emit toast->sigCancelClicked();
    EXPECT_TRUE(waitUntil([&] { return !toast; }, Long));
    expectUntouched();
}

TEST_F(TextToDiagram, goesByItselfBeforeTheUserDoesAnythingElse)
{
    start();
    ASSERT_TRUE(waitUntil([&] { return isPreviewing(); }, Long));
    // The preview must be taken back within this call: the content is compared before the toast
    // has had time to go.
    EXPECT_TRUE(presentation().transactionTool().readyForUser());
    expectUntouched();
    EXPECT_TRUE(waitUntil([&] { return !toast; }, Long));
}

TEST_F(TextToDiagram, retryRepeatsOnlyWhatFailed)
{
    // Spoils one answer only; the request after the retry gets through.
    bend(fetching, {{"status", 500}});
    start();
    ASSERT_TRUE(waitUntil([&] { return hasFailed(); }, Long));
    expectUntouched();
    emit toast->retryClicked();
    ASSERT_TRUE(waitUntil([&] { return isPreviewing(); }, Long));
    // One request for matching and two for fetching: the retry starts at the step that failed and
    // keeps what came before.
    EXPECT_EQ(seen(matching).size(), 1);
    EXPECT_EQ(seen(fetching).size(), 2);
}

TEST_F(TextToDiagram, aTextThatWasEditedMeanwhileStays)
{
    bend(fetching, {{"delay", 500}});
    // Waits until the request is out; the delayed answer then leaves time to edit the text while
    // the run is under way.
    ASSERT_TRUE(isAskedFor(fetching, [&] { start(); }));
    list->textFrame().textRange().setText("Something else\rWater the beds\rPick the apples");
    // A preview would be wrong here, but waiting for it too lets the test fail at once.
    ASSERT_TRUE(waitUntil([&] { return hasFailed() || isPreviewing(); }, Long));
    EXPECT_TRUE(hasFailed());
    EXPECT_TRUE(words().contains("Something else"));

    emit toast->retryClicked(); // with the words of now
    ASSERT_TRUE(waitUntil([&] { return isPreviewing(); }, Long));
    EXPECT_GT(slide().shapes().count(), 2);
    EXPECT_TRUE(words().contains("Something else"));
}

TEST_F(TextToDiagram, eachFailureIsToldOnceAndRetryGoesOn)
{
    // Signed out first, so that signing in becomes part of the run and can fail as well.
    getPomraCoreLite()->account()->signOut();
    const QString signIn = QStringLiteral("/standin/signin");
    // In the order in which the run meets them. The two for the same path are used up one after
    // the other, by the first request and by the one after the retry.
    const std::vector<std::pair<QString, QJsonObject>> faults{
        {signIn, {{"status", 403}}},
        {matching, {{"cutAfter", 40}}},
        {fetching, {{"body", QJsonObject{{"code", 7}}}}},
        {fetching, {{"body", QJsonObject{{"data", QJsonObject{{"dl_voucher", R"({"url": "/damaged"})"}}}}}}},
    };
    for (const auto& [path, how] : faults)
        bend(path, how);
    start();
    int failures = 0;
    // Connected after the start, since the service is found as a child of the toast. Statuses from
    // ServiceBusy upwards count as failures. The toast is the context, so the connection ends with
    // it.
    QObject::connect(toast->findChild<KxMultiTextToDiagramService*>(), &KxMultiTextToDiagramService::statusChanged,
                     toast, [&](int status) { failures += status >= int(ServiceBusy); });
    for (int i = 1; i <= int(faults.size()); ++i) {
        SCOPED_TRACE(i);
        // The count must be exactly i: a failure that is told twice makes it i + 1, and the wait
        // runs out.
        ASSERT_TRUE(waitUntil([&] { return failures == i && hasFailed() && !toast->isInTransition(); }, Long));
        expectUntouched();
        emit toast->sigRetryClicked();
    }
    EXPECT_TRUE(waitUntil([&] { return isPreviewing(); }, Long));
    // Checked again at the end, because the last run could have told of a failure before it
    // succeeded.
    EXPECT_EQ(failures, int(faults.size()));
}

// Several texts go to the assistant, whose answer comes line by line.
TEST_F(TextToDiagram, anAnswerThatBreaksOffIsAFailure)
{
    Shape* other = slide().shapes().addTextBox(60, 400, 800, 60);
    other->textFrame().textRange().setText("Water them every evening");
    presentation().selection().setShapes(ShapeRange({list, other}));
    // Taken anew: the values of the fixture don't know the second text box, and expectUntouched
    // would fail.
    before = contentOf(presentation());
    steps = presentation().transactionTool().undoCount();
    for (int i = 0; i < 2; ++i)
        queueDialogAnswer(AnswerYes); // "Smart Refine"
    bend(recognizing, {{"cutAfter", 30}});
    start();
    ASSERT_TRUE(waitUntil([&] { return hasFailed(); }, Long));
    expectUntouched();

    emit toast->sigRetryClicked();
    ASSERT_TRUE(waitUntil([&] { return isPreviewing(); }, Long));
    // Words from both boxes, so neither text got lost on the way through the assistant.
    for (const char* line : {"Dig the beds", "Pick the beans", "Water them every evening"})
        EXPECT_TRUE(words().contains(line)) << line;
    // The answer that broke off isn't used again; the retry asks once more.
    EXPECT_EQ(seen(recognizing).size(), 2);
}

TEST_F(TextToDiagram, readsHeadingsTogetherWithTheTextsBesideThem)
{
    const auto add = [&](double left, double top, double width, const char* text) {
        Shape* shape = slide().shapes().addTextBox(left, top, width, 30);
        shape->textFrame().textRange().setText(text);
        return shape;
    };
    slide().shapes().range().remove();
    // 7 points lower than the text beside it: more than the 4 points for one line, but less than
    // half of that text's height, so both still share a line.
    Shape* water = add(60, 207, 200, "Water"); // its line begins a little lower
    Shape* dig = add(60, 400, 200, "Dig");
    Shape* evening = add(300, 200, 300, "In the evening\rNever at noon\rNot in the rain");
    Shape* spade = add(300, 400, 300, "With a spade, never with a machine");
    // Deliberately not in reading order. The numbers below follow this selection: evening 0, water
    // 1, spade 2, dig 3. Each item names its heading first, hence 1, 0 and 3, 2.
    const ShapeRange texts({evening, water, spade, dig});
    EXPECT_EQ(diagramOfTexts(slide(), texts).itemCount, 2);
    EXPECT_EQ(tellTexts(slide(), texts)["items"], (QJsonArray{QJsonArray{1, 0}, QJsonArray{3, 2}}));

    // Above their texts, in columns.
    slide().shapes().range().remove();
    std::vector<Shape*> columns;
    for (const char* heading : {"Dig", "Sow", "Pick"}) {
        // The whole division gives a heading and its text the same column: sizes 0 and 1 give 0,
        // sizes 2 and 3 give 1. The headings stand at 60, 310 and 560, their texts 15 points
        // further left.
        columns.push_back(add(60 + 250 * double(columns.size() / 2), 200, 100, heading));
        columns.push_back(add(45 + 250 * double(columns.size() / 2), 240, 240, "Early in the morning"));
    }
    EXPECT_EQ(tellTexts(slide(), ShapeRange(columns))["items"],
              (QJsonArray{QJsonArray{0, 1}, QJsonArray{2, 3}, QJsonArray{4, 5}}));

    // Below each other, beside a tall one.
    slide().shapes().range().remove();
    Shape* tall = slide().shapes().addShape("rect", 500, 140, 300, 300);
    tall->textFrame().textRange().setText("Tell us how you liked it");
    // Both small texts begin within the upper half of the tall one, so all three form one line,
    // which is then read column by column. "Then read more:" is longer than "About beans" and so
    // is no heading; each text stays an item of its own.
    const ShapeRange mixed({tall, add(60, 157, 300, "Then read more:"), add(57, 200, 400, "About beans")});
    EXPECT_EQ(tellTexts(slide(), mixed)["items"], (QJsonArray{QJsonArray{1}, QJsonArray{2}, QJsonArray{0}}));
}

TEST_F(TextToDiagram, endsWithItsDocument)
{
    // No answer comes, so the run is still waiting when the document closes.
    bend(fetching, Silent);
    ASSERT_TRUE(isAskedFor(fetching, [&] { start(); }));
    presentation().close();
    // Nobody cancels here: closing the document alone has to end the toast.
    EXPECT_TRUE(waitUntil([&] { return !toast; }, Long));
}
