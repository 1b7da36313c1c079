/*
 * Sorts the effects of a stack into the steps of its first round and the rest, and edits the
 * slide's sequence from that. The functions at the end build a Scene, let readRound() tell which
 * effects bring which frame, and then remove, repeat or move whole steps. setStackRepeatTimes()
 * goes back to one round before it adds others, so the result doesn't depend on how many there
 * were. New effects go in at a running position that the helpers push on, so the order of the
 * calls is the order of the show.
 */
#include "zenpando/effects/flashpicture/frames/stack_show.h"

#include "zenpando/effects/flashpicture/frames/carousel_scene.h"

#include <algorithm>

using namespace animation;
using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr float fadeTime = 1; // seconds at the usual rate

// The first round of a stack: for each frame the effects that bring it.
struct Round {
    // The index is the frame. Steps that come before any picture count for frame 0.
    Steps steps;
    AnimationEffects rest; // of further rounds

    bool isWhole() const // the first picture may be there from the start
    {
        // Needs at least one step, or begin() + 1 would lie past the end. keepOneRound() turns
        // away an empty carousel first.
        return std::none_of(steps.begin() + 1, steps.end(), [](const AnimationEffects& step) { return step.empty(); });
    }
};

int broughtFrame(const Cast& cast, const AnimationEffects& step)
{
    // The first entrance of a picture decides. A step with companions or exits alone gives -1.
    for (const AnimationEffect* effect : step)
        if (cast.isOfPicture(*effect) && effect->effectClass() == EffectClass::Entrance)
            return cast.role(*effect).frame;
    return -1;
}

bool leaves(const Cast& cast, const AnimationEffect& effect)
{
    return cast.isOfPicture(effect) && effect.effectClass() == EffectClass::Exit;
}

Round readRound(const Scene& scene)
{
    Round round{Steps(size_t(scene.cast.count())), {}};
    // The highest frame brought so far. A step that brings no picture belongs to it.
    int current = 0;
    bool isOver = false;
    for (const AnimationEffects& step : stepsOf(scene.effects())) {
        const int frame = broughtFrame(scene.cast, step);
        // With three frames and steps that bring 0, 1, 2, 0, 1, the fourth step brings 0 while
        // current is 2. It and all after it go to the rest.
        const bool returns = frame >= 0 && (frame < current || !round.steps[size_t(frame)].empty());
        // Once the last frame is there, a step that only takes pictures away is the way back, as
        // returnToFirst() builds it. Otherwise its exits would count as part of the last frame's
        // step.
        const bool clears = frame < 0 && current == scene.cast.count() - 1 &&
                            std::any_of(step.begin(), step.end(), [&](auto* one) { return leaves(scene.cast, *one); });
        // Stays true once set, so a later step can't slip back into the first round.
        isOver = isOver || returns || clears;
        current = std::max(current, frame);
        AnimationEffects& place = isOver ? round.rest : round.steps[size_t(current)];
        place.insert(place.end(), step.begin(), step.end());
    }
    return round;
}

AnimationEffect* addFade(Scene& scene, Shape& picture, EffectClass effectClass, Trigger trigger, float seconds,
                         int position)
{
    AnimationEffect* effect = scene.sequence.addEffect(picture, EffectType::Fade, effectClass, position);
    // A failed setting counts like a missing effect, so callers have just the null pointer to
    // check.
    const bool isSet = effect && succeeded(effect->setTriggerType(trigger)) && succeeded(effect->setDuration(seconds));
    return isSet ? effect : nullptr;
}

