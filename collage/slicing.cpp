/*
 * Finds patterns of cuts and builds picture layouts from them, and shortens long lists of pictures
 * by joining neighbours. Patterns are made and followed in the same way, from the outermost cut
 * inwards, with the append functions joining the two parts of a cut. Layouts have free units:
 * unequal parts are multiplied up until they fit, and setLayoutSize shrinks what has grown large.
 * A pair found by findBestPair goes through mergePair and later expandComposite. After several
 * merges the last has to be expanded first, since its position counts in the list of that moment.
 */
#include "collage/slicing.h"

#include <algorithm>
#include <cctype>

namespace
{

void enlarge(CollageFrame& frame, double by)
{
    frame.x *= by;
    frame.y *= by;
    frame.width *= by;
    frame.height *= by;
    frame.scale *= by;
}

// Changes the frames only. The canvas keeps its old size until the caller sets it.
void enlarge(CollageLayout& layout, double by)
{
    for (CollageFrame& frame : layout.frames)
        enlarge(frame, by);
}

void appendFrames(CollageLayout& layout, const CollageLayout& other)
{
    layout.frames.insert(layout.frames.end(), other.frames.begin(), other.frames.end());
}

CollageLayout layoutOf(const CollageFrame& picture)
{
    CollageLayout layout;
    layout.frames.push_back(picture);
    layout.canvas.width = picture.width;
    layout.canvas.height = picture.height;
    return layout;
}

bool isCapital(char letter)
{
    return letter >= 'A' && letter <= 'Z';
}

// "aB" becomes "bC", which leaves "a" and "A" free for a cut further out. The direction stays, as
// long as no letter is the last of the alphabet.
std::string deeper(std::string pattern)
{
    for (char& letter : pattern)
        ++letter;
    return pattern;
}

std::vector<std::string> findPatterns(int cuts)
{
    const std::vector<std::string> one{"a", "A"};
    if (cuts <= 1)
        return cuts == 1 ? one : std::vector<std::string>();
    std::vector<std::string> patterns;
    const std::string nothing;
    // The outermost cut takes each place in turn. Two cuts give eight combinations; "ba" and "BA"
    // are refused, which leaves ab, aB, Ab, AB, bA and Ba.
    for (int before = 0; before < cuts; ++before) {
        std::vector<std::string> firsts = findPatterns(before);
        std::vector<std::string> seconds = findPatterns(cuts - 1 - before);
        // A part without cuts is a single picture and adds no letters. Its empty list would keep
        // the loops below from running, so it gets one empty pattern.
        for (std::vector<std::string>* part : {&firsts, &seconds})
            if (part->empty())
                part->push_back(nothing);
        for (const std::string& first : firsts)
            for (const std::string& cut : one)
                for (const std::string& second : seconds)
                    addPatternIfCanonical(patterns, deeper(first) + cut + deeper(second));
    }
    return patterns;
}

} // namespace

std::vector<std::string> layoutPatterns(int cuts)
{
    constexpr int most = 3; // that layouts are made of
    // Made on the first call and kept. Larger numbers are worked out anew on each call, and
    // negative ones give no patterns.
    static const std::vector<std::vector<std::string>> known = [] {
        std::vector<std::vector<std::string>> all;
        for (int count = 0; count <= most; ++count)
            all.push_back(findPatterns(count));
        return all;
    }();
    return cuts >= 0 && cuts <= most ? known[cuts] : findPatterns(cuts);
}

// Three in a row are the same whichever cut comes first: the first one does.
bool isCanonicalPattern(const std::string& pattern)
{
    const char outermost = !pattern.empty() && isCapital(pattern.front()) ? 'A' : 'a';
    if (pattern.empty() || pattern.front() == outermost)
        return true;
    // Only the first run of letters in one direction counts. "ba" is refused, because 'a' follows
    // a deeper cut of its own direction; "Ba" passes, because its run is "B" alone.
    const auto end = std::find_if(pattern.begin(), pattern.end(),
                                  [&](char letter) { return isCapital(letter) != isCapital(pattern.front()); });
    return std::find(pattern.begin(), end, outermost) == end;
}

