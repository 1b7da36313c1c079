/*
 * Compares a slide before and after a new look, pairing shapes by their ids, to find drawings that
 * the new art crosses, tears apart or cuts with its edges. Art is known in two ways: as rectangles
 * of shapes on the pages behind and on the slide, and as colour edges in a small painted copy of
 * the background. What was already crossed or on an edge on the former slide is not held against
 * the new one. The functions for sketches all begin with sketchesToKeep(), and
 * moveCrossedSketches() alone changes the slide, with one transaction for each sketch.
 */
#include "zenpando/beautify/apply/memory/covers/crossed_drawings.h"

#include "zenpando/beautify/apply/memory/covers/framed_photos.h"
#include "zenpando/beautify/apply/memory/covers/sketches.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/title_beside_logo.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"

#include <QLineF>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

namespace
{

// One long side is enough. On a page of 960 by 540, art wider than 768 or higher than 432 is a
// ground, so a thin strip over the full width is one too.
bool isGround(const QRectF& art, const QSizeF& page)
{
    constexpr double ground = 0.8; // of each side
    return art.width() > ground * page.width() || art.height() > ground * page.height();
}

// Of the pages behind a slide.
std::vector<QRectF> artBehind(const _Slide& slide)
{
    std::vector<QRectF> art = artBeside(slide, {});
    std::erase_if(art, [&](const QRectF& one) { return isGround(one, slide.size()); });
    return art;
}

// What has come onto the slide itself with its look.
std::vector<QRectF> newArtOn(_Slide& slide, _Slide& former)
{
    std::vector<QRectF> art;
    for (Shape* shape : slide.shapes().range())
        if (isShown(*shape) && !shape->isPlaceholder() && !shape->drawing().hasText() &&
            !former.shapes().findById(shape->id()))
            std::ranges::copy(placesOnPage(*shape), std::back_inserter(art));
    // The size is judged for each place that a shape takes up, not for the shape as a whole.
    std::erase_if(art, [&](const QRectF& one) { return isGround(one, slide.size()); });
    return art;
}

// Ornaments of the look lie across something that stood free. What holds all of it is its ground.
bool crosses(const std::vector<Shape*>& drawings, _Slide& former, _Slide& now)
{
    constexpr double much = 0.2; // of the drawing
    const QRectF page({}, now.size());
    const auto isCrossed = [](const QRectF& drawing, const std::vector<QRectF>& art) {
        return std::ranges::any_of(art, [&](const QRectF& one) { return rectFillExceeds(drawing, one, much); });
    };
    const std::vector<QRectF> before = artBehind(former), present = artBehind(now), own = newArtOn(now, former);
    return std::ranges::any_of(drawings, [&](Shape* drawing) {
        // The part beyond the page is cut off first. This present place is used for the former art
        // as well, so both looks are judged at the same spot.
        const QRectF place = seenRect(*drawing) & page;
        const bool hasGround = std::ranges::any_of(own, [&](const QRectF& one) { return one.contains(place); });
        // A ground excuses only art that came onto the slide itself; art of the pages behind
        // counts even so. A drawing that was crossed before is never reported.
        return (isCrossed(place, present) || (!hasGround && isCrossed(place, own))) && !isCrossed(place, before);
    });
}

// Those of them that are still there.
std::vector<Shape*> partsOn(_Slide& now, const std::vector<Shape*>& sketch)
{
    // The order of the sketch is kept, but lost parts leave no gap. So the two lists may be paired
    // by index only when they are equally long.
    std::vector<Shape*> parts;
    for (const Shape* part : sketch)
        if (Shape* present = now.shapes().findById(part->id()))
            parts.push_back(present);
    return parts;
}

QRectF boundsOf(const std::vector<Shape*>& parts)
{
    QRectF bounds;
    for (const Shape* part : parts)
        bounds |= part->frame();
    return bounds;
}

// Where colours meet, also in a picture. Gradients have no such places.
std::vector<QRectF> edgesBehind(_Slide& slide)
{
    // On a slide of 960 by 540 points, each pixel stands for 10 by 10 points.
    constexpr QSize size(96, 54);
    constexpr int visible = 16; // of 255
    // Texts and the slide's own shapes are left out, or the sketches and the title would
    // themselves give edges.
    const QImage seen = drawing::paintSlide(slide, size, {.paintsText = false, .paintsOwnShapes = false});
    const double width = slide.size().width() / size.width(), height = slide.size().height() / size.height();
    std::vector<QRectF> edges;
    // Each pixel is compared with its neighbours to the left and above, so the first row and
    // column have nothing to compare with. The edge is put on the later pixel: a change between
    // columns 47 and 48 gives a rectangle from 480 to 490 on a slide 960 wide.
    for (int y = 1; y < seen.height(); ++y)
        for (int x = 1; x < seen.width(); ++x)
            if (std::max(differenceBetween(seen.pixel(x, y), seen.pixel(x - 1, y)),
                         differenceBetween(seen.pixel(x, y), seen.pixel(x, y - 1))) > visible)
                edges.emplace_back(x * width, y * height, width, height);
    return edges;
}

// A large ring or a disc may hold all of the page's middle. Only its edge is in the way.
bool liesOnEdgeOf(const drawing::AbstractShape& art, Shape& drawn)
{
    constexpr double rim = 1; // points
    // Made smaller by a point on each side, so that merely touching the form is no crossing.
    const QRectF place = (seenRect(drawn) & QRectF({}, drawn.page().size())).adjusted(rim, rim, -rim, -rim);
    QPainterPath form = shapeForm(art);
    // A form without an outline is taken as its rectangle.
    if (form.isEmpty())
        form.addRect(seenFrame(art.api()));
    // Inside the form altogether, or outside it altogether, is fine; only a place that is partly
    // in it lies on its edge.
    return form.intersects(place) && !form.contains(place);
}

// Of the page, which are known to some ten points: what only touches one may stand free.
bool areOnEdges(const std::vector<Shape*>& shapes, const std::vector<QRectF>& edges)
{
    constexpr double within = 10, most = 0.25; // points, of its sides
    return std::ranges::any_of(shapes, [&](Shape* shape) {
        const QRectF place = seenRect(*shape);
        // The limit by share keeps small shapes from shrinking to nothing. One of 60 by 20 loses
        // 10 points at each side but only 5 above and below, which leaves 40 by 10.
        const double aside = std::min(within, most * place.width()), above = std::min(within, most * place.height());
        return !isFree(place.adjusted(aside, above, -aside, -above), edges, 0);
    });
}

// Filled forms that have come onto the slide with its look.
DrawingShapes newFormsOn(_Slide& slide, _Slide& former)
{
    // Ids are compared for whole shapes first, and only the new ones are then opened into leaves.
    // So a leaf is never looked up on the former slide by itself.
    std::vector<Shape*> brought = slide.shapes().range().shapes();
    std::erase_if(brought,
                  [&](Shape* shape) { return shape->isPlaceholder() || former.shapes().findById(shape->id()); });
    DrawingShapes forms = collectRangeShapes(ShapeRange(brought), Collect::Leaves);
    // Without a fill there is no surface whose edge could run through a drawing.
    std::erase_if(forms, [](const drawing::AbstractShape* form) {
        return !form->api().fill() || form->hasText() || !isShown(form->api());
    });
    return forms;
}

// Pages of text leave all in its place.
std::vector<std::vector<Shape*>> sketchesToKeep(_Slide& former, _Slide& now)
{
    const QString type = now.tags().value(TagKey::slideType);
    // A slide without a type counts as text. On such pages the list is empty, and the checks and
    // the move that build on it then do nothing, unless the former slide is the first or last.
    return isFirstOrLast(former) || !(type.isEmpty() || type == QLatin1String("text"))
               ? sketchesOn(former)
               : std::vector<std::vector<Shape*>>();
}

} // namespace

