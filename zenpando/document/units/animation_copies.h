// Shapes that an animation has added to a slide: copies of a title's letters, its shadow, a pen. They only play for the
// shape that they name, so they are no content, and no design, theme or reading of the slide may take them for such.
#pragma once

class Shape;

bool isAnimationCopy(Shape& shape);
