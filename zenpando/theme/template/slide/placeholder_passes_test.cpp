/*
 * Runs the passes for titles, footers, ground patches, ornaments, agendas and leftovers on small
 * decks and checks frames, texts and the number of shapes left. Shapes added to a slide's layout
 * play the theme's design, those added to the slide its content. Where a pass needs to know the
 * former state, the test notes it before it changes anything, and that order has to stay. Pages
 * are 960 by 540 points.
 */
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/template/slide/agenda_entries.h"
#include "zenpando/theme/template/slide/bands.h"
#include "zenpando/theme/template/slide/leftovers.h"
#include "zenpando/theme/template/slide/ornaments.h"
#include "zenpando/theme/template/slide/placeholder_passes.h"
#include "zenpando/theme/template/slide/shape_passes.h"
#include "zenpando/theme/template/slide/text_fitting.h"
#include "zenpando/theme/template/slide/title_place.h"
#include "zenpando/theme/template/standard/title_line.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace theme_template;

TEST(TitlesAndFeet, stayBesideWhatBelongsToThem)
{
    // The title ends at 170. One line begins 2 points below it, one runs down through it, and one
    // is 230 points away. The roof begins where the near line does, but it is 60 high and belongs
    // to the drawing below it. Only the first two keep the title in place.
    const QRectF aside(400, 120, 300, 50), below(400, 172, 300, 4), between(600, 60, 0, 180), away(400, 400, 300, 4);
    const QRectF roof(400, 172, 300, 60);
    for (const QRectF& line : {below, between, away, roof}) {
        const bool hasLine = line != away && line != roof;
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = *made.on(1).shapes().item(1);
        title.textFrame().textRange().setText("Garden");
        title.setFrame(aside);
        made.shape().at(line.x(), line.y(), line.width(), line.height()).fill(accent(1));
        // Four storeys for the roof alone. The first begins at 232, just where the roof ends.
        for (int storey = 0; storey < 4 && line == roof; ++storey)
            made.shape().at(420, 232 + 50.f * float(storey), 260, 50).fill(accent(2));
        ASSERT_EQ(placeTitle(made.on(1), *noteTitle(made.on(1)), true), S_OK);
        // The height may shift by up to 15 points as the title is fitted, but the left edge has to
        // be exactly the same.
        EXPECT_EQ(std::abs(title.frame().center().y() - aside.center().y()) < 15, hasLine);
        EXPECT_EQ(title.left() == aside.left(), hasLine);
    }
}

// The mark A stands 5 points below the title. With B of the same size elsewhere it is one of a
// series and doesn't hold the title. With B twice as wide it stands alone, and the title stays
// beside it.
TEST(TitlesAndFeet, leaveTheMarksOfADrawingBelowThem)
{
    const QRectF aside(400, 120, 300, 50);
    for (const bool isOneOfSeveral : {false, true}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = *made.on(1).shapes().item(1);
        title.textFrame().textRange().setText("Garden");
        title.setFrame(aside);
        made.shape().at(420, 175, 30, 30).text("A");
        made.shape().at(600, 400, isOneOfSeveral ? 30 : 60, 30).text("B");
        ASSERT_EQ(placeTitle(made.on(1), *noteTitle(made.on(1)), true), S_OK);
        EXPECT_EQ(title.left() == aside.left(), !isOneOfSeveral);
    }
}

// The layout's title is 50 points lower than the slide's, so its place would bring the words
// closer to the box at 180. They stay at their height unless the theme has a bar 50 points high at
// the top, which they have to clear.
TEST(TitlesAndFeet, dontComeCloserToWhatIsBelowThem)
{
    for (const double edge : {0.0, 50.0}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        slide.layout()->shapes().item(1)->setFrame({60, 60, 800, 80});
        Shape& title = *slide.shapes().item(1);
        title.textFrame().textRange().setText("Garden");
        title.setFrame({60, 10, 800, 80});
        made.shape().at(60, 180, 800, 200).fill(accent(1));
        // Measured at the words and before the bar is drawn, as the frame may get another size
        // while the words stay.
        const double height = BEAUTIFYDOCUMENT::shapeWordBounds(title).center().y();
        if (edge > 0)
            slide.layout()->shapes().addShape("rect", 0, 0, 960, edge);
        ASSERT_EQ(placeTitle(slide, *noteTitle(slide), true), S_OK);
        const QRectF words = BEAUTIFYDOCUMENT::shapeWordBounds(title);
        EXPECT_EQ(std::abs(words.center().y() - height) < 1, edge == 0);
        EXPECT_GE(words.top(), edge - 0.1);
    }
}

