/*
 * Lays out small pages by hand, changes one thing on a copy and checks which ids the comparison
 * reports. Shapes and painted words are set apart from each other, so a test that moves a picture
 * leaves its caption behind unless it moves that too. Most tests step through a few distances,
 * from no change over a small one that is forgiven to one that counts. The numbers therefore hold
 * the tolerances of the comparison in place from both sides.
 */
#include "service/composing/changes/relations.h"

#include <gtest/gtest.h>

namespace
{

// Ids are one more than the index in the shapes, so the caption is shapes[2].
constexpr int picture = 1, other = 2, caption = 3, second = 4;

struct Page {
    SlideContent content;
    PaintedSlide painted;
};

// Replaces all painted lines of the shape with a single one, four times as wide as high: 80 by 20
// unless told otherwise. The shape's own box stays as it is.
void setWords(Page& page, int id, const QPointF& at, double height = 20)
{
    page.painted.lines[id] = {{{at, QSizeF(4 * height, height)}, "Seeds"}};
}

// Two pictures in a row, each with its caption below.
Page captionedPictures()
{
    Page page;
    page.content.size = {720, 540};
    for (const int id : {picture, other, caption, second}) {
        SlideShape shape;
        shape.id = id;
        shape.kind = id < caption ? SlideShape::Kind::Picture : SlideShape::Kind::Text;
        // Odd ids stand at the left and even ones at the right, so a caption gets the same box as
        // its picture. Only its painted words, 5 below the picture's lower edge, tell where it is
        // seen.
        shape.box = {id % 2 ? 100.0 : 400.0, 100, 200, 100};
        if (id >= caption) {
            SlideLine line;
            line.text = "Seeds";
            shape.lines += line;
            setWords(page, id, {shape.box.center().x() - 40, 205});
        }
        page.content.shapes += shape;
    }
    return page;
}

// In place of the other picture.
Page withLine(const QRectF& box)
{
    // A node only refers to its document and doesn't keep it alive. The static document outlasts
    // the pages that are returned and their copies.
    static const auto markup = [] {
        auto line = std::make_unique<pugi::xml_document>();
        line->load_string("<p:cxnSp><p:spPr><a:prstGeom prst='line'/></p:spPr></p:cxnSp>");
        return line;
    }();
    Page page = captionedPictures();
    page.content.shapes[1].kind = SlideShape::Kind::Line;
    page.content.shapes[1].node = markup->first_child();
    page.content.shapes[1].box = box;
    return page;
}

// Each in its own colour.
Page boxesIn(int columns)
{
    Page page;
    page.content.size = {720, 540};
    for (int i = 0; i < 4; ++i) {
        SlideShape box;
        box.id = 1 + i;
        box.isPainted = true;
        // Steps of 170 and 80 leave gaps of 20 between boxes of 150 by 60. Four columns end at
        // 680, still within the page of 720.
        box.box = {20 + 170.0 * (i % columns), 100 + 80.0 * (i / columns), 150, 60};
        SlideLine line;
        line.text = "Seeds";
        line.ink = QColor::fromHsv(90 * i, 255, 90);
        box.lines += line;
        setWords(page, box.id, box.box.topLeft() + QPointF(10, 20));
        page.content.shapes += box;
    }
    return page;
}

// The change works on a copy, so both pages have the same ids and differ only in what it touches.
Relations::Torn tornBy(const std::function<void(Page&)>& change)
{
    const Page before = captionedPictures();
    Page after = before;
    change(after);
    return Relations({before.content, before.painted}, {}).tornIn(Relations({after.content, after.painted}, {}));
}

} // namespace

