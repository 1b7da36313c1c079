/*
 * Checks when a rearranged slide counts as having left the places of its former state. A test lays
 * out a slide, copies it within the same deck, takes the template index tag off the master, moves
 * shapes on one of the two slides and passes the untouched one to leavesOwnPlaces as the former.
 * Every test also has a case that must come out false, so a function that sees a loss everywhere
 * fails too. The runtime and the application are set up before a deck is made.
 */
#include "zenpando/beautify/apply/memory/covers/own_places.h"

#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

TEST(OwnPlaces, areLeftWhereWordsOrPicturesPart)
{
    const TestRuntime runtime;
    testApplication();
    const struct {
        const char* what;
        // The title starts at 200 to 250 down, the line at 270 to 310, the picture at 200 to 350.
        // A line moved by -40 therefore begins at 230, inside the title's box, and words moved by
        // 190 begin at 390, below the picture.
        QPointF title, line, picture; // how far each moves
        bool areLeft;
        // From 200 a picture moved by -300 lands on the words; from 390 it lies below their end at
        // 310. Both must count.
        double top = 200; // of the picture
    } cases[] = {{"all stay", {}, {}, {}, false},
                 {"the words move a little together", {-60, 20}, {-60, 20}, {}, false},
                 {"all go out to the margin", {-90, 0}, {-90, 0}, {-90, 0}, false},
                 {"only the title moves to the margin", {-60, 0}, {}, {}, true},
                 {"the line comes close to the title", {}, {0, -40}, {}, true},
                 {"the words sink below the picture beside them", {-60, 190}, {-60, 190}, {}, true},
                 {"the line stands above the title", {0, 0}, {0, -150}, {}, true},
                 {"the picture stands elsewhere", {}, {}, {-300, 0}, true},
                 {"the same on the foot of the page", {}, {}, {-300, 0}, true, 390}};
    for (const auto& [what, title, line, picture, areLeft, top] : cases) {
        Deck made = deck().slide().textBox("Questions?").at(100, 200, 300, 50);
        made.textBox("Ring me").at(100, 270, 300, 40).picture(plainImage(Qt::darkGreen)).at(600, top, 200, 150);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.on(1).master()->tags().remove(TagKey::templateIndex);
        int number = 0;
        for (const QPointF& way : {title, line, picture}) {
            Shape& shape = made.shape(2, ++number);
            shape.setFrame(shape.frame().translated(way));
        }
        EXPECT_EQ(leavesOwnPlaces(made.on(1), made.on(2)), areLeft) << what;
    }
}

TEST(OwnPlaces, areLeftWhereAPortraitStaysInTheMiddleWithoutItsName)
{
    const TestRuntime runtime;
    testApplication();
    // Photo and centred words share the middle at 480. Moved by 240, the words' box runs from 40
    // to 440 with its middle at 240, while the photo stays.
    for (const float way : {0.f, 240.f}) {
        Deck made = deck().slide().picture(plainImage(Qt::darkGreen)).at(400, 60, 160, 160);
        made.textBox("Questions?").at(280, 290, 400, 50);
        made.lastShape().textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.on(1).master()->tags().remove(TagKey::templateIndex);
        made.shape(2, 2).setLeft(280 - way);
        EXPECT_EQ(leavesOwnPlaces(made.on(1), made.on(2)), way > 0);
    }
}

TEST(OwnPlaces, areLeftWhereANumberComesAfterItsHeading)
{
    const TestRuntime runtime;
    testApplication();
    for (const double numberLeft : {200.0, 700.0}) {
        Deck made = deck().slide().slide().slide().textBox("04").at(100, 200, 80, 50);
        made.textBox("Our results").at(500, 200, 300, 50);
        ASSERT_EQ(SlideRange({&made.on(3)}).copyTo(made.presentation(), 2, nullptr), S_OK);
        made.on(3).master()->tags().remove(TagKey::templateIndex);
        Shape &number = made.shape(3, 1), &heading = made.shape(3, 2);
        // The heading moves from 500 to 300 in both cases, which must not count by itself. It then
        // ends at 600, so a number at 200 still comes before it and one at 700 comes after it.
        heading.setLeft(300);
        ASSERT_EQ(BEAUTIFYDOCUMENT::moveAside(number, {numberLeft, 200, 80, 50}), S_OK);
        EXPECT_EQ(leavesOwnPlaces(made.on(4), made.on(3)), numberLeft > 300);
    }
}

