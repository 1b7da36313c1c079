/*
 * Checks what a slide takes along when its look changes. Each test puts a picture, words or a
 * number on the former layout, master or ground, or on the slide itself, and then runs the switch
 * inside changeLook, directly or through moveTo. Afterwards it looks on the slide for copies of
 * what the former look had shown: which came along, where they stand and what had to give way.
 * Mostly the target layout or design is duplicated before the logo is added, since a later
 * duplicate would show the logo itself. Counts of shapes are taken before the switch and compared
 * after it.
 */
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/package/package.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <QPainter>

#include <gtest/gtest.h>

namespace
{

// Dark bars on white stand in for writing: each is 6 wide, 14 from the next, and fills the middle
// half of the height. An image 200 by 60 gets 13 of them, from 15 to 45. The painter is a
// temporary, so it has let go of the image before that is returned.
QImage letters(const QSize& size)
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::white);
    for (int x = 10; x < size.width() - 10; x += 14)
        QPainter(&image).fillRect(x, size.height() / 4, 6, size.height() / 2, Qt::darkGreen);
    return image;
}

} // namespace

// Three equal logos lie on one another, and a single copy may come along. It keeps its place if
// that is free. If the change puts the title there (780 to 950, 5 to 65), it must go where it
// doesn't touch the title.
TEST(SlideMemory, logosOfTheFormerLayoutComeAlongToAFreePlace)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    made.shape(1, 1).setFrame({60, 20, 600, 60});
    const ShapeRange drawn({&made.picture(plainImage(Qt::darkGreen)).at(860, 10, 80, 40).lastShape()});
    // Copied while the logo is still on the slide alone, so this layout stays without it.
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    for (int copy = 0; copy < 3; ++copy) // one on another
        ASSERT_EQ(drawn.copyTo(*slide.layout(), ShapeRange::KeepLook, nullptr), S_OK);
    // The slide's own picture was needed just as a source for the copies; left there, it would be
    // a logo the slide has anyway.
    drawn.item(1)->remove();

    for (const bool isTaken : {false, true}) {
        const int before = slide.shapes().count();
        made.tool().change([&] {
            const HRESULT code = changeLook({&slide}, SlideMemory::Colors, [&]() -> HRESULT {
                if (isTaken)
                    made.shape(1, 1).setFrame({780, 5, 170, 60});
                return slide.setLayoutOnly(*other);
            });
            EXPECT_EQ(code, S_OK);
            EXPECT_EQ(slide.shapes().count(), before + 1);
            const QRectF logo = slide.shapes().item(before + 1)->frame();
            EXPECT_EQ(logo == QRectF(860, 10, 80, 40), !isTaken);
            EXPECT_FALSE(logo.intersects(made.shape(1, 1).frame()));
            // Failing on purpose drops the step, so the second round starts again from the former
            // layout and its logos.
            return E_FAIL;
        });
    }
}

TEST(SlideMemory, allThatNamesTheDeckComesAlongWhateverItsPlaceAndSize)
{
    const TestRuntime runtime;
    testApplication();
    QImage soft(200, 200, QImage::Format_ARGB32_Premultiplied);
    soft.fill(Qt::transparent);
    QRadialGradient glow(100, 100, 100);
    glow.setColorAt(0, QColor(0, 90, 200, 90));
    glow.setColorAt(1, QColor(0, 90, 200, 0));
    QPainter(&soft).fillRect(soft.rect(), glow);
    // Bars like letters make a picture worth keeping even in the middle of the page or as wide as
    // it. A soft glow in the corner and a plain red area are left behind. The pictures with
    // letters differ in size, so none of them passes for a copy of another.
    const struct {
        QImage image;
        QRectF place;
        bool names;
    } cases[] = {{letters({200, 60}), {20, 10, 150, 45}, true},
                 {letters({220, 60}), {200, 10, 165, 45}, true},
                 {letters({240, 60}), {780, 496, 180, 45}, true}, // a point of it lies beyond the page
                 {letters({400, 160}), {280, 200, 400, 160}, true},
                 {letters({960, 100}), {0, 380, 960, 100}, true},
                 {soft, {880, 10, 60, 60}, false},
                 {plainImage(Qt::red), {20, 200, 200, 160}, false}};
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    for (const auto& one : cases)
        ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(one.image), one.place));
    ASSERT_EQ(moveTo(other, slide), S_OK);
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    // A copy is recognised by its exact frame, so those that come along must also not have been
    // moved or scaled.
    for (const auto& [image, place, names] : cases)
        EXPECT_EQ(std::ranges::any_of(shapes, [&](const Shape* shape) { return shape->frame() == place; }), names)
            << place.left() << " " << place.top();
}

