// What a person writes in the chat happens to the deck, and goes again without a trace.
#include "zenpando/document/edits_test.h"
#include "zenpando/online/standin_test.h"

#include "host/document/selection.h"
#include "host/shell/chat/chattalk.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/hostfixture.h"

namespace
{

// The most that a test waits for the chat to come to rest. Reaching it is a failure.
constexpr int Long = 60000; // ms

// Tests use these paths to bend an answer, or to wait until a request is made, so each has to
// match what the product code asks for.
const QString schemes = QStringLiteral("/proxy/smart-color/api/search/v1/random");
const QString pairs = QStringLiteral("/proxy/smart-font/api//search/v1/random");
const QString fontFiles = QStringLiteral("/proxy/download/download/adapter/v1/smart_font");
// The address that ChangeSkinFunc::apply() posts to; the two must be changed together.
const QString lookPages = QStringLiteral("/proxy/orvik/api/easy/pandov3/sm/fetch/supporting");
const QString diagrams = QStringLiteral("/proxy/orvik/api/structppt/s/pomra/generate/diagram");
const QString diagramFiles = QStringLiteral("/proxy/quibo-beautify/beautify/v1/download/pomra_smartgraph");
const QString designTasks = QStringLiteral("/proxy/orvik/api/service/task/applysmartlayout");
const QString designMatches = QStringLiteral("/proxy/orvik/api/easy/pandov3/match/features/v2");

} // namespace

// A deck whose slide 2 has known text and is selected, and a chat whose signals are noted in
// cards, states and failures. GoogleTest builds a new fixture for each test, so nothing is carried
// over from one to the next. The members before and steps hold the deck as it was; a test that
// edits the deck itself has to take them anew before it calls expectUntouched().
class ChatOnDecks : public HostFixture
{
protected:
    ChatOnDecks()
    {
        QObject::connect(&talk, &ChatTalk::cardsCame, [this](const ChatCards& came) { cards = came; });
        QObject::connect(&talk, &ChatTalk::failed, [this] { ++failures; });
        QObject::connect(&talk, &ChatTalk::cardChanged,
                         [this](const QString& card, const QString& state) { states.append(card + ' ' + state); });
        _Slide& slide = *presentation().slides().item(2);
        fill(slide);
        slide.select();
        // Taken after fill(), so that the text put in here counts as part of the untouched deck.
        before = contentOf(presentation());
        steps = presentation().transactionTool().undoCount();
    }

    static void fill(_Slide& slide)
    {
        // The old shapes go first, so that item(1) is the heading and item(2) the list, which is
        // what tests select by number. Each \r begins a new paragraph, so the list has three.
        slide.shapes().range().remove();
        slide.shapes().addTextBox(60, 40, 800, 60)->textFrame().textRange().setText("What we did");
        slide.shapes()
            .addTextBox(60, 160, 800, 200)
            ->textFrame()
            .textRange()
            .setText("Dig the beds\rSow the peas\rPick the beans");
    }
    // Saves the deck as it is at the time of the call, so that a second deck with the same content
    // can be opened. The file lies in the temporary folder, which is removed with the fixture.
    QString writeCopy() const
    {
        QByteArray file;
        presentation().saveToBytes(file);
        writeFile(folder.filePath("copy.pptx"), file);
        return folder.filePath("copy.pptx");
    }
    void say(const QString& message)
    {
        // Counting begins anew, so failures afterwards belong to this message and to what the test
        // does next.
        failures = 0;
        talk.send(presentation(), message);
        // ASSERT leaves only this helper when it fails; the calling test goes on.
        ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long)) << message.toStdString();
    }
    void choose(const QString& card)
    {
        states.clear();
        talk.choose(card);
        ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long)) << card.toStdString();
        // The whole list is compared, so a state reported twice fails as well as a missing one. A
        // card that is meant to fail can't go through here, as it would end with "error".
        EXPECT_EQ(states, QStringList({card + " start", card + " end"}));
    }
    // The first designs for this slide come changed: "fetchResults", "count" ...
    void bendDesigns(const std::function<void(QJsonObject& data)>& change)
    {
        // A chat of its own asks for designs first, which shows the exact path and question for
        // this slide without a change to the deck. The known answer to that question is then
        // fetched, changed and set as the next answer for the path.
        ChatTalk other;
        other.send(presentation(), "show me some designs for this slide");
        ASSERT_TRUE(waitUntil([&] { return !other.isBusy(); }, Long));
        const QJsonObject question = lastBody(designMatches);
        const QString path = seen(designMatches).last()["path"].toString();
        const QByteArray known = fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", path), &question);
        QJsonObject answer = QJsonDocument::fromJson(known).object();
        QJsonObject data = answer["data"].toObject();
        change(data);
        // data is a copy, so the change reaches the answer only when it is put back.
        answer["data"] = data;
        bend(path, {{"body", answer}});
    }
    // Content alone wouldn't do: a step that changes nothing would still stand in the user's undo
    // list, and a transaction left open would swallow later edits.
    void expectUntouched()
    {
        EXPECT_TRUE(contentOf(presentation()) == before);
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
        EXPECT_EQ(presentation().transactionTool().depth(), 0);
    }

    QTemporaryDir folder;
    ChatTalk talk;
    ChatCards cards;
    QStringList states;
    int failures = 0;
    std::string before;
    int steps = 0;
};

