/*
 * Lays small slides into designs and looks at what becomes of drawn things: bands, arrows, labels,
 * figures of several boxes and their animations. The tests that lay build a slide, have its shapes
 * read, build a design with named places, call lay() or applyLayoutForTidy(), then compare the
 * result code and the shapes that are left. Others take a LayoutCheck or an Arrangement, change
 * the slide by hand and ask what was lost, so that snapshot has to come before the change. Where
 * previewIntelligentLayout() is used, an empty picture means that the layout is not offered.
 */
#include "zenpando/beautify/apply/layout/laid_slides_test.h"
#include "zenpando/document/base/geometry.h"

// The two texts reach from 100 to 400 and from 600 to 880 across, both from 150 to 430 down. What
// counts is how the drawing lies to them. The card from 90 to 890 holds both and goes with the old
// arrangement. The side from 590 on and the chevron up to 410 hold one text each, and the arrow
// from 480 to 540 stands between them, so these three are refused and the drawing stays.
TEST_F(Layouts, whatIsDrawnStaysUnlessItWouldBeTornApart)
{
    const struct {
        QRectF frame;
        HRESULT code;
        bool stays;
        const char* form = "rect";
    } cases[] = {{{0, 0, 960, 80}, S_OK, true},                  // a band behind the title
                 {{0, 0, 960, 540}, S_OK, true},                 // a veil over the ground
                 {{930, 500, 20, 20}, S_OK, true},               // an ornament in a corner
                 {{90, 140, 800, 300}, S_OK, false},             // a card behind the list alone
                 {{590, 0, 370, 540}, E_FAIL, true},             // a side of the page, with one of the texts
                 {{90, 140, 320, 300}, E_FAIL, true, "chevron"}, // a step that leads to the next one
                 {{480, 300, 60, 20}, E_FAIL, true}};            // an arrow between two texts
    for (const auto& one : cases) {
        Deck made = deck();
        addTextSlide(made, "The year", "Spring");
        made.shape(1, 2).setFrame({100, 150, 300, 280});
        made.textBox("Autumn").at(600, 150, 280, 280);
        const QRectF& place = one.frame;
        Shape& drawn = *made.on(1).shapes().addShape(one.form, float(place.left()), float(place.top()),
                                                     float(place.width()), float(place.height()));
        drawn.setName("drawing");
        drawn.zOrder(Shape::ToBack);
        // The drawing was sent to the back and is now item 1, so the title, the list and "Autumn"
        // have moved up to items 2, 3 and 4. Reading them before zOrder() would need other
        // numbers.
        const KRecognitionStoreScope inForce(readingOf(made.on(1), {{"a", "1", made.on(1).shapes().item(2)},
                                                                    {"l_h_f", "1_1_1", made.on(1).shapes().item(3)},
                                                                    {"l_h_f", "1_2_1", made.on(1).shapes().item(4)}}));
        Deck design = deck().slide();
        addItems(design, 2);
        EXPECT_EQ(lay(made.on(1), design, {"l_h_f*1_1_1", "l_h_f*1_2_1"}), one.code) << one.frame.width();
        const Shape* drawing = made.on(1).shapes().item("drawing");
        EXPECT_EQ(drawing != nullptr, one.stays) << one.frame.width();
        // A drawing that stays must still be behind everything, after a refusal as well as after a
        // success. The card is gone by now, hence the test for null.
        EXPECT_TRUE(!drawing || drawing->zOrderPosition() == 0);
    }
}

