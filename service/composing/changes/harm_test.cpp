/*
 * Checks on slides built by hand which changes count as harm: most tests hand a slide's state
 * before and after to one check and compare its answer with the expected one. laidOut and
 * withPictureAt supply the two halves of such a slide, painted lines and shapes, which are tied by
 * the ids text, picture and label. A painted line does not follow when a shape's box is moved, so
 * a test sets both where both matter. Many expectations hang on a few points of distance, so a
 * changed coordinate in the helpers can turn an answer.
 */
#include "service/composing/changes/harm.h"

#include "service/matching/fitting/textfit.h"
#include "service/package/geometry.h"
#include "service/package/theme.h"
#include "service/reading/reading.h"
#include "service/reading/slidecontent.h"

#include <QPainter>

#include <gtest/gtest.h>

namespace
{

// The ids run from 1 in the order in which withPictureAt adds the shapes, so the shape of an id is
// at shapes[id - 1]. Tests rely on this when they reach for shapes[0], [1] or [2].
constexpr int text = 1, picture = 2, label = 3;

// Lines of 20 points, one below the other.
PaintedSlide laidOut(const QStringList& lines, double top = 100, double indent = 0)
{
    PaintedSlide painted;
    for (const QString& line : lines) {
        // Read before the line is added, so the first line has nothing above it and stands at top
        // itself.
        const int above = painted.lines[text].size();
        painted.lines[text].append({{100 + indent * above, top + 20 * above, 200, 20}, line});
    }
    painted.lines[label].append({{100, 300, 80, 20}, "Label"});
    return painted;
}

// All three shapes get the same box, also the two texts. Tests in which the place of a text's own
// box matters set it afterwards.
SlideContent withPictureAt(const QRectF& box)
{
    SlideContent content;
    content.size = {960, 540};
    for (const int id : {text, picture, label}) {
        SlideShape shape;
        shape.id = id;
        shape.kind = id == picture ? SlideShape::Kind::Picture : SlideShape::Kind::Text;
        shape.box = box;
        content.shapes += shape;
    }
    return content;
}

} // namespace

// The formula begins at y = 140, just where two lines from 100 end, so they touch without
// overlapping. From 115 the second line reaches 155 and covers 15 points of it; going on to 118 is
// no new harm. From 268 it ends at 308 and runs into the label at 300, which harms both texts. The
// picture named far keeps clear of all lines, so that the remaining cases turn on the breaks and
// indents alone.
TEST(Harm, isWhatWordsNewlyTouchAndWhereTheyNewlyBreak)
{
    const QRectF formula(100, 140, 100, 20), far(500, 140, 100, 20);
    const QStringList two{"One line\r", "and another"};
    const struct {
        const char* what;
        PaintedSlide before, after;
        QRectF picture;
        QSet<int> harmed;
    } cases[] = {
        {"nothing", laidOut(two), laidOut(two), formula, {}},
        {"a line comes onto a formula", laidOut(two), laidOut(two, 115), formula, {text}},
        {"it lay there before", laidOut(two, 115), laidOut(two, 118), formula, {}},
        {"a line comes onto another text", laidOut(two), laidOut(two, 268), far, {text, label}},
        {"a word breaks", laidOut({"Create it"}), laidOut({"Crea", "te it"}), far, {text}},
        {"a sign is left alone", laidOut({"create() {"}), laidOut({"create() ", "{"}), far, {text}},
        {"a number breaks",
         laidOut({"It costs 1 920 000 € a year"}),
         laidOut({"It costs 1 920 ", "000 € a year"}),
         far,
         {text}},
        {"it leaves its unit", laidOut({"Up by 25 % since May"}), laidOut({"Up by 25 ", "% since May"}), far, {text}},
        {"it leaves its measure",
         laidOut({"Up to 265 m above the sea"}),
         laidOut({"Up to 265 ", "m above the sea"}),
         far,
         {text}},
        {"a measure breaks", laidOut({"Give it 20 mg/mL a day"}), laidOut({"Give it 20 mg/", "mL a day"}), far, {text}},
        {"brackets break", laidOut({"Pool (first stage)"}), laidOut({"Pool (first", "stage)"}), far, {text}},
        {"a line is left to a sign",
         laidOut({"Come to the ", "garden !"}),
         laidOut({"Come to ", "the garden ", "!"}),
         far,
         {text}},
        {"a line ends with a year", laidOut({"From 2024 costs grow"}), laidOut({"From 2024 ", "costs grow"}), far, {}},
        {"a label breaks at a hyphen", laidOut({"See Mid-May"}), laidOut({"See Mid-", "May"}), far, {text}},
        {"a headline does so in its first line",
         laidOut({"When the E-Car ", "burns"}),
         laidOut({"When the E-", "Car burns"}),
         far,
         {text}},
        {"a line ends between words", laidOut({"Create it"}), laidOut({"Create ", "it"}), far, {}},
        {"a line leaves one word alone",
         laidOut({"Sorting waste at home"}),
         laidOut({"Sorting waste at ", "home"}),
         far,
         {text}},
        {"a line that was centred below another",
         laidOut({"Lakes\r", "of the north"}, 100, 60),
         laidOut({"Lakes\r", "of the north"}),
         far,
         {}},
        {"a line that was set in by tabs",
         laidOut({"Lakes\v", "\tof the north"}, 100, 60),
         laidOut({"Lakes\v", "\tof the north"}),
         far,
         {text}},
        {"it was torn before", laidOut({"Crea", "te"}), laidOut({"Creat", "e"}), far, {}},
    };
    for (const auto& one : cases) {
        const SlideContent content = withPictureAt(one.picture);
        EXPECT_EQ(harmedTexts({content, one.before}, {content, one.after}, {}), one.harmed) << one.what;
    }
}

