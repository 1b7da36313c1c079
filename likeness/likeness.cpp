/*
 * Counts, for each shape of a slide, on how many slides around it a similar shape stands, and on
 * how many of these with the same words. Slides that look like another step of the same content
 * are left out first, since they would make that content pass for a repeated ornament. The rest
 * are compared shape by shape, by kind, size, place and size of letters.
 */
#include "likeness/likeness.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr double nearby = 8; // points, on a slide of the usual size
constexpr double likeWidth = 0.1;
constexpr double likeHeight = 0.25; // boxes grow with their words
constexpr double likeLetters = 0.1;

bool isAbout(double one, double other, double share)
{
    // Measured against the larger value, so the order doesn't matter. At 0.1, 91 and 100 are about
    // the same, 89 and 100 aren't.
    return std::abs(one - other) <= share * std::max(one, other);
}

bool areAlike(const SeenShape& one, const SeenShape& other, double scale)
{
    if (one.kind != other.kind || one.placeholder != other.placeholder || one.text.empty() != other.text.empty())
        return false;
    // Place isn't compared here: the same picture in another corner still matches if its size
    // does.
    if (one.picture != 0) // a photo that is small here and large there is content
        return one.picture == other.picture && isAbout(one.width, other.width, likeWidth) &&
               isAbout(one.height, other.height, likeWidth);
    const auto isNear = [&](double a, double b) { return std::abs(a - b) <= nearby * scale; };
    if (!isNear(one.top, other.top) || !isAbout(one.height, other.height, likeHeight))
        return false;
    const bool isLeft = isNear(one.left, other.left);
    if (one.text.empty())
        return isLeft && isAbout(one.width, other.width, likeWidth);
    // A box that grows with its words keeps its left edge, its middle or its right edge, depending
    // on alignment. Left 100 with width 200 and left 50 with width 300 share the middle 200, so
    // they match.
    return isAbout(one.letters, other.letters, likeLetters) &&
           (isLeft || isNear(one.left + one.width / 2, other.left + other.width / 2) ||
            isNear(one.left + one.width, other.left + other.width));
}

bool isOn(const SeenSlide& slide, const SeenShape& shape)
{
    // Compares words alone, wherever they stand. Callers pass only shapes that have words, since
    // an empty text would match any wordless shape.
    return std::any_of(slide.begin(), slide.end(), [&](const SeenShape& seen) { return seen.text == shape.text; });
}

bool hasOwnWords(const SeenSlide& slide, const SeenSlide& beside)
{
    return std::any_of(slide.begin(), slide.end(),
                       [&](const SeenShape& shape) { return !shape.text.empty() && !isOn(beside, shape); });
}

// Slides that grow step by step repeat each other's content, with the headline, which doesn't make ornaments of it.
// Where each has words of its own, a common headline and the line below it are no content yet.
bool isStageOf(const SeenSlide& one, const SeenSlide& other)
{
    constexpr int mostAround = 3;
    std::size_t all = 0, same = 0;
    int repeated = 0;
    const SeenShape* headline = nullptr;
    for (const SeenShape& shape : one) {
        if (shape.text.empty())
            continue;
        const bool isRepeated = isOn(other, shape);
        all += shape.text.size();
        same += isRepeated ? shape.text.size() : 0;
        repeated += isRepeated;
        if (!headline || shape.letters > headline->letters)
            headline = &shape;
    }
    // Without words both sums are 0 and the first test fails, so the null headline is never read.
    // With 200 characters, more than 100 must be repeated.
    return 2 * same > all && isOn(other, *headline) &&
           (repeated > mostAround || !hasOwnWords(one, other) || !hasOwnWords(other, one));
}

} // namespace

std::vector<LikeCount> countLikeShapes(const SeenSlide& slide, const std::vector<const SeenSlide*>& around,
                                       double scale)
{
    std::vector<LikeCount> counts(slide.size());
    for (const SeenSlide* other : around) {
        if (isStageOf(slide, *other))
            continue;
        for (std::size_t i = 0; i < slide.size(); ++i) {
            const auto isLike = [&](const SeenShape& seen) { return areAlike(slide[i], seen, scale); };
            const auto isSame = [&](const SeenShape& seen) { return seen.text == slide[i].text && isLike(seen); };
            const bool hasSame = std::any_of(other->begin(), other->end(), isSame);
            // Each slide adds at most one, however many of its shapes match. A match with the same
            // words counts in both numbers, so this one never exceeds the other.
            counts[i].sameText += hasSame;
            counts[i].slides += hasSame || std::any_of(other->begin(), other->end(), isLike);
        }
    }
    return counts;
}
