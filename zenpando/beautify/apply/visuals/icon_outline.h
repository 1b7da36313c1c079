#pragma once

#include "host/drawing/geometry2d.h"
#include "host/drawing/pictureatom.h"

#include <optional>

// What a drawing covers, as the form of a shape. Nothing for pictures made of pixels, and for empty drawings.
std::optional<drawing::Geometry2D> outlineOfDrawing(const drawing::PictureAtom& picture);
