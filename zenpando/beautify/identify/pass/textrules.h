#pragma once

#include "zenpando/beautify/identify/pass/balancerules.h"

namespace identify::diagram
{

// Proposes a diagram for each series of texts that look alike or are numbered alike, with a section for each text.
class TextRules
{
public:
    TextRules(const ShapeList& pool, TryBudget& budget)
        : m_pool(pool)
        , m_balance(pool, budget)
    {
    }

    Diagrams identify(); // the best first

private:
    void collectStyledSeries(Diagrams& out);
    void collectNumberedSeries(Diagrams& out) const;

    const ShapeList& m_pool;
    BalanceRules m_balance;
};

} // namespace identify::diagram
