// Paints tables: the style's background, then fills, texts and borders of the cells.
#pragma once

#include "host/drawing/rendermodel.h"

namespace drawing
{

// The painter stands in the shape's own coordinates, twips from its top-left corner.
void paintTable(QPainter& painter, const AbstractShape& shape, const IThemeAgent& agent,
                const KDrawingEnvParam& environment);

} // namespace drawing
