// Colours of diagrams on record, and the way their items run.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/diagrams/kpandobeautifydiagramtool.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/scheme_color_tags.h"

#include "host/document/fillformat.h"
#include "host/drawing/pictureatom.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace
{

// Adds a shape and tags it as part of a diagram, then hands the deck back so that calls such as
// fill() and text() can follow for the new shape. With the default index, several units of a test
// share "1_1_1"; these tests tell them apart by their position on the slide instead.
Deck& unit(Deck& deck, const QString& type, const QString& index = "1_1_1")
{
    return deck.shape()
        .tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue)
        .tagged(TagKey::unitType, type)
        .tagged(TagKey::unitIndex, index)
        .tagged(TagKey::diagramGroupCode, "l1-1");
}

// Reads from slide 1, with shapes counted from 1 at the back. A tag that was never written reads
// as an empty string, which is how the tests below check that nothing was recorded.
QString tag(const Deck& deck, int shape, const char* name)
{
    return deck.shape(1, shape).tags().value(QLatin1String("OVO_VQ_UNIT_") + QLatin1String(name));
}

} // namespace

// A recorded index is the accent's number plus 4: accent 2 gives "6" and accent 3 gives "7". The
// literal colour of the second shape leaves no record, nor do the diagram's own shape and the
// untagged one.
TEST(SchemeColorTags, firstRolesOfThemeColorsStayOnRecord)
{
    testApplication();
    Deck one = deck().slide();
    unit(one, "l_h_f").fill(accent(2)).text("Text");
    one.lastShape().lineFormat().setForeColor(accent(3));
    unit(one, "l_h_f").fill(Color::fromRgb(0xFF123456));
    unit(one, "l_h_f");
    // For this gradient the index of accent 2 is expected, although accent 1 stands first, and the
    // fill type stays unwritten.
    one.lastShape().setFill(Fill::gradient({{accent(1), 0}, {accent(2), 0.5}, {Color::fromRgb(0xFF000000), 1}}));
    unit(one, "l").fill(accent(1)); // the diagram itself
    one.shape().fill(accent(1));    // the user's own

    recordSlideSchemeColors(&one.on(1));
    EXPECT_EQ(tag(one, 1, "FILL_TYPE"), "1");
    EXPECT_EQ(tag(one, 1, "FILL_FORE_SCHEMECOLOR_INDEX"), "6");
    EXPECT_EQ(tag(one, 1, "LINE_FILL_TYPE"), "2");
    EXPECT_EQ(tag(one, 1, "LINE_FORE_SCHEMECOLOR_INDEX"), "7");
    EXPECT_EQ(tag(one, 1, "TEXT_FILL_TYPE"), "1");
    EXPECT_EQ(tag(one, 2, "FILL_TYPE"), "");
    EXPECT_EQ(tag(one, 3, "FILL_TYPE"), "");
    EXPECT_EQ(tag(one, 3, "FILL_FORE_SCHEMECOLOR_INDEX"), "6");
    EXPECT_EQ(tag(one, 4, "FILL_TYPE"), "");
    EXPECT_EQ(one.shape(1, 5).tags().count(), 0);

    // The fill now has accent 5, but the second run must leave the "6" of the first one. Were it
    // overwritten, a shape would lose the role it came with as soon as its colour changed.
    one.shape(1, 1).fillFormat().setForeColor(accent(5));
    recordSlideSchemeColors(&one.on(1));
    EXPECT_EQ(tag(one, 1, "FILL_FORE_SCHEMECOLOR_INDEX"), "6");
    recordSlideSchemeColors(nullptr);
}