// The picture grows from 200 by 100 to 400 by 200, twice its size, and the label keeps its place
// on it: 400 + (150 - 100) * 2 = 500 across, 200 + (120 - 100) * 2 = 240 down, and 50 by 40
// becomes 100 by 80.
TEST_F(Layouts, aLabelFollowsThePictureThatItLiesOn)
{
    Deck made = deck()
                    .slide()
                    .picture(plainImage(Qt::red))
                    .at(100, 100, 200, 100)
                    .shape("label")
                    .text("Here")
                    .at(150, 120, 50, 40);
    const RecognitionStore reading = readingOf(made.on(1), {{"d", "1", &made.shape(1, 1)}});
    // readingOf() can't write a group map, so it is added here. It leads from the label's id to
    // that of the picture below it. The list is a copy and has no effect until setReadings() hands
    // it back.
    QVector<SlideRecUnit> readings = reading->readings();
    readings[0].recType = "group";
    readings[0].units[0].groupMap.insert(made.shape(1, 2).id(), made.shape(1, 1).id());
    reading->setReadings(readings);
    const KRecognitionStoreScope inForce(reading);
    Deck design = deck().slide();
    addPicturePlace(design, "1", {400, 200, 400, 200});
    FeatureResult features;
    features.overlyingUids = QStringList{"t*d*1"};

    ASSERT_EQ(lay(made.on(1), design, {"d*1"}, {{}, false, false, &features}), S_OK);

    EXPECT_EQ(made.shape(1, 2).frame(), QRectF(500, 240, 100, 80));
    // The label only follows the picture and is no unit of its own, so it gets none of the tags
    // that a placed unit carries.
    EXPECT_EQ(made.shape(1, 2).tags().count(), 0);
}

TEST_F(Layouts, aDrawnFigureMovesAsOneWithItsArrowsAndLabels)
{
    constexpr int flowSlide = 12;
    const Deck talk = deckFrom(readFile(sampleTalk()));
    _Slide& slide = talk.on(flowSlide);
    const QByteArray before = talk.saved();
    const KRecognitionStoreScope inForce(nullptr);
    readByService(slide);

    QRectF first;
    // The same slide is laid three times, each time from the outcome of the round before. Going
    // down to 200 and back to 400 shows whether sizes or letters drift: the third round has to
    // come out as wide as the first.
    for (const double width : {400, 200, 400}) {
        Deck design = templateWithTitle();
        const QRectF place(500, 100, width, 0.75 * width);
        addPicturePlace(design, "1", place);
        addTextPlace(design, "f", "3", {40, 100, 400, 300});
        ASSERT_EQ(lay(slide, design, {"a*1", "η*1>d*1", "f*3"}), S_OK);
        const ShapeRange shapes = slide.shapes().range();
        // The figure is looked for by its seven members, since its position among the shapes may
        // change from round to round. The range is kept in a variable so that the iterator and
        // end() belong to the same one.
        const auto figure = std::ranges::find_if(shapes, [](Shape* one) { return one->groupItems().count() == 7; });
        ASSERT_NE(figure, shapes.end());
        EXPECT_EQ((*figure)->tags().value(TagKey::unitType), "η");
        EXPECT_TRUE(place.adjusted(-1, -1, 1, 1).contains((*figure)->frame()));
        // The boxes shrink with the figure, so their letters have to shrink as well. At a width of
        // 200 a text that kept its size would show up here as overflowing.
        for (const Shape* member : (*figure)->groupItems())
            EXPECT_TRUE(member->textFrame().isNull() || !member->textFrame().overflows());
        first = first.isNull() ? (*figure)->frame() : first;
        // Width follows the place in proportion: at 200 the figure is half as wide as in the first
        // round, give or take one point.
        EXPECT_NEAR((*figure)->width(), first.width() * width / 400, 1);
    }
    EXPECT_EQ(lostBetween(before, talk.saved()), QStringList());
}

// The two texts overlap from 120 to 400, and the arrow at 220 to 260 lies on both, so it could
// belong to either figure. Without an animation it joins one of them, which leaves two shapes on
// the slide. With an effect of its own it can't be put into a group, so the laying is refused and
// the three shapes and the effect stay as they were.
TEST_F(Layouts, whatIsDrawnInTwoFiguresGoesWithOneUnlessItMovesByItself)
{
    for (const bool isAnimated : {false, true}) {
        const QString words = QString("Sow early ").repeated(20);
        Deck made = deck().slide().textBox(words).at(100, 100, 300, 200);
        Shape& sow = made.lastShape();
        Shape& reap = made.textBox(words).at(120, 100, 300, 200).lastShape();
        Shape& arrow = made.shape("arrow").lastShape();
        arrow.setFrame({220, 140, 40, 15});
        _Slide& slide = made.on(1);
        if (isAnimated)
            slide.timeline().mainSequence().addEffect(arrow, animation::EffectType::Fade,
                                                      animation::EffectClass::Entrance);
        const KRecognitionStoreScope inForce(readingOf(slide, {{"η", "1", &sow}, {"η", "2", &reap}}));
        Deck design = deck().slide();
        addPicturePlace(design, "1", {100, 100, 700, 300});

        ASSERT_EQ(lay(slide, design, {"η*1>d*1", "η*2>d*1"}), isAnimated ? E_FAIL : S_OK);
        EXPECT_EQ(slide.shapes().count(), isAnimated ? 3 : 2);
        // Counted inside groups as well: three leaves in both cases prove that the arrow was
        // neither lost nor copied into both figures.
        EXPECT_EQ(collectSlideShapes(slide.shapes(), Collect::Leaves).size(), 3u);
        EXPECT_EQ(slide.timeline().mainSequenceCount(), int(isAnimated));
    }
}

