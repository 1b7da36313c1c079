// What the chat does with the answers of an add-on, and what happens to the deck meanwhile.
#include "host/shell/chat/chattalk.h"

#include "host/addons/aibeautifytool.h"
#include "host/document/application.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/shell/chat/chatpane.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTimer>

#include <algorithm>

namespace
{

// An upper limit for waiting. waitUntil() is given a condition, and a test fails when that is not
// met in time.
constexpr int Long = 60000; // ms

// An add-on that writes on the second slide what it is asked for.
class Writer : public IPandoAiBeautifyCopilot, public IAiBeautifyTool
{
public:
    IPandoAiBeautifyCopilot* copilot() override { return this; }

    // Requesting is reported within the call, the outcome from a timer in a later turn. In between
    // the chat is busy, which gives a test the chance to stop it. With the receiver as the timer's
    // context, nothing is told to a receiver that has gone.
    bool ExecCopilotAction(QObject* receiver, const QString& method, const QVariantMap& parameters) override
    {
        calls.append("exec " + parameters["function_code"].toString());
        last = parameters;
        tell(receiver, method, CallState::Requesting, parameters);
        QTimer::singleShot(0, receiver, [=, this] {
            // A failing request ends here, before anything is written to the deck.
            if (fails)
                return tell(receiver, method, CallState::RequestFailed, parameters);
            write(parameters, "1");
            tellCards(receiver, method, CallState::ResultsReady);
        });
        return true;
    }
    bool TriggerBeautifyApply(QObject* receiver, const QString& method, const QVariantMap& parameters) override
    {
        calls.append("apply " + parameters["image_id"].toString());
        // The chat has to take the former variant back before the new one is written. In the other
        // order it would find the new step on top of the one it wants to undo.
        tell(receiver, method, CallState::Abandoned, {}); // the former result goes first
        write(parameters, parameters["image_id"].toString());
        tell(receiver, method, CallState::Applying, {{"image_id", parameters["image_id"]}, {"state", "end"}});
        return true;
    }
    bool TriggerBeautifyChangeImages(QObject* receiver, const QString& method, const QVariantMap&) override
    {
        // Runs inside the call, so the user's edit falls between the request for more cards and
        // their arrival.
        if (meanwhile)
            meanwhile();
        tellCards(receiver, method, CallState::ChangingImages);
        return true;
    }
    bool TriggerBeautifyChangeBatch(QObject* receiver, const QString& method, const QVariantMap& parameters) override
    {
        calls.append("ask " + parameters["action_key"].toString());
        if (meanwhile)
            meanwhile();
        // This call fails each time, after the user's edit if a test has set one. It writes
        // nothing itself.
        tell(receiver, method, CallState::RequestFailed, {});
        return true;
    }
    bool TriggerBeautifyRetry(const QVariantMap&) override { return false; }
    void TriggerBeautifyAbandon(const QVariantMap& parameters) override
    {
        calls.append("abandon");
        // No receiver comes with this call, so the answer goes to the one that the fixture has
        // set.
        tell(receiverOfAll, "onCallback", CallState::Abandoned, parameters);
    }
    void TriggerBeautifyStop(const QVariantMap&) override { calls.append("stop"); }
    void TriggerBeautifyReport(const QVariantMap&, const QString& key) override { calls.append("report " + key); }
    int TriggerBeautifyRewind(const QVariantMap&) override { return 0; }

    QStringList calls;
    QVariantMap last;
    QObject* receiverOfAll = nullptr;
    bool fails = false;
    std::function<void()> meanwhile; // while it looks for more cards, or works on another request, which fails

private:
    static void tell(QObject* receiver, const QString& method, CallState state, const QVariantMap& map)
    {
        // A direct call: the chat has dealt with the state by the time this returns, and the
        // writes that follow rely on that. The slot is found by name, so it must take exactly
        // these two argument types.
        QMetaObject::invokeMethod(receiver, method.toLatin1(), Qt::DirectConnection, Q_ARG(CallState, state),
                                  Q_ARG(QVariantMap, map));
    }
    static void tellCards(QObject* receiver, const QString& method, CallState state)
    {
        // Two cards, "1" and "2". The first is the default, in line with the text "1" that a
        // request has just written.
        const QList<copilotprotocol::reply::GraphicImg> images{{"1", "", {}}, {"2", "", {}}};
        tell(receiver, method, state,
             {{"images", QVariant::fromValue(images)}, {"defaultIdx", "1"}, {"subTexts", QStringList{"red"}}});
    }
    static void write(const QVariantMap& parameters, const QString& text)
    {
        // The presentation travels through the map as a plain pointer, so the cast has to match
        // what the chat put in.
        auto* document = static_cast<_Presentation*>(parameters["presentation"].value<void*>());
        // The change is a step of its own, as an add-on would make it, and so shows up in the undo
        // count.
        UserStep step(document->transactionTool(), "Writer");
        Shape* shape = document->slides().item(2)->shapes().range().item(1);
        step.finish(shape->textFrame().textRange().setText("variant " + text));
    }
};

} // namespace

