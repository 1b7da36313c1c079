#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <functional>

static void layArt(const SlideFile& file, const QRectF& place)
{
    const pugi::xml_node art =
        appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 900, "Art", place, {}, "");
    setFill(art.child("p:spPr"), "#303030");
}

TEST(Pages, wordsThatStandOnArtOfTheDeckGetACalmPanel)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QRectF words = readSlide(file).shapes[1].seen();
    layArt(file, centredIn(words, words.size() / 2));

    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QVector<SlideShape> shapes = readSlide(result).shapes;
    const auto panel = std::find_if(shapes.begin(), shapes.end(), [](auto& one) { return one.unitType == "i"; });
    ASSERT_NE(panel, shapes.end());
    EXPECT_TRUE(std::all_of(shapes.begin(), shapes.end(), [&](const SlideShape& one) {
        return !one.hasText() || one.placeholder == "title" || panel->box.contains(one.seen());
    }));
    const Theme theme(result);
    EXPECT_GE(contrast(over(theme.fillOf(panel->node), "#303030"), shapes.last().lines.first().ink), 3);
}

TEST(Pages, noCalmPanelEndsWithinABlot)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QRectF words = readSlide(file).shapes[1].seen();
    layArt(file, centredIn(words, words.size() / 2));
    const auto panelsOf = [](const Work& work) {
        QVector<QRectF> panels;
        for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
            if (shape.unitType == "i")
                panels += shape.box;
        return panels;
    };
    const Work calm = tidiedInPlace(file);
    ASSERT_EQ(calm.outcome, Work::Done) << calm.problem.toStdString();
    const QVector<QRectF> panels = panelsOf(calm);
    ASSERT_FALSE(panels.isEmpty());

    const double size = panels.first().height() / 6;
    const QRectF blot(panels.first().left() - size / 2, panels.first().center().y(), size, size);
    layArt(file, blot);
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const QRectF& panel : panelsOf(work))
        EXPECT_TRUE(panel.contains(blot) || !panel.intersects(blot));
}

// Above two boxes, with what `add` puts below the headline's words.
static SlideContent withHeadBand(const std::function<void(SlideFile&, const QRectF&)>& add, SlideFile& result,
                                 const QString& boxes = "accent1")
{
    SlideFile file = sampleSlide(Flow);
    QRectF headline;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            headline = shape.seen();
        else if (shape.group < 0)
            shape.node.parent().remove_child(shape.node);
    for (const double left : {150.0, 600.0})
        setFill(appendTextBox(file.shapeTree(), 300 + int(left), "Box", {left, 220, 200, 200}, {24, "bg1"}, "Hall")
                    .child("p:spPr"),
                boxes);
    add(file, headline);
    const Work work = tidiedInPlace(file);
    result = SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value();
    return readSlide(result);
}

static const SlideShape* bandIn(const SlideContent& content)
{
    const auto band = std::find_if(content.shapes.begin(), content.shapes.end(),
                                   [](const SlideShape& one) { return one.unitType == "i"; });
    return band == content.shapes.end() ? nullptr : band;
}

TEST(Pages, aHeadlineGetsABandWhereNothingElseGivesTheSlideALook)
{
    for (const bool hasSubtitle : {false, true}) {
        SlideFile result = sampleSlide(Flow);
        const auto addSubtitle = [&](SlideFile& file, const QRectF& words) {
            if (hasSubtitle)
                appendTextBox(file.shapeTree(), 800, "Subtitle", {words.left(), words.bottom() + 4, 300, 24}, {14},
                              "Hall");
        };
        const SlideContent content = withHeadBand(addSubtitle, result);
        const SlideShape* band = bandIn(content);
        EXPECT_EQ(!band, hasSubtitle);
        if (!band)
            continue;
        const auto title = std::find_if(content.shapes.begin(), content.shapes.end(),
                                        [](auto& one) { return one.placeholder == "title"; });
        EXPECT_NEAR(band->box.width(), content.size.width(), 1);
        EXPECT_NEAR(title->seen().center().y(), band->box.center().y(), 3);
        EXPECT_GE(contrast(Theme(result).fillOf(band->node), title->lines.first().ink), readableContrast);
    }
}

TEST(Pages, aHeadlineGetsNoBandInAColourThatTheSlideDoesntHave)
{
    SlideFile result = sampleSlide(Flow);
    EXPECT_FALSE(bandIn(withHeadBand([](auto&, auto&) {}, result, "#D02020")));
}

TEST(Pages, theBandOfAHeadlineEndsAtItsOrnamentAndNoLowerThanItsWords)
{
    for (const double gap : {0, 12}) { // from the words to a short bar; without one there is air
        SlideFile result = sampleSlide(Flow);
        double end = 0;
        const auto addBar = [&](SlideFile& file, const QRectF& words) {
            end = words.bottom() + gap;
            if (gap > 0)
                setFill(appendTextBox(file.shapeTree(), 800, "Bar", {words.left(), end, 80, 4}, {}, "").child("p:spPr"),
                        "#F0B030");
        };
        const SlideContent content = withHeadBand(addBar, result);
        const SlideShape* band = bandIn(content);
        ASSERT_TRUE(band) << gap;
        EXPECT_NEAR(band->box.bottom(), end, 1) << gap;
    }
}

