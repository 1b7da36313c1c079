// Items of a diagram are spread evenly. These rules complete a series with the shapes that keep it so.
#pragma once

#include "zenpando/beautify/identify/pass/section_groups.h"
#include "zenpando/beautify/identify/pass/trybudget.h"

namespace identify::diagram
{

constexpr size_t mostBalancedShapes = 33;

class BalanceRules
{
public:
    BalanceRules(const ShapeList& pool, TryBudget& budget)
        : m_pool(pool)
        , m_budget(budget)
    {
    }

    // By the first shape of each section.
    static bool sectionsBalanced(const Diagram& diagram);
    // Gives the diagram a section for each further text that continues its series.
    void extendSections(Diagram& diagram);
    // What the candidate leaves of the pool, as groups of like shapes: texts first, larger ones first.
    Groups group(const Diagram& candidate);

private:
    ShapeList findContinuation(const Diagram& diagram);
    void growSection(Section& section, const Diagram& excluded);
    ShapeList largestBalancedCombination(Rects base, const ShapeList& candidates);
    bool chooseBalancedCombination(Rects& rects, size_t count, const ShapeList& candidates, size_t from,
                                   ShapeList& chosen);

    const ShapeList& m_pool;
    TryBudget& m_budget;
};

} // namespace identify::diagram
