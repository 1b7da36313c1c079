// Pale colours that tell the areas of a plan or a chart apart, such as green, yellow and red shelves. Words on the
// slide may name them.
#pragma once

#include <QImage>

#include <vector>

namespace theme_color
{

// None where letters stand on them: those have to be read on a darker shade.
std::vector<QRgb> paleSignsIn(const QImage& drawing);

} // namespace theme_color
