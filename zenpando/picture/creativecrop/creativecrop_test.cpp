/*
 * Runs the creative crop on small decks and checks it by geometry: from a window's frame and cuts
 * the whole picture is worked out again, and it must be the same rectangle for each window.
 * windows() builds the design, which goes through a file since run takes a path; photo() builds
 * the slide, with the picture as the second of three shapes.
 */
#include "zenpando/picture/creativecrop/creativecropalgorithm.h"

#include "host/document/pictureformat.h"
#include "zenpando/beautify/apply/layout/layouts_test.h"

using drawing::RelativeRectangle;

namespace
{

// Two windows beside each other, and an ornament.
Deck windows()
{
    // The two windows together span (100, 60) to (400, 300), so 300 by 240. The ornament reaches
    // beyond that, which must not change the fit.
    Deck made = deck().slide();
    made.shape("a").at(100, 100, 100, 200).tagged(TagKey::unitType, "d");
    made.shape("b").at(220, 60, 180, 240).tagged(TagKey::unitType, "d");
    made.shape("ornament").at(90, 300, 40, 20);
    EXPECT_TRUE(made.on(1).shapes().range().group());
    return made;
}

Deck photo()
{
    Deck made = deck().slide().shape("below").picture(plainImage(Qt::red, 400, 300)).at(200, 100, 400, 300);
    made.tagged(TagKey::originalShape, "12").tagged(TagKey::creativeCropPictureId, "p1");
    made.lastShape().setName("Photo");
    return made.shape("above");
}

QVector<Shape*> windowsOn(Deck& made)
{
    QVector<Shape*> found;
    for (Shape* shape : made.on(1).shapes().range())
        for (Shape* member : shape->groupItems())
            if (member->tags().value(TagKey::unitType) == QLatin1String("d"))
                found += member;
    return found;
}

QRectF wholeSeenThrough(const Shape& window)
{
    // Undoes the sum in fillWindow: a window 125 wide with cuts of 0.03125 and 0.65625 shows
    // 0.3125 of the picture, which is therefore 400 wide.
    const RelativeRectangle cut = window.drawing().fill().sourceRectangle();
    const QRectF frame = window.frame();
    const QSizeF size(frame.width() / (1 - cut.left - cut.right), frame.height() / (1 - cut.top - cut.bottom));
    return {frame.left() - cut.left * size.width(), frame.top() - cut.top * size.height(), size.width(), size.height()};
}

void expectSame(const QRectF& one, const QRectF& other)
{
    for (const double difference : {one.left() - other.left(), one.top() - other.top(), one.right() - other.right(),
                                    one.bottom() - other.bottom()})
        EXPECT_NEAR(difference, 0, 0.2);
}

class CreativeCrop : public HostFixture
{
};

} // namespace

TEST_F(CreativeCrop, allWindowsShowOnePicture)
{
    Deck made = photo();
    const QString design = cachedFile(windows());
    const QRectF place = made.shape(1, 2).frame();
    expectWholeEdit(made.presentation(), "crop",
                    [&] { return CreativeCropAlgorithm::run(made.on(1), made.shape(1, 2), place, design); });
    ASSERT_EQ(
        made.tool().change([&] { return CreativeCropAlgorithm::run(made.on(1), made.shape(1, 2), place, design); }),
        S_OK);
    // The shape below, the group of windows and the shape above: the photo is gone and the group
    // has its position.
    ASSERT_EQ(made.on(1).shapes().count(), 3);
    EXPECT_EQ(made.shape(1, 2).tags().value(TagKey::creativeCropPictureId), "p1");
    const QVector<Shape*> seen = windowsOn(made);
    ASSERT_EQ(seen.size(), 2);
    for (Shape* window : seen)
        expectSame(wholeSeenThrough(*window), place);
    // 300 by 240 scaled by 1.25, the lesser of 400 / 300 and 300 / 240, and centred in the place.
    expectSame(seen[0]->frame() | seen[1]->frame(), {212.5, 100, 375, 300});
    EXPECT_EQ(seen[0]->tags().value(TagKey::originalShape), "12");
    // The first window ends at 337.5 and the picture at 600: -262.5 / 125 is -210 percent.
    EXPECT_EQ(seen[0]->tags().value("OVO_VQ_BLIP_RECT_RIGHT"), "-210");
}

TEST_F(CreativeCrop, thePhotoKeepsItsProportionsInAnyPlace)
{
    Deck made = photo();
    const QString design = cachedFile(windows());
    ASSERT_EQ(made.tool().change([&] {
        return CreativeCropAlgorithm::run(made.on(1), made.shape(1, 2), {100, 100, 300, 300}, design);
    }),
              S_OK);
    // To cover 300 by 300, the photo of 400 by 300 keeps its height and stands out by 50 on both
    // sides.
    for (Shape* window : windowsOn(made))
        expectSame(wholeSeenThrough(*window), {50, 100, 400, 300});
}

TEST_F(CreativeCrop, eachArrangementHasACodeOfItsOwn)
{
    Deck made = photo();
    made.picture(plainImage(Qt::blue)).at(20, 20, 160, 90);
    const QString design = cachedFile(windows());
    // The upper one first, so that the photo is still shape 2 afterwards. Both may run within the
    // same 1024 milliseconds, when the clock alone would give them one code.
    for (const int number : {4, 2})
        ASSERT_EQ(made.tool().change([&] {
            Shape& picture = made.shape(1, number);
            return CreativeCropAlgorithm::run(made.on(1), picture, picture.frame(), design);
        }),
                  S_OK);
    QMap<QString, int> codes;
    for (Shape* window : windowsOn(made))
        ++codes[window->tags().value(TagKey::diagramGroupCode)];
    EXPECT_EQ(codes.values(), (QList<int>{2, 2}));
}

TEST_F(CreativeCrop, withoutWindowsThePictureStays)
{
    Deck made = photo();
    const std::string before = contentOf(made.presentation());
    // A slide without windows, a deck without slides and a file that doesn't exist. The check
    // after the loop has a good design but a shape that is no picture.
    for (const QString& design : {cachedFile(deck().slide().shape()), cachedFile(deck()), QString("absent.pptx")})
        EXPECT_EQ(CreativeCropAlgorithm::run(made.on(1), made.shape(1, 2), {0, 0, 100, 100}, design), E_FAIL);
    EXPECT_EQ(CreativeCropAlgorithm::run(made.on(1), made.shape(1, 1), {0, 0, 100, 100}, cachedFile(windows())),
              E_FAIL);
    EXPECT_TRUE(contentOf(made.presentation()) == before);
}

TEST_F(CreativeCrop, countsAsIsAgreed)
{
    EXPECT_EQ(CreativeCropAlgorithm::fitExternalRect({5, 5, 200, 100}, {100, 100, 100, 100}),
              QRectF(100, 125, 100, 50));
    EXPECT_EQ(CreativeCropAlgorithm::roundPercent(12.5), 13);
    EXPECT_EQ(CreativeCropAlgorithm::roundPercent(-12.5), -13);
}
