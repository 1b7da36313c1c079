// Notes, stars or leaves that are strewn over a see-through picture, rows of dots, and lines that run through it.
#pragma once

class QImage;

namespace BEAUTIFYDOCUMENT
{

// Many things with room between them, each at a height of its own. Letters and rows of logos stand in line.
bool isStrewn(const QImage& picture);

bool isGridOfDots(const QImage& picture);  // all alike, and none near another
bool isOfLongLines(const QImage& picture); // thin ones, and nothing beside them

} // namespace BEAUTIFYDOCUMENT
