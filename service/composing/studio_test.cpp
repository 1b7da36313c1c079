/*
 * Takes sample slides through the choice of designs and the composing, and checks what comes out.
 * A test usually edits a sample's XML, picks a design with offersFor, offerFor or firstThatFits,
 * lets composed or workOn finish the slide and reads the result again with readSlide. The nodes
 * readSlide hands out are handles into the slide's own XML, so setting something through them
 * changes the file, even a const one. A result to compare with must therefore be composed before
 * the edit. Some tests stop earlier and ask planSlide, areaForBody or roomForBody directly, the
 * latter two with a painting drawn by hand.
 */
#include "service/composing/composing_test.h"

#include "service/composing/page/ownlook.h"
#include "service/matching/fitting/measure.h"
#include "service/package/inheritance.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QPainter>

#include <csignal>

// Walks through the sample numbers from Cover to End in a wide and in a 4:3 deck. Enough offers
// isn't enough: they must differ in arrangement, and one in another look must really fit.
TEST_F(Composing, everyOrdinarySlideGetsGoodAndDifferentOffers)
{
    for (const QString talk : {"en-16x9-branded", "zh-4x3"})
        for (int number = Cover; number <= End; ++number) {
            // The trace names the talk and the number, since a failure inside the loops would
            // otherwise not tell which slide it came from.
            SCOPED_TRACE(talk.toStdString() + ' ' + std::to_string(number));
            const SlideFile file = sampleSlide(number, talk);
            const QVector<const Design*> offers = offersFor(file);
            ASSERT_GE(offers.size(), 6);
            QSet<QString> arrangements;
            for (const Design* design : offers.mid(0, 6))
                arrangements.insert(design->arrangement);
            // Six offers may repeat an arrangement, for example in several looks, but the first
            // six have to show at least three different ones.
            EXPECT_GE(arrangements.size(), 3);

            const Design* inOwnLook = firstThatFits(file, [](auto* design) { return design->own; });
            const Design* inAnother = firstThatFits(file, [](auto* design) { return !design->own; });
            // Only a cover may go without a fitting design in its own look. A fitting design in
            // another look is required for each slide.
            EXPECT_TRUE(inOwnLook || recognise(readSlide(file)).isCover());
            EXPECT_TRUE(inAnother);
            for (const Design* design : {inOwnLook, inAnother}) {
                if (!design) // a tidy cover can't be tidied
                    continue;
                SCOPED_TRACE(design->file.toStdString());
                const SlideFile result = composed(file, design);
                expectKept(file, result);
                // Tells the two kinds of design apart in both directions: one in the deck's own
                // look keeps the master it found, and one in another look must leave the slide
                // with a different master.
                EXPECT_EQ(result.master() == file.master(), design->own);
            }
        }
}

// Two text boxes side by side, one with one heading and the other with two, are a comparison.
// Running them together as three points would lose which side a point belongs to, so the first
// fitting design in the deck's own look has to be one that tidies.
TEST_F(Composing, twoSidesNeverBecomeOneList)
{
    SlideFile file = sampleSlide(ShortPoints);
    // The sample's list goes first, so that only the two sides added below are left as content
    // beside the title.
    file.shapeTree().remove_child(readSlide(file).shapes[1].node);
    // The box starts with its first line; each further line is a copy of the first paragraph,
    // whose words and weight are then overwritten. Lines under 8 characters become bold headings:
    // "Cash" has 4 and is bold, "It needs no power at all" has 24 and is plain.
    const auto add = [&](int id, double left, const QStringList& lines) {
        appendTextBox(file.shapeTree(), id, "Side", {left, 150, 300, 200}, {18}, lines.first());
        pugi::xml_node text = findShape(file.shapeTree(), id).child("p:txBody");
        for (int i = 0; i < lines.size(); ++i) {
            pugi::xml_node paragraph = i == 0 ? text.child("a:p") : text.append_copy(text.child("a:p"));
            paragraph.child("a:r").child("a:t").text() = lines[i].toUtf8().constData();
            set(paragraph.child("a:r").child("a:rPr"), "b", int(lines[i].size() < 8));
        }
    };
    add(101, 60, {"Cash", "It needs no power at all"});
    // Starts at 500, while the first side ends at 60 + 300 = 360, so a clear gap parts the two.
    // Both have the same top and height.
    add(102, 500, {"Card", "It is quick in each shop", "Phone", "It is always at hand"});
    const Design* first = firstThatFits(file, [](auto* one) { return one->own; });
    ASSERT_TRUE(first);
    EXPECT_TRUE(first->tidies());
}

// A lone, large picture with an outline leaves nothing to improve, so the first fitting design
// must be one that tidies, and it must not move the picture at all.
TEST_F(Composing, aSlideThatNeedsNothingIsOfferedInItsOwnLookFirst)
{
    const SlideFile file = sampleSlide(Photo);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.kind == Kind::Picture) {
            // The middle of this box is at 260 + 440 / 2 = 480 and 27 + 486 / 2 = 270. The same
            // numbers are expected again at the end.
            setBox(shape.node, {260, 27, 440, 486});
            pugi::xml_node outline = shape.node.child("p:spPr").append_child("a:ln");
            setFill(outline, "#000000");
            // The outline was appended behind whatever p:spPr already held, but the format
            // prescribes an order for the children there.
            putInOrder(outline);
        } else {
            // The shapes were gathered before the loop began, so taking nodes out of the tree
            // doesn't disturb the walk.
            shape.node.parent().remove_child(shape.node);
        }
    const Design* first = firstThatFits(file, [](auto*) { return true; });
    ASSERT_TRUE(first);
    EXPECT_TRUE(first->tidies());
    EXPECT_EQ(firstOf(composed(file, first), Kind::Picture).box, QRectF(260, 27, 440, 486));
}

