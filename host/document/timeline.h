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

private:
    const _Slide& m_slide;
};
