/*
 * Checks when a slide that gets another layout goes back to the places, sizes, spacing and bullets
 * it had, and when those of the new look stand. Tests of a whole change set up the former
 * arrangement first and then pass a function to changeLook or call moveTo; what that function sets
 * plays the part of the design. Other tests take a FormerArrangement or FormerText themselves,
 * which has to happen before the slide is altered, and then call keepSizes or writeTo. Loops
 * mostly pair a case that brings the old state back with one that must not, so a rule that is too
 * eager fails as well.
 */
#include "zenpando/beautify/apply/memory/formerarrangement.h"
#include "zenpando/beautify/apply/memory/other_layout_test.h"
#include "zenpando/beautify/apply/memory/words/formertext.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/placeholder.h"
#include "host/drawing/abstractshape.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <gtest/gtest.h>

using BEAUTIFYDOCUMENT::shapeWordBounds;

// The new layout has its footer 100 points further left and 15 points higher. The footer may
// refuse that only if other words of the slide share its line.
TEST(FormerArrangement, footersStayOnTheLineThatOthersKeep)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasOthers : {true, false}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        const QRectF low(700, 505, 200, 25), high(600, 490, 200, 25);
        slide.layout()->GetHeadersFooters().item(1)->setFrame(low);
        other.GetHeadersFooters().item(1)->setFrame(high);
        ASSERT_EQ(slide.AddHeadersFooters(slide.layout()->GetHeadersFooters(), false), S_OK);
        const Shape& footer = *slide.GetHeadersFooters().item(1);
        footer.textFrame().textRange().setText("7");
        // The line is the middle of the words and not of the frame, since frames of different
        // heights can hold words on the same line.
        const double line = shapeWordBounds(footer).center().y();
        const Shape& beside = made.textBox("The garden's year").at(40, 500, 300, 30).lastShape();
        beside.textFrame().textRange().font().setSize(footer.textFrame().textRange().font().size());
        // Moves the box by the distance between both middles, so its words end up exactly on the
        // footer's line. Without others, the same sum puts them 60 points higher, where they share
        // no line with it.
        made.lastShape().setTop(beside.top() + float(line - shapeWordBounds(beside).center().y()) - 60 * !hasOthers);
        ASSERT_EQ(moveTo(other, slide), S_OK);
        // Comparing with hasOthers tests both ways: the footer must be at 700 in the first round
        // and must have left it in the second.
        EXPECT_EQ(footer.left() == 700, hasOthers);
        EXPECT_EQ(std::abs(shapeWordBounds(footer).center().y() - line) < 1, hasOthers);
    }
}

// The former layout has words of its own at the foot. If they start at 80 like the title, the
// title stays at 80; if they start at 200, there is no common edge to keep and the title moves to
// 60.
TEST(FormerArrangement, aTitleStaysInLineWithTheWordsOfItsLayout)
{
    const TestRuntime runtime;
    testApplication();
    constexpr double before = 80, ofLook = 60;
    for (const double below : {before, 200.0}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        Shape& title = *slide.shapes().item(1);
        // Both places are the same but for their left edge. Aligning them left makes that edge the
        // one where the words start.
        for (const auto& [layout, left] : {std::pair(slide.layout(), before), std::pair(&other, ofLook)}) {
            Shape& place = *layout->shapes().item(1);
            place.setFrame({left, 30, 800, 60});
            place.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        }
        title.textFrame().textRange().setText("Harvest");
        Shape& foot = *slide.layout()->shapes().addTextBox(float(below), 490, 300, 30);
        foot.textFrame().textRange().setText("The garden's year");
        // Takes over the title's left margin, because equal frames with different margins would
        // still leave the words out of line.
        foot.textFrame().setMargins(title.textFrame().marginLeft(), 0, 0, 0);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design,
                              [&] { return slide.setLayoutOnly(other); });
        }),
                  S_OK);
        EXPECT_EQ(title.left(), below == before ? before : ofLook);
    }
}

