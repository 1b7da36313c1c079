// Squares or dots of a slide that go on with those of its layout in a corner of the page. Without these they would be a
// rest of the old look, beside what the new one has there.
#pragma once

#include "host/base/result.h"

#include <QRectF>
#include <QSet>

#include <vector>

class _Slide;

class CornerOrnaments
{
public:
    explicit CornerOrnaments(_Slide& slide); // as it is before the change

    HRESULT giveWay(_Slide& slide) const; // after it, inside the caller's step: all of them go, or none

private:
    QSet<int> m_ids; // of the slide itself
    std::vector<QRectF> m_ofLayout;
};