// The list becomes two items: a bold point, and a second point with many lines one level below it.
// A split into columns must not leave a heading alone in a column.
TEST_F(Composing, columnsDontPartAHeadingFromItsText)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideLine> lines = readSlide(file).shapes[1].lines;
    set(lettersOf(lines.first().paragraph.child("a:r")), "b", 1);
    // From the third line on, everything goes one level down. This has to come before the copying
    // below, because the copies of the last line take their level from it.
    for (const SlideLine& line : lines.mid(2))
        set(line.paragraph.child("a:pPr"), "lvl", 1);
    for (int i = 0; i < 4; ++i)
        lines.last().paragraph.parent().append_copy(lines.last().paragraph);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    // What follows only means something if the lines are read as two items, so another reading
    // ends the test here.
    ASSERT_EQ(reading.items.size(), 2);
    Measure measure;
    int planned = 0;
    for (const Design& design : designs().all())
        if (design.holds == "list" && !design.own)
            if (const auto plan = planSlide(content, reading, design, stageOf(designs().themeOf(design)), measure)) {
                // Designs without a plan are passed over. The count keeps the test from succeeding
                // merely because not one design could be planned.
                ++planned;
                // A text in a list's place with a single paragraph would be a heading parted from
                // its lines, or a line parted from its heading. Texts in other roles may be that
                // short.
                for (const PlannedText& text : plan->texts)
                    EXPECT_TRUE(text.place.role != "list" || text.paragraphs.size() > 1) << design.file.toStdString();
            }
    EXPECT_GT(planned, 0);
}

// When the title stands on a coloured bar, the body may not reach beyond the bar's ends. The bar
// is known only from the painted picture.
TEST_F(Composing, theBodyIsNoWiderThanTheTitlesBar)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    // The painting is only 320 pixels wide, while the title's bounds below are given in the
    // slide's measure, so areaForBody has to convert between the two.
    PaintedSlide bare{QImage(320, 180, QImage::Format_RGB32), {}};
    bare.bounds.insert(idOf(content.shapes[reading.title.first().parts.first().shape].node), {200, 40, 300, 40});
    const auto areaWithBar = [&](int left) {
        bare.picture.fill(Qt::white);
        // The painter is a temporary that ends with this statement, so the bar is finished before
        // the picture is read. With left = 30 it is 320 - 60 = 260 pixels wide, with left = 0 it
        // fills the width.
        QPainter(&bare.picture).fillRect(left, 0, 320 - 2 * left, 60, Qt::darkBlue);
        return areaForBody(file, content, reading, bare);
    };
    EXPECT_GT(areaWithBar(0).width(), 0.85 * content.size.width());
    // The bar's 260 pixels and half a pixel for rounding, converted to the slide: at a width of
    // 960 that is 781.5. The bar across the full width above must allow more than 0.85 * 960 =
    // 816.
    EXPECT_LE(areaWithBar(30).width(), 260.5 / 320 * content.size.width());
}

// Art that hardly differs from the white page still bounds the body, if it runs across the page or
// covers its edge. A short line doesn't.
TEST_F(Composing, theBodyStaysBetweenFaintLinesAndEdgesOfThePage)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    // Painted at the slide's own size, so a pixel here is one unit of the slide and the rectangles
    // below can be compared with the room directly.
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    const QRect page = bare.picture.rect();
    // Starts from a white page each time, so art from an earlier call doesn't add up. An empty
    // rectangle paints nothing and gives the end on a bare page.
    const auto endWith = [&](const QRect& art) {
        bare.picture.fill(Qt::white);
        QPainter(&bare.picture).fillRect(art, QColor(246, 246, 246));
        return roomForBody(file, content, reading, bare).bottom();
    };
    const double usual = endWith({});
    // Six units above the usual end, so the art cuts into the room the body would otherwise take.
    // It must then end more than 8 units before the art, not just touch it.
    const int foot = int(usual) - 6;
    EXPECT_LT(endWith({40, foot, page.width() - 80, 1}), foot - 8);
    // The same place as the line before, but filled down to the page's lower edge: a pale foot
    // must count like a line.
    EXPECT_LT(endWith({0, foot, page.width(), page.height() - foot}), foot - 8);
    // A line over a fifth of the page is too short to part it, so the end stays exactly where it
    // was.
    EXPECT_EQ(endWith({40, foot, page.width() / 5, 1}), usual);
    const int head = int(roomForBody(file, content, reading, bare).top()) + 6;
    // Called for what it paints; the end it returns isn't needed. The pale panel reaches 6 units
    // below the usual top, which must then move to more than 8 units below the panel.
    endWith({0, 0, page.width(), head});
    EXPECT_GT(roomForBody(file, content, reading, bare).top(), head + 8) << "on the title's pale panel";
}

