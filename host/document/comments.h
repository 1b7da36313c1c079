// Comments, in the older form with numbers and in the newer one with threads.
#pragma once

class _Presentation;
class _Slide;

namespace comments
{

// The comments that the slide has just got as copies become its own: their authors are known to its presentation, and
// no number is given twice. Stands inside the caller's edit.
void adopt(const _Presentation& source, _Slide& slide);

} // namespace comments
