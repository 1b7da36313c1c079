/*
 * Moves slides to another layout and checks which drawings and words of the old one come along,
 * and where they stand then. A test puts its pieces on the old layout, the new one or the slide,
 * changes the look in one step of the tool, and then looks at the count, the frames or the painted
 * pixels. Shapes are numbered from 1, and copies mostly come after what the slide had, so the
 * numbers tell which is which. The order matters: what is added inside the step belongs to the new
 * look, what was there before it is remembered.
 */
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"

#include "zenpando/beautify/apply/memory/footers_in_place.h"
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/template/slide/ornaments.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QPainter>

#include <gtest/gtest.h>

#include <cmath>

TEST(KeptLogos, aSquareInTheCornerStaysThereOnTheBarOfAnotherLook)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    const QRectF corner(890, 0, 70, 70);
    const auto logo = drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen));
    ASSERT_TRUE(slide.layout()->shapes().addPicture(logo, corner));
    // The bar crosses the upper 8 points of the logo, so the logo would have to give way if a
    // stripe at the edge counted like other shapes.
    ASSERT_TRUE(other.shapes().addShape("rect", 0, 0, 960, 8));

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 1);
    EXPECT_EQ(slide.shapes().item(1)->frame(), corner);
    EXPECT_EQ(theme_template::hideOrnamentsInTheWay(slide), S_FALSE) << "the bar goes on behind it";
}

static drawing::PictureAtomPtr drawnLine()
{
    QImage line(900, 18, QImage::Format_ARGB32);
    line.fill(Qt::transparent);
    // The wave is 5 pixels thick and swings by 2 up and down, as int() cuts off the rest. It keeps
    // to the rows 4 to 12 of 18 and so isn't cut by the picture's edge.
    for (int x = 0; x < line.width(); ++x)
        for (int y = 0; y < 5; ++y)
            line.setPixelColor(x, 6 + y + int(3 * std::sin(x / 9.0)), Qt::darkRed);
    return drawing::PictureAtom::fromImage(line);
}

TEST(KeptLogos, aDrawnLineGoesAlongWithThePencilThatDrewIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasPencil : {true, false}) {
        Deck made = deck().slide();
        _Slide& slide = made.on(1);
        slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
        // Copied before the line and the pencil are added. Otherwise the other layout would show
        // them itself, and no copies would be needed.
        CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(other);
        slide.layout()->shapes().addPicture(drawnLine(), QRectF(20, 490, 920, 18));
        if (hasPencil)
            slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)),
                                                QRectF(870, 20, 60, 60));
        ASSERT_EQ(moveTo(*other, slide), S_OK);
        // The same line comes along with a second drawing, which makes 2 shapes, but stays behind
        // when it is alone.
        EXPECT_EQ(slide.shapes().count(), hasPencil ? 2 : 0);
    }
}

// A beam with thin stems, again and again.
static drawing::PictureAtomPtr notesAt(const std::vector<int>& heights)
{
    QImage notes(720, 90, QImage::Format_ARGB32);
    notes.fill(Qt::transparent);
    QPainter painter(&notes);
    for (int number = 0; number < int(heights.size()); ++number) {
        // Nine notes at steps of 80 fill the width of 720. A note is 40 high, so a height of up to
        // 50 keeps it inside the 90 rows.
        const QRect note(80 * number, heights[size_t(number)], 40, 40);
        painter.fillRect(QRect(note.topLeft(), QSize(40, 8)), Qt::darkGray);
        for (int stem = 0; stem < 40; stem += 8)
            painter.fillRect(QRect(note.left() + stem, note.top(), 4, 40), Qt::darkGray);
    }
    painter.end();
    return drawing::PictureAtom::fromImage(notes);
}

TEST(KeptLogos, notesStrewnAlongTheFootStayWithTheirLookAndSignsInLineGoAlong)
{
    const TestRuntime runtime;
    testApplication();
    // Both pictures have nine equal notes in the same frame. Their heights alone tell strewn
    // ornaments, which stay behind, from signs in a row, which are kept as one picture.
    const std::pair<std::vector<int>, int> cases[] = {{{0, 30, 8, 44, 20, 48, 4, 36, 14}, 0},
                                                      {{20, 20, 20, 20, 20, 20, 20, 20, 20}, 1}};
    for (const auto& [heights, kept] : cases) {
        const auto [made, slide, other] = slideWithOtherLayout();
        slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
        ASSERT_TRUE(slide.layout()->shapes().addPicture(notesAt(heights), QRectF(220, 420, 720, 90)));

        ASSERT_EQ(moveTo(other, slide), S_OK);

        EXPECT_EQ(slide.shapes().count(), kept);
    }
}

