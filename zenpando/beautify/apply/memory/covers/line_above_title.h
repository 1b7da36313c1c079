// The name of a school or a series that stood in line above the title of a cover. A look moves the title, and leaves it
// alone where it was, or puts it below the others.
#pragma once

class _Slide;

// Inside the caller's step.
void regainLineAboveTitle(_Slide& former, _Slide& now);
