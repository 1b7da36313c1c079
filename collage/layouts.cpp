/*
 * Works out where the pictures of a collage lie in an area, along two routes that both fill a
 * CollageLayoutSet. Designs come from a table, are stretched over the area and scored mainly by
 * how much of the pictures stays visible. Free layouts are built from slicing patterns, then
 * scaled and centred by fitLayoutToArea and scored mainly by how much of the area they fill.
 * Ranking ends in sortAndThin on both routes. The results still have no gaps; collagePlaces adds
 * them when it maps a layout to a room. Nothing is kept between calls.
 */
#include "collage/layouts.h"

#include "collage/slicing.h"
#include "collage/templates.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{

// Serves both as the distance at which two frames count as equal and as the range below which
// unevenness is not spread out.
constexpr double nearlyNothing = 1e-7;
// Patterns multiply with each cut: four cuts already have 114 and five 596, and a layout is built
// for each pattern.
constexpr size_t mostSliced = 4; // pictures; more are brought down to so many

// Written as a negation so that a side that is NaN counts as empty too.
bool isEmpty(const CollageFrame& area)
{
    return !(area.width > 0 && area.height > 0);
}

// A picture without a side can't be divided by.
CollagePictures withSides(CollagePictures pictures)
{
    // Each side is mended by itself: 0 x 10 becomes 1 x 10. The pictures came by value, so the
    // caller's list keeps its zeros.
    for (CollageFrame& picture : pictures) {
        picture.width = picture.width > 0 ? picture.width : 1;
        picture.height = picture.height > 0 ? picture.height : 1;
    }
    return pictures;
}

// --- fitting ---

using Fits = std::vector<CollageFit>; // the first that applies is taken

// The search has a side effect: the fit that applies also appends its layout. Because any_of stops
// there, a layout enters the set at most once, even when its proportions equal the area's and both
// ToWidth and ToHeight would apply.
bool fitFirst(const CollageFrame& area, const CollageLayout& layout, const Fits& fits, const std::string& pattern,
              CollageLayoutSet& set)
{
    return std::any_of(fits.begin(), fits.end(),
                       [&](CollageFit fit) { return fitLayoutToArea(area, layout, fit, pattern, set); });
}

// Above four pictures, one pair is merged into a single picture and the function calls itself with
// the shorter list. Nine pictures take five such steps. On the way back the pairs are opened in
// reverse order, which matters because a pair's position counts in the list from which it was
// merged.
CollageLayoutSet slicedLayouts(const CollageFrame& area, const CollagePictures& pictures, const Fits& fits,
                               const std::vector<std::string>& patterns)
{
    CollageLayoutSet set;
    if (pictures.size() > mostSliced) {
        const CollagePair pair = findBestPair(pictures);
        if (pair.position < 0)
            return set;
        set = slicedLayouts(area, mergePair(pictures, pair), fits, patterns);
        expandComposite(set, pair);
        return set;
    }
    // One picture needs no cut, and layoutPatterns(0) is empty, so the loop below would find
    // nothing. The picture is its own canvas and the layout's name stays empty.
    if (pictures.size() == 1) {
        CollageLayout layout;
        layout.frames = pictures;
        layout.canvas = CollageFrame::ofSize(pictures[0].width, pictures[0].height);
        fitFirst(area, layout, fits, {}, set);
        return set;
    }
    // The letter range includes both ends: three pictures have two cuts, letters 0 and 1.
    const int cuts = int(pictures.size()) - 1;
    for (const std::string& pattern : patterns)
        fitFirst(area, buildLayoutFromPattern(pattern, 0, cuts - 1, pictures, 0), fits, pattern, set);
    return set;
}

// Nine pictures count as four after merging and give 3 cuts. No pictures would give -1, so callers
// turn an empty list away first.
int cutsOf(size_t pictures)
{
    return int(std::min(pictures, mostSliced)) - 1;
}

// --- ranking ---

void sortAndThin(CollageLayoutSet& set)
{
    // Sorting has to come first, because unique compares neighbours only and equal frames in one
    // area get equal scores. Being stable, it leaves layouts of equal score in the order in which
    // they were made.
    std::stable_sort(set.layouts.begin(), set.layouts.end(),
                     [](const CollageLayout& a, const CollageLayout& b) { return a.score > b.score; });
    set.layouts.erase(std::unique(set.layouts.begin(), set.layouts.end(), sameFrames), set.layouts.end());
}

