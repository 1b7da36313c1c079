/*
 * Checks on small decks built in memory which shapes LikeShapes finds again on other slides. Each
 * test asks countFor about shapes of the first slide and compares the counts with what the layout
 * of the deck should give; the first also asks about its last slide.
 */
#include "zenpando/document/shapes/like_shapes.h"

#include "host/testing/deck.h"

#include <gtest/gtest.h>

using namespace BEAUTIFYDOCUMENT;

// Three slides repeat six shapes, with position, size, words or picture changed on purpose. The
// fourth slide repeats the text of the third, and its ornament ends up in a group.
TEST(LikeShapes, tellOrnamentsAndTitlesFromContent)
{
    Deck talk = deck();
    for (const char* month : {"March", "April", "May"}) {
        const int number = talk.slides().count() + 1;
        talk.slide().shape().at(0, 0, 960, 12);                // an ornament
        talk.textBox(month).at(40, 30, 300 + 90 * number, 50); // the title
        talk.textBox("The garden").at(700, 500, 200, 30);      // a running text
        talk.textBox(QString("%1: all that we have dug, sown and reaped").arg(month)).at(40, 100 * number, 500, 60);
        talk.picture(plainImage(Qt::red)).at(100 * number, 300, 80, 60);            // one logo, wherever it stands
        talk.picture(plainImage(Qt::blue)).at(200, 300, 100 * number, 75 * number); // a photo that comes back
    }
    // The next step of the slide before proves nothing.
    talk.slide().textBox("May: all that we have dug, sown and reaped").at(40, 300, 500, 60).shape().at(0, 0, 960, 12);
    // Members stand for their group.
    talk.shape().at(500, 500, 20, 20);
    // The bar at the top is now a member, so it no longer adds to the ornament's count, which
    // stays at 2 below.
    ASSERT_TRUE(ShapeRange({&talk.shape(4, 2), &talk.shape(4, 3)}).group());

    // In the order in which the shapes were added: ornament, title, running text, content, logo,
    // photo. The title has 2 and 0 because its place stays while its words change; the photo has
    // none because it grows from 100 x 75 to 300 x 225.
    const std::pair<int, int> expected[] = {{2, 2}, {2, 0}, {2, 2}, {0, 0}, {2, 2}, {0, 0}};
    LikeShapes likes;
    for (int i = 0; i < 6; ++i) {
        const LikeCount count = likes.countFor(talk.shape(1, i + 1));
        EXPECT_EQ(std::pair(count.slides, count.sameText), expected[i]) << i;
    }
    EXPECT_EQ(likes.countFor(talk.shape(4, 1)).slides, 0);
}

// In the first deck the slides share one text of two, and the square counts on both others. In the
// second they share two texts of three, so the slides pass for stages of one and the same square
// counts nowhere.
TEST(LikeShapes, tellStagesOfOneSlideFromSlidesWithOneHeadline)
{
    Deck talk = deck();
    for (const char* words : {"Dig the beds", "Sow the beans", "Water them all"})
        talk.slide()
            .textBox("Click to add a title")
            .at(40, 30, 300, 50)
            .textBox(words)
            .at(40, 200, 300, 50)
            .shape()
            .at(0, 0, 30, 30);
    LikeShapes likes;
    EXPECT_EQ(likes.countFor(talk.shape(1, 3)).slides, 2);

    Deck steps = deck();
    for (const char* words : {"Dig the beds", "Dig the beds and sow"})
        steps.slide()
            .textBox("The year")
            .at(40, 30, 300, 50)
            .textBox("Dig the beds")
            .at(40, 200, 300, 50)
            .textBox(words)
            .at(40, 300, 300, 50)
            .shape()
            .at(0, 0, 30, 30);
    EXPECT_EQ(LikeShapes().countFor(steps.shape(1, 4)).slides, 0);
}

TEST(LikeShapes, seeWhatHasChangedSinceOthersLooked)
{
    Deck talk = deck();
    for (int slide = 0; slide < 2; ++slide)
        talk.slide().shape().at(0, 0, 960, 12);
    // Each check uses a new LikeShapes, since one object keeps its counts. The second must notice
    // the move although the cache behind seen() outlives the first.
    EXPECT_EQ(LikeShapes().countFor(talk.shape(1, 1)).slides, 1);
    talk.shape(2, 1).setTop(500);
    EXPECT_EQ(LikeShapes().countFor(talk.shape(1, 1)).slides, 0);
}
