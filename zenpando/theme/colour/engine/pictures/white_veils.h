// White that can be seen through, with soft shadows on it, and fine white lines: on a white page nobody sees where they
// end, but on a dark one they are grey slabs and stray outlines.
#pragma once

#include <QImage>

namespace theme_color
{

// White is clear then, and shadows darken any page. Null for a picture without veils.
QImage withoutWhiteVeils(const QImage& picture);

} // namespace theme_color
