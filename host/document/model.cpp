/*
 * Tells whether a model's node still stands in its presentation, and reaches the journal and the
 * part through that presentation.
 */
#include "host/document/model.h"

#include "host/document/presentation.h"
#include "host/package/journal.h"

AbstractModel::AbstractModel(_Presentation& presentation, pugi::xml_node node)
    : m_presentation(presentation)
    , m_node(node)
{
}

AbstractModel::~AbstractModel() = default;

bool AbstractModel::isFree() const
{
    if (!m_node)
        return true;
    // The tree is asked at most once per revision of the registry; an edit that doesn't raise it
    // would leave an old answer standing.
    const quint64 now = m_presentation.models().revision();
    if (m_checkedAt != now) {
        m_isFree = !standsInTree();
        m_checkedAt = now;
    }
    return m_isFree;
}

bool AbstractModel::standsInTree() const
{
    const package::Part* part = this->part();
    return part && part->isInForce(m_node);
}

package::Journal& AbstractModel::journal() const
{
    return m_presentation.journal();
}

package::Part* AbstractModel::part() const
{
    return m_node ? m_presentation.package().partOf(m_node) : nullptr;
}
