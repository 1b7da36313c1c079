// Boxes to tick, checks and crosses, which somebody has chosen for bullets: unlike others they say something.
#pragma once

#include "service/reading/slidecontent.h"

pugi::xml_node tickOf(const SlideLine& line); // the paragraph's "a:buChar"; null for other marks