// Each typed line now wraps before its last word and leaves "the" alone on a line. The paragraph
// numbers tell which painted lines come from the same typed one: 0, 1, 2 before and 0, 0, 1, 1, 2
// after.
TEST(Harm, isRunningTextThatBreaksBeforeTheEndsOfLinesThatSomebodyHasTyped)
{
    // Needs a paragraph number for each line, as both lists are read by the same index.
    const auto laidOutIn = [](const QVector<int>& paragraphs, const QStringList& lines) {
        PaintedSlide painted = laidOut(lines);
        for (int i = 0; i < lines.size(); ++i)
            painted.lines[text][i].paragraph = paragraphs[i];
        return painted;
    };
    const SlideContent content = withPictureAt({500, 400, 100, 20});
    const PaintedSlide before =
        laidOutIn({0, 1, 2}, {"We water the beds before the\r", "sun is up and again when the\r", "day ends."});
    const PaintedSlide after = laidOutIn(
        {0, 0, 1, 1, 2}, {"We water the beds before ", "the\r", "sun is up and again when ", "the\r", "day ends."});
    EXPECT_EQ(harmedTexts({content, before}, {content, after}, {}), QSet<int>{text});
}

// What moves here is the box of the label, while all painted words stay. The box starts at y 100
// to 300: raised by 70 it reaches the dark band that ends at 60, and lowered by 150 it reaches the
// picture at 400. Widened by 250 to the left it starts at x = 150 and covers the words, which end
// at 300. The first case grows too, but to y 80 to 320, and meets none of them.
TEST(Harm, isWhatAFilledBoxOrAPictureNewlyHides)
{
    const PaintedSlide painted = laidOut({"One line"}); // above the label
    QImage bare(960, 540, QImage::Format_RGB32);
    bare.fill(Qt::white);
    // The painter is a temporary that ends with this statement, so nothing is still painting on
    // the image when it is read.
    QPainter(&bare).fillRect(0, 0, 960, 60, Qt::darkBlue);
    const QRectF own(400, 100, 300, 200);
    const struct {
        const char* what;
        QRectF box;
        bool isOpaque;
        QSet<int> harmed;
        SlideShape::Kind kind = SlideShape::Kind::Text;
    } cases[] = {
        {"nothing", own.adjusted(0, -20, 100, 20), true, {}},
        {"the band at the page's head", own.adjusted(0, -70, 0, 0), true, {label}},
        {"a picture", own.adjusted(0, 0, 0, 150), true, {label}},
        {"words", own.adjusted(-250, 0, 0, 0), true, {label}},
        {"only an outline", own.adjusted(0, -70, 0, 150), false, {}},
        {"a picture below another one", own.adjusted(0, 0, 0, 150), false, {label}, SlideShape::Kind::Picture},
    };
    for (const auto& one : cases) {
        SlideContent before = withPictureAt({400, 400, 200, 100});
        // Puts the text's own box around its painted words and away from the picture, whose box it
        // would share otherwise.
        before.shapes[0].box = {100, 100, 200, 20};
        before.shapes[2].box = own;
        before.shapes[2].isOpaque = one.isOpaque;
        before.shapes[2].kind = one.kind;
        SlideContent after = before;
        after.shapes[2].box = one.box;
        EXPECT_EQ(harmedTexts({before, painted}, {after, painted}, bare), one.harmed) << one.what;
    }
}

