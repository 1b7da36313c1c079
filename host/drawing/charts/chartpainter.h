// Paints charts from the values that are stored with them. Kinds that aren't painted show as a frame with the title.
#pragma once

#include "host/drawing/rendermodel.h"

namespace drawing
{

// The painter stands in the shape's own coordinates, twips from its top-left corner.
void paintChart(QPainter& painter, const AbstractShape& shape, const QSizeF& size, const IThemeAgent& agent,
                const KDrawingEnvParam& environment);

} // namespace drawing
