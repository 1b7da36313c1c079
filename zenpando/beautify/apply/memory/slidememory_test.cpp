/*
 * Checks what a slide still has after its look was changed: where titles and texts stand, what
 * covers them, their placeholders, letters, direction, effects, lines and fills. Most tests build
 * a deck, take down a frame or a size, and run an edit through changeLook within the deck's own
 * transaction; the flags name what kind of change it is. Two go lower: one compares two
 * SeenContent of a slide, the other makes a SlideMemory before shapes are replaced and calls
 * settle after it. TestRuntime and testApplication come first in each test, before any deck is
 * made.
 */
#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/animation/timeline.h"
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

#include <gtest/gtest.h>

TEST(SlideMemory, titlesThatALayoutHidesComeBackAndOthersStay)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Harvest");
    // The picture is added after the title and so lies above it. It takes up 200 to 450 from the
    // top, which leaves the title at 60 to 140 in sight.
    made.picture(plainImage(Qt::darkGreen)).at(100, 200, 500, 250);
    const QRectF before(100, 60, 600, 80);
    title.setFrame(before);

    const struct {
        QRectF place;
        // At 260 to 340 the title would be behind the picture, so its old frame is expected back.
        // At 20 to 100 nothing covers it, and the new place stands.
        QRectF expected;
    } cases[] = {{{100, 260, 600, 80}, before}, {{100, 20, 600, 80}, {100, 20, 600, 80}}};
    // Both cases run on one deck. The second starts from the old frame again because the first has
    // just brought it back.
    for (const auto& [place, expected] : cases) {
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Places, [&] { return title.setFrame(place); });
        }),
                  S_OK);
        EXPECT_EQ(title.frame(), expected);
    }
}

TEST(SlideMemory, titlesBehindAPictureStayThereWhenALookBringsThemToTheFront)
{
    const TestRuntime runtime;
    testApplication();
    // With its top at 40 the picture reaches down to 290 and covers the title at 60 to 140; with
    // its top at 200 it leaves the title free.
    for (const bool isHidden : {true, false}) {
        Deck made = deck().slide(LayoutTitleOnly);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        title.setFrame({100, 60, 600, 80});
        const Shape& picture =
            made.picture(plainImage(Qt::darkGreen)).at(100, isHidden ? 40 : 200, 600, 250).lastShape();
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return title.zOrder(Shape::ToFront); });
        }),
                  S_OK);
        // A title that was covered has to end up below the picture again, although the edit
        // brought it to the front. One that was in sight may keep its new place on top.
        EXPECT_EQ(title.zOrderPosition() < picture.zOrderPosition(), isHidden);
    }
}

TEST(SlideMemory, hiddenParagraphsGoBehindWhatHidThemAndNoFurther)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    // Three layers matter here: a ground that fills 900 by 500, the text on it, and a picture from
    // 80 to 580 across and 80 to 330 down that covers the text. Sending the text to the very back
    // would hide it behind the ground too, so it belongs between the two.
    const Shape& ground = made.picture(plainImage(Qt::yellow)).at(0, 0, 900, 500).lastShape();
    Shape& text = made.textBox("Harvest\rBeans in July").at(100, 100, 400, 80).lastShape();
    const Shape& picture = made.picture(plainImage(Qt::darkGreen)).at(80, 80, 500, 250).lastShape();
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] { return text.zOrder(Shape::ToFront); });
    }),
              S_OK);
    EXPECT_GT(text.zOrderPosition(), ground.zOrderPosition());
    EXPECT_LT(text.zOrderPosition(), picture.zOrderPosition());
}

TEST(SlideMemory, aTitleKeepsItsGapToWhatHasAPlaceOfItsOwn)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        bool isTable, hasBand; // whose edge the title would all but touch
    } cases[] = {{false, false}, {true, false}, {true, true}};
    for (const auto& [isTable, hasBand] : cases) {
        Deck made = deck().slide(LayoutObject);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        Shape& text = made.shape(1, 2);
        title.textFrame().textRange().setText("Harvest");
        text.textFrame().textRange().setText("Apples\rPears");
        // The gap is measured from the words and not from the title's frame, which may reach
        // further down than its last line.
        const QRectF words = BEAUTIFYDOCUMENT::shapeWordBounds(title);
        const double foot = words.bottom();
        if (isTable) {
            text.remove();
            // The table's top edge is what the title would come close to, 20 below the foot of its
            // words.
            ASSERT_TRUE(slide.shapes().addTable(3, 2, 40, float(foot) + 20, 800, 300));
        } else {
            // The top margin is taken off so that the text itself, not its frame, begins 20 below
            // the title's words. With a margin of 4 the frame would start at foot + 16.
            text.setFrame({40, foot + 20 - text.textFrame().marginTop(), 800, 300});
        }
        CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(other);
        Shape& place = *other->shapes().item(1);
        // A title that simply followed this layout would come down by 16 and leave 4 of the 20 to
        // what is below it.
        place.setFrame(place.frame().translated(0, 16));
        // The band ends 3 above the old top of the words, so the title has art close above it and
        // a neighbour close below.
        if (hasBand)
            other->shapes().addShape("rect", 0, 0, 960, float(words.top()) - 3);
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Colors | SlideMemory::Design,
                              [&] { return slide.setLayoutOnly(*other); });
        }),
                  S_OK);
        // Without a band the words have to be back at their old foot to within 1. With one, 4 are
        // allowed, as the title is held from both sides.
        EXPECT_NEAR(BEAUTIFYDOCUMENT::shapeWordBounds(title).bottom(), foot, hasBand ? 4 : 1) << isTable;
    }
}