// The label's words move to y = 340, onto the picture from 335 to 375. That is harm while the
// label's box is see-through. Once the box is opaque it covers the picture, as it comes later in
// the list and spans y 200 to 400, and the words lie on their own ground.
TEST(Harm, isNothingThatTheWordsOwnBoxHides)
{
    SlideContent content = withPictureAt({90, 335, 100, 40});
    content.shapes[2].box = {50, 200, 300, 200};
    const PaintedSlide before = laidOut({"One line"});
    PaintedSlide after = before;
    after.lines[label].first().box.translate(0, 40); // onto the picture
    EXPECT_EQ(harmedTexts({content, before}, {content, after}, {}), QSet<int>{label});
    content.shapes[2].isOpaque = true;
    EXPECT_EQ(harmedTexts({content, before}, {content, after}, {}), QSet<int>());
}

// The words end at x = 300, ten points inside the circle's box, which starts at 290. With its
// centre at (340, 150) and a radius of 50, the circle at y = 120 reaches just to x = 300, so words
// from 100 to 120 pass the corner. Words from 140 to 160 meet its leftmost point at 290.
TEST(Harm, isWhatRunsIntoACircleButNotWhatPassesItsCorner)
{
    // The shape's node is a mere handle into this document, which must therefore outlive the
    // slides. The prefixes need no declaration, as pugixml does not check namespaces.
    pugi::xml_document circle;
    circle.load_string("<p:sp><p:spPr><a:prstGeom prst='ellipse'/></p:spPr></p:sp>");
    SlideContent content = withPictureAt({290, 100, 100, 100}); // ten points of the words lie in its box
    SlideShape& shape = content.shapes[1];
    shape.kind = SlideShape::Kind::Text;
    shape.isPainted = true;
    shape.node = circle.first_child();
    const PaintedSlide before = laidOut({"Boss"}, 60);
    EXPECT_EQ(harmedTexts({content, before}, {content, laidOut({"Boss"}, 100)}, {}), QSet<int>());
    EXPECT_EQ(harmedTexts({content, before}, {content, laidOut({"Boss"}, 140)}, {}), QSet<int>{text});
}

// The painted band runs from x = 90 to 170 and the words are centred on 130. A width of 70 takes
// them from 95 to 165, still inside; a width of 82 takes them from 89 to 171, one point over each
// edge. The box of the shape holds the words in all three layouts, so it is the painted picture
// that makes the difference.
TEST(Harm, isTheEdgeOfARingsSegmentThatALargerLabelReaches)
{
    pugi::xml_document segment;
    segment.load_string("<p:sp><p:spPr><a:prstGeom prst='blockArc'/></p:spPr></p:sp>");
    SlideContent content = withPictureAt({50, 50, 400, 400});
    SlideShape& shape = content.shapes[1];
    shape.kind = SlideShape::Kind::Text;
    shape.isPainted = true;
    shape.node = segment.first_child();
    const auto labelled = [](double width) {
        PaintedSlide painted;
        painted.lines[text].append({{130 - width / 2, 200, width, 20}, "Evening"});
        painted.picture = QImage(960, 540, QImage::Format_RGB32);
        painted.picture.fill(Qt::white);
        QPainter(&painted.picture).fillRect(90, 50, 80, 400, Qt::darkRed);
        return painted;
    };
    EXPECT_EQ(harmedTexts({content, labelled(60)}, {content, labelled(70)}, {}), QSet<int>());
    EXPECT_EQ(harmedTexts({content, labelled(60)}, {content, labelled(82)}, {}), QSet<int>{text});
}