TEST(TitlesAndFeet, keepClearOfWhatIsThere)
{
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    // Fills the top of the slide down to 180, where the theme would put the title.
    made.shape().at(0, 0, 960, 180).fill(accent(1)).text("A picture's place");
    Shape& title = *slide.shapes().item(1);
    title.textFrame().textRange().setText("Garden");
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    const QRectF between(300, 220, 300, 60);
    title.setFrame(between);

    ASSERT_EQ(placeTitle(slide, *noteTitle(slide), true), S_OK);
    EXPECT_EQ(title.frame(), between) << "the theme's place is taken";
    EXPECT_EQ(title.textFrame().textRange().paragraphFormat().alignment(), AlignCenter);

    // The theme's band ends at 235 and the title begins at 220, so it can't stay where it was.
    slide.layout()->shapes().addShape("rect", 0, 200, 960, 35);
    title.textFrame().textRange().setText("Garden\vits first year");
    // "Garden" and the line break take the characters 0 to 6, so the second line begins at 7. Its
    // size relative to the first has to survive any fitting.
    title.textFrame().textRange().characters(7).font().setSize(12);
    const double share = 12 / title.textFrame().textRange().characters(0, 1).font().size();
    ASSERT_EQ(placeTitle(slide, *noteTitle(slide), true), S_OK);
    EXPECT_GE(title.top(), 235) << "the theme has drawn something there";
    const TextRange words = title.textFrame().textRange();
    EXPECT_NEAR(words.characters(7).font().size() / words.characters(0, 1).font().size(), share, 0.02);

    // The layout's band covers 530 to 540. The foot's box ends at 539 and has to rise, though by
    // less than 20 points.
    slide.layout()->shapes().addShape("rect", 0, 530, 960, 10);
    made.shape().at(250, 495, 400, 30); // behind the words as it is
    const Shape& foot = made.textBox("The garden's year").at(300, 505, 300, 34).lastShape();
    // A bar 14 points wide at the left. The text at 300 has to move off it, while the one at 380
    // stands on a card of the slide that covers the bar and stays.
    slide.layout()->shapes().addShape("rect", 0, 0, 14, 540);
    const Shape& atSide = made.textBox("Since 1990").at(0, 300, 200, 34).lastShape();
    made.shape().at(0, 350, 300, 100);
    const Shape& onCard = made.textBox("On a card").at(0, 380, 200, 34).lastShape();
    const Shape& hidden = made.textBox("or").at(500, 528, 100, 34).lastShape();
    made.shape().at(620, 500, 300, 40);
    const Shape& onBand = made.textBox("Page 3").at(640, 512, 200, 34).lastShape();
    keepOffBands(slide);
    EXPECT_EQ(onBand.top(), 512) << "its own one covers that of the layout";
    EXPECT_EQ(hidden.top(), 528) << "nobody has seen it so far";
    EXPECT_LT(foot.top(), 505);
    EXPECT_GT(foot.top(), 485);
    EXPECT_GT(atSide.left(), 7);
    EXPECT_LT(atSide.left(), 20);
    EXPECT_EQ(onCard.left(), 0);
}

// The slide's title has 12 points of margin above its words and the layout's has none. When that
// margin goes, the frame has to make up for it, or the words would jump. The box at the top keeps
// the title from taking the layout's place.
TEST(TitlesAndFeet, stayAtTheirHeightWithoutTheirMargins)
{
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    slide.layout()->shapes().item(1)->textFrame().setMargins(0, 0, 0, 0);
    made.shape().at(0, 0, 960, 180).fill(accent(1)).text("A picture's place");
    Shape& title = *slide.shapes().item(1);
    title.textFrame().textRange().setText("Garden");
    title.textFrame().setAnchor(AnchorTop);
    title.textFrame().setMargins(0, 12, 0, 12);
    title.setFrame({300, 300, 300, 100});
    const double middle = BEAUTIFYDOCUMENT::shapeWordBounds(title).center().y();
    ASSERT_EQ(placeTitle(slide, *noteTitle(slide), true), S_OK);
    EXPECT_EQ(title.textFrame().marginTop(), 0);
    EXPECT_NEAR(BEAUTIFYDOCUMENT::shapeWordBounds(title).center().y(), middle, 2);
}

