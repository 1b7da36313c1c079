/*
 * Runs guards on real decks. Each row of the table is a piece of work, with the number of undo
 * steps and the shape name it must leave behind. The second test finishes guards whose
 * presentation was closed or destroyed, and one that has no tool.
 */
#include "zenpando/core/kundotransactionguard.h"

#include "host/document/application.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

namespace {

QString firstName(const Deck& deck)
{
    return deck.shape(1, 1).name();
}

} // namespace

TEST(KUndoTransactionGuard, leavesOneStepOrNone)
{
    const struct {
        const char* what;
        std::function<void(Deck&)> work;
        int steps;
        const char* name;
    } cases[] = {
        {"committed",
         [](Deck& deck) {
             KUndoTransactionGuard guard(deck.tool(), "A");
             deck.shape(1, 1).setName("b");
             // Only marked here; the destructor commits at the end of the lambda.
             guard.setSuccess();
         },
         1, "b"},
        {"forgotten",
         [](Deck& deck) {
             KUndoTransactionGuard guard(deck.tool(), "A");
             deck.shape(1, 1).setName("b");
             EXPECT_EQ(guard.finish(), E_ABORT);
         },
         0, "a"},
        {"inner committed, outer cancelled",
         [](Deck& deck) {
             // The inner commit reports success, but the outer guard is never marked. Its
             // destructor, which runs last, takes back the inner work too.
             KUndoTransactionGuard outer(deck.tool(), "A");
             KUndoTransactionGuard inner(deck.tool(), "B");
             deck.shape(1, 1).setName("b");
             inner.setSuccess();
             EXPECT_EQ(inner.finish(), S_OK);
         },
         0, "a"},
        {"inner cancelled, outer committed",
         [](Deck& deck) {
             KUndoTransactionGuard outer(deck.tool(), "A");
             deck.shape(1, 1).setName("b");
             {
                 // The end of this block takes back "c" alone, and the outer guard then commits
                 // "b".
                 KUndoTransactionGuard inner(deck.tool(), "B");
                 deck.shape(1, 1).setName("c");
             }
             outer.setSuccess();
         },
         1, "b"},
        {"joins the step before",
         [](Deck& deck) {
             // The first turn finds no step to join and makes the one named "b". The second joins
             // it, so one step is left under the first name, while the shape is called "c".
             for (const char* name : {"b", "c"}) {
                 KUndoTransactionGuard guard(deck.tool(), name, KUndoTransactionGuard::JoinPrevious);
                 deck.shape(1, 1).setName(name);
                 guard.setSuccess();
             }
             EXPECT_EQ(deck.tool().undoName(), "b");
         },
         1, "c"},
        {"no change",
         [](Deck& deck) {
             KUndoTransactionGuard guard(deck.tool(), "A");
             guard.setSuccess();
             // S_FALSE is 1 and not negative: having nothing to commit is no failure.
             EXPECT_EQ(guard.finish(), S_FALSE);
         },
         0, "a"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        Deck source = deck().slide().shape("a");
        // What built the deck is no part of the question.
        Deck tested = source.reopened();
        one.work(tested);
        EXPECT_EQ(tested.tool().undoCount(), one.steps);
        EXPECT_EQ(firstName(tested), one.name);
        // No transaction may be left open, however the guards ended.
        EXPECT_EQ(tested.tool().depth(), 0);
    }
}

TEST(KUndoTransactionGuard, outlivesItsPresentation)
{
    auto presentation = _Presentation::create();
    KUndoTransactionGuard closed(presentation->transactionTool(), "A");
    presentation->close();
    EXPECT_EQ(closed.finish(), E_FAIL);
    // Begun only after the closing, and still safe to finish.
    KUndoTransactionGuard late(presentation->transactionTool(), "A");
    EXPECT_EQ(late.finish(), E_FAIL);

    presentation = _Presentation::create();
    KUndoTransactionGuard gone(presentation->transactionTool(), "A");
    // Destroys the presentation itself while the guard still holds a plain pointer to its tool.
    presentation.reset();
    EXPECT_EQ(gone.finish(), E_FAIL);

    KUndoTransactionGuard none(nullptr, "A");
    EXPECT_EQ(none.finish(), S_OK);
}
