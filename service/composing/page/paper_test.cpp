/*
 * Puts sample points on a speckled ground, has them rearranged or tidied, and reads the result
 * again. speckled() draws the ground and pointsOn() makes it the slide's background. The tests
 * then check whether filled shapes are added and whether letters may grow in their place.
 */
#include "service/composing/offers_test.h"
#include "service/composing/page/paper.h"

#include "service/package/markup.h"
#include "service/reading/samples_test.h"

#include <QBuffer>

namespace
{

QByteArray speckled(const QColor& colour, int by)
{
    QImage ground(320, 180, QImage::Format_RGB32);
    // Squares of 4 by 4 pixels alternate. With `by` at 0, darker(100) gives the colour itself, so
    // the ground is even.
    for (int y = 0; y < ground.height(); ++y)
        for (int x = 0; x < ground.width(); ++x)
            ground.setPixelColor(x, y, (x / 4 + y / 4) % 2 ? colour : colour.darker(100 + by));
    QBuffer png;
    ground.save(&png, "PNG");
    return png.data();
}

SlideFile pointsOn(const QColor& colour, int speckles)
{
    SlideFile file = sampleSlide(ShortPoints);
    pugi::xml_node page = file.shapeTree().parent();
    page.remove_child("p:bg");
    const pugi::xml_node ground = appendMarkup(
        page, "<p:bg><p:bgPr><a:blipFill><a:blip/><a:stretch><a:fillRect/></a:stretch></a:blipFill><a:effectLst/>"
              "</p:bgPr></p:bg>");
    set(ground.first_child().first_child().child("a:blip"), "r:embed", file.addPicture(speckled(colour, speckles)));
    // The background has to come before the shape tree in the slide's markup.
    page.prepend_move(ground);
    for (const pugi::xml_node run : descendants(page, "a:r"))
        if (contrast(colour, Qt::white) > contrast(colour, Qt::black))
            setFill(lettersOf(run), "#FFFFFF");
    return file;
}

Work inOwnRows(const SlideFile& file)
{
    return offerFor(file, [](const Design& design) { return design.own && design.arrangement == "rows"; });
}

} // namespace

TEST(Paper, carriesNothingNewWhereWordsReadWell)
{
    // The first ground has a saturation of 72 / 240 = 0.3, above the 0.12 that paper.cpp asks for.
    // The second has no speckles and so no texture, and the third has a saturation of only 4 / 220
    // = 0.02.
    const struct {
        QColor ground;
        int speckles;
        bool takesPanels;
    } cases[] = {{"#F0D8A8", 6, false}, {"#F0D8A8", 0, true}, {"#D8D8DC", 6, true}, {"#1E3A5A", 30, true}};
    for (const auto& one : cases) {
        const SlideFile users = pointsOn(one.ground, one.speckles);
        EXPECT_EQ(inOwnRows(users).outcome == Work::Done, one.takesPanels) << one.ground.name().toStdString();
        if (one.takesPanels)
            continue;
        const Work tidied = tidiedInPlace(users);
        ASSERT_EQ(tidied.outcome, Work::Done) << tidied.problem.toStdString();
        EXPECT_FALSE(bringsAreas(readSlide(users), readSlide(SlideFile::open(tidied.file).value())));
    }
}

TEST(Paper, holdsLargerLettersInAllOfTheFrameThatItsLayoutHasForThem)
{
    SlideFile users = pointsOn("#F0D8A8", 6);
    const SlideShape text = readSlide(users).shapes[1];
    // Sizes are in hundredths of a point, so 1800 is the 18 compared with below. The node still
    // belongs to the document of `users`, so the change reaches the file that is tidied.
    for (const pugi::xml_node run : descendants(text.node, "a:r"))
        set(lettersOf(run), "sz", 1800);
    const Work tidied = tidiedInPlace(users);
    ASSERT_EQ(tidied.outcome, Work::Done) << tidied.problem.toStdString();
    const SlideShape now = readSlide(SlideFile::open(tidied.file).value()).shapes[1];
    EXPECT_GT(now.size(), 1.2 * 18);
    EXPECT_NEAR(now.box.left(), text.box.left(), 1);
}
