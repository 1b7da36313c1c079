/*
 * Groups the journal's edits into named steps and moves the journal back and forth along them.
 * Steps can be nested, but only the outermost one becomes an undo step; change runs a single edit,
 * takes it back on failure and, with no step open, joins it to the step before. A step is little
 * more than two journal positions, so the undo and redo lists, the saved mark and the journal have
 * to move together. Listeners hear of steps through the presentation's tellLater.
 */
#include "host/document/transactiontool.h"

#include "host/base/sinklist.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/package/journal.h"
#include "host/runtime/kxloggerlite.h"

#include <new>

using Position = package::Journal::Position;

namespace
{

constexpr size_t maxUndoSteps = 100;
// Marks a saved state that can't be reached any more; no current position equals it, so isSaved
// answers false.
constexpr Position nowhere = -1;

void noteTakenBack(const char* why)
{
    KxLoggerLite::writeError(QStringLiteral("document"),
                             QStringLiteral("an edit was taken back: ") + QLatin1String(why));
}

// Undo takes the journal to begin and restores the selection before; redo goes to end and restores
// the one after.
struct DoneStep {
    quint32 id = 0;
    QString name;
    Position begin = 0;
    Position end = 0;
    SelectionState before;
    SelectionState after;
};

} // namespace

// A step still open. begin and journalEnd together tell noteEdits whether anything was written
// since; a step with an ender counts as a preview.
struct TransactionTool::Step {
    Position begin = 0;
    Position journalEnd = 0;
    SelectionState before;
    std::function<void()> ender;
};

struct TransactionTool::Private {
    _Presentation& presentation;
    std::vector<Step> open;
    std::deque<DoneStep> undo;
    std::vector<DoneStep> redo; // the next one last
    SinkList<ITransactionEvent> sinks;
    Position savedAt = 0;
    Position savedAside = nowhere; // a saved state among the steps that wait aside
    bool isRedoAside = false;
    quint32 stepNumber = 0;
    quint32 lastStepId = 0;
    int changes = 0; // running calls of "change"
    // Mirrors the flag in the journal, so that change can put back what it found.
    bool recordsTags = false;
    bool isClosed = false;
    // Handed out as a weak pointer that expires with this object, so its holders can tell whether
    // the tool still exists.
    std::shared_ptr<const void> life = std::make_shared<char>();

    package::Journal& journal() const { return presentation.journal(); }
    SelectionState selection() const { return presentation.selection().state(); }

    void recordTags(bool on)
    {
        recordsTags = on;
        journal().setRecordTags(on);
    }

    // New edits end what could be redone, and with it a saved state that lay there.
    void noteEdits(Position begin, Position journalEnd)
    {
        // The position alone is not enough. If it was 10 with redo up to 15, an inner edit that
        // was taken back leaves it at 10 again, but the end is now 10 too and the redo steps are
        // gone.
        if (journal().position() == begin && journal().end() == journalEnd)
            return;
        if (!isRedoAside)
            redo.clear();
        // A save at 12, then an undo to 10 and new edits up to 12 would otherwise look saved,
        // though the content is another.
        if (savedAt > begin)
            savedAt = nowhere;
    }

    // An outermost step that leaves no edits, as a preview or a cancelled one, doesn't cost the user his redo steps.
    void setRedoAside()
    {
        isRedoAside = true;
        journal().setRedoAside();
        // Only a saved state ahead of the current position waits aside with the redo steps; one at
        // or behind it stays valid as it is.
        savedAside = savedAt > journal().position() ? std::exchange(savedAt, nowhere) : nowhere;
    }

    // Ends what setRedoAside began, once the outermost step is over. Until then noteEdits spares
    // the redo list, because only now is it known whether any edits remain.
    void settleRedo(bool hasEdits)
    {
        isRedoAside = false;
        if (hasEdits) {
            journal().dropRedoAside();
            redo.clear();
            return;
        }
        journal().takeRedoBack();
        if (savedAside != nowhere)
            savedAt = savedAside;
    }