// Small spots scattered over the page must not cost the body any room, while large ones must. The
// two cases differ only in the size of the spots.
TEST_F(Composing, theBodyMayLieOnSpecksButNotOnOrnaments)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    const Reading reading = recognise(content);
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    // Seven spots stand 120 apart, and their heights are spread by the remainder: the first is at
    // 160 + 37 = 197, the seventh at 160 + 259 % 250 = 169. Size 0 paints nothing and gives the
    // room on a bare page.
    const auto roomWithSpots = [&](int size) {
        bare.picture.fill(Qt::white);
        for (int spot = 1; spot < 8; ++spot)
            QPainter(&bare.picture).fillRect(spot * 120, 160 + spot * 37 % 250, size, size, QColor(190, 190, 190));
        return roomForBody(file, content, reading, bare);
    };
    EXPECT_EQ(roomWithSpots(9), roomWithSpots(0));
    // Spots of 40 must take more than 30 percent of the room, where those of 9 change nothing at
    // all.
    EXPECT_LT(areaOf(roomWithSpots(40)), 0.7 * areaOf(roomWithSpots(0)));
}

// The added line begins at 640, right of the title's end at 560, and ends at 114, above the body's
// start at 150. It belongs to the head although it is marked as a body placeholder.
TEST_F(Composing, aLineAtTheOtherEndOfTheHeadStaysInAllLooks)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape title = readSlide(file).shapes.first(), body = bodyOf(file);
    setBox(title.node, {60, 30, 500, 50});
    setBox(body.node, {60, 150, 840, 330});
    pugi::xml_node line = appendTextBox(file.shapeTree(), 100, "Line", {640, 84, 260, 30}, {16}, "Garden club");
    appendMarkup(line.child("p:nvSpPr").child("p:nvPr"), R"(<p:ph type="body" idx="17"/>)");
    // The line must not be counted as one more item; the unchanged sample gives the number to
    // compare with.
    ASSERT_EQ(recognise(readSlide(file)).items.size(), recognise(readSlide(sampleSlide(ShortPoints))).items.size());
    // Looks at all offers rather than the first, since each look and arrangement has its own
    // places for what stands in the head.
    for (const Design* design : offersFor(file))
        EXPECT_TRUE(wordsOf(composed(file, design)).contains("Garden")) << design->look.toStdString();
}

static auto marksIn(const SlideFile& slide)
{
    // Kept in a variable because begin and end must come from the same list, and each call of
    // readSlide returns one of its own.
    const QVector<SlideShape> shapes = readSlide(slide).shapes;
    return std::count_if(shapes.begin(), shapes.end(), [](auto& shape) {
        return QString(identityOf(shape.node).attribute("name").value()).startsWith("Mark");
    });
}

// A point that already begins with "1. " would show two signs side by side if the design added its
// dot. One mark fewer is expected, so the other points keep theirs.
TEST_F(Composing, anItemWithItsOwnNumberGetsNoDot)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const Design* bands = offerFor(file, "Harbour", "bands");
    const auto before = marksIn(composed(file, bands));
    const pugi::xml_node words = descendants(readSlide(file).shapes[1].node, "a:t").front();
    words.text() = ("1. " + std::string(words.text().get())).c_str();
    EXPECT_EQ(marksIn(composed(file, bands)), before - 1);
}

// The counterpart to the test above: "1." followed by a letter is part of a version and not the
// point's number, so the number of marks must not change.
TEST_F(Composing, aDiscWithItsNumberStaysBesideWhatBeginsWithAVersion)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = readSlide(file).shapes[1];
    for (const SlideLine& line : list.lines)
        appendMarkup(line.paragraph.child("a:pPr"), R"(<a:buAutoNum type="arabicPeriod"/>)");
    const Design* steps = offerFor(file, "Slate", "steps");
    const auto before = marksIn(composed(file, steps));
    // Replaces the words of the second point only, after the count before was taken. The handles
    // in list are still valid, as composing gives a file of its own.
    descendants(list.lines[1].paragraph, "a:t").front().text() = "1.x 的旧安卓客户端";
    EXPECT_EQ(marksIn(composed(file, steps)), before);
}

// With no shape left there is nothing to arrange, and the list of offers must be empty rather than
// hold designs with empty places.
TEST_F(Composing, anEmptySlideGetsNoOffers)
{
    const SlideFile file = sampleSlide(ShortPoints);
    for (pugi::xml_node shape : shapesIn(file.shapeTree()))
        shape.parent().remove_child(shape);
    EXPECT_TRUE(offersFor(file).isEmpty());
}

// The same design is tried twice and only the picture's box changes. Enlarged to 840 by 480, the
// picture would have to shrink too much for the frame, and the work must be refused instead of
// done.
TEST_F(Composing, nothingGetsMuchSmallerThanTheUserHasIt)
{
    const SlideFile file = sampleSlide(Screenshot);
    const SlideShape picture = firstOf(file, Kind::Picture);
    const Design* framed = offerFor(file, "Grove", "framed");
    EXPECT_EQ(workOn(file, framed).outcome, Work::Done);
    setBox(picture.node, {60, 50, 840, 480});
    EXPECT_EQ(workOn(file, framed).outcome, Work::Refused);
}

