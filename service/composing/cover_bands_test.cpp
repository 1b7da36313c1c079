/*
 * Checks the band of colour that tidying in place puts on covers: on which pages it appears, its
 * colour, its height and where the text then stands. Tests start from plainCover(), put lines and
 * emblems into the layout, and titles and other text into the slide. bandOf() tidies the slide and
 * finds the band in the result. The tests on text positions call tidiedInPlace() themselves and
 * look shapes up by id, which tidying has to keep.
 */
#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

const QRectF logo(860, 24, 40, 40);

SlideFile plainCover(const char* logoColour)
{
    const SlideFile file = sampleSlide(End);
    // The sample's own shapes go, so that what a test adds is alone on the slide. The logo goes
    // into the layout's tree instead.
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(layout, 100, "Logo", logo, {12}, " ").child("p:spPr"), logoColour);
    return file;
}

struct Band {
    QRectF box;
    QColor fill;
};

std::optional<Band> bandOf(const SlideFile& file)
{
    const Work work = tidiedInPlace(file);
    // EXPECT, because ASSERT needs a function that returns nothing. If the result can't be opened,
    // the input slide is searched in its place and the test goes on.
    EXPECT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value_or(file);
    // The band is the first "i" unit without text that is higher than 50; lower ones are passed
    // over.
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.unitType == "i" && !shape.hasText() && shape.box.height() > 50)
            return Band{shape.box, Theme(result).fillOf(shape.node)};
    return {};
}

} // namespace

TEST(CoverBands, takeInTheLineBelowTheTitleButNoDrawnScene)
{
    struct Case {
        double size;
        double line; // its height on the page; 0 without one
        int flowers;
        bool getsBand;
    };
    // The first element names Case, from which the type of the list is deduced. The last case
    // differs from the first by its ten drawings alone, and they keep the band away.
    for (const auto& [size, line, flowers, getsBand] :
         {Case{30, 0, 0, true}, {58, 0, 0, true}, {30, 278, 0, true}, {30, 0, 10, false}}) {
        const SlideFile file = plainCover("#204080");
        if (line > 0)
            setFill(appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 101, "Line",
                                  {60, line, 800, 2}, {1}, " ")
                        .child("p:spPr"),
                    "#204080");
        appendTextBox(file.shapeTree(), 10, "Title", {60, 200, 800, 70}, {size}, "Fields, orchards and tables");
        appendTextBox(file.shapeTree(), 11, "Line", {60, 290, 800, 40}, {20}, "Ann Lee");
        for (int flower = 0; flower < flowers; ++flower)
            setFill(appendTextBox(file.shapeTree(), 20 + flower, "Flower", {60 + 80.0 * flower, 470, 20, 20}, {12}, "")
                        .child("p:spPr"),
                    "accent2");
        const std::optional<Band> band = bandOf(file);
        ASSERT_EQ(bool(band), getsBand) << size << ' ' << line << ' ' << flowers;
        if (!band)
            continue;
        EXPECT_FALSE(band->box.intersects(logo));
        // The line runs from 278 to 280, between the title, which ends at 270, and the text at
        // 290. The band has to reach past both its edges, not end on them.
        EXPECT_TRUE(line == 0 || (band->box.top() < line && band->box.bottom() > line + 2));
    }
}

TEST(CoverBands, haveTheColourOfALogo)
{
    const SlideFile file = plainCover("#90D090");
    appendTextBox(file.shapeTree(), 10, "Title", {60, 200, 800, 70}, {36, "#000000"}, "Fields and tables");
    appendTextBox(file.shapeTree(), 11, "Line", {60, 290, 800, 40}, {20, "#000000"}, "Ann Lee");
    const std::optional<Band> band = bandOf(file);
    ASSERT_TRUE(band);
    EXPECT_LT(hueDistance(band->fill, "#90D090"), 30) << band->fill.name().toStdString();
    // White on #90D090 itself has a contrast of about 1.8 by the WCAG formula, so the logo's
    // colour can't be taken as it is: the band needs a darker tone of a similar hue.
    EXPECT_GE(contrast(band->fill, Qt::white), 4.4);
}

TEST(CoverBands, stayAwayFromQuietOrFullPagesAndColouredTitles)
{
    for (const auto& [page, drawn, ink] : {std::tuple("#FFFFFF", "#808080", "#222222"),
                                           {"#C23020", "#FFD23F", "#FFD23F"},
                                           {"#000099", "#FFFFFF", "#FFFFFF"}}) {
        const SlideFile file = plainCover(drawn);
        setFill(appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 101, "Line",
                              {60, 480, 800, 2}, {1}, " ")
                    .child("p:spPr"),
                drawn);
        pugi::xml_node slide = file.shapeTree().parent();
        appendMarkup(slide, "<p:bg><p:bgPr><a:solidFill>" + colorMarkup(page) +
                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
        // p:bg has to stand before the shape tree in p:cSld, but the markup was added at the end,
        // so it is moved to the front.
        slide.prepend_move(slide.last_child());
        appendTextBox(file.shapeTree(), 10, "Title", {60, 200, 800, 70}, {36, ink}, "Fields and tables");
        // bandOf() also expects the work to be done, so a refused slide doesn't pass as one
        // without a band.
        EXPECT_FALSE(bandOf(file)) << page;
    }
}

