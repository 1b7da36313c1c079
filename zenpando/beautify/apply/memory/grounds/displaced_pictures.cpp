/*
 * Compares a slide with itself in another look and tells whether its pictures, or its words on a
 * photo, have lost their places. Pictures are matched by digest, so they are found again even in
 * another shape; words are matched by the id of their shape. displacesPictures builds one map of
 * places for each state, judges each picture that has a place of its own, and then checks whether
 * see-through pictures have moved apart. movesWordsOnPhoto compares the centres of words if both
 * states have the same photo as their ground.
 */
#include "zenpando/beautify/apply/memory/grounds/displaced_pictures.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QLineF>

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

namespace
{

constexpr double smallest = 0.03; // of the page

// Dots and discs around each other, say, that a look has put wherever it had room.
bool partsDrawnPictures(_Slide& former, const PicturePlaces& before, const PicturePlaces& present)
{
    // 96 points on a page 960 wide.
    constexpr double far = 0.1; // of the page's width
    std::vector<QPointF> ways;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(former.shapes(), Collect::Leaves)) {
        const drawing::PictureAtomPtr picture = shareOfPage(leaf->api()) > smallest ? pictureOf(*leaf) : nullptr;
        if (picture && present.contains(picture->digest()) && isSeeThrough(smallCopyOf(*picture)))
            ways.push_back(present[picture->digest()].center() - before[picture->digest()].center());
    }
    // Each way is measured against the first, so pictures that have all moved alike count as
    // unmoved. If one stays and another moves 120 points to the right, they differ by 120 and are
    // parted. With no ways the lambda is not called, and front() is not read.
    return std::ranges::any_of(
        ways, [&](const QPointF& way) { return QLineF(way, ways.front()).length() > far * former.size().width(); });
}

// A photo, or a wave in a corner.
bool hasItsPlace(const drawing::AbstractShape& shape)
{
    const Shape& api = shape.api();
    const drawing::PictureAtomPtr picture =
        isShown(api) && shareOfPage(shape.api()) > smallest ? pictureOf(shape) : nullptr;
    // A photo counts wherever it stands, another picture just if it reaches an edge and is
    // see-through.
    return picture && (isPhoto(*picture) ||
                       (edgesReached(api.frame(), api.page().size()) > 0 && isSeeThrough(smallCopyOf(*picture))));
}

double shareOnPage(const QRectF& picture, const QSizeF& page)
{
    // Divides by the area of the picture, so this must not be empty. One that is 200 wide with 50
    // of them beyond the left edge gives 0.75.
    const QRectF seen = picture & QRectF({}, page);
    return seen.width() * seen.height() / (picture.width() * picture.height());
}

// Empty if no shown title has words. displacesPictures then leaves the order of title and picture
// out of account.
QRectF titleOf(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        if (shape->isTitle() && isShown(*shape) && shape->drawing().hasText())
            return shapeWordBounds(*shape);
    return {};
}

} // namespace

int edgesReached(const QRectF& picture, const QSizeF& page)
{
    // The sum runs from 0 to 4: a picture in a corner gives 2, one that fills the page 4.
    constexpr double near = 2; // points
    return (picture.left() < near) + (picture.top() < near) + (picture.right() > page.width() - near) +
           (picture.bottom() > page.height() - near);
}

PicturePlaces placesOfPictures(_Slide& slide)
{
    PicturePlaces pictures;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const drawing::PictureAtomPtr picture = isShown(leaf->api()) ? pictureOf(*leaf) : nullptr) {
            const QRectF place = theme_color::frameWithoutPaper(leaf->api());
            // A new entry starts as an empty rectangle, so the first picture with any width fills
            // it, and a wider one of the same digest replaces it.
            if (QRectF& frame = pictures[picture->digest()]; place.width() > frame.width())
                frame = place;
        }
    return pictures;
}

bool displacesPictures(_Slide& former, _Slide& now)
{
    constexpr double leastWidth = 0.65, leastAtEdge = 0.8; // of what it was
    constexpr double mostCutOff = 0.05;                    // by the edges of the page
    const PicturePlaces before = placesOfPictures(former), present = placesOfPictures(now);
    const QRectF title = titleOf(former), titleNow = titleOf(now);
    const auto isDisplaced = [&](const drawing::AbstractShape* leaf) {
        if (!hasItsPlace(*leaf))
            return false;
        // hasItsPlace has just found this picture, so the pointer is not null.
        const QByteArray picture = pictureOf(*leaf)->digest();
        const QRectF was = before.value(picture), is = present.value(picture);
        const bool hadOrder = !isOfOurDesign(former) && !title.isEmpty() && !titleNow.isEmpty();
        // Decides how much width it may lose. A picture 400 wide is displaced below 260, but below
        // 320 if it reached an edge.
        const int edges = edgesReached(was, former.size());
        // A picture that is gone from the new look has an empty place and does not count as
        // displaced. This test has to come first, as shareOnPage divides by both areas. One that
        // was wholly on the page may lose up to 5 percent of its area beyond the edges.
        return !was.isEmpty() && !is.isEmpty() &&
               (is.width() < (edges > 0 ? leastAtEdge : leastWidth) * was.width() ||
                edgesReached(is, now.size()) < edges ||
                shareOnPage(is, now.size()) < shareOnPage(was, former.size()) - mostCutOff ||
                (hadOrder && was.top() >= title.bottom() && is.bottom() <= titleNow.top()) ||
                (hadOrder && was.bottom() <= title.top() && is.top() >= titleNow.bottom()));
    };
    return std::ranges::any_of(collectSlideShapes(former.shapes(), Collect::Leaves), isDisplaced) ||
           partsDrawnPictures(former, before, present);
}

bool movesWordsOnPhoto(_Slide& former, _Slide& now)
{
    constexpr double far = 0.1; // of the page's sides
    const drawing::PictureAtomPtr ground = groundPictureOf(former), present = groundPictureOf(now);
    // The slide must have a background of its own, and the new look the same photo. Otherwise the
    // words were not placed for this picture, or the picture is no longer there.
    if (former.followMasterBackground() == TriTrue || !ground || !present || ground->digest() != present->digest() ||
        !isPhoto(*ground))
        return false;
    return std::ranges::any_of(collectSlideShapes(former.shapes(), Collect::Leaves), [&](const auto* leaf) {
        // Words whose shape has no counterpart with the same id are passed over.
        const Shape* words = leaf->hasText() ? now.shapes().findById(leaf->api().id()) : nullptr;
        if (!words || !isShown(leaf->api()))
            return false;
        // Centres are compared, so words that merely grow around the same point have not moved. On
        // 960 by 540 more than 96 points across or 54 down is far.
        const QPointF way = shapeWordBounds(*words).center() - shapeWordBounds(leaf->api()).center();
        return std::abs(way.x()) > far * now.size().width() || std::abs(way.y()) > far * now.size().height();
    });
}
