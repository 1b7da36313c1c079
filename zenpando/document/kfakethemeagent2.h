// A theme with other colours, for a picture of something in a colour scheme that the document doesn't use. Mapping,
// fonts and formats stay those of the theme behind it, which outlives it.
#pragma once

#include "host/drawing/theme.h"

class KFakeThemeAgent2 : public drawing::IThemeAgent
{
public:
    KFakeThemeAgent2(const drawing::IThemeAgent& source, const drawing::ThemeColorScheme& scheme)
        : m_source(source)
        , m_scheme(scheme)
    {
    }

    drawing::Fill fill(const drawing::StyleMatrixReference& reference) const override
    {
        return m_source.fill(reference);
    }
    drawing::Outline outline(const drawing::StyleMatrixReference& reference) const override
    {
        return m_source.outline(reference);
    }
    drawing::EffectList effectList(const drawing::StyleMatrixReference& reference) const override
    {
        return m_source.effectList(reference);
    }
    drawing::Shape3D shape3D(const drawing::StyleMatrixReference& reference) const override
    {
        return m_source.shape3D(reference);
    }
    drawing::Scene3D scene3D(const drawing::StyleMatrixReference& reference) const override
    {
        return m_source.scene3D(reference);
    }
    drawing::SchemeColorInterpreter interpreter() const override
    {
        return drawing::SchemeColorInterpreter(m_scheme, colorMapping());
    }
    const drawing::ThemeColorScheme* colorScheme() const override { return &m_scheme; }
    const drawing::ThemeFontScheme* fontScheme() const override { return m_source.fontScheme(); }
    const drawing::ThemeBaseStyles* baseStyles() const override { return m_source.baseStyles(); }
    drawing::SchemeColorMapping colorMapping() const override { return m_source.colorMapping(); }

private:
    const drawing::IThemeAgent& m_source;
    const drawing::ThemeColorScheme& m_scheme;
};