class Chat : public HostFixture
{
protected:
    Chat()
    {
        // Needed before the first abandon, which would otherwise have nobody to tell.
        writer.receiverOfAll = &talk;
        former = kxApp->aiBeautifyTool();
        kxApp->setAiBeautifyTool(&writer);
        QObject::connect(&talk, &ChatTalk::cardsCame, [this](const ChatCards& came) { cards = came; });
        QObject::connect(&talk, &ChatTalk::said, [this](const QString& text) { said.append(text); });
        QObject::connect(&talk, &ChatTalk::failed, [this](const QString& text) { failures.append(text); });
        // The starting text and undo count are taken last, so that the tests measure against the
        // deck as they find it.
        words = written();
        steps = presentation().transactionTool().undoCount();
    }
    // The writer is a member and dies after this body, so the application must have its former
    // tool back by then.
    ~Chat() override { kxApp->setAiBeautifyTool(former); }

    QString written() const
    {
        return presentation().slides().item(2)->shapes().range().item(1)->textFrame().textRange().text();
    }
    // The user's text is on slide 3 and the add-on's on slide 2, so a test can tell which of the
    // two an undo has touched.
    TextRange mine() const
    {
        return presentation().slides().item(3)->shapes().range().item(1)->textFrame().textRange();
    }
    void type()
    {
        UserStep step(presentation().transactionTool(), "Typing");
        step.finish(mine().setText("mine"));
    }
    int stepsSince() const { return presentation().transactionTool().undoCount() - steps; }
    void say(const QString& message)
    {
        talk.send(presentation(), message);
        // A failed assertion leaves just this helper. The calling test goes on with its own
        // checks.
        ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
    }

    ChatTalk talk;
    Writer writer;
    IAiBeautifyTool* former;
    ChatCards cards;
    QStringList said;
    QStringList failures;
    QString words;
    int steps = 0;
};

TEST_F(Chat, oneStepIsLeftHoweverManyCardsAreTried)
{
    say("make it blue");
    EXPECT_EQ(writer.calls, QStringList("exec 4"));
    EXPECT_EQ(writer.last["color"].toList(), QVariantList({"blue"}));
    EXPECT_EQ(cards.images.size(), 2);
    EXPECT_EQ(written(), "variant 1");
    // Each choice takes the former variant back and writes another, so three choices still leave
    // the one step counted below.
    for (const char* card : {"2", "1", "2"})
        talk.choose(card);
    EXPECT_EQ(written(), "variant 2");
    EXPECT_EQ(stepsSince(), 1);
    // Keeping reports the use to the add-on and ends the result, but leaves the text as chosen.
    talk.keep();
    EXPECT_EQ(writer.calls.last(), "report use");
    EXPECT_FALSE(talk.hasResult());
    EXPECT_EQ(written(), "variant 2");
}

TEST_F(Chat, discardBringsTheDeckBackUnlessTheUserHasGoneOn)
{
    say("make it blue");
    talk.choose("2");
    talk.discard();
    EXPECT_EQ(written(), words);
    EXPECT_EQ(stepsSince(), 0);

    say("make it blue");
    // One edit by the user ends the chat's claim on its result. Discarding then does nothing, and
    // both steps stay: the variant and the typing.
    type();
    EXPECT_FALSE(talk.hasResult());
    talk.discard();
    EXPECT_EQ(written(), "variant 1");
    EXPECT_EQ(stepsSince(), 2);
}

TEST_F(Chat, whatTheUserDoesDuringAFailingCallStays)
{
    writer.meanwhile = [this] { type(); };
    say("make it blue");
    // The edit happens inside the failing call. Clearing up after the failure must not undo it,
    // although it is the newest step.
    talk.ask("red");
    EXPECT_EQ(failures.size(), 1);
    talk.discard(); // takes the former result back, if it can
    EXPECT_EQ(mine().text(), "mine");
    EXPECT_EQ(written(), "variant 1");
}

TEST_F(Chat, whatTheUserDoesWhileMoreCardsComeStays)
{
    writer.meanwhile = [this] { type(); };
    say("make it blue");
    // The same holds for a call that succeeds: the new cards must not make the chat take the
    // user's step for its own.
    talk.showMore();
    talk.discard();
    EXPECT_EQ(mine().text(), "mine");
    EXPECT_EQ(written(), "variant 1");
}