TEST_F(Composing, lettersStayAsLargeInTheDecksOwnLook)
{
    // Letters of this size are large enough whatever they were before. The lower limit is 19 for
    // 20, while 24 and 28 may both go down to 22, as 0.95 times their size is more than that.
    constexpr double largeAnyway = 22;
    for (const double size : {20, 24, 28}) {
        const SlideFile file = sampleSlide(LongPoints);
        const SlideShape list = readSlide(file).shapes[1];
        // Sizes are written in hundredths of a point. A run without a:rPr gets one in front,
        // because it has to stand before the run's text.
        for (const pugi::xml_node paragraph : textBodyOf(list.node).children("a:p"))
            for (pugi::xml_node run : paragraph.children("a:r"))
                set(run.child("a:rPr") ? run.child("a:rPr") : run.prepend_child("a:rPr"), "sz", 100 * size);
        for (const Design* design : offersFor(file)) {
            if (!design->own || design->tidies())
                continue;
            // A refused design is no failure here: it is allowed to give up, but not to finish
            // with small letters. Texts of up to 20 characters and the title are left out of the
            // check.
            if (const Work work = workOn(file, design); work.outcome == Work::Done)
                for (const SlideShape& shape : readSlide(SlideFile::open(work.file).value()).shapes)
                    if (shape.hasText() && shape.placeholder != "title" && shape.text().size() > 20)
                        EXPECT_GE(shape.size(), std::min(largeAnyway, 0.95 * size))
                            << design->arrangement.toStdString();
        }
    }
}

// With six points at 32 points, rows may take the letters down to 26 but no further. Both a list
// of short points and one with a single longer point must hold to that.
TEST_F(Composing, largeLettersShrinkALittleForPanelsInTheDecksOwnLook)
{
    const SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node words = textBodyOf(readSlide(file).shapes[1].node);
    // Fills the list up to at least six paragraphs with copies of the first. The distance is
    // counted anew each time, as the list grows in the loop.
    while (std::distance(words.children("a:p").begin(), words.children("a:p").end()) < 6)
        words.append_copy(words.child("a:p"));
    for (const pugi::xml_node run : descendants(words, "a:r"))
        set(lettersOf(run), "sz", 3200);
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "rows"))).shapes)
        EXPECT_TRUE(!shape.hasText() || shape.size() >= 26);

    const pugi::xml_node longest = words.child("a:p").child("a:r").child("a:t"); // which needs a higher row
    // Five times the words, in the first paragraph only. The copies were made before and stay
    // short, so the rows need different heights.
    longest.text() = QString(longest.text().get()).append(' ').repeated(5).trimmed().toUtf8().constData();
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "rows"))).shapes)
        EXPECT_TRUE(!shape.hasText() || shape.size() >= 26);
}

// Rows have a usual end on the page, but large letters may push it down. The lowest edge of all
// shapes on the result tells where they end.
TEST_F(Composing, rowsEndLowerOnThePageRatherThanHaveSmallLetters)
{
    constexpr double usualEnd = 0.88; // of the page's height
    const SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node words = textBodyOf(readSlide(file).shapes[1].node);
    while (std::distance(words.children("a:p").begin(), words.children("a:p").end()) < 6)
        words.append_copy(words.child("a:p"));
    // The body's box is set on the slide, its layout and its master alike, so a place taken from
    // any of the three is the same. It ends at 132 + 300 = 432.
    for (const QString& page : {file.slide(), file.layout(), file.master()})
        for (const pugi::xml_node shape : shapesIn(file.root(page).child("p:cSld").child("p:spTree")))
            if (placeholderKind(shape) == "body")
                setBox(shape, {60, 132, 840, 300});
    // Sets all runs of the list again on each call, so the second size replaces the first and
    // nothing is left over from it.
    const auto endWith = [&](int size) {
        for (const pugi::xml_node run : descendants(words, "a:r"))
            set(lettersOf(run), "sz", 100 * size);
        double end = 0;
        for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "rows"))).shapes)
            end = std::max(end, shape.box.bottom() / file.size().height());
        return end;
    };
    EXPECT_LE(endWith(20), usualEnd + 0.01);
    EXPECT_GT(endWith(36), usualEnd + 0.02);
}

TEST_F(Composing, linesBehindATabStayIndentedInRows)
{
    const SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node words = textBodyOf(readSlide(file).shapes[1].node);
    const auto paragraphs = words.children("a:p");
    // The paragraphs are copied into a vector first. A walk over the live children would come to
    // each inserted line next, copy that one too and never end.
    for (const pugi::xml_node& point : std::vector<pugi::xml_node>(paragraphs.begin(), paragraphs.end())) {
        pugi::xml_node below = words.insert_copy_after(point, point);
        // The copy loses its own paragraph settings and gets margin 0, indent 0 and no bullet, so
        // the tab before its words is the only sign that it belongs below the point.
        below.remove_child("a:pPr");
        const pugi::xml_node plain = below.prepend_child("a:pPr");
        set(plain, "marL", 0);
        set(plain, "indent", 0);
        appendMarkup(plain, "<a:buNone/>");
        below.child("a:r").child("a:t").text() = "\tand what belongs to it";
    }
    const SlideFile result = composed(file, offerFor(file, "Plain", "rows"));
    const SlideShape row = shapeSaying(result, "A place to meet");
    // The tab has to become a real margin, more than 8 wider than the point's own, so that further
    // lines of a wrapped text are indented as well.
    EXPECT_GT(row.lines.last().margin, row.lines.first().margin + 8);
}

