/*
 * Checks what tidying makes of drawings that have room to grow: that they use it, and that lines,
 * captions and arrows stay with what they belong to. Each test builds a slide from shapes with
 * fixed ids, has it tidied, opens the result and looks shapes up by id again. Expectations are
 * bounds, ratios and tolerances rather than exact places, so they leave the tidying free to choose
 * its scale. Except in the last test, the outcome is asserted before the result is opened.
 */
#include "service/composing/tidying/growth/drawn_test.h"

namespace
{

// As wide as the page, and low: a circle above three boxes, which are a group drawn at twice its size. A foot hangs
// below the second.
SlideFile lowTree()
{
    SlideFile file = pageWithHeadline();
    const QSizeF page = file.size();
    // The drawing reaches from 0.06 to 0.06 + 2 * 0.32 + 0.24 = 0.94 of the width, so there is
    // next to no room sideways.
    const double left = 0.06 * page.width(), wide = 0.24 * page.width(), step = 0.32 * page.width();
    const double top = 0.28 * page.height(), row = top + 90, middle = left + step + wide / 2;
    const QRectF boxes(left, row, 2 * step + wide, 30);
    QString members;
    // Written in the group's own measure, where 60 is 30 on the page. A box read without its group
    // would come out twice as large, and the joints below would not fit.
    for (int i = 0; i < 3; ++i)
        members += form(102 + i, "rect", {2 * i * step, 0, 2 * wide, 60}, "Step");
    pugi::xml_node tree = file.shapeTree();
    appendMarkup(tree, form(101, "ellipse", {middle - 20, top, 40, 40}, "A") +
                           form(130, "trapezoid", {middle - 30, row + 30, 60, 20}, "") +
                           line(110, {middle, top + 40}, {middle, row}) + group(120, boxes, 2 * boxes.size(), members) +
                           line(111, {left + wide, row + 15}, {left + step, row + 15}));
    return SlideFile::open(file.save()).value();
}

} // namespace

TEST(LowDrawings, growInHeightAloneAndStayJoined)
{
    const SlideFile file = lowTree();
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const SlideContent before = readSlide(file), after = readSlide(result);
    // Works on content that is already read, so neither slide is read anew for each look. An id
    // that is gone gives an empty box, on which the check for growth fails.
    const auto boxIn = [](const SlideContent& content, int id) {
        const auto found = std::find_if(content.shapes.begin(), content.shapes.end(),
                                        [&](const SlideShape& shape) { return idOf(shape.node) == id; });
        return found == content.shapes.end() ? QRectF() : found->box;
    };
    const QRectF circle = boxIn(after, 101), first = boxIn(after, 102), second = boxIn(after, 103);
    EXPECT_GT(first.height(), 1.15 * boxIn(before, 102).height());
    EXPECT_GT(second.top() - circle.top(), 1.15 * (boxIn(before, 103).top() - boxIn(before, 101).top()));
    EXPECT_NEAR(circle.width(), circle.height(), 0.1);
    EXPECT_NEAR(boxIn(after, 110).top(), circle.bottom(), 0.5);
    EXPECT_NEAR(boxIn(after, 110).bottom(), second.top(), 0.5);
    EXPECT_NEAR(boxIn(after, 130).top(), second.bottom(), 0.5);
    EXPECT_NEAR(boxIn(after, 111).left(), first.right(), 0.6);
    EXPECT_NEAR(boxIn(after, 111).right(), second.left(), 0.6);
    EXPECT_NEAR(boxIn(after, 111).center().y(), first.center().y(), 0.6);
}

// Four boxes span 0.03 to 0.97 of the width, with a fifth centred above them. Whatever room is
// found, the fifth must keep its centre within a point of the page's middle.
TEST(LowDrawings, asWideAsThePageStayInItsMiddle)
{
    const QSizeF page = pageWithHeadline().size();
    const double wide = 0.22 * page.width(), step = 0.24 * page.width(), top = 0.28 * page.height();
    const double middle = page.width() / 2;
    QString drawing = form(101, "rect", {middle - wide / 2, top, wide, 40}, "Ann Lee");
    for (int i = 0; i < 4; ++i) {
        const double own = middle + (i - 1.5) * step;
        // An unmirrored line runs from the top left of its box to the bottom right. Those to boxes
        // on the left are mirrored, so that they too start below the upper box and lead outwards.
        drawing += form(102 + i, "rect", {own - wide / 2, top + 80, wide, 40}, "Children and schools") +
                   line(110 + i, {std::min(own, middle), top + 40}, {std::max(own, middle), top + 80})
                       .replace("<a:xfrm>", own < middle ? "<a:xfrm flipH=\"1\">" : "<a:xfrm>");
    }
    const Work work = tidiedInPlace(pageWith(drawing));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(boxIn(result, 101).center().x(), middle, 1);
}

