// Decorations are shapes that an animation has added to a shape of the user's: copies of its letters, a pen that follows
// its lines. Both sides name each other in tags. Everything here works on top-level shapes.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

#include <QRectF>
#include <QString>

class Shape;
class _Slide;

bool isSingleCharString(const QString& text, QChar character); // exactly this one

bool isDecoratedShape(drawing::AbstractShape* shape);
// Those of the slide that name the shape, from the back. A tag on the shape itself is not trusted: after copying and
// pasting, the ids in it may be those of other shapes.
BEAUTIFYDOCUMENT::DrawingShapes findDecorations(_Slide* slide, drawing::AbstractShape* decorated);
// The shapes that a decoration names and that are still on its slide, each once.
BEAUTIFYDOCUMENT::DrawingShapes decorationTargets(drawing::AbstractShape* decoration);
// Writes the links of both sides, in place of older ones.
HRESULT linkDecorations(drawing::AbstractShape* decorated, const BEAUTIFYDOCUMENT::DrawingShapes& decorations);

// Shows or hides the decorations in the edit view, which is no edit. A frame (twips) that isn't empty moves them first.
HRESULT setDecorationsState(_Slide* slide, drawing::AbstractShape* decorated, bool visible, const QRectF& frame = {});
HRESULT applyDecorationsState(const BEAUTIFYDOCUMENT::DrawingShapes& decorations, bool visible,
                              const QRectF& frame = {});

// The text as it stands, paragraphs ended by U+000D. With the fallback an empty shape reads as what its template wrote
// into it.
HRESULT readShapeText(drawing::AbstractShape* shape, QString* out, bool presetFallback);
HRESULT writeShapeText(drawing::AbstractShape* shape, const QString& text); // line feeds end paragraphs, too
