// The theme that a chart brought along from another presentation. Most charts have none and follow their page.
#pragma once

#include "host/drawing/theme.h"

#include <memory>

namespace drawing
{

class ChartTheme : public IThemeAgent
{
public:
    // Null when the chart's part has no theme of its own. The page's agent must outlive the answer.
    static std::unique_ptr<ChartTheme> of(const package::Part& chart, const IThemeAgent& page);

    Fill fill(const StyleMatrixReference& reference) const override { return m_styles.fill(reference); }
    Outline outline(const StyleMatrixReference& reference) const override { return m_styles.outline(reference); }
    EffectList effectList(const StyleMatrixReference& reference) const override
    {
        return m_styles.effectList(reference);
    }
    Shape3D shape3D(const StyleMatrixReference& reference) const override { return m_styles.shape3D(reference); }
    Scene3D scene3D(const StyleMatrixReference& reference) const override { return m_styles.scene3D(reference); }
    SchemeColorInterpreter interpreter() const override;
    const ThemeColorScheme* colorScheme() const override;
    const ThemeFontScheme* fontScheme() const override;
    const ThemeBaseStyles* baseStyles() const override { return &m_styles; }
    SchemeColorMapping colorMapping() const override { return m_mapping; }

private:
    ChartTheme(const package::Part& chart, const package::Part& theme, const IThemeAgent& page);

    const IThemeAgent& m_page;
    ThemeBaseStyles m_styles;
    SchemeColorMapping m_mapping;
};

} // namespace drawing