TEST_F(ChatOnDecks, leavesOneStepAfterSeveralCardsAndNoneAfterDiscard)
{
    // Colours, fonts and the design of a slide, which must all keep the same promise about undo.
    for (const char* message : {"make it blue", "friendlier fonts", "beautify this slide"}) {
        SCOPED_TRACE(message);
        say(message);
        ASSERT_EQ(failures, 0);
        // An ASSERT, because cards 1 and 2 are used below.
        ASSERT_EQ(cards.images.size(), 4);
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
        const std::string first = contentOf(presentation());
        EXPECT_TRUE(first != before);
        choose(cards.images[1].id);
        choose(cards.images[2].id);
        EXPECT_TRUE(contentOf(presentation()) != first);
        // A card replaces the result instead of adding to it. If steps is 5, there are 6 after the
        // message, still 6 after two more cards, and 5 again after the discard.
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
        talk.discard();
        expectUntouched();
    }
}

TEST_F(ChatOnDecks, givesEachMessageAStepOfItsOwn)
{
    fill(*presentation().slides().item(3));
    say("beautify this slide");
    talk.keep();
    // From here on a discard must lead back to this state, with the first result in it, and not to
    // the one in before.
    const std::string kept = contentOf(presentation());
    // Once the slide whose result was kept, once another one. With steps at 5 the kept result
    // makes 6, each message here 7, and its discard brings back 6 for the next round.
    for (const int slide : {2, 3}) {
        SCOPED_TRACE(slide);
        presentation().slides().item(slide)->select();
        say("beautify this slide");
        EXPECT_EQ(failures, 0);
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 2);
        talk.discard();
        EXPECT_TRUE(contentOf(presentation()) == kept);
    }
}

TEST_F(ChatOnDecks, showsDesignsWithoutAChange)
{
    say("show me some designs for this slide");
    EXPECT_EQ(cards.images.size(), 4);
    // No card is marked as chosen, since none has been applied; the step comes only with the
    // choice below.
    EXPECT_EQ(cards.chosen, "");
    expectUntouched();
    presentation().slides().item(3)->select(); // they are for the other one, which is shown again
    choose(cards.images[0].id);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
}

TEST_F(ChatOnDecks, takesTheFirstDesignThatCanBeMade)
{
    fill(*presentation().slides().item(3));
    // Taken again because filling slide 3 is an edit too.
    steps = presentation().transactionTool().undoCount();
    const std::pair<int, int> cases[] = {{2, 1}, {3, 13}}; // the slide, and how many designs before can't be made
    for (const auto& [slide, unfit] : cases) {
        SCOPED_TRACE(unfit);
        presentation().slides().item(slide)->select();
        // Designs with an unknown id are put before the real ones, so the number of the first that
        // can be made equals their count. With 13 of them, 0 to 12 fail and "13" is chosen, far
        // beyond the first four cards.
        bendDesigns([count = unfit](QJsonObject& data) {
            QJsonArray designs = data["fetchResults"].toArray();
            for (int i = 0; i < count; ++i)
                designs.prepend(QJsonObject{{"group", QJsonArray{QJsonObject{{"sid", "nobody's"}}}}});
            data["fetchResults"] = designs;
        });
        say("beautify this slide");
        EXPECT_EQ(failures, 0);
        EXPECT_EQ(cards.chosen, QString::number(unfit));
        // Grows with each round, because the result is kept; designs that could not be made must
        // not add steps.
        EXPECT_EQ(presentation().transactionTool().undoCount(), ++steps);
        talk.keep();
    }
}