TEST(KeptLogos, oneThatWasPastedInAsAnObjectGoesAlongAsAPicture)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    CustomLayout& cover = *slide.layout();
    Shape* picture = cover.shapes().addPicture(drawnLine(), QRectF(300, 80, 360, 70));
    ASSERT_TRUE(picture);
    // The object needs an image that is already in the package, so it borrows the id of the
    // picture that was just added. This takes the first blip in the tree.
    const std::string image = cover.shapeTree()
                                  .find_node([](pugi::xml_node node) { return std::string(node.name()) == "a:blip"; })
                                  .attribute("r:embed")
                                  .value();
    // The frame is in EMU, 12700 to a point: 3810000 is 300, 1016000 is 80, 4572000 is 360 and
    // 889000 is 70. That is the picture's own frame, which the last line of the test expects
    // again.
    const std::string object =
        "<p:graphicFrame><p:nvGraphicFramePr><p:cNvPr id='90' name='Logo'/><p:cNvGraphicFramePr/><p:nvPr/>"
        "</p:nvGraphicFramePr><p:xfrm><a:off x='3810000' y='1016000'/><a:ext cx='4572000' cy='889000'/></p:xfrm>"
        "<a:graphic><a:graphicData uri='http://schemas.openxmlformats.org/presentationml/2006/ole'>"
        "<p:oleObj progId='Paint.1'><p:embed/><p:pic><p:blipFill><a:blip r:embed='" +
        image + "'/></p:blipFill></p:pic></p:oleObj></a:graphicData></a:graphic></p:graphicFrame>";
    ASSERT_EQ(made.tool().change([&, &slide = slide, &cover = cover] {
        return slide.presentation().journal().insertXml(cover.shapeTree(), object) ? S_OK : E_FAIL;
    }),
              S_OK);
    // Removed after its id has been used, so the object is what shows the logo on the layout. With
    // the picture still there, the test would pass without reading the object.
    picture->remove();

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 1);
    EXPECT_TRUE(slide.shapes().item(1)->drawing().isPicture());
    EXPECT_EQ(slide.shapes().item(1)->frame(), QRectF(300, 80, 360, 70));
}

TEST(KeptLogos, aTitleThatReachesBelowItsDrawnLineStandsAsHighAsItDid)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Harvest");
    slide.layout()->shapes().item(1)->setFrame({60, 60, 600, 60});
    // The new layout has its title 140 points lower. If the title simply followed its placeholder,
    // the comparison at the end would fail by about that much.
    other.shapes().item(1)->setFrame({60, 200, 600, 60});
    const QRectF former = BEAUTIFYDOCUMENT::shapeWordBounds(title);
    // The picture is 18 high, so 9 above the middle of the words puts the line right through them,
    // and the words reach below it.
    slide.layout()->shapes().addPicture(drawnLine(), QRectF(20, former.center().y() - 9, 920, 18));
    // A drawn line by itself stays with its look, as the test with the pencil shows. This second
    // drawing makes it come along.
    slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)),
                                        QRectF(870, 20, 60, 30));

    ASSERT_EQ(moveTo(other, slide), S_OK);

    EXPECT_NEAR(BEAUTIFYDOCUMENT::shapeWordBounds(title).bottom(), former.bottom(), 1);
}

TEST(KeptLogos, aDiscInTheColourOfThePageThatCutsAMoonIsNoPartOfIt)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    // The dark disc spans 880 to 916 and the white one 892 to 928, so a sickle is left whose
    // widest part is the 12 points at the left.
    for (const auto& [left, color] : {std::pair(880, Qt::darkBlue), std::pair(892, Qt::white)}) {
        Shape* disc = slide.layout()->shapes().addShape("ellipse", float(left), 20, 36, 36);
        disc->setFill(drawing::Fill::solid(drawing::Color::fromQColor(color)));
        disc->lineFormat().setVisible(false);
    }

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 1);
    const QImage moon = slide.shapes().item(1)->drawing().picture().blip().blipAtom()->image().toImage();
    // In a frame of the dark disc's 36 points, the middle lies 18 from the left, where the white
    // disc covers it, and a tenth lies 3.6 from the left, where the moon is seen. If the white
    // disc were part of the logo, the middle would be opaque.
    EXPECT_EQ(qAlpha(moon.pixel(moon.width() / 2, moon.height() / 2)), 0);
    EXPECT_EQ(qAlpha(moon.pixel(moon.width() / 10, moon.height() / 2)), 255);
}

