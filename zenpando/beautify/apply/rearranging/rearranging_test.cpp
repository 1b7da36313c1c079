/*
 * Tests build small decks in memory, ask rearrangementsOf for other arrangements of slide 1 and
 * measure the frames that come back. Frame i of an offer belongs to shape i + 1 of the slide, so
 * offer[2] is the place for made.shape(1, 3); a null frame says that this shape stays. Since
 * asking leaves the slide as it is, the shapes still tell the old places and can be compared with
 * the offered ones. Where letters, lines or columns matter as they turn out, an offer is carried
 * out with rearrange and the shapes are read again.
 */
#include "zenpando/beautify/apply/rearranging/rearranging_test.h"

#include "host/document/fillformat.h"
#include "host/document/slides.h"
#include "host/drawing/abstractshape.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"
#include "zenpando/beautify/apply/rearranging/photo_collage.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/shape_geometry.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A null frame has the area 0, so a picture that an offer leaves in place fails a comparison with
// its old area instead of passing unseen.
double areaOf(const QRectF& frame)
{
    return frame.width() * frame.height();
}

} // namespace

// Goes the whole way: ask, measure each offer, carry out the best one and look at the slide again.
TEST_F(Rearranging, PutsTextAndPictureElsewhereAsLargeAsBefore)
{
    Deck made = textBesidePicture();
    const QRectF picture = made.shape(1, 3).frame();
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    // Has to be an ASSERT, as offers.front() is read further down and an empty vector has no
    // front.
    ASSERT_GE(offers.size(), 2u);
    // Asking alone must not move anything: the search works on copies.
    EXPECT_EQ(made.shape(1, 3).frame(), picture);
    bool hasPictureAtLeft = false;
    for (const ShapeFrames& offer : offers) {
        ASSERT_EQ(offer.size(), 3);
        // Two percent may be lost to rounding and fitting: a picture of 300 by 200 points, 60000
        // in area, needs at least 58800 at its new place.
        EXPECT_GE(areaOf(offer[2]), 0.98 * areaOf(picture));
        EXPECT_FALSE(offer[1].intersects(offer[2]));
        // QRectF::contains is false for a null frame, so this also asks that each offer names a
        // place for the picture.
        EXPECT_TRUE(QRectF({}, made.on(1).size()).contains(offer[2]));
        // Gathers over the offers, because one with the picture at the left is enough. They may
        // overlap by a point.
        hasPictureAtLeft |= offer[2].right() <= offer[1].left() + 1;
    }
    EXPECT_TRUE(hasPictureAtLeft);

    // Read before the change, since the same shape is asked for its letters again afterwards.
    const float letters = made.shape(1, 2).textFrame().textRange().font().size();
    // rearrange opens no step of its own, so the caller supplies one here.
    ASSERT_EQ(inStep(made.presentation(), "Layout", [&] { return rearrange(made.on(1), offers.front()); }), S_OK);
    EXPECT_NE(made.shape(1, 3).frame(), picture);
    EXPECT_EQ(made.shape(1, 2).textFrame().textRange().font().size(), letters);
    EXPECT_EQ(made.shape(1, 2).textFrame().textRange().text(), words);
}

// Two texts stand side by side above a picture, the right one first in reading order. An offer
// that puts them below each other has to have that one on top.
TEST_F(Rearranging, KeepsTheOrderOfTextsThatAreReadFromTheRight)
{
    Deck made = textBesidePicture();
    made.shape(1, 2).setFrame({480, 140, 380, 90}); // read first
    made.textBox(words).lastShape().setFrame({60, 140, 380, 90});
    made.shape(1, 3).setFrame({330, 260, 300, 200});
    // The direction belongs to paragraphs, hence a set of that kind; it is applied from 0 to
    // words.size(), which covers the whole text.
    text::PropertySet direction(text::PropertySet::Kind::Paragraph);
    direction.set(text::RightToLeft, 1);
    // Shapes 2 and 4 are the texts; 3 is the picture between them in the stack.
    for (const int number : {2, 4})
        made.shape(1, number).drawing().textBody()->apply(direction, 0, words.size());
    int stacked = 0;
    // Two texts count as stacked if they share some width. At their old places, 60 to 440 and 480
    // to 860, they don't: 480 < 440 is false, so offers that keep them side by side are passed
    // over.
    for (const ShapeFrames& offer : rearrangementsOf(made.on(1)))
        if (offer[1].left() < offer[3].right() && offer[3].left() < offer[1].right()) {
            ++stacked;
            EXPECT_LT(offer[1].top(), offer[3].top());
        }
    // Without this the test would also pass if no offer stacked the texts and the order was not
    // looked at even once.
    EXPECT_GT(stacked, 0);
}

// A shape drawn on a picture points at something in it. It must keep its distance from the
// picture's corner, and the picture its size, or it would point elsewhere.
TEST_F(Rearranging, LeavesWhatSomebodyHasDrawnAsItStandsToThePicture)
{
    Deck made = textBesidePicture();
    const QRectF drawn(540, 400, 200, 60);
    made.shape().text("Water").lastShape().setFrame(drawn);
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    for (const ShapeFrames& offer : offers) {
        // Exactly the old size, unlike the first test, where the picture may grow: scaling would
        // shift what lies under the drawn shape.
        EXPECT_EQ(offer[2].size(), made.shape(1, 3).frame().size());
        EXPECT_EQ(offer[3].topLeft() - offer[2].topLeft(), drawn.topLeft() - made.shape(1, 3).frame().topLeft());
    }
    // Now it reaches from 400 to 600 and touches the text's side as well as the picture. Neither
    // can go without the other, so there is nothing to offer.
    made.shape(1, 4).setFrame({400, 400, 200, 60}); // it joins both
    EXPECT_TRUE(rearrangementsOf(made.on(1)).empty());
}

