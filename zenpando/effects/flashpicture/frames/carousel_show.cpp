#include "zenpando/effects/flashpicture/frames/carousel_show.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/animation/timeline/property_animations.h"
#include "zenpando/effects/flashpicture/frames/flash_tags.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QHash>

#include <algorithm>
#include <functional>

using namespace animation;
using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr float fadeTime = 1; // seconds at the usual rate
constexpr float restTime = 2; // that a picture stands still when they change by themselves

// Which shape of which frame an effect moves.
struct Role {
    static constexpr int picture = -1;

    int frame = 0;
    int part = picture; // else the position among what belongs to it
};

class Cast
{
public:
    explicit Cast(const Carousel& carousel)
        : m_frames(carousel.frames)
    {
        for (int i = 0; i < m_frames.size(); ++i) {
            m_roles.insert(&m_frames[i].pictureShape->api(), {i, Role::picture});
            for (size_t k = 0; k < m_frames[i].relatedShapes.size(); ++k)
                m_roles.insert(&m_frames[i].relatedShapes[k]->api(), {i, int(k)});
        }
    }

    int count() const { return m_frames.size(); }
    bool has(const AnimationEffect& effect) const { return !effect.isMediaCall() && m_roles.contains(effect.target()); }
    Role role(const AnimationEffect& effect) const { return m_roles.value(effect.target()); }
    bool isOfPicture(const AnimationEffect& effect) const { return role(effect).part == Role::picture; }

    Shape* shape(const Role& role) const // null where the frame lacks one
    {
        const FlashPictureFrame& frame = m_frames[role.frame];
        if (role.part == Role::picture)
            return &frame.pictureShape->api();
        return role.part < int(frame.relatedShapes.size()) ? &frame.relatedShapes[size_t(role.part)]->api() : nullptr;
    }

private:
    FlashPictureFrames m_frames;
    QHash<const Shape*, Role> m_roles;
};

// The main sequence, in which the carousel's effects stand among others.
class Scene
{
public:
    explicit Scene(const Carousel& carousel)
        : cast(carousel)
        , sequence(getOrCreateSlideAnimationRoot(carousel.slide))
        , m_timeline(carousel.slide->timeline())
    {
        m_timeline.beginUpdate();
    }
    ~Scene() { m_timeline.endUpdate(); }
    Scene(const Scene&) = delete;

    AnimationEffects effects() const
    {
        AnimationEffects own;
        for (AnimationEffect* effect : sequence.effects())
            if (cast.has(*effect))
                own.push_back(effect);
        return own;
    }

    HRESULT remove(const AnimationEffects& effects)
    {
        for (AnimationEffect* effect : effects)
            if (const HRESULT code = sequence.remove(*effect); failed(code))
                return code;
        return S_OK;
    }

    // Where the carousel goes on: behind its last effect, and behind those of the user's that come along with that.
    int end() const { return freePlaceFrom(int(lastOwn() + 1)); }
    int freePlaceFrom(int position) const
    {
        const std::vector<AnimationEffect*> all = sequence.effects();
        while (position < int(all.size()) && all[size_t(position)]->triggerType() != Trigger::OnClick)
            ++position;
        return position;
    }

    // Of another frame, so many further in the round, the shape that is to this one what the effect's is to its own.
    // Null where there is none.
    Shape* counterpart(const AnimationEffect& effect, int frames) const
    {
        Role role = cast.role(effect);
        role.frame = (role.frame + frames) % cast.count();
        return cast.shape(role);
    }

    const Cast cast;
    AnimationSequence sequence;

private:
    int lastOwn() const
    {
        const std::vector<AnimationEffect*> all = sequence.effects();
        for (int i = int(all.size()) - 1; i >= 0; --i)
            if (cast.has(*all[size_t(i)]))
                return i;
        return int(all.size()) - 1;
    }

    Timeline& m_timeline;
};

// What happens together, or at least without another click.
using Steps = std::vector<AnimationEffects>;

Steps stepsOf(const AnimationEffects& effects)
{
    Steps steps;
    for (AnimationEffect* effect : effects) {
        if (steps.empty() || effect->triggerType() != Trigger::WithPrevious)
            steps.emplace_back();
        steps.back().push_back(effect);
    }
    return steps;
}

// --- stacks ---

// The first round of a stack: for each frame the effects that bring it.
struct Round {
    Steps steps;
    AnimationEffects rest; // of further rounds

