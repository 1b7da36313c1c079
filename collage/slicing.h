// Layouts by slices. A pattern has a letter for each cut, in the order in which the cuts lie between the pictures. The
// alphabet tells how deep a cut is: "a" and "A" divide the whole. Small letters put the two parts side by side, capital
// ones the first above the second. So "aB" is one picture on the left, and two above each other on the right.
#pragma once

#include "collage/layouts.h"

std::vector<std::string> layoutPatterns(int cuts); // each arrangement once
bool isCanonicalPattern(const std::string& pattern);
void addPatternIfCanonical(std::vector<std::string>& patterns, const std::string& pattern);

// Of the pictures from `firstPicture` on, one more than there are cuts from `first` to `last`. Each keeps its
// proportions, and there are no gaps.
CollageLayout buildLayoutFromPattern(const std::string& pattern, int first, int last, const CollagePictures& pictures,
                                     int firstPicture);
void appendFrameRight(CollageLayout& layout, CollageFrame frame);
void appendFrameBelow(CollageLayout& layout, CollageFrame frame);
void appendLayoutRight(CollageLayout& layout, CollageLayout other);
void appendLayoutBelow(CollageLayout& layout, CollageLayout other);
void setLayoutSize(CollageLayout& layout, double width, double height); // one that grows too large shrinks

// Many pictures are brought down to four: two neighbours count as one, again and again.
struct CollagePair {
    int position = -1; // none
    CollageLayout layout;
};
CollagePair findBestPair(const CollagePictures& pictures);
CollagePictures mergePair(const CollagePictures& pictures, const CollagePair& pair);
void expandComposite(CollageLayoutSet& set, const CollagePair& pair);