// Everything at the left is one block and has to move by one and the same distance, while the
// title and the shape in the corner stay.
TEST_F(Rearranging, ExchangesAPictureAndTheDrawnTextBesideItWithAllThatBelongsToThem)
{
    Deck made = textBesidePicture();
    for (const double top : {160., 240., 320.})
        made.shape().text("Water every day").lastShape().setFrame({80, top, 300, 60});
    made.shape(1, 2).setFrame({80, 390, 380, 60});
    // Its width is 0, yet its frame is not null: QRectF::isNull asks for width and height both to
    // be 0, and this one is 280 high.
    made.shape().lastShape().setFrame({70, 160, 0, 280});  // a line at their side
    made.shape().lastShape().setFrame({890, 465, 40, 40}); // in the page's corner
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_EQ(offers.size(), 1u);
    const ShapeFrames& frames = offers.front();
    EXPECT_TRUE(frames[0].isNull());
    EXPECT_TRUE(frames.last().isNull());
    EXPECT_LT(frames[2].right(), frames[1].left());
    // How far the first text goes; the others of the block are measured against it.
    const double way = frames[1].left() - made.shape(1, 2).frame().left();
    // Leaves out frame 0, the title, and the last one, the corner, which stay, and in the loop
    // frame 2, the picture, which goes the other way.
    for (int i = 1; i < frames.size() - 1; ++i)
        if (i != 2) {
            EXPECT_NEAR(frames[i].left() - made.shape(1, i + 1).frame().left(), way, 0.1) << i;
        }
}

// Here the title belongs to the column of words and changes sides with it, whichever side the
// photo is on at first.
TEST_F(Rearranging, TurnsAPageWhoseTitleStandsBesideAPhoto)
{
    // The page is 960 by 540, so the first photo fills its right half up to three edges: 480 + 480
    // = 960.
    const std::pair<QRectF, QRectF> cases[] = {{{480, 0, 480, 540}, {40, 60, 400, 60}},    // at the edge of the page
                                               {{500, 50, 400, 400}, {40, 60, 400, 60}},   // large
                                               {{40, 120, 400, 300}, {480, 30, 400, 60}}}; // with its words
    for (const auto& [photo, head] : cases) {
        Deck made = textBesidePicture();
        made.shape(1, 1).setFrame(head);
        made.shape(1, 2).setFrame({head.left(), 160, 400, 200});
        made.shape(1, 3).setFrame(photo);
        made.shape().text("Water every day").lastShape().setFrame({head.left(), 380, 300, 40});
        const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
        ASSERT_EQ(offers.size(), 1u) << photo.left();
        const ShapeFrames& frames = offers.front();
        // Both sides of the comparison are truth values: a photo that was right of the title must
        // now be left of it, and the other way round. In the first case 480 > 40 holds, so the
        // photo has to come first.
        EXPECT_EQ(frames[2].left() < frames[0].left(), photo.left() > head.left());
        // Title and text began at the same left edge and still have to, within a point.
        EXPECT_NEAR(frames[0].left(), frames[1].left(), 1);
    }
}

// If words and photo simply changed places, the words would begin near the photo's left edge at
// 20. The titles of the layout begin at 100, and that is the limit.
TEST_F(Rearranging, BringsNoWordsFurtherOutThanTheTitlesOfTheDeck)
{
    Deck made = textBesidePicture();
    // Changes the layout's title, not the slide's. The slide's own title gets a frame of its own
    // below, so the 100 is to be found in the layout alone.
    for (Shape* shape : made.on(1).layout()->shapes().range())
        if (shape->isTitle())
            shape->setFrame({100, 20, 700, 60});
    made.shape(1, 1).setFrame({480, 30, 300, 60});
    made.shape(1, 2).setFrame({480, 160, 300, 200});
    made.shape(1, 3).setFrame({20, 120, 300, 300});
    made.shape().text("Water every day").lastShape().setFrame({480, 380, 300, 40});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_EQ(offers.size(), 1u);
    // 99 is the layout's 100 with a point for rounding.
    EXPECT_GE(offers.front()[1].left(), 99);
}

// The picture goes to the left, below the title. It must keep off the title's letters by more than
// 20 points, and a line of text right below the title stays with it.
TEST_F(Rearranging, LeavesALineAtItsTitleAndAirBelowThat)
{
    Deck made = textBesidePicture();
    Shape& title = made.shape(1, 1);
    title.setFrame({60, 40, 300, 60});
    title.textFrame().textRange().font().setSize(40);
    // The picture moves up to number 2 by this and the text added next becomes 3, so the frames
    // are title, picture, text and, in the second round, the line.
    made.shape(1, 2).remove();
    made.shape().text("Water every day, and more of it in July").lastShape().setFrame({60, 260, 380, 80});
    // The order matters: the line added in the second round remains in the deck, so the round
    // without it has to come first.
    for (const bool hasLine : {false, true}) {
        made.shape(1, 2).setFrame({560, hasLine ? 200.0 : 80.0, 300, 215});
        if (hasLine)
            made.textBox("From the first beans to the last").lastShape().setFrame({60, 105, 380, 30});
        const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
        ASSERT_EQ(offers.size(), 1u);
        EXPECT_LT(offers[0][1].right(), offers[0][2].left());
        // Measured from the lower end of the letters and not of the title's frame, which may be
        // higher or lower than what is written in it.
        EXPECT_GT(offers[0][1].top(),
                  title.textFrame().textRange().boundTop() + title.textFrame().textRange().boundHeight() + 20);
        // The first round has only three frames, so offers[0][3] may be read only after !hasLine
        // has failed.
        EXPECT_TRUE(!hasLine || offers[0][3].isNull());
    }
}

