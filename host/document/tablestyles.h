// The presentation's own list of table styles. Tables name theirs by id.
#pragma once

#include <pugixml.hpp>

#include <string>

class _Presentation;

namespace tablestyles
{

pugi::xml_node find(const _Presentation& presentation, const std::string& id); // "a:tblStyle"; null when absent
// Adds a copy unless the id is there already. Inside the caller's edit.
void add(_Presentation& presentation, pugi::xml_node style);
// Adds the styles that tables in a copied tree name.
void bring(const _Presentation& source, _Presentation& target, pugi::xml_node tree);

} // namespace tablestyles