// From 0 for the layout whose frames differ least in size to 100.
std::vector<double> unevennessOf(const CollageLayoutSet& set)
{
    std::vector<double> values;
    for (const CollageLayout& layout : set.layouts)
        values.push_back(frameAreaDeviation(layout));
    if (values.empty())
        return values;
    const auto [least, most] = std::minmax_element(values.begin(), values.end());
    // Copied out because the iterators point into the values that the loop below overwrites.
    const double lowest = *least;
    const double range = *most - lowest;
    // Deviations of 10, 20 and 30 become 0, 50 and 100. When they are all alike, as with a single
    // layout, each becomes 0 instead of a division by nothing.
    for (double& value : values)
        value = range > nearlyNothing ? (value - lowest) * 100 / range : 0;
    return values;
}

// Evenness weighs 15%, the filled part of the area 70%, and the share of frames enlarged no more
// than three times 15%. A 300 x 200 picture alone in 400 x 400 has a canvas of 400 x 266, which
// fills 66.5%: 15 + 46.55 + 15 = 76.55.
void rankFreeLayouts(CollageLayoutSet& set)
{
    constexpr double mostEnlarged = 3;
    const std::vector<double> unevenness = unevennessOf(set);
    for (size_t i = 0; i < set.layouts.size(); ++i) {
        CollageLayout& layout = set.layouts[i];
        const auto count = double(layout.frames.size());
        const auto over = double(std::count_if(layout.frames.begin(), layout.frames.end(),
                                               [](const CollageFrame& frame) { return frame.scale > mostEnlarged; }));
        const double filled =
            layout.canvas.width * layout.canvas.height * 100 / (layout.area.width * layout.area.height);
        layout.score = (100 - unevenness[i]) * 0.15 + filled * 0.7 + (count - over) * 100 / count * 0.15;
    }
    sortAndThin(set);
}

// The two directions scale apart, so a design drawn on a square takes the area's proportions: on a
// side of 6 in an area of 400 x 300, the frame 0 0 6 3 becomes 400 x 150. The scale of the frames
// is left alone.
void stretchTo(CollageLayout& layout, const CollageFrame& area)
{
    const double x = area.width / layout.canvas.width;
    const double y = area.height / layout.canvas.height;
    for (CollageFrame& frame : layout.frames) {
        frame.x *= x;
        frame.width *= x;
        frame.y *= y;
        frame.height *= y;
    }
    layout.canvas = layout.area = CollageFrame::ofSize(area.width, area.height);
}

// Percent of the pictures that can be seen. Frames from the first on that has no form show nothing.
double shownInFrames(const CollageLayout& layout, const CollagePictures& pictures)
{
    double sum = 0;
    for (size_t i = 0; i < layout.frames.size(); ++i) {
        const CollageFrame& frame = layout.frames[i];
        if (!(frame.height > 0) || !(pictures[i].height > 0))
            break;
        // A picture that fills its frame loses only what sticks out in one direction, so the
        // smaller proportion divided by the larger is the visible part. A 3:4 picture in a 4:3
        // frame gives 0.75 / 1.333 = 0.5625. After a break the sum is still divided by all the
        // frames.
        const double ofFrame = frame.width / frame.height;
        const double ofPicture = pictures[i].width / pictures[i].height;
        if (!(ofFrame > 0) || !(ofPicture > 0))
            break;
        sum += std::min(ofFrame, ofPicture) / std::max(ofFrame, ofPicture);
    }
    return layout.frames.empty() ? 0 : 100 * sum / double(layout.frames.size());
}

// Takes the pictures as they were given, without withSides, since shownInFrames copes with missing
// sides. The index comes from the picture, where rankTemplateLayouts uses the position.
void rankFewPictures(CollageLayoutSet& set, const CollageFrame& area, const CollagePictures& pictures)
{
    for (CollageLayout& layout : set.layouts) {
        stretchTo(layout, area);
        for (size_t i = 0; i < layout.frames.size(); ++i)
            layout.frames[i].pictureIndex = pictures[i].pictureIndex;
        layout.score = shownInFrames(layout, pictures);
    }
    sortAndThin(set);
}

void rankTemplateLayouts(CollageLayoutSet& set, const CollageFrame& area, const CollagePictures& pictures)
{
    for (CollageLayout& layout : set.layouts) {
        stretchTo(layout, area);
        for (size_t i = 0; i < layout.frames.size(); ++i)
            layout.frames[i].pictureIndex = int(i);
    }
    // Has to follow the stretching, so that the deviations are compared in units of the area and
    // not of differently sized design grids.
    const std::vector<double> unevenness = unevennessOf(set);
    for (size_t i = 0; i < set.layouts.size(); ++i) {
        CollageLayout& layout = set.layouts[i];
        double sum = 0;
        for (size_t k = 0; k < layout.frames.size(); ++k) {
            const CollageFrame& frame = layout.frames[k];
            const CollageFrame& picture = pictures[k];
            // Either branch gives the visible part of a picture that fills its frame. A square
            // picture in a 200 x 100 frame is drawn 200 high and shows 100 / 200 = 0.5. The
            // divisions need pictures with sides, so the caller passes them through withSides.
            sum += frame.width / frame.height >= picture.width / picture.height
                       ? frame.height / (picture.height * frame.width / picture.width)
                       : frame.width / (picture.width * frame.height / picture.height);
        }
        layout.score = (100 - unevenness[i]) * 0.2 + 100 * sum / double(layout.frames.size()) * 0.8;
    }
    sortAndThin(set);
}

} // namespace

