/*
 * Exercises the steps of a presentation through real edits: tests open steps on a deck, change
 * shapes, then check names, counts, saved content and what listeners heard. Listener records
 * events as strings, so their order can be compared as one list. Steps nest, and commit, cancel
 * and keep act on the innermost, so the order of calls in a test decides which edits survive.
 */
#include "host/document/application.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

namespace
{

// Signs on in the constructor and off in the destructor, so it has to be declared after the deck
// whose tool it holds: locals go in reverse order, and the destructor still calls the tool.
class Listener : public ITransactionEvent
{
public:
    explicit Listener(TransactionTool& tool)
        : m_tool(tool)
    {
        tool.advise(this);
    }
    ~Listener() override { m_tool.unadvise(this); }
    void start() override { heard << "start"; }
    void commit(const QString& name) override
    {
        // Noted before the callback runs, so whatever the callback sets off is heard after it.
        heard << "commit " + name;
        if (onCommit)
            onCommit();
    }
    void undo(int steps) override { heard << QString("undo %1").arg(steps); }

    QStringList heard;
    // Stays empty unless a test sets it; calling an empty std::function throws, hence the check
    // before the call.
    std::function<void()> onCommit;

private:
    TransactionTool& m_tool;
};

} // namespace

TEST(Steps, cancelTakesBackCommittedInnerSteps)
{
    Deck shown = shownDeck().slide().shape("A");
    Shape& shape = shown.lastShape();
    shape.select();
    const int steps = shown.tool().undoCount();
    // Taken before any step is open, so the comparison at the end covers the whole presentation
    // and not just the shape.
    const QByteArray before = shown.saved();
    const int id = shape.id();
    Listener listener(shown.tool());

    shown.tool().begin();
    shown.tool().begin();
    ASSERT_EQ(shape.remove(), S_OK);
    EXPECT_TRUE(shape.isFree());
    EXPECT_EQ(shown.selection().shapes().count(), 0);
    // Counts only within the outer step: the cancel that follows takes the removal back as well.
    EXPECT_EQ(shown.tool().commit("B"), S_OK);
    EXPECT_EQ(shown.tool().cancel(), S_OK);

    EXPECT_FALSE(shape.isFree());
    EXPECT_EQ(shape.id(), id);
    // The same object comes back, not a new one with equal content, and it is selected again.
    EXPECT_EQ(shown.selection().shapes().item(1), &shape);
    EXPECT_EQ(shown.saved(), before);
    EXPECT_EQ(shown.tool().undoCount(), steps);
    // Two begins but one start: only the outermost step is announced. The inner commit and the
    // cancel are not heard.
    EXPECT_EQ(listener.heard, QStringList{"start"});
}

TEST(Steps, aCancelledInnerStepLeavesTheOuterOne)
{
    Deck shown = shownDeck().slide().shape("A");
    Shape& shape = shown.lastShape();
    const int steps = shown.tool().undoCount();
    Listener listener(shown.tool());

    shown.tool().begin();
    shape.setName("first");
    shown.tool().begin();
    shape.setName("second");
    // Takes back "second" only. The outer step still holds "first" and becomes one undo step.
    shown.tool().cancel();
    EXPECT_EQ(shown.tool().commit("A"), S_OK);

    EXPECT_EQ(shape.name(), "first");
    EXPECT_EQ(shown.tool().undoCount(), steps + 1);
    EXPECT_EQ(shown.tool().undoName(), "A");
    EXPECT_EQ(listener.heard, (QStringList{"start", "commit A"}));
}

TEST(Steps, whatChangesNothingLeavesNoStep)
{
    Deck shown = shownDeck();
    Design& design = *shown.designs().item(1);
    // Done before counting, so that the same call inside the second step below writes an equal
    // value and changes nothing.
    design.setPreserved(true);
    const int steps = shown.tool().undoCount();

    shown.tool().begin();
    EXPECT_EQ(shown.tool().commit("nothing"), S_FALSE);
    shown.tool().begin();
    design.setPreserved(true);
    EXPECT_EQ(shown.tool().commit("equal"), S_FALSE);
    EXPECT_EQ(shown.tool().undoCount(), steps);
}

