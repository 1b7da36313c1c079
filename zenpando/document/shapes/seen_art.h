// What can be seen of the art behind a slide: its own panels may hide some of it.
#pragma once

#include <QRectF>

#include <vector>

class SlideBase;

namespace BEAUTIFYDOCUMENT
{

// The places of art in points, without what lies behind panels in one colour that the slide itself has.
std::vector<QRectF> seenBesidePanels(std::vector<QRectF> art, SlideBase& slide);

} // namespace BEAUTIFYDOCUMENT
