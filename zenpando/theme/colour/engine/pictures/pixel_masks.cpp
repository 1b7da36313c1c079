#include "zenpando/theme/colour/engine/pictures/pixel_masks.h"

#include <algorithm>

namespace theme_color
{

Mask widened(const Mask& mask, int width, int reach)
{
    const int count = int(mask.size()), height = count / width;
    const auto spread = [reach](const Mask& from, int lines, int length, int lineStep, int step) {
        Mask to(from.size());
        for (int line = 0; line < lines; ++line)
            for (int i = 0, last = -1; i < length; ++i)
                if (from[size_t(line * lineStep + i * step)]) {
                    for (int near = std::max(last + 1, i - reach); near <= std::min(i + reach, length - 1); ++near)
                        to[size_t(line * lineStep + near * step)] = 1;
                    last = std::min(i + reach, length - 1);
                }
        return to;
    };
    return spread(spread(mask, height, width, width, 1), width, height, 1, width);
}

} // namespace theme_color
