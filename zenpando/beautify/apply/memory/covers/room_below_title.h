// The filled placeholders below the title of a cover, section or end slide, and the room that they have.
#pragma once

#include <vector>

class Shape;
class _Slide;

std::vector<Shape*> placesBelowTitle(_Slide& slide); // from the top
void shareRoomBelowTitle(_Slide& slide);             // by what they hold, when one is too small
void raiseTitleOfFullCover(_Slide& slide);           // where there is room above it, for what is below
