// Pale boxes that belong together, as steps of one size or rooms of a plan: a dark look turns the grey and white ones
// dark and leaves the coloured ones pale. The walls between rooms, which are seen in any look. And marks behind the
// words of others, as a marker pen leaves them: in a strong accent no word could be read on them.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <vector>

class _Slide;

class PaleSets
{
public:
    PaleSets() = default;
    PaleSets(const std::vector<colored::Thing>& things, _Slide& slide); // before a change
    void keep(_Slide& slide) const; // when all has its colours but the words: where most are still pale, all are

private:
    void keepWalls(_Slide& slide, const drawing::SchemeColorInterpreter& theme) const;
    void keepMarks(_Slide& slide, const drawing::SchemeColorInterpreter& theme) const;

    struct Box {
        int id;
        colored::Paint fill;
        std::optional<colored::Paint> line;
    };
    std::vector<std::vector<Box>> m_sets;
    std::vector<int> m_rooms; // whose walls could be seen
    std::vector<int> m_marks;
};
