// Readers of the format insist on the order of an element's children. This knows it for the elements that we write.
#pragma once

#include <pugixml.hpp>

namespace package
{

// The child before which a new one of this name belongs, after those of the same name; null = at the end.
pugi::xml_node placeOf(pugi::xml_node parent, const char* name);

} // namespace package