TEST(KeptLogos, wordsOfABandAtTheFootStandClearOfTheEdgeWithoutIt)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    Shape& band = *slide.layout()->shapes().addShape("rect", 0, 520, 960, 20);
    band.textFrame().textRange().setText("The orchard");
    band.textFrame().textRange().font().setSize(10);

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 1);
    // The band ends at 540 with the page. Without it the words have to end at least 10 points
    // above that edge.
    EXPECT_LE(BEAUTIFYDOCUMENT::shapeWordBounds(*slide.shapes().item(1)).bottom(), 530);
}

TEST(KeptLogos, aLogoAboveAPageNumberDoesntFollowItToTheEdge)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    const QRectF place(886, 12, 58, 58);
    ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkRed)), place));
    Shape& number = *slide.shapes().addTextBox(880, 500, 40, 24);
    number.textFrame().textRange().setText("7");
    // Shifts the box by the distance between the logo's left edge and the start of the digit. If
    // the digit began at 887.2, the box would go left by 1.2, and both would begin at 886.
    number.setLeft(float(place.left()) - float(number.textFrame().textRange().boundLeft()) + number.left());

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            // A logo that followed the number by these 14 points would end at 886 + 14 + 58 = 958,
            // almost at the page's edge of 960.
            number.setLeft(number.left() + 14);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_EQ(slide.shapes().item(2)->frame(), place);
}

TEST(KeptLogos, aLogoFollowsTheWordsBelowItByWhatIsSeenAndElseStaysAsOnOtherSlides)
{
    const TestRuntime runtime;
    testApplication();
    // The words move by 2.2 or by 20 points. The first is too little to be noticed, so the logo
    // keeps the place that it has on other slides; the second is a new margin.
    for (const auto& [way, isFollowed] : {std::pair(2.2f, false), std::pair(20.0f, true)}) {
        const auto [made, slide, other] = slideWithOtherLayout();
        const QRectF place(40, 16, 130, 32);
        ASSERT_TRUE(
            slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkRed)), place));
        // With the usual inset of 7.2 points the words begin at 40.2, as good as in line with the
        // logo at 40, though their box begins at 33.
        Shape& words = *slide.shapes().addTextBox(33, 100, 400, 30);
        words.textFrame().textRange().setText("Harvest of the north field");

        ASSERT_EQ(made.tool().change([&, way = way] {
            return changeLook({&slide}, SlideMemory::Colors, [&] {
                words.setLeft(words.left() + way);
                return slide.setLayoutOnly(other);
            });
        }),
                  S_OK);

        ASSERT_EQ(slide.shapes().count(), 2);
        EXPECT_EQ(slide.shapes().item(2)->frame() != place, isFollowed) << way;
    }
}

TEST(KeptLogos, aLogoDoesntFollowACentredLabelThatBeginsBelowIt)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    const QRectF place(780, 20, 130, 32);
    ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkRed)), place));
    Shape& label = *slide.shapes().addTextBox(740, 200, 160, 24);
    label.textFrame().textRange().setText("November");
    label.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    // The alignment has to be set before this, since it decides where the words begin. They then
    // start exactly below the logo, but by chance, as a centred text has no left margin to share.
    label.setLeft(float(place.left()) - float(label.textFrame().textRange().boundLeft()) + label.left());

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_EQ(slide.shapes().item(2)->frame(), place);
}