TEST_F(Chat, asksForTheTextsThatAreSelected)
{
    _Slide& slide = *presentation().slides().item(2);
    slide.select();
    const auto addText = [&](const char* text) {
        Shape* shape = slide.shapes().addTextBox(60, 300, 300, 60);
        shape->textFrame().textRange().setText(text);
        return shape;
    };
    Shape* title = slide.shapes().range().item(1);
    ASSERT_TRUE(title->isTitle());
    Shape* first = addText("Sow");
    Shape* second = addText("Pick");
    // Grouped, so that the tests below see whether the chat looks inside a group for its texts.
    Shape* group = ShapeRange({first, second}).group();
    const auto asked = [&](const ShapeRange& shapes) {
        presentation().selection().setShapes(shapes);
        say("turn this into steps");
        // The count and the list are sent separately and have to agree for each selection.
        EXPECT_EQ(writer.last["SelectionTextCount"].toInt(), writer.last["SelectShapeIDs"].toList().size());
        return writer.last["SelectShapeIDs"].toList();
    };
    EXPECT_EQ(asked(ShapeRange({group})), (QVariantList{first->id(), second->id()}));
    EXPECT_EQ(asked(ShapeRange({second})), (QVariantList{second->id()}));
    ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
    std::vector<Shape*> all{title, group};
    for (Shape* footer : slide.GetHeadersFooters())
        all.push_back(footer);
    // Makes sure that footers were really added, since the next check would otherwise prove
    // nothing about them.
    EXPECT_GT(all.size(), 2u);
    // Beside other texts, the title and the footers are left out. The title alone, however, is
    // what the user means, as the last check shows.
    EXPECT_EQ(asked(ShapeRange(all)), (QVariantList{first->id(), second->id()}));
    EXPECT_EQ(asked(ShapeRange({title})), (QVariantList{title->id()}));
}

TEST_F(Chat, eachCallEndsOnce)
{
    // A message that is no request gets one reply from the chat itself and does not reach the
    // add-on.
    say("what is the weather like");
    EXPECT_EQ(said.size(), 1);
    EXPECT_TRUE(writer.calls.isEmpty());

    writer.fails = true;
    say("make it blue");
    EXPECT_EQ(failures.size(), 1);
    writer.fails = false;
    // The same request goes out again without being typed, and this time the writer succeeds.
    talk.retry();
    ASSERT_TRUE(waitUntil([&] { return talk.hasResult(); }, Long));
    talk.ask("red");
    EXPECT_EQ(writer.calls.last(), "ask red");
    // The second failure is that of the further request. The result of the retry outlives it, as
    // checked below.
    EXPECT_EQ(failures.size(), 2);
    EXPECT_FALSE(talk.isBusy());
    talk.choose("2"); // the cards were of the former request
    // No "apply" was added: the choice was ignored because its card is out of date.
    EXPECT_EQ(writer.calls.last(), "ask red");
    EXPECT_TRUE(talk.hasResult());

    talk.send(presentation(), "make it blue");
    // The stop comes before the writer's timer has fired, so its answer arrives late and must not
    // become a result.
    talk.stop();
    idle();
    EXPECT_FALSE(talk.isBusy());
    EXPECT_FALSE(talk.hasResult());
}

TEST_F(Chat, takesTheKeyboardAndLeavesUndoToTheDeck)
{
    window().commands()->command("TpCopilot")->trigger();
    auto* entry = qobject_cast<QLineEdit*>(window().focusWidget());
    ASSERT_TRUE(entry);
    const auto keepsUndo = [entry] {
        // Qt sends this event before it looks for shortcuts. A widget that accepts it gets the key
        // itself, and the shortcut does not run.
        QKeyEvent undo(QEvent::ShortcutOverride, Qt::Key_Z, Qt::ControlModifier);
        // Events start out as accepted. Without this, the check would hold even if the entry had
        // not reacted.
        undo.ignore();
        QApplication::sendEvent(entry, &undo);
        return undo.isAccepted();
    };
    entry->setText("make it");
    EXPECT_TRUE(keepsUndo());
    entry->clear();
    // With nothing typed, Ctrl+Z is left to the deck.
    EXPECT_FALSE(keepsUndo());
}

TEST_F(Chat, offersToTryAgainOnlyWhileTheDeckIsSeen)
{
    ChatPane pane(window(), nullptr);
    const auto offersRetry = [&] {
        // Looked up afresh at each call, because the pane may add and remove buttons in the
        // meantime.
        const QList<KLiteButton*> buttons = pane.findChildren<KLiteButton*>();
        return std::any_of(buttons.begin(), buttons.end(), [](const KLiteButton* button) {
            return button->property("qtspyName").toString() == "Retry";
        });
    };
    writer.fails = true;
    pane.send("make it blue");
    ASSERT_TRUE(waitUntil(offersRetry, Long));
    // Another document comes to the front. Trying again would then concern a deck that the user
    // does not see, so the button has to go.
    window().showDocument(*DocumentCollection::instance().create());
    turn(2);
    EXPECT_FALSE(offersRetry());
}
