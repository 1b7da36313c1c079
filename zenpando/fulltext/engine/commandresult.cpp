/*
 * Holds how far a slide's commands are, in an array indexed by kind, and sums it up for the slide
 * as a whole. The pending ids are kept apart from these states, and only the question whether a
 * layout is ready looks at them.
 */
#include "zenpando/fulltext/engine/commandresult.h"

#include <algorithm>

CommandResult::CommandResult(int slideIndex)
    : m_slideIndex(slideIndex)
{
}

CommandResult::Status CommandResult::status(int kind) const
{
    return kind >= 0 && kind < int(m_statuses.size()) ? m_statuses[kind] : NoCommand;
}

void CommandResult::setStatus(int kind, Status status)
{
    if (kind >= 0 && kind < int(m_statuses.size()))
        m_statuses[kind] = status;
}

bool CommandResult::allReady() const
{
    // A match or a preparation that failed counts as ready, too, so it doesn't hold up the slide.
    return std::ranges::none_of(m_statuses, [](Status one) { return one == Waiting || one == Downloading; });
}

bool CommandResult::allEnded() const
{
    return std::ranges::all_of(m_statuses, [](Status one) { return one == NoCommand || isFinal(one); });
}

CommandResult::Status CommandResult::overallStatus() const
{
    // Without any command this is Failed, too.
    return std::ranges::count(m_statuses, Applied) > 0 ? Applied : Failed;
}

void CommandResult::addPendingId(const QString& id)
{
    if (!m_pendingIds.contains(id))
        m_pendingIds.append(id);
}

void CommandResult::removePendingId(int id)
{
    m_pendingIds.removeAll(QString::number(id));
}

bool CommandResult::isLayoutReady() const
{
    return !layoutTemplateFile.isEmpty() && (!m_waitsForIds || m_pendingIds.isEmpty());
}

void rebaseUnitKeys(CommandResult::ShapePairing& pairing, int slideId)
{
    // With slideId 300, "256*7" becomes "300*7"; a key without "*", or with nothing before it,
    // stays.
    for (FeatureResult::UidPairs* pairs : {&pairing.units, &pairing.extras})
        for (auto& [unit, partner] : *pairs)
            if (const int end = unit.indexOf(QLatin1Char('*')); end > 0)
                unit.replace(0, end, QString::number(slideId));
}