// Seven paragraphs start in a box that ends at 520, close to the foot of the page. With the feet
// noted before, the box may grow and the letters keep their size. Without them the same text is
// set to shrink, so the call that has them comes first.
TEST(TitlesAndFeet, textsThatReachedLowKeepTheirLines)
{
    const QString lines = "Ticks lie beside these" + QString("\rthese").repeated(6);
    Deck made = deck().slide().textBox(lines).at(300, 370, 300, 150);
    const Shape& list = made.lastShape();
    const TextFeet before = textFeetOf(made.on(1));
    refitTexts(made.on(1), before);
    EXPECT_EQ(list.textFrame().autoSize(), FitGrowShape);
    refitTexts(made.on(1));
    EXPECT_EQ(list.textFrame().autoSize(), FitShrinkText) << "nothing is known of before";
}

// Puts the same seven lines on two slides, once with six empty paragraphs after them. Both have to
// end up with letters of the same size.
TEST(TitlesAndFeet, emptyLinesBelowATextDontMakeItShrink)
{
    Deck made = deck();
    std::vector<float> sizes;
    for (const int empty : {0, 6}) {
        made.slide().textBox("these" + QString("\rthese").repeated(6) + QString(empty, '\r')).at(300, 370, 300, 150);
        // Automatic fitting is switched off, so that the size comes from the pass alone.
        made.lastShape().textFrame().setAutoSize(FitNone);
        refitTexts(static_cast<_Slide&>(made.lastShape().page()));
        sizes.push_back(made.lastShape().textFrame().textRange().characters(0, 1).font().size());
    }
    EXPECT_EQ(sizes[0], sizes[1]);
}

// Blanks around the lines and a blank paragraph between them go, but typed breaks stay. Nine
// Chinese characters of 24 points need 216 points and have 210, so they have to shrink a little to
// stay on one line. The same English title may take two lines at 200 points.
TEST(TitlesAndFeet, linesOfATitleStayAsTheyWereTyped)
{
    struct Case {
        const char *typed, *kept;
        int width, lines;
    };
    for (const Case& one : {Case{"   Harvest\r \r      in the old orchard  ", "Harvest\rin the old orchard", 190, 2},
                            Case{"请各位老师批评指正", "请各位老师批评指正", 210, 1},
                            Case{"Apples and pears of the year", "Apples and pears of the year", 200, 2},
                            Case{"Apples and pears from here", "Apples and pears from here", 270, 1}}) {
        Deck made = deck().slide().textBox(one.typed).at(20, 20, one.width, 200);
        Shape& title = made.lastShape();
        title.textFrame().textRange().font().setSize(24);
        keepTypedLines(title);
        EXPECT_EQ(title.textFrame().textRange().text(), one.kept);
        EXPECT_EQ(title.textFrame().textRange().lineCount(), one.lines) << one.kept;
        // Letters may shrink from 24, but not down to 16, to save a line.
        EXPECT_GT(title.textFrame().textRange().font().size(), 16);
    }
}

// The pieces are made out of order, so the joined text has to follow their places from left to
// right. The two lines of 1 point between them become separators, while the bar of 4 points before
// the first piece stays. Of seven shapes three are left: the bar, the title and the text far to
// the right.
TEST(TitlesAndFeet, piecesOfATitleBecomeOneTextBesideItsBar)
{
    Deck made = deck().slide();
    made.textBox("2024").at(320, 20, 100, 40).shape().at(312, 28, 1, 24);
    made.textBox("Analysis").at(150, 20, 85, 40).shape().at(240, 28, 1, 24);
    made.shape().at(140, 28, 4, 24);
    const Shape& bar = made.lastShape();
    Shape& title = made.textBox("Costs ").at(250, 20, 80, 40).lastShape();
    made.textBox("Not a part of it").at(600, 20, 200, 40);

    // The second round finds a title that is joined already and must not change anything.
    for (const char* pass : {"joined", "a title that stands alone"}) {
        joinTitleLine(made.on(1), title);
        EXPECT_EQ(title.textFrame().textRange().text(), "Analysis | Costs | 2024") << pass;
        EXPECT_EQ(made.on(1).shapes().count(), 3) << pass;
        EXPECT_EQ(made.on(1).shapes().item(1), &bar) << pass;
    }
}

