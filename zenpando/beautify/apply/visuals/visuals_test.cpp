// Values, icons and colours of diagrams.
#include "zenpando/beautify/apply/visuals/followers.h"
#include "zenpando/beautify/apply/visuals/icons.h"
#include "zenpando/beautify/apply/visuals/number_visuals.h"
#include "zenpando/beautify/info/diagrams_test.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/slides/timeline_slides.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/online/downloads/template_cache.h"

#include "host/document/pictureformat.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/hostfixture.h"

#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString key = diagramKey("ε");
// The six differ, so a check can tell which place in the list a colour came from.
const QStringList colors = {"#110000", "#002200", "#000033", "#444444", "#555555", "#666666"};
// A frame with a hole.
const QByteArray drawnIcon = R"(<svg xmlns="http://www.w3.org/2000/svg" width="16" height="16" viewBox="0 0 16 16">
    <path fill-rule="evenodd" d="M8 0a8 8 0 1 0 0 16a8 8 0 1 0 0-16zM6 6h4v4h-4z"/></svg>)";

// Each test gets a new deck from numberDeck and a folder of its own. Values go through
// operations(), so the range check of setNumValue is tested along with the shapes.
class Visuals : public HostFixture
{
protected:
    Shape& named(const QString& name) const { return *slide.shapes().item(name); }
    HRESULT set(const QString& number, float value, const ColorLists& lists = {}) const
    {
        return operations().setNumValue(slide, key, number, value, lists);
    }
    QString fileWith(const QString& name, const QByteArray& content) const
    {
        writeFile(folder.filePath(name), content);
        return folder.filePath(name);
    }
    // Finds shapes by the icon id in their tags. Replacing an icon changes that id, so tests ask
    // again afterwards instead of keeping an earlier list.
    std::vector<Shape*> iconsOf(const QString& id) const
    {
        std::vector<Shape*> icons = slide.shapes().range().shapes();
        std::erase_if(icons, [&](Shape* shape) { return shape->tags().value(TagKey::iconFileId) != id; });
        return icons;
    }

    Deck made = numberDeck();
    // Refers into made, so it must stay declared after it.
    _Slide& slide = made.on(1);
    QTemporaryDir folder;
};

// The name is #rrggbb without alpha, so transparency has to be checked separately.
std::string colorOf(const drawing::Color& color)
{
    return color.toQColor().name().toStdString();
}

} // namespace

TEST_F(Visuals, aValueMovesBarRingTextAndFollower)
{
    // The value is read back from the second adjustment of an arc, so the ring needs that geometry
    // before the first set.
    named("ring").drawing().setGeometry(drawing::Geometry2D(QByteArray("arc")));
    // The ends are angles in 60000ths of a degree, counted from 16200000, the top, with 21600000
    // to a full turn. 33.3 gives 16200000 + 7192800 - 21600000 = 1792800, and 25 comes out at 0. A
    // full turn would end where 0 does and show nothing, so 100 stops 3 units short and is checked
    // exactly.
    const std::tuple<float, const char*, double> cases[] = {{0, "0%", 16200000},
                                                            {33.3F, "33.3%", 1792800},
                                                            {25, "25%", 0},
                                                            {99.999F, "100%", 16199800},
                                                            {100, "100%", 16199997}};
    for (const auto& [value, text, arcEnd] : cases) {
        ASSERT_EQ(set("1", value), S_OK);
        ASSERT_EQ(set("2", value), S_OK);
        // The bar starts at 100 and is 300 wide when full; the label follows its right edge at a
        // gap of 10. So 25 gives a width of 75 and puts the label at 100 + 75 + 10 = 185.
        EXPECT_NEAR(named("bar").left(), 100, 0.01);
        EXPECT_NEAR(named("bar").width(), 3 * value, 0.01);
        EXPECT_NEAR(named("label").left(), 110 + 3 * value, 0.01);
        EXPECT_EQ(named("label").textFrame().textRange().text().toStdString(), text);
        EXPECT_NEAR(named("ring").drawing().geometry()->adj2(), arcEnd, value == 100 ? 0 : 250);
    }
    // The row of figures belongs to number 3, so setting 1 and 2 must leave its value alone.
    EXPECT_EQ(named("figure1").tags().value(TagKey::numValue), "40");
}

