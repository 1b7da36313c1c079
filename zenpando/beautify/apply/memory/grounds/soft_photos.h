// A photo on white that a gradient lets end in the white page. In the dark it would glare beside its sunken half: its
// slide stays light, in the colours of the look.
#pragma once

#include "host/base/result.h"

class _Slide;

class SoftPhotos
{
public:
    explicit SoftPhotos(_Slide& slide); // as it is before the change

    HRESULT keepPageLight(_Slide& slide) const; // after it, inside the caller's step

    // Once the slide has been seen and before its next change: it goes with its design again.
    static HRESULT giveBack(_Slide& slide);

private:
    bool m_areOnWhite;
};