// ToWidth applies to layouts at least as wide in proportion as the area and leaves room above and
// below; ToHeight is its counterpart. Exactly compares the doubles without tolerance. When the fit
// doesn't apply, the set stays as it was. The area and canvas need sides.
bool fitLayoutToArea(const CollageFrame& area, const CollageLayout& layout, CollageFit fit, const std::string& pattern,
                     CollageLayoutSet& set)
{
    const double ofArea = area.width / area.height;
    const double ofLayout = layout.canvas.width / layout.canvas.height;
    const bool applies = fit == CollageFit::ToWidth    ? ofLayout >= ofArea
                         : fit == CollageFit::ToHeight ? ofArea >= ofLayout
                                                       : ofLayout == ofArea;
    if (!applies)
        return false;
    const bool toWidth = fit == CollageFit::ToWidth;
    const double scale = toWidth ? area.width / layout.canvas.width : area.height / layout.canvas.height;
    const double free = toWidth                       ? area.height - layout.canvas.height * scale
                        : fit == CollageFit::ToHeight ? area.width - layout.canvas.width * scale
                                                      : 0;
    // With 133.33 units free, 133 are halved to 66.5 and the offset is 66. It is in units of the
    // area, so it is added after the frames are scaled.
    const double offset = std::floor(std::trunc(free) / 2); // whole units

    CollageLayout fitted = layout;
    for (CollageFrame& frame : fitted.frames) {
        frame.width *= scale;
        frame.height *= scale;
        frame.scale *= scale;
        frame.x *= scale;
        frame.y *= scale;
        (toWidth ? frame.y : frame.x) += offset;
    }
    // Only the canvas is cut to whole units; the frames keep their fractions and can reach up to a
    // unit beyond its size.
    fitted.canvas =
        CollageFrame::ofSize(std::trunc(scale * layout.canvas.width), std::trunc(scale * layout.canvas.height));
    fitted.area = CollageFrame::ofSize(area.width, area.height);
    fitted.name = pattern;
    set.layouts.push_back(std::move(fitted));
    return true;
}

CollageLayoutSet collageTemplateLayouts(const CollageFrame& area, const CollagePictures& pictures)
{
    constexpr size_t few = 4;
    constexpr size_t mostRanked = 8;
    CollageLayoutSet set = collageTemplates(int(pictures.size()));
    if (isEmpty(area))
        set.layouts.clear();
    // Given before ranking, the code keeps the design's place in the table, while the number put
    // behind the name below is its rank. So "3-8" can be named "Ba[1]". Nine or more pictures are
    // not ranked or stretched and stay in the units of their design.
    for (size_t i = 0; i < set.layouts.size(); ++i)
        set.layouts[i].code = std::to_string(pictures.size()) + '-' + std::to_string(i + 1);
    if (pictures.size() <= few)
        rankFewPictures(set, area, pictures);
    else if (pictures.size() <= mostRanked)
        rankTemplateLayouts(set, area, withSides(pictures));
    for (size_t i = 0; i < set.layouts.size(); ++i)
        set.layouts[i].name += '[' + std::to_string(i + 1) + ']';
    return set;
}

// ToWidth and ToHeight together suit any proportions, so each pattern gives a layout. Without
// ranking they stay in the order of the patterns, and equal ones are not removed.
CollageLayoutSet collageFreeLayouts(const CollageFrame& area, const CollagePictures& pictures, bool ranks)
{
    if (isEmpty(area) || pictures.empty())
        return {};
    CollageLayoutSet set = slicedLayouts(area, withSides(pictures), {CollageFit::ToWidth, CollageFit::ToHeight},
                                         layoutPatterns(cutsOf(pictures.size())));
    if (ranks)
        rankFreeLayouts(set);
    return set;
}

