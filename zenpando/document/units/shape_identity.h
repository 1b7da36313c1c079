// Two marks by which shapes are known again after the document has changed: an id of their own, and their place in the
// stacking order.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/shaperange.h"

#include <QStringList>

class _Slide;

namespace BEAUTIFYDOCUMENT
{

bool shapeHasIdentity(Shape* shape, const QString& identity);
QString assignShapeIdentity(Shape* shape); // always a new one; empty when it can't be written
QStringList assignShapeIdentities(const ShapeRange& shapes);
Shape* findShapeByIdentity(_Slide* slide, const QString& identity); // members of top-level groups, too; else null
// Those that are still there. E_FAIL when none is; no ids, nothing happens.
HRESULT findShapesByIdentities(_Slide* slide, const QStringList& identities, ShapeRange* out);
HRESULT removeShapeIdentities(const ShapeRange& shapes);

// Top-level shapes only; from 1 at the back.
HRESULT markZOrderFlags(_Slide* slide);
int getZOrderFlag(Shape* shape); // 0 without one
HRESULT copyZOrderFlagTag(Shape* source, Shape* target);
HRESULT clearZOrderFlags(_Slide* slide);
// The one that stood highest first. Where the flags are equal, the present order counts; deleted shapes are last.
void sortShapesByZOrderFlag(DrawingShapes& shapes);

} // namespace BEAUTIFYDOCUMENT
