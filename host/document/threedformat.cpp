/*
 * Reads and writes the 3D settings below the element that holder picks for the shape or its text
 * frame. It is looked up at each use; where it is null, setValue fails with E_FAIL before any
 * change begins.
 */
#include "host/document/threedformat.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/package/journal.h"

pugi::xml_node ThreeDFormat::holder() const
{
    if (m_shape.isFree())
        return {};
    const pugi::xml_node node = m_shape.node();
    if (m_of == OfTextFrame)
        return node.child("p:txBody").child("a:bodyPr");
    // Only a shape whose properties are its own "p:spPr" qualifies; where they lie in another
    // element, the answer is null.
    return shapenode::properties(node) == node.child("p:spPr") ? node.child("p:spPr") : pugi::xml_node();
}

std::optional<drawing::Shape3D> ThreeDFormat::value() const
{
    return drawing::Shape3D::readFrom(holder());
}

HRESULT ThreeDFormat::setValue(const drawing::Shape3D& value)
{
    if (!holder())
        return E_FAIL;
    return m_shape.presentation().transactionTool().change([&] {
        m_shape.journal().removeChildren(holder(), {"a:flatTx"}); // the format allows one of the two
        value.writeTo(m_shape.journal(), holder());
        return S_OK;
    });
}