TEST(Relations, tellWhatAnArrangementHasTornApart)
{
    const struct {
        const char* what;
        std::function<void(Page&)> change;
        QSet<int> apart, moved, unlike;
    } cases[] = {
        {"nothing", [](Page&) {}, {}, {}, {}},
        {"all grows as one",
         [](Page& page) {
             // Boxes, words and letters all grow by 1.2, so what stands beside what stays in
             // proportion: the caption goes from 160 and 205 to 192 and 246.
             for (SlideShape& shape : page.content.shapes)
                 shape.box = {1.2 * shape.box.topLeft(), 1.2 * shape.box.size()};
             setWords(page, caption, {192, 246}, 24);
             setWords(page, second, {552, 246}, 24);
         },
         {},
         {},
         {}},
        {"one caption grows",
         [](Page& page) {
             // At 120 wide from 140 its middle stays at 200, below that of the picture. Only the
             // letters differ, and both captions are named as unlike.
             setWords(page, caption, {140, 205}, 30);
         },
         {},
         {},
         {caption, second}},
        {"a caption comes close to the other",
         [](Page& page) {
             // The words now end at 450, which leaves 10 to the other caption at 460 instead of
             // 220.
             page.painted.lines[caption] = {{{{140, 205}, QSizeF(310, 20)}, "Seeds"}};
         },
         {caption, second},
         {picture, caption},
         {}},
        {"a caption comes beside its picture",
         [](Page& page) {
             // From below the picture to 5 beside its right edge at 300, which also takes the
             // caption out of the row with the other.
             setWords(page, caption, {305, 185});
         },
         {caption, second},
         {picture, caption},
         {}},
        {"a picture goes aside without its caption",
         [](Page& page) { page.content.shapes[0].box.translate(25, 0); },
         {},
         {picture, caption},
         {}},
        {"a picture becomes smaller",
         [](Page& page) {
             // The middle stays at 200 and 150, so neither the row nor the caption suffers; the
             // two pictures just no longer have one size.
             page.content.shapes[0].box = {110, 105, 180, 90};
         },
         {picture, other},
         {},
         {}},
        {"a picture leaves its row",
         [](Page& page) {
             // Picture and caption go together by 20 and 60, so the label still stands where it
             // did to its picture. Both rows are broken, hence all four ids.
             page.content.shapes[0].box.translate(20, 60);
             setWords(page, caption, {180, 265});
         },
         {picture, other, caption, second},
         {},
         {}},
    };
    for (const auto& one : cases) {
        const Relations::Torn torn = tornBy(one.change);
        EXPECT_EQ(torn.apart, one.apart) << one.what;
        EXPECT_EQ(torn.moved, one.moved) << one.what;
        EXPECT_EQ(torn.unlike, one.unlike) << one.what;
    }
}

// The small picture ends at 198, just above the lower edge at 200. By 4 it hangs over by 2, which
// is forgiven; by 15 its middle lies at 203, outside the picture.
TEST(Relations, knowWhatLeavesThePictureThatItStandsOn)
{
    Page before = captionedPictures();
    before.content.shapes[1].box = {150, 178, 20, 20};
    for (const double down : {0, 4, 15}) {
        Page after = before;
        after.content.shapes[1].box.translate(0, down);
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).apart, down == 15 ? QSet<int>({picture, other}) : QSet<int>()) << down;
    }
}

TEST(Relations, knowAMarkThatShowsAnotherPlaceOfItsMap)
{
    pugi::xml_document island;
    island.load_string("<p:sp><p:spPr><a:custGeom><a:pathLst><a:path w='90' h='60'><a:pt x='0' y='4'/>"
                       "<a:pt x='40' y='20'/><a:pt x='70' y='60'/></a:path></a:pathLst></a:custGeom></p:spPr></p:sp>");
    // The same is asked of a photo and of a drawn form with no words. The markup is declared
    // outside the loop, as the shapes only refer to it.
    for (const bool isDrawn : {false, true}) {
        Page before = captionedPictures();
        before.content.shapes[1].box = {150, 130, 16, 16};
        if (isDrawn) {
            before.content.shapes[0].kind = SlideShape::Kind::Text;
            before.content.shapes[0].isPainted = true;
            before.content.shapes[0].node = island.first_child();
        }
        for (const double right : {0, 3, 25}) {
            Page after = before;
            // The mark also grows from 16 to 18, which shifts its middle by 1 even where it isn't
            // moved. That and 3 more are forgiven, 25 are not.
            after.content.shapes[1].box = {150 + right, 130, 18, 18};
            const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
            EXPECT_EQ(was.tornIn(now).apart.isEmpty(), right < 25) << right;
        }
    }
}