// The fifth value of the unit is a further shape, so both texts are read as one figure "η"
// although each has its own entrance. Laying must leave two effects with different targets. Were
// both moved to the figure as a whole, it would come in twice.
TEST_F(Layouts, partsOfAFigureThatComeOneByOneGoOnDoingSo)
{
    Deck made = deck().slide().textBox("Sow early").at(100, 100, 300, 200);
    Shape& sow = made.lastShape();
    Shape& reap = made.textBox("Reap late").at(420, 100, 300, 200).lastShape();
    _Slide& slide = made.on(1);
    for (Shape* shape : {&sow, &reap})
        slide.timeline().mainSequence().addEffect(*shape, animation::EffectType::Fade,
                                                  animation::EffectClass::Entrance);
    const KRecognitionStoreScope inForce(readingOf(slide, {{"η", "1", &sow, {}, &reap}}));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {100, 200, 700, 300});

    ASSERT_EQ(lay(slide, design, {"η*1>d*1"}), S_OK);
    // Asserted rather than expected, because the next line reads the effects 0 and 1 and needs
    // both to be there.
    ASSERT_EQ(slide.timeline().mainSequenceCount(), 2);
    EXPECT_NE(slide.timeline().mainSequence().item(0)->target(), slide.timeline().mainSequence().item(1)->target());
}

// A click on the first text brings in the second, so the trigger and the target are parts of the
// same figure. Both have to be carried over together. One sequence with one effect must be left,
// not one for each part.
TEST_F(Layouts, whatAClickOnPartOfAFigureStartsComesOnce)
{
    Deck made = deck().slide().textBox("Sow early").at(100, 100, 300, 200);
    Shape& sow = made.lastShape();
    Shape& reap = made.textBox("Reap late").at(420, 100, 300, 200).lastShape();
    _Slide& slide = made.on(1);
    slide.timeline().sequenceOf(sow).addEffect(reap, animation::EffectType::Fade, animation::EffectClass::Entrance);
    const KRecognitionStoreScope inForce(readingOf(slide, {{"η", "1", &sow, {}, &reap}}));
    Deck design = deck().slide();
    addPicturePlace(design, "1", {100, 200, 700, 300});

    ASSERT_EQ(lay(slide, design, {"η*1>d*1"}), S_OK);
    ASSERT_EQ(slide.timeline().interactiveSequenceCount(), 1);
    EXPECT_EQ(slide.timeline().sequenceAt(0).count(), 1);
}

// The pairs name the title alone. The body goes to "t*f*1" through the hint with an empty first
// part, and what lies on it goes along. The place is as large as the body, 400 by 200, so the
// arrow only shifts by 400 and 150, from (200, 200) to (600, 350). The corner at (900, 500) is off
// the body and is not among the three shapes that are left.
TEST_F(Layouts, whatNoGroupTakesMovesAsOneBlock)
{
    Garden garden;
    garden.body->setFrame({100, 150, 400, 200});
    garden.made.shape("arrow").at(200, 200, 40, 40).shape("corner").at(900, 500, 20, 20);
    const KRecognitionStoreScope inForce(garden.reading);
    FeatureResult features;
    features.titleContents[QString()] = {};
    features.pairHints = {{QString(), "t*f*1"}};
    Deck design = templateWithTitle();
    addTextPlace(design, "f", "1", {500, 300, 400, 200});

    ASSERT_EQ(KBeautifyOperations::instance().applyLayoutForTidy(garden.slide(), design.presentation(),
                                                                 pairsOf(garden.slide(), {"a*1"}),
                                                                 {{}, true, false, &features}),
              S_OK);

    ASSERT_EQ(garden.slide().shapes().count(), 3);
    EXPECT_EQ(textIn(garden.slide(), "a 1"), "The year");
    EXPECT_EQ(garden.made.shape(1, 2).textFrame().textRange().text(),
              "Spring\rSow the beans early\rWater\rAutumn\rReap");
    EXPECT_EQ(garden.made.shape(1, 2).frame(), QRectF(500, 300, 400, 200));
    EXPECT_EQ(garden.slide().shapes().item("arrow")->frame(), QRectF(600, 350, 40, 40));
}

