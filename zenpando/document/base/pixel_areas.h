// What hangs together in a picture.
#pragma once

#include <QSize>

#include <vector>

namespace BEAUTIFYDOCUMENT
{

// Pixels by the number of their area, row by row.
struct PixelAreas {
    std::vector<int> numbers;
    std::vector<int> sizes;
};

template<class BelongTogether>
PixelAreas areasOf(const QSize& size, BelongTogether belongTogether)
{
    const int width = size.width(), count = width * size.height();
    PixelAreas areas{std::vector(size_t(count), -1), {}};
    std::vector<int> open;
    for (int first = 0; first < count; ++first) {
        if (areas.numbers[size_t(first)] >= 0)
            continue;
        const int number = int(areas.sizes.size());
        areas.sizes.push_back(0);
        areas.numbers[size_t(first)] = number;
        open.push_back(first);
        while (!open.empty()) {
            const int at = open.back(), x = at % width;
            open.pop_back();
            ++areas.sizes.back();
            const auto reach = [&](bool isInside, int next) {
                if (isInside && areas.numbers[size_t(next)] < 0 && belongTogether(at, next)) {
                    areas.numbers[size_t(next)] = number;
                    open.push_back(next);
                }
            };
            reach(x > 0, at - 1);
            reach(x < width - 1, at + 1);
            reach(at >= width, at - width);
            reach(at < count - width, at + width);
        }
    }
    return areas;
}

} // namespace BEAUTIFYDOCUMENT
