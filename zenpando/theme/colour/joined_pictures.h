// A plain shape and a picture that goes on in its colour are seen as one thing, such as a strip with a pattern at its
// upper end. In other colours they go together: the picture's ground takes that of the shape, or where the picture has
// to stay, as photos have, both do.
#pragma once

#include "host/base/result.h"

#include <QRgb>

#include <vector>

class SlideBase;

namespace theme_color
{

class JoinedPictures
{
public:
    explicit JoinedPictures(SlideBase& page); // as it is seen before a change of colours
    HRESULT keep(SlideBase& page) const;      // when its shapes have their new ones, inside the caller's step
    std::vector<QRgb> stayingColors(SlideBase& page) const; // then: those that its shapes had, and have again

private:
    struct Pair { // by the ids of their shapes
        int picture;
        int shape;
        QRgb color; // of the shape
    };
    std::vector<Pair> m_pairs;
};

} // namespace theme_color
