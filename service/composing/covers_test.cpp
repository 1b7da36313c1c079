/*
 * Checks how far the words and pictures of a cover may grow, and which edges, lines and panels
 * they have to respect. One group of tests lays out a slide, calls tidiedInPlace and reads the
 * saved file back; another asks EdgesBelow, straddlesArt, artIn and PageMarks directly about
 * painted images or layouts. Art of the page usually goes into the layout's tree and words into
 * the slide's. PageMarks is built from a file after its marks are in place, and is built anew when
 * they change. Results are opened after their outcome has been checked.
 */
#include "service/composing/offers_test.h"

#include "service/composing/changes/harm.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/page_marks.h"
#include "service/matching/fitting/measure.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QBuffer>

// Both lines have one width, so that they seem to be centred, too.
TEST(Covers, keepLinesAtTheLeftEdgeWhereTheyBegin)
{
    const SlideFile file = sampleSlide(End);
    const QRectF page({}, file.size());
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(layout, 100, "Ornament", {0.85 * page.width(), 0, 0.05 * page.width(), page.height()}, {12}, " ");
    setFill(findShape(layout, 100).child("p:spPr"), "accent1");
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 10, "Title", {60, 200, 500, 60}, {40}, "Slow days");
    // The same words twice at half the size are about as wide as the title. The line begins 3
    // further left, so neither left edge nor middle is shared exactly.
    appendTextBox(file.shapeTree(), 11, "Line", {57, 262, 500, 30}, {20}, "Slow days Slow days");

    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideContent content = readSlide(*SlideFile::open(work.file));
    // Panels have no text and are left out, so the two entries are the title and its line.
    QVector<SlideShape> texts;
    for (const SlideShape& shape : content.shapes)
        if (shape.hasText())
            texts += shape;
    ASSERT_EQ(texts.size(), 2);
    EXPECT_GT(texts[0].size(), 45);
    // The edges were 3 apart. Up to 8 is allowed after growing, which a line centred below the
    // title would miss if the widths differed more.
    EXPECT_NEAR(texts[0].box.left(), texts[1].box.left(), 8);
}

TEST(Covers, bandsOnPaperHaveEdgesThatStainsHaveNot)
{
    const QRectF page(0, 0, 320, 240), words(100, 110, 120, 20);
    QImage paper(320, 240, QImage::Format_RGB32);
    for (int y = 0; y < 240; ++y)
        for (int x = 0; x < 320; ++x) {
            // The band is 20 darker from row 98 to row 141, well beyond the grain of 0 to 8. The
            // stain is 4 columns wide and differs by 6 in green alone.
            const int grain = (x * 7 + y * 13 + x * y) % 9, band = y >= 98 && y < 142 ? 20 : 0;
            const int stain = x >= 230 && x < 234 ? 6 : 0;
            paper.setPixel(x, y, qRgb(240 - grain - band, 220 - grain - band - stain, 180 - grain - band));
        }
    EdgesBelow edges(paper, page, words);
    // Both ends of the band, 98 and 142, lie between 80 and 160. The next range, 105 to 135, lies
    // within the band and meets neither.
    EXPECT_TRUE(edges.areAboveAndBelow(80, 160));
    EXPECT_FALSE(edges.areAboveAndBelow(105, 135));
    // From 104 to 136 this box stays inside the band, though it runs across the stain at 230. The
    // next one begins at 90 and so crosses the edge at 98.
    EXPECT_FALSE(edges.areCrossedBy({70, 104, 180, 32}));
    EXPECT_TRUE(edges.areCrossedBy({90, 90, 140, 38}));
}

// Whatever room there is beyond them.
TEST(Covers, keepTheirAirToPanelsAndLinesOfThePage)
{
    const struct {
        QRectF drawn;
        QString ink;
        // The title's box ends at 260. On the panel, which ends at 300, it may come down to 265,
        // so 35 stay free; above the line at 264 it has to stop at 262.
        double lowest; // end of the words
    } cases[] = {{{50, 180, 600, 120}, "#ffffff", 265}, {{60, 264, 600, 2}, "#224488", 262}};
    for (const auto& [drawn, ink, lowest] : cases) {
        const SlideFile file = sampleSlide(End);
        const QRectF page({}, file.size());
        const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
        appendTextBox(layout, 100, "Drawn", drawn, {12}, " ");
        appendTextBox(layout, 101, "Ornament", {0.85 * page.width(), 0, 0.05 * page.width(), page.height()}, {12}, " ");
        for (const int shape : {100, 101})
            setFill(findShape(layout, shape).child("p:spPr"), "#224488");
        for (const SlideShape& shape : readSlide(file).shapes)
            file.shapeTree().remove_child(shape.node);
        appendTextBox(file.shapeTree(), 10, "Title", {60, 210, 500, 50}, {40, ink}, "Slow days");

        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
            if (shape.text() == "Slow days") {
                // The left edge has to stay, so larger letters can spread just to the right or
                // upwards, apart from the little room below.
                EXPECT_NEAR(shape.box.left(), 60, 1);
                EXPECT_LE(shape.box.bottom(), lowest);
            }
    }
}

TEST(Covers, haveABandInTheTitlesColourRatherThanInAnOrnamentsThatHasToBeDarkened)
{
    const SlideFile file = sampleSlide(End);
    pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    // remove_child takes away one child at a time and returns false when none of that name is
    // left, which ends the loop. The ornament added next is then the sole art among these kinds.
    for (const char* name : {"p:sp", "p:pic", "p:grpSp"})
        while (layout.remove_child(name)) {
        }
    appendTextBox(layout, 100, "Ornament", {280, 0, 400, 150}, {12}, " ");
    setFill(findShape(layout, 100).child("p:spPr"), "#E85D5D");
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 10, "Title", {180, 250, 600, 60}, {40, "#4A6A87", "ctr"}, "How the harbour grew");
    appendTextBox(file.shapeTree(), 11, "Line", {180, 320, 600, 30}, {18, "#4A6A87", "ctr"}, "Ann Lee, 4 March");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // The sample is taken 3 pixels from the left edge, beside the words, at the height of 280 on a
    // page of 540. That is the middle of the title's former box, 250 to 310.
    const QColor band = work.picture.pixelColor(3, work.picture.height() * 280 / 540);
    // The title's ink has more blue than red, the ornament's more red than blue. A plain white
    // page has both alike and fails, too.
    EXPECT_GT(band.blue(), band.red()) << band.name().toStdString();
}