TEST(Pages, theBandOfAHeadlineSuitsAPageWithArtAtItsSideAndADarkOne)
{
    struct Case {
        const char* name;
        QRectF art;  // in the layout
        double left; // of the band, and its fill if that is the art's
        bool takesColour;
        const char* page;
    };
    const QRectF words(60, 30, 800, 50);
    for (const Case& one : {Case{"bar", {0, 0, 40, 540}, 40, false, ""}, Case{"tab", {0, 30, 20, 50}, 0, true, ""},
                            Case{"marks", {0, 60, 40, 100}, -1, false, ""}, Case{"dark", {}, 0, false, "#14181C"},
                            Case{"corner", {880, 20, 50, 50}, -1, false, ""}}) {
        SlideFile result = sampleSlide(Flow);
        const SlideContent content = withHeadBand(
            [&](SlideFile& file, const QRectF&) {
                for (const SlideShape& shape : readSlide(file).shapes)
                    if (shape.placeholder == "title")
                        setBox(shape.node, words);
                if (!one.art.isEmpty())
                    layArt(file, one.art);
                if (*one.page) {
                    pugi::xml_node page = file.shapeTree().parent();
                    appendMarkup(page, "<p:bg><p:bgPr><a:solidFill>" + colorMarkup(one.page) +
                                           "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
                    page.prepend_move(page.last_child());
                }
            },
            result);
        const SlideShape* band = bandIn(content);
        ASSERT_EQ(bool(band), one.left >= 0) << one.name;
        if (!band)
            continue;
        const QColor fill = Theme(result).fillOf(band->node);
        EXPECT_NEAR(band->box.left(), one.left, 3) << one.name;
        EXPECT_EQ(fill == QColor("#303030"), one.takesColour) << one.name;
        for (const SlideShape& shape : content.shapes)
            if (shape.placeholder == "title")
                EXPECT_GE(contrast(fill, shape.lines.first().ink), readableContrast) << one.name;
    }
}

TEST(Pages, noHeadlineStandsOnABrownBand)
{
    for (const char* accent : {"1F6FB5", "D9A441"}) {
        const SlideFile file = sampleSlide(Photo);
        const pugi::xml_node colours =
            file.root(file.target(file.master(), "theme")).child("a:themeElements").child("a:clrScheme");
        for (pugi::xml_node entry : colours.children())
            if (QString(entry.name()).startsWith("a:accent") || is(entry, "a:dk2")) {
                entry.remove_children();
                set(entry.append_child("a:srgbClr"), "val", accent);
            }
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder != "title")
                file.shapeTree().remove_child(shape.node);
        appendTextBox(file.shapeTree(), 300, "Words", {60, 200, 840, 60}, {24, "tx1", "ctr"}, "We dig by hand");
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        bool hasBand = false;
        for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value_or(file)).shapes)
            hasBand |= shape.unitType == "i" && shape.box.width() > 0.99 * file.size().width();
        EXPECT_EQ(hasBand, accent == QString("1F6FB5")) << accent;
    }
}

TEST(Pages, aBandDoesntClashWithTheHeadOfATable)
{
    for (const char* head : {"#2F6F9C", "#12343A"}) { // nearly the band's colour, and one that nobody confuses with it
        const SlideFile file = sampleSlide(Table);
        const pugi::xml_node colours =
            file.root(file.target(file.master(), "theme")).child("a:themeElements").child("a:clrScheme");
        for (pugi::xml_node entry : colours.children())
            if (QString(entry.name()).startsWith("a:accent")) {
                entry.remove_children();
                set(entry.append_child("a:srgbClr"), "val", "3B7078");
            }
        for (const pugi::xml_node cell : descendants(descendants(file.shapeTree(), "a:tr").front(), "a:tcPr")) {
            pugi::xml_node look = cell;
            look.remove_children();
            appendMarkup(look, "<a:solidFill>" + colorMarkup(head) + "</a:solidFill>");
        }
        const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const SlideContent content = readSlide(result);
        const SlideShape* band = bandIn(content);
        ASSERT_TRUE(band) << head;
        EXPECT_EQ(Theme(result).fillOf(band->node) == QColor(head), head == QString("#2F6F9C"))
            << Theme(result).fillOf(band->node).name().toStdString();
    }
}

TEST(Pages, neitherATableWithoutRowsNorWhatLiesBesideThePageTakesAHeadlinesBand)
{
    SlideFile result = sampleSlide(Flow);
    const auto add = [](SlideFile& file, const QRectF& words) {
        const SlideFile other = sampleSlide(Table);
        pugi::xml_node table = file.shapeTree().append_copy(descendants(other.shapeTree(), "p:graphicFrame").front());
        while (descendants(table, "a:tbl").front().remove_child("a:tr"))
            ;
        setBox(table, {500, 300, 100, 100});
        for (const double left : {-60.0, file.size().width() + 4})
            setFill(appendTextBox(file.shapeTree(), 900 + int(left), "Note", {left, words.top(), 40, words.height()},
                                  {}, "")
                        .child("p:spPr"),
                    "#F0B030");
    };
    const SlideContent content = withHeadBand(add, result);
    const SlideShape* band = bandIn(content);
    ASSERT_TRUE(band);
    EXPECT_NEAR(band->box.width(), content.size.width(), 1);
}
