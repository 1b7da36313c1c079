/*
 * Checks the colour match through its public functions, mostly on decks built here, and reads the
 * outcome from fills, effects, 3-D settings and tags. addItem makes a card in the first accent,
 * theme index 5, so a 5 that is still there after match() shows that nothing was applied. The last
 * test takes presentations from a folder beside the test program and recolours their slides
 * instead.
 */
#include "zenpando/theme/colour/match/diagramcolorconfig.h"

#include "zenpando/theme/colour/colours_test.h"

#include "host/document/threedformat.h"

#include <QCoreApplication>
#include <QDir>
#include <QJsonDocument>
#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;
using namespace theme_color;
using drawing::Fill;

namespace
{

const QString matchKey = "OVO_VQ_DIAGRAM_COLOR_MATCH_VALUE";
// One record serves as solid fill, gradient stop, effect and depth, since each reader takes just
// the keys it needs; "pos" matters to stops alone.
const QString accentRecord =
    R"({"colorType": 1, "foreColorIndex": 5, "brightness": 0.6, "transparency": 0.25, "pos": 0})";
const QString solidValue = R"({"shape": {"fill": {"type": 1, "solid": )" + accentRecord + "}}}";

Shape& addItem(Deck& deck, int number, const QString& value)
{
    Shape& card = addCard(deck, {number * 100.0, 50, 90, 90}, accent(1));
    // The type doesn't begin with p, so the match goes by item, and the middle part of the
    // three-part index is the item's number.
    deck.tagged("OVO_VQ_UNIT_TYPE", "l_h_i").tagged("OVO_VQ_UNIT_INDEX", QString("1_%1_1").arg(number));
    deck.tagged(matchKey, value);
    return card;
}

void match(const Deck& deck, const QByteArray& json)
{
    DiagramColorConfig config;
    readDiagramColorConfig(config, QJsonDocument::fromJson(json).object());
    applyDiagramColorMatch(config, collectSlideShapes(deck.on(1).shapes(), Collect::Leaves));
}

std::vector<Deck> designsNamed(const QString& pattern)
{
    std::vector<Deck> decks;
    for (const QFileInfo& file :
         QDir(QCoreApplication::applicationDirPath() + "/service-data").entryInfoList({pattern}))
        if (QFile bytes(file.filePath()); bytes.open(QIODevice::ReadOnly))
            decks.push_back(deckFrom(bytes.readAll()));
    return decks;
}

} // namespace

TEST(DiagramColorMatch, theListColoursItemsInTurn)
{
    // Two colours start again at the third card. 1 means leave unchanged and 24 is no theme index,
    // so those cards stay at 5; "x" reads as 0 and is no index either. Scheme 2 without rgbs makes
    // the config invalid, although its list has an entry.
    const std::pair<QByteArray, std::vector<int>> cases[] = {
        {R"({"theme_color_indexes": [7, 9]})", {7, 9, 7}},
        {R"({"theme_color_indexes": [1, 24, 15]})", {5, 5, 15}},
        {R"({"theme_color_indexes": ["x", -1]})", {5, 5, 5}},
        {R"({"color_scheme": 2, "theme_color_indexes": [7]})", {5, 5, 5}},
    };
    for (const auto& [json, indexes] : cases) {
        Deck deck = ::deck().slide();
        for (int number = 1; number <= 3; ++number)
            addItem(deck, number, solidValue);
        match(deck, json);
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(indexOf(deck.shape(1, i + 1).fill()), indexes[size_t(i)]) << json.data();
    }
}

