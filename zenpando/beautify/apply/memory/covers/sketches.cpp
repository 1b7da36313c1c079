#include "zenpando/beautify/apply/memory/covers/sketches.h"

#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The name on a tank or a cloud. On a plain box it would be a card.
bool isLabelled(const Shape& shape)
{
    constexpr int mostLetters = 30;
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    return shape.fill() && form && !form->presetName().toLower().contains("rect") &&
           shape.drawing().textBody()->text().size() <= mostLetters;
}

bool canBePart(const Shape& shape)
{
    return isShown(shape) && !shape.isPlaceholder() && !shape.drawing().isPicture() &&
           (!shape.drawing().hasText() || isLabelled(shape));
}

QRectF boundsOf(const std::vector<Shape*>& parts, SeenRects& rects)
{
    QRectF bounds;
    for (Shape* part : parts)
        bounds |= rects.of(*part);
    return bounds;
}

// In several forms, about as high as wide, free on the page and apart from its words.
bool isSketch(const std::vector<Shape*>& parts, _Slide& slide, SeenRects& rects, LikeShapes& likes)
{
    constexpr double smallest = 0.02, largest = 0.35; // of the page
    constexpr double longest = 2.5;                   // of the shorter side
    constexpr int coverAndEnd = 1;                    // the other one of them may show it, too
    const QSizeF page = slide.size();
    const QRectF bounds = boundsOf(parts, rects);
    const double share = bounds.width() * bounds.height() / (page.width() * page.height());
    const auto isOfOtherForm = [&](const Shape* part) { return part->frame().size() != parts.front()->frame().size(); };
    const auto isWordOnIt = [&](Shape* shape) {
        return shape->drawing().hasText() && std::ranges::find(parts, shape) == parts.end() &&
               rects.of(*shape).intersects(bounds);
    };
    return share > smallest && share < largest &&
           std::max(bounds.width(), bounds.height()) < longest * std::min(bounds.width(), bounds.height()) &&
           QRectF({}, page).contains(bounds) && std::ranges::any_of(parts, isOfOtherForm) &&
           std::ranges::none_of(slide.shapes().range(), isWordOnIt) &&
           std::ranges::all_of(parts, [&](Shape* part) { return likes.countFor(*part).slides <= coverAndEnd; });
}

} // namespace

std::vector<Shape*> partsOfSketches(_Slide& slide)
{
    constexpr size_t mostShapes = 100; // with more it is no sketch
    constexpr double near = 0.1;       // of its height: the foot of the light bulb has a gap above it
    std::vector<Shape*> open = slide.shapes().range().shapes(), found;
    std::erase_if(open, [](const Shape* shape) { return !canBePart(*shape); });
    if ((slide.index() != 1 && slide.index() != slide.presentation().slides().count()) || open.size() > mostShapes)
        return {};
    const std::vector<Shape*> all = open;
    LikeShapes likes;
    SeenRects rects;
    while (!open.empty()) {
        const std::vector<Shape*> parts = takeCluster(open, open.begin(), rects);
        if (!isSketch(parts, slide, rects, likes))
            continue;
        const QRectF bounds = boundsOf(parts, rects);
        const double reach = near * bounds.height();
        for (Shape* shape : all)
            if (rects.of(*shape).intersects(bounds.adjusted(-reach, -reach, reach, reach)))
                found.push_back(shape);
    }
    return found;
}
