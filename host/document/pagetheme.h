// The theme as one page sees it: its own colours and mapping first, then its layout's, then its master's.
#pragma once

#include "host/drawing/theme.h"

class SlideBase;

namespace package
{
class Part;
}

class PageTheme : public drawing::IThemeAgent
{
public:
    explicit PageTheme(const SlideBase& page);

    drawing::Fill fill(const drawing::StyleMatrixReference& reference) const override;
    drawing::Outline outline(const drawing::StyleMatrixReference& reference) const override;
    drawing::EffectList effectList(const drawing::StyleMatrixReference& reference) const override;
    drawing::Shape3D shape3D(const drawing::StyleMatrixReference& reference) const override;
    drawing::Scene3D scene3D(const drawing::StyleMatrixReference& reference) const override;
    drawing::SchemeColorInterpreter interpreter() const override;
    const drawing::ThemeColorScheme* colorScheme() const override;
    const drawing::ThemeFontScheme* fontScheme() const override;
    const drawing::ThemeBaseStyles* baseStyles() const override;
    drawing::SchemeColorMapping colorMapping() const override;

    const drawing::SchemeColorMapping& mapping() const;
    package::Part* ownPart() const;   // a theme override; null for most pages
    package::Part* themePart() const; // where this page's own scheme is written: the master's theme or the override
    quint64 revision() const;         // of everything that the answers depend on

private:
    const drawing::ThemeBaseStyles& styles() const;
    void refresh() const;

    const SlideBase& m_page;
    mutable quint64 m_revision = 0;
    mutable quint64 m_checkedAt = 0; // revision of the presentation when m_revision was last compared
    mutable const drawing::ThemeBaseStyles* m_styles = nullptr;
    mutable drawing::ThemeBaseStyles m_ownStyles;
    mutable drawing::SchemeColorMapping m_mapping;
};