TEST(Covers, wordsOnABandOfOrnamentsDontStandOverItsEdge)
{
    // The page is 960 wide and its image 320, so a pixel covers 3 points and row 35 begins at 105.
    const QRectF page(0, 0, 960, 540), words(40, 30, 500, 45);
    QImage ground(320, 180, QImage::Format_RGB32);
    for (int y = 0; y < 180; ++y)
        for (int x = 0; x < 320; ++x) // with teeth at its lower end, at a height of 105 to 120
            ground.setPixel(x, y, y < 35 + x % 6 && x % 6 < 3 ? qRgb(255, 221, 102) : qRgb(255, 255, 255));
    // A box from 30 to 95 ends before the art does. From 75 to 140 it reaches over the art's end,
    // and from 200 on it is clear of it.
    EXPECT_FALSE(straddlesArt(ground, page, words, {40, 30, 700, 65}));
    EXPECT_TRUE(straddlesArt(ground, page, words, {40, 75, 700, 65}));
    EXPECT_FALSE(straddlesArt(ground, page, words, {40, 200, 700, 65}));
    // Moved down by 60, the former words reach from 90 to 135 and cross the end themselves, so the
    // new place is no worse.
    EXPECT_FALSE(straddlesArt(ground, page, words.translated(0, 60), {40, 75, 700, 65})); // it has always done so
}

TEST(Covers, leaveALineOfAirAtTheEndOfAPanel)
{
    const SlideFile file = sampleSlide(End);
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(layout, 100, "Panel", {50, 150, 600, 180}, {12}, " ");
    setFill(findShape(layout, 100).child("p:spPr"), "#224488");
    const PageMarks marks(file);
    const QRectF former(70, 260, 300, 20);
    // The panel ends at 330. Moved by 32 the words end at 312 and leave 18, enough for the 16
    // asked for; moved by 38 they leave 12, which is too little.
    EXPECT_TRUE(marks.leaveAir(former, former.translated(0, 32), 16, 1));
    EXPECT_FALSE(marks.leaveAir(former, former.translated(0, 38), 16, 1));
}

TEST(Covers, andOtherPagesHaveLinesThatMayCutWords)
{
    const SlideFile file = sampleSlide(Cover);
    const pugi::xml_node line = appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 900, "Line",
                                              {480, 120, 1, 300}, {}, "");
    setFill(line.child("p:spPr"), "#303030");
    const PageMarks marks(file);
    // Makes a single painted line, 200 wide, that stands at heights 200 to 224 and so beside the
    // drawn line, which runs from 120 to 420.
    const auto wordsAt = [](double left) { return PaintedLines{{1, {{{left, 200, 200, 24}, "Beans"}}}}; };
    // From 400 the words reach to 600 and cross the line at 480. From 500 they begin to its right.
    EXPECT_TRUE(marks.cut(wordsAt(400)));
    EXPECT_FALSE(marks.cut(wordsAt(500)));
}

TEST(Covers, andOtherPagesHaveFramesForPictures)
{
    const SlideFile file = sampleSlide(ShortPoints);
    appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 900, "Frame", {60, 60, 300, 320}, {}, "");
    const PageMarks marks(file);
    // The frame spans 60 to 360 and 60 to 380. This picture keeps 10 to each side of it, as a
    // framed one does.
    EXPECT_TRUE(marks.frame({70, 70, 280, 300}));
    // It ends at 370 and 390, which is 10 beyond the frame both to the right and below.
    EXPECT_FALSE(marks.frame({80, 80, 290, 310})) << "it has slipped out";
    // It lies wholly inside, but covers 10000 of the frame's 96000, about a tenth, so the frame
    // isn't its own.
    EXPECT_FALSE(marks.frame({70, 70, 100, 100})) << "it lies on a panel";
}

TEST(Covers, growBetweenTheEndsOfTheirLine)
{
    const SlideFile file = sampleSlide(End);
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    // The height is 0, so the mark has a length but no area. Its colour comes from the outline
    // added below, not from a fill.
    appendTextBox(layout, 100, "Line", {100, 284, 740, 0}, {12}, " ");
    pugi::xml_node line = findShape(layout, 100).child("p:spPr");
    set(line.child("a:prstGeom"), "prst", "line");
    appendMarkup(line, "<a:ln><a:solidFill><a:srgbClr val='C6A04A'/></a:solidFill></a:ln>");
    const PageMarks marks(file);
    const QRectF title(115, 220, 660, 50), room(40, 100, 880, 180);
    // The title, from 115 to 775, stands between the line's ends at 100 and 840. The room is cut
    // to these with 1 to spare on each side, while its top and height stay.
    EXPECT_EQ(marks.withinLines(title, room, 42), QRectF(99, 100, 742, 180));
    // Moved by 60 the title begins at 55, before the line does, so the room is returned as it was.
    EXPECT_EQ(marks.withinLines(title.translated(-60, 0), room, 42), room) << "it crosses that already";
    // Widened by 50 on both sides the title would begin at 65, beyond the line's start, although
    // the former one didn't.
    EXPECT_FALSE(marks.leaveAir(title, title.adjusted(-50, 0, 50, 0), 42, 1.1));
    // This title ends at 845, just 5 past the line. Its own end then becomes the limit, so the
    // room doesn't cut into words that are there already.
    const QRectF longer = title.adjusted(0, 0, 70, 0); // it ends just behind the line
    EXPECT_EQ(marks.withinLines(longer, room, 42).right(), longer.right());

    setBox(findShape(layout, 100), {100, 284, 740, 9.6});
    set(line.child("a:prstGeom"), "prst", "rect");
    setFill(line, "#C6A04A");
    // The marks are read again, since those above were taken while the line was thin. A filled bar
    // 9.6 high has to give the same room.
    EXPECT_EQ(PageMarks(file).withinLines(title, room, 42), QRectF(99, 100, 742, 180)) << "a bold one";
}