// The four shapes cover a tinted theme colour, a gradient, a role known from tags alone, and a
// picture that must survive although its tags name a role.
TEST(SchemeColorTags, aSchemeColorsEachShapeByItsRole)
{
    testApplication();
    Deck one = deck().slide();
    Color light = accent(2);
    light.setBrightness(0.4);
    unit(one, "l_h_f").fill(light).text("Text");
    one.lastShape().lineFormat().setForeColor(accent(3));
    unit(one, "l_h_f");
    one.lastShape().setFill(Fill::gradient({{Color::fromRgb(0xFF000000), 0}, {accent(1), 0.5}, {accent(2), 1}}));
    // The present colour is a literal one, so the role can come from the tags alone. Index 14
    // leads to Light1 of the scheme, hence the 0xFFFFFFEE expected below.
    unit(one, "l_h_f").fill(Color::fromRgb(0xFF123456)).tagged("OVO_VQ_UNIT_FILL_TYPE", "1");
    one.tagged("OVO_VQ_UNIT_FILL_FORE_SCHEMECOLOR_INDEX", "14");
    unit(one, "l_h_f").fill(accent(1));
    one.lastShape().setFill(Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::red))));
    one.lastShape().tags().add("OVO_VQ_UNIT_FILL_TYPE", "1");
    one.lastShape().tags().add("OVO_VQ_UNIT_FILL_FORE_SCHEMECOLOR_INDEX", "5");

    drawing::ThemeColorScheme scheme = one.on(1).colorScheme();
    scheme.setColor(Color::Accent1, Color::fromRgb(0xFF00AA00));
    scheme.setColor(Color::Accent2, Color::fromRgb(0xFF0000AA));
    scheme.setColor(Color::Accent3, Color::fromRgb(0xFFAA0000));
    scheme.setColor(Color::Light1, Color::fromRgb(0xFFFFFFEE));
    const auto apply = [&] {
        return KPandoBeautifyDiagramTool::instance().applySchemeColors(one.on(1).shapes().range(), scheme);
    };
    expectWholeEdit(one.presentation(), "colours", apply);
    // The colours below are checked after this run of its own, so they don't depend on the state
    // in which expectWholeEdit leaves the deck.
    ASSERT_EQ(apply(), S_OK);

    // The expected colour is the new accent 2 with the old brightness of 0.4: the scheme replaces
    // the base colour, and the tint is kept.
    light.setRgb(0xFF0000AA);
    light.setBrightness(0.4);
    EXPECT_EQ(one.shape(1, 1).fill().color().toRgb(), light.toRgb());
    EXPECT_EQ(one.shape(1, 1).line().fill()->color().toRgb(), 0xFFAA0000);
    EXPECT_EQ(one.shape(1, 2).fill(), Fill::solid(Color::fromRgb(0xFF00AA00))); // its first theme colour
    EXPECT_EQ(one.shape(1, 3).fill().color().toRgb(), 0xFFFFFFEE);
    EXPECT_EQ(one.shape(1, 4).fill().kind(), drawing::FillType::Picture);
    EXPECT_EQ(KPandoBeautifyDiagramTool::instance().applySchemeColors({}, scheme), E_FAIL);
}

// A role of accent n takes entry n - 1 of the list. Accent 1 becomes "#00aa00", while accent 6
// would need a sixth entry and stays. The unreadable second entry does no harm here, since none of
// the fills has accent 2.
TEST(SchemeColorTags, aListOfAccentsColorsAllButSome)
{
    testApplication();
    Deck one = deck().slide();
    for (const int number : {1, 6, 1})
        unit(one, "l_h_f").fill(accent(number)).text("Text");
    recordSlideSchemeColors(&one.on(1));
    one.shape().fill(accent(1)); // has no role
    // Shapes are left out by id, not by position. The third has the same role as the first, so its
    // unchanged colour shows that the exclusion works.
    const QVector<int> excluded = {one.shape(1, 3).id()};
    const QStringList colors = {"#00aa00", "no colour", "#0000aa"};
    expectWholeEdit(one.presentation(), "accents",
                    [&] { return applySchemeColorTagsExcept(&one.on(1), excluded, colors); });
    ASSERT_EQ(applySchemeColorTagsExcept(&one.on(1), excluded, colors), S_OK);
    EXPECT_EQ(one.shape(1, 1).fill().color().toRgb(), 0xFF00AA00);
    EXPECT_EQ(one.shape(1, 2).fill().color(), accent(6)); // the list ends before
    EXPECT_EQ(one.shape(1, 3).fill().color(), accent(1));
    EXPECT_EQ(one.shape(1, 4).fill().color(), accent(1));
    EXPECT_EQ(applySchemeColorTagsExcept(nullptr, {}, colors), E_FAIL);
}

