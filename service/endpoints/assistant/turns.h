// Who asks again for nothing in particular wants to see something else.
#pragma once

#include <algorithm>

class Turns
{
public:
    // Of those that are as good as the first, another one comes to the front each time.
    template<class List, class Rank>
    void take(List& ranked, Rank rankOf)
    {
        const auto end =
            std::ranges::find_if(ranked, [&](const auto& one) { return rankOf(one) != rankOf(*ranked.begin()); });
        if (end != ranked.begin())
            std::rotate(ranked.begin(), ranked.begin() + m_count++ % (end - ranked.begin()), end);
    }

private:
    int m_count = 0;
};