TEST(LowDrawings, keepRemarksOffTheCurveThatTheyExplain)
{
    const auto rising = [](int id, const QRectF& box) {
        return line(id, box.topLeft(), box.bottomRight()).replace("<a:xfrm>", "<a:xfrm flipV=\"1\">");
    };
    const SlideFile file = pageWith(
        line(101, {223, 439}, {871, 439}) + line(102, {223, 151}, {223, 439}) + line(103, {230, 331}, {359, 356}) +
        line(104, {360, 356}, {424, 392}) + rising(105, {424, 324, 100, 68}) + rising(106, {525, 198, 165, 126}) +
        line(107, {691, 198}, {835, 230}) + form(201, "rect", {259, 241, 129, 51}, "Night: water dries off") +
        form(202, "rect", {457, 378, 140, 46}, "7:30 foragers leave, -0.6 kg") +
        form(203, "rect", {460, 190, 133, 50}, "Nectar comes in, +3 kg") +
        form(204, "rect", {716, 298, 136, 50}, "All at home, drying again") + line(111, {414, 381}, {457, 395}) +
        line(112, {554, 241}, {590, 269}));
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const QRectF curve = boxIn(result, 105), remark = boxIn(result, 202);
    // The box of a mirrored line does not tell which way it slopes, so the way is laid from bottom
    // left to top right here. About fifty points along it are tried.
    const QLineF way(curve.bottomLeft(), curve.topRight());
    for (double share = 0; share <= 1; share += 0.02)
        EXPECT_FALSE(remark.contains(way.pointAt(share)));
}

// The two rows start 90 points apart and must come to more than 117. A figure and its caption
// start 36 apart and must stay below 43.2. So the height gained has to go between the rows, not
// between a figure and its own words.
TEST(LowDrawings, keepCaptionsRightBelowTheirFigures)
{
    constexpr int rule = 100, figure = 110, caption = 120;
    SlideFile file = pageWithHeadline();
    const QSizeF page = file.size();
    pugi::xml_node tree = file.shapeTree();
    for (int i = 0; i < 4; ++i) {
        // i % 2 is the column and i / 2 the row, so rule and rule + 2 name the lines above each
        // other in the first column.
        const double left = (0.06 + 0.46 * (i % 2)) * page.width(), wide = 0.42 * page.width();
        const double top = 0.28 * page.height() + 90 * (i / 2);
        appendMarkup(tree, line(rule + i, {left, top}, {left + wide, top}));
        appendTextBox(tree, figure + i, "Figure", {left, top + 6, wide, 40}, {26}, "6,200");
        appendTextBox(tree, caption + i, "Caption", {left, top + 42, wide, 26}, {14}, "left over each year");
    }
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const auto between = [](const SlideFile& slide, int one, int other) {
        return boxIn(slide, other).top() - boxIn(slide, one).top();
    };
    EXPECT_GT(between(result, rule, rule + 2), 1.3 * between(file, rule, rule + 2));
    EXPECT_LT(between(result, figure, caption), 1.2 * between(file, figure, caption));
}

// The row already spans 0.05 to 0.95 of the width, while there is height to spare. One word to a
// box gains little from height alone, so boxes of 80 points must stay under 90 instead of filling
// the room because it is there.
TEST(LowDrawings, growNoHigherThanTheirWordsAsk)
{
    constexpr int box = 100;
    SlideFile file = pageWithHeadline();
    const QSizeF page = file.size();
    for (int i = 0; i < 4; ++i)
        setFill(appendTextBox(file.shapeTree(), box + i, "Box",
                              {(0.05 + 0.235 * i) * page.width(), 0.4 * page.height(), 0.195 * page.width(), 80},
                              {30, "bg1", "ctr", "ctr"}, "Greenhouse")
                    .child("p:spPr"),
                "accent1");
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_LT(boxIn(SlideFile::open(work.file).value(), box).height(), 90);
}

