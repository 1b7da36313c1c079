// A shape may stand in the file several times, in the branches of alternate content: an equation or ink for readers
// that know them, a picture of it for the others. The journal drops the branches that an edit leaves behind, so
// whatever is true for the whole shape is written to all of them.
#pragma once

#include <pugixml.hpp>

#include <functional>

namespace package
{
class Journal;
}

namespace branches
{

// The edit runs for the shape and for each of its twins; that of ink is no shape and is left out.
void editAll(package::Journal& journal, pugi::xml_node shape, const std::function<void(pugi::xml_node)>& edit);
// The same for the elements that hold id, name and visibility, which ink has too.
void editCommonProperties(package::Journal& journal, pugi::xml_node shape,
                          const std::function<void(pugi::xml_node)>& edit);
void setId(package::Journal& journal, pugi::xml_node shape, int id);

// For a member that leaves a group which stands in alternate content as a whole: its place, the source's own or that
// of a copy, becomes alternate content of its own where a twin holds more than we can read.
void takeAlong(package::Journal& journal, pugi::xml_node source, pugi::xml_node member);

} // namespace branches