// Works without unit tags, from the colours that the shapes have at the moment. The list is
// shifted by one against the accents: the text's accent 2 takes the first entry, the line's accent
// 3 the second, and the fill's accent 1 stays.
TEST(SchemeColorTags, accentsOfATemplateTakeTheColorsOfAList)
{
    testApplication();
    Deck one = deck().slide().shape().fill(accent(1)).text("Text");
    one.lastShape().lineFormat().setForeColor(accent(3));
    one.lastShape().textFrame().textRange().font().setColor(accent(2));
    one.shape().fill(Color::fromRgb(0xFF123456));
    ASSERT_EQ(recolorSlideByAccent(&one.on(1), {"#00aa00", "#0000aa"}), S_OK);
    const Shape& shape = one.shape(1, 1);
    EXPECT_EQ(shape.fill().color(), accent(1));
    EXPECT_EQ(shape.line().fill()->color().toRgb(), 0xFF0000AA);
    EXPECT_EQ(shape.textFrame().textRange().font().color().toRgb(), 0xFF00AA00);
    EXPECT_EQ(one.shape(1, 2).fill().color().toRgb(), 0xFF123456);
    EXPECT_EQ(recolorSlideByAccent(nullptr, {}), E_FAIL);
}

TEST(SchemeColorTags, itemsRunAsideOrDown)
{
    testApplication();
    // Places are the top left corners of items of 50 by 50. The third case allows a small step
    // down within a row, and the last shows that an even diagonal counts as side by side, as do a
    // single item and none.
    const struct {
        QVector<QPointF> places;
        ItemArrangement arrangement;
    } cases[] = {{{}, SideBySide},
                 {{{0, 0}}, SideBySide},
                 {{{0, 0}, {100, 0}, {200, 10}}, SideBySide},
                 {{{0, 0}, {0, 100}, {0, 200}}, OneBelowTheOther},
                 {{{0, 0}, {100, 100}}, SideBySide}};
    for (const auto& one : cases) {
        Deck made = deck().slide();
        // No shape has been added yet, so these tags don't belong to a unit. The group code is the
        // one that unit() writes, which ties the items below to it.
        made.tagged(TagKey::slideItemCount, QString::number(one.places.size()));
        made.tagged(TagKey::diagramGroupCode, "l1-1");
        // The middle number of the index counts the items: "1_1_1", "1_2_1", "1_3_1".
        for (int i = 0; i < one.places.size(); ++i)
            unit(made, "l_h_f", QString("1_%1_1").arg(i + 1)).at(one.places[i].x(), one.places[i].y(), 50, 50);
        EXPECT_EQ(itemArrangement(&made.on(1)), one.arrangement) << one.places.size();
    }
    EXPECT_EQ(itemArrangement(nullptr), SideBySide);
}

TEST(SchemeColorTags, themesTellTheirColors)
{
    testApplication();
    Deck one = deck().slide();
    const QStringList all = themeColorNames(&one.on(1));
    EXPECT_EQ(all.size(), 12);
    // The six accents take places 4 to 9 of the twelve, counted from 0.
    EXPECT_EQ(accentColorNames(&one.presentation()), all.mid(4, 6));
    // A presentation without slides gives an empty list.
    EXPECT_TRUE(accentColorNames(&deck().presentation()).isEmpty());
}