// The bar belongs to the layout, not to the slide, and must bound the drawing all the same. It
// begins 90 points below the lowest box with words, so that box has to come down by more than 20
// points, but by no more than 78, which leaves the 12 asked for.
TEST(LowDrawings, keepAwayFromTheBarAtThePagesFoot)
{
    constexpr double least = 12; // points
    const SlideFile file = lowTree();
    // Counts painted shapes with words only, so the empty trapezoid is left out, although it hangs
    // 20 points lower than the boxes.
    const auto foot = [](const SlideFile& slide) {
        double lowest = 0;
        for (const SlideShape& shape : readSlide(slide).shapes)
            if (shape.isPainted && shape.hasText())
                lowest = std::max(lowest, shape.box.bottom());
        return lowest;
    };
    const double top = foot(file) + 90;
    const pugi::xml_node bar = appendTextBox(file.root(file.layout()).child("p:cSld").child("p:spTree"), 900, "Bar",
                                             {0, top, file.size().width(), file.size().height() - top}, {}, "");
    setFill(bar.child("p:spPr"), "#303030");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const double now = foot(SlideFile::open(work.file).value());
    EXPECT_GT(now, foot(file) + 20);
    EXPECT_LE(now, top - least);
}

// The last box is 0.6 times as high as wide, the others 0.33. By the rule in
// Stretcher::scalesIn(), the highest lets height gain 0.75 / 0.6 = 1.25 times as much as width,
// the middle one 0.7 / 0.33 = 2.1 times. The lesser holds and puts the last box at 0.75, below the
// 0.8 asked here.
TEST(LowDrawings, letNoBoxOfARowTowerOverTheOthers)
{
    const QSizeF page = pageWithHeadline().size();
    const double wide = 0.2 * page.width(), middle = 0.5 * page.height();
    QString row;
    for (int i = 0; i < 4; ++i) {
        const double high = (i == 3 ? 0.6 : 0.33) * wide, left = 0.05 * page.width() + i * 1.16 * wide;
        row += form(101 + i, "roundRect", {left, middle - high / 2, wide, high}, "Step");
        if (i > 0)
            row += line(110 + i, {left - 0.16 * wide, middle}, {left, middle});
    }
    const Work work = tidiedInPlace(pageWith(row));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const QRectF last = boxIn(SlideFile::open(work.file).value(), 104);
    EXPECT_LT(last.height(), 0.8 * last.width());
}

// The marks stand 240 and 210 points apart, so setting the boxes out in even steps would take them
// off their marks. Each box must stay centred over its own mark within a point, and its stem must
// still reach from the box's lower edge to the mark's top.
TEST(Timelines, keepEachBoxAtItsMark)
{
    constexpr double axis = 330, mark = 10, high = 80;
    const double places[] = {150, 390, 600};
    QString drawing = line(100, {60, axis}, {900, axis});
    for (int i = 0; i < 3; ++i) {
        // The second box sits 5 points lower than its neighbours, and afterwards the first two
        // must be level within 0.5. Its stem is 5 points shorter, so levelling the box means
        // changing the stem's length as well.
        const double top = 180 + (i == 1 ? 5 : 0);
        drawing += form(101 + i, "rect", {places[i] - 60, top, 120, high}, "Year") +
                   line(111 + i, {places[i], axis - mark}, {places[i], axis + mark}) +
                   line(121 + i, {places[i], top + high}, {places[i], axis - mark});
    }
    const Work work = tidiedInPlace(pageWith(drawing));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_NEAR(boxIn(result, 101).top(), boxIn(result, 102).top(), 0.5);
    for (int i = 0; i < 3; ++i) {
        const QRectF box = boxIn(result, 101 + i), tick = boxIn(result, 111 + i), stem = boxIn(result, 121 + i);
        EXPECT_NEAR(box.center().x(), tick.center().x(), 1) << i;
        EXPECT_NEAR(stem.center().x(), tick.center().x(), 1) << i;
        EXPECT_NEAR(stem.top(), box.bottom(), 1) << i;
        EXPECT_NEAR(stem.bottom(), tick.top(), 1) << i;
    }
}