// The banner is as wide as the page and 100 high. The title moves to 60 to 360 and 20 to 80, right
// onto it, so the banner can't come along. The words on it stand at 500 to 780, clear of the
// title, and come alone: with the title that makes two shapes.
TEST(SlideMemory, wordsOnABannerThatFindsNoPlaceComeWithoutIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    made.shape(1, 1).setFrame({60, 200, 600, 60});
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    const auto banner = drawing::PictureAtom::fromImage(letters({960, 100}));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(banner, {0, 0, 960, 100}));
    slide.layout()->shapes().addTextBox(500, 35, 280, 30)->textFrame().textRange().setText("School of Beans");
    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                         [&] {
                             made.shape(1, 1).setFrame({60, 20, 300, 60});
                             return slide.setLayoutOnly(*other);
                         }),
              S_OK);
    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_EQ(made.shape(1, 2).textFrame().textRange().text(), "School of Beans");
}

TEST(SlideMemory, ringsInTheCornerOfALogoGiveWayToIt)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, {860, 10, 80, 40}));
    // The ring covers 900 to 960 and -20 to 40, so it cuts into the logo at 860 to 940 and 10 to
    // 50. The small circle of the master begins at 946, beside the logo, and the far one is in the
    // opposite corner.
    const Shape* ring = other.shapes().addShape("ellipse", 900, -20, 60, 60);
    const Shape* common = slide.master()->shapes().addShape("ellipse", 946, 20, 10, 10);
    const Shape* far = other.shapes().addShape("ellipse", 10, 480, 60, 60);

    ASSERT_EQ(moveTo(other, slide), S_OK);

    EXPECT_EQ(slide.shapes().item(slide.shapes().count())->frame(), QRectF(860, 10, 80, 40));
    // Looks the shape up by its id in the layout the slide has now. The ring is hidden there yet
    // still visible in the layout it was added to, so the slide must have got a layout of its own
    // in which the ids are kept.
    const auto shownOn = [&](const Shape* shape) { return slide.layout()->shapes().findById(shape->id())->visible(); };
    EXPECT_EQ(shownOn(ring), TriFalse);
    EXPECT_NE(shownOn(far), TriFalse);
    for (const Shape* kept : {ring, far, common})
        EXPECT_NE(kept->visible(), TriFalse) << "other slides show it";
}

// Art that covers the logo's whole corner must not drive it out. Circles that belong to the new
// layout may lie under the logo; a sun that the look draws on the slide itself has to move down
// instead.
TEST(SlideMemory, largeArtLeavesALogoInItsCorner)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF corner(860, 10, 80, 40);
    for (const bool isSun : {false, true}) {
        const auto [made, slide, other] = slideWithOtherLayout();
        const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
        ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, corner));
        if (!isSun)
            for (const auto& [left, top] : {std::pair(730, -190), {-190, 310}})
                ASSERT_TRUE(other.shapes().addShape("ellipse", float(left), float(top), 420, 420));

        ASSERT_EQ(made.tool().change([&slide = slide, &other = other, isSun] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                // Centre (910, 270), radius 280: the logo's corner at (860, 10) is about 265 away,
                // so the sun covers the logo too. It is drawn within the change, as part of the
                // new look.
                if (isSun)
                    slide.shapes().addShape("ellipse", 630, -10, 560, 560);
                return slide.setLayoutOnly(other);
            });
        }),
                  S_OK);

        EXPECT_EQ(slide.shapes().item(slide.shapes().count())->frame(), corner);
        // The sun began at -10 and must now begin below 50, the lower edge of the logo.
        EXPECT_TRUE(!isSun || slide.shapes().item(1)->top() > corner.bottom());
    }
}

