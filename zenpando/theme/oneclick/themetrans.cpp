/*
 * Holds an undo step open between calls by keeping its guard: commit marks the guard as successful
 * before it is destroyed, and rollback destroys it without the mark.
 */
#include "zenpando/theme/oneclick/themetrans.h"

#include "host/document/presentation.h"
#include "zenpando/core/kundotransactionguard.h"

namespace slide_theme
{

ThemeTrans::ThemeTrans(_Presentation* presentation)
{
    if (!presentation)
        return;
    m_transactionTool = &presentation->transactionTool();
    m_alive = m_transactionTool->life();
}

ThemeTrans::~ThemeTrans() = default;

void ThemeTrans::begin(const QString& name, int option)
{
    rollback(); // first: the tool always ends its innermost step
    // The tool belongs to the presentation; once its life has expired, the guard gets null in
    // place of a dangling pointer.
    m_guard = std::make_unique<KUndoTransactionGuard>(m_alive.expired() ? nullptr : m_transactionTool, name, option);
}

void ThemeTrans::commit()
{
    if (!m_guard)
        return;
    m_guard->setSuccess();
    m_committed = true;
    m_guard.reset();
}

bool ThemeTrans::rollback()
{
    return std::exchange(m_guard, nullptr) != nullptr;
}

} // namespace slide_theme