// The head of this slide is two plain texts in letters of 26 and 20, smaller than the figures in
// 50. Size alone would make a figure the title; the place at the top has to count.
TEST_F(Rearranging, LeavesWordsAtTheHeadThereWhereFiguresAreLarger)
{
    Deck made = deck().slide();
    const auto addText = [&](const QString& text, const QRectF& frame, double letters) {
        made.textBox(text).lastShape().setFrame(frame);
        made.lastShape().textFrame().textRange().font().setSize(letters);
    };
    addText("Gardens", {95, 20, 140, 40}, 26);
    addText("in spring", {245, 22, 300, 34}, 20);
    made.picture(plainImage(Qt::darkGreen)).lastShape().setFrame({55, 100, 540, 390});
    // Each figure has its words 66 below its top, as 100 and 166, and the pairs stand 130 apart.
    for (const double top : {100., 230., 360.}) {
        addText("4,110", {635, top, 270, 60}, 50);
        addText("beans on all the beds", {635, top + 66, 270, 36}, 20);
    }
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    // Frames 0 and 1 are the two texts at the head, 2 is the picture and 3 the first figure.
    EXPECT_TRUE(offers[0][0].isNull() && offers[0][1].isNull());
    EXPECT_LT(offers[0][3].left(), offers[0][2].left());
}

// The caption goes along with its picture, even where the picture could use the space otherwise.
TEST_F(Rearranging, ExchangesATextWithAPictureAndItsCaption)
{
    Deck made = textBesidePicture();
    // It ends at 400 and the picture begins at 480.
    made.shape(1, 2).setFrame({30, 160, 370, 200}); // there is room for a wider one
    made.shape(1, 3).setFrame({480, 160, 450, 250});
    made.textBox("Beans in July").lastShape().setFrame({480, 415, 450, 30});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    EXPECT_LT(offers[0][2].right(), offers[0][1].left() + 10);
    // The caption began 255 below the picture's top, 415 - 160, at the same left edge. The same
    // distance also means that the picture has kept its height.
    EXPECT_EQ(offers[0][3].topLeft() - offers[0][2].topLeft(), QPointF(0, 255));
}

// Pictures of different heights, 150 to 180, and at different tops, 130 to 230, have to come out
// as a row of one top and one height, each with its words below.
TEST_F(Rearranging, StandsPicturesWithTheirWordsInAnEvenRow)
{
    const std::array<QRectF, 4> pictures{
        QRectF{60, 140, 180, 160}, {270, 230, 130, 150}, {470, 130, 120, 180}, {680, 140, 180, 160}};
    for (const size_t count : {3u, 4u}) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.shape(1, 1).setFrame({60, 40, 800, 60});
        made.shape(1, 1).textFrame().textRange().setText("Gardens");
        // Puts a picture at the odd frames 1, 3, 5 and its words at the even frame after it; the
        // title is 0 and the long text comes last.
        for (size_t i = 0; i < count; ++i) {
            made.picture(plainImage(Qt::darkGreen, 60 + 10 * int(i), 60)).lastShape().setFrame(pictures[i]);
            made.textBox("Beans in bed " + QString::number(i))
                .lastShape()
                .setFrame({pictures[i].left(), pictures[i].bottom() + 4, 130, 30});
            made.lastShape().textFrame().textRange().font().setSize(12);
        }
        // With three pictures the long text is as narrow as a caption, 160, and stands far below
        // the first one; with four it runs across the page. In both cases it is not taken for
        // words of a picture.
        made.textBox("All of them need water every day until the end of June, and so do the flowers at the gate")
            .lastShape()
            .setFrame({60, 440, count == 3 ? 160.0 : 840.0, 30});
        made.lastShape().textFrame().textRange().font().setSize(12);
        const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
        ASSERT_FALSE(offers.empty()) << count;
        const ShapeFrames& row = offers.front();
        EXPECT_TRUE(row.last().isNull());
        for (int picture = 1; picture < 2 * int(count); picture += 2) {
            EXPECT_NEAR(row[picture].top(), row[1].top(), 0.1);
            EXPECT_NEAR(row[picture].height(), row[1].height(), 0.1);
            EXPECT_GT(row[picture + 1].top(), row[picture].bottom());
            // Words may be shifted a little against their picture, but by less than 10 points, so
            // they still clearly belong to it.
            EXPECT_LT(std::abs(row[picture + 1].left() - row[picture].left()), 10);
        }
    }
}

// In an even row the photos get one height, which could leave the second, 100 wide at first,
// little room for a name in a box of 220. The names must still fit on one line each.
TEST_F(Rearranging, LeavesTheNamesBelowNarrowPhotosTheirLine)
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).setFrame({60, 40, 800, 60});
    made.shape(1, 1).textFrame().textRange().setText("Gardeners");
    const std::pair<const char*, QRectF> gardeners[] = {{"Dr Margarete Sommerfeld", {60, 140, 200, 130}},
                                                        {"Prof. Jonathan Winterburn", {370, 140, 100, 150}},
                                                        {"Dr Elisabeth Herbstreuter", {640, 140, 220, 130}}};
    for (const auto& [name, photo] : gardeners) {
        made.picture(plainImage(Qt::darkGreen, 60, int(photo.width()))).lastShape().setFrame(photo);
        made.textBox(name).lastShape().setFrame({photo.left(), photo.bottom() + 4, 220, 30});
        made.lastShape().textFrame().textRange().font().setSize(14);
    }
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    // Carried out, because the number of lines is known only from the text as it is laid out at
    // its new width.
    ASSERT_EQ(rearrange(made.on(1), offers.front()), S_OK);
    // Shapes 2 and 4 are the first two photos, 130 and 150 high before.
    EXPECT_NEAR(made.shape(1, 2).height(), made.shape(1, 4).height(), 0.1);
    // The names follow their photos, so they are the odd numbers after the title.
    for (const int name : {3, 5, 7})
        EXPECT_EQ(made.shape(1, name).textFrame().textRange().lineCount(), 1) << name;
}

// The pictures are almost level already, with one top and heights of 190 and 200. An arrangement
// that differs from another by a few points is no choice for the user and must be left out.
TEST_F(Rearranging, OffersNothingThatIsAlmostTheEvenRow)
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).setFrame({60, 40, 800, 60});
    made.shape(1, 1).textFrame().textRange().setText("Gardens");
    const auto addText = [&](const QString& text, const QRectF& frame) {
        made.textBox(text).lastShape().setFrame(frame);
        made.lastShape().textFrame().textRange().font().setSize(20);
    };
    for (const QRectF& picture : {QRectF(80, 145, 200, 190), QRectF(490, 145, 160, 200)}) {
        made.picture(plainImage(Qt::darkGreen, 60, int(picture.width()))).lastShape().setFrame(picture);
        addText("The gardens at the river", {picture.left(), picture.bottom() + 10, 240, 30});
    }
    addText("The gardens along the river were planted in spring.", {60, 440, 376, 30});
    EXPECT_EQ(rearrangementsOf(made.on(1)).size(), 2u); // a third one differed by some points
}