TEST(Steps, joiningKeepsTheFirstName)
{
    Deck hidden = deck().slide().shape("A");
    Shape& shape = hidden.lastShape();
    const auto rename = [&](const char* name, int option) {
        hidden.tool().begin();
        shape.setName(name);
        return hidden.tool().commit(name, option);
    };
    EXPECT_EQ(rename("one", TransactionTool::OwnStep), S_OK);
    const int steps = hidden.tool().undoCount();
    // Joins the step before it: count and name stay, and the single undo below goes back past both
    // names to "A".
    EXPECT_EQ(rename("two", TransactionTool::JoinPrevious), S_OK);

    EXPECT_EQ(hidden.tool().undoCount(), steps);
    EXPECT_EQ(hidden.tool().undoName(), "one");
    hidden.tool().undo();
    EXPECT_EQ(shape.name(), "A");
}

TEST(Steps, tagsWrittenBetweenUndoAndRedoStay)
{
    Deck shown = shownDeck().slide().shape("A");
    Shape& shape = shown.lastShape();
    for (const char* name : {"one", "two"}) {
        shown.tool().begin();
        shape.setName(name);
        shape.tags().add("name", name);
        shown.tool().commit(name);
    }
    Listener listener(shown.tool());

    EXPECT_EQ(shown.tool().undo(2), S_OK);
    EXPECT_EQ(shape.tags().count(), 0);
    // Written with no step open, so it must not drop the two steps that wait to be redone, and
    // redoing them must not drop it.
    shape.tags().add("mark", "outside");
    EXPECT_EQ(shown.tool().redo(2), S_OK);

    EXPECT_EQ(shape.name(), "two");
    EXPECT_EQ(shape.tags().value("name"), "two");
    EXPECT_EQ(shape.tags().value("mark"), "outside");
    // Each call is told once with its full count, not step by step; redo carries the minus sign.
    EXPECT_EQ(listener.heard, (QStringList{"undo 2", "undo -2"}));
}

TEST(Steps, keptEditsMakeNoStepOfTheirOwn)
{
    Deck hidden = deck().slide().shape("A");
    Shape& shape = hidden.lastShape();
    const int steps = hidden.tool().undoCount();

    hidden.tool().begin();
    shape.setName("kept");
    EXPECT_EQ(hidden.tool().keep(), S_OK);
    EXPECT_EQ(shape.name(), "kept");
    EXPECT_EQ(hidden.tool().undoCount(), steps);

    hidden.tool().begin();
    hidden.tool().begin();
    shape.setName("inside");
    // Kept only as far as the outer step goes: its cancel takes "inside" back, which leaves "kept"
    // from the first part.
    hidden.tool().keep();
    hidden.tool().cancel();
    EXPECT_EQ(shape.name(), "kept");
}

TEST(Steps, aDeletedGroupComesBackAsItWas)
{
    Deck hidden = deck().slide().shape("A").shape("B").shape("C");
    Shape* group = ShapeRange({&hidden.shape(1, 1), &hidden.shape(1, 2)}).group();
    ASSERT_TRUE(group);
    group->tags().add("kind", "group");
    // The pointers are remembered, because undo has to revive these very objects and not put equal
    // ones in their place.
    const std::vector<Shape*> members = group->groupItems().shapes();
    const int id = group->id();
    const QByteArray before = hidden.saved();

    hidden.tool().begin();
    ASSERT_EQ(group->remove(), S_OK);
    hidden.tool().commit("delete");
    EXPECT_TRUE(group->isFree());
    // Members become free together with their group, and a free shape refuses edits until the
    // undo.
    EXPECT_TRUE(members[0]->isFree());
    EXPECT_EQ(members[0]->setName("x"), E_FAIL);
    hidden.tool().undo();

    EXPECT_EQ(&hidden.shape(1, 1), group);
    EXPECT_EQ(group->id(), id);
    EXPECT_EQ(group->tags().value("kind"), "group");
    EXPECT_EQ(group->groupItems().shapes(), members);
    EXPECT_EQ(partsOf(hidden.saved()), partsOf(before));
}

