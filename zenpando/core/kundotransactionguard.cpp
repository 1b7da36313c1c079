/*
 * Ties a transaction to an object: the constructor begins it, finish() ends it, and the destructor
 * finishes what is still open.
 */
#include "zenpando/core/kundotransactionguard.h"

#include "host/document/transactiontool.h"
#include "host/runtime/kxloggerlite.h"

KUndoTransactionGuard::KUndoTransactionGuard(TransactionTool* tool, const QString& name, int option)
    : m_tool(tool)
    , m_name(name)
    , m_option(option)
{
    if (!m_tool)
        return;
    m_alive = m_tool->life();
    m_begun = m_tool->begin(true);
}

KUndoTransactionGuard::~KUndoTransactionGuard()
{
    if (const HRESULT code = finish(); failed(code) && code != E_ABORT)
        KxLoggerLite::writeWarning(QStringLiteral("zenpando"),
                                   QStringLiteral("the step \"%1\" ended with %2").arg(m_name).arg(quint32(code), 0, 16));
}

HRESULT KUndoTransactionGuard::finish()
{
    // Emptied first, so a second call, such as the destructor's, returns S_OK and touches nothing.
    TransactionTool* tool = std::exchange(m_tool, nullptr);
    if (!tool)
        return S_OK;
    if (failed(m_begun))
        return m_begun;
    // The tool may be gone by now, so not even cancel() can be called.
    if (m_alive.expired())
        return E_FAIL;
    if (m_success)
        return tool->commit(m_name, m_option, 0);
    const HRESULT code = tool->cancel();
    return failed(code) ? code : E_ABORT;
}
