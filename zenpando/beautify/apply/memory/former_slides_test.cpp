/*
 * Tells real losses from mere decoration, often with pairs of nearly equal decks of which one must
 * report a loss and the other must not. The simpler tests build a former slide and a present one
 * in the same deck and ask losesContent directly. The others play a change of look through inside
 * one step of the deck's tool: slides are added to FormerSlides while still untouched, then
 * changed, compared, in some tests compared again by their looks, and at last brought back. Those
 * check the step's result, and often the master, layout, shapes or painted pixels that the slides
 * end with.
 */
#include "zenpando/beautify/apply/memory/former_slides.h"

#include "zenpando/beautify/apply/memory/covers/crossed_drawings.h"
#include "zenpando/beautify/apply/memory/grounds/backdrops.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/layoutkinds.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/pictureatom.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

// A picture with a different colour at each pixel, so that it can't pass for a plain area. The
// factors fit its size: the largest values are 4 * 63 = 252, 5 * 47 = 235 and 2 * (63 + 47) = 220,
// so no channel runs over 255.
static QImage colorfulPhoto()
{
    QImage photo(64, 48, QImage::Format_RGB32);
    for (int y = 0; y < photo.height(); ++y)
        for (int x = 0; x < photo.width(); ++x)
            photo.setPixel(x, y, qRgb(4 * x, 5 * y, 2 * (x + y)));
    return photo;
}

// The first page is blue and the new look is white. With one blue page of four the cover stands
// out from its deck and is brought back, hence S_OK. With four blue pages the whole deck turns
// white together, nothing sets the cover apart, and S_FALSE says that nothing was brought back.
TEST(FormerSlides, aCoverFollowsOntoWhiteWithTheOtherPages)
{
    // Declared outside the loop, so it outlives each deck that is made in it.
    const TestRuntime runtime;
    testApplication();
    for (const int blue : {1, 4}) {
        Deck made = deck().slide(LayoutTitleOnly).slide().slide().slide();
        made.shape(1, 1).textFrame().textRange().setText("Harvest");
        for (int number = 1; number <= blue; ++number) {
            // A slide shows a fill of its own once it no longer follows its master, so this goes
            // with the fill set next.
            made.on(number).setFollowMasterBackground(false);
            made.on(number).background().item(1)->setFill(
                drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
        }
        const std::vector<_Slide*> slides = made.slides().all();
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            // The copies live within the step and are gone when it returns. They have to be taken
            // in a loop of their own before the first slide changes, or they would show the new
            // state.
            FormerSlides copies(made.presentation());
            for (_Slide* slide : slides)
                copies.add(*slide);
            for (_Slide* slide : slides) {
                slide->setFollowMasterBackground(true);
                copies.compare(*slide);
            }
            // Comes after each slide has been compared by itself, because this one judges the
            // slides as a set.
            copies.compareLooks(slides);
            return copies.bringBackLosers(made.presentation(), *made.on(1).master());
        }),
                  blue == 1 ? S_OK : S_FALSE);
    }
}

// The former cover shows a tiled wall with a black drawing on it. When the other pages have the
// same wall as a rim around a white sheet, the cover's ground belongs to the design and may go.
// When their rim is dark red, the wall is the cover's own and its loss counts.
TEST(FormerSlides, missNoCoverWhoseGroundIsOfOneSetWithTheOthers)
{
    const TestRuntime runtime;
    testApplication();
    QImage wall(320, 180, QImage::Format_RGB32);
    // Makes tiles of 16 pixels: the column or row at each multiple of 16 is a light joint, the 15
    // between are teal.
    for (int y = 0; y < wall.height(); ++y)
        for (int x = 0; x < wall.width(); ++x)
            wall.setPixel(x, y, x % 16 && y % 16 ? qRgb(30, 130, 160) : qRgb(230, 240, 240));
    QPainter(&wall).fillRect(200, 20, 80, 60, Qt::black); // a drawing on it
    for (const bool isOneSet : {true, false}) {
        Deck made = deck();
        for (int i = 0; i < 5; ++i)
            made.slide().textBox("Harvest").at(300, 200, 300, 60);
        _Master& master = *made.on(1).master();
        master.tags().remove(TagKey::templateIndex); // a user's own design
        // Both copies are taken before the layout gets its picture below, so this one stays
        // without any and can serve as the new look.
        CustomLayout* plain = made.on(1).layout()->copyTo(master, -1);
        CustomLayout* cover = made.on(1).layout()->copyTo(master, -1);
        ASSERT_TRUE(plain && cover);
        QImage sheet = isOneSet ? wall : plainImage(Qt::darkRed).scaled(wall.size());
        // Leaves a rim of 10 pixels on each side of the 320 by 180 picture, where the ground
        // beneath the sheet still shows.
        QPainter(&sheet).fillRect(10, 10, 300, 160, Qt::white);
        // Here the first slide still has the layout it shares with the others, so the sheet goes
        // to them. After the cover has been moved to its own layout, the same expression would
        // name that one instead.
        for (const auto& [layout, picture] : {std::pair(cover, wall), std::pair(made.on(1).layout(), sheet)}) {
            layout->setFollowMasterBackground(false);
            layout->background().item(1)->setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(picture)));
        }
        ASSERT_EQ(made.on(1).setLayoutOnly(*cover), S_OK);
        // The last slide stands for the cover in its new look. Slides 2 to 4 keep the sheet and
        // are the other pages that the wall is measured against.
        ASSERT_EQ(made.on(5).setLayoutOnly(*plain), S_OK);
        EXPECT_EQ(losesContent(made.on(1), made.on(5)), !isOneSet);
    }
}

