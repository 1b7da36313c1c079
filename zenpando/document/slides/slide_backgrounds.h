// Shapes that stand behind a slide's content or decorate its edges, pictures worth showing, and shapes that have to go
// for a new design. A recognition may know more of the shapes than their tags; null stands for none.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

class QStringList;
class SlideRecContext;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

DrawingShapes collectSlidePictures(_Slide* slide); // those of some size, from the back

struct BackgroundShapes {
    DrawingShapes backgrounds; // cover most of the slide
    DrawingShapes decorations; // stand near its edges
};
// Members of groups count one by one.
BackgroundShapes collectBackgroundAndDecorations(_Slide* slide, const SlideRecContext* recognition, bool ofLayout);

// These stand inside the caller's step.

// Groups come apart that hold one, or that hold the title and cover most of the slide themselves. Those of the layout,
// if they are to go, too, are gone from all its slides.
HRESULT removeBackgroundShapes(_Slide* slide, const SlideRecContext* recognition, bool withLayout);
HRESULT deleteShapesOfUnitTypes(_Slide* slide, const SlideRecContext* recognition, const QStringList& types);

} // namespace BEAUTIFYDOCUMENT