// One shape has to give way to a band of the new layout, which must not cost the title its place
// beside the list.
TEST(FormerArrangement, aTitleStaysBesideItsListThoughALineAtTheFootMakesWay)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutObject);
    const QRectF beside(46, 46, 250, 440);
    slide.layout()->shapes().item(1)->setFrame(beside);
    other.shapes().item(1)->setFrame({56, 28, 848, 72});
    // The band covers 519 to 540, and the box at the foot reaches from 508 to 533, so the two
    // overlap until the box moves.
    other.shapes().addShape("rect", 0, 519, 960, 21);
    made.shape(1, 1).textFrame().textRange().setText("In short");
    made.shape(1, 2).textFrame().textRange().setText("Apples\rPears");
    made.shape(1, 2).setFrame({390, 150, 525, 230});
    Shape& foot = made.textBox("The garden's year").at(46, 508, 500, 25).lastShape();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            // From 490 the box ends at 515, just above the band, and still starts below the
            // title's old frame, which ends at 46 + 440 = 486. Both can therefore stand on the
            // slide together.
            foot.setTop(490);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    EXPECT_EQ(made.shape(1, 1).frame(), beside);
    // The box itself must not go back: at its old top of 508 it would end at 533, inside the band.
    EXPECT_LT(foot.frame().bottom(), 519);
}

// The photo has no frame of its own, only that of its layout, so going back means giving it the
// frame that the former layout held.
TEST(FormerArrangement, aPhotoStaysBesideItsWords)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutPictureCaption);
    Shape* photo = nullptr;
    // Finds the placeholder that can take a picture and fills the others with words, so that no
    // text place is left empty. The pointer stays null if the layout has none, which the assertion
    // after the loop catches before it is used.
    for (Shape* shape : slide.shapes().range())
        if (shape->acceptsPicture() == TriTrue)
            photo = shape;
        else
            shape->textFrame().textRange().setText("Harvest");
    ASSERT_TRUE(photo);
    ASSERT_EQ(photo->insertPicture(drawing::PictureAtom::fromImage(plainImage(Qt::darkGreen))), S_OK);
    const QRectF place(600, 100, 250, 350);
    photo->placeholderSource()->setFrame(place);
    // The words end at 60 + 450 = 510 and the photo starts at 600, so they stand side by side.
    for (Shape* one : slide.layout()->shapes().range())
        if (one->isPlaceholder() && one->placeholderKind() != photo->placeholderKind())
            one->setFrame({60, one->isTitle() ? 100.0 : 250.0, 450, 100});
    // The new layout stacks them instead: title at 30, photo from 130 to 480, other words at 500.
    // Left to it, the photo would no longer be beside its words.
    for (Shape* one : other.shapes().range())
        if (one->isPlaceholder())
            one->setFrame(one->placeholderKind() == photo->placeholderKind()
                              ? QRectF(60, 130, 500, 350)
                              : QRectF(60, one->isTitle() ? 30 : 500, 800, 30));
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design,
                          [&] { return slide.setLayoutOnly(other); });
    }),
              S_OK);
    EXPECT_EQ(photo->frame(), place);
}

// The panel of the former layout is as wide as the page and lies below the words, so there is
// nothing at their side that a new alignment could make up for. Centred words have to stay
// centred.
TEST(FormerArrangement, centredWordsLeaveNoPanelBesideThem)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    slide.layout()->shapes().addShape("rect", 0, 300, 960, 240);
    other.shapes().item(1)->textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    const Shape& title = *slide.shapes().item(1);
    title.textFrame().textRange().setText("Harvest");
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    made.textBox("Come and see").at(60, 180, 840, 40);
    made.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            // Sets the alignment on the title itself, over the centring it had, so a pass can't
            // come from the title merely ignoring its new layout.
            title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    EXPECT_EQ(title.textFrame().textRange().paragraphFormat().alignment(), AlignCenter);
}

// The points carry typed numbers. A bullet from the design would stand in front of them as a
// second mark.
TEST(FormerArrangement, wordsWithoutBulletsGetNoneFromADesign)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    made.textBox("1. Dig the beds\r2. Sow the oats").at(60, 180, 840, 80);
    // This format goes on reading and writing the same paragraphs, so it serves for the design's
    // bullet and for the check afterwards.
    ParagraphFormat format = made.lastShape().textFrame().textRange().paragraphFormat();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            format.setBulletKind(BulletCharacter);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    EXPECT_EQ(format.bulletKind(), BulletNone);
}

