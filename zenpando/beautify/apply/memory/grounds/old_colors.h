// Pages that would be left over from a former look among others in a new one.
#pragma once

class _Slide;

// Large parts of the page behind a slide in fixed colours, such as bands, cells or a black ground, or most of what is
// drawn there: it has taken the colours of a look, and they are still what they were, and nothing like the look.
bool staysInOldColors(_Slide& former, _Slide& dressed);