TEST(Steps, listenersMayLeaveAndEditInsideACommit)
{
    Deck shown = shownDeck().slide().shape("A");
    Shape& shape = shown.lastShape();
    Listener first(shown.tool());
    Listener second(shown.tool());
    // Leaves the list while it is being told, then makes a whole step inside the outer commit. The
    // first listener hears nothing of that step; the second hears its start and commit before it
    // is told of the outer one.
    first.onCommit = [&] {
        shown.tool().unadvise(&first);
        shown.tool().begin();
        shape.tags().add("numbered", "1");
        shown.tool().commit("inside");
    };

    shown.tool().begin();
    shape.setName("x");
    shown.tool().commit("outside");

    EXPECT_EQ(first.heard, (QStringList{"start", "commit outside"}));
    EXPECT_EQ(second.heard, (QStringList{"start", "start", "commit inside", "commit outside"}));
    // The step made inside the event lies above the one being told, so it is the newest.
    EXPECT_EQ(shown.tool().undoName(), "inside");
}

TEST(Steps, previewsEndBeforeTheUserActs)
{
    Deck shown = shownDeck().slide().shape("A");
    Shape& shape = shown.lastShape();
    TransactionTool& tool = shown.tool();
    tool.begin();
    // The ender is what makes this step a preview, and it has to close the step itself.
    tool.setEnder([&] { tool.cancel(); });
    shape.setName("preview");

    EXPECT_TRUE(tool.readyForUser());
    EXPECT_EQ(shape.name(), "A");

    tool.begin(); // somebody's work: the user has to wait
    EXPECT_FALSE(tool.readyForUser());
    EXPECT_EQ(tool.depth(), 1);
    // Undo refuses while a step is open and leaves that step as it is.
    EXPECT_EQ(tool.undo(), E_FAIL);
    tool.cancel();
}

TEST(Steps, guardsMayOutliveTheirDocument)
{
    _Presentation& presentation = *DocumentCollection::instance().create();
    TransactionTool& tool = presentation.transactionTool();
    tool.begin();
    presentation.slides().item(1)->remove();
    EXPECT_EQ(DocumentCollection::instance().close(presentation), S_OK);

    // Both references are used after the close: calls on the tool fail, and the presentation
    // answers as an empty one.
    EXPECT_EQ(tool.cancel(), E_FAIL);
    EXPECT_EQ(tool.begin(), E_FAIL);
    EXPECT_EQ(presentation.slides().count(), 0);
}

TEST(Steps, savedIsOnlyTheStateThatWasSaved)
{
    Deck hidden = deck().slide().shape("A");
    const auto rename = [&](const char* name) {
        hidden.tool().begin();
        hidden.lastShape().setName(name);
        hidden.tool().commit(name);
    };
    rename("one");
    hidden.presentation().setSaved(true);
    rename("two");
    EXPECT_EQ(hidden.presentation().saved(), 0);
    hidden.tool().undo();
    EXPECT_EQ(hidden.presentation().saved(), -1);
    // Goes back past the marked state, which from here can be reached only by redo.
    hidden.tool().undo();
    EXPECT_EQ(hidden.presentation().saved(), 0);
    rename("three"); // the saved state can't come back
    EXPECT_EQ(hidden.presentation().saved(), 0);
}

TEST(Steps, aCancelledStepLeavesWhatCanBeRedone)
{
    Deck shown = shownDeck().slide().shape("A");
    // Leaves its step open, so the caller decides between commit and cancel.
    const auto addSlide = [&shown] {
        shown.tool().begin();
        shown.slide().picture(plainImage(Qt::red));
    };
    addSlide();
    shown.tool().commit("Slide");
    shown.tool().setSaved(true);
    const auto withSlide = partsOf(shown.saved());
    // The slide and its parts now wait in the redo step, and the saved state with them.
    shown.tool().undo();

    addSlide(); // its parts take the same names
    shown.shape(1, 1).remove();
    EXPECT_FALSE(shown.tool().isSaved());
    // Must take away this step's parts only: the redo that follows brings back the first slide
    // under the same part names.
    shown.tool().cancel();
    ASSERT_EQ(shown.tool().redo(), S_OK);
    EXPECT_TRUE(partsOf(shown.saved()) == withSlide);
    EXPECT_TRUE(shown.tool().isSaved());

    shown.tool().undo();
    addSlide();
    // Committed this time, so the redo step is dropped, and the saved state can no longer be
    // reached.
    shown.tool().commit("Another");
    EXPECT_EQ(shown.tool().redoCount(), 0);
    EXPECT_FALSE(shown.tool().isSaved());
    EXPECT_EQ(shown.reopened().slides().count(), shown.slides().count());
}