// The art starts at (250, 130) and the words end at x = 300. From y = 105 they end at 125, above
// it; from 135 their last 50 points lie on it. The second colour is 12 steps lighter than the
// ground in each channel and counts as seen, the third is 9 steps lighter and does not.
TEST(Harm, isWhereWordsRunOntoThePagesArt)
{
    const SlideContent content = withPictureAt({500, 400, 100, 20});
    const PaintedSlide before = laidOut({"One line"}, 100);
    const std::pair<QColor, bool> pages[]{
        {{90, 170, 150}, true}, {{162, 172, 122}, true}, {{159, 169, 119}, false}}; // as light as the ground, and faint
    for (const auto& [art, isSeen] : pages) {
        QImage bare(960, 540, QImage::Format_RGB32);
        bare.fill(QColor(150, 160, 110));
        QPainter(&bare).fillRect(250, 130, 300, 200, art);
        EXPECT_EQ(harmedTexts({content, before}, {content, laidOut({"One line"}, 105)}, bare), QSet<int>());
        EXPECT_EQ(harmedTexts({content, before}, {content, laidOut({"One line"}, 135)}, bare),
                  isSeen ? QSet<int>{text} : QSet<int>());
    }
}

// The outline has the colour that counts as seen in the test above, but it is 2 points wide. It
// starts at y = 110 with the words and goes down 20 points for each line crossed. One crossed line
// of eight is let pass, six are harm.
TEST(Harm, isAFaintOutlineOnlyBelowMoreThanAFewOfManyLines)
{
    const SlideContent content = withPictureAt({500, 400, 100, 20});
    const QStringList lines{"One", "Two", "Three", "Four", "Five", "Six", "Seven", "Eight"};
    for (const int crossed : {1, 6}) {
        QImage bare(960, 540, QImage::Format_RGB32);
        bare.fill(QColor(150, 160, 110));
        QPainter(&bare).fillRect(250, 110, 2, 20 * crossed, QColor(162, 172, 122));
        EXPECT_EQ(harmedTexts({content, laidOut(lines, 300)}, {content, laidOut(lines, 110)}, bare),
                  crossed > 1 ? QSet<int>{text} : QSet<int>());
    }
}

// Between y = 100 and 120, where the words stand, the curve runs from about x = 225 to 227. Words
// 100 wide end at 200 and stay clear, although they grew; those 160 wide end at 260 and are
// crossed.
TEST(Harm, isAChartsCurveThatLargerWordsReach)
{
    SlideContent content = withPictureAt({50, 50, 600, 200});
    // The chart's box holds the words in each layout, so lying on the chart is not new and the
    // curve in the painted picture must decide.
    content.shapes[1].kind = SlideShape::Kind::Chart;
    const auto labelled = [&](double width) {
        PaintedSlide painted;
        painted.lines[text].append({{100, 100, width, 20}, "Peak"});
        painted.picture = QImage(960, 540, QImage::Format_RGB32);
        painted.picture.fill(Qt::white);
        QPainter(&painted.picture).drawLine(220, 50, 240, 250);
        return painted;
    };
    EXPECT_EQ(harmedTexts({content, labelled(80)}, {content, labelled(100)}, {}), QSet<int>());
    EXPECT_EQ(harmedTexts({content, labelled(80)}, {content, labelled(160)}, {}), QSet<int>{text});
}