TEST_F(Visuals, shapesGrowInTheirDirectionOrFade)
{
    Shape& bar = named("bar");
    bar.tags().add(TagKey::numVisualMaxHeight, "20");
    // At 50 the height becomes half of 20 and the width half of 300. 3 keeps the bottom edge at
    // 80, 2 the top at 50 and 4 the right edge at 220. 48 changes both sizes and keeps the centre
    // (160, 65): left is 160 - 75 = 85 and top 65 - 5 = 60. 0 leaves the frame as it is.
    const std::pair<const char*, QRectF> cases[] = {{"3", {100, 70, 120, 10}},
                                                    {"2", {100, 50, 120, 10}},
                                                    {"4", {70, 50, 150, 30}},
                                                    {"48", {85, 60, 150, 10}},
                                                    {"0", {100, 50, 120, 30}}};
    for (const auto& [directions, frame] : cases) {
        // Put back for each case, because the edge or centre that is kept comes from where the bar
        // stands at that moment.
        bar.setFrame({100, 50, 120, 30});
        bar.tags().add(TagKey::numVisualDirections, directions);
        ASSERT_EQ(set("1", 50), S_OK);
        EXPECT_EQ(bar.frame(), frame) << directions;
    }
    // Mode 2 fades the bar instead of resizing it: the transparency is the missing share, 1 -
    // 0.75.
    bar.tags().add(TagKey::numVisualChangeModes, "2");
    ASSERT_EQ(set("1", 75), S_OK);
    EXPECT_NEAR(bar.fill().transparency(), 0.25, 0.001);
}

TEST_F(Visuals, aRowOfFiguresFillsUpAndTellsItsValueBack)
{
    // This tag picks the list: the figures look for "2" among the lists handed to set.
    for (Shape* figure : iconsOf("man"))
        figure->tags().add(TagKey::diagramSchemeColorId, "2");
    named("figure3").tags().add(TagKey::numVisualGradientDirection, "6");
    // Five figures stand for 20 each, so 45 fills two of them and 5 / 20 = 0.25 of the third; the
    // rest turn grey.
    ASSERT_EQ(set("3", 45, {{"2", colors}}), S_OK);
    EXPECT_EQ(colorOf(named("figure2").fill().color()), "#002200");
    EXPECT_EQ(colorOf(named("figure4").fill().color()), "#f2f2f2");
    const drawing::Fill part = named("figure3").fill();
    ASSERT_EQ(part.stops().size(), 4);
    // Stop 1 ends the coloured part and stop 2 begins the empty one.
    EXPECT_NEAR(part.stops()[1].position, 0.25, 0.001);
    const QImage painted = made.painted(1).scaled(960, 540);
    // The third figure fills from below: y 390 lies in its coloured quarter, y 360 above it.
    EXPECT_EQ(painted.pixelColor(340, 390).name(), "#002200");
    EXPECT_EQ(painted.pixelColor(340, 360).name(), "#f2f2f2");
    EXPECT_EQ(textAt(operations().numDiagramItemInfoOfSlide(slide, key), "num/2/numValues/0/value"), "45");

    // Outlined makes the empty part transparent and draws its edge in the colour of the list.
    // Figure 4 is empty as a whole, figure 3 only from stop 2 on.
    ASSERT_EQ(operations().setIconFillStyle(slide, key, IconFillStyle::Outlined, {{"2", colors}}), S_OK);
    EXPECT_EQ(named("figure2").fill().transparency(), 0);
    EXPECT_EQ(named("figure3").fill().stops()[2].color.transparency(), 1);
    EXPECT_EQ(named("figure4").fill().transparency(), 1);
    EXPECT_EQ(colorOf(named("figure4").line().fill()->color()), "#002200");
    // The style must not stop later values from filling a figure.
    ASSERT_EQ(set("3", 100), S_OK);
    EXPECT_EQ(named("figure4").fill().transparency(), 0);
    ASSERT_EQ(operations().setIconFillStyle(slide, key, IconFillStyle::Filled, {}), S_OK);
    EXPECT_FALSE(named("figure4").line().isVisible());
    EXPECT_EQ(operations().setIconFillStyle(slide, key, IconFillStyle::None, {}), E_FAIL);
}