TEST(Relations, knowWhatLeavesTheMiddleOfAFrame)
{
    Page before = captionedPictures();
    before.content.shapes[1].box = {162, 121, 80, 60}; // pictures have empty edges
    // The small picture begins 2 and 1 off the middle. Even the larger moves keep it wholly
    // inside, such as from 132 to 212 within 100 to 300, so it is the lost middle that counts and
    // not an edge crossed.
    for (const QPointF by : {QPointF(0, 0), QPointF(3, 3), QPointF(-30, 0), QPointF(0, 15)}) {
        Page after = before;
        after.content.shapes[1].box.translate(by);
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).apart.isEmpty(), by.manhattanLength() < 10) << by.x() << ' ' << by.y();
    }
}

TEST(Relations, knowARowThatBecomesAGrid)
{
    const Page row = boxesIn(4);
    // One column is still a single line of four like boxes, so nothing is apart; with two, the row
    // is split.
    for (const int columns : {4, 2, 1}) {
        const Page page = boxesIn(columns);
        const Relations was({row.content, row.painted}, {}), now({page.content, page.painted}, {});
        EXPECT_EQ(was.tornIn(now).apart.isEmpty(), columns != 2) << columns;
    }
}

TEST(Relations, knowLabelsOfSeveralColoursThatGetUneven)
{
    const Page before = boxesIn(4);
    for (const double height : {20, 24}) {
        Page after = before;
        // The first label stays in its place and only its height changes. 24 beside three labels
        // of 20 is reported though their colours differ from the start.
        setWords(after, 1, {30, 120}, height);
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).unlike.contains(1), height == 24) << height;
    }
}

TEST(Relations, knowAPictureThatLeavesTheEdgeOfThePage)
{
    Page before = captionedPictures();
    before.content.shapes[0].box = {0, 0, 300, 540};
    // The picture fills the page from top to bottom at its left edge. A slip of 1 still counts as
    // touching that edge, a gap of 20 doesn't.
    for (const double right : {0, 1, 20}) {
        Page after = before;
        after.content.shapes[0].box.translate(right, 0);
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).apart.contains(picture), right == 20) << right;
    }
}

TEST(Relations, knowAnArrowThatNoLongerEndsBesideWhatItPointsAt)
{
    const Page before = withLine({310, 150, 80, 0}); // ten points beside the picture
    // The line has the id of the picture it replaces. Its start goes from 310 to 306, still beside
    // the picture that ends at 300, and then to 280, inside it.
    for (const double moved : {0, -4, -30}) {
        Page after = before;
        after.content.shapes[1].box.translate(moved, 0);
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).apart.contains(other), moved == -30) << moved;
    }
}

TEST(Relations, knowTheWordsThatALineLeadsTo)
{
    Page before = withLine({500, 400, 80, 0});
    setWords(before, second, {590, 390});
    // The line ends at 580, at a height of 400, 10 before the words. Moved by 8 they reach from
    // 398 to 418 and still meet its height; by 30 they begin at 420, below it.
    for (const double down : {0, 8, 30}) {
        Page after = before;
        setWords(after, second, {590, 390 + down});
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).apart.contains(second), down == 30) << down;
    }
}

TEST(Relations, letWordsMoveOnTheCardThatALineLeadsTo)
{
    Page before = withLine({500, 400, 80, 0});
    // The card begins at 580, just where the line ends, so the line leads to the card. The words
    // go down by the same 30 that tear them off without a card, but stay on it.
    before.content.shapes[0].box = {580, 360, 130, 120};
    setWords(before, second, {590, 390});
    Page after = before;
    setWords(after, second, {590, 420});
    const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
    EXPECT_FALSE(was.tornIn(now).apart.contains(second));
}

