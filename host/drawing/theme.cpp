/*
 * Turns a theme's XML into numbered lists of formats and answers references into them. Reading
 * keeps the order of the document, since a reference names its format by position. The lookups
 * pick the entry and, for fills, lines and effects, hand it the reference's colour for the
 * placeholder.
 */
#include "host/drawing/theme.h"

namespace drawing
{

namespace
{

constexpr int firstBackground = 1001;

// Lists of formats are counted from 1.
template<class Value>
Value entry(const QVector<Value>& list, int index)
{
    // Index 0 and anything past the end give a default value: of three entries, 3 gives the last
    // one and 4 the default.
    return index >= 1 && index <= list.size() ? list[index - 1] : Value();
}

} // namespace

Fill ThemeBaseStyles::fill(const StyleMatrixReference& reference) const
{
    // Index 1001 becomes 1001 - 1001 + 1 = 1, the first background; smaller ones look among the
    // ordinary fills.
    const Fill fill = reference.index >= firstBackground ? entry(m_backgrounds, reference.index - firstBackground + 1)
                                                         : entry(m_fills, reference.index);
    return fill.withPlaceholder(reference.color);
}

Outline ThemeBaseStyles::outline(const StyleMatrixReference& reference) const
{
    return entry(m_outlines, reference.index).withPlaceholder(reference.color);
}

EffectList ThemeBaseStyles::effectList(const StyleMatrixReference& reference) const
{
    return entry(m_effects, reference.index).effects.withPlaceholder(reference.color);
}

Shape3D ThemeBaseStyles::shape3D(const StyleMatrixReference& reference) const
{
    return entry(m_effects, reference.index).shape;
}

Scene3D ThemeBaseStyles::scene3D(const StyleMatrixReference& reference) const
{
    return entry(m_effects, reference.index).scene;
}

ThemeBaseStyles ThemeBaseStyles::read(pugi::xml_node themeElements, const package::Part* part)
{
    ThemeBaseStyles result;
    if (const pugi::xml_node colors = themeElements.child("a:clrScheme"))
        result.m_colors = ThemeColorScheme::read(colors);
    if (const pugi::xml_node fonts = themeElements.child("a:fontScheme"))
        result.m_fonts = ThemeFontScheme::read(fonts);

    // Without this node the lists stay empty, and lookups in them give defaults.
    const pugi::xml_node formats = themeElements.child("a:fmtScheme");
    result.setName(QString::fromUtf8(formats.attribute("name").value()));
    for (const pugi::xml_node fill : formats.child("a:fillStyleLst").children())
        result.m_fills.append(Fill::fromElement(fill, part));
    for (const pugi::xml_node fill : formats.child("a:bgFillStyleLst").children())
        result.m_backgrounds.append(Fill::fromElement(fill, part));
    for (const pugi::xml_node line : formats.child("a:lnStyleLst").children("a:ln"))
        result.m_outlines.append(Outline::fromElement(line, part));
    // A style that lacks effects or 3D settings is still appended, with defaults in their place,
    // or the styles after it would move to a wrong number.
    for (const pugi::xml_node style : formats.child("a:effectStyleLst").children("a:effectStyle"))
        result.m_effects.append({EffectList::readFrom(style).value_or(EffectList()),
                                 Shape3D::readFrom(style).value_or(Shape3D()),
                                 Scene3D::readFrom(style).value_or(Scene3D())});
    return result;
}

} // namespace drawing