TEST(Covers, getNoPanelWhereADrawingTakesMuchOfThePage)
{
    const SlideFile file = sampleSlide(End);
    const QRectF page({}, file.size());
    // The drawing takes the right two fifths of the page, and the words are moved into the part
    // from 0.05 to 0.55 of the width, clear of it.
    const QRectF art(0.6 * page.width(), 0, 0.4 * page.width(), page.height());
    appendTextBox(file.shapeTree(), 100, "Drawing", art, {12}, " ");
    setFill(findShape(file.shapeTree(), 100).child("p:spPr"), "accent1");
    // The drawing's own text is a single space. Trimming keeps it out, or it would be moved along
    // with the words.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (!shape.text().trimmed().isEmpty())
            setBox(shape.node, {0.05 * page.width(), shape.box.top(), 0.5 * page.width(), shape.box.height()});
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
        EXPECT_NE(shape.unitType, "i");
}

TEST(Covers, keepALineInTheMiddleBelowATitleAtTheSide)
{
    const SlideFile file = sampleSlide(End);
    const double middle = file.size().width() / 2;
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    // The title's middle is at 390, far from the page's. The line is centred on the page, so
    // moving it to the title's edge or middle would be seen below.
    appendTextBox(file.shapeTree(), 10, "Title", {40, 20, 700, 70}, {30}, "From fields to tables");
    appendTextBox(file.shapeTree(), 11, "Line", {middle - 300, 250, 600, 40}, {20, "tx1", "ctr"}, "Lecture 4");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 11)).center().x(), middle, 5);
}

// On a page of nothing but words all begin at the title's edge, whatever indent they had.
TEST(Covers, setIndentedLinesInLineWithTheTitle)
{
    const SlideFile file = sampleSlide(End);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 10, "Title", {40, 180, 700, 70}, {36}, "Seven days or fourteen");
    appendTextBox(file.shapeTree(), 11, "Line", {40, 260, 700, 40}, {20}, "Journal club");
    pugi::xml_node paragraph = textBodyOf(findShape(file.shapeTree(), 11)).child("a:p");
    // A paragraph may have no a:pPr yet. It is then added in front, since it has to come before
    // the runs. The indent of 216000 is about 17 points.
    const pugi::xml_node look = paragraph.child("a:pPr");
    set(look ? look : paragraph.prepend_child("a:pPr"), "marL", 216000);
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    // Makes sure that a band was laid behind the words and comes first in the list, as the rule on
    // indents is tested for such a page.
    ASSERT_EQ(readSlide(result).shapes.first().unitType, "i");
    paragraph = textBodyOf(findShape(result.shapeTree(), 11)).child("a:p");
    // A missing attribute would give -1 and fail: the indent has to be written as 0, so that none
    // from a style can come through.
    EXPECT_EQ(paragraph.child("a:pPr").attribute("marL").as_int(-1), 0);
}

TEST(Covers, keepAQuotationInLineWithANameFarBelow)
{
    const SlideFile file = sampleSlide(End);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 10, "Title", {115, 180, 730, 60}, {37}, "“Sculpture is an art of the open air.”");
    // The name begins 115 below the quotation's end. Both boxes share the left edge 115, and far
    // apart as they are, they still have to move together.
    appendTextBox(file.shapeTree(), 11, "Line", {115, 355, 730, 40}, {20}, "Somebody who should know");
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#F2F1ED") +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    // The ground has to stand before the shape tree, but was appended behind it.
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 10)).left(), boxOf(findShape(result.shapeTree(), 11)).left(), 8);
}

TEST(Covers, letTheTitleGrowPastLargerLinesBelowIt)
{
    const SlideFile file = sampleSlide(End);
    pugi::xml_node title;
    // The first title placeholder is kept and all else is removed, including a second title if
    // there were one.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title" && !title)
            title = shape.node;
        else
            file.shapeTree().remove_child(shape.node);
    ASSERT_TRUE(title);
    setBox(title, {60, 150, 500, 50});
    // The title gets 20 points, less than the 24 of the line below it, so it has to overtake that
    // line.
    for (const pugi::xml_node run : descendants(title, "a:r"))
        set(lettersOf(run), "sz", 2000);
    appendTextBox(file.shapeTree(), 100, "Line", {60, 220, 500, 40}, {24}, "Ann Lee, the orchard");

    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideContent content = readSlide(*SlideFile::open(work.file));
    // Finds the title or the other text by its placeholder. If the title were lost, its size would
    // be 0 and the check below would fail.
    const auto sizeOf = [&](bool isTitle) {
        const auto shape = std::find_if(content.shapes.begin(), content.shapes.end(), [&](const SlideShape& one) {
            return one.hasText() && (one.placeholder == "title") == isTitle;
        });
        return shape == content.shapes.end() ? 0 : shape->size();
    };
    EXPECT_GT(sizeOf(true), sizeOf(false));
}

TEST(Covers, keepTheirWordsAboutAsWideAsThePictureBelowThem)
{
    const SlideFile file = sampleSlide(Photo);
    // The picture takes 0.56 of the width, in the middle. The title's box is far wider, so its
    // room alone wouldn't stop it from spreading past the picture.
    const QRectF page({}, file.size()), picture(0.22 * page.width(), 150, 0.56 * page.width(), 330);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, picture);
        else
            file.shapeTree().remove_child(shape.node);
    appendTextBox(file.shapeTree(), 100, "Title", {50, 36, page.width() - 100, 64}, {34, "tx1", "ctr"},
                  "Thank you. Boards are set up next door");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.hasText())
            EXPECT_LT(shape.size(), 1.25 * 34);
}