// A picture at the right and three in a column at the left, each with its words beside it, become
// a row with the words below. If one picture lacks its words, the row would have a gap and is not
// offered.
TEST_F(Rearranging, StandsPicturesWithWordsAtTheirSideInARowAboveThese)
{
    for (const bool hasWordsForAll : {false, true}) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.shape(1, 1).setFrame({60, 40, 800, 60});
        made.shape(1, 1).textFrame().textRange().setText("Gardens");
        // The picture at 500 is added first and gets frame 1, though it stands furthest right; the
        // column follows as 3, 5 and 7.
        for (const auto& [left, top] : {std::pair(500, 130), {60, 130}, {60, 230}, {60, 330}}) {
            made.picture(plainImage(Qt::darkGreen, 60, 60 + top / 10)).at(left, top, 70, 70);
            // In the first round only the three at left = 60 get words.
            if (hasWordsForAll || left == 60)
                made.textBox("Beans in bed " + QString::number(top + left) + " want water")
                    .at(left + 90, top + 10, 300, 30);
        }
        const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
        ASSERT_EQ(offers.size(), hasWordsForAll ? 1u : 0u);
        // hasWordsForAll comes first in the condition, as without it there is no offer and
        // offers[0] must not be touched.
        for (int picture = 1; hasWordsForAll && picture < offers[0].size(); picture += 2) {
            const int next = (picture + 2) % 8; // the one at the right comes last
            EXPECT_EQ(offers[0][picture].top(), offers[0][1].top());
            EXPECT_GT(offers[0][picture + 1].top(), offers[0][picture].bottom());
            // For the pictures 3 and 5 next is 5 and 7, and these pairs are compared. For 1 and 7
            // one of the first two terms is true and the frames are not looked at.
            EXPECT_TRUE(picture == 1 || next == 1 || offers[0][picture].right() < offers[0][next].left());
        }
    }
}

// Photos that cover each other or stand unevenly are put together without overlap, uncut, with the
// text below them. Two that already stand side by side with a gap of 10, from 470 to 480, give no
// offer.
TEST_F(Rearranging, GathersPhotosThatStandAnyhowInABlockAboveTheirText)
{
    const struct {
        std::vector<QRectF> photos;
        size_t offers;
    } cases[] = {{{{30, 30, 500, 300}, {480, 260, 440, 264}}, 1}, // one lies on the other
                 {{{30, 30, 500, 300}, {60, 60, 500, 300}}, 1},
                 {{{34, 26, 440, 369}, {500, 26, 427, 287}, {500, 330, 200, 117}}, 1},
                 {{{30, 30, 440, 264}, {480, 30, 440, 264}}, 0}}; // as they should
    // A deck for each case, the photos first and the text last, so offers[0].last() is the text
    // whatever the number of photos.
    for (const auto& one : cases) {
        Deck made = deck().slide();
        for (const QRectF& photo : one.photos)
            made.picture(plainImage(QColor::fromHsv(int(photo.left()) % 360, 200, 90), int(photo.width()), 40))
                .lastShape()
                .setFrame(photo);
        made.textBox("The summer in our gardens").at(40, 450, 380, 40);
        const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
        ASSERT_EQ(offers.size(), one.offers) << one.photos[0].width();
        for (int i = 0; !offers.empty() && i < int(one.photos.size()); ++i) {
            // The same ratio of width to height, as 500 / 300 = 1.67, shows that a photo is scaled
            // and not stretched.
            EXPECT_NEAR(offers[0][i].width() / offers[0][i].height(), one.photos[i].width() / one.photos[i].height(),
                        0.01);
            EXPECT_GT(offers[0].last().top(), offers[0][i].bottom() - 1);
            // Compares each photo only with those before it, so that each pair is looked at once.
            for (int k = 0; k < i; ++k)
                EXPECT_FALSE(offers[0][i].intersects(offers[0][k]));
        }
    }
}

// The photos overlap, so the sum of their areas, 4 * 40000 = 160000, says too much: together they
// show a square of 340 by 340, which is 115600. What a collage shows has to be measured against
// that.
TEST_F(Rearranging, GathersNoPhotosThatWouldShowMuchLessTogether)
{
    Deck made = deck().slide();
    std::vector<int> photos;
    for (const QRectF& photo :
         {QRectF(100, 40, 200, 200), {240, 40, 200, 200}, {100, 180, 200, 200}, {240, 180, 200, 200}}) {
        // The size before the addition is the photo's index among the shapes: 0, 1, 2, 3.
        photos.push_back(int(photos.size()));
        made.picture(plainImage(QColor::fromHsv(60 * photos.back(), 200, 90))).lastShape().setFrame(photo);
    }
    // A square of 306 has 93636, some 81 percent of what is seen now, and is refused; one of 340
    // has as much as before and is accepted.
    for (const auto& [side, isEnough] : {std::pair(306, false), {340, true}}) // all four lie on one spot
        EXPECT_EQ(!framesInCollage(made.on(1).shapes().range().shapes(), photos, QRectF(0, 0, side, side), {}).empty(),
                  isEnough)
            << side;
}