void addPatternIfCanonical(std::vector<std::string>& patterns, const std::string& pattern)
{
    // Looks for the same at the far end: "Bab" gives "ba" and is refused, while "Cba" stands for
    // that arrangement. The first letter is left out, or "ab" would be refused as well. The
    // pattern needs at least one letter.
    const std::string mirror(pattern.rbegin(), pattern.rend() - 1);
    if (isCanonicalPattern(pattern) && isCanonicalPattern(mirror))
        patterns.push_back(pattern);
}

// Needs first <= last. With "aB" and pictures 0 to 2, 'a' is the outermost cut and picture 0 the
// first part; the call for the second part gets the range 1 to 1 and picture 1, and 'B' puts
// picture 2 below it.
CollageLayout buildLayoutFromPattern(const std::string& pattern, int first, int last, const CollagePictures& pictures,
                                     int firstPicture)
{
    const auto depth = [](char letter) { return std::tolower(static_cast<unsigned char>(letter)); };
    const auto cut = std::min_element(pattern.begin() + first, pattern.begin() + last + 1,
                                      [&](char a, char b) { return depth(a) < depth(b); });
    const int position = int(cut - pattern.begin());
    const int middle = firstPicture + position - first; // the last picture before the cut

    // A single picture is taken directly, as there is no cut to find in an empty range.
    CollageLayout layout = position == first
                               ? layoutOf(pictures[firstPicture])
                               : buildLayoutFromPattern(pattern, first, position - 1, pictures, firstPicture);
    if (position == last) {
        isCapital(*cut) ? appendFrameBelow(layout, pictures[middle + 1]) : appendFrameRight(layout, pictures[middle + 1]);
        return layout;
    }
    CollageLayout rest = buildLayoutFromPattern(pattern, position + 1, last, pictures, middle + 1);
    isCapital(*cut) ? appendLayoutBelow(layout, std::move(rest)) : appendLayoutRight(layout, std::move(rest));
    return layout;
}

// Both parts grow to the product of their heights, or widths. No division rounds anything off.

void appendFrameRight(CollageLayout& layout, CollageFrame frame)
{
    const double width = layout.canvas.width;
    const double height = layout.canvas.height;
    const CollageFrame added = frame;
    if (height == added.height) {
        frame.x = width;
        layout.frames.push_back(frame);
        layout.canvas.width = width + added.width;
        return;
    }
    // A layout of 3 by 2 and a picture of 5 by 4: the layout times 4 is 12 by 8, the picture times
    // 2 is 10 by 8. The picture starts at 12, and the canvas becomes 22 by 8.
    enlarge(layout, added.height);
    frame.x = added.height * width;
    frame.width *= height;
    frame.height *= height;
    frame.scale *= height;
    layout.frames.push_back(frame);
    // Comes after push_back, because shrinking has to reach the new frame too.
    setLayoutSize(layout, height * added.width + added.height * width, added.height * height);
}

void appendFrameBelow(CollageLayout& layout, CollageFrame frame)
{
    const double width = layout.canvas.width;
    const double height = layout.canvas.height;
    const CollageFrame added = frame;
    if (width == added.width) {
        frame.y = height;
        layout.frames.push_back(frame);
        layout.canvas.height = height + added.height;
        return;
    }
    // The same with widths: 4 by 3 and a picture of 2 by 1 become 8 by 6 and 8 by 4, on a canvas
    // of 8 by 10.
    enlarge(layout, added.width);
    frame.y = height * added.width;
    frame.width *= width;
    frame.height *= width;
    frame.scale *= width;
    layout.frames.push_back(frame);
    setLayoutSize(layout, added.width * width, width * added.height + added.width * height);
}

