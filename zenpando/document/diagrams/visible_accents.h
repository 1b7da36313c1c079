// Items of diagrams take the theme's accents in turn, and some themes have one as light as their ground.
#pragma once

#include "host/base/result.h"

#include <QStringList>

class ShapeRange;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// What refers to an accent that can't be told from the slide's ground refers to the next one that can; fills and lines
// in the colour of texts take that of grounds then. Stands inside the caller's step.
HRESULT replaceHiddenAccents(_Slide& slide, const ShapeRange& shapes);

// Decks often show other colours than their theme names. An accent that is like none of them becomes the one they show
// most. Stands inside the caller's step.
HRESULT replaceForeignAccents(_Slide& slide, const ShapeRange& shapes);

// An accent in a hue that neither the page nor its title shows becomes the one most like what it shows, if there is
// such. Stands inside the caller's step.
HRESULT suitAccentsToPage(_Slide& slide, const ShapeRange& shapes);

QStringList withoutHiddenColors(_Slide& slide, const QStringList& accents); // the same for what stands in their places

} // namespace BEAUTIFYDOCUMENT