// The kind of bullet is the same before and after, so comparing kinds alone would miss the change.
// Style and first number have to be remembered too.
TEST(FormerArrangement, aListCountsInTheSameWayFromTheSameNumber)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank).textBox("Dig the beds").at(60, 180, 840, 80);
    text::TextBody& body = *made.lastShape().drawing().textBody();
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.setBulletKind(BulletNumbered);
    // Both calls fill the same property set, so the second differs from the first only in style
    // and first number. It is applied from 0 to the whole length, to reach all of the text.
    const auto count = [&](int style, int first) {
        look.set(text::BulletNumberingStyle, style);
        look.set(text::BulletStartNumber, first);
        return made.tool().change([&] { return body.apply(look, 0, body.length()); });
    };
    constexpr int letters = 0, numbers = 3;
    ASSERT_EQ(count(letters, 4), S_OK);
    // Has to stand between the two calls: it remembers style letters from 4, before numbers from 1
    // replace it.
    const FormerText former = FormerText::of(made.lastShape().drawing());
    ASSERT_EQ(count(numbers, 1), S_OK);
    // The comma drops whatever writeTo gives and hands S_OK to change, which expects a result from
    // its function.
    made.tool().change([&] { return former.writeTo(made.lastShape().drawing()), S_OK; });
    EXPECT_EQ(body.paragraphProperties(0).get(text::BulletNumberingStyle), letters);
    EXPECT_EQ(body.paragraphProperties(0).get(text::BulletStartNumber), 4);
}

// A space used as a bullet shows nothing, so it counts as no bullet. When the design turns it into
// a visible one, keepSizes takes the bullet away together with its indent, rather than restoring
// the space.
TEST(FormerArrangement, linesBehindABlankBulletNeedNoRoomForIt)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank).textBox("Dig the beds").at(60, 180, 840, 80);
    text::TextBody& body = *made.lastShape().drawing().textBody();
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    look.setBulletKind(BulletCharacter);
    // With 7 and -7 the bullet stands at 7 - 7 = 0 and the words hang at 7. Without a bullet that
    // room would be an unexplained gap, so both values are expected to be 0 at the end.
    look.set(text::LeftIndent, 7);
    look.set(text::FirstLineIndent, -7);
    const auto setBullet = [&](int character) {
        look.set(text::BulletCharacterProperty, character);
        return made.tool().change([&] { return body.apply(look, 0, body.length()); });
    };
    ASSERT_EQ(setBullet(' '), S_OK);
    const FormerArrangement former(made.on(1));
    ASSERT_EQ(setBullet(0x2022), S_OK);
    made.tool().change([&] {
        former.keepSizes(made.on(1));
        return S_OK;
    });
    const text::PropertySet now = body.paragraphProperties(0);
    EXPECT_EQ(now.bulletKind(), BulletNone);
    EXPECT_EQ(now.get(text::LeftIndent), 0);
    EXPECT_EQ(now.get(text::FirstLineIndent), 0);
}

// The title is only 2 points larger than the text below it. It may grow to stand out, unless a
// thin line stands right beside its words, which longer words would run into.
TEST(FormerArrangement, aTitleGrowsAboveItsTextOnlyWhereNothingStandsBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasLine : {true, false}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        Shape& title = *slide.shapes().item(1);
        title.textFrame().textRange().setText("The garden's year");
        title.textFrame().textRange().font().setSize(20);
        title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        title.setFrame({60, 40, 400, 60});
        // Measured only after size, alignment and frame are set, as the line is placed 6 points
        // from the end of these very words.
        const QRectF words = shapeWordBounds(title);
        if (hasLine)
            made.shape().at(words.right() + 6, 40, 3, 60);
        made.textBox("Apples and pears").at(60, 200, 400, 40);
        made.lastShape().textFrame().textRange().font().setSize(18);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Places,
                              [&] { return slide.setLayoutOnly(other); });
        }),
                  S_OK);
        // The limit of 21 leaves a point above the former 20 for small differences, so only real
        // growth counts.
        EXPECT_EQ(title.textFrame().textRange().font().size() > 21, !hasLine);
    }
}

// The list takes its top from the layout, 140 before and 150 after, while the text box has its own
// frame at 140. Beside the box the list keeps 140, or the two columns would be 10 points out of
// level; alone it follows the new layout.
TEST(FormerArrangement, aColumnStaysLevelWithOneThatHasItsOwnPlace)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasOther : {true, false}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutObject);
        slide.layout()->shapes().item(2)->setFrame({60, 140, 400, 300});
        other.shapes().item(2)->setFrame({60, 150, 400, 300});
        const Shape& column = *slide.shapes().item(2);
        column.textFrame().textRange().setText("Apples\rPears");
        if (hasOther)
            made.textBox("Beans\rPeas").at(500, 140, 400, 300);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design,
                              [&] { return slide.setLayoutOnly(other); });
        }),
                  S_OK);
        EXPECT_EQ(column.top(), hasOther ? 140 : 150);
    }
}

