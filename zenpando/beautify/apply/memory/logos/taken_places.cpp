/*
 * Works out which parts of a slide are occupied, so that a logo or words can be set where they
 * cover nothing that matters. takenPlaces gathers rectangles in points from the slide, its layout
 * and its master; largeDiscs describes round art in strips, since the box around a circle would
 * also block its empty corners. freePlaceOffDiscs joins both lists and gives up its wishes one
 * after another until freePlace finds something. isAcrossEdge judges words against one such disc.
 */
#include "zenpando/beautify/apply/memory/logos/taken_places.h"

#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <array>

using namespace BEAUTIFYDOCUMENT;
using namespace seen_pages;

std::vector<QRectF> takenPlaces(_Slide& slide, const QSet<QString>& wordsOnLogo, const QSet<int>& onLogo, bool hidesArt)
{
    constexpr double largestArt = 0.3;     // of the page; more is ground
    constexpr double largestPicture = 0.8; // the same for a picture on the slide
    const double wholePage = slide.size().width() * slide.size().height();
    std::vector<QRectF> taken;
    forEachPage(slide, [&](SlideBase& page) {
        const bool isOwn = &page == &slide;
        for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            // Ids are compared on the slide alone, for a shape of the layout or master may have
            // the same number.
            if (!isShown(shape) || (!isOwn && (shape.isPlaceholder() || hidesArt)) ||
                (leaf->hasText() && wordsOnLogo.contains(wordsOf(*leaf))) || (isOwn && onLogo.contains(leaf->id())))
                continue;
            const QRectF area = rectTwipsToPoints(drawing::CalcOutRect(*leaf));
            const std::vector<QRectF> lines = linesOf(*leaf);
            // The lines count even where the shape's area is too large to be taken below, so words
            // on a ground stay uncovered.
            taken.insert(taken.end(), lines.begin(), lines.end());
            const bool isPanel = shape.fillFormat().visible() == TriTrue;
            const bool isSeen = isPanel || leaf->isPicture() || (!leaf->hasText() && !shape.isPlaceholder());
            // On a page of 960 by 540, own pictures and own filled shapes with text count below
            // 414720 square points, other things below 155520.
            const double most =
                isOwn && (leaf->isPicture() || (isPanel && leaf->hasText())) ? largestPicture : largestArt;
            const bool hasOwnWords = isOwn && (leaf->hasChart() || leaf->hasTable());
            if (hasOwnWords || (isSeen && area.width() * area.height() < most * wholePage))
                taken.push_back(area);
        }
    });
    return taken;
}

std::vector<Disc> largeDiscs(_Slide& slide)
{
    constexpr double mostOfPage = 0.5;
    const double page = slide.size().width() * slide.size().height();
    std::vector<Disc> discs;
    forEachPage(slide, [&](SlideBase& one) {
        for (drawing::AbstractShape* leaf : collectSlideShapes(one.shapes(), Collect::Leaves)) {
            // Cut to the page first, so a circle that is mostly beyond the edge is judged by its
            // visible part.
            const QRectF seen = seenFrame(leaf->api()) & QRectF({}, slide.size());
            if (isShown(leaf->api()) && !leaf->hasText() && leaf->api().fill() &&
                leaf->geometry() == drawing::Geometry2D(QByteArray("ellipse")) &&
                seen.width() * seen.height() < mostOfPage * page)
                discs.push_back(placesOnPage(leaf->api()));
        }
    });
    return discs;
}

// Of a logo that takes half the page there is still much to be seen.
static QRectF madeHalf(const QRectF& logo, const QSizeF& page)
{
    // Half in both directions, kept at the side of the page where it stood: 400 by 200 at (520,
    // 40) on a page of 960 by 540 becomes 200 by 100 at (720, 40).
    QRectF half({}, logo.size() / 2);
    half.moveLeft(logo.center().x() < page.width() / 2 ? logo.left() : logo.right() - half.width());
    half.moveTop(logo.center().y() < page.height() / 2 ? logo.top() : logo.bottom() - half.height());
    return half;
}

std::optional<QRectF> freePlaceOffDiscs(const QRectF& former, _Slide& slide, const std::vector<QRectF>& taken,
                                        double smallest, const Parts& parts)
{
    constexpr double large = 0.4, half = 0.5; // of the page
    std::vector<QRectF> all = taken;
    for (const Disc& disc : largeDiscs(slide))
        all.insert(all.end(), disc.begin(), disc.end());
    std::optional<QRectF> place = freePlace(former, slide.size(), all, smallest, parts);
    // On a page 960 wide the half-sized try needs a logo wider than 384 and a caller who allows
    // less than half. Failing that, the discs are given up while the taken places still hold.
    if (!place && smallest < half && former.width() > large * slide.size().width())
        place = freePlace(madeHalf(former, slide.size()), slide.size(), all, smallest, parts);
    return place ? place : freePlace(former, slide.size(), taken, smallest, parts);
}

bool isAcrossEdge(const QRectF& words, const Disc& disc)
{
    const std::array corners{words.topLeft(), words.topRight(), words.bottomLeft(), words.bottomRight()};
    const auto inside = std::ranges::count_if(corners, [&](const QPointF& corner) {
        return std::ranges::any_of(disc, [&](const QRectF& strip) { return strip.contains(corner); });
    });
    // Four corners inside mean words on the disc and none means words beside it; with one to
    // three, the edge runs through them.
    return inside > 0 && inside < std::ssize(corners);
}