    void takeBackTo(Position begin)
    {
        if (journal().position() == begin)
            return;
        journal().undoTo(begin);
        // What was taken back must not be redone.
        journal().dropRedo();
        // Steps committed inside a change that then fails end beyond its begin, and they go with
        // it.
        while (!undo.empty() && undo.back().end > begin)
            undo.pop_back();
    }

    // Edits that make no step of their own belong to the one before; without one they are there for good.
    void joinPrevious()
    {
        if (undo.empty()) {
            journal().dropUndoBefore(journal().position());
            return;
        }
        undo.back().end = journal().position();
        undo.back().after = selection();
    }

    void add(const QString& name, const Step& step)
    {
        // Steps follow each other without a gap. If the last one ended at 12 and this one opened
        // at 14, it is stored from 12, so undoing it lands exactly on the end of the one before.
        const Position begin = undo.empty() ? step.begin : undo.back().end;
        undo.push_back({++lastStepId, name, begin, journal().position(), step.before, selection()});
        if (undo.size() <= maxUndoSteps)
            return;
        // The 101st step pushes out the oldest, and the journal forgets the edits before the one
        // that is now first.
        undo.pop_front();
        journal().dropUndoBefore(undo.front().begin);
    }

    void tell(std::function<void(ITransactionEvent&)> notice)
    {
        // The listeners are gone through when the notice runs, not when it is handed over.
        presentation.tellLater(
            [this, notice = std::move(notice)] { sinks.forEach([&](ITransactionEvent* sink) { notice(*sink); }); });
    }
};

TransactionTool::TransactionTool(_Presentation& presentation)
    : d(new Private{presentation})
{
}

TransactionTool::~TransactionTool() = default;

HRESULT TransactionTool::begin(bool)
{
    if (d->isClosed)
        return E_FAIL;
    // Only the outermost step moves the redo steps aside, and it does so before the journal's end
    // is noted below, so that the note fits the state the step starts from.
    if (d->open.empty())
        d->setRedoAside();
    d->open.push_back({d->journal().position(), d->journal().end(), d->selection(), {}});
    if (d->open.size() > 1)
        return S_OK;
    // Nested steps have returned by now: they neither raise the number nor reach the listeners.
    ++d->stepNumber;
    d->recordTags(true);
    d->tell([](ITransactionEvent& sink) { sink.start(); });
    return S_OK;
}

HRESULT TransactionTool::commit(const QString& name, int option, int)
{
    if (d->isClosed || d->open.empty())
        return E_FAIL;
    const Step step = std::move(d->open.back());
    d->open.pop_back();
    d->noteEdits(step.begin, step.journalEnd);
    const bool hasEdits = d->journal().position() != step.begin;
    // The edits of a nested step simply stay part of the one around it, and its name is dropped.
    if (!d->open.empty())
        return hasEdits ? S_OK : S_FALSE;

    d->settleRedo(hasEdits);
    // Inside a running change tags must go on being recorded.
    d->recordTags(d->changes > 0);
    if (!hasEdits)
        return S_FALSE;
    // With no step to join, the edits get one of their own and can still be undone.
    if (option == JoinPrevious && !d->undo.empty())
        d->joinPrevious();
    else
        d->add(name, step);
    d->tell([name](ITransactionEvent& sink) { sink.commit(name); });
    return S_OK;
}

HRESULT TransactionTool::cancel()
{
    if (d->isClosed || d->open.empty())
        return E_FAIL;
    const Step step = std::move(d->open.back());
    d->open.pop_back();
    // This has to come before the edits are taken back. Afterwards the position equals begin
    // again, and a save made inside the step could keep its mark.
    d->noteEdits(step.begin, step.journalEnd);
    d->takeBackTo(step.begin);
    if (d->open.empty()) {
        d->settleRedo(false);
        d->recordTags(d->changes > 0);
    }
    d->presentation.selection().restore(step.before);
    d->presentation.tellChanged();
    return S_OK;
}

