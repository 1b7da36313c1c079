// Effects work on what a shape looks like without them: a picture of it on a transparent ground.
#pragma once

#include "host/drawing/effects.h"

#include <QImage>
#include <QPainter>

#include <functional>

namespace drawing
{

// Paints the shape with shadow and glow behind it, and with soft edges. The function paints the bare shape with
// the painter's current transform and may be called once or not at all. The bounds are those of the bare shape
// in twips, line included. Without effects it paints straight to the painter.
void paintWithEffects(QPainter& painter, const QRectF& bounds, const EffectList& effects,
                      const Color::InterpretingDelegation& theme, const std::function<void(QPainter&)>& paintShape);

// How far effects reach beyond the shape.
QRectF boundsWithEffects(const QRectF& bounds, const EffectList& effects);

} // namespace drawing