// Level doesn't mean equal to the point. Against a list at 120, a picture at 124 or 106 is near
// enough to hold it there; one at 300 starts 180 points lower and lets it go.
TEST(FormerArrangement, aListStaysLevelWithThePictureBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    constexpr double before = 120;
    // The first tuple fixes the types, and the braces after it are converted to them.
    for (const auto& [picture, ofLook, stays] : {std::tuple(124.0, 100.0, true), {300, 100, false}, {106, 80, true}}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutObject);
        slide.layout()->shapes().item(2)->setFrame({60, before, 400, 360});
        // The height makes the list end at 480 in both layouts, as 120 + 360 does, so only its top
        // can differ.
        other.shapes().item(2)->setFrame({60, ofLook, 400, 480 - ofLook});
        Shape& list = *slide.shapes().item(2);
        list.textFrame().textRange().setText("Apples\rPears");
        made.picture(plainImage(Qt::darkGreen)).at(500, float(picture), 300, 150);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design,
                              [&] { return slide.setLayoutOnly(other); });
        }),
                  S_OK);
        EXPECT_EQ(list.top(), stays ? before : ofLook) << picture;
    }
}

// A wide gap between points comes back if the new place has room for it, though the list itself
// stays where the new layout puts it. A gap of 0.4 isn't wide enough to count as standing apart
// and gives way to the design's 0.2.
TEST(FormerArrangement, pointsThatStoodApartDoSoWhereTheyHaveRoom)
{
    const TestRuntime runtime;
    testApplication();
    constexpr float ofLook = 0.2F; // in heights of letters
    // At 20 points a gap of 2 takes 40, so two lines with it need at least 20 + 40 + 20 = 80
    // points. That uses up the low frame before line spacing or margins, while 340 leaves plenty.
    for (const auto& [gap, height, stays] : {std::tuple(2.F, 340.0, true), {2.F, 80.0, false}, {0.4F, 340.0, false}}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutObject);
        slide.layout()->shapes().item(2)->setFrame({60, 140, 800, height});
        other.shapes().item(2)->setFrame({60, 130, 800, height});
        TextRange points = slide.shapes().item(2)->textFrame().textRange();
        points.setText("Apples\rPears");
        points.font().setSize(20);
        ParagraphFormat format = points.paragraphFormat();
        // Makes the space count in lines instead of points; otherwise 2 and 0.2 would both be next
        // to nothing.
        format.setRuleBefore(true);
        format.setSpaceBefore(gap);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
                format.setSpaceBefore(ofLook);
                return slide.setLayoutOnly(other);
            });
        }),
                  S_OK);
        EXPECT_EQ(slide.shapes().item(2)->top(), 130);
        EXPECT_FLOAT_EQ(format.spaceBefore(), stays ? gap : ofLook) << height;
    }
}

// Fill and outline belong to the place in the former layout and not to the words' own shape. Once
// the slide uses the other layout they are no longer inherited, so going back to the old place has
// to bring them along.
TEST(FormerArrangement, wordsBackInTheirPlaceHaveThePanelThatTheirLayoutGaveThem)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutObject);
    Shape& place = *slide.layout()->shapes().item(2);
    place.setFrame({60, 400, 400, 60});
    place.drawing().setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFF2A7F9E)));
    place.drawing().setGeometry(drawing::Geometry2D(QByteArray("ellipse")));
    other.shapes().item(2)->setFrame({60, 140, 400, 60});
    const Shape& words = *slide.shapes().item(2);
    words.textFrame().textRange().setText("Saves half the water");
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design,
                          [&] { return slide.setLayoutOnly(other); });
    }),
              S_OK);
    EXPECT_EQ(words.top(), 400);
    EXPECT_TRUE(words.fill());
    EXPECT_EQ(words.drawing().geometry()->presetName(), "ellipse");
}

// Here no layout changes at all: keepSizes alone must undo a line spacing that grew by a tenth.
TEST(FormerArrangement, linesOfATextBoxStayAsCloseAsTheyWere)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutBlank).textBox("Apples\rPears").at(60, 180, 300, 80);
    ParagraphFormat format = made.lastShape().textFrame().textRange().paragraphFormat();
    // Has to be taken before the spacing is altered, or it would remember the wider lines as the
    // former ones.
    const FormerArrangement former(made.on(1));
    const float own = format.spaceWithin();
    ASSERT_EQ(made.tool().change([&] { return format.setSpaceWithin(1.1F * own), S_OK; }), S_OK);
    ASSERT_EQ(made.tool().change([&] { return former.keepSizes(made.on(1)), S_OK; }), S_OK);
    EXPECT_FLOAT_EQ(format.spaceWithin(), own);
}

