#pragma once

class Shape;

namespace theme_color
{

// A photo that is half clear was softened for its page. On one that is light where that was dark it would look milky,
// or dull the other way round: it is seen in full until it has such a page again. A pale one, and one that bears words,
// go on being a ground.
void turnFadedPicture(Shape& picture, bool isDark); // as its page is now, and wasn't before

} // namespace theme_color