HRESULT TransactionTool::keep()
{
    if (d->isClosed || d->open.empty())
        return E_FAIL;
    // Works as commit does, but the edits go to the step before instead of making one, and the
    // listeners aren't told of a commit.
    const Step step = std::move(d->open.back());
    d->open.pop_back();
    d->noteEdits(step.begin, step.journalEnd);
    const bool hasEdits = d->journal().position() != step.begin;
    if (d->open.empty()) {
        d->settleRedo(hasEdits);
        d->recordTags(d->changes > 0);
        if (hasEdits)
            d->joinPrevious();
    }
    return hasEdits ? S_OK : S_FALSE;
}

HRESULT TransactionTool::undo(int count)
{
    if (count < 0)
        return redo(-count);
    // Open steps and running changes hold journal positions that moving along the journal would
    // invalidate.
    if (d->isClosed || !d->open.empty() || d->changes > 0)
        return E_FAIL;
    int done = 0;
    SelectionState before;
    // Asking for more steps than there are undoes those there are. The last round leaves the
    // selection from before the oldest of them, and each step goes to the end of redo, where redo
    // takes its next one.
    for (; done < count && !d->undo.empty(); ++done) {
        DoneStep step = std::move(d->undo.back());
        d->undo.pop_back();
        d->journal().undoTo(step.begin);
        before = step.before;
        d->redo.push_back(std::move(step));
    }
    if (done == 0)
        return S_FALSE;
    d->presentation.selection().restore(before);
    d->presentation.tellChanged();
    d->tell([done](ITransactionEvent& sink) { sink.undo(done); });
    return S_OK;
}

HRESULT TransactionTool::redo(int count)
{
    if (count < 0)
        return undo(-count);
    if (d->isClosed || !d->open.empty() || d->changes > 0)
        return E_FAIL;
    int done = 0;
    for (; done < count && !d->redo.empty(); ++done) {
        DoneStep step = std::move(d->redo.back());
        d->redo.pop_back();
        d->journal().redoTo(step.end);
        d->undo.push_back(std::move(step));
    }
    if (done == 0)
        return S_FALSE;
    d->presentation.selection().restore(d->undo.back().after);
    d->presentation.tellChanged();
    // Listeners learn of a redo as a negative undo: two steps redone arrive as -2.
    d->tell([done](ITransactionEvent& sink) { sink.undo(-done); });
    return S_OK;
}

int TransactionTool::undoCount() const
{
    return int(d->undo.size());
}

int TransactionTool::redoCount() const
{
    return int(d->redo.size());
}

quint32 TransactionTool::topStep() const
{
    // Ids start at 1, so 0 stands for no step.
    return d->undo.empty() ? 0 : d->undo.back().id;
}

QString TransactionTool::undoName() const
{
    return d->undo.empty() ? QString() : d->undo.back().name;
}

QString TransactionTool::redoName() const
{
    return d->redo.empty() ? QString() : d->redo.back().name;
}

int TransactionTool::depth() const
{
    return int(d->open.size());
}

quint32 TransactionTool::stepNumber() const
{
    return d->stepNumber;
}

void TransactionTool::setEnder(std::function<void()> ender)
{
    // The ender goes to the innermost open step; with none open it is dropped.
    if (!d->open.empty())
        d->open.back().ender = std::move(ender);
}

bool TransactionTool::isPreviewing() const
{
    return std::any_of(d->open.begin(), d->open.end(), [](const Step& step) { return bool(step.ender); });
}

bool TransactionTool::readyForUser()
{
    while (!d->open.empty()) {
        const size_t depth = d->open.size();
        // Taken out before the call, since the ender is expected to close its step and would
        // otherwise be destroyed while it runs. A step without one can't be ended from here, so
        // the answer is false, though steps inside it may already be closed.
        const std::function<void()> ender = std::exchange(d->open.back().ender, {});
        if (!ender)
            return false;
        ender();
        if (d->open.size() >= depth)
            cancel(); // its owner forgot to
    }
    return !d->isClosed;
}

HRESULT TransactionTool::advise(ITransactionEvent* sink, int)
{
    if (!sink)
        return E_POINTER;
    return d->sinks.add(sink) ? S_OK : S_FALSE;
}

