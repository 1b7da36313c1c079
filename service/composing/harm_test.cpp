#include "service/composing/harm.h"

#include "service/reading/slidecontent.h"

#include <gtest/gtest.h>

namespace
{

constexpr int text = 1, picture = 2, label = 3;

// Lines of 20 points, one below the other.
PaintedSlide laidOut(const QStringList& lines, double top = 100)
{
    PaintedSlide painted;
    for (const QString& line : lines)
        painted.lines[text].append({{100, top + 20 * painted.lines[text].size(), 200, 20}, line});
    painted.lines[label].append({{100, 300, 80, 20}, "Label"});
    return painted;
}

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
        {"a line ends between words", laidOut({"Create it"}), laidOut({"Create ", "it"}), far, {}},
        {"it was torn before", laidOut({"Crea", "te"}), laidOut({"Creat", "e"}), far, {}},
    };
    for (const auto& one : cases) {
        const SlideContent content = withPictureAt(one.picture);
        EXPECT_EQ(harmedTexts({content, one.before}, {content, one.after}), one.harmed) << one.what;
    }
}