// The logo begins exactly where the words of the title do. The change moves the title from 60 to
// 130, and the copy has to follow by the same 70 rather than keep its old place.
TEST(SlideMemory, aLogoThatBeganWithTheTitleBelowItDoesSoInAnotherLook)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    Shape& title = *slide.shapes().item(1);
    title.textFrame().textRange().setText("Spring workshop");
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    title.setFrame({60, 200, 800, 80});
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    ASSERT_TRUE(
        slide.layout()->shapes().addPicture(logo, {BEAUTIFYDOCUMENT::shapeWordBounds(title).left(), 60, 80, 80}));

    ASSERT_EQ(changeLook({&slide}, SlideMemory::Colors,
                         [&] {
                             title.setFrame({130, 200, 800, 80});
                             return slide.setLayoutOnly(*other);
                         }),
              S_OK);

    // The copy is the last shape on the slide.
    const Shape& copy = *slide.shapes().item(slide.shapes().count());
    ASSERT_TRUE(copy.drawing().isPicture());
    EXPECT_NEAR(copy.frame().left(), BEAUTIFYDOCUMENT::shapeWordBounds(title).left(), 1);
}

TEST(SlideMemory, logosComeAlongFromBehindAVeilButNotFromBehindASheetOrBadge)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF page(0, 0, 960, 540), badge(856, 6, 88, 48);
    // What the slide itself lays over the logo decides. Through a sheet that is 70 % clear the
    // logo was seen, so it comes along. Behind an opaque page-wide sheet, or a badge that reaches
    // 4 beyond the logo on each side, nobody saw it.
    for (const auto& [place, ink, clear] :
         {std::tuple(page, Qt::white, 0.7), {page, Qt::white, 0.0}, {badge, Qt::darkRed, 0.0}}) {
        Deck made =
            deck().slide().shape().at(float(place.x()), float(place.y()), float(place.width()), float(place.height()));
        drawing::Color color = drawing::Color::fromQColor(ink);
        color.setTransparency(clear);
        made.fill(color);
        _Slide& slide = made.on(1);
        CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(other);
        const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
        ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, {860, 10, 80, 40}));
        ASSERT_EQ(moveTo(*other, slide), S_OK);
        // One shape is the cover itself; the second can only be the logo.
        EXPECT_EQ(slide.shapes().count(), clear > 0 ? 2 : 1);
    }
}

// The copy stands in for words the new layout lacks. Once the former layout is back and shows them
// itself, the copy has to go, or they would be seen twice.
TEST(SlideMemory, wordsOfTheFormerLayoutComeAlongAndGoWhenItReturns)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    CustomLayout* former = slide.layout();
    CustomLayout* other = former->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    // The second box spans -40 to -20, wholly above the page, so just one of the two may be
    // copied.
    for (const double top : {516.0, -40.0}) { // one can't be seen
        Shape* note = former->shapes().addTextBox(8, float(top), 200, 20);
        note->textFrame().textRange().setText(top > 0 ? "For members only" : "Layout for texts");
        note->textFrame().textRange().font().setSize(10);
    }
    const int before = slide.shapes().count();
    ASSERT_EQ(moveTo(*other, slide), S_OK);
    ASSERT_EQ(slide.shapes().count(), before + 1);
    const Shape& copy = *slide.shapes().item(before + 1);
    EXPECT_EQ(copy.textFrame().textRange().text(), "For members only");
    EXPECT_NEAR(copy.textFrame().textRange().font().size(), 10, 0.1);
    EXPECT_GT(copy.frame().top(), 500);
    ASSERT_EQ(moveTo(*former, slide), S_OK);
    EXPECT_EQ(slide.shapes().count(), before);
}

TEST(SlideMemory, namesStandUprightInOtherLooksAndArtStaysAtTheEdgeThatCutsIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    CustomLayout* own = slide.layout();
    CustomLayout* other = own->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    // Turned by 270 degrees about its centre (30, 265), the box shows at 15 to 45 and 135 to 395.
    // The unturned frame starts at -100, so judging by that alone would take it for something
    // beyond the page.
    Shape* name = own->shapes().addTextBox(-100, 250, 260, 30);
    name->textFrame().textRange().setText("HARVEST WORKS");
    name->setRotation(270);
    QImage sun(90, 90, QImage::Format_ARGB32);
    sun.fill(Qt::transparent);
    // The square fills the upper right of the image and touches both its edges there. On the slide
    // it is cut off by the top and the right of the page, and moving the picture would show that
    // cut.
    QPainter(&sun).fillRect(30, 0, 60, 60, Qt::darkYellow);
    const QRectF corner(870, 0, 90, 90);
    own->shapes().addPicture(drawing::PictureAtom::fromImage(sun), corner);
    // This bar of the new layout crosses the picture's place at the top; the picture has to stay
    // there nevertheless.
    other->shapes().addShape("rect", 0, 0, 960, 12);
    const int before = slide.shapes().count();
    ASSERT_EQ(moveTo(*other, slide), S_OK);
    ASSERT_EQ(slide.shapes().count(), before + 2);
    for (const Shape* shape : slide.shapes().range())
        if (shape->drawing().isPicture())
            EXPECT_EQ(shape->frame(), corner);
        else if (!shape->isPlaceholder())
            EXPECT_EQ(shape->rotation(), 270);
}