// The same kind of pieces, but on a band of the slide from 15 to 65, which makes them parts of a
// drawing. All four shapes stay.
TEST(TitlesAndFeet, piecesOnABarOfTheSlideStayApart)
{
    Deck made = deck().slide();
    made.shape().at(0, 15, 960, 50).fill(accent(1));
    Shape& title = made.textBox("Analysis").at(150, 20, 85, 40).lastShape();
    made.shape().at(240, 28, 1, 24);
    made.textBox("Costs").at(250, 20, 80, 40);
    joinTitleLine(made.on(1), title);
    EXPECT_EQ(title.textFrame().textRange().text(), "Analysis");
    EXPECT_EQ(made.on(1).shapes().count(), 4);
}

// The first sheet is even and has nothing beneath it, so it goes. The second stays because it
// shows a patch, the last because it hides the old words.
TEST(GroundPatches, goUnlessTheyShowOrHideSomething)
{
    Deck made = deck().slide();
    QImage paper(960, 540, QImage::Format_RGB32);
    paper.fill(qRgb(235, 235, 237));
    made.picture(paper).at(0, 0, 960, 540);
    // Painting changes this image only. The picture made from it before keeps its even colour, as
    // a QImage is copied when it is written to.
    QPainter(&paper).fillRect(100, 200, 200, 100, qRgb(215, 215, 217));
    const Shape& watermark = made.picture(paper).at(0, 0, 960, 540).lastShape();
    const Shape& words = made.textBox("Old words").at(100, 100, 300, 40).lastShape();
    const Shape& cover = made.picture(paper).at(0, 0, 960, 540).lastShape();

    removeGroundPatches(made.on(1));

    const std::vector<Shape*> left = made.on(1).shapes().range().shapes();
    EXPECT_EQ((std::vector<const Shape*>(left.begin(), left.end())),
              (std::vector<const Shape*>{&watermark, &words, &cover}));
}

TEST(Ornaments, thatRunIntoContentAreLeftOut)
{
    // One bit for each ornament, so that a case can name those that stay as a sum.
    enum { None = 0, Bar = 1, Ring = 2, Dots = 4, All = 7 };
    const struct {
        const char* what;
        QRectF picture;
        QRectF words;
        // The bar ends at 14, so pictures at 15 and 20 leave gaps of 1 and 6 points, which are
        // still too close. The logo at 862 ends 3 points before the dots. The one at 900 covers
        // the first dot and leaves the second, so both go. A picture over the whole page leaves no
        // ornament half visible, and nothing has to be hidden.
        int stay;
    } cases[] = {{"beside them", {100, 100, 300, 200}, {100, 400, 300, 40}, All},
                 {"across the bar, which is most of them", {5, 100, 300, 200}, {100, 400, 300, 40}, None},
                 {"touching the bar", {15, 100, 300, 200}, {100, 400, 300, 40}, None},
                 {"close beside the bar", {20, 100, 300, 200}, {100, 400, 300, 40}, None},
                 {"a logo close to a dot", {862, 15, 50, 60}, {100, 400, 300, 40}, Bar | Ring},
                 {"over one dot of two", {900, 15, 40, 30}, {100, 400, 300, 40}, Bar | Ring},
                 {"over everything", {0, 0, 960, 540}, {100, 400, 300, 40}, All},
                 {"a logo at the bar, which moves", {14, 20, 100, 40}, {100, 400, 300, 40}, All},
                 {"words close to a dot", {100, 100, 300, 200}, {923, 15, 300, 30}, Bar | Ring},
                 {"words in the ring", {100, 100, 300, 200}, {5, 505, 300, 30}, Bar | Dots}};
    for (const auto& [what, place, words, stay] : cases) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        const Shape* bar = slide.layout()->shapes().addShape("rect", 0, 0, 14, 400);
        // Its centre lies on the lower left corner of the page, so a quarter of it can be seen.
        const Shape* ring = slide.layout()->shapes().addShape("ellipse", -34, 506, 68, 68);
        made.shape("Dot").at(915, 25, 10, 10);
        Shape& dot = made.lastShape();
        made.shape("Dot").at(915, 50, 10, 10);
        // Only the dots are handed over as ornaments of the slide. The bar and the ring belong to
        // the layout.
        const ShapeRange art(std::vector<Shape*>{&dot, &made.lastShape()});
        made.picture(plainImage(Qt::darkGreen)).at(place.x(), place.y(), place.width(), place.height());
        made.textBox("The garden's year").at(words.x(), words.y(), words.width(), words.height());
        // S_FALSE says that nothing had to be hidden.
        EXPECT_EQ(hideOrnamentsInTheWay(slide, art), stay == All ? S_FALSE : S_OK) << what;
        // Ornaments are told apart by their sizes, which differ for bar, ring and dots, as a copy
        // is another shape than the one in the layout.
        const auto isSeen = [&](const QSizeF& size) {
            return std::ranges::any_of(slide.shapes().range(), [&](Shape* one) { return one->frame().size() == size; });
        };
        // To hide some of the layout's shapes, all of them are switched off and those that stay
        // are copied to the slide. So an ornament is seen in one of two ways.
        const bool showsLayout = slide.displayMasterShapes() != TriFalse;
        EXPECT_EQ(showsLayout || isSeen(bar->frame().size()), bool(stay & Bar)) << what;
        EXPECT_EQ(showsLayout || isSeen(ring->frame().size()), bool(stay & Ring)) << what;
        EXPECT_EQ(isSeen({10, 10}), bool(stay & Dots)) << what;
        // The picture and the words make two, and the dots two more where they stay.
        const int own = stay & Dots ? 4 : 2;
        EXPECT_EQ(showHiddenOrnaments(slide), showsLayout ? S_FALSE : S_OK) << what;
        EXPECT_EQ(slide.shapes().count(), own) << what << ": the copies go with the design";
        EXPECT_EQ(slide.displayMasterShapes(), TriTrue) << what;
    }
}