TEST(Covers, keepATitleLevelWithTheLineBesideIt)
{
    const SlideFile file = sampleSlide(Photo);
    const QRectF page({}, file.size());
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture)
            setBox(shape.node, {0, 0, page.width(), 0.84 * page.height()});
        else
            file.shapeTree().remove_child(shape.node);
    // The title's box is 36 high and the line's 28 but begins 4 lower, so both have their middle
    // 18 below this top.
    const double top = 0.88 * page.height();
    appendTextBox(file.shapeTree(), 100, "Title", {50, top, 280, 36}, {18}, "The site");
    appendTextBox(file.shapeTree(), 101, "Line", {350, top + 4, 500, 28}, {12}, "View from the lane to the hills");
    // Text anchored in the middle of its box makes the box's middle stand for that of the letters,
    // whatever size they grow to.
    for (const int text : {100, 101})
        set(textBodyOf(findShape(file.shapeTree(), text)).child("a:bodyPr"), "anchor", "ctr");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 100)).center().y(),
                boxOf(findShape(result.shapeTree(), 101)).center().y(), 3);
}

TEST(Covers, keepAPictureInTheMiddleBesideALogo)
{
    const SlideFile file = sampleSlide(Photo);
    // From 0.35 of the width and 0.3 wide, the picture is centred on the page before tidying.
    const QRectF page({}, file.size()), picture(0.35 * page.width(), 280, 0.3 * page.width(), 180);
    int id = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            setBox(shape.node, picture);
            id = shape.id;
        } else {
            file.shapeTree().remove_child(shape.node);
        }
    appendTextBox(file.shapeTree(), 100, "Title", {50, 36, page.width() - 100, 64}, {44, "tx1", "ctr"}, "Camp");
    appendTextBox(file.shapeTree(), 101, "Line", {50, 140, page.width() - 100, 90}, {28, "tx1", "ctr"},
                  "12 to 26 July");
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    // The logo stands in the lower right corner, from 130 to 60 before the right edge. Avoiding it
    // mustn't push the growing picture to the left.
    appendTextBox(layout, 102, "Logo", {page.width() - 130, page.height() - 90, 70, 60}, {12}, " ");
    setFill(findShape(layout, 102).child("p:spPr"), "accent1");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // The box is copied out before the temporary file goes at the end of the statement.
    const QRectF now = boxOf(findShape(SlideFile::open(work.file)->shapeTree(), id));
    EXPECT_GT(now.width(), picture.width());
    EXPECT_NEAR(now.center().x(), page.center().x(), 2);
}

// With a bar along its side, so that no band across it suits the page.
static SlideFile darkCover(bool hasBar = true)
{
    const SlideFile file = sampleSlide(End);
    // The bar belongs to the layout, so removing the slide's shapes below leaves it in place. Its
    // id, 99, keeps 100 and above free for the tests.
    if (hasBar)
        setFill(appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 99, "Bar", {936, 0, 24, 540},
                              {1}, " ")
                    .child("p:spPr"),
                "#E0B080");
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#203040") +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    // The ground has to precede the shape tree in p:cSld, so it is moved there from the end.
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    return file;
}

// Though their longest line stands in the page's middle.
TEST(Covers, keepTheLeftEdgeOfWordsThatGrowAsOne)
{
    // The boxes span 132 to 848, so their middle is 490. Words that were centred again after
    // growing would lose the edge at 132.
    constexpr double left = 132, large = 54, small = 24;
    const SlideFile file = darkCover(false);
    appendTextBox(file.shapeTree(), 10, "Title", {left, 200, 716, 65}, {large, "#FFFFFF"},
                  "Slow days in the old garden");
    appendTextBox(file.shapeTree(), 11, "Line", {left, 325, 716, 40}, {small, "#FFFFFF"}, "What we have learned");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes) {
        if (!shape.hasText())
            continue; // their band
        EXPECT_NEAR(shape.box.left(), left, 2);
        // Both have to grow a little, to more than 56.7 and 25.2, so that staying put doesn't
        // pass.
        EXPECT_GT(shape.size(), 1.05 * (shape.id == 10 ? large : small));
    }
}