// Boxes 120 wide stand 70 apart and must come out wider than 126. The ends of the lines have to
// move with the edges, so a line that kept its old ends would fail by more than the point allowed.
TEST(Flows, letBoxesGrowWhileTheLinesBetweenThemStayOnTheirEdges)
{
    const QSizeF page = pageWithHeadline().size();
    const double left = 0.06 * page.width(), wide = 0.88 * page.width();
    const double top = 0.28 * page.height(), high = 0.32 * page.height();
    const QSizeF box(120, 52);
    QString drawing;
    for (int i = 0; i < 2; ++i)
        drawing += form(90 + i, "rect", {left, top + i * high, wide, high - 2}, "").replace("accent1", "bg2");
    // The remainder is taken before the product, so even boxes lie in the upper band and odd ones
    // in the lower.
    const auto place = [&](int i) {
        return QRectF(QPointF(left + 130 + i * 190, top + i % 2 * high + (high - box.height()) / 2), box);
    };
    for (int i = 0; i < 4; ++i)
        drawing += form(101 + i, "roundRect", place(i), "Look at what the other scanner says, then pack");
    // Only 0 with 1 and 2 with 3 are joined. The ids skip 111, so that 110 + first finds the line
    // of each pair in the checks.
    drawing += line(110, {place(0).right(), place(0).center().y()}, {place(1).left(), place(1).center().y()}) +
               line(112, {place(2).right(), place(2).center().y()}, {place(3).left(), place(3).center().y()});
    const Work work = tidiedInPlace(pageWith(drawing));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    for (const int first : {0, 2}) {
        const QRectF from = boxIn(result, 101 + first), to = boxIn(result, 102 + first);
        EXPECT_GT(from.width(), 1.05 * box.width());
        EXPECT_NEAR(boxIn(result, 110 + first).left(), from.right(), 1);
        EXPECT_NEAR(boxIn(result, 110 + first).right(), to.left(), 1);
    }
}

// The layers end at 330, the arrows run from 334 to 378 and the remarks begin at 380. Layers that
// grow to the right press on the arrows, which must still keep more than half of their 44 points.
TEST(Layers, growTowardsTheirRemarksWhileTheArrowsBetweenThemStayInSight)
{
    constexpr int layer = 101, arrow = 110, remark = 120;
    constexpr double wide = 270, length = 44;
    const double edges[] = {125, 151, 213, 318, 398, 468};
    QString drawing;
    // Neighbouring layers share an edge, so five of them need six values. Sizes in the markup are
    // hundredths of a point, and the letters get 20 points here instead of 12.
    for (int i = 0; i < 5; ++i)
        drawing +=
            form(layer + i, "rect", {60, edges[i], wide, edges[i + 1] - edges[i]}, "Soil").replace("1200", "2000");
    for (int i = 1; i < 4; ++i)
        drawing += line(arrow + i, {334, edges[i] + 40}, {334 + length, edges[i] + 40});
    SlideFile file = pageWith(drawing);
    for (int i = 1; i < 4; ++i)
        appendTextBox(file.shapeTree(), remark + i, "Remark", {380, edges[i] + 20, 290, 50}, {18, "tx1", "l", "t"},
                      "Everything we eat starts here. Only as deep as your ruler!");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_GT(boxIn(result, layer).width(), wide);
    EXPECT_GT(boxIn(result, arrow + 1).width(), 0.5 * length);
}

// The line runs 2 points above both cards, so they cannot grow alike on all sides. They must pass
// 63 points from 60 and yet not rise above the line. Its place in the result is the measure, as
// the line may have moved too.
TEST(Cards, growOnlyAwayFromTheLineAlongTheirEdges)
{
    const QSizeF page = pageWithHeadline().size(), card(0.27 * page.width(), 60);
    const double left = 0.15 * page.width(), right = 0.58 * page.width(), top = 0.45 * page.height();
    const char* words = "Look at what the other scanner says, then pack";
    const Work work = tidiedInPlace(pageWith(form(101, "rect", {{left, top}, card}, words) +
                                             form(102, "rect", {{right, top}, card}, words) +
                                             line(110, {left, top - 2}, {right + card.width(), top - 2})));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    for (const int id : {101, 102}) {
        EXPECT_GT(boxIn(result, id).height(), 1.05 * card.height());
        EXPECT_GE(boxIn(result, id).top(), boxIn(result, 110).top());
    }
}