TEST(SlideMemory, titlesAndTextsStayPlaceholdersAndLookAsTheyDo)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutObject);
    made.shape(1, 1).textFrame().textRange().setText("Harvest");
    made.shape(1, 2).textFrame().textRange().setText("Apples\rPears");
    QImage changed;
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            // Cutting the tie to the layout is the part of the edit that has to be undone, while
            // the size of 17 set below belongs to the new look and has to last.
            for (Shape* shape : made.on(1).shapes().range())
                shape->detachPlaceholder();
            made.shape(1, 2).textFrame().textRange().font().setSize(17);
            // Painted inside the edit, since this is the one moment when the new look is complete
            // and changeLook has not yet worked on it.
            changed = drawing::paintSlideOnce(made.on(1), {640, 360});
            return S_OK;
        });
    }),
              S_OK);
    EXPECT_TRUE(made.shape(1, 1).isTitle());
    EXPECT_TRUE(made.shape(1, 2).placeholderSource());
    // Becoming placeholders again must not let the layout's own formats show through, so the two
    // paintings have to be equal.
    EXPECT_EQ(drawing::paintSlideOnce(made.on(1), {640, 360}), changed);
}

TEST(SlideMemory, aSlideThatWouldHideALineKeepsItsWholeArrangement)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutObject);
    Shape& title = made.shape(1, 1);
    Shape& body = made.shape(1, 2);
    title.textFrame().textRange().setText("Harvest");
    body.textFrame().textRange().setText(QString("Apples are picked by hand before noon. ").repeated(12) +
                                         "Then all rest.");
    body.textFrame().textRange().font().setSize(20);
    const QRectF titlePlace(60, 20, 600, 60), bodyPlace(60, 90, 600, 250);
    title.setFrame(titlePlace);
    body.setFrame(bodyPlace);
    // Without automatic fitting, neither the letters nor the frame adapt to the text, so the foot
    // measured next stays valid for the frame set above.
    body.textFrame().setAutoSize(FitNone);
    const double foot = body.textFrame().textRange().boundTop() + body.textFrame().textRange().boundHeight();
    // The picture begins 2 below the last line. When the edit lowers the body by 20, that line
    // runs 18 into the picture and is lost.
    made.picture(plainImage(Qt::darkGreen)).at(40, foot + 2, 640, 100);

    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Places, [&]() -> HRESULT {
            // Moving the title by 10 and centring the body hide nothing by themselves. They are
            // here to show that the arrangement goes back as a whole and not just the frame that
            // did the harm.
            title.setFrame(titlePlace.translated(0, 10));
            body.textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
            return body.setFrame(bodyPlace.translated(0, 20));
        });
    }),
              S_OK);
    EXPECT_EQ(title.frame(), titlePlace);
    EXPECT_EQ(body.frame(), bodyPlace);
    EXPECT_EQ(body.textFrame().textRange().paragraphFormat().alignment(), AlignLeft);
    EXPECT_EQ(body.textFrame().textRange().font().size(), 20);
}