CollageLayoutSet collagePatternLayouts(const CollageFrame& area, const std::string& pattern,
                                       const CollagePictures& pictures)
{
    constexpr size_t letters = 26;
    if (isEmpty(area) || pictures.empty())
        return {};
    // The name is checked before letters are read from it: five pictures need three cuts, so "ab"
    // is too short, and "ab[5]" fails for its brackets. A single picture skips this, as its name
    // is not read.
    const bool isPattern =
        pattern.size() >= size_t(cutsOf(pictures.size())) && pattern.size() <= letters &&
        std::all_of(pattern.begin(), pattern.end(),
                    [](char letter) { return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z'); });
    if (pictures.size() > 1 && !isPattern)
        return {};
    return slicedLayouts(area, withSides(pictures), {CollageFit::ToWidth, CollageFit::ToHeight}, {pattern});
}

// With a single fit, patterns whose proportions don't suit it drop out, so the set can be empty
// even for good input.
CollageLayoutSet collageLayoutsInMode(const CollageFrame& area, const CollagePictures& pictures, CollageFit fit,
                                      bool ranks)
{
    if (isEmpty(area) || pictures.empty())
        return {};
    CollageLayoutSet set =
        slicedLayouts(area, withSides(pictures), {fit}, layoutPatterns(cutsOf(pictures.size())));
    if (ranks)
        rankFreeLayouts(set);
    return set;
}

std::vector<CollageFrame> collagePlaces(const CollageLayout& layout, const CollageFrame& room, double spacing)
{
    constexpr double pointsOfPixel = 0.75;
    const double gap = spacing * pointsOfPixel;
    // The area is preferred because the frames contain the offset that centres them in it;
    // measured against the canvas they would be shifted.
    const CollageFrame& drawn = isEmpty(layout.area) ? layout.canvas : layout.area;
    if (isEmpty(drawn))
        return {};
    // Each frame gives up two gaps on its far side, so the room is widened by as much and the last
    // frame ends at the room's edge. Three columns in 292.5 with spacing 5 (gap 3.75) start at 0,
    // 100 and 200 and are 92.5 wide.
    const double x = (room.width + 2 * gap) / drawn.width;
    const double y = (room.height + 2 * gap) / drawn.height;
    std::vector<CollageFrame> places = layout.frames;
    for (CollageFrame& place : places) {
        place.x = room.x + place.x * x;
        place.y = room.y + place.y * y;
        place.width = std::max(1.0, place.width * x - 2 * gap);
        place.height = std::max(1.0, place.height * y - 2 * gap);
    }
    return places;
}

// Sorts by top edge, cuts the list into rows and sorts each row from the left. A picture joins a
// row when its top lies less than half the lower of the two heights below the top of the row's
// first picture: 40 high beside 60, it may start less than 20 lower.
std::vector<int> collageReadingOrder(const CollagePictures& places)
{
    std::vector<int> order(places.size());
    std::iota(order.begin(), order.end(), 0);
    const auto by = [&](double CollageFrame::*side) {
        return [&places, side](int a, int b) { return places[a].*side < places[b].*side; };
    };
    std::stable_sort(order.begin(), order.end(), by(&CollageFrame::y));
    for (size_t start = 0, end = 0; start < order.size(); start = end) {
        const CollageFrame& first = places[order[start]];
        // The first picture joins its row unconditionally; without that, one of no height would
        // leave end at start and the outer loop would never advance.
        while (end < order.size() && (end == start || places[order[end]].y < first.y + std::min(first.height, places[order[end]].height) / 2))
            ++end;
        std::stable_sort(order.begin() + long(start), order.begin() + long(end), by(&CollageFrame::x));
    }
    return order;
}

// The standard deviation of the areas with n - 1 as divisor, which is why a single frame is
// answered apart. Areas of 4 and 8 give a mean of 6 and the root of 8 / 1, about 2.83.
double frameAreaDeviation(const CollageLayout& layout)
{
    constexpr double ofOneFrame = 100;
    if (layout.frames.size() <= 1)
        return layout.frames.empty() ? 0 : ofOneFrame;
    double mean = 0;
    for (const CollageFrame& frame : layout.frames)
        mean += frame.width * frame.height;
    mean /= double(layout.frames.size());
    double squares = 0;
    for (const CollageFrame& frame : layout.frames) {
        const double difference = frame.width * frame.height - mean;
        squares += difference * difference;
    }
    return std::sqrt(squares / double(layout.frames.size() - 1));
}

bool sameFrames(const CollageLayout& one, const CollageLayout& other)
{
    const auto isNear = [](double a, double b) { return std::abs(a - b) <= nearlyNothing; };
    // Lists of different length are unequal. Names, scales and picture indices don't count, so two
    // patterns that lead to the same frames are the same layout.
    return std::equal(one.frames.begin(), one.frames.end(), other.frames.begin(), other.frames.end(),
                      [&](const CollageFrame& a, const CollageFrame& b) {
                          return isNear(a.x, b.x) && isNear(a.y, b.y) && isNear(a.width, b.width) &&
                                 isNear(a.height, b.height);
                      });
}
