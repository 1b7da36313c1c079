// Copies of effects take the colours of their new shapes, click by click: with the words their card may change, too.
#pragma once

#include "zenpando/document/slides/slidegrounds.h"

#include <optional>
#include <utility>
#include <vector>

class AnimationEffect;
class Shape;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

class CopiedEffects
{
public:
    explicit CopiedEffects(_Slide& slide)
        : m_slide(slide)
    {
    }
    void add(AnimationEffect& copy, Shape& former); // in the order in which they play
    void fit();                                     // those since the last click

private:
    struct Copy {
        AnimationEffect* effect;
        Shape* former;
    };
    _Slide& m_slide;
    std::vector<Copy> m_copies;
    std::vector<std::pair<Shape*, QRgb>> m_cards; // in the order in which they light up
    std::optional<SlideGrounds> m_grounds;
};

} // namespace BEAUTIFYDOCUMENT
