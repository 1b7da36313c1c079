// The large art of a cover, and the photo that a slide has where it would be.
#pragma once

#include "zenpando/theme/template/slide/own_content.h"

#include <QTransform>

#include <map>
#include <optional>

namespace theme_template
{

enum class SmallArt { Stays, Leaves }; // where it is in the way

struct ArtChanges {
    std::vector<Shape*> leaving;
    std::map<const Shape*, QRectF> places; // of those that are smaller now
};

// A panel or hills, without which the page would be another one. A disc or a wide ring is none, however large.
bool isGround(const Ornament& one, _Slide& slide);

// None where it would be in the way at any size, or runs from one edge of the page to the other.
std::optional<QTransform> changeThatFits(const Ornaments& figure, const OwnContent& content, _Slide& slide);

// Discs and plants stand beside the photo, smaller, as long as they are still large; what can't do so leaves, but for
// panels and their stripes. None where nothing is in the way.
std::optional<ArtChanges> changesBesideContent(_Slide& slide, const Ornaments& art, SmallArt small);

} // namespace theme_template