// Texts around a photo are gathered in one column at its left, from the top down. If the picture
// is a plain drawing, or a third short text stands beside it, they are taken for notes on the
// picture and stay.
TEST_F(Rearranging, GathersTheTextsAroundAPhotoAtItsSideUnlessTheyAreNotesOnIt)
{
    QImage photo(440, 290, QImage::Format_RGB32);
    // Gives neighbouring pixels different reds, from 90 to 120 in steps of 5, so that this image
    // is not one plain area. At x = 2, y = 1 the rest of 5 by 7 is 5, and the red is 115.
    for (int y = 0; y < photo.height(); ++y)
        for (int x = 0; x < photo.width(); ++x)
            photo.setPixel(x, y, qRgb(90 + 5 * ((x + 3 * y) % 7), 120, 90));
    const std::pair<const char*, QRectF> texts[] = {
        {"The gardens along the river were planted in spring, and they need water", {60, 110, 840, 40}},
        {"Beans on 11 beds", {60, 220, 200, 40}},
        {"Peas on 7 beds", {650, 230, 200, 40}},
        {"From June on there is no water for the gardens along the river any more", {60, 430, 840, 40}},
        {"Corn on 3 beds", {60, 320, 200, 40}}};
    const struct {
        QImage picture;
        int texts;
        size_t offers;
    } cases[] = {{photo, 4, 1}, {plainImage(Qt::darkGreen, 60, 40), 4, 0}, {photo, 5, 0}};
    for (const auto& one : cases) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.shape(1, 1).setFrame({60, 30, 800, 60});
        made.shape(1, 1).textFrame().textRange().setText("Gardens");
        made.picture(one.picture).at(290, 190, 330, 220);
        // Takes the texts from the front of the list, so the third short one, on the corn, is
        // there only in the case with 5.
        for (int i = 0; i < one.texts; ++i)
            made.textBox(texts[i].first).lastShape().setFrame(texts[i].second);
        const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
        ASSERT_EQ(offers.size(), one.offers) << one.texts;
        for (int text = 2; !offers.empty() && text < offers[0].size(); ++text) {
            EXPECT_LT(offers[0][text].right(), offers[0][1].left());
            // The four texts are listed by their tops, 110, 220, 230, 430, so each must come out
            // below the one before it. Text 2 has none before it; frame 1 is the photo.
            EXPECT_TRUE(text == 2 || offers[0][text].top() > offers[0][text - 1].top()) << text;
        }
    }
}

// The marks of a list stand left of its lines. When the list comes to stand right of the picture,
// its marks need the room too, not only its letters.
TEST_F(Rearranging, KeepsTheMarksOfAListOffThePictureThatComesBeforeIt)
{
    Deck made = textBesidePicture();
    Shape& list = made.shape(1, 2);
    list.setFrame({80, 160, 420, 140});
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    // The two indents are of equal size and opposite sign, so the first line with its mark hangs
    // out to the left of the others.
    look.set(text::LeftIndent, 40 * 20);
    look.set(text::FirstLineIndent, -40 * 20);
    list.drawing().textBody()->apply(look, 0, words.size());
    list.textFrame().textRange().paragraphFormat().setBulletKind(BulletCharacter);
    made.shape().text("Water every day").lastShape().setFrame({160, 320, 300, 60});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_EQ(offers.size(), 1u);
    // Compares the left side of the whole frame, marks included, with the picture's right side.
    EXPECT_GT(offers[0][1].left(), offers[0][2].right());
}

// On a cover with large letters a changed width would break the lines anew. Both texts keep their
// width and go to the other side by the same distance, with the margin of 40 now at the right.
TEST_F(Rearranging, LeavesTheWordsOfACoverTheirLinesAndMargin)
{
    for (const double right : {900., 959.}) { // with a margin, and at the page's edge
        Deck made = deck().slide(LayoutBlank);
        made.textBox("Small birds, cold fingers").at(40, 140, 340, 140);
        made.lastShape().textFrame().textRange().font().setSize(44);
        made.textBox("The gardeners of the river, in November").at(40, 330, 340, 40);
        made.picture(plainImage(Qt::darkGreen)).lastShape().setFrame({right - 500, 40, 500, 430});
        const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
        ASSERT_EQ(offers.size(), 1u);
        const ShapeFrames& frames = offers.front();
        // 40 is where both texts began.
        const double way = frames[0].left() - 40;
        EXPECT_NEAR(frames[1].left() - 40, way, 0.1);
        EXPECT_EQ(frames[0].width(), 340);
        const TextRange title = made.shape(1, 1).textFrame().textRange();
        // The bounds are still those at the old place, so the distance is added. The letters, not
        // the frame, have to end at 920 or before.
        EXPECT_LE(title.boundLeft() + title.boundWidth() + way, 960 - 40);
        // The picture ended a point before the page's edge, 960 - 959 = 1, and has to begin a
        // point after the other edge.
        if (right > 950)
            EXPECT_NEAR(frames[2].left(), 960 - right, 0.1);
    }
}

// The picture begins at 50, further out than the title at 80. A text that takes the picture's side
// must line up with the title instead of the picture's old edge.
TEST_F(Rearranging, BeginsATextWhereTheTitleDoes)
{
    Deck made = textBesidePicture();
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    title.setFrame({80, 40, 800, 60});
    made.shape(1, 2).setFrame({480, 160, 400, 200});
    made.shape(1, 3).setFrame({50, 160, 400, 267});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    for (const ShapeFrames& offer : offers)
        if (offer[0].isNull())
            EXPECT_GE(offer[1].left(), 79);
}

// The heading is the last shape, frame 3, and its text is frame 1. Whatever the offer, the heading
// stays 40 above the text, 190 - 150.
TEST_F(Rearranging, KeepsAHeadingAboveItsText)
{
    Deck made = textBesidePicture();
    made.shape(1, 2).setFrame({60, 190, 400, 200});
    made.textBox("Beans").lastShape().setFrame({60, 150, 400, 30});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    for (const ShapeFrames& offer : offers)
        EXPECT_NEAR(offer[1].top() - offer[3].top(), 40, 0.1);
}

// The caption begins 8 below the picture and ends at 518 of 540. No offer at all is expected here,
// rather than one that leaves the caption behind.
TEST_F(Rearranging, PartsNoPictureFromItsCaptionAtTheFoot)
{
    Deck made = textBesidePicture();
    made.shape(1, 3).setFrame({520, 160, 300, 320});
    made.textBox("Beans in July").lastShape().setFrame({560, 488, 200, 30});
    EXPECT_TRUE(rearrangementsOf(made.on(1)).empty());
}

