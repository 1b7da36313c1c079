/*
 * Ranks colours by how much of a deck they cover. Weak ones are dropped, the shares of a colour
 * are added up within each slide, and the roots of these sums are added across slides. What only
 * one slide has falls out, and at most four remain.
 */
#include "likeness/deck_colours.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace
{

bool isStrong(unsigned rgb)
{
    constexpr int darkest = 77;          // of 255
    constexpr double leastColour = 0.37; // of the brightest part
    // 0x0b5d5b has 93 as its most and 11 as its least: 82 apart, where about 34 are needed.
    const auto [least, most] = std::minmax({int(rgb >> 16 & 255), int(rgb >> 8 & 255), int(rgb & 255)});
    return most >= darkest && most - least >= leastColour * most;
}

} // namespace

// Thin lines on every slide are as much the deck's as one large area.
std::vector<unsigned> coloursOfDeck(const std::vector<SeenColours>& slides)
{
    constexpr std::size_t most = 4;
    struct Weight {
        int slides = 0;
        double sum = 0;
    };
    std::map<unsigned, Weight> all;
    for (const SeenColours& slide : slides) {
        std::map<unsigned, double> shares;
        for (const SeenColour& one : slide)
            if (isStrong(one.rgb))
                shares[one.rgb] += std::clamp(one.share, 0.0, 1.0);
        for (const auto& [rgb, share] : shares) {
            ++all[rgb].slides;
            // The root lifts small areas: a share of 0.01 counts 0.1, so ten such slides reach
            // 1.0, like one filled slide.
            all[rgb].sum += std::sqrt(std::min(1.0, share));
        }
    }
    std::vector<std::pair<double, unsigned>> found;
    for (const auto& [rgb, weight] : all)
        if (weight.slides > 1)
            found.emplace_back(-weight.sum, rgb);
    std::sort(found.begin(), found.end());
    std::vector<unsigned> colours;
    for (std::size_t i = 0; i < std::min(most, found.size()); ++i)
        colours.push_back(found[i].second);
    return colours;
}
