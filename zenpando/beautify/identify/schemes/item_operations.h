// Changes the items of a diagram on its slide, and keeps the diagram's records and the map of shapes in step. The
// diagram must have records of its own. All stands inside the caller's step, which takes back what a failure leaves.
#pragma once

#include "zenpando/beautify/identify/model/diagram.h"
#include "zenpando/beautify/identify/schemes/scheme.h"
#include "zenpando/document/units/shape_id_map.h"

#include "host/base/result.h"

#include <optional>

class _Slide;

namespace identify::layout
{

constexpr double onePixelForEachPoint = 0.75; // as a factor of painting

// From the rectangles around texts, as the identification has them, to those around whole shapes.
void refreshSectionRects(diagram::Diagram& diagram, const BEAUTIFYDOCUMENT::ShapeIdMap& shapeMap);

HRESULT placeSchemeItems(const diagram::Diagram& diagram, const Scheme& scheme,
                         const BEAUTIFYDOCUMENT::ShapeIdMap& shapeMap);
HRESULT scaleShapeFonts(Shape& shape, double factor);
HRESULT scaleShapeText(Shape& shape, double scale); // with its margins, indents and gaps; the shape must have one

} // namespace identify::layout

namespace identify::exten
{

HRESULT removeItem(diagram::Diagram& diagram, size_t index, BEAUTIFYDOCUMENT::ShapeIdMap& shapeMap);
// The copy lies on the item, becomes the last section and takes the next number. The shapes must have their tags.
// Groups around them are dissolved.
HRESULT duplicateItem(_Slide& slide, diagram::Diagram& diagram, size_t index, BEAUTIFYDOCUMENT::ShapeIdMap& shapeMap);

// The last numeral that stands for "from" (0: any) becomes that for "to", 9 at most. A letter only when it stands
// alone.
std::optional<QString> renumberText(const QString& text, int from, int to);

// Removes, duplicates and places the items of a tagged diagram. The diagram that is given stays as it is.
HRESULT applySchemeToSlide(_Slide& slide, const diagram::Diagram& diagram, const layout::Scheme& scheme);

} // namespace identify::exten
