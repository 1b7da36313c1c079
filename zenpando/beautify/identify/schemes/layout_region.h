// The part of a slide that a diagram may take: around its middle, below the title, clear of other texts, pictures and
// drawings, inside the margins. All in points.
#pragma once

#include "zenpando/beautify/identify/identify.h"

namespace identify::layout
{

struct Surroundings {
    diagram::Rects obstacles;
    QRectF title; // null without one
};

// The diagram has the ids of the identification's records, and the rectangles of its whole shapes.
Surroundings surroundingsOf(_Slide& slide, const diagram::Identify& identification, const diagram::Diagram& diagram);

// Of the area that the picture of the slide shows as free. Empty when there is no room.
QRectF chooseRegion(const QRectF& slide, const QRectF& freeArea, const diagram::Diagram& diagram,
                    const Surroundings& around);
// The same with a picture of a copy of the slide, on which the diagram is hidden for that moment.
QRectF findRegion(_Slide& workingSlide, const diagram::Diagram& diagram, const Surroundings& around);

} // namespace identify::layout
