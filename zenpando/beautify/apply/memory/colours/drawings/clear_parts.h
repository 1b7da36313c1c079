// A line is often drawn over parts of a drawing as well as over the page, and small things stand on what keeps its
// colours. Where the page's new colours would hide them, they have their former ink again. A straight line has the new
// one on the page and the former one on the drawing, and others a tone in between.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <QRgb>

#include <map>
#include <vector>

class _Slide;

class ClearParts
{
public:
    struct Former {
        std::vector<QRgb> colors; // two of a line that has been divided
        int hidden = 0;           // places on its way where it could hardly be seen
        int faint = 0;            // or was weak
        int joined = 0;           // or ran into the area on one side
    };

    ClearParts() = default;
    // Before a change, in the look that the slide has, with what it shows.
    ClearParts(_Slide& slide, const std::vector<colored::Thing>& things);
    HRESULT keep(_Slide& slide) const; // when all has its colours but the words

private:
    std::map<int, Former> m_parts; // by the ids of their shapes
};
