// Colour and font schemes of a theme, and what leads from a slide's colour names to them.
#pragma once

#include "host/drawing/color.h"

#include <QMap>
#include <QString>

namespace package
{
class Journal;
}

namespace drawing
{

class SchemeBase
{
public:
    const QString& name() const { return m_name; }
    void setName(const QString& name) { m_name = name; }
    bool operator==(const SchemeBase&) const = default;

private:
    QString m_name;
};

// Leads the names for background and text, and the accents, to the scheme's own colours.
class SchemeColorMapping
{
public:
    SchemeColorMapping() = default; // light: dark text on a light background
    static SchemeColorMapping light() { return {}; }
    static SchemeColorMapping dark();

    int mapColor(int slot) const; // slots that aren't mapped answer themselves
    void setMapping(int slot, int to);
    bool operator==(const SchemeColorMapping&) const = default;

    // A node with the twelve attributes: "p:clrMap", "a:overrideClrMapping".
    static SchemeColorMapping read(pugi::xml_node node);
    void writeTo(package::Journal& journal, pugi::xml_node node) const;

private:
    std::array<int, 16> m_to{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 1, 0, 3, 2};
};

class ThemeColorScheme : public SchemeBase
{
public:
    static constexpr int fullCount = 12;

    static const ThemeColorScheme& standard(); // of the default theme

    int count() const { return m_colors.size(); } // 12 when complete
    // Slots 12 to 15 through the mapping. Black when absent.
    Color getColor(int slot, const SchemeColorMapping& mapping = {}) const;
    void setColor(int slot, const Color& color); // 0 to 11
    bool operator==(const ThemeColorScheme&) const = default;

    static ThemeColorScheme read(pugi::xml_node clrScheme);
    void write(pugi::xml_node clrScheme) const; // an empty element of a plain tree
    // The scheme below "a:themeElements" or "a:themeOverride". Equal colours are not touched.
    void writeTo(package::Journal& journal, pugi::xml_node parent) const;

private:
    QVector<Color> m_colors;
};

class FontCollection
{
public:
    const QString& latinFont() const { return m_latin; }
    const QString& eastAsianFont() const { return m_eastAsian; }
    const QString& complexFont() const { return m_complex; }
    void setLatinFont(const QString& name) { m_latin = name; }
    void setEastAsianFont(const QString& name) { m_eastAsian = name; }
    void setComplexFont(const QString& name) { m_complex = name; }

    // Fonts by writing system ("Jpan", "Hans" ...).
    const QMap<QString, QString>& scriptFonts() const { return m_scripts; }
    void setScriptFonts(const QMap<QString, QString>& fonts) { m_scripts = fonts; }
    // Numbers of online fonts by font name.
    const QMap<QString, QString>& fontIdMap() const { return m_ids; }
    void setFontIdMap(const QMap<QString, QString>& ids) { m_ids = ids; }

    bool operator==(const FontCollection&) const = default;

    static FontCollection read(pugi::xml_node node); // "a:majorFont", "a:minorFont"
    void write(pugi::xml_node node) const;

private:
    QString m_latin;
    QString m_eastAsian;
    QString m_complex;
    QMap<QString, QString> m_scripts;
    QMap<QString, QString> m_ids;
};

class ThemeFontScheme : public SchemeBase
{
public:
    const FontCollection& majorFont() const { return m_major; }
    const FontCollection& minorFont() const { return m_minor; }
    void setMajorFont(const FontCollection& fonts) { m_major = fonts; }
    void setMinorFont(const FontCollection& fonts) { m_minor = fonts; }
    QMap<QString, QString> fontIdMap() const; // of both collections
    bool operator==(const ThemeFontScheme&) const = default;

    // Theme names of fonts ("+mj-lt", "+mn-ea") lead to the collections; others answer themselves.
    QString resolve(const QString& typeface) const;

    static ThemeFontScheme read(pugi::xml_node fontScheme);
    void write(pugi::xml_node fontScheme) const;
    void writeTo(package::Journal& journal, pugi::xml_node parent) const;

private:
    FontCollection m_major;
    FontCollection m_minor;
};

// Answers scheme colours from a colour scheme and a mapping. A plain value.
class SchemeColorInterpreter : public Color::InterpretingDelegation
{
public:
    SchemeColorInterpreter()
        : SchemeColorInterpreter(ThemeColorScheme::standard(), {})
    {
    }
    explicit SchemeColorInterpreter(ThemeColorScheme scheme, const SchemeColorMapping& mapping = {});

    Color schemeColor(int slot) const override;

    // The same, with a colour for the places that a style leaves open.
    SchemeColorInterpreter withPlaceholder(const Color& color) const;

private:
    ThemeColorScheme m_scheme;
    SchemeColorMapping m_mapping;
    Color m_placeholder;
};

} // namespace drawing
