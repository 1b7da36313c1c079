// A light bulb, a target or a sign that is drawn beside the words of a cover or an end, of a few parts. Bands, rings
// and dots of an old look run along the edges, or lie behind words.
#pragma once

#include <vector>

class Shape;
class _Slide;

std::vector<Shape*> partsOfSketches(_Slide& slide);
