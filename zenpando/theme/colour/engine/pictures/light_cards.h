// Pictures whose white ground had melted into the page, on a dark one: they stand on white cards with air around what
// is drawn. A card holds the captions, too. It belongs to its picture as papers do, see takePaperAway.
#pragma once

#include <vector>

class Shape;

namespace theme_color
{

void layCardsBehind(std::vector<Shape*> pictures); // of one page, from its back

} // namespace theme_color
