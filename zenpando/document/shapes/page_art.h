// What a slide shows, also of its layout and master.
#pragma once

#include <QRectF>
#include <QString>

#include <vector>

class Shape;
class SlideBase;

namespace BEAUTIFYDOCUMENT
{

bool isShown(const Shape& shape); // neither it nor a group around it is hidden

bool hasOwnWords(SlideBase& page); // apart from its placeholders

// With nothing to read in it: no words, no picture, and no table, chart or other object.
bool isDrawnOnly(Shape& shape);

bool isArrow(const Shape& shape);        // a line with a head: it shows the way from one thing to another
bool isBlockArrow(const Shape& shape);   // a form, without words
bool hasFormOfArrow(const Shape& shape); // also of a step that shows to the next one

// A small picture at an edge of its page, which no edge cuts.
bool isLogo(const Shape& shape);
// A picture of a line or a stroke of the brush, on a plain ground.
bool isDrawnRule(const Shape& shape);

// The page itself, its layout or its master.
SlideBase& pageOfGround(SlideBase& page);

bool isPageDark(SlideBase& page); // light letters are made for it

// At least a point wide and high: rectangles without an area, such as those of lines, meet nothing.
QRectF thickened(const QRectF& frame);

// What of it lies on the page. A disc and hills come in strips, as the corners beside them are free.
std::vector<QRectF> placesOnPage(Shape& shape);

// Places of the shapes of layout and master that stand beside this one, in points. What it lies on already is its
// ground.
std::vector<QRectF> artBeside(const SlideBase& slide, const QRectF& place);

// On slides that hide the ornaments of their design, and on the copies of those that stay. The next design shows its
// own.
inline const QString artOnSlideTag = QStringLiteral("hiddenOrnaments");
std::vector<QRectF> allArtBeside(SlideBase& slide, const QRectF& place); // with these copies

} // namespace BEAUTIFYDOCUMENT
