// A link that jumps to a slide leads nowhere when it is copied without that slide. It then names the slide by its id
// and its package, in its action and without a relationship: so it bears any copying and saving, and finds the slide
// again when it comes home.
#pragma once

#include <pugixml.hpp>

#include <string>
#include <string_view>

namespace package
{

class Part;

bool isLink(pugi::xml_node node); // on click or on hover, of a shape or of characters

// The action of a marked link to this part; empty unless it is one of its presentation's slides.
std::string jumpMark(const Part& slide);
std::string_view jumpMarkOf(pugi::xml_node node);               // empty for all but marked links
void putJumpMark(pugi::xml_node link, const std::string& mark); // for trees that no journal knows yet

} // namespace package