// The counterpart of the low drawings: it starts 12 points below the headline and ends just short
// of 0.92 of the page's height, so width is what is left to gain. The group has to pass 360 points
// from 300.
TEST(HighDrawings, growAsideRightBelowTheHeadline)
{
    const SlideFile empty = pageWithHeadline();
    const QSizeF page = empty.size();
    const SlideContent content = readSlide(empty);
    const auto title = std::find_if(content.shapes.begin(), content.shapes.end(),
                                    [](const SlideShape& shape) { return shape.placeholder == "title"; });
    // Has to stop the test, since the title is dereferenced right below.
    ASSERT_NE(title, content.shapes.end());
    const double top = title->seen().bottom() + 12, step = (0.92 * page.height() - top) / 5;
    // Four steps and a last box of 0.75 make the height of 4.75 steps; the second column starts at
    // 195 and is 105 wide, which makes 300. The group's inner size equals its outer one, so its
    // members are in points of the page.
    const QRectF all(0.3 * page.width(), top, 300, 4.75 * step);
    QString members;
    for (int i = 0; i < 5; ++i)
        for (const int column : {0, 1})
            members +=
                form(101 + 2 * i + column, "rect", {column * 195., i * step, 105, 0.75 * step}, "Second station");
    const SlideFile file = pageWith(group(120, all, all.size(), members));
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_GT(boxIn(SlideFile::open(work.file).value(), 120).width(), 1.2 * all.width());
}

// The form may change its size, so the tip is compared as a share of the form's box. In the
// ellipse it lies at 8 / 178 = 0.045 across and 38 / 136 = 0.28 down, on the curve and not on the
// box's edge. A line fitted to the box would therefore miss; 0.01 is all that it may stray.
TEST(Flows, keepTheTipsOfArrowsAtTheEdgesOfTheirForms)
{
    struct Case {
        const char* form;
        QPointF tip; // where an arrow comes in askew
    };
    const QRectF box(744, 213, 178, 136);
    const auto shareOf = [](const QRectF& form, const QPointF& tip) {
        return QPointF((tip.x() - form.left()) / form.width(), (tip.y() - form.top()) / form.height());
    };
    for (const auto& [name, tip] : {Case{"ellipse", {752, 251}}, Case{"diamond", {789, 247}}}) {
        QString drawing = form(301, name, box, "Many species") + line(110, {688, 174}, tip);
        // A grid of nine boxes fills the left side. Its last column ends at 528 + 160 = 688, and
        // the first row's middle is at 138 + 36 = 174, just where the slanting arrow starts.
        for (int row = 0; row < 3; ++row) {
            const double top = 138 + 108 * row;
            for (int i = 0; i < 3; ++i)
                drawing += form(201 + 3 * row + i, "rect", {48 + 240.0 * i, top, i == 2 ? 160.0 : 190.0, 72},
                                "More food for many of them");
            for (int i = 0; i < 2; ++i)
                drawing += line(120 + 2 * row + i, {238 + 240.0 * i, top + 36}, {288 + 240.0 * i, top + 36});
        }
        const Work work = tidiedInPlace(pageWith(drawing));
        ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
        const SlideFile result = SlideFile::open(work.file).value();
        const QRectF now = boxIn(result, 301);
        EXPECT_GT(now.width(), 1.05 * box.width()) << name;
        const QPointF moved = shareOf(now, boxIn(result, 110).bottomRight()) - shareOf(box, tip);
        EXPECT_LT(std::hypot(moved.x(), moved.y()), 0.01) << name;
    }
}

// The curved arrow's frame starts 3.5 * 48 = 168 points down, and the fourth box ends at 3 * 48 +
// 40 = 184, so it alone of its column reaches into that frame. It meets other limits than the
// three above, yet all four must come out equally wide. The whole spans 520 points and has to pass
// 624.
TEST(Flows, keepTheBoxesOfAColumnAlikeAboveACurvedArrow)
{
    constexpr int fewest = 4;
    const QSizeF page = pageWithHeadline().size();
    const double top = 0.26 * page.height(), step = 48;
    QString drawing = form(90, "rect", {70, top + step, 130, 80}, "Candidate") +
                      form(91, "curvedUpArrow", {130, top + 3.5 * step, 430, 130}, "") +
                      form(92, "rect", {480, top + step, 110, 40}, "Likelihood");
    for (int i = 0; i < fewest; ++i)
        drawing += form(101 + i, "rect", {300, top + i * step, 110, 40}, "Alignment");
    const Work work = tidiedInPlace(pageWith(drawing));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_GT(boxIn(result, 92).right() - boxIn(result, 90).left(), 1.2 * 520);
    for (int i = 1; i < fewest; ++i)
        EXPECT_NEAR(boxIn(result, 101 + i).width(), boxIn(result, 101).width(), 0.5);
}

