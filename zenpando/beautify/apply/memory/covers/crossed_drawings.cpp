#include "zenpando/beautify/apply/memory/covers/crossed_drawings.h"

#include "zenpando/beautify/apply/memory/covers/sketches.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

namespace
{

// Of the pages behind a slide.
std::vector<QRectF> artBehind(const _Slide& slide)
{
    constexpr double ground = 0.8; // of each side
    const QSizeF page = slide.size();
    std::vector<QRectF> art = artBeside(slide, {});
    std::erase_if(art, [page](const QRectF& one) {
        return one.width() > ground * page.width() || one.height() > ground * page.height();
    });
    return art;
}

// Ornaments of the look lie across something that stood free.
bool crosses(const std::vector<Shape*>& drawings, const _Slide& former, const _Slide& now)
{
    constexpr double much = 0.2; // of the drawing
    const QRectF page({}, now.size());
    const auto isCrossed = [](const QRectF& drawing, const std::vector<QRectF>& art) {
        return std::ranges::any_of(art, [&](const QRectF& one) { return rectFillExceeds(drawing, one, much); });
    };
    const std::vector<QRectF> before = artBehind(former), present = artBehind(now);
    return std::ranges::any_of(drawings, [&](Shape* drawing) {
        const QRectF place = seenRect(*drawing) & page;
        return isCrossed(place, present) && !isCrossed(place, before);
    });
}

} // namespace

bool crossesDrawings(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.04; // of the page
    std::vector<Shape*> drawings = now.shapes().range().shapes();
    std::erase_if(drawings, [&](Shape* shape) {
        const drawing::PictureAtomPtr picture = pictureOf(shape->drawing());
        return shape->isPlaceholder() || !isShown(*shape) || shape->drawing().hasText() ||
               shareOfPage(*shape) < smallest || !former.shapes().findById(shape->id()) ||
               (picture && !isSeeThrough(smallCopyOf(*picture)));
    });
    return crosses(drawings, former, now);
}

bool crossesSketches(_Slide& former, _Slide& now)
{
    std::vector<Shape*> parts;
    for (const Shape* part : partsOfSketches(former))
        if (Shape* present = now.shapes().findById(part->id()))
            parts.push_back(present);
    return crosses(parts, former, now);
}