// The picture covers part of the bar at the bottom, which has to go. A bar along the whole left
// side stays as a copy beside the picture, which makes two shapes. One of 200 points goes with the
// other.
TEST(Ornaments, alongAWholeSideStayWithoutTheOthers)
{
    for (const double height : {540.0, 200.0}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.layout()->shapes().addShape("rect", 0, 0, 14, height);
        slide.layout()->shapes().addShape("rect", 14, 526, 946, 14);
        made.picture(plainImage(Qt::darkGreen)).at(100, 100, 300, 440);
        EXPECT_EQ(hideOrnamentsInTheWay(slide), S_OK);
        EXPECT_EQ(slide.shapes().count(), height == 540 ? 2 : 1) << height;
    }
}

// The picture reaches 6 points into the bar and is moved when it is alone. With a photo beside it
// that ends at the same height of 530, both form a row and it stays.
TEST(Ornaments, moveALogoOffTheirBarButNoPhotoOutOfItsRow)
{
    for (const bool hasPhotoBeside : {false, true}) {
        Deck made = deck().slide();
        made.on(1).layout()->shapes().addShape("rect", 0, 524, 960, 16);
        const Shape& picture = made.picture(plainImage(Qt::darkGreen)).at(20, 450, 120, 80).lastShape();
        if (hasPhotoBeside)
            made.picture(plainImage(Qt::darkRed)).at(160, 330, 400, 200);
        EXPECT_FALSE(failed(hideOrnamentsInTheWay(made.on(1))));
        EXPECT_EQ(picture.frame().bottom() == 530, hasPhotoBeside);
    }
}

// The outer ring has a radius of 300 and no fill, and the corners of the photo are at most 190
// from its centre, so its line isn't touched. The filled disc inside is crossed, and the layout's
// shapes are switched off.
TEST(Ornaments, leaveAPhotoInAWideRing)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape* ring = slide.layout()->shapes().addShape("ellipse", 460, -40, 600, 600);
    ring->setFill(drawing::Fill(drawing::FillType::None));
    slide.layout()->shapes().addShape("ellipse", 660, 160, 200, 200);
    made.picture(plainImage(Qt::darkGreen)).at(600, 200, 340, 100);
    EXPECT_EQ(hideOrnamentsInTheWay(slide), S_OK);
    EXPECT_EQ(slide.displayMasterShapes(), TriFalse);
}

