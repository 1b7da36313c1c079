/*
 * Guards the user's edits: they run only while the document is free, and each inside one step.
 */
#include "host/shell/useredit.h"

#include "host/document/presentation.h"
#include "host/shell/kxapplication.h"

#include <QKeyEvent>

bool isFreeForEdits(_Presentation& presentation)
{
    return presentation.editFlag() != 0 && !(kxApp && kxApp->isLocked()) &&
           presentation.transactionTool().readyForUser();
}

bool editByUser(_Presentation& presentation, const QString& step, const std::function<HRESULT()>& change)
{
    if (!isFreeForEdits(presentation))
        return false;
    UserStep userStep(presentation.transactionTool(), step);
    // Only S_OK counts as done, so a change returning S_FALSE gives false without being an error.
    return userStep.finish(change()) == S_OK;
}

bool asksForUndoOrRedo(const QEvent& event)
{
    // Qt sends this event before a shortcut is handled, and it is a QKeyEvent, which the cast
    // relies on.
    if (event.type() != QEvent::ShortcutOverride)
        return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    return key.matches(QKeySequence::Undo) || key.matches(QKeySequence::Redo);
}
