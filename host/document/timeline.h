// What a slide animates, by numbers. A slide without animations answers 0.
#pragma once

class _Slide;

class Timeline
{
public:
    explicit Timeline(const _Slide& slide)
        : m_slide(slide)
    {
    }

    int mainSequenceCount() const;        // effects of the main sequence
    int interactiveSequenceCount() const; // sequences that a click on a shape starts
    bool animates(int shapeId) const;     // the shape or a part of its text has an effect, or starts one

private:
    const _Slide& m_slide;
};
