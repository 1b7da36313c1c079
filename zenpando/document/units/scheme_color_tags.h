// Units of diagrams keep in their tags which theme colours they used when they came, so that a later change of colours
// finds each one's role again.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"
#include "host/drawing/outline.h"

#include <QStringList>
#include <QVector>

class SlideRange;
class _Slide;

namespace drawing
{
class SchemeColorInterpreter;
}

namespace BEAUTIFYDOCUMENT
{

// Writes what isn't written yet. Stands inside the caller's step.
void recordSlideSchemeColors(_Slide* slide);
void processSlideRangeShapes(const SlideRange& slides);

// How the shape looks when its fill or line has the theme colour of its role: as light and as transparent as before,
// gradients in one colour. Pictures, and shapes without a role, stay as they are.
drawing::Fill fillInRole(drawing::AbstractShape& shape, const drawing::Fill& fill);
drawing::Outline outlineInRole(drawing::AbstractShape& shape, const drawing::Outline& outline);

// The text has one colour, and it is the one on record.
bool hasRecordedTextColor(drawing::AbstractShape& shape);

// Records the roles of the shapes and of their texts, and gives each the colour that the scheme has for it.
HRESULT applySchemeColors(const DrawingShapes& shapes, const drawing::SchemeColorInterpreter& scheme);

// Roles as places in a list of accents, from 1. What has no place in the list keeps its colour.
struct SchemeColorIds {
    int fill = 0;
    int text = 0;
    int line = 0;
};
SchemeColorIds readSchemeColorIds(drawing::AbstractShape& shape);
HRESULT applySchemeColorIds(drawing::AbstractShape& shape, const QStringList& colors, const SchemeColorIds& ids);
// Of all shapes but those with the given ids.
HRESULT applySchemeColorTagsExcept(_Slide* slide, const QVector<int>& excludedIds, const QStringList& colors);
// Of a template that comes into the document: what has its second accent takes the first colour, and so on. Its first
// accent stays.
HRESULT recolorSlideByAccent(_Slide* slide, const QStringList& colors);

} // namespace BEAUTIFYDOCUMENT