// Rows may enlarge running text, but it must stay clearly smaller than the headline. From 16 under
// a headline of 28 it has to land between 1.2 * 16 = 19.2 and 0.85 * 28 = 23.8.
TEST_F(Composing, runningTextStaysBelowTheSizeOfItsHeadline)
{
    const SlideFile file = sampleSlide(Prose);
    const QVector<SlideShape> before = readSlide(file).shapes;
    for (const pugi::xml_node run : descendants(before[0].node, "a:r"))
        set(lettersOf(run), "sz", 2800);
    for (const pugi::xml_node run : descendants(before[1].node, "a:r"))
        set(lettersOf(run), "sz", 1600);
    const SlideFile result = composed(file, offerFor(file, "Plain", "rows"));
    const double size = shapeSaying(result, "flour mill").size();
    EXPECT_GE(size, 1.2 * 16);
    EXPECT_LE(size, 0.85 * 28);
}

TEST_F(Composing, boldPointsStayBoldAbovePlainOnes)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QVector<SlideLine> points = readSlide(file).shapes[1].lines;
    for (const SlideLine& line : points)
        set(lettersOf(line.paragraph.child("a:r")), "b", 1);
    // The copy is taken after the points were made bold, so it has to be made plain again and put
    // one level down to become the line below the first point.
    pugi::xml_node below =
        points.first().paragraph.parent().insert_copy_after(points.first().paragraph, points.first().paragraph);
    set(below.child("a:pPr") ? below.child("a:pPr") : below.prepend_child("a:pPr"), "lvl", 1);
    set(lettersOf(below.child("a:r")), "b", 0);
    below.child("a:r").child("a:t").text() = "by hand";
    const SlideFile result = composed(file, offerFor(file, "Plain", "rows"));
    for (const SlideLine& line : points)
        EXPECT_TRUE(shapeSaying(result, line.text).lines.first().bold) << line.text.toStdString();
    EXPECT_FALSE(shapeSaying(result, "by hand").lines.last().bold);
}

// Here the user has made everything bold, so weight doesn't tell a point from what is below it.
// The long point keeps its bold letters and the lines below give theirs up.
TEST_F(Composing, longBoldPointsStandOutFromBoldOnesBelowThem)
{
    const SlideFile file = sampleSlide(Nested);
    const SlideShape list = readSlide(file).shapes[1];
    for (const pugi::xml_node run : descendants(list.node, "a:r"))
        set(lettersOf(run), "b", 1);
    const pugi::xml_node first = list.lines.first().paragraph.child("a:r").child("a:t");
    first.text() =
        "In spring all who have a bed come together on the first two Saturdays, whatever the weather is like";
    const SlideShape point = shapeSaying(composed(file, offerFor(file, "Plain", "rows")), "In spring all");
    EXPECT_TRUE(point.lines.first().bold);
    EXPECT_FALSE(point.lines.last().bold);
}

// On a dark page the headings are orange and the points white, the latter only through the list's
// own style for the second level. The points must get a plain colour, not the orange.
TEST_F(Composing, pointsDontTakeTheColourOfTheirHeading)
{
    const SlideFile file = sampleSlide(ShortPoints);
    appendMarkup(file.shapeTree().parent(), "<p:bg><p:bgPr><a:solidFill>" + colorMarkup("#202020") +
                                                "</a:solidFill><a:effectLst/></p:bgPr></p:bg>");
    // The background was appended at the end, but it has to stand before the shape tree, so it is
    // moved to the front.
    file.shapeTree().parent().prepend_move(file.shapeTree().parent().last_child());
    pugi::xml_node words = textBodyOf(readSlide(file).shapes[1].node);
    while (std::distance(words.children("a:p").begin(), words.children("a:p").end()) < 6)
        words.append_copy(words.child("a:p"));
    words.remove_child("a:lstStyle");
    appendMarkup(words, "<a:lstStyle><a:lvl2pPr><a:defRPr><a:solidFill>" + colorMarkup("#FFFFFF") +
                            "</a:solidFill></a:defRPr></a:lvl2pPr></a:lstStyle>");
    // The format wants the list style between a:bodyPr and the paragraphs, and appending has put
    // it behind them.
    words.insert_move_after(words.last_child(), words.child("a:bodyPr"));
    int number = 0;
    for (pugi::xml_node paragraph : words.children("a:p")) {
        // Paragraphs 0 and 3 become headings, the two after each of them points one level below.
        const bool isHeading = number++ % 3 == 0;
        for (const pugi::xml_node run : paragraph.children("a:r"))
            setFill(lettersOf(run), isHeading ? "#FF9020" : "");
        set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "lvl",
            isHeading ? 0 : 1);
    }
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "bands"))).shapes)
        for (const SlideLine& line : shape.lines)
            EXPECT_TRUE(line.level < 2 || isPlain(line.ink)) << line.ink.name().toStdString();
}

// Alone, a slide gets an offer in the deck's own look first. Once a neighbour's template is given,
// here a Grove one, that look leads, and with false as the third value no offer in the deck's own
// look may appear.
TEST_F(Composing, theNeighboursLookLeadsThenTheDecksOwn)
{
    const SlideFile file = sampleSlide(ShortPoints);
    EXPECT_TRUE(offersFor(file).first()->own);
    const Design* grove = offerFor(file, "Grove", "rows");
    const QVector<const Design*> offers = offersFor(file, {Feature::wholeSlide, {grove->templateId()}, false});
    EXPECT_EQ(offers.first()->look, "Grove");
    for (const Design* design : offers)
        EXPECT_FALSE(design->own || design->ordered) << design->file.toStdString();
}

