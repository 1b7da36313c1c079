// The logos that stand on the layout and master behind a slide go along into another look.
#pragma once

#include <vector>

class Shape;
class _Slide;

class KeptLogos
{
public:
    explicit KeptLogos(_Slide& slide);

    // Inside the caller's step: those that can't be seen any more come onto the slide, at their place or in a free
    // corner.
    void restore(_Slide& slide) const;

private:
    std::vector<Shape*> m_logos;
};
