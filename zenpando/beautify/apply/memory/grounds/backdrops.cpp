/*
 * Tells from small renderings whether a slide still fits the ground behind its words and pictures
 * once another page has come there. The checks pick candidates by geometry first: words that
 * stayed, panels of the layout or master, shapes with the same id and frame. Then the slide is
 * painted without text, edgesIn reduces the painting to a mask of edge pixels, and the masks of
 * both states are compared by counts and shares. standsOnPanel alone needs no pixels. No state is
 * kept between calls. The checks that take two slides match shapes by id, so ids must have
 * outlived the change.
 */
#include "zenpando/beautify/apply/memory/grounds/backdrops.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>
#include <map>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Every mask has 192 * 108 = 20736 entries in rows, with pixel (x, y) at y * 192 + x. edgesIn
// counts in this width too, so a picture handed to it must have been painted in this size.
constexpr QSize size(192, 108); // in which all is compared

using Pixels = std::vector<bool>;

// Pages of other proportions are stretched.
QRect pixelsOf(const QRectF& frame, const QSizeF& page)
{
    // On a page of 960 by 540 points both factors are 0.2, so 200 by 100 points become 40 by 20
    // pixels. toAlignedRect rounds outwards, and the result may reach beyond the page: callers
    // clip it before they use it as an index.
    const double x = size.width() / page.width(), y = size.height() / page.height();
    return QRectF(frame.x() * x, frame.y() * y, frame.width() * x, frame.height() * y).toAlignedRect();
}

// Marks a pixel that differs from its left or upper neighbour by more than the threshold. An edge
// thus lies on the right or lower one of two pixels, and row 0 and column 0 are never marked.
Pixels edgesIn(const QImage& picture, int visible = 12) // of 255
{
    const auto differ = [&](QRgb one, QRgb other) { return differenceBetween(one, other) > visible; };
    Pixels edges(size_t(size.width()) * size_t(size.height()));
    for (int y = 1; y < picture.height(); ++y)
        for (int x = 1; x < picture.width(); ++x) {
            const QRgb pixel = picture.pixel(x, y);
            edges[size_t(y * size.width() + x)] =
                differ(pixel, picture.pixel(x - 1, y)) || differ(pixel, picture.pixel(x, y - 1));
        }
    return edges;
}

// Looks at the 5 by 5 pixels around the place, clipped to the page, so an edge that has shifted by
// up to two pixels still counts as the same.
bool isNear(const Pixels& edges, int x, int y)
{
    constexpr int reach = 2;
    const QRect around = QRect(x - reach, y - reach, 2 * reach + 1, 2 * reach + 1) & QRect({}, size);
    for (int row = around.top(); row <= around.bottom(); ++row)
        for (int column = around.left(); column <= around.right(); ++column)
            if (edges[size_t(row * size.width() + column)])
                return true;
    return false;
}

// Those of the first that the second hasn't.
Pixels without(Pixels edges, const Pixels& others)
{
    // Only the others are searched for neighbours, so erasing on the way doesn't change the result
    // for later pixels.
    for (int y = 0; y < size.height(); ++y)
        for (int x = 0; x < size.width(); ++x)
            if (const auto edge = edges[size_t(y * size.width() + x)]; edge && isNear(others, x, y))
                edges[size_t(y * size.width() + x)] = false;
    return edges;
}

// That these shapes make on the page.
Pixels edgesOf(_Slide& slide, const std::vector<Shape*>& shapes)
{
    constexpr double twipsPerPoint = 20;
    QImage picture = drawing::paintSlide(slide, size, {.paintsText = false, .paintsOwnShapes = false})
                         .convertToFormat(QImage::Format_RGB32);
    // Has to be taken before the shapes are painted onto the same picture. Where a shape ends
    // within two pixels of a line of the page, that stretch is dropped below and doesn't count as
    // the shape's own edge.
    const Pixels page = edgesIn(picture);
    const ovpt::PixelAllowance allowance(picture.size());
    QPainter painter(&picture);
    // The painter works in twips here: a page 960 points wide has 19200 of them, which gives a
    // factor of 192 / 19200 = 0.01.
    painter.scale(size.width() / (slide.size().width() * twipsPerPoint),
                  size.height() / (slide.size().height() * twipsPerPoint));
    for (const Shape* shape : shapes)
        drawing::paintShape(painter, drawing::DefaultRenderModel(shape->drawing()),
                            {.page = &slide, .paintsText = false});
    painter.end();
    return without(edgesIn(picture), page);
}

