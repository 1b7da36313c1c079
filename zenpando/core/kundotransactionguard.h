// One named step of a presentation, for the life of this object. Lives on the stack, or with an owner for minutes.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <memory>

class TransactionTool;

class KUndoTransactionGuard
{
public:
    enum Option { OwnStep = 0, JoinPrevious = 2 };

    // Begins at once. Without a tool the guard does nothing, ever. Whoever replaces a guard finishes the old one first.
    KUndoTransactionGuard(TransactionTool* tool, const QString& name, int option = OwnStep);
    KUndoTransactionGuard(TransactionTool& tool, const QString& name, int option = OwnStep)
        : KUndoTransactionGuard(&tool, name, option)
    {
    }
    ~KUndoTransactionGuard();
    KUndoTransactionGuard(const KUndoTransactionGuard&) = delete;
    KUndoTransactionGuard& operator=(const KUndoTransactionGuard&) = delete;

    void setSuccess(bool success = true) { m_success = success; }
    // Commits what was marked, takes back all else. S_OK: there is a step now. 1: there was nothing to commit. E_ABORT: it
    // was taken back, as it wasn't marked. Negative also when the step could not begin, as in a closed presentation.
    // Later calls do nothing.
    HRESULT finish();

private:
    TransactionTool* m_tool;
    std::weak_ptr<const void> m_alive; // the presentation may go first
    HRESULT m_begun = S_OK;
    QString m_name;
    int m_option;
    bool m_success = false;
};
