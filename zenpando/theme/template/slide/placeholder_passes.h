// How the content of a slide gets from the placeholders of its old layout to those of a theme's. All of it stands
// inside the caller's step.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"

#include <QRectF>

#include <vector>

class _Slide;

namespace theme_template
{

// --- before the layout changes ---

void pinPlaceholderGeometry(_Slide& slide); // but for date, footer and number, which go where the layout has them

// Filled ones become plain shapes, empty ones go. Their frames are appended, from the front one to the back one.
HRESULT detachObjectPlaceholders(_Slide& slide, std::vector<QRectF>& frames);
bool hasEmptyObjectPlaceholder(_Slide& slide);

// --- afterwards ---

void restoreObjectGeometry(_Slide& slide, std::vector<QRectF> frames);
// The one text of the slide takes the place that the layout has for it, unless something else stands there.
HRESULT moveSimpleBodyText(_Slide& slide);
void placeFooters(_Slide& slide);
void cleanUpPlaceholders(_Slide& slide); // empty ones that nobody needs

void copyLayoutPlaceholderTags(_Slide& slide);
// For an agenda that has no design of its own: its title and all its entries go into the layout's placeholders, by
// their unit types. Its decoration goes; what has no place stays.
HRESULT moveContentIntoPlaceholders(_Slide& slide);

} // namespace theme_template
