// Lines such as "Speaker: Ann" and "Date: 4 May" below each other on a cover.
#pragma once

class _Slide;

// Inside the caller's step: those that began at one edge of their own do so again in a look that centres its words, in
// the middle of the page. What began in line with the title stays on one middle with it.
void alignLabelsAgain(_Slide& former, _Slide& now);
