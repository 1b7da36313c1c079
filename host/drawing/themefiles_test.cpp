/*
 * Exports a colour and a font scheme to a temporary folder and compares what is read back, then
 * tries paths and files that have to fail. The second test loads the scheme files below the
 * frameworks folder, so it needs them to be in place when it runs.
 */
#include "host/drawing/themefiles.h"

#include "host/runtime/folders.h"

#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

using namespace drawing;

TEST(ThemeFiles, schemesComeBackWhole)
{
    const QTemporaryDir folder;
    ThemeColorScheme colors = ThemeColorScheme::standard();
    // The ampersand and the quotes need escaping in XML, and the last character takes several
    // bytes in UTF-8, so a slip in either shows up in the comparison.
    colors.setName(QStringLiteral("Sea & \"sand\" 海"));
    colors.setColor(Color::Accent2, Color::fromRgb(0xFF010203));
    FontCollection fonts;
    fonts.setLatinFont(QStringLiteral("Carlito"));
    fonts.setEastAsianFont(QStringLiteral("思源"));
    fonts.setScriptFonts({{QStringLiteral("Jpan"), QStringLiteral("Noto")}});
    fonts.setFontIdMap(
        {{QStringLiteral("Carlito"), QStringLiteral("57")}, {QStringLiteral("思源"), QStringLiteral("-1")}});
    ThemeFontScheme fontScheme;
    fontScheme.setName(QStringLiteral("Custom 1"));
    // The minor font stays at its default, so a collection that was never filled has to survive
    // the way through the file too.
    fontScheme.setMajorFont(fonts);

    const QString colorPath = folder.filePath(QStringLiteral("colors.xml"));
    const QString fontPath = folder.filePath(QStringLiteral("fonts.xml"));
    ASSERT_TRUE(SimpleThemeExport::exportColorScheme(colors, colorPath));
    ASSERT_TRUE(SimpleThemeExport::exportFontScheme(fontScheme, fontPath));
    const auto readColors = SimpleThemeParse::readColorScheme(colorPath);
    const auto readFonts = SimpleThemeParse::readFontScheme(fontPath);
    // Both pointers are dereferenced next, so a null has to end the test here.
    ASSERT_TRUE(readColors && readFonts);
    EXPECT_EQ(*readColors, colors);
    EXPECT_EQ(*readFonts, fontScheme);

    // Three ways to fail: a well-formed file with the wrong root, a file that doesn't exist, and a
    // target in a folder that doesn't exist.
    EXPECT_FALSE(SimpleThemeParse::readColorScheme(fontPath));
    EXPECT_FALSE(SimpleThemeParse::readFontScheme(folder.filePath(QStringLiteral("none.xml"))));
    EXPECT_FALSE(SimpleThemeExport::exportColorScheme(colors, folder.filePath(QStringLiteral("no/such/folder.xml"))));
}

TEST(ThemeFiles, everyBuiltInSchemeReads)
{
    const QString folder = ovrt::dirs::frameworks() + QStringLiteral("/document theme/");
    const QFileInfoList colors = QDir(folder + QStringLiteral("theme colors")).entryInfoList(QDir::Files);
    const QFileInfoList fonts = QDir(folder + QStringLiteral("theme fonts")).entryInfoList(QDir::Files);
    // With an empty list the loops below would pass without having checked anything.
    ASSERT_FALSE(colors.isEmpty() || fonts.isEmpty());
    for (const QFileInfo& file : colors) {
        const auto scheme = SimpleThemeParse::readColorScheme(file.filePath());
        ASSERT_TRUE(scheme) << qPrintable(file.filePath());
        EXPECT_EQ(scheme->count(), ThemeColorScheme::fullCount);
        // Only the last suffix is cut off, so a scheme whose name contains a dot still matches its
        // file.
        EXPECT_EQ(scheme->name(), file.completeBaseName());
    }
    for (const QFileInfo& file : fonts) {
        const auto scheme = SimpleThemeParse::readFontScheme(file.filePath());
        ASSERT_TRUE(scheme) << qPrintable(file.filePath());
        EXPECT_FALSE(scheme->majorFont().latinFont().isEmpty());
        EXPECT_EQ(scheme->name(), file.completeBaseName());
    }
}
