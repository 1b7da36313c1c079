// The effects of a carousel, seen by the frames that they move. For the files that build its show.
#pragma once

#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/flashpicture/frames/carousel_show.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QHash>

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
        while (position < int(all.size()) && all[size_t(position)]->triggerType() != animation::Trigger::OnClick)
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
Steps stepsOf(const AnimationEffects& effects);

// Copies of the effects at the position, for the frames that come so many later.
HRESULT repeatStep(Scene& scene, const AnimationEffects& step, int frames, int& position);

constexpr float restTime = 2; // seconds at the usual rate that a picture stands still when they change by themselves
animation::Trigger switchTrigger(const FlashSettings& settings);
float atRate(float seconds, int rate);
