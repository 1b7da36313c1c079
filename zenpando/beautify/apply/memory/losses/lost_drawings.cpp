/*
 * Each exported test compares a slide as it was with the slide as it is now and returns true when
 * one kind of damage to its pictures or drawings has happened. Counterparts are mostly found by
 * shape id; distortsDrawings pairs pictures by digest instead. A shape that fails a precondition
 * is often given a page share of 0, which no lower bound lets through, so one range check rejects
 * it too. losesDrawing ties the static helpers together, and calls them just for a first or last
 * slide.
 */
#include "zenpando/beautify/apply/memory/losses/lost_drawings.h"

#include "zenpando/beautify/apply/memory/covers/crossed_drawings.h"
#include "zenpando/beautify/apply/memory/covers/sketches.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

// True if a short text sat in the middle of a picture on the former slide, and that picture is
// still shown but no text touches it any more. The text itself is not looked up: other words in
// the frame fill it just as well.
bool emptiesFrames(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.02, largest = 0.5; // of the page
    constexpr double nearMiddle = 0.1;               // of the frame's sides
    constexpr int longest = 24;                      // letters
    // Gathered once, as the innermost check runs over these for every pair of text and frame.
    // Hidden texts are not filtered out, so they count as filling a frame too.
    const std::vector<drawing::AbstractShape*> texts = collectSlideShapes(now.shapes(), Collect::Leaves);
    const auto isAround = [&](Shape& frame, const QRectF& words) {
        const QRectF place = seenFrame(frame);
        const QPointF way = place.center() - words.center();
        // In a frame 200 wide and 100 high, the centre of the words must be less than 20 off
        // sideways and less than 10 up or down.
        return place.contains(words) && std::abs(way.x()) < nearMiddle * place.width() &&
               std::abs(way.y()) < nearMiddle * place.height();
    };
    for (drawing::AbstractShape* text : collectSlideShapes(former.shapes(), Collect::Leaves)) {
        const QString letters = text->hasText() ? text->textBody()->text().simplified() : QString();
        // simplified() folds line breaks and runs of spaces into one space before the count, so 24
        // letters still pass and 25 do not.
        if (letters.isEmpty() || letters.size() > longest || !isShown(text->api()))
            continue;
        const QRectF words = shapeWordBounds(text->api());
        for (Shape* frame : former.shapes().range()) {
            const double share = frame->drawing().isPicture() ? shareOfPage(*frame) : 0;
            Shape* present = share > smallest && share < largest && isAround(*frame, words)
                                 ? now.shapes().findById(frame->id())
                                 : nullptr;
            // The id may now belong to something other than a picture, hence the second check. The
            // frame is measured where it is now, so words that moved along with it still fill it.
            if (present && present->drawing().isPicture() && isShown(*present) &&
                std::ranges::none_of(texts, [&](const drawing::AbstractShape* one) {
                    return one->hasText() && seenFrame(*present).intersects(shapeWordBounds(one->api()));
                }))
                return true;
        }
    }
    return false;
}