    bool isWhole() const // the first picture may be there from the start
    {
        return std::none_of(steps.begin() + 1, steps.end(), [](const AnimationEffects& step) { return step.empty(); });
    }
};

int broughtFrame(const Cast& cast, const AnimationEffects& step)
{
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
    int current = 0;
    bool isOver = false;
    for (const AnimationEffects& step : stepsOf(scene.effects())) {
        const int frame = broughtFrame(scene.cast, step);
        const bool returns = frame >= 0 && (frame < current || !round.steps[size_t(frame)].empty());
        const bool clears = frame < 0 && current == scene.cast.count() - 1 &&
                            std::any_of(step.begin(), step.end(), [&](auto* one) { return leaves(scene.cast, *one); });
        isOver = isOver || returns || clears;
        current = std::max(current, frame);
        AnimationEffects& place = isOver ? round.rest : round.steps[size_t(current)];
        place.insert(place.end(), step.begin(), step.end());
    }
    return round;
}

Trigger switchTrigger(const FlashSettings& settings)
{
    return settings.mode == FlashSettings::automatic ? Trigger::AfterPrevious : Trigger::OnClick;
}

float atRate(float seconds, int rate)
{
    return seconds * float(rate) / FlashSettings::usualRate;
}

AnimationEffect* addFade(Scene& scene, Shape& picture, EffectClass effectClass, Trigger trigger, float seconds,
                         int position)
{
    AnimationEffect* effect = scene.sequence.addEffect(picture, EffectType::Fade, effectClass, position);
    const bool isSet = effect && succeeded(effect->setTriggerType(trigger)) && succeeded(effect->setDuration(seconds));
    return isSet ? effect : nullptr;
}

// Each picture fades in over the one before.
HRESULT addPairFadeAnimation(Scene& scene, const Carousel& carousel)
{
    const FlashSettings settings = readFlashSettings(carousel);
    HRESULT code = removeShapeEffectsFromSequence(scene.sequence, carousel.pictures());
    for (int i = 0; succeeded(code) && i < carousel.frames.size(); ++i) {
        const int position = i == 0 ? scene.freePlaceFrom(0) : scene.sequence.count();
        const Trigger trigger = i == 0 ? Trigger::WithPrevious : switchTrigger(settings);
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
        if (!exit || failed(copy->setTriggerType(Trigger::WithPrevious)))
            return E_FAIL;
        position += 2;
    }
    return S_OK;
}