// Lines are 20 high before. Where they are 30 high after, the letters have gained 1.5, so the rule
// about breaks without gain cannot answer and the case tests another one. The same break of "Dig
// the beds" is harm at 20 and none at 26, a gain of 1.3. Two of three amounts alone on their lines
// are over half and harm; two years among five lines are not.
TEST(Harm, isWhatBreaksThatStoodOnOneLine)
{
    // All lines share one place, as the cases differ in text and height alone.
    const auto linesAs = [](const QStringList& lines, double height = 20) {
        PaintedLines painted;
        for (const QString& line : lines)
            painted[text].append({{100, 100, 200, height}, line});
        return painted;
    };
    const struct {
        const char* what;
        PaintedLines before, after;
        bool breaks;
    } cases[] = {
        {"nothing", linesAs({"Dig the beds\r", "Sow"}), linesAs({"Dig the beds\r", "Sow"}), false},
        {"a path", linesAs({"See seeds/4.1-beans-2.1"}), linesAs({"See seeds/4.1-", "beans-2.1"}, 30), true},
        {"it did before", linesAs({"See seeds/4.1-", "beans-2.1"}), linesAs({"See ", "seeds/4.1-", "beans-2.1"}),
         false},
        {"an equation", linesAs({"NaOH → Na⁺ + OH⁻"}), linesAs({"NaOH → Na⁺ + ", "OH⁻"}, 30), true},
        {"a way through menus", linesAs({"Start → Settings → Network"}),
         linesAs({"Start → Settings → ", "Network"}, 30), false},
        {"a word with a hyphen", linesAs({"Grow well-known beans"}), linesAs({"Grow well-", "known beans"}, 30), false},
        {"two words with a stroke", linesAs({"Design/construction of beds"}),
         linesAs({"Design/", "construction of beds"}, 30), false},
        {"a line without any gain", linesAs({"Dig the beds"}), linesAs({"Dig the ", "beds"}), true},
        {"one for larger letters", linesAs({"Dig the beds"}), linesAs({"Dig the ", "beds"}, 26), false},
        {"amounts that leave what they are for", linesAs({"Beans: 12€\r", "Peas: 9\r", "Leeks: 30"}),
         linesAs({"Beans: ", "12€\r", "Peas: ", "9\r", "Leeks: 30"}, 30), true},
        {"sentences that end in a year", linesAs({"Sow in 2024\r", "Dig in 2025\r", "Water\r", "Weed\r", "Harvest"}),
         linesAs({"Sow in ", "2024\r", "Dig in ", "2025\r", "Water\r", "Weed\r", "Harvest"}, 30), false},
        {"one of several", linesAs({"Dig the beds\r", "Sow"}), linesAs({"Dig the ", "beds\r", "Sow"}), false},
    };
    for (const auto& one : cases)
        EXPECT_EQ(breaksLines(one.before, one.after), one.breaks) << one.what;
}

// With the label that laidOut adds, 4 lines become 7, more than 1.5 times as many. If the letters
// grow by half, the three lines of the text may need 4.5 and the label still 1. The limit is then
// 1.5 times 5.5, or 8.25, and 7 lines are within it.
TEST(Harm, isATextThatAPictureBesideItSqueezes)
{
    const PaintedLines before = laidOut({"Dig the beds and sow ", "beans\r", "Water them"}).lines;
    const QStringList narrow{"Dig the ", "beds and ", "sow ", "beans\r", "Water ", "them"};
    PaintedLines larger = laidOut(narrow).lines;
    for (PaintedLine& line : larger[text])
        line.box.setHeight(1.5 * line.box.height());
    EXPECT_TRUE(squeezesLines(before, laidOut(narrow).lines));
    EXPECT_FALSE(squeezesLines(before, larger));
}