// Each picture fades in over the one before.
HRESULT addPairFadeAnimation(Scene& scene, const Carousel& carousel)
{
    const FlashSettings settings = readFlashSettings(carousel);
    // The old effects go first, so that count() below is the end of what remains.
    HRESULT code = removeShapeEffectsFromSequence(scene.sequence, carousel.pictures());
    for (int i = 0; succeeded(code) && i < carousel.frames.size(); ++i) {
        const int position = i == 0 ? scene.freePlaceFrom(0) : scene.sequence.count();
        const Trigger trigger = i == 0 ? Trigger::WithPrevious : switchTrigger(settings);
        // Only a picture that comes by itself has to wait for the rest time. After a click there
        // is no delay.
        const float delay = trigger == Trigger::AfterPrevious ? atRate(restTime, settings.rate) : 0;
        AnimationEffect* effect = addFade(scene, carousel.frames[i].pictureShape->api(), EffectClass::Entrance, trigger,
                                          atRate(fadeTime, settings.rate), position);
        code = effect ? effect->setDelay(delay) : E_FAIL;
    }
    return code;
}

// What came with the only picture gives way to its copy beside the second one.
HRESULT addPairCompanions(Scene& scene)
{
    // Gathered before the loop below adds effects to the same sequence.
    AnimationEffects entrances;
    for (AnimationEffect* effect : scene.effects())
        if (!scene.cast.isOfPicture(*effect) && effect->effectClass() == EffectClass::Entrance)
            entrances.push_back(effect);
    int position = scene.end();
    for (AnimationEffect* effect : entrances) {
        Shape* target = scene.counterpart(*effect, 1);
        AnimationEffect* copy = target ? scene.sequence.copyEffect(*effect, *target, {}, position) : nullptr;
        AnimationEffect* exit = copy ? addFade(scene, *effect->target(), EffectClass::Exit, Trigger::WithPrevious,
                                               effect->duration(), position + 1)
                                     : nullptr;
        // A missing target or copy leaves exit null too, so copy is never used as a null pointer
        // here.
        if (!exit || failed(copy->setTriggerType(Trigger::WithPrevious)))
            return E_FAIL;
        // The copy and the exit take two places: with the end at 5 the first pair stands at 5 and
        // 6, the next at 7 and 8.
        position += 2;
    }
    return S_OK;
}

// The first picture is there when the slide opens, whatever else waits for clicks.
HRESULT openOnFirstPicture(Scene& scene, const AnimationEffects& step)
{
    const std::vector<AnimationEffect*> all = scene.sequence.effects();
    // Found before the loop changes triggers, because the step's own effects may be the ones that
    // wait for a click. Without any click this is the end, and nothing moves.
    const auto firstClick =
        std::find_if(all.begin(), all.end(), [](auto* effect) { return effect->triggerType() == Trigger::OnClick; });
    // For a sequence A, P, Q, where A waits for a click and the step is P, Q: P moves from 1 to 0,
    // then Q from 2 to 1, and A ends up last.
    for (size_t i = 0; i < step.size(); ++i) {
        const auto from = std::find(all.begin(), all.end(), step[i]);
        HRESULT code = step[i]->setTriggerType(Trigger::WithPrevious);
        if (succeeded(code))
            code = step[i]->setDelay(0);
        // Those before it have moved to the front already; all others keep their order behind them.
        if (succeeded(code) && firstClick < from && from != all.end())
            code = scene.sequence.move(int(from - all.begin()), int(i));
        if (failed(code))
            return code;
    }
    return S_OK;
}