// A table of slides on which things belong together in different ways. The ones marked false must
// give no offer; the ones marked true are close to them and show that the refusal comes from that
// one difference.
TEST_F(Rearranging, TearsNothingApart)
{
    const auto addRows = [](Deck& made, double left, double top) {
        // Four rows of a number and its text, 70 apart: from a top of 160 they begin at 160, 230,
        // 300 and 370 and end at 410.
        for (int row = 0; row < 4; ++row) {
            made.shape().text(QString::number(row + 1)).lastShape().setFrame({left, top + 70 * row, 40, 40});
            made.shape().text("Water every day").lastShape().setFrame({left + 60, top + 70 * row, 300, 40});
        }
    };
    struct Case {
        const char* name;
        std::function<void(Deck&)> edit;
        bool isOffered;
    };
    const Case cases[] = {
        {"rows of a list", [&](Deck& made) { addRows(made, 60, 160); }, true},
        {"the first row beside the title", [&](Deck& made) { addRows(made, 60, 60); }, false},
        {"texts with a line to the picture",
         [](Deck& made) {
             for (const double top : {160., 300.})
                 made.textBox("Over a hundred beans came up here in spring").lastShape().setFrame({60, top, 300, 60});
             // Runs from the right end of the texts, 60 + 300 = 360, to 600, where the picture
             // stands, and so ties them together.
             made.on(1).shapes().addLine(360, 180, 600, 220);
         },
         false},
        {"a picture below the list",
         [&](Deck& made) {
             addRows(made, 60, 160);
             // After the text has been removed the picture is number 2. Its top at 415 is just
             // below the last row, which ends at 410.
             made.shape(1, 2).setFrame({520, 415, 300, 110});
         },
         false},
        {"pictures of one row",
         [&](Deck& made) {
             addRows(made, 60, 160);
             // Stands between the rows, which end at 420, and the other picture, so there is not
             // one picture against one list.
             made.picture(plainImage(Qt::red)).lastShape().setFrame({430, 160, 40, 200});
         },
         false},
        {"a picture beside others",
         [&](Deck& made) {
             for (const double top : {160., 280.}) {
                 made.picture(plainImage(Qt::red)).lastShape().setFrame({60, top, 130, 80});
                 made.shape().text("Water every day").lastShape().setFrame({60, top + 85, 130, 30});
                 made.shape().text("Water every day").lastShape().setFrame({230, top, 130, 60});
             }
         },
         false},
        {"a picture in a faint window",
         [&](Deck& made) {
             addRows(made, 60, 160);
             // Light grey and without an outline, it still counts as a window, because the picture
             // stands in it.
             Shape& window = *made.on(1).layout()->shapes().addShape("rect", 510, 150, 320, 220);
             window.setFill(drawing::Fill::solid(drawing::Color::fromRgb(qRgb(235, 235, 235))));
             window.lineFormat().setVisible(false);
         },
         false},
        {"a window below a sheet",
         [&](Deck& made) {
             addRows(made, 60, 160);
             made.on(1).layout()->shapes().addShape("rect", 510, 150, 320, 220);
             // Added after the window and as large as the page, it covers the window, so the
             // picture is free to move again.
             made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 540);
         },
         true},
    };
    for (const Case& one : cases) {
        Deck made = textBesidePicture();
        made.shape(1, 1).setFrame({60, 40, 300, 60});
        // Makes the picture number 2 for the edits that follow.
        made.shape(1, 2).remove();
        one.edit(made);
        EXPECT_EQ(!rearrangementsOf(made.on(1)).empty(), one.isOffered) << one.name;
    }
}

// Two labels reach 50 into the drawing, from 490 to 590 where it begins at 540, and one stands 12
// to the right of it. They must keep their places relative to its corner.
TEST_F(Rearranging, KeepsTheLabelsOfADrawingAtIt)
{
    Deck made = textBesidePicture();
    const QRectF drawing(540, 160, 240, 180);
    made.shape(1, 3).setFrame(drawing);
    const QPointF labels[] = {{490, 180}, {490, 260}, {792, 180}};
    for (const QPointF& place : labels)
        made.textBox("Beans\rin July").lastShape().setFrame({place, QSizeF(100, 60)});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    // Label i is frame i + 3, after title, text and drawing. The first one has to stay at (-50,
    // 20) from the drawing's corner.
    for (const ShapeFrames& offer : offers)
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(offer[i + 3].topLeft() - offer[2].topLeft(), labels[i] - drawing.topLeft());
}

// One large picture stands beside two stacked ones with the same top, 130, and the same lower end,
// 390. The remark 35 below the large one has to stay below it.
TEST_F(Rearranging, KeepsPicturesLevelAndRemarksBelowThem)
{
    Deck made = textBesidePicture();
    made.shape(1, 2).remove();
    made.shape(1, 2).setFrame({60, 130, 350, 260});
    made.picture(plainImage(Qt::blue)).lastShape().setFrame({420, 130, 250, 110});
    made.picture(plainImage(Qt::red)).lastShape().setFrame({420, 250, 250, 140});
    made.textBox("Beans in July, and the river").lastShape().setFrame({60, 425, 350, 30});
    made.lastShape().textFrame().textRange().font().setSize(14);
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    for (const ShapeFrames& offer : offers) {
        EXPECT_NEAR(offer[1].top(), offer[2].top(), 5);
        EXPECT_GT(offer[4].top(), offer[1].bottom());
    }
}

