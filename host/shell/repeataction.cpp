/*
 * Remembers an action along with the newest step of each open document, and repeats it only while
 * those steps are unchanged, so an edit in one document ends it for all.
 */
#include "host/shell/repeataction.h"

#include "host/document/application.h"

QHash<quint32, quint32> RedoRepeatInfo::stepsOfDocuments()
{
    const DocumentCollection& documents = DocumentCollection::instance();
    QHash<quint32, quint32> steps;
    // Documents without a step are left out, so opening or closing an untouched one doesn't end
    // the repetition.
    for (int i = 0; i < documents.count(); ++i)
        if (_Presentation& document = *documents.item(i); document.transactionTool().topStep() != 0)
            steps.insert(document.id(), document.transactionTool().topStep());
    return steps;
}

void RedoRepeatInfo::registerAction(int kind, const Action& action)
{
    m_kind = kind;
    m_action = action;
    m_steps = stepsOfDocuments();
}

void RedoRepeatInfo::clear()
{
    m_action = nullptr;
}

bool RedoRepeatInfo::canRepeat() const
{
    return m_action && m_steps == stepsOfDocuments();
}

HRESULT RedoRepeatInfo::repeat()
{
    if (!canRepeat())
        return E_FAIL;
    const Action action = m_action; // it may be replaced meanwhile
    return action();
}

RedoRepeatInfo& GetRedoRepeatInfo()
{
    static RedoRepeatInfo last;
    return last;
}
