#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

using Kind = SlideShape::Kind;

QString placed(const QRectF& box)
{
    return QString(R"(<a:off x="%1" y="%2"/><a:ext cx="%3" cy="%4"/>)")
        .arg(emu(box.x()))
        .arg(emu(box.y()))
        .arg(emu(box.width()))
        .arg(emu(box.height()));
}

QString form(int id, const char* name, const QRectF& box, const QString& text)
{
    return QString(R"(<p:sp><p:nvSpPr><p:cNvPr id="%1" name="Form"/><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr><a:xfrm>%2)"
                   R"(</a:xfrm><a:prstGeom prst="%3"><a:avLst/></a:prstGeom><a:solidFill><a:schemeClr val="accent1"/>)"
                   R"(</a:solidFill></p:spPr><p:txBody><a:bodyPr anchor="ctr"/><a:p><a:pPr algn="ctr"/><a:r>)"
                   R"(<a:rPr sz="1200"/><a:t>%4</a:t></a:r></a:p></p:txBody></p:sp>)")
        .arg(id)
        .arg(placed(box), name, text);
}

QString line(int id, const QPointF& from, const QPointF& to)
{
    return QString(R"(<p:cxnSp><p:nvCxnSpPr><p:cNvPr id="%1" name="Line"/><p:cNvCxnSpPr/><p:nvPr/></p:nvCxnSpPr>)"
                   R"(<p:spPr><a:xfrm>%2</a:xfrm><a:prstGeom prst="line"><a:avLst/></a:prstGeom><a:ln w="12700">)"
                   R"(<a:solidFill><a:schemeClr val="tx1"/></a:solidFill></a:ln></p:spPr></p:cxnSp>)")
        .arg(id)
        .arg(placed({from, to}));
}

SlideFile pageWithHeadline()
{
    SlideFile file = sampleSlide(Flow);
    for (const SlideShape& shape : readSlide(file).shapes)
        if (shape.group < 0 && shape.placeholder.isEmpty())
            shape.node.parent().remove_child(shape.node);
    return file;
}

SlideFile pageWith(const QString& drawing)
{
    SlideFile file = pageWithHeadline();
    pugi::xml_node tree = file.shapeTree();
    appendMarkup(tree, drawing);
    return SlideFile::open(file.save()).value();
}

QRectF boxIn(const SlideFile& file, int id)
{
    return boxOf(findShape(file.shapeTree(), id));
}

// As wide as the page, and low: a circle above three boxes, which are a group drawn at twice its size. A foot hangs
// below the second.
SlideFile lowTree()
{
    SlideFile file = pageWithHeadline();
    const QSizeF page = file.size();
    const double left = 0.06 * page.width(), wide = 0.24 * page.width(), step = 0.32 * page.width();
    const double top = 0.28 * page.height(), row = top + 90, middle = left + step + wide / 2;
    const QRectF boxes(left, row, 2 * step + wide, 30);
    QString members;
    for (int i = 0; i < 3; ++i)
        members += form(102 + i, "rect", {2 * i * step, 0, 2 * wide, 60}, "Step");
    pugi::xml_node tree = file.shapeTree();
    appendMarkup(tree,
                 form(101, "ellipse", {middle - 20, top, 40, 40}, "A") +
                     form(130, "trapezoid", {middle - 30, row + 30, 60, 20}, "") +
                     line(110, {middle, top + 40}, {middle, row}) +
                     QString(R"(<p:grpSp><p:nvGrpSpPr><p:cNvPr id="120" name="Row"/><p:cNvGrpSpPr/><p:nvPr/>)"
                             R"(</p:nvGrpSpPr><p:grpSpPr><a:xfrm>%1<a:chOff x="0" y="0"/><a:chExt cx="%2" cy="%3"/>)"
                             R"(</a:xfrm></p:grpSpPr>%4</p:grpSp>)")
                         .arg(placed(boxes))
                         .arg(emu(2 * boxes.width()))
                         .arg(emu(2 * boxes.height()))
                         .arg(members) +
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
    EXPECT_NEAR(boxIn(after, 111).left(), first.right(), 0.5);
    EXPECT_NEAR(boxIn(after, 111).right(), second.left(), 0.5);
    EXPECT_NEAR(boxIn(after, 111).center().y(), first.center().y(), 0.5);
}

TEST(LowDrawings, keepCaptionsRightBelowTheirFigures)
{
    constexpr int rule = 100, figure = 110, caption = 120;
    SlideFile file = pageWithHeadline();
    const QSizeF page = file.size();
    pugi::xml_node tree = file.shapeTree();
    for (int i = 0; i < 4; ++i) {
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

TEST(LowDrawings, keepAwayFromTheBarAtThePagesFoot)
{
    constexpr double least = 12; // points
    const SlideFile file = lowTree();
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

TEST(Timelines, keepEachBoxAtItsMark)
{
    constexpr double axis = 330, mark = 10, high = 80;
    const double places[] = {150, 390, 600};
    QString drawing = line(100, {60, axis}, {900, axis});
    for (int i = 0; i < 3; ++i) {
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

TEST(Flows, letBoxesGrowWhileTheLinesBetweenThemStayOnTheirEdges)
{
    const QSizeF page = pageWithHeadline().size();
    const double left = 0.06 * page.width(), wide = 0.88 * page.width();
    const double top = 0.28 * page.height(), high = 0.32 * page.height();
    const QSizeF box(120, 52);
    QString drawing;
    for (int i = 0; i < 2; ++i)
        drawing += form(90 + i, "rect", {left, top + i * high, wide, high - 2}, "").replace("accent1", "bg2");
    const auto place = [&](int i) {
        return QRectF(QPointF(left + 130 + i * 190, top + i % 2 * high + (high - box.height()) / 2), box);
    };
    for (int i = 0; i < 4; ++i)
        drawing += form(101 + i, "roundRect", place(i), "Look at what the other scanner says, then pack");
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