TEST_F(Composing, theBodyKeepsClearOfTheMastersOrnaments)
{
    const SlideFile file = sampleSlide(ShortPoints, "en-16x9-branded");
    // Covers the right side from 700 to 960 over a height of 540. The box goes to the first shape
    // of the master, so the slide itself holds no trace of it.
    const QRectF panel(700, 0, 260, 540);
    setBox(shapesIn(file.root(file.master()).child("p:cSld").child("p:spTree")).front(), panel);
    for (const SlideShape& shape : readSlide(composed(file, offerFor(file, "Plain", "bands"))).shapes)
        if (!shape.unitType.isEmpty())
            EXPECT_FALSE(shape.box.intersects(panel));
}

// The title is small, stands at the very left and halfway down the page. The user's box and letter
// size must come back unchanged, and the shapes the design adds have to keep off it.
TEST_F(Composing, aTitleAtTheSlidesEdgeReturnsToItsPlace)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape title = readSlide(file).shapes.first();
    ASSERT_EQ(title.placeholder, "title");
    setBox(title.node, {0, 220, 120, 60});
    set(textBodyOf(title.node).child("a:bodyPr"), "lIns", 0);
    for (const pugi::xml_node letters : descendants(title.node, "a:rPr"))
        set(letters, "sz", 1100);
    const SlideFile result = composed(file, offerFor(file, "Plain", "bands"));
    const SlideShape after = shapeSaying(result, title.text());
    EXPECT_EQ(after.box, title.box);
    EXPECT_EQ(after.size(), title.size());
    // The title itself is left out by its id, as it would of course intersect its own box.
    for (const SlideShape& shape : readSlide(result).shapes)
        if (!shape.unitType.isEmpty() && shape.id != after.id)
            EXPECT_FALSE(shape.box.intersects(after.box)) << shape.text().toStdString();
}

// The second round starts from the result of the first, where the logo has already been carried
// over. It must neither get lost nor be added again.
TEST_F(Composing, theMastersLogoGoesAlongIntoANewLookOnce)
{
    for (const int number : {Section, ShortPoints}) {
        const SlideFile file = sampleSlide(number, "en-16x9-branded");
        const auto newLookFor = [](const SlideFile& slide) {
            const QVector<const Design*> offers = offersFor(slide);
            return *std::find_if(offers.begin(), offers.end(), [](auto* design) { return !design->own; });
        };
        const SlideFile once = composed(file, newLookFor(file));
        const SlideFile twice = composed(once, newLookFor(once));
        for (const SlideFile* result : {&once, &twice}) {
            ASSERT_EQ(logosOn(*result).size(), 1);
            const SlideShape logo = logosOn(*result).first();
            const pugi::xml_node blip = logo.node.child("p:blipFill").child("a:blip");
            // The picture is referred to by an id that counts only within the slide's own
            // relations. This makes sure that the id was carried over together with the picture's
            // bytes.
            EXPECT_FALSE(result->bytes(result->targetOf(result->slide(), blip.attribute("r:embed").value())).isEmpty());
            // The logo is square, so equal sides show that it wasn't stretched to fit its new
            // place.
            EXPECT_NEAR(logo.box.width(), logo.box.height(), 0.1);
            for (const SlideShape& shape : readSlide(*result).shapes)
                EXPECT_FALSE(shape.hasText() && shape.box.intersects(logo.box)) << shape.text().toStdString();
        }
    }
}

// Composing a composed slide again must replace the earlier design's ornaments and not lay new
// ones over them. Everything without text counts as an ornament here.
TEST_F(Composing, aDesignInTheDecksLookTakesThePlaceOfAnother)
{
    const auto ornamentsOn = [](const SlideFile& file) {
        const QVector<SlideShape> shapes = readSlide(file).shapes;
        return std::count_if(shapes.begin(), shapes.end(), [](auto& shape) { return !shape.hasText(); });
    };
    const SlideFile file = sampleSlide(ShortPoints);
    const Design* design = offerFor(file, "Plain", "rows");
    const SlideFile once = composed(file, design);
    EXPECT_GT(ornamentsOn(once), 0);
    EXPECT_EQ(ornamentsOn(composed(once, design)), ornamentsOn(once));

    const QVector<SlideShape> shapes = readSlide(once).shapes;
    const auto ornament = std::find_if(shapes.begin(), shapes.end(), [](auto& shape) { return !shape.hasText(); });
    // A copy of a real ornament, made flat and set at height 270 among the points. It is added to
    // once itself, which now has one ornament more than composing made.
    const pugi::xml_node rule = once.shapeTree().append_copy(ornament->node);
    frameOf(rule).child("a:off").attribute("y") = int(270 * emuPerPoint);
    frameOf(rule).child("a:ext").attribute("cy") = 0;
    // The added rule must go with the old design, so the count falls back by exactly one.
    EXPECT_EQ(ornamentsOn(composed(once, design)), ornamentsOn(once) - 1) << "a rule among points";
}

TEST_F(Composing, uprightSlidesGetOneColumn)
{
    // Raising only the height in the presentation makes the page upright, while the boxes on the
    // slide stay as they are for a 4:3 page. Columns side by side would then be too narrow.
    const SlideFile file = sampleSlide(LongPoints, "en-4x3");
    set(file.root(file.target("", "officeDocument")).child("p:sldSz"), "cy", emu(960));
    const QVector<const Design*> offers = offersFor(file);
    ASSERT_GE(offers.size(), 6);
    for (const Design* design : offers)
        EXPECT_EQ(design->columns, 1);
    const Design* design = firstThatFits(file, [](auto*) { return true; });
    ASSERT_TRUE(design);
    expectKept(file, composed(file, design));
}

