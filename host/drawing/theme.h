// A theme's content as a value, and the interface through which everything painted asks for it.
#pragma once

#include "host/drawing/effects.h"
#include "host/drawing/outline.h"
#include "host/drawing/scheme.h"
#include "host/drawing/shapestyle.h"

#include <optional>

namespace drawing
{

// Schemes and format lists. A slide's or layout's own one may hold the colour scheme alone.
class ThemeBaseStyles : public SchemeBase
{
public:
    const std::optional<ThemeColorScheme>& colorScheme() const { return m_colors; }
    const std::optional<ThemeFontScheme>& fontScheme() const { return m_fonts; }
    void setColorScheme(const std::optional<ThemeColorScheme>& scheme) { m_colors = scheme; }
    void setFontScheme(const std::optional<ThemeFontScheme>& scheme) { m_fonts = scheme; }

    // Entries of the format lists in the reference's colour. Index 0 and unknown ones give "none".
    Fill fill(const StyleMatrixReference& reference) const;
    Outline outline(const StyleMatrixReference& reference) const;
    EffectList effectList(const StyleMatrixReference& reference) const;
    Shape3D shape3D(const StyleMatrixReference& reference) const;
    Scene3D scene3D(const StyleMatrixReference& reference) const;

    bool operator==(const ThemeBaseStyles&) const = default;

    static ThemeBaseStyles read(pugi::xml_node themeElements, const package::Part* part); // or "a:themeOverride"

private:
    struct EffectStyle {
        EffectList effects;
        Shape3D shape;
        Scene3D scene;
        bool operator==(const EffectStyle&) const = default;
    };

    std::optional<ThemeColorScheme> m_colors;
    std::optional<ThemeFontScheme> m_fonts;
    QVector<Fill> m_fills;
    QVector<Fill> m_backgrounds;
    QVector<Outline> m_outlines;
    QVector<EffectStyle> m_effects;
};

// The theme as one slide, layout or master sees it. One painting may be given another one.
// Pointers are null when there is no theme, and hold until the next edit.
class IThemeAgent
{
public:
    virtual ~IThemeAgent() = default;

    virtual Fill fill(const StyleMatrixReference& reference) const = 0;
    virtual Outline outline(const StyleMatrixReference& reference) const = 0;
    virtual EffectList effectList(const StyleMatrixReference& reference) const = 0;
    virtual Shape3D shape3D(const StyleMatrixReference& reference) const = 0;
    virtual Scene3D scene3D(const StyleMatrixReference& reference) const = 0;
    virtual SchemeColorInterpreter interpreter() const = 0;
    virtual const ThemeColorScheme* colorScheme() const = 0;
    virtual const ThemeFontScheme* fontScheme() const = 0;
    virtual const ThemeBaseStyles* baseStyles() const = 0;
    virtual SchemeColorMapping colorMapping() const = 0;
};

} // namespace drawing
