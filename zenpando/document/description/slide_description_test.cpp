#include "zenpando/document/description/slide_description.h"

#include "host/document/pictureformat.h"
#include "host/document/table.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "zenpando/document/description/shapejsonexporter.h"

#include <gtest/gtest.h>

namespace
{

const std::string relations = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";

QJsonValue described(const Deck& deck, const SlideDescriptionOptions& options = {}, bool* hasDiagram = nullptr)
{
    QJsonObject json;
    EXPECT_EQ(buildSlideDescriptionJson(&deck.presentation(), &deck.on(1), options, &json, hasDiagram), S_OK);
    return json;
}

const QJsonArray shapesOf(const Deck& deck, const SlideDescriptionOptions& options = {})
{
    return described(deck, options)["slide"]["shapes"].toArray();
}

QJsonValue shapeOf(const Deck& deck, ShapeJsonExporter::Options options = {}, int minParagraphs = -1)
{
    options.includeEmptyText = options.keepEmptyParagraphs = true;
    QJsonObject json;
    EXPECT_EQ(ShapeJsonExporter(&deck.lastShape(), options).exportSlideShapesJson(&json, minParagraphs), S_OK);
    return json;
}

QString firstText(const QJsonValue& shape)
{
    return shape["text"][0]["data"].toString();
}

// A graphic frame with the given content, as files hold it.
Shape& addFrame(const Deck& deck, const std::string& uri, const std::string& content)
{
    _Slide& slide = deck.on(1);
    deck.presentation().journal().insertXml(
        slide.shapeTree(),
        "<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id=\"90\" name=\"Frame\"/><p:cNvGraphicFramePr/><p:nvPr/>"
        "</p:nvGraphicFramePr><p:xfrm><a:off x=\"0\" y=\"0\"/><a:ext cx=\"1270000\" cy=\"1270000\"/></p:xfrm>"
        "<a:graphic><a:graphicData uri=\"" +
            uri + "\">" + content + "</a:graphicData></a:graphic></p:graphicFrame>");
    return *slide.shapes().item(slide.shapes().count());
}

std::string series(const std::string& name, const std::string& values)
{
    std::string points;
    int count = 0;
    for (const char value : values)
        points += "<c:pt idx=\"" + std::to_string(count++) + "\"><c:v>" + value + "</c:v></c:pt>";
    const std::string cache = "<c:ptCount val=\"" + std::to_string(count) + "\"/>" + points;
    return "<c:ser><c:tx><c:v>" + name + "</c:v></c:tx><c:cat><c:strLit>" + cache +
           "</c:strLit></c:cat><c:val><c:numLit>" + cache + "</c:numLit></c:val></c:ser>";
}

Shape& addChart(const Deck& deck, const std::string& allSeries)
{
    const std::string space = "<c:chartSpace xmlns:c=\"http://schemas.openxmlformats.org/drawingml/2006/chart\" "
                              "xmlns:a=\"http://schemas.openxmlformats.org/drawingml/2006/main\"><c:chart><c:title>"
                              "<c:tx><c:rich><a:p><a:r><a:t>Growth  of sales</a:t></a:r></a:p></c:rich></c:tx>"
                              "</c:title><c:plotArea><c:barChart>" +
                              allSeries + "</c:barChart></c:plotArea></c:chart></c:chartSpace>";
    package::Journal& journal = deck.presentation().journal();
    package::Part& part = journal.addPart("/ppt/charts/chart1.xml",
                                          "application/vnd.openxmlformats-officedocument.drawingml.chart+xml", space);
    const QString id = journal.addRelationship(*deck.on(1).part(), QString::fromStdString(relations + "chart"), part);
    return addFrame(deck, "http://schemas.openxmlformats.org/drawingml/2006/chart",
                    "<c:chart r:id=\"" + id.toStdString() + "\"/>");
}

} // namespace

