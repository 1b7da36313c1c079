/*
 * Keeps photos and cut-out figures in touch with the bands at the edges of a page when a new look
 * moves or removes these. The constructor notes, by the id of the shape, the height of the band
 * that a figure stands on and the sides on which a photo ends at a band. After the change keep
 * measures the bands again, moves the figures and widens the photos. It tests each shape once
 * more, since the change may have removed or altered it.
 */
#include "zenpando/beautify/apply/memory/grounds/photos_at_bands.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/placing_tags.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <array>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double touching = 2; // points
constexpr std::array edges{Qt::LeftEdge, Qt::TopEdge, Qt::RightEdge, Qt::BottomEdge};

QRectF placeOf(const drawing::AbstractShape& leaf)
{
    // For texts the words count and not the box, so the empty part of a large text box blocks
    // nothing.
    return leaf.hasText() ? shapeWordBounds(leaf.api()) : seenFrame(leaf.api());
}

double sideOf(const QRectF& rect, Qt::Edge edge)
{
    return edge == Qt::LeftEdge    ? rect.left()
           : edge == Qt::TopEdge   ? rect.top()
           : edge == Qt::RightEdge ? rect.right()
                                   : rect.bottom();
}

Qt::Edge opposite(Qt::Edge edge)
{
    return edge == Qt::LeftEdge    ? Qt::RightEdge
           : edge == Qt::RightEdge ? Qt::LeftEdge
           : edge == Qt::TopEdge   ? Qt::BottomEdge
                                   : Qt::TopEdge;
}

bool areLevel(const QRectF& one, const QRectF& other, Qt::Edge edge)
{
    return std::abs(sideOf(one, edge) - sideOf(other, edge)) < touching;
}

// Where the page ends for this photo: at its edge, or at a band along all of the photo's side.
double endOfPage(_Slide& slide, const QRectF& photo, Qt::Edge edge)
{
    constexpr double thickest = 0.15; // of the page
    const QRectF page({}, slide.size());
    const bool isAcross = edge == Qt::LeftEdge || edge == Qt::RightEdge;
    const bool isLower = edge == Qt::LeftEdge || edge == Qt::TopEdge;
    double end = sideOf(page, edge);
    for (const QRectF& art : artBeside(slide, {})) {
        // The band has to run along the photo's whole side, give or take 2 points. One that ends
        // halfway doesn't bound it.
        const bool isAlong = isAcross ? art.top() < photo.top() + touching && art.bottom() > photo.bottom() - touching
                                      : art.left() < photo.left() + touching && art.right() > photo.right() - touching;
        const bool isBand = isAcross ? art.width() < thickest * page.width() : art.height() < thickest * page.height();
        // The band must also start at the edge of the page. On a page 540 high, one from 510 to
        // 540 is 30 thick, below the limit of 81, and the page then ends at 510. Of several bands
        // the one that reaches furthest inward counts.
        if (const double inner = sideOf(art, opposite(edge)); isAlong && isBand && areLevel(art, page, edge))
            end = isLower ? std::max(end, inner) : std::min(end, inner);
    }
    return end;
}

bool takesSideOfPage(const drawing::AbstractShape& leaf)
{
    constexpr double smallest = 0.1; // of the page
    Shape& shape = leaf.api();
    const drawing::PictureAtomPtr picture = leaf.isPicture() ? leaf.picture().blip().blipAtom() : nullptr;
    const QRectF page({}, shape.page().size()), frame = shape.frame();
    // The test for null guards the later use of the picture, and isPhoto, which reads pixels,
    // comes after the cheaper questions. Turned, grouped and outlined pictures are left out.
    return picture && isShown(shape) && !shape.parentGroup() && shape.rotation() == 0 && !leaf.outline().isVisible() &&
           page_shares::shareOfPage(shape) > smallest && page_shares::isPhoto(*picture) &&
           std::ranges::any_of(edges, [&](Qt::Edge edge) { return areLevel(frame, page, edge); });
}

bool isAlone(Shape& picture)
{
    constexpr double rim = 0.15; // of its side, where nothing of it may be seen
    const double aside = rim * picture.width(), above = rim * picture.height();
    // A picture of 200 by 100 leaves an inner part of 140 by 70. What merely touches the rim
    // outside it, such as the band underfoot, doesn't count.
    const QRectF inner = picture.frame().adjusted(aside, above, -aside, -above);
    return std::ranges::none_of(
        collectSlideShapes(picture.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            return &leaf->api() != &picture && isShown(leaf->api()) && placeOf(*leaf).intersects(inner);
        });
}

