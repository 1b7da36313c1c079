// Boxes to tick, checks and crosses, plus and minus before the lines of a list: unlike other marks they say something.
#pragma once

#include <pugixml.hpp>

class QString;

bool isTick(const QString& sign);
pugi::xml_node tickOf(const pugi::xml_node& paragraph); // its "a:buChar"; null for other marks