TEST_F(ChatOnDecks, goesOnToTheNextPageOfDesigns)
{
    // The answer says that there are 28 designs but brings only a few, so whoever needs more has
    // to ask for the next page.
    const auto bendToFew = [this](int few) {
        bendDesigns([few](QJsonObject& data) {
            QJsonArray designs = data["fetchResults"].toArray();
            while (designs.size() > few)
                designs.removeLast();
            data["fetchResults"] = designs;
            data["count"] = 28;
        });
    };
    // Five designs: the first message shows 0 to 3, and the second goes on with 4, the last of
    // this page, so the rest of its cards must come from the next one.
    bendToFew(5);
    say("beautify this slide");
    talk.keep();
    say("beautify this slide");
    EXPECT_EQ(failures, 0);
    EXPECT_EQ(cards.chosen, "4");
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 2);

    fill(*presentation().slides().item(3));
    presentation().slides().item(3)->select();
    // The second half works on slide 3, and expectUntouched() at the end has to compare with this
    // state.
    before = contentOf(presentation());
    steps = presentation().transactionTool().undoCount();
    // With four designs the first cards use up the page, so showMore() has to ask for another.
    bendToFew(4);
    say("beautify this slide");
    // Set only after the message has ended, so that the error meets the next page and not the
    // first.
    bend(designMatches, {{"status", 500}});
    talk.showMore();
    ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
    EXPECT_EQ(failures, 1);
    talk.retry();
    ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
    // Still the one failure from before: the retry gets a good answer and adds none.
    EXPECT_EQ(failures, 1);
    choose(cards.images[1].id);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    talk.discard();
    expectUntouched();
}

TEST_F(ChatOnDecks, leavesOtherSlidesAloneThatTheUserComesToMeanwhile)
{
    // The delay leaves time to change the slide while the design for the former one is being made.
    bend(designTasks, {{"delay", 1500}});
    // talk.send() is used here, because say() would wait for the end and leave no moment in
    // between.
    ASSERT_TRUE(isAskedFor(designTasks, [&] { talk.send(presentation(), "beautify this slide"); }));
    presentation().slides().item(3)->select();
    ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
    EXPECT_EQ(failures, 1);
    expectUntouched();
}

TEST_F(ChatOnDecks, takesNothingBackThatTheUserDoesWhileDesignsAreOnTheirWay)
{
    // Stands for the user: one undo step of its own on slide 3. The number grows with each call,
    // so the text differs every time and a lost edit shows in the content.
    auto type = [this, typed = 0]() mutable {
        UserStep step(presentation().transactionTool(), "Typing");
        const ShapeRange shapes = presentation().slides().item(3)->shapes().range();
        step.finish(shapes.item(1)->textFrame().textRange().setText(QString::number(++typed)));
    };
    const auto expectNothingTakenBack = [&] {
        ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
        // Taken when the chat is at rest but before the discard, which must then change nothing,
        // as the user's step lies on top of the chat's.
        const std::string mine = contentOf(presentation());
        talk.discard();
        EXPECT_TRUE(contentOf(presentation()) == mine);
    };
    // The number is how many steps the chat makes itself: none for showing designs, one for
    // beautifying.
    const std::pair<const char*, int> cases[] = {{"show me some designs for this slide", 0},
                                                 {"beautify this slide", 1}};
    for (const auto& [message, ownSteps] : cases) {
        SCOPED_TRACE(message);
        // Both numbers are taken before the message is sent, so the wait below can tell new
        // requests and steps from old ones.
        const int asked = seen(designTasks).size();
        const int wanted = presentation().transactionTool().undoCount() + ownSteps;
        bend(designTasks, {}); // the first design comes at once, another one later
        bend(designTasks, {{"delay", 3000}});
        talk.send(presentation(), message);
        // Waits for the moment in the middle: the first design is there, and for a beautified
        // slide also applied, while a later one is held back for 3 seconds.
        ASSERT_TRUE(waitUntil(
            [&] { return seen(designTasks).size() > asked && presentation().transactionTool().undoCount() == wanted; },
            Long));
        type();
        expectNothingTakenBack();
    }
    say("beautify this slide");
    talk.showMore();
    type();
    expectNothingTakenBack();

    say("beautify this slide");
    idle(); // the next designs are asked for ahead, and would be taken for those that are waited for below
    bend(designTasks, {{"delay", 1500}});
    ASSERT_TRUE(isAskedFor(designTasks, [&] { talk.choose(cards.images[1].id); }));
    type();
    // Makes sure that the typing really came before the chosen design; otherwise the discard below
    // would prove nothing about one on its way.
    ASSERT_TRUE(talk.isBusy());
    const std::string mine = contentOf(presentation());
    talk.discard();
    EXPECT_TRUE(contentOf(presentation()) == mine);

    // Undone so that it can be redone while the next design is awaited: a redo is the user's doing
    // as much as typing is.
    presentation().transactionTool().undo();
    bend(designTasks, {{"delay", 1500}});
    ASSERT_TRUE(isAskedFor(designTasks, [&] { talk.send(presentation(), "beautify this slide"); }));
    ASSERT_EQ(presentation().transactionTool().redo(), S_OK);
    expectNothingTakenBack();
}

