/*
 * Tells whether a picture that mattered on a slide is gone or much smaller in its new look.
 * Pictures are recognised by their digest, and their size is measured as a share of the page. The
 * search goes from the ground of the former slide to its own shapes and then to those of its
 * layout, and ends at the first loss. At each stage, what most of the deck shares is mostly passed
 * over as decoration, which isOfFew decides by counting slides.
 */
#include "zenpando/beautify/apply/memory/losses/lost_photos.h"

#include "zenpando/beautify/apply/memory/grounds/ground_sets.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/words/hidden_texts.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QHash>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

namespace
{

// Abstract art has large areas with long edges; a photo, a drawing or a name has fine parts.
bool showsSomething(const drawing::PictureAtom& picture)
{
    // A small copy of fixed size makes the count of edges comparable between pictures of different
    // resolution.
    constexpr QSize size(320, 180);
    constexpr int visible = 8; // of 255
    constexpr double least = 0.1;
    const QImage image = picture.image().toImage(size).convertToFormat(QImage::Format_RGB32);
    int edges = 0;
    // Starts at 1 because each pixel is compared with its left and upper neighbours. It counts
    // once at most, so in a copy of 320 by 180 more than 5760 of the 57600 pixels must be edges.
    for (int y = 1; y < image.height(); ++y)
        for (int x = 1; x < image.width(); ++x)
            edges += std::max(differenceBetween(image.pixel(x, y), image.pixel(x - 1, y)),
                              differenceBetween(image.pixel(x, y), image.pixel(x, y - 1))) > visible;
    return !image.isNull() && edges > least * image.width() * image.height();
}

// Largest share of the page on which each picture is seen.
QHash<QByteArray, double> picturesOn(_Slide& slide)
{
    // A picture that appears several times keeps its largest share. One that isn't there reads as
    // 0, which callers rely on.
    QHash<QByteArray, double> shares;
    // Climbs from the slide to its parent pages and stops where a page hides the shapes of its
    // parent, since those aren't seen.
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() == TriFalse ? nullptr : page->parentPage())
        for (drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (const drawing::PictureAtomPtr picture = isShown(leaf->api()) ? pictureOf(*leaf) : nullptr)
                shares[picture->digest()] = std::max(shares.value(picture->digest()), shareOfPage(leaf->api()));
    return shares;
}

bool showsPicture(_Slide& slide, const QByteArray& digest)
{
    // Looks at the slide's own shapes alone, unlike picturesOn, which includes those of the parent
    // pages.
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](const auto* leaf) {
        const drawing::PictureAtomPtr picture = isShown(leaf->api()) ? pictureOf(*leaf) : nullptr;
        return picture && picture->digest() == digest;
    });
}

// Templates have layouts that a talk doesn't need. Where all but the empty one are in use, a program has made them for
// this talk, and what it has painted behind the cover belongs to the talk.
bool areLayoutsMadeFor(const _Slide& slide)
{
    const _Master* master = slide.master();
    // With five layouts, four must be in use; a master with two or fewer says nothing.
    return master && !isOfOurDesign(slide) && master->layoutCount() > 2 &&
           std::ranges::count_if(master->layouts(), [](const CustomLayout* one) { return !one->isUsed(); }) <= 1;
}

bool losesGroundPhoto(_Slide& former, const QHash<QByteArray, double>& present, _Slide& now)
{
    const drawing::PictureAtomPtr picture = groundPictureOf(former), presentGround = groundPictureOf(now);
    const bool isOwn = former.followMasterBackground() != TriTrue;
    // The picture may have moved from the ground into a shape or the other way round, so both
    // places are checked before it counts as lost.
    return picture && !isTexture(pageOfGround(former).background().item(1)->fill(), former.size()) &&
           !present.contains(picture->digest()) && !(presentGround && presentGround->digest() == picture->digest()) &&
           isOfFew(former, [set = GroundSet(former)](_Slide& slide) { return set.has(slide); }) &&
           (isOwn ? isPhotoOrDrawing(*picture) : isPhoto(*picture)) &&
           (isOwn || areLayoutsMadeFor(former) || (!isOfOurDesign(former) && showsSomething(*picture)));
}

} // namespace

