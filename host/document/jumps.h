// Links that jump to slides, after they were copied. All edits stand inside the caller's.
#pragma once

#include <map>
#include <string>

class _Presentation;
class _Slide;
class SlideBase;

namespace jumps
{

using Targets = std::map<std::string, _Slide*, std::less<>>; // by package::jumpMark

// Marked links that have come in lead to these copies of their slides, else to the presentation's own slides. The
// others stay as they are in a hidden presentation, which is on its way somewhere, and go from all others.
void settle(_Presentation& presentation, const Targets& copies = {});

void redirect(SlideBase& page, const _Slide& from, _Slide& to); // those on the page

} // namespace jumps