// The same stripes are a texture when they are tiled and a picture when they are stretched once
// over their area. Only the stretched ones are missed, and it makes no difference whether they
// fill the page's ground or a shape on the cover's layout.
TEST(FormerSlides, missNoTextureOfACover)
{
    const TestRuntime runtime;
    testApplication();
    QImage stripes(16, 16, QImage::Format_RGB32);
    stripes.fill(Qt::white);
    // Six dark rows above ten white ones, which gives stripes when the image is repeated
    // downwards.
    QPainter(&stripes).fillRect(0, 0, 16, 6, Qt::darkGray);
    for (const bool isTexture : {true, false})
        for (const bool isGround : {true, false}) {
            Deck made = deck();
            for (int i = 0; i < 5; ++i)
                made.slide().textBox("Harvest").at(300, 10, 300, 60);
            made.on(1).master()->tags().remove(TagKey::templateIndex); // a user's own design
            CustomLayout* cover = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
            ASSERT_TRUE(cover);
            drawing::Fill fill = drawing::Fill::picture(drawing::PictureAtom::fromImage(stripes));
            fill.setStretched(!isTexture);
            // A band across the page from 300 to 500, put on the copied layout so that the slide
            // it is compared with doesn't get it too.
            if (!isGround)
                cover->shapes().addShape("rect", 0, 300, 960, 200)->setFill(fill);
            ASSERT_EQ(made.on(1).setLayoutOnly(*cover), S_OK);
            // For the band the slide goes on following its master, so the two slides differ in the
            // shape alone.
            made.on(1).setFollowMasterBackground(!isGround);
            if (isGround)
                made.on(1).background().item(1)->setFill(fill);
            EXPECT_EQ(losesContent(made.on(1), made.on(5)), !isTexture) << isGround;
        }
}

// A ground with see-through pixels at its rim must still be looked at for what is drawn inside it.
// The last slide has such a ground from its layout, the one before it has none, so the bars are
// lost.
TEST(FormerSlides, missTheFiguresInTheGroundOfAnEndThatHasAHalfClearRim)
{
    const TestRuntime runtime;
    testApplication();
    QImage figures(320, 180, QImage::Format_ARGB32);
    // Alpha 40 of 255 stays visible just in the last six columns and rows, since the next fill is
    // opaque and covers the rest.
    figures.fill(QColor(220, 220, 220, 40));
    QPainter painter(&figures);
    painter.fillRect(figures.rect().adjusted(0, 0, -6, -6), QColor(220, 220, 220));
    // Draws 35 narrow bars, at 20, 28 and so on to 292. Each third one is blue and the others red,
    // so the ground has many edges and two colours besides its grey.
    for (int x = 20; x < 300; x += 8)
        painter.fillRect(x, 40, 4, 120, x % 3 ? Qt::darkRed : Qt::darkBlue);
    // Painting has to be finished before the image is handed on as a fill.
    painter.end();
    Deck made = deck();
    for (int i = 0; i < 3; ++i)
        made.slide().textBox("Harvest").at(300, 10, 300, 60);
    made.on(1).master()->tags().remove(TagKey::templateIndex); // a user's own design
    CustomLayout* end = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(end);
    end->setFollowMasterBackground(false);
    end->background().item(1)->setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(figures)));
    ASSERT_EQ(made.on(3).setLayoutOnly(*end), S_OK);

    EXPECT_TRUE(losesContent(made.on(3), made.on(2)));
}

// Small boxes side by side in four colours are samples that a reader needs, while the same row in
// one colour is an ornament. Size and place are equal in both cases, so the colours alone decide.
TEST(FormerSlides, missTheSamplesOfAnEnd)
{
    const TestRuntime runtime;
    testApplication();
    constexpr std::array colors{0xFFF4E500, 0xFFE32322, 0xFF2A71B0, 0xFF8CBB26};
    for (const bool areSamples : {true, false}) {
        Deck made = deck().slide().slide();
        for (size_t i = 0; i < colors.size(); ++i)
            made.shape()
                .at(90 + 25 * float(i), 320, 25, 12)
                .lastShape()
                .setFill(drawing::Fill::solid(drawing::Color::fromRgb(colors[areSamples ? i : 0])));
        EXPECT_EQ(losesContent(made.on(2), made.on(1)), areSamples);
    }
}

