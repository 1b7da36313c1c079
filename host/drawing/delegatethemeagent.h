// Stands before another agent, which outlives it, and passes every question on. To be derived from.
#pragma once

#include "host/drawing/theme.h"

namespace drawing
{

// Answers each question by asking the source, so a derived class overrides just the answers it
// wants to change. An override reaches only those who ask this object: a forwarded call runs on
// the source, which uses its own answers. Overriding interpreter() therefore leaves what fill()
// returns as it was.
class DelegateThemeAgent : public IThemeAgent
{
public:
    explicit DelegateThemeAgent(const IThemeAgent& source)
        : m_source(source)
    {
    }

    Fill fill(const StyleMatrixReference& reference) const override { return m_source.fill(reference); }
    Outline outline(const StyleMatrixReference& reference) const override { return m_source.outline(reference); }
    EffectList effectList(const StyleMatrixReference& reference) const override
    {
        return m_source.effectList(reference);
    }
    Shape3D shape3D(const StyleMatrixReference& reference) const override { return m_source.shape3D(reference); }
    Scene3D scene3D(const StyleMatrixReference& reference) const override { return m_source.scene3D(reference); }
    SchemeColorInterpreter interpreter() const override { return m_source.interpreter(); }
    const ThemeColorScheme* colorScheme() const override { return m_source.colorScheme(); }
    const ThemeFontScheme* fontScheme() const override { return m_source.fontScheme(); }
    const ThemeBaseStyles* baseStyles() const override { return m_source.baseStyles(); }
    SchemeColorMapping colorMapping() const override { return m_source.colorMapping(); }

private:
    // Held by reference, not copied: later changes of the source show through, and the object
    // can't be assigned to.
    const IThemeAgent& m_source;
};

} // namespace drawing