// The box of the mark reaches down to 170 and the words begin at 120, so the frames overlap by 50.
// This is no reason to move the mark: its place by the words is what gives it its meaning.
TEST(SlideMemory, largeQuotationMarksOfALayoutStayAboveTheirWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    _Slide& slide = made.on(1);
    CustomLayout* former = slide.layout();
    CustomLayout* other = former->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    Shape* mark = former->shapes().addTextBox(60, 20, 150, 150);
    mark->textFrame().textRange().setText(QStringLiteral("\u201C"));
    mark->textFrame().textRange().font().setSize(120);
    made.textBox("Seek first to understand").at(60, 120, 500, 60);

    ASSERT_EQ(moveTo(*other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_NEAR(slide.shapes().item(2)->frame().left(), 60, 1);
    EXPECT_NEAR(slide.shapes().item(2)->frame().top(), 20, 1);
}

TEST(SlideMemory, logosStandOnNoPanelOfWords)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    Shape& panel = made.shape(1, 1);
    panel.textFrame().textRange().setText("Harvest");
    panel.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, {860, 480, 80, 40}));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            // The panel now ends at 500 while the logo spans 480 to 520, so the logo's old place
            // is partly taken and it needs another.
            panel.setFrame({60, 100, 880, 400}); // which the look has made larger
            panel.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
            return slide.setLayoutOnly(*other);
        });
    }),
              S_OK);
    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_FALSE(slide.shapes().item(2)->frame().intersects(panel.frame()));
}

// The pictures leave no strip wide enough for the logo: 5 at the left and between them, and 45 at
// the right (915 to 960) for a logo of 60. It must stay away rather than stand on one of them.
TEST(SlideMemory, logosStandOnNoPictureThatIsNotTheGround)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().picture(plainImage(Qt::white)).at(440, 5, 515, 530);
    made.picture(plainImage(Qt::lightGray)).at(5, 5, 430, 530);
    _Slide& slide = made.on(1);
    CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(other);
    const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, {900, 10, 60, 40}));
    // The logo spans 900 to 960, of which 15 are now covered, so it counts as seen on the former
    // slide.
    slide.shapes().item(1)->setFrame({440, 5, 475, 530}); // most of the logo is to be seen
    ASSERT_EQ(moveTo(*other, slide), S_OK);
    EXPECT_EQ(slide.shapes().count(), 2);
}

// The table starts at 70 and the logo spans 20 to 120, so half of it was hidden. The copy keeps
// its place and its depth: it becomes the first shape, behind the table, which leaves the slide
// looking as before.
TEST(SlideMemory, aLogoThatATableHalfHidesStaysBehindIt)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutBlank);
    const QRectF place(20, 480, 100, 40);
    ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(letters({200, 80})), place));
    Shape* table = slide.shapes().addTable(4, 3, 70, 100, 800, 430);
    ASSERT_TRUE(table);
    ASSERT_EQ(moveTo(other, slide), S_OK);
    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_EQ(slide.shapes().item(1)->frame(), place);
    EXPECT_EQ(slide.shapes().item(2), table);
}