bool crossesDrawings(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.04; // of the page
    std::vector<Shape*> drawings = now.shapes().range().shapes();
    const std::vector<Shape*> framing = framesAndCaptionsOn(now);
    // What remains are shapes that were there before, are large enough and stand for themselves.
    // Frames and captions belong to their photos, and a picture counts only if it is see-through.
    std::erase_if(drawings, [&](Shape* shape) {
        const drawing::PictureAtomPtr picture = pictureOf(shape->drawing());
        return shape->isPlaceholder() || !isShown(*shape) || shape->drawing().hasText() ||
               shareOfPage(*shape) < smallest || !former.shapes().findById(shape->id()) ||
               std::ranges::find(framing, shape) != framing.end() || (picture && !isSeeThrough(smallCopyOf(*picture)));
    });
    return crosses(drawings, former, now);
}

bool crossesSketches(_Slide& former, _Slide& now)
{
    // Parts that have gone are passed over here; areTorn() is what reports them.
    return std::ranges::any_of(sketchesToKeep(former, now),
                               [&](const auto& sketch) { return crosses(partsOn(now, sketch), former, now); });
}

// Across the edges of a large disc, which holds most of the page.
static bool lieOnArt(std::vector<std::vector<Shape*>> sketches, _Slide& former, _Slide& now)
{
    const std::vector<QRectF> edges = edgesBehind(now);
    const DrawingShapes forms = newFormsOn(now, former);
    std::erase_if(sketches, [&](const std::vector<Shape*>& sketch) {
        const std::vector<Shape*> parts = partsOn(now, sketch);
        const bool isOnForm = std::ranges::any_of(forms, [&](const drawing::AbstractShape* form) {
            return std::ranges::any_of(parts, [&](Shape* part) { return liesOnEdgeOf(*form, *part); });
        });
        return !isOnForm && !areOnEdges(parts, edges);
    });
    // The former slide is painted only when a sketch is left to compare.
    const std::vector<QRectF> formerEdges = sketches.empty() ? std::vector<QRectF>() : edgesBehind(former);
    return std::ranges::any_of(sketches, [&](const auto& sketch) { return !areOnEdges(sketch, formerEdges); });
}

