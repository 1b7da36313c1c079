// A gradient over a picture, which lets it end softly in the page. Without it a hard edge would run below the words.
#pragma once

#include <vector>

class Shape;
class _Slide;

std::vector<Shape*> fadesOfPictures(_Slide& slide);