// The first picture is there when the slide opens, whatever else waits for clicks.
HRESULT openOnFirstPicture(Scene& scene, const AnimationEffects& step)
{
    const std::vector<AnimationEffect*> all = scene.sequence.effects();
    const auto firstClick =
        std::find_if(all.begin(), all.end(), [](auto* effect) { return effect->triggerType() == Trigger::OnClick; });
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

// A copy of the step that brings the last frame, for the frame that comes so many later.
HRESULT repeatStep(Scene& scene, const AnimationEffects& step, int frames, int& position)
{
    for (const AnimationEffect* effect : step) {
        Shape* target = scene.counterpart(*effect, frames);
        if (target && !scene.sequence.copyEffect(*effect, *target, {}, position++))
            return E_FAIL;
    }
    return S_OK;
}

// The way back to the first picture. Where the pictures leave one by one it comes as the others do; else they lie on it
// and have to go.
HRESULT returnToFirst(Scene& scene, const AnimationEffects& lastStep, int& position)
{
    if (std::any_of(lastStep.begin(), lastStep.end(), [&](auto* effect) { return leaves(scene.cast, *effect); }))
        return repeatStep(scene, lastStep, 1, position);

    const int last = scene.cast.count() - 1;
    const auto entrance =
        std::find_if(lastStep.begin(), lastStep.end(), [&](auto* effect) { return scene.cast.isOfPicture(*effect); });
    if (entrance == lastStep.end())
        return E_FAIL;
    const float delay = (*entrance)->delay();
    AnimationEffect* top = addFade(scene, *scene.cast.shape({last, Role::picture}), EffectClass::Exit,
                                   lastStep.front()->triggerType(), (*entrance)->duration(), position++);
    HRESULT code = top ? top->setDelay(delay) : E_FAIL;
    for (int frame = last - 1; succeeded(code) && frame > 0; --frame) {
        AnimationEffect* hidden = scene.sequence.addEffect(*scene.cast.shape({frame, Role::picture}),
                                                           EffectType::Appear, EffectClass::Exit, position++);
        code = hidden ? hidden->setTriggerType(Trigger::WithPrevious) : E_FAIL;
        if (succeeded(code))
            code = hidden->setDelay(delay);
    }
    AnimationEffects others;
    std::copy_if(lastStep.begin(), lastStep.end(), std::back_inserter(others),
                 [&](auto* effect) { return !scene.cast.isOfPicture(*effect); });
    return failed(code) ? code : repeatStep(scene, others, 1, position);
}

HRESULT setStackRepeatTimes(const Carousel& carousel, int times)
{
    HRESULT code = keepOneRound(carousel);
    if (failed(code) || carousel.frames.size() < 2)
        return code;
    Scene scene(carousel);
    const Round round = readRound(scene);
    int position = scene.end();
    for (int i = 1; succeeded(code) && i < times; ++i) {
        code = returnToFirst(scene, round.steps.back(), position);
        for (size_t frame = 1; succeeded(code) && frame < round.steps.size(); ++frame)
            code = repeatStep(scene, round.steps[frame], 0, position);
    }
    return code;
}

// --- strips ---

// What goes on beside the pictures when the first gives way to the second, as the carousel has it now.
AnimationEffects companions(const Scene& scene)
{
    AnimationEffects all;
    QSet<int> frames;
    QHash<int, int> moves; // of each picture
    for (AnimationEffect* effect : scene.effects()) {
        const int frame = scene.cast.role(*effect).frame;
        if (scene.cast.isOfPicture(*effect)) {
            ++moves[frame];
        } else {
            all.push_back(effect);
            frames.insert(frame);
        }
    }
    const int changes = moves.isEmpty() ? frames.size() - 1 : moves.begin().value();
    if (changes > 1)
        all.resize(all.size() / size_t(changes));
    return all;
}

// The frames in the order of their pictures, as companions are counted.
Carousel inOrderOfPlay(const Carousel& carousel)
{
    Carousel played = carousel;
    const QVector<int> order = playedFrames(carousel.layout, carousel.frames.size());
    for (int i = 0; i < order.size(); ++i)
        played.frames[i] = carousel.frames[order[i]];
    return played;
}

// All effects of the carousel anew. They stand where the old ones stood.
HRESULT rebuildFrameAnimations(const Carousel& carousel, int times)
{
    const int count = carousel.frames.size();
    Scene scene(inOrderOfPlay(carousel));
    const std::vector<AnimationEffect*> before = scene.sequence.effects();
    const auto firstOwn = std::find_if(before.begin(), before.end(), [&](auto* one) { return scene.cast.has(*one); });
    const int position = int(firstOwn - before.begin()); // all before it are others
    const AnimationEffects pattern = companions(scene);

    HRESULT code = removeShapeEffectsFromSequence(scene.sequence, carousel.pictures());
    const int others = scene.sequence.count();
    ShapeGeometries places;
    for (drawing::AbstractShape* picture : carousel.pictures()) {
        places.append(ShapeGeometry());
        readShapeGeometry(picture, &places.last());
    }
    for (int round = 1; succeeded(code) && count > 1 && round <= times; ++round)
        code = addCyclicMoveAnimation(carousel.slide, carousel.pictures(), places, round < times);
    if (failed(code))
        return code;

    if (!pattern.empty()) {
        int end = others + count;
        for (int change = 0; succeeded(code) && end <= scene.sequence.count(); ++change, end += count) {
            const int start = end;
            code = repeatStep(scene, pattern, change, end);
            for (int i = start; succeeded(code) && i < end; ++i)
                code = scene.sequence.item(i)->setTriggerType(Trigger::WithPrevious);
        }
        AnimationEffects former;
        for (int i = 0; i < others; ++i)
            if (AnimationEffect* effect = scene.sequence.item(i); scene.cast.has(*effect))
                former.push_back(effect);
        if (succeeded(code))
            code = scene.remove(former);
    }

    // Others that came after the old ones come after the new ones.
    const std::vector<AnimationEffect*> now = scene.sequence.effects();
    const auto isOther = [&](AnimationEffect* effect) { return !scene.cast.has(*effect); };
    const int left = int(std::count_if(now.begin(), now.end(), isOther));
    const int place = std::min(scene.freePlaceFrom(position), left);
    for (int i = place; succeeded(code) && i < left; ++i)
        code = scene.sequence.move(place, int(now.size()) - 1);
    return code;
}

int numberOnRecord(const Carousel& carousel, const QString& name, int otherwise)
{
    for (drawing::AbstractShape* picture : carousel.pictures())
        if (const QString text = picture->api().tags().value(name); !text.isEmpty())
            return text.toInt();
    return otherwise;
}

int withinLimits(int value, int otherwise)
{
    return value < 1 || value > FlashSettings::most ? otherwise : value;
}

} // namespace

