// Shapes that take the place of others. All of it stands inside the caller's step.
#pragma once

#include "host/document/shaperange.h"

class _Slide;

// Above all that is there. Copies of placeholders become placeholders of the slide again.
HRESULT copyShapesToSlide(_Slide& slide, const ShapeRange& shapes, ShapeRange::Look look, ShapeRange* copies = nullptr);

// The shapes come to lie just above the other one, or the group that it is in.
HRESULT stackAbove(const ShapeRange& shapes, Shape& other);

// Copies of the sources fill this share of the room that the targets had, in their own proportions. The targets go.
HRESULT replaceShapesWith(const ShapeRange& sources, ShapeRange targets, ShapeRange::Look look, double scale = 1);

// Degrees. How far an angle is from the nearest axis: 0 to 45, or 315 to 360.
float quadrantResidual(float angle);
// The axis of the first angle with the tilt of the second.
float carriedRotation(float axis, float tilt);

HRESULT clearAdjustLayoutIds(_Slide& slide); // no constraint speaks of its shapes any more
HRESULT dissolveUnitGroups(_Slide& slide);   // those that only hold units together