// Large, without words, and cut by an edge of the page.
bool isPiece(Shape& shape)
{
    constexpr double smallest = 0.1, largest = 0.97; // of the page
    const QRectF page({}, shape.page().size());
    const QRectF frame = seenFrame(shape), seen = frame & page;
    const double share = seen.width() * seen.height() / (page.width() * page.height());
    // Only the part on the page counts for the share: on 960 by 540 points a band of 960 by 50 is
    // too small, one of 960 by 60 is a piece with 0.11. The page is taken a point smaller on each
    // side, so a frame that just touches its edge counts as cut.
    return !shape.isPlaceholder() && isShown(shape) && !shape.drawing().hasText() && share > smallest &&
           share < largest && !page.adjusted(1, 1, -1, -1).contains(frame);
}

// What holds words has an edge on three sides of them at least. No band or half of a page.
bool isPanel(const Shape& shape, const QRectF& frame)
{
    const QRectF page = QRectF({}, shape.page().size()).adjusted(1, 1, -1, -1);
    // Each side that lies more than a point inside the page counts one. A card hanging from the
    // top has three, a band across the whole width has two at most.
    const int inner = (frame.left() > page.left()) + (frame.top() > page.top()) + (frame.right() < page.right()) +
                      (frame.bottom() < page.bottom());
    return isShown(shape) && !shape.isPlaceholder() && shape.fill() && inner >= 3;
}

// Around this place.
double shareOfEdge(const Pixels& edges, const QRectF& frame, const QSizeF& page)
{
    // Looks every ten points along the four sides, leaving out the corners: a frame of 100 by 50
    // points gets 2 * 9 + 2 * 4 = 26 places. Places off the page aren't counted, and if none is
    // left the share is 0.
    constexpr double step = 10; // points
    int count = 0, found = 0;
    const auto look = [&](double x, double y) {
        const QPoint pixel(int(x * size.width() / page.width()), int(y * size.height() / page.height()));
        if (!QRect({}, size).contains(pixel))
            return;
        ++count;
        found += isNear(edges, pixel.x(), pixel.y());
    };
    for (double x = frame.left() + step; x < frame.right(); x += step)
        for (const double y : {frame.top(), frame.bottom()})
            look(x, y);
    for (double y = frame.top() + step; y < frame.bottom(); y += step)
        for (const double x : {frame.left(), frame.right()})
            look(x, y);
    return count > 0 ? double(found) / count : 0;
}

std::vector<QRectF> panelsBehind(_Slide& slide)
{
    std::vector<QRectF> panels;
    // Each page decides whether its parent shows through. A slide that hides the shapes behind it
    // has no panels at all; a layout that does so still gives its own, but not those of the
    // master.
    for (SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (const QRectF frame = seenFrame(leaf->api()); isPanel(leaf->api(), frame))
                panels.push_back(frame);
    }
    return panels;
}

// The card that most slides of a deck have is their look, which is to change.
std::vector<QRectF> panelsOfFew(_Slide& slide)
{
    std::vector<QRectF> panels = panelsBehind(slide);
    if (panels.empty())
        return panels;
    const std::vector<_Slide*> all = slide.presentation().slides().all();
    // Panels are collected once for each layout, from the first slide that has it, instead of once
    // for each slide.
    std::map<const CustomLayout*, std::vector<QRectF>> known;
    for (_Slide* one : all)
        if (!known.contains(one->layout()))
            known.emplace(one->layout(), panelsBehind(*one));
    std::erase_if(panels, [&](const QRectF& panel) {
        const auto alike = std::ranges::count_if(all, [&](_Slide* one) {
            return std::ranges::find(known[one->layout()], panel) != known[one->layout()].end();
        });
        // Both must hold: 3 slides of 5 make a panel the look of the deck, but 2 of 3 are too few
        // and 3 of 6 are no majority.
        return alike > 2 && 2 * size_t(alike) > all.size();
    });
    return panels;
}

// Letters of another face are wider or narrower; the side where the words begin or end stays, or their middle.
bool isInPlace(const QRectF& words, const QRectF& former)
{
    constexpr double near = 12; // points
    // Words that reached from 100 to 300 and now reach to 340 have moved by 40 at the right and 20
    // in the middle, but by 0 at the left, and the least counts. The vertical shift of their
    // middle is added to it.
    const double aside = std::min({std::abs(words.left() - former.left()), std::abs(words.right() - former.right()),
                                   std::abs(words.center().x() - former.center().x())});
    return aside + std::abs(words.center().y() - former.center().y()) < near;
}