TEST(SlideDescription, tellsWhatASlideHolds)
{
    Deck one =
        deck().slide().tagged("OVO_VQ_SLIDE_TYPE", "text").tagged("mine", "1").textBox("Plans").at(30, 40, 500, 60);
    one.picture(plainImage(Qt::red)).at(100, 200, 80, 60).slide();

    const QJsonValue json = described(one);
    EXPECT_EQ(json["slideCount"], 2);
    EXPECT_FALSE(json.toObject().contains("hasDiagram"));
    const QJsonValue slide = json["slide"];
    EXPECT_EQ(slide["slideID"], one.on(1).id());
    EXPECT_EQ(slide["slideIndex"], 1);
    EXPECT_EQ(slide["width"], 960);
    EXPECT_EQ(slide["height"], 540);
    EXPECT_EQ(slide["slideLayout"], LayoutBlank);
    EXPECT_EQ(slide["tag"], (QJsonObject{{"OVO_VQ_SLIDE_TYPE", "text"}, {"mine", "1"}}));
    EXPECT_EQ(slide["background"]["displayMasterShapes"], true);

    const QJsonArray shapes = slide["shapes"].toArray();
    ASSERT_EQ(shapes.size(), 2);
    EXPECT_EQ(shapes[0]["shapeID"], one.shape(1, 1).id());
    EXPECT_EQ(shapes[0]["shapeType"], int(ShapeType::TextBox));
    EXPECT_EQ(shapes[0]["left"], 30);
    EXPECT_EQ(shapes[0]["width"], 500);
    EXPECT_EQ(firstText(shapes[0]), "Zzzzz");
    EXPECT_EQ(shapes[0]["paraCount"], 1);
    EXPECT_EQ(shapes[0]["tag"], QJsonObject());
    EXPECT_EQ(shapes[0]["textAttribute"]["textOrientation"], 1);
    EXPECT_EQ(shapes[1]["shapeType"], int(ShapeType::Picture));
    EXPECT_EQ(shapes[1]["picture"]["shapeWidth"], 80);
    EXPECT_FALSE(shapes[1].toObject().contains("text"));

    QJsonObject none;
    EXPECT_EQ(buildSlideDescriptionJson(&one.presentation(), nullptr, {}, &none), E_FAIL);
    EXPECT_EQ(buildSlideDescriptionJson(nullptr, &one.on(1), {}, &none), E_FAIL);
    EXPECT_TRUE(none.isEmpty());
}

TEST(SlideDescription, sendsWordsOnlyWhenAsked)
{
    Deck one = deck().slide().textBox("Thanks to Ada").slide().textBox("Thanks");
    EXPECT_EQ(firstText(shapesOf(one)[0]), "Zzzzzz zz Zzz");
    EXPECT_EQ(firstText(shapesOf(one, {.maskText = false})[0]), "Thanks to Ada");

    EXPECT_EQ(one.on(2).moveTo(1), S_OK);
    EXPECT_EQ(one.on(2).remove(), S_OK); // the last slide may say thanks
    EXPECT_EQ(firstText(shapesOf(one)[0]), "Thanks");
}

TEST(SlideDescription, leavesDecorationsOut)
{
    Deck one = deck().slide().shape().textBox("").picture(plainImage(Qt::red));
    one.on(1).shapes().addLine(0, 0, 100, 100);
    one.shape("Text").text("Year").tagged("mine", "1").tagged("OVO_VQ_UNIT_TYPE", "l_t").tagged("OVO_VQ_UNIT_ID", "");
    EXPECT_EQ(shapesOf(one).size(), 5);

    const QJsonArray shapes = shapesOf(one, {.filterDecorations = true});
    ASSERT_EQ(shapes.size(), 2);
    EXPECT_EQ(shapes[1]["tag"], (QJsonObject{{"OVO_VQ_UNIT_TYPE", "l_t"}}));

    bool hasDiagram = false;
    const QJsonValue json = described(one, {.allShapesTagged = false}, &hasDiagram);
    EXPECT_TRUE(hasDiagram);
    EXPECT_EQ(json["hasDiagram"], true);
    EXPECT_EQ(json["allShapeHasTag"], false);
}

TEST(SlideDescription, tellsWhatEmptyPlaceholdersAskFor)
{
    Deck one = deck().slide(LayoutTitle);
    const QJsonArray shapes = shapesOf(one);
    ASSERT_EQ(shapes.size(), 2);
    EXPECT_EQ(firstText(shapes[0]), "Click to add title");
    EXPECT_EQ(firstText(shapes[1]), "Click to add subtitle");
    EXPECT_EQ(shapes[0]["isEmptyPlaceholder"], true);
    EXPECT_EQ(shapes[0]["text"][0]["charCount"], 0);
    EXPECT_EQ(shapes[1]["placeholderType"], 4);
    one.shape(1, 2).textFrame().textRange().setText("\r");
    EXPECT_EQ(firstText(shapesOf(one)[1]), "Click to add subtitle");

    // Without empty texts the layout's own words stand in.
    one.shape(1, 1).placeholderSource()->textFrame().textRange().setText("Name it");
    QJsonArray text;
    EXPECT_EQ(ShapeJsonExporter(&one.shape(1, 1), {}).exportShapeText(&text, 0, {}), S_OK);
    ASSERT_EQ(text.size(), 1);
    EXPECT_EQ(text.at(0)["data"], "Name it");

    one.shape("Example").text("Your text here").tagged("OVO_VQ_UNIT_PRESET_TEXT", "Your text here");
    EXPECT_EQ(shapeOf(one)["isEmptyPlaceholder"], true);
    one.text("My text");
    EXPECT_EQ(shapeOf(one)["isEmptyPlaceholder"], false);
}