// A plus sign means something and a plain disc at the same place doesn't. Three columns that grow
// from the foot of the page read as a chart: 460 + 80, 400 + 140 and 340 + 200 each end at 540.
// Three thin lines crossed by a box and a small square are a sketch. A strip with a square, both
// along the lower edge, is an ornament.
TEST(FormerSlides, missSignsAndSketchesOfAnEndButNoOrnaments)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        QString form;
        std::vector<QRectF> places;
        bool isMissed;
    } cases[] = {{"mathPlus", {{420, 40, 120, 110}}, true},
                 {"ellipse", {{420, 40, 120, 110}}, false},
                 {"rect", {{600, 460, 36, 80}, {648, 400, 36, 140}, {696, 340, 36, 200}}, true},
                 {"rect",
                  {{100, 80, 500, 6}, {100, 100, 500, 6}, {100, 120, 500, 6}, {320, 60, 40, 120}, {590, 90, 30, 30}},
                  true},
                 {"rect", {{0, 500, 900, 40}, {900, 480, 60, 60}}, false}};
    for (const auto& [form, places, isMissed] : cases) {
        Deck made = deck().slide().slide();
        // Covers the whole page and lies beneath the shapes added after it. The cases with a disc
        // or a strip also prove that such a ground isn't taken for lost content itself.
        made.on(2).shapes().addShape("rect", 0, 0, 960, 540); // the page's ground
        for (const QRectF& place : places)
            made.on(2).shapes().addShape(form, place.x(), place.y(), place.width(), place.height());
        EXPECT_EQ(losesContent(made.on(2), made.on(1)), isMissed) << qPrintable(form);
    }
}

// Eight shapes stand in a row on a strip of ground. Equal trapezoids without outlines pass for a
// border, but outlines or a change between two forms make a drawing of them. That holds too when
// the ground reaches the page's edge, as 450 + 90 = 540, or consists of two strips that overlap
// between 400 and 470.
TEST(FormerSlides, missADrawingAcrossThePageWhosePartsHaveOutlinesOrSeveralForms)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        bool areOutlined;
        QStringList forms;
        std::vector<QRectF> ground;
        double top;
        bool isMissed;
    } cases[] = {{true, {"trapezoid"}, {{0, 450, 960, 50}}, 390, true},
                 {false, {"trapezoid"}, {{0, 450, 960, 50}}, 390, false},
                 {false, {"triangle", "ellipse"}, {{0, 450, 960, 50}}, 390, true},
                 {false, {"triangle", "ellipse"}, {{0, 450, 960, 90}}, 330, true},
                 {false, {"triangle", "ellipse"}, {{0, 450, 470, 50}, {400, 440, 560, 60}}, 390, true}};
    for (const auto& [areOutlined, forms, ground, top, isMissed] : cases) {
        Deck made = deck().slide().slide();
        drawing::Outline line;
        // An empty fill leaves the line unpainted, which is the case without outlines.
        line.setFill(areOutlined ? drawing::Fill::solid(drawing::Color::fromRgb(0xFF6B4423)) : drawing::Fill());
        const auto add = [&](const QString& form, const QRectF& place) {
            made.on(2).shapes().addShape(form, place.x(), place.y(), place.width(), place.height())->setLine(line);
        };
        for (const QRectF& place : ground)
            add("rect", place);
        // The row nearly spans the page: the first shape starts at 20 and the last ends at 20 +
        // 115 * 7 + 100 = 925. The height of 450 - top sets each one's foot on the ground,
        // whichever top the case has.
        for (int i = 0; i < 8; ++i)
            add(forms[i % forms.size()], {20.0 + 115 * i, top, 100, 450 - top});
        EXPECT_EQ(losesContent(made.on(2), made.on(1)), isMissed) << areOutlined;
    }
}

// Place counts as well as presence. The moved slide still has each shape of the landscape, but its
// strip has gone from 450 to 150, and the lower part of the page, which the drawing used to fill,
// is bare.
TEST(FormerSlides, missTheFootOfThePageBelowALandscape)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    made.on(1).shapes().addShape("rect", 0, 450, 960, 50);
    for (int i = 0; i < 8; ++i)
        made.on(1).shapes().addShape(i % 2 ? "triangle" : "ellipse", 20.0 + 115 * i, 390, 100, 60);
    // The copy becomes slide 2 and plays the page after the change. While it is untouched it must
    // count as no loss, or the check after the move would prove nothing.
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    EXPECT_FALSE(losesContent(made.on(1), made.on(2)));
    for (Shape* shape : made.on(2).shapes().range())
        shape->setTop(shape->top() - 300);
    EXPECT_TRUE(losesContent(made.on(1), made.on(2)));
}

