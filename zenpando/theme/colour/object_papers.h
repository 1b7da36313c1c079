#pragma once

class _Slide;

namespace theme_color
{

// Pictures and formulas on a see-through ground, see keepDrawingVisible.
void keepDrawingsVisible(_Slide& slide);
// The pictures of embedded objects were painted for the ground that their slide had, often with nothing of their own
// behind black letters. Where these sink into a dark one they get white paper; that of an earlier theme goes. Stands
// inside the caller's step.
void layPapersBehindObjects(_Slide& slide);

} // namespace theme_color