TEST(SlideDescription, tellsLinesOfText)
{
    Deck one = deck().slide().textBox("").at(100, 50, 600, 200);
    one.text("Title\vsecond line\r\r● three").lastShape().textFrame().textRange().characters(0, 2).font().setBold(true);
    TextRange body = one.lastShape().textFrame().textRange();
    body.paragraph(2).paragraphFormat().setLevel(2);

    const QJsonArray text = shapeOf(one, {.rawText = true}, 5)["text"].toArray();
    ASSERT_EQ(text.size(), 6); // four lines, the three with text filled up to five
    EXPECT_EQ(text[1]["data"], "second line");
    EXPECT_EQ(text[2]["data"], "-");
    EXPECT_EQ(text[5], text[0]);
    EXPECT_GT(text[1]["top"].toDouble(), text[0]["top"].toDouble());
    EXPECT_EQ(text[0]["outLine"], 0);
    EXPECT_EQ(text[2]["outLine"], 1);
    // What was typed as a bullet doesn't belong to the words.
    EXPECT_GT(text[3]["indentDistance"].toDouble(), text[3]["left"].toDouble());
    EXPECT_EQ(text[1]["indentDistance"], text[1]["left"]);

    const QJsonArray fonts = text[0]["font"].toArray();
    ASSERT_EQ(fonts.size(), 2);
    EXPECT_EQ(fonts[0]["bold"], 1);
    EXPECT_EQ(fonts[0]["length"], 2);
    EXPECT_EQ(fonts[1]["start"], 2);
    EXPECT_EQ(fonts[1]["length"], 3);

    QJsonArray inShape;
    EXPECT_EQ(ShapeJsonExporter(&one.lastShape(), {}).exportLayoutText(&inShape, {2, 1}), S_OK);
    ASSERT_EQ(inShape.size(), 3);
    EXPECT_NEAR(inShape.at(0)["left"].toDouble(), (text[0]["left"].toDouble() - 100) * 2, 0.1);
    EXPECT_NEAR(inShape.at(0)["top"].toDouble(), text[0]["top"].toDouble() - 50, 0.1);
    EXPECT_EQ(inShape.at(0)["data"], "Title");
}

TEST(SlideDescription, tellsBullets)
{
    Deck one = deck().slide().textBox("a\rb\rc");
    const TextRange text = one.lastShape().textFrame().textRange();
    text.paragraph(1).paragraphFormat().setBulletKind(BulletCharacter);
    text.paragraph(1).paragraphFormat().setBulletCharacter("►");
    text.paragraph(2).paragraphFormat().setBulletKind(BulletNumbered);
    const QJsonArray lines = shapeOf(one)["text"].toArray();
    EXPECT_EQ(lines[0]["bulletType"], 1);
    EXPECT_EQ(lines[0]["bulletStyle"], 0x25BA);
    EXPECT_EQ(lines[1]["bulletType"], 2);
    EXPECT_EQ(lines[1]["indentDistance"], lines[1]["left"]);
    EXPECT_EQ(lines[2]["bulletType"], 0);
    EXPECT_EQ(lines[2]["bulletStyle"], -1);
}

TEST(SlideDescription, tellsLooks)
{
    using drawing::Color;
    using drawing::Fill;
    Color red = Color::fromRgb(0xFFFF0000);
    red.setTransparency(0.5);
    Deck one = deck().slide().shape().fill(red);
    drawing::Outline line;
    line.setFill(Fill());
    one.lastShape().setLine(line);
    QJsonValue look = shapeOf(one)["background"];
    EXPECT_EQ(look["bgFill"]["fillType"], 1);
    EXPECT_EQ(look["bgFill"]["fillParams"]["foreColor"], "0xff00007f");
    EXPECT_EQ(look["bgLine"], (QJsonObject{{"lineType", 0}}));

    line.setFill(Fill::gradient({{Color::fromRgb(0xFF0000FF), 0}, {Color::fromRgb(0xFFFFFFFF), 1}}));
    line.setWidth(25400);
    one.lastShape().setLine(line);
    look = shapeOf(one)["background"];
    EXPECT_EQ(look["bgLine"]["lineParams"]["lineWeight"], 2);
    EXPECT_EQ(look["bgLine"]["lineParams"]["stops"][0]["color"], "0x0000ff00");

    one.picture(plainImage(Qt::red));
    one.lastShape().picture().setSourceRectangle({0.1, 0, 0.25, 0});
    look = shapeOf(one);
    EXPECT_LT(look["picture"]["shapeWidth"].toDouble(), look["picture"]["pictureWidth"].toDouble());

    one.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(0xFF00FF00)));
    const QJsonValue background = described(one)["slide"]["background"];
    EXPECT_EQ(background["fillParams"]["foreColor"], "0x00ff0000");
}

