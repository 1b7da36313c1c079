// The small table that lies over the one whose row or column it shows.
#pragma once

#include "zenpando/table/emphasis/ktableabstractemphasize.h"

// Stands inside the caller's step. The former copy goes; the new one has its name, description and effects. E_NOTIMPL
// for a style of another kind.
HRESULT createEmphasisCopy(const KTableAbstractEmphasize& kind, Shape& table, const TableEmphasis& emphasis);

// Centred, as it was made. False for a copy that the user has moved, and for one that its table has left behind.
bool liesOverItsCells(const KTableAbstractEmphasize& kind, Shape& table, const Shape& copy);