TEST(SlideMemory, aSlideKeepsItsArrangementWhereADesignHasRoomForIt)
{
    const TestRuntime runtime;
    testApplication();
    // The slide's own place reaches from 150 to 210 down the page, the design's from 20 to 70.
    const QRectF own(300, 150, 360, 60), ofDesign(60, 20, 600, 50);
    for (const bool hasArtThere : {false, true}) {
        Deck made = deck().slide(LayoutTitleOnly);
        _Slide& slide = made.on(1);
        Shape& title = made.shape(1, 1);
        title.textFrame().textRange().setText("Harvest");
        title.textFrame().textRange().font().setSize(40);
        title.setFrame(own);
        // This bar, at 170 to 190, crosses the slide's own place for the title but stays clear of
        // the design's.
        const ShapeRange art(
            {&made.shape().fill(drawing::Color::fromQColor(Qt::green)).at(280, 170, 420, 20).lastShape()});
        CustomLayout* other = slide.layout()->copyTo(*slide.master(), -1);
        ASSERT_TRUE(other);
        // The bar becomes part of the new layout in one case only. It is removed from the slide in
        // both, so that the layout alone makes the difference.
        if (hasArtThere) {
            ASSERT_EQ(art.copyTo(*other, ShapeRange::KeepLook, nullptr), S_OK);
        }
        art.item(1)->remove();
        ASSERT_EQ(made.tool().change([&] {
            return changeLook({&slide}, SlideMemory::Design, [&]() -> HRESULT {
                title.textFrame().textRange().font().setSize(24);
                title.setFrame(ofDesign);
                return slide.setLayoutOnly(*other);
            });
        }),
                  S_OK);
        // With nothing in the way the title returns to its own frame and to size 40. Where the
        // layout's bar runs through that frame, place and size both stay as the design has them.
        EXPECT_EQ(title.frame(), hasArtThere ? ofDesign : own);
        EXPECT_EQ(title.textFrame().textRange().font().size(), hasArtThere ? 24 : 40);
    }
}

TEST(SlideMemory, wordsBehindBlanksAreSoughtWhereTheyStand)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().textBox(QString(40, ' ') + "Harvest").at(50, 50, 600, 40);
    // Characters count from 0 here: after 40 blanks, the 7 letters of the word start at 40.
    const TextRange words = made.lastShape().textFrame().textRange().characters(40, 7);
    const SeenContent before(made.on(1));
    // The picture covers just the width of the word, not the blanks before it. Looking for the
    // word at the left edge of the text would find that place free and miss the loss.
    made.picture(plainImage(Qt::darkGreen)).at(words.boundLeft(), 40, words.boundWidth(), 60);
    EXPECT_EQ(before.wordsLostIn(SeenContent(made.on(1))), QSet<QString>{"Harvest"});
}

TEST(SlideMemory, aChangeThatIsStoppedBetweenSlidesLeavesNothing)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutTitleOnly);
    const QRectF before = made.shape(2, 1).frame();
    // The last argument is asked how far the work has come and lets it go on below a share of 0.7.
    // Its refusal makes the call end with E_ABORT, and the frame that was set on the second slide
    // must be gone as well.
    EXPECT_EQ(made.tool().change([&]() -> HRESULT {
        return changeLook(
            made.slides().all(), SlideMemory::Scheme,
            [&] {
                return made.shape(2, 1).setFrame({0, 0, 300, 50});
            },
            [](double share) { return share < 0.7; });
    }),
              E_ABORT);
    EXPECT_EQ(made.shape(2, 1).frame(), before);
}

TEST(SlideMemory, wordsThatReadFromTheRightGoOnDoingSo)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.setFrame({60, 20, 840, 60});
    title.textFrame().textRange().setText(QString::fromUtf8("תכנון החומרה."));
    // The picture reaches from 760 to 940, over the right end of the title, which goes to 900.
    // Words aligned to the right stand just there, so the title has to end before 760 once they
    // read from the right again.
    made.picture(plainImage(Qt::darkGreen)).at(760, 10, 180, 60);
    text::TextBody& body = *title.drawing().textBody();
    // Sets direction and alignment for all paragraphs from 0 to the body's length. It returns S_OK
    // so that it can end an edit directly.
    const auto setDirection = [&](int fromRight, int alignment) {
        text::PropertySet look(text::PropertySet::Kind::Paragraph);
        look.set(text::RightToLeft, fromRight);
        look.set(text::ParagraphAlignment, alignment);
        body.apply(look, 0, body.length());
        return S_OK;
    };
    // Done in a change of its own before changeLook, so that reading from the right is part of
    // what the slide had.
    made.tool().change([&] { return setDirection(1, AlignRight); });
    ASSERT_EQ(made.tool().change([&] {
        return changeLook({&made.on(1)}, SlideMemory::Colors, [&] {
            // One paragraph becomes two, so the old direction has to reach a paragraph that had no
            // counterpart before. The checks below read the first and the last position for that
            // reason.
            title.textFrame().textRange().setText(QString::fromUtf8("תכנון\rהחומרה.")); // a heading and its text
            return setDirection(0, AlignLeft);
        });
    }),
              S_OK);
    EXPECT_EQ(body.paragraphProperties(0).get(text::RightToLeft), 1);
    EXPECT_EQ(body.paragraphProperties(body.length() - 1).get(text::RightToLeft), 1);
    EXPECT_EQ(title.textFrame().textRange().paragraphFormat().alignment(), AlignRight);
    EXPECT_LT(title.frame().right(), 760);
}

