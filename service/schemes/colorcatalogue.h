// The colour schemes that people choose from: those of the themes, and many more that the rule makes.
#pragma once

#include <QColor>
#include <QJsonObject>
#include <QStringList>
#include <QVector>

class Themes;

struct ColorScheme {
    int id = 0;
    QString name; // English
    QString chineseName;
    QStringList colors; // twelve "RRGGBB", in the order of a theme's scheme
    QStringList colorTags;
    QStringList styleTags;
    int themeId = 0; // of a theme's own

    QJsonObject record() const;
};

class ColorCatalogue
{
public:
    explicit ColorCatalogue(const Themes& themes);

    const QVector<ColorScheme>& all() const { return m_schemes; }
    const ColorScheme* byId(int id) const; // null for an unknown one

    // For a deck of these colours and that theme: its present scheme is left out, its theme's own comes first, then by
    // turns schemes in another hue than it shows, so that it changes at a glance, and in a similar one. Without a main
    // colour, the first accent counts.
    QVector<const ColorScheme*> forDeck(const QStringList& colors, int themeId, const QColor& mainColor = {}) const;

private:
    QVector<ColorScheme> m_schemes;
};

// As the themes are tagged, worked out from the colours.
QString colorTagOf(const QStringList& colors);
QStringList styleTagsOf(const QStringList& colors);
