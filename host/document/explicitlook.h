// Writes into a shape what it got from elsewhere, so that it looks the same in another place.
#pragma once

#include <pugixml.hpp>

class Shape;
class SlideBase;
class _Presentation;

namespace explicitlook
{

// The copy of a placeholder takes over frame, look and text styles of its layout and master, and is none any more.
void detachPlaceholder(Shape& copy, const Shape& source);

// Writes down all that the plain shape leaves to its style, its master and its presentation, so that a placeholder can
// take its elements and show the same.
void leaveNothingOpen(Shape& shape);

// What the group gave its member by being around it: fill, effects, being hidden.
void leaveGroup(Shape& member, const Shape& group);

// Colours, fonts and formats of the source's theme, in words that don't need it.
void leaveTheme(Shape& copy, const Shape& source);
bool haveSameTheme(SlideBase& a, SlideBase& b);

// Plain text takes its size and more from its presentation and its master. Both may also be whole pages.
void leaveTextDefaults(Shape& copy, const Shape& source);
void leaveTextDefaults(SlideBase& copy, SlideBase& source);
bool haveSameTextDefaults(const _Presentation& a, const _Presentation& b);

} // namespace explicitlook
