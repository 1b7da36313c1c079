// Recolouring the units of a slide. Each leaves its shapes as covers for those in front of it.
#pragma once

#include "zenpando/theme/colour/engine/changethemecolorcontext.h"
#include "zenpando/theme/colour/engine/colorunitcollection.h"

namespace theme_color
{

void changeShapeUnitColor(ChangeThemeColorContext& context, Shape& shape);
void changeDiagramUnitColor(ChangeThemeColorContext& context, const DiagramUnit& diagram);
// Its shapes go with the slide's plain ones, in place of an accent for each section.
bool followsSlideHues(const ChangeThemeColorContext& context, const DiagramUnit& diagram);
void changeTableColor(ChangeThemeColorContext& context, Shape& shape);
void changeChartColor(ChangeThemeColorContext& context, Shape& shape);
// Drawings on a see-through ground would sink into a slide that is as dark, or as light. Those in black turn white, and
// the other way round; black lines between other colours get white paper. Formulas are such drawings for us, and texts
// for programs that can set them. What nobody could see on its former ground may be unseen still. True for a picture
// whose white ground had melted into the page, and stands out from it now: it needs a card.
// A mark has come out of that ground, and remembers it whatever paper it has got since.
bool keepDrawingVisible(ChangeThemeColorContext& context, Shape& picture, const ColorClusters& formerGround,
                        bool isMark = false);
// In its own colours, as it is beside others that need it. Photos, and what couldn't be seen on it, stay as they are.
void showOnPaper(Shape& logo, const drawing::Fill& paper, QRgb ground);
ColorClusters mainGround(const ColorClusters& ground); // what lies behind most of a drawing

std::optional<QRgb> colorPickedFor(const Shape& shape); // its fill, in one colour that no theme knows
bool isPlainShape(const Shape& shape);                  // no table, chart or smart art

} // namespace theme_color