// The logo covers the upper edge of the disc by 10 points. Beside a title of one word the disc
// comes back smaller and lower, as a third shape. Beside twelve words at 44 points it is left out.
TEST(Ornaments, largeOnesMakeRoomForALogoInTheirCornerUnlessTheTitleNeedsTheirs)
{
    for (const int words : {1, 12}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        made.shape(1, 1).textFrame().textRange().setText(QStringLiteral("Harvest ").repeated(words));
        made.shape(1, 1).setFrame({60, 100, 400, 300});
        made.shape(1, 1).textFrame().textRange().font().setSize(44);
        const QRectF place = slide.layout()->shapes().addShape("ellipse", 600, 80, 400, 400)->frame();
        made.picture(plainImage(Qt::darkGreen)).at(800, 20, 140, 70);
        EXPECT_EQ(hideOrnamentsInTheWay(slide), S_OK);
        ASSERT_EQ(slide.shapes().count(), words == 1 ? 3 : 2);
        if (words > 1)
            continue;
        // The copy of the disc lies at the very back.
        const QRectF smaller = slide.shapes().item(1)->frame();
        EXPECT_GT(smaller.top(), 90);
        EXPECT_GT(smaller.right(), 960) << "it still leaves the page";
        EXPECT_GT(smaller.height(), 0.8 * place.height());
    }
}

// The photo begins at 570. The small disc begins at 562 and would look out by 8 points, and the
// large one lies on the same edge. Only the rule below the title comes back as a copy, which makes
// three shapes.
TEST(Ornaments, dontLookOutFromBehindAPhotoAndLeaveTheRuleOfTheTitle)
{
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Welcome");
    title.setFrame({72, 112, 400, 100});
    Shape* disc = slide.layout()->shapes().addShape("ellipse", 570, 20, 500, 500);
    disc->setFill(drawing::Fill(drawing::FillType::None));
    slide.layout()->shapes().addShape("ellipse", 562, 140, 16, 16);
    // Laid right below the words, so the title needs its text and frame before.
    const QSizeF rule = slide.layout()
                            ->shapes()
                            .addShape("rect", 72, BEAUTIFYDOCUMENT::shapeWordBounds(title).bottom(), 56, 4)
                            ->frame()
                            .size();
    made.picture(plainImage(Qt::darkGreen)).at(570, 0, 390, 540);
    EXPECT_EQ(hideOrnamentsInTheWay(slide), S_OK);
    EXPECT_EQ(slide.displayMasterShapes(), TriFalse);
    ASSERT_EQ(slide.shapes().count(), 3);
    EXPECT_TRUE(std::ranges::any_of(slide.shapes().range(), [&](Shape* one) { return one->frame().size() == rule; }));
}

// The dot lies at 915 to 925. A table that ends at 950 has it in an empty cell of its last column,
// where nothing is painted, and still it has to go. Beside a table that ends at 800 it may stay.
TEST(Ornaments, leaveTheEmptyRoomBetweenTheLinesOfATable)
{
    for (const double right : {950, 800}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.layout()->shapes().addShape("ellipse", 915, 25, 10, 10);
        Shape* table = slide.shapes().addTable(2, 3, 10, 10, float(right - 10), 400);
        // Rows and columns count from 1: cell 4 is in row 2, column 2.
        for (int cell = 0; cell < 6; ++cell)
            table->table()->cell(1 + cell / 3, 1 + cell % 3)->setFill(drawing::Fill(drawing::FillType::None));
        EXPECT_EQ(hideOrnamentsInTheWay(slide), right > 915 ? S_OK : S_FALSE);
    }
}

// The ring begins 4 points before the photo. Its line has a fifth of full opacity, about 51 of
// 255, and has to be noticed all the same.
TEST(Ornaments, noFaintRingLooksOutFromBehindAPhoto)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    Shape* ring = slide.layout()->shapes().addShape("ellipse", 530, -20, 580, 580);
    ring->setFill(drawing::Fill(drawing::FillType::None));
    drawing::Color faint = accent(1);
    faint.setTransparency(0.8);
    drawing::Outline line;
    line.setFill(drawing::Fill::solid(faint));
    line.setWidth(12700);
    ring->setLine(line);
    made.picture(plainImage(Qt::darkGreen)).at(534, 0, 426, 540);
    EXPECT_EQ(hideOrnamentsInTheWay(slide), S_OK);
}

// The picture has the same place on the slide before and after. The emblem that the design puts
// there is freed, while the one far away stays untouched.
TEST(Ornaments, ofADesignLeaveTheLogoThatStoodThere)
{
    Deck made = deck().slide().slide();
    _Slide& slide = made.on(2);
    slide.shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkRed)), QRectF(58, 43, 79, 79));
    Deck before = deck().slide();
    before.picture(plainImage(Qt::darkRed)).at(58, 43, 79, 79);
    Shape* emblem = slide.shapes().addShape("ellipse", 50, 40, 56, 56);
    Shape* apart = slide.shapes().addShape("ellipse", 800, 400, 56, 56);
    EXPECT_EQ(hideOrnamentsBelowPictures(slide, before.on(1)), S_OK);
    EXPECT_TRUE(emblem->isFree());
    EXPECT_FALSE(apart->isFree());
}

