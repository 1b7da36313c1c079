// The layouts of a collage, best first. Cropped: designs for each number of pictures, stretched over the area; pictures
// are cut to their frames. Whole: frames that have the proportions of their pictures, packed edge to edge and centred
// in the area. There are no gaps between frames; whoever places the pictures sees to them. Any thread may ask.
#pragma once

#include <string>
#include <vector>

// A frame of a layout, and also the size of a picture.
struct CollageFrame {
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;
    double scale = 1; // against the size that it started from
    int pictureIndex = 0;

    static CollageFrame ofSize(double width, double height, int pictureIndex = 0)
    {
        return {0, 0, width, height, 1, pictureIndex};
    }
};
using CollagePictures = std::vector<CollageFrame>;

struct CollageLayout {
    std::vector<CollageFrame> frames; // in the order of the pictures
    CollageFrame canvas;              // what the frames cover
    CollageFrame area;                // that it was fitted into; no size when it was not
    double score = -1;
    std::string name; // how it is sliced, see slicing.h; ranked templates have their rank behind it: "ab[5]"
    std::string code; // of a template: the number of pictures and its own, "3-5"
};

struct CollageLayoutSet {
    int sizeHint = 0; // nothing here goes by it
    std::vector<CollageLayout> layouts;
};

constexpr int collageMaxPictures = 9;

CollageLayoutSet collageTemplateLayouts(const CollageFrame& area, const CollagePictures& pictures);
CollageLayoutSet collageFreeLayouts(const CollageFrame& area, const CollagePictures& pictures, bool ranks = true);
// The one free layout of that name. Names come from outside: one that fits no layout of so many pictures gives none.
CollageLayoutSet collagePatternLayouts(const CollageFrame& area, const std::string& pattern,
                                       const CollagePictures& pictures);

// The frames as they lie in a room of any size. Those at its edges touch them; `spacing` pixels (96 an inch) lie around
// each of the others. Lengths are points.
std::vector<CollageFrame> collagePlaces(const CollageLayout& layout, const CollageFrame& room, double spacing);
constexpr double collageSpacing = 5;
constexpr double collageLeastSide = 28; // of a picture that can still be made out; points on a slide 540 high

// In which order a person meets the pictures: row by row. Answers their positions.
std::vector<int> collageReadingOrder(const CollagePictures& places);

// --- what the designs are made with ---

enum class CollageFit { ToWidth = 0, ToHeight = 1, Exactly = 2 };
// Appends a copy of the layout, centred in the area. False when its proportions are not of that kind.
bool fitLayoutToArea(const CollageFrame& area, const CollageLayout& layout, CollageFit fit, const std::string& pattern,
                     CollageLayoutSet& set);
CollageLayoutSet collageLayoutsInMode(const CollageFrame& area, const CollagePictures& pictures, CollageFit fit,
                                      bool ranks);
double frameAreaDeviation(const CollageLayout& layout);
bool sameFrames(const CollageLayout& one, const CollageLayout& other);