TEST(CoverBands, areABrighterToneOfEvenDarkPagesWhoseTitlesAreLargeAlready)
{
    const QColor page("#181830");
    struct Case {
        double size;
        const char* emblem; // of the page, at its left end
        bool getsBand;
    };
    // Against the first case, the second changes the emblem alone and the third the size alone. An
    // emblem in the page's own colour can't be seen and allows a band; a slightly brighter one, at
    // 240 to 280 beside the title's box from 200 to 310, prevents it.
    for (const auto& [size, emblem, getsBand] :
         {Case{80, "#181830", true}, {80, "#1C1C38", false}, {28, "#181830", false}}) {
        const SlideFile file = plainCover("#202040");
        setFill(appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 101, "Emblem",
                              {10, 240, 40, 40}, {12}, " ")
                    .child("p:spPr"),
                emblem);
        pugi::xml_node slide = file.shapeTree().parent();
        appendMarkup(slide, "<p:bg><p:bgPr><a:solidFill>" + colorMarkup(page.name()) +
                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
        slide.prepend_move(slide.last_child());
        appendTextBox(file.shapeTree(), 10, "Title", {60, 200, 840, 110}, {size, "#FFFFFF"}, "Fields and tables");
        const std::optional<Band> band = bandOf(file);
        ASSERT_EQ(bool(band), getsBand) << size << ' ' << emblem;
        if (band)
            EXPECT_LT(hueDistance(band->fill, page), 10) << band->fill.name().toStdString();
    }
}

TEST(CoverBands, letTitlesBeginWhereThoseOfOtherSlidesDo)
{
    constexpr double left = 60;
    // The titles grow longer while box and letter size stay the same, so a shift that depends on
    // the width of the text would show as a left edge away from 60.
    for (const char* title : {"Fields and orchards", "Fields, orchards and long tables",
                              "Fields, orchards and very long tables", "Fields, orchards and other very long tables"}) {
        const SlideFile file = plainCover("#204080");
        appendTextBox(file.shapeTree(), 10, "Title", {left, 200, 840, 70}, {36}, title);
        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        EXPECT_NEAR(boxOf(findShape(SlideFile::open(work.file)->shapeTree(), 10)).left(), left, 1) << title;
    }
}

TEST(CoverBands, areAsHighAsAnUprightLineBesideThem)
{
    const SlideFile file = plainCover("#204080");
    // It runs from 180 to 320, past both ends of the title's box from 215 to 285, so a band fitted
    // to the title alone would miss these edges.
    const QRectF line(40, 180, 5, 140);
    setFill(appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 101, "Line", line, {1}, " ")
                .child("p:spPr"),
            "#204080");
    appendTextBox(file.shapeTree(), 10, "Title", {60, 215, 800, 70}, {36}, "Fields and tables");
    const std::optional<Band> band = bandOf(file);
    ASSERT_TRUE(band);
    EXPECT_NEAR(band->box.top(), line.top(), 1);
    EXPECT_NEAR(band->box.bottom(), line.bottom(), 1);
}

TEST(CoverBands, keepTitlesThatEndAtTheRightAndAirBelowLinesAboveThem)
{
    constexpr double letters = 20;
    const SlideFile file = plainCover("#204080");
    appendTextBox(file.shapeTree(), 10, "Line", {200, 200, 560, 30}, {letters}, "Ann Lee, the orchard");
    // The boxes overlap by 4 at first: the line ends at 230 and the title begins at 226.
    // Afterwards more than half the line's letter size, 10, must lie between them.
    appendTextBox(file.shapeTree(), 11, "Title", {200, 226, 560, 90}, {36},
                  "Fields, orchards and other very long tables in the old town");
    const auto look = [](const SlideFile& slide, int text) {
        return textBodyOf(findShape(slide.shapeTree(), text)).child("a:p").child("a:pPr");
    };
    for (const int text : {10, 11})
        set(look(file, text), "algn", "r");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    const QRectF line = boxOf(findShape(result.shapeTree(), 10)), title = boxOf(findShape(result.shapeTree(), 11));
    EXPECT_STREQ(look(result, 11).attribute("algn").value(), "r");
    // Both boxes ended at 760 before. They may move, as long as their right edges still agree to
    // within 1.
    EXPECT_NEAR(line.right(), title.right(), 1);
    EXPECT_GT(title.top() - line.bottom(), 0.5 * letters);
}
