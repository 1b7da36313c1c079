// Plots, diagrams and formulas that were drawn on white. On a dark page their white would glare: it becomes clear, dark
// ink light in its own hue, and pale ink stays quiet. Photos, screenshots, printed pages, what cameras have to read,
// and drawings with areas that would get other colours stay as they are.
#pragma once

#include <QImage>

class Shape;

namespace theme_color
{

bool isPhoto(const QImage& picture);                            // or has gloss and shadows as photos do
bool isFigureInColors(const QImage& picture);                   // neither that nor words, or what cameras read
bool isSquareCode(const QImage& picture);                       // read by cameras, in black
bool isDrawnOnWhite(const Shape& picture, const QImage& shown); // no logo in its own colours
bool liesOnSomething(Shape& picture);
bool showsPictureBelow(Shape& picture); // through its clear parts
bool hidesSomething(Shape& picture);    // words or other things below it, which its ground has covered
// Logos are left to others. False when it isn't such a drawing, or couldn't be read as well on this ground.
bool turnDrawingDark(Shape& picture, QRgb ground);
bool turnFormulaLight(Shape& formula, QRgb ground); // in colours; false when its pixels can't be changed
bool takeFormerDrawingBack(Shape& picture);         // false for all that wasn't turned

} // namespace theme_color
