// Pictures that masters and layouts have as their ground or along an edge: those in one hue go with the theme's
// colours. Each next change begins with the user's picture.
#pragma once

#include "host/base/result.h"

#include <QColor>
#include <QVector>

class Shape;
class _Master;

namespace theme_color
{

// Slides that are still to take a design may need any of its layouts.
enum class PagesInUse { OfSlides, WholeMaster };

// After its colours have changed from these. Inside the caller's step.
HRESULT colorArtPictures(_Master& master, const QVector<QColor>& former, PagesInUse inUse = PagesInUse::OfSlides);

bool isAlongEdge(const Shape& picture);  // smaller ones are signs and logos, or mean something
HRESULT colorArtPicture(Shape& picture); // that came along onto a slide

} // namespace theme_color