// Here whole designs change, for two slides at once. The first design is given up when its last
// slide leaves, so its logo has to be known before that. The third design shows the same logo at
// the same place, and the copies go as if the first had returned.
TEST(SlideMemory, logosComeAlongWhenAllSlidesLeaveADesignAndGoWhenTheyReturn)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    const std::vector<_Slide*> slides = made.slides().all();
    const QRectF place(860, 10, 80, 40);
    Design* former = made.on(1).design();
    Design* other = former->duplicate();
    ASSERT_TRUE(other);
    Design* again = former->duplicate();
    ASSERT_TRUE(again);
    // The design in between was duplicated earlier and is left without the logo on purpose.
    for (Design* design : {former, again})
        ASSERT_TRUE(design->master().shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::red)), place));
    // Lets the design go once no slide uses it, which the check for isFree() below relies on.
    former->setPreserved(false);

    const int before = made.on(1).shapes().count();
    const auto moveTo = [&](Design& design) {
        return made.tool().change([&] {
            return changeLook(slides, SlideMemory::Colors, [&] {
                HRESULT code = S_OK;
                for (_Slide* slide : slides)
                    code = failed(code) ? code : slide->setDesign(design);
                return code;
            });
        });
    };
    ASSERT_EQ(moveTo(*other), S_OK);
    ASSERT_TRUE(former->isFree());
    for (_Slide* slide : slides) {
        ASSERT_EQ(slide->shapes().count(), before + 1);
        EXPECT_EQ(slide->shapes().item(before + 1)->frame(), place);
    }
    ASSERT_EQ(moveTo(*again), S_OK);
    for (_Slide* slide : slides)
        EXPECT_EQ(slide->shapes().count(), before);
}

// The number must stay a live field: the copies read III/1 and III/2, each with the index of its
// own slide, though both come from one box on the master.
TEST(SlideMemory, aNumberOnTheMasterCountsOnAndStaysInPlace)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    const std::vector<_Slide*> slides = made.slides().all();
    Design* former = slides[0]->design();
    Design* other = former->duplicate();
    ASSERT_TRUE(other);
    // The box ends at 980 on a page 960 wide. Its top left must stay as it was all the same.
    Shape* number = former->master().shapes().addTextBox(880, 500, 100, 30); // reaches over the edge
    ASSERT_TRUE(number);
    number->textFrame().textRange().setText("III/");
    package::Journal& journal = number->page().journal();
    // Added before the end properties of the paragraph, which the format wants as its last child.
    journal.insertXml(number->drawing().textBody()->node().child("a:p"),
                      R"(<a:fld id="{1}" type="slidenum"><a:rPr/><a:t>&lt;number&gt;</a:t></a:fld>)");
    // A relationship id counts only within the part that holds it. On the slide, rId1 would name
    // something else or nothing, so the copy must come without the link.
    journal.insertXml(number->drawing().textBody()->node().child("a:p"),
                      R"(<a:endParaRPr><a:hlinkClick r:id="rId1"/></a:endParaRPr>)");
    former->setPreserved(false);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook(slides, SlideMemory::Colors, [&] {
            const HRESULT code = slides[0]->setDesign(*other);
            return failed(code) ? code : slides[1]->setDesign(*other);
        });
    }),
              S_OK);
    for (_Slide* slide : slides) {
        const Shape& copy = *slide->shapes().item(slide->shapes().count());
        EXPECT_EQ(copy.textFrame().textRange().text().trimmed(), QString("III/%1").arg(slide->index()));
        EXPECT_EQ(copy.frame().topLeft(), QPointF(880, 500));
        EXPECT_TRUE(package::findNamed(copy.node(), "a:hlinkClick").empty()) << "it would lead anywhere";
    }
}