TEST(Covers, showLinksThatCanBeRead)
{
    const SlideFile file = darkCover();
    appendTextBox(file.shapeTree(), 10, "Title", {260, 180, 400, 50}, {36, "#FFFFFF", "ctr"}, "Learn more");
    const pugi::xml_node line = appendTextBox(file.shapeTree(), 11, "Line", {260, 250, 400, 30}, {18, "#FFFFFF", "ctr"},
                                              "garden@orchard.example");
    // The link is made with an action that does nothing, so it needs no target in the package.
    appendMarkup(lettersOf(descendants(line, "a:r").front()), R"(<a:hlinkClick action="ppaction://noaction"/>)");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    // The element is looked up by its local name, whatever namespace prefix it was written with.
    EXPECT_TRUE(result.shapeTree().select_node(".//*[local-name()='hlinkClr']")) << "in the ink of its words";
}

TEST(Covers, growAsFarAsAPhotoBesideThemAllows)
{
    const SlideFile file = darkCover();
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    // The photo begins at 580 and the words end at 540, so the width for growth is nearly used up
    // and the title has to use the height.
    setFill(appendTextBox(layout, 100, "Photo", {580, 0, 380, 540}, {1}, " ").child("p:spPr"), "#E0B080");
    appendTextBox(file.shapeTree(), 10, "Title", {60, 150, 480, 150}, {40, "#FFFFFF"},
                  "Slow days and new plans in the old garden");
    appendTextBox(file.shapeTree(), 11, "Line", {60, 310, 480, 60}, {20, "#FFFFFF"}, "What we have learned");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Title and line are measured against their own former sizes: more than 46 and more than 23.
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
        EXPECT_GT(shape.size(), 1.15 * (shape.id == 10 ? 40 : 20));
}

TEST(Covers, keepAirBetweenTheirTitleAndAPhotoWhileTheirLinesGrow)
{
    const SlideFile file = darkCover();
    setFill(appendTextBox(file.shapeTree(), 9, "Photo", {430, 0, 530, 540}, {}, "").child("p:spPr"), "#E0B080");
    // The title is a single word, so it can't be broken at a space, and its box ends 10 before the
    // photo at 430.
    appendTextBox(file.shapeTree(), 10, "Title", {40, 150, 380, 130}, {40, "#FFFFFF"}, "Homecoming");
    appendTextBox(file.shapeTree(), 11, "Line", {40, 290, 370, 70}, {20, "#FFFFFF"}, "What all shops should know");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Nothing is asked of the title's size. The line below it has to pass 23, even if the title
    // can't grow along.
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
        if (shape.id == 11)
            EXPECT_GT(shape.size(), 1.15 * 20);
}

TEST(Covers, haveNoSmallLineLargerThanTheTextAboveIt)
{
    const SlideFile file = darkCover();
    setFill(appendTextBox(file.shapeTree(), 9, "Photo", {480, 0, 480, 540}, {}, "").child("p:spPr"), "#E0B080");
    appendTextBox(file.shapeTree(), 10, "Title", {40, 150, 380, 60}, {40, "#FFFFFF"}, "Homecoming");
    // A long text in a box 60 high leaves little to gain, while the short address below it has
    // plenty of room and could outgrow it.
    appendTextBox(file.shapeTree(), 11, "Text", {40, 230, 420, 60}, {17, "#FFFFFF"},
                  "My supervisors Prof. Ruth Adeyemi and Dr Colin Marsh, the rangers at Lake St Clair who pulled my "
                  "car out of the mud twice, all 23 landholders who let me in, and my parents.");
    appendTextBox(file.shapeTree(), 12, "Address", {40, 400, 300, 30}, {12, "#FFFFFF"}, "ann@hill-farm.example");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // The sizes are kept by id, so the order of shapes in the result doesn't matter. An id that
    // isn't found gives 0.
    QHash<int, double> sizes;
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
        sizes[shape.id] = shape.size();
    EXPECT_LE(sizes[12], sizes[11]);
}

TEST(Covers, haveLargerNamesBelowALargeTitleThatFillsItsRoom)
{
    const SlideFile file = sampleSlide(End);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    setFill(appendTextBox(file.shapeTree(), 9, "Photo", {530, 0, 430, 540}, {}, "").child("p:spPr"), "accent1");
    // The title ends at 520, next to the photo at 530, and is large already. The room that is left
    // should go to the name.
    appendTextBox(file.shapeTree(), 10, "Title", {60, 180, 460, 130}, {46}, "Fields and orchards that nobody owns");
    appendTextBox(file.shapeTree(), 11, "Name", {60, 340, 460, 40}, {22}, "Ann Lee, Hill Farm");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
        if (shape.id == 11)
            EXPECT_GT(shape.size(), 25);
}

TEST(Covers, haveLargerLinesRatherThanTheLargestTitle)
{
    const SlideFile file = darkCover();
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    // The hills begin at 250, so the title and four lines have to share the room above them.
    setFill(appendTextBox(layout, 100, "Hills", {0, 250, 960, 290}, {1}, " ").child("p:spPr"), "#E0B080");
    appendTextBox(file.shapeTree(), 10, "Title", {60, 80, 480, 50}, {40, "#FFFFFF"}, "Slow days");
    pugi::xml_node lines = textBodyOf(
        appendTextBox(file.shapeTree(), 11, "Lines", {60, 135, 480, 80}, {16, "#FFFFFF"}, "What we have learned"));
    // Three copies are added to the first paragraph, which makes four lines.
    for (int line = 1; line < 4; ++line)
        lines.append_copy(lines.child("a:p"));
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
        EXPECT_GT(shape.size(), 1.2 * (shape.id == 10 ? 40 : 16));
}

TEST(Covers, breakATitleThatIsAsWideAsItsRoomForLargerLetters)
{
    const struct {
        double room;
        QString title;
        // The size of the line below the title, which differs between the two cases.
        double line;
    } cases[] = {{840, "Slow days and new plans for the garden", 16}, {500, "Slow days in the garden", 26}};
    for (const auto& [room, title, line] : cases) {
        const SlideFile file = darkCover();
        const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
        // In the narrow case a panel from 600 on closes the room, 40 behind the end of the words
        // at 560.
        if (room < 600)
            setFill(appendTextBox(layout, 100, "Panel", {600, 0, 360, 540}, {1}, " ").child("p:spPr"), "#E0B080");
        appendTextBox(file.shapeTree(), 10, "Title", {60, 200, room, 50}, {40, "#FFFFFF"}, title);
        appendTextBox(file.shapeTree(), 11, "Line", {60, 260, room, 30}, {line, "#FFFFFF"},
                      room < 600 ? "What we have learned in the last year" : "What we have learned");
        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        // The title has to pass 50. The line has to pass 20 if it had 16, but for 26 the limit is
        // 24 instead of 32.5, so a line that is large already may even give way a little.
        for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
            EXPECT_GT(shape.size(), shape.id == 10 ? 1.25 * 40 : std::min(1.25 * line, 24.0));
    }
}

TEST(Covers, breakATitleEvenlyRatherThanBeforeAYear)
{
    const SlideFile file = darkCover();
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    setFill(appendTextBox(layout, 100, "Panel", {600, 0, 360, 540}, {1}, " ").child("p:spPr"), "#E0B080");
    appendTextBox(file.shapeTree(), 10, "Title", {60, 150, 480, 100}, {40, "#FFFFFF"}, "Isle of birds fieldwork 2026");
    appendTextBox(file.shapeTree(), 11, "Line", {60, 270, 480, 30}, {16, "#FFFFFF"}, "What we have learned");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    // Above 52 the title no longer fits its room in one line. Broken in the middle it leaves two
    // parts of similar length, while a break before the year would leave a long first line that
    // holds the letters back.
    EXPECT_GT(readSlide(*SlideFile::open(work.file)).shapes.first().size(), 1.3 * 40);
}

TEST(Covers, breakNoTitleBeforeItsLastWordNorAfterOneThatLeadsOn)
{
    for (const QString& title : {"GARDEN MANAGEMENT SYSTEM", "Warm homes and warm rooms"}) {
        const SlideFile file = darkCover();
        appendTextBox(file.shapeTree(), 10, "Title", {60, 240, 840, 70}, {50, "#FFFFFF"}, title);
        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        // Just the shape that still reads as the title is judged. Its limit is 70: larger letters
        // would call for a break that leaves one word alone or ends a line with "and".
        for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
            if (shape.text() == title)
                EXPECT_LT(shape.size(), 1.4 * 50) << title.toStdString();
    }
}

TEST(Covers, keepEachSentenceOfATitleInItsLine)
{
    const QString question = "Where is the bench with the roses?";
    const SlideFile file = sampleSlide(End);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    // Art at the left side and at the foot leaves the words the room from 130 on and above 470.
    // The ids come from the tops, 100 and 570, and so differ.
    for (const QRectF& art : {QRectF(0, 0, 130, 540), QRectF(0, 470, 960, 70)})
        setFill(appendTextBox(layout, 100 + int(art.top()), "Art", art, {1}, " ").child("p:spPr"), "accent1");
    appendTextBox(file.shapeTree(), 10, "Title", {160, 130, 740, 120}, {48, "tx1", "ctr"},
                  question + " Work in a small garden");
    double top = 298;
    for (const char* line : {"Keeper of the Beds, Long Lane Gardens", "Slow days", "garden@lane.example"}) {
        // The top serves as the id, too: 298, 345 and 392. The boxes are 90 high but 47 apart, so
        // they overlap although their words needn't.
        appendTextBox(file.shapeTree(), int(top), "Line", {160, top, 740, 90}, {36, "tx1", "ctr"}, line);
        top += 47;
    }
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideShape title = readSlide(*SlideFile::open(work.file)).shapes.first();
    // The width is measured for letters of size 1 and then multiplied by the title's real size.
    const double width = Measure().of(question, {title.lines.first().face, {}, false}).width();
    // If the question is narrower than the box, it fits in one line and the break can fall after
    // it.
    EXPECT_LT(width * title.size(), title.box.width());
}

TEST(Covers, keepTheirOnlyLineInTheMiddleWhereverItBegins)
{
    for (const double size : {40, 80}) {
        const SlideFile file = darkCover();
        // The box is made about as wide as the words, 208.8 or 417.6. Its middle is thus the
        // page's in both cases, while its left edge is in different places.
        const double width = 5.22 * size, middle = file.size().width() / 2;
        appendTextBox(file.shapeTree(), 10, "Title", {middle - width / 2, 200, width, 1.2 * size}, {size, "#FFFFFF"},
                      "THANK YOU");
        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        // The tolerance is a fiftieth of the page's width, and it holds for a band as well, since
        // no shape is skipped.
        for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
            EXPECT_NEAR(shape.box.center().x(), middle, 0.02 * file.size().width());
    }
}

TEST(Covers, stayWhereTheyAreRatherThanFallToThePagesFoot)
{
    const SlideFile file = darkCover();
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    // The leaf ends at 300, just above the title at 330, and reaches across its left edge at 60,
    // so the words can't simply grow upwards.
    setFill(appendTextBox(layout, 100, "Leaf", {40, 100, 80, 200}, {1}, " ").child("p:spPr"), "#E0B080");
    appendTextBox(file.shapeTree(), 10, "Title", {60, 330, 840, 50}, {40, "#FFFFFF"},
                  "Slow days and long evenings by the calm lake");
    appendTextBox(file.shapeTree(), 11, "Line", {60, 385, 840, 30}, {16, "#FFFFFF"}, "What we have learned");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
        EXPECT_LT(shape.box.bottom(), 0.9 * file.size().height());
}

TEST(Covers, haveEachSmallLineAsLargeAsItsRoomAllows)
{
    const SlideFile file = darkCover();
    appendTextBox(file.shapeTree(), 10, "Title", {60, 150, 840, 100}, {40, "#FFFFFF"},
                  "Slow days and new plans for the garden with all of our neighbours and their friends");
    // The names are long and nearly fill a line at 14, while the place is short. Sharing one
    // factor would hold the place back for the sake of the names.
    appendTextBox(file.shapeTree(), 11, "Names", {60, 270, 840, 24}, {14, "#FFFFFF"},
                  "Anna Berger, Ben Carter, Clara Dietrich, David Ericson, Emma Fischer and Fred Gardener");
    appendTextBox(file.shapeTree(), 12, "Place", {60, 300, 840, 24}, {12, "#FFFFFF"}, "Town hall");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
        if (shape.id != 10)
            EXPECT_GT(shape.size(), shape.id == 11 ? 1.2 * 14 : 1.4 * 12);
}

TEST(Covers, keepLinesInLineThatEndBeforeTheirFrame)
{
    constexpr double margin = 30; // points
    for (const QString& title : {"Slow days", "Slow days and new plans for the whole of our old garden"}) {
        const SlideFile file = darkCover();
        appendTextBox(file.shapeTree(), 10, "Title", {120, 200, 780, 100}, {48, "#FFFFFF"}, title);
        // The line's box ends at 930, the title's at 900. With its right margin of 30 the line's
        // words end at 900, too, so the words agree while the frames don't.
        appendTextBox(file.shapeTree(), 11, "Line", {120, 310, 780 + margin, 30}, {18, "#FFFFFF"},
                      "What we have learned");
        for (const int shape : {10, 11}) {
            pugi::xml_node text = textBodyOf(findShape(file.shapeTree(), shape)).child("a:p");
            // The paragraph's format has to be its first child, so a missing one is added in front
            // of the runs.
            pugi::xml_node format = text.child("a:pPr") ? text.child("a:pPr") : text.prepend_child("a:pPr");
            set(format, "algn", "r");
            set(format, "marR", emu(shape == 11 ? margin : 0));
        }
        const Work work = tidiedInPlace(file);
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = *SlideFile::open(work.file);
        const SlideContent content = readSlide(result);
        // The two entries are used by position below, so there mustn't be a band or any other
        // shape in the list.
        ASSERT_EQ(content.shapes.size(), 2);
        EXPECT_GT(content.shapes[1].size(), 18);
        // Where the words may end at most: the box's right edge less the margin, turned from the
        // file's units into points. Without a margin it is the box's edge.
        const auto endOf = [&](const SlideShape& shape) {
            const pugi::xml_node format = textBodyOf(shape.node).child("a:p").child("a:pPr");
            return shape.box.right() - format.attribute("marR").as_double() / emuPerPoint;
        };
        EXPECT_NEAR(endOf(content.shapes[0]), endOf(content.shapes[1]), 2) << title.toStdString();
    }
}

TEST(Covers, keepTheirWordsBelowALineOfThePage)
{
    constexpr double line = 313;
    const SlideFile file = darkCover();
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(layout, 100, "Rule", {60, line, 840, 2}, {1}, " ");
    setFill(findShape(layout, 100).child("p:spPr"), "#FFFFFF");
    // The title takes 68 points above a rule at 313, and the line begins at 325. A title that
    // needed more height could push the line or cross the rule.
    appendTextBox(file.shapeTree(), 10, "Title", {42, 200, 897, 82}, {68, "#FFFFFF"}, "Slow days in the old garden");
    appendTextBox(file.shapeTree(), 11, "Line", {42, 325, 897, 40}, {24, "#FFFFFF"}, "What we have learned");
    const Work work = tidiedInPlace(file);
    // Leaving the page as it is would be fine here, so in that case the input itself is checked.
    const SlideFile result = work.outcome == Work::Done ? *SlideFile::open(work.file) : file;
    EXPECT_GT(boxOf(findShape(result.shapeTree(), 11)).top(), line);
}

TEST(Covers, keepANameThatStandsAsideWhereItEnds)
{
    const QRectF name(380, 256, 200, 26);
    const SlideFile file = darkCover();
    appendTextBox(file.shapeTree(), 10, "Title", {60, 190, 600, 50}, {36, "#FFFFFF"}, "Slow days in the old garden");
    // The name ends at 580, neither at the title's end, 660, nor in its middle. Set to the right,
    // it has to keep that end however large it grows.
    appendTextBox(file.shapeTree(), 11, "Name", name, {16, "#FFFFFF", "r"}, "Ann Lee, the orchard");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_NEAR(boxOf(findShape(SlideFile::open(work.file)->shapeTree(), 11)).right(), name.right(), 5);
}

TEST(Covers, keepANumberOnTheSignOfThePage)
{
    const QRectF sign(173, 226, 51, 59);
    const SlideFile file = sampleSlide(End);
    for (const SlideShape& shape : readSlide(file).shapes)
        file.shapeTree().remove_child(shape.node);
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(layout, 100, "Sign", sign, {12}, " ");
    set(findShape(layout, 100).child("p:spPr").child("a:prstGeom"), "prst", "hexagon");
    appendTextBox(layout, 101, "Line", {245, 294, 613, 10}, {1}, " ");
    for (const int shape : {100, 101})
        setFill(findShape(layout, shape).child("p:spPr"), "#204060");
    appendTextBox(file.shapeTree(), 10, "Title", {245, 230, 613, 50}, {36, "#204060", "ctr"}, "Orchards");
    // The box is 54 wide and so reaches past the sign, which is 51 wide. That is why the check
    // below asks for its middle and not for the whole box.
    appendTextBox(file.shapeTree(), 11, "Number", {171, 231, 54, 48}, {40, "#FFFFFF", "ctr"}, "01");
    // An empty box below the line, which has no words to be placed.
    appendTextBox(file.shapeTree(), 12, "Nothing", {245, 310, 613, 40}, {18}, "");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_TRUE(sign.contains(boxOf(findShape(SlideFile::open(work.file)->shapeTree(), 11)).center()));
}

TEST(Covers, enlargeAPictureAboveTheLineThatItEndsWith)
{
    const SlideFile file = sampleSlide(Photo);
    // Picture and line both end at 880, and the picture's foot at 310 is 20 above the line.
    const QRectF line(80, 330, 800, 2), picture(700, 160, 180, 150);
    const pugi::xml_node layout = file.root(file.layout()).child("p:cSld").child("p:spTree");
    appendTextBox(layout, 100, "Line", line, {1}, " ");
    setFill(findShape(layout, 100).child("p:spPr"), "#808080");
    int id = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == SlideShape::Kind::Picture) {
            setBox(shape.node, picture);
            id = shape.id;
        } else {
            file.shapeTree().remove_child(shape.node);
        }
    appendTextBox(file.shapeTree(), 101, "Title", {80, 245, 420, 80}, {60}, "Our year");
    appendTextBox(file.shapeTree(), 102, "Line", {80, 345, 700, 40}, {24}, "What the orchard gave us");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    const QRectF now = boxOf(findShape(result.shapeTree(), id));
    // Wider than 216 with the same right end and still above the line: the picture can grow to the
    // left and upwards, but not down.
    EXPECT_GT(now.width(), 1.2 * picture.width());
    EXPECT_NEAR(now.right(), line.right(), 1);
    EXPECT_LT(now.bottom(), line.top());
    EXPECT_NEAR(boxOf(findShape(result.shapeTree(), 101)).left(), line.left(), 1);
}

