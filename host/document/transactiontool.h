// Steps, undo and redo of one presentation. Steps are addressed as "the innermost", never by handle.
#pragma once

#include "host/base/result.h"
#include "host/document/selectionstate.h"

#include <QString>

#include <functional>
#include <memory>
#include <vector>

class _Presentation;

class ITransactionEvent
{
public:
    virtual ~ITransactionEvent() = default;
    virtual void start() {}
    virtual void commit(const QString& name) { Q_UNUSED(name) }
    virtual void undo(int steps) { Q_UNUSED(steps) } // redo: negative
};

class TransactionTool
{
public:
    explicit TransactionTool(_Presentation& presentation);
    ~TransactionTool();

    enum Option { OwnStep = 0, JoinPrevious = 2 };

    HRESULT begin(bool flag = false);                                          // the flag has no effect
    HRESULT commit(const QString& name, int option = OwnStep, int unused = 0); // 1: nothing was changed
    HRESULT cancel();
    HRESULT keep(); // closes the innermost step, its edits stay and make no step of their own

    HRESULT undo(int count = 1); // 1: there was none. Negative: redo
    HRESULT redo(int count = 1);
    int undoCount() const;
    int redoCount() const;
    quint32 topStep() const;  // tells the newest undo step from all others, ever; 0 without one
    QString undoName() const; // for the host's own menus
    QString redoName() const;

    int depth() const;          // open steps
    quint32 stepNumber() const; // of the newest outermost step; from 1
    // Makes the innermost step a preview: the host calls the ender before a user's action, and the ender cancels.
    void setEnder(std::function<void()> ender);
    bool isPreviewing() const; // a step with an ender is open
    // Ends all previews. False when another open step forbids the user's action.
    bool readyForUser();

    HRESULT advise(ITransactionEvent* sink, int unused = 0);
    HRESULT unadvise(ITransactionEvent* sink);

    // Runs an edit that happens wholly or not at all, inside the open step or (outside one) joined to the
    // previous step. Every public change of the object model stands inside one; they nest.
    HRESULT change(const std::function<HRESULT()>& edit);
    // The same for tags, which leave no trace in the steps when written outside of one.
    HRESULT changeTags(const std::function<HRESULT()>& edit);

    bool isSaved() const; // in the state that was last opened, saved or marked so
    void setSaved(bool saved);
    void close();                           // cancels what is open; all calls fail from now on
    std::weak_ptr<const void> life() const; // for those who may outlive the presentation

private:
    friend class _Presentation;
    struct Step;
    struct Private;
    std::unique_ptr<Private> d;
};

// Opens a step for the host's own edits; commits when told that all went well, cancels otherwise.
class UserStep
{
public:
    UserStep(TransactionTool& tool, const QString& name);
    ~UserStep();
    HRESULT finish(HRESULT result); // commits on success; answers the result

private:
    TransactionTool* m_tool;
    QString m_name;
};