TEST(KeptLogos, wordsOfTheFootDontRunAcrossTheEdgeOfASun)
{
    const TestRuntime runtime;
    testApplication();
    // The sun's middle is at sunAt + 300 and 620, with a radius of 300. At a height of 510 it
    // reaches 279 to either side, so at 150 its left edge is near 171 and cuts the words, at 400
    // it is near 421 and misses them, and at -200 they lie wholly inside.
    const struct {
        double sunAt;
        bool isCrossed;
    } cases[] = {{150, true}, {400, false}, {-200, false}}; // across the words, beside them, below them all
    for (const auto& [sunAt, isCrossed] : cases) {
        const auto [made, slide, other] = slideWithOtherLayout();
        Shape& words = *slide.layout()->shapes().addTextBox(60, 500, 300, 20);
        words.textFrame().textRange().setText("Harvest of the north field");
        words.textFrame().textRange().font().setSize(10);
        const QRectF former = BEAUTIFYDOCUMENT::shapeWordBounds(words);
        ASSERT_TRUE(other.shapes().addShape("ellipse", float(sunAt), 320, 600, 600));

        ASSERT_EQ(moveTo(other, slide), S_OK);

        ASSERT_EQ(slide.shapes().count(), 1);
        const QRectF now = BEAUTIFYDOCUMENT::shapeWordBounds(*slide.shapes().item(1));
        // From the sun's middle to the lower right corner of the words, the corner nearest to it
        // when the sun is to their right. More than the radius of 300 means that they are clear of
        // it.
        const double fromMiddle = std::hypot(now.right() - sunAt - 300, now.bottom() - 620);
        EXPECT_TRUE(!isCrossed || fromMiddle > 300) << sunAt;
        // Where the edge doesn't cross them, the words must not move at all, even if the sun lies
        // behind them.
        EXPECT_EQ(now.topLeft() == former.topLeft(), !isCrossed) << sunAt;
    }
}

TEST(KeptLogos, aFooterThatALookWritesWhereTheLogoIsStaysBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    const QRectF place(780, 490, 140, 36), beside(680, 494, 100, 28);
    ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkRed)), place));
    slide.layout()->GetHeadersFooters().item(1)->setFrame(beside);
    // The new layout has its footer from 800 to 900, inside the logo's 780 to 920. The old one
    // ends at 780, where the logo begins.
    other.GetHeadersFooters().item(1)->setFrame({800, 494, 100, 28});
    ASSERT_EQ(slide.AddHeadersFooters(ShapeRange({slide.layout()->GetHeadersFooters().item(1)}), false), S_OK);
    const Shape& footer = *slide.GetHeadersFooters().item(1);
    footer.textFrame().textRange().setText("Harvest");
    footer.textFrame().textRange().paragraphFormat().setAlignment(AlignRight); // close to the logo

    ASSERT_EQ(moveTo(other, slide), S_OK);

    // The logo's copy is the last shape, as the footer was on the slide before it.
    EXPECT_EQ(slide.shapes().item(slide.shapes().count())->frame(), place);
    EXPECT_EQ(footer.frame(), beside);
}

TEST(KeptLogos, quotationMarksOfALayoutGoWithTheQuote)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.layout()->shapes().addTextBox(60, 90, 40, 60)->textFrame().textRange().setText("\u201C");
    slide.layout()->shapes().addTextBox(700, 150, 40, 60)->textFrame().textRange().setText("\u201D");
    Shape& quote = *slide.shapes().addTextBox(110, 100, 580, 90);
    quote.textFrame().textRange().setText("The harvest was late, and better than any before it");
    // This text is longer than the quote, so length alone would choose the wrong one for the
    // marks.
    slide.shapes()
        .addTextBox(110, 440, 760, 60)
        ->textFrame()
        .textRange()
        .setText("Thank you! Come to the orchard on Saturday\rorchard@valley.example, behind the mill");

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            // The narrower frame breaks the quote into other lines, so marks that are merely
            // shifted along with the box would miss the end of the last line.
            quote.setFrame({250, 300, 400, 90});
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);

    ASSERT_EQ(slide.shapes().count(), 4);
    const std::vector<QRectF> lines = BEAUTIFYDOCUMENT::seenLines(quote.drawing());
    const QRectF start = BEAUTIFYDOCUMENT::shapeWordBounds(*slide.shapes().item(3));
    const QRectF end = BEAUTIFYDOCUMENT::shapeWordBounds(*slide.shapes().item(4));
    EXPECT_FALSE(start.intersects(lines.front()));
    // The opening mark doesn't touch the first line but is within 20 points of it.
    EXPECT_TRUE(start.intersects(lines.front().adjusted(-20, -20, 20, 20)));
    // The last line has to be the shorter one, or a mark at the right edge of the box couldn't be
    // told from one at the end of the words.
    EXPECT_LT(lines.back().right(), lines.front().right());
    EXPECT_GE(end.left(), lines.back().right());
    EXPECT_TRUE(end.intersects(lines.back().adjusted(0, 0, 20, 0)));
}

