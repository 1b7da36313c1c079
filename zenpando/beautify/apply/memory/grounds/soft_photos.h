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

private:
    bool m_areOnWhite;
};
