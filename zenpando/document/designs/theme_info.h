// What pages show of a presentation's theme, and the fonts that they give to it.
#pragma once

#include <QStringList>
#include <QVariantMap>

namespace drawing
{
class ThemeFontScheme;
}

namespace BEAUTIFYDOCUMENT
{

struct ThemeInfo {
    QVariantMap fonts;      // only of the user's own font schemes: "major" and "minor" with "latin" and "east_asian"
    QStringList colors;     // "rrggbb"
    QString fontSchemeName; // of the application's sets, or one of the user's
    bool isCustomFont = false;
};
// Of the current slide's master; empty without one.
ThemeInfo getPresentationThemeInfo();

// Entries with "name" and "use_type": 1 headings in east Asian writing, 2 texts in it, 3 headings in Latin writing, 4
// texts in it. Texts take the headings' font when theirs is missing. False without fonts for headings: nothing changes.
bool applyFontListToScheme(const QVariantList& fonts, drawing::ThemeFontScheme& scheme);

} // namespace BEAUTIFYDOCUMENT
