#include "host/document/model.h"

#include "host/document/presentation.h"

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
    pugi::xml_node top = m_node;
    while (top.parent().type() == pugi::node_element)
        top = top.parent();
    const package::Part* part = this->part();
    // What an edit removed waits beside the document element.
    return !part || part->isDeleted() || part->root() != top;
}

package::Journal& AbstractModel::journal() const
{
    return m_presentation.journal();
}

package::Part* AbstractModel::part() const
{
    return m_node ? m_presentation.package().partOf(m_node) : nullptr;
}
