// Where something of a shape can be seen, in points.
#pragma once

#include <QRectF>

#include <unordered_map>
#include <vector>

class Shape;

namespace drawing
{
class AbstractShape;
}

namespace BEAUTIFYDOCUMENT
{

QRectF seenRect(Shape& shape);                                     // null when nothing can
std::vector<QRectF> seenLines(const drawing::AbstractShape& text); // those with words

// Of shapes that stay where they are meanwhile.
class SeenRects
{
public:
    const QRectF& of(Shape& shape);

private:
    std::unordered_map<const Shape*, QRectF> m_rects;
};

// Takes the first one out, with all that lie on it or on those.
std::vector<Shape*> takeCluster(std::vector<Shape*>& shapes, std::vector<Shape*>::iterator first, SeenRects& rects);

} // namespace BEAUTIFYDOCUMENT
