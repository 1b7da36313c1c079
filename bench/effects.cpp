// A show stays smooth on a slide with a photo, and animating many shapes grows with the number of effects.
#include "zenpando/effects/animation/engine/diagram_animation.h"

#include "bench/bench.h"
#include "host/animation/slideplayer.h"
#include "host/animation/timeline.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/deck.h"

using namespace animation;
using namespace bench;

namespace
{

constexpr QSize screen(1920, 1080);

QImage photo()
{
    QImage image(2400, 1350, QImage::Format_RGB32);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixel(x, y, qRgb(x * y % 256, (x + y) % 256, x * 7 % 256));
    return image;
}

void measureFrames()
{
    // The leading :: is needed because the variable deck already hides the function of that name
    // within its own initializer.
    Deck deck = ::deck().slide().picture(photo()).at(0, 0, 960, 540);
    AnimationSequence sequence = deck.on(1).timeline().mainSequence();
    for (int number = 0; number < 10; ++number) {
        deck.shape().text("moving").fill(accent(1 + number % 6)).at(80.f * float(number), 200, 70, 70);
        // Only the first effect waits for a click and the other nine start with it, so a single
        // next() sets all ten shapes moving.
        sequence.addEffect(deck.lastShape(), EffectType::PathUp, EffectClass::Path)
            ->setTriggerType(number == 0 ? Trigger::OnClick : Trigger::WithPrevious);
    }
    _Slide& slide = deck.on(1);
    SlidePlayer player(slide);
    player.next(0);
    // The first frame is painted before the comparison, so what is done only once for the show
    // isn't counted.
    player.picture(screen, 1);
    drawing::KDrawingEnvParam anew;
    anew.themeAgent = &slide.themeAgent(); // such pictures aren't kept
    // Grows by 10 with every frame, so each picture shows a later moment of the paths and none
    // repeats the one before.
    double time = 0;
    print("a frame with ten moving shapes on a photo, against painting the slide",
          compare(
              31, [&] { return milliseconds([&] { player.picture(screen, time += 10); }); },
              [&] { return milliseconds([&] { drawing::paintSlide(slide, screen, anew); }); }),
          0.5);
}

// Each click on a shape plays an effect on all of them.
double timeToAnimate(int count)
{
    const Deck pattern = deck().slide().shape();
    // The effects go into the sequence that belongs to the shape itself, not into the main
    // sequence of the slide.
    AnimationSequence clicked = pattern.on(1).timeline().sequenceOf(pattern.shape(1, 1));
    clicked.addEffect(pattern.shape(1, 1), EffectType::FillColor, EffectClass::Emphasis);
    clicked.addEffect(pattern.shape(1, 1), EffectType::LineColor, EffectClass::Emphasis);
    Deck user = deck().slide();
    BEAUTIFYDOCUMENT::DrawingShapes shapes;
    // The list holds pointers to drawings owned by user, which therefore has to outlive it.
    for (int number = 0; number < count; ++number)
        shapes.push_back(&user.shape().lastShape().drawing());
    constexpr AnimationClass clickedShapes = 8;
    return milliseconds([&] {
        // The step is opened and committed inside the time, so recording the effects for undo is
        // part of the cost.
        user.tool().begin();
        // A failed call would be quick and give a flattering ratio, so the run ends instead.
        if (failed(applyDiagramAnimationClass(&user.on(1), &pattern.on(1), clickedShapes, shapes)))
            qFatal("the shapes were not animated");
        user.tool().commit("animate");
    });
}

const Topic topic("effects", [] {
    measureFrames();
    // The shapes grow threefold and the effects ninefold. A cost that follows the effects gives
    // about 9; one that grows with their square would give about 81.
    print("900 effects on 30 shapes, against 100 on 10",
          compare(
              9, [] { return timeToAnimate(30); }, [] { return timeToAnimate(10); }),
          12);
});

} // namespace
