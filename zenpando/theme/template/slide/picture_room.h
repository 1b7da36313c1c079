// Where a theme's words would lie on the user's picture, another of its pages may have them beside it.
#pragma once

#include <QString>

class _Presentation;
class _Slide;

namespace theme_template
{

// For an end, which is laid out as a cover then. All other kinds stay as they are.
QString kindBesidePictures(_Slide& slide, _Presentation& theme, const QString& kind);

} // namespace theme_template