// The words have the colour of the background because they stand on a band. The picture cuts into
// the band, which goes, and the words would be lost on the page without another colour.
TEST(Ornaments, leaveTheWordsThatStoodOnThemReadable)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    slide.layout()->shapes().addShape("rect", 0, 0, 960, 40)->setFill(drawing::Fill::solid(accent(1)));
    made.textBox("Passed").at(100, 5, 300, 30);
    // The font is asked again after the pass and gives the new colour, so it stays tied to the
    // text.
    Font words = made.lastShape().textFrame().textRange().font();
    words.setColor(drawing::Color(drawing::Color::Background1));
    made.picture(plainImage(Qt::darkGreen)).at(500, 20, 300, 200);
    ASSERT_EQ(hideOrnamentsInTheWay(slide), S_OK);
    EXPECT_EQ(words.color(), drawing::Color(drawing::Color::Text1));
}

// A typed number goes only if the numbers beside the entries include it. With boxes for 1 and 3
// the second entry keeps its 2. Wide blanks, as used in Chinese texts, separate the number like
// common ones.
TEST(Agendas, haveEachNumberOnce)
{
    for (const QString& blanks : {QStringLiteral("  "), QStringLiteral("\u3000\u3000")})
        for (const bool isBeside : {true, false}) {
            const QString second = "2" + blanks + "Harvest";
            Deck made = deck().slide().textBox("1" + blanks + "Sowing").textBox(second).textBox("1");
            made.textBox(isBeside ? "2" : "3");
            dropTypedNumbers(made.on(1));
            EXPECT_EQ(made.shape(1, 2).textFrame().textRange().text(), isBeside ? "Harvest" : second);
        }
}

// The dot overlaps the bar, but both are members of the group that is passed as an ornament. They
// must not count as content that the other one disturbs.
TEST(Ornaments, ofOneGroupDontCutEachOther)
{
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    made.shape("Bar").at(0, 0, 14, 540).shape("Dot").at(5, 20, 40, 40);
    Shape* group = slide.shapes().range().group();
    ASSERT_TRUE(group);
    EXPECT_EQ(hideOrnamentsInTheWay(slide, ShapeRange({group})), S_FALSE);
    EXPECT_EQ(slide.shapes().count(), 1);
}

// Ornaments go from a slide with a dark picture as its ground. A picture that is nearly white
// counts as paper, and they stay.
TEST(Ornaments, leaveASlideWithAPictureOfItsOwnBehindIt)
{
    for (const bool isPaper : {false, true}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.layout()->shapes().addShape("rect", 0, 0, 960, 14);
        slide.setFollowMasterBackground(false);
        const QImage ground = plainImage(isPaper ? QColor(250, 250, 250) : QColor(Qt::darkRed));
        slide.background().item(1)->setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(ground)));
        EXPECT_EQ(hideOrnamentsInTheWay(slide), isPaper ? S_FALSE : S_OK);
        EXPECT_EQ(slide.displayMasterShapes(), isPaper ? TriTrue : TriFalse);
    }
}

// The label's box begins 9 points lower than that of the names, but it has to be read first. Wide
// spacing moves the first name down in its box, so the tops of the boxes would give the wrong
// order.
TEST(Leftovers, aLabelGoesBeforeTheNamesBesideItWhoseLinesAreWide)
{
    Deck made = deck().slide();
    Shape& names = made.textBox("Ann Lee\rJo Park").at(300, 100, 200, 80).lastShape();
    names.textFrame().textRange().font().setSize(20);
    ASSERT_EQ(names.textFrame().textRange().paragraphFormat().setSpaceWithin(1.5), S_OK);
    Shape& label = made.textBox("Members:").at(100, 109, 200, 40).lastShape();
    const FormerContent former(made.on(1));
    EXPECT_LT(former.topOf(label), former.topOf(names));
}

