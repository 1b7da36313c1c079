// The one sign in another colour among its likes, as the last milestone of a row in red after blue ones. Where these
// have come to its hue, it takes another one.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <vector>

class _Slide;

class LoneMarks
{
public:
    explicit LoneMarks(const std::vector<colored::Thing>& things); // before a change
    HRESULT keep(_Slide& slide) const;                             // when all else has its colours

private:
    struct Mark {
        int shape;
        int other; // one of its likes
    };
    std::vector<Mark> m_marks;
};
