// The colour behind the content of a slide: of a plate that a design laid there, else of the background. Services get
// it as a hexadecimal number without leading zeros, so blue is "ff". Empty: there is no single colour.
#pragma once

#include <QColor>
#include <QString>

class CustomLayout;
class _Presentation;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

QString backgroundColorOfSlide(_Slide& slide);
QString backgroundColorOfSlideWithLayout(_Slide& slide); // asks the layout as well
QString backgroundColorOfLayout(CustomLayout& layout);

// The first as a colour. Pictures and gradients count as what the theme has for grounds.
QColor pageColorOf(_Slide& slide);

// Most slides show the dark ground of their master, which a scheme should keep dark. What lies on it counts for
// nothing: a dark sheet, or a ground of a layout's own, keeps to itself.
bool hasDarkGrounds(_Presentation& deck);

} // namespace BEAUTIFYDOCUMENT
