/*
 * Keeps parameters and a switch for each kind of command, and settles which kinds give way or come
 * along when one is given its parameters.
 */
#include "zenpando/fulltext/engine/commandplan.h"

#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"

using Command = KxFullTextBeautifyCommand;

void CommandPlan::setPlanParameters(int kind, const QVariantMap& parameters)
{
    if (parameters.isEmpty())
        return;
    m_parameters.insert(kind, parameters);
    enableKind(kind);
    if (kind == Command::ChangeSkin) {
        removeKind(Command::ChangeFont);
        removeKind(Command::ChangeColor);
    } else if (kind == Command::TidyLayout) {
        for (const int other : {Command::ChangeSkin, Command::ChangeFont, Command::ChangeColor})
            enableKind(other);
    }
}

void CommandPlan::disableAllKinds()
{
    // The parameters stay, so enable() can switch a kind on again.
    m_enabled.clear();
}

void CommandPlan::removeKind(int kind)
{
    m_parameters.remove(kind);
    m_enabled.remove(kind);
}

void CommandPlan::enable(int kind, bool enabled)
{
    // A kind without parameters has nothing to run with and is passed over.
    if (m_parameters.contains(kind))
        m_enabled.insert(kind, enabled);
}