TEST(Covers, leaveAirBetweenTheirWordsAndThoseOfThePage)
{
    const QRectF words(280, 150, 400, 60);
    const SlideFile file = darkCover();
    // These words are in the layout, so the slide's list holds the title but tidying has to see
    // them as part of the page.
    appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 100, "Words", words,
                  {48, "#FFFFFF", "ctr"}, "QUESTIONS?");
    appendTextBox(file.shapeTree(), 10, "Title", {130, 96, 700, 29}, {24, "#FFFFFF", "ctr"}, "Next talk on Thursday");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideContent content = readSlide(*SlideFile::open(work.file));
    EXPECT_GT(content.shapes.first().size(), 1.2 * 24);
    // The title ended at 125. It may come down to 135 while it grows past 28.8, which leaves 15
    // above the page's words at 150.
    EXPECT_LT(content.shapes.first().box.bottom(), words.top() - 15) << content.shapes.first().size();
}

TEST(Covers, growAcrossTheGrainOfWoodButNotOutOfACloud)
{
    const QSize size(320, 180);
    QImage wood(size, QImage::Format_RGB32), sky(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y)
        for (int x = 0; x < size.width(); ++x) {
            // Two of six rows are darker by 12, and the pattern shifts by a row after 40 columns,
            // so the veins run slightly aslant.
            const int vein = (y + x / 40) % 6 < 2 ? 12 : 0;
            const bool isCloud = x > 40 && x < 280 && y > 40 && y < 140;
            wood.setPixel(x, y, qRgb(96 - vein, 60 - vein, 36 - vein));
            sky.setPixel(x, y, isCloud ? qRgb(250, 250, 250) : qRgb(200, 220, 250));
        }
    // One pixel is one point here. The words reach from 60 to 300 and so leave the cloud, which
    // ends at 280.
    const QRectF page({}, size), words(60, 70, 240, 40);
    // The art under the words is compared with the grain of the whole image: veins are no more
    // than the wood's own grain, but the cloud's edge stands out from a smooth sky.
    EXPECT_LT(artIn(words, page, wood, faintOutline), grainOf(wood));
    EXPECT_GT(artIn(words, page, sky, faintOutline), grainOf(sky));
}

