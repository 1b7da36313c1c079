// The borders that a table's cell states itself. What its table's style adds, objtable::TableStyle tells.
#pragma once

#include "host/base/result.h"
#include "host/drawing/outline.h"

class Shape;

enum class CellBorder : int { Top = 1, Left, Bottom, Right, DiagonalDown, DiagonalUp };

std::optional<drawing::Outline> ownBorder(const Shape& cell, CellBorder border);
HRESULT setOwnBorder(Shape& cell, CellBorder border, const drawing::Outline& line);
