/*
 * Reads a shape's style element into three format references and a font choice with an optional
 * colour, and writes them back. Reading and writing mirror each other, because writing first reads
 * the old element to see whether anything changed.
 */
#include "host/drawing/shapestyle.h"

#include "host/drawing/elements.h"
#include "host/package/journal.h"

namespace drawing
{

namespace
{

// In the order of FontKind, which is cast to and from the index in this list.
constexpr const char* fontNames[] = {"none", "major", "minor"};

}

StyleMatrixReference StyleMatrixReference::read(pugi::xml_node node)
{
    StyleMatrixReference reference;
    reference.index = node.attribute("idx").as_int();
    const pugi::xml_node color = Color::elementIn(node);
    // Kept apart from the colour itself, so that a reference without a colour is written back
    // without one.
    reference.hasColor = !color.empty();
    if (color)
        reference.color = Color::fromElement(color);
    return reference;
}

void StyleMatrixReference::write(pugi::xml_node node) const
{
    node.append_attribute("idx") = index;
    if (hasColor)
        color.appendTo(node);
}

ShapeStyle ShapeStyle::read(pugi::xml_node style)
{
    ShapeStyle result;
    result.m_line = StyleMatrixReference::read(style.child("a:lnRef"));
    result.m_fill = StyleMatrixReference::read(style.child("a:fillRef"));
    result.m_effect = StyleMatrixReference::read(style.child("a:effectRef"));
    const pugi::xml_node font = style.child("a:fontRef");
    result.m_font = static_cast<FontKind>(placeOf(fontNames, font.attribute("idx").value(), 0));
    const pugi::xml_node color = Color::elementIn(font);
    result.m_hasFontColor = !color.empty();
    if (color)
        result.m_fontColor = Color::fromElement(color);
    return result;
}

void ShapeStyle::writeTo(package::Journal& journal, pugi::xml_node shape) const
{
    // An equal style leaves the document and the journal untouched.
    if (const pugi::xml_node old = shape.child("p:style"); old && read(old) == *this)
        return;
    // The new element lives in this document, which must last until replaceElement is done.
    pugi::xml_document built;
    pugi::xml_node style = built.append_child("p:style");
    // The file format prescribes this order of the four children.
    m_line.write(style.append_child("a:lnRef"));
    m_fill.write(style.append_child("a:fillRef"));
    m_effect.write(style.append_child("a:effectRef"));
    pugi::xml_node font = style.append_child("a:fontRef");
    font.append_attribute("idx") = fontNames[static_cast<int>(m_font)];
    if (m_hasFontColor)
        m_fontColor.appendTo(font);
    replaceElement(journal, shape, style);
}

} // namespace drawing