// Without those that stand elsewhere by now.
std::vector<QRectF> wordsInPlace(_Slide& former, _Slide& now)
{
    std::vector<QRectF> places;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(former.shapes(), Collect::Leaves)) {
        const Shape* same = leaf->hasText() && isShown(leaf->api()) ? now.shapes().findById(leaf->id()) : nullptr;
        if (!same || !same->drawing().hasText())
            continue;
        // The former place is returned, not the present one, so that it can be compared with the
        // panels of the former layout.
        const QRectF place = shapeWordBounds(leaf->api());
        if (isInPlace(shapeWordBounds(*same), place))
            places.push_back(place);
    }
    return places;
}

std::vector<QRectF> shownWords(_Slide& slide)
{
    std::vector<QRectF> places;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && isShown(leaf->api()))
            places.push_back(shapeWordBounds(leaf->api()));
    return places;
}

// What is reached from words without crossing an edge: the bare ground around them.
Pixels groundAround(_Slide& slide, const std::vector<QRectF>& words)
{
    // Lower than the usual 12 of edgesIn, so that a weaker outline stops the spreading, too.
    constexpr int faint = 8; // of 255
    const Pixels edges =
        edgesIn(drawing::paintSlide(slide, size, {.paintsText = false, .paintsOwnShapes = false}), faint);
    // Edges are never marked in row 0 and column 0, so the ground would spread through them around
    // shapes that reach the edge of the page.
    const QRect inner = QRect({}, size).adjusted(1, 1, 0, 0); // without the pixels that nobody has compared
    Pixels ground(edges.size());
    std::vector<QPoint> open;
    const auto reach = [&](const QPoint& pixel) {
        const auto place = size_t(pixel.y() * size.width() + pixel.x());
        // The test for the page must come first, as the index is meaningless outside it. Pixels
        // already taken are refused, so each is pushed once at most and the loop below ends.
        if (!inner.contains(pixel) || ground[place] || edges[place])
            return;
        ground[place] = true;
        open.push_back(pixel);
    };
    // Words whose middle lies on an edge or off the page add no ground.
    for (const QRectF& one : words)
        reach({int(one.center().x() * size.width() / slide.size().width()),
               int(one.center().y() * size.height() / slide.size().height())});
    while (!open.empty()) {
        const QPoint pixel = open.back();
        open.pop_back();
        for (const QPoint& step : {QPoint(1, 0), QPoint(-1, 0), QPoint(0, 1), QPoint(0, -1)})
            reach(pixel + step);
    }
    return ground;
}

} // namespace

bool leavesRoomEmpty(_Slide& former, _Slide& now)
{
    constexpr double leastGround = 0.3;                      // of the page; a photo or a pattern has none
    constexpr double leastWidth = 0.115, mostOfHeight = 0.6; // of a panel at a side
    constexpr double leastRoom = 0.3;
    const std::vector<QRectF> words = wordsInPlace(former, now);
    if (words.empty())
        return false;
    const Pixels before = groundAround(former, shownWords(former)); // a line between them may part it
    // Starts only from the words that stayed, while the former ground starts from all words shown
    // then. What was bare around any of those isn't taken for newly emptied room.
    Pixels room = groundAround(now, words);
    const double all = double(room.size());
    if (double(std::ranges::count(before, true)) < leastGround * all)
        return false;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(now.shapes(), Collect::Leaves)) {
        if (!isShown(leaf->api()))
            continue;
        // A text takes up only the room of its words, as the rest of its frame looks bare. Other
        // shapes take up all of their seen frame.
        const QRectF frame = leaf->hasText() ? shapeWordBounds(leaf->api()) : seenFrame(leaf->api());
        const QRect taken = pixelsOf(frame, now.size());
        for (int row = std::max(taken.top(), 0); row <= std::min(taken.bottom(), size.height() - 1); ++row)
            for (int column = std::max(taken.left(), 0); column <= std::min(taken.right(), size.width() - 1); ++column)
                room[size_t(row * size.width() + column)] = false;
    }
    int emptied = 0, columns = 0;
    for (int x = 0; x < size.width(); ++x) {
        int height = 0;
        // Counts pixels that are bare now and weren't bare before.
        for (int y = 0; y < size.height(); ++y)
            height += room[size_t(y * size.width() + x)] && !before[size_t(y * size.width() + x)];
        emptied += height;
        columns += height > mostOfHeight * size.height();
    }
    // That is 23 columns with at least 65 such pixels each, which needn't be adjacent, or 6221
    // pixels on the whole page.
    return columns > leastWidth * size.width() || emptied > leastRoom * all;
}

bool standsOnPanel(_Slide& slide)
{
    const std::vector<QRectF> panels = panelsOfFew(slide);
    const std::vector<QRectF> words = panels.empty() ? std::vector<QRectF>() : shownWords(slide);
    // The words must lie within the panel entirely; those that stick out don't stand on it.
    return std::ranges::any_of(words, [&](const QRectF& one) {
        return std::ranges::any_of(panels, [&](const QRectF& panel) { return panel.contains(one); });
    });
}

