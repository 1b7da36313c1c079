// What a slide animates. The main sequence goes on with each click; others start with a click on a shape.
#pragma once

#include "host/animation/animationeffect.h"

#include <optional>
#include <vector>

class _Slide;

// Effects in their order; a value that stays true while they change. A sequence enters the file with its first effect
// and leaves it with the last.
class AnimationSequence
{
public:
    AnimationSequence() = default; // of nothing; everything fails
    explicit operator bool() const { return m_slide; }
    bool operator==(const AnimationSequence& other) const;

    _Slide* slide() const { return m_slide; }
    bool isMain() const { return m_slide && m_trigger == 0; }
    Shape* triggerShape() const; // whose click starts it; null for the main one

    int count() const;
    AnimationEffect* item(int index) const; // from 0; null outside
    std::vector<AnimationEffect*> effects() const;
    HRESULT remove(AnimationEffect& effect);
    HRESULT move(int from, int to);

    // Position −1 = at the end. Null for a shape of another page, and for effects that there are none of. New effects
    // wait for a click.
    AnimationEffect* addEffect(Shape& target, animation::EffectType type, animation::EffectClass effectClass,
                               int position = -1);
    // Of any presentation, with its times and sound; also with its trigger unless another one is given. A paragraph of
    // the target may move by itself; −1 = all of it.
    AnimationEffect* copyEffect(const AnimationEffect& source, Shape& target,
                                std::optional<animation::Trigger> trigger = {}, int position = -1, int paragraph = -1);

private:
    friend class Timeline;
    AnimationSequence(_Slide& slide, int trigger, AbstractModel* known = nullptr)
        : m_slide(&slide)
        , m_trigger(trigger)
        , m_known(known)
    {
    }
    pugi::xml_node node() const; // null while it is empty
    pugi::xml_node ensureNode();
    AnimationEffect* add(pugi::xml_node effect, int position, package::Part* home);

    _Slide* m_slide = nullptr;
    int m_trigger = 0;                // a shape's id
    AbstractModel* m_known = nullptr; // tells apart those that start with the same shape
};

class Timeline
{
public:
    explicit Timeline(_Slide& slide)
        : m_slide(slide)
    {
    }

    int mainSequenceCount() const;        // effects of the main sequence
    int interactiveSequenceCount() const; // sequences that a click on a shape starts
    bool animates(int shapeId) const;     // the shape or a part of its text has an effect, or starts one

    AnimationSequence mainSequence() const;                   // always there
    AnimationSequence sequenceAt(int index) const;            // those that start with a shape, from 0; none outside
    AnimationSequence sequenceOf(const Shape& trigger) const; // the one that a click on this shape starts
    HRESULT removeSequence(const AnimationSequence& sequence);

    // Many changes at once: views follow at the end.
    void beginUpdate();
    void endUpdate();
    bool editMode() const { return m_editMode; } // a value that callers store here; it has no effect
    void setEditMode(bool on) { m_editMode = on; }

private:
    _Slide& m_slide;
    bool m_editMode = true;
};

// An animation as a whole, taken from one shape to others. Where it is built by paragraphs, each top-level paragraph
// with text gets it in turn, and the points below it come with it.
HRESULT pickUpAnimation(const Shape& shape);
HRESULT applyPickedUpAnimation(Shape& shape); // E_FAIL when nothing was picked up or it can't be animated
bool AllowAddAnimation(const Shape& shape);   // top-level shapes of slides

// For a text that has got other paragraphs, or marks beside them. Effects of paragraphs are spread over the present
// ones, at their place in the main sequence; S_FALSE without any effects. Marks come and go with their top-level
// paragraph, in this order, or with the text as a whole. Where the paragraphs with words are the same as before, each
// keeps its own effects: then formerNumbers says which ones they were, from 0. It is empty for others.
HRESULT renewAnimation(Shape& text, const std::vector<Shape*>& marks, const std::vector<int>& formerNumbers);
