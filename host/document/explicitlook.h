// Writes into a shape what it got from elsewhere, so that it looks the same in another place.
#pragma once

#include <pugixml.hpp>

class Shape;
class SlideBase;

namespace explicitlook
{

// The copy of a placeholder takes over frame, look and text styles of its layout and master, and is none any more.
void detachPlaceholder(Shape& copy, const Shape& source);

// Colours, fonts and formats of the source's theme, in words that don't need it.
void leaveTheme(Shape& copy, const Shape& source);
bool haveSameTheme(SlideBase& a, SlideBase& b);

} // namespace explicitlook