// Such as tree rings, which larger words would hide.
TEST(Covers, growByAThirdOnAPageWithADrawingAllOverIt)
{
    constexpr int large = 36;
    QImage wood(320, 180, QImage::Format_RGB32);
    for (int y = 0; y < wood.height(); ++y)
        for (int x = 0; x < wood.width(); ++x)
            wood.setPixelColor(x, y, QColor("#402818").lighter(y / 2 % 2 ? 100 : 124));
    QBuffer png;
    wood.save(&png, "PNG");
    SlideFile file = darkCover(false);
    pugi::xml_node ground = file.shapeTree().parent().child("p:bg").child("p:bgPr");
    // The picture takes the place of the plain colour. It is moved to the front because the fill
    // has to come before the effects in p:bgPr.
    ground.remove_child("a:solidFill");
    ground.prepend_move(appendMarkup(ground, "<a:blipFill><a:blip/><a:stretch><a:fillRect/></a:stretch></a:blipFill>"));
    set(ground.first_child().child("a:blip"), "r:embed", file.addPicture(png.data()));
    appendTextBox(file.shapeTree(), 10, "Title", {80, 220, 800, 50}, {large, "#FFFFFF"}, "Slow days");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const double size = readSlide(*SlideFile::open(work.file)).shapes.first().size();
    // A third more than 36 is 48. The limits, 43.2 and 50.4, leave some room on both sides of it.
    EXPECT_GT(size, 1.2 * large);
    EXPECT_LT(size, 1.4 * large);
}

