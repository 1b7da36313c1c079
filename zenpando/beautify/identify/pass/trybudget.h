#pragma once

#include <algorithm>

namespace identify::diagram
{

// Bounds the searches of one pass, which could go through millions of choices. It counts tries, never time, so that a
// slide gets the same answer on every machine. One search can't use up what the others need.
class TryBudget
{
public:
    void beginSearch() { m_search = std::min(m_pass, triesOfSearch); }
    bool isSpent() const { return m_search == 0; }
    bool takeTry()
    {
        if (isSpent())
            return false;
        --m_search;
        --m_pass;
        return true;
    }

private:
    static constexpr int triesOfSearch = 50'000;
    int m_pass = 20 * triesOfSearch;
    int m_search = 0;
};

} // namespace identify::diagram
