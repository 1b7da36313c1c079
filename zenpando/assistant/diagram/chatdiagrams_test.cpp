// A chat has the selected text made into diagrams of one kind after the other.
#include "zenpando/assistant/core/kpomraservice.h"
#include "zenpando/assistant/pandoaibeautifycopilot.h"
#include "zenpando/diagram/apply/aitexttosmartartdata.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/online/standin_test.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/hostfixture.h"

namespace
{

// The upper limit for one wait. waitForEnd() returns as soon as its condition holds, so the limit
// is used up only when an answer never comes.
constexpr int Long = 120000; // ms
const QString generating = QStringLiteral("/proxy/orvik/api/structppt/s/pomra/generate/diagram");
const QString fetching = QStringLiteral("/proxy/quibo-beautify/beautify/v1/download/pomra_smartgraph");

// Plays the chat's side: it turns the callbacks into short entries in ends, which the tests count
// and compare, and keeps the latest answer whole in last. Answers that end nothing change only
// last.
class Chat : public QObject
{
    Q_OBJECT

public:
    QStringList ends; // "ready", "failed", "2 end" ...
    QVariantMap last;

public slots:
    void onCallback(CallState state, const QVariantMap& answer)
    {
        // A card's outcome is told in the answer, not by the call state, so the two states are
        // looked at first and the card's own state after them. Card "2" with state "end" gives "2
        // end". Failed and RequestFailed both become "failed", so the tests can't tell them apart.
        const QString card = answer["state"].toString();
        if (state == CallState::ResultsReady)
            ends += "ready";
        else if (state == CallState::Failed || state == CallState::RequestFailed)
            ends += "failed";
        else if (card == "end" || card == "error")
            ends += answer["image_id"].toString() + ' ' + card;
        last = answer;
        // An answer can name an object and a method to be called back. Without them the pointer is
        // null and nothing is invoked. ends and last are set before, because the invoked method
        // may lead to another callback at once.
        if (auto* asks = static_cast<QObject*>(answer["createBubble_callback_object"].value<void*>()))
            QMetaObject::invokeMethod(asks, answer["createBubble_callback_function"].toString().toLatin1());
    }
};

} // namespace

// Puts a single text with two levels on the slide and selects it. before and steps hold the state
// after that setup, so that a test can tell whether a diagram was taken back fully and how many
// undo steps it left.
class ChatDiagrams : public HostFixture
{
protected:
    ChatDiagrams()
    {
        slide().shapes().range().remove();
        Shape* list = slide().shapes().addTextBox(60, 140, 800, 300);
        // Each \r begins a paragraph, which makes five. Paragraphs 2 and 5 go down a level, so "in
        // March" belongs to "Dig the beds" and "in July" to "Pick the beans", while "Sow the peas"
        // has nothing below it.
        list->textFrame().textRange().setText("Dig the beds\rin March\rSow the peas\rPick the beans\rin July");
        for (const int below : {2, 5})
            list->textFrame().textRange().paragraph(below).paragraphFormat().setLevel(2);
        presentation().selection().setShapes(ShapeRange({list}));
        before = contentOf(presentation());
        steps = presentation().transactionTool().undoCount();
        call = ai_text_to_smartart::describeSelection();
        call["function_code"] = int(AiBeatifyIntentionCode::Diagram);
        call["flag"] = "chat";
        call["isLLM"] = false;
        call["SelectionTextCount"] = 1;
    }

    _Slide& slide() const { return *presentation().slides().item(2); }

    // Goes down into groups, as a diagram's texts lie in the items of a group. The lambda gets
    // itself as an argument because it can't name itself. simplified() turns line breaks into
    // single spaces, so a point that wraps is still found.
    QString words() const
    {
        QStringList all;
        const auto collect = [&](const auto& self, const ShapeRange& shapes) -> void {
            for (Shape* shape : shapes) {
                all += shape->textFrame().textRange().text().simplified();
                self(self, shape->groupItems());
            }
        };
        collect(collect, slide().shapes().range());
        return all.join('|');
    }
    // Exactly one occurrence is asked for: 0 means that a point got lost, 2 that it was doubled,
    // for instance by a source text left beside its diagram.
    void expectAllWords()
    {
        for (const char* point : {"Dig the beds", "in March", "Sow the peas", "Pick the beans", "in July"})
            EXPECT_EQ(words().count(point), 1) << point << " in " << words().toStdString();
    }
    // The number counts all ends since the test began, not those since the last call, so callers
    // must keep counting up. More ends than asked for also pass here.
    bool waitForEnd(int number)
    {
        return waitUntil([&] { return chat.ends.size() >= number; }, Long);
    }

    PandoAiBeautifyCopilot copilot;
    Chat chat;
    QVariantMap call;
    std::string before;
    int steps = 0;
};

