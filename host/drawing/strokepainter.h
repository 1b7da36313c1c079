// Paints edges and lines with their ends. Painter units are twips.
#pragma once

#include "host/drawing/outline.h"

#include <QPainter>

namespace drawing
{

void paintOutline(QPainter& painter, const QPainterPath& path, const Outline& outline,
                  const Color::InterpretingDelegation& theme);

// The area that the line covers, its ends included. For shadows, clips and bounds.
QPainterPath outlineArea(const QPainterPath& path, const Outline& outline);

} // namespace drawing