// The passage joins the first two lines; the third stands on the slide but not in the passage.
// Where the first line is far shorter than the longest, it stays a paragraph of its own, even if
// the next begins with a small letter. Where it is the longest itself, both make one.
TEST(Harm, isNoneWhereLinesThatSomebodyHasEndedStayLines)
{
    const struct {
        QStringList lines;
        int expected;
    } cases[] = {
        {{"Beds", "Peas, beans", "All that grows in the shade"}, 2},
        {{"Beds", "and all that grows there", "All that grows in the shade"}, 2},
        {{"All that grows in a garden", "Peas, beans", "Beds"}, 1},
    };
    for (const auto& one : cases) {
        SlideContent content = withPictureAt({});
        for (const QString& words : one.lines) {
            SlideLine line;
            line.text = words;
            content.shapes[0].lines += line;
        }
        Passage joined;
        for (const int line : {0, 1})
            joined.parts += TextPart{0, line, 0, one.lines[line].size()};
        Reading reading;
        reading.items.resize(1);
        reading.items[0].detail = {joined};
        EXPECT_EQ(pointParagraphs(content, reading, 0).size(), one.expected) << one.lines[0].toStdString();
    }
}

// The first layout wraps the middle text but keeps the order, and the wrapped lines still count as
// one text. In the second, the first line has gone to the end and now stands below two that it
// stood above. Neighbouring lines touch at their edges, which still counts as one above the other.
TEST(Harm, isAnotherOrderOfLines)
{
    const PaintedLines before = laidOut({"Dig the beds\r", "Sow the beans\r", "Water them"}).lines;
    EXPECT_FALSE(turnsOrder(before, laidOut({"Dig the beds\r", "Sow the \n", "beans\r", "Water them"}).lines));
    EXPECT_TRUE(turnsOrder(before, laidOut({"Sow the beans\r", "Water them\r", "Dig the beds"}).lines));
}

// Three pairs stand level at x = 100 and 400. With the second column moved to (100, 200), none of
// them is level any more; moved to x = 500, all three still are.
TEST(Harm, isAComparisonWhoseColumnsStandBelowEachOther)
{
    const auto columnsAt = [](const QPointF& second) {
        PaintedLines lines;
        // No text contains another, not even the month and the year, so each row finds its own new
        // place.
        const QStringList now{"Nights in turns\r", "Sundays paid extra\r", "Plans for a month"},
            then{"Days in turns\r", "Sundays as all days\r", "Plans for a year"};
        for (int i = 0; i < now.size(); ++i) {
            lines[1].append({{100, 100 + 20.0 * i, 200, 20}, now[i]});
            lines[2].append({{second.x(), second.y() + 20.0 * i, 200, 20}, then[i]});
        }
        return lines;
    };
    const PaintedLines before = columnsAt({400, 100});
    EXPECT_TRUE(partsComparison(before, columnsAt({100, 200})));
    EXPECT_FALSE(partsComparison(before, columnsAt({500, 100})));
}

// The picture ends at y = 98 and the words start at 100. Ten points further down they are still
// below it. Then 400 points to the right their middle is at x = 600, past the picture's edge at
// 400, and they have left it. The two moves add up.
TEST(Harm, isACaptionThatLeavesItsPictureOrTable)
{
    for (const SlideShape::Kind kind : {SlideShape::Kind::Picture, SlideShape::Kind::Table}) {
        SlideContent content = withPictureAt({100, 60, 300, 38});
        content.shapes[1].kind = kind;
        const PaintedSlide before = laidOut({"The gate in May"});
        PaintedSlide after = before;
        after.lines[text].first().box.translate(0, 10);
        EXPECT_FALSE(leavesCaption({content, before}, {content, after}));
        after.lines[text].first().box.translate(400, 0);
        EXPECT_TRUE(leavesCaption({content, before}, {content, after}));
    }
}

// The frame ends at y = 30, 70 points above the words, and more than 2.5 of their lines, so they
// are no note of it at first. The painted bounds end at 90, which leaves a gap of 10, and the same
// move now counts.
TEST(Harm, isANoteThatLeavesATableHigherThanItsFrameSays)
{
    SlideContent content = withPictureAt({100, 20, 300, 10});
    content.shapes[1].kind = SlideShape::Kind::Table;
    PaintedSlide before = laidOut({"The gate in May"}), after = before;
    after.lines[text].first().box.translate(400, 0);
    EXPECT_FALSE(leavesCaption({content, before}, {content, after}));
    before.bounds[picture] = {100, 20, 300, 70};
    EXPECT_TRUE(leavesCaption({content, before}, {content, after}));
}

