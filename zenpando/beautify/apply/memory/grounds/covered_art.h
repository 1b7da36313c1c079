// A panel of the page that lies below photos and had nearly the colour of the page. In other colours its scraps would
// stand out between them: this slide goes without it.
#pragma once

#include "host/base/result.h"

#include <QRectF>

#include <vector>

class _Slide;

class CoveredArt
{
public:
    explicit CoveredArt(_Slide& slide); // as it is before the change

    HRESULT keep(_Slide& slide) const; // after it, inside the caller's step

private:
    std::vector<QRectF> m_panels; // places: another layout has the same ids for other things
};

// Other slides keep the layout as it is. Those that want it without the same shapes share one.
HRESULT takeLayoutWithout(std::vector<int> ids, _Slide& slide);
