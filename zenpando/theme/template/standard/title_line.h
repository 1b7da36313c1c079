// Titles that were set in several boxes beside each other, often with a stroke between them.
#pragma once

class Shape;
class _Slide;

namespace theme_template
{

// A theme has one place for a title, so its pieces become one text: "Analysis | Costs". Strokes go. Stands inside the
// caller's step.
void joinTitleLine(_Slide& slide, Shape& title);

// Empty lines above its words that push them onto another text. In a theme's place they would make them small, too.
// Stands inside the caller's step.
void dropLinesAboveTitle(_Slide& slide);

} // namespace theme_template