// The logo is part of the background picture, once on a dark ground and once on a red panel. Just
// the letters may come along, out of a picture that also holds a band, a faint square, an ornament
// and a dashed seam.
TEST(SlideMemory, aLogoDrawnIntoTheGroundComesAlongWithoutItsGround)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool isOnPanel : {false, true}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        QImage drawn(1920, 1080, QImage::Format_RGB32);
        drawn.fill(isOnPanel ? qRgb(255, 255, 255) : qRgb(20, 25, 50));
        QPainter painter(&drawn);
        if (isOnPanel)
            painter.fillRect(1500, 0, 420, 1080, qRgb(200, 20, 50));
        painter.fillRect(0, 1000, 1920, 80, Qt::darkGreen);   // a band
        painter.fillRect(300, 500, 90, 90, qRgb(30, 35, 62)); // hardly seen
        painter.fillRect(60, 60, 90, 90, Qt::white);          // an ornament
        for (int dash = 0; dash < 12; ++dash)                 // of a seam
            painter.fillRect(600 + 56 * dash, 960, 45, 9, Qt::gray);
        // The letters span 1600 to 1764 and 60 to 150 in pixels. At two pixels a point that is 800
        // to 882 and 30 to 75, the frame expected below with a margin of a few points.
        for (int letter = 0; letter < 6; ++letter)
            painter.fillRect(1600 + 30 * letter, 60, 14, 90, Qt::white);
        painter.end();
        Shape& ground = *slide.master()->background().item(1);
        ground.setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(drawn)));

        const int before = slide.shapes().count();
        // The new ground is almost white, so white letters would vanish on it.
        const auto change = [&] {
            return ground.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFF0F0F0))), S_OK;
        };
        ASSERT_EQ(made.tool().change([&] { return changeLook({&slide}, SlideMemory::Colors, change); }), S_OK);

        ASSERT_EQ(slide.shapes().count(), before + 1);
        const Shape& logo = *slide.shapes().item(before + 1);
        EXPECT_TRUE(QRectF(798, 28, 88, 50).contains(logo.frame()));
        EXPECT_TRUE(logo.frame().contains(QRectF(800, 30, 82, 45)));
        const QImage painted = drawing::paintSlideOnce(slide, {960, 540});
        // 803 lies in the first letter (800 to 807) and must be dark now; 811 lies in the gap
        // before the second one at 815 and must be as light as the new ground, with nothing of the
        // old one left around the letters.
        EXPECT_LT(qGray(painted.pixel(803, 50)), 100) << "white would be lost now";
        EXPECT_GT(qGray(painted.pixel(811, 50)), 220);
    }
}

// The slanting sign spans 50 to 133 and 400 to 495, and the map ends at 628 and 404. Their frames
// share a small corner, 128 to 133 by 400 to 404, in which no bar stands: the last one begins at
// 450.
TEST(SlideMemory, aSignFromTheGroundCutsNoCornerOffWhatReachesIntoIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank);
    _Slide& slide = made.on(1);
    QImage drawn(1920, 1080, QImage::Format_RGB32);
    drawn.fill(Qt::white);
    QPainter painter(&drawn);
    for (int bar = 0; bar < 6; ++bar)
        painter.fillRect(100 + 30 * bar, 800 + 20 * bar, 16, 90, bar % 2 ? Qt::red : Qt::blue);
    painter.end();
    Shape& ground = *slide.master()->background().item(1);
    ground.setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(drawn)));
    Shape* map = slide.shapes().addShape("rect", 128, 100, 500, 304);
    map->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF80C0E0)));

    const auto change = [&] { return ground.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFFFFFFF))), S_OK; };
    ASSERT_EQ(made.tool().change([&] { return changeLook({&slide}, SlideMemory::Colors, change); }), S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    // This point is in the shared corner. The map's colour there proves that the empty part of the
    // sign's picture paints nothing over it.
    EXPECT_EQ(drawing::paintSlideOnce(slide, {960, 540}).pixel(132, 401), 0xFF80C0E0);
}

// Slanting panels in the corner are decoration by themselves. With letters on them there is a
// logo, and the letters come along while the panels stay behind.
TEST(SlideMemory, aLogoOnASmallPanelInTheCornerOfTheGroundComesAlong)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasLetters : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        QImage drawn(1920, 1080, QImage::Format_RGB32);
        drawn.fill(Qt::white);
        QPainter painter(&drawn);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        const auto panel = [&](const QColor& color, const QPolygon& corners) {
            painter.setBrush(color);
            painter.drawPolygon(corners);
        };
        panel(QColor(190, 200, 230), QPolygon({{180, 988}, {365, 994}, {440, 1080}, {300, 1080}}));
        panel(QColor(125, 150, 205), QPolygon({{0, 1080}, {40, 960}, {320, 1018}, {300, 1080}}));
        for (int letter = 0; letter < 6 && hasLetters; ++letter)
            painter.fillRect(60 + 30 * letter, 1020, 14, 36, Qt::white);
        painter.end();
        Shape& ground = *slide.master()->background().item(1);
        ground.setFill(drawing::Fill::picture(drawing::PictureAtom::fromImage(drawn)));

        const int before = slide.shapes().count();
        const auto change = [&] {
            return ground.setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF101830))), S_OK;
        };
        ASSERT_EQ(made.tool().change([&] { return changeLook({&slide}, SlideMemory::Colors, change); }), S_OK);
        // hasLetters counts as 1 or 0, so the round without letters must add nothing.
        ASSERT_EQ(slide.shapes().count(), before + hasLetters);
        // The letters span 30 to 112 and 510 to 528. The larger panel reaches from 0 to 160, so a
        // copy that included it would not fit in here.
        if (hasLetters)
            EXPECT_TRUE(QRectF(26, 506, 90, 26).contains(slide.shapes().item(before + 1)->frame()));
    }
}

