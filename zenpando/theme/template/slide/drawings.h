// Pictures that the user has drawn from many shapes: a person, a phone, a globe, or a sign with an exclamation mark.
// Their parts have no words, as ornaments of an old design have none; but they stay when a cover, section or end slide
// is laid out anew. All of it stands inside the caller's step.
#pragma once

class Shape;
class _Slide;

namespace theme_template
{

// Until they are unmarked, none of their parts counts as an ornament or as a unit of its own; so a logo that lies on a
// drawing stays there.
// What the other slides show is asked of the original, where the slide is a copy.
void markDrawings(_Slide& slide, _Slide* original = nullptr);
void unmarkDrawings(_Slide& slide);
bool isInDrawing(Shape& shape); // or is one

} // namespace theme_template
