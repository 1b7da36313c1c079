// Marks that a slide has drawn on a narrow strip along its page, as a car in a lift shaft or a reader's place. They say
// nothing without it: in a look that hasn't the strip they are hidden, and seen again where it comes back.
#pragma once

#include "host/base/result.h"

#include <QRectF>

#include <utility>
#include <vector>

class _Slide;

class StripMarks
{
public:
    explicit StripMarks(_Slide& slide); // before a change
    HRESULT keep(_Slide& slide) const;  // after it, inside the caller's step

private:
    std::vector<std::pair<int, QRectF>> m_marks; // by the ids of their shapes, with the strip
};
