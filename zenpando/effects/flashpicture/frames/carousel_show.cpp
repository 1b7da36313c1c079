/*
 * Reads a carousel's settings from the tags of its pictures and puts them into effect as triggers,
 * delays and durations in the main sequence. A strip has its effects rebuilt for the rounds, then
 * stretched to the rate, then given their mode; a stack passes only its rounds on. Each function
 * that edits effects here opens a Scene, which keeps the timeline's update open until it goes out
 * of scope.
 */
#include "zenpando/effects/flashpicture/frames/carousel_show.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/effects/flashpicture/frames/carousel_scene.h"
#include "zenpando/effects/flashpicture/frames/flash_tags.h"
#include "zenpando/effects/flashpicture/frames/stack_show.h"
#include "zenpando/effects/flashpicture/frames/strip_show.h"

#include <algorithm>
#include <functional>

using namespace animation;
using namespace BEAUTIFYDOCUMENT;

namespace
{

// The first picture with a text under this name decides, even when the text is no number: that
// reads as 0, not as the default. For the rate, withinLimits() then turns the 0 into the default.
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

using Concerns = std::function<bool(const AnimationEffect&)>;

HRESULT scaleTimes(const Carousel& carousel, int oldRate, int newRate, const Concerns& concerns)
{
    if (oldRate < 1 || newRate < 1)
        return E_INVALIDARG;
    // From rate 2 to rate 3 the factor is 1.5, so an effect of 1 second takes 1.5. Rates below 1
    // were refused above, as they would divide by zero or leave no time at all.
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
HRESULT applyFlashRate(const Carousel& carousel, int rate)
{
    const Cast cast(carousel);
    return scaleTimes(carousel, FlashSettings::usualRate, rate,
                      [&](const AnimationEffect& effect) { return cast.isOfPicture(effect); });
}

// The effects of its pictures are new, and so need pace and mode as well.
HRESULT setScrollRepeatTimes(const Carousel& carousel, const FlashSettings& settings)
{
    // The order matters. The rate is applied as a change from the usual one, so it has to meet
    // freshly built effects. The mode comes last because its delay is stretched already: at rate 4
    // the rest is 4 seconds, and scaling it again would make it 8. A carousel without rounds, at
    // −1, is built with one.
    HRESULT code = rebuildFrameAnimations(carousel, std::max(1, settings.times));
    if (succeeded(code))
        code = applyFlashRate(carousel, settings.rate);
    return failed(code) ? code : setFlashSwitchMode(carousel, settings);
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
        // The first picture that has either the template's number or a count of rounds ends the
        // search.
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
        // Only the first step can begin with an effect that starts with the previous one. It hangs
        // on something before the carousel, so it stays as it is. Steps that have the wanted
        // trigger keep their delays.
        if (!movesPicture || step.front()->triggerType() == Trigger::WithPrevious ||
            step.front()->triggerType() == wanted)
            continue;
        HRESULT code = step.front()->setTriggerType(wanted);
        // The whole step gets the delay, since effects that start together each wait for their
        // own; otherwise the others would run ahead of the first.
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
    // All effects of the carousel are stretched here, not only those of its pictures, and the
    // rests between them too.
    return carousel.isEmpty() ? E_FAIL : scaleTimes(carousel, oldRate, newRate, [](const auto&) { return true; });
}
