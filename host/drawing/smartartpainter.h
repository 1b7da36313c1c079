// Paints diagrams as their last author's program drew them: from the drawing part that is stored with them.
#pragma once

#include "host/drawing/rendermodel.h"

namespace drawing
{

// The painter stands in the shape's own coordinates, twips from its top-left corner.
void paintSmartArt(QPainter& painter, const AbstractShape& shape, const QSizeF& size, const IThemeAgent& agent,
                   const KDrawingEnvParam& environment);

} // namespace drawing