TEST(Relations, knowTheWordsThatStandBesideALine)
{
    Page before = withLine({500, 300, 0, 120});
    setWords(before, second, {508, 350});
    // The words begin 8 beside an upright line. They may go to 28 from it, but at 98 they no
    // longer belong to it.
    for (const double right : {0, 20, 90}) {
        Page after = before;
        setWords(after, second, {508 + right, 350});
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).apart.contains(second), right == 90) << right;
    }
}

// The caption goes from below the right picture to below the left one. Reported are the caption
// and the picture that it named before, not the one it has come to. Each painted line holds only a
// part of the written one, as after a wrap.
TEST(Relations, knowACaptionOfTwoLinesThatComesBelowAnotherPicture)
{
    const auto captioned = [](const QPointF& at) {
        Page page = captionedPictures();
        page.content.shapes[3].lines[0].text = "Seeds that we have found in the garden";
        page.painted.lines[second] = {{{at, QSizeF(180, 14)}, "Seeds that we have "},
                                      {{at + QPointF(0, 14), QSizeF(180, 14)}, "found in the garden"}};
        return page;
    };
    const Page before = captioned({410, 203});
    const Page after = captioned({110, 230});
    const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
    // A page compared with itself must give nothing, else the next check would prove little.
    EXPECT_EQ(was.tornIn(was).moved, QSet<int>());
    EXPECT_EQ(was.tornIn(now).moved, QSet<int>({other, second}));
}

TEST(Relations, knowWordsThatComeAsNearToAnotherPicture)
{
    Page page = captionedPictures();
    for (const double top : {225, 245, 265})
        page.painted.lines[caption] += {{{140, top}, QSizeF(80, 20)}, "and fruit"};
    // Must be built before the page is changed below, as the same page then serves as the later
    // state.
    const Relations before({page.content, page.painted}, {});
    page.content.shapes[1].box.moveLeft(310);
    page.painted.lines[second].first().box.moveLeft(370);
    // The first line now reaches from 160 to 360, below both the picture that ends at 300 and the
    // one that now begins at 310. Only the caption is expected, as its picture hasn't moved.
    page.painted.lines[caption].first().box.setWidth(200);
    EXPECT_EQ(before.tornIn(Relations({page.content, page.painted}, {})).moved, QSet<int>{caption});
}

TEST(Relations, letWordsAboveSeveralPicturesGoAside)
{
    Page before = captionedPictures();
    before.painted.lines.remove(second);
    // Words of 80 stand above the left picture alone and belong to it; those of 320 end at 420 and
    // reach over the right one too, which begins at 400. So only the narrow ones are missed when
    // the left picture goes aside. The other caption has no painted words left and drops out.
    for (const double wide : {80, 320}) {
        before.painted.lines[caption] = {{{{100, 80}, QSizeF(wide, 18)}, "Seeds that we have found"}};
        Page after = before;
        after.content.shapes[0].box.translate(-40, 0);
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).moved.isEmpty(), wide > 80) << wide;
    }
}

TEST(Relations, knowAPanelThatCutsThroughThings)
{
    const auto isSpoiltBy = [](const QRectF& panel) {
        return tornBy([&](Page& page) {
                   SlideShape added;
                   // An id that the page before doesn't have makes the panel a new one; only such
                   // are tested for spoiling the ground.
                   added.id = 50;
                   added.isPainted = true;
                   added.box = panel;
                   page.content.shapes += added;
               })
            .hasSpoiltGround;
    };
    // It reaches from 80 to 320 and to 240 downwards, around the picture and its words, which end
    // at 225. The wider one ends at 480, within the picture from 400 to 600, and is still far too
    // small to pass as the ground of the page.
    EXPECT_FALSE(isSpoiltBy({80, 80, 240, 160})) << "it holds a picture with its caption";
    EXPECT_TRUE(isSpoiltBy({80, 80, 400, 160})) << "it ends in the other picture";
}