// Art that belongs to a cover's layout, not to the slide, can still be a drawing. Many narrow bars
// count as one; two broad blocks are abstract art that a new look may replace.
TEST(FormerSlides, missADrawingOnTheLayoutOfACoverButNoAbstractArt)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasFineParts : {true, false}) {
        QImage art(160, 240, QImage::Format_ARGB32);
        art.fill(Qt::transparent);
        QPainter painter(&art);
        // With fine parts there are 18 bars of 4 pixels, from 10 to 146, in two colours. Without
        // them there are two blocks of 60 pixels, at 10 and 80, and since neither number can be
        // divided by 3 both are green.
        for (int x = 10; x < 150; x += hasFineParts ? 8 : 70)
            painter.fillRect(x, 20, hasFineParts ? 4 : 60, 220, x % 3 ? Qt::darkGreen : Qt::darkYellow);
        painter.end();
        Deck made = deck();
        for (int i = 0; i < 5; ++i)
            made.slide().textBox("Harvest").at(60, 200, 300, 60);
        made.on(1).master()->tags().remove(TagKey::templateIndex); // a user's own design
        CustomLayout* cover = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(cover);
        // Keeps the image's proportions, 160 to 240 as 360 to 540, and fills the right part of the
        // page from top to bottom.
        cover->shapes().addPicture(drawing::PictureAtom::fromImage(art), QRectF(600, 0, 360, 540));
        ASSERT_EQ(made.on(1).setLayoutOnly(*cover), S_OK);
        EXPECT_EQ(losesContent(made.on(1), made.on(5)), hasFineParts);
    }
}

// The cover has lines over three quarters of its width, the other pages have them along the right
// edge. In the same yellow they are one design, and the cover's may go with it. When the others'
// are blue, the cover's lines are its own and are missed.
TEST(FormerSlides, missNoLinesAcrossACoverWhenTheOthersHaveThemAlongTheirEdge)
{
    const TestRuntime runtime;
    testApplication();
    // The image is 320 wide and is laid over a page of 960, so each number counts threefold there:
    // lines from 220 start at 660 on the page, those from 80 at 240.
    const auto linesFrom = [](int left, const QColor& color) {
        QImage art = plainImage(Qt::black, 320, 180);
        QPainter painter(&art);
        for (int x = left; x < 320; x += 12)
            painter.fillRect(x, 0, 8, 180, color);
        return drawing::PictureAtom::fromImage(art);
    };
    for (const QColor& ofOthers : {QColor(Qt::yellow), QColor(Qt::blue)}) {
        Deck made = deck();
        for (int i = 0; i < 5; ++i)
            made.slide().textBox("Harvest").at(60, 200, 300, 60);
        _Master& master = *made.on(1).master();
        master.tags().remove(TagKey::templateIndex); // a user's own design
        CustomLayout* cover = made.on(1).layout()->copyTo(master, -1);
        ASSERT_TRUE(cover);
        master.shapes().addPicture(linesFrom(220, ofOthers), QRectF(0, 0, 960, 540));
        // Opaque and as large as the page, so on the cover it hides the master's picture beneath
        // it.
        cover->shapes().addPicture(linesFrom(80, Qt::yellow), QRectF(0, 0, 960, 540));
        ASSERT_EQ(made.on(1).setLayoutOnly(*cover), S_OK);
        // Hides the master's lines on the last slide alone. Slides 2 to 4 still show them, as the
        // pages whose design the cover is held against.
        made.on(5).setDisplayMasterShapes(false); // the new look
        EXPECT_EQ(losesContent(made.on(1), made.on(5)), ofOthers != Qt::yellow);
    }
}

// Two parts are few for a drawing, so their form has to decide. Half-round shapes turned back to
// back make one figure that is missed, while two equal discs in a group are mere dots.
TEST(FormerSlides, missADrawingOfTwoPartsInAGroupButNoDotsInOne)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        QString form;
        bool isTurned; // the last one
        bool isMissed;
    } cases[] = {{"flowChartDelay", true, true}, {"ellipse", false, false}};
    for (const auto& [form, isTurned, isMissed] : cases) {
        Deck made = deck().slide().slide();
        std::vector<Shape*> parts;
        for (int i = 0; i < 2; ++i)
            parts.push_back(made.on(2).shapes().addShape(form, 700 + 60 * i, 420, 60, 44));
        if (isTurned)
            parts.front()->flip(Shape::Horizontal);
        ASSERT_TRUE(ShapeRange(parts).group());
        EXPECT_EQ(losesContent(made.on(2), made.on(1)), isMissed) << qPrintable(form);
    }
}