// Pictures of one row keep their difference in height and top, so that none grows at the cost of
// its neighbour.
TEST_F(Rearranging, KeepsPicturesOfOneRowLevelAndAsLargeAsEachOther)
{
    const struct {
        std::vector<QRectF> pictures, texts;
    } cases[] = {{{{36, 40, 430, 322}, {490, 40, 286, 214}, {490, 272, 286, 214}}, {{36, 380, 430, 90}}},
                 {{{36, 242, 560, 177}, {643, 246, 247, 174}}, {{86, 166, 792, 29}, {205, 425, 260, 29}}}};
    for (const auto& [pictures, texts] : cases) {
        Deck made = deck().slide();
        for (const QRectF& frame : pictures)
            made.picture(plainImage(Qt::darkGreen)).lastShape().setFrame(frame);
        for (const QRectF& frame : texts)
            made.textBox("What do you see? Look for a minute").lastShape().setFrame(frame);
        const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
        EXPECT_FALSE(offers.empty());
        for (const ShapeFrames& offer : offers) {
            // In the second case the tops differ by 4 already, 242 and 246, so the old difference
            // is compared and not 0.
            EXPECT_NEAR(offer[0].top() - offer[1].top(), pictures[0].top() - pictures[1].top(), 5);
            // The ratios are 322 / 214 = 1.5 and 177 / 174 = 1.02; both pictures may grow, but
            // only together.
            EXPECT_NEAR(offer[0].height() / offer[1].height(), pictures[0].height() / pictures[1].height(), 0.1);
        }
    }
}

// Two texts that begin at 140 side by side must not come out at slightly different heights.
TEST_F(Rearranging, KeepsTextsLevel)
{
    Deck made = textBesidePicture();
    made.shape(1, 1).setFrame({60, 40, 400, 60});
    made.shape(1, 2).setFrame({60, 140, 380, 200});
    made.shape(1, 3).setFrame({780, 330, 120, 90});
    made.textBox("They need no water.").lastShape().setFrame({480, 140, 250, 40});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    EXPECT_FALSE(offers.empty());
    for (const ShapeFrames& offer : offers) {
        // The tops are compared only if the texts stand beside each other and share some height;
        // texts below each other have no reason to be level.
        const bool areBeside = offer[1].right() <= offer[3].left() || offer[3].right() <= offer[1].left();
        if (areBeside && offer[1].top() < offer[3].bottom() && offer[3].top() < offer[1].bottom())
            EXPECT_NEAR(offer[1].top(), offer[3].top(), 9);
    }
}

// The picture begins at the title's height and only 30 to its right, so growing to the left would
// run into the large letters.
TEST_F(Rearranging, LetsNoPictureGrowIntoTheTitle)
{
    Deck made = textBesidePicture();
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    title.textFrame().textRange().setText("Gardens, a river");
    title.textFrame().textRange().font().setSize(48);
    title.setFrame({40, 60, 360, 80});
    made.shape(1, 2).setFrame({40, 145, 360, 150});
    made.shape(1, 3).setFrame({430, 60, 370, 185});
    made.textBox(words).lastShape().setFrame({430, 261, 470, 100});
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    // The title's bounds are read from the slide as it is, so they hold only for offers in which
    // it stays.
    for (const ShapeFrames& offer : offers)
        if (offer[0].isNull())
            EXPECT_FALSE(offer[2].intersects(boundsOf(title.textFrame().textRange())));
}

// Text and picture begin 110 below the title's frame, 190 - 80, and much of that air has to
// remain. The remark begins 2 below the picture, 392 - 390.
TEST_F(Rearranging, KeepsTheAirBelowTheTitleAndWordsBelowTheirPicture)
{
    const QString remark = "They need no water until the end of June, and the first beans are ripe in July.";
    Deck made = textBesidePicture();
    made.shape(1, 1).setFrame({60, 30, 840, 50});
    made.shape(1, 1).textFrame().textRange().font().setSize(40);
    made.shape(1, 2).setFrame({60, 190, 400, 200});
    made.shape(1, 3).setFrame({520, 190, 300, 200});
    made.textBox(remark).lastShape().setFrame({520, 392, 300, 40});
    made.lastShape().textFrame().textRange().font().setSize(12);
    const TextRange title = made.shape(1, 1).textFrame().textRange();
    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_FALSE(offers.empty());
    for (const ShapeFrames& offer : offers) {
        EXPECT_GT(std::min(offer[1].top(), offer[2].top()), title.boundTop() + title.boundHeight() + 35);
        // Offers may put the remark elsewhere; only where it is below the picture must it keep the
        // gap of 2 and stay centred under it.
        if (offer[3].top() > offer[2].bottom() - 5) {
            EXPECT_NEAR(offer[3].center().x(), offer[2].center().x(), 2);
            EXPECT_NEAR(offer[3].top(), offer[2].bottom() + 2, 2);
        }
    }
}

// Two null frames would move nothing, but the slide has three shapes. The number alone shows that
// the frames belong to another state of the slide.
TEST_F(Rearranging, RefusesFramesOfAnotherSlide)
{
    Deck made = textBesidePicture();
    EXPECT_EQ(rearrange(made.on(1), ShapeFrames(2)), E_ABORT);
}

// A slide with nothing but a title and a list has two other arrangements: the list in two columns
// below the title, or the title at the left and the list beside it.
TEST_F(Rearranging, PutsAListInTwoColumnsOrBesideItsTitle)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Gardens");
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    title.setFrame({60, 40, 840, 60});
    QStringList points;
    for (const char* plant : {"Beans", "Peas", "Roses", "Lilies", "Apples", "Pears", "Plums", "Grapes", "Figs"})
        points << QString(plant) + " by the river";
    Shape& list = made.textBox(points.join('\r')).lastShape();
    // Keeps the frame as it is set below, whatever the length of the text.
    list.textFrame().setAutoSize(FitNone);
    list.textFrame().textRange().font().setSize(30);
    list.setFrame({60, 140, 840, 340});

    const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
    ASSERT_EQ(offers.size(), 2u);
    EXPECT_TRUE(offers[0][0].isNull());
    EXPECT_EQ(offers[0][1].columns, 2);
    // Nine points make columns of five and four, so the list needs far less than its old height of
    // 340.
    EXPECT_LT(offers[0][1].height(), 230);
    EXPECT_LT(offers[1][0].right(), offers[1][1].left());
    EXPECT_GT(offers[1][1].top(), offers[1][0].top() + 2); // the first lines are level

    ASSERT_EQ(inStep(made.presentation(), "Layout", [&] { return rearrange(made.on(1), offers[0]); }), S_OK);
    // The number of columns is part of the frame and has to reach the text along with its place.
    EXPECT_EQ(list.textFrame().columnCount(), 2);
    EXPECT_EQ(list.textFrame().textRange().font().size(), 30);
}

