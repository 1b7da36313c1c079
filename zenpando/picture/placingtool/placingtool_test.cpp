/*
 * Checks how frames are divided by borders, and runs the tool itself on a slide of the host. The
 * fixture lays four pictures out as a collage, notes their frames and the number of undo steps,
 * and only then opens the tool, so that tests can compare with the state before any adjustment.
 * Mouse events go straight to takeMouse(), and turn() lets the event loop run where timers or a
 * delayed deletion matter. What the listener is told gathers in answers.
 */
#include "zenpando/document/pictures/placing_tags.h"
#include "zenpando/picture/collage/kplacingpicturescontext.h"
#include "zenpando/picture/collage/kplacingpicturesinfo.h"
#include "zenpando/picture/placingtool/kxplacingpicturesscreenshottool.h"
#include "zenpando/picture/placingtool/kxplacingpicturesteaching.h"

#include "host/document/pictureformat.h"
#include "host/shell/kxview.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QElapsedTimer>
#include <QMouseEvent>
#include <QPointer>

namespace
{

constexpr int farAway = 1 << 20; // beyond the slide

using Frames = QVector<QPair<int, QRect>>; // with the picture's number, from the back

// The ids go along, so pictures that have changed places differ from before even when their frames
// are the same size; toRect() rounds, so small fractions don't count.
Frames framesOf(Deck& made)
{
    Frames frames;
    for (Shape* shape : made.on(1).shapes().range())
        frames += {shape->id(), shape->frame().toRect()};
    return frames;
}

class PlacingTool : public HostFixture
{
protected:
    PlacingTool()
        : made(std::shared_ptr<_Presentation>(&presentation(), [](auto*) {}))
    {
        _Slide& slide = made.on(1);
        slide.select();
        slide.shapes().range().remove();
        for (int i = 0; i < 4; ++i)
            slide.shapes().addPicture(pngOf(plainImage(QColor::fromHsl(i * 80, 200, 120), 400 + 100 * i, 400)),
                                      float(20 + 100 * i), 20);
        const std::vector<Shape*> pictures = slide.shapes().range().shapes();
        KPlacingPicturesContext context(slide);
        context.initFromPictures({}, pictures);
        const KPlacingPicturesScheme scheme = context.buildSchemes(4, true).front();
        EXPECT_EQ(made.tool().change([&] { return applyPlacingScheme(scheme, slide, true); }), S_OK);
        before = framesOf(made);
        // Counted after the scheme is applied, so that the step that built the collage is not held
        // against the tool.
        steps = made.tool().undoCount();
        tool = KxPlacingPicturesScreenShotTool::open(view(), readPlacingInfo(*pictures[0]),
                                                     [this](bool isKept) { answers += isKept; });
    }

    ~PlacingTool() override { delete tool; } // it would answer after the members are gone