// An image can also be the fill of a form instead of a picture element, and both have to clear the
// headline. The form starts at half the height of the title, so at first it covers the lower half.
TEST(Pictures, comeOffTheHeadlineWhateverHoldsThem)
{
    const SlideFile file = sampleSlide(Photo);
    pugi::xml_node tree = file.shapeTree(), picture = tree.child("p:pic");
    QRectF words;
    // Goes over shapes that were read beforehand, so taking nodes out of the tree does not disturb
    // the loop.
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.placeholder == "title")
            words = shape.seen();
        else if (idOf(shape.node) != idOf(picture))
            tree.remove_child(shape.node);
    // The form takes the image's relation id from the picture, which therefore can be removed only
    // afterwards.
    appendMarkup(tree,
                 QString(R"(<p:sp><p:nvSpPr><p:cNvPr id="300" name="Photo"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr>)"
                         R"(<a:xfrm>%1</a:xfrm><a:prstGeom prst="rect"><a:avLst/></a:prstGeom><a:blipFill>)"
                         R"(<a:blip r:embed="%2"/><a:stretch><a:fillRect/></a:stretch></a:blipFill></p:spPr></p:sp>)")
                     .arg(placed({60, words.center().y(), 800, 500 - words.center().y()}))
                     .arg(pictureFill(picture).child("a:blip").attribute("r:embed").value()));
    tree.remove_child(picture);
    const Work work = tidiedInPlace(SlideFile::open(file.save()).value());
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_GE(boxIn(SlideFile::open(work.file).value(), 300).top(), words.bottom());
}

// Steps of 66 points with boxes of 44 leave 22 for each arrow. Words as short as 8:20 need no
// larger boxes, so the arrows must nearly keep pace: if the boxes grew 1.2 times in height, an
// arrow would have to keep 0.96 of its own, some 21 points.
TEST(Flows, keepTheirArrowsWhereShortWordsNeedNoLargerBoxes)
{
    constexpr int steps = 5;
    const QSizeF box(100, 44);
    const auto place = [&](int i) { return QRectF(QPointF(100 + 32 * i, 130 + 66 * i), box); };
    QString drawing;
    for (int i = 0; i < steps; ++i)
        drawing += form(101 + i, "roundRect", place(i), QString::number(8 + i) + ":20").replace("1200", "2000");
    // Each arrow ends 10 points left of the next box's middle, so it runs 22 points across and 22
    // down.
    for (int i = 1; i < steps; ++i)
        drawing += line(110 + i, {place(i - 1).center().x(), place(i - 1).bottom()},
                        {place(i).center().x() - 10, place(i).top()});
    SlideFile file = pageWith(drawing);
    for (int i = 0; i < steps; ++i)
        appendTextBox(file.shapeTree(), 201 + i, "What", {place(i).right() + 12, place(i).top() + 6, 330, 32},
                      {20, "tx1", "l", "ctr"}, i == 4 ? "Cool down, shake hands, tidy up" : "Meet at the clubhouse");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    EXPECT_GT(boxIn(result, 111).height() / boxIn(file, 111).height(),
              0.8 * boxIn(result, 101).height() / boxIn(file, 101).height());
}

// Circles 50 wide at steps of 44 overlap by 6 within a pair. The remark at the side could grow if
// they gave way, a trade that Stretcher::shrinksOthers() is there to refuse.
TEST(Flows, keepTheirCirclesBesideABoxThatCouldGrow)
{
    constexpr int circle = 101, remark = 130;
    QString drawing = form(remark, "rect", {740, 330, 200, 70}, "The more of them meet, the faster it goes");
    for (int row = 0; row < 3; ++row) {
        const double top = 160 + 110 * row;
        for (int i = 0; i < 4; ++i) // in pairs that touch
            drawing += form(circle + 4 * row + i, "ellipse", {60. + 230 * (i / 2) + 44 * (i % 2), top, 50, 50}, "A");
        drawing +=
            line(120 + row, {164, top + 25}, {280, top + 25}) + line(124 + row, {394, top + 25}, {500, top + 25});
    }
    // Leaving the slide as it is will do here, so the outcome is not asserted. The input then
    // takes the place of the result, and its circles of 50 points pass.
    const Work work = tidiedInPlace(pageWith(drawing));
    const SlideFile result = SlideFile::open(work.outcome == Work::Done ? work.file : pageWith(drawing).save()).value();
    EXPECT_GE(boxIn(result, circle).width(), 49.5);
}