TEST(OwnPlaces, areLeftWhereALabelStandsAboveTheNameThatItStoodBefore)
{
    const TestRuntime runtime;
    testApplication();
    for (const float down : {0.f, 30.f}) {
        Deck made = deck().slide().textBox("Teacher:").at(100, 200, 100, 30);
        made.textBox("Ann Lee\rTim Barlow").at(180, 200, 200, 60);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.on(1).master()->tags().remove(TagKey::templateIndex);
        // The label ends at 230, so names that begin there stand below it and no longer beside it.
        made.shape(2, 2).setTop(200 + down);
        EXPECT_EQ(leavesOwnPlaces(made.on(1), made.on(2)), down > 0);
    }
}

TEST(OwnPlaces, areLeftWhereASecondHeadingFollowsTheSmallPrintBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const auto& [small, size] : {std::pair("Pear Street 12", 36.F), {"Pear Street 12", 18.F}, {"02", 36.F}}) {
        Deck made = deck().slide().textBox("Come by").at(500, 60, 300, 60).textBox(small).at(500, 120, 300, 30);
        made.textBox("Thank you").at(60, 130, 300, 60);
        // The third box gets 36, as large as the first heading, or 18, as small as the print in
        // the second.
        for (const auto& [number, letters] : {std::pair(1, 36.F), {2, 18.F}, {3, size}})
            made.shape(1, number).textFrame().textRange().font().setSize(letters);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.on(1).master()->tags().remove(TagKey::templateIndex);
        // The move is the same in all three cases, so the size of the third box and the text of
        // the second decide: a large heading counts after an address, but not after a number such
        // as 02.
        made.shape(2, 3).setFrame({500, 180, 300, 60});
        EXPECT_EQ(leavesOwnPlaces(made.on(1), made.on(2)), size > 18 && QString(small) != "02") << small;
    }
}

TEST(OwnPlaces, areLeftWhereADrawingLosesTheWordsOnIt)
{
    const TestRuntime runtime;
    testApplication();
    // The drawing reaches from 200 to 300 down. At 220 the year keeps its place on it, at 400 it
    // lies wholly below.
    for (const double top : {400.0, 220.0}) {
        Deck made = deck().slide().slide().slide().shape().at(300, 200, 400, 100).textBox("2025").at(350, 220, 100, 40);
        made.textBox("Option")
            .at(350, 260, 100, 30)
            .textBox("Option")
            .at(100, 450, 100, 30); // the same words elsewhere
        ASSERT_EQ(SlideRange({&made.on(3)}).copyTo(made.presentation(), 2, nullptr), S_OK);
        made.on(3).master()->tags().remove(TagKey::templateIndex);
        // One of the two boxes with equal words lies on the drawing and stays there, so text alone
        // cannot tell which box has left it.
        made.shape(3, 2).setTop(float(top));
        EXPECT_EQ(leavesOwnPlaces(made.on(4), made.on(3)), top > 300);
    }
}

TEST(OwnPlaces, areLeftWhereASignPartsFromTheNameBesideIt)
{
    const TestRuntime runtime;
    testApplication();
    for (const float up : {0.f, 200.f}) {
        Deck made =
            deck().slide().textBox("Our year").at(100, 200, 400, 60).textBox("Mill & Sons").at(100, 440, 200, 30);
        made.shape(1, 1).textFrame().textRange().font().setSize(40);
        made.picture(plainImage(Qt::darkGreen)).at(64, 440, 30, 30);
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.on(1).master()->tags().remove(TagKey::templateIndex);
        // The sign ends at 94, 6 before the name. Raised by 200 it spans 240 to 270 and comes
        // beside the headline, which ends at 260.
        made.shape(2, 3).setTop(440 - up);
        EXPECT_EQ(leavesOwnPlaces(made.on(1), made.on(2)), up > 0);
    }
}

TEST(OwnPlaces, areLeftWhereASignHangsOverTheEndOfItsHeadline)
{
    const TestRuntime runtime;
    testApplication();
    for (const float way : {0.f, 200.f}) {
        Deck made = deck().slide().textBox("Washing with less water").at(280, 200, 400, 60);
        made.shape(1, 1).textFrame().textRange().font().setSize(40);
        made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignCenter);
        made.shape().at(440, 150, 34, 34).shape().at(476, 140, 40, 44); // two drops
        ASSERT_EQ(SlideRange({&made.on(1)}).copyTo(made.presentation(), 1, nullptr), S_OK);
        made.on(1).master()->tags().remove(TagKey::templateIndex);
        // The drops end at 184, just above the headline, and stay. The middle of the centred words
        // goes from 480 to 280, which leaves the drops over the right end of the box.
        made.shape(2, 1).setLeft(280 - way);
        EXPECT_EQ(leavesOwnPlaces(made.on(1), made.on(2)), way > 0);
    }
}
