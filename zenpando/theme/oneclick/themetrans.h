// One named step that stays open over the turns of a theme change. Left open, it is taken back with this object.
#pragma once

#include <QString>

#include <memory>

class KUndoTransactionGuard;
class TransactionTool;
class _Presentation;

namespace slide_theme
{

class ThemeTrans
{
public:
    explicit ThemeTrans(_Presentation* presentation = nullptr); // without one no call has an effect on a document
    ~ThemeTrans();

    void begin(const QString& name, int option = 0); // a step that is still open is taken back
    void commit();
    bool rollback(); // was one open?

    bool isOpen() const { return m_guard != nullptr; }
    bool isCommitted() const { return m_committed; }

private:
    TransactionTool* m_transactionTool = nullptr;
    std::weak_ptr<const void> m_alive;
    std::unique_ptr<KUndoTransactionGuard> m_guard;
    bool m_committed = false;
};

} // namespace slide_theme
