#include "host/drawing/charts/chartscale.h"
#include "host/drawing/numberformat.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace chart;

namespace
{

std::string series(int index, const std::string& values)
{
    const std::string number = std::to_string(index);
    std::string points;
    int count = 0;
    for (const char value : values)
        points += "<c:pt idx=\"" + std::to_string(count++) + "\"><c:v>" + value + "</c:v></c:pt>";
    const std::string cache = "<c:ptCount val=\"" + std::to_string(count) + "\"/>" + points;
    return "<c:ser><c:idx val=\"" + number + "\"/><c:order val=\"" + number + "\"/><c:tx><c:v>Series</c:v></c:tx>" +
           "<c:cat><c:strLit>" + cache + "</c:strLit></c:cat><c:xVal><c:numLit>" + cache +
           "</c:numLit></c:xVal><c:val><c:numLit>" + cache + "</c:numLit></c:val></c:ser>";
}

std::string chartSpace(const std::string& plot)
{
    const std::string axes =
        "<c:catAx><c:axId val=\"1\"/><c:axPos val=\"b\"/><c:crossAx val=\"2\"/></c:catAx>"
        "<c:valAx><c:axId val=\"2\"/><c:axPos val=\"l\"/><c:majorGridlines/><c:crossAx val=\"1\"/></c:valAx>";
    return "<c:chartSpace xmlns:c=\"http://schemas.openxmlformats.org/drawingml/2006/chart\" "
           "xmlns:a=\"http://schemas.openxmlformats.org/drawingml/2006/main\"><c:chart><c:autoTitleDeleted "
           "val=\"1\"/><c:plotArea>" +
           plot + axes + "</c:plotArea></c:chart></c:chartSpace>";
}

// A slide that shows nothing but the chart.
QImage painted(const std::string& plot)
{
    const Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
    package::Journal& journal = deck.presentation().journal();
    package::Part& part =
        journal.addPart("/ppt/charts/chart1.xml", "application/vnd.openxmlformats-officedocument.drawingml.chart+xml",
                        chartSpace(plot));
    const QString id = journal.addRelationship(
        *slide.part(), "http://schemas.openxmlformats.org/officeDocument/2006/relationships/chart", part);
    journal.insertXml(slide.shapeTree(),
                      "<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id=\"9\" name=\"Chart\"/><p:cNvGraphicFramePr/>"
                      "<p:nvPr/></p:nvGraphicFramePr><p:xfrm><a:off x=\"0\" y=\"0\"/><a:ext cx=\"12192000\" "
                      "cy=\"6858000\"/></p:xfrm><a:graphic><a:graphicData "
                      "uri=\"http://schemas.openxmlformats.org/drawingml/2006/chart\"><c:chart r:id=\"" +
                          id.toStdString() + "\"/></a:graphicData></a:graphic></p:graphicFrame>");
    return drawing::paintSlide(slide, QSize(960, 540));
}

int countOf(const QImage& image, int accentNumber)
{
    const QRgb color = accent(accentNumber).toRgb();
    int count = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            count += (image.pixel(x, y) & 0xFFFFFF) == (color & 0xFFFFFF);
    return count;
}

} // namespace

TEST(ChartPainter, areasGrowWithTheValues)
{
    const std::string axes = "<c:axId val=\"1\"/><c:axId val=\"2\"/>";
    struct Case {
        const char* name;
        std::string plot;
        double ratio; // of the first series' area to the second's
    };
    const Case cases[] = {
        {"columns",
         "<c:barChart><c:barDir val=\"col\"/><c:grouping val=\"clustered\"/>" + series(0, "88") + series(1, "44") +
             axes + "</c:barChart>",
         2},
        {"bars",
         "<c:barChart><c:barDir val=\"bar\"/><c:grouping val=\"stacked\"/>" + series(0, "63") + series(1, "21") + axes +
             "</c:barChart>",
         3},
        {"stacked areas",
         "<c:areaChart><c:grouping val=\"stacked\"/>" + series(0, "44") + series(1, "44") + axes + "</c:areaChart>", 1},
        {"slices", "<c:pieChart><c:varyColors val=\"1\"/>" + series(0, "93") + "</c:pieChart>", 3},
        {"a ring", "<c:doughnutChart><c:varyColors val=\"1\"/>" + series(0, "84") + "</c:doughnutChart>", 2},
        {"two rings",
         "<c:doughnutChart><c:varyColors val=\"1\"/>" + series(0, "84") + series(1, "42") + "</c:doughnutChart>", 2},
    };
    const QRgb first = accent(1).toRgb();
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        const QImage image = painted(one.plot);
        ASSERT_GT(countOf(image, 1), 500) << std::hex << first;
        EXPECT_NEAR(double(countOf(image, 1)) / countOf(image, 2), one.ratio, 0.1 * one.ratio);
    }
}

