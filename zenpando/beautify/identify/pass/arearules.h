#pragma once

#include "zenpando/beautify/identify/pass/balancerules.h"

namespace identify::diagram
{

// Deals the other shapes of the pool out over a candidate's sections, a group of like ones at a time, so that each gets
// its number, its text and its icon. Of the ways that keep the sections balanced, the most compact one counts.
class AreaRules
{
public:
    AreaRules(const ShapeList& pool, TryBudget& budget)
        : m_pool(pool)
        , m_budget(budget)
    {
    }

    void rebalance(Diagram& candidate);

private:
    const ShapeList& m_pool;
    TryBudget& m_budget;
};

} // namespace identify::diagram
