// Boxes to tick, checks and crosses, which somebody has chosen for bullets: unlike others they say something.
#pragma once

#include <pugixml.hpp>

pugi::xml_node tickOf(const pugi::xml_node& paragraph); // its "a:buChar"; null for other marks