// True if a picture was turned, or its area changed too much. Going by digest finds it even under
// a new id, but pairs are clear only where the picture occurs once on both slides; repeated ones
// are passed over.
bool distortsDrawings(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.005, largestLogo = 0.05; // of the page
    constexpr double mostLarger = 2.5, mostSmaller = 0.4;
    constexpr double turned = 5; // degrees
    const auto picturesOf = [](_Slide& slide) {
        std::map<QByteArray, std::vector<Shape*>> shapes;
        // An entry comes into being with its first shape, so no list is empty and front() below
        // has something to return.
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
            if (const drawing::PictureAtomPtr picture = isShown(leaf->api()) ? pictureOf(*leaf) : nullptr)
                shapes[picture->digest()].push_back(&leaf->api());
        return shapes;
    };
    const auto present = picturesOf(now);
    return std::ranges::any_of(picturesOf(former), [&](const auto& picture) {
        const auto same = present.find(picture.first);
        const double share = shareOfPage(*picture.second.front());
        if (same == present.end() || same->second.size() != 1 || picture.second.size() != 1 || share < smallest)
            return false;
        Shape &before = *picture.second.front(), &after = *same->second.front();
        // remainder() takes the short way round: from 359 to 2 degrees is a turn of 3, not 357,
        // and stays within the limit.
        if (std::abs(std::remainder(before.rotation() - after.rotation(), 360.0)) > turned)
            return true;
        const QSizeF size = theme_color::frameWithoutPaper(after).size();
        // This is a ratio of areas, not of sides: 100 by 50 grown to 160 by 80 gives 12800 / 5000
        // = 2.56, which is already too much.
        const double growth = size.width() * size.height() / (before.width() * before.height());
        // Above the size of a logo, a change of area counts only for see-through pictures. The
        // small copy is made last, when the cheaper tests have not settled the answer.
        return (growth > mostLarger || growth < mostSmaller) &&
               (share < largestLogo || isSeeThrough(smallCopyOf(*pictureOf(before.drawing()))));
    });
}

bool coversPicture(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.1, much = 0.3, hardly = 0.05; // of the page, of the words
    // Each text is measured alone: two texts with a fifth of their words on the picture do not add
    // up to more than 0.3.
    const auto bearsWords = [](const QRectF& picture, _Slide& slide, double least) {
        return std::ranges::any_of(
            collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
                const QRectF words = leaf->hasText() && isShown(leaf->api()) ? shapeWordBounds(leaf->api()) : QRectF();
                return !words.isEmpty() && rectFillExceeds(words, picture, least);
            });
    };
    return std::ranges::any_of(now.shapes().range(), [&](Shape* shape) {
        Shape* before = former.shapes().findById(shape->id());
        // Words that lay on the picture before are no new damage, so both slides are asked, with a
        // far lower limit for the former one.
        return before && shape->drawing().isPicture() && isShown(*shape) && shareOfPage(*shape) > smallest &&
               bearsWords(theme_color::frameWithoutPaper(*shape), now, much) &&
               !bearsWords(before->frame(), former, hardly);
    });
}

bool shrinksDrawings(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.002; // of the page
    constexpr double mostSmaller = 0.4;
    // Such a box has no visible edge, so a smaller frame alone changes nothing on the page.
    const auto isTextAlone = [](const Shape& shape) { // lines that it has no room for count as well
        return shape.drawing().hasText() && !shape.fill() && !shape.line().isVisible();
    };
    return std::ranges::any_of(now.shapes().range(), [&](Shape* shape) {
        Shape* before = shape->isPlaceholder() || !isShown(*shape) || isTextAlone(*shape)
                            ? nullptr
                            : former.shapes().findById(shape->id());
        const double share = before && !before->isPlaceholder() && isShown(*before) ? shareOfPage(*before) : 0;
        // A share of 0.05 may fall to 0.02, but 0.019 counts as shrunk. Shapes that are gone
        // altogether are not seen here, as the search starts from the present slide.
        return share > smallest && shareOfPage(*shape) < mostSmaller * share;
    });
}

// Their words would be mere lines below the title.
static bool losesBoxesWithWords(_Slide& former, _Slide& now)
{
    return std::ranges::any_of(former.shapes().range(), [&](Shape* box) {
        return !box->isPlaceholder() && isShown(*box) && box->fill() && box->drawing().hasText() &&
               !now.shapes().findById(box->id());
    });
}