HRESULT TransactionTool::unadvise(ITransactionEvent* sink)
{
    return d->sinks.remove(sink) ? S_OK : S_FALSE;
}

HRESULT TransactionTool::change(const std::function<HRESULT()>& edit)
{
    if (d->isClosed)
        return E_FAIL;
    const Position begin = d->journal().position();
    const Position journalEnd = d->journal().end();
    // Changes can be nested, so the inner one has to leave the flag as the outer one set it.
    const bool recordedTags = d->recordsTags;
    const bool isOutermost = d->changes == 0;
    d->recordTags(true);
    ++d->changes;

    HRESULT code = E_FAIL;
    try {
        code = edit();
        // Runs inside the try, so that a refusal here also fails the change and takes back the
        // whole edit.
        if (isOutermost && succeeded(code))
            d->presentation.finishChange(d->journal().position() != begin);
    } catch (const package::EditRefused&) {
        noteTakenBack("it can't be written there");
        code = E_FAIL;
    } catch (const std::bad_alloc&) {
        noteTakenBack("not enough memory");
        code = E_FAIL;
    }

    --d->changes;
    // The edit itself may have closed the tool, and then there are no lists left to settle.
    if (d->isClosed)
        return E_FAIL;
    // As in cancel, this looks at the edits while they are still there.
    d->noteEdits(begin, journalEnd);
    if (failed(code))
        d->takeBackTo(begin);
    d->recordTags(recordedTags);
    const bool hasEdits = d->journal().position() != begin;
    // Within an open step the edits belong to that step, and an inner change leaves the joining to
    // the outermost one.
    if (isOutermost && d->open.empty() && hasEdits)
        d->joinPrevious();
    // A failed change is told as well, because the document passed through other states before it
    // was taken back.
    if (isOutermost && (hasEdits || failed(code)))
        d->presentation.tellChanged();
    return code;
}

HRESULT TransactionTool::changeTags(const std::function<HRESULT()>& edit)
{
    if (d->isClosed)
        return E_FAIL;
    // Recording is on inside a step or a running change, and the tags then share its fate.
    // Otherwise the edit runs without positions noted, and a refusal takes nothing back.
    if (d->recordsTags)
        return change(edit);
    try {
        return edit();
    } catch (const package::EditRefused&) {
        noteTakenBack("its tags can't be written there");
        return E_FAIL;
    }
}

bool TransactionTool::isSaved() const
{
    // A closed tool counts as saved, and setSaved no longer has an effect on it.
    return d->isClosed || d->savedAt == d->journal().position();
}

void TransactionTool::setSaved(bool saved)
{
    if (d->isClosed)
        return;
    d->savedAt = saved ? d->journal().position() : nowhere;
    d->savedAside = nowhere;
}

void TransactionTool::close()
{
    // The steps have to go before isClosed is set: cancel refuses on a closed tool, and this loop
    // would never end.
    while (!d->open.empty())
        cancel();
    d->undo.clear();
    d->redo.clear();
    d->isClosed = true;
}

UserStep::UserStep(TransactionTool& tool, const QString& name)
    : m_tool(&tool)
    , m_name(name)
{
    // Without a step of its own the object must not cancel one that belongs to somebody else.
    if (failed(tool.begin()))
        m_tool = nullptr;
}

UserStep::~UserStep()
{
    if (m_tool)
        m_tool->cancel();
}

HRESULT UserStep::finish(HRESULT result)
{
    // Letting go of the tool first keeps the destructor from cancelling a second time, and makes
    // another finish answer E_FAIL.
    TransactionTool* tool = std::exchange(m_tool, nullptr);
    if (!tool)
        return E_FAIL;
    if (failed(result)) {
        tool->cancel();
        return result;
    }
    const HRESULT code = tool->commit(m_name);
    // S_FALSE from commit, for a step without edits, is no failure, so the caller's own result is
    // passed on.
    return failed(code) ? code : result;
}

std::weak_ptr<const void> TransactionTool::life() const
{
    return d->life;
}