// Its first line was nearly as large.
TEST(Covers, withATitleAtTheirHeadKeepItTheLargest)
{
    const SlideFile file = sampleSlide(Photo);
    const double wide = file.size().width();
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder != "title")
            file.shapeTree().remove_child(shape.node);
        else
            for (const pugi::xml_node run : runsOf(textBodyOf(shape.node).child("a:p")))
                set(lettersOf(run), "sz", 2800);
    pugi::xml_node lines = textBodyOf(appendTextBox(file.shapeTree(), 10, "Lines", {0.1 * wide, 190, 0.8 * wide, 280},
                                                    {24, "tx1", "ctr"}, "Three years of trials"));
    for (const char* words : {"Lena Brunner", "Soil Days, Bern", "14 March"}) {
        // The first paragraph is copied with its format. The words and the size of its first run
        // are then replaced, which gives one line of 24 and three of 16.
        const pugi::xml_node run = runsOf(lines.append_copy(lines.child("a:p"))).front();
        run.child("a:t").text() = words;
        set(lettersOf(run), "sz", 1600);
    }

    // The slide is saved and opened again, so tidying starts from a file as it would be read and
    // not from the edited tree.
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    int texts = 0;
    // The block is found by its four lines. Counting it makes sure that the checks inside have
    // run, and for one shape alone.
    for (const SlideShape& shape : readSlide(*SlideFile::open(work.file)).shapes)
        if (shape.lines.size() == 4) {
            ++texts;
            // The first line may grow from 24 to just under 26 and so stays below the title, while
            // the last has to pass 17 and still be clearly smaller than the first.
            EXPECT_LT(shape.lines.first().size, 26);
            EXPECT_GT(shape.lines.last().size, 17);
            EXPECT_GT(shape.lines.first().size, 1.1 * shape.lines.last().size);
        }
    EXPECT_EQ(texts, 1);
}