// A heading that was a plain text box had a size chosen for it alone, and keeps its 38 points when
// it becomes the title. One that was a title already takes the 30 of the look.
TEST(FormerArrangement, aHeadingFromATextBoxKeepsItsSizeInThePlaceOfALook)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool wasBox : {true, false}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        Shape& title = *slide.shapes().item(1);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().font().setSize(38);
        title.setFrame({6, 6, 500, 80});
        // Detaching comes before the arrangement is remembered and converting after it, so that
        // the memory holds a text box while keepSizes meets a title.
        if (wasBox)
            ASSERT_EQ(title.detachPlaceholder(), S_OK);
        const FormerArrangement former(slide);
        if (wasBox)
            ASSERT_EQ(title.ConvertToPlaceHolder(int(PlaceholderKind::Title)), S_OK);
        title.setFrame({72, 28, 830, 72});
        title.textFrame().textRange().font().setSize(30);
        ASSERT_EQ(made.tool().change([&] { return former.keepSizes(slide), S_OK; }), S_OK);
        EXPECT_EQ(title.textFrame().textRange().font().size(), wasBox ? 38 : 30);
    }
}

// The old place from 6 to 506 lies across the new layout's bar at 24 to 32, which normally forbids
// going back. A panel of the slide from 0 to 560 lies in front of that bar and hides it, so there
// the title may return.
TEST(FormerArrangement, aTitleGoesBackOntoItsPanelWhereverThePageHasArtBehindThat)
{
    const TestRuntime runtime;
    testApplication();
    for (const bool hasPanel : {true, false}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        Shape& title = *slide.shapes().item(1);
        if (hasPanel) {
            made.shape().at(0, 0, 560, 540).fill(accent(1));
            // The panel is added after the title and would cover it; at the back it still lies in
            // front of what the layout shows.
            made.lastShape().zOrder(Shape::ToBack);
        }
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        title.setFrame({6, 6, 500, 80});
        other.shapes().item(1)->setFrame({72, 28, 830, 72});
        other.shapes().addShape("rect", 24, 20, 8, 60);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
                // The title has a frame of its own, which a new layout alone wouldn't move, so the
                // design's place is set directly.
                title.setFrame(other.shapes().item(1)->frame());
                return slide.setLayoutOnly(other);
            });
        }),
                  S_OK);
        EXPECT_EQ(title.left() == 6, hasPanel);
    }
}

// The old frame is only 18 points wider than the words, so the same size in a wider font would
// break the line. The title must go back to its place and still fit there on one line.
TEST(FormerArrangement, aTitleInWiderLettersStaysOnItsLine)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    const Shape& title = *slide.shapes().item(1);
    TextRange words = title.textFrame().textRange();
    words.setText("What we have in the garden");
    words.font().setName("Carlito");
    words.font().setSize(48);
    // Without automatic fitting, neither frame nor letters adjust by themselves, and the frame set
    // next keeps its width.
    slide.shapes().item(1)->textFrame().setAutoSize(FitNone);
    slide.shapes().item(1)->setFrame({140, 24, words.boundWidth() + 18, 70});
    ASSERT_EQ(words.lineCount(), 1);
    // The title ends at 24 + 70 = 94 and the picture starts at 100, so a second line would run
    // into it.
    made.picture(plainImage(Qt::darkGreen)).at(140, 100, 600, 300);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            slide.shapes().item(1)->setFrame(other.shapes().item(1)->frame());
            words.font().setName("Liberation Sans");
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    EXPECT_EQ(words.lineCount(), 1);
    EXPECT_EQ(title.left(), 140);
    // Letters may shrink from 48 to hold the line, but not as far as 40.
    EXPECT_GT(words.font().size(), 40);
}