TEST_F(Visuals, strangeValuesBreakNothing)
{
    const std::string before = contentOf(made.presentation());
    // setNumValue refuses anything outside 0 to 100. NAN compares false with every number, so a
    // test for "below 0 or above 100" alone would let it through.
    for (const float value : {100.1F, -0.1F, NAN, INFINITY})
        EXPECT_EQ(set("1", value), E_FAIL);
    const auto applyList = [&](const QString& diagram, const QVariant& value) {
        const QVariantMap item{{"numValues", QVariantList{QVariantMap{{"numid", "1"}, {"value", value}}}}};
        return operations().applyNumValues(slide, diagram, {item}, {});
    };
    // Text that gives no usable number is passed over without an error, while a diagram that isn't
    // on the slide is one.
    EXPECT_EQ(applyList(key, "nan"), S_OK);
    EXPECT_EQ(applyList(key, "many"), S_OK);
    EXPECT_EQ(applyList(diagramKey("l"), 5), E_FAIL);
    EXPECT_TRUE(contentOf(made.presentation()) == before);

    // Unlike setNumValue, a list may go beyond the limits: -5 gives a width of 0 and 120.5 the
    // full 300, but the label still says 120.5%.
    ASSERT_EQ(applyList(key, -5), S_OK);
    EXPECT_EQ(named("bar").frame(), QRectF(100, 50, 0, 30));
    ASSERT_EQ(applyList(key, 120.5), S_OK);
    EXPECT_EQ(named("bar").width(), 300);
    EXPECT_EQ(named("label").textFrame().textRange().text(), "120.5%");
}

TEST_F(Visuals, followersKeepTheirSideAlsoInACircle)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    const KPandoBeautifyUnit* diagram = units.findUnitByKey(key, true);
    Shape& bar = named("bar");
    Shape& label = named("label");
    // The label leads back to the bar that leads it. Following must end there and not move the
    // bar, and the id that fits no shape is skipped.
    label.tags().add(TagKey::followerIds, "7*ε_h_h_i*1_1_1_1;7*ε_h_x*1_1_1;nobody");
    label.tags().add(TagKey::followerGaps, "5;5;5");
    label.tags().add(TagKey::followerSides, "b;b;b");
    // The bar is at (100, 50, 120, 30), the label is 80 by 30 and the gap is 10. t gives a top of
    // 50 - 10 - 30 = 10, l a left of 100 - 10 - 80 = 10, and the other coordinate stays 0. With c
    // the gap doesn't count and the label's centre sits on the middle of the edge: tc gives (160 -
    // 40, 50 - 15) = (120, 35). Capitals mean the same.
    const std::pair<const char*, QPointF> cases[] = {{"t", {0, 10}},    {"b", {0, 90}},    {"l", {10, 0}},
                                                     {"tc", {120, 35}}, {"bc", {120, 65}}, {"lc", {60, 50}},
                                                     {"RC", {180, 50}}};
    for (const auto& [side, corner] : cases) {
        // A side without c moves the label along one axis only, so the other would keep its place
        // from the case before.
        label.setFrame({0, 0, 80, 30});
        bar.tags().add(TagKey::followerSides, side);
        ASSERT_EQ(followLeader(diagram, bar), S_OK);
        EXPECT_EQ(label.frame().topLeft(), corner) << side;
        // The icon follows the label in turn, below its height of 30 and a gap of 5.
        EXPECT_EQ(named("icon").top(), corner.y() + 35);
        EXPECT_EQ(bar.top(), 50);
    }
    std::vector<Shape*> followers;
    EXPECT_EQ(followerShapes(diagram, label, followers), S_OK);
    EXPECT_EQ(followers, (std::vector{&bar, &named("icon")}));
    // Three ids with one gap don't match, which gives S_FALSE instead of a failure.
    label.tags().add(TagKey::followerGaps, "5");
    EXPECT_EQ(followLeader(diagram, label), S_FALSE);
}

TEST_F(Visuals, aDiagramTakesTheColorsOfAList)
{
    // At 50 the third figure is half full. New colours must keep that split, so its coloured stop
    // changes and its grey one stays.
    ASSERT_EQ(set("3", 50), S_OK);
    ASSERT_EQ(applyUnitSchemeColorAt(&made.presentation(), 1, key, "9", colors), S_OK);
    EXPECT_EQ(colorOf(named("bar").fill().color()), "#110000");
    EXPECT_EQ(colorOf(named("figure1").fill().color()), "#002200");
    EXPECT_EQ(colorOf(named("figure3").fill().stops()[1].color), "#002200");
    EXPECT_EQ(colorOf(named("figure3").fill().stops()[2].color), "#f2f2f2");
    // The id stays in the tags, where a later value finds which list to use.
    for (Shape* shape : slide.shapes().range())
        EXPECT_EQ(shape->tags().value(TagKey::diagramSchemeColorId), "9");
    EXPECT_EQ(applyUnitSchemeColorAt(&made.presentation(), 1, diagramKey("l"), "9", colors), E_FAIL);
}

