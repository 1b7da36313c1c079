/*
 * Answers theme questions for a chart from the override part it links to, and asks the page's
 * agent for a colour or font scheme that the override lacks. Styles and mapping are read once, on
 * construction.
 */
#include "host/drawing/charts/charttheme.h"

#include "host/package/package.h"

namespace drawing
{

std::unique_ptr<ChartTheme> ChartTheme::of(const package::Part& chart, const IThemeAgent& page)
{
    const package::Part* theme = chart.firstTarget(QStringLiteral("/themeOverride"));
    // A linked part without a root counts as no theme.
    if (!theme || !theme->root())
        return nullptr;
    return std::unique_ptr<ChartTheme>(new ChartTheme(chart, *theme, page));
}

ChartTheme::ChartTheme(const package::Part& chart, const package::Part& theme, const IThemeAgent& page)
    : m_page(page)
    , m_styles(ThemeBaseStyles::read(theme.root(), &theme))
    , m_mapping(page.colorMapping())
{
    // The chart's own mapping replaces the page's, which was copied above.
    if (const pugi::xml_node mapping = chart.root().child("c:clrMapOvr"))
        m_mapping = SchemeColorMapping::read(mapping);
}

SchemeColorInterpreter ChartTheme::interpreter() const
{
    return SchemeColorInterpreter(*colorScheme(), m_mapping);
}

const ThemeColorScheme* ChartTheme::colorScheme() const
{
    const std::optional<ThemeColorScheme>& own = m_styles.colorScheme();
    // Points into m_styles, so it lives no longer than this object.
    return own ? &*own : m_page.colorScheme();
}

const ThemeFontScheme* ChartTheme::fontScheme() const
{
    const std::optional<ThemeFontScheme>& own = m_styles.fontScheme();
    return own ? &*own : m_page.fontScheme();
}

} // namespace drawing
