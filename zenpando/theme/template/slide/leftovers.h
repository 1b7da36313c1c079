// What has no place in a theme's slide stays on it: the photo of a cover, a logo, a further line. All of it stands
// inside the caller's step.
#pragma once

#include <QRectF>
#include <QSet>

class Shape;
class _Slide;

namespace theme_template
{

QRectF seenRect(Shape& shape); // where something of it can be seen, in points; null when nothing can

// Plain texts among the shapes with these ids join the theme's last text below the title, when there is one.
void joinLeftoverTexts(_Slide& slide, const QSet<int>& formerIds);
// Those of the shapes with these ids that lie on the theme's words go to the free room, smaller if need be.
void moveLeftoversAside(_Slide& slide, const QSet<int>& formerIds);
// Back to where the user had them, unless he has moved them since: the next theme has its room elsewhere.
void bringLeftoversBack(_Slide& slide);

} // namespace theme_template
