// Small art that a theme has drawn beside the place of its titles. It goes with a title that stands elsewhere.
#pragma once

#include <QRectF>

#include <optional>
#include <vector>

class _Slide;

namespace theme_template
{

bool isMarkOfTitle(const QRectF& art, _Slide& slide); // where the slide's layout has it

// How far down the middle of the title's words is, and how far aside it has its air from them; null where the mark
// stands well. None where it can't stand beside them, also because of the other things on the slide.
std::optional<QPointF> wayToTitle(const QRectF& mark, _Slide& slide, const std::vector<QRectF>& others);

} // namespace theme_template