TEST_F(Composing, linesInScriptsFromTheRightRunFromThere)
{
    const SlideFile file = sampleSlide(ShortPoints);
    // Three right-to-left texts and one left-to-right are dealt out in turn, so the direction has
    // to be decided line by line and not once for the slide.
    const char* const words[] = {"أهداف", "مكان", "طعام", "Made in C++."};
    int next = 0;
    for (pugi::xml_node text : descendants(file.shapeTree(), "a:t"))
        text.text() = words[next++ % 4];
    const SlideFile result = composed(file, offersFor(file).last());
    for (const SlideShape& shape : readSlide(result).shapes)
        for (const SlideLine& line : shape.lines)
            EXPECT_EQ(line.paragraph.child("a:pPr").attribute("rtl").as_bool(), line.text.isRightToLeft())
                << line.text.toStdString();
}

TEST_F(Composing, pointsInScriptsFromTheRightGetMirroredArrangements)
{
    const SlideFile file = sampleSlide(Nested);
    for (pugi::xml_node text : descendants(file.shapeTree(), "a:t"))
        text.text() = "أهداف المكان";
    // A design that tidies wouldn't do, as mirroring shows only where several items are newly
    // arranged.
    const Design* design = firstThatFits(file, [](auto* one) { return one->own && !one->tidies() && one->items > 1; });
    ASSERT_TRUE(design);
    const SlideFile result = composed(file, design);
    expectKept(file, result);
    // Looks at all preset forms on the slide, since a single one left unflipped would point or
    // lean against the reading direction.
    for (const pugi::xml_node form : descendants(result.shapeTree(), "a:prstGeom"))
        EXPECT_TRUE(form.parent().child("a:xfrm").attribute("flipH").as_bool());
}

// Marks the list in three ways: a bold red word in the first line, a formula in the second and
// letters as numbering. Each must outlive a design that sets the points anew.
TEST_F(Composing, whatTheUserHasMarkedStays)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape list = shapeSaying(file, "A place to meet");
    appendMarkup(list.lines[0].paragraph,
                 R"(<a:r><a:rPr b="1"><a:solidFill><a:srgbClr val="C00000"/></a:solidFill></a:rPr>)"
                 "<a:t> now</a:t></a:r>");
    appendMarkup(list.lines[1].paragraph, "<a14:m><m:oMath><m:r><m:t>x=1</m:t></m:r></m:oMath></a14:m>");
    for (const SlideLine& line : list.lines)
        appendMarkup(line.paragraph.child("a:pPr"), R"(<a:buAutoNum type="alphaUcPeriod"/>)");
    for (const Design* design : offersFor(file))
        EXPECT_NE(design->arrangement, "arrows") << "letters name choices";

    const SlideFile result = composed(file, offerFor(file, "Slate", "steps"));
    const pugi::xml_node now = shapeSaying(result, "now").lines[0].paragraph.last_child().child("a:rPr");
    EXPECT_TRUE(now.attribute("b").as_bool());
    EXPECT_EQ(Theme(result).fillIn(now), QColor("#C00000"));
    // The formula's element is an extension to the format, so its shape has to sit in an
    // mc:Choice, where programs that don't know it can pass over it.
    EXPECT_TRUE(result.shapeTree().select_node("mc:AlternateContent/mc:Choice//a14:m"));
    // The design shows the numbering itself, so the third point's letter must have become text of
    // its own.
    EXPECT_TRUE(wordsOf(result).contains("C"));
}

// Bold and coloured as a whole, so nothing in its own text tells that it is marked.
TEST_F(Composing, aMarkedLineStaysMarkedInTheDecksOwnLook)
{
    const SlideFile file = sampleSlide(LongPoints);
    const SlideShape list = readSlide(file).shapes[1];
    // One level down and marked in all its runs, the last line can be told from its neighbours
    // only by comparing it with them.
    pugi::xml_node last = list.lines.last().paragraph;
    set(last.child("a:pPr") ? last.child("a:pPr") : last.prepend_child("a:pPr"), "lvl", 1);
    for (const pugi::xml_node run : last.children("a:r")) {
        set(lettersOf(run), "b", 1);
        setFill(lettersOf(run), "#C00000");
    }
    const QString words = list.lines.last().text.left(12);
    const Design* card = firstThatFits(file, [](auto* design) { return design->own && !design->tidies(); });
    ASSERT_TRUE(card);
    const SlideFile result = composed(file, card);
    // The shape may hold other lines too, which need not be marked, so only the line with the
    // remembered beginning is checked.
    for (const SlideLine& line : shapeSaying(result, words).lines)
        if (line.text.contains(words)) {
            EXPECT_TRUE(line.bold);
            EXPECT_EQ(line.ink, QColor("#C00000"));
        }
}

