/*
 * Moves the content of a new slide out of the way of bands, either below one that runs across the
 * page or into the part between those at its sides. Both ways work out a room in points and hand
 * it in twips to fitRoundly, which fits the slide into it and then makes small round marks round
 * again. Where nothing is in the way, the slide stays as it is and the result is S_OK.
 */
#include "zenpando/beautify/newslide/newslidebands.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/layout/content_room.h"
#include "zenpando/beautify/apply/layout/layout_check.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <algorithm>
#include <cmath>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QRectF contentOf(_Slide& slide)
{
    QRectF content;
    for (const Shape* shape : slide.shapes().range())
        if (!shape->isTitle() && !isHeaderOrFooter(*shape))
            content |= shape->frame();
    return content;
}

// Of the page, between bands at its sides: the widest part that looks even from left to right. The whole page where
// none is wide enough for content.
QRectF partBetweenBands(const SlideGrounds& grounds, const QRectF& page, const QRectF& content)
{
    constexpr double step = 4;    // points
    constexpr int visibly = 40;   // of 255
    constexpr double least = 0.5; // of the page
    QRectF widest, part;
    std::optional<int> former;
    // Strips as high as the content are compared with the one before, not with the first, so a
    // slow gradient stays one part while a jump of more than 40 begins a new one. With a dark band
    // from 0 to 200 on a light page 960 wide, the part from 200 on is 760 wide and wins; below 480
    // the whole page would be returned.
    for (double left = page.left(); left < page.right(); left += step) {
        const std::optional<QColor> color = grounds.behind({left, content.top(), step, content.height()});
        // A strip without a known colour counts as black.
        const int light = color ? qGray(color->rgb()) : 0;
        if (!former || std::abs(light - *former) > visibly)
            part = QRectF(left, page.top(), 0, page.height());
        part.setRight(std::min(left + step, page.right()));
        former = light;
        if (part.width() > widest.width())
            widest = part;
    }
    return widest.width() < least * page.width() ? page : widest;
}

// Dots and rings would get narrow with the cards that they stand on.
HRESULT fitRoundly(_Slide& slide, const QRectF& room)
{
    constexpr double largest = 60; // points
    // Picked before the fit, while they are still as wide as they are high.
    std::vector<Shape*> marks = slide.shapes().range().shapes();
    std::erase_if(marks, [](const Shape* shape) {
        return shape->width() > largest || std::abs(shape->width() - shape->height()) > 1;
    });
    PlacesInRoom places;
    HRESULT code = fitPlacesIntoRoom(slide, room, &places);
    // A ring of 40 by 40 that came out as 28 by 40 becomes 28 by 28 at the same top left corner.
    for (Shape* mark : marks)
        if (const double side = std::min(mark->width(), mark->height()); succeeded(code))
            code = mark->setFrame({mark->left(), mark->top(), side, side});
    return code;
}

} // namespace

HRESULT standBelowBand(_Slide& slide, const std::vector<Shape*>& art)
{
    constexpr double gap = 12; // points
    const Shape* title = titlePlaceholderOf(slide.shapes());
    if (!title)
        return S_OK;
    const double middle = slide.size().height() / 2;
    // The band must lie between the title's lower edge and the middle of the page and be wider
    // than half of it.
    const auto band = std::ranges::find_if(art, [&](const Shape* shape) {
        return shape->width() > slide.size().width() / 2 && shape->top() >= title->frame().bottom() &&
               shape->frame().bottom() < middle;
    });
    if (band == art.end())
        return S_OK;
    // With a band from 100 to 130 and a logo from 110 to 150 on a page 540 high, the foot is 150
    // and the content starts at 162. Art that reaches the middle, such as a picture behind the
    // page, doesn't count.
    double foot = 0;
    for (const Shape* shape : art)
        if (shape->top() < (*band)->frame().bottom() && shape->frame().bottom() < middle)
            foot = std::max(foot, shape->frame().bottom());
    QRectF content = contentOf(slide);
    // Content that starts at the foot or below needs no move, and content that ends in the upper
    // half is left where it is.
    if (content.isEmpty() || content.top() >= foot || content.bottom() < middle)
        return S_OK;
    content.setTop(foot + gap);
    return fitRoundly(slide, rectPointsToTwips(content));
}

HRESULT standBesideBands(_Slide& slide, const SlideGrounds& grounds, _Slide& neighbour)
{
    const ShapeRange own = slide.shapes().range();
    const QRectF content = contentOf(slide);
    const QRectF page({}, slide.size());
    const QRectF part = partBetweenBands(grounds, page, content.isEmpty() ? page : content);
    // Content that sticks out on both sides is moved even when no single shape has an edge behind
    // it.
    const bool isWider = content.left() < part.left() && content.right() > part.right(); // than a sheet of paper
    if (!isWider && std::ranges::none_of(own, [&](const Shape* shape) { return hasEdge(grounds, shape->frame()); }))
        return S_OK;
    // The neighbour's room gives the height, the part between the bands the width. If that room is
    // empty, the mapped place of the content serves for both.
    QRectF room = rectTwipsToPoints(contentRoom(neighbour));
    if (part != page) {
        const QRectF place = mapRectBetweenFrames(content, part, page);
        room = room.isEmpty() ? place : QRectF(place.left(), room.top(), place.width(), room.height());
    }
    Shape* title = titlePlaceholderOf(slide.shapes());
    if (title && title->frame().bottom() < content.center().y()) // the neighbour may have none
        room.setTop(std::max(room.top(), title->frame().bottom()));
    // A number from 500 to 530 ends a room from 100 to 520 at 500; one in the upper half of the
    // room leaves it alone.
    for (const Shape* shape : own) // the page's number
        if (const QRectF foot = shape->frame();
            isHeaderOrFooter(*shape) && foot.intersects(room) && foot.center().y() > room.center().y())
            room.setBottom(foot.top());
    // The title moves last, since its old lower edge has set the top of the room, and just when an
    // edge runs behind it.
    const HRESULT code = room.isEmpty() ? S_OK : fitRoundly(slide, rectPointsToTwips(room));
    return failed(code) || !title || !hasEdge(grounds, title->frame())
               ? code
               : title->setFrame(mapRectBetweenFrames(title->frame(), part, page));
}