// The dot ends at x = 90, ten points before the words, and its middle at y = 110 lies within their
// height. When the words go down to 140 the dot is no longer beside them.
TEST(Harm, isAKeyWhoseDotsStayBehind)
{
    SlideContent content = withPictureAt({80, 105, 10, 10});
    content.shapes[1].kind = SlideShape::Kind::Text;
    content.shapes[1].isPainted = true;
    const PaintedSlide before = laidOut({"closed"});
    EXPECT_FALSE(leavesSign({content, before}, {content, before}));
    EXPECT_TRUE(leavesSign({content, before}, {content, laidOut({"closed"}, 140)}));

    SlideContent bare = content;
    bare.shapes.remove(1);
    EXPECT_FALSE(leavesSign({content, before}, {bare, before})) << "new marks may take its place";
    // The sign is now 30 high. That is not below 1.5 times the words' 20, the limit for a dot, but
    // is below 2.5 times, the limit for one with text. With its text it also counts as lost when
    // it is gone.
    content.shapes[1].box = {60, 95, 30, 30};
    content.shapes[1].lines.append(SlideLine{});
    content.shapes[1].lines.first().text = "@";
    EXPECT_TRUE(leavesSign({content, before}, {bare, before}));
}

// Figures 40 high are large beside the 20 of the other rows. At 38 they are above 0.8 of what they
// were, which is 32; at 22 both are below. The lines that repeat the figures in words are too low
// to count as figures.
TEST(Harm, isALargeFigureThatBecomesOneOfTheWords)
{
    const auto figuresOf = [](double height) {
        PaintedLines lines;
        for (const QString& figure : {"38 %", "3 474 km"}) {
            lines[1].append({{100, 100 + 80.0 * lines[1].size(), 200, height}, figure + '\r'});
            lines[2].append({{100, 150 + 80.0 * lines[2].size(), 200, 20}, "below " + figure + '\r'});
        }
        return lines;
    };
    EXPECT_FALSE(shrinksFigures(figuresOf(40), figuresOf(38)));
    EXPECT_TRUE(shrinksFigures(figuresOf(40), figuresOf(22)));
}

// The elbow runs along the top of its box at y = 120 and then down its right side at x = 450.
// Words from y = 110 to 130 are crossed by it. Those from 200 to 220 cross the left side of the
// box, where the elbow has no line.
TEST(Harm, isAnElbowThroughWordsAndASpeechBubbleThatPointsElsewhere)
{
    pugi::xml_document shapes;
    shapes.load_string("<all><p:cxnSp><p:spPr><a:prstGeom prst='bentConnector2'/></p:spPr></p:cxnSp><p:sp><p:spPr>"
                       "<a:prstGeom prst='wedgeRectCallout'/></p:spPr></p:sp></all>");
    SlideContent content = withPictureAt({150, 120, 300, 200});
    content.shapes[1].kind = SlideShape::Kind::Line; // to the right, then down
    content.shapes[1].node = shapes.first_child().first_child();
    EXPECT_EQ(harmedTexts({content, laidOut({"Above"}, 60)}, {content, laidOut({"Above"}, 110)}, {}), QSet<int>{text});
    EXPECT_EQ(harmedTexts({content, laidOut({"Above"}, 60)}, {content, laidOut({"Within"}, 200)}, {}), QSet<int>());

    SlideContent before = withPictureAt({300, 300, 200, 200});
    before.shapes[0].box = {100, 20, 200, 20};
    SlideShape& bubble = before.shapes[2];
    bubble.node = shapes.first_child().last_child();
    // The box grows about the same middle, (450, 270), to twice its width and height. The tip
    // keeps its place in proportion, so it ends twice as far from the middle and points at another
    // spot.
    bubble.box = {400, 230, 100, 80}; // its tip lies in the picture
    SlideContent after = before;
    after.shapes[2].box = {350, 190, 200, 160};
    const PaintedSlide painted = laidOut({"One line"}, 20);
    EXPECT_EQ(harmedTexts({before, painted}, {after, painted}, {}), QSet<int>{label});
    // Takes the boxes from before, which also gives the bubble its former size. Bubble and picture
    // move by the same distance, so the tip points at the same spot as before.
    for (SlideShape& shape : after.shapes)
        shape.box = before.shapes[shape.id - 1].box.translated(30, 20);
    EXPECT_EQ(harmedTexts({before, painted}, {after, painted}, {}), QSet<int>()) << "both have moved";
}

