// Portraits on white in a row of photos. On a white page the head alone was seen; on a dark one it would stand at a
// side of the only glaring block.
#pragma once

class Shape;

namespace theme_color
{

// Takes as much white from the wider side as lets it stand in the middle. It begins above the words below it, or stays
// in the middle of its frame. See takeFormerDrawingBack.
bool centrePortrait(Shape& picture);

} // namespace theme_color
