// A chat has the whole deck changed, and chooses among the results.
#include "zenpando/assistant/pandoaibeautifycopilot.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/online/standin_test.h"

#include "host/document/presentation.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

namespace
{

constexpr int Long = 120000; // ms

// Plays the chat: it notes what the callbacks say and undoes the changes when told to. Construct
// it after a test has prepared the deck, since the undo count at that moment is the point to which
// Abandoned returns.
class Chat : public QObject
{
    Q_OBJECT

public:
    explicit Chat(_Presentation& presentation)
        : m_presentation(presentation)
        , m_steps(presentation.transactionTool().undoCount())
    {
    }

    QVariantMap parameters(const QVariantMap& more = {}) const
    {
        QVariantMap all{{"presentation", QVariant::fromValue(static_cast<void*>(&m_presentation))},
                        {"function_code", int(AiBeatifyIntentionCode::Look)},
                        {"flag", "chat"}};
        // Entries of "more" replace the defaults of the same name.
        for (auto it = more.begin(); it != more.end(); ++it)
            all[it.key()] = it.value();
        return all;
    }

    QList<copilotprotocol::reply::GraphicImg> cards;
    QStringList told; // "ready", "failed", "2 end" ...

public slots:
    // The copilot is handed this slot by its name, "onCallback", so renaming it means changing the
    // strings in the tests too.
    void onCallback(CallState state, const QVariantMap& answer)
    {
        // With m_steps at 3 and an undo count of 4, one step is undone; with nothing applied yet
        // the loop does not run.
        if (state == CallState::Abandoned)
            while (m_presentation.transactionTool().undoCount() > m_steps)
                m_presentation.transactionTool().undo();
        if (state == CallState::ResultsReady) {
            cards = answer["images"].value<QList<copilotprotocol::reply::GraphicImg>>();
            told += "ready";
        }
        if (state == CallState::RequestFailed)
            told += "failed";
        // The start of an apply is left out, so an entry such as "1 end" stands for a card whose
        // apply has come to a result.
        if (state == CallState::Applying && answer["state"] != "start")
            told += answer["image_id"].toString() + ' ' + answer["state"].toString();
    }

private:
    _Presentation& m_presentation;
    const int m_steps;
};

} // namespace

class AssistantLooks : public HostFixture
{
protected:
    // The word must equal a whole entry. Entries are never removed, so a word noted earlier ends
    // the wait at once; use a new Chat to wait for the same word afresh.
    bool waitFor(const Chat& chat, const QString& word)
    {
        return waitUntil([&] { return chat.told.contains(word); }, Long);
    }

    PandoAiBeautifyCopilot copilot;
};

TEST_F(AssistantLooks, areAppliedOneAfterTheOther)
{
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    Chat chat(presentation());
    ASSERT_TRUE(copilot.ExecCopilotAction(&chat, "onCallback", chat.parameters({{"style", QVariantList{"cartoon"}}})));
    ASSERT_TRUE(waitFor(chat, "ready")) << chat.told.join(' ').toStdString();
    EXPECT_EQ(chat.cards.size(), 4);
    // However many changes a look makes, it is to take a single undo step.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    const std::string first = contentOf(presentation());
    EXPECT_TRUE(first != before);

    // Card 1 is the second result, as the numbers start at 0; the first is on the deck already.
    ASSERT_TRUE(copilot.TriggerBeautifyApply(&chat, "onCallback", chat.parameters({{"image_id", "1"}})));
    ASSERT_TRUE(waitFor(chat, "1 end")) << chat.told.join(' ').toStdString();
    EXPECT_TRUE(contentOf(presentation()) != first);
    // The count goes from steps + 1 back to steps through the Abandoned callback, then up by one
    // for the new look. Without that undo it would be steps + 2.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1) << "the former look went first";

    // There is no wait here: the deck must be restored by the time the call returns.
    copilot.TriggerBeautifyAbandon({});
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(AssistantLooks, keepTheLinesBelowTheTitleOfACoverTogether)
{
    Shapes& cover = presentation().slides().item(1)->shapes();
    cover.item(1)->textFrame().textRange().setText("Music sound interpreter");
    const QStringList lines{"Ann Lee", "Team 6", "November 29, 2011"};
    // The boxes step down and to the right: left edges 300, 400 and 500, tops 380, 420 and 460.
    for (int line = 0; line < lines.size(); ++line)
        cover.addTextBox(300 + 100 * line, 380 + 40 * line, 300, 30)->textFrame().textRange().setText(lines[line]);
    // Made after the cover is filled, so an undo by the chat keeps the texts that were just set.
    Chat chat(presentation());
    ASSERT_TRUE(copilot.ExecCopilotAction(&chat, "onCallback", chat.parameters({{"style", QVariantList{"cartoon"}}})));
    ASSERT_TRUE(waitFor(chat, "ready")) << chat.told.join(' ').toStdString();
    QStringList texts;
    for (const Shape* shape : cover.range())
        texts.append(shape->textFrame().textRange().text());
    // The second and third lines must end up in one shape as two paragraphs, parted by '\r'.
    EXPECT_TRUE(texts.contains(lines[1] + '\r' + lines[2])) << texts.join('|').toStdString();
}

TEST_F(AssistantLooks, leaveTheDeckAloneWhenTheServiceFails)
{
    const std::string before = contentOf(presentation());
    // Each of the two requests is made to fail with status 503, with a new Chat each time so that
    // an earlier "failed" cannot satisfy the wait.
    for (const char* path :
         {"/proxy/orvik/api/easy/v3/stylembs/aiExpSource", "/proxy/orvik/api/easy/pandov3/sm/fetch/supporting"}) {
        bend(path, {{"status", 503}});
        Chat chat(presentation());
        ASSERT_TRUE(copilot.ExecCopilotAction(&chat, "onCallback", chat.parameters()));
        EXPECT_TRUE(waitFor(chat, "failed")) << path;
    }
    // Compared once after both failures, so a change left by either of them shows here.
    EXPECT_TRUE(contentOf(presentation()) == before);
}

#include "deck_test.moc"
