#include "service/schemes/colorcatalogue.h"
#include "service/schemes/lab.h"
#include "service/schemes/schemerule.h"

#include "service/package/theme.h"
#include "service/store/themes.h"

#include <gtest/gtest.h>

#include <QSet>

namespace
{

enum Slot { Dark1, Light1, Dark2, Light2, Accent1, Accent6 = Accent1 + 5, Link };

} // namespace

TEST(ColorSchemes, ofAnyColorsCanBeReadAndToldApart)
{
    constexpr double textContrast = 7, plainlyOther = 12;
    const QVector<QVector<QColor>> choices{{"#ffffff"},
                                           {"#000000"},
                                           {"#808080"},
                                           {"#ffff00"},
                                           {"#0000ff"},
                                           {"#ff0000"},
                                           {"#00ff00"},
                                           {"#1f5fa8"},
                                           {"#f4c2c2", "#101010"},
                                           {"#ffffff", "#fefefe", "#ff8800"}};
    for (const QVector<QColor>& given : choices)
        for (const Harmony harmony : {Harmony::OneHue, Harmony::Neighbours, Harmony::Complement, Harmony::Triad})
            for (const Mood mood : {Mood::Bright, Mood::Soft, Mood::Deep}) {
                QVector<QColor> colors;
                for (const QString& name : makeScheme(given, harmony, mood))
                    colors.append(QColor('#' + name));
                SCOPED_TRACE(given.first().name().toStdString() + ' ' + std::to_string(int(harmony)) +
                             std::to_string(int(mood)));
                ASSERT_EQ(colors.size(), 12);
                EXPECT_EQ(colors.mid(Accent1, given.size()), given);
                EXPECT_EQ(colors[Light1].hslSaturation(), 0) << "greys are mixed of it";
                for (const Slot dark : {Dark1, Dark2})
                    for (const Slot light : {Light1, Light2})
                        EXPECT_GE(contrast(colors[dark], colors[light]), textContrast);
                for (int accent = Accent1 + given.size(); accent <= Accent6; ++accent) {
                    EXPECT_GE(contrast(colors[accent], colors[Light1]), visibleContrast);
                    EXPECT_GE(contrast(colors[accent], colors[Dark1]), visibleContrast);
                    EXPECT_GE(Lab::of(colors[accent]).distanceTo(Lab::of(colors[accent - 1])), plainlyOther);
                }
                EXPECT_GE(contrast(colors[Link], colors[Light1]), readableContrast);
                EXPECT_GE(contrast(colors[Link], colors[Dark1]), visibleContrast);
            }
}

TEST(ColorSchemes, areListedFromTheDecksOwnTheme)
{
    const Themes themes("bin/service-data");
    const ColorCatalogue catalogue(themes);
    QSet<int> ids;
    QSet<QString> names, colorTags, styleTags;
    for (const ColorScheme& scheme : catalogue.all()) {
        ids.insert(scheme.id);
        names.insert(scheme.name);
        colorTags.unite({scheme.colorTags.begin(), scheme.colorTags.end()});
        styleTags.unite({scheme.styleTags.begin(), scheme.styleTags.end()});
        EXPECT_EQ(themes.byId(scheme.id), nullptr);
    }
    EXPECT_GE(catalogue.all().size(), 48 + themes.all().size());
    EXPECT_EQ(ids.size(), catalogue.all().size());
    EXPECT_EQ(names.size(), catalogue.all().size());
    EXPECT_EQ(styleTags.size(), 5);
    EXPECT_GE(colorTags.size(), 6);

    const ColorScheme& made = catalogue.all().last();
    const DeckTheme& theme = themes.all()[3];
    const auto order = catalogue.forDeck(made.colors, theme.id);
    EXPECT_EQ(order.first()->themeId, theme.id);
    EXPECT_EQ(order.size(), catalogue.all().size() - 1);
    EXPECT_FALSE(order.contains(&made));
}

TEST(ColorSchemes, theFirstChangesADeckAtAGlance)
{
    const ColorCatalogue catalogue{Themes("bin/service-data")};
    for (const char* shown : {"#1f4e79", "#2a7758", "#7a1f2b", "#f28c38", "#7030a0", "#008080"}) {
        const QStringList& colors = catalogue.forDeck({}, 0, QColor(shown)).first()->colors;
        const QColor accent('#' + colors[4]);
        EXPECT_GT(hueDistance(Lab::of(accent).hue(), Lab::of(QColor(shown)).hue()), 60) << shown;
        EXPECT_GE(contrast(accent, Qt::white), readableContrast) << shown;
    }
}