    void send(QEvent::Type type, const QPoint& point)
    {
        QMouseEvent event(type, point, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        tool->takeMouse(event);
    }

    void drag(const QPoint& from, const QPoint& to)
    {
        send(QEvent::MouseButtonPress, from);
        send(QEvent::MouseMove, to);
        send(QEvent::MouseButtonRelease, to);
    }

    void swapAndMoveBorders()
    {
        drag(tool->frames()[0].center(), tool->frames()[1].center());
        // Diagonal, so the border moves whether it is upright or flat; and 15 - 25 = -10, so the
        // two drags don't cancel out. The handle is read anew each time, as the drag before has
        // moved it.
        for (const int distance : {15, -25}) {
            const QPoint border = tool->splitRoot().borders()[0]->handle.center();
            drag(border, border + QPoint(distance, distance));
        }
    }

    Deck made;
    Frames before;
    int steps = 0;
    QVector<bool> answers;
    QPointer<KxPlacingPicturesScreenShotTool> tool;
};

} // namespace

// In the first case the gap is only 2 wide, 100 and 101, yet the handle covers 97 to 102. A gap of
// 10 gives a handle from 99 to 109. Frames that overlap both ways, a single one and none at all
// have a null handle and no border, but divide() still returns a root.
TEST(PlacingSplit, bordersLieInTheGaps)
{
    const struct {
        QVector<QRect> frames;
        QRect handle;
    } cases[] = {{{QRect(0, 0, 100, 50), QRect(102, 0, 50, 50)}, {97, 0, 6, 50}},
                 {{QRect(0, 0, 100, 50), QRect(110, 0, 50, 50)}, {99, 0, 11, 50}},
                 {{QRect(0, 0, 50, 100), QRect(0, 110, 50, 50)}, {0, 99, 50, 11}},
                 {{QRect(0, 0, 100, 50), QRect(50, 20, 90, 50)}, {}},
                 {{QRect(0, 0, 100, 50)}, {}},
                 {{}, {}}};
    for (const auto& [frames, handle] : cases) {
        const auto root = KPlacingSplitNode::divide(frames);
        EXPECT_EQ(root->handle, handle);
        EXPECT_EQ(root->hasBorder(), !handle.isNull());
        EXPECT_EQ(root->borderAt(handle.center()) != nullptr, root->hasBorder());
    }
    // Around a middle one no straight cut is possible.
    EXPECT_TRUE(KPlacingSplitNode::divide(
                    {{0, 0, 60, 30}, {65, 0, 30, 60}, {35, 65, 60, 30}, {0, 35, 30, 60}, {35, 35, 25, 25}})
                    ->borders()
                    .isEmpty());
}

TEST_F(PlacingTool, allChangesAreOneStep)
{
    ASSERT_TRUE(tool);
    swapAndMoveBorders();
    const Frames after = framesOf(made);
    EXPECT_NE(after, before);
    tool->onOkClicked();
    // The second click must neither answer again nor add a step, although the tool is still there
    // until the event loop runs.
    tool->onOkClicked();
    EXPECT_EQ(answers, QVector<bool>{true});
    EXPECT_EQ(made.tool().undoCount(), steps + 1);
    made.tool().undo();
    EXPECT_EQ(framesOf(made), before);
    made.tool().redo();
    EXPECT_EQ(framesOf(made), after);
    turn(2);
    EXPECT_FALSE(tool);
}

TEST_F(PlacingTool, whateverEndsItRestoresTheSlide)
{
    ASSERT_TRUE(tool);
    // Cancel, a change of slide, and plain deletion, where the destructor has to take the open
    // step back.
    const std::function<void()> ends[] = {[&] { tool->onCancelClicked(); }, [&] { made.on(2).select(); },
                                          [&] { delete tool; }};
    const QString key = readPlacingInfo(made.shape(1, 1));
    for (const std::function<void()>& end : ends) {
        swapAndMoveBorders();
        EXPECT_NE(framesOf(made), before);
        end();
        EXPECT_EQ(answers, QVector<bool>{false});
        EXPECT_EQ(framesOf(made), before);
        EXPECT_EQ(made.tool().undoCount(), steps);
        // Lets the ended tool go away before the next one opens, as a second one is refused while
        // the first is there.
        turn(2);
        made.on(1).select();
        answers.clear();
        tool = KxPlacingPicturesScreenShotTool::open(view(), key, [this](bool isKept) { answers += isKept; });
        ASSERT_TRUE(tool);
    }
}

TEST_F(PlacingTool, picturesStayLargeEnoughToGrasp)
{
    ASSERT_TRUE(tool);
    for (const int distance : {-farAway, farAway}) {
        const QPoint border = tool->splitRoot().borders()[0]->handle.center();
        // The pointer ends far beyond the slide both ways, so the border has to stop by itself and
        // leave every frame its least size.
        drag(border, border + QPoint(distance, distance));
        for (const QRect& frame : tool->frames())
            EXPECT_GE(std::min(frame.width(), frame.height()), 49);
    }
    for (Shape* shape : made.on(1).shapes().range()) {
        const drawing::RelativeRectangle cut = shape->picture().sourceRectangle();
        const QSizeF whole = shape->picture().naturalSize();
        const QRectF frame = shape->frame();
        // What the crop leaves must have the shape of the frame, or the picture would look
        // stretched: one of 400 by 400 in a frame of 100 by 200 keeps half its width, so that 200
        // / 400 equals 100 / 200.
        const double seen = whole.width() * (1 - cut.left - cut.right) / (whole.height() * (1 - cut.top - cut.bottom));
        EXPECT_NEAR(seen / (frame.width() / frame.height()), 1, 0.01);
    }
}

TEST_F(PlacingTool, picturesThatAreShownWholeStaySo)
{
    ASSERT_TRUE(tool);
    // The fixture's tool was opened on pictures not yet marked as whole. It is closed, the
    // pictures are marked and placed anew, and another tool is opened on them.
    tool->onCancelClicked();
    turn(2);
    const ShapeRange pictures = made.on(1).shapes().range();
    for (Shape* picture : pictures) {
        KPlacingPicturesInfo record;
        readPlacingInfo(*picture, &record);
        record.fullPicture = true;
        picture->tags().add(PlacingTag::info, record.toJson());
        ASSERT_EQ(placePictureInFrameWhole(*picture, picture->frame()), S_OK);
    }
    tool = KxPlacingPicturesScreenShotTool::open(view(), readPlacingInfo(*pictures.item(1)));
    ASSERT_TRUE(tool);
    drag(tool->frames()[0].center(), tool->frames()[3].center());
    const Frames swapped = framesOf(made);
    for (const int distance : {-25, 25}) {
        const QPoint border = tool->splitRoot().borders()[0]->handle.center();
        drag(border, border + QPoint(distance, distance));
        for (const Shape* picture : pictures)
            EXPECT_EQ(picture->picture().sourceRectangle(), drawing::RelativeRectangle());
    }
    for (int i = 0; i < swapped.size(); ++i) // the border is back where it was
        EXPECT_NEAR(framesOf(made)[i].second.width(), swapped[i].second.width(), 3);
}

TEST_F(PlacingTool, aClickChangesNothing)
{
    ASSERT_TRUE(tool);
    // No move comes between, so even a release over another picture is not a drag; OK then has
    // nothing to keep and adds no step.
    send(QEvent::MouseButtonPress, tool->frames()[1].center());
    send(QEvent::MouseButtonRelease, tool->frames()[0].center());
    tool->onOkClicked();
    EXPECT_EQ(made.tool().undoCount(), steps);
    EXPECT_EQ(framesOf(made), before);
}

TEST_F(PlacingTool, aDragEndsWhenTheViewChanges)
{
    ASSERT_TRUE(tool);
    EXPECT_FALSE(KxPlacingPicturesScreenShotTool::open(view(), readPlacingInfo(made.shape(1, 1)))); // one is enough
    for (const QPoint& from : {tool->frames()[0].center(), tool->splitRoot().borders()[0]->handle.center()}) {
        send(QEvent::MouseButtonPress, from);
        send(QEvent::MouseMove, from + QPoint(5, 5));
        // If the drag were still on, the release over another picture would swap the two; with the
        // border, even the 5 already moved must leave no trace.
        emit view().zoomChanged();
        send(QEvent::MouseButtonRelease, tool->frames()[1].center());
        EXPECT_EQ(framesOf(made), before);
    }
}

TEST_F(PlacingTool, theDemonstrationIsTakenBackToo)
{
    ASSERT_TRUE(tool);
    tool->onReplayClicked();
    const auto* teaching = tool->findChild<KxPlacingPicturesTeaching*>();
    ASSERT_TRUE(teaching);
    QElapsedTimer clock;
    clock.start();
    // Waits in real time: approach, press, 28 moves and release take 47 ticks of 50 ms, about 2.4
    // s, so 6 s leaves room for a slow run.
    while (framesOf(made) == before && clock.elapsed() < 6000)
        turn();
    EXPECT_NE(framesOf(made), before);
    tool->onTeachingOkClicked();
    EXPECT_EQ(teaching->step(), KxPlacingPicturesTeaching::BorderDemo);
    tool->onTeachingOkClicked();
    tool->onCancelClicked();
    EXPECT_EQ(framesOf(made), before);
    EXPECT_EQ(made.tool().undoCount(), steps);
}