// The same kind of logo is held in four ways: as the fill of a box, as a picture reaching over the
// page's edge, in a banner and in a picture of the whole page. Each is tried without letters as
// well, when nothing may come along.
TEST(SlideMemory, logosComeAlongHoweverALayoutHoldsThem)
{
    const TestRuntime runtime;
    testApplication();
    enum Holder { Box, OverEdge, Banner, WholePage };
    for (const Holder holder : {Box, OverEdge, Banner, WholePage}) {
        // Relies on the order of the enum: the two small holders come first.
        const bool isSmall = holder <= OverEdge;
        for (const bool hasLetters : {true, false}) {
            SCOPED_TRACE(testing::Message() << holder << (hasLetters ? " with letters" : " plain"));
            Deck made = deck().slide(LayoutTitleOnly);
            _Slide& slide = made.on(1);
            // Keeps the title clear of the banner, which takes up the top 45, so that the logo's
            // place there is free.
            made.shape(1, 1).setFrame({60, 100, 600, 60});
            slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
            CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
            ASSERT_TRUE(other);
            const QRectF frame = holder == Box        ? QRectF(800, 500, 120, 16)
                                 : holder == OverEdge ? QRectF(800, 505, 120, 40)
                                 : holder == Banner   ? QRectF(0, 0, 960, 45)
                                                      : QRectF(0, 0, 960, 540);
            // The height follows the frame's ratio, so nothing is distorted: 256 pixels for the
            // box, 640 over the edge, 90 for the banner and 1080 for the page.
            QImage drawn(1920, int(1920 * frame.height() / frame.width()), QImage::Format_RGB32);
            drawn.fill(Qt::white);
            QPainter painter(&drawn);
            if (!isSmall)
                painter.fillRect(0, drawn.height() - 90, drawn.width(), 90, qRgb(0, 50, 90));
            const int size = isSmall ? 150 : 70;
            for (int letter = 0; letter < 8 && hasLetters; ++letter)
                painter.fillRect(drawn.width() - 20 - 30 * letter, drawn.height() - size - 4, 14, size,
                                 isSmall ? Qt::darkRed : Qt::white);
            painter.end();
            const drawing::PictureAtomPtr picture = drawing::PictureAtom::fromImage(drawn);
            Shapes& shapes = slide.layout()->shapes();
            if (holder == Box)
                shapes.addShape("rect", frame.left(), frame.top(), frame.width(), frame.height())
                    ->setFill(drawing::Fill::picture(picture));
            else
                shapes.addPicture(picture, frame);

            const int before = slide.shapes().count();
            ASSERT_EQ(moveTo(*other, slide), S_OK);
            EXPECT_EQ(slide.shapes().count(), before + hasLetters);
        }
    }
}

// In the middle of the page a plain picture could be an illustration. The green one is known as a
// logo because another layout of the master shows the same picture, at half the size, in a corner;
// the red one has no such counterpart and is left behind.
TEST(SlideMemory, aSealThatOtherLayoutsShowInACornerIsALogo)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    _Slide& slide = made.on(1);
    CustomLayout* plain = slide.layout()->copyTo(*slide.master(), -1);
    CustomLayout* inner = slide.layout()->copyTo(*slide.master(), -1);
    ASSERT_TRUE(plain && inner);
    // ASSERT_TRUE leaves just this lambda when it fails, not the test, and needs it to return
    // nothing.
    const auto add = [](CustomLayout& layout, const QColor& color, const QRectF& frame) {
        ASSERT_TRUE(layout.shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(color)), frame));
    };
    add(*slide.layout(), Qt::darkGreen, {400, 200, 160, 80});
    add(*slide.layout(), Qt::red, {600, 200, 160, 80}); // an illustration
    add(*inner, Qt::darkGreen, {860, 10, 80, 40});

    const int before = slide.shapes().count();
    ASSERT_EQ(moveTo(*plain, slide), S_OK);
    EXPECT_EQ(slide.shapes().count(), before + 1);
}