// The words end at the right of a frame that reaches 840 and run into the logo at 800. It has to
// move to the right and must not go down.
TEST(Leftovers, aLogoThatATitleReachesStaysInItsCorner)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Garden");
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignRight);
    title.setFrame({300, 40, 540, 80});
    const Shape& logo = made.picture(plainImage(Qt::darkGreen)).at(800, 20, 80, 80).lastShape();
    const FormerContent former(made.on(1));

    ASSERT_EQ(made.tool().change([&] { return moveLeftoversAside(made.on(1), former), S_OK; }), S_OK);

    EXPECT_GT(logo.left(), 835) << "clear of the words";
    EXPECT_LT(logo.top(), 30);
}

// The crest was there before the design, so it keeps its place and the sun goes. The order of
// noting and adding tells the two apart.
TEST(Leftovers, anOrnamentOfTheDesignLeavesItsCornerToALogo)
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).textFrame().textRange().setText("Garden");
    made.shape(1, 1).setFrame({60, 300, 500, 80});
    QImage crest(260, 120, QImage::Format_RGB32); // larger than most, but no photo ends in white all around
    crest.fill(Qt::white);
    QPainter(&crest).fillRect(100, 30, 60, 60, Qt::darkGreen);
    const QRectF corner(30, 25, 250, 110);
    const Shape& logo = made.picture(crest).at(30, 25, 250, 110).lastShape();
    const FormerContent former(made.on(1));
    // Only the number is kept, as the shape will be gone by the time of the check.
    const int sun = made.shape().at(50, 50, 40, 40).fill(accent(2)).lastShape().id();

    ASSERT_EQ(made.tool().change([&] { return moveLeftoversAside(made.on(1), former), S_OK; }), S_OK);

    EXPECT_EQ(logo.frame(), corner);
    EXPECT_FALSE(made.on(1).shapes().findById(sun));
}

// The middles of all three logos are at 75, but the large one ends at 130 and the title begins at
// 100. When it makes room, the others have to go with it, so that the middles stay within a point
// of each other.
TEST(Leftovers, logosInARowStayOneAboveATitleThatReachesTheLargest)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Garden");
    title.setFrame({60, 100, 840, 80});
    const Shape& large = made.picture(plainImage(Qt::darkGreen)).at(60, 20, 110, 110).lastShape();
    const Shape& middle = made.picture(plainImage(Qt::darkRed)).at(300, 50, 120, 50).lastShape();
    const Shape& last = made.picture(plainImage(Qt::darkBlue)).at(600, 50, 120, 50).lastShape();
    const FormerContent former(made.on(1));

    ASSERT_EQ(made.tool().change([&] { return moveLeftoversAside(made.on(1), former), S_OK; }), S_OK);

    const double words = BEAUTIFYDOCUMENT::shapeWordBounds(title).top();
    for (const Shape* logo : {&large, &middle, &last}) {
        EXPECT_LT(logo->frame().bottom(), words);
        EXPECT_NEAR(logo->frame().center().y(), large.frame().center().y(), 1);
    }
}

// Sign and title share the middle at 480 when they are noted. Then the title goes to the left, and
// the sign has to begin where its words do.
TEST(Leftovers, aSignAboveTheMiddleOfATitleGoesWithItToItsSide)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("A garden for everyone in the street");
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    title.setFrame({100, 300, 760, 80});
    const Shape& sign = made.shape().at(430, 180, 100, 100).lastShape();
    const FormerContent former(made.on(1));
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    title.setFrame({60, 200, 760, 80});

    ASSERT_EQ(made.tool().change([&] { return moveLeftoversAside(made.on(1), former), S_OK; }), S_OK);

    EXPECT_NEAR(sign.left(), BEAUTIFYDOCUMENT::shapeWordBounds(title).left(), 1);
}

// The drawn shape, the title and the empty text make three. A label above, a rule 1 point high and
// a panel that reaches the page's rim leave the empty text in place. Words in the middle of its
// room take it away, which leaves two.
TEST(TitlesAndFeet, leaveTheEmptyTextOfANewSlideBesideTheLabelsAndRulesOfItsDeck)
{
    const QRectF label(40, 5, 200, 20), rule(300, 200, 200, 1), panel(0, 0, 700, 540), words(300, 200, 200, 40);
    for (const QRectF& place : {label, rule, panel, words}) {
        Deck made = deck().slide(LayoutObject).shape().at(place.x(), place.y(), place.width(), place.height());
        if (place == label || place == words)
            made.text("Harwick School");
        cleanUpPlaceholders(made.on(1));
        EXPECT_EQ(made.on(1).shapes().count(), place == words ? 2 : 3) << place.x();
    }
}
