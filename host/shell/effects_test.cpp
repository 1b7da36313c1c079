// Effects as people meet them: in a show, and right after they were added.
#include "host/animation/timeline.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/shell/effectpreview.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/slideshow.h"
#include "host/testing/hostfixture.h"

#include <QKeyEvent>

using namespace animation;

class Effects : public HostFixture
{
protected:
    Effects()
    {
        AnimationSequence sequence = slide().timeline().mainSequence();
        // Both durations are long, so the tests end the effects themselves instead of waiting for
        // them.
        for (const int number : {1, 2})
            sequence.addEffect(*slide().shapes().item(number), EffectType::Fade, EffectClass::Entrance)->setDuration(9999);
    }

    _Slide& slide() { return *presentation().selection().currentSlide(); }

    static void press(QWidget& widget, Qt::Key key)
    {
        // sendEvent() delivers before it returns and passes the application's event filters, so a
        // test can check the result in the next line.
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
        QCoreApplication::sendEvent(&widget, &event);
    }
    // The preview makes the view its QObject parent, which is why it is found among the view's
    // children.
    EffectPreview& preview() { return *view().findChild<EffectPreview*>(); }
};

TEST_F(Effects, comeOneByOneBeforeTheSlideTurns)
{
    SlideShow* show = SlideShow::start(presentation());
    ASSERT_TRUE(show);
    const int first = show->slideNumber();
    // Two effects take two presses each: steps 0 and 1 start and end the first, 2 and 3 the
    // second. The fifth press turns the slide.
    for (int step = 0; step < 4; ++step) { // each starts, and is ended
        press(*show, Qt::Key_Space);
        EXPECT_EQ(show->slideNumber(), first) << step;
    }
    press(*show, Qt::Key_Space);
    EXPECT_EQ(show->slideNumber(), first + 1);
    press(*show, Qt::Key_Backspace); // to the slide as it was left
    EXPECT_EQ(show->slideNumber(), first);
    press(*show, Qt::Key_Space);
    EXPECT_EQ(show->slideNumber(), first + 1);
    show->end();
}

TEST_F(Effects, playInTheViewUntilThePersonGoesOn)
{
    const auto play = [&] {
        view().playEffects();
        EXPECT_FALSE(preview().isPlaying()); // only in the next turn
        EXPECT_TRUE(waitUntil([&] { return preview().isPlaying(); }));
    };
    play();
    press(view(), Qt::Key_Shift);
    EXPECT_FALSE(preview().isPlaying());
    play();
    // An edit is no input event, so the preview notices it at its next frame; hence the wait.
    slide().shapes().item(1)->setLeft(10);
    EXPECT_TRUE(waitUntil([&] { return !preview().isPlaying(); }));
    play();
    presentation().slides().item(2)->select();
    EXPECT_TRUE(waitUntil([&] { return !preview().isPlaying(); }));
    // Playing leaves the timeline as it was, with the two effects from the constructor.
    EXPECT_EQ(presentation().slides().item(1)->timeline().mainSequenceCount(), 2);
}