TEST(KeptLogos, quotationMarksOfALayoutStayAboveTheFirstLineOfFewer)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    Shape& mark = *slide.layout()->shapes().addTextBox(75, 70, 40, 60);
    mark.textFrame().textRange().setText("\u201C");
    Shape& quote = *slide.shapes().addTextBox(110, 60, 400, 240);
    quote.textFrame().setAutoSize(FitNone);
    // The words are centred in a box of fixed height, so fewer lines begin lower. If they shrink
    // from 160 to 80 points in height, their top goes down by 40 although the box stays, and the
    // mark has to go with it.
    quote.textFrame().setAnchor(AnchorMiddle);
    quote.textFrame().textRange().setText("The harvest was late, and better than any before it");
    quote.textFrame().textRange().font().setSize(44);
    const auto gapTo = [&](const Shape& sign) {
        return BEAUTIFYDOCUMENT::shapeWordBounds(quote).top() - BEAUTIFYDOCUMENT::shapeWordBounds(sign).top();
    };
    // Measured while the font is still at 44, as the change to 28 moves the top of the words.
    const double former = gapTo(mark);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            quote.textFrame().textRange().font().setSize(28);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    EXPECT_NEAR(gapTo(*slide.shapes().item(2)), former, 2);
}

TEST(KeptLogos, straightQuotationMarksOfALayoutStayAtBothEndsOfTheQuote)
{
    const TestRuntime runtime;
    testApplication();
    const QRectF lower(250, 300, 400, 90), narrower(110, 100, 200, 90);
    // The quote is moved before the marks are restored, or after it, and in the last case it also
    // becomes narrower and so breaks into more lines.
    for (const auto& [place, movesLater] : {std::pair(lower, false), {lower, true}, {narrower, true}}) {
        const auto [made, slide, other] = slideWithOtherLayout();
        slide.layout()->shapes().addTextBox(60, 90, 40, 60)->textFrame().textRange().setText("\"");
        slide.layout()->shapes().addTextBox(700, 150, 40, 60)->textFrame().textRange().setText("\"");
        Shape& quote = *slide.shapes().addTextBox(110, 100, 580, 90);
        quote.textFrame().textRange().setText("The harvest was late, and better than any before it");
        const KeptLogos logos(slide);
        const FootersInPlace footers(slide);

        ASSERT_EQ(made.tool().change([&, place = place, movesLater = movesLater] {
            if (!movesLater)
                quote.setFrame(place);
            slide.setLayoutOnly(other);
            // The marks are put onto the slide first and follow the quote in a second call. If the
            // quote is already in place, that call must leave them at its ends.
            logos.restore(slide, footers);
            quote.setFrame(place);
            logos.keepMarksAtQuotes(slide);
            return S_OK;
        }),
                  S_OK);

        ASSERT_EQ(slide.shapes().count(), 3) << movesLater;
        const std::vector<QRectF> lines = BEAUTIFYDOCUMENT::seenLines(quote.drawing());
        const auto isBefore = [&](int number) {
            return BEAUTIFYDOCUMENT::shapeWordBounds(*slide.shapes().item(number)).right() <= lines.front().left();
        };
        const auto isBehind = [&](int number) {
            return BEAUTIFYDOCUMENT::shapeWordBounds(*slide.shapes().item(number)).left() >= lines.back().right();
        };
        // Both marks are the same character, so either copy may be the opening one. What counts is
        // that one is before the first line and the other behind the last.
        EXPECT_TRUE((isBefore(2) && isBehind(3)) || (isBefore(3) && isBehind(2))) << movesLater;
    }
}

TEST(KeptLogos, noneGoesOntoALargeTable)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    ASSERT_TRUE(slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkRed)),
                                                    {820, 490, 100, 36}));
    const QRectF place(40, 120, 880, 360);
    ASSERT_TRUE(slide.shapes().addTable(3, 3, 40, 120, 880, 360));
    Shape& note = *slide.shapes().addTextBox(40, 500, 90, 24);
    note.textFrame().textRange().setText("Harvest");

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            // The note now begins at 830 and lies on the logo's place from 820 to 920. The logo
            // has to go elsewhere, and the table from 120 to 480 takes up most of the page.
            note.setLeft(830);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);

    ASSERT_EQ(slide.shapes().count(), 3);
    EXPECT_FALSE(slide.shapes().item(3)->frame().intersects(place));
}