bool isOfFew(const _Slide& slide, const std::function<bool(_Slide&)>& isAlike)
{
    const std::vector<_Slide*> all = slide.presentation().slides().all();
    // The slide itself is among those asked, so one match means that it stands alone. Of ten
    // slides, four alike are few and five aren't. Two alike are few in any deck of more than two,
    // even where they are two of three.
    const auto alike = std::ranges::count_if(all, [&](_Slide* one) { return isAlike(*one); });
    const bool areCoverAndEnd = alike == 2 && all.size() > 2;
    return alike == 1 || areCoverAndEnd || 2 * size_t(alike) < all.size();
}

bool isOnPictureOfDeck(_Slide& slide)
{
    // A slide without a picture as its ground gives false, whatever the others have.
    return groundPictureOf(slide) &&
           !isOfFew(slide, [set = GroundSet(slide)](_Slide& other) { return set.has(other); });
}

bool losesPhoto(_Slide& former, _Slide& now)
{
    constexpr double smallest = 0.1, smallestRepeated = 0.25, ground = 0.9; // of the page
    constexpr double mostSmaller = 0.4;
    constexpr double muchLighter = 60; // of 255
    // Gathered once from the new slide and its parent pages, for the ground and for each shape
    // below.
    const QHash<QByteArray, double> present = picturesOn(now);
    if (losesGroundPhoto(former, present, now))
        return true;
    LikeShapes likes;
    const auto lostPicture = [&](drawing::AbstractShape* leaf, double least) -> drawing::PictureAtomPtr {
        // A picture that filled 0.5 of the page is lost below 0.2, which includes 0 for one that
        // is gone. At 0.25 it is kept.
        const double share = shareOfPage(leaf->api());
        const bool isSeen = share >= least && isShown(leaf->api()) && !isHiddenByPicture(leaf->api()) &&
                            (leaf->isPicture() || !isTexture(leaf->api().fill(), leaf->api().frame().size()));
        const drawing::PictureAtomPtr picture = isSeen ? pictureOf(*leaf) : nullptr;
        return picture && present.value(picture->digest()) < mostSmaller * share ? picture : nullptr;
    };
    const auto isDrawing = [](const drawing::PictureAtom& picture) { // thin lines on a plain ground of its own
        return !isSeeThrough(smallCopyOf(picture)) && showsSomething(picture);
    };
    // A shape with likes on other slides can still be the user's: it must be large, outside our
    // own design, on few slides and rich in detail.
    const auto isOwn = [&](drawing::AbstractShape* leaf, const drawing::PictureAtom& picture) {
        return likes.countFor(leaf->api()).slides == 0 ||
               (shareOfPage(leaf->api()) >= smallestRepeated && !isOfOurDesign(former) &&
                isOfFew(former, [&](_Slide& slide) { return showsPicture(slide, picture.digest()); }) &&
                showsSomething(picture));
    };
    for (drawing::AbstractShape* leaf : collectSlideShapes(former.shapes(), Collect::Leaves)) {
        if (const drawing::PictureAtomPtr picture = lostPicture(leaf, smallest);
            picture && (isPhoto(*picture) || isDrawing(*picture)) && isOwn(leaf, *picture))
            return true;
        // The digest can't tell this loss, because the picture is still there: the page that
        // shines through it has changed.
        if (leaf->isPicture() && shareOfPage(leaf->api()) > ground &&
            brightnessOf(now) > brightnessOf(former) + muchLighter)
            return true; // it is half clear, and its page was dark
    }
    // From here on the layout's pictures are judged, and a layout that many slides use holds the
    // deck's decoration.
    if (!former.layout() || !isOfFew(former, [&](_Slide& slide) { return slide.layout() == former.layout(); }))
        return false;
    return std::ranges::any_of(
        collectSlideShapes(former.layout()->shapes(), Collect::Leaves), [&](drawing::AbstractShape* leaf) {
            const drawing::PictureAtomPtr picture = lostPicture(leaf, smallestRepeated);
            const bool isDrawn = picture && !isOfOurDesign(former) && showsSomething(*picture); // no abstract art
            // Below nine tenths of the page, a photo or a detailed drawing is enough. Above, the
            // picture acts as a ground, so it must be both, and the slide's ground must be rare in
            // the deck.
            if (!picture || shareOfPage(leaf->api()) < ground)
                return picture && (isDrawn || isPhoto(*picture));
            return isDrawn && isPhoto(*picture) &&
                   isOfFew(former, [set = GroundSet(former)](_Slide& slide) { return set.has(slide); });
        });
}
