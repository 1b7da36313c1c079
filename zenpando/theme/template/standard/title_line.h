// Titles that were set in several boxes beside each other, often with a stroke between them.
#pragma once

class Shape;
class _Slide;

namespace theme_template
{

// A theme has one place for a title, so its pieces become one text: "Analysis | Costs". Strokes go. Stands inside the
// caller's step.
void joinTitleLine(_Slide& slide, Shape& title);

} // namespace theme_template