TEST(DiagramColorMatch, recordsMeetWhatTheUserHasDoneSince)
{
    // The cards hold a picture, no fill, a solid fill with a gradient still on record, cut-off
    // JSON, and effects with depth. None may gain what it lacks: the last has a shadow on record
    // but not on the shape.
    Deck deck = ::deck().slide();
    const Fill photo = deck.picture(plainImage(Qt::red)).lastShape().drawing().picture();
    Shape& pictured = addItem(deck, 1, solidValue);
    pictured.setFill(photo);
    Shape& emptied = addItem(deck, 2, solidValue);
    emptied.setFill(Fill());
    Shape& flattened = addItem(deck, 3, R"({"shape": {"fill": {"type": 3, "gradient": [)" + accentRecord + "]}}}");
    Shape& broken = addItem(deck, 4, "{\"shape\": ");
    Shape& deep = addItem(
        deck, 5, QString(R"({"shape": {"glow": %1, "shadow": %1, "threeD": {"depth": %1}}})").arg(accentRecord));
    deep.setEffects({.glow = drawing::GlowEffect{accent(1), 50000}});
    ThreeDFormat threeD(deep, ThreeDFormat::OfShape);
    threeD.setValue({.depth = 50000, .depthColor = accent(1)});

    match(deck, R"({"theme_color_indexes": [8]})");

    drawing::Color wanted = tinted(accent(4), 0.6);
    // Compared before wanted gets its transparency, because the 3-D step ignores the recorded one
    // while fill and glow take it.
    EXPECT_EQ(threeD.value()->depthColor, wanted);
    wanted.setTransparency(0.25);
    EXPECT_TRUE(pictured.fill().hasBlip());
    EXPECT_FALSE(emptied.fill());
    EXPECT_EQ(flattened.fill().color().toRgb(), wanted.toRgb());
    EXPECT_FALSE(flattened.tags().value(matchKey).contains("gradient"));
    EXPECT_EQ(broken.fill().color(), accent(1));
    EXPECT_EQ(deep.effects(), (drawing::Effects{.glow = drawing::GlowEffect{wanted, 50000}}));
}

TEST(DiagramColorMatch, withTheOlderTagsAloneTintsStay)
{
    Deck deck = ::deck().slide();
    Shape& card = addItem(deck, 1, {});
    drawing::Color color = tinted(accent(1), 0.8);
    color.setTransparency(0.5);
    // The value tag is empty, so this tag decides. It names accent 1, and target 6 is accent 2;
    // brightness 0.8 and transparency 0.5 come from the fill itself.
    deck.fill(color).tagged("OVO_VQ_UNIT_FILL_FORE_SCHEMECOLOR_INDEX", "5");

    match(deck, R"({"theme_color_indexes": [6]})");

    EXPECT_EQ(card.fill().color(), withThemeIndex(color, Accent2, 0.8));
    EXPECT_NEAR(card.fill().transparency(), 0.5, 1e-4);
}

TEST(DiagramColorMatch, theServicesDesignsKeepTheirOwnLook)
{
    const std::vector<Deck> designs = designsNamed("*-text4-tiles-points-16x9*.pptx");
    // A missing folder gives an empty list, which has to fail here rather than pass with nothing
    // compared.
    ASSERT_GE(designs.size(), 4u);
    int withColorsOfItems = 0;
    for (const Deck& deck : designs) {
        const DrawingShapes shapes = collectSlideShapes(deck.on(1).shapes(), Collect::Leaves);
        Shape& last = shapes.back()->api();
        ASSERT_TRUE(hasColorMatchValue(last));
        withColorsOfItems += last.tags().value("OVO_VQ_DIAGRAM_USE_COLOR_VALUE").contains(',');
        // Run before and after the recolouring, over the same shapes in the same order, so the two
        // lists can be compared place by place.
        const auto fills = [&] {
            std::vector<Fill> found;
            for (drawing::AbstractShape* shape : shapes)
                if (shape->api().tags().value("OVO_VQ_UNIT_TYPE").contains('_'))
                    found.push_back(shape->fill());
            return found;
        };
        const std::vector<Fill> before = fills();
        ASSERT_EQ(recolour(deck.on(1), wine, BackgroundLight1), S_OK);
        EXPECT_EQ(fills(), before);
    }
    EXPECT_GT(withColorsOfItems, 0);
}
