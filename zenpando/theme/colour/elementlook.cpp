/*
 * Sends every read and write either to the shape or to the font of its whole text, depending on
 * the level given at construction. It holds a reference, so the shape must outlive it. The getters
 * return copies: to change a shadow or glow, read the effects, change the colour through the
 * pointer found in them, and hand them to setEffects.
 */
#include "zenpando/theme/colour/elementlook.h"

namespace theme_color
{

bool ElementLook::isNull() const
{
    return m_shape.isFree() || (m_level == Level::Text && m_shape.hasTextFrame() != TriTrue);
}

const BEAUTIFYDOCUMENT::SchemeColorKeys& ElementLook::keys() const
{
    return m_level == Level::Shape ? BEAUTIFYDOCUMENT::shapeColorKeys : BEAUTIFYDOCUMENT::textColorKeys;
}

drawing::Fill ElementLook::fill() const
{
    return m_level == Level::Shape ? m_shape.fill() : font().fill();
}

drawing::Fill ElementLook::lineFill() const
{
    // A line that states no fill counts as an empty fill.
    return (m_level == Level::Shape ? m_shape.line() : font().line()).fill().value_or(drawing::Fill());
}

drawing::Effects ElementLook::effects() const
{
    return m_level == Level::Shape ? m_shape.effects() : font().effects();
}

HRESULT ElementLook::setFill(const drawing::Fill& fill) const
{
    return m_level == Level::Shape ? m_shape.setFill(fill) : font().setFill(fill);
}

HRESULT ElementLook::setLineFill(const drawing::Fill& fill) const
{
    // An equal fill is not written again.
    if (fill == lineFill())
        return S_OK;
    // The whole outline is read and only its fill replaced, so its other properties stay.
    drawing::Outline line = m_level == Level::Shape ? m_shape.line() : font().line();
    line.setFill(fill);
    return m_level == Level::Shape ? m_shape.setLine(line) : font().setLine(line);
}

HRESULT ElementLook::setEffects(const drawing::Effects& effects) const
{
    return m_level == Level::Shape ? m_shape.setEffects(effects) : font().setEffects(effects);
}

drawing::Color* shadowColorIn(drawing::Effects& effects)
{
    // Only the first shadow found is returned, in the order outer, inner, preset.
    if (effects.outerShadow)
        return &effects.outerShadow->color;
    if (effects.innerShadow)
        return &effects.innerShadow->color;
    return effects.presetShadow ? &effects.presetShadow->color : nullptr;
}

drawing::Color* glowColorIn(drawing::Effects& effects)
{
    return effects.glow ? &effects.glow->color : nullptr;
}

} // namespace theme_color
