#include "zenpando/beautify/apply/memory/words/underlines.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool isLine(const Shape& shape)
{
    constexpr double thickest = 6, slim = 10; // points, times as long as thick
    const QRectF frame = shape.frame();
    return isShown(shape) && !shape.drawing().hasText() && !shape.drawing().isPicture() && shape.rotation() == 0 &&
           frame.height() <= thickest && frame.width() > slim * frame.height();
}

bool isBelow(const QRectF& line, const QRectF& words)
{
    constexpr double furthest = 0.6; // of the heading's height
    return line.top() > words.center().y() && line.top() < words.bottom() + furthest * words.height();
}

// Null for more than one line.
QRectF wordsOf(const Shape& text)
{
    const bool isHeading = isShown(text) && text.drawing().hasText() && text.rotation() == 0 &&
                           text.textFrame().textRange().lineCount() == 1;
    return isHeading ? shapeWordBounds(text) : QRectF();
}

} // namespace

Underlines::Underlines(_Slide& slide)
{
    constexpr double exactly = 0.02; // of its length
    const ShapeRange shapes = slide.shapes().range();
    for (const Shape* line : shapes) {
        if (!isLine(*line))
            continue;
        const QRectF frame = line->frame();
        const double most = exactly * frame.width();
        const auto heading = std::ranges::find_if(shapes, [&](const Shape* text) {
            const QRectF words = wordsOf(*text);
            return isBelow(frame, words) && std::abs(frame.left() - words.left()) < most &&
                   std::abs(frame.right() - words.right()) < most;
        });
        if (heading != shapes.end())
            m_headings.insert(line->id(), (*heading)->id());
    }
}

void Underlines::keep(_Slide& slide) const
{
    constexpr double seen = 2, same = 8; // points
    for (auto one = m_headings.begin(); one != m_headings.end(); ++one) {
        Shape* line = slide.shapes().findById(one.key());
        const Shape* heading = slide.shapes().findById(one.value());
        const QRectF words = line && heading ? wordsOf(*heading) : QRectF();
        if (words.isEmpty() || !isBelow(line->frame(), words) || std::abs(line->left() - words.left()) > same ||
            std::abs(line->frame().right() - words.right()) < seen)
            continue;
        line->setWidth(float(words.right() - line->left()));
    }
}
