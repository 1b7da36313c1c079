// What of a slide moves together when it is arranged anew.
#pragma once

#include "zenpando/beautify/apply/rearranging/slicing.h"

class Shape;
class _Slide;

struct SlideBlock {
    std::vector<int> shapes; // from 0, among the outermost ones of the slide
    QRectF frame;            // points, as it is seen
    RoomBlock::Kind kind = RoomBlock::Fixed;
};

struct SlideBlocks {
    std::vector<SlideBlock> blocks; // as they are read
    int title = -1;                 // its shape
    std::vector<int> staying;       // the deck's own things, grounds, notes
    std::vector<int> moving;        // also where there are too many for blocks
    bool isFromRight = false;       // as its texts are read
};

bool isPicture(Shape& shape); // or a group of nothing else
QMarginsF marginsOf(const Shape& text);
// Words without a frame, in lines that can take another width.
bool isFlowingText(Shape& shape);
QRectF seenPlace(Shape& shape); // of those around their words; points, at least one high and wide

constexpr double headOfPage = 0.12; // of its height; words there stay, also without a title that is known as one

bool isTitleOfCover(Shape& title); // it stands low, together with the words below it

double startOfWords(Shape& title); // that others begin below, such as those of a list; 0 where it stands in the middle

// Pictures and texts. No blocks when there is something drawn, or more than can be arranged well.
SlideBlocks blocksOf(_Slide& slide);