TEST(KeptLogos, theLogosOfPartnersLeaveTheirCornerTogether)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    // The first logo ends at 770 and the second begins at 784. The gap of 14 is below the 18 of
    // closeTogether, so they count as one group.
    for (const auto& [color, place] :
         {std::pair(Qt::darkRed, QRectF(690, 440, 80, 60)), {Qt::darkBlue, {784, 450, 120, 45}}})
        slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(color)), place);

    ASSERT_EQ(made.tool().change([&, &slide = slide, &other = other] {
        return changeLook({&slide}, SlideMemory::Colors, [&] {
            // It begins at 800 and leaves the first logo's place free. That one could stay, but
            // has to go with its partner.
            slide.shapes().addShape("rect", 800, 340, 160, 200); // where one of them stands
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);

    ASSERT_EQ(slide.shapes().count(), 3);
    const QRectF one = slide.shapes().item(2)->frame(), partner = slide.shapes().item(3)->frame();
    EXPECT_TRUE(partner.intersects(one.adjusted(-18, -18, 18, 18)));
}

TEST(KeptLogos, aLogoStaysBesideThePartnerThatTheOtherLookShowsItself)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    const QRectF place(784, 450, 120, 45);
    const auto partner = drawing::PictureAtom::fromImage(plainImage(Qt::darkRed));
    // Both layouts show the partner at the same place, so it needs no copy. The other logo comes
    // alone and has to keep its distance of 14 points.
    for (CustomLayout* layout : {slide.layout(), &other})
        layout->shapes().addPicture(partner, {690, 440, 80, 60});
    slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkBlue)), place);

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 1);
    EXPECT_EQ(slide.shapes().item(1)->frame(), place);
}

TEST(KeptLogos, aWaveAlongTheFootTakesThePlaceOfAStripe)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    slide.layout()->shapes().addPicture(drawnLine(), QRectF(0, 470, 960, 70));
    slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)),
                                        QRectF(870, 20, 60, 30));
    Shape& note = *slide.shapes().addTextBox(40, 505, 300, 24);
    note.textFrame().textRange().setText("Harvest");
    const double top = note.top();
    const Shape* stripe = nullptr;
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            // Added inside the step, so it counts as part of the new look. It lies from 530 to 540
            // within the wave, which covers 470 to 540.
            stripe = slide.shapes().addShape("rect", 0, 530, 960, 10);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    // The stripe is hidden and not removed, so the pointer can still be asked.
    EXPECT_EQ(stripe->visible(), TriFalse);
    EXPECT_EQ(note.top(), top);
}

TEST(KeptLogos, aTapeDownTheSideStaysWholeBesideABarAtTheFoot)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex);
    constexpr int stripe = 24;
    QImage tape(75, 1125, QImage::Format_RGB32);
    for (int y = 0; y < tape.height(); ++y)
        for (int x = 0; x < tape.width(); ++x)
            tape.setPixelColor(x, y, (x + y) / stripe % 2 == 0 ? Qt::black : Qt::yellow);
    // The tape is 75 by 1125 pixels, the same 1 to 15 as 36 by 540 points, so its slanting stripes
    // aren't distorted.
    const QRectF side(0, 0, 36, 540);
    slide.shapes().addPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen)), QRectF(0, 150, 300, 200));
    slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(tape), side);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            slide.shapes().addShape("rect", 0, 530, 960, 10);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    ASSERT_EQ(slide.shapes().count(), 3);
    // It is the lowest of the three shapes, as the slide's picture lay over the tape before. Its
    // full height of 540 shows that the bar at the foot didn't shorten it.
    EXPECT_EQ(slide.shapes().item(1)->frame(), side) << "behind the picture";
}

