// Which entries of the theme's format lists a shape uses, and in which colours.
#pragma once

#include "host/drawing/color.h"

namespace package
{
class Journal;
} // namespace package

namespace drawing
{

struct StyleMatrixReference {
    int index = 0; // from 1; 0 none; fills from 1001 are those for backgrounds
    Color color;
    bool hasColor = false;

    StyleMatrixReference() = default;
    StyleMatrixReference(int index, const Color& color)
        : index(index)
        , color(color)
        , hasColor(true)
    {
    }
    bool isEqual(const StyleMatrixReference& other) const { return *this == other; }
    bool operator==(const StyleMatrixReference&) const = default;

    static StyleMatrixReference read(pugi::xml_node node); // "a:fillRef", "p:bgRef" ...
    void write(pugi::xml_node node) const;                 // an empty element of a plain tree
};

class ShapeStyle
{
public:
    enum class FontKind { None, Major, Minor };

    const StyleMatrixReference& fillReference() const { return m_fill; }
    const StyleMatrixReference& lineReference() const { return m_line; }
    const StyleMatrixReference& effectReference() const { return m_effect; }
    void setFillReference(const StyleMatrixReference& reference) { m_fill = reference; }
    void setLineReference(const StyleMatrixReference& reference) { m_line = reference; }
    void setEffectReference(const StyleMatrixReference& reference) { m_effect = reference; }
    const Color& lineRefColor() const { return m_line.color; }

    FontKind fontKind() const { return m_font; }
    bool hasFontColor() const { return m_hasFontColor; }
    const Color& fontColor() const { return m_fontColor; }

    bool operator==(const ShapeStyle&) const = default;

    static ShapeStyle read(pugi::xml_node style);                        // "p:style"
    void writeTo(package::Journal& journal, pugi::xml_node shape) const; // the shape's element

private:
    StyleMatrixReference m_line;
    StyleMatrixReference m_fill;
    StyleMatrixReference m_effect;
    FontKind m_font = FontKind::None;
    bool m_hasFontColor = false;
    Color m_fontColor;
};

} // namespace drawing