// Head, body, arms and legs are five simple shapes that together are a sketch. It is lost when it
// is gone, and also when something large lies across its place, whether that is on the slide above
// him or on the layout behind him.
TEST(FormerSlides, missALittleManOnACoverAndTheFreeGroundAroundHim)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    made.on(1).shapes().addShape("ellipse", 800, 40, 24, 24);
    for (const QLineF& limb :
         {QLineF(812, 64, 812, 110), {792, 80, 832, 80}, {812, 110, 796, 148}, {812, 110, 828, 148}})
        made.on(1).shapes().addLine(limb.x1(), limb.y1(), limb.x2(), limb.y2());
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    EXPECT_FALSE(losesContent(made.on(1), made.on(2)));
    // Spans 600 to 940 and 20 to 360, while the man takes 792 to 832 and 40 to 148, so he is
    // wholly within its frame.
    Shape* disc = made.on(2).shapes().addShape("ellipse", 600, 20, 340, 340);
    EXPECT_TRUE(losesContent(made.on(1), made.on(2)));
    disc->remove();

    // The disc goes on a copy of the layout, so the former slide stays free of it and the
    // comparison has two sides.
    CustomLayout* look = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(look);
    look->shapes().addShape("ellipse", 600, 20, 340, 340);
    ASSERT_EQ(made.on(2).setLayoutOnly(*look), S_OK);
    EXPECT_TRUE(losesContent(made.on(1), made.on(2)));
    // Changes the second slide, taking the first as the model of what belonged together, and so
    // runs in a step of the tool. S_OK shows that it found something to move.
    ASSERT_EQ(made.tool().change([&] { return moveCrossedSketches(made.on(1), made.on(2)); }), S_OK);
    EXPECT_FALSE(losesContent(made.on(1), made.on(2))) << "he stands beside the disc";

    // An empty third slide, for the plain case in which the man is missing altogether.
    made.slide();
    EXPECT_TRUE(losesContent(made.on(1), made.on(3)));
}

// A new disc crosses just the last of three signs. If that one moved alone, it would run into its
// neighbour or break the even row, so the whole row has to shift.
TEST(FormerSlides, moveSignsOfARowTogether)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    for (const double left : {400, 480, 560}) {
        made.on(1).shapes().addShape("hexagon", left, 40, 60, 54);
        // Sits in the middle of its hexagon: 20 from the left in a width of 60, and both have
        // their centre at 67 from the top. The shapes alternate, so odd numbers are hexagons and
        // even ones are plus signs.
        made.on(1).shapes().addShape("plus", left + 20, 57, 20, 20);
    }
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    CustomLayout* look = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(look);
    look->shapes().addShape("ellipse", 570, 0, 340, 340); // across the last one
    ASSERT_EQ(made.on(2).setLayoutOnly(*look), S_OK);
    ASSERT_EQ(made.tool().change([&] { return moveCrossedSketches(made.on(1), made.on(2)); }), S_OK);
    // The disc's frame starts at 570 and a hexagon is 60 wide, so the last one is clear of it when
    // its left is below 510. It began at 560.
    EXPECT_LT(made.shape(2, 5).left(), 510);
    // Compares hexagons 1 and 3, then 3 and 5. Their distance of 80 must survive the move, with a
    // tolerance of 1 for rounding.
    for (const int sign : {1, 3})
        EXPECT_NEAR(made.shape(2, sign + 2).left() - made.shape(2, sign).left(), 80, 1) << sign;
}

// The words are the same on both slides, and still something is lost: a single character at size
// 200 was the whole point of the page, and at 12 it is smaller than a caption would be.
TEST(FormerSlides, missTheSizeOfASignThatIsAllOfASlide)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("愁").at(300, 60, 360, 300).textBox("他为什么睡不着？").at(180, 430, 600, 50);
    made.shape(1, 1).textFrame().textRange().font().setSize(200);
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    made.shape(2, 1).textFrame().textRange().font().setSize(12);

    EXPECT_TRUE(losesContent(made.on(1), made.on(2)));
}

// A line at 300 used to part the two texts. The new layout has none and the upper text moves from
// 200 to 170, so the gap between them grows from 80 to 110. That is the room the line has left,
// and mustn't be taken for a page that stands empty.
TEST(FormerSlides, missNoRoomThatALineHadParted)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox("Thank you").at(60, 200, 500, 60).textBox("Questions?").at(60, 340, 500, 40);
    ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
    CustomLayout* plain = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
    ASSERT_TRUE(plain);
    // Added after the plain copy was made, so it shows on the former slide and not on the other
    // one once that has changed its layout.
    made.on(1).layout()->shapes().addShape("rect", 0, 300, 960, 8);
    ASSERT_EQ(made.on(2).setLayoutOnly(*plain), S_OK);
    made.shape(2, 1).setTop(170);

    EXPECT_FALSE(leavesRoomEmpty(made.on(1), made.on(2)));
}

