/*
 * Keeps designs as text and turns them into sets of layouts, one set for each number of pictures.
 * The first call of collageTemplates has makeTables read them, and later calls share the result. A
 * design with places becomes a layout as it stands; one with sizes alone goes through
 * addFrameTemplate, which looks for a layout that leaves the frames at these sizes. Above the
 * largest designed number, a copy of the last set has its frames halved until there are enough.
 */
#include "collage/templates.h"

#include <algorithm>
#include <map>
#include <sstream>

namespace
{

struct Design {
    // The key of the table. `frames` needs as many entries, since frame i is for picture i.
    int pictures;
    int side;           // of the canvas, which is a square
    const char* frames; // width and height of each where they can be put together by slices, else all four numbers
};

// For each number of pictures, the order here is the order of the layouts. The areas have to fill
// the square: with a side of 6, "6 2; 6 4" gives 12 + 24 = 36.
const Design designs[] = {
    {1, 6, "6 6"},
    {2, 6, "6 3; 6 3"},
    {2, 6, "3 6; 3 6"},
    {2, 6, "6 2; 6 4"},
    {2, 6, "6 4; 6 2"},
    {2, 6, "4 6; 2 6"},
    {2, 6, "2 6; 4 6"},
    {3, 12, "12 6; 6 6; 6 6"},
    {3, 12, "6 12; 6 6; 6 6"},
    {3, 12, "4 12; 4 12; 4 12"},
    {3, 12, "12 4; 12 4; 12 4"},
    {3, 12, "6 12; 3 12; 3 12"},
    {3, 12, "8 12; 2 12; 2 12"},
    {3, 12, "6 6; 6 6; 12 6"},
    {3, 12, "6 6; 6 6; 6 12"},
    {4, 12, "6 6; 6 6; 6 6; 6 6"},
    {4, 12, "6 12; 6 4; 6 4; 6 4"},
    {4, 12, "12 4; 4 8; 4 8; 4 8"},
    {4, 12, "4 6; 8 6; 8 6; 4 6"},
    {4, 12, "3 12; 3 12; 3 12; 3 12"},
    {4, 12, "12 3; 12 3; 12 3; 12 3"},
    {4, 12, "8 6; 4 6; 4 6; 8 6"},
    {4, 12, "4 4; 4 4; 4 4; 12 8"},
    {5, 12, "6 4; 6 4; 6 4; 6 6; 6 6"},
    {5, 12, "6 8; 3 4; 3 4; 6 6; 6 6"},
    {5, 12, "8 6; 4 6; 4 6; 4 6; 4 6"},
    {5, 12, "6 12; 3 6; 3 6; 3 6; 3 6"},
    {5, 12, "4 6; 4 6; 4 6; 4 6; 4 12"},
    {5, 12, "4 6; 4 6; 4 12; 4 6; 4 6"},
    {6, 12, "4 6; 4 6; 4 6; 4 6; 4 6; 4 6"},
    {6, 15, "9 5; 9 5; 9 5; 6 5; 6 5; 6 5"},
    {7, 12, "6 4; 6 4; 6 4; 6 3; 6 3; 6 3; 6 3"},
    {7, 12, "4 6; 4 6; 4 4; 4 4; 4 4; 4 6; 4 6"},
    {8, 12, "6 3; 6 3; 6 3; 6 3; 6 3; 6 3; 6 3; 6 3"},
    {8, 12, "0 0 3 6; 3 0 3 6; 6 0 6 3; 6 3 6 3; 0 6 6 3; 0 9 6 3; 6 6 3 6; 9 6 3 6"},
    {8, 12, "0 0 9 3; 9 0 3 9; 0 3 3 9; 3 9 9 3; 3 3 3 3; 6 3 3 3; 3 6 3 3; 6 6 3 3"},
    {8, 12, "0 0 6 4; 6 0 6 4; 0 4 3 4; 3 4 3 4; 6 4 3 4; 9 4 3 4; 0 8 6 4; 6 8 6 4"},
    {8, 12, "0 0 6 6; 0 6 6 6; 6 0 3 4; 9 0 3 4; 6 4 3 4; 9 4 3 4; 6 8 3 4; 9 8 3 4"},
    {8, 12, "0 0 6 6; 6 0 6 6; 0 6 4 3; 0 9 4 3; 4 6 4 3; 4 9 4 3; 8 6 4 3; 8 9 4 3"},
    {8, 12, "0 0 6 3; 0 3 6 3; 6 0 3 6; 9 0 3 6; 0 6 3 6; 3 6 3 6; 6 6 6 3; 6 9 6 3"},
    {8, 12, "0 0 6 6; 6 0 6 3; 6 3 6 3; 0 6 3 3; 0 9 3 3; 3 6 3 3; 3 9 3 3; 6 6 6 6"},
    {9, 9, "0 0 3 3; 3 0 3 3; 6 0 3 3; 0 3 3 3; 3 3 3 3; 6 3 3 3; 0 6 3 3; 3 6 3 3; 6 6 3 3"},
    {9, 12, "0 0 4 4; 0 4 4 4; 0 8 4 4; 4 0 4 6; 4 6 4 6; 8 0 4 3; 8 3 4 3; 8 6 4 3; 8 9 4 3"},
    {9, 12, "0 0 4 6; 0 6 4 6; 4 0 4 4; 4 4 4 4; 4 8 4 4; 8 0 4 3; 8 3 4 3; 8 6 4 3; 8 9 4 3"},
    {9, 12, "0 0 6 4; 6 0 6 4; 0 4 4 4; 4 4 4 4; 8 4 4 4; 0 8 3 4; 3 8 3 4; 6 8 3 4; 9 8 3 4"},
    {9, 12, "0 0 3 4; 3 0 3 4; 6 0 3 4; 9 0 3 4; 0 4 4 4; 4 4 4 4; 8 4 4 4; 0 8 6 4; 6 8 6 4"},
    {9, 12, "0 0 3 3; 0 3 3 3; 0 6 3 3; 0 9 3 3; 3 0 6 12; 9 0 3 3; 9 3 3 3; 9 6 3 3; 9 9 3 3"},
    {9, 12, "0 0 6 6; 0 6 6 6; 6 0 3 3; 9 0 3 3; 6 3 3 3; 9 3 3 3; 6 6 3 3; 9 6 3 3; 6 9 6 3"},
    {9, 12, "0 0 3 6; 3 0 3 3; 3 3 3 3; 0 6 6 6; 6 0 6 6; 6 6 3 3; 6 9 3 3; 9 6 3 3; 9 9 3 3"},
    {9, 12, "0 0 3 3; 3 0 3 3; 0 3 3 3; 3 3 3 3; 0 6 3 3; 3 6 3 3; 0 9 3 3; 3 9 3 3; 6 0 6 12"},
    {10, 12, "0 0 6 6; 0 6 6 6; 6 0 3 3; 9 0 3 3; 6 3 3 3; 9 3 3 3; 6 6 3 3; 9 6 3 3; 6 9 3 3; 9 9 3 3"},
    {10, 12, "0 0 3 4; 0 4 3 4; 0 8 3 4; 3 0 3 6; 3 6 3 6; 6 0 3 4; 6 4 3 4; 6 8 3 4; 9 0 3 6; 9 6 3 6"},
    {10, 10, "0 0 2 5; 2 0 2 5; 4 0 2 5; 6 0 2 5; 8 0 2 5; 0 5 2 5; 2 5 2 5; 4 5 2 5; 6 5 2 5; 8 5 2 5"},
    {10, 15, "0 0 10 3; 10 0 5 3; 0 3 5 3; 5 3 10 3; 0 6 10 3; 10 6 5 3; 0 9 5 3; 5 9 10 3; 0 12 10 3; 10 12 5 3"},
    {10, 12, "0 0 3 3; 3 0 3 3; 0 3 3 3; 3 3 3 3; 6 0 6 6; 0 6 3 3; 0 9 3 3; 3 6 6 6; 9 6 3 3; 9 9 3 3"},
    {10, 12, "0 0 3 4; 3 0 3 4; 6 0 3 4; 9 0 3 4; 0 4 6 4; 6 4 6 4; 0 8 3 4; 3 8 3 4; 6 8 3 4; 9 8 3 4"},
    {10, 12, "0 0 4 4; 4 0 4 4; 8 0 4 4; 0 4 4 4; 4 4 4 4; 8 4 4 4; 0 8 3 4; 3 8 3 4; 6 8 3 4; 9 8 3 4"},
    {10, 12, "0 0 6 6; 6 0 3 3; 9 0 3 3; 6 3 3 3; 9 3 3 6; 0 6 6 3; 6 6 3 3; 0 9 3 3; 3 9 3 3; 6 9 6 3"},
    {10, 20, "0 0 10 8; 10 0 5 8; 15 0 5 8; 0 8 5 4; 5 8 5 4; 10 8 5 4; 15 8 5 4; 0 12 5 8; 5 12 5 8; 10 12 10 8"},
};

// The largest number in the designs. Each number from 1 up to it needs a design, because at()
// throws for a missing key.
constexpr int mostDesigned = 10;

CollagePictures readFrames(const std::string& text)
{
    CollagePictures frames;
    std::istringstream list(text);
    // "3 0 3 6" is a frame at x = 3, y = 0, 3 wide and 6 high; "6 3" is a size alone. An entry
    // needs two or four numbers, as the branches below take just these. Blanks after a semicolon
    // are skipped by >>.
    for (std::string entry; std::getline(list, entry, ';');) {
        std::istringstream numbers(entry);
        std::vector<double> values;
        for (double value; numbers >> value;)
            values.push_back(value);
        if (values.size() == 2)
            frames.push_back(CollageFrame::ofSize(values[0], values[1]));
        else
            frames.push_back({values[0], values[1], values[2], values[3]});
    }
    return frames;
}

std::map<int, CollageLayoutSet> makeTables()
{
    constexpr int hintOfFew = 6;
    std::map<int, CollageLayoutSet> tables;
    // An entry without layouts, so that at(0) finds something.
    tables[0].sizeHint = 1;
    for (const Design& design : designs) {
        CollageLayoutSet& table = tables[design.pictures];
        // 2 pictures get a hint of 6, 7 pictures one of 7.
        table.sizeHint = std::max(design.pictures, hintOfFew);
        const CollageFrame canvas = CollageFrame::ofSize(design.side, design.side);
        const CollagePictures frames = readFrames(design.frames);
        // Sizes alone leave all frames at the corner. In a design with places at least one lies
        // away from it.
        const bool hasPlaces = std::any_of(frames.begin(), frames.end(),
                                           [](const CollageFrame& frame) { return frame.x > 0 || frame.y > 0; });
        if (hasPlaces)
            table.layouts.push_back({frames, canvas, canvas});
        else
            addFrameTemplate(canvas, frames, table);
    }
    return tables;
}

// One half keeps the place and the index of the old frame, the other goes to the end, so earlier
// pictures stay with their frames. The layout must have a frame already.
void halveLargestFrame(CollageLayout& layout)
{
    const auto isSmaller = [](const CollageFrame& a, const CollageFrame& b) {
        return a.width * a.height <= b.width * b.height; // among equals the last
    };
    CollageFrame* largest = &layout.frames.front();
    for (CollageFrame& frame : layout.frames)
        if (isSmaller(*largest, frame))
            largest = &frame;
    // Kept from before the halving: 10 by 8 becomes 5 by 8, which would then count as tall and
    // shift the half downwards. A square is divided in height.
    const bool isWide = largest->width > largest->height;
    (isWide ? largest->width : largest->height) /= 2;
    // Copied after the halving, so it has the new size and moves by it, here from x = 0 to x = 5.
    CollageFrame half = *largest;
    (isWide ? half.x : half.y) += isWide ? half.width : half.height;
    layout.frames.push_back(half);
}

} // namespace

