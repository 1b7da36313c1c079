#pragma once

class Shape;

namespace theme_color
{

// A photo that is half clear was softened for its page. On one that is light where that was dark it would look milky, or
// dull the other way round: it is seen in full. A pale one, and one that bears words, go on being a ground.
void showFadedPicture(Shape& picture);

} // namespace theme_color