TEST_F(Composing, effectsPassToTheShapesThatTookTheirText)
{
    const SlideFile file = sampleSlide(ShortPoints);
    // Builds one click effect for one paragraph of a shape. Each call takes three ids from a step
    // of four, 14 to 16 first and then 18 to 20, so they never meet each other or the root's 1.
    const auto click = [id = 10](int shape, int paragraph) mutable {
        id += 4;
        return QString(
                   R"(<p:par><p:cTn id="%1"><p:childTnLst><p:par><p:cTn id="%2" presetClass="entr" grpId="0" )"
                   R"(nodeType="clickEffect"><p:childTnLst><p:set><p:cBhvr><p:cTn id="%3"/><p:tgtEl><p:spTgt spid="%4">)"
                   R"(<p:txEl><p:pRg st="%5" end="%5"/></p:txEl></p:spTgt></p:tgtEl></p:cBhvr></p:set></p:childTnLst>)"
                   "</p:cTn></p:par></p:childTnLst></p:cTn></p:par>")
            .arg(id)
            .arg(id + 1)
            .arg(id + 2)
            .arg(shape)
            .arg(paragraph);
    };
    const int list = shapeSaying(file, "A place to meet").id;
    QString clicks;
    // The lambda changes its own counter, which the const original can't do, so a copy is called.
    auto next = click;
    // Shape 999 doesn't exist on the slide. Its effect has to vanish, which leaves two of the
    // three clicks.
    for (const auto& [shape, paragraph] : {std::pair(list, 1), {999, 0}, {list, 2}})
        clicks += next(shape, paragraph);
    appendMarkup(file.root(file.slide()), "<p:timing><p:tnLst><p:par><p:cTn id=\"1\"><p:childTnLst>" + clicks +
                                              "</p:childTnLst></p:cTn></p:par></p:tnLst></p:timing>");

    const SlideFile result = composed(file, offerFor(file, "Plain", "cards"));
    const pugi::xml_node timing = result.root(result.slide()).child("p:timing");
    const pugi::xpath_node_set first = timing.select_nodes(".//p:cTn[@nodeType='clickEffect']//p:spTgt");
    ASSERT_EQ(first.size(), 2u);
    EXPECT_EQ(first.first().node().attribute("spid").as_int(), shapeSaying(result, "A place to meet").id);
    EXPECT_TRUE(timing.select_node(".//p:cTn[@nodeType='withEffect']")) << "its card comes with it";
    // Ids of time nodes must be unique. Effects added for the cards need new ones, and a set
    // smaller than the number of nodes would show a repeated id.
    QSet<int> ids;
    for (const pugi::xml_node node : descendants(timing, "p:cTn"))
        ids.insert(node.attribute("id").as_int());
    EXPECT_EQ(size_t(ids.size()), descendants(timing, "p:cTn").size());
    // No effect may point to a shape that went away when its text moved, nor to the missing 999.
    for (const pugi::xml_node target : descendants(timing, "p:spTgt"))
        EXPECT_TRUE(findShape(result.shapeTree(), target.attribute("spid").as_int()));
}

// Only the hue must match the logo's yellow, within 2 degrees. Its lightness may change, because
// the accent also has to be readable on the background.
TEST_F(Composing, aLogosColoursReplaceTheLooks)
{
    const SlideFile file = sampleSlide(ShortPoints);
    Order order;
    order.colors = QStringList{"#FFD000"};
    const Theme theme(composed(file, offerFor(file, "Harbour", "tiles"), order));
    EXPECT_NEAR(theme.color("accent1").hslHue(), QColor("#FFD000").hslHue(), 2);
    EXPECT_GE(contrast(theme.color("accent1"), theme.color("bg1")), readableContrast);
}

TEST_F(Composing, featuresHaveOffersOfTheirOwn)
{
    QImage object(200, 300, QImage::Format_ARGB32);
    object.fill(Qt::darkGreen);
    QBuffer png;
    object.save(&png, "PNG");
    for (const auto& [number, feature] : {std::pair(Table, Feature::table),
                                          {ShortPoints, Feature::diagram},
                                          {LongPoints, Feature::diagram},
                                          {Photo, Feature::cutout}}) {
        SCOPED_TRACE(feature.toStdString());
        const SlideFile file = sampleSlide(number);
        const QVector<const Design*> offers = offersFor(file, {feature, {}});
        ASSERT_GE(offers.size(), 4);
        Order order;
        // The cutout is filed under the id of the picture it stands for, which is how the
        // composing can find it for the Photo slide.
        order.cutouts[firstOf(file, Kind::Picture).id] = png.data();
        expectKept(file, composed(file, offers.first(), order));
    }
    EXPECT_TRUE(offersFor(sampleSlide(Chart), {Feature::table, {}}).isEmpty());
}

// The first composing makes sure that painters are running. After they are killed, the next one
// must still be done and not fail because of its lost helpers.
TEST_F(Composing, goesOnWhenThePaintersAreKilled)
{
    const SlideFile file = sampleSlide(Section);
    const Design* design = offersFor(file).first();
    painters.prepare();
    EXPECT_EQ(workOn(file, design).outcome, Work::Done);

    // Linux lists here the children started by one thread. The process id names the main thread,
    // whose children are wanted.
    QFile children(QString("/proc/self/task/%1/children").arg(QCoreApplication::applicationPid()));
    if (!children.open(QIODevice::ReadOnly))
        GTEST_SKIP() << "this system doesn't tell a process its children";
    // An empty list still gives one empty piece, which reads as 0, and kill with 0 would hit the
    // test's own process group. Hence only ids above 0 are used.
    for (const QByteArray& id : children.readAll().simplified().split(' '))
        if (id.toInt() > 0)
            kill(id.toInt(), SIGKILL);
    EXPECT_EQ(workOn(file, design).outcome, Work::Done);
}