// Its picture is left, without the string on which it hung.
static bool tearsGroups(_Slide& former, _Slide& now)
{
    const auto isLeft = [&](const drawing::AbstractShape* part) { return now.shapes().findById(part->api().id()); };
    return std::ranges::any_of(former.shapes().range(), [&](Shape* group) {
        // A group that is still there yields no parts, so both searches below fail. One part
        // cannot meet both conditions, so a torn group needs at least two.
        const DrawingShapes parts = now.shapes().findById(group->id())
                                        ? DrawingShapes()
                                        : collectRangeShapes(ShapeRange({group}), Collect::Leaves);
        return std::ranges::any_of(parts, [&](const auto* part) { return part->isPicture() && isLeft(part); }) &&
               std::ranges::any_of(parts, [&](const auto* part) {
                   return !part->isPicture() && !part->hasText() && isShown(part->api()) && !isLeft(part);
               });
    });
}

// The strip at the foot of a last page, with a picture and whom to ask: they would lie about on the page.
static bool losesGroundOfContent(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.05, largest = 0.6; // of the page
    // Leaves reach into groups, so a picture or text within a group on the ground is found as
    // well.
    const DrawingShapes leaves = collectSlideShapes(former.shapes(), Collect::Leaves);
    return std::ranges::any_of(former.shapes().range(), [&](Shape* ground) {
        const bool isGround = !ground->isPlaceholder() && isShown(*ground) && ground->fill() &&
                              !ground->drawing().hasText() && !ground->drawing().isPicture();
        const double share = isGround && !now.shapes().findById(ground->id()) ? shareOfPage(*ground) : 0;
        const auto bears = [&](const drawing::AbstractShape* leaf) {
            // The leaf must lie wholly within the ground; one that sticks out over its edge is not
            // borne by it.
            return isShown(leaf->api()) && ground->frame().contains(leaf->api().frame());
        };
        return share > smallest && share < largest &&
               std::ranges::any_of(leaves, [&](const auto* leaf) { return leaf->isPicture() && bears(leaf); }) &&
               std::ranges::any_of(leaves, [&](const auto* leaf) { return leaf->hasText() && bears(leaf); });
    });
}

// Lost signs and spoilt sketches count on any slide. A first or last slide is then judged by the
// three helpers alone and never reaches the search for lone shapes at the end.
bool losesDrawing(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.03, largest = 0.6; // of the page
    if (std::ranges::any_of(signsOn(former), [&](const Shape* sign) { return !now.shapes().findById(sign->id()); }))
        return true;
    if (spoilsSketches(former, now))
        return true;
    if (isFirstOrLast(former))
        return tearsGroups(former, now) || losesBoxesWithWords(former, now) || losesGroundOfContent(former, now);
    LikeShapes likes;
    return std::ranges::any_of(former.shapes().range(), [&](Shape* shape) {
        const double share = shape->isPlaceholder() || !isShown(*shape) || shape->drawing().hasText() ||
                                     shape->drawing().isPicture() || now.shapes().findById(shape->id())
                                 ? 0
                                 : shareOfPage(*shape);
        // A lost shape is let go if likes counts slides for it; only a count of 0 makes it a loss.
        return share > smallest && share < largest && likes.countFor(*shape).slides == 0;
    });
}

bool movesBanner(_Slide& former, _Slide& now)
{
    constexpr double near = 1; // points
    return std::ranges::any_of(former.shapes().range(), [&](const Shape* banner) {
        const Shape* present = now.shapes().findById(banner->id());
        // A banner that is gone or hidden counts as moved. Otherwise only width and top matter:
        // from 20 to 21 points is still in place, 21.5 is not, while a shift sideways or a new
        // height goes unnoticed.
        return isShown(*banner) && isBanner(*banner) &&
               (!present || !isShown(*present) || std::abs(present->width() - banner->width()) > near ||
                std::abs(present->top() - banner->top()) > near);
    });
}

bool losesLogo(_Slide& former, _Slide& now)
{
    if (isOfOurDesign(former))
        return false;
    const KeptLogos logos(former);
    // Both questions are needed: all logos may still be on the slide and yet one be torn.
    return !logos.areAllOn(now) || logos.isTornOn(now);
}
