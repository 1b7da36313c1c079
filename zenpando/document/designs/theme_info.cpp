/*
 * Reads the fonts and colors of the current slide's master for display, and writes a list of
 * chosen fonts into a font scheme. The two directions share no state: reading returns a plain
 * value, writing changes only the scheme that the caller passes in. Reading stops early with an
 * empty result when there is no slide or master.
 */
#include "zenpando/document/designs/theme_info.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/designs/theme_colors.h"

#include "host/document/design.h"
#include "host/runtime/folders.h"

#include <QFile>

using drawing::FontCollection;

namespace BEAUTIFYDOCUMENT
{

namespace
{

QVariantMap fontNames(const FontCollection& fonts)
{
    return {{QStringLiteral("latin"), fonts.latinFont()}, {QStringLiteral("east_asian"), fonts.eastAsianFont()}};
}

FontCollection fontCollection(const QString& eastAsian, const QString& latin)
{
    FontCollection fonts;
    fonts.setEastAsianFont(eastAsian);
    fonts.setLatinFont(latin);
    return fonts;
}

} // namespace

ThemeInfo getPresentationThemeInfo()
{
    ThemeInfo info;
    const _Slide* slide = getCurrentSlide();
    _Master* master = slide ? slide->master() : nullptr;
    if (!master)
        return info;
    // The first character of each name is dropped, because colors holds the bare "rrggbb".
    for (const QString& name : themeColorNames(master))
        info.colors.append(name.mid(1));
    const drawing::ThemeFontScheme& fonts = master->fontScheme();
    info.fontSchemeName = fonts.name();
    // A scheme counts as the user's own when the application's theme folder has no XML file of its
    // name.
    info.isCustomFont = !QFile::exists(ovrt::dirs::frameworks() + QLatin1String("/document theme/theme fonts/") +
                                       fonts.name() + QLatin1String(".xml"));
    if (info.isCustomFont)
        info.fonts = {{QStringLiteral("major"), fontNames(fonts.majorFont())},
                      {QStringLiteral("minor"), fontNames(fonts.minorFont())}};
    return info;
}

bool applyFontListToScheme(const QVariantList& fonts, drawing::ThemeFontScheme& scheme)
{
    enum UseType : int { EastAsianHeadings = 1, EastAsianTexts, LatinHeadings, LatinTexts };
    QMap<int, QString> names; // the first one counts
    for (const QVariant& entry : fonts) {
        const QVariantMap font = entry.toMap();
        const QString name = font.value(QStringLiteral("name")).toString();
        // An entry without "use_type" counts as 1, so a bare name sets the east Asian headings.
        const int use = font.value(QStringLiteral("use_type"), EastAsianHeadings).toInt();
        if (!name.isEmpty() && !names.contains(use))
            names.insert(use, name);
    }
    // Checked before the first setter, so that a refused list leaves the scheme as it was.
    if (!names.contains(EastAsianHeadings) || !names.contains(LatinHeadings))
        return false;
    const QString eastAsian = names.value(EastAsianHeadings);
    const QString latin = names.value(LatinHeadings);
    scheme.setMajorFont(fontCollection(eastAsian, latin));
    // With only 1 = "A" and 3 = "B" in the list, texts also get "A" and "B".
    scheme.setMinorFont(fontCollection(names.value(EastAsianTexts, eastAsian), names.value(LatinTexts, latin)));
    return true;
}

} // namespace BEAUTIFYDOCUMENT
