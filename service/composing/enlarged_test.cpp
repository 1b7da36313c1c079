#include "service/composing/offers_test.h"

#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

namespace
{

using Kind = SlideShape::Kind;

bool isDrawn(const SlideShape& shape)
{
    return shape.kind == Kind::Line || (shape.isPainted && shape.hasText());
}

// The flow of the sample talk, a third as large, in a corner below the headline.
SlideFile smallFlow()
{
    SlideFile file = sampleSlide(Flow);
    QRectF all;
    for (const SlideShape& shape : readSlide(file).shapes)
        if (isDrawn(shape))
            all |= grown(shape.box, 0.1);
    const QTransform small = transformBetween(all, {QPointF(60, 170), all.size() / 3});
    for (const SlideShape& shape : readSlide(file).shapes)
        if (isDrawn(shape)) {
            setBox(shape.node, small.mapRect(shape.box));
            for (pugi::xml_node letters : descendants(shape.node, "a:rPr"))
                set(letters, "sz", 700);
        }
    return SlideFile::open(file.save()).value();
}

SlideFile tidied(const SlideFile& file)
{
    const Work result = tidiedInPlace(file);
    EXPECT_EQ(result.outcome, Work::Done) << result.problem.toStdString();
    return SlideFile::open(result.file).value();
}

} // namespace

TEST(SmallDrawings, fillTheRoomBelowTheHeadlineAsOne)
{
    const SlideFile file = smallFlow(), result = tidied(file);
    const SlideContent before = readSlide(file), after = readSlide(result);
    QRectF former, now;
    double by = 0;
    for (const SlideShape& shape : before.shapes) {
        const auto same = std::find_if(after.shapes.begin(), after.shapes.end(),
                                       [&](const SlideShape& one) { return idOf(one.node) == idOf(shape.node); });
        ASSERT_NE(same, after.shapes.end());
        if (!isDrawn(shape))
            continue;
        former |= grown(shape.box, 0.1);
        now |= grown(same->box, 0.1);
        by = by > 0 ? by : same->box.width() / shape.box.width();
        EXPECT_NEAR(same->box.width(), by * shape.box.width(), 0.5);
        EXPECT_NEAR(same->box.height(), by * shape.box.height(), 0.5);
        EXPECT_GE(same->size(), 0.95 * by * shape.size());
    }
    EXPECT_GT(by, 2);
    EXPECT_NEAR(now.center().x(), after.size.width() / 2, 0.05 * after.size.width());
    for (const SlideShape& shape : after.shapes)
        if (shape.placeholder == "title")
            EXPECT_GT(now.top(), shape.seen().bottom());
}

TEST(SmallDrawings, leaveRoomForWhatIsTurned)
{
    SlideFile file = smallFlow();
    const QRectF level(26, 234, 220, 12);
    const pugi::xml_node bar = appendTextBox(file.shapeTree(), 100, "Bar", level, {}, "");
    setFill(bar.child("p:spPr"), "accent1");
    set(bar.child("p:spPr").child("a:xfrm"), "rot", 40 * 60000);

    const SlideFile result = tidied(file);
    const SlideContent after = readSlide(result);
    const auto turned =
        std::find_if(after.shapes.begin(), after.shapes.end(), [](auto& shape) { return idOf(shape.node) == 100; });
    ASSERT_NE(turned, after.shapes.end());
    EXPECT_GT(turned->box.width(), 1.5 * level.width());
    EXPECT_LT(turned->bounds().bottom(), after.size.height());
}

TEST(SmallDrawings, growWithFormsWhosePointsHaveNoMeasures)
{
    SlideFile file = smallFlow();
    const SlideContent content = readSlide(file);
    const auto shape = std::find_if(content.shapes.begin(), content.shapes.end(),
                                    [](const SlideShape& one) { return one.isPainted && one.hasText(); });
    const int id = idOf(shape->node);
    const long width = emu(shape->box.width()), height = emu(shape->box.height());
    pugi::xml_node look = shape->node.child("p:spPr");
    const pugi::xml_node form = look.child("a:prstGeom");
    look.insert_move_before(
        appendMarkup(look, QString(R"(<a:custGeom><a:pathLst><a:path><a:moveTo><a:pt x="0" y="0"/></a:moveTo>)"
                                   R"(<a:lnTo><a:pt x="%1" y="%2"/></a:lnTo></a:path></a:pathLst></a:custGeom>)")
                               .arg(width)
                               .arg(height)),
        form);
    look.remove_child(form);
    setBox(shape->node, {shape->box.topLeft(), 2 * shape->box.size()});
    const pugi::xml_node path =
        findShape(file.shapeTree(), id).child("p:spPr").child("a:custGeom").child("a:pathLst").child("a:path");
    EXPECT_EQ(path.attribute("w").as_llong(), width);
    EXPECT_EQ(path.attribute("h").as_llong(), height);
}