// The way back to the first picture. Where the pictures leave one by one it comes as the others do; else they lie on it
// and have to go.
HRESULT returnToFirst(Scene& scene, const AnimationEffects& lastStep, int& position)
{
    // The exits in the last step show that each picture takes its predecessor away, so the same
    // step, shifted by one frame, leads back to the first.
    if (std::any_of(lastStep.begin(), lastStep.end(), [&](auto* effect) { return leaves(scene.cast, *effect); }))
        return repeatStep(scene, lastStep, 1, position);

    const int last = scene.cast.count() - 1;
    const auto entrance =
        std::find_if(lastStep.begin(), lastStep.end(), [&](auto* effect) { return scene.cast.isOfPicture(*effect); });
    if (entrance == lastStep.end())
        return E_FAIL;
    const float delay = (*entrance)->delay();
    // The top picture leaves with the timing of its entrance, and the trigger of the step's first
    // effect keeps clicks as clicks.
    AnimationEffect* top = addFade(scene, *scene.cast.shape({last, Role::picture}), EffectClass::Exit,
                                   lastStep.front()->triggerType(), (*entrance)->duration(), position++);
    HRESULT code = top ? top->setDelay(delay) : E_FAIL;
    // Of four pictures number 3 fades, 2 and 1 vanish as that fade begins, and 0 stays. If they
    // were left, the fade would uncover number 2 instead of the first picture.
    for (int frame = last - 1; succeeded(code) && frame > 0; --frame) {
        AnimationEffect* hidden = scene.sequence.addEffect(*scene.cast.shape({frame, Role::picture}),
                                                           EffectType::Appear, EffectClass::Exit, position++);
        code = hidden ? hidden->setTriggerType(Trigger::WithPrevious) : E_FAIL;
        if (succeeded(code))
            code = hidden->setDelay(delay);
    }
    // The companions of the last step are repeated for the first frame. The pictures are left out,
    // as they have their exits above.
    AnimationEffects others;
    std::copy_if(lastStep.begin(), lastStep.end(), std::back_inserter(others),
                 [&](auto* effect) { return !scene.cast.isOfPicture(*effect); });
    return failed(code) ? code : repeatStep(scene, others, 1, position);
}

} // namespace

HRESULT setStackRepeatTimes(const Carousel& carousel, int times)
{
    HRESULT code = keepOneRound(carousel);
    if (failed(code) || carousel.frames.size() < 2)
        return code;
    Scene scene(carousel);
    // Read after keepOneRound(), which may have removed, moved or replaced effects.
    const Round round = readRound(scene);
    int position = scene.end();
    // The first round exists already: three times means two passes.
    for (int i = 1; succeeded(code) && i < times; ++i) {
        code = returnToFirst(scene, round.steps.back(), position);
        // Starts at 1, since returnToFirst() has brought frame 0 back.
        for (size_t frame = 1; succeeded(code) && frame < round.steps.size(); ++frame)
            code = repeatStep(scene, round.steps[frame], 0, position);
    }
    return code;
}

HRESULT keepOneRound(const Carousel& carousel)
{
    if (carousel.isEmpty())
        return E_FAIL;
    if (isStrip(carousel.layout))
        return S_OK;
    Scene scene(carousel);
    Round round = readRound(scene);
    if (!round.isWhole()) // somebody has taken effects off
        return addPairFadeAnimation(scene, carousel);
    // The further rounds go before the first step is moved, because openOnFirstPicture() works
    // with places in the sequence as it then is.
    const HRESULT code = scene.remove(round.rest);
    return failed(code) ? code : openOnFirstPicture(scene, round.steps.front());
}

HRESULT openOnFirstPicture(const Carousel& carousel)
{
    if (isStrip(carousel.layout))
        return S_OK;
    Scene scene(carousel);
    // Needs at least one frame, or there is no first step. The round lives until the call has
    // returned, so the reference to its step holds.
    return openOnFirstPicture(scene, readRound(scene).steps.front());
}

HRESULT playLastFrame(const Carousel& carousel)
{
    if (isStrip(carousel.layout))
        return S_OK;
    // The carousel without its last frame shows how the frame before it comes in. That step,
    // shifted by one, brings the last: of three frames, the step of the second is the pattern for
    // the third.
    Carousel played = carousel;
    played.frames.removeLast();
    Scene scene(carousel);
    // With two frames there is no change of pictures to copy yet, so a plain fade is made.
    if (played.frames.size() < 2) {
        const HRESULT code = addPairFadeAnimation(scene, carousel);
        return failed(code) ? code : addPairCompanions(scene);
    }
    const Round round = readRound(Scene(played));
    int position = scene.end();
    return repeatStep(scene, round.steps.back(), 1, position);
}

HRESULT stopBeforeLastFrame(const Carousel& carousel)
{
    if (isStrip(carousel.layout) || carousel.frames.size() < 2)
        return S_OK;
    Scene scene(carousel);
    // Takes out the last frame's step of the first round alone. Effects of further rounds aren't
    // touched here.
    return scene.remove(readRound(scene).steps.back());
}