bool losesPanel(_Slide& former, _Slide& now)
{
    constexpr int faint = 5;
    constexpr double clear = 0.7, gone = 0.3;
    std::vector<QRectF> panels = panelsOfFew(former);
    const std::vector<QRectF> words = panels.empty() ? std::vector<QRectF>() : wordsInPlace(former, now);
    // A panel matters only if words that stayed lie within it. With none left, nothing has to be
    // painted.
    std::erase_if(panels, [&](const QRectF& panel) {
        return std::ranges::none_of(words, [&](const QRectF& one) { return panel.contains(one); });
    });
    if (panels.empty())
        return false;
    const auto edges = [&](_Slide& slide) {
        return edgesIn(drawing::paintSlide(slide, size, {.paintsText = false, .paintsOwnShapes = false}), faint);
    };
    const Pixels before = edges(former), present = edges(now);
    return std::ranges::any_of(panels, [&](const QRectF& panel) {
        // Of 26 places looked at, at least 19 must have been near an edge before and at most 7 may
        // be now. Anything in between is not reported as a loss.
        return shareOfEdge(before, panel, now.size()) > clear && shareOfEdge(present, panel, now.size()) < gone;
    });
}

bool fadesPictures(_Slide& former, _Slide& now)
{
    constexpr int visible = 30;     // of 255
    constexpr double largest = 0.3; // of the page
    constexpr int fewest = 12;
    constexpr double mostLess = 0.35;
    const double page = now.size().width() * now.size().height();
    std::vector<QRectF> places;
    for (const Shape* shape : now.shapes().range()) {
        const Shape* before = shape->isPlaceholder() || !isShown(*shape) || !shape->drawing().isPicture()
                                  ? nullptr
                                  : former.shapes().findById(shape->id());
        const QRectF frame = shape->frame();
        // White that has become clear on purpose is no loss.
        if (before && isShown(*before) && !isRecolored(shape->drawing().picture().blip().blipAtom()) &&
            before->frame() == frame && frame.width() * frame.height() < largest * page)
            places.push_back(frame);
    }
    if (places.empty())
        return false;
    const auto edges = [&](_Slide& slide) {
        const auto paint = [&](bool isWhole) {
            return edgesIn(drawing::paintSlide(slide, size, {.paintsText = false, .paintsOwnShapes = isWhole}),
                           visible);
        };
        // Leaves the edges that the slide's own shapes add. Lines of the page that run through a
        // picture's place would otherwise count as the picture's.
        return without(paint(true), paint(false));
    };
    const Pixels before = edges(former), present = edges(now);
    return std::ranges::any_of(places, [&](const QRectF& place) {
        // One pixel wider on each side, because edgesIn marks the right and lower outline just
        // beyond the frame. Clipping keeps the indices below within the masks.
        const QRect area = pixelsOf(place, now.size()).adjusted(-1, -1, 1, 1) & QRect({}, size);
        int seen = 0, left = 0;
        for (int y = area.top(); y <= area.bottom(); ++y)
            for (int x = area.left(); x <= area.right(); ++x) {
                seen += before[size_t(y * size.width() + x)];
                left += present[size_t(y * size.width() + x)];
            }
        // Of 40 edge pixels, 13 left mean a faded picture, 15 don't. With 12 or fewer before there
        // is too little to judge by.
        return seen > fewest && left < mostLess * seen;
    });
}

bool tearsBackdrop(_Slide& former, _Slide& now)
{
    constexpr auto longEdge = 60;
    constexpr double most = 0.6;
    std::vector<Shape*> before, present;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(former.shapes(), Collect::Leaves))
        if (Shape& piece = leaf->api(); isPiece(piece))
            if (Shape* same = now.shapes().findById(piece.id());
                same && isShown(*same) && same->frame() == piece.frame()) {
                before.push_back(&piece);
                present.push_back(same);
            }
    if (before.empty())
        return false;
    const Pixels edges = edgesOf(former, before), edgesNow = edgesOf(now, present);
    const auto isOneGone = [&](const Pixels& one, const Pixels& other) {
        // Both limits must be passed: of 90 edge pixels 61 must be gone, though 54 would be the
        // share, and of 150 more than 90.
        const auto gone = std::ranges::count(without(one, other), true);
        return gone > longEdge && double(gone) > most * double(std::ranges::count(one, true));
    };
    // The second order finds edges that have newly appeared where piece and page ran into each
    // other before.
    return isOneGone(edges, edgesNow) || isOneGone(edgesNow, edges);
}