TEST_F(ChatDiagrams, goThroughAllStructuresAndBack)
{
    call["action_key"] = "步骤";
    ASSERT_TRUE(copilot.ExecCopilotAction(&chat, "onCallback", call));
    ASSERT_TRUE(waitForEnd(1));
    ASSERT_EQ(chat.ends.last(), "ready");
    EXPECT_EQ(chat.last["images"].value<QList<copilotprotocol::reply::GraphicImg>>().size(), 4);
    int ends = 1;
    // The list is a copy that lives as long as the loop. The callbacks within it may therefore
    // replace chat.last.
    for (const QString& word : chat.last["subTexts"].toStringList()) {
        SCOPED_TRACE(word.toStdString());
        call["action_key"] = word;
        ASSERT_TRUE(copilot.TriggerBeautifyChangeBatch(&chat, "onCallback", call));
        ASSERT_TRUE(waitForEnd(++ends));
        EXPECT_EQ(chat.ends.last(), "ready");
        expectAllWords();
        // Each diagram takes the place of the former one, so however many structures were tried,
        // just one undo step is left above the setup.
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    }
    call["image_id"] = "2"; // another hierarchy
    EXPECT_TRUE(copilot.TriggerBeautifyApply(&chat, "onCallback", call));
    ASSERT_TRUE(waitForEnd(++ends));
    EXPECT_EQ(chat.ends.last(), "2 end");
    expectAllWords();
    // Abandoning must bring back the selected text as it was, after all the changes of structure
    // and of card.
    copilot.TriggerBeautifyAbandon(call);
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(ChatDiagrams, keepTheFormerOneWhenAnotherHasNoRoom)
{
    Shape* list = slide().shapes().item(1);
    list->setFrame({60, 140, 100, 240}); // some forms fit, some don't
    // Counted again, so that the new frame isn't taken for a step of the diagram.
    steps = presentation().transactionTool().undoCount();
    call["action_key"] = "层次";
    ASSERT_TRUE(copilot.ExecCopilotAction(&chat, "onCallback", call));
    ASSERT_TRUE(waitForEnd(1));
    ASSERT_EQ(chat.ends.last(), "ready");
    for (int card = 0; card < 8; ++card) {
        call["image_id"] = QString::number(card);
        copilot.TriggerBeautifyApply(&chat, "onCallback", call);
        // The first end was "ready", so card 0 waits for the second end and card 7 for the ninth.
        ASSERT_TRUE(waitForEnd(card + 2));
        // Holds for a card that fits and for one that doesn't: a refused card must leave the
        // former diagram, its single undo step and all its words in place.
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1) << chat.ends.last().toStdString();
        EXPECT_GT(slide().shapes().item(1)->groupItems().count(), 0);
        expectAllWords();
    }
    // Both outcomes have to occur, or the frame would be too wide or too narrow to test anything.
    // The entries are searched for a part of them, and "ready" contains neither word.
    EXPECT_GT(chat.ends.filter("error").size(), 0) << chat.ends.join(' ').toStdString();
    EXPECT_GT(chat.ends.filter("end").size(), 0) << chat.ends.join(' ').toStdString();
}

TEST_F(ChatDiagrams, tellEachFailureOnce)
{
    // The first three faults strike while the diagrams are generated, the last two when the file
    // of the chosen one is fetched. The very last gives a proper reply whose address leads to a
    // damaged file.
    const std::vector<std::pair<QString, QJsonObject>> faults{
        {generating, {{"status", 500}}},
        {generating, {{"cutAfter", 20}}},
        {generating, {{"body", QJsonObject{{"msg", "fail"}, {"code", 10600}}}}},
        {fetching, {{"status", 500}}},
        {fetching, {{"body", QJsonObject{{"result", "ok"}, {"data", QJsonObject{{"url", "/damaged"}}}}}}}};
    int ends = 0;
    for (const auto& [path, how] : faults) {
        SCOPED_TRACE(ends);
        bend(path, how);
        ASSERT_TRUE(copilot.ExecCopilotAction(&chat, "onCallback", call));
        ASSERT_TRUE(waitForEnd(++ends));
        // For the faults in fetching this also means that no "ready" came before, since each round
        // may add only one entry.
        EXPECT_EQ(chat.ends.last(), "failed");
        EXPECT_TRUE(contentOf(presentation()) == before);
    }
    // No fault is set for the retry, so it has to succeed after five failures with the same call.
    call["key"] = "pomra_retry";
    EXPECT_TRUE(copilot.TriggerBeautifyRetry(call));
    ASSERT_TRUE(waitForEnd(++ends));
    EXPECT_EQ(chat.ends.last(), "ready");
    expectAllWords();
    // waitForEnd() would let surplus entries pass. Here five failures and one success must make
    // exactly six.
    EXPECT_EQ(chat.ends.size(), ends);
}

TEST_F(ChatDiagrams, comeFromAChatsOwnOutline)
{
    call.remove("isLLM");
    // The first line names the parallel structure, "#" begins a point and "##" a line below it.
    // The words are those of the text box, so the same check serves.
    call["message"] =
        QVariantMap{{"content", "并列结构\n#Dig the beds\n##in March\n#Sow the peas\n#Pick the beans\n##in July"}};
    ASSERT_TRUE(copilot.ExecCopilotAction(&chat, "onCallback", call));
    ASSERT_TRUE(waitForEnd(1));
    EXPECT_EQ(chat.ends.last(), "ready");
    expectAllWords();
}

TEST_F(ChatDiagrams, comeByChanceForChatsWithoutARequestOfTheirOwn)
{
    KPomraService service;
    ASSERT_TRUE(service.request(AiBeautifyFunc::SmartArt, {&chat, "onCallback", call}));
    ASSERT_TRUE(waitForEnd(1));
    // Which card comes isn't fixed, so only the ending of the entry is compared, not its number.
    EXPECT_TRUE(chat.ends.last().endsWith(" end")) << chat.ends.last().toStdString();
    expectAllWords();
    service.abandon();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

#include "chatdiagrams_test.moc"