// The face or the gap makes a line one that must not wrap: Courier New, a run of spaces or a tab.
// The same words in Arial, or a single space after a colon, may wrap. Each case also compares the
// unbroken layout with itself, which must give false.
TEST(Harm, isALineOfCodeOrOfAColumnThatBreaks)
{
    const struct {
        const char *above, *below, *face;
        bool breaks;
    } cases[] = {{"tool -r ", "needs script", "Courier New", true},
                 {"tool -r ", "needs script", "Arial", false},
                 {"Seeds, cans   ", "£142", "Arial", true},
                 {"Seeds, cans\t", "142 €", "Arial", true},
                 {"Seeds, cans: ", "£142", "Arial", false}};
    for (const auto& one : cases) {
        SlideContent content = withPictureAt({});
        SlideLine line;
        line.text = QString(one.above) + one.below;
        line.face = one.face;
        content.shapes[0].lines = {line};
        const PaintedLines before = laidOut({line.text}).lines, after = laidOut({one.above, one.below}).lines;
        EXPECT_EQ(breaksRows(content, before, after), one.breaks) << one.above;
        EXPECT_FALSE(breaksRows(content, before, before));
    }
}

// On the white page the logo's white ground does not show; on the tinted one it stands out as a
// box. A logo without a ground shows nothing new, and a box with a grey outline was to be seen
// before.
TEST(Harm, isWhatATintedPageBringsToLight)
{
    pugi::xml_document tinted;
    tinted.load_string("<p:sp><p:spPr><a:solidFill><a:srgbClr val='E4EEF8'/></a:solidFill></p:spPr></p:sp>");
    const QRect logo(200, 100, 120, 60);
    const auto paint = [&](const QColor& page, const QColor& ground, const QColor& outline) {
        PaintedSlide painted;
        painted.picture = QImage(960, 540, QImage::Format_RGB32);
        // The page is painted first and the logo over it. A transparent ground or pen then paints
        // nothing and leaves the page's colour as it is.
        painted.picture.fill(page);
        QPainter painter(&painted.picture);
        painter.fillRect(logo, ground);
        painter.fillRect(grown(logo, -20), Qt::red);
        painter.setPen(outline);
        painter.drawRect(logo);
        return painted;
    };
    const SlideContent before = withPictureAt(logo);
    SlideContent after = before;
    SlideShape panel;
    panel.id = 50;
    panel.isPainted = true;
    panel.node = tinted.first_child();
    // Put first in the list, so that it lies below the logo, and reached again through first()
    // when the loop changes its box.
    after.shapes.prepend(panel);
    const QColor tint("#E4EEF8"), white(Qt::white);
    const struct {
        const char* what;
        QColor ground, outline;
        bool isBrought;
    } cases[] = {
        {"a logo's white ground", white, white, true},
        {"a logo without a ground", Qt::transparent, Qt::transparent, false},
        {"a white box with an outline", white, Qt::gray, false},
    };
    // Both boxes enclose the logo. The painted picture is tinted all over in either case, so just
    // the panel's box differs.
    for (const QRectF& box : {QRectF(0, 0, 960, 540), QRectF(150, 50, 250, 400)}) // also a card
        for (const auto& one : cases) {
            after.shapes.first().box = box;
            EXPECT_EQ(bringsToLight({before, paint(white, one.ground, one.outline)},
                                    {after, paint(tint, one.ground, one.outline)}, {}),
                      one.isBrought)
                << one.what;
        }
}
