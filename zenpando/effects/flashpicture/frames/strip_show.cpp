/*
 * Builds the moves of a strip anew for a number of rounds and keeps what goes on beside them.
 * rebuildFrameAnimations() first notes where the old effects stand and which companions belong to
 * one change, then replaces the moves and repeats the companions after each change. The old
 * companions go only after they have been copied, and last the slide's other effects are put back
 * in their order around the carousel.
 */
#include "zenpando/effects/flashpicture/frames/strip_show.h"

#include "zenpando/effects/animation/timeline/property_animations.h"
#include "zenpando/effects/flashpicture/frames/carousel_scene.h"

#include <algorithm>

using namespace animation;
using namespace BEAUTIFYDOCUMENT;

namespace
{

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
    // One picture's moves tell the number of changes, as all pictures move equally often. Without
    // moves, the frames that have companions are counted, less one.
    const int changes = moves.isEmpty() ? frames.size() - 1 : moves.begin().value();
    // Twelve companions over three changes leave the first four. One change or none keeps the list
    // whole and avoids a division by zero.
    if (changes > 1)
        all.resize(all.size() / size_t(changes));
    return all;
}

// The frames in the order of their pictures, as companions are counted.
Carousel inOrderOfPlay(const Carousel& carousel)
{
    Carousel played = carousel;
    const QVector<int> order = playedFrames(carousel.layout, carousel.frames.size());
    // An order of 1, 2, 0 puts frame 1 first. The carousel passed in keeps its own order.
    for (int i = 0; i < order.size(); ++i)
        played.frames[i] = carousel.frames[order[i]];
    return played;
}

} // namespace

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
    // Read once before the moves are added, so each round starts from the same places.
    for (drawing::AbstractShape* picture : carousel.pictures()) {
        places.append(ShapeGeometry());
        readShapeGeometry(picture, &places.last());
    }
    for (int round = 1; succeeded(code) && count > 1 && round <= times; ++round)
        code = addCyclicMoveAnimation(carousel.slide, carousel.pictures(), places, round < times);
    if (failed(code))
        return code;

    if (!pattern.empty()) {
        // The first change ends after the other effects and one move for each picture. With 2
        // others, 3 pictures and 2 companions, end is 5, then 7 behind the companions, then 10
        // behind the next change.
        int end = others + count;
        for (int change = 0; succeeded(code) && end <= scene.sequence.count(); ++change, end += count) {
            const int start = end;
            code = repeatStep(scene, pattern, change, end);
            for (int i = start; succeeded(code) && i < end; ++i)
                code = scene.sequence.item(i)->setTriggerType(Trigger::WithPrevious);
        }
        // The old companions are still among the first effects, since everything new was put
        // behind them. They had to stay until now as the source of the copies.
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
    // The list closes up after each move, so the next one is at the same index. With 3 others,
    // place 1 and 9 effects, two moves from 1 to 8 keep their order.
    for (int i = place; succeeded(code) && i < left; ++i)
        code = scene.sequence.move(place, int(now.size()) - 1);
    return code;
}