TEST_F(ChatOnDecks, endsOnceWhateverFails)
{
    // Each request that a message needs fails in turn, by a server error or by an answer without
    // content. Fonts take two requests, the pairs and then the files, and can fail at either.
    const struct {
        const char* message;
        QString path;
        QJsonObject how;
    } cases[] = {
        {"make it blue", schemes, {{"status", 500}}},      {"make it blue", schemes, {{"body", "{}"}}},
        {"friendlier fonts", pairs, {{"status", 500}}},    {"friendlier fonts", fontFiles, {{"status", 500}}},
        {"friendlier fonts", fontFiles, {{"body", "{}"}}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.message + std::string(" ") + one.path.toStdString());
        bend(one.path, one.how);
        say(one.message);
        // Exactly one: the chat must neither stay silent nor report the same failure twice.
        EXPECT_EQ(failures, 1);
        expectUntouched();
        // The fault holds for one request, so the retry is answered properly and must lead to a
        // result.
        talk.retry();
        ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
        EXPECT_TRUE(talk.hasResult());
        talk.discard();
        expectUntouched();
    }
}

TEST_F(ChatOnDecks, keepsTheFormerResultWhenAnotherFailsOrIsStopped)
{
    const QJsonObject broken{{"status", 500}};
    // An answer that looks good but names a damaged file, so the trouble begins only after the
    // request itself has succeeded.
    const QJsonObject damaged{{"body", QJsonObject{{"result", "ok"}, {"data", QJsonObject{{"url", "/damaged"}}}}}};
    const struct {
        const char* message;
        QString path; // of a card, if it needs one
        QJsonObject fault;
        QString nextPath; // of a word
    } cases[] = {{"make it blue", {}, {}, schemes},
                 {"friendlier fonts", fontFiles, broken, pairs},
                 {"a business look", lookPages, broken, {}},
                 {"turn this into steps", diagramFiles, damaged, diagrams}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.message);
        _Slide& slide = *presentation().slides().item(2);
        // Selected anew in each round, since the message about steps is meant for the list on the
        // slide.
        presentation().selection().setShapes(ShapeRange({slide.shapes().item(2)}));
        say(one.message);
        ASSERT_TRUE(talk.hasResult());
        const std::string first = contentOf(presentation());
        // An empty path skips this part: colours are tried only with a word, the business look
        // only with a card, the other two with both.
        if (!one.path.isEmpty()) {
            bend(one.path, one.fault);
            states.clear();
            talk.choose(cards.images[2].id);
            ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
            // Written out instead of calling choose(), which expects the card to end well.
            EXPECT_EQ(states, QStringList({cards.images[2].id + " start", cards.images[2].id + " error"}));
            EXPECT_TRUE(contentOf(presentation()) == first);
        }
        if (!one.nextPath.isEmpty()) {
            // No answer comes, so stop() surely meets a request that is still open.
            bend(one.nextPath, Silent);
            ASSERT_TRUE(isAskedFor(one.nextPath, [&] { talk.ask(cards.words.first()); }));
            talk.stop();
            idle();
            EXPECT_TRUE(talk.hasResult());
            EXPECT_TRUE(contentOf(presentation()) == first);
        }
        talk.choose(cards.images[1].id); // on its way, where the cards can still be used
        talk.discard();
        // Gives a late answer the chance to arrive before the deck is compared.
        idle();
        expectUntouched();
    }
}

TEST_F(ChatOnDecks, keepsADiagramUntilAnotherKindCanBeMade)
{
    presentation().selection().setShapes(ShapeRange({presentation().slides().item(2)->shapes().item(2)}));
    say("turn this into steps");
    ASSERT_TRUE(talk.hasResult());
    const std::string first = contentOf(presentation());
    bend(diagrams, {{"status", 500}});
    // Asks for another kind of diagram. The one on the slide may go only when its successor can be
    // made, so the failed request leaves it as it was.
    talk.ask(cards.words.first());
    ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
    EXPECT_EQ(failures, 1);
    EXPECT_TRUE(contentOf(presentation()) == first);
    talk.retry();
    ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
    EXPECT_EQ(failures, 1);
    // The new diagram has taken the place of the first: one step, not two.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    talk.discard();
    expectUntouched();
}