static bool areTorn(const std::vector<std::vector<Shape*>>& sketches, _Slide& former, _Slide& now)
{
    constexpr double near = 1; // points
    const auto isSame = [](const QRectF& one, const QRectF& other) {
        return QLineF(one.topLeft(), other.topLeft()).length() < near &&
               QLineF(one.bottomRight(), other.bottomRight()).length() < near;
    };
    const QRectF title = wordsOfTitle(former), titleNow = wordsOfTitle(now);
    const bool haveTitles = !title.isEmpty() && !titleNow.isEmpty();
    return std::ranges::any_of(sketches, [&](const std::vector<Shape*>& sketch) {
        const std::vector<Shape*> present = partsOn(now, sketch);
        // A lost part is damage enough. It also guards the loop below, which reads both lists with
        // one index.
        if (present.size() < sketch.size())
            return true;
        const QRectF before = boundsOf(sketch), after = boundsOf(present);
        const bool runsAcross = before.width() > former.size().width() - 2 * near;
        // With a title that ended at 150 and a sketch that began at 200, a sketch that now ends at
        // 300 above a title at 320 has changed sides. Without words in both titles there is no
        // order to compare.
        if (haveTitles && ((before.top() >= title.bottom() && after.bottom() <= titleNow.top()) ||
                           (before.bottom() <= title.top() && after.top() >= titleNow.bottom())))
            return true; // what followed the title comes before it
        // Only for what spans the page to within two points. Anything narrower may change its
        // height on the page.
        if (runsAcross && std::abs(after.bottom() - before.bottom()) > near)
            return true; // hills would hang in the air
        // Each former frame is carried over from the old bounds to the new ones, where its part is
        // expected. So a sketch may move or change its size as a whole: if it has doubled, a part
        // that stood 10 from its left has to stand 20 from it now.
        for (size_t i = 0; i < sketch.size(); ++i)
            if (!isSame(mapRectBetweenFrames(sketch[i]->frame(), after, before), present[i]->frame()))
                return true;
        return false;
    });
}

bool spoilsSketches(_Slide& former, _Slide& now)
{
    const std::vector<std::vector<Shape*>> sketches = sketchesToKeep(former, now);
    // The comparison of frames comes first; when it finds damage, no slide has to be painted.
    return !sketches.empty() && (areTorn(sketches, former, now) || lieOnArt(sketches, former, now));
}

HRESULT moveCrossedSketches(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.85; // of its size; else the slide does better without the art
    constexpr double large = 0.05;    // of the page: in another corner it would be another arrangement
    constexpr double furthest = 0.3;  // of the page's width
    const std::vector<std::vector<Shape*>> sketches = sketchesToKeep(former, now);
    if (sketches.empty())
        return S_OK;
    const std::vector<QRectF> edges = edgesBehind(now), formerEdges = edgesBehind(former);
    const QSizeF page = now.size();
    for (const std::vector<Shape*>& sketch : sketches) {
        const std::vector<Shape*> parts = partsOn(now, sketch);
        const QRectF bounds = boundsOf(parts);
        // The sketch is judged by its bounds as one piece, and only if the former one was free of
        // edges. Otherwise it moves only where art crosses one of its parts.
        const bool isOnEdges = !isFree(bounds, edges, 0) && isFree(boundsOf(sketch), formerEdges, 0);
        if (!isOnEdges && !crosses(parts, former, now))
            continue;
        std::vector<QRectF> taken = edges;
        std::ranges::copy(artBehind(now), std::back_inserter(taken));
        // Everything else on the slide is in the way at its present place, including sketches that
        // this loop has already moved. A text takes up only its words, so the empty part of its
        // box is free.
        for (Shape* shape : now.shapes().range())
            if (std::ranges::find(parts, shape) == parts.end() && isShown(*shape))
                taken.push_back(shape->drawing().hasText() ? shapeWordBounds(*shape) : seenRect(*shape));
        const std::optional<QRectF> place = freePlace(bounds, page, taken, smallest);
        const bool isLarge = bounds.width() * bounds.height() > large * page.width() * page.height();
        // On a page of 960 by 540, a sketch of 200 by 150 is large, as 30000 exceeds 25920, and
        // may go no further than 288 points. One without a fitting place stays where it is, and
        // the result is still S_OK.
        if (!place || (isLarge && QLineF(place->center(), bounds.center()).length() > furthest * page.width()))
            continue;
        const HRESULT code = now.presentation().transactionTool().change([&]() -> HRESULT { // whole, or not at all
            // Each part keeps its position relative to the others, as all are mapped from the same
            // bounds to the same place.
            for (Shape* part : parts)
                if (const HRESULT moved = moveAside(*part, mapRectBetweenFrames(part->frame(), *place, bounds));
                    failed(moved))
                    return moved;
            return S_OK;
        });
        // Stops at the first failure. Sketches from earlier rounds have had their own transactions
        // and aren't taken back here.
        if (failed(code))
            return code;
    }
    return S_OK;
}