TEST_F(Visuals, newIconsTakeThePlaceTagsAndLookOfTheOld)
{
    // Twice as wide as high, so it must come out as 60 by 30 and not be stretched.
    const NumIconInfo wide{"sun", fileWith("sun.png", pngOf(plainImage(Qt::red, 100, 50))), "2", {100, 50}};
    const NumIconInfo disc{"disc", fileWith("disc.svg", drawnIcon), "1", {105, 100}};
    const int count = slide.shapes().count();
    ASSERT_EQ(set("3", 20), S_OK);
    // At 20 the first figure is full, so this is the colour that the second must show at 40.
    const QColor main = named("figure1").fill().color().toQColor();

    ASSERT_EQ(operations().replaceNumIcons(slide, key, {{"1", wide}, {"3", disc}}), S_OK);
    // An old icon is replaced, not added to, and its successor keeps the place in the z order.
    EXPECT_EQ(slide.shapes().count(), count);
    const Shape& sun = *iconsOf("sun").at(0);
    EXPECT_EQ(sun.frame(), QRectF(30, 50, 60, 30));
    EXPECT_EQ(sun.zOrderPosition(), 2);
    EXPECT_EQ(iconsOf("disc").size(), 5U);

    // The new figures fill up as the old ones did, and stand in no box.
    ASSERT_EQ(set("3", 40), S_OK);
    // Read from a saved copy. The second figure is coloured at x 215, but white at its middle, x
    // 240, where the hole is, and at (205, 325), outside the round edge.
    const QImage painted = made.reopened().painted(1).scaled(960, 540);
    EXPECT_EQ(painted.pixelColor(215, 360), main);
    EXPECT_EQ(painted.pixelColor(240, 360), QColor(Qt::white));
    EXPECT_EQ(painted.pixelColor(205, 325), QColor(Qt::white));

    // An item's icon is named by its unit id instead of a number, and it stays an SVG drawing.
    NumIconInfo ofItem = disc;
    ofItem.isItemIcon = true;
    ASSERT_EQ(operations().replaceNumIcons(slide, key, {{"7*ε_h_x*1_1_1", ofItem}}), S_OK);
    EXPECT_TRUE(iconsOf("disc").at(0)->drawing().hasSvg());

    const std::string before = contentOf(made.presentation());
    EXPECT_EQ(operations().replaceNumIcons(slide, key, {{"2", wide}}), E_FAIL);
    // The icon for 1 is good, but the file for 3 doesn't exist. One bad entry fails the whole
    // call, and the good one must not be left in place.
    EXPECT_EQ(operations().replaceNumIcons(slide, key, {{"1", wide}, {"3", {"gone", folder.filePath("gone")}}}),
              E_FAIL);
    EXPECT_TRUE(contentOf(made.presentation()) == before);
}

TEST_F(Visuals, iconsOfALayoutComeFromTheTemplateCacheAlone)
{
    // Put where a download from this address would be kept, so the test needs no network.
    const QString cached = onlineTemplateLocalPath("https://example.org/icon.png");
    writeFile(cached, pngOf(plainImage(Qt::red)));
    // The level picks the icon, counting from 0 and starting again after the last: 1, 2, 3 and 4
    // give b, c, a and b. The negative level of the fifth figure gives a, the first.
    for (int i = 1; i <= 5; ++i)
        named(QString("figure%1").arg(i)).tags().add(TagKey::unitLayerLevel, QString::number(i == 5 ? -2 : i));
    const auto apply = [&](const QString& path) {
        KBeautifySlide units(&slide);
        units.buildUnits();
        QVariantList icons;
        for (const char* id : {"a", "b", "c"})
            icons.append(QVariantMap{{"icon_id", id}, {"icon_path", path}, {"icon_size", "40*0"}});
        FeatureResult::ReplaceContentSet table;
        table.add({"x", icons, {}, units.findUnit("ε_h_h", "1_3_1")->fullUnitId()});
        // This row gives the same icons as "d" content, which must not touch the shape: its id is
        // still star below.
        table.add({"d", icons, {}, units.findUnit("ε_h_x", "1_1_1")->fullUnitId()});
        return applyUnitIcons(units.findChildUnits({}, {}, {}), table);
    };
    // The bytes are those of the cached file, so only its location can be the reason to refuse it.
    EXPECT_EQ(apply(fileWith("private.png", readFile(cached))), E_FAIL);
    ASSERT_EQ(apply(cached), S_OK);
    QString ids;
    for (Shape* shape : slide.shapes().range())
        ids += shape->tags().value(TagKey::iconFileId);
    EXPECT_EQ(ids.toStdString(), "starbcaba");
    // The height of 0 in icon_size must not flatten the frame.
    EXPECT_EQ(iconsOf("c").at(0)->frame(), QRectF(200, 320, 80, 80));
    EXPECT_FALSE(iconsOf("c").at(0)->fill());
}