CollageLayoutSet collageTemplates(int count)
{
    static const std::map<int, CollageLayoutSet> tables = makeTables();
    if (count <= mostDesigned)
        return tables.at(std::max(count, 0));
    // A copy, so the shared tables stay as they are. Each halving adds one frame: 12 pictures take
    // two of them. The size hint remains that of ten.
    CollageLayoutSet table = tables.at(mostDesigned);
    for (CollageLayout& layout : table.layouts)
        for (int more = mostDesigned; more < count; ++more)
            halveLargestFrame(layout);
    return table;
}

void addFrameTemplate(const CollageFrame& canvas, const CollagePictures& frames, CollageLayoutSet& table)
{
    CollageLayoutSet found = collageLayoutsInMode(canvas, frames, CollageFit::Exactly, true);
    takeExactLayout(table, found);
}

// Moves the first exact layout over, so another call with the same `found` gives the next one. If
// there is none, both sets stay unchanged.
void takeExactLayout(CollageLayoutSet& table, CollageLayoutSet& found)
{
    const auto isExact = [](const CollageLayout& layout) {
        // Each factor is at least 1, so growing and shrinking can't cancel out: scales of 2 and
        // 0.5 give 4, where a plain product would give 1. There is no tolerance.
        double change = 1;
        for (const CollageFrame& frame : layout.frames)
            change *= frame.scale > 1 ? frame.scale : 1 / frame.scale;
        return change == 1;
    };
    const auto exact = std::find_if(found.layouts.begin(), found.layouts.end(), isExact);
    if (exact == found.layouts.end())
        return;
    table.layouts.push_back(std::move(*exact));
    found.layouts.erase(exact);
}