FlashSettings readFlashSettings(const Carousel& carousel)
{
    static const QString endlessTemplate = QStringLiteral("20199727"); // its number; it has no rounds to count
    FlashSettings settings;
    settings.mode = numberOnRecord(carousel, FlashTag::mode, settings.mode);
    settings.rate = withinLimits(numberOnRecord(carousel, TagKey::flashPictureRate, settings.rate), settings.rate);
    for (drawing::AbstractShape* picture : carousel.pictures()) {
        if (picture->api().tags().value(TagKey::templateIndex) == endlessTemplate) {
            settings.times = -1;
            break;
        }
        if (const QString times = picture->api().tags().value(FlashTag::times); !times.isEmpty()) {
            settings.times = withinLimits(times.toInt(), settings.times);
            break;
        }
    }
    return settings;
}

bool readConfigStatus(const Carousel& carousel)
{
    return numberOnRecord(carousel, FlashTag::configStatus, 0) > 0;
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
    const HRESULT code = scene.remove(round.rest);
    return failed(code) ? code : openOnFirstPicture(scene, round.steps.front());
}

HRESULT playLastFrame(const Carousel& carousel)
{
    if (isStrip(carousel.layout))
        return S_OK;
    Carousel played = carousel;
    played.frames.removeLast();
    Scene scene(carousel);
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
    return scene.remove(readRound(scene).steps.back());
}

using Concerns = std::function<bool(const AnimationEffect&)>;

static HRESULT scaleTimes(const Carousel& carousel, int oldRate, int newRate, const Concerns& concerns)
{
    if (oldRate < 1 || newRate < 1)
        return E_INVALIDARG;
    const float factor = float(newRate) / float(oldRate);
    const Scene scene(carousel);
    for (AnimationEffect* effect : scene.effects()) {
        if (oldRate == newRate || !concerns(*effect))
            continue;
        HRESULT code = effect->setDuration(effect->duration() * factor);
        if (const float delay = effect->delay(); succeeded(code) && delay > 0)
            code = effect->setDelay(delay * factor);
        if (failed(code))
            return code;
    }
    return S_OK;
}

// What belongs to the pictures has its pace already.
static HRESULT applyFlashRate(const Carousel& carousel, int rate)
{
    const Cast cast(carousel);
    return scaleTimes(carousel, FlashSettings::usualRate, rate,
                      [&](const AnimationEffect& effect) { return cast.isOfPicture(effect); });
}

// The effects of its pictures are new, and so need pace and mode as well.
static HRESULT setScrollRepeatTimes(const Carousel& carousel, const FlashSettings& settings)
{
    HRESULT code = rebuildFrameAnimations(carousel, std::max(1, settings.times));
    if (succeeded(code))
        code = applyFlashRate(carousel, settings.rate);
    return failed(code) ? code : setFlashSwitchMode(carousel, settings);
}

HRESULT applyFlashSettings(const Carousel& carousel, const FlashSettings& settings)
{
    return isStrip(carousel.layout) ? setScrollRepeatTimes(carousel, settings)
                                    : setStackRepeatTimes(carousel, settings.times);
}

HRESULT setFlashSwitchMode(const Carousel& carousel, const FlashSettings& settings)
{
    if (carousel.isEmpty())
        return E_FAIL;
    const Trigger wanted = switchTrigger(settings);
    const float delay = wanted == Trigger::AfterPrevious ? atRate(restTime, settings.rate) : 0;
    const Scene scene(carousel);
    for (const AnimationEffects& step : stepsOf(scene.effects())) {
        const bool movesPicture =
            std::any_of(step.begin(), step.end(), [&](auto* effect) { return scene.cast.isOfPicture(*effect); });
        if (!movesPicture || step.front()->triggerType() == Trigger::WithPrevious ||
            step.front()->triggerType() == wanted)
            continue;
        HRESULT code = step.front()->setTriggerType(wanted);
        for (AnimationEffect* effect : step)
            if (succeeded(code))
                code = effect->setDelay(delay);
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT changeFlashRate(const Carousel& carousel, int oldRate, int newRate)
{
    return carousel.isEmpty() ? E_FAIL : scaleTimes(carousel, oldRate, newRate, [](const auto&) { return true; });
}