TEST(SlideMemory, effectsFollowTheirPointsTheirGroupAndTheShapeThatStartsThem)
{
    using namespace animation;
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide();
    _Slide& slide = made.on(1);
    const auto addText = [&](const QString& words) -> Shape& { return made.textBox(words).lastShape(); };
    Shape& list = addText("Seeds\rTools");
    Shape& button = addText("Show the price");
    Shape& price = addText("Five euros");
    Shape& label = addText("Harvest");
    // The label gets its effect as a single shape within a group, yet its successor stands alone.
    ShapeRange({&label, &addText("in May")}).group();
    Timeline timeline = slide.timeline();
    AnimationSequence main = timeline.mainSequence();
    const auto fade = [](AnimationSequence sequence, Shape& shape) {
        return sequence.addEffect(shape, EffectType::Fade, EffectClass::Entrance);
    };
    // Serves as the pattern for one effect per paragraph and is removed once both copies exist,
    // which leaves paragraphs 0 and 1 in the sequence.
    AnimationEffect* first = fade(main, list);
    for (const int paragraph : {0, 1})
        ASSERT_TRUE(main.copyEffect(*first, list, Trigger::OnClick, -1, paragraph));
    ASSERT_EQ(main.remove(*first), S_OK);
    fade(main, label);
    // The effects of price and arrow are in the sequence that a click on the button starts, not in
    // the main one.
    fade(timeline.sequenceOf(button), price);
    Shape& arrow = made.shape("arrow").lastShape();
    fade(timeline.sequenceOf(button), arrow);

    // Must be made while the old shapes and their effects still exist; settle is called when their
    // successors are in place.
    SlideMemory before(slide, SlideMemory::Shapes);
    std::vector<Shape*> replaced = slide.shapes().range().shapes();
    // The arrow is kept out of the removal. Its effect must survive even though the button that
    // starts it is replaced.
    std::erase(replaced, &arrow);
    ASSERT_EQ(ShapeRange(replaced).remove(), S_OK);
    // The new list has a third line, which must not gain an effect.
    Shape& newList = addText("Seeds\rTools\rWater");
    Shape& newButton = addText("Show the price");
    Shape& newPrice = addText("Five euros");
    Shape& newLabel = addText("Harvest");
    ASSERT_EQ(before.settle(), S_OK);

    std::vector<std::pair<Shape*, int>> moved;
    for (const AnimationEffect* effect : main.effects())
        moved.emplace_back(effect->target(), effect->paragraph());
    // Order counts as well: the list's two paragraphs come before the label, whose effect has -1
    // because it belongs to no single paragraph.
    EXPECT_EQ(moved, (std::vector<std::pair<Shape*, int>>{{&newList, 0}, {&newList, 1}, {&newLabel, -1}}));
    // The sequence is looked up by the new button, as the old one is gone. The price has a new
    // target in it, the arrow its old one.
    const AnimationSequence onClick = timeline.sequenceOf(newButton);
    ASSERT_EQ(onClick.count(), 2);
    EXPECT_EQ(onClick.item(0)->target(), &newPrice);
    EXPECT_EQ(onClick.item(1)->target(), &arrow);
}

TEST(SlideMemory, linesAndPlainFillsKeepTheFormThatTheirThemeGaveThem)
{
    const TestRuntime runtime;
    testApplication();
    Deck made = deck().slide().shape();
    const drawing::AbstractShape& box = made.lastShape().drawing();
    const int width = box.outline().width();
    const drawing::Fill fill = box.fill();
    // A fill that wasn't solid to begin with would make the exchange of fills below prove nothing.
    ASSERT_EQ(fill.kind(), drawing::FillType::Solid);

    const pugi::xml_node theme = made.on(1).master()->part()->firstTarget("/theme")->root();
    const pugi::xml_node formats = theme.child("a:themeElements").child("a:fmtScheme");
    ASSERT_EQ(changeLook({&made.on(1)}, SlideMemory::Colors,
                         [&] {
                             package::Journal& journal = made.presentation().journal();
                             // All lines of the theme get twice the width that the box shows now,
                             // so a box that still took its width from there would look different.
                             for (const pugi::xml_node line : formats.child("a:lnStyleLst"))
                                 journal.setAttribute(line, "w", 2LL * width);
                             const pugi::xml_node fills = formats.child("a:fillStyleLst");
                             // Shapes refer to a theme's fills by their position in this list.
                             // With the gradient moved to the front, a reference to the first fill
                             // would turn a plain box into a shaded one.
                             journal.move(fills.child("a:gradFill"), fills, fills.first_child());
                             return S_OK;
                         }),
              S_OK);

    // The box is a reference and is read as it is now, while width and fill were copied before the
    // change.
    EXPECT_EQ(box.outline().width(), width);
    EXPECT_EQ(box.fill(), fill);
}
