/*
 * Points whose bullets were replaced by other signs keep these in the composed slide, and no
 * bullet there has a colour element of its own, so it follows its point's ink.
 */
#include "service/composing/offers_test.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Ticks, stayOnPanelsInTheirPointsInk)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QStringList signs{"☐", "+", "–"};
    int points = 0;
    for (const SlideShape& shape : readSlide(file).shapes)
        for (const SlideLine& line : shape.lines)
            if (line.mark == Mark::Bullet) {
                pugi::xml_node own = line.paragraph.child("a:pPr");
                // Properties have to come first in a paragraph, so missing ones are put in front.
                own = own ? own : pugi::xml_node(line.paragraph).prepend_child("a:pPr");
                own.remove_child("a:buChar");
                set(own.append_child("a:buChar"), "char", signs[points++ % signs.size()]);
            }
    // From three points on all the signs are in use; a fourth takes the first again.
    ASSERT_GT(points, 2);
    const Work offer = offerFor(file, [](const Design& one) { return one.own && one.arrangement == "rows"; });
    ASSERT_EQ(offer.outcome, Work::Done) << offer.problem.toStdString();
    const SlideFile result = SlideFile::open(offer.file).value();
    int ticks = 0;
    for (const pugi::xml_node mark : descendants(result.shapeTree(), "a:buChar")) {
        ticks += signs.contains(mark.attribute("char").value());
        EXPECT_FALSE(mark.parent().child("a:buClr"));
    }
    EXPECT_EQ(ticks, points);
}
