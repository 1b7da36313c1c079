/*
 * Tells whether a slide is one big grid by counting the columns and rows in which its textless
 * shapes begin, and comparing their product with the number of shapes.
 */
#include "zenpando/beautify/identify/cell_grid.h"

#include "zenpando/beautify/identify/identify.h"

#include <algorithm>

using namespace identify::diagram;

namespace
{

int countClusters(std::vector<double> values)
{
    constexpr double tolerance = 32;
    std::ranges::sort(values);
    int count = 0;
    double first = 0;
    for (const double value : values) {
        // Measured from the first value of a cluster, so that small steps can't chain: 10 and 30
        // are one cluster, 45 starts the next.
        if (count > 0 && value - first < tolerance)
            continue;
        first = value;
        ++count;
    }
    return count;
}

} // namespace

bool isCellGridSlide(const Identify& loaded)
{
    constexpr size_t fewestCells = 40;
    std::vector<double> lefts;
    std::vector<double> tops;
    for (const OriginalShape* shape : loaded.shapes.list()) {
        if (shape->hasText())
            continue;
        lefts.push_back(shape->rect.left());
        tops.push_back(shape->rect.top());
    }
    // Also keeps the division below from meeting zero clusters.
    if (lefts.size() < fewestCells)
        return false;
    // All loaded shapes count here, with text or without. In 7 columns and 6 rows 42 shapes give
    // 100 percent, and 40 give 95, rounded down.
    const int percent = 100 * int(loaded.shapes.size()) / (countClusters(lefts) * countClusters(tops));
    return percent >= 95 && percent <= 100;
}