void appendLayoutRight(CollageLayout& layout, CollageLayout other)
{
    const CollageFrame own = layout.canvas;
    const CollageFrame added = other.canvas;
    const bool isAsHigh = own.height == added.height;
    if (!isAsHigh) {
        enlarge(layout, added.height);
        enlarge(other, own.height);
    }
    // Shifted after enlarging, as the distance is already in the new units and must not be
    // multiplied again.
    for (CollageFrame& frame : other.frames)
        frame.x += isAsHigh ? own.width : added.height * own.width;
    appendFrames(layout, other);
    if (isAsHigh)
        layout.canvas.width = own.width + added.width;
    else
        setLayoutSize(layout, own.height * added.width + added.height * own.width, added.height * own.height);
}

void appendLayoutBelow(CollageLayout& layout, CollageLayout other)
{
    const CollageFrame own = layout.canvas;
    const CollageFrame added = other.canvas;
    const bool isAsWide = own.width == added.width;
    if (!isAsWide) {
        enlarge(layout, added.width);
        enlarge(other, own.width);
    }
    for (CollageFrame& frame : other.frames)
        frame.y += isAsWide ? own.height : added.width * own.height;
    appendFrames(layout, other);
    if (isAsWide)
        layout.canvas.height = own.height + added.height;
    else
        setLayoutSize(layout, added.width * own.width, added.width * own.height + own.width * added.height);
}

void setLayoutSize(CollageLayout& layout, double width, double height)
{
    // Both limits are powers of two, so shrinking keeps the proportions exact: 100000 by 50000
    // becomes 390.625 by 195.3125.
    constexpr double largest = 65536;
    constexpr double smaller = 1.0 / 256;
    layout.canvas.width = width;
    layout.canvas.height = height;
    if (width <= largest && height <= largest)
        return;
    layout.canvas.width *= smaller;
    layout.canvas.height *= smaller;
    enlarge(layout, smaller);
}

// The two that differ least in size when they stand together. Among equals the last.
CollagePair findBestPair(const CollagePictures& pictures)
{
    // With fewer than two pictures this is returned as it is, at position -1.
    CollagePair best;
    double least = 1e30;
    for (const std::string& pattern : layoutPatterns(1)) {
        for (int i = 0; i + 1 < int(pictures.size()); ++i) {
            CollageLayout layout = buildLayoutFromPattern(pattern, 0, 0, pictures, i);
            // Pairs come out in different units, depending on what they were multiplied by, so the
            // deviation is taken relative to the canvas.
            const double unevenness = frameAreaDeviation(layout) / (layout.canvas.width * layout.canvas.height);
            if (least < unevenness)
                continue;
            least = unevenness;
            best = {i, std::move(layout)};
        }
    }
    return best;
}

CollagePictures mergePair(const CollagePictures& pictures, const CollagePair& pair)
{
    CollagePictures merged = pictures;
    // The composite takes the first picture's place, and later pictures move down by one. Position
    // -1 isn't allowed here.
    merged[pair.position] = CollageFrame::ofSize(pair.layout.canvas.width, pair.layout.canvas.height);
    merged.erase(merged.begin() + pair.position + 1);
    return merged;
}

void expandComposite(CollageLayoutSet& set, const CollagePair& pair)
{
    for (CollageLayout& layout : set.layouts) {
        const CollageFrame composite = layout.frames[pair.position];
        CollageLayout two = pair.layout;
        // If the pair is 22 wide and the composite 11 wide at x = 3, a second picture at 12 goes
        // to 12 * 0.5 + 3 = 9.
        enlarge(two, composite.width / two.canvas.width);
        for (CollageFrame& frame : two.frames) {
            frame.x += composite.x;
            frame.y += composite.y;
        }
        // Two frames for one, so that frame i belongs to picture i of the list before the merge.
        layout.frames[pair.position] = two.frames[0];
        layout.frames.insert(layout.frames.begin() + pair.position + 1, two.frames[1]);
    }
}
