// What stands alike on the slides around one. Without words, or with the same words, it belongs to the look of the
// deck: ornaments, logos, running texts. With other words on each slide it is a title.
#pragma once

#include <cstddef>
#include <string>
#include <vector>

// An outermost shape, with the words of its members. Lengths are points.
struct SeenShape {
    int kind = 0;        // any numbers that tell kinds and placeholders apart
    int placeholder = 0; //
    double left = 0;
    double top = 0;
    double width = 0;
    double height = 0;
    std::u16string text;
    double letters = 0;      // the largest
    std::size_t picture = 0; // equal for equal data; 0 for other shapes
};
using SeenSlide = std::vector<SeenShape>;

struct LikeCount {
    int slides = 0;   // around, that have a like shape
    int sameText = 0; // and so many of these with the same words
};

constexpr int likenessReach = 6; // slides to either side; more would cost more in long decks

// For each shape of the slide. `scale`: of its page, against one of the usual size.
std::vector<LikeCount> countLikeShapes(const SeenSlide& slide, const std::vector<const SeenSlide*>& around,
                                       double scale);