// The fill goes from a light grey to a dark green. On a white ground the grey differs by 35, below
// edgeDifference, the dark one by far more than 90. "Loft" fits within the triangle and sees no
// edge. The long line doesn't wrap, so it runs out over the slanting sides, from the dark fill
// onto the light ground.
TEST_F(Layouts, maySetOffTheCornersOfAShapeButNotItsWords)
{
    // Only the first pair names its type; the one in bare braces takes it from there. Such a list
    // needs at least one element that is spelled out.
    for (const auto& [text, isKept] :
         {std::pair("Loft", true), {"A loft with beams from one end of the house to the other one", false}}) {
        Deck made = deck().slide();
        Shape& roof = *made.on(1).shapes().addShape("triangle", 100, 100, 400, 100);
        roof.textFrame().textRange().setText(text);
        roof.textFrame().setWordWrap(false);
        roof.fillFormat().setForeColor(drawing::Color::fromRgb(qRgb(220, 220, 220)));
        // The constructor measures the slide as it is, and keepsContent() compares that with its
        // later state. Created after the new fill, the check would have nothing to compare.
        const LayoutCheck check(made.on(1));
        roof.fillFormat().setForeColor(drawing::Color::fromRgb(qRgb(0, 60, 60)));
        EXPECT_EQ(check.keepsContent(), isKept) << text;
    }
}

// Rectangle and arrow share one frame, so there the form alone decides. For lines the place does:
// the first runs from 400 to 600, from the right edge of one text to the left edge of the other,
// and joins them. The second runs four points above the first text and touches neither.
TEST_F(Layouts, inAnotherLookAreOfferedWhereNothingThatSaysSomethingGoes)
{
    const struct {
        const char* form;
        QRectF frame;
        bool isOffered;
    } cases[] = {{"rect", {480, 200, 40, 20}, true},        // an ornament
                 {"rightArrow", {480, 200, 40, 20}, false}, // from one text to the other
                 {"chevron", {90, 140, 400, 120}, false},   // a step with its words, that leads to the next
                 {"line", {400, 165, 200, 0}, false},       // from one text to the other
                 {"line", {100, 146, 300, 0}, true}};       // above one of them
    for (const auto& [form, frame, isOffered] : cases) {
        // A new slide goes in at the front in each round, which is why it is item 1. The preview
        // gets no slide as an argument, so this one is selected before the call.
        _Slide& slide = *presentation().slides().add(0, LayoutBlank).item(1);
        std::vector<ReadUnit> units;
        for (const auto& [words, left] : {std::pair("Sow the beans early", 100), {"Reap them in July", 600}}) {
            Shape* text = slide.shapes().addTextBox(float(left), 150, 300, 100);
            text->textFrame().textRange().setText(words);
            text->lineFormat().setVisible(true);
            units.push_back({"l_h_f", QString("1_%1_1").arg(units.size() + 1), text});
        }
        if (qstrcmp(form, "line") == 0)
            slide.shapes().addLine(float(frame.left()), float(frame.top()), float(frame.right()), float(frame.top()));
        else
            slide.shapes().addShape(form, float(frame.left()), float(frame.top()), float(frame.width()),
                                    float(frame.height()));
        slide.select();
        const KRecognitionStoreScope inForce(readingOf(slide, units));
        Deck design = deck().slide();
        Shape& arrow = *addItems(design, 2).on(1).shapes().addShape("rightArrow", 40, 460, 880, 40); // is no other one
        arrow.tags().add(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
        KMatchTemplateInfo record;
        record.localPath = cachedFile(design);
        record.shapePairs = pairsOf(slide, {"l_h_f*1_1_1", "l_h_f*1_2_1"});
        EXPECT_EQ(!previewIntelligentLayout(record, 0, true, {160, 90}).isEmpty(), isOffered) << form << frame.left();
    }
}

// The numbers are the shapes 1, 3 and 5, each followed by its "Beans". A run of 1, 2, 3 only
// counts the points and may go. 42, 17 and 9 say something themselves, so losing them is a loss of
// content.
TEST_F(Layouts, mayTakeTheNumbersOfPointsButNotThoseThatSayHowMany)
{
    for (const auto& [numbers, isKept] : {std::pair(QStringList{"1", "2", "3"}, true), {{"42", "17", "9"}, false}}) {
        Deck made = deck().slide();
        for (const QString& number : numbers)
            made.textBox(number).textBox("Beans");
        const LayoutCheck check(made.on(1));
        // From the back to the front, so that taking one away doesn't move those still to be
        // removed.
        for (const int shape : {5, 3, 1})
            made.shape(1, shape).remove();
        EXPECT_EQ(check.keepsContent(), isKept) << numbers.first().toStdString();
    }
}

// Both rounds put plain boxes where the steps were, with the same words. Chevrons lose the form
// that leads from one to the next, reported as "places". Rectangles keep theirs, but the second
// one had a red fill that set it apart from the first, and that is lost as "emphasis".
TEST_F(Layouts, areRefusedWhereStepsLeaveTheirArrowsOrBoxesTheColoursThatTellThemApart)
{
    for (const auto& [form, loss] : {std::pair("chevron", "places"), {"rect", "emphasis"}}) {
        Deck made = deck().slide().textBox("The year").at(60, 40, 800, 60);
        made.lastShape().textFrame().textRange().font().setSize(40);
        std::vector<Shape*> steps;
        for (const auto& [words, left] : {std::pair("Sow", 60), {"Reap", 360}}) {
            steps.push_back(made.on(1).shapes().addShape(form, float(left), 150, 280, 100));
            steps.back()->textFrame().textRange().setText(words);
        }
        if (qstrcmp(form, "rect") == 0)
            steps[1]->fillFormat().setForeColor(drawing::Color::fromRgb(0xFFC00020));
        const Arrangement before(made.on(1));
        // The cards copy words and positions from the steps, so the steps can go only afterwards,
        // in a loop of their own.
        for (const Shape* step : steps) {
            Shape& card = *made.on(1).shapes().addShape("rect", float(step->frame().left()), 150, 280, 120);
            card.textFrame().textRange().setText(step->textFrame().textRange().text());
            card.textFrame().textRange().font().setSize(24);
        }
        for (Shape* step : steps)
            step->remove();
        EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), loss);
    }
}