TEST_F(ChatOnDecks, anotherChatHasResultsOfItsOwn)
{
    // Written before the chat changes anything, so both decks begin with the same content.
    const QString copy = writeCopy();
    _Presentation& mine = presentation();
    // Keeps the cards of this message by value, as they are needed again after the other chat has
    // had its turn.
    const ChatCards first = [&] {
        say("make it blue");
        return cards;
    }();
    openDocument(copy, window());
    // After opening the copy presentation() gives the new deck, so the first is reached only
    // through mine.
    _Presentation& theirs = presentation();
    ASSERT_NE(&mine, &theirs);
    ChatTalk other;
    other.send(theirs, "make it red");
    ASSERT_TRUE(waitUntil([&] { return !other.isBusy(); }, Long));
    const std::string red = contentOf(theirs);
    const std::string blue = contentOf(mine);

    // The first chat changes its own deck although the other one is in front.
    choose(first.images[2].id);
    EXPECT_TRUE(contentOf(theirs) == red);
    EXPECT_TRUE(contentOf(mine) != blue);
    talk.discard();
    EXPECT_TRUE(contentOf(mine) == before);
    EXPECT_TRUE(other.hasResult());
}

TEST_F(ChatOnDecks, beautifiesNoOtherDeckThatHasComeToTheFront)
{
    _Presentation& mine = presentation();
    openDocument(writeCopy(), window());
    _Presentation& theirs = presentation();
    ASSERT_NE(&mine, &theirs);
    // Gives the deck in front a slide that could be beautified by mistake; otherwise its being
    // unchanged would say little.
    theirs.slides().item(2)->select();
    const std::string copy = contentOf(theirs);
    talk.send(mine, "beautify this slide");
    ASSERT_TRUE(waitUntil([&] { return !talk.isBusy(); }, Long));
    // The chat is about the deck behind, so the message has to fail, and neither deck may change.
    EXPECT_EQ(failures, 1);
    EXPECT_TRUE(contentOf(mine) == before);
    EXPECT_TRUE(contentOf(theirs) == copy);
}

TEST_F(ChatOnDecks, leavesNothingAfterStop)
{
    // Each message is stopped at another stage: colours at their first request, fonts at the
    // files, when the pairs have already come, and the slide while its design is being made.
    const std::pair<const char*, QString> cases[] = {
        {"make it blue", schemes}, {"friendlier fonts", fontFiles}, {"beautify this slide", designTasks}};
    for (const auto& [message, path] : cases) {
        SCOPED_TRACE(message);
        bend(path, Silent);
        // The message is captured under a name of its own because C++17 lets no lambda capture a
        // structured binding directly.
        ASSERT_TRUE(isAskedFor(path, [&, said = message] { talk.send(presentation(), said); }));
        talk.stop();
        idle();
        EXPECT_FALSE(talk.isBusy());
        expectUntouched();
    }
}

TEST_F(ChatOnDecks, canDiscardADesignWhenTheOthersAreStopped)
{
    bend(designTasks, {}); // the first design comes at once, another one later
    bend(designTasks, {{"delay", 3000}});
    talk.send(presentation(), "beautify this slide");
    ASSERT_TRUE(waitUntil([&] { return presentation().transactionTool().undoCount() > steps; }, Long));
    talk.stop();
    // Stopping ends only the wait for the further designs. The one already on the slide remains a
    // result, which the user can still discard.
    EXPECT_TRUE(talk.hasResult());
    talk.discard();
    expectUntouched();
}

TEST_F(ChatOnDecks, forgetsASlideThatIsStillBeingReadAtAStop)
{
    // Later must be clearly longer than Delay: the answer comes after 1.5 seconds, which leaves
    // 3.5 for a request that should not follow.
    constexpr int Delay = 1500, Later = 5000; // ms
    bend(designMatches, {{"delay", Delay}});
    const int tasks = seen(designTasks).size();
    ASSERT_TRUE(isAskedFor(designMatches, [&] { talk.send(presentation(), "beautify this slide"); }));
    talk.stop();
    // Passes only after the full 5 seconds, since it has to see that no design is asked for after
    // the stop.
    EXPECT_FALSE(waitUntil([&] { return seen(designTasks).size() > tasks; }, Later));
    expectUntouched();
}

TEST_F(ChatOnDecks, beginsWithTheFirstDesignsAgainAfterAnEarlyStop)
{
    bend(designMatches, Silent);
    ASSERT_TRUE(isAskedFor(designMatches, [&] { talk.send(presentation(), "beautify this slide"); }));
    talk.stop();
    say("beautify this slide");
    EXPECT_EQ(failures, 0);
    // No design had come before the stop, so none counts as shown: the next message begins with 0,
    // whereas after four shown cards it would go on with 4.
    EXPECT_EQ(cards.chosen, "0");
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
}
