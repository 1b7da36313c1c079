#pragma once

class _Slide;

namespace theme_template
{

class FormerContent;

// "A thesis on", "Our school presents": short lines that led to the title stand above it again, in the order that they
// had, if all have room there. What stood by itself in a corner goes back to it, where that is free. Stands inside the
// caller's step.
void keepLinesAboveTitle(_Slide& slide, const FormerContent& former);

} // namespace theme_template