// contentRoom() answers in twips, hence the conversion. The text ends at 210, yet the room goes on
// below 480. Once the parent page has a text at 460, the room has to end there, with five points
// of tolerance.
TEST_F(Layouts, haveTheRoomBelowAShortTextAsFarAsTheLogoOfTheDeck)
{
    Deck made = deck().slide(LayoutTitleOnly).textBox("Beans\rPeas").at(60, 150, 800, 60);
    EXPECT_GT(twipsToPoints(contentRoom(made.on(1)).bottom()), 480);
    made.on(1).parentPage()->shapes().addTextBox(60, 460, 100, 30)->textFrame().textRange().setText("Garden Ltd");
    EXPECT_LT(twipsToPoints(contentRoom(made.on(1)).bottom()), 465);
}

TEST_F(Layouts, areRefusedWhereWarningsLeaveTheirTrianglesOrPointsTheirNumbers)
{
    Deck made = deck().slide().textBox("The year").at(60, 40, 800, 60);
    made.lastShape().textFrame().textRange().font().setSize(40);
    Shape& warning = *made.on(1).shapes().addShape("triangle", 60, 150, 80, 80);
    warning.textFrame().textRange().setText("!");
    Shape& points = made.textBox("1. Sow\r2. Reap").at(200, 150, 400, 80).lastShape();
    const Arrangement before(made.on(1));
    // A new letter size alone counts as no loss, and lossAgainst() gives an empty word. This shows
    // that the answers below come from the numbers and the triangle.
    points.textFrame().textRange().font().setSize(24);
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "");
    points.textFrame().textRange().setText("Sow\rReap");
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "marks");
    // The numbers return before the triangle goes, so that the last answer is about the triangle
    // alone.
    points.textFrame().textRange().setText("1. Sow\r2. Reap");
    warning.remove();
    EXPECT_EQ(Arrangement(made.on(1)).lossAgainst(before).toStdString(), "places");
}
