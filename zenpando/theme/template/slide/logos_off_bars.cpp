/*
 * Moves logos that touch a bar at the page's edge just far enough to stand free of it. For each
 * bar it looks through the slide's leaves, skips logos that have a reason to stay, and asks
 * offStripes for the nearest free place. The move is made if it is short, covers no more words and
 * hides hardly more of other things than before. The first failure ends the work and goes back to
 * the caller.
 */
#include "zenpando/theme/template/slide/logos_off_bars.h"

#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/logo_bands.h"
#include "zenpando/beautify/apply/memory/logos/logo_boards.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

// The smaller one of two photos, which would leave the other alone.
static bool isInRowWithPhoto(const Shape& picture, const DrawingShapes& leaves)
{
    // Pictures whose lower edges differ by less than this count as one row.
    constexpr double same = 1; // points
    return std::ranges::any_of(leaves, [&](const drawing::AbstractShape* leaf) {
        const Shape& other = leaf->api();
        return &other != &picture && leaf->isPicture() && isShown(other) && !isLogo(other) &&
               std::abs(other.frame().bottom() - picture.frame().bottom()) < same;
    });
}

// From which it would slip.
static bool isOnBoard(const Shape& logo, const DrawingShapes& leaves)
{
    return std::ranges::any_of(leaves, [&](const drawing::AbstractShape* leaf) {
        const std::vector<const Shape*> logos = logosOnBoard(leaf->api());
        return std::ranges::find(logos, &logo) != logos.end();
    });
}

// Of its place, with things that it hides or that hide it.
static double sharedPart(const drawing::AbstractShape* logo, const QRectF& place, const DrawingShapes& leaves)
{
    // Counted are pictures, tables, charts and filled shapes; words without a fill are left to the
    // caller, which measures them line by line.
    QVector<QRectF> others;
    for (const drawing::AbstractShape* leaf : leaves)
        if (leaf != logo && isShown(leaf->api()) &&
            (leaf->isPicture() || leaf->hasTable() || leaf->hasChart() || leaf->api().fill()))
            others.push_back(seenFrame(leaf->api()));
    return coveredShare(place, others);
}

HRESULT moveLogosOffBars(_Slide& slide, const std::vector<QRectF>& bars)
{
    // On a page 540 points high that is 21.6 points.
    constexpr double farthest = 0.04; // of the page's height
    constexpr double reach = 1;       // point
    constexpr double airAbove = 0.25; // of a line
    constexpr double hardly = 0.01;   // of the logo
    // The list is gathered once, but frames are read anew for every bar, so a logo that left one
    // bar is measured at its new place for the next.
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    for (const QRectF& bar : bars) {
        if (!isStripeAtEdge(bar, slide.size()))
            continue;
        for (const drawing::AbstractShape* leaf : leaves) {
            Shape& logo = leaf->api();
            const QRectF place = seenFrame(logo);
            // The bar is widened by a point on each side, so a logo that just touches it counts
            // too. Logos with a band or board of their own, in a filled corner, cut by the page or
            // part of a larger logo belong where they are.
            if (!place.intersects(bar.adjusted(-reach, -reach, reach, reach)) || !isLogo(logo) || bandUnder(logo) ||
                fillsCorner(logo) || isCutByPage(logo) || theme_color::isPartOfLogo(logo) ||
                isInRowWithPhoto(logo, leaves) || isOnBoard(logo, leaves))
                continue;
            const QPointF way = offStripes(place, slide.size(), {bar}).topLeft() - place.topLeft();
            const auto wouldCover = [&](const drawing::AbstractShape* other) {
                const std::vector<QRectF> lines = other->hasText() ? seenLines(*other) : std::vector<QRectF>();
                return std::ranges::any_of(lines, [&](const QRectF& line) {
                    const QRectF letters = line.adjusted(0, airAbove * line.height(), 0, 0);
                    // Compared with what the logo covers already, so an overlap that was there
                    // before doesn't forbid the move.
                    return (letters & place.translated(way)).height() > (letters & place).height() + reach;
                });
            };
            if (way.manhattanLength() <= farthest * slide.size().height() && std::ranges::none_of(leaves, wouldCover) &&
                sharedPart(leaf, place.translated(way), leaves) < sharedPart(leaf, place, leaves) + hardly)
                if (const HRESULT code = logo.setFrame(logo.frame().translated(way)); failed(code))
                    return code;
        }
    }
    return S_OK;
}

} // namespace theme_template
