// What somebody has drawn beside the words of a slide, unlike the bands, rings and dots of an old look, which run along
// the edges or lie behind words.
#pragma once

#include <vector>

class Shape;
class _Slide;

// A light bulb, a tower or rising bars, of a few parts and the names on them, on a cover or an end.
std::vector<std::vector<Shape*>> sketchesOn(_Slide& slide);

// Stars, drops, hearts and crosses on any slide, which say something by their form alone. They may bear a date or a
// name.
std::vector<Shape*> signsOn(_Slide& slide);

// Texts of their own that go with what they stand on, as the "Welcome" on a lantern.
std::vector<Shape*> namesOnDrawings(_Slide& slide);
