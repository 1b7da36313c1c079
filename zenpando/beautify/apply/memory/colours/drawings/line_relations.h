// What lines say beside each other and beside what is drawn: equal things have equal edges, an edge in the hue of its
// area goes with that, and a way through a plan is told from its areas.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <map>
#include <vector>

class _Slide;

class LineRelations
{
public:
    LineRelations() = default;
    explicit LineRelations(const std::vector<colored::Thing>& things); // before a change
    HRESULT keep(_Slide& slide) const;                                 // when all has its colours but the words

private:
    using Paints = std::map<int, colored::Paint>; // by shape

    void findEqualEdges(const std::vector<colored::Thing>& things);
    void findOwnEdges(const std::vector<colored::Thing>& things);
    void findWays(const std::vector<colored::Thing>& things);
    void shareEdges(Paints& lines) const;
    void followAreas(const Paints& areas, const drawing::SchemeColorInterpreter& theme, Paints& lines) const;
    void tellWays(const Paints& areas, QRgb page, Paints& lines) const;

    std::vector<std::vector<int>> m_equal; // shapes with one colour around them
    std::map<int, float> m_ownEdges;       // contrasts to what they enclose, in the same hue
    Paints m_ways;                         // lines in hues that no area has
    Paints m_areas;
};