// Six short points would leave much of the page empty in either arrangement. With fourteen both
// are offered, unless they would bring the list onto art or break a long point in a column.
TEST_F(Rearranging, LeavesNoHalfOfThePageEmptyAndNoListOnArtThatItKeptClearOf)
{
    const struct {
        int points;
        bool hasArt;
        size_t offers;
        // Used by the cases that name no last point of their own.
        const char* last = "Grapes";
    } cases[] = {{6, false, 0},
                 {14, false, 2},
                 {14, true, 0},
                 {14, false, 1, "Grapes, which are sown beside the southern wall in May"}}; // would break in a column
    for (const auto& [points, hasArt, count, last] : cases) {
        Deck made = deck().slide(LayoutTitleOnly);
        made.shape(1, 1).textFrame().textRange().setText("Gardens");
        made.shape(1, 1).textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
        made.shape(1, 1).setFrame({60, 40, 500, 60});
        // One fewer of the short points and then the last one, so the list has as many paragraphs
        // as the case says.
        Shape& list = made.textBox(QString("Beans\r").repeated(points - 1) + last).lastShape();
        list.textFrame().setAutoSize(FitNone);
        list.textFrame().textRange().font().setSize(20);
        list.setFrame({60, 150, 840, 350});
        if (hasArt) {
            // Lies from 500 to 900, within the list's frame of 60 to 900, but the short lines at
            // the left end before it. A second column would stand on it.
            Shape& disc = *made.on(1).layout()->shapes().addShape("ellipse", 500, 100, 400, 400);
            disc.setFill(drawing::Fill::solid(drawing::Color::fromRgb(qRgb(230, 230, 230))));
            disc.lineFormat().setVisible(false);
        }
        const std::vector<ShapeFrames> offers = rearrangementsOf(made.on(1));
        EXPECT_EQ(offers.size(), count) << points << last;
        // Two offers mean that the columns come first; with one offer the columns are what was
        // left out, because the long point would break.
        EXPECT_EQ(!offers.empty() && offers.front()[1].columns == 2, count == 2);
    }
}

// A text that shrinks to its frame can also have its lines drawn together. An arrangement that
// fits only that way is a loss and must not be offered.
TEST_F(Rearranging, LaysNoLinesCloserTogether)
{
    Deck made = deck().slide(LayoutTitleOnly);
    Shape& title = made.shape(1, 1);
    title.textFrame().textRange().setText("Gardens");
    title.textFrame().textRange().paragraphFormat().setAlignment(AlignLeft);
    title.setFrame({60, 40, 840, 60});
    Shape& text = made.textBox(QStringList{words, words, words, words}.join('\r')).lastShape();
    text.textFrame().setAutoSize(FitShrinkText);
    text.textFrame().textRange().font().setSize(28);
    text.setFrame({60, 130, 840, 320});
    EXPECT_FALSE(rearrangementsOf(made.on(1)).empty());
    text.textFrame().textRange().font().setSize(29); // beside the title there is room for it, but hardly
    const text::TextBody& body = *text.drawing().textBody();
    // The reduction has to be 0 before, or the comparison after the change would say nothing.
    ASSERT_EQ(body.frameStyle().lineReduction, 0);
    // The offers are computed once and carried out one after the other on the same slide, which is
    // possible as the number of shapes does not change. No offer at all is fine here too.
    for (const ShapeFrames& offer : rearrangementsOf(made.on(1))) {
        ASSERT_EQ(inStep(made.presentation(), "Layout", [&] { return rearrange(made.on(1), offer); }), S_OK);
        EXPECT_EQ(body.frameStyle().lineReduction, 0);
    }
}

// A rectangle of the layout around the picture acts as its frame, so the picture stays or moves
// within it.
TEST_F(Rearranging, LeavesAPictureInItsWindow)
{
    Deck made = textBesidePicture();
    // Shows that there are offers without the window, so what follows is due to the window alone.
    EXPECT_FALSE(rearrangementsOf(made.on(1)).empty());
    made.on(1).layout()->shapes().addShape("rect", 510, 150, 320, 220)->setName("Window");
    for (const ShapeFrames& offer : rearrangementsOf(made.on(1)))
        EXPECT_TRUE(offer[2].isNull() || QRectF(510, 150, 320, 220).contains(offer[2]));
    // Added last, it lies over the window. What cannot be seen no longer holds the picture.
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 960, 540); // a sheet hides it
    EXPECT_FALSE(rearrangementsOf(made.on(1)).empty());
}

// The band runs from 20 to 940 and from 250 to 510, with the picture on it and the text above it.
// The picture must not leave the band, nor the text move to the right.
TEST_F(Rearranging, LeavesAPictureOnABandAcrossThePageBelowItsText)
{
    const QRectF band(20, 250, 920, 260);
    Deck made = textBesidePicture();
    made.shape(1, 2).setFrame({60, 170, 400, 60});
    made.shape(1, 3).setFrame({600, 280, 300, 200});
    EXPECT_FALSE(rearrangementsOf(made.on(1)).empty());
    made.on(1).layout()->shapes().addShape("rect", 20, 250, 920, 260);
    for (const ShapeFrames& offer : rearrangementsOf(made.on(1))) {
        // A picture that moves has to stay 5 points inside the band on each side, from 25 to 935
        // and from 255 to 505.
        EXPECT_TRUE(offer[2].isNull() || band.adjusted(5, 5, -5, -5).contains(offer[2]));
        // The text began at 60. A null frame has its left at 0 and passes as well, since then the
        // text stays there.
        EXPECT_LT(offer[1].left(), 100);
    }
}