TEST(KeptLogos, drawingsAndWordsSuitThePageFromWhichAnOrnamentHasGone)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    QImage sign(200, 100, QImage::Format_ARGB32);
    sign.fill(Qt::transparent);
    QPainter(&sign).fillRect(20, 20, 160, 60, Qt::black);
    ASSERT_TRUE(slide.shapes().addPicture(drawing::PictureAtom::fromImage(sign), {300, 200, 200, 100}));
    slide.layout()->shapes().addTextBox(300, 320, 300, 28)->textFrame().textRange().setText("School of Beans");
    ASSERT_EQ(other.background().item(1)->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF0F172E))), S_OK);

    ASSERT_EQ(made.tool().change([&, &slide = slide, &other = other] {
        SlideMemory before(slide, SlideMemory::Colors);
        EXPECT_EQ(slide.setLayoutOnly(other), S_OK);
        // The white ornament lies under both the sign and the words, which would be readable in
        // dark ink as long as it is there.
        Shape* ornament = slide.shapes().addShape("rect", 200, 100, 500, 300);
        ornament->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFFFFFFF)));
        ornament->zOrder(Shape::ToBack);
        // The ornament goes while settle() is at work. Colours chosen for white and not looked at
        // again would leave black on the dark page.
        return before.settle([&] { return ornament->remove(); });
    }),
              S_OK);

    ASSERT_EQ(slide.shapes().count(), 2);
    const QImage seen = drawing::paintSlide(slide, {960, 540});
    // The first pixel is in the middle of the sign, the second in its clear margin. A black sign
    // on the bare page would give 0 + 23, so more than 150 needs a lighter sign or something light
    // behind it.
    EXPECT_GT(qGray(seen.pixel(400, 250)) + qGray(seen.pixel(305, 205)), 150) << "in light ink or on paper";
    const Font words = slide.shapes().item(2)->textFrame().textRange().font();
    EXPECT_GT(qGray(words.color().toRgb(slide.themeAgent().interpreter())), 150);
}

TEST(KeptLogos, aLogoComesAloneFromPicturesThatMakeTheGroundTogether)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    QImage ground(960, 540, QImage::Format_RGB32);
    ground.fill(Qt::white);
    QPainter painter(&ground);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillRect(0, 494, 700, 12, Qt::darkYellow); // ends in a curve around the logo
    painter.setPen(QPen(Qt::darkYellow, 5));
    // Angles are in sixteenths of a degree. The arc runs from 60 degrees over the top to 190,
    // where it meets the bar that ends at 700.
    painter.drawArc(690, 450, 240, 100, 60 * 16, 130 * 16);
    for (int letter = 0; letter < 6; ++letter)
        painter.fillRect(760 + 20 * letter, 490, 9, 30, Qt::darkBlue);
    painter.end();
    const QRect foot(0, 440, 960, 100);
    // The second picture repeats the lower 100 rows of the first, so the letters are in both. One
    // copy of them is expected, not two.
    for (const QRect& part : {ground.rect(), foot})
        slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(ground.copy(part)), part);

    ASSERT_EQ(moveTo(other, slide), S_OK);

    ASSERT_EQ(slide.shapes().count(), 1);
    // The letters span 760 to 869 and 490 to 520, and the frame allows about 10 points around
    // them. The arc begins near 690, so a logo cut out with it would not fit.
    EXPECT_TRUE(QRectF(750, 480, 130, 50).contains(slide.shapes().item(1)->frame()));
}

TEST(KeptLogos, rowsOfDotsAndArtThatFadesFromACornerStayWithTheirLook)
{
    const TestRuntime runtime;
    testApplication();
    const auto [made, slide, other] = slideWithOtherLayout();
    slide.master()->tags().remove(TagKey::templateIndex); // a user's own design
    QImage dots(90, 90, QImage::Format_RGB32), corner(200, 200, QImage::Format_RGB32);
    dots.fill(Qt::white);
    corner.fill(Qt::white);
    for (const int x : {10, 40, 70})
        for (const int y : {10, 40, 70})
            QPainter(&dots).fillRect(x, y, 10, 10, Qt::red);
    // The columns get shorter to the right: 25 strokes at x = 0 and a single one at x = 144, so
    // the art thins out from the corner.
    for (int x = 0; x < 150; x += 6)
        for (int y = 0; y < 150 - x; y += 6)
            QPainter(&corner).fillRect(x, y, 4, 3, Qt::darkGreen);
    slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(dots), {900, 20, 30, 30});
    slide.layout()->shapes().addPicture(drawing::PictureAtom::fromImage(corner), {0, 0, 200, 200});

    ASSERT_EQ(moveTo(other, slide), S_OK);

    // Neither the grid of dots nor the fading corner is taken for a logo, though both are small
    // pictures near an edge.
    EXPECT_EQ(slide.shapes().count(), 0);
}