// A dog on the grass. Where something points at it, it stays.
bool standsFree(const drawing::AbstractShape& leaf)
{
    const drawing::PictureAtomPtr picture = leaf.isPicture() ? leaf.picture().blip().blipAtom() : nullptr;
    return picture && isShown(leaf.api()) && !leaf.api().parentGroup() && leaf.api().rotation() == 0 &&
           isSeeThrough(smallCopyOf(*picture)) && isAlone(leaf.api());
}

void extendTo(double end, Qt::Edge edge, QRectF& frame)
{
    // A side moves outward or stays. With a left side at 40, an end at 30 widens the frame, while
    // one at 60 changes nothing, so a thicker band doesn't shrink the photo.
    if (edge == Qt::LeftEdge)
        frame.setLeft(std::min(frame.left(), end));
    else if (edge == Qt::TopEdge)
        frame.setTop(std::min(frame.top(), end));
    else if (edge == Qt::RightEdge)
        frame.setRight(std::max(frame.right(), end));
    else
        frame.setBottom(std::max(frame.bottom(), end));
}

// But for what lies on the photo already.
bool isFree(const QRectF& wanted, Shape& photo)
{
    const QRectF present = photo.frame();
    return std::ranges::none_of(
        collectSlideShapes(photo.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            const QRectF place = placeOf(*leaf);
            // What meets the present frame is let pass, and that includes the photo itself, which
            // would otherwise block its own way.
            return isShown(leaf->api()) && place.intersects(wanted) && !place.intersects(present);
        });
}

// It covers its new frame, and shows on what it showed.
HRESULT extend(Shape& photo, const QRectF& frame)
{
    drawing::RelativeRectangle crop = photo.drawing().picture().sourceRectangle();
    // The size of the uncropped picture is worked out from the frame as it is now, so this has to
    // come before setFrame. If it is empty, S_FALSE leaves the photo as it is and, being no
    // failure, lets keep go on.
    const QSizeF whole = wholeSize(photo.frame().size(), crop);
    if (whole.isEmpty())
        return S_FALSE;
    fitCropToFrame(whole, frame.size(), crop);
    const HRESULT code = photo.setFrame(frame);
    return failed(code) ? code : PictureFormat(&photo).setSourceRectangle(crop);
}

} // namespace

PhotosAtBands::PhotosAtBands(_Slide& slide)
{
    const QRectF page({}, slide.size());
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QRectF frame = leaf->api().frame();
        if (standsFree(*leaf))
            if (const double ground = endOfPage(slide, frame, Qt::BottomEdge);
                frame.top() < ground && frame.bottom() > ground && frame.bottom() < page.bottom())
                m_grounds.insert(leaf->api().id(), ground);
        if (!takesSideOfPage(*leaf))
            continue;
        for (const Qt::Edge edge : edges)
            if (const double end = endOfPage(slide, frame, edge);
                end != sideOf(page, edge) && std::abs(end - sideOf(frame, edge)) < touching)
                m_edges[leaf->api().id()] |= edge;
    }
}

HRESULT PhotosAtBands::keep(_Slide& slide) const
{
    for (auto standing = m_grounds.begin(); standing != m_grounds.end(); ++standing) {
        Shape* shape = slide.shapes().findById(standing.key());
        if (!shape || !standsFree(shape->drawing()))
            continue;
        const QRectF frame = shape->frame();
        const double ground = endOfPage(slide, frame, Qt::BottomEdge);
        // Sets the foot exactly on the new ground. If the band of the example is gone, the ground
        // is 540 and the figure moves down by 20.
        const QRectF wanted = frame.translated(0, ground - frame.bottom());
        // A band that stayed where it was gives no reason to move, and a figure that would run
        // into something else stays put.
        if (std::abs(ground - standing.value()) < touching || !isFree(wanted, *shape))
            continue;
        if (const HRESULT code = moveAside(*shape, wanted); failed(code))
            return code;
    }
    for (auto photo = m_edges.begin(); photo != m_edges.end(); ++photo) {
        Shape* shape = slide.shapes().findById(photo.key());
        if (!shape || !takesSideOfPage(shape->drawing()))
            continue;
        const QRectF former = shape->frame();
        QRectF frame = former;
        for (const Qt::Edge edge : edges)
            if (photo.value() & edge)
                extendTo(endOfPage(slide, former, edge), edge, frame);
        // Tested for the sides together: if the widened frame meets something new, the photo isn't
        // extended on any side.
        if (frame == former || !isFree(frame, *shape))
            continue;
        if (const HRESULT code = extend(*shape, frame); failed(code))
            return code;
    }
    return S_OK;
}