TEST_F(Visuals, aShapeTakesAPictureWhole)
{
    const QString path = fileWith("new.png", pngOf(plainImage(Qt::red)));
    // A crop made for the old picture would cut a fifth off the new one, so replacing has to clear
    // it.
    named("icon").picture().setSourceRectangle({0.2, 0, 0, 0});
    // The icon already holds a picture and the bar does not; both must end up with the bytes of
    // the file unchanged.
    for (const char* name : {"icon", "bar"}) {
        EXPECT_EQ(operations().replaceShapePicture(named(name), fileWith("broken.png", "no picture")), E_FAIL);
        ASSERT_EQ(operations().replaceShapePicture(named(name), path), S_OK);
        EXPECT_EQ(named(name).picture().atom()->data(), readFile(path));
        EXPECT_TRUE(named(name).picture().sourceRectangle().isNull());
    }
    ASSERT_EQ(operations().replaceShapePicture(named("icon"), fileWith("disc.svg", drawnIcon)), S_OK);
    EXPECT_EQ(named("icon").drawing().svg().getLatestBilpAtom()->format(), "png"); // for readers without drawings
}

TEST_F(Visuals, chosenItemsOfATimelineTakeTheLookOfAFile)
{
    Deck sample = deck().slide().shape().fill(accent(2)).tagged(TagKey::timelineIdInGroup, "dot");
    Deck line = deck().slide().tagged(TagKey::diagramGroupCode, "m1-1");
    // Item 3 gets an id that the sample lacks, so no look can be found for it.
    for (int i = 1; i <= 4; ++i)
        asUnit(line.shape().fill(accent(1)), "m_h_i", QString("1_%1_1").arg(i),
               {{TagKey::timelineIdInGroup, i == 3 ? "other" : "dot"}, {TagKey::fillSchemeColor, "7"}});
    line.shape(1, 4).setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(plainImage(Qt::red))));
    TimelineStyle style{{"4", "3", "2"}, fileWith("look.pptx", sample.saved()), colors, "warm"};
    QVector<int> changed;
    // Reads style by reference, so the path changed at the end of the test counts for the last
    // call.
    const auto change = [&] { return changeTimelineStyle(&line.presentation(), 1, style, &changed); };
    const auto recolor = [&] { return applyTimelineColorsAt(&line.presentation(), 1, "cold", colors); };
    expectWholeEdit(line.presentation(), "changeTimelineStyle", change);
    expectWholeEdit(line.presentation(), "applyTimelineColorsAt", recolor);

    // The runs inside expectWholeEdit write to this list too.
    changed.clear();
    ASSERT_EQ(change(), S_OK);
    // In the order of style's items: 4, then 2. Item 3 is missing here but still named in the
    // emphasis tag.
    EXPECT_EQ(changed, (QVector{line.shape(1, 4).id(), line.shape(1, 2).id()}));
    EXPECT_EQ(colorOf(line.shape(1, 2).fill().color()), "#110000");
    // Not among the chosen items, so it keeps its colour until recolor, which reaches the whole
    // timeline.
    EXPECT_EQ(line.shape(1, 1).fill().color(), accent(1));
    // Item 4 counts as changed, yet its picture is not painted over.
    EXPECT_TRUE(line.shape(1, 4).fill().hasBlip());
    EXPECT_EQ(line.on(1).tags().value(TagKey::timelineEmphasis), "4,3,2");

    ASSERT_EQ(recolor(), S_OK);
    EXPECT_EQ(colorOf(line.shape(1, 1).fill().color()), "#000033");
    EXPECT_EQ(line.on(1).tags().value(TagKey::timelineColor), "cold");
    style.path = fileWith("broken.pptx", "no presentation");
    EXPECT_EQ(change(), E_FAIL);
}

TEST_F(Visuals, everyEditHappensWhollyOrNotAtAll)
{
    const NumIconInfo icon{"disc", fileWith("disc.svg", drawnIcon), "1", {16, 16}};
    _Presentation& document = made.presentation();
    expectWholeEdit(document, "bar", [&] { return set("1", 70); });
    // 70 is three and a half figures, so full, partial and empty ones are all written.
    expectWholeEdit(document, "row", [&] { return set("3", 70); });
    expectWholeEdit(document, "style",
                    [&] { return operations().setIconFillStyle(slide, key, IconFillStyle::Outlined, {}); });
    expectWholeEdit(document, "colours", [&] { return applyUnitSchemeColorAt(&document, 1, key, "9", colors); });
    expectWholeEdit(document, "icons", [&] {
        return operations().replaceNumIcons(slide, key, {{"1", icon}, {"3", icon}});
    });
    expectWholeEdit(document, "picture", [&] { return operations().replaceShapePicture(named("icon"), icon.path); });
}