TEST(ChartPainter, linesAreDrawnAndUnknownKindsAreFrames)
{
    const std::string axes = "<c:axId val=\"1\"/><c:axId val=\"2\"/>";
    EXPECT_GT(countOf(painted("<c:lineChart>" + series(0, "1538") + axes + "</c:lineChart>"), 1), 100);
    EXPECT_GT(countOf(painted("<c:scatterChart><c:scatterStyle val=\"lineMarker\"/>" + series(0, "1538") + axes +
                              "</c:scatterChart>"),
                      1),
              100);
    EXPECT_GT(
        countOf(painted("<c:radarChart><c:radarStyle val=\"filled\"/>" + series(0, "5555") + axes + "</c:radarChart>"),
                1),
        1000);
    const QImage frame = painted("<c:stockChart>" + series(0, "1538") + axes + "</c:stockChart>");
    EXPECT_EQ(countOf(frame, 1), 0);
    EXPECT_EQ(frame.pixel(frame.rect().center()) & 0xFFFFFF, 0xFFFFFFu);
}

TEST(ChartPainter, numbersStandBeforeTheFirstCategory)
{
    const auto hasInkAtTheTop = [](const std::string& orientation) {
        const QImage image = painted("<c:barChart><c:barDir val=\"bar\"/>" + series(0, "53") +
                                     "<c:axId val=\"3\"/><c:axId val=\"4\"/></c:barChart><c:catAx><c:axId val=\"3\"/>"
                                     "<c:scaling><c:orientation val=\"" +
                                     orientation +
                                     "\"/></c:scaling><c:crossAx val=\"4\"/></c:catAx>"
                                     "<c:valAx><c:axId val=\"4\"/><c:crossAx val=\"3\"/></c:valAx>");
        const QImage top = image.copy(300, 2, 600, 50);
        return countOf(top, 1) == 0 && top != top.copy(0, 0, 1, 1).scaled(top.size());
    };
    EXPECT_FALSE(hasInkAtTheTop("minMax"));
    EXPECT_TRUE(hasInkAtTheTop("maxMin"));
}

TEST(ChartScale, takesRoundNumbersAroundTheData)
{
    struct Case {
        double low, high;
        double minimum, maximum, step;
    };
    for (const Case& one : {Case{-4, 28.6, -10, 35, 5},
                            {1, 8, 0, 9, 1},
                            {95, 100, 94.5, 100.5, 0.5},
                            {0, 0, 0, 1.1, 0.1},
                            {5, 5, 0, 5.5, 0.5}}) {
        Range range;
        range.include(one.low);
        range.include(one.high);
        const Scale scale = Scale::of(range, Axis(), 10);
        EXPECT_NEAR(scale.minimum, one.minimum, 1e-9) << one.high;
        EXPECT_NEAR(scale.maximum, one.maximum, 1e-9) << one.high;
        EXPECT_NEAR(scale.step, one.step, 1e-9) << one.high;
    }
    Axis axis;
    axis.minimum = 10;
    axis.maximum = 0; // the wrong way round
    axis.majorUnit = 1e-12;
    EXPECT_LE(Scale::of(Range(), axis, 10).ticks().size(), 1000u);
}

TEST(NumberFormat, followsTheCodesOfSpreadsheets)
{
    struct Case {
        double value;
        const char* code;
        const char* text;
    };
    for (const Case& one : {Case{0.1 + 0.2, "General", "0.3"},
                            {1234.5, "#,##0", "1,235"},
                            {0.256, "0.0%", "25.6%"},
                            {-3, "0;(0)", "(3)"},
                            {5, "\"$\"0.00", "$5.00"},
                            {1.5, "0.##", "1.5"},
                            {43831, "yyyy-mm-dd", "2020-01-01"},
                            {1500000, "0.0,,\"M\"", "1.5M"},
                            {0, "0;-0;\"none\"", "none"}})
        EXPECT_EQ(formattedNumber(one.value, one.code).toStdString(), one.text) << one.code;
}
