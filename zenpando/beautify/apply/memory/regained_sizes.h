// The few words of a cover or an end are made for a design's own letters, and were often larger before.
#pragma once

class _Slide;

// Inside the caller's step: as large as they were, as far as there is room beside all else. The slide remembers the
// sizes for its next look, in which it may be its own former one.
void regainSizes(_Slide& former, _Slide& now);