TEST(Relations, wordsMayComeNearToTheEdgeOfTheirCardBesideAnArrow)
{
    constexpr int card = 1, arrow = 2, words = 3;
    const auto pageWith = [&](bool hasCard, double left, double height) {
        Page page;
        page.content.size = {720, 540};
        for (const int id : {card, arrow, words}) {
            if (id == card && !hasCard)
                continue;
            SlideShape shape;
            shape.id = id;
            shape.isPainted = id != words;
            shape.box = id == arrow ? QRectF(305, 140, 30, 20) : QRectF(100, 100, 200, 100);
            if (id == words) {
                SlideLine line;
                line.text = "Seeds";
                shape.lines += line;
                setWords(page, id, {left, 140}, height);
            }
            page.content.shapes += shape;
        }
        return page;
    };
    const auto tearsApart = [&](bool hasCard) {
        // The words grow from 40 to 80 wide and end at 295 instead of 150, so the arrow at 305 is
        // 10 away and no longer 155. The card ends at 300, so they remain on it. With the card
        // they belong to it, and their distance to the arrow doesn't count.
        const Page was = pageWith(hasCard, 110, 10), now = pageWith(hasCard, 215, 20);
        return Relations({was.content, was.painted}, Theme())
            .tornIn(Relations({now.content, now.painted}, Theme()))
            .apart.contains(words);
    };
    EXPECT_TRUE(tearsApart(false));
    EXPECT_FALSE(tearsApart(true));
}

TEST(Relations, knowAnArrowThatGivesItsLengthForNothing)
{
    // The line fills the gap between two painted boxes, from 300 on, and the right box follows its
    // end. So the line touches both at any length, and only its length and the letters differ.
    const auto joined = [](double gap, double height) {
        Page page = withLine({300, 150, gap, 0});
        page.content.shapes[0].box = {100, 100, 200, 100};
        page.content.shapes[3].box = {300 + gap, 100, 200, 100};
        for (const int box : {0, 3}) {
            page.content.shapes[box].kind = SlideShape::Kind::Text;
            page.content.shapes[box].isPainted = true;
            setWords(page, page.content.shapes[box].id, page.content.shapes[box].box.topLeft() + QPointF(40, 40),
                     height);
        }
        return page;
    };
    const struct {
        double length, letters;
        // A line of 40 instead of 60 is long enough. At 25 it has lost more than half, which is
        // accepted only where the letters gain by it: 28 instead of 20 is enough, 21 isn't.
        bool isTorn;
    } cases[] = {{60, 20, false}, {40, 20, false}, {25, 21, true}, {25, 28, false}};
    const Page before = joined(60, 20);
    for (const auto& one : cases) {
        const Page after = joined(one.length, one.letters);
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).moved.contains(other), one.isTorn) << one.length << " " << one.letters;
    }
}

TEST(Relations, knowArrowsThatLeaveTheirLine)
{
    const auto withLines = [](double height) {
        Page page = withLine({20, 400, 60, 0});
        page.content.shapes[0] = page.content.shapes[1];
        // The copy brings the kind and markup of a line with it, but also its id. Without an id of
        // its own it couldn't be told from the other, as things are paired by id.
        page.content.shapes[0].id = picture;
        page.content.shapes[0].box = {200, height, 60, 0};
        return page;
    };
    const Page before = withLines(400);
    // Both lines lie level at 400, one behind the other. A step of 1 is forgiven, one of 5 takes
    // the second out of the line.
    for (const double height : {400, 401, 405}) {
        const Page after = withLines(height);
        const Relations was({before.content, before.painted}, {}), now({after.content, after.painted}, {});
        EXPECT_EQ(was.tornIn(now).apart.contains(picture), height == 405) << height;
    }
}
