// A shape and its text are coloured in the same way. This is either of them: fill, line, shadow and glow, as shown.
#pragma once

#include "zenpando/document/units/scheme_color_keys.h"

#include "host/document/shape.h"

namespace theme_color
{

enum class Level { Shape = 1, Text = 2 };

class ElementLook
{
public:
    ElementLook(Shape& shape, Level level)
        : m_shape(shape)
        , m_level(level)
    {
    }

    Shape& shape() const { return m_shape; }
    Level level() const { return m_level; }
    bool isNull() const; // of the text of a shape that can have none
    const BEAUTIFYDOCUMENT::SchemeColorKeys& keys() const;

    drawing::Fill fill() const; // mixed for a text of several colours
    drawing::Fill lineFill() const;
    drawing::Effects effects() const;
    HRESULT setFill(const drawing::Fill& fill) const;
    HRESULT setLineFill(const drawing::Fill& fill) const;
    HRESULT setEffects(const drawing::Effects& effects) const;

private:
    Font font() const { return m_shape.textFrame().textRange().font(); }

    Shape& m_shape;
    Level m_level;
};

// Null when there is none.
drawing::Color* shadowColorIn(drawing::Effects& effects);
drawing::Color* glowColorIn(drawing::Effects& effects);

} // namespace theme_color