// A slide that lost its photo gets it back at its old place, but on a page of the new look,
// without the old band. It returns to its old master in one case alone: when the other slides keep
// photo grounds of their own and so haven't left the old look themselves. If no photo is lost, the
// result is S_FALSE.
TEST(FormerSlides, leaveTheBandOfTheirOldLookAndKeepTheirPicturesOnAPageOfTheNewOne)
{
    const TestRuntime runtime;
    testApplication();
    const QImage photo = colorfulPhoto();
    const struct {
        bool losesPhoto, hasPagesOfTheirOwn, doOthersLeave;
    } cases[] = {{false, false, true}, {true, false, true}, {true, true, true}, {true, true, false}};
    for (const auto& [losesPhoto, hasPagesOfTheirOwn, doOthersLeave] : cases) {
        Deck made = deck();
        for (int number = 1; number <= 4; ++number) {
            made.slide(LayoutTitleOnly);
            made.shape(number, 1).textFrame().textRange().setText("Harvest");
        }
        made.on(1).shapes().addPicture(drawing::PictureAtom::fromImage(photo), QRectF(200, 140, 560, 280));
        made.on(1).layout()->shapes().addShape("rect", 0, 440, 960, 100)->setFill(drawing::Fill::solid(accent(2)));
        // Duplicated after the band was added and before any ground gets the photo. The new look
        // therefore has the band, which is removed from its layout next, and none of the photo
        // grounds.
        _Master& look = made.on(1).design()->duplicate()->master();
        CustomLayout* plain = look.layoutByName(made.on(1).layout()->name());
        ASSERT_TRUE(plain);
        plain->shapes().range().shapes().back()->remove();
        std::vector<SlideBase*> pages{made.on(1).master()};
        if (hasPagesOfTheirOwn)
            pages = {&made.on(1), &made.on(2), &made.on(3), &made.on(4)};
        for (SlideBase* page : pages) {
            page->setFollowMasterBackground(false);
            page->background().item(1)->setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(photo)));
        }
        // Gives the first slide a light sheet from 20 to 430, on which its photo, from 140 to 420,
        // stands clear of the ground and the band.
        CustomLayout* sheet = made.on(1).layout()->copyTo(*made.on(1).master(), -1);
        ASSERT_TRUE(sheet && made.on(1).setLayoutOnly(*sheet) == S_OK);
        sheet->shapes()
            .addShape("rect", 40, 20, 880, 410)
            ->setFill(drawing::Fill::solid(drawing::Color(drawing::Color::Background1)));
        const std::vector<_Slide*> slides = made.slides().all();
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : slides)
                copies.add(*slide);
            // The slides leave the old layout here in each case. Whether they also drop grounds of
            // their own depends on doOthersLeave; with false those stay visible in the new look.
            for (_Slide* slide : slides)
                if (failed(slide->setLayoutOnly(*plain)) || failed(slide->setFollowMasterBackground(doOthersLeave)))
                    return E_FAIL;
            if (losesPhoto)
                made.shape(1, 2).remove();
            for (_Slide* slide : slides)
                copies.compare(*slide);
            copies.compareLooks(slides);
            return copies.bringBackLosers(made.presentation(), look);
        }),
                  losesPhoto ? S_OK : S_FALSE);
        EXPECT_EQ(made.on(1).master() == &look, doOthersLeave) << losesPhoto << hasPagesOfTheirOwn;
        // Title and photo and nothing else: the band mustn't come back as a shape of the slide.
        ASSERT_EQ(made.on(1).shapes().count(), 2);
        EXPECT_EQ(made.shape(1, 2).frame(), QRectF(200, 140, 560, 280));
    }
}

// Each slide loses its second text and gets it back. With a dark new look the brown ground gives
// way to that look's own; with a light one the slides keep the brown.
TEST(FormerSlides, leaveAGroundOnWhichNobodyWouldSeeTheNewLook)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isDark : {true, false}) {
        Deck made = deck();
        for (int number = 1; number <= 3; ++number)
            made.slide().textBox("Harvest").at(60, 60, 500, 60).textBox("Apples").at(60, 300, 500, 60);
        // Duplicated before the master turns brown and gets its panel, so the new look has
        // neither.
        _Master& look = made.on(1).design()->duplicate()->master();
        if (isDark)
            look.setColorMapping(drawing::SchemeColorMapping::dark());
        constexpr QRgb brown = 0xFF33261F;
        made.on(1).master()->background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(brown)));
        made.on(1)
            .master()
            ->shapes()
            .addShape("rect", 700, 300, 200, 200)
            ->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF554433)));
        const std::vector<_Slide*> slides = made.slides().all();
        ASSERT_EQ(made.tool().change([&] {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : slides) {
                copies.add(*slide);
                // Takes away the text box at 300, which makes a loser of each slide whichever look
                // comes.
                slide->shapes().item(2)->remove();
                copies.compare(*slide);
            }
            return copies.bringBackLosers(made.presentation(), look);
        }),
                  S_OK);
        EXPECT_EQ(made.on(1).shapes().count(), 2);
        // A pixel in the corner, away from the words and the panel, shows the ground alone.
        EXPECT_EQ(made.painted(1).pixel(5, 5) == brown, !isDark);
    }
}

