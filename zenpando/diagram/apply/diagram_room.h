// Where a new diagram stands on a slide.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"

#include <QRectF>

#include <optional>

class _Slide;

// Points. All that the title leaves free, within the margins of the slide's own texts; beside other content the largest
// free place there is, where the leaving shapes stand if possible.
QRectF diagramRoom(_Slide& slide, const ShapeRange& leaving);
ShapeRange joined(const ShapeRange& one, const ShapeRange& other); // such as old shapes and the diagram

// These stand inside the caller's step. The diagram comes into the middle of the room, smaller where it has to be.
HRESULT fitDiagramIntoArea(const ShapeRange& diagram, const QRectF& room);
// From where it covers something into free room. It stays when there is too little.
HRESULT moveDiagramAside(_Slide& slide, const ShapeRange& diagram);
// The room that the diagram was designed for: all its shapes tell it. Twips; none for a diagram that doesn't.
std::optional<QRectF> diagramFrameRect(const ShapeRange& diagram, const QPointF& centre);
HRESULT writeVirtualFrame(const ShapeRange& diagram, const QRectF& twips);

HRESULT removeEmptyPlaceholders(_Slide& slide); // of those that a diagram fills in place of