// In a narrow column two lines are fine, but a single long word must not be split. Bold serif
// letters are wider, so the size has to suit the longest word in a frame of 242 points and not
// only the number of lines.
TEST(FormerArrangement, aTitleInWiderLettersKeepsItsWordsWhole)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    Shape& title = *slide.shapes().item(1);
    TextRange words = title.textFrame().textRange();
    words.setText("IMPORTANCE OF VARIABLES");
    words.font().setName("Carlito");
    words.font().setSize(36);
    title.textFrame().setAutoSize(FitNone);
    title.setFrame({650, 110, 242, 164});
    ASSERT_EQ(words.lineCount(), 2);
    made.picture(plainImage(Qt::darkGreen)).at(40, 100, 580, 300);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Fonts | SlideMemory::Design, [&] {
            words.font().setName("Liberation Serif");
            words.font().setBold(true);
            words.font().setSize(30);
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    EXPECT_EQ(title.left(), 650);
    // Size and number of lines are printed on failure, as they tell whether the letters came out
    // too large for the column.
    EXPECT_EQ(BEAUTIFYDOCUMENT::brokenWordCount(title), 0) << words.font().size() << " " << words.lineCount();
}

// Words that never wrap and are aligned right grow out of their frame to the left, so the frame's
// width doesn't limit them. Only the page does, and the size has to be checked against it.
TEST(FormerArrangement, aTitleThatNeverBreaksStaysOnThePageInWiderLetters)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    Shape& title = *slide.shapes().item(1);
    TextRange words = title.textFrame().textRange();
    words.setText("What we have in the garden");
    words.font().setName("Carlito");
    words.paragraphFormat().setAlignment(AlignRight);
    title.textFrame().setWordWrap(false);
    title.setFrame({200, 300, 680, 130});
    // Raises the size a point at a time until the words start at 60 or less, well outside the
    // frame that begins at 200. This leaves the title about as large as the page allows in its own
    // font.
    for (float size = 40; shapeWordBounds(title).left() > 60; ++size)
        words.font().setSize(size);
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            words.font().setSize(40);
            words.font().setName("DejaVu Sans");
            return slide.setLayoutOnly(other);
        });
    }),
              S_OK);
    // The design set 40, so more than 41 shows that the title was enlarged again; the next check
    // shows that it wasn't given the full old size regardless of its wider letters.
    EXPECT_GT(words.font().size(), 41);
    EXPECT_GT(shapeWordBounds(title).left(), 40);
}

// The text ends in an empty paragraph whose letter size still counts for the height of the whole.
// In a text anchored in the middle, a lower empty line moves the title down.
TEST(FormerArrangement, anEmptyLineInOtherLettersDoesntMoveTheTitleAboveIt)
{
    const TestRuntime runtime;
    testApplication();
    auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
    Shape& title = *slide.shapes().item(1);
    title.setFrame({60, 30, 800, 140});
    TextRange text = title.textFrame().textRange();
    text.setText("Harvest\r");
    text.font().setSize(44);
    // Characters count from 1, so this covers the seven letters of the word and leaves the empty
    // line at 44.
    text.characters(1, 7).font().setSize(32);
    title.textFrame().setAnchor(AnchorMiddle);
    const double top = shapeWordBounds(title).top();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
            const HRESULT code = slide.setLayoutOnly(other);
            // The empty line falls from 44 to 16 while the word stays at 32. Half of the lost
            // height, at least (44 - 16) / 2 = 14 points, would show as a shift of the title, far
            // more than the 2 allowed below.
            text.font().setSize(16);
            text.characters(1, 7).font().setSize(32);
            return code;
        });
    }),
              S_OK);
    EXPECT_NEAR(shapeWordBounds(title).top(), top, 2);
}

TEST(FormerArrangement, aTitleGoesBackAboveAPictureThatOnlyTouchesTheFootOfItsLine)
{
    const TestRuntime runtime;
    testApplication();
    constexpr float size = 44, before = 60, ofLook = 10;
    for (const float depth : {0.15f, 0.5f}) {
        auto [made, slide, other] = slideWithOtherLayout(LayoutTitleOnly);
        const Shape& title = *slide.shapes().item(1);
        slide.layout()->shapes().item(1)->setFrame({60, before, 840, 80});
        other.shapes().item(1)->setFrame({60, ofLook, 840, 50});
        other.shapes().item(1)->textFrame().textRange().font().setSize(28);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().font().setSize(size);
        // The picture is placed from the measured end of the words, so text and size have to be
        // set before this.
        made.picture(plainImage(Qt::darkGreen)).at(60, float(shapeWordBounds(title).bottom()) - depth * size, 840, 300);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design, [&] {
                title.textFrame().textRange().font().setSize(28);
                return slide.setLayoutOnly(other);
            });
        }),
                  S_OK);
        EXPECT_EQ(title.top(), depth < 0.2f ? before : ofLook);
    }
}