// One green page among white ones parts the deck, and after the change to white it must have a
// colour again. If each page was green, the colour parted nothing and they may all be white.
TEST(FormerSlides, partTheirDeckByAColourOfTheNewLook)
{
    const TestRuntime runtime;
    testApplication();
    constexpr int divider = 3;
    const drawing::Fill green = drawing::Fill::solid(drawing::Color::fromRgb(0xFF077B3B));
    for (const bool areAllGreen : {false, true}) {
        Deck made = deck();
        for (int number = 1; number <= 5; ++number) {
            made.slide(LayoutTitleOnly);
            made.shape(number, 1).textFrame().textRange().setText("Harvest");
            if (areAllGreen || number == divider) {
                made.on(number).setFollowMasterBackground(false);
                made.on(number).background().item(1)->setFill(green);
            }
        }
        const std::vector<_Slide*> slides = made.slides().all();
        // Either success code will do here; what counts is how the pages are painted afterwards.
        ASSERT_TRUE(succeeded(made.tool().change([&] {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : slides) {
                copies.add(*slide);
                slide->setFollowMasterBackground(true);
                copies.compare(*slide);
            }
            return copies.bringBackLosers(made.presentation(), *made.on(1).master());
        })));
        const auto groundOf = [&](int number) { return made.painted(number).pixel(5, 5); };
        EXPECT_EQ(groundOf(1), 0xFFFFFFFF);
        // Asks just whether the divider is white, not which colour it has, since that is for the
        // look to choose.
        EXPECT_EQ(groundOf(divider) == 0xFFFFFFFF, areAllGreen);
    }
}

// A cover that loses the art of its page opens the deck in a colour of the new look instead, while
// one that had no art stays white. In both cases it belongs to the new look and not to its old
// master.
TEST(FormerSlides, openTheirDeckInAColourWhereACoverLosesTheArtOfItsPage)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasArt : {true, false}) {
        Deck made = deck();
        for (int number = 1; number <= 5; ++number) {
            made.slide(LayoutTitleOnly);
            made.shape(number, 1).textFrame().textRange().setText("Harvest");
        }
        _Slide& cover = made.on(1);
        made.shape(1, 1).setFrame({400, 200, 400, 100});
        Shape* drawing = cover.shapes().addShape("rect", 60, 100, 240, 340);
        // Taken before the old master turns dark, so the dark ground and the discs stay behind in
        // the old design.
        _Master& look = cover.design()->duplicate()->master();
        CustomLayout* plain = look.layoutByName(cover.layout()->name());
        ASSERT_TRUE(plain);
        CustomLayout& rich = *cover.layout()->copyTo(*cover.master(), -1);
        if (hasArt) {
            cover.master()->background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF1A1A1A)));
            // Three large discs that run over the page's edges: one at the upper left, up to 400
            // across and 120 down, and two along the foot from 400 downwards.
            for (const float left : {-300.F, 100.F, 500.F})
                rich.shapes().addShape("ellipse", left, left < 0 ? -200 : 400, 700, 320);
        }
        cover.setLayoutOnly(rich);
        ASSERT_TRUE(succeeded(made.tool().change([&] {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : made.slides().all())
                copies.add(*slide);
            for (_Slide* slide : made.slides().all())
                slide->setLayoutOnly(*plain);
            drawing->remove(); // so that the cover is arranged as it was
            for (_Slide* slide : made.slides().all())
                copies.compare(*slide);
            return copies.bringBackLosers(made.presentation(), look);
        })));
        // Looks at the lower left corner, which none of the former discs reached, so a colour
        // there comes from the ground.
        EXPECT_EQ(made.painted(1).pixel(5, 535) != 0xFFFFFFFF, hasArt);
        EXPECT_EQ(made.on(1).master(), &look);
    }
}

// The last slide has words on a coloured right half that came from its old layout. When it is
// brought back for its lost picture, it goes to the new look, but the half behind those words has
// to come along.
TEST(FormerSlides, joinALookWithThePanelThatTheirWordsStandOn)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck();
    for (int number = 1; number <= 4; ++number) {
        made.slide(LayoutTitleOnly);
        made.shape(number, 1).textFrame().textRange().setText("Harvest");
    }
    made.shape(4, 1).setFrame({40, 100, 400, 100});
    made.on(4).shapes().addPicture(drawing::PictureAtom::fromImage(colorfulPhoto()), {60, 260, 300, 200});
    made.textBox("Answers").at(560, 200, 320, 60);
    _Master& look = made.on(4).design()->duplicate()->master();
    CustomLayout* plain = look.layoutByName(made.on(4).layout()->name());
    CustomLayout* panelled = made.on(4).layout()->copyTo(*made.on(4).master(), -1);
    ASSERT_TRUE(plain && panelled && made.on(4).setLayoutOnly(*panelled) == S_OK);
    // Starts at 480 and is as high as the page. The text from 560 to 880 stands wholly on it, the
    // title and the picture to the left of it.
    panelled->shapes().addShape("rect", 480, 0, 480, 540)->setFill(drawing::Fill::solid(accent(2)));
    const std::vector<_Slide*> slides = made.slides().all();
    ASSERT_EQ(made.tool().change([&]() -> HRESULT {
        FormerSlides copies(made.presentation());
        for (_Slide* slide : slides) {
            copies.add(*slide);
            slide->setLayoutOnly(*plain);
        }
        // The picture is the second shape, after the title. Without this loss the slide wouldn't
        // be brought back at all.
        made.shape(4, 2).remove();
        for (_Slide* slide : slides)
            copies.compare(*slide);
        return copies.bringBackLosers(made.presentation(), look);
    }),
              S_OK);
    EXPECT_EQ(made.on(4).master(), &look);
    // Both points lie beside the words, one on each half, so a difference between them means that
    // the panel is there.
    EXPECT_NE(made.painted(4).pixelColor(900, 500), made.painted(4).pixelColor(20, 500));
}

