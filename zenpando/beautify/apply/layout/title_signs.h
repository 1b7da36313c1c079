// Signs beside the words of a title, and logos. They stay where they are when a template brings its own title.
#pragma once

#include <vector>

class _Slide;

class TitleSigns
{
public:
    explicit TitleSigns(_Slide& slide); // as it is before; by the recognition in force

    // Inside the caller's step: a title that touches one of them now gives way to it, if its words have room there.
    void keepClear(_Slide& slide) const;

private:
    std::vector<std::vector<int>> m_signs; // the ids of their parts
};
