// The words of a cover that stood high above a drawing of its design, or low below the top of one. Without it they
// would leave half a page empty.
#pragma once

class _Slide;

class CoverHeight
{
public:
    explicit CoverHeight(_Slide& slide); // as it is before the change

    // After it, inside the caller's step: they stand in the middle where nothing has taken the drawing's place.
    void keep(_Slide& slide) const;

private:
    bool m_stoodAboveArt;
    bool m_stoodLowByArt;
};