// A slide that is brought back takes the new layout of the same name unless that layout's art
// would get in its way. Art across the title or the picture rules it out, and so does art in a
// free place when the slide has a cloud of its own. Then the plain layout is taken.
TEST(FormerSlides, joinALookWithoutArtThatTheirWordsOrPicturesWouldRunAcrossOrThatStandsBesideTheirOwn)
{
    const TestRuntime runtime;
    testApplication();
    // The title takes 500 to 900 by 200 to 300 and the picture 420 to 620 by 420 to 520. The first
    // art cuts into the title from 560 and 240, the second into the picture between 580 and 620,
    // and the third ends at 120, above both.
    const QRectF none, acrossWords(560, 240, 300, 160), acrossPicture(580, 440, 300, 60), free(450, 20, 200, 100);
    const QRectF cloud(800, -60, 260, 200);
    const struct {
        QRectF art, own;
        bool isAlike;
    } cases[] = {{none, none, true},
                 {acrossWords, none, false},
                 {acrossPicture, none, false},
                 {free, none, true},
                 {free, cloud, false}};
    for (const auto& [art, own, isAlike] : cases) {
        Deck made = deck();
        for (int number = 1; number <= 4; ++number) {
            made.slide(LayoutTitleOnly);
            made.shape(number, 1).textFrame().textRange().setText("Harvest");
        }
        made.shape(1, 1).setFrame({500, 200, 400, 100});
        Shape* drawing = made.on(1).shapes().addShape("rect", 0, 0, 400, 540);
        made.on(1).shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)),
                                       {420, 420, 200, 100});
        // A null rectangle stands for no art or no cloud, and then no shape is added.
        if (!own.isNull())
            made.on(1).shapes().addShape("cloud", float(own.x()), float(own.y()), float(own.width()),
                                         float(own.height()));
        _Master& look = made.on(1).design()->duplicate()->master();
        CustomLayout* alike = look.layoutByName(made.on(1).layout()->name());
        CustomLayout* plain = look.layoutByName(layoutNameOfType(int(LayoutKind::TitleAndContent)));
        ASSERT_TRUE(alike && plain);
        ASSERT_EQ(plain->setName("body"), S_OK); // templates have names of their own
        if (!art.isNull())
            alike->shapes().addShape("ellipse", float(art.x()), float(art.y()), float(art.width()),
                                     float(art.height()));
        const std::vector<_Slide*> slides = made.slides().all();
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : slides) {
                copies.add(*slide);
                slide->setLayoutOnly(*alike);
            }
            // The loss that has the first slide brought back. The rest of it stays, so the outcome
            // depends on the art and the cloud.
            drawing->remove();
            for (_Slide* slide : slides)
                copies.compare(*slide);
            return copies.bringBackLosers(made.presentation(), look);
        }),
                  S_OK);
        EXPECT_EQ(made.on(1).layout(), isAlike ? alike : plain) << art.x() << ' ' << own.x();
    }
}

// One loser of four leaves the others in the new look. With two of four, half of the deck goes
// back, and the last slide goes with them though it has lost nothing, even when it has a dark
// ground of its own by then.
TEST(FormerSlides, halfOfADeckTakesTheOthersAlongEvenFromADarkEnd)
{
    const TestRuntime runtime;
    testApplication();
    const QImage photo = colorfulPhoto();
    for (const auto& [losers, endsInDark] : {std::pair(1, false), {2, false}, {2, true}}) {
        Deck made = deck();
        for (int number = 1; number <= 4; ++number) {
            made.slide(LayoutTitleOnly).picture(photo).at(200, 140, 560, 280);
            made.shape(number, 1).textFrame().textRange().setText("Harvest");
        }
        _Master& look = made.on(1).design()->duplicate()->master();
        CustomLayout* layout = look.layoutByName(made.on(1).layout()->name());
        ASSERT_TRUE(layout);
        const std::vector<_Slide*> slides = made.slides().all();
        ASSERT_EQ(made.tool().change([&]() -> HRESULT {
            FormerSlides copies(made.presentation());
            for (_Slide* slide : slides) {
                copies.add(*slide);
                slide->setLayoutOnly(*layout);
            }
            if (endsInDark) {
                made.on(4).setFollowMasterBackground(false);
                made.on(4).background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF102A50)));
            }
            // Words of size 5 are still there but have lost their weight, which makes losers of
            // the first one or two slides.
            for (int number = 1; number <= losers; ++number)
                made.shape(number, 1).textFrame().textRange().font().setSize(5);
            for (_Slide* slide : slides)
                copies.compare(*slide);
            copies.compareLooks(slides);
            return copies.bringBackLosers(made.presentation(), look);
        }),
                  S_OK);
        // The last slide is never shrunk, so its master shows whether the others took it along.
        EXPECT_EQ(made.on(4).master() == &look, losers == 1);
    }
}
