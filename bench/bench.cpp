#include "bench/bench.h"

#include <QElapsedTimer>

#include <algorithm>
#include <cstdio>

namespace bench
{

std::vector<Rows>& allRows()
{
    static std::vector<Rows> rows;
    return rows;
}

double milliseconds(const std::function<void()>& work)
{
    QElapsedTimer timer;
    timer.start();
    work();
    return timer.nsecsElapsed() / 1e6;
}

Sides compare(int rounds, const std::function<double()>& ours, const std::function<double()>& theirs)
{
    std::vector<double> first, second;
    for (int round = 0; round < rounds; ++round) {
        first.push_back(ours());
        second.push_back(theirs());
    }
    std::sort(first.begin(), first.end());
    std::sort(second.begin(), second.end());
    return {first[first.size() / 2], second[second.size() / 2]};
}

void print(const char* what, const Sides& sides, double goal, const char* unit)
{
    const double ratio = sides.ours / sides.theirs;
    std::printf("%-62s %8.3f / %8.3f %s = %5.2f  (goal %.1f)%s\n", what, sides.ours, sides.theirs, unit, ratio, goal,
                ratio <= goal ? "" : "  MISSED");
    std::fflush(stdout);
}

} // namespace bench