TEST(SlideDescription, looksIntoGroups)
{
    Deck one = deck().slide().textBox("One").textBox("Two");
    Shape* inner = one.on(1).shapes().range().group();
    ASSERT_TRUE(inner);
    one.textBox("Three").on(1).shapes().addLine(0, 0, 9, 9);
    ASSERT_TRUE(one.on(1).shapes().range().group());

    const QJsonArray shapes = shapesOf(one, {.maskText = false});
    ASSERT_EQ(shapes.size(), 1);
    QStringList texts;
    for (const QJsonValue member : shapes[0]["group"].toArray())
        texts += firstText(member);
    EXPECT_EQ(texts, (QStringList{"One", "Two", "Three"}));
}

TEST(SlideDescription, tellsCellsOfTables)
{
    Deck one = deck().slide();
    Shape* table = one.on(1).shapes().addTable(2, 2, 0, 0, 400, 100);
    table->table()->cell(1, 1)->textFrame().textRange().setText("Head");
    table->table()->cell(2, 2)->textFrame().textRange().setText("a\rb");
    one.presentation().transactionTool().change([&] {
        package::Journal& journal = one.presentation().journal();
        journal.setAttribute(table->table()->cellNode(1, 1), "gridSpan", 2);
        journal.setAttribute(table->table()->cellNode(1, 2), "hMerge", "1");
        return S_OK;
    });
    const QJsonValue shape = shapesOf(one, {.maskText = false})[0];
    const QJsonArray cells = shape["cellRange"].toArray();
    ASSERT_EQ(cells.size(), 3);
    EXPECT_EQ(cells[0], (QJsonObject{{"rowBegin", 0},
                                     {"rowEnd", 0},
                                     {"colBegin", 0},
                                     {"colEnd", 1},
                                     {"text", QJsonArray{QJsonObject{{"data", "Head"}}}}}));
    EXPECT_EQ(cells[2]["text"].toArray().size(), 2);
    EXPECT_EQ(shape["hasTable"], true);
}

TEST(SlideDescription, tellsChartsWhoseValuesFit)
{
    Deck one = deck().slide();
    Shape& chart = addChart(one, series("North", "123") + series("South", "456"));
    QJsonValue range = shapesOf(one)[0]["chartRange"];
    EXPECT_EQ(range["chartTitle"], "Growth of sales");
    EXPECT_EQ(range["content"]["seriesName"], (QJsonArray{"North", "South"}));
    EXPECT_EQ(range["content"]["cateCount"], 3);

    chart.tags().add("OVO_VQ_UNIT_CHART_SERIES_MAJOR_INDEX", "1");
    range = shapesOf(one)[0]["chartRange"];
    EXPECT_EQ(range["content"]["seriesName"], (QJsonArray{"South"}));

    Deck uneven = deck().slide();
    addChart(uneven, series("North", "1234") + series("South", "12345"));
    EXPECT_FALSE(shapesOf(uneven)[0].toObject().contains("chartRange"));
}

TEST(SlideDescription, tellsObjectsOfOtherPrograms)
{
    const std::string uri = "http://schemas.openxmlformats.org/presentationml/2006/ole";
    const auto object = [](const std::string& program) {
        return "<p:oleObj name=\"Thing\" progId=\"" + program + "\"><p:embed/></p:oleObj>";
    };
    Deck one = deck().slide();
    addFrame(one, uri, object("Excel.Sheet.12"));
    addFrame(one, uri, object("Word.Document.12"));
    const QJsonArray all = shapesOf(one);
    ASSERT_EQ(all.size(), 2);
    EXPECT_EQ(all[1]["oleFormat"], (QJsonObject{{"progID", "Word.Document.12"}, {"classType", "Thing"}}));
    const QJsonArray known = shapesOf(one, {.filterDecorations = true});
    ASSERT_EQ(known.size(), 1);
    EXPECT_EQ(known[0]["oleFormat"]["progID"], "Excel.Sheet.12");
}
