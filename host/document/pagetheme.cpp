/*
 * Answers which theme fills, colours and fonts apply on a page, from a result that is worked out
 * on demand and kept. Queries go through styles() or mapping(), which call refresh() first, so
 * nothing has to announce a change. A page with a parent starts from its parent's agent, which
 * refreshes itself in the same way, so one query can climb the whole chain. References and
 * pointers handed out lead into this kept state, whose content changes with the next rebuild.
 */
#include "host/document/pagetheme.h"

#include "host/document/presentation.h"
#include "host/package/package.h"

using namespace drawing;

PageTheme::PageTheme(const SlideBase& page)
    : m_page(page)
{
}

Fill PageTheme::fill(const StyleMatrixReference& reference) const
{
    return styles().fill(reference);
}

Outline PageTheme::outline(const StyleMatrixReference& reference) const
{
    return styles().outline(reference);
}

EffectList PageTheme::effectList(const StyleMatrixReference& reference) const
{
    return styles().effectList(reference);
}

Shape3D PageTheme::shape3D(const StyleMatrixReference& reference) const
{
    return styles().shape3D(reference);
}

Scene3D PageTheme::scene3D(const StyleMatrixReference& reference) const
{
    return styles().scene3D(reference);
}

SchemeColorInterpreter PageTheme::interpreter() const
{
    return SchemeColorInterpreter(*colorScheme(), mapping());
}

const ThemeColorScheme* PageTheme::colorScheme() const
{
    const std::optional<ThemeColorScheme>& scheme = styles().colorScheme();
    // Never null, which interpreter() relies on when it dereferences the result.
    return scheme ? &*scheme : &ThemeColorScheme::standard();
}

const ThemeFontScheme* PageTheme::fontScheme() const
{
    static const ThemeFontScheme none;
    const std::optional<ThemeFontScheme>& scheme = styles().fontScheme();
    return scheme ? &*scheme : &none;
}

const ThemeBaseStyles* PageTheme::baseStyles() const
{
    return &styles();
}

SchemeColorMapping PageTheme::colorMapping() const
{
    return mapping();
}

const SchemeColorMapping& PageTheme::mapping() const
{
    refresh();
    return m_mapping;
}

const ThemeBaseStyles& PageTheme::styles() const
{
    refresh();
    return *m_styles;
}

package::Part* PageTheme::ownPart() const
{
    const package::Part* part = m_page.part();
    return part && m_page.parentPage() ? part->firstTarget("/themeOverride") : nullptr;
}

package::Part* PageTheme::themePart() const
{
    const package::Part* part = m_page.part();
    if (!part)
        return nullptr;
    return m_page.parentPage() ? part->firstTarget("/themeOverride") : part->firstTarget("/theme");
}

// Takes the highest number among the page, its theme part and its ancestors, so a change in a
// master also reaches its slides. It must not go through refresh(), which calls it.
quint64 PageTheme::revision() const
{
    const package::Part* part = m_page.part();
    if (!part)
        return 0;
    const ModelRegistry& models = m_page.presentation().models();
    quint64 newest = models.revisionBesideShapes(*part);
    if (const package::Part* theme = themePart())
        newest = std::max(newest, models.revision(*theme));
    if (SlideBase* parent = m_page.parentPage())
        newest = std::max(newest, static_cast<PageTheme&>(parent->themeAgent()).revision());
    return newest;
}

void PageTheme::refresh() const
{
    static const ThemeBaseStyles none;
    const quint64 now = m_page.presentation().models().revision();
    // The cheap test: while nothing in the presentation has changed, the chain of parents isn't
    // walked. m_styles is asked too because both revisions start at 0, which a page without a part
    // also reports.
    if (m_checkedAt == now && m_styles)
        return;
    m_checkedAt = now;
    const quint64 revision = this->revision();
    if (revision == m_revision && m_styles)
        return;
    m_revision = revision;

    SlideBase* parent = m_page.parentPage();
    const PageTheme* inherited = parent ? &static_cast<PageTheme&>(parent->themeAgent()) : nullptr;
    // Set before the early returns below, so that styles() has something to dereference even for a
    // page without a node or theme.
    m_styles = inherited ? &inherited->styles() : &none;
    m_mapping = inherited ? inherited->mapping() : SchemeColorMapping();
    const pugi::xml_node root = m_page.node();
    if (!root)
        return;

    const pugi::xml_node map =
        inherited ? package::descend(root, {"p:clrMapOvr", "a:overrideClrMapping"}) : root.child("p:clrMap");
    if (map)
        m_mapping = SchemeColorMapping::read(map);

    const package::Part* theme = themePart();
    if (!theme || !theme->root())
        return;
    // Without a parent, the styles lie one level deeper, under a:themeElements; an override holds
    // its schemes directly in its root.
    if (!inherited) {
        m_ownStyles = ThemeBaseStyles::read(theme->root().child("a:themeElements"), theme);
    } else if (theme->root().child("a:fmtScheme")) {
        m_ownStyles = ThemeBaseStyles::read(theme->root(), theme);
    } else {
        // An override without a:fmtScheme replaces only the schemes it has: one with just colours
        // keeps the inherited fonts and formats.
        const ThemeBaseStyles own = ThemeBaseStyles::read(theme->root(), theme);
        m_ownStyles = inherited->styles();
        if (own.colorScheme())
            m_ownStyles.setColorScheme(own.colorScheme());
        if (own.fontScheme())
            m_ownStyles.setFontScheme(own.fontScheme());
    }
    m_styles = &m_ownStyles;
}
